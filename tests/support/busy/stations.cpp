/** Rail stations, waypoints and buoys. */
#include "rail/rail_map.h"
#include "station/station_cmd.h"
#include "support/busy/business.h"

/** Platforms that join what lies beside them. */
static bool BuildRailStation(Randomizer &dice)
{
	// Gives 1 to 4 platforms of 2 to 6 tiles; the draw for the rail type stops short of maglev.
	const RailStationToBuild station = {.rail_type = static_cast<RailType>(dice.Next(RAILTYPE_MAGLEV)),
		.axis = static_cast<Axis>(dice.Next(2)),
		.platforms = static_cast<uint8_t>(1 + dice.Next(4)),
		.length = static_cast<uint8_t>(2 + dice.Next(5))};
	const TileIndex tile = FindTile(dice, [&](TileIndex t) { return MayDo(CMD_BUILD_RAIL_STATION, t, station); });
	return Do(CMD_BUILD_RAIL_STATION, tile, station).Succeeded();
}

static bool BuildWaypoint(Randomizer &dice)
{
	const TileIndex near = dice.Next(MapSize());
	for (TileIndex i = 0; i < MapSize(); i++) {
		// Goes once round the map from a random tile; the mask wraps the index, so tiles before
		// `near` get their turn as well.
		const TileIndex tile = (near + i) & _map_tile_mask;
		if (!IsPlainRailTile(tile)) continue;
		// Whatever isn't exactly a track along X is tried as AXIS_Y, and the command may refuse
		// it.
		const WaypointToBuild waypoint = {.axis = GetTrackBits(tile) == TRACK_BIT_X ? AXIS_X : AXIS_Y};
		// Here the building itself is the test: a refusal just leads to the next tile.
		if (Do(CMD_BUILD_RAIL_WAYPOINT, tile, waypoint).Succeeded()) return true;
	}
	return false;
}

static bool BuildBuoy(Randomizer &dice)
{
	const TileIndex tile = FindTile(dice, [](TileIndex t) { return MayDo(CMD_BUILD_BUOY, t); });
	return Do(CMD_BUILD_BUOY, tile).Succeeded();
}

static const Business _rail_stations("rail stations", 4, BuildRailStation);
static const Business _waypoints("waypoints", 1, BuildWaypoint);
static const Business _buoys("buoys", 2, BuildBuoy);
