/**
 * Deleting, moving, skipping and refitting orders.
 *
 * Invariant: whatever happens to a list, every vehicle that follows it stays with its order, and every jump leads to
 * the same order as before, as long as that exists.
 */
#include "vehicle/order_cmd.h"

#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_func.h"
#include "vehicle/timetable.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

// Commands pass on what GetIfValid gave them and use the vehicle only after this has succeeded, so
// null is tested before anything is read.
CommandCost CheckOrdersOwnership(const Vehicle *v)
{
	return v != nullptr && v->IsPrimaryVehicle() ? CheckOwnership(v->owner) : CMD_ERROR;
}

void InvalidateVehicleLists(const Vehicle *v) { InvalidateWindowClassesData(GetWindowClassForVehicleType(v->type)); }

void InvalidateSharedOrders(const Vehicle *v, int data)
{
	// Starts with the first sharer, so it does not matter which of them the caller has at hand.
	for (v = v->FirstShared(); v != nullptr; v = v->NextShared()) InvalidateVehicleOrder(v, data);
}

/** If a vehicle loads for an order that is gone, it waits for nothing any more, and stays with its next one. */
static void ForgetOrderedStop(Order &current)
{
	// Only the vehicle's own copy of the order changes here; the orders in the list stay as they
	// are.
	if (!current.IsType(OT_LOADING)) return;
	current.SetNonStopType(ONSF_STOP_EVERYWHERE);
	if ((current.GetLoadType() & OLF_FULL_LOAD) != 0) current.SetLoadType(OLF_LOAD_IF_POSSIBLE);
	current.wait_time = 0;
}

void KeepPlaceInList(Vehicle *v)
{
	// Place 0 is kept even when the list is empty, so a vehicle without orders has a valid index,
	// too. The stop is not touched then.
	if (v->current_order_index == 0 || v->GetOrder(v->current_order_index) != nullptr) return;
	ForgetOrderedStop(v->current_order);
	v->current_order_index = 0;
}

CommandCost DecloneOrder(Vehicle *v, DoCommandFlag flags)
{
	if (flags & DCF_EXECUTE) {
		DeleteVehicleOrders(v);
		// KeepPlaceInList returns early for a vehicle at place 0, so the stop has to be forgotten
		// here as well.
		ForgetOrderedStop(v->current_order);
		KeepPlaceInList(v);
		ForgetTimetable(v);
		InvalidateVehicleOrder(v, VOC_LIST_REPLACED);
		InvalidateVehicleLists(v);
	}
	return CommandCost();
}

/* Deleting. */

/** Jumps to the order that is gone lead to the one before it, but never to themselves. */
static void RenumberJumpsAfterDeletion(const OrderList *list, VehicleOrderID deleted)
{
	VehicleOrderID place = 0;
	for (Order *order = list->first; order != nullptr; order = order->next, place++) {
		if (!order->IsType(OT_CONDITIONAL)) continue;
		VehicleOrderID target = order->GetConditionSkipToOrder();
		// After order 2 is deleted, a jump to 5 leads to 4, one to 2 leads to 1, and one to 1
		// stays. A jump to 0 stays too, as the unsigned number must not fall below zero.
		if (target >= deleted && target > 0) target--;
		// Places and num_orders count without the deleted order, so this runs after DeleteOrderAt.
		// With orders 0 to 3, the jump at 1 led to 2, which is deleted: it would now lead to 1,
		// itself, and gets (1 + 1) % 3 = 2. A jump at the new end goes on to 0.
		if (target == place) target = (place + 1) % list->num_orders;
		order->SetConditionSkipToOrder(target);
	}
}

static void DeleteOrder(Vehicle *v, VehicleOrderID place)
{
	v->orders->DeleteOrderAt(place);
	DeleteOrderWarnings(v->FirstShared());
	for (Vehicle *u = v->FirstShared(); u != nullptr; u = u->NextShared()) {
		// Must come before the index moves down: a vehicle at place + 1 would otherwise look as if
		// its own order had gone. When order 2 is deleted, a vehicle at 4 goes to 3, while one at
		// 2 keeps its number and thereby gets the following order, or the first one if there is
		// none.
		if (u->current_order_index == place) ForgetOrderedStop(u->current_order);
		if (u->current_order_index > place) u->current_order_index--;
		KeepPlaceInList(u);
		if (u->GetNumOrders() == 0) ForgetTimetable(u);
	}
	InvalidateSharedOrders(v, OrderMove{place, INVALID_VEH_ORDER_ID}.Pack());
	RenumberJumpsAfterDeletion(v->orders, place);
	InvalidateVehicleLists(v);
}

CommandCost CmdDeleteOrder(TileIndex, DoCommandFlag flags, const OrderOfVehicle &wish)
{
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckOrdersOwnership(v);
	if (allowed.Failed()) return allowed;
	// From here on the place exists, which DeleteOrder relies on when it uses the list.
	if (wish.place >= v->GetNumOrders()) return DecloneOrder(v, flags);

	if (flags & DCF_EXECUTE) DeleteOrder(v, wish.place);
	return CommandCost();
}

