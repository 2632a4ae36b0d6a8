/**
 * Open land: it is cleared for little money, and it never stays as it is.
 *
 * In its turn, grass grows back, snow and desert spread over the tile or leave it, fields change their crops, and
 * fences follow the fields.
 */
#include <algorithm>

#include "base/random_func.h"
#include "catalogue/texts/land.h"
#include "command/command_type.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/snow_line.h"
#include "map/tile_draw.h"
#include "map/water.h"
#include "map/worldgen_progress.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "viewport/viewport_func.h"

/* By ClearGround. */
static constexpr StringID _clear_land_str[] = {TXT_LAND_TILE_GRASS, TXT_LAND_TILE_ROUGH, TXT_LAND_TILE_ROCKS,
	TXT_LAND_TILE_FIELDS, TXT_LAND_TILE_SNOW, TXT_LAND_TILE_DESERT};
static constexpr Price clear_price_table[] = {
	BPR_GRASS_CLEAR, BPR_ROUGH_CLEAR, BPR_ROCKS_CLEAR, BPR_FIELDS_CLEAR, BPR_ROUGH_CLEAR, BPR_ROUGH_CLEAR};

static constexpr unsigned MAX_COUNTER = 7;

static bool IsBareLand(TileIndex tile) { return IsClearGround(tile, CLEAR_GRASS) && GetClearDensity(tile) == 0; }

unsigned GetBareSlopeZ(TileIndex tile, unsigned x, unsigned y)
{
	unsigned base;
	const Slope tileh = GetTileSlope(tile, &base);
	return base + GetPartialZ(x % TILE_SIZE, y % TILE_SIZE, tileh);
}

static unsigned GetSlopeZ_Clear(TileIndex tile, unsigned x, unsigned y) { return GetBareSlopeZ(tile, x, y); }

static CommandCost ClearTile_Clear(TileIndex tile, DoCommandFlag flags)
{
	CommandCost cost(EXPENSES_CONSTRUCTION);
	if (!IsBareLand(tile)) cost.AddCost(_price[clear_price_table[GetClearGround(tile)]]);

	if (flags & DCF_EXECUTE) DoClearSquare(tile);
	return cost;
}

static void GetTileDesc_Clear(TileIndex tile, TileDesc *td)
{
	td->text = IsBareLand(tile) ? TXT_LAND_TILE_BARE : _clear_land_str[GetClearGround(tile)];
	td->owners[0] = GetTileOwner(tile);
}

static TrackStatus GetTileTrackStatus_Clear(TileIndex, TransportType, unsigned, DiagDirection) { return 0; }

static void ChangeTileOwner_Clear(TileIndex, Owner, Owner) {}

static Foundation GetFoundation_Clear(TileIndex, Slope) { return FOUNDATION_NONE; }

static CommandCost TerraformTile_Clear(TileIndex tile, DoCommandFlag flags, unsigned, Slope)
{
	return ClearTile_Clear(tile, flags);
}

/* Fences. */

/** Most tiles are none, and their ground alone tells it. */
static bool MayBeField(TileIndex tile) { return GetRawClearGround(tile) == CLEAR_FIELDS; }

/** The fence that an edge between two tiles needs, given the one that stands there. */
static unsigned FenceBetween(bool field, bool neighbour_is_field, unsigned fence)
{
	constexpr unsigned PLAIN_FENCE = 3;
	if (fence == 0) return field != neighbour_is_field ? PLAIN_FENCE : 0;
	return field || neighbour_is_field ? fence : 0;
}

[[gnu::noinline]] static void UpdateFences(TileIndex tile)
{
	const auto is_visible_field = [](TileIndex t) { return IsTileType(t, MP_CLEAR) && IsClearGround(t, CLEAR_FIELDS); };
	const bool field = is_visible_field(tile);
	const bool field_sw = is_visible_field(tile + TileDiffXY(1, 0));
	const bool field_se = is_visible_field(tile + TileDiffXY(0, 1));
	const unsigned old_sw = GetFenceSW(tile);
	const unsigned old_se = GetFenceSE(tile);
	const unsigned new_sw = FenceBetween(field, field_sw, old_sw);
	const unsigned new_se = FenceBetween(field, field_se, old_se);
	if (new_sw == old_sw && new_se == old_se) return;

	SetFenceSW(tile, new_sw);
	SetFenceSE(tile, new_se);
	MarkTileDirtyByTile(tile);
}

