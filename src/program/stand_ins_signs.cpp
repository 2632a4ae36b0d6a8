/**
 * Stand-ins for the windows and labels of signs: nobody sees any.
 */
#include "command/notice.h"
#include "gui/map/signs_gui.h"
#include "program/stand_in.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_sign.h"

STAND_IN void ShowRenameSignWindow(const Sign *) {}
STAND_IN void DeleteRenameSignWindow(uint16_t) {}
STAND_IN void ResetObjectToPlace() {}
STAND_IN void ViewportSign::UpdatePosition(int, int, StringID) {}
STAND_IN void ViewportSign::MarkDirty() const {}
