/** A look at later orders. */
#include "vehicle/train/order_lookahead.h"

VehicleOrderSaver::VehicleOrderSaver(Train *v)
	: v(v),
	  current_order(v->current_order),
	  dest_tile(v->dest_tile),
	  last_station(v->last_station),
	  current_order_index(v->current_order_index),
	  index(v->current_order_index)
{
}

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
	if (!is_depot && !order.IsType(OT_GOTO_STATION) && !order.IsType(OT_GOTO_WAYPOINT)) return false;

	this->v->current_order = order;
	if (!is_depot || (order.GetDepotActionType() & ODAF_NEAREST_DEPOT) == 0) return UpdateOrderDest(this->v, &order);

	/* Only a train that gets there turns round for the nearest depot. */
	TileIndex tile;
	DestinationID depot;
	bool reverse;
	if (!this->v->FindClosestDepot(&tile, &depot, &reverse) || reverse) return false;
	this->v->current_order.dest = depot;
	this->v->dest_tile = tile;
	return true;
}

bool VehicleOrderSaver::SwitchToNextOrder(bool skip_first)
{
	const VehicleOrderID num_orders = this->v->GetNumOrders();
	if (num_orders == 0) return false;
	if (skip_first) this->index++;

	int jumps = 0;
	do {
		if (this->index >= num_orders) this->index = 0;
		const Order &order = *this->v->GetOrder(this->index);
		if (this->Follow(order)) return true;

		const VehicleOrderID target = ProcessConditionalOrder(&order, this->v);
		if (target == INVALID_VEH_ORDER_ID) {
			this->index++;
		} else {
			if (++jumps > num_orders) return false;
			this->index = target;
		}
		/* The end of the list leads to its beginning, which may be where the search began. */
		if (this->index >= num_orders) this->index = 0;
	} while (this->index != this->current_order_index);
	return false;
}
