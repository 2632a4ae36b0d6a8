/**
 * Clearing a station tile removes the part that it belongs to, or tells what must be removed first.
 */
#include "catalogue/texts/error.h"
#include "catalogue/texts/industry.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "road/road_map.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_build.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "station/waypoint.h"

namespace {

// Each answer is a failure with a text, so nothing is changed, whatever the tile holds.
CommandCost TellWhatToRemove(TileIndex tile)
{
	const StationType type = GetStationType(tile);
	// Road types are asked only of road stops, as other station tiles have none. A stop with both
	// road and tram track gets the tram text.
	const bool for_trams = IsRoadStop(tile) && HasTileRoadType(tile, ROADTYPE_TRAM);
	switch (type) {
		case STATION_RAIL: return CommandCost(TXT_ERROR_REMOVE_RAIL_STATION_FIRST);
		case STATION_AIRPORT: return CommandCost(TXT_ERROR_REMOVE_AIRPORT_FIRST);
		case STATION_TRUCK:
			return CommandCost(
				for_trams ? TXT_ERROR_REMOVE_FREIGHT_TRAM_STOP_FIRST : TXT_ERROR_REMOVE_LORRY_STOP_FIRST);
		case STATION_BUS:
			return CommandCost(
				for_trams ? TXT_ERROR_REMOVE_PASSENGER_TRAM_STOP_FIRST : TXT_ERROR_REMOVE_BUS_STOP_FIRST);
		case STATION_OILRIG: return CommandCost(TXT_ERROR_INDUSTRY_IN_THE_WAY, {0, TXT_INDUSTRY_OIL_RIG});
		case STATION_DOCK: return CommandCost(TXT_ERROR_REMOVE_DOCK_FIRST);
		case STATION_BUOY: return CommandCost(TXT_ERROR_BUOY_IN_THE_WAY);
		// Rail waypoints end up here too.
		default: return CommandCost(TXT_ERROR_REMOVE_BUILDING_FIRST);
	}
}

/** The sea takes single tiles, where stations may have holes; anybody else clears all platforms. */
CommandCost ClearPlatforms(TileIndex tile, DoCommandFlag flags)
{
	// Waypoints and stations share this path, but removing single tiles takes a different command
	// for each.
	const bool is_waypoint = IsRailWaypoint(tile);
	if (_current_company == OWNER_WATER && _settings_game.station.nonuniform_stations) {
		const auto cmd = is_waypoint ? CMD_REMOVE_FROM_RAIL_WAYPOINT : CMD_REMOVE_FROM_RAIL_STATION;
		return DoCommand(tile, {}, flags, cmd);
	}
	BaseStation *base = BaseStation::GetByTile(tile);
	const CommandCost cost = RemoveRailStation(base, flags);
	Station *st = Station::From(base);
	// Without its platforms the station may reach less far, so its industries are looked up again,
	// but only once the removal has really happened. A waypoint has no such list, hence the null
	// check.
	if (st != nullptr && cost.Succeeded() && (flags & DCF_EXECUTE) != 0) st->RecomputeIndustriesNear();
	return cost;
}

CommandCost ClearRoadStop(TileIndex tile, DoCommandFlag flags)
{
	// The road under a drive-through stop may belong to somebody else, so it is asked first
	// whether it can go as well. A bay has no through road and skips this.
	if (IsDriveThroughStopTile(tile) && CanRemoveRoadWithStop(tile, flags).Failed()) {
		const bool for_lorries = GetRoadStopType(tile) == ROADSTOP_TRUCK;
		return CommandCost(for_lorries ? TXT_ERROR_REMOVE_LORRY_STOP_FIRST : TXT_ERROR_REMOVE_BUS_STOP_FIRST);
	}
	return RemoveRoadStop(tile, flags);
}

} // namespace

CommandCost ClearTile_Station(TileIndex tile, DoCommandFlag flags)
{
	// With this flag the call is just a question: CheckStationTile uses it to get the fitting
	// refusal for a tile that it cannot build over.
	if (flags & DCF_NO_STRUCTURES) return TellWhatToRemove(tile);

	switch (GetStationType(tile)) {
		case STATION_RAIL:
		case STATION_WAYPOINT: return ClearPlatforms(tile, flags);
		case STATION_AIRPORT: return RemoveAirport(tile, flags);
		case STATION_TRUCK:
		case STATION_BUS: return ClearRoadStop(tile, flags);
		case STATION_DOCK: return RemoveDock(tile, flags);
		case STATION_BUOY: return RemoveBuoy(tile, flags);
		default: return CMD_ERROR; // an oil rig goes only with its industry
	}
}
