/**
 * Stand-ins for the windows in which players build: nothing opens.
 */
#include "gui/construction/terraform_gui.h"
#include "gui/construction/tree_gui.h"
#include "program/stand_in.h"

STAND_IN void ShowEditorTerraformToolbar() {}
STAND_IN void ShowEditorTerraformToolbarWithTool(char32_t, uint16_t) {}
STAND_IN void ShowBuildTreesToolbar() {}
