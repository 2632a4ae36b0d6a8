/**
 * Orders and the lists that vehicles share.
 *
 * Invariant: a list's counts and duration always tell its whole chain of orders and all vehicles that follow it; every
 * change goes through the list's operations.
 */
#pragma once

#include <string>
#include <vector>

#include "base/bitmath_func.h"
#include "base/pool.h"
#include "cargo/cargo_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "station/station_type.h"
#include "vehicle/group_type.h"
#include "vehicle/order_type.h"
#include "vehicle/vehicle_type.h"

struct Order;
struct OrderList;
struct Vehicle;

using OrderPool = Pool<Order, OrderID, 256, 64000>;
using OrderListPool = Pool<OrderList, OrderListID, 128, 64000>;
extern OrderPool _order_pool;
extern OrderListPool _orderlist_pool;

/** An order of a list, or a copy that a vehicle follows. */
struct Order : OrderPool::PoolItem<&_order_pool> {
	/** Bits 0-3 OrderType, 4-5 OrderStopLocation, 6-7 OrderNonStopFlags; conditional: 5-7 OrderConditionComparator. */
	uint8_t type = OT_NOTHING;
	/** Stations: bits 0-3 unload, 4-7 load; depots: bits 0-3 type, 4-7 action; conditional: the order to jump to. */
	uint8_t flags = 0;
	DestinationID dest = 0; ///< conditional: bits 0-10 value, 11-15 OrderConditionVariable
	uint8_t refit_cargo = CARGO_NO_REFIT;
	uint8_t refit_subtype = 0;
	Order *next = nullptr;
	uint16_t wait_time = 0;   ///< timetable, in ticks
	uint16_t travel_time = 0; ///< timetable, in ticks

	Order() = default;
	/** Reads what Pack() made: the form in which commands carry orders. */
	explicit Order(uint32_t packed);
	uint32_t Pack() const { return static_cast<uint32_t>(this->dest) << 16 | this->flags << 8 | this->type; }

	OrderType GetType() const { return static_cast<OrderType>(GB(this->type, 0, 4)); }
	bool IsType(OrderType type) const { return this->GetType() == type; }

	void Free();
	void MakeGoToStation(StationID destination);
	void MakeGoToDepot(DestinationID destination, OrderDepotTypeFlags order,
		OrderNonStopFlags non_stop = ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS,
		OrderDepotActionFlags action = ODAF_SERVICE_ONLY, CargoID cargo = CARGO_NO_REFIT, uint8_t subtype = 0);
	void MakeGoToWaypoint(StationID destination);
	/** A stop; with `ordered` it keeps how the order wants to load. */
	void MakeLoading(bool ordered);
	void MakeLeaveStation();
	void MakeDummy();
	void MakeConditional(VehicleOrderID order);

	OrderLoadFlags GetLoadType() const { return static_cast<OrderLoadFlags>(GB(this->flags, 4, 4)); }
	OrderUnloadFlags GetUnloadType() const { return static_cast<OrderUnloadFlags>(GB(this->flags, 0, 4)); }
	OrderNonStopFlags GetNonStopType() const { return static_cast<OrderNonStopFlags>(GB(this->type, 6, 2)); }
	OrderStopLocation GetStopLocation() const { return static_cast<OrderStopLocation>(GB(this->type, 4, 2)); }
	OrderDepotTypeFlags GetDepotOrderType() const { return static_cast<OrderDepotTypeFlags>(GB(this->flags, 0, 4)); }
	OrderDepotActionFlags GetDepotActionType() const
	{
		return static_cast<OrderDepotActionFlags>(GB(this->flags, 4, 4));
	}
	OrderConditionVariable GetConditionVariable() const
	{
		return static_cast<OrderConditionVariable>(GB(this->dest, 11, 5));
	}
	OrderConditionComparator GetConditionComparator() const
	{
		return static_cast<OrderConditionComparator>(GB(this->type, 5, 3));
	}
	VehicleOrderID GetConditionSkipToOrder() const { return this->flags; }
	uint16_t GetConditionValue() const { return GB(this->dest, 0, 11); }
	/** Whether variable, comparator and value of a conditional order fit together. */
	bool HasSoundCondition() const;

	void SetLoadType(OrderLoadFlags load) { SB(this->flags, 4, 4, load); }
	void SetUnloadType(OrderUnloadFlags unload) { SB(this->flags, 0, 4, unload); }
	void SetNonStopType(OrderNonStopFlags non_stop) { SB(this->type, 6, 2, non_stop); }
	void SetStopLocation(OrderStopLocation location) { SB(this->type, 4, 2, location); }
	void SetDepotOrderType(OrderDepotTypeFlags type) { SB(this->flags, 0, 4, type); }
	void SetDepotActionType(OrderDepotActionFlags action) { SB(this->flags, 4, 4, action); }
	void SetConditionVariable(OrderConditionVariable variable) { SB(this->dest, 11, 5, variable); }
	void SetConditionComparator(OrderConditionComparator comparator) { SB(this->type, 5, 3, comparator); }
	void SetConditionSkipToOrder(VehicleOrderID order) { this->flags = order; }
	void SetConditionValue(uint16_t value) { SB(this->dest, 0, 11, value); }

