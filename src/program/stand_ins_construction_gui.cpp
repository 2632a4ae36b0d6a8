/**
 * Stand-ins for the windows in which players build: nothing opens.
 */
#include "gui/construction/airport_gui.h"
#include "gui/construction/dock_gui.h"
#include "gui/construction/road_gui.h"
#include "gui/construction/terraform_gui.h"
#include "gui/construction/tree_gui.h"
#include "program/stand_in.h"
#include "worldgen/reset.h"

STAND_IN void InitializeRoadGui() {}
STAND_IN void InitializeAirportGui() {}
STAND_IN void InitializeDockGui() {}
STAND_IN void ShowBuildAirToolbar() {}
STAND_IN void ShowBuildDocksToolbar() {}
STAND_IN void ShowBuildDocksScenToolbar() {}
STAND_IN void ShowBuildRoadToolbar(RoadType) {}
STAND_IN void ShowBuildRoadScenToolbar() {}
STAND_IN void ShowEditorTerraformToolbar() {}
STAND_IN void ShowEditorTerraformToolbarWithTool(char32_t, uint16_t) {}
STAND_IN void ShowBuildTreesToolbar() {}
