/**
 * The look of open land, which is also the ground under much that is built.
 */
#include "catalogue/sprites.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/bridge.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/land_patches.h"
#include "map/tile_draw.h"
#include "settings/game_rules.h"
#include "viewport/viewport_func.h"

/** Each kind of ground has a picture for every slope. */
static constexpr unsigned NUM_SLOPE_SPRITES = 19;

static void DrawSlope(const TileInfo *ti, SpriteID flat) { DrawGroundSprite(flat + _tileh_to_sprite[ti->tileh], 0); }

/** Level land has a picture for each choice of its corners that lie in a patch. */
static constexpr unsigned NUM_PATCH_SPRITES = 16;

void DrawClearLandTile(const TileInfo *ti, unsigned density)
{
	if (density == MAX_DENSITY && ti->tileh == SLOPE_FLAT) {
		DrawGroundSprite(SPR_MEADOW_PATCHES + LAND_PATCHES.MeadowAt(ti->x, ti->y), 0);
		return;
	}
	const bool in_patch = density == MAX_DENSITY && LAND_PATCHES.Holds(ti->x, ti->y);
	DrawSlope(ti, in_patch ? SPR_SLOPE_PATCH : SPR_BARE_LAND + NUM_SLOPE_SPRITES * density);
}

/** The corners, as the bits of slopes, at which a tile beside the desert touches it. */
static unsigned DesertCorners(TileIndex tile)
{
	constexpr unsigned CORNERS[DIAGDIR_END] = {SLOPE_NE, SLOPE_SE, SLOPE_SW, SLOPE_NW}; // at the tile's sides
	unsigned corners = 0;
	for (DiagDirection side = DIAGDIR_NE; side < DIAGDIR_END; ++side) {
		const TileIndex neighbour = TileAddByDiagDir(tile, side);
		if (IsValidTile(neighbour) && GetTropicZone(neighbour) == TROPICZONE_DESERT) corners |= CORNERS[side];
	}
	return corners;
}

void DrawSnowDesertTile(const TileInfo *ti, unsigned density)
{
	if (ti->tileh == SLOPE_FLAT) {
		const bool hem = density == 1 && GetClimate() == CLIMATE_TROPIC;
		const unsigned corners = hem ? DesertCorners(ti->tile) : LAND_PATCHES.CornersAt(ti->x, ti->y);
		DrawGroundSprite(SPR_SNOW_PATCHES + NUM_PATCH_SPRITES * density + corners, 0);
		return;
	}
	DrawSlope(ti, SPR_SNOW_QUARTER + NUM_SLOPE_SPRITES * density);
}

void DrawHillyLandTile(const TileInfo *ti)
{
	/* Flat land would look like a pattern if all of it were alike. */
	static constexpr SpriteID _landscape_clear_sprites_rough[] = {SPR_ROUGH_LAND, SPR_ROUGH_FLAT, SPR_ROUGH_FLAT + 1,
		SPR_ROUGH_FLAT + 2, SPR_ROUGH_FLAT + 3, SPR_ROUGH_LAND, SPR_ROUGH_FLAT, SPR_ROUGH_FLAT + 1};

	if (ti->tileh != SLOPE_FLAT) {
		DrawSlope(ti, SPR_ROUGH_LAND);
	} else if (LAND_PATCHES.Holds(ti->x, ti->y)) {
		DrawGroundSprite(SPR_ROUGH_PATCH + GB(ti->x ^ ti->y, 4, 2), 0);
	} else {
		DrawGroundSprite(_landscape_clear_sprites_rough[GB(ti->x ^ ti->y, 4, 3)], 0);
	}
}

static void DrawRocks(const TileInfo *ti)
{
	if (ti->tileh != SLOPE_FLAT) {
		DrawSlope(ti, SPR_ROCKS);
	} else {
		const unsigned first = LAND_PATCHES.Holds(ti->x, ti->y) ? 4 : 0;
		DrawGroundSprite(SPR_ROCKS_FLAT + first + GB(3 * ti->x + 5 * ti->y, 4, 2), 0);
	}
}

void DrawClearLandFence(const TileInfo *ti)
{
	if (!HasFences(ti->tile)) return;

	constexpr unsigned NUM_FENCE_SPRITES = 6;
	/* By slope: level, rising to one end, rising to the other; those of the south-eastern edge are odd. */
	static constexpr uint8_t _fence_mod_by_tileh_sw[32] = {0, 2, 4, 0, 0, 2, 4, 0, 0, 2, 4, 0, 0, 2, 4, 0, //
		0, 2, 4, 0, 0, 2, 4, 4, 0, 2, 4, 2, 0, 2, 4, 0};
	static constexpr uint8_t _fence_mod_by_tileh_se[32] = {1, 1, 5, 5, 3, 3, 1, 1, 1, 1, 5, 5, 3, 3, 1, 1, //
		1, 1, 5, 5, 3, 3, 1, 5, 1, 1, 5, 5, 3, 3, 3, 1};

	const auto draw = [ti](unsigned fence, const uint8_t(&by_slope)[32]) {
		if (fence == 0) return;
		const int z = static_cast<int>(GetSlopeZInCorner(ti->tileh, CORNER_S));
		DrawGroundSpriteAt(SPR_FIELD_FENCES + NUM_FENCE_SPRITES * (fence - 1) + by_slope[ti->tileh], 0, 0, 0, z);
	};
	draw(GetFenceSW(ti->tile), _fence_mod_by_tileh_sw);
	draw(GetFenceSE(ti->tile), _fence_mod_by_tileh_se);
}

void DrawTile_Clear(TileInfo *ti)
{
	switch (GetClearGround(ti->tile)) {
		case CLEAR_GRASS: DrawClearLandTile(ti, GetClearDensity(ti->tile)); break;
		case CLEAR_ROUGH: DrawHillyLandTile(ti); break;
		case CLEAR_ROCKS: DrawRocks(ti); break;
		case CLEAR_FIELDS: DrawSlope(ti, SPR_FIELDS + NUM_SLOPE_SPRITES * GetFieldType(ti->tile)); break;
		case CLEAR_SNOW:
		case CLEAR_DESERT: DrawSnowDesertTile(ti, GetClearDensity(ti->tile)); break;
	}
	DrawClearLandFence(ti);
	DrawBridgeMiddle(ti);
}

/** Beyond the edge of the map. */
void DrawTile_Dummy(TileInfo *) { DrawGroundSprite(SPR_VOID, 0); }