	bool IsRefit() const { return this->refit_cargo < NUM_CARGO; }
	void SetRefit(CargoID cargo, uint8_t subtype = 0);

	/** Whether a vehicle stops at a station that it reaches under this order. */
	bool ShouldStopAtStation(const Vehicle *v, StationID station) const;
	/** Where the order leads; INVALID_TILE when it does not say. */
	TileIndex GetLocation(const Vehicle *v) const;
	/** Takes over another order's contents, not its place. */
	void AssignOrder(const Order &other);
	/** Whether both lead to the same; refits and times do not count. */
	bool Equals(const Order &other) const;
	/** The 16 bits by which add-ons know an order. */
	uint16_t MapOldOrder() const;
};

struct OrderList : OrderListPool::PoolItem<&_orderlist_pool> {
	Order *first = nullptr;
	VehicleOrderID num_orders = 0;
	uint32_t num_vehicles = 0; ///< those that follow the list
	Vehicle *first_shared = nullptr;
	int32_t timetable_duration = 0; ///< all times together, in ticks

	OrderList() = default;
	OrderList(Order *chain, Vehicle *v) { this->Initialize(chain, v); }

	/** Takes over a chain of orders and counts it and the vehicles that share with v. */
	void Initialize(Order *chain, Vehicle *v);

	/** The order at a place, or null. */
	Order *GetOrderAt(int index) const
	{
		if (index < 0) return nullptr;
		Order *order = this->first;
		while (order != nullptr && index-- > 0) order = order->next;
		return order;
	}
	void InsertOrderAt(Order *new_order, int index);
	void DeleteOrderAt(int index);
	void MoveOrder(int from, int to);

	bool IsShared() const { return this->num_vehicles > 1; }
	void AddVehicle() { this->num_vehicles++; }
	void RemoveVehicle(Vehicle *v);
	bool IsVehicleInSharedOrdersList(const Vehicle *v) const;
	int GetPositionInSharedOrderList(const Vehicle *v) const;

	/** Whether every order has the times it needs. */
	bool IsCompleteTimetable() const;
	void UpdateTimetableDuration(int32_t delta) { this->timetable_duration += delta; }

	/** Deletes all orders, and the list itself unless it is kept. */
	void FreeChain(bool keep_orderlist = false);
	void DebugCheckSanity() const;
};

/** What a vehicle sold in a depot leaves to the next one built there. It forgets what goes in the meantime. */
struct BackuppedOrders {
	VehicleType type = VEH_INVALID;
	VehicleID clone = INVALID_VEHICLE; ///< shares the orders; then `order` is empty
	VehicleOrderID orderindex = 0;
	GroupID group = DEFAULT_GROUP;
	std::vector<Order> order;
	uint16_t service_interval = 0;
	std::string name;
};

extern BackuppedOrders _backup_orders_data;
extern TileIndex _backup_orders_tile; ///< the depot; 0 for none

void BackupVehicleOrders(const Vehicle *v, BackuppedOrders *order = &_backup_orders_data);
void RestoreVehicleOrders(const Vehicle *v, const BackuppedOrders *order = &_backup_orders_data);
/** A vehicle gives up its orders: those that a sold one shared with it are still known. */
void KeepBackuppedOrdersOf(const Vehicle *v);

void InitializeOrders();
/** Makes the vehicle follow its orders; true when it may turn round for the new one. */
bool ProcessOrders(Vehicle *v);
/** Finds the tile that an order leads to; true when there is one. */
bool UpdateOrderDest(Vehicle *v, const Order *order);
/** The order that a conditional one jumps to, or INVALID_VEH_ORDER_ID. */
VehicleOrderID ProcessConditionalOrder(const Order *order, const Vehicle *v);

void DeleteVehicleOrders(Vehicle *v, bool keep_orderlist = false);
/** Orders to something that is gone become dummies, or go too. */
void RemoveOrderFromAllVehicles(OrderType type, DestinationID destination);
/** Tells the vehicle's windows which orders changed; `data` is a VehicleOrderChange or a packed OrderMove. */
void InvalidateVehicleOrder(const Vehicle *v, int data);
/** Warns the owner of orders that cannot work. */
void CheckOrders(const Vehicle *v);
void DeleteOrderWarnings(const Vehicle *v);
bool VehicleHasDepotOrders(const Vehicle *v);

/** An interval within what the company's way of counting allows: percent or days. */
uint16_t GetServiceIntervalClamped(unsigned interval, CompanyID company);

/** The vehicle has reached its order's destination, or leaves it after waiting. */
void UpdateVehicleTimetable(Vehicle *v, bool travelling);
