/**
 * What industries do to the land around them: farms plant fields, lumber mills fell trees.
 */
#include "base/random_func.h"
#include "catalogue/sounds.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "grid/tilearea_type.h"
#include "industry/industry.h"
#include "industry/industry_build.h"
#include "industry/industry_func.h"
#include "industry/industrytype.h"
#include "map/clear_map.h"
#include "map/snow_line.h"
#include "map/tree_map.h"
#include "settings/game_rules.h"
#include "sound/sound_func.h"
#include "viewport/viewport_func.h"

/* Fences. */

namespace {

enum FenceKind : unsigned {
	FENCE_BROKEN = 1, ///< with some whole pieces, which are the next kind
	FENCE_WHOLE = 2,
	FENCE_PLAIN = 3,
};

} // namespace

/** Puts fences along a row of tiles: on their south-western edges along y, on the south-eastern ones along x. */
static void SetupFarmFieldFence(TileIndex tile, unsigned length, unsigned kind, Axis axis)
{
	const TileIndexDiff step = axis == AXIS_X ? TileDiffXY(1, 0) : TileDiffXY(0, 1);
	for (; length > 0; length--, tile += step) {
		tile &= _map_tile_mask;
		if (!IsTileType(tile, MP_CLEAR) && !IsTileType(tile, MP_TREES)) continue;

		const unsigned fence = kind == FENCE_BROKEN && Chance16(1, 7) ? unsigned{FENCE_WHOLE} : kind;
		if (axis == AXIS_X) {
			SetFenceSE(tile, fence);
		} else {
			SetFenceSW(tile, fence);
		}
		MarkTileDirtyByTile(tile); // the first rows lie beside the field
	}
}

/** Fences on all four sides of a field. */
static void FenceIn(const TileArea &field)
{
	static constexpr uint8_t _plantfarmfield_type[] = {1, 1, 1, 1, 1, 3, 3, 4, 4, 4, 5, 5, 5, 6, 6, 6};
	const uint8_t climate = GetClimate();
	unsigned kind = FENCE_PLAIN;
	if (climate == CLIMATE_TEMPERATE || climate == CLIMATE_TOYLAND) kind = _plantfarmfield_type[GB(Random(), 0, 4)];

	SetupFarmFieldFence(field.tile - TileDiffXY(1, 0), field.h, kind, AXIS_Y);
	SetupFarmFieldFence(field.tile - TileDiffXY(0, 1), field.w, kind, AXIS_X);
	SetupFarmFieldFence(field.tile + TileDiffXY(field.w - 1, 0), field.h, kind, AXIS_Y);
	SetupFarmFieldFence(field.tile + TileDiffXY(0, field.h - 1), field.w, kind, AXIS_X);
}

/* Fields. */

/** Whether a tile can become a field. */
static bool IsFertile(TileIndex tile)
{
	if (IsTileType(tile, MP_CLEAR)) return !IsClearGround(tile, CLEAR_SNOW) && !IsClearGround(tile, CLEAR_DESERT);
	return IsTileType(tile, MP_TREES) && GetTreeGround(tile) != TREE_GROUND_SHORE;
}

/** The rectangle of a new field around a tile; empty when it does not fit on the map. */
static TileArea DrawFieldArea(TileIndex centre, bool arctic)
{
	const uint32_t r = Random();
	const unsigned more = arctic ? 4 : 0;
	const unsigned w = GB(r, 0, 2) + 4 + more;
	const unsigned h = GB(r, 8, 2) + 4 + more;
	if (TileX(centre) < w / 2 || TileY(centre) < h / 2) return {};
	const TileIndex north = centre - TileDiffXY(w / 2, h / 2); // perhaps on the border, which only counts as bad land
	if (TileAddWrap(north, w - 1, h - 1) == INVALID_TILE) return {};
	return TileArea(north, w, h);
}

void PlantRandomFarmField(const Industry *i)
{
	constexpr int REACH = 31;
	const bool arctic = GetClimate() == CLIMATE_ARCTIC;

	const int dx = i->location.w / 2 + static_cast<int>(Random() % REACH) - 16;
	const int dy = i->location.h / 2 + static_cast<int>(Random() % REACH) - 16;
	const TileIndex centre = TileAddWrap(i->location.tile, dx, dy);
	if (centre == INVALID_TILE) return;
	if (arctic && GetTileZ(centre) + 2 * TILE_HEIGHT >= GetSnowLine()) return;

	const TileArea field = DrawFieldArea(centre, arctic);
	if (field.w == 0) return;
	int bad_tiles = 0;
	for (TileIndex tile : field) {
		const bool is_field = IsTileType(tile, MP_CLEAR) && IsClearGround(tile, CLEAR_FIELDS);
		bad_tiles += is_field || !IsFertile(tile);
	}
	if (bad_tiles * 2 >= field.w * field.h) return;

	const uint32_t r = Random();
	const unsigned type = GB(r, 8, 8) * NUM_FIELD_TYPES >> 8;
	for (TileIndex tile : field) {
		if (!IsFertile(tile)) continue;
		MakeField(tile, type, i->index, GB(r, 5, 3));
		MarkTileDirtyByTile(tile);
	}
	FenceIn(field);
}

/* Trees. */

bool SearchLumberMillTrees(TileIndex tile)
{
	if (!IsTileType(tile, MP_TREES) || GetTreeGrowth(tile) < TREE_GROWTH_FULL) return false;

	_industry_sound_ctr = 1;
	_industry_sound_tile = tile;
	SndPlayTileFx(SND_CHAINSAW, tile);
	const ActAs nobody(OWNER_NONE);
	DoCommand(tile, {}, DCF_EXECUTE, CMD_LANDSCAPE_CLEAR);
	return true;
}

void PlantFirstFields(const Industry *i)
{
	constexpr int FIELDS_AT_FIRST = 50;
	if ((GetIndustrySpec(i->type)->behaviour & INDUSTRYBEH_PLANT_ON_BUILT) == 0) return;
	for (int field = 0; field < FIELDS_AT_FIRST; field++) PlantRandomFarmField(i);
}
