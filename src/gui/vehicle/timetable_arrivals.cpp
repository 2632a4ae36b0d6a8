/*
 * Forecasts when a vehicle reaches and leaves the stop of each order, in ticks since today began.
 * ForecastArrivals makes a table with one entry per order, and FillTable walks from the current
 * order through the list and round to where it began, adding travel and wait times until one isn't
 * known. Entries after that point stay empty.
 */
#include "gui/vehicle/timetable_arrivals.h"

#include "base/date_func.h"
#include "vehicle/order.h"
#include "vehicle/vehicle.h"

namespace {

bool IsTravelKnown(const Order *order) { return !order->IsType(OT_CONDITIONAL) && order->travel_time != 0; }

bool IsWaitKnown(const Order *order)
{
	if (order->IsType(OT_CONDITIONAL)) return false;
	const bool stops = order->IsType(OT_GOTO_STATION) && (order->GetNonStopType() & ONSF_NO_STOP_AT_DESTINATION) == 0;
	return !stops || order->wait_time != 0;
}

/** Goes round the orders once, up to the first time that isn't known. */
void FillTable(const Vehicle *v, int start, bool travelling, std::vector<StopTimes> &stops)
{
	// Ticks already spent on the current order count back: at _date_fract 30 with 50 spent, the
	// sum starts at -20.
	int64_t now = int64_t{_date_fract} - v->current_order_time;
	const Order *const first = v->GetOrder(start);
	const Order *order = first;
	int place = start;
	do {
		if (order != first || travelling) {
			if (!IsTravelKnown(order)) return;
			now += order->travel_time;
			stops[place].arrival = now;
		}
		if (!IsWaitKnown(order)) return;
		now += order->wait_time;
		stops[place].departure = now;

		order = order->next;
		place++;
		if (order == nullptr) {
			order = v->GetOrder(0);
			place = 0;
		}
	} while (order != first);

	// The loop left this arrival out, as the vehicle is already there; its next one comes after a
	// full round.
	if (!travelling && IsTravelKnown(first)) stops[start].arrival = now + first->travel_time;
}

} // namespace

ArrivalForecast ForecastArrivals(const Vehicle *v)
{
	ArrivalForecast forecast;
	const int count = v->GetNumOrders();
	if (count < 2 || v->orders->timetable_duration <= 0 || (v->state_flags & VSF_TIMETABLE_STARTED) == 0) {
		return forecast;
	}

	const int start = v->current_order_index % count;
	const bool travelling =
		!v->current_order.IsType(OT_LOADING) || v->current_order.GetNonStopType() == ONSF_STOP_EVERYWHERE;
	forecast.stops.resize(count);
	FillTable(v, start, travelling, forecast.stops);
	if (travelling && v->lateness < 0) forecast.early_stop = start;
	return forecast;
}
