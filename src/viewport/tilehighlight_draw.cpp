/**
 * The marks of placement tools on each tile: outlines, dots and pieces of track, laid on the slope.
 */
#include <cstdlib>

#include "base/log.h"
#include "catalogue/sprites.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "grid/tile_map.h"
#include "grid/track_type.h"
#include "viewport/tilehighlight.h"
#include "viewport/view_draw.h"

/** A mark lies this high in its picture, so that it can be drawn like ground that is raised. */
static constexpr int OUTLINE_HEIGHT = 7;

/** On each tile of a line, by direction: the piece on the tiles of the start's row, and on those in between. */
static constexpr Track _autorail_type[TRACK_END][2] = {{TRACK_X, TRACK_X}, {TRACK_Y, TRACK_Y},
	{TRACK_UPPER, TRACK_LOWER}, {TRACK_LOWER, TRACK_UPPER}, {TRACK_LEFT, TRACK_RIGHT}, {TRACK_RIGHT, TRACK_LEFT}};

/** By the lifted corner: the piece that stays on the low half. */
static constexpr Track _lower_rail[CORNER_END] = {TRACK_RIGHT, TRACK_UPPER, TRACK_LEFT, TRACK_LOWER};

/** By slope and piece: which mark of the run; a negative one is a piece that can't be built there. */
static constexpr int8_t _AutorailTilehSprite[31][TRACK_END] = {
	/* x   y   upper lower left right */
	{0, 8, 16, 25, 34, 42}, // flat
	{5, 13, -22, -31, 35, 42}, {5, 10, 16, 26, -38, -46}, {5, 9, -23, 26, 35, -46}, {2, 10, -19, -28, 34, 43},
	{1, 9, 17, 26, 35, 43}, {1, 10, -20, 26, -38, 43}, {1, 9, 17, 26, 35, 43}, {2, 13, 17, 25, -40, -48},
	{1, 13, 17, -32, 35, -48}, {1, 9, 17, 26, 35, 43}, {1, 9, 17, 26, 35, 43}, {2, 9, 17, -29, -40, 43},
	{1, 9, 17, 26, 35, 43}, {1, 9, 17, 26, 35, 43}, {}, {}, {}, {}, {}, {}, {}, {}, // no slopes
	{6, 11, 17, 27, -39, -47},                                                      // steep, south corner up
	{}, {}, {},                                                                     //
	{7, 15, -24, -33, 36, 44},                                                      // west
	{},                                                                             //
	{3, 14, 18, 26, -41, -49},                                                      // north
	{4, 12, -21, -30, 37, 45},                                                      // east
};

static void DrawTileSelectionRect(const TileInfo *ti, PaletteID pal)
{
	if (!IsValidTile(ti->tile)) return;

	if (!IsHalftileSlope(ti->tileh)) {
		DrawSelectionSprite(
			SPR_TILE_OUTLINE + _tileh_to_sprite[ti->tileh], pal, ti, OUTLINE_HEIGHT, FOUNDATION_PART_NORMAL);
		return;
	}
	const Corner lifted = GetHalftileSlopeCorner(ti->tileh);
	DrawSelectionSprite(SPR_HALF_OUTLINE_TOP + lifted, pal, ti, OUTLINE_HEIGHT + TILE_HEIGHT, FOUNDATION_PART_HALFTILE);

	const Corner low = OppositeCorner(lifted);
	SpriteID outline = SPR_HALF_OUTLINE_TOP;
	if (IsSteepSlope(ti->tileh)) {
		outline = SPR_HALF_OUTLINE_STEEP;
	} else if ((ti->tileh & SlopeWithOneCornerRaised(low)) != 0) {
		outline = SPR_HALF_OUTLINE_LOW;
	}
	DrawSelectionSprite(outline + low, pal, ti, OUTLINE_HEIGHT, FOUNDATION_PART_NORMAL);
}

static void DrawAutorailSelection(const TileInfo *ti, Track piece)
{
	Slope tileh = RemoveHalftileSlope(ti->tileh);
	FoundationPart part = FOUNDATION_PART_NORMAL;
	if (IsHalftileSlope(ti->tileh)) {
		const Corner lifted = GetHalftileSlopeCorner(ti->tileh);
		if (piece != _lower_rail[lifted]) {
			tileh = SlopeWithThreeCornersRaised(lifted);
			part = FOUNDATION_PART_HALFTILE;
		}
	}

	const int mark = _AutorailTilehSprite[tileh][piece];
	const PaletteID pal = mark < 0 || _thd.show_red ? SPR_MAP_SELECT_RED : 0;
	DrawSelectionSprite(SPR_TRACK_MARK_X + std::abs(mark), pal, ti, OUTLINE_HEIGHT, part);
}

