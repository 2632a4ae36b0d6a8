/**
 * Placement tools: who has the pointer, which tiles it marks, and how a drag snaps to lines and areas.
 *
 * Invariant: the marks on the screen are those of `style`, `origin`, `size` and `outer_size`; what begins with "want"
 * is what the next event of the pointer will show.
 */
#include "viewport/tilehighlight.h"

#include <algorithm>
#include <cstdlib>

#include "base/log.h"
#include "base/math_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "gfx/cursor.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "settings/settings_type.h"
#include "viewport/viewport_func.h"
#include "window/tooltip.h"
#include "window/window.h"

TileSelectionState _thd;
PlacementMouseMode _special_mouse_mode;
Point _tile_fract_coords;
PlaceProc *_place_proc;

static constexpr int TILE_MASK = ~(TILE_SIZE - 1);

/* Points are in world units; these tell the tile that one is in. */

static constexpr Point CornerOf(Point pt) { return {pt.x & TILE_MASK, pt.y & TILE_MASK}; }
static constexpr Point PlaceInTile(Point pt) { return {pt.x & ~TILE_MASK, pt.y & ~TILE_MASK}; }
static TileIndex TileOf(Point pt) { return TileVirtXY(pt.x, pt.y); }
static Point CornerOf(TileIndex tile)
{
	return {static_cast<int>(TileX(tile)) * TILE_SIZE, static_cast<int>(TileY(tile)) * TILE_SIZE};
}

static constexpr HighLightStyle KindOf(HighLightStyle style) { return style & HLS_KIND_MASK; }
/** The track of a line, or a single piece. */
static constexpr Track TrackOf(HighLightStyle style) { return static_cast<Track>(style & HLS_DIRECTION_MASK); }
static constexpr HighLightStyle LineStyle(int direction) { return HLS_LINE | static_cast<HighLightStyle>(direction); }

/* Which piece of track lies under a place in a tile. */

/** Whether a place in a tile is nearer to its north corner than to the south one. */
static constexpr bool IsUpperHalf(Point at) { return at.x + at.y < TILE_SIZE; }
/** Whether it is nearer to the west corner than to the east one. */
static constexpr bool IsLeftHalf(Point at) { return at.x > at.y; }

/** The straight pieces lie in the middle, and the others in the four corners around them. */
static Track GetTrackPieceAt(Point at)
{
	/* By x, then by y. Rows 0 to 5 are all alike, and so are rows 10 to 15. */
	static constexpr uint8_t _autorail_piece[6][TILE_SIZE] = {
		{2, 2, 2, 2, 2, 2, 0, 0, 0, 0, 5, 5, 5, 5, 5, 5},
		{1, 1, 1, 1, 1, 1, 0, 0, 0, 1, 1, 1, 1, 1, 1, 1},
		{1, 1, 1, 1, 1, 1, 1, 0, 1, 1, 1, 1, 1, 1, 1, 1},
		{1, 1, 1, 1, 1, 1, 1, 1, 0, 1, 1, 1, 1, 1, 1, 1},
		{1, 1, 1, 1, 1, 1, 1, 0, 0, 0, 1, 1, 1, 1, 1, 1},
		{4, 4, 4, 4, 4, 4, 0, 0, 0, 0, 3, 3, 3, 3, 3, 3},
	};
	return static_cast<Track>(_autorail_piece[Clamp(at.x, 5, 10) - 5][at.y]);
}

/* Marks on the screen. */

