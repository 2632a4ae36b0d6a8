/** A look at later orders. */
#include "vehicle/train/order_lookahead.h"

#include <bitset>

// Copies all that the search overwrites in the train, and starts the search at the current order.
VehicleOrderSaver::VehicleOrderSaver(Train *v)
	: v(v),
	  current_order(v->current_order),
	  dest_tile(v->dest_tile),
	  last_station(v->last_station),
	  current_order_index(v->current_order_index),
	  index(v->current_order_index)
{
}

// The train gets its own order back here, so whoever needs the order that was found must use it
// while this object lives.
VehicleOrderSaver::~VehicleOrderSaver()
{
	this->v->current_order = this->current_order;
	this->v->dest_tile = this->dest_tile;
	this->v->last_station = this->last_station;
	this->v->current_order_index = this->current_order_index; // an order to a station without rails skips itself
}

/** Makes an order current, if it leads somewhere. */
bool VehicleOrderSaver::Follow(const Order &order)
{
	const bool is_depot = order.IsType(OT_GOTO_DEPOT);
	if (is_depot && (order.GetDepotOrderType() & ODTF_SERVICE) != 0 && !this->v->NeedsServicing()) return false;
	// Other types, conditional ones included, lead nowhere themselves; SwitchToNextOrder handles
	// their jumps.
	if (!is_depot && !order.IsType(OT_GOTO_STATION) && !order.IsType(OT_GOTO_WAYPOINT)) return false;

	// Stays in the train even if the destination turns out to be unusable; the next try or the
	// destructor overwrites it.
	this->v->current_order = order;
	if (!is_depot || (order.GetDepotActionType() & ODAF_NEAREST_DEPOT) == 0) return UpdateOrderDest(this->v, &order);

	/* Only a train that gets there turns round for the nearest depot. */
	if (this->misses_depot) return false;
	TileIndex tile;
	DestinationID depot;
	bool reverse;
	// `reverse` is read only after a successful search.
	this->misses_depot = !this->v->FindClosestDepot(&tile, &depot, &reverse) || reverse;
	if (this->misses_depot) return false;
	this->v->current_order.dest = depot;
	this->v->dest_tile = tile;
	return true;
}

bool VehicleOrderSaver::SwitchToNextOrder(bool skip_first)
{
	const VehicleOrderID num_orders = this->v->GetNumOrders();
	if (num_orders == 0) return false;
	const auto go_to = [this, num_orders](int place) { this->index = place < num_orders ? place : 0; };
	// The last of three orders has index 2, so skipping it gives 3, which wraps to 0. The index is
	// kept between calls: another one goes on from the order found last.
	go_to(skip_first ? this->index + 1 : this->index);

	this->misses_depot = false;
	std::bitset<MAX_VEH_ORDERS> seen; // jumps may lead round for ever
	// With three orders of which none leads anywhere, and the current one at 1 skipped, this tries
	// 2 and 0 and stops at 1.
	do {
		seen.set(this->index);
		const Order &order = *this->v->GetOrder(this->index);
		if (this->Follow(order)) return true;
		const VehicleOrderID target = ProcessConditionalOrder(&order, this->v);
		go_to(target == INVALID_VEH_ORDER_ID ? this->index + 1 : target);
	} while (this->index != this->current_order_index && !seen.test(this->index));
	return false;
}
