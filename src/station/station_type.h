/**
 * Numbers and kinds of stations, their parts, and depots.
 */
#pragma once

#include <cstddef>
#include <cstdint>

#include "base/enum_type.h"

/** Stations, waypoints and buoys share one row of numbers. */
using StationID = uint16_t;
using RoadStopID = uint16_t;
using DepotID = uint16_t;

constexpr StationID INVALID_STATION = 0xFFFF;
/** Where a building command names the station to join: a new one, even beside others. */
constexpr StationID NEW_STATION = 0xFFFE;

constexpr size_t MAX_LENGTH_STATION_NAME_BYTES = 31; ///< with the ending zero

/** What a station tile is part of; stored in its bytes. */
enum StationType : uint8_t {
	STATION_RAIL,
	STATION_AIRPORT,
	STATION_TRUCK,
	STATION_BUS,
	STATION_OILRIG,
	STATION_DOCK,
	STATION_BUOY,
	STATION_WAYPOINT,
};

enum RoadStopType : uint8_t {
	ROADSTOP_BUS,
	ROADSTOP_TRUCK,
	ROADSTOP_END,
};

/** The parts that a station has. */
enum StationFacility : uint8_t {
	FACILITY_NONE = 0x00,
	FACILITY_TRAIN = 0x01,
	FACILITY_TRUCK_STOP = 0x02,
	FACILITY_BUS_STOP = 0x04,
	FACILITY_AIRPORT = 0x08,
	FACILITY_DOCK = 0x10,
	FACILITY_IN_USE = 0x7F,   ///< without any of these the station is only remembered for a while
	FACILITY_WAYPOINT = 0x80, ///< a waypoint or buoy, no station; never changes
};
DECLARE_ENUM_AS_BIT_SET(StationFacility)

/** The kinds of vehicles that have been at a station; the first one of each is news. */
enum ArrivedVehicleKinds : uint8_t {
	ARRIVED_NONE = 0x00,
	ARRIVED_TRAIN = 0x02,
	ARRIVED_BUS = 0x04,
	ARRIVED_TRUCK = 0x08,
	ARRIVED_AIRCRAFT = 0x10,
	ARRIVED_SHIP = 0x20,
};
DECLARE_ENUM_AS_BIT_SET(ArrivedVehicleKinds)

/** What a new station is built for; its name may tell. */
enum StationNaming : uint8_t {
	STATIONNAMING_RAIL,
	STATIONNAMING_ROAD,
	STATIONNAMING_AIRPORT,
	STATIONNAMING_OILRIG,
	STATIONNAMING_DOCK,
	STATIONNAMING_HELIPORT,
};

/** The parts of a station's view that others have drawn again (SetWindowWidgetDirty). */
enum StationViewWidget : uint8_t {
	SVW_ACCEPTANCE_OR_RATINGS = 3,
	SVW_TRAINS = 7, ///< from here on the buttons that list who calls here, by VehicleType
	SVW_ROADVEHS = 8,
	SVW_SHIPS = 9,
	SVW_PLANES = 10,
};
