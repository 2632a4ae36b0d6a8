/**
 * Commands for orders and timetables: what they take, and what their sources share.
 */
#pragma once

#include <cstdint>

#include "base/date_type.h"
#include "cargo/cargo_type.h"
#include "command/command_type.h"
#include "vehicle/order_type.h"
#include "vehicle/vehicle_type.h"

struct Order;
struct Vehicle;

/** What CMD_SKIP_TO_ORDER and CMD_DELETE_ORDER take. */
struct OrderOfVehicle {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID place = INVALID_VEH_ORDER_ID; ///< deleting behind the last one gives up all orders

	static OrderOfVehicle Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_INSERT_ORDER takes. */
struct OrderToInsert {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID place = 0;
	uint32_t order = 0; ///< Order::Pack()

	static OrderToInsert Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_MODIFY_ORDER takes. */
struct OrderChange {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID place = 0;
	ModifyOrderFlags what = MOF_NON_STOP;
	uint16_t value = 0; ///< below 2048

	static OrderChange Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_MOVE_ORDER takes. */
struct OrderToMove {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID from = 0;
	VehicleOrderID to = 0;

	static OrderToMove Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_ORDER_REFIT takes. */
struct OrderRefit {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID place = 0;
	CargoID cargo = CARGO_NO_REFIT;
	uint8_t subtype = 0;

	static OrderRefit Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_CLONE_ORDER takes. */
struct OrdersToClone {
	VehicleID vehicle = INVALID_VEHICLE; ///< gets other orders
	VehicleID source = INVALID_VEHICLE;  ///< has them; not with CO_UNSHARE
	CloneOptions option = CO_SHARE;

	static OrdersToClone Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_RESTORE_ORDER_INDEX takes. */
struct OrderIndexToRestore {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID place = 0;
	uint16_t service_interval = 0;

	static OrderIndexToRestore Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_CHANGE_TIMETABLE takes. */
struct TimetableChange {
	enum Times : uint8_t {
		WAIT_TIME,
		TRAVEL_TIME,
		BOTH_TIMES,
	};

	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID place = 0;
	Times times = BOTH_TIMES;
	uint16_t wait_time = 0; ///< in ticks
	uint16_t travel_time = 0;

	static TimetableChange Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_AUTOFILL_TIMETABLE takes. */
struct TimetableAutofill {
	VehicleID vehicle = INVALID_VEHICLE;
	bool fill = true;
	bool keep_wait_times = false; ///< those that are longer than measured

	static TimetableAutofill Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_SET_TIMETABLE_START takes. */
struct TimetableStart {
	VehicleID vehicle = INVALID_VEHICLE;
	Date date = 0;

	static TimetableStart Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/* What the commands share. */

/** Whether the acting company commands a vehicle; null is refused. */
CommandCost CheckOrdersOwnership(const Vehicle *v);
/** The vehicles of a type have other orders: lists of vehicles show it. */
void InvalidateVehicleLists(const Vehicle *v);
/** All who follow a vehicle's orders hear which of them have changed; `data` as for InvalidateVehicleOrder. */
void InvalidateSharedOrders(const Vehicle *v, int data);
/** Gives up a vehicle's orders; those who share them keep theirs. */
CommandCost DecloneOrder(Vehicle *v, DoCommandFlag flags);
