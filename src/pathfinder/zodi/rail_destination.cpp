/** Where a train may want to go. */
#include "pathfinder/zodi/rail_destination.h"

#include "pathfinder/destination.h"
#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "station/station_map.h"
#include "vehicle/train/train.h"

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
}

bool CZodiDestinationTileOrStationRail::Contains(const TrackPlace &place) const
{
	if (this->station == INVALID_STATION) return this->tile.Contains(place.tile, place.td);
	return HasStationTileRail(place.tile) && GetStationIndex(place.tile) == this->station &&
		   GetRailStationTrack(place.tile) == TrackdirToTrack(place.td);
}

int CZodiDestinationTileOrStationRail::EstimateWay(const TrackPlace &from) const
{
	return CZodiCostBase::EstimateWay(from.tile, from.td, this->tile.tile);
}

bool CZodiDestinationAnyDepotRail::Contains(const TrackPlace &place) const { return IsRailDepotTile(place.tile); }

bool CZodiDestinationAnySafeTileRail::Contains(const TrackPlace &place) const
{
	const Train *const v = this->rules.train;
	const bool forbid_90deg = this->rules.forbid_90deg;
	return IsSafeWaitingPosition(v, place.tile, place.td, true, forbid_90deg) &&
		   IsWaitingPositionFree(v, place.tile, place.td, forbid_90deg);
}