void TileLoopClearHelper(TileIndex tile)
{
	const bool is_plain = !MayBeField(tile) && !MayBeField(tile + TileDiffXY(1, 0)) &&
						  !MayBeField(tile + TileDiffXY(0, 1)) && GetFenceSW(tile) == 0 && GetFenceSE(tile) == 0;
	if (!is_plain) UpdateFences(tile);
}

/* The climates. */

/** Lets snow come and go, a bit in each turn. */
[[gnu::noinline]] static void UpdateSnow(TileIndex tile)
{
	const int levels_of_snow = static_cast<int>(GetTileZ(tile) + TILE_HEIGHT) - GetSnowLine();
	const bool snowy = levels_of_snow >= 0;

	if (!IsSnowTile(tile)) {
		if (!snowy) return;
		MakeSnow(tile, 0);
	} else {
		const unsigned density = GetClearDensity(tile);
		const unsigned wanted = snowy ? std::min<unsigned>(levels_of_snow / TILE_HEIGHT, MAX_DENSITY) : 0;
		if (density == wanted) {
			if (snowy) return;
			ClearSnow(tile);
		} else {
			SetClearDensity(tile, density < wanted ? density + 1 : density - 1);
		}
	}
	MarkTileDirtyByTile(tile);
}

/** Whether the desert begins at one of the tile's edges. */
static bool IsBesideDesert(TileIndex tile)
{
	const auto is_desert = [](TileIndex neighbour) { return GetTropicZone(neighbour) == TROPICZONE_DESERT; };
	return is_desert(tile + TileDiffXY(1, 0)) || (TileX(tile) > 0 && is_desert(tile - TileDiffXY(1, 0))) ||
		   is_desert(tile + TileDiffXY(0, 1)) || (TileY(tile) > 0 && is_desert(tile - TileDiffXY(0, 1)));
}

/** Desert covers its zone, and thins out on the tiles beside it. */
[[gnu::noinline]] static void UpdateDesert(TileIndex tile)
{
	const unsigned density = IsClearGround(tile, CLEAR_DESERT) ? GetClearDensity(tile) : 0;
	unsigned wanted = 0;
	if (GetTropicZone(tile) == TROPICZONE_DESERT) {
		wanted = MAX_DENSITY;
	} else if (IsBesideDesert(tile)) {
		wanted = 1;
	}
	if (density == wanted) return;

	if (wanted == 0) {
		SetClearGroundDensity(tile, CLEAR_GRASS, MAX_DENSITY);
	} else {
		SetClearGroundDensity(tile, CLEAR_DESERT, wanted);
	}
	MarkTileDirtyByTile(tile);
}

/* Growth. */

/** Counts the tile's turns; true at every eighth. */
static bool IsTimeToGrow(TileIndex tile)
{
	const unsigned counter = GetClearCounter(tile);
	SetClearCounter(tile, counter < MAX_COUNTER ? counter + 1 : 0);
	return counter == MAX_COUNTER;
}

static void GrowGrass(TileIndex tile)
{
	const unsigned density = GetClearDensity(tile);
	if (density == MAX_DENSITY) return;

	if (_game_mode == GM_EDITOR) {
		/* Land in the editor is old at once, and some of it is rough. */
		const bool rough = GB(Random(), 0, 8) < 22;
		SetClearGroundDensity(tile, rough ? CLEAR_ROUGH : CLEAR_GRASS, MAX_DENSITY);
	} else {
		if (!IsTimeToGrow(tile)) return;
		SetClearDensity(tile, density + 1);
	}
	MarkTileDirtyByTile(tile);
}

