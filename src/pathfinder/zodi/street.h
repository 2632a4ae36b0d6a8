/**
 * Streets, which lead from one junction to the next. There is nothing to choose on the way, so searches take them as
 * one step.
 */
#pragma once

#include <optional>

#include "base/bitmath_func.h"
#include "grid/track_func.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/node_table.h"

/** Where a vehicle can drive on a tile. */
TrackdirBits GetStreetTrackdirs(const RoadVehicle *v, TileIndex tile);

int64_t GetStreetTileCost(TileIndex tile, Trackdir td);
/** Of the way from one tile to the next. */
int64_t GetStreetStepCost(const CFollowTrackRoad &step);

/** Where a street ends, and what it costs to drive there. */
struct StreetEnd {
	TrackPlace place;
	int64_t cost;
};

/**
 * Drives along a street up to a junction, or to a place that is wanted; nothing when it leads back to where it begins.
 */
template <class IsWanted>
std::optional<StreetEnd> DriveAlong(const RoadVehicle *v, const TrackPlace &begin, const IsWanted &is_wanted)
{
	auto [tile, td] = begin;
	int64_t cost = GetStreetTileCost(tile, td);
	CFollowTrackRoad step(v);
	while (!is_wanted(tile, td) && step.Follow(tile, td) && HasExactlyOneBit<uint16_t>(step.new_trackdirs)) {
		tile = step.new_tile;
		td = FindFirstTrackdir(step.new_trackdirs);
		if (tile == begin.tile && td == begin.td) return {};
		cost += GetStreetStepCost(step) + GetStreetTileCost(tile, td);
	}
	return StreetEnd{{tile, td}, cost};
}
