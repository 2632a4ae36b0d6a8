/**
 * New land, from its heights to its water and deserts.
 *
 * Three sources can give the heights. Whatever they give, neighbouring corners differ by one level at most afterwards.
 */
#include "worldgen/terrain.h"

#include <algorithm>

#include "gfx/gfx_func.h"
#include "map/clear_map.h"
#include "map/water.h"
#include "map/worldgen_progress.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "worldgen/heightmap.h"

/** Tiles at the edges of a map that stay at the level of the sea, unless land may reach the edges. */
static unsigned WidthOfLowBorder() { return HasFreeformEdges() ? 0 : 2; }

void MakeLand(TileIndex tile, unsigned height)
{
	SetTileHeight(tile, height);
	if (!IsTileType(tile, MP_VOID)) MakeClear(tile, CLEAR_GRASS, MAX_DENSITY);
}

void FixSlopes()
{
	const auto lower = [](TileIndex tile, TileIndex neighbour) {
		const unsigned limit = TileHeight(neighbour) + 1;
		if (TileHeight(tile) > limit) SetTileHeight(tile, limit);
	};
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (TileX(tile) > 0) lower(tile, tile - 1);
		if (TileY(tile) > 0) lower(tile, tile - MapSizeX());
	}
	for (TileIndex tile = MapSize(); tile-- > 0;) {
		if (TileX(tile) < MapMaxX()) lower(tile, tile + 1);
		if (TileY(tile) < MapMaxY()) lower(tile, tile + MapSizeX());
	}
}

void FlatEmptyWorld(uint8_t tile_height)
{
	const unsigned border = WidthOfLowBorder();
	for (unsigned y = border; y < MapSizeY() - border; y++) {
		for (unsigned x = border; x < MapSizeX() - border; x++) SetTileHeight(TileXY(x, y), tile_height);
	}
	FixSlopes();
	MarkWholeScreenDirty();
}

void GenerateLandscape(GenWorldMode mode, const FileToLoad &heightmap)
{
	constexpr unsigned TROPIC_STEPS = 12;
	const bool tropic = GetClimate() == CLIMATE_TROPIC;
	const unsigned last_steps = 2 + (tropic ? TROPIC_STEPS : 0);

	if (mode == GW_HEIGHTMAP) {
		SetGeneratingWorldProgress(GEN_LANDSCAPE, last_steps + 1);
		LoadHeightmap(heightmap);
		IncreaseGeneratingWorldProgress(GEN_LANDSCAPE);
	} else if (_settings_game.game_creation.land_generator == LG_PERLIN) {
		SetGeneratingWorldProgress(GEN_LANDSCAPE, last_steps + 3);
		GenerateTerrainPerlin();
	} else {
		SetGeneratingWorldProgress(GEN_LANDSCAPE, last_steps);
		GenerateHills();
	}

	FixSlopes();
	IncreaseGeneratingWorldProgress(GEN_LANDSCAPE);
	ConvertGroundTilesIntoWaterTiles();
	IncreaseGeneratingWorldProgress(GEN_LANDSCAPE);

	if (tropic) GenerateTropicZones();
}
