/*
 * Carries the main view's scroll position and zoom through a savegame in three globals: one
 * function copies them from the view, the other limits them and puts them back. Without a main
 * view both do nothing.
 */
#include "saveload/view.h"

#include <algorithm>

#include "base/math_func.h"
#include "gfx/gfx_func.h"
#include "grid/map.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

int32_t _saved_scrollpos_x;
int32_t _saved_scrollpos_y;
uint8_t _saved_scrollpos_zoom;

/** No map has a place farther away from its northern corner, so a damaged file can't lead there. */
static constexpr int WORLD_END = 4 * MAX_MAP_SIZE * TILE_SIZE;

void SaveViewportBeforeSaveGame()
{
	const WindowViewPort *vp = GetMainView();
	if (vp == nullptr) return;
	_saved_scrollpos_x = vp->scroll_x;
	_saved_scrollpos_y = vp->scroll_y;
	_saved_scrollpos_zoom = vp->zoom;
}

void ResetViewportAfterLoadGame()
{
	WindowViewPort *vp = GetMainView();
	if (vp == nullptr) return;
	const auto on_largest_map = [](int position) { return Clamp(position, -WORLD_END, WORLD_END); };
	vp->JumpTo(on_largest_map(_saved_scrollpos_x), on_largest_map(_saved_scrollpos_y));
	// A damaged zoom of 200 ends at ZOOM_OUT_8X. The virtual sizes are worked out from it, so it
	// is set first.
	vp->zoom = static_cast<ZoomLevel>(std::min<int>(_saved_scrollpos_zoom, ZOOM_OUT_8X));
	vp->virtual_width = ScaleByZoom(vp->width, vp->zoom);
	vp->virtual_height = ScaleByZoom(vp->height, vp->zoom);
	LookAtScrollPosition(*vp);
	InvalidateWindowData(WCL_MAIN_WINDOW, 0);
	MarkWholeScreenDirty();
}
