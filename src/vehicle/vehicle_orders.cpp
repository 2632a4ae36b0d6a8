/**
 * Vehicles and the lists they follow: giving them up, losing destinations, and telling the windows.
 */
#include "base/math_func.h"
#include "catalogue/texts/news.h"
#include "command/news.h"
#include "company/company_base.h"
#include "vehicle/order.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

void InitializeOrders()
{
	_order_pool.CleanPool();
	_orderlist_pool.CleanPool();
	_backup_orders_tile = 0;
}

void InvalidateVehicleOrder(const Vehicle *v, int data)
{
	SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
	/* Their lists show which order they follow. */
	if (v->type == VEH_SHIP || v->type == VEH_AIRCRAFT) SetWindowClassesDirty(GetWindowClassForVehicleType(v->type));
	for (WindowClass cls : {WCL_VEHICLE_ORDERS, WCL_VEHICLE_TIMETABLE, WCL_VEHICLE_REFIT}) {
		if (data == VOC_VEHICLE_REPLACED) {
			SetWindowDirty(cls, v->index);
		} else {
			InvalidateWindowData(cls, v->index, data);
		}
	}
}

void Vehicle::IncrementOrderIndex()
{
	this->current_order_index =
		this->current_order_index + 1 < this->GetNumOrders() ? this->current_order_index + 1 : 0;
	InvalidateVehicleOrder(this, VOC_VEHICLE_REPLACED);
}

void DeleteOrderWarnings(const Vehicle *v)
{
	for (StringID text : {TXT_NEWS_ADVICE_TOO_FEW_ORDERS, TXT_NEWS_ADVICE_VOID_ORDER, TXT_NEWS_ADVICE_SAME_ORDERS,
			 TXT_NEWS_ADVICE_UNUSABLE_STATION}) {
		DeleteVehicleNews(v->index, text);
	}
}

void DeleteVehicleOrders(Vehicle *v, bool keep_orderlist)
{
	DeleteOrderWarnings(v);
	KeepBackuppedOrdersOf(v);
	if (v->orders == nullptr) return;

	if (v->IsOrderListShared()) {
		v->RemoveFromShared();
		v->orders = nullptr;
	} else {
		v->orders->FreeChain(keep_orderlist);
		if (!keep_orderlist) v->orders = nullptr;
	}
}

/** Whether the order of a vehicle of some type leads to a destination; an aircraft's depot is a station. */
static bool LeadsTo(VehicleType vehicle, const Order &order, OrderType type, DestinationID destination)
{
	const bool is_hangar = vehicle == VEH_AIRCRAFT && order.IsType(OT_GOTO_DEPOT);
	return (is_hangar ? OT_GOTO_STATION : order.GetType()) == type && order.dest == destination;
}

/** The same for an order of a list, whose nearest depot is looked for each time. */
static bool ListedOrderLeadsTo(VehicleType vehicle, const Order &order, OrderType type, DestinationID destination)
{
	if (order.IsType(OT_GOTO_DEPOT) && (order.GetDepotActionType() & ODAF_NEAREST_DEPOT) != 0) return false;
	return LeadsTo(vehicle, order, type, destination);
}

static void RemoveFromList(const Vehicle *v, OrderType type, DestinationID destination)
{
	int place = -1;
	for (Order *order = v->GetOrder(0); order != nullptr; order = order->next) {
		place++;
		if (!ListedOrderLeadsTo(v->type, *order, type, destination)) continue;

		order->MakeDummy();
		const VehicleOrderID id = place;
		for (const Vehicle *u = v->FirstShared(); u != nullptr; u = u->NextShared()) {
			/* It goes and comes back, so that windows keep what the player has chosen. */
			InvalidateVehicleOrder(u, OrderMove{id, INVALID_VEH_ORDER_ID}.Pack());
			InvalidateVehicleOrder(u, OrderMove{INVALID_VEH_ORDER_ID, id}.Pack());
		}
	}
}

void RemoveOrderFromAllVehicles(OrderType type, DestinationID destination)
{
	for (Vehicle *v : Vehicle::Iterate()) {
		if (LeadsTo(v->type, v->current_order, type, destination)) {
			v->current_order.MakeDummy();
			SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
		}
		RemoveFromList(v, type, destination);
	}
	for (Order &order : _backup_orders_data.order) {
		if (ListedOrderLeadsTo(_backup_orders_data.type, order, type, destination)) order.MakeDummy();
	}
}

bool VehicleHasDepotOrders(const Vehicle *v)
{
	for (const Order *order = v->GetOrder(0); order != nullptr; order = order->next) {
		if (order->IsType(OT_GOTO_DEPOT)) return true;
	}
	return false;
}

uint16_t GetServiceIntervalClamped(unsigned interval, CompanyID company)
{
	if (Company::Get(company)->settings.vehicle.servint_ispercent) return Clamp(interval, 5u, 90u);
	return Clamp(interval, 30u, 800u);
}
