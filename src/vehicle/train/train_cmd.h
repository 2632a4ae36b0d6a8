/**
 * What the commands for trains take.
 */
#pragma once

#include "command/command_type.h"
#include "vehicle/vehicle_type.h"

/** What CMD_MOVE_RAIL_VEHICLE takes. */
struct TrainPartToMove {
	VehicleID part = INVALID_VEHICLE;
	VehicleID behind = INVALID_VEHICLE; ///< none: it becomes a train of its own, or joins free wagons of its kind
	bool with_rest = false;

	static constexpr TrainPartToMove Unpack(uint32_t p1, uint32_t p2)
	{
		return {static_cast<VehicleID>(p1 & 0xFFFF), static_cast<VehicleID>(p1 >> 16), (p2 & 1) != 0};
	}
	constexpr CommandParameters Pack() const
	{
		return {static_cast<uint32_t>(this->behind) << 16 | this->part, this->with_rest};
	}
};

/** What CMD_REVERSE_TRAIN_DIRECTION takes. */
struct TrainToTurn {
	VehicleID vehicle = INVALID_VEHICLE;
	bool only_this = false; ///< a single vehicle in a depot; else the whole train, wherever it is

	static constexpr TrainToTurn Unpack(uint32_t p1, uint32_t p2)
	{
		return {static_cast<VehicleID>(p1 < INVALID_VEHICLE ? p1 : INVALID_VEHICLE), p2 != 0};
	}
	constexpr CommandParameters Pack() const { return {this->vehicle, this->only_this}; }
};
