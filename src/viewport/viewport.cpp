/**
 * Views in windows: where they look, how their picture moves, and which point of the world lies under one of theirs.
 *
 * A view looks at `virtual_left`, `virtual_top`. It gets there from `scroll_x`, `scroll_y`, which follow the
 * destination once per frame.
 */
#include "viewport/viewport_func.h"

#include <algorithm>
#include <cstdlib>

#include "base/math_func.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "viewport/scene.h"
#include "viewport/view_draw.h"
#include "window/nested_widget.h"
#include "window/window.h"

/** The extent of the map in world units. */
static Point MapExtent()
{
	return {static_cast<int>(MapSizeX()) * TILE_SIZE, static_cast<int>(MapSizeY()) * TILE_SIZE};
}

/* What has changed in the world. */

/** Whether a window in front hides a rectangle of another one. */
static bool IsHidden(const Window *w, const Rect &r)
{
	for (const Window *v = w->z_front; v != nullptr; v = v->z_front) {
		if (v->left <= r.left && v->top <= r.top && v->left + v->width >= r.right && v->top + v->height >= r.bottom &&
			!v->IsClosed()) {
			return true;
		}
	}
	return false;
}

void MarkAllViewportsDirty(int left, int top, int right, int bottom)
{
	for (const Window *w : WindowsFromBack()) {
		const ViewPort *vp = w->viewport.get();
		if (vp == nullptr) continue;

		const int r = std::min(right - vp->virtual_left, vp->virtual_width);
		const int b = std::min(bottom - vp->virtual_top, vp->virtual_height);
		const int l = std::max(left - vp->virtual_left, 0);
		const int t = std::max(top - vp->virtual_top, 0);
		if (l >= r || t >= b) continue;

		const Rect changed = {UnscaleByZoomLower(l, vp->zoom) + vp->left, UnscaleByZoomLower(t, vp->zoom) + vp->top,
			UnscaleByZoom(r, vp->zoom) + vp->left + 1, UnscaleByZoom(b, vp->zoom) + vp->top + 1};
		if (!IsHidden(w, changed)) SetDirtyBlocks(changed.left, changed.top, changed.right, changed.bottom);
	}
}

void MarkTileDirtyByTile(TileIndex tile)
{
	const Point pt = RemapCoords(static_cast<int>(TileX(tile) * TILE_SIZE), static_cast<int>(TileY(tile) * TILE_SIZE),
		static_cast<int>(GetTileZ(tile)));
	MarkAllViewportsDirty(pt.x - 31 - OVERHANG, pt.y - HIGHEST_BUILDING, pt.x + 33 + OVERHANG, pt.y + 32);
}

/* Views come and go. */

/** The scroll position that has a world point in the middle. */
static Point MapXYZToViewport(const ViewPort *vp, int x, int y, int z)
{
	const Point pt = RemapCoords(x, y, z);
	return {pt.x - vp->virtual_width / 2, pt.y - vp->virtual_height / 2};
}

void InitializeWindowViewport(Window *w, int x, int y, int width, int height, uint32_t follow_flags, ZoomLevel zoom)
{
	auto vp = std::make_unique<WindowViewPort>();
	vp->left = w->left + x;
	vp->top = w->top + y;
	vp->width = width;
	vp->height = height;
	vp->zoom = zoom;
	vp->virtual_width = ScaleByZoom(width, zoom);
	vp->virtual_height = ScaleByZoom(height, zoom);

	int world_x = 0, world_y = 0, world_z = 0;
	if ((follow_flags & VIEWPORT_FOLLOW_VEHICLE) != 0) {
		vp->follow_vehicle = static_cast<uint16_t>(follow_flags);
		GetVehiclePosition(vp->follow_vehicle, &world_x, &world_y, &world_z);
	} else {
		world_x = static_cast<int>(TileX(follow_flags)) * TILE_SIZE;
		world_y = static_cast<int>(TileY(follow_flags)) * TILE_SIZE;
		world_z = static_cast<int>(GetSlopeZ(world_x, world_y));
	}
	const Point pt = MapXYZToViewport(vp.get(), world_x, world_y, world_z);
	vp->JumpTo(pt.x, pt.y);
	LookAtScrollPosition(*vp);
	w->viewport = std::move(vp);
}

void DeleteWindowViewport(Window *w) { w->viewport.reset(); }

WindowViewPort *GetMainView()
{
	const Window *w = FindWindowById(WCL_MAIN_WINDOW, 0);
	return w != nullptr ? w->viewport.get() : nullptr;
}