/** Draws the marked tiles again, a rectangle for each of their columns on the screen. */
static void SetSelectionTilesDirty()
{
	Point from = _thd.origin;
	Point size = _thd.size;
	if (_thd.outer_size.x != 0) {
		from = {from.x + _thd.outer_offset.x, from.y + _thd.outer_offset.y};
		size = {size.x + _thd.outer_size.x, size.y + _thd.outer_size.y};
	}
	const int max_x = static_cast<int>(MapMaxX()) * TILE_SIZE;
	const int max_y = static_cast<int>(MapMaxY()) * TILE_SIZE;
	const Point first = {Clamp(from.x, 0, max_x), Clamp(from.y, 0, max_y)};
	const Point last = {Clamp(from.x + size.x - TILE_SIZE, 0, max_x), Clamp(from.y + size.y - TILE_SIZE, 0, max_y)};

	constexpr int SOUTH_CORNER = TILE_SIZE - 1;
	const auto height = [](int x, int y) { return static_cast<int>(GetSlopeZ(x, y)); };
	Point top = {last.x, first.y}; // the westernmost column has one tile
	Point bottom = top;
	while (bottom.x >= top.x) {
		const int x = RemapCoords(top.x, top.y, 0).x;
		const Point south = {bottom.x + SOUTH_CORNER, bottom.y + SOUTH_CORNER};
		MarkAllViewportsDirty(x - 34, top.x + top.y - height(top.x, top.y) - 12, x + 34,
			south.x + south.y - height(south.x, south.y) + 4);

		if (top.x > first.x) {
			top.x -= TILE_SIZE;
		} else {
			top.y += TILE_SIZE;
		}
		if (bottom.y < last.y) {
			bottom.y += TILE_SIZE;
		} else {
			bottom.x -= TILE_SIZE;
		}
	}
}

void SetSelectionRed(bool red)
{
	_thd.show_red = red;
	SetSelectionTilesDirty();
}

void SetRedErrorSquare(TileIndex tile)
{
	const TileIndex old = _thd.error_tile;
	if (tile == old) return;
	_thd.error_tile = tile;
	if (tile != INVALID_TILE) MarkTileDirtyByTile(tile);
	if (old != INVALID_TILE) MarkTileDirtyByTile(old);
}

void SetTileSelectSize(int w, int h)
{
	_thd.want_size = {w * TILE_SIZE, h * TILE_SIZE};
	_thd.want_outer_size = {};
}

void SetTileSelectBigSize(int ox, int oy, int sx, int sy)
{
	_thd.outer_offset = {ox * TILE_SIZE, oy * TILE_SIZE};
	_thd.want_outer_size = {sx * TILE_SIZE, sy * TILE_SIZE};
}

void VpSetPlaceSizingLimit(int limit) { _thd.size_limit = static_cast<uint8_t>(limit); }

/** What a drag has selected. */
static void WantDraggedTiles()
{
	if (_thd.drag_end.x == -1) return;

	const Point end = _thd.drag_end = CornerOf(_thd.drag_end);
	const Point start = _thd.drag_start = CornerOf(_thd.drag_start);
	_thd.want_origin = {std::min(start.x, end.x), std::min(start.y, end.y)};
	_thd.want_size = {std::abs(end.x - start.x) + TILE_SIZE, std::abs(end.y - start.y) + TILE_SIZE};
	_thd.want_style = _thd.drag_style;
}

/** What a click would mean. */
static void WantTilesBelowCursor()
{
	Point pt = GetTileBelowCursor();
	if (pt.x == -1) return;

	const Point at = PlaceInTile(pt);
	switch (KindOf(_thd.tool_style)) {
		case HLS_LINE:
			switch (TrackOf(_thd.tool_style)) {
				case TRACK_X: _thd.want_style = LineStyle(TRACK_X); break;
				case TRACK_Y: _thd.want_style = LineStyle(TRACK_Y); break;
				case TRACK_UPPER:
				case TRACK_LOWER:
					_thd.want_style = LineStyle(at.x + at.y <= TILE_SIZE ? TRACK_UPPER : TRACK_LOWER);
					break;
				case TRACK_LEFT:
				case TRACK_RIGHT: _thd.want_style = LineStyle(IsLeftHalf(at) ? TRACK_LEFT : TRACK_RIGHT); break;
				default: NOT_REACHED();
			}
			_thd.drag_start = CornerOf(pt);
			break;
		case HLS_AREA: _thd.want_style = HLS_AREA; break;
		case HLS_POINT:
			/* The nearest corner. */
			_thd.want_style = HLS_POINT;
			pt = {pt.x + TILE_SIZE / 2, pt.y + TILE_SIZE / 2};
			break;
		case HLS_RAIL: _thd.want_style = HLS_RAIL | static_cast<HighLightStyle>(GetTrackPieceAt(at)); break;
		default: NOT_REACHED();
	}
	_thd.want_origin = CornerOf(pt);
}

