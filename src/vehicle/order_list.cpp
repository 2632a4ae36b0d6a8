/**
 * Lists of orders: a chain that one or more vehicles follow.
 */
#include "base/log.h"
#include "vehicle/order.h"
#include "vehicle/vehicle.h"

// Keeps chains of orders together with totals that would otherwise need a walk: the number of
// orders, the duration of the timetable, and the number and first of the vehicles that share the
// chain. Initialize counts them afresh, and the methods that insert, delete or free orders adjust
// them along with the chain. Moving an order leaves the totals alone. DebugCheckSanity counts
// everything again and reports an error where the totals don't match.
OrderListPool _orderlist_pool("OrderList");

static int32_t GetTimes(const Order *order) { return order->wait_time + order->travel_time; }

void OrderList::Initialize(Order *chain, Vehicle *v)
{
	this->first = chain;
	this->num_orders = 0;
	this->timetable_duration = 0;
	for (const Order *order = chain; order != nullptr; order = order->next) {
		this->num_orders++;
		this->timetable_duration += GetTimes(order);
	}

	// The vehicle may stand anywhere among those that share the orders, so the walk goes back to
	// the first before it counts.
	this->first_shared = v;
	while (this->first_shared->PreviousShared() != nullptr) this->first_shared = this->first_shared->PreviousShared();
	this->num_vehicles = 0;
	for (const Vehicle *u = this->first_shared; u != nullptr; u = u->NextShared()) this->num_vehicles++;
}

/** Hangs an order into the chain; at the end when the place is behind it. */
static void Link(OrderList *list, Order *order, int index)
{
	// `link` points to the pointer that leads to an order, not to the order, so the start of the
	// chain needs no case of its own.
	Order **link = &list->first;
	while (*link != nullptr && index-- > 0) link = &(*link)->next;
	order->next = *link;
	*link = order;
}

/** Takes the order at a place, which must exist, out of the chain. */
static Order *Unlink(OrderList *list, int index)
{
	Order **link = &list->first;
	while (index-- > 0) link = &(*link)->next;
	Order *order = *link;
	*link = order->next;
	order->next = nullptr;
	return order;
}

void OrderList::InsertOrderAt(Order *new_order, int index)
{
	Link(this, new_order, index);
	this->num_orders++;
	this->timetable_duration += GetTimes(new_order);
}

void OrderList::DeleteOrderAt(int index)
{
	if (index >= this->num_orders) return;
	Order *order = Unlink(this, index);
	this->num_orders--;
	// The times are read before Destroy gives the order up.
	this->timetable_duration -= GetTimes(order);
	order->Destroy();
}

void OrderList::MoveOrder(int from, int to)
{
	if (from >= this->num_orders || to >= this->num_orders || from == to) return;
	// `to` is the place after the order is taken out: in A B C D, moving 0 to 2 gives B C A D.
	Link(this, Unlink(this, from), to);
}

void OrderList::RemoveVehicle(Vehicle *v)
{
	this->num_vehicles--;
	// The vehicle must still be linked to the next one here, or the list would lose its first
	// follower.
	if (v == this->first_shared) this->first_shared = v->NextShared();
}

bool OrderList::IsVehicleInSharedOrdersList(const Vehicle *v) const
{
	for (const Vehicle *u = this->first_shared; u != nullptr; u = u->NextShared()) {
		if (u == v) return true;
	}
	return false;
}

int OrderList::GetPositionInSharedOrderList(const Vehicle *v) const
{
	int before = 0;
	for (const Vehicle *u = v->PreviousShared(); u != nullptr; u = u->PreviousShared()) before++;
	return before;
}

bool OrderList::IsCompleteTimetable() const
{
	for (const Order *order = this->first; order != nullptr; order = order->next) {
		// Jumps need no times. An empty list counts as complete.
		if (order->IsType(OT_CONDITIONAL)) continue;
		if (order->travel_time == 0) return false;
		const bool stops =
			order->IsType(OT_GOTO_STATION) && (order->GetNonStopType() & ONSF_NO_STOP_AT_DESTINATION) == 0;
		if (stops && order->wait_time == 0) return false;
	}
	return true;
}

void OrderList::FreeChain(bool keep_orderlist)
{
	while (this->first != nullptr) Unlink(this, 0)->Destroy();
	this->num_orders = 0;
	this->timetable_duration = 0;
	// This must come last, as nothing may touch the list once it is destroyed.
	if (!keep_orderlist) this->Destroy();
}

void OrderList::DebugCheckSanity() const
{
	DEBUG(misc, 6, "Checking OrderList %hu for sanity...", this->index);

	unsigned orders = 0;
	int32_t duration = 0;
	for (const Order *order = this->first; order != nullptr; order = order->next) {
		orders++;
		duration += GetTimes(order);
	}
	unsigned vehicles = 0;
	for (const Vehicle *v = this->first_shared; v != nullptr; v = v->NextShared()) {
		if (v->orders != this) error("Vehicle %u shares orders that it does not have", v->index);
		vehicles++;
	}
	if (orders != this->num_orders || vehicles != this->num_vehicles || duration != this->timetable_duration) {
		error("OrderList %u has lost count", this->index);
	}

	DEBUG(misc, 6, "... detected %u orders, %u vehicles, %i ticks", this->num_orders, this->num_vehicles,
		this->timetable_duration);
}
