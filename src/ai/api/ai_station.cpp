/*
 * Answers scripts' questions about stations, waypoints and buoys, and renames them. The tables
 * list what a script can reach, and the `ApiClass` objects bind them to names, with the base
 * station as parent of the other two. A query by number first turns it into a pointer with
 * `KnownBaseStation`, `KnownStation` or `KnownWaypoint`, and a null pointer becomes the answer for
 * "not valid". Queries by tile check the tile instead and read the number off the map. Nothing is
 * stored here; only `SetName` changes the game, and it does so through a command.
 */
#include "ai/api/ai_station.h"

#include "ai/api/ai_map.h"
#include "ai/api/ai_town.h"
#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "base/log.h"
#include "base/percent.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "command/rename.h"
#include "road/road_map.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "text/strings_func.h"
#include "town/town.h"

namespace {

// Inherited by the two classes below through their parent, so what stations and waypoints have in
// common is listed once, here.
constexpr ScriptMember BASE_STATION[] = {
	CONSTRUCTOR(AIBaseStation),
	CONSTANT(AIBaseStation, STATION_NEW),
	CONSTANT(AIBaseStation, STATION_JOIN_ADJACENT),
	CONSTANT(AIBaseStation, STATION_INVALID),
	METHOD(AIBaseStation, IsValidBaseStation),
	METHOD(AIBaseStation, GetName),
	METHOD(AIBaseStation, SetName),
	METHOD(AIBaseStation, GetLocation),
	METHOD(AIBaseStation, GetConstructionDate),
};

// The `REFUSAL` rows pair the text of a refused command with the error that a script gets. Several
// texts may share one error: six of them end as `ERR_STATION_TOO_CLOSE_TO_ANOTHER_STATION`, and
// the limits for stations, lorry stops and bus stops all as `ERR_STATION_TOO_MANY_STATIONS`.
constexpr ScriptMember STATION[] = {
	CONSTRUCTOR(AIStation),
	CONSTANT(AIStation, ERR_STATION_BASE),
	CONSTANT(AIStation, ERR_STATION_TOO_CLOSE_TO_ANOTHER_STATION),
	CONSTANT(AIStation, ERR_STATION_TOO_MANY_STATIONS),
	CONSTANT(AIStation, ERR_STATION_TOO_MANY_STATIONS_IN_TOWN),
	CONSTANT(AIStation, STATION_TRAIN),
	CONSTANT(AIStation, STATION_TRUCK_STOP),
	CONSTANT(AIStation, STATION_BUS_STOP),
	CONSTANT(AIStation, STATION_AIRPORT),
	CONSTANT(AIStation, STATION_DOCK),
	CONSTANT(AIStation, STATION_ANY),
	REFUSAL(TXT_ERROR_TOO_CLOSE_TO_AIRPORT, AIStation::ERR_STATION_TOO_CLOSE_TO_ANOTHER_STATION),
	REFUSAL(TXT_ERROR_TOO_CLOSE_TO_STATION, AIStation::ERR_STATION_TOO_CLOSE_TO_ANOTHER_STATION),
	REFUSAL(TXT_ERROR_TOO_CLOSE_TO_RAIL_STATION, AIStation::ERR_STATION_TOO_CLOSE_TO_ANOTHER_STATION),
	REFUSAL(TXT_ERROR_TOO_CLOSE_TO_DOCK, AIStation::ERR_STATION_TOO_CLOSE_TO_ANOTHER_STATION),
	REFUSAL(TXT_ERROR_ADJOINS_STATION, AIStation::ERR_STATION_TOO_CLOSE_TO_ANOTHER_STATION),
	REFUSAL(TXT_ERROR_ADJOINS_STATIONS, AIStation::ERR_STATION_TOO_CLOSE_TO_ANOTHER_STATION),
	REFUSAL(TXT_ERROR_TOO_MANY_STATIONS, AIStation::ERR_STATION_TOO_MANY_STATIONS),
	REFUSAL(TXT_ERROR_TOO_MANY_LORRY_STOPS, AIStation::ERR_STATION_TOO_MANY_STATIONS),
	REFUSAL(TXT_ERROR_TOO_MANY_BUS_STOPS, AIStation::ERR_STATION_TOO_MANY_STATIONS),
	REFUSAL(TXT_ERROR_TOWN_REFUSES_AIRPORT, AIStation::ERR_STATION_TOO_MANY_STATIONS_IN_TOWN),
	METHOD(AIStation, IsValidStation),
	METHOD(AIStation, GetStationID),
	METHOD(AIStation, GetCargoWaiting),
	METHOD(AIStation, GetCargoRating),
	METHOD(AIStation, GetCoverageRadius),
	METHOD(AIStation, GetDistanceManhattanToTile),
	METHOD(AIStation, GetDistanceSquareToTile),
	METHOD(AIStation, IsWithinTownInfluence),
	METHOD(AIStation, HasStationType),
	METHOD(AIStation, HasRoadType),
	METHOD(AIStation, GetNearestTown),
};

// Touching several waypoints has an error of its own here, while for stations one neighbour and
// several give the same error.
constexpr ScriptMember WAYPOINT[] = {
	CONSTRUCTOR(AIWaypoint),
	CONSTANT(AIWaypoint, WAYPOINT_RAIL),
	CONSTANT(AIWaypoint, WAYPOINT_BUOY),
	CONSTANT(AIWaypoint, WAYPOINT_ANY),
	CONSTANT(AIWaypoint, ERR_WAYPOINT_BASE),
	CONSTANT(AIWaypoint, ERR_WAYPOINT_TOO_CLOSE_TO_ANOTHER_WAYPOINT),
	CONSTANT(AIWaypoint, ERR_WAYPOINT_ADJOINS_MULTIPLE_WAYPOINTS),
	REFUSAL(TXT_ERROR_TOO_CLOSE_TO_WAYPOINT, AIWaypoint::ERR_WAYPOINT_TOO_CLOSE_TO_ANOTHER_WAYPOINT),
	REFUSAL(TXT_ERROR_ADJOINS_WAYPOINT, AIWaypoint::ERR_WAYPOINT_TOO_CLOSE_TO_ANOTHER_WAYPOINT),
	REFUSAL(TXT_ERROR_ADJOINS_WAYPOINTS, AIWaypoint::ERR_WAYPOINT_ADJOINS_MULTIPLE_WAYPOINTS),
	METHOD(AIWaypoint, IsValidWaypoint),
	METHOD(AIWaypoint, GetWaypointID),
	METHOD(AIWaypoint, HasWaypointType),
};

/** Whether something has a part that a script names; several at once are a mistake. */
bool HasPart(const BaseStation *st, int32_t part)
{
	// The null test comes first, so callers can hand over the result of a lookup unchecked. Zero
	// and sums fail the test for a single bit: `STATION_ANY` gives false even for a station that
	// has all those parts.
	return st != nullptr && HasExactlyOneBit(static_cast<uint32_t>(part)) && (st->facilities & part) != 0;
}

// Gives a pointer into the station's own array, or null when the station or the cargo is unknown.
// The cargo has to be checked before it serves as an index.
const GoodsEntry *FindGoods(StationID station, CargoID cargo)
{
	// A waypoint's number finds nothing here, although it comes from the same range as those of
	// stations.
	const Station *st = KnownStation(station);
	return st != nullptr && KnownCargo(cargo) != nullptr ? &st->goods[cargo] : nullptr;
}

/** Whether one of the stops from this one on has a road type. */
bool HasStopOn(const RoadStop *stop, RoadType type)
{
	while (stop != nullptr && !HasTileRoadType(stop->tile, type)) stop = stop->next;
	// The loop stops at the first stop that fits or runs off the end of the list, so null means
	// that none did. An empty list gives false at once.
	return stop != nullptr;
}

} // namespace

