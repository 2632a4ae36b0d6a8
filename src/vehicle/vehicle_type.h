/**
 * Numbers and kinds of vehicles.
 */
#pragma once

#include <cstddef>
#include <cstdint>

#include "base/enum_type.h"

using VehicleID = uint16_t;

constexpr VehicleID INVALID_VEHICLE = 0xFFFF;
constexpr size_t MAX_LENGTH_VEHICLE_NAME_BYTES = 31; ///< with the ending zero

enum VehicleType : uint8_t {
	VEH_TRAIN,
	VEH_ROAD,
	VEH_SHIP,
	VEH_AIRCRAFT,
	VEH_COMPANY_END, ///< the types above belong to companies and carry cargo
	VEH_EFFECT = VEH_COMPANY_END,
	VEH_DISASTER,
	VEH_END,
	VEH_INVALID = 255, ///< carries an engine's number into add-ons, never seen on the map
};
DECLARE_ENUM_INCREMENT(VehicleType)

/** Of a part of a train or road vehicle that no add-on makes shorter, in sixteenths of a tile. */
constexpr int FULL_PART_LENGTH = 8;

/** Bits of Vehicle::status. */
enum VehicleStatus : uint8_t {
	VS_NONE = 0x00,
	VS_HIDDEN = 0x01, ///< not drawn, as in a depot
	VS_STOPPED = 0x02,
	VS_UNCLICKABLE = 0x04,
	VS_RECOLOURED = 0x08,     ///< drawn in the company's colours
	VS_TRAIN_SLOWING = 0x10,  ///< braking for the stop in a station
	VS_SHADOW = 0x20,         ///< drawn transparent
	VS_AIRCRAFT_SMOKE = 0x40, ///< broken down in the air
	VS_CRASHED = 0x80,
};
DECLARE_ENUM_AS_BIT_SET(VehicleStatus)

/** Bits of Vehicle::state_flags. */
enum VehicleStateFlags : uint8_t {
	VSF_NONE = 0x00,
	VSF_LOADING_FINISHED = 0x01,
	VSF_CARGO_UNLOADING = 0x02,
	VSF_BUILT_AS_PROTOTYPE = 0x04, ///< its engine was in its exclusive preview
	VSF_TIMETABLE_STARTED = 0x08,
	VSF_AUTOFILL_TIMETABLE = 0x10,
	VSF_AUTOFILL_KEEP_WAIT_TIME = 0x20, ///< autofill never shortens a stay
};
DECLARE_ENUM_AS_BIT_SET(VehicleStateFlags)

/** What a tile's vehicle-enter procedure answers. A station's number stands from bit VETS_STATION_SHIFT on. */
enum VehicleEnterTileStatus : uint32_t {
	VETS_CONTINUE = 0,
	VETS_ENTERED_STATION = 0x2,
	VETS_ENTERED_WORMHOLE = 0x4, ///< a tunnel or bridge
	VETS_CANNOT_ENTER = 0x8,
	VETS_STATION_SHIFT = 8,
};

/** How a vehicle is sent to a depot. */
enum DepotCommand : uint8_t {
	DEPOT_COMMAND_NONE = 0,
	DEPOT_COMMAND_SERVICE = 1,     ///< do not stay there
	DEPOT_COMMAND_MASS_SEND = 2,   ///< all vehicles of a list
	DEPOT_COMMAND_DONT_CANCEL = 4, ///< a vehicle on its way to a depot keeps going there
};
DECLARE_ENUM_AS_BIT_SET(DepotCommand)

/** How a vehicle was lost; scripts are told. */
enum CrashReason : uint8_t {
	CRASH_TRAIN,
	CRASH_RV_LEVEL_CROSSING,
	CRASH_RV_UFO,
	CRASH_PLANE_LANDING,
	CRASH_AIRCRAFT_NO_AIRPORT,
	CRASH_FLOODED,
};

/** Moments at which add-ons may make a vehicle sound. */
enum VehicleSoundEvent : uint8_t {
	VSE_START = 1,
	VSE_TUNNEL = 2,
	VSE_BREAKDOWN = 3,
	VSE_RUNNING = 4,
	VSE_TOUCHDOWN = 5,
	VSE_VISUAL_EFFECT = 6,
	VSE_RUNNING_16 = 7, ///< every 16 ticks while moving
	VSE_STOPPED_16 = 8,
	VSE_LOAD_UNLOAD = 9,
};

/** The parts of a vehicle's view that others have drawn again (SetWindowWidgetDirty). */
enum VehicleViewWidget : uint8_t {
	VVW_START_STOP = 2, ///< the line that tells what the vehicle does
	VVW_REFIT = 5,
};

/**
 * What a window with the vehicles that share orders is told beside a ListMessage: another vehicle is the first of them,
 * and the window's number changes with it.
 */
constexpr int PackNewFirstSharedVehicle(VehicleID first) { return static_cast<int>(uint32_t{first} << 16 | 0x8000); }
constexpr bool IsNewFirstSharedVehicle(int data) { return (data & 0x8000) != 0; }
constexpr VehicleID UnpackNewFirstSharedVehicle(int data) { return static_cast<uint32_t>(data) >> 16; }
