/**
 * What the windows with a vehicle's orders and timetable do alike when its list of orders changes.
 */
#pragma once

#include "vehicle/order_type.h"

/** Where a selected order stands after a change; -1 when it is gone. */
constexpr int FollowSelectedOrder(int place, OrderMove change)
{
	if (place == change.from) return change.to == INVALID_VEH_ORDER_ID ? -1 : change.to;
	if (place > change.from) place--;
	return place >= change.to ? place + 1 : place;
}
