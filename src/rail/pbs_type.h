/**
 * The end of a reserved path.
 */
#pragma once

#include "grid/tile_type.h"
#include "grid/track_type.h"

/** Where a reservation ends. */
struct PBSTileInfo {
	TileIndex tile = INVALID_TILE;
	Trackdir trackdir = INVALID_TRACKDIR;
	bool safe = false; ///< a train can wait there without being in the way

	bool operator==(const PBSTileInfo &) const = default;
};
