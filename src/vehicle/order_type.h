/**
 * Orders of vehicles: their kinds and the bits that refine them.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"

using OrderID = uint16_t;
using OrderListID = uint16_t;
/** The place of an order in its list. */
using VehicleOrderID = uint8_t;
/** What an order leads to: a station or waypoint, or a depot. */
using DestinationID = uint16_t;

constexpr VehicleOrderID INVALID_VEH_ORDER_ID = 255;
constexpr VehicleOrderID MAX_VEH_ORDERS = 254; ///< in a list

constexpr uint8_t CARGO_NO_REFIT = 254; ///< where an order names a cargo

/** The low four bits of an order's type. Only the first seven can be current, only those named so stand in lists. */
enum OrderType : uint8_t {
	OT_NOTHING,
	OT_GOTO_STATION, ///< in lists
	OT_GOTO_DEPOT,   ///< in lists; a hangar is named by its station
	OT_LOADING,
	OT_LEAVESTATION,
	OT_DUMMY,         ///< in lists: its destination is gone
	OT_GOTO_WAYPOINT, ///< in lists; also buoys
	OT_CONDITIONAL,   ///< in lists: jumps to another order
	OT_END,
};

enum OrderUnloadFlags : uint8_t {
	OUF_UNLOAD_IF_POSSIBLE = 0, ///< deliver what is accepted
	OUF_UNLOAD = 1,
	OUF_TRANSFER = 2,
	OUF_NO_UNLOAD = 4,
};
DECLARE_ENUM_AS_BIT_SET(OrderUnloadFlags)

enum OrderLoadFlags : uint8_t {
	OLF_LOAD_IF_POSSIBLE = 0,
	OLF_FULL_LOAD = 2,     ///< wait until everything is full
	OLF_FULL_LOAD_ANY = 3, ///< wait until one cargo is
	OLF_NO_LOAD = 4,
};
DECLARE_ENUM_AS_BIT_SET(OrderLoadFlags)

enum OrderNonStopFlags : uint8_t {
	ONSF_STOP_EVERYWHERE = 0,
	ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS = 1,
	ONSF_NO_STOP_AT_DESTINATION = 2, ///< only go via the station
	ONSF_NO_STOP_AT_ANY = 3,
};
DECLARE_ENUM_AS_BIT_SET(OrderNonStopFlags)

/** Where a train stops at a platform. */
enum OrderStopLocation : uint8_t {
	OSL_PLATFORM_NEAR_END,
	OSL_PLATFORM_MIDDLE,
	OSL_PLATFORM_FAR_END,
	OSL_END,
};

/** Why a vehicle goes to a depot. */
enum OrderDepotTypeFlags : uint8_t {
	ODTF_MANUAL = 0,
	ODTF_SERVICE = 1,        ///< only when a service is due
	ODTF_PART_OF_ORDERS = 2, ///< the order stands in the list
};
DECLARE_ENUM_AS_BIT_SET(OrderDepotTypeFlags)

/** What a vehicle does in a depot. */
enum OrderDepotActionFlags : uint8_t {
	ODAF_SERVICE_ONLY = 0,
	ODAF_HALT = 1,
	ODAF_NEAREST_DEPOT = 2, ///< whichever is nearest, not the one the order names
};
DECLARE_ENUM_AS_BIT_SET(OrderDepotActionFlags)

/** What a conditional order looks at. */
enum OrderConditionVariable : uint8_t {
	OCV_LOAD_PERCENTAGE,
	OCV_RELIABILITY,
	OCV_MAX_SPEED,
	OCV_AGE,
	OCV_REQUIRES_SERVICE,
	OCV_UNCONDITIONALLY,
	OCV_END,
};

enum OrderConditionComparator : uint8_t {
	OCC_EQUALS,
	OCC_NOT_EQUALS,
	OCC_LESS_THAN,
	OCC_LESS_EQUALS,
	OCC_MORE_THAN,
	OCC_MORE_EQUALS,
	OCC_IS_TRUE,
	OCC_IS_FALSE,
	OCC_END,
};

/** What CmdModifyOrder changes. */
enum ModifyOrderFlags : uint8_t {
	MOF_NON_STOP,
	MOF_STOP_LOCATION,
	MOF_UNLOAD,
	MOF_LOAD,
	MOF_DEPOT_ACTION, ///< an OrderDepotAction
	MOF_COND_VARIABLE,
	MOF_COND_COMPARATOR,
	MOF_COND_VALUE,
	MOF_COND_DESTINATION,
	MOF_END,
};

/** The choices for a depot order that a player has. */
enum OrderDepotAction : uint8_t {
	DA_ALWAYS_GO,
	DA_SERVICE, ///< only when a service is due
	DA_STOP,
	DA_END,
};

/** What CmdCloneOrder does. */
enum CloneOptions : uint8_t {
	CO_SHARE,
	CO_COPY,
	CO_UNSHARE,
	CO_END,
};

/** What InvalidateVehicleOrder tells the windows with a vehicle's orders and timetable; or else an OrderMove. */
enum VehicleOrderChange : int {
	VOC_VEHICLE_REPLACED = 0,
	VOC_LIST_REPLACED = -1,
	VOC_CONTENTS = -2, ///< orders were changed where they stand
};

/** An order has another place in its list; INVALID_VEH_ORDER_ID is the place of one that has come or gone. */
struct OrderMove {
	VehicleOrderID from;
	VehicleOrderID to;

	constexpr int Pack() const { return this->from | this->to << 8; }
	static constexpr OrderMove Unpack(int data)
	{
		return {static_cast<VehicleOrderID>(data & 0xFF), static_cast<VehicleOrderID>(data >> 8 & 0xFF)};
	}
};