ViewPort *IsPtInWindowViewport(const Window *w, int x, int y)
{
	ViewPort *vp = w->viewport.get();
	const bool inside =
		vp != nullptr && IsInsideMM(x, vp->left, vp->left + vp->width) && IsInsideMM(y, vp->top, vp->top + vp->height);
	return inside ? vp : nullptr;
}

/* Moving the picture. */

/** Moves the picture in a rectangle of the screen by `shift`, and draws what was not there before. */
static void MovePicture(int left, int top, int width, int height, Point shift)
{
	if (std::abs(shift.x) >= width || std::abs(shift.y) >= height) {
		RedrawScreenRect(left, top, left + width, top + height);
		return;
	}
	GfxScroll(left, top, width, height, shift.x, shift.y);
	if (shift.x > 0) {
		RedrawScreenRect(left, top, left + shift.x, top + height);
		left += shift.x;
		width -= shift.x;
	} else if (shift.x < 0) {
		RedrawScreenRect(left + width + shift.x, top, left + width, top + height);
		width += shift.x;
	}
	if (shift.y > 0) {
		RedrawScreenRect(left, top, left + width, top + shift.y);
	} else if (shift.y < 0) {
		RedrawScreenRect(left, top + height + shift.y, left + width, top + height);
	}
}

/** Does that to what can be seen of a rectangle: what windows from `w` on cover stays as it is. */
static void DoSetViewportPosition(Window *w, int left, int top, int width, int height, Point shift)
{
	for (Window *front : WindowWalk<&Window::z_front>{w}) {
		if (left + width <= front->left || front->left + front->width <= left || top + height <= front->top ||
			front->top + front->height <= top) {
			continue;
		}
		/* What sticks out on each side goes on alone. */
		const auto take_left = [&](int part) {
			DoSetViewportPosition(front, left, top, part, height, shift);
			left += part;
			width -= part;
		};
		const auto take_top = [&](int part) {
			DoSetViewportPosition(front, left, top, width, part, shift);
			top += part;
			height -= part;
		};
		if (left < front->left) take_left(front->left - left);
		if (left + width > front->left + front->width) {
			const int covered = front->left + front->width - left;
			DoSetViewportPosition(front, left + covered, top, width - covered, height, shift);
			width = covered;
		}
		if (top < front->top) take_top(front->top - top);
		if (top + height > front->top + front->height) {
			const int covered = front->top + front->height - top;
			DoSetViewportPosition(front, left, top + covered, width, height - covered, shift);
		}
		return;
	}
	MovePicture(left, top, width, height, shift);
}

static void SetViewportPosition(Window *w, int x, int y)
{
	ViewPort *vp = w->viewport.get();
	const Point shift = {UnscaleByZoomLower(vp->virtual_left, vp->zoom) - UnscaleByZoomLower(x, vp->zoom),
		UnscaleByZoomLower(vp->virtual_top, vp->zoom) - UnscaleByZoomLower(y, vp->zoom)};
	vp->virtual_left = x;
	vp->virtual_top = y;
	if (shift == Point{}) return;
	if (_game_mode == GM_MENU) { // all is drawn anew, since the program's name in front of it doesn't move
		w->SetDirty();
		return;
	}

	const int left = std::max(vp->left, 0);
	const int top = std::max(vp->top, 0);
	const int width = std::min(vp->left + vp->width, _screen.width) - left;
	const int height = std::min(vp->top + vp->height, _screen.height) - top;
	if (width > 0 && height > 0) DoSetViewportPosition(w->z_front, left, top, width, height, shift);
}

/** Keeps the middle of the view on the map. */
static void ClampViewportToMap(const ViewPort *vp, int *x, int *y)
{
	const int middle_x = *x + vp->virtual_width / 2;
	const int middle_y = *y + vp->virtual_height / 2;

	/* The axes of the map, in quarters of world units. */
	const int u = Clamp(2 * middle_y - middle_x, 0, static_cast<int>(MapMaxX()) * TILE_SIZE * 4);
	const int v = Clamp(middle_x + 2 * middle_y, 0, static_cast<int>(MapMaxY()) * TILE_SIZE * 4);

	*x = (v - u) / 2 - vp->virtual_width / 2;
	*y = (u + v) / 4 - vp->virtual_height / 2;
}

/** One frame's way from a position towards another. */
static int ScrollStep(int from, int to)
{
	constexpr int PART_OF_THE_WAY = 4;
	const int limit = static_cast<int>(MapSizeX() + MapSizeY());
	return Clamp((to - from) / PART_OF_THE_WAY, -limit, limit);
}

/**
 * What a view shows that has scrolled to its position. Pictures and labels are drawn to be halved where the map's
 * corner lies on an odd column and an even row.
 */
