#pragma once

#include <cstdint>

#include "ai/api/ai_error.h"
#include "vehicle/order_type.h"
#include "vehicle/vehicle_type.h"

/**
 * The orders that a vehicle follows one after the other. They are counted from 0, and `ORDER_CURRENT` stands for the
 * one that it follows now. Vehicles that share their orders all follow the changed ones.
 */
class AIOrder : public AIObject {
public:
	static const ApiClass script_class;

	enum ErrorMessages : uint32_t {
		ERR_ORDER_BASE = AIError::ERR_CAT_ORDER << AIError::ERR_CAT_BIT_SIZE,
		ERR_ORDER_TOO_MANY, ///< there is no room for more orders, of this vehicle or in this game
		ERR_ORDER_TOO_FAR_AWAY_FROM_PREVIOUS_DESTINATION, ///< ships need a buoy or station on the way
	};

	/** How an order is followed; several flags are added up. */
	enum AIOrderFlags : int32_t {
		AIOF_NONE = 0,
		AIOF_NON_STOP_INTERMEDIATE = 1 << 0, ///< trains and road vehicles: don't stop at stations on the way
		AIOF_NON_STOP_DESTINATION = 1 << 1,  ///< trains and road vehicles: only go via the destination
		AIOF_UNLOAD = 1 << 2,                ///< stations: unload everything, also what nobody accepts there
		AIOF_TRANSFER = 1 << 3,              ///< stations: leave everything for other vehicles to bring on
		AIOF_NO_UNLOAD = 1 << 4,             ///< stations: keep everything on board
		AIOF_FULL_LOAD = 2 << 5,             ///< stations: wait until everything is full
		AIOF_FULL_LOAD_ANY = 3 << 5,         ///< stations: wait until there is no more room for one of the cargos
		AIOF_NO_LOAD = 1 << 7,               ///< stations: take nothing along
		AIOF_SERVICE_IF_NEEDED = 1 << 2,     ///< depots: only go there when a service is due
		AIOF_STOP_IN_DEPOT = 1 << 3,         ///< depots: stay there
		AIOF_GOTO_NEAREST_DEPOT = 1 << 8,    ///< depots: whichever is nearest, not the destination
		AIOF_NON_STOP_FLAGS = AIOF_NON_STOP_INTERMEDIATE | AIOF_NON_STOP_DESTINATION,
		AIOF_UNLOAD_FLAGS = AIOF_UNLOAD | AIOF_TRANSFER | AIOF_NO_UNLOAD,
		AIOF_LOAD_FLAGS = AIOF_FULL_LOAD_ANY | AIOF_NO_LOAD,
		AIOF_DEPOT_FLAGS = AIOF_SERVICE_IF_NEEDED | AIOF_STOP_IN_DEPOT | AIOF_GOTO_NEAREST_DEPOT,
		AIOF_INVALID = 0xFFFF, ///< no flags
	};

	/** What a conditional order looks at, before it jumps. */
	enum OrderCondition : int32_t {
		OC_LOAD_PERCENTAGE = OCV_LOAD_PERCENTAGE,   ///< how full the vehicle is, in percent
		OC_RELIABILITY = OCV_RELIABILITY,           ///< in percent
		OC_MAX_SPEED = OCV_MAX_SPEED,               ///< of the vehicle, as `AIEngine.GetMaxSpeed`
		OC_AGE = OCV_AGE,                           ///< in years
		OC_REQUIRES_SERVICE = OCV_REQUIRES_SERVICE, ///< whether a service is due
		OC_UNCONDITIONALLY = OCV_UNCONDITIONALLY,   ///< always jumps
		OC_INVALID = -1,                            ///< no condition
	};

	/** How it compares that with its value. */
	enum CompareFunction : int32_t {
		CF_EQUALS = OCC_EQUALS,
		CF_NOT_EQUALS = OCC_NOT_EQUALS,
		CF_LESS_THAN = OCC_LESS_THAN,
		CF_LESS_EQUALS = OCC_LESS_EQUALS,
		CF_MORE_THAN = OCC_MORE_THAN,
		CF_MORE_EQUALS = OCC_MORE_EQUALS,
		CF_IS_TRUE = OCC_IS_TRUE, ///< only for `OC_REQUIRES_SERVICE`, as the next one
		CF_IS_FALSE = OCC_IS_FALSE,
		CF_INVALID = -1, ///< no comparison
	};

	static constexpr int32_t ORDER_CURRENT = 0xFF; ///< the order that the vehicle follows now
	static constexpr int32_t ORDER_INVALID = -1;   ///< no order

	/** Where a train stops at a platform that is longer. */
	enum StopLocation : int32_t {
		STOPLOCATION_NEAR = OSL_PLATFORM_NEAR_END, ///< as soon as all of it is there
		STOPLOCATION_MIDDLE = OSL_PLATFORM_MIDDLE,
		STOPLOCATION_FAR = OSL_PLATFORM_FAR_END, ///< at the other end
		STOPLOCATION_INVALID = -1,               ///< nowhere
	};

