/**
 * Where trees grow: chosen places in a new world, and a new tree now and then in an old one.
 */
#include "map/tree.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "base/random_func.h"
#include "grid/slope_func.h"
#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "map/snow_line.h"
#include "map/water_map.h"
#include "map/worldgen_progress.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "viewport/viewport_func.h"

uint8_t _trees_tick_ctr;

namespace {

/** How trees are spread over a new world. */
enum TreePlacer : uint8_t {
	TREE_PLACER_NONE,
	TREE_PLACER_ORIGINAL,
	TREE_PLACER_IMPROVED, ///< the higher the land, the denser the woods
};

} // namespace

/** Tries in one round of random trees, for 256 x 256 tiles. */
static constexpr unsigned RANDOM_TREES = 1000;
static constexpr unsigned RANDOM_RAINFOREST_TREES = 15'000;

TreeType GetRandomTreeType(TileIndex tile, uint8_t seed)
{
	const auto choose = [seed](unsigned first, unsigned count) {
		return static_cast<TreeType>(first + (seed * count >> 8));
	};
	const Climate climate = GetClimate();
	if (climate != CLIMATE_TROPIC) return choose(_tree_base_by_landscape[climate], _tree_count_by_landscape[climate]);

	switch (GetTropicZone(tile)) {
		case TROPICZONE_NORMAL: return choose(TREE_SUB_TROPICAL, TREE_TOYLAND - TREE_SUB_TROPICAL);
		case TROPICZONE_DESERT: return seed < 13 ? TREE_CACTUS : TREE_INVALID;
		default: return choose(TREE_RAINFOREST, TREE_CACTUS - TREE_RAINFOREST);
	}
}

bool CanPlantTreesOnTile(TileIndex tile, bool allow_desert)
{
	switch (GetTileType(tile)) {
		case MP_WATER:
			return !IsBridgeAbove(tile) && IsCoastTile(tile) && !IsSlopeWithOneCornerRaised(GetTileSlope(tile));
		case MP_CLEAR:
			return !IsBridgeAbove(tile) && GetRawClearGround(tile) != CLEAR_ROCKS &&
				   !IsClearGround(tile, CLEAR_FIELDS) && (allow_desert || !IsClearGround(tile, CLEAR_DESERT));
		default: return false;
	}
}

void PlantTreesOnTile(TileIndex tile, TreeType type, unsigned count, unsigned growth)
{
	TreeGround ground = TREE_GROUND_SHORE;
	unsigned density = MAX_DENSITY;
	if (IsTileType(tile, MP_CLEAR)) {
		density = GetClearDensity(tile);
		switch (GetClearGround(tile)) {
			case CLEAR_GRASS: ground = TREE_GROUND_GRASS; break;
			case CLEAR_ROUGH:
				ground = TREE_GROUND_ROUGH;
				density = MAX_DENSITY;
				break;
			case CLEAR_SNOW:
				ground = GetRawClearGround(tile) == CLEAR_ROUGH ? TREE_GROUND_ROUGH_SNOW : TREE_GROUND_SNOW_DESERT;
				break;
			default: ground = TREE_GROUND_SNOW_DESERT; break;
		}
	}
	MakeTree(tile, type, count, growth, ground, density);
}

/* World generation. */

/** Plants what a random number says: type, number, age and ground. */
static void PlaceTree(TileIndex tile, uint32_t r)
{
	const TreeType type = GetRandomTreeType(tile, GB(r, 24, 8));
	if (type == TREE_INVALID) return;

	PlantTreesOnTile(tile, type, GB(r, 22, 2) + 1, std::min<unsigned>(GB(r, 16, 3), TREE_GROWTH_LAST));
	const TreeGround ground = GetTreeGround(tile);
	if (ground == TREE_GROUND_GRASS || ground == TREE_GROUND_ROUGH) {
		SetTreeGroundDensity(tile, HasBit(r, 28) ? TREE_GROUND_ROUGH : TREE_GROUND_GRASS, MAX_DENSITY);
	}
	/* Trees that were planted together do not age together. */
	SetTreeCounter(tile, GB(r, 24, 4));
}

/** The tile that a random number chooses in a diamond around another one; INVALID_TILE when it misses. */
static TileIndex ChooseTileNearby(TileIndex centre, uint32_t r, int radius)
{
	const int dx = static_cast<int>(GB(r, 0, 5)) - 16;
	const int dy = static_cast<int>(GB(r, 8, 5)) - 16;
	return std::abs(dx) + std::abs(dy) <= radius ? TileAddWrap(centre, dx, dy) : INVALID_TILE;
}

/**
 * Tiles around a tree that are known to be no place for another one, a row in each element. On full land they are drawn
 * again and again.
 */
using RefusedTiles = std::array<uint32_t, 32>;