static Point GetSharpPosition(const WindowViewPort &vp)
{
	const int column = UnscaleByZoomLower(vp.scroll_x, vp.zoom) - vp.left;
	const int row = UnscaleByZoomLower(vp.scroll_y, vp.zoom) - vp.top;
	return {vp.scroll_x + ScaleByZoom(AtSharpPixel(column) + 1 - column, vp.zoom),
		vp.scroll_y + ScaleByZoom(AtSharpPixel(row + 1) - row, vp.zoom)};
}

void LookAtScrollPosition(WindowViewPort &vp)
{
	const Point position = GetSharpPosition(vp);
	vp.virtual_left = position.x;
	vp.virtual_top = position.y;
}

void UpdateViewportPosition(Window *w)
{
	WindowViewPort *vp = w->viewport.get();
	int x, y, z;
	if (vp->follow_vehicle != WindowViewPort::NO_VEHICLE && GetVehiclePosition(vp->follow_vehicle, &x, &y, &z)) {
		const Point pt = MapXYZToViewport(vp, x, y, z);
		vp->scroll_x = pt.x;
		vp->scroll_y = pt.y;
	} else {
		ClampViewportToMap(vp, &vp->dest_scroll_x, &vp->dest_scroll_y);
		if (_settings_client.gui.smooth_scroll) {
			vp->scroll_x += ScrollStep(vp->scroll_x, vp->dest_scroll_x);
			vp->scroll_y += ScrollStep(vp->scroll_y, vp->dest_scroll_y);
		} else {
			vp->scroll_x = vp->dest_scroll_x;
			vp->scroll_y = vp->dest_scroll_y;
		}
		ClampViewportToMap(vp, &vp->scroll_x, &vp->scroll_y);
	}

	const Point position = GetSharpPosition(*vp);
	SetViewportPosition(w, position.x, position.y);
}

/* Going somewhere. */

bool ScrollWindowTo(int x, int y, int z, Window *w, bool instant)
{
	if (z < 0) {
		const Point end = MapExtent();
		z = static_cast<int>(GetSlopeZ(Clamp(x, 0, end.x - 1), Clamp(y, 0, end.y - 1)));
	}

	WindowViewPort *vp = w->viewport.get();
	const Point pt = MapXYZToViewport(vp, x, y, z);
	vp->follow_vehicle = WindowViewPort::NO_VEHICLE;
	if (vp->dest_scroll_x == pt.x && vp->dest_scroll_y == pt.y) return false;

	if (instant) vp->JumpTo(pt.x, pt.y);
	vp->dest_scroll_x = pt.x;
	vp->dest_scroll_y = pt.y;
	return true;
}

void StopFollowing(Window *w)
{
	WindowViewPort &vp = *w->viewport;
	int x, y, z;
	if (GetVehiclePosition(vp.follow_vehicle, &x, &y, &z)) ScrollWindowTo(x, y, z, w, true);
	vp.follow_vehicle = WindowViewPort::NO_VEHICLE;
}

void ScrollView(WindowViewPort &view, Point pixels)
{
	view.JumpTo(view.scroll_x + ScaleByZoom(pixels.x, view.zoom), view.scroll_y + ScaleByZoom(pixels.y, view.zoom));
}

bool ScrollMainWindowToTile(TileIndex tile, bool instant)
{
	const int x = static_cast<int>(TileX(tile)) * TILE_SIZE + TILE_SIZE / 2;
	const int y = static_cast<int>(TileY(tile)) * TILE_SIZE + TILE_SIZE / 2;
	return ScrollMainWindowTo(x, y, -1, instant);
}

void HandleZoomMessage(Window *w, const ViewPort *vp, uint8_t widget_zoom_in, uint8_t widget_zoom_out)
{
	w->SetWidgetDisabledState(widget_zoom_in, vp->zoom == ZOOM_NORMAL);
	w->SetWidgetDirty(widget_zoom_in);
	w->SetWidgetDisabledState(widget_zoom_out, vp->zoom == ZOOM_OUT_8X);
	w->SetWidgetDirty(widget_zoom_out);
}

/* From the screen to the world. */

static constexpr Point NOWHERE = {-1, -1};