/** Changes what grows on a field; without its farm it becomes grass in the end. */
static void GrowField(TileIndex tile)
{
	constexpr unsigned LAST_WITHOUT_FARM = 7;
	if (_game_mode == GM_EDITOR || !IsTimeToGrow(tile)) return;

	const unsigned type = GetFieldType(tile);
	if (GetIndustryIndexOfField(tile) == INVALID_INDUSTRY && type >= LAST_WITHOUT_FARM) {
		MakeClear(tile, CLEAR_GRASS, 2);
	} else {
		SetFieldType(tile, type < NUM_FIELD_TYPES - 1 ? type + 1 : 0);
	}
	MarkTileDirtyByTile(tile);
}

/** With land up to the edge of the map, the sea comes in from there. */
[[gnu::noinline]] static bool FloodFromEdge(TileIndex tile)
{
	unsigned z;
	if (DistanceFromEdge(tile) != 1 || GetTileSlope(tile, &z) != SLOPE_FLAT || z != 0) return false;
	DoFloodTile(tile);
	MarkTileDirtyByTile(tile);
	return true;
}

static void TileLoop_Clear(TileIndex tile)
{
	if (TileHeight(tile) == 0 && HasFreeformEdges() && FloodFromEdge(tile)) return;
	TileLoopClearHelper(tile);

	switch (GetClimate()) {
		case CLIMATE_ARCTIC: UpdateSnow(tile); break;
		case CLIMATE_TROPIC: UpdateDesert(tile); break;
		default: break;
	}

	switch (GetClearGround(tile)) {
		case CLEAR_GRASS: GrowGrass(tile); break;
		case CLEAR_FIELDS: GrowField(tile); break;
		default: break;
	}
}

/* World generation. */

static bool CanBecomeRough(TileIndex tile)
{
	return tile != INVALID_TILE && IsTileType(tile, MP_CLEAR) && !IsClearGround(tile, CLEAR_DESERT);
}

/** Leaves rocks on a random walk. */
static void PlaceRocks(TileIndex tile, unsigned steps)
{
	for (;;) {
		SetClearGroundDensity(tile, CLEAR_ROCKS, MAX_DENSITY);
		TileIndex next;
		do {
			if (--steps == 0) return;
			next = TileAddWrap(tile, _tileoffs_by_diagdir[Random() & 3]);
		} while (!CanBecomeRough(next));
		tile = next;
	}
}

void GenerateClearTile()
{
	const unsigned rough_tiles = ScaleByMapSize(1024 + GB(Random(), 0, 10));
	const unsigned rocks = ScaleByMapSize(128 + GB(Random(), 0, 7));
	SetGeneratingWorldProgress(GEN_ROUGH_ROCKY, rough_tiles + rocks);

	for (unsigned i = 0; i < rough_tiles; i++) {
		IncreaseGeneratingWorldProgress(GEN_ROUGH_ROCKY);
		const TileIndex tile = RandomTile();
		if (CanBecomeRough(tile)) SetClearGroundDensity(tile, CLEAR_ROUGH, MAX_DENSITY);
	}

	for (unsigned i = 0; i < rocks; i++) {
		const uint32_t r = Random();
		const TileIndex tile = RandomTileSeed(r);
		IncreaseGeneratingWorldProgress(GEN_ROUGH_ROCKY);
		if (CanBecomeRough(tile)) PlaceRocks(tile, GB(r, 16, 4) + 5);
	}
}

extern const TileTypeProcs _tile_type_clear_procs = {
	.draw_tile = DrawTile_Clear,
	.get_slope_z = GetSlopeZ_Clear,
	.clear_tile = ClearTile_Clear,
	.add_accepted_cargo = nullptr,
	.get_tile_desc = GetTileDesc_Clear,
	.get_tile_track_status = GetTileTrackStatus_Clear,
	.click_tile = nullptr,
	.animate_tile = nullptr,
	.tile_loop = TileLoop_Clear,
	.change_tile_owner = ChangeTileOwner_Clear,
	.add_produced_cargo = nullptr,
	.vehicle_enter_tile = nullptr,
	.get_foundation = GetFoundation_Clear,
	.terraform_tile = TerraformTile_Clear,
};
