/**
 * What the commands for trains take.
 */
#pragma once

#include "command/command_record.h"
#include "vehicle/vehicle_type.h"

/** What CMD_MOVE_RAIL_VEHICLE takes. */
struct TrainPartToMove {
	VehicleID part = INVALID_VEHICLE;
	VehicleID behind = INVALID_VEHICLE; ///< none: it becomes a train of its own, or joins free wagons of its kind
	bool with_rest = false;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->part);
		fields.P1(16, 16, this->behind);
		fields.P2(0, 1, this->with_rest);
	}
};

/** What CMD_REVERSE_TRAIN_DIRECTION takes. */
struct TrainToTurn {
	VehicleID vehicle = INVALID_VEHICLE;
	bool only_this = false; ///< a single vehicle in a depot; else the whole train, wherever it is

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->vehicle);
		fields.P2(0, 32, this->only_this);
	}
};
