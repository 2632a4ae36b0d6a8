/** The order review: players hear of lists that can't work. */
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/news.h"
#include "settings/client_settings.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_stop.h"

namespace {

/** The setting `order_review_system`. */
enum OrderReview : uint8_t {
	REVIEW_NOBODY,
	REVIEW_RUNNING,
	REVIEW_ALL,
};

} // namespace

/** Whether a vehicle speaks today, for all that share its orders. */
static bool IsToBeReviewed(const Vehicle *v)
{
	constexpr int DAYS_BETWEEN_REVIEWS = 20;
	const uint8_t whom = _settings_client.gui.order_review_system;
	if (whom == REVIEW_NOBODY || v->IsCrashed() || (whom == REVIEW_RUNNING && v->IsStopped())) return false;
	return v->FirstShared() == v && v->owner == _local_company && v->day_counter % DAYS_BETWEEN_REVIEWS == 0;
}

/** What is wrong with a vehicle's orders; 0 for nothing. */
static StringID FindProblem(const Vehicle *v)
{
	const Order *first = v->GetOrder(0);
	const Order *last = v->GetOrder(v->GetNumOrders() - 1);
	if (first != last && first->Equals(*last)) return TXT_NEWS_ADVICE_SAME_ORDERS;

	int stations = 0;
	bool all_usable = true;
	for (const Order *order = first; order != nullptr; order = order->next) {
		if (order->IsType(OT_DUMMY)) return TXT_NEWS_ADVICE_VOID_ORDER;
		if (!order->IsType(OT_GOTO_STATION)) continue;
		stations++;
		all_usable &= CanVehicleUseStation(v, Station::Get(order->dest));
	}
	if (!all_usable) return TXT_NEWS_ADVICE_UNUSABLE_STATION;
	return stations < 2 ? TXT_NEWS_ADVICE_TOO_FEW_ORDERS : 0;
}

void CheckOrders(const Vehicle *v)
{
	if (!IsToBeReviewed(v)) return;
	const StringID problem = FindProblem(v);
	if (problem == 0) return;
	SetDParam(0, v->index);
	AddVehicleNewsItem(problem, NEWS_SUB_ADVICE, v->index);
}
