/** Orders: their chains, who follows them, and where they lead. */
#include "saveload/check.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/waypoint.h"
#include "vehicle/vehicle.h"

/** Every order stands in at most one list, once, and jumps stay in theirs. */
static void CheckOrderLists()
{
	// One flag for each slot of the pool, shared by all lists, so an order met again is refused
	// whether it returns in its own list or turns up in another.
	std::vector<bool> is_listed(Order::GetPoolSize());
	for (const OrderList *list : OrderList::Iterate()) {
		unsigned num_orders = 0;
		for (const Order *order = list->first; order != nullptr; order = order->next) {
			// The flag is tested before it is set, so a list that runs back into itself fails at
			// the first order it repeats instead of being walked forever.
			Require(!is_listed[order->index] && num_orders < MAX_VEH_ORDERS, "Invalid list of orders");
			is_listed[order->index] = true;
			num_orders++;
		}
		// A second walk, because a jump may lead forward and needs the full count: in a list of 3
		// orders, targets 0 to 2 pass and 3 fails.
		for (const Order *order = list->first; order != nullptr; order = order->next) {
			if (!order->IsType(OT_CONDITIONAL)) continue;
			const bool is_sound = order->HasSoundCondition() && order->GetConditionSkipToOrder() < num_orders;
			Require(is_sound, "Invalid conditional order");
		}
	}
}

/** Vehicles that share orders are one chain of one type. */
static void CheckSharing()
{
	// A ring has no first vehicle, so the last loop here would skip all its members.
	RequireChains<Vehicle>([](const Vehicle *v) { return v->next_shared; }, "Vehicles share orders in a ring");
	std::vector<bool> is_next(Vehicle::GetPoolSize());
	for (const Vehicle *v : Vehicle::Iterate()) {
		const Vehicle *next = v->next_shared;
		if (next == nullptr) continue;
		Require(
			v->orders != nullptr && next->orders == v->orders && next->type == v->type, "Invalid sharing of orders");
		is_next[next->index] = true;
	}
	std::vector<bool> is_followed(OrderList::GetPoolSize());
	for (const Vehicle *first : Vehicle::Iterate()) {
		// What remains are the heads of chains, lone vehicles included. If 1 leads to 2 and 3
		// stands alone, all with list 5, then 1 marks the list and 3 is refused.
		if (first->orders == nullptr || is_next[first->index]) continue;
		Require(!is_followed[first->orders->index], "Vehicles follow the same orders, but don't share them");
		is_followed[first->orders->index] = true;
	}
}

static bool HasSoundDestination(const Vehicle *v, const Order &order)
{
	switch (order.GetType()) {
		case OT_GOTO_STATION: return Station::IsValidID(order.dest);
		case OT_GOTO_WAYPOINT: return Waypoint::IsValidID(order.dest);
		case OT_GOTO_DEPOT:
			// The nearest depot is still to be found, so the destination isn't looked at.
			if ((order.GetDepotActionType() & ODAF_NEAREST_DEPOT) != 0) return true;
			// For aircraft the number is that of a station, for others that of a depot: the same
			// number is looked up in different pools.
			return v->type == VEH_AIRCRAFT ? Station::IsValidID(order.dest) : Depot::IsValidID(order.dest);
		default: return true;
	}
}

// Stricter than the check of a current order: a type not named here, such as loading, may be under
// way but can't stand in a list.
bool IsSoundInList(const Vehicle *v, const Order &order)
{
	switch (order.GetType()) {
		case OT_GOTO_STATION:
		case OT_GOTO_WAYPOINT:
		case OT_GOTO_DEPOT: return HasSoundDestination(v, order);
		case OT_DUMMY:
		case OT_CONDITIONAL: return true;
		default: return false;
	}
}

bool IsSoundCurrentOrder(const Vehicle *v)
{
	const Order &order = v->current_order;
	// While loading, the station comes from the vehicle and not from the order's own destination.
	if (order.IsType(OT_LOADING)) return Station::IsValidID(v->last_station);
	return order.GetType() < OT_END && HasSoundDestination(v, order);
}

void CheckLoadedOrders()
{
	// Must come first: the walk through each vehicle's orders below has no limit of its own and
	// relies on lists that end.
	CheckOrderLists();
	CheckSharing();
	for (const Vehicle *v : Vehicle::Iterate()) {
		Require(IsSoundCurrentOrder(v), "Invalid current order");
		const bool has_place = v->current_order_index == 0 || v->GetOrder(v->current_order_index) != nullptr;
		Require(has_place, "Invalid place in a list of orders");
		if (v->orders == nullptr) continue;
		// A shared list is walked again for each of its vehicles, as the meaning of a depot order
		// depends on the vehicle's type.
		for (const Order *order = v->orders->first; order != nullptr; order = order->next) {
			Require(IsSoundInList(v, *order), "Invalid order");
		}
	}
}
