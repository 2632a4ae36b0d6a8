/**
 * Stand-ins for the windows as a whole: there are none, and nobody does anything.
 */
#include "gui/company/highscore_gui.h"
#include "gui/vehicle/vehicle_gui.h"
#include "program/stand_in.h"
#include "worldgen/reset.h"

STAND_IN void InitializeRailGui() {}
STAND_IN void InitializeRoadGui() {}
STAND_IN void InitializeAirportGui() {}
STAND_IN void InitializeDockGui() {}
STAND_IN void InitializeAIGui() {}
STAND_IN void InitializeGUI() {}
STAND_IN void ShowNewGRFError() {}

STAND_IN void ChooseDefaultRailType() {}
STAND_IN void ShowEndGameChart() {}