/* Moving. */

/** Where an order stands after another one, or itself, has moved. */
static VehicleOrderID GetPlaceAfterMove(VehicleOrderID place, VehicleOrderID from, VehicleOrderID to)
{
	if (place == from) return to;
	// The orders in between close the gap. From 1 to 3, order 1 becomes 3, 2 becomes 1 and 3
	// becomes 2; from 3 to 1, order 3 becomes 1, 1 becomes 2 and 2 becomes 3. Places outside the
	// range stay.
	if (from < place && place <= to) return place - 1;
	if (to <= place && place < from) return place + 1;
	return place;
}

static void MoveOrder(Vehicle *v, VehicleOrderID from, VehicleOrderID to)
{
	v->orders->MoveOrder(from, to);
	DeleteOrderWarnings(v->FirstShared());
	for (Vehicle *u = v->FirstShared(); u != nullptr; u = u->NextShared()) {
		// Each sharer has its own index, but jumps are stored in the common orders and are
		// therefore renumbered just once, below. Both use the same mapping, so they agree about
		// where an order went.
		u->current_order_index = GetPlaceAfterMove(u->current_order_index, from, to);
	}
	InvalidateSharedOrders(v, OrderMove{from, to}.Pack());
	for (Order *order = v->orders->first; order != nullptr; order = order->next) {
		if (!order->IsType(OT_CONDITIONAL)) continue;
		order->SetConditionSkipToOrder(GetPlaceAfterMove(order->GetConditionSkipToOrder(), from, to));
	}
	InvalidateVehicleLists(v);
}

CommandCost CmdMoveOrder(TileIndex, DoCommandFlag flags, const OrderToMove &wish)
{
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckOrdersOwnership(v);
	if (allowed.Failed()) return allowed;
	const VehicleOrderID num_orders = v->GetNumOrders();
	if (wish.from >= num_orders || wish.to >= num_orders || wish.from == wish.to) return CMD_ERROR;

	if (flags & DCF_EXECUTE) MoveOrder(v, wish.from, wish.to);
	return CommandCost();
}

/* What a single vehicle does next. */

CommandCost CmdSkipToOrder(TileIndex, DoCommandFlag flags, const OrderOfVehicle &wish)
{
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckOrdersOwnership(v);
	if (allowed.Failed()) return allowed;
	const VehicleOrderID num_orders = v->GetNumOrders();
	if (num_orders < 2 || wish.place >= num_orders || wish.place == v->current_order_index) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		// Only this vehicle's index changes: those who share the list go on with their own orders,
		// and only its own windows are told.
		v->current_order_index = wish.place;
		if (v->current_order.IsType(OT_LOADING)) v->LeaveStation();
		InvalidateVehicleOrder(v, VOC_CONTENTS);
	}
	return CommandCost();
}

CommandCost CmdRestoreOrderIndex(TileIndex, DoCommandFlag flags, const OrderIndexToRestore &wish)
{
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckOrdersOwnership(v);
	if (allowed.Failed()) return allowed;
	// An interval that clamping would change is refused, not adjusted. Place and interval are both
	// checked before either is set, so the vehicle gets both or neither.
	if (wish.service_interval != GetServiceIntervalClamped(wish.service_interval, v->owner)) return CMD_ERROR;
	if (wish.place >= v->GetNumOrders()) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		v->service_interval = wish.service_interval;
		v->current_order_index = wish.place;
	}
	return CommandCost();
}

/* Refits. */

static void SetOrderRefit(Vehicle *v, const OrderRefit &wish)
{
	// Vehicles follow a copy of their order, so a change in the list alone would not reach those
	// already on their way to the depot.
	v->GetOrder(wish.place)->SetRefit(wish.cargo, wish.subtype);
	for (Vehicle *u = v->FirstShared(); u != nullptr; u = u->NextShared()) {
		Order &current = u->current_order;
		// A depot visit that is not part of the orders keeps its own refit, even if the vehicle's
		// index points at the changed order.
		const bool is_listed =
			current.IsType(OT_GOTO_DEPOT) && (current.GetDepotOrderType() & ODTF_PART_OF_ORDERS) != 0;
		if (u->current_order_index == wish.place && is_listed) current.SetRefit(wish.cargo, wish.subtype);
	}
	InvalidateSharedOrders(v, VOC_CONTENTS);
}

CommandCost CmdOrderRefit(TileIndex, DoCommandFlag flags, const OrderRefit &wish)
{
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckOrdersOwnership(v);
	if (allowed.Failed()) return allowed;
	// CARGO_NO_REFIT is let through because it takes an order's refit away again.
	if (wish.cargo >= NUM_CARGO && wish.cargo != CARGO_NO_REFIT) return CMD_ERROR;
	if (wish.place >= v->GetNumOrders()) return CMD_ERROR;

	if (flags & DCF_EXECUTE) SetOrderRefit(v, wish);
	return CommandCost();
}
