/**
 * Following orders: every tick a vehicle learns from its list where to go.
 *
 * Invariant: the current order is a copy of the list's order at the current index, unless the vehicle is loading,
 * leaving, or on its way to a depot that is in no list.
 */
#include "station/depot.h"
#include "station/station.h"
#include "station/station_map.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_stop.h"

/** Whether what a vehicle does now must come to its end before the list is asked. */
static bool IsBusy(const Vehicle *v)
{
	switch (v->current_order.GetType()) {
		case OT_LOADING: return true;
		case OT_LEAVESTATION: return v->type != VEH_AIRCRAFT;
		case OT_GOTO_DEPOT: return (v->current_order.GetDepotOrderType() & ODTF_PART_OF_ORDERS) == 0;
		default: return false;
	}
}

/** A vehicle on a station or waypoint that it only had to pass has done so. */
static void PassVia(Vehicle *v)
{
	const Order &order = v->current_order;
	const bool via_station =
		order.IsType(OT_GOTO_STATION) && (order.GetNonStopType() & ONSF_NO_STOP_AT_DESTINATION) != 0;
	if (!via_station && !order.IsType(OT_GOTO_WAYPOINT)) return;
	if (!IsTileType(v->tile, MP_STATION) || GetStationIndex(v->tile) != order.dest) return;

	v->last_station = order.dest;
	UpdateVehicleTimetable(v, true);
	v->IncrementOrderIndex();
}

/** Whether a list leads anywhere; an aircraft can't simply wait. */
static bool HasDestination(const Vehicle *v)
{
	for (const Order *order = v->GetOrder(0); order != nullptr; order = order->next) {
		if (order->IsType(OT_GOTO_STATION) || order->IsType(OT_GOTO_DEPOT) || order->IsType(OT_GOTO_WAYPOINT)) {
			return true;
		}
	}
	return false;
}

/** Jumps and orders to the nearest depot give way to what they lead to; one that is still current led nowhere. */
static bool LedNowhere(const Order &current)
{
	const bool any_depot = current.IsType(OT_GOTO_DEPOT) && (current.GetDepotActionType() & ODAF_NEAREST_DEPOT) != 0;
	return any_depot || current.IsType(OT_CONDITIONAL);
}

/** Whether a vehicle that follows an order already has a place to go to. */
static bool HasGoal(const Vehicle *v, const Order *order)
{
	if (v->type == VEH_AIRCRAFT) return true;
	if (v->dest_tile == 0) return false;
	/* The dock may have moved. */
	const bool to_dock = v->type == VEH_SHIP && order->IsType(OT_GOTO_STATION);
	return !to_dock || Station::Get(order->dest)->dock_tile != INVALID_TILE;
}

/** Now and then, a vehicle whose order led nowhere looks again. */
static bool LooksAgain(const Vehicle *v) { return v->tick_counter == 0 && LedNowhere(v->current_order); }

/** Most vehicles, most of the time: nothing has changed on the way to a station where they stop. */
static bool IsOnWayToStop(const Vehicle *v)
{
	const Order &current = v->current_order;
	if (!current.IsType(OT_GOTO_STATION) || (current.GetNonStopType() & ONSF_NO_STOP_AT_DESTINATION) != 0) return false;
	const Order *order = v->GetOrder(v->current_order_index);
	return order != nullptr && order->Pack() == current.Pack() && HasGoal(v, order);
}

[[gnu::noinline]] static bool FollowList(Vehicle *v)
{
	if (IsBusy(v)) return false;
	const bool may_reverse = v->current_order.IsType(OT_NOTHING);
	PassVia(v);

	if (v->current_order_index >= v->GetNumOrders()) v->current_order_index = 0;
	const Order *order = v->GetOrder(v->current_order_index);
	Aircraft *aircraft = Aircraft::From(v);
	if (aircraft != nullptr && !HasDestination(v)) {
		HandleMissingAircraftOrders(aircraft);
		return false;
	}
	if (order == nullptr) {
		v->current_order.Free();
		v->dest_tile = 0;
		return false;
	}
	if (order->Equals(v->current_order) && !LooksAgain(v) && HasGoal(v, order)) return false;

	v->current_order.AssignOrder(*order);
	InvalidateVehicleOrder(v, VOC_CONTENTS);
	return UpdateOrderDest(v, order) && may_reverse;
}

bool ProcessOrders(Vehicle *v) { return !IsOnWayToStop(v) && FollowList(v); }