void UpdateTileSelection()
{
	_thd.want_style = HLS_NONE;
	if (_thd.tool_style == HLS_SIZING) {
		WantDraggedTiles();
	} else if (_thd.tool_style != HLS_NONE) {
		WantTilesBelowCursor();
	}

	if (_thd.style == _thd.want_style && _thd.origin == _thd.want_origin && _thd.size == _thd.want_size &&
		_thd.outer_size == _thd.want_outer_size) {
		return;
	}
	if (_thd.style != HLS_NONE) SetSelectionTilesDirty();
	_thd.style = _thd.want_style;
	_thd.origin = _thd.want_origin;
	_thd.size = _thd.want_size;
	_thd.outer_size = _thd.want_outer_size;
	_thd.changed = 0xFF;
	if (_thd.style != HLS_NONE) SetSelectionTilesDirty();
}

/* Tools. */

static constexpr AnimCursor LAST_FRAME = {AnimCursor::END_SPRITE, 0};

static constexpr AnimCursor _demolish_animcursor[] = {{SPR_CURSOR_DEMOLISH, 8}, {SPR_CURSOR_DEMOLISH + 1, 8},
	{SPR_CURSOR_DEMOLISH + 2, 8}, {SPR_CURSOR_DEMOLISH + 3, 8}, LAST_FRAME};
static constexpr AnimCursor _lower_land_animcursor[] = {
	{SPR_CURSOR_LOWER_LAND, 10}, {SPR_CURSOR_LOWER_LAND + 1, 10}, {SPR_CURSOR_LOWER_LAND + 2, 29}, LAST_FRAME};
static constexpr AnimCursor _raise_land_animcursor[] = {
	{SPR_CURSOR_RAISE_LAND, 10}, {SPR_CURSOR_RAISE_LAND + 1, 10}, {SPR_CURSOR_RAISE_LAND + 2, 29}, LAST_FRAME};
static constexpr AnimCursor _order_goto_animcursor[] = {
	{SPR_CURSOR_GOTO, 10}, {SPR_CURSOR_GOTO + 1, 10}, {SPR_CURSOR_GOTO + 2, 29}, LAST_FRAME};
static constexpr AnimCursor _build_signals_animcursor[] = {
	{SPR_CURSOR_SIGNALS, 20}, {SPR_CURSOR_SIGNALS + 1, 20}, LAST_FRAME};

/** By the numbers of ANIMCURSOR_DEMOLISH and its followers. */
static constexpr const AnimCursor *_animcursors[] = {_demolish_animcursor, _lower_land_animcursor,
	_raise_land_animcursor, _order_goto_animcursor, _build_signals_animcursor};

void SetObjectToPlace(SpriteID icon, PaletteID pal, HighLightStyle style, WindowClass window_class, int window_number)
{
	if (_thd.tool_style != HLS_NONE || _special_mouse_mode == MOUSE_MODE_DRAG_DROP) {
		Window *w = FindWindowById(_thd.owner_class, _thd.owner_number);
		if (w != nullptr) {
			/* The window may put the tool away itself, and must not hear of that again. */
			_thd.owner_class = WCL_INVALID;
			w->OnPlaceObjectAbort();
		}
	}

	_place_proc = nullptr; // who takes a tool that has one names it afterwards
	SetTileSelectSize(1, 1);
	_thd.show_red = false;
	_thd.owner_class = window_class;
	_thd.owner_number = window_number;
	_thd.tool_style = style;
	_special_mouse_mode = MOUSE_MODE_NONE;
	if (style == HLS_DRAG) {
		_thd.tool_style = HLS_NONE; // nothing is marked on the map
		_special_mouse_mode = MOUSE_MODE_DRAG_DROP;
	} else if (style == HLS_SIZING) {
		_thd.drag_end.x = -1;
		_special_mouse_mode = MOUSE_MODE_PRESIZE;
	}

	if ((icon & ANIMCURSOR_FLAG) != 0) {
		SetAnimatedMouseCursor(_animcursors[icon & ~ANIMCURSOR_FLAG]);
	} else {
		SetMouseCursor(icon, pal);
	}
}

