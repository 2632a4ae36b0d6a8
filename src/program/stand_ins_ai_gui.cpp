/**
 * Stand-ins for the windows of computer players: nothing opens.
 */
#include "gui/options/ai_gui.h"
#include "program/stand_in.h"
#include "worldgen/reset.h"

STAND_IN void InitializeAIGui() {}
STAND_IN void ShowAIConfigWindow() {}
STAND_IN void ShowAIDebugWindow(CompanyID) {}
STAND_IN void ShowAIDebugWindowIfAIError() {}
