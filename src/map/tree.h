/**
 * What the rest of the game asks of trees.
 */
#pragma once

#include "map/tree_map.h"
#include "settings/climate_type.h"

/** The first type of each climate, and how many it has. */
inline constexpr uint8_t _tree_base_by_landscape[CLIMATE_END] = {
	TREE_TEMPERATE, TREE_SUB_ARCTIC, TREE_RAINFOREST, TREE_TOYLAND};
inline constexpr uint8_t _tree_count_by_landscape[CLIMATE_END] = {12, 8, 12, 9};

/** Ticks until a tree may appear anywhere. */
extern uint8_t _trees_tick_ctr;

void InitializeTrees();
void OnTick_Trees();
/** World generation. */
void GenerateTrees();
/** Scatters trees over the whole map. */
void PlaceTreesRandomly();