/** Finds the nearest depot and makes it the current order's. */
static bool HeadForNearestDepot(Vehicle *v)
{
	TileIndex location;
	DestinationID destination;
	bool reverse = false; // ships and road vehicles leave it alone
	if (!v->FindClosestDepot(&location, &destination, &reverse)) return false;

	v->dest_tile = location;
	Order &order = v->current_order;
	order.dest = destination;
	order.SetDepotActionType(order.GetDepotActionType() & ~ODAF_NEAREST_DEPOT);
	TurnTowardsDepot(v, destination, reverse);
	return true;
}

/** False when there is no reason to go to the depot, or none to go to: then `misses_depot` spares the next search. */
static bool HeadForDepot(Vehicle *v, const Order *order, bool *misses_depot)
{
	if ((order->GetDepotOrderType() & ODTF_SERVICE) != 0 && !v->NeedsServicing()) return false;
	if ((v->current_order.GetDepotActionType() & ODAF_NEAREST_DEPOT) != 0) {
		if (!*misses_depot) *misses_depot = !HeadForNearestDepot(v);
		return !*misses_depot;
	}
	if (v->type != VEH_AIRCRAFT) v->dest_tile = Depot::Get(order->dest)->tile;
	return true;
}

/** The order that comes after one that is given up. */
static const Order *SkipOrder(Vehicle *v, const Order *order)
{
	UpdateVehicleTimetable(v, true);
	v->IncrementOrderIndex();
	return order->next != nullptr ? order->next : v->GetOrder(0);
}

/** The order that a conditional one jumps to, or else the next one. */
static const Order *Jump(Vehicle *v, const Order *order)
{
	const VehicleOrderID place = ProcessConditionalOrder(order, v);
	if (place == INVALID_VEH_ORDER_ID) return SkipOrder(v, order);
	UpdateVehicleTimetable(v, false);
	v->current_order_index = place;
	const Order *target = v->GetOrder(place);
	v->current_order_time += target->travel_time;
	return target;
}

bool UpdateOrderDest(Vehicle *v, const Order *order)
{
	bool misses_depot = false;
	for (int looks = 0; looks <= v->GetNumOrders(); looks++) {
		switch (order->GetType()) {
			case OT_GOTO_STATION: v->dest_tile = v->GetOrderStationLocation(order->dest); return true;
			case OT_GOTO_WAYPOINT: v->dest_tile = BaseStation::Get(order->dest)->sign_tile; return true;
			case OT_GOTO_DEPOT:
				if (HeadForDepot(v, order, &misses_depot)) return true;
				order = SkipOrder(v, order);
				break;
			case OT_CONDITIONAL: order = Jump(v, order); break;
			default: v->dest_tile = 0; return false;
		}
		v->current_order.AssignOrder(*order);
	}
	return false; // all orders are skipped or lead to each other
}

/* Conditions. */

/** What a conditional order looks at. */
static int GetVariable(OrderConditionVariable variable, const Vehicle *v)
{
	switch (variable) {
		case OCV_LOAD_PERCENTAGE: return CalcPercentVehicleFilled(v, nullptr);
		case OCV_RELIABILITY: return v->reliability * 101 >> 16;
		case OCV_MAX_SPEED: return v->GetDisplayMaxSpeed() * 10 / 16;
		case OCV_AGE: return v->age / DAYS_IN_LEAP_YEAR;
		case OCV_REQUIRES_SERVICE: return v->NeedsServicing();
		default: NOT_REACHED();
	}
}

static bool OrderConditionCompare(OrderConditionComparator occ, int variable, int value)
{
	switch (occ) {
		case OCC_EQUALS: return variable == value;
		case OCC_NOT_EQUALS: return variable != value;
		case OCC_LESS_THAN: return variable < value;
		case OCC_LESS_EQUALS: return variable <= value;
		case OCC_MORE_THAN: return variable > value;
		case OCC_MORE_EQUALS: return variable >= value;
		case OCC_IS_TRUE: return variable != 0;
		case OCC_IS_FALSE: return variable == 0;
		default: NOT_REACHED();
	}
}

VehicleOrderID ProcessConditionalOrder(const Order *order, const Vehicle *v)
{
	if (!order->IsType(OT_CONDITIONAL)) return INVALID_VEH_ORDER_ID;
	const OrderConditionVariable variable = order->GetConditionVariable();
	const bool holds = variable == OCV_UNCONDITIONALLY || OrderConditionCompare(order->GetConditionComparator(),
															  GetVariable(variable, v), order->GetConditionValue());
	return holds ? order->GetConditionSkipToOrder() : INVALID_VEH_ORDER_ID;
}