void SetObjectToPlaceWnd(SpriteID icon, PaletteID pal, HighLightStyle style, Window *w)
{
	SetObjectToPlace(icon, pal, style, w->window_class, w->window_number);
}

void ResetObjectToPlace() { SetObjectToPlace(0, 0, HLS_NONE, WCL_MAIN_WINDOW, 0); }

void PlaceObject()
{
	Point pt = GetTileBelowCursor();
	if (pt.x == -1) return;
	if (KindOf(_thd.tool_style) == HLS_POINT) pt = {pt.x + TILE_SIZE / 2, pt.y + TILE_SIZE / 2};

	_tile_fract_coords = PlaceInTile(pt);
	if (Window *w = GetCallbackWnd()) w->OnPlaceObject(pt, TileOf(pt));
}

/* Drags. */

void VpStartPlaceSizing(TileIndex tile, ViewportPlaceMethod method, ViewportDragDropSelectionProcess process)
{
	_thd.drag_process = process;
	_thd.drag_method = method;
	_thd.drag_start = CornerOf(tile);
	if (method == PLACE_LONGER_AXIS || method == PLACE_KEEP_X || method == PLACE_KEEP_Y) {
		_thd.drag_start = {_thd.drag_start.x + TILE_SIZE / 2, _thd.drag_start.y + TILE_SIZE / 2};
	}
	_thd.drag_end = _thd.drag_start;

	if (_thd.tool_style == HLS_AREA) {
		_thd.drag_style = HLS_AREA;
	} else if ((_thd.tool_style & (HLS_LINE | HLS_RAIL)) != 0) {
		_thd.drag_style = _thd.style;
	} else {
		_thd.drag_style = HLS_POINT;
	}
	_thd.tool_style = HLS_SIZING;
	_special_mouse_mode = MOUSE_MODE_SIZING;
}

/** The tool that is in hand again after a drag. */
static HighLightStyle GetToolStyleAfterDrag()
{
	if (_thd.drag_style == HLS_AREA || (_thd.drag_method & PLACE_SIGNAL_PIECES) != 0) return HLS_AREA;
	if ((_thd.drag_method & PLACE_RAIL_PIECES) == 0) return HLS_POINT;
	return _thd.drag_method == PLACE_RAIL_PIECES ? HLS_RAIL : _thd.drag_style;
}

EventState VpHandlePlaceSizingDrag()
{
	if (_special_mouse_mode != MOUSE_MODE_SIZING) return ES_NOT_HANDLED;

	Window *w = FindWindowById(_thd.owner_class, _thd.owner_number);
	if (w == nullptr) {
		ResetObjectToPlace();
		return ES_HANDLED;
	}
	if (_left_button_down) {
		w->OnPlaceDrag(_thd.drag_method, _thd.drag_process, GetTileBelowCursor());
		return ES_HANDLED;
	}

	_special_mouse_mode = MOUSE_MODE_NONE;
	_thd.tool_style = GetToolStyleAfterDrag();
	SetTileSelectSize(1, 1);
	w->OnPlaceMouseUp(
		_thd.drag_method, _thd.drag_process, _thd.drag_end, TileOf(_thd.drag_start), TileOf(_thd.drag_end));
	return ES_HANDLED;
}

/* How long a drag is, and how far it climbs. */

/** A line whose two ends lie on each other's other side when it has an even length. */
static constexpr uint8_t flip_style_direction[] = {TRACK_X, TRACK_Y, TRACK_LOWER, TRACK_UPPER, TRACK_RIGHT, TRACK_LEFT};

