/**
 * Stand-ins for the windows of places on the map: nothing opens.
 */
#include "command/clicked.h"
#include "gui/map/smallmap_gui.h"
#include "newgrf/loaded.h"
#include "program/stand_in.h"
#include "settings/changed.h"

STAND_IN void BuildIndustriesLegend() {}
STAND_IN void InitGRFTownGeneratorNames() {}
STAND_IN void ShowSmallMap() {}
STAND_IN void CentreSmallMapOnView() {}
STAND_IN bool RedrawSmallmap(int32_t) { return true; }
