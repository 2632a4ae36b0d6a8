/**
 * Sharing another vehicle's orders, copying them, and going own ways again.
 */
#include <algorithm>

#include "catalogue/texts/error.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "station/station.h"
#include "vehicle/order_cmd.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/timetable.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_stop.h"

/** Whether an order leads to a station: an aircraft's hangar is one, too, unless it is the nearest. */
static bool LeadsToStation(const Vehicle *v, const Order *order)
{
	if (order->IsType(OT_GOTO_STATION)) return true;
	const bool is_hangar = v->type == VEH_AIRCRAFT && order->IsType(OT_GOTO_DEPOT);
	return is_hangar && (order->GetDepotActionType() & ODAF_NEAREST_DEPOT) == 0;
}

/** Whether a vehicle can go wherever another one's orders lead. */
static CommandCost CheckStations(const Vehicle *v, const Vehicle *source)
{
	for (const Order *order = source->GetOrder(0); order != nullptr; order = order->next) {
		// Dest names a station only for such orders: a conditional one keeps its variable and
		// value there, so LeadsToStation has to be asked before Station::Get.
		if (LeadsToStation(v, order) && !CanVehicleUseStation(v, Station::Get(order->dest))) {
			return CommandCost(TXT_ERROR_CANT_GO_TO_ALL_STATIONS);
		}
	}
	return CommandCost();
}

static CommandCost ShareOrders(Vehicle *v, Vehicle *source, DoCommandFlag flags)
{
	const RoadVehicle *rv = RoadVehicle::From(v);
	// Source needs no test for null here, as CmdCloneOrder has already refused vehicles of
	// different types.
	if (rv != nullptr && rv->IsBus() != RoadVehicle::From(source)->IsBus()) return CMD_ERROR;
	if (v->FirstShared() == source->FirstShared()) return CMD_ERROR;
	const CommandCost reachable = CheckStations(v, source);
	if (reachable.Failed()) return reachable;

	if (flags & DCF_EXECUTE) {
		// The vehicle leaves its old list before it joins the other: after AddToShared the
		// deletion would concern the shared orders. Its place still stems from the old list: with
		// three new orders, place 5 becomes 0 and place 1 stays.
		DeleteVehicleOrders(v);
		v->AddToShared(source);
		KeepPlaceInList(v);
		ForgetTimetable(v);
		InvalidateVehicleOrder(v, VOC_LIST_REPLACED);
		InvalidateVehicleOrder(source, VOC_CONTENTS);
		InvalidateVehicleLists(v);
	}
	return CommandCost();
}

// Each round fills the pointer that link shows: first the result, then the next of the latest
// copy. No orders give null. Callers check beforehand that the pool has room.
static Order *CopyChain(const Order *first)
{
	Order *copy = nullptr;
	Order **link = &copy;
	for (const Order *order = first; order != nullptr; order = order->next) {
		*link = Order::Create();
		(*link)->AssignOrder(*order);
		link = &(*link)->next;
	}
	return copy;
}

static CommandCost CopyOrders(Vehicle *v, const Vehicle *source, DoCommandFlag flags)
{
	const CommandCost reachable = CheckStations(v, source);
	if (reachable.Failed()) return reachable;
	const bool needs_list = v->orders == nullptr || v->IsOrderListShared();
	// Own orders make room for the copies; shared ones stay with the others and free nothing. Five
	// orders in place of three own ones need 2 more, in place of eight -3, taken as 0; a vehicle
	// that shares needs 5 + 1 = 6.
	const int more = source->GetNumOrders() + (v->IsOrderListShared() ? 1 : -v->GetNumOrders());
	if (!Order::CanAllocateItem(std::max(more, 0)) || (needs_list && !OrderList::CanAllocateItem())) {
		return CommandCost(TXT_ERROR_NO_ROOM_FOR_ORDERS);
	}

	if (flags & DCF_EXECUTE) {
		DeleteVehicleOrders(v, true);
		Order *copy = CopyChain(source->GetOrder(0));
		if (v->orders == nullptr) {
			v->orders = OrderList::Create(copy, v);
		} else {
			v->orders->Initialize(copy, v);
		}
		KeepPlaceInList(v);
		ForgetTimetable(v);
		InvalidateVehicleOrder(v, VOC_LIST_REPLACED);
		InvalidateVehicleLists(v);
	}
	return CommandCost();
}

CommandCost CmdCloneOrder(TileIndex, DoCommandFlag flags, const OrdersToClone &wish)
{
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckOrdersOwnership(v);
	if (allowed.Failed()) return allowed;
	// Unsharing needs no source, so it is settled before the source is looked up.
	if (wish.option == CO_UNSHARE) return DecloneOrder(v, flags);

	Vehicle *source = Vehicle::GetIfValid(wish.source);
	const CommandCost allowed_source = CheckOrdersOwnership(source);
	if (allowed_source.Failed()) return allowed_source;
	// A vehicle can't copy from itself: CopyOrders deletes the old orders before it reads the
	// source's.
	if (v == source || v->type != source->type) return CMD_ERROR;
	return wish.option == CO_SHARE ? ShareOrders(v, source, flags) : CopyOrders(v, source, flags);
}
