/**
 * Commands for orders and timetables: what they take, and what their sources share.
 */
#pragma once

#include <cstdint>

#include "base/date_type.h"
#include "cargo/cargo_type.h"
#include "command/command_record.h"
#include "command/command_type.h"
#include "vehicle/order_type.h"
#include "vehicle/vehicle_type.h"

struct Order;
struct Vehicle;

/** What CMD_SKIP_TO_ORDER and CMD_DELETE_ORDER take. */
struct OrderOfVehicle {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID place = INVALID_VEH_ORDER_ID; ///< deleting behind the last one gives up all orders

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->vehicle);
		fields.P2(0, 8, this->place);
	}
};

/** What CMD_INSERT_ORDER takes. */
struct OrderToInsert {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID place = 0;
	uint32_t order = 0; ///< Order::Pack()

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->vehicle);
		fields.P1(16, 8, this->place);
		fields.P2(0, 32, this->order);
	}
};

/** What CMD_MODIFY_ORDER takes. */
struct OrderChange {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID place = 0;
	ModifyOrderFlags what = MOF_NON_STOP;
	uint16_t value = 0; ///< below 2048

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->vehicle);
		fields.P1(16, 8, this->place);
		fields.P2(0, 4, this->what, MOF_END);
		fields.P2(4, 11, this->value);
	}
};

/** What CMD_MOVE_ORDER takes. */
struct OrderToMove {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID from = 0;
	VehicleOrderID to = 0;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->vehicle);
		fields.P2(0, 8, this->from);
		fields.P2(16, 8, this->to);
	}
};

/** What CMD_ORDER_REFIT takes. */
struct OrderRefit {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID place = 0;
	CargoID cargo = CARGO_NO_REFIT;
	uint8_t subtype = 0;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->vehicle);
		fields.P2(0, 8, this->cargo);
		fields.P2(8, 8, this->subtype);
		fields.P2(16, 8, this->place);
	}
};

/** What CMD_CLONE_ORDER takes. */
struct OrdersToClone {
	VehicleID vehicle = INVALID_VEHICLE; ///< gets other orders
	VehicleID source = INVALID_VEHICLE;  ///< has them; not with CO_UNSHARE
	CloneOptions option = CO_SHARE;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->vehicle);
		fields.P1(16, 16, this->source);
		fields.P2(0, 32, this->option, CO_END);
	}
};

/** What CMD_RESTORE_ORDER_INDEX takes. */
struct OrderIndexToRestore {
	VehicleID vehicle = INVALID_VEHICLE;
	VehicleOrderID place = 0;
	uint16_t service_interval = 0;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->vehicle);
		fields.P2(0, 8, this->place);
		fields.P2(16, 16, this->service_interval);
	}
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

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->vehicle);
		fields.P1(16, 8, this->place);
		fields.P1(24, 2, this->times, BOTH_TIMES + 1);
		if (this->times != WAIT_TIME) fields.P2(0, 16, this->travel_time);
		if (this->times != TRAVEL_TIME) fields.P2(this->times == BOTH_TIMES ? 16 : 0, 16, this->wait_time);
	}
};

/** What CMD_AUTOFILL_TIMETABLE takes. */
struct TimetableAutofill {
	VehicleID vehicle = INVALID_VEHICLE;
	bool fill = true;
	bool keep_wait_times = false; ///< those that are longer than measured

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->vehicle);
		fields.P2(0, 1, this->fill);
		fields.P2(1, 1, this->keep_wait_times);
	}
};

/** What CMD_SET_TIMETABLE_START takes. */
struct TimetableStart {
	VehicleID vehicle = INVALID_VEHICLE;
	Date date = 0;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->vehicle);
		fields.P2(0, 32, this->date);
	}
};

/* What the commands share. */

/** Whether the acting company commands a vehicle; null is refused. */
CommandCost CheckOrdersOwnership(const Vehicle *v);
/** The vehicles of a type have other orders: lists of vehicles show it. */
void InvalidateVehicleLists(const Vehicle *v);
/** All who follow a vehicle's orders hear which of them have changed; `data` as for InvalidateVehicleOrder. */
void InvalidateSharedOrders(const Vehicle *v, int data);
/** A vehicle whose place lies behind the end of its list begins with the first order. */
void KeepPlaceInList(Vehicle *v);
/** Gives up a vehicle's orders; those who share them keep theirs. */
CommandCost DecloneOrder(Vehicle *v, DoCommandFlag flags);
