/**
 * Where a train may want to go.
 */
#pragma once

#include "pathfinder/zodi/rail_cost.h"

/** What the train's order names: a station, a waypoint or a tile. */
class CZodiDestinationTileOrStationRail {
public:
	explicit CZodiDestinationTileOrStationRail(const ZodiRailRules &rules);

	bool Contains(const TrackPlace &place) const;
	int EstimateWay(const TrackPlace &from) const;

private:
	ZodiTileDestination tile;
	StationID station = INVALID_STATION; ///< takes the place of the tile
};

class CZodiDestinationAnyDepotRail {
public:
	explicit CZodiDestinationAnyDepotRail(const ZodiRailRules &) {}

	bool Contains(const TrackPlace &place) const;
	int EstimateWay(const TrackPlace &) const { return 0; }
};

/** Any place where the train can wait, and nobody else will. */
class CZodiDestinationAnySafeTileRail {
public:
	explicit CZodiDestinationAnySafeTileRail(const ZodiRailRules &rules) : rules(rules) {}

	bool Contains(const TrackPlace &place) const;
	int EstimateWay(const TrackPlace &) const { return 0; }

private:
	ZodiRailRules rules;
};
