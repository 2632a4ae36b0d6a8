/**
 * What a vehicle that is sold leaves to the next one built in its depot.
 *
 * Everything comes back by commands, so that all players of a network game see it.
 */
#include "command/command_func.h"
#include "command/rename.h"
#include "settings/game_settings.h"
#include "vehicle/group_cmd.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"

BackuppedOrders _backup_orders_data;
TileIndex _backup_orders_tile = 0;

/** Remembers the orders, or who else has them. */
static void BackupOrderList(const Vehicle *v, BackuppedOrders *backup)
{
	backup->clone = INVALID_VEHICLE;
	if (v->IsOrderListShared()) {
		const Vehicle *first = v->FirstShared();
		backup->clone = (first == v ? v->NextShared() : first)->index;
		return;
	}
	for (const Order *order = v->GetOrder(0); order != nullptr; order = order->next) {
		backup->order.push_back(*order);
		backup->order.back().next = nullptr;
	}
}

void BackupVehicleOrders(const Vehicle *v, BackuppedOrders *backup)
{
	*backup = {};
	backup->type = v->type;
	backup->orderindex = v->current_order_index;
	backup->group = v->group;
	backup->service_interval = v->service_interval;
	backup->name = v->name;
	BackupOrderList(v, backup);
}

void KeepBackuppedOrdersOf(const Vehicle *v)
{
	if (_backup_orders_data.clone == v->index) BackupOrderList(v, &_backup_orders_data);
}

/** Gives a command that may rely on one that is still on its way to the server. */
template <class Record>
static bool Give(const Record &what, Command<Record> cmd)
{
	return DoCommandP(0, what, cmd | CMDW_NO_TEST_IN_NETWORK).Succeeded();
}

/** Whether the new vehicle can have an order: its destination may have gone, or the vehicle can't go there. */
static bool CanFollow(VehicleID vehicle, Order order)
{
	if (order.IsType(OT_CONDITIONAL)) order.SetConditionSkipToOrder(0);
	return DoCommand(0, OrderToInsert{vehicle, 0, order.Pack()}, DCF_NONE, CMD_INSERT_ORDER).Succeeded();
}

/** Leaves out orders that the vehicle can't have; jumps, and its place in the list, lead to the next one then. */
static BackuppedOrders GetPossibleOrders(VehicleID vehicle, const BackuppedOrders &backup)
{
	BackuppedOrders possible;
	std::vector<VehicleOrderID> places; // of all orders among the possible ones
	for (const Order &order : backup.order) {
		places.push_back(static_cast<VehicleOrderID>(possible.order.size()));
		if (CanFollow(vehicle, order)) possible.order.push_back(order);
	}

	const auto find_place = [&](VehicleOrderID before) {
		const VehicleOrderID place = before < places.size() ? places[before] : VehicleOrderID{0};
		return place < possible.order.size() ? place : VehicleOrderID{0};
	};
	possible.orderindex = find_place(backup.orderindex);
	for (Order &order : possible.order) {
		if (order.IsType(OT_CONDITIONAL)) order.SetConditionSkipToOrder(find_place(order.GetConditionSkipToOrder()));
	}
	return possible;
}

/** The order with its times and its refit; jumps lead to the first order until all are there. */
static bool RestoreOrder(VehicleID vehicle, VehicleOrderID place, Order order)
{
	if (order.IsType(OT_CONDITIONAL)) order.SetConditionSkipToOrder(0);
	if (!Give(OrderToInsert{vehicle, place, order.Pack()}, CMD_INSERT_ORDER)) return false;
	const OrderRefit refit{vehicle, place, order.refit_cargo, order.refit_subtype};
	if (order.IsRefit() && !Give(refit, CMD_ORDER_REFIT)) return false;
	if (!_settings_game.order.timetabling) return true;
	const TimetableChange times{
		.vehicle = vehicle, .place = place, .wait_time = order.wait_time, .travel_time = order.travel_time};
	return Give(times, CMD_CHANGE_TIMETABLE);
}

/** Ends with the first order that is refused. */
static void RestoreOrders(VehicleID vehicle, const std::vector<Order> &orders)
{
	VehicleOrderID place = 0;
	for (const Order &order : orders) {
		if (!RestoreOrder(vehicle, place++, order)) return;
	}
	place = 0;
	for (const Order &order : orders) {
		const OrderChange target{vehicle, place++, MOF_COND_DESTINATION, order.GetConditionSkipToOrder()};
		if (order.IsType(OT_CONDITIONAL) && !Give(target, CMD_MODIFY_ORDER)) return;
	}
}

void RestoreVehicleOrders(const Vehicle *v, const BackuppedOrders *backup)
{
	if (!backup->name.empty()) DoCommandP(0, NewName{v->index, backup->name}, CMD_RENAME_VEHICLE);
	VehicleOrderID place = backup->orderindex;
	if (backup->clone == INVALID_VEHICLE) {
		const BackuppedOrders possible = GetPossibleOrders(v->index, *backup);
		RestoreOrders(v->index, possible.order);
		place = possible.orderindex;
	} else {
		DoCommandP(0, OrdersToClone{v->index, backup->clone, CO_SHARE}, CMD_CLONE_ORDER);
	}
	const OrderIndexToRestore index{v->index, place, backup->service_interval};
	DoCommandP(0, index, CMD_RESTORE_ORDER_INDEX);
	DoCommandP(0, VehicleToGroup{backup->group, v->index}, CMD_ADD_VEHICLE_GROUP);
}
