/**
 * Stand-ins for what windows ask of windows that nobody has built yet.
 */
#include "gui/company/manager_face_gui.h"
#include "program/stand_in.h"
#include "window/outside.h"

STAND_IN void NetworkReInitChatBoxSize() {}
STAND_IN void DrawCompanyManagerFace(CompanyManagerFace, Colours, int, int) {}
