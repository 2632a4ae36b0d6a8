/**
 * Stand-ins for the windows of add-ons: nothing opens.
 */
#include "gui/options/newgrf_gui.h"
#include "program/stand_in.h"

STAND_IN void ShowNewGRFError() {}
STAND_IN void ShowNewGRFSettings(bool, bool, bool, GRFConfigList &) {}
