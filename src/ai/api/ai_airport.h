#pragma once

#include <cstdint>

#include "ai/ai_object.h"
#include "ai/script_class.h"
#include "base/money.h"
#include "station/airport.h"
#include "station/station_type.h"
#include "town/town_type.h"

/** Airports: their types, and those that stand on the map. Each type can only be built in some years. */
class AIAirport : public AIObject {
public:
	static const ApiClass script_class;

	enum AirportType : int32_t {
		AT_SMALL = AIRPORT_COUNTRY, ///< its runway is dangerous for `PT_BIG_PLANE`
		AT_LARGE = AIRPORT_CITY,
		AT_METROPOLITAN = AIRPORT_METROPOLITAN,
		AT_INTERNATIONAL = AIRPORT_INTERNATIONAL,
		AT_COMMUTER = AIRPORT_COMMUTER, ///< its runway is dangerous for `PT_BIG_PLANE`
		AT_INTERCON = AIRPORT_INTERCONTINENTAL,
		AT_HELIPORT = AIRPORT_HELIPORT,       ///< only for helicopters, and without a hangar
		AT_HELISTATION = AIRPORT_HELISTATION, ///< only for helicopters
		AT_HELIDEPOT = AIRPORT_HELIDEPOT,     ///< only for helicopters
		AT_INVALID = 255,                     ///< no airport
	};

	enum PlaneType : int32_t {
		PT_HELICOPTER,
		PT_SMALL_PLANE,
		PT_BIG_PLANE = 3,
		PT_INVALID = -1, ///< no aircraft
	};

	/** Whether an airport of a type can be built this year. */
	static bool IsValidAirportType(int32_t type);
	/** Whether there is such a type, in whatever years. */
	static bool IsAirportInformationAvailable(int32_t type);
	/** What an airport of a type costs now, on land that needs no work; -1 when it can't be built this year. */
	static Money GetPrice(int32_t type);
	/** Whether a hangar stands on a tile. */
	static bool IsHangarTile(TileIndex tile);
	/** Whether a tile belongs to an airport, with its hangars. */
	static bool IsAirportTile(TileIndex tile);
	/** How many tiles an airport of a type takes along x; -1 when there is no such type. */
	static int32_t GetAirportWidth(int32_t type);
	/** How many tiles it takes along y; -1 when there is no such type. */
	static int32_t GetAirportHeight(int32_t type);
	/** How many tiles around itself it serves; -1 when there is no such type. */
	static int32_t GetAirportCoverageRadius(int32_t type);
	/** How many hangars the company's airport has that belongs to the station on a tile; -1 when there is none. */
	static int32_t GetNumHangars(TileIndex tile);
	/** The first of them, where aircraft are bought; -1 when there is none. */
	static TileIndex GetHangarOfAirport(TileIndex tile);
	/**
	 * Builds an airport from its north corner on. It becomes part of a station, or of `AIStation.STATION_NEW` or
	 * `AIStation.STATION_JOIN_ADJACENT`. Towns may refuse it for its noise, or because they have enough of them.
	 */
	static bool BuildAirport(TileIndex tile, int32_t type, StationID station_id);
	/** Takes the whole airport on a tile away. No aircraft may be there. */
	static bool RemoveAirport(TileIndex tile);
	/** The type of the airport of the station on a tile: one of the `AT_` constants, or 15 for an oil rig. */
	static AirportType GetAirportType(TileIndex tile);
	/**
	 * How much noise an airport built on a tile would add for `GetNearestTown`; -1 when it can't be built this year. If
	 * towns count airports in place of noise, it is 1.
	 */
	static int32_t GetNoiseLevelIncrease(TileIndex tile, int32_t type);
	/** The town that would hear an airport of a type, built from this tile on; 65535 when there is none. */
	static TownID GetNearestTown(TileIndex tile, int32_t type);
};
