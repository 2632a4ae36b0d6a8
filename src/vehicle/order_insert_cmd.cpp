/**
 * Inserting orders: a vehicle, and all that share its list, must be able to follow them.
 */
#include <algorithm>
#include <bitset>
#include <vector>

#include "catalogue/texts/error.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_func.h"
#include "grid/map.h"
#include "settings/game_settings.h"
#include "station/airport.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/waypoint.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_stop.h"

namespace {

/** Whether an owner lets the acting company's vehicles come: itself, or nobody, as at oil rigs and most buoys. */
CommandCost CheckGuest(Owner owner) { return owner == OWNER_NONE ? CommandCost() : CheckOwnership(owner); }

/* Stations. */

bool IsSoundLoading(const Order &order)
{
	// A load type of 1 and an unload type of 3 are refused, as is whatever lies above the last
	// accepted value. Neither loading nor unloading is refused too, because such a stop would do
	// nothing.
	const OrderLoadFlags load = order.GetLoadType();
	const OrderUnloadFlags unload = order.GetUnloadType();
	if (load == 1 || load > OLF_NO_LOAD) return false;
	if (unload == 3 || unload > OUF_NO_UNLOAD) return false;
	return load != OLF_NO_LOAD || unload != OUF_NO_UNLOAD;
}

CommandCost CheckStationOrder(const Vehicle *v, const Order &order)
{
	const Station *st = Station::GetIfValid(order.dest);
	if (st == nullptr) return CMD_ERROR;
	const CommandCost allowed = CheckGuest(st->owner);
	if (allowed.Failed()) return allowed;
	// The vehicle itself is asked before the loop, though the loop meets it again, so that the
	// message tells whether it or one that shares its orders can't go there.
	if (!CanVehicleUseStation(v, st)) return CommandCost(TXT_ERROR_CANT_GO_TO_STATION);
	for (const Vehicle *u = v->FirstShared(); u != nullptr; u = u->NextShared()) {
		if (!CanVehicleUseStation(u, st)) return CommandCost(TXT_ERROR_SHARING_VEHICLE_CANT_GO_TO_STATION);
	}

	if (order.GetNonStopType() != ONSF_STOP_EVERYWHERE && !v->IsOnRailsOrRoad()) return CMD_ERROR;
	if (!IsSoundLoading(order)) return CMD_ERROR;
	const OrderStopLocation stop = order.GetStopLocation();
	return stop == OSL_PLATFORM_FAR_END || (stop < OSL_END && v->type == VEH_TRAIN) ? CommandCost() : CMD_ERROR;
}

/* Depots. */

CommandCost CheckHangar(const Vehicle *v, StationID station)
{
	const Station *st = Station::GetIfValid(station);
	if (st == nullptr) return CMD_ERROR;
	// Unlike a stop at a station, a hangar must belong to the acting company: CheckGuest would let
	// in airports without an owner.
	const CommandCost allowed = CheckOwnership(st->owner);
	if (allowed.Failed()) return allowed;
	const bool has_hangar =
		st->airport_tile != INVALID_TILE && !AirportSpec::Get(st->airport_type)->depot_table.empty();
	return CanVehicleUseStation(v, st) && has_hangar ? CommandCost() : CMD_ERROR;
}

CommandCost CheckDepot(const Vehicle *v, DestinationID destination)
{
	const Depot *depot = Depot::GetIfValid(destination);
	if (depot == nullptr) return CMD_ERROR;
	const CommandCost allowed = CheckTileOwnership(depot->tile);
	if (allowed.Failed()) return allowed;
	return IsDepotOf(v->type, depot->tile) ? CommandCost() : CMD_ERROR;
}

CommandCost CheckDepotOrder(const Vehicle *v, const Order &order)
{
	const OrderDepotTypeFlags type = order.GetDepotOrderType();
	const OrderDepotActionFlags action = order.GetDepotActionType();
	// An order to the nearest depot names none yet: HeadForNearestDepot fills in the destination
	// of the current order when a vehicle follows it, so there is nothing to look up here.
	if ((action & ODAF_NEAREST_DEPOT) == 0) {
		const CommandCost found = v->type == VEH_AIRCRAFT ? CheckHangar(v, order.dest) : CheckDepot(v, order.dest);
		if (found.Failed()) return found;
	}

	if (order.GetNonStopType() != ONSF_STOP_EVERYWHERE && !v->IsOnRailsOrRoad()) return CMD_ERROR;
	// Any type but manual must be part of the orders. The next two tests refuse unknown bits, and
	// the last one refuses to service and halt at once, which SetDepotAction keeps apart as well.
	if (type != ODTF_MANUAL && (type & ODTF_PART_OF_ORDERS) == 0) return CMD_ERROR;
	if ((type & ~(ODTF_PART_OF_ORDERS | ODTF_SERVICE)) != 0) return CMD_ERROR;
	if ((action & ~(ODAF_HALT | ODAF_NEAREST_DEPOT)) != 0) return CMD_ERROR;
	return (type & ODTF_SERVICE) != 0 && (action & ODAF_HALT) != 0 ? CMD_ERROR : CommandCost();
}

/* Waypoints and jumps. */

CommandCost CheckWaypointOrder(const Vehicle *v, const Order &order)
{
	const Waypoint *wp = Waypoint::GetIfValid(order.dest);
	if (wp == nullptr) return CMD_ERROR;
	const bool is_train = v->type == VEH_TRAIN;
	if (!is_train && v->type != VEH_SHIP) return CMD_ERROR;
	if ((wp->facilities & (is_train ? FACILITY_TRAIN : FACILITY_DOCK)) == 0) {
		return CommandCost(TXT_ERROR_CANT_GO_TO_STATION);
	}
	// Trains need a waypoint of their own company, while ships may also use buoys that nobody
	// owns.
	const CommandCost allowed = is_train ? CheckOwnership(wp->owner) : CheckGuest(wp->owner);
	if (allowed.Failed()) return allowed;
	return order.GetNonStopType() == ONSF_STOP_EVERYWHERE || is_train ? CommandCost() : CMD_ERROR;
}

CommandCost CheckJump(const Vehicle *v, const Order &order)
{
	// The target counts places in the list as it is before the insertion; RenumberJumps adapts it
	// afterwards. 0 passes even for an empty list, where the jump becomes the only order and leads
	// to itself.
	const VehicleOrderID target = order.GetConditionSkipToOrder();
	const bool has_target = target == 0 || target < v->GetNumOrders();
	return has_target && order.HasSoundCondition() ? CommandCost() : CMD_ERROR;
}

CommandCost CheckContents(const Vehicle *v, const Order &order)
{
	switch (order.GetType()) {
		case OT_GOTO_STATION: return CheckStationOrder(v, order);
		case OT_GOTO_DEPOT: return CheckDepotOrder(v, order);
		case OT_GOTO_WAYPOINT: return CheckWaypointOrder(v, order);
		case OT_CONDITIONAL: return CheckJump(v, order);
		default: return CMD_ERROR;
	}
}

/* Ships don't find their way too far. */

bool HasDestination(const Order *order)
{
	return order->IsType(OT_GOTO_STATION) || order->IsType(OT_GOTO_DEPOT) || order->IsType(OT_GOTO_WAYPOINT);
}

/** The last destination before a place, or else of the whole list; null for none. */
const Order *GetDestinationBefore(const std::vector<const Order *> &orders, VehicleOrderID place)
{
	// Searches backwards from the place, then from the end down to the place, as the list is
	// followed in a circle: for place 2 of 5 the sequence is 1, 0, 4, 3, 2. The index is signed so
	// that it can fall below 0 and end the loop.
	for (int i = place - 1; i >= 0; i--) {
		if (HasDestination(orders[i])) return orders[i];
	}
	for (int i = static_cast<int>(orders.size()) - 1; i >= place; i--) {
		if (HasDestination(orders[i])) return orders[i];
	}
	return nullptr;
}

/** How far apart two orders lead; 0 when one doesn't say where. */
unsigned GetDistance(const Order *from, const Order *to, const Vehicle *v)
{
	const TileIndex a = from->GetLocation(v);
	const TileIndex b = to->GetLocation(v);
	return a == INVALID_TILE || b == INVALID_TILE ? 0 : DistanceManhattan(a, b);
}

/** The farthest that a ship may have to go from one order to another, whichever way the jumps between them lead. */
unsigned GetOrderDistance(
	const Order *from, const Order *to, const Vehicle *v, const std::vector<const Order *> &orders)
{
	if (!to->IsType(OT_CONDITIONAL)) return GetDistance(from, to, v);

	// Walks through the jumps with a stack instead of recursion. Each jump adds both ways out, its
	// target and the order behind it; other orders end their branch and are measured. `seen` keeps
	// jumps that lead to each other from going round for ever.
	unsigned farthest = 0;
	std::bitset<MAX_VEH_ORDERS> seen;
	std::vector<size_t> open = {to->GetConditionSkipToOrder(), 0}; // nothing follows the new order yet
	while (!open.empty()) {
		const size_t place = open.back();
		open.pop_back();
		if (seen.test(place)) continue;
		seen.set(place);
		const Order *next = orders[place];
		if (next->IsType(OT_CONDITIONAL)) {
			open.push_back(next->GetConditionSkipToOrder());
			open.push_back((place + 1) % orders.size());
		} else {
			farthest = std::max(farthest, GetDistance(from, next, v));
		}
	}
	return farthest;
}

CommandCost CheckDistance(const Vehicle *v, const Order &new_order, VehicleOrderID place)
{
	constexpr unsigned FARTHEST = 129;
	constexpr uint8_t GENERAL_PATHFINDER = 1;
	if (v->type != VEH_SHIP || _settings_game.pf.pathfinder_for_ships == GENERAL_PATHFINDER) return CommandCost();

	std::vector<const Order *> orders;
	for (const Order *order = v->GetOrder(0); order != nullptr; order = order->next) orders.push_back(order);
	const Order *before = GetDestinationBefore(orders, place);
	// Without any destination in the list there is nothing to measure from. A distance of 129
	// still passes, 130 doesn't.
	if (before == nullptr || GetOrderDistance(before, &new_order, v, orders) <= FARTHEST) return CommandCost();
	return CommandCost(TXT_ERROR_TOO_FAR_FROM_PREVIOUS_ORDER);
}

/* The list. */

CommandCost CheckRoom(const Vehicle *v, VehicleOrderID place)
{
	if (place > v->GetNumOrders()) return CMD_ERROR;
	if (v->GetNumOrders() >= MAX_VEH_ORDERS) return CommandCost(TXT_ERROR_TOO_MANY_ORDERS);
	// Insert creates the order without testing for success, so the pools must have room now. A
	// list is needed only if the vehicle has none.
	const bool has_room = Order::CanAllocateItem() && (v->orders != nullptr || OrderList::CanAllocateItem());
	return has_room ? CommandCost() : CommandCost(TXT_ERROR_NO_ROOM_FOR_ORDERS);
}

/** Jumps lead where they led before; one that leads to itself goes on to the order behind it. */
void RenumberJumps(const OrderList *list, VehicleOrderID inserted)
{
	VehicleOrderID place = 0;
	for (Order *order = list->first; order != nullptr; order = order->next, place++) {
		if (!order->IsType(OT_CONDITIONAL)) continue;
		const VehicleOrderID target = order->GetConditionSkipToOrder();
		// In a list of three, an order inserted at 1 pushes a jump to 2 on to 3. `target` keeps
		// the old number for the next test.
		if (target >= inserted) order->SetConditionSkipToOrder(target + 1);
		// The remainder matters for a jump inserted into an empty list: (0 + 1) % 1 brings it back
		// to 0 instead of 1, where there is no order.
		if (target == place) order->SetConditionSkipToOrder((place + 1) % list->num_orders);
	}
}

void Insert(Vehicle *v, const Order &contents, VehicleOrderID place)
{
	Order *order = Order::Create();
	order->AssignOrder(contents);
	if (v->orders == nullptr) {
		v->orders = OrderList::Create(order, v);
	} else {
		v->orders->InsertOrderAt(order, place);
	}

	DeleteOrderWarnings(v->FirstShared());
	for (Vehicle *u = v->FirstShared(); u != nullptr; u = u->NextShared()) {
		// Followers stay with the order they were on: with three orders and one inserted at 1,
		// index 2 becomes 3. The count already includes the new order, so the second test leaves
		// an index of 0 alone when the list has just been created.
		const bool moves = u->current_order_index >= place && u->current_order_index + 1 < v->GetNumOrders();
		if (moves) u->current_order_index++;
	}
	InvalidateSharedOrders(v, OrderMove{INVALID_VEH_ORDER_ID, place}.Pack());
	RenumberJumps(v->orders, place);
	InvalidateVehicleLists(v);
}

} // namespace

CommandCost CmdInsertOrder(TileIndex, DoCommandFlag flags, const OrderToInsert &wish)
{
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckOrdersOwnership(v);
	if (allowed.Failed()) return allowed;

	const Order order(wish.order);
	// The contents must be sound before the distance is measured, since GetOrderDistance uses the
	// target of a jump as an index.
	const CommandCost sound = CheckContents(v, order);
	if (sound.Failed()) return sound;
	const CommandCost room = CheckRoom(v, wish.place);
	if (room.Failed()) return room;
	const CommandCost near = CheckDistance(v, order, wish.place);
	if (near.Failed()) return near;

	// Without DCF_EXECUTE the command only reports whether the checks pass.
	if (flags & DCF_EXECUTE) Insert(v, order, wish.place);
	return CommandCost();
}
