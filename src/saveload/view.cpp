#include "saveload/view.h"

#include <algorithm>

#include "gfx/gfx_func.h"
#include "viewport/viewport_type.h"
#include "window/window.h"

int32_t _saved_scrollpos_x;
int32_t _saved_scrollpos_y;
uint8_t _saved_scrollpos_zoom;

/** Null while there is no window with the map. */
static WindowViewPort *GetMainView()
{
	const Window *w = FindWindowById(WCL_MAIN_WINDOW, 0);
	return w != nullptr ? w->viewport.get() : nullptr;
}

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
	vp->JumpTo(_saved_scrollpos_x, _saved_scrollpos_y);
	vp->virtual_left = vp->scroll_x;
	vp->virtual_top = vp->scroll_y;
	vp->zoom = static_cast<ZoomLevel>(std::min<int>(_saved_scrollpos_zoom, ZOOM_OUT_8X));
	vp->virtual_width = ScaleByZoom(vp->width, vp->zoom);
	vp->virtual_height = ScaleByZoom(vp->height, vp->zoom);
	InvalidateWindowData(WCL_MAIN_WINDOW, 0);
	MarkWholeScreenDirty();
}
