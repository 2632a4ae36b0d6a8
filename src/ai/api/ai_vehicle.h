#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "ai/api/ai_error.h"
#include "base/money.h"
#include "cargo/cargo_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/group_type.h"
#include "vehicle/vehicle_type.h"

/**
 * Vehicles of the company. A whole train is one vehicle, and so are wagons that stand in a depot without an engine.
 *
 * The wagons of a train are counted from 0, which is the engine in front. An engine with a second head at the train's
 * end counts as one, and so does a wagon with articulated parts. Any other vehicle has only number 0: itself.
 */
class AIVehicle : public AIObject {
public:
	static const ApiClass script_class;

	enum ErrorMessages : uint32_t {
		ERR_VEHICLE_BASE = AIError::ERR_CAT_VEHICLE << AIError::ERR_CAT_BIT_SIZE,
		ERR_VEHICLE_TOO_MANY,             ///< the company may not have more vehicles of the type
		ERR_VEHICLE_NOT_AVAILABLE,        ///< nobody sells the engine
		ERR_VEHICLE_BUILD_DISABLED,       ///< computer players may not have vehicles of the type
		ERR_VEHICLE_WRONG_DEPOT,          ///< the engine can't leave a depot of this kind
		ERR_VEHICLE_CANNOT_SEND_TO_DEPOT, ///< there is no depot that it could reach
		ERR_VEHICLE_CANNOT_START_STOP,    ///< it can't start or stop
		ERR_VEHICLE_CANNOT_TURN,          ///< it can't turn round
		ERR_VEHICLE_CANNOT_REFIT,         ///< it can't be refitted
		ERR_VEHICLE_IS_DESTROYED,         ///< it has crashed
		ERR_VEHICLE_NOT_IN_DEPOT,         ///< it has to stand in a depot for that
		ERR_VEHICLE_IN_FLIGHT,            ///< an aircraft in the air can't stop
		ERR_VEHICLE_NO_POWER,             ///< a train without power can't start
	};

	enum VehicleType : int32_t {
		VT_RAIL = VEH_TRAIN,
		VT_ROAD = VEH_ROAD,
		VT_WATER = VEH_SHIP,
		VT_AIR = VEH_AIRCRAFT,
		VT_INVALID = VEH_INVALID,
	};

	enum VehicleState : int32_t {
		VS_RUNNING,
		VS_STOPPED,    ///< it was stopped on its way
		VS_IN_DEPOT,   ///< it stands in a depot, and doesn't go on by itself
		VS_AT_STATION, ///< it loads or unloads
		VS_BROKEN,     ///< it has broken down, or is about to
		VS_CRASHED,    ///< it is a wreck, which goes by itself
		VS_INVALID = 255,
	};

	static constexpr int32_t VEHICLE_INVALID = -1; ///< no vehicle, where wagons are moved to

	/** Whether there is such a vehicle, and it belongs to the company. A wagon within a train is no vehicle. */
	static bool IsValidVehicle(VehicleID vehicle);
	/** How many wagons it has, with the engine in front; 1 for other vehicles than trains, -1 when it isn't valid. */
	static int32_t GetNumWagons(VehicleID vehicle);
	/** Gives a vehicle a name of 30 bytes at most, which no other vehicle has. */
	static bool SetName(VehicleID vehicle, const std::optional<std::string> &name);
	/** Its name; null when it isn't valid. */
	static std::optional<std::string> GetName(VehicleID vehicle);
	/** The tile where it is, for aircraft the one below them; -1 when it isn't valid. */
	static TileIndex GetLocation(VehicleID vehicle);
	/** The engine after which it is built; 65535 when it isn't valid. */
	static EngineID GetEngineType(VehicleID vehicle);
	/** The same of one of its wagons; 65535 when there is no such wagon. */
	static EngineID GetWagonEngineType(VehicleID vehicle, int32_t wagon);
	/** The number that players see on it, 0 for wagons without an engine; -1 when it isn't valid. */
	static int32_t GetUnitNumber(VehicleID vehicle);
	/** Its age in days; -1 when it isn't valid. */
	static int32_t GetAge(VehicleID vehicle);
	/** The same of one of its wagons; -1 when there is no such wagon. */
	static int32_t GetWagonAge(VehicleID vehicle, int32_t wagon);
	/** At how many days it is old, and begins to break down more often; -1 when it isn't valid. */
	static int32_t GetMaxAge(VehicleID vehicle);
	/** The days until then, negative for an old vehicle; also -1 when it isn't valid. */
	static int32_t GetAgeLeft(VehicleID vehicle);
	/** How fast it is now, in km/h or nearly so; -1 when it isn't valid. */
	static int32_t GetCurrentSpeed(VehicleID vehicle);
	/** What it does: one of the `VS_` constants. */
	static VehicleState GetState(VehicleID vehicle);
	/** What it costs each year; -1 when it isn't valid. */
	static Money GetRunningCost(VehicleID vehicle);
	/** What it has earned this year, after its costs; also -1 when it isn't valid. */
	static Money GetProfitThisYear(VehicleID vehicle);
	/** What it has earned last year, after its costs; also -1 when it isn't valid. */
	static Money GetProfitLastYear(VehicleID vehicle);
	/** What its sale would bring now, of a train without its wagons; -1 when it isn't valid. */
	static Money GetCurrentValue(VehicleID vehicle);
	/** One of the `VT_` constants. */
	static VehicleType GetVehicleType(VehicleID vehicle);
	/** The road type of a road vehicle, as in `AIRoad`; -1 for all others. */
	static int32_t GetRoadType(VehicleID vehicle);
	/** Whether it stands in a depot, perhaps only for a service. */
	static bool IsInDepot(VehicleID vehicle);
	/** Whether it stands in a depot until it is started: only then can it be sold, refitted or changed. */
	static bool IsStoppedInDepot(VehicleID vehicle);

