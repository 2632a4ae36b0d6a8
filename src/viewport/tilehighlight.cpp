/**
 * Placement tools: who has the pointer, and which tiles it marks.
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
#include "gfx/cursor.h"
#include "grid/landscape.h"
#include "viewport/tile_place.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

// Keeps the tool in hand and its marks in _thd, which the drag code shares. SetObjectToPlace
// changes the tool and its owner, and PlaceObject passes a click to that owner.
// UpdateTileSelection works out the wanted marks, from the drag while tool_style is HLS_SIZING and
// otherwise from the tile below the pointer. It compares them with the current ones and has the
// screen drawn again only when they differ. The functions that set a size therefore show their
// effect at its next call.
TileSelectionState _thd;
PlacementMouseMode _special_mouse_mode;
// Set by PlaceObject when the button goes down; a drag reads it later as the place in the tile
// where it began.
Point _tile_fract_coords;
PlaceProc *_place_proc;

// Drops the direction that line and rail styles carry, so that a switch can compare the bare kind.
static constexpr HighLightStyle KindOf(HighLightStyle style) { return style & HLS_KIND_MASK; }

/* Marks on the screen. */

/** Draws the marked tiles again, a rectangle for each of their columns on the screen. */
static void SetSelectionTilesDirty()
{
	Point from = _thd.origin;
	Point size = _thd.size;
	// The outer area grows the tool's own size: a 2 by 2 tool with an offset of -4 and an outer
	// size of 8 tiles each way covers 10 by 10, 4 more on every side.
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
	// `top` and `bottom` are the ends of one column and step together to the next one eastwards.
	// For 2 by 2 tiles at (0, 0) both begin at (16, 0), then span (0, 0) to (16, 16), then meet at
	// (0, 16); after that bottom.x falls below top.x and the loop ends.
	while (bottom.x >= top.x) {
		const int x = RemapCoords(top.x, top.y, 0).x;
		const Point south = {bottom.x + SOUTH_CORNER, bottom.y + SOUTH_CORNER};
		// Height moves ground up the screen, so each end of the column subtracts the height of its
		// own outermost corner.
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
	// UpdateTileSelection does not compare the colour, so the marks have to be drawn again from
	// here.
	_thd.show_red = red;
	SetSelectionTilesDirty();
}

void SetRedErrorSquare(TileIndex tile)
{
	const TileIndex old = _thd.error_tile;
	// INVALID_TILE takes the mark away; then only the old tile is drawn again.
	if (tile == old) return;
	_thd.error_tile = tile;
	if (tile != INVALID_TILE) MarkTileDirtyByTile(tile);
	if (old != INVALID_TILE) MarkTileDirtyByTile(old);
}

void SetTileSelectSize(int w, int h)
{
	// This also drops the outer area, so SetTileSelectBigSize has to be called after it, not
	// before.
	_thd.want_size = {w * TILE_SIZE, h * TILE_SIZE};
	_thd.want_outer_size = {};
}

void SetTileSelectBigSize(int ox, int oy, int sx, int sy)
{
	_thd.outer_offset = {ox * TILE_SIZE, oy * TILE_SIZE};
	_thd.want_outer_size = {sx * TILE_SIZE, sy * TILE_SIZE};
}

/** What a drag has selected. */
static void WantDraggedTiles()
{
	// want_style is still HLS_NONE from UpdateTileSelection, so the marks vanish while the drag
	// has no end.
	if (_thd.drag_end.x == -1) return;

	// Both ends are rounded down and written back, so later steps of the drag start from tile
	// corners.
	const Point end = _thd.drag_end = CornerOf(_thd.drag_end);
	const Point start = _thd.drag_start = CornerOf(_thd.drag_start);
	_thd.want_origin = {std::min(start.x, end.x), std::min(start.y, end.y)};
	// The end tile counts too: from x = 64 to x = 16 the origin is 16 and the size 48 + 16 = 64,
	// or 4 tiles.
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
				// The tool fixes only the direction of the line; the place in the tile picks one
				// of the two pieces.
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
			// Half a tile is added and the rest cut off below: (26, 5) becomes (34, 13) and then
			// the corner (32, 0).
			pt = HalfTileSouth(pt);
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
	// The old marks have to be handled while the fields still describe them; after the assignments
	// their tiles would be unknown and the marks would stay on the screen.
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
	// A tool that drags and drops has HLS_NONE as its tool_style, so only the mouse mode shows
	// that it is in hand.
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
	if (_thd.show_red) SetSelectionRed(false);
	// Set after the old owner was told: if that window put its tool away by a nested call, the new
	// tool still wins.
	_thd.owner_class = window_class;
	_thd.owner_number = window_number;
	_thd.tool_style = style;
	_special_mouse_mode = MOUSE_MODE_NONE;
	if (style == HLS_DRAG) {
		_thd.tool_style = HLS_NONE; // nothing is marked on the map
		_special_mouse_mode = MOUSE_MODE_DRAG_DROP;
	} else if (style == HLS_SIZING) {
		// Nothing is marked until VpSetPresizeRange supplies both ends.
		_thd.drag_end.x = -1;
		_special_mouse_mode = MOUSE_MODE_PRESIZE;
	}

	if ((icon & ANIMCURSOR_FLAG) != 0) {
		// Without the flag the icon is an index, which has to lie within _animcursors.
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
	// The same shift as in WantTilesBelowCursor, so that the click goes to the marked corner.
	if (KindOf(_thd.tool_style) == HLS_POINT) pt = HalfTileSouth(pt);

	// This has to precede OnPlaceObject, because a window that starts a drag from there has
	// VpStartPlaceSizing read it.
	_tile_fract_coords = PlaceInTile(pt);
	if (Window *w = GetCallbackWnd()) w->OnPlaceObject(pt, TileOf(pt));
}
