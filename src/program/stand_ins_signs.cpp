/**
 * Stand-ins for the windows of signs: nobody sees any.
 */
#include "command/notice.h"
#include "gui/map/signs_gui.h"
#include "program/stand_in.h"

STAND_IN void ShowRenameSignWindow(const Sign *) {}
STAND_IN void DeleteRenameSignWindow(uint16_t) {}
