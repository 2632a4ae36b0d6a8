/**
 * What the rest of the game asks of trees.
 */
#pragma once

#include "command/command_record.h"
#include "grid/map.h"
#include "map/tree_map.h"
#include "settings/climate_type.h"

/** The first type of each climate, and how many it has. */
inline constexpr uint8_t _tree_base_by_landscape[CLIMATE_END] = {
	TREE_TEMPERATE, TREE_SUB_ARCTIC, TREE_RAINFOREST, TREE_TOYLAND};
inline constexpr uint8_t _tree_count_by_landscape[CLIMATE_END] = {12, 8, 12, 9};

/** Whether trees spread while the game runs: values of `construction.extra_tree_placement`. */
enum ExtraTreePlacement : uint8_t {
	EXTRA_TREES_NONE,
	EXTRA_TREES_RAINFOREST,
	EXTRA_TREES_EVERYWHERE,
};

/** What CMD_PLANT_TREE plants, on the rectangle from its tile to another one. */
struct TreesToPlant {
	TileIndex end = INVALID_TILE;
	TreeType type = TREE_INVALID; ///< TREE_INVALID: whatever grows there

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->type);
		fields.P2(0, 32, this->end, MapSize());
	}
};

/** A type that grows in the tile's climate and zone, chosen by a byte; TREE_INVALID when nothing shall grow. */
TreeType GetRandomTreeType(TileIndex tile, uint8_t seed);
/** Whether trees can stand here; deserts are left alone unless allowed. */
bool CanPlantTreesOnTile(TileIndex tile, bool allow_desert);
/** Plants on a tile where trees can stand, 1 to 4 of them; the ground under them stays what it is. */
void PlantTreesOnTile(TileIndex tile, TreeType type, unsigned count, unsigned growth);

/** Ticks until a tree may appear anywhere. */
extern uint8_t _trees_tick_ctr;

void InitializeTrees();
void OnTick_Trees();
/** World generation. */
void GenerateTrees();
/** Scatters trees over the whole map. */
void PlaceTreesRandomly();
