#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "ai/api/ai_error.h"
#include "base/date_type.h"
#include "cargo/cargo_type.h"
#include "station/station_type.h"
#include "town/town_type.h"

/**
 * Stations, waypoints and buoys, which share their numbers. Valid are those of the company, and those that belong to
 * nobody: buoys, and the stations of oil rigs.
 */
class AIBaseStation : public AIObject {
public:
	static const ApiClass script_class;

	static constexpr int32_t STATION_NEW = 0xFFFD;              ///< what is built becomes a new station
	static constexpr int32_t STATION_JOIN_ADJACENT = 0xFFFE;    ///< it joins the station beside it, if there is one
	static constexpr int32_t STATION_INVALID = INVALID_STATION; ///< no station

	/** Whether there is such a station or waypoint, and the company can use it. */
	static bool IsValidBaseStation(StationID station);
	/** Its name; null when it isn't valid. */
	static std::optional<std::string> GetName(StationID station);
	/** Gives it a name of 30 bytes at most, which no other station, or no other waypoint, has. */
	static bool SetName(StationID station, const std::optional<std::string> &name);
	/** The tile where its name stands, perhaps none of its own; -1 when it isn't valid. */
	static TileIndex GetLocation(StationID station);
	/** When its latest part was built; -1 when it isn't valid. */
	static Date GetConstructionDate(StationID station);
};

/** Stations, where vehicles load and unload. */
class AIStation : public AIBaseStation {
public:
	static const ApiClass script_class;

	enum ErrorMessages : uint32_t {
		ERR_STATION_BASE = AIError::ERR_CAT_STATION << AIError::ERR_CAT_BIT_SIZE,
		ERR_STATION_TOO_CLOSE_TO_ANOTHER_STATION, ///< it would touch a station that it doesn't join
		ERR_STATION_TOO_MANY_STATIONS,            ///< there is no room for another one in this game
		ERR_STATION_TOO_MANY_STATIONS_IN_TOWN,    ///< the town doesn't want another airport
	};

	/** The parts of a station; where several can be meant, they are added up. */
	enum StationType : int32_t {
		STATION_TRAIN = FACILITY_TRAIN,
		STATION_TRUCK_STOP = FACILITY_TRUCK_STOP,
		STATION_BUS_STOP = FACILITY_BUS_STOP,
		STATION_AIRPORT = FACILITY_AIRPORT,
		STATION_DOCK = FACILITY_DOCK,
		STATION_ANY = STATION_TRAIN | STATION_TRUCK_STOP | STATION_BUS_STOP | STATION_AIRPORT | STATION_DOCK,
	};

	/** Whether there is such a station, and the company can use it. A waypoint is none. */
	static bool IsValidStation(StationID station);
	/** The station or waypoint to which a tile belongs, whoever owns it; 65535 for any other tile. */
	static StationID GetStationID(TileIndex tile);
	/** How much of a cargo waits there; -1 when it isn't valid, or there is no such cargo. */
	static int32_t GetCargoWaiting(StationID station, CargoID cargo);
	/**
	 * How well a cargo is served, in percent: so much of it comes to the station. It only means something when a
	 * vehicle has come for it. -1 when the station isn't valid, or there is no such cargo.
	 */
	static int32_t GetCargoRating(StationID station, CargoID cargo);
	/** How many tiles around itself a part serves; -1 for airports, for which `AIAirport` tells it by their type. */
	static int32_t GetCoverageRadius(int32_t station_type);
	/** The tiles along both axes from `GetLocation` to a tile; -1 when one of them isn't valid. */
	static int32_t GetDistanceManhattanToTile(StationID station, TileIndex tile);
	/** The square of the straight distance from `GetLocation` to a tile; -1 when one of them isn't valid. */
	static int32_t GetDistanceSquareToTile(StationID station, TileIndex tile);
	/** Whether the station is so close to a town that the town judges by it how well it is served. */
	static bool IsWithinTownInfluence(StationID station, TownID town);
	/** Whether it has a part of a kind: only one of the `STATION_` constants. */
	static bool HasStationType(StationID station, int32_t station_type);
	/** Whether one of its stops lies on a road of a type, as in `AIRoad`, that the company can build. */
	static bool HasRoadType(StationID station, int32_t road_type);
	/** The town after which it is named; 65535 when it isn't valid. */
	static TownID GetNearestTown(StationID station);
};

/** Waypoints on rails, and buoys: orders lead vehicles over them. */
class AIWaypoint : public AIBaseStation {
public:
	static const ApiClass script_class;

	static constexpr int32_t WAYPOINT_RAIL = FACILITY_TRAIN;
	static constexpr int32_t WAYPOINT_BUOY = FACILITY_DOCK;
	static constexpr int32_t WAYPOINT_ANY = WAYPOINT_RAIL | WAYPOINT_BUOY;

	enum ErrorMessages : uint32_t {
		ERR_WAYPOINT_BASE = AIError::ERR_CAT_WAYPOINT << AIError::ERR_CAT_BIT_SIZE,
		ERR_WAYPOINT_TOO_CLOSE_TO_ANOTHER_WAYPOINT, ///< it would touch a waypoint that it doesn't join
		ERR_WAYPOINT_ADJOINS_MULTIPLE_WAYPOINTS,    ///< it would touch more than one
	};

	/** Whether there is such a waypoint or buoy, and the company can use it. */
	static bool IsValidWaypoint(StationID waypoint);
	/** The waypoint or buoy on a tile, whoever owns it; 65535 for any other tile. */
	static StationID GetWaypointID(TileIndex tile);
	/** Whether it is of a kind: `WAYPOINT_RAIL` or `WAYPOINT_BUOY`. */
	static bool HasWaypointType(StationID waypoint, int32_t waypoint_type);
};
