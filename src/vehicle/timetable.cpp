/**
 * Timetables while vehicles move: they measure their times, are early or late, and can fill the timetable themselves.
 *
 * Invariant: a list's duration is the sum of all its times, and a vehicle's current order has those of the list's.
 */
#include "vehicle/timetable.h"

#include <algorithm>

#include "base/date_func.h"
#include "settings/game_settings.h"
#include "vehicle/vehicle.h"
#include "window/window.h"
#include "window/window_func.h"

static void SetTimetableWindowsDirty(const Vehicle *v)
{
	if (FindWindowByClass(WCL_VEHICLE_TIMETABLE) == nullptr) return; // thousands may share the orders
	for (v = v->FirstShared(); v != nullptr; v = v->NextShared()) SetWindowDirty(WCL_VEHICLE_TIMETABLE, v->index);
}

void ChangeTimetable(Vehicle *v, VehicleOrderID order_number, uint16_t time, bool is_journey)
{
	const auto field = is_journey ? &Order::travel_time : &Order::wait_time;
	Order *order = v->GetOrder(order_number);
	v->orders->UpdateTimetableDuration(time - order->*field);
	order->*field = time;
	for (Vehicle *u = v->FirstShared(); u != nullptr; u = u->NextShared()) {
		if (u->current_order_index == order_number && u->current_order.Equals(*order)) u->current_order.*field = time;
	}
	SetTimetableWindowsDirty(v);
}

void ForgetTimetable(Vehicle *v)
{
	v->state_flags &= ~(VSF_TIMETABLE_STARTED | VSF_AUTOFILL_TIMETABLE | VSF_AUTOFILL_KEEP_WAIT_TIME);
	v->lateness = 0;
}

/** The vehicle is at its first order: its timetable begins. True when it had not begun before. */
static bool StartTimetable(Vehicle *v)
{
	const bool just_started = (v->state_flags & VSF_TIMETABLE_STARTED) == 0;
	if (v->timetable_start != 0) {
		v->lateness = static_cast<int32_t>((int64_t{_date} - v->timetable_start) * DAY_TICKS + _date_fract);
		v->timetable_start = 0;
	}
	v->state_flags |= VSF_TIMETABLE_STARTED;
	SetWindowDirty(WCL_VEHICLE_TIMETABLE, v->index);
	return just_started;
}

/** Whether the list still holds the order that a vehicle has followed; its player may have changed it on the way. */
static bool IsStillListed(const Vehicle *v, bool travelling)
{
	const Order *order = v->GetOrder(v->current_order_index);
	if (order == nullptr || order->IsType(OT_CONDITIONAL)) return false;
	if (!travelling) return order->IsType(OT_GOTO_STATION) && order->dest == v->current_order.dest;
	const bool any_depot = order->IsType(OT_GOTO_DEPOT) && (order->GetDepotActionType() & ODAF_NEAREST_DEPOT) != 0;
	return any_depot || order->dest == v->current_order.dest;
}

/** Makes a measured time the order's, in whole days. */
static void FillTimetable(Vehicle *v, uint32_t time_taken, bool travelling)
{
	constexpr uint32_t LONGEST = UINT16_MAX / DAY_TICKS * DAY_TICKS;
	if (v->current_order.IsType(OT_CONDITIONAL) || !IsStillListed(v, travelling)) return;
	if (!travelling && time_taken <= v->current_order.wait_time) return;
	const uint32_t time = time_taken >= LONGEST ? LONGEST : (time_taken + DAY_TICKS - 1) / DAY_TICKS * DAY_TICKS;
	ChangeTimetable(v, v->current_order_index, time, travelling);
}

void UpdateVehicleTimetable(Vehicle *v, bool travelling)
{
	const uint32_t timetabled = travelling ? v->current_order.travel_time : v->current_order.wait_time;
	const uint32_t time_taken = v->current_order_time;
	v->current_order_time = 0;
	if (!_settings_game.order.timetabling) return;

	const bool at_first_order = v->current_order_index == 0 && travelling;
	const bool just_started = at_first_order && StartTimetable(v);
	if ((v->state_flags & VSF_TIMETABLE_STARTED) == 0) return;

	if ((v->state_flags & VSF_AUTOFILL_TIMETABLE) != 0) {
		/* Forgotten, so that a shorter stay can be measured. */
		if (travelling && (v->state_flags & VSF_AUTOFILL_KEEP_WAIT_TIME) == 0) v->current_order.wait_time = 0;
		if (just_started) return;
		FillTimetable(v, time_taken, travelling);
		if (at_first_order) v->state_flags &= ~(VSF_AUTOFILL_TIMETABLE | VSF_AUTOFILL_KEEP_WAIT_TIME);
		return;
	}

	if (just_started) return;
	/* Without a time nobody gets late; but a vehicle that is early may use up its time. */
	if (timetabled == 0 && (travelling || v->lateness >= 0)) return;
	v->lateness = static_cast<int32_t>(v->lateness + (time_taken - timetabled));
	SetTimetableWindowsDirty(v);
}