/** Makes one more tree near another one, at about its height. */
static void PlaceTreeAtSameHeight(TileIndex tile, int height, RefusedTiles &refused)
{
	constexpr int MAX_DIFFERENCE = 2;
	const auto suits = [height](TileIndex place) {
		return place != INVALID_TILE && CanPlantTreesOnTile(place, true) &&
			   std::abs(static_cast<int>(GetTileZ(place)) - height) <= MAX_DIFFERENCE;
	};
	for (int i = 0; i < 1000; i++) {
		const uint32_t r = Random();
		uint32_t &refused_in_row = refused[GB(r, 8, 5)];
		const unsigned column = GB(r, 0, 5);
		if (HasBit(refused_in_row, column)) continue;

		const TileIndex place = ChooseTileNearby(tile, r, 16);
		if (suits(place)) {
			PlaceTree(place, r);
			return;
		}
		SetBit(refused_in_row, column);
	}
}

/** Surrounds a tree with others, the more the higher it stands, and most above the snow line. */
static void PlaceTreesByHeight(TileIndex tile)
{
	const int height = GetTileZ(tile);
	const bool snowy = GetClimate() == CLIMATE_ARCTIC && height > GetSnowLine();
	const int trees = height / TILE_HEIGHT * 2 * (snowy ? 3 : 1);
	RefusedTiles refused{};
	for (int i = 0; i < trees; i++) PlaceTreeAtSameHeight(tile, height, refused);
}

void PlaceTreesRandomly()
{
	for (unsigned i = ScaleByMapSize(RANDOM_TREES); i > 0; i--) {
		const uint32_t r = Random();
		const TileIndex tile = RandomTileSeed(r);
		IncreaseGeneratingWorldProgress(GEN_TREES);
		if (!CanPlantTreesOnTile(tile, true)) continue;
		PlaceTree(tile, r);
		if (_settings_game.game_creation.tree_placer == TREE_PLACER_IMPROVED) PlaceTreesByHeight(tile);
	}

	if (GetClimate() != CLIMATE_TROPIC) return;
	for (unsigned i = ScaleByMapSize(RANDOM_RAINFOREST_TREES); i > 0; i--) {
		const uint32_t r = Random();
		const TileIndex tile = RandomTileSeed(r);
		IncreaseGeneratingWorldProgress(GEN_TREES);
		if (GetTropicZone(tile) == TROPICZONE_RAINFOREST && CanPlantTreesOnTile(tile, false)) PlaceTree(tile, r);
	}
}

static void PlaceTreeGroups()
{
	for (unsigned groups = ScaleByMapSize(GB(Random(), 0, 5) + 25); groups > 0; groups--) {
		const TileIndex centre = RandomTile();
		for (int i = 0; i < 1000; i++) {
			const uint32_t r = Random();
			const TileIndex tile = ChooseTileNearby(centre, r, 13);
			if (tile != INVALID_TILE && CanPlantTreesOnTile(tile, true)) PlaceTree(tile, r);
		}
	}
}

void GenerateTrees()
{
	const unsigned placer = _settings_game.game_creation.tree_placer;
	if (placer == TREE_PLACER_NONE) return;

	const Climate climate = GetClimate();
	if (climate != CLIMATE_TOYLAND) PlaceTreeGroups();

	unsigned rounds = placer == TREE_PLACER_ORIGINAL ? 6 : 2;
	if (climate == CLIMATE_ARCTIC) rounds = placer == TREE_PLACER_ORIGINAL ? 15 : 4;

	unsigned tries = ScaleByMapSize(RANDOM_TREES);
	if (climate == CLIMATE_TROPIC) tries += ScaleByMapSize(RANDOM_RAINFOREST_TREES);
	SetGeneratingWorldProgress(GEN_TREES, rounds * tries);
	for (unsigned i = 0; i < rounds; i++) PlaceTreesRandomly();
}

/* While the game runs. */

void InitializeTrees() { _trees_tick_ctr = 0; }

/** Plants a seedling where a random number says, if something grows there. */
static void PlantSeedling(TileIndex tile, uint32_t r)
{
	if (!CanPlantTreesOnTile(tile, false)) return;
	const TreeType type = GetRandomTreeType(tile, GB(r, 24, 8));
	if (type == TREE_INVALID) return;
	PlantTreesOnTile(tile, type, 1, TREE_GROWTH_SEEDLING);
	MarkTileDirtyByTile(tile);
}

void OnTick_Trees()
{
	const unsigned placement = _settings_game.construction.extra_tree_placement;
	if (placement == EXTRA_TREES_NONE) return;

	/* A rainforest comes back quickly. */
	if (GetClimate() == CLIMATE_TROPIC) {
		const uint32_t r = Random();
		const TileIndex tile = RandomTileSeed(r);
		if (GetTropicZone(tile) == TROPICZONE_RAINFOREST) PlantSeedling(tile, r);
	}

	if (--_trees_tick_ctr != 0 || placement != EXTRA_TREES_EVERYWHERE) return;
	const uint32_t r = Random();
	PlantSeedling(RandomTileSeed(r), r);
}
