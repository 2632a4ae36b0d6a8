/**
 * What a vehicle that is sold leaves to the next one built in its depot.
 *
 * Everything comes back by commands, so that all players of a network game see it.
 */
#include "command/command_func.h"
#include "command/rename.h"
#include "settings/settings_type.h"
#include "vehicle/group.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"

BackuppedOrders _backup_orders_data;
TileIndex _backup_orders_tile = 0;

void BackupVehicleOrders(const Vehicle *v, BackuppedOrders *backup)
{
	*backup = {};
	backup->orderindex = v->current_order_index;
	backup->group = v->group;
	backup->service_interval = v->service_interval;
	backup->name = v->name;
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

/** Gives a command that may rely on one that is still on its way to the server. */
static bool Give(CommandParameters parameters, uint32_t cmd, const char *text = nullptr)
{
	return DoCommandP(0, parameters, cmd | CMDW_NO_TEST_IN_NETWORK, nullptr, text).Succeeded();
}

/** The order with its times; jumps lead to the first order until all are there. */
static bool RestoreOrder(VehicleID vehicle, VehicleOrderID place, Order order)
{
	if (order.IsType(OT_CONDITIONAL)) order.SetConditionSkipToOrder(0);
	if (!Give(OrderToInsert{vehicle, place, order.Pack()}.Pack(), CMD_INSERT_ORDER)) return false;
	if (!_settings_game.order.timetabling) return true;
	const TimetableChange times{
		.vehicle = vehicle, .place = place, .wait_time = order.wait_time, .travel_time = order.travel_time};
	return Give(times.Pack(), CMD_CHANGE_TIMETABLE);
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
		if (order.IsType(OT_CONDITIONAL) && !Give(target.Pack(), CMD_MODIFY_ORDER)) return;
	}
}

void RestoreVehicleOrders(const Vehicle *v, const BackuppedOrders *backup)
{
	if (!backup->name.empty()) DoCommandP(0, NewName{v->index, backup->name}, CMD_RENAME_VEHICLE);
	if (backup->clone == INVALID_VEHICLE) {
		RestoreOrders(v->index, backup->order);
	} else {
		DoCommandP(0, OrdersToClone{v->index, backup->clone, CO_SHARE}.Pack(), CMD_CLONE_ORDER);
	}
	const OrderIndexToRestore index{v->index, backup->orderindex, backup->service_interval};
	DoCommandP(0, index.Pack(), CMD_RESTORE_ORDER_INDEX);
	DoCommandP(0, VehicleToGroup{backup->group, v->index}.Pack(), CMD_ADD_VEHICLE_GROUP);
}
