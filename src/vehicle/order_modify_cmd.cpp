/**
 * Changing what an order says.
 */
#include <algorithm>
#include <span>

#include "command/command_procs.h"
#include "command/command_type.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"

namespace {

/** What can be changed in orders of a kind. */
std::span<const ModifyOrderFlags> GetChangeable(OrderType type)
{
	// The arrays are static because the returned span only points to them and is used after the
	// call.
	static constexpr ModifyOrderFlags DEPOT[] = {MOF_NON_STOP, MOF_DEPOT_ACTION};
	static constexpr ModifyOrderFlags STATION[] = {MOF_NON_STOP, MOF_STOP_LOCATION, MOF_UNLOAD, MOF_LOAD};
	static constexpr ModifyOrderFlags WAYPOINT[] = {MOF_NON_STOP};
	static constexpr ModifyOrderFlags JUMP[] = {
		MOF_COND_VARIABLE, MOF_COND_COMPARATOR, MOF_COND_VALUE, MOF_COND_DESTINATION};
	switch (type) {
		case OT_GOTO_STATION: return STATION;
		case OT_GOTO_DEPOT: return DEPOT;
		case OT_GOTO_WAYPOINT: return WAYPOINT;
		case OT_CONDITIONAL: return JUMP;
		default: return {};
	}
}

/** Whether a jump still makes sense with another comparator or value. */
bool IsSoundWith(Order jump, const OrderChange &wish)
{
	// `jump` is a copy, so the change can be tried out without touching the order in the list. An
	// unconditional jump has no use for a comparator or value, so neither can be changed.
	if (jump.GetConditionVariable() == OCV_UNCONDITIONALLY) return false;
	if (wish.what == MOF_COND_VALUE) jump.SetConditionValue(wish.value);
	if (wish.what == MOF_COND_COMPARATOR) {
		if (wish.value >= OCC_END) return false;
		jump.SetConditionComparator(static_cast<OrderConditionComparator>(wish.value));
	}
	return jump.HasSoundCondition();
}

bool IsPossible(const Vehicle *v, const Order *order, const OrderChange &wish)
{
	const auto changeable = GetChangeable(order->GetType());
	// Refuses what doesn't fit the kind of order, so that the cases below may rely on the fields
	// of that kind.
	if (std::ranges::find(changeable, wish.what) == changeable.end()) return false;

	const uint16_t value = wish.value;
	switch (wish.what) {
		case MOF_NON_STOP:
			return v->IsOnRailsOrRoad() && value <= ONSF_NO_STOP_AT_ANY && value != order->GetNonStopType();
		case MOF_STOP_LOCATION: return v->type == VEH_TRAIN && value < OSL_END;
		case MOF_UNLOAD: return value <= OUF_NO_UNLOAD && value != order->GetUnloadType();
		// 1 is refused here as in IsSoundLoading.
		case MOF_LOAD: return value != 1 && value <= OLF_NO_LOAD && value != order->GetLoadType();
		case MOF_DEPOT_ACTION: return value < DA_END;
		// The range is enough, since SetConditionVariable makes comparator and value fit.
		case MOF_COND_VARIABLE: return value < OCV_END;
		case MOF_COND_COMPARATOR:
		case MOF_COND_VALUE: return IsSoundWith(*order, wish);
		case MOF_COND_DESTINATION: return value < v->GetNumOrders();
		default: return false;
	}
}

void SetDepotAction(Order *order, uint16_t action)
{
	// Both flags are cleared first and at most one is set again, so the order never both services
	// and halts, which CheckDepotOrder would refuse. Other flags, such as that for the nearest
	// depot, stay.
	const OrderDepotTypeFlags type = order->GetDepotOrderType() & ~ODTF_SERVICE;
	const OrderDepotActionFlags actions = order->GetDepotActionType() & ~ODAF_HALT;
	order->SetDepotOrderType(action == DA_SERVICE ? type | ODTF_SERVICE : type);
	order->SetDepotActionType(action == DA_STOP ? actions | ODAF_HALT : actions);
}

/** Another variable keeps comparator and value as far as they make sense for it. */
void SetConditionVariable(Order *order, OrderConditionVariable variable)
{
	order->SetConditionVariable(variable);
	// This relies on the comparators for yes or no coming last in the enumeration, from
	// OCC_IS_TRUE on.
	const bool asks_yes_or_no = order->GetConditionComparator() >= OCC_IS_TRUE;
	switch (variable) {
		case OCV_UNCONDITIONALLY:
			order->SetConditionComparator(OCC_EQUALS);
			order->SetConditionValue(0);
			break;
		case OCV_REQUIRES_SERVICE:
			// Only yes or no can be asked here, so OCC_IS_FALSE is kept and comparisons of numbers
			// give way.
			if (!asks_yes_or_no) order->SetConditionComparator(OCC_IS_TRUE);
			break;
		case OCV_LOAD_PERCENTAGE:
		case OCV_RELIABILITY:
			// Both variables are percentages: a value of 250 becomes 100, while 40 stays. The case
			// then goes on to the comparator, where one for yes or no makes way for equality.
			order->SetConditionValue(std::min<uint16_t>(order->GetConditionValue(), 100));
			[[fallthrough]];
		default:
			if (asks_yes_or_no) order->SetConditionComparator(OCC_EQUALS);
			break;
	}
}

void Change(Order *order, const OrderChange &wish)
{
	switch (wish.what) {
		case MOF_NON_STOP: order->SetNonStopType(static_cast<OrderNonStopFlags>(wish.value)); break;
		case MOF_STOP_LOCATION: order->SetStopLocation(static_cast<OrderStopLocation>(wish.value)); break;
		case MOF_UNLOAD:
			order->SetUnloadType(static_cast<OrderUnloadFlags>(wish.value));
			// Neither unloading nor loading would make the stop pointless, and IsSoundLoading
			// refuses it for new orders. The latest wish wins and the opposite flag is cleared,
			// here and for OLF_NO_LOAD below.
			if (wish.value == OUF_NO_UNLOAD) order->SetLoadType(order->GetLoadType() & ~OLF_NO_LOAD);
			break;
		case MOF_LOAD:
			order->SetLoadType(static_cast<OrderLoadFlags>(wish.value));
			if (wish.value == OLF_NO_LOAD) order->SetUnloadType(order->GetUnloadType() & ~OUF_NO_UNLOAD);
			break;
		case MOF_DEPOT_ACTION: SetDepotAction(order, wish.value); break;
		case MOF_COND_VARIABLE: SetConditionVariable(order, static_cast<OrderConditionVariable>(wish.value)); break;
		case MOF_COND_COMPARATOR:
			order->SetConditionComparator(static_cast<OrderConditionComparator>(wish.value));
			break;
		case MOF_COND_VALUE: order->SetConditionValue(wish.value); break;
		case MOF_COND_DESTINATION: order->SetConditionSkipToOrder(wish.value); break;
		default: break;
	}
}

/** Vehicles that are about to load there, or do so, load as the order says now. */
void TellFollowers(const Vehicle *v, const Order *order, VehicleOrderID place)
{
	for (Vehicle *u = v->FirstShared(); u != nullptr; u = u->NextShared()) {
		Order &current = u->current_order;
		// The current order is a copy of the one in the list, and a vehicle that is loading
		// doesn't ask the list again until it is done, so the load type must be carried over here.
		// Vehicles at other places in the list are left alone.
		if (u->current_order_index != place) continue;
		if (current.IsType(OT_GOTO_STATION) || current.IsType(OT_LOADING)) current.SetLoadType(order->GetLoadType());
	}
}

} // namespace

CommandCost CmdModifyOrder(TileIndex, DoCommandFlag flags, const OrderChange &wish)
{
	const Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckOrdersOwnership(v);
	if (allowed.Failed()) return allowed;
	Order *order = v->GetOrder(wish.place);
	if (order == nullptr || !IsPossible(v, order, wish)) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		// Change comes before TellFollowers, which copies the new load type from the order.
		Change(order, wish);
		DeleteOrderWarnings(v->FirstShared());
		TellFollowers(v, order, wish.place);
		InvalidateSharedOrders(v, VOC_CONTENTS);
	}
	return CommandCost();
}