// Defined before the two classes that point to it as their parent, because objects in one source
// file are initialised in the order of their definitions.
const ApiClass AIBaseStation::script_class("AIBaseStation", BASE_STATION);
const ApiClass AIStation::script_class("AIStation", STATION, &AIBaseStation::script_class);
const ApiClass AIWaypoint::script_class("AIWaypoint", WAYPOINT, &AIBaseStation::script_class);

/* ---- Stations and waypoints ---- */

bool AIBaseStation::IsValidBaseStation(StationID station) { return KnownBaseStation(station) != nullptr; }

std::optional<std::string> AIBaseStation::GetName(StationID station)
{
	const BaseStation *st = KnownBaseStation(station);
	if (st == nullptr) return std::nullopt;
	// The text is made from the station's number, and waypoints need a text of their own.
	return GetString(st->IsWaypoint() ? TXT_COMMON_NAME_OF_WAYPOINT : TXT_COMMON_NAME_OF_STATION, {station});
}

bool AIBaseStation::SetName(StationID station, const std::optional<std::string> &name)
{
	const BaseStation *st = KnownBaseStation(station);
	// The order matters: `name` is unwrapped below only after `RequireName` has let it through,
	// and `st` is read only after it was found.
	if (!Require(st != nullptr) || !RequireName(name)) return false;
	// The number in `NewName` tells what to rename, so the tile is just 0. Both kinds send the
	// same data, and only the command differs.
	return DoCommand(0, NewName{station, *name}, st->IsWaypoint() ? CMD_RENAME_WAYPOINT : CMD_RENAME_STATION);
}

