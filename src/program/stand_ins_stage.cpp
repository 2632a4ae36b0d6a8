/**
 * Stand-ins for what the screen asks of rooms that nobody has built yet: no chat, no add-ons.
 */
#include "gfx/addons.h"
#include "gfx/screenshot.h"
#include "program/stand_in.h"
#include "window/chat_overlay.h"

STAND_IN void NetworkDrawChatMessage() {}
STAND_IN void NetworkUndrawChatMessage() {}

STAND_IN std::string GetGameNameForScreenshot() { return {}; }
