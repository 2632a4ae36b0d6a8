/**
 * Where a train may want to go.
 */
#pragma once

#include "pathfinder/zodi/rail_cost.h"

/** What the train's order names: a station, a waypoint or a tile. */
class CZodiDestinationTileOrStationRail {
public:
	explicit CZodiDestinationTileOrStationRail(const ZodiRailRules &rules);

	bool IsAtEnd(const CZodiRailSegment &segment) const
	{
		if (segment.leads_on) return false; // most do
		if (this->station != INVALID_STATION) return this->IsStation(segment.last);
		return this->tile.Contains(segment.last.tile, segment.last.td);
	}
	int EstimateWay(const ZodiPoint &end) const { return end.EstimateWay(this->point); }

private:
	bool IsStation(const TrackPlace &place) const;

	ZodiTileDestination tile;
	StationID station = INVALID_STATION; ///< takes the place of the tile
	ZodiPoint point;
};

class CZodiDestinationAnyDepotRail {
public:
	explicit CZodiDestinationAnyDepotRail(const ZodiRailRules &) {}

	bool IsAtEnd(const CZodiRailSegment &segment) const;
	int EstimateWay(const ZodiPoint &) const { return 0; }
};

/** Any place where the train can wait, and nobody else will. */
class CZodiDestinationAnySafeTileRail {
public:
	explicit CZodiDestinationAnySafeTileRail(const ZodiRailRules &rules) : rules(rules) {}

	bool IsAtEnd(const CZodiRailSegment &segment) const;
	int EstimateWay(const ZodiPoint &) const { return 0; }

private:
	ZodiRailRules rules;
};