TileIndex AIBaseStation::GetLocation(StationID station)
{
	const BaseStation *st = KnownBaseStation(station);
	// The distances and the town influence below are measured from this same tile, not from the
	// nearest part of the station.
	return st != nullptr ? st->sign_tile : INVALID_TILE;
}

Date AIBaseStation::GetConstructionDate(StationID station)
{
	const BaseStation *st = KnownBaseStation(station);
	return st != nullptr ? st->build_date : -1;
}

/* ---- Stations ---- */

bool AIStation::IsValidStation(StationID station) { return KnownStation(station) != nullptr; }

StationID AIStation::GetStationID(TileIndex tile)
{
	// The tile must be valid before its type is read from the map. The owner isn't looked at, so
	// `IsValidStation` may still refuse the number that comes back.
	return IsValidTile(tile) && IsTileType(tile, MP_STATION) ? GetStationIndex(tile) : INVALID_STATION;
}

int32_t AIStation::GetCargoWaiting(StationID station, CargoID cargo)
{
	const GoodsEntry *goods = FindGoods(station, cargo);
	// The count is made signed so that -1 can stand beside it; 0 means that the station is known
	// but nothing waits.
	return goods != nullptr ? static_cast<int32_t>(goods->cargo.Count()) : -1;
}

int32_t AIStation::GetCargoRating(StationID station, CargoID cargo)
{
	const GoodsEntry *goods = FindGoods(station, cargo);
	return goods != nullptr ? ToPercent(goods->rating) : -1;
}

int32_t AIStation::GetCoverageRadius(int32_t station_type)
{
	// Airports have to be caught before the next test, which a single part like this would pass.
	if (station_type == STATION_AIRPORT) {
		DEBUG(ai, 0,
			"GetCoverageRadius(): coverage radius of airports needs to be requested via "
			"AIAirport::GetAirportCoverageRadius(), as it requires AirportType");
		return -1;
	}
	// A radius belongs to one part, so 0 and sums such as `STATION_ANY` get -1.
	if (!HasExactlyOneBit(static_cast<uint32_t>(station_type))) return -1;
	return static_cast<int32_t>(GetCatchmentRadius(static_cast<StationFacility>(station_type)));
}

int32_t AIStation::GetDistanceManhattanToTile(StationID station, TileIndex tile)
{
	const Station *st = KnownStation(station);
	// Three tiles along x and four along y make 7 here, and 25 in `GetDistanceSquareToTile`. The
	// station is checked here; the tile is left to `AIMap`.
	return st != nullptr ? AIMap::DistanceManhattan(st->sign_tile, tile) : -1;
}

int32_t AIStation::GetDistanceSquareToTile(StationID station, TileIndex tile)
{
	const Station *st = KnownStation(station);
	return st != nullptr ? AIMap::DistanceSquare(st->sign_tile, tile) : -1;
}

bool AIStation::IsWithinTownInfluence(StationID station, TownID town)
{
	const Station *st = KnownStation(station);
	return st != nullptr && AITown::IsWithinTownInfluence(town, st->sign_tile);
}

bool AIStation::HasStationType(StationID station, int32_t station_type)
{
	return HasPart(KnownStation(station), station_type);
}

bool AIStation::HasRoadType(StationID station, int32_t road_type)
{
	const Station *st = KnownStation(station);
	// The number from the script is cast to a `RoadType` only once `CanUseRoadType` has accepted
	// it.
	if (st == nullptr || !CanUseRoadType(road_type)) return false;
	const auto type = static_cast<RoadType>(road_type);
	// Bus and lorry stops hang in separate lists, and one fitting stop in either is enough.
	return HasStopOn(st->bus_stops, type) || HasStopOn(st->truck_stops, type);
}

TownID AIStation::GetNearestTown(StationID station)
{
	const Station *st = KnownStation(station);
	// Relies on a station having its town set; only the station itself is tested.
	return st != nullptr ? st->town->index : INVALID_TOWN;
}

/* ---- Waypoints ---- */

bool AIWaypoint::IsValidWaypoint(StationID waypoint) { return KnownWaypoint(waypoint) != nullptr; }

StationID AIWaypoint::GetWaypointID(TileIndex tile)
{
	// Narrower than `GetStationID`: tiles of ordinary stations give `INVALID_STATION`. The check
	// of the tile must stay in front, as the other two read the map.
	return IsValidTile(tile) && (IsRailWaypointTile(tile) || IsBuoyTile(tile)) ? GetStationIndex(tile)
																			   : INVALID_STATION;
}

bool AIWaypoint::HasWaypointType(StationID waypoint, int32_t waypoint_type)
{
	// A rail waypoint is known by its train facility and a buoy by its dock facility, so the test
	// for stations serves here too. `WAYPOINT_ANY` is a sum of both and gives false.
	return HasPart(KnownWaypoint(waypoint), waypoint_type);
}
