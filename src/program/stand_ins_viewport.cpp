/**
 * Stand-ins for the views of the world: windows have none, and no tool is in hand.
 */
#include "program/stand_in.h"
#include "viewport/scene.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

STAND_IN PlacementMouseMode _special_mouse_mode = MOUSE_MODE_NONE;

STAND_IN void InitializeWindowViewport(Window *, int, int, int, int, uint32_t, ZoomLevel) {}
STAND_IN void DeleteWindowViewport(Window *w) { w->viewport.reset(); }
STAND_IN ViewPort *IsPtInWindowViewport(const Window *, int, int) { return nullptr; }
STAND_IN void UpdateViewportPosition(Window *) {}
STAND_IN void DrawWindowViewport(const Window *) {}
STAND_IN bool ScrollWindowTo(int, int, int, Window *, bool) { return false; }
STAND_IN Point GetTileBelowCursor() { return {-1, -1}; }
STAND_IN bool HandleViewportClicked(const ViewPort *, int, int) { return false; }
STAND_IN bool GetVehiclePosition(uint16_t, int *, int *, int *) { return false; }

STAND_IN void UpdateTileSelection() {}
STAND_IN void PlaceObject() {}
STAND_IN EventState VpHandlePlaceSizingDrag() { return ES_NOT_HANDLED; }
STAND_IN void SetRedErrorSquare(TileIndex) {}
