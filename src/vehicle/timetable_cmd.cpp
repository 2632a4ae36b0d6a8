/**
 * Commands for timetables. Without the setting `timetabling` there are none.
 */
#include "base/date_func.h"
#include "catalogue/texts/error.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "settings/game_settings.h"
#include "vehicle/order_cmd.h"
#include "vehicle/timetable.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "window/window_func.h"

/** Whether the acting company may change a vehicle's timetable; null is refused. */
static CommandCost CheckTimetableOwnership(const Vehicle *v)
{
	// Every command here asks this before it reads the vehicle, so a null one gets no further.
	return _settings_game.order.timetabling ? CheckOrdersOwnership(v) : CMD_ERROR;
}

// Judges only times that differ from the stored ones, so an unchanged time passes for an order of
// any type. A conditional order may get another waiting time, but no other travel time.
static CommandCost CheckTimes(const Order *order, uint16_t wait_time, uint16_t travel_time)
{
	if (wait_time != order->wait_time) {
		if (order->IsType(OT_GOTO_STATION)) {
			const bool passes = (order->GetNonStopType() & ONSF_NO_STOP_AT_DESTINATION) != 0;
			if (passes) return CommandCost(TXT_ERROR_VEHICLE_DOES_NOT_STOP_HERE);
		} else if (!order->IsType(OT_CONDITIONAL)) {
			return CommandCost(TXT_ERROR_WAITING_TIME_STATIONS_ONLY);
		}
	}
	return travel_time != order->travel_time && order->IsType(OT_CONDITIONAL) ? CMD_ERROR : CommandCost();
}

CommandCost CmdChangeTimetable(TileIndex, DoCommandFlag flags, const TimetableChange &wish)
{
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckTimetableOwnership(v);
	if (allowed.Failed()) return allowed;
	const Order *order = v->GetOrder(wish.place);
	if (order == nullptr) return CMD_ERROR;

	// A time that the command doesn't mean is taken from the order itself. It then counts as
	// unchanged in CheckTimes and below, whatever the wish holds for it.
	const uint16_t wait_time = wish.times == TimetableChange::TRAVEL_TIME ? order->wait_time : wish.wait_time;
	const uint16_t travel_time = wish.times == TimetableChange::WAIT_TIME ? order->travel_time : wish.travel_time;
	const CommandCost possible = CheckTimes(order, wait_time, travel_time);
	if (possible.Failed() || !(flags & DCF_EXECUTE)) return possible;

	// One command may change both times. Each real change goes through ChangeTimetable, which
	// keeps the list's duration right and reaches the vehicles that follow this order now.
	if (wait_time != order->wait_time) ChangeTimetable(v, wish.place, wait_time, false);
	if (travel_time != order->travel_time) ChangeTimetable(v, wish.place, travel_time, true);
	return CommandCost();
}

CommandCost CmdSetVehicleOnTime(TileIndex, DoCommandFlag flags, const OneVehicle &wish)
{
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckTimetableOwnership(v);
	if (allowed.Failed() || !(flags & DCF_EXECUTE)) return allowed;
	// Lateness belongs to one vehicle: others with the same orders keep theirs, and a timetable
	// that has begun goes on.
	v->lateness = 0;
	SetWindowDirty(WCL_VEHICLE_TIMETABLE, v->index);
	return CommandCost();
}

CommandCost CmdAutofillTimetable(TileIndex, DoCommandFlag flags, const TimetableAutofill &wish)
{
	constexpr VehicleStateFlags FILLING = VSF_AUTOFILL_TIMETABLE | VSF_AUTOFILL_KEEP_WAIT_TIME;
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckTimetableOwnership(v);
	if (allowed.Failed() || !(flags & DCF_EXECUTE)) return allowed;

	if (wish.fill) {
		v->state_flags |= VSF_AUTOFILL_TIMETABLE;
		if (wish.keep_wait_times) v->state_flags |= VSF_AUTOFILL_KEEP_WAIT_TIME;
		// Measuring waits until the vehicle gets to its first order. The way there is not
		// recorded, as it may have begun anywhere; the first time to be filled in is the stay that
		// follows. Filling ends when the vehicle comes to its first order again.
		v->state_flags &= ~VSF_TIMETABLE_STARTED;
		// A start date left here would make the vehicle early or late at its first order.
		v->timetable_start = 0;
		v->lateness = 0;
	} else {
		v->state_flags &= ~FILLING;
	}
	// Sharers lose their flags also when filling is switched off, so afterwards none of them
	// measures.
	for (Vehicle *u = v->FirstShared(); u != nullptr; u = u->NextShared()) {
		if (u != v) u->state_flags &= ~FILLING; // only one can measure
		SetWindowDirty(WCL_VEHICLE_TIMETABLE, u->index);
	}
	return CommandCost();
}

CommandCost CmdSetTimetableStart(TileIndex, DoCommandFlag flags, const TimetableStart &wish)
{
	constexpr Date END = 1'826'212'866; ///< of the calendar
	constexpr Date FARTHEST = 15 * DAYS_IN_LEAP_YEAR;
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	const CommandCost allowed = CheckTimetableOwnership(v);
	if (allowed.Failed()) return allowed;
	// Comes before the subtractions below, so that these only get a date within the calendar.
	if (wish.date < 0 || wish.date >= END) return CMD_ERROR;
	// On day 10000 with leap years of 366 days, days 9634 to 15490 are accepted.
	if (wish.date - _date > FARTHEST || _date - wish.date > DAYS_IN_LEAP_YEAR) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		// The date takes effect when the vehicle next gets to its first order: StartTimetable
		// turns the distance from the date into lateness, negative if the vehicle comes before it,
		// and then clears the date.
		v->state_flags &= ~VSF_TIMETABLE_STARTED;
		v->timetable_start = wish.date;
		v->lateness = 0;
		SetWindowDirty(WCL_VEHICLE_TIMETABLE, v->index);
	}
	return CommandCost();
}