/** A dot on the tile's north corner. */
static void DrawCornerDot(const TileInfo *ti)
{
	int z = 0;
	FoundationPart part = FOUNDATION_PART_NORMAL;
	if ((ti->tileh & SLOPE_N) != 0) {
		z = RemoveHalftileSlope(ti->tileh) == SLOPE_STEEP_N ? 2 * TILE_HEIGHT : TILE_HEIGHT;
	}
	if (IsHalftileSlope(ti->tileh)) {
		const Corner lifted = GetHalftileSlopeCorner(ti->tileh);
		if (lifted == CORNER_W || lifted == CORNER_E) z += TILE_HEIGHT;
		if (lifted != CORNER_S) {
			part = FOUNDATION_PART_HALFTILE;
			if (IsSteepSlope(ti->tileh)) z -= TILE_HEIGHT;
		}
	}
	DrawSelectionSprite(_cur_dpi->zoom < ZOOM_OUT_4X ? SPR_CORNER_DOT : SPR_CORNER_DOT_FAR, 0, ti, z, part);
}

/** Whether a line from the drag's start passes over a tile that is so far away, in world units. */
static bool IsOnLine(unsigned direction, int x, int y)
{
	switch (direction) {
		case TRACK_X: return y == 0;
		case TRACK_Y: return x == 0;
		case TRACK_UPPER: return x == -y || x == -y - TILE_SIZE;
		case TRACK_LOWER: return x == -y || x == -y + TILE_SIZE;
		case TRACK_LEFT: return x == y || x == y + TILE_SIZE;
		case TRACK_RIGHT: return x == y || x == y - TILE_SIZE;
		default: NOT_REACHED();
	}
}

static void DrawLineSelection(const TileInfo *ti)
{
	const unsigned direction = _thd.style & HLS_DIRECTION_MASK;
	const int x = static_cast<int>(ti->x) - _thd.drag_start.x;
	const int y = static_cast<int>(ti->y) - _thd.drag_start.y;
	if (!IsOnLine(direction, x, y)) return;

	const TileIndex start = TileVirtXY(_thd.drag_start.x, _thd.drag_start.y);
	const int tiles_x = std::abs(static_cast<int>(TileX(start)) - static_cast<int>(TileX(ti->tile)));
	const int tiles_y = std::abs(static_cast<int>(TileY(start)) - static_cast<int>(TileY(ti->tile)));
	const int side = direction > TRACK_Y ? std::abs(tiles_x - tiles_y) : 0;
	DrawAutorailSelection(ti, _autorail_type[direction][side]);
}

static bool IsInArea(const TileInfo *ti, Point origin, Point size)
{
	const int x = static_cast<int>(ti->x) - origin.x;
	const int y = static_cast<int>(ti->y) - origin.y;
	return x >= 0 && x < size.x && y >= 0 && y < size.y;
}

void DrawTileHighlight(const TileInfo *ti)
{
	const bool is_error = ti->tile == _thd.error_tile;
	if (is_error) DrawTileSelectionRect(ti, SPR_MAP_ERROR_SQUARE);
	if (_thd.style == HLS_NONE) return;

	if (IsInArea(ti, _thd.origin, _thd.size)) {
		if ((_thd.style & HLS_AREA) != 0) {
			if (!is_error) DrawTileSelectionRect(ti, _thd.show_red ? SPR_MAP_SELECT_RED : 0);
		} else if ((_thd.style & HLS_POINT) != 0) {
			DrawCornerDot(ti);
		} else if ((_thd.style & HLS_RAIL) != 0) {
			DrawAutorailSelection(ti, _autorail_type[_thd.style & HLS_DIRECTION_MASK][0]);
		} else {
			DrawLineSelection(ti);
		}
	} else if (!is_error && _thd.outer_size.x > 0) {
		const Point origin = {_thd.origin.x + _thd.outer_offset.x, _thd.origin.y + _thd.outer_offset.y};
		const Point size = {_thd.size.x + _thd.outer_size.x, _thd.size.y + _thd.outer_size.y};
		if (IsInArea(ti, origin, size)) DrawTileSelectionRect(ti, SPR_MAP_SELECT_OUTER);
	}
}