/** The height of the higher of two corners. */
static int HigherOf(TileIndex tile, const TileIndexDiffC (&corners)[2])
{
	const auto height = [tile](TileIndexDiffC c) { return TileHeight(tile + ToTileIndexDiff(c)); };
	return static_cast<int>(std::max(height(corners[0]), height(corners[1])));
}

/** How much higher the end of a drag lies than its start, as it is shown. */
static int CalcHeightdiff(HighLightStyle style, unsigned distance, TileIndex start_tile, TileIndex end_tile)
{
	constexpr int SHOWN_PER_LEVEL = 25;
	/* The corners at which a line begins and ends, by direction. */
	static constexpr TileIndexDiffC LINE_START[][2] = {
		{{1, 0}, {1, 1}}, {{0, 1}, {1, 1}}, {{1, 0}, {0, 0}}, {{1, 0}, {1, 1}}, {{1, 0}, {1, 1}}, {{0, 1}, {1, 1}}};
	static constexpr TileIndexDiffC LINE_END[][2] = {
		{{0, 1}, {0, 0}}, {{1, 0}, {0, 0}}, {{0, 1}, {0, 0}}, {{1, 1}, {0, 1}}, {{1, 0}, {0, 0}}, {{0, 0}, {0, 1}}};

	if (start_tile == end_tile) return 0;
	const unsigned x0 = TileX(start_tile), y0 = TileY(start_tile);
	const unsigned x1 = TileX(end_tile), y1 = TileY(end_tile);
	const bool is_line = (style & (HLS_LINE | HLS_RAIL)) != 0;
	if (!is_line && (style & (HLS_AREA | HLS_POINT)) == 0) NOT_REACHED();

	const bool swapped = is_line ? x0 < x1 || (x0 == x1 && y0 < y1) : x0 != x1 && y1 < y0;
	if (swapped) std::swap(start_tile, end_tile);

	int h0, h1;
	if (is_line) {
		int direction = TrackOf(style);
		if (swapped && distance % 2 == 0) direction = flip_style_direction[direction];
		h0 = HigherOf(start_tile, LINE_START[direction]);
		if (distance % 2 == 0) direction = flip_style_direction[direction];
		h1 = HigherOf(end_tile, LINE_END[direction]);
	} else if ((style & HLS_AREA) != 0) {
		const bool along_x = TileX(start_tile) < TileX(end_tile);
		h0 = static_cast<int>(TileHeight(start_tile + (along_x ? 0 : TileDiffXY(1, 0))));
		h1 = static_cast<int>(TileHeight(end_tile + (along_x ? TileDiffXY(1, 1) : TileDiffXY(0, 1))));
	} else {
		h0 = static_cast<int>(TileHeight(start_tile));
		h1 = static_cast<int>(TileHeight(end_tile));
	}
	return (swapped ? h0 - h1 : h1 - h0) * SHOWN_PER_LEVEL;
}

/** Tells a size and, when there is one, a difference in height. */
static void ShowMeasurement(StringID flat, StringID with_height, std::vector<StringParameter> params, int height)
{
	if (height != 0) params.emplace_back(static_cast<uint64_t>(static_cast<int64_t>(height)));
	GuiShowTooltips(height != 0 ? with_height : flat, std::move(params), true);
}

static void ShowLength(unsigned length, int height)
{
	ShowMeasurement(TXT_VIEWPORT_MEASURE_LENGTH, TXT_VIEWPORT_MEASURE_LENGTH_HEIGHT, {length}, height);
}

static void MeasureLine(Point end, int direction)
{
	const TileIndex t0 = TileOf(_thd.drag_start), t1 = TileOf(end);
	const unsigned distance = DistanceManhattan(t0, t1);
	if (distance == 0) {
		GuiShowTooltips(0, {}, true);
	} else {
		ShowLength(distance + 1, CalcHeightdiff(LineStyle(direction), 0, t0, t1));
	}
}