	/** Whether a vehicle has such an order. `ORDER_CURRENT` is one, even without any orders. */
	static bool IsValidVehicleOrder(VehicleID vehicle, int32_t order_position);
	/** Whether an order leads to a station. */
	static bool IsGotoStationOrder(VehicleID vehicle, int32_t order_position);
	/** Whether an order leads to a depot or hangar. */
	static bool IsGotoDepotOrder(VehicleID vehicle, int32_t order_position);
	/** Whether an order leads over a waypoint or buoy. */
	static bool IsGotoWaypointOrder(VehicleID vehicle, int32_t order_position);
	/** Whether an order jumps to another one. Never true for `ORDER_CURRENT`. */
	static bool IsConditionalOrder(VehicleID vehicle, int32_t order_position);
	/** Whether the vehicle does what its orders say; not while it goes to a depot because it was sent there. */
	static bool IsCurrentOrderPartOfOrderList(VehicleID vehicle);
	/** The number of an order, also of `ORDER_CURRENT`; -1 when it isn't valid. */
	static int32_t ResolveOrderPosition(VehicleID vehicle, int32_t order_position);
	/** Whether orders to a tile can have these flags: `AIOF_` constants, added up. */
	static bool AreOrderFlagsValid(TileIndex destination, int32_t order_flags);
	/** Whether a condition and a way to compare fit together: one of the `OC_` and one of the `CF_` constants. */
	static bool IsValidConditionalOrder(int32_t condition, int32_t compare);
	/** How many orders a vehicle has; -1 when it isn't valid. */
	static int32_t GetOrderCount(VehicleID vehicle);
	/** A tile of the station, waypoint or depot to which an order leads; -1 for none, and for the nearest depot. */
	static TileIndex GetOrderDestination(VehicleID vehicle, int32_t order_position);
	/** The flags of an order: `AIOF_` constants, added up; `AIOF_INVALID` for those that jump. */
	static int32_t GetOrderFlags(VehicleID vehicle, int32_t order_position);
	/** To which order a conditional one jumps; -1 for any other order. */
	static int32_t GetOrderJumpTo(VehicleID vehicle, int32_t order_position);
	/** What a conditional order looks at: one of the `OC_` constants. */
	static OrderCondition GetOrderCondition(VehicleID vehicle, int32_t order_position);
	/** How a conditional order compares it: one of the `CF_` constants. */
	static CompareFunction GetOrderCompareFunction(VehicleID vehicle, int32_t order_position);
	/** With what a conditional order compares it; -1 for any other order. */
	static int32_t GetOrderCompareValue(VehicleID vehicle, int32_t order_position);
	/** Where a train stops at the station to which an order leads: one of the `STOPLOCATION_` constants. */
	static StopLocation GetStopLocation(VehicleID vehicle, int32_t order_position);

	/** Changes to which order a conditional one jumps. */
	static bool SetOrderJumpTo(VehicleID vehicle, int32_t order_position, int32_t jump_to);
	/** Changes what a conditional order looks at. Comparison and value change, too, when they don't fit any more. */
	static bool SetOrderCondition(VehicleID vehicle, int32_t order_position, int32_t condition);
	/** Changes how a conditional order compares it. `IsValidConditionalOrder` tells what fits. */
	static bool SetOrderCompareFunction(VehicleID vehicle, int32_t order_position, int32_t compare);
	/**
	 * Changes with what a conditional order compares it: at most 2047, and 100 for percent. Speeds are kept less
	 * exactly: 100 becomes 99.
	 */
	static bool SetOrderCompareValue(VehicleID vehicle, int32_t order_position, int32_t value);
	/** Changes where a train stops. `ORDER_CURRENT` is refused. */
	static bool SetStopLocation(VehicleID vehicle, int32_t order_position, int32_t stop_location);
	/**
	 * Adds an order behind the last one. It leads to the station, waypoint or depot on a tile, which must suit the
	 * vehicle, or with `AIOF_GOTO_NEAREST_DEPOT` to any depot. `AreOrderFlagsValid` tells which flags it can have.
	 */
	static bool AppendOrder(VehicleID vehicle, TileIndex destination, int32_t order_flags);
	/**
	 * Adds an order behind the last one that jumps to another one. At first it does so when the vehicle is empty:
	 * `SetOrderCondition` and the others change that.
	 */
	static bool AppendConditionalOrder(VehicleID vehicle, int32_t jump_to);
	/** The same as `AppendOrder`, but the new order gets this number, and those from there on the next ones. */
	static bool InsertOrder(VehicleID vehicle, int32_t order_position, TileIndex destination, int32_t order_flags);
	/** The same for `AppendConditionalOrder`. */
	static bool InsertConditionalOrder(VehicleID vehicle, int32_t order_position, int32_t jump_to);
	/** Takes an order away. */
	static bool RemoveOrder(VehicleID vehicle, int32_t order_position);
	/** Changes the flags of an order, by a command for each kind of them. `AIOF_GOTO_NEAREST_DEPOT` has to stay. */
	static bool SetOrderFlags(VehicleID vehicle, int32_t order_position, int32_t order_flags);
	/** Gives an order another number. The others keep their order. */
	static bool MoveOrder(VehicleID vehicle, int32_t order_position_move, int32_t order_position_target);
	/** Lets a vehicle go on with another order now. */
	static bool SkipToOrder(VehicleID vehicle, int32_t next_order);
	/** Gives a vehicle the same orders as another one has now. */
	static bool CopyOrders(VehicleID vehicle, VehicleID main_vehicle);
	/** From now on a vehicle follows the orders of another one, with all changes. */
	static bool ShareOrders(VehicleID vehicle, VehicleID main_vehicle);
	/** Ends that: the vehicle has no orders then, and the others keep theirs. */
	static bool UnshareOrders(VehicleID vehicle);
};
