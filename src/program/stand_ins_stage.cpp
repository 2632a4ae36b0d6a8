/**
 * Stand-ins for what the screen asks of rooms that nobody has built yet: no windows, no chat, no add-ons.
 */
#include "gfx/addons.h"
#include "gfx/gfx_func.h"
#include "gfx/screenshot.h"
#include "program/stand_in.h"
#include "viewport/viewport_func.h"
#include "window/chat_overlay.h"
#include "window/error.h"
#include "window/screen.h"

STAND_IN void UpdateWindows() { DrawDirtyBlocks(); }
STAND_IN void DrawOverlappedWindowForAll(int, int, int, int) {}
STAND_IN void GameSizeChanged()
{
	ScreenSizeChanged();
	MarkWholeScreenDirty();
}
STAND_IN void HandleKeypress(uint32_t) {}
STAND_IN void HandleCtrlChanged() {}
STAND_IN void ShowErrorMessage(StringID, StringID, int, int, bool) {}
STAND_IN void NetworkDrawChatMessage() {}
STAND_IN void NetworkUndrawChatMessage() {}

STAND_IN void ViewportDoDraw(const ViewPort *, int, int, int, int) {}
STAND_IN std::string GetGameNameForScreenshot() { return {}; }