static Point TranslateXYToTileCoord(const ViewPort *vp, int x, int y)
{
	x -= vp->left;
	y -= vp->top;
	if (x < 0 || x >= vp->width || y < 0 || y >= vp->height) return NOWHERE;

	x = (ScaleByZoom(x, vp->zoom) + vp->virtual_left) >> 2;
	y = (ScaleByZoom(y, vp->zoom) + vp->virtual_top) >> 1;

	/* The last row and column are no land. */
	const Point end = {MapExtent().x - TILE_SIZE - 1, MapExtent().y - TILE_SIZE - 1};
	constexpr int BEYOND_THE_NORTH = -4 * TILE_SIZE; ///< high land there is seen below the edge of flat land
	const int a = Clamp(y - x, BEYOND_THE_NORTH, end.x);
	const int b = Clamp(y + x, BEYOND_THE_NORTH, end.y);

	const int begin = HasFreeformEdges() ? TILE_SIZE : 0;
	const auto on_map = [&](int distance) {
		return Point{Clamp(a + distance, begin, end.x), Clamp(b + distance, begin, end.y)};
	};
	int z = 0;
	const auto look = [&](int distance) {
		const Point pt = on_map(distance);
		z = static_cast<int>(GetSlopeZ(pt.x, pt.y)) / 2;
	};

	/*
	 * The higher the land, the farther in front it is. Each look at the land there comes closer to the truth. It is
	 * approached from behind, because the lifted half of a tile hides the point behind it.
	 */
	for (int i = 0; i < 5; i++) look(std::max(z, 4) - 4);
	for (int malus = 3; malus > 0; malus--) look(std::max(z, malus) - malus);
	for (int i = 0; i < 5; i++) look(z);
	return on_map(z);
}

/** The point of the world at (x, y), in the view that is seen at the pointer's place. */
static Point GetTileFromScreenXY(int mouse_x, int mouse_y, int x, int y)
{
	const Window *w = FindWindowFromPt(mouse_x, mouse_y);
	if (w == nullptr || w->window_class == WCL_NEWS_WINDOW) return NOWHERE; // no tool works on a newspaper's picture
	const ViewPort *vp = IsPtInWindowViewport(w, mouse_x, mouse_y);
	return vp != nullptr ? TranslateXYToTileCoord(vp, x, y) : NOWHERE;
}

Point GetTileBelowCursor()
{
	const Point pos = _cursor.pos;
	return GetTileFromScreenXY(pos.x, pos.y, pos.x, pos.y);
}

Point GetTileZoomCenterWindow(bool in, Window *w)
{
	const ViewPort *vp = w->viewport.get();
	const Point pos = _cursor.pos;
	const int x = pos.x - vp->left;
	const int y = pos.y - vp->top;
	if (in) {
		return GetTileFromScreenXY(
			pos.x, pos.y, vp->left + (x >> 1) + (vp->width >> 2), vp->top + (y >> 1) + (vp->height >> 2));
	}
	return GetTileFromScreenXY(pos.x, pos.y, vp->left + vp->width - x, vp->top + vp->height - y);
}

/* Clicks. */

static bool ClickTile(TileIndex tile)
{
	const auto click = _tile_type_procs[GetTileType(tile)]->click_tile;
	return click != nullptr && click(tile);
}

/** A click beside the map is no click on anything else, either. */
static bool CheckClickOnLandscape(const ViewPort *vp, int x, int y)
{
	const Point pt = TranslateXYToTileCoord(vp, x, y);
	if (pt.x == NOWHERE.x) return true;

	const TileIndex seen = GetTileOfBodyAt(vp, x, y); // a building hides the tile behind it
	return (IsValidTile(seen) && ClickTile(seen)) || ClickTile(TileVirtXY(pt.x, pt.y));
}

bool HandleViewportClicked(const ViewPort *vp, int x, int y)
{
	if (CheckClickOnTown(vp, x, y) || CheckClickOnStation(vp, x, y) || CheckClickOnSign(vp, x, y)) return true;

	const bool handled = CheckClickOnLandscape(vp, x, y);
	Vehicle *v = CheckClickOnVehicle(vp, x, y);
	if (v == nullptr) return handled;
	HandleClickOnVehicle(v);
	return true;
}

/** The view below the pointer; null when there is none. */
static const ViewPort *GetViewUnderMouse()
{
	const Window *w = FindWindowFromPt(_cursor.pos.x, _cursor.pos.y);
	return w != nullptr ? IsPtInWindowViewport(w, _cursor.pos.x, _cursor.pos.y) : nullptr;
}

Vehicle *CheckMouseOverVehicle()
{
	const ViewPort *vp = GetViewUnderMouse();
	return vp != nullptr ? CheckClickOnVehicle(vp, _cursor.pos.x, _cursor.pos.y) : nullptr;
}

TileIndex GetTileOfBodyBelowCursor()
{
	const ViewPort *vp = GetViewUnderMouse();
	return vp != nullptr ? GetTileOfBodyAt(vp, _cursor.pos.x, _cursor.pos.y) : INVALID_TILE;
}

const BaseStation *CheckMouseOverStationName()
{
	const ViewPort *vp = GetViewUnderMouse();
	return vp != nullptr ? GetStationOfName(vp, _cursor.pos.x, _cursor.pos.y) : nullptr;
}
