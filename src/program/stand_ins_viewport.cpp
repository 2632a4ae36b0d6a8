/**
 * Stand-ins for what views ask of vehicles and windows: there are none.
 */
#include "program/stand_in.h"
#include "viewport/scene.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

STAND_IN void ViewportAddVehicles(DrawPixelInfo *) {}
STAND_IN Vehicle *CheckClickOnVehicle(const ViewPort *, int, int) { return nullptr; }

STAND_IN bool ScrollMainWindowTo(int x, int y, int z, bool instant)
{
	Window *w = FindWindowById(WCL_MAIN_WINDOW, 0);
	return w != nullptr && w->viewport != nullptr && ScrollWindowTo(x, y, z, w, instant);
}
