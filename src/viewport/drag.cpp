/**
 * Drags of placement tools, from the pressed button to the released one, and how their ends snap to lines, areas and
 * pieces of track.
 */
#include <cstdlib>

#include "base/log.h"
#include "base/math_func.h"
#include "gfx/cursor.h"
#include "grid/tile_map.h"
#include "settings/client_settings.h"
#include "viewport/drag_measure.h"
#include "viewport/tile_place.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

// Turns the movement of a held mouse button into a pair of ends, drag_start and drag_end, in the
// shared _thd. VpStartPlaceSizing has to come first: it records tile, method and procedure and
// switches the mouse to sizing. While the button is down, VpHandlePlaceSizingDrag hands the
// pointer to VpSelectTilesWithMethod, which treats plain tiles and track apart; on release it
// calls the recorded procedure. The track selectors only return a style and an end, which are then
// stored together. An end whose x is -1 means that nothing is selected.
void VpSetPlaceSizingLimit(int limit) { _thd.size_limit = static_cast<uint8_t>(limit); }

void VpStartPlaceSizing(TileIndex tile, ViewportPlaceMethod method, DragProc *proc)
{
	_thd.drag_proc = proc;
	// PlaceObject has left here where in the tile the button went down. Only that part of
	// drag_pointer is reported at the end, so a release before the first movement still gives the
	// right spot.
	_thd.drag_pointer = _tile_fract_coords;
	_thd.drag_method = method;
	_thd.drag_start = CornerOf(tile);
	// The comparison is exact: capped methods, and those with a rail or signal bit, keep the
	// tile's corner as their start.
	if (method == PLACE_LONGER_AXIS || method == PLACE_KEEP_X || method == PLACE_KEEP_Y) {
		_thd.drag_start = HalfTileSouth(_thd.drag_start);
	}
	_thd.drag_end = _thd.drag_start;

	// tool_style has to be read before it becomes HLS_SIZING below. Line and rail tools take over
	// `style`, the mark on the screen, because it already names the piece under the pointer.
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
	// During a drag tool_style is HLS_SIZING, so the tool is worked out from drag_style and the
	// method. A free rail tool returns to HLS_RAIL, whose piece follows the pointer again; a fixed
	// line keeps its drag_style.
	if (_thd.drag_style == HLS_AREA || (_thd.drag_method & PLACE_SIGNAL_PIECES) != 0) return HLS_AREA;
	if ((_thd.drag_method & PLACE_RAIL_PIECES) == 0) return HLS_POINT;
	return _thd.drag_method == PLACE_RAIL_PIECES ? HLS_RAIL : _thd.drag_style;
}

EventState VpHandlePlaceSizingDrag()
{
	if (_special_mouse_mode != MOUSE_MODE_SIZING) return ES_NOT_HANDLED;

	// Without a window that owns the tool the drag ends here, and drag_proc is not called.
	if (GetCallbackWnd() == nullptr) {
		ResetObjectToPlace();
		return ES_HANDLED;
	}
	if (_left_button_down) {
		_thd.drag_pointer = GetTileBelowCursor();
		VpSelectTilesWithMethod(_thd.drag_pointer.x, _thd.drag_pointer.y, _thd.drag_method);
		return ES_HANDLED;
	}

	// The pointer is not read again on release; the last selection made with the button down
	// counts. Mode and tool are put back before drag_proc runs, so whatever it does to the tool
	// lasts.
	_special_mouse_mode = MOUSE_MODE_NONE;
	_thd.tool_style = GetToolStyleAfterDrag();
	SetTileSelectSize(1, 1);
	if (_thd.drag_end.x != -1) {
		_thd.drag_proc(
			{TileOf(_thd.drag_start), TileOf(_thd.drag_end), _thd.drag_style, PlaceInTile(_thd.drag_pointer)});
	}
	return ES_HANDLED;
}

