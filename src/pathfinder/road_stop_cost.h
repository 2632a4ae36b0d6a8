/**
 * What it costs lorries and buses to pass or use road stops: the fuller, the more.
 */
#pragma once

#include <cstdint>

#include "grid/direction_type.h"
#include "grid/tile_type.h"

/** Each pathfinder has its own. */
struct RoadStopPenalties {
	uint32_t drive_through;
	uint32_t drive_through_occupied; ///< for a whole queue
	uint32_t bay_occupied;           ///< for both bays
};

/** On top of the way over the tile. */
int64_t GetRoadStopCost(TileIndex stop, DiagDirection dir, const RoadStopPenalties &penalties);