static void MeasureArea(Point end)
{
	const TileIndex t0 = TileOf(_thd.drag_start), t1 = TileOf(end);
	const unsigned size_x = std::abs(static_cast<int>(TileX(t0)) - static_cast<int>(TileX(t1))) + 1;
	const unsigned size_y = std::abs(static_cast<int>(TileY(t0)) - static_cast<int>(TileY(t1))) + 1;
	if (size_x == 1 && size_y == 1) {
		GuiShowTooltips(0, {}, true);
		return;
	}
	HighLightStyle style = _thd.drag_style;
	if ((style & HLS_AREA) != 0 && size_x == 1) {
		style = LineStyle(TRACK_Y);
	} else if ((style & HLS_AREA) != 0 && size_y == 1) {
		style = LineStyle(TRACK_X);
	}
	ShowMeasurement(TXT_VIEWPORT_MEASURE_AREA, TXT_VIEWPORT_MEASURE_AREA_HEIGHT, {size_x, size_y},
		CalcHeightdiff(style, 0, t0, t1));
}

static void MeasureTrack(HighLightStyle style, Point end)
{
	const TileIndex t0 = TileOf(_thd.drag_start), t1 = TileOf(end);
	const unsigned distance = DistanceManhattan(t0, t1);
	if (distance == 0) {
		GuiShowTooltips(0, {}, true);
		return;
	}
	const bool diagonal = TrackOf(style) > TRACK_Y; // on the map, and two pieces on most tiles
	ShowLength(diagonal ? (distance + 2) / 2 : distance + 1, CalcHeightdiff(style, distance + 1, t0, t1));
}

/** Drags over whole tiles. */
static void SelectTiles(Point pt, ViewportPlaceMethod method)
{
	const Point start = _thd.drag_start;
	if (_thd.drag_style == HLS_POINT) pt = {pt.x + TILE_SIZE / 2, pt.y + TILE_SIZE / 2};

	const int limit = (_thd.size_limit - 1) * TILE_SIZE;
	const auto cap = [limit](int value, int around) { return Clamp(value, around - limit, around + limit); };
	if (method == PLACE_LONGER_AXIS) {
		method = std::abs(start.y - pt.y) < std::abs(start.x - pt.x) ? PLACE_KEEP_Y : PLACE_KEEP_X;
	}

	const bool measure = _settings_client.gui.measure_tooltip;
	switch (method) {
		case PLACE_KEEP_X:
		case PLACE_KEEP_X_CAPPED:
			pt.x = start.x;
			if (method == PLACE_KEEP_X_CAPPED && limit > 0) pt.y = cap(pt.y, start.y);
			if (measure) MeasureLine(pt, TRACK_Y);
			break;
		case PLACE_KEEP_Y:
		case PLACE_KEEP_Y_CAPPED:
			pt.y = start.y;
			if (method == PLACE_KEEP_Y_CAPPED && limit > 0) pt.x = cap(pt.x, start.x);
			if (measure) MeasureLine(pt, TRACK_X);
			break;
		case PLACE_AREA:
		case PLACE_AREA_CAPPED:
			if (method == PLACE_AREA_CAPPED && limit >= 0) pt = {cap(pt.x, start.x), cap(pt.y, start.y)};
			if (measure) MeasureArea(pt);
			break;
		default: NOT_REACHED();
	}
	_thd.drag_end = pt;
}

/* Drags over track. */

/** What is marked, and where it ends. */
struct TrackSelection {
	HighLightStyle style;
	Point end;
};

/**
 * Two tiles side by side: the track goes round a corner when the drag began and ends near that corner. `to` is the way
 * from the first tile to the second.
 */
