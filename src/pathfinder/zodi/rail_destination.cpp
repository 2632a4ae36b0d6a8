/** Where a train may want to go. */
#include "pathfinder/zodi/rail_destination.h"

#include "pathfinder/destination.h"
#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "station/station_map.h"
#include "vehicle/train/train.h"

// Tells where a search may end: on a track of the ordered station or waypoint, in a depot, or at a
// free place to wait. For stations and waypoints, the order's tile is replaced by the station tile
// nearest to the train before the point is taken from it.
CZodiDestinationTileOrStationRail::CZodiDestinationTileOrStationRail(const ZodiRailRules &rules)
	: tile(rules.train->dest_tile, TRANSPORT_RAIL)
{
	const Order &order = rules.train->current_order;
	if (order.IsType(OT_GOTO_STATION)) {
		this->station = order.dest;
		this->tile.tile = GetNearestStationTile(this->station, STATION_RAIL, rules.train->tile);
	} else if (order.IsType(OT_GOTO_WAYPOINT)) {
		this->station = order.dest;
		this->tile.tile = GetNearestStationTile(this->station, STATION_WAYPOINT, rules.train->tile);
	}
	this->point = ZodiPoint::In(this->tile.tile);
}

bool CZodiDestinationTileOrStationRail::IsStation(const TrackPlace &place) const
{
	// Tiles without rails of a station are ruled out before their index and track are read. Any
	// platform of the station will do, not only the nearest tile.
	return HasStationTileRail(place.tile) && GetStationIndex(place.tile) == this->station &&
		   GetRailStationTrack(place.tile) == TrackdirToTrack(place.td);
}

bool CZodiDestinationAnyDepotRail::IsAtEnd(const CZodiRailSegment &segment) const
{
	return IsRailDepotTile(segment.last.tile);
}

bool CZodiDestinationAnySafeTileRail::IsAtEnd(const CZodiRailSegment &segment) const
{
	const Train *const v = this->rules.train;
	const bool forbid_90deg = this->rules.forbid_90deg;
	// The place must both be fit for waiting and not be taken by another train.
	return IsSafeWaitingPosition(v, segment.last.tile, segment.last.td, true, forbid_90deg) &&
		   IsWaitingPositionFree(v, segment.last.tile, segment.last.td, forbid_90deg);
}