	/**
	 * Buys a vehicle in a depot on this tile, which must suit it. A new engine takes along the wagons that stand there
	 * without one; a new wagon joins others of its kind. Gives back the new vehicle, or 65535.
	 */
	static VehicleID BuildVehicle(TileIndex depot, EngineID engine);
	/**
	 * Buys the same vehicle once more, with its wagons and what they carry. It gets the same orders, and with
	 * `share_orders` also their later changes. Gives back the new vehicle, or 65535.
	 */
	static VehicleID CloneVehicle(TileIndex depot, VehicleID vehicle, bool share_orders);
	/** Moves one wagon behind a wagon of another train in the same depot; for `VEHICLE_INVALID` it stands alone. */
	static bool MoveWagon(VehicleID source_vehicle, int32_t source_wagon, int32_t dest_vehicle, int32_t dest_wagon);
	/** The same for a wagon and all behind it. */
	static bool MoveWagonChain(
		VehicleID source_vehicle, int32_t source_wagon, int32_t dest_vehicle, int32_t dest_wagon);
	/** How much of a cargo it could carry after `RefitVehicle`; -1 when that would be refused. */
	static int32_t GetRefitCapacity(VehicleID vehicle, CargoID cargo);
	/** Makes all of it that can carry a cargo do so. It has to be stopped in a depot. */
	static bool RefitVehicle(VehicleID vehicle, CargoID cargo);
	/** Sells it, a train with all its wagons. It has to be stopped in a depot. */
	static bool SellVehicle(VehicleID vehicle);
	/** Sells one wagon of a train, or with number 0 the engine. The train has to be stopped in a depot. */
	static bool SellWagon(VehicleID vehicle, int32_t wagon);
	/** The same for a wagon and all behind it. */
	static bool SellWagonChain(VehicleID vehicle, int32_t wagon);
	/** Sends it to the nearest depot, where it stops. Who is already on the way there goes on with the orders. */
	static bool SendVehicleToDepot(VehicleID vehicle);
	/** Sends it to the nearest depot for a service. Who is already on the way there goes on with the orders. */
	static bool SendVehicleToDepotForServicing(VehicleID vehicle);
	/** Lets a vehicle go that was stopped, and stops any other one. */
	static bool StartStopVehicle(VehicleID vehicle);
	/** Makes a train or road vehicle turn round. */
	static bool ReverseVehicle(VehicleID vehicle);

	/** How much of a cargo it can carry, with all its wagons; -1 when it isn't valid, or there is no such cargo. */
	static int32_t GetCapacity(VehicleID vehicle, CargoID cargo);
	/** The length of a train or road vehicle, in sixteenths of a tile; -1 for all others. */
	static int32_t GetLength(VehicleID vehicle);
	/** How much of a cargo it has on board; -1 when it isn't valid, or there is no such cargo. */
	static int32_t GetCargoLoad(VehicleID vehicle, CargoID cargo);
	/** Its group: one of the company, or `AIGroup.GROUP_DEFAULT`; 65535 when it isn't valid. */
	static GroupID GetGroupID(VehicleID vehicle);
	/** Whether the front of a train or road vehicle has articulated parts. */
	static bool IsArticulated(VehicleID vehicle);
	/** Whether other vehicles follow the same orders. */
	static bool HasSharedOrders(VehicleID vehicle);
	/** How reliable it is, in percent; -1 when it isn't valid. */
	static int32_t GetReliability(VehicleID vehicle);
};