static Track Check2x1AutoRail(DiagDirection to, Point pt)
{
	const Point from = _tile_fract_coords;
	const Point at = PlaceInTile(pt);
	const auto near_west = [](Point p) { return p.x - p.y > 3; };
	const auto near_east = [](Point p) { return p.x - p.y < -3; };
	const auto near_north = [](Point p) { return p.x + p.y < 13; };
	const auto near_south = [](Point p) { return p.x + p.y >= 20; };

	switch (to) {
		case DIAGDIR_SE:
			if (near_south(from) && near_north(at)) return TRACK_LOWER;
			return near_east(from) && near_west(at) ? TRACK_RIGHT : TRACK_Y;
		case DIAGDIR_NW:
			if (near_west(from) && near_east(at)) return TRACK_LEFT;
			return near_north(from) && near_south(at) ? TRACK_UPPER : TRACK_Y;
		case DIAGDIR_SW:
			if (near_west(from) && near_east(at)) return TRACK_LEFT;
			return near_south(from) && near_north(at) ? TRACK_LOWER : TRACK_X;
		case DIAGDIR_NE:
			if (near_east(from) && near_west(at)) return TRACK_RIGHT;
			return near_north(from) && near_south(at) ? TRACK_UPPER : TRACK_X;
		default: NOT_REACHED();
	}
}

/** A line of corner pieces, which runs straight up, down or across the screen; it ends with the shorter side. */
static TrackSelection SelectDiagonal(Point pt, int size_x, int size_y)
{
	const Point start = _thd.drag_start;
	const Point at = PlaceInTile(pt);
	const bool to_south_x = pt.x > start.x;
	const bool to_south_y = pt.y > start.y;

	if (size_x == size_y) {
		if (to_south_x == to_south_y) return {LineStyle(IsLeftHalf(at) ? TRACK_LEFT : TRACK_RIGHT), pt};
		return {LineStyle(IsUpperHalf(at) ? TRACK_UPPER : TRACK_LOWER), pt};
	}

	const bool too_far_x = size_x > size_y;
	const Point end = too_far_x ? Point{to_south_x ? start.x + size_y : start.x - size_y, pt.y}
								: Point{pt.x, to_south_y ? start.y + size_x : start.y - size_x};
	if (to_south_x == to_south_y) return {LineStyle(to_south_x == too_far_x ? TRACK_LEFT : TRACK_RIGHT), end};
	return {LineStyle(to_south_x == too_far_x ? TRACK_LOWER : TRACK_UPPER), end};
}

/** Any line that is near the pointer. */
static TrackSelection SelectFreeLine(Point pt, bool signals)
{
	const Point start = _thd.drag_start;
	const Point corner = CornerOf(pt);
	const int dx = start.x - corner.x;
	const int dy = start.y - corner.y;

	if (dx == 0 && dy == 0) {
		return {signals ? HLS_AREA : HLS_RAIL | static_cast<HighLightStyle>(GetTrackPieceAt(PlaceInTile(pt))), pt};
	}
	if (dy == 0) {
		Track track = TRACK_X;
		if (std::abs(dx) == TILE_SIZE) track = Check2x1AutoRail(dx > 0 ? DIAGDIR_NE : DIAGDIR_SW, pt);
		return {LineStyle(track), {pt.x, start.y}};
	}
	if (dx == 0) {
		Track track = TRACK_Y;
		if (std::abs(dy) == TILE_SIZE) track = Check2x1AutoRail(dy > 0 ? DIAGDIR_NW : DIAGDIR_SE, pt);
		return {LineStyle(track), {start.x, pt.y}};
	}

	const int size_x = std::abs(dx) + TILE_SIZE;
	const int size_y = std::abs(dy) + TILE_SIZE;
	if (2 * size_y < size_x) return {LineStyle(TRACK_X), {pt.x, start.y}};
	if (2 * size_x < size_y) return {LineStyle(TRACK_Y), {start.x, pt.y}};
	return SelectDiagonal(pt, size_x, size_y);
}

