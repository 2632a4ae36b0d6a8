/**
 * What all pathfinders answer with.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"

/** Which pathfinder a setting of `pf` chooses. */
enum PathfinderChoice : uint8_t {
	VPF_OPF, ///< ships only: their own simple one
	VPF_NPF,
	VPF_ZODI,
};

/** The search for a depot. */
struct NearestDepotResult {
	TileIndex tile = INVALID_TILE;     ///< INVALID_TILE when there is none
	uint32_t best_length = 0xFFFFFFFF; ///< cost of the way
	bool reverse = false;              ///< the vehicle must turn round first
};
