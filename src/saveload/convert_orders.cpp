/**
 * Orders of old savegames: their lists, what their bits meant, and where they lead.
 */
#include "saveload/check.h"
#include "saveload/convert.h"
#include "saveload/old_orders.h"
#include "settings/client_settings.h"
#include "vehicle/road/roadveh.h"

/* Lists. */

/** Which orders follow another one: no list begins with them. */
static std::vector<bool> FindFollowers()
{
	std::vector<bool> is_next(Order::GetPoolSize());
	for (const Order *order : Order::Iterate()) {
		if (order->next != nullptr) is_next[order->next->index] = true;
	}
	return is_next;
}

void MakeOrderLists(const SavegameVersion &from)
{
	const std::vector<bool> is_next = FindFollowers();
	std::vector<OrderList *> lists(Order::GetPoolSize());
	for (Vehicle *v : Vehicle::Iterate()) {
		Order *first = OldFirstOrder(v);
		if (first == nullptr) continue;
		Require(!is_next[first->index], "Invalid list of orders");
		OrderList *&list = lists[first->index];
		if (list == nullptr) {
			list = v->orders = OrderList::Create(first, v);
		} else if (from.IsOlderThan(5, 2)) {
			v->AddToShared(list->first_shared);
		} else {
			v->orders = list;
		}
	}
	ForgetOldFirstOrders();

	/* Some share that they have none. */
	for (Vehicle *v : Vehicle::Iterate()) {
		const bool is_first = v->previous == nullptr && v->previous_shared == nullptr;
		if (!is_first || v->orders != nullptr || v->next_shared == nullptr) continue;
		OrderList *list = OrderList::Create(nullptr, v);
		for (Vehicle *u = v; u != nullptr; u = u->next_shared) u->orders = list;
	}
}

/* Flags. */

/** Whether vehicles pass the stations on their way was once a choice of the player, not of his orders. */
static OrderNonStopFlags ConvertNonStop(bool is_non_stop, const SavegameVersion &from)
{
	const GUISettings &gui = _settings_client.gui;
	const bool passes = from.IsOlderThan(22) ? gui.new_nonstop : gui.sg_new_nonstop;
	if (!passes) return is_non_stop ? ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS : ONSF_STOP_EVERYWHERE;
	return is_non_stop ? ONSF_NO_STOP_AT_ANY : ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS;
}

/** How to load and unload at a station. */
static void ConvertLoading(Order &order, uint8_t old)
{
	enum : uint8_t { TRANSFER = 0x01, UNLOAD = 0x02, FULL_LOAD = 0x04 };
	if ((old & UNLOAD) != 0) {
		order.SetUnloadType(OUF_UNLOAD);
		order.SetLoadType(OLF_NO_LOAD);
	} else if ((old & FULL_LOAD) != 0) {
		order.SetLoadType(_settings_client.gui.sg_full_load_any ? OLF_FULL_LOAD_ANY : OLF_FULL_LOAD);
	}
	if ((old & TRANSFER) != 0) order.SetUnloadType(OUF_TRANSFER);
}

static void ConvertFromOldSavegame(Order &order, const SavegameVersion &from)
{
	constexpr uint8_t NON_STOP = 0x08;
	/** By bits 1 and 2 of the old flags. */
	constexpr uint8_t DEPOT_FLAGS[] = {
		ODTF_MANUAL, ODTF_PART_OF_ORDERS, ODAF_HALT << 4, ODTF_PART_OF_ORDERS | ODTF_SERVICE};

	const uint8_t old = order.flags;
	order.flags = 0;
	order.SetNonStopType(ConvertNonStop((old & NON_STOP) != 0, from));
	switch (order.GetType()) {
		case OT_GOTO_DEPOT: order.flags = DEPOT_FLAGS[GB(old, 1, 2)]; break;
		case OT_GOTO_STATION: order.SetStopLocation(OSL_PLATFORM_FAR_END); [[fallthrough]];
		case OT_LOADING: ConvertLoading(order, old); break;
		default: break;
	}
}

void ConvertOrders(const SavegameVersion &from)
{
	for (Order *order : Order::Iterate()) ConvertFromOldSavegame(*order, from);
	for (OrderList *list : OrderList::Iterate()) {
		if (list->first != nullptr && list->first->IsType(OT_NOTHING)) list->FreeChain(true);
	}
	for (Vehicle *v : Vehicle::Iterate()) {
		ConvertFromOldSavegame(v->current_order, from);
		const RoadVehicle *rv = RoadVehicle::From(v);
		if (rv == nullptr || !rv->IsPrimaryVehicle() || rv->FirstShared() != rv) continue;
		for (Order *order = v->GetOrder(0); order != nullptr; order = order->next) {
			order->SetNonStopType(ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS);
		}
	}
}

/** One version allowed to unload and to transfer, which was a transfer. Depot orders have other bits there. */
void ConvertTransfer(Order *order)
{
	constexpr int BOTH = OUF_UNLOAD | OUF_TRANSFER;
	const bool can_unload = order->IsType(OT_GOTO_STATION) || order->IsType(OT_LOADING);
	if (!can_unload || (order->GetUnloadType() & BOTH) != BOTH) return;
	order->SetUnloadType(OUF_TRANSFER);
	order->SetLoadType(OLF_NO_LOAD);
}

void ConvertCurrentTransfer(Vehicle *v) { ConvertTransfer(&v->current_order); }

void StopAtFarEnd(Order *order)
{
	if (order->IsType(OT_GOTO_STATION)) order->SetStopLocation(OSL_PLATFORM_FAR_END);
}

/* Destinations. */

/** Orders outlived the places that they led to. */
void DropLostOrders(Vehicle *v)
{
	for (Order *order = v->GetOrder(0); order != nullptr; order = order->next) {
		if (!IsSoundInList(v, *order)) order->MakeDummy();
	}
}