/** A line that runs across the screen: x + y stays. */
static TrackSelection SelectScreenHorizontal(Point pt)
{
	const Point start = _thd.drag_start;
	const Point corner = CornerOf(pt);
	const int side = (start.x - corner.x) + (start.y - corner.y);
	if (side == 0) return {LineStyle(IsUpperHalf(PlaceInTile(pt)) ? TRACK_UPPER : TRACK_LOWER), pt};

	const int way = ((start.x - pt.x) - (start.y - pt.y)) / 2;
	const int whole_tiles = way & TILE_MASK;
	Point end = {start.x - whole_tiles, start.y + whole_tiles};
	if ((way & ~TILE_MASK) >= 9) {
		if (side < 0) {
			end.y += TILE_SIZE;
		} else {
			end.x -= TILE_SIZE;
		}
	}

	/* Along the line back onto the map. */
	const int max_x = static_cast<int>(MapSizeX() - 2) * TILE_SIZE;
	const int max_y = static_cast<int>(MapSizeY() - 2) * TILE_SIZE;
	if (end.x < 0) end = {0, end.y + end.x};
	if (end.y < 0) end = {end.x + end.y, 0};
	if (end.x > max_x) end = {max_x, end.y + end.x - max_x};
	if (end.y > max_y) end = {end.x + end.y - max_y, max_y};
	return {LineStyle(side < 0 ? TRACK_LOWER : TRACK_UPPER), end};
}

/** A line that runs up or down the screen: x - y stays. */
static TrackSelection SelectScreenVertical(Point pt)
{
	const Point start = _thd.drag_start;
	const Point corner = CornerOf(pt);
	const int side = (start.x - corner.x) - (start.y - corner.y);
	if (side == 0) return {LineStyle(IsLeftHalf(PlaceInTile(pt)) ? TRACK_LEFT : TRACK_RIGHT), pt};

	const int way = ((start.x - pt.x) + (start.y - pt.y) + TILE_SIZE) / 2;
	const int whole_tiles = way & TILE_MASK;
	Point end = {start.x - whole_tiles, start.y - whole_tiles};
	if ((way & ~TILE_MASK) >= 9) {
		if (side < 0) {
			end.y -= TILE_SIZE;
		} else {
			end.x -= TILE_SIZE;
		}
	}

	const int max_x = static_cast<int>(MapSizeX() - 2) * TILE_SIZE;
	const int max_y = static_cast<int>(MapSizeY() - 2) * TILE_SIZE;
	if (end.x < 0) end = {0, end.y - end.x};
	if (end.y < 0) end = {end.x - end.y, 0};
	if (end.x > max_x) end = {max_x, end.y - (end.x - max_x)};
	if (end.y > max_y) end = {end.x - (end.y - max_y), max_y};
	return {LineStyle(side < 0 ? TRACK_LEFT : TRACK_RIGHT), end};
}

static TrackSelection SelectTrack(Point pt, ViewportPlaceMethod method)
{
	const Point start = _thd.drag_start;
	switch (method & PLACE_BASE_MASK) {
		case PLACE_LONGER_AXIS: return SelectFreeLine(pt, (method & PLACE_SIGNAL_PIECES) != 0);
		case PLACE_KEEP_X: return {LineStyle(TRACK_Y), {start.x, pt.y}};
		case PLACE_KEEP_Y: return {LineStyle(TRACK_X), {pt.x, start.y}};
		case PLACE_SCREEN_HORIZONTAL: return SelectScreenHorizontal(pt);
		case PLACE_SCREEN_VERTICAL: return SelectScreenVertical(pt);
		default: NOT_REACHED();
	}
}

void VpSelectTilesWithMethod(int x, int y, ViewportPlaceMethod method)
{
	if (x == -1) {
		_thd.drag_end.x = -1;
		return;
	}
	if ((method & (PLACE_RAIL_PIECES | PLACE_SIGNAL_PIECES)) == 0) {
		SelectTiles({x, y}, method);
		return;
	}
	const TrackSelection selection = SelectTrack({x, y}, method);
	if (_settings_client.gui.measure_tooltip) MeasureTrack(selection.style, selection.end);
	_thd.drag_style = selection.style;
	_thd.drag_end = selection.end;
}

void VpSetPresizeRange(TileIndex from, TileIndex to)
{
	_thd.drag_style = HLS_AREA;
	_thd.drag_end = CornerOf(to);
	_thd.drag_start = CornerOf(from);

	const unsigned length = DistanceManhattan(from, to) + 1;
	if (length >= 2 && _settings_client.gui.measure_tooltip) ShowLength(length, 0);
}