namespace {

/** Drags over whole tiles. */
void SelectTiles(Point pt, ViewportPlaceMethod method)
{
	const Point start = _thd.drag_start;
	if (_thd.drag_style == HLS_POINT) pt = HalfTileSouth(pt);

	// With a size_limit of 4 this is 48, so an end lies at most 3 tiles from the start and 4 tiles
	// are marked. A size_limit of 0 gives -16, which the tests below take as no cap.
	const int limit = (_thd.size_limit - 1) * TILE_SIZE;
	const auto cap = [limit](int value, int around) { return Clamp(value, around - limit, around + limit); };
	if (method == PLACE_LONGER_AXIS) {
		// Equal distances count as PLACE_KEEP_X. From (8, 8) to (40, 56) they are 32 and 48, so x
		// stays and the line runs along y.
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
Track Check2x1AutoRail(DiagDirection to, Point pt)
{
	// Both places count within their own tiles. Towards DIAGDIR_SE, from (12, 12) with sum 24 to
	// (3, 2) with sum 5 gives TRACK_LOWER; from (8, 8) neither corner test holds and the line
	// stays straight.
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
TrackSelection SelectDiagonal(Point pt, int size_x, int size_y)
{
	const Point start = _thd.drag_start;
	const Point at = PlaceInTile(pt);
	const bool to_south_x = pt.x > start.x;
	const bool to_south_y = pt.y > start.y;

	// With as many tiles along x as along y the line has an odd number of pieces, so the first and
	// last are alike and the half under the pointer can choose both.
	if (size_x == size_y) {
		if (to_south_x == to_south_y) return {LineStyle(IsLeftHalf(at) ? TRACK_LEFT : TRACK_RIGHT), pt};
		return {LineStyle(IsUpperHalf(at) ? TRACK_UPPER : TRACK_LOWER), pt};
	}

	const bool too_far_x = size_x > size_y;
	// The longer side is cut to one tile more than the shorter. From (0, 0) to (50, 18) the sizes
	// are 64 and 32, so the end becomes (32, 18): 3 tiles along x, 2 along y, beginning with
	// TRACK_LEFT.
	const Point end = too_far_x ? Point{to_south_x ? start.x + size_y : start.x - size_y, pt.y}
								: Point{pt.x, to_south_y ? start.y + size_x : start.y - size_x};
	if (to_south_x == to_south_y) return {LineStyle(to_south_x == too_far_x ? TRACK_LEFT : TRACK_RIGHT), end};
	return {LineStyle(to_south_x == too_far_x ? TRACK_LOWER : TRACK_UPPER), end};
}

/** Any line that is near the pointer. */
TrackSelection SelectFreeLine(Point pt, bool signals)
{
	const Point start = _thd.drag_start;
	const Point corner = CornerOf(pt);
	// Positive when the pointer's tile has the smaller coordinate, hence NE and NW for positive
	// values below.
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

	// Both sizes include the end tiles. A field of 5 by 2 tiles gives 64 < 80 and a straight line;
	// 4 by 2 gives 64 < 64, which fails, so corner pieces are laid.
	const int size_x = std::abs(dx) + TILE_SIZE;
	const int size_y = std::abs(dy) + TILE_SIZE;
	if (2 * size_y < size_x) return {LineStyle(TRACK_X), {pt.x, start.y}};
	if (2 * size_x < size_y) return {LineStyle(TRACK_Y), {start.x, pt.y}};
	return SelectDiagonal(pt, size_x, size_y);
}

/** A line that runs across the screen: x + y stays. */
TrackSelection SelectScreenHorizontal(Point pt)
{
	const Point start = _thd.drag_start;
	const Point corner = CornerOf(pt);
	const int side = (start.x - corner.x) + (start.y - corner.y);
	if (side == 0) return {LineStyle(IsUpperHalf(PlaceInTile(pt)) ? TRACK_UPPER : TRACK_LOWER), pt};

	// Half the difference projects the pointer onto the line. From (160, 160) to (100, 190) it is
	// 45: 32 in whole tiles and a rest of 13, which adds one more tile on the pointer's side. The
	// end is (112, 192).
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
	// What is cut from one coordinate goes to the other, so the sum stays: (-32, 80) becomes (0,
	// 48).
	if (end.x < 0) end = {0, end.y + end.x};
	if (end.y < 0) end = {end.x + end.y, 0};
	if (end.x > max_x) end = {max_x, end.y + end.x - max_x};
	if (end.y > max_y) end = {end.x + end.y - max_y, max_y};
	return {LineStyle(side < 0 ? TRACK_LOWER : TRACK_UPPER), end};
}

/** A line that runs up or down the screen: x - y stays. */
TrackSelection SelectScreenVertical(Point pt)
{
	const Point start = _thd.drag_start;
	const Point corner = CornerOf(pt);
	const int side = (start.x - corner.x) - (start.y - corner.y);
	if (side == 0) return {LineStyle(IsLeftHalf(PlaceInTile(pt)) ? TRACK_LEFT : TRACK_RIGHT), pt};

	// The start is a tile's corner, and the added TILE_SIZE makes its middle count as zero. Across
	// the screen that offset cancels out, so SelectScreenHorizontal needs none.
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
	// Here the difference has to stay, so both coordinates move the same way: (-32, 16) becomes
	// (0, 48).
	if (end.x < 0) end = {0, end.y - end.x};
	if (end.y < 0) end = {end.x - end.y, 0};
	if (end.x > max_x) end = {max_x, end.y - (end.x - max_x)};
	if (end.y > max_y) end = {end.x - (end.y - max_y), max_y};
	return {LineStyle(side < 0 ? TRACK_LEFT : TRACK_RIGHT), end};
}

TrackSelection SelectTrack(Point pt, ViewportPlaceMethod method)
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

} // namespace

void VpSelectTilesWithMethod(int x, int y, ViewportPlaceMethod method)
{
	// No tile is below the pointer. WantDraggedTiles then marks nothing, and a release now would
	// not call drag_proc.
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
	// Replaces the -1 that SetObjectToPlace leaves in drag_end for an HLS_SIZING tool; the range
	// is marked at the next UpdateTileSelection.
	_thd.drag_style = HLS_AREA;
	_thd.drag_end = CornerOf(to);
	_thd.drag_start = CornerOf(from);

	// Both ends count, so neighbours give 2; a single tile shows no tooltip.
	const unsigned length = DistanceManhattan(from, to) + 1;
	if (length >= 2 && _settings_client.gui.measure_tooltip) ShowLength(length, 0);
}
