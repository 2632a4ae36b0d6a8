/** How well companies do. */
#include "company/performance.h"

#include <algorithm>
#include <numeric>

#include "base/bitmath_func.h"
#include "base/math_func.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "map/unmovable.h"
#include "station/station.h"
#include "vehicle/air/aircraft.h"
#include "window/window_func.h"

// Turns a company's vehicles, stations, history, cargo and money into raw figures, and those into
// one rating. UpdateCompanyRatingAndValue clears the company's row in this table, fills it through
// the helpers below, then caps and weighs each part. The row keeps the uncapped figures until the
// next rating. CalculateCompanyValue uses the same vehicle walk and the same sum, but leaves the
// row alone.
int32_t _score_part[MAX_COMPANIES][SCORE_END];

namespace {

/** Vehicles younger than this have no full year yet by which to judge them. */
constexpr Date JUDGED_VEHICLE_AGE = 2 * DAYS_IN_YEAR;
/** Stations that were served at most so many rating periods ago count. */
constexpr uint8_t SERVED_LATELY = 20;
constexpr int RATED_QUARTERS = 12;
constexpr int QUARTERS_IN_YEAR = 4;
constexpr int LOAN_OF_NO_MERIT = 250'000;

/** What one walk over all vehicles tells of a company's. */
struct Fleet {
	int32_t with_profit = 0;
	const Vehicle *worst = nullptr; ///< of those that are old enough
	Money value = 0;

	/** 0 also when the worst vehicle makes a loss, or none is old enough. */
	int32_t GetLowestProfit() const
	{
		return this->worst == nullptr ? 0 : std::max(ClampToI32(this->worst->GetDisplayProfitLastYear()), 0);
	}
};

Fleet LookAtFleet(const Company *c)
{
	Fleet fleet;
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->owner != c->index || v->type >= VEH_COMPANY_END) continue;
		const bool has_value = v->type != VEH_AIRCRAFT || v->subtype <= AIR_AEROPLANE; // shadows and rotors have none
		// One and a half times the value, rounded down: 1,000 counts as 1,500, and 5 as 7.
		if (has_value) fleet.value += v->value * 3 >> 1;
		// The value was added before this test, so parts that are no primary vehicle count there,
		// but not for profit.
		if (!v->IsPrimaryVehicle()) continue;
		fleet.with_profit += v->profit_last_year > 0;
		if (v->age <= JUDGED_VEHICLE_AGE) continue;
		if (fleet.worst == nullptr || v->profit_last_year < fleet.worst->profit_last_year) fleet.worst = v;
	}
	return fleet;
}

int32_t CountStationParts(const Company *c, bool only_served)
{
	int32_t count = 0;
	for (const Station *st : Station::Iterate()) {
		if (st->owner != c->index) continue;
		const bool served = st->time_since_load <= SERVED_LATELY || st->time_since_unload <= SERVED_LATELY;
		// Adds one for each facility bit, so a station with three facilities counts as 3.
		if (served || !only_served) count += CountBits(st->facilities);
	}
	return count;
}

/** What the company did in its last quarters. */
void MeasureHistory(const Company *c, int32_t *parts)
{
	const auto newest = c->history.begin();
	const auto rated_end = newest + std::min<int>(c->history_count, RATED_QUARTERS);
	// Without history the three parts stay at the 0 that the caller put there; the search below
	// would have no element to point to.
	if (newest == rated_end) return;

	// Expenses are added, which counts on their being negative: 80,000 and -30,000 make 50,000.
	const auto result = [](const EconomyQuarter &quarter) { return quarter.income + quarter.expenses; };
	const auto [lowest, highest] = std::minmax_element(
		newest, rated_end, [&](const EconomyQuarter &a, const EconomyQuarter &b) { return result(a) < result(b); });
	parts[SCORE_MIN_INCOME] = std::max(ClampToI32(result(*lowest)), 0);
	parts[SCORE_MAX_INCOME] = ClampToI32(result(*highest));

	const auto year_end = newest + std::min<int>(c->history_count, QUARTERS_IN_YEAR);
	parts[SCORE_DELIVERED] = std::accumulate(
		newest, year_end, 0, [](int32_t sum, const EconomyQuarter &quarter) { return sum + quarter.delivered_cargo; });
}

Money GetValue(const Company *c, const Fleet &fleet, bool including_loan)
{
	constexpr int STATION_PART_VALUE = 25;
	Money value = _price[BPR_STATION_VALUE] * CountStationParts(c, false) * STATION_PART_VALUE + fleet.value;
	if (including_loan) value -= c->loan;
	value += c->money;
	// With assets of 200,000, a loan of 300,000 and 50,000 in cash the sum is -50,000, and the
	// result 1.
	return std::max<Money>(value, 1);
}

} // namespace

Money CalculateCompanyValue(const Company *c, bool including_loan)
{
	return GetValue(c, LookAtFleet(c), including_loan);
}

int UpdateCompanyRatingAndValue(Company *c, bool update)
{
	int32_t *parts = _score_part[c->index];
	std::fill_n(parts, SCORE_END, 0);

	// Serves both the rating and the value below, so the vehicles are walked only once.
	const Fleet fleet = LookAtFleet(c);
	parts[SCORE_VEHICLES] = fleet.with_profit;
	parts[SCORE_STATIONS] = CountStationParts(c, true);
	parts[SCORE_MIN_PROFIT] = fleet.GetLowestProfit();
	MeasureHistory(c, parts);
	parts[SCORE_CARGO] = CountBits(c->cargo_types);
	parts[SCORE_MONEY] = std::max(ClampToI32(c->money), 0);
	// A loan of 100,000 leaves 150,000, worth 30 of 50 points. A loan above the limit makes this
	// negative, which the sum below counts as 0.
	parts[SCORE_LOAN] = ClampToI32(Money(LOAN_OF_NO_MERIT) - c->loan);

	int total = 0;
	// Has to stop before SCORE_TOTAL, whose `needed` is 0 and would be divided by.
	for (int i = 0; i < SCORE_TOTAL; i++) {
		const ScoreInfo &info = _score_info[i];
		// Each part is rounded down by itself: 60 vehicles of the 120 needed give 60 * 100 / 120 =
		// 50.
		total += static_cast<int>(int64_t{Clamp(parts[i], 0, info.needed)} * info.score / info.needed);
	}
	parts[SCORE_TOTAL] = total;

	if (update) {
		// Cleared only after the cargo types were counted above, so that the next quarter starts
		// with none.
		c->cargo_types = 0;
		c->history[0].performance = total;
		UpdateCompanyHQ(c, static_cast<unsigned>(total));
		c->history[0].company_value = GetValue(c, fleet, true);
	}
	SetWindowDirty(WCL_PERFORMANCE_DETAIL, 0);
	return total;
}
