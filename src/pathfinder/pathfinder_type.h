/**
 * What all pathfinders answer with.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "rail/pbs_type.h"

/** Which pathfinder a setting of `pf` chooses. */
enum PathfinderChoice : uint8_t {
	VPF_OPF, ///< ships only: their own simple one
	VPF_NPF,
	VPF_ZODI,
};

/** A train's way to where its order leads. */
struct TrainPath {
	Track track = INVALID_TRACK; ///< to take on the tile ahead
	bool found = false;          ///< false: the track only leads nearer, and the train is lost
	PBSTileInfo target;          ///< where a reserved way ends; `safe` when all of it is the train's
};

/** The search for a depot. */
struct NearestDepotResult {
	TileIndex tile = INVALID_TILE;     ///< INVALID_TILE when there is none
	uint32_t best_length = 0xFFFFFFFF; ///< to be compared with the limit of the search
	bool reverse = false;              ///< the vehicle must turn round first
};
