/**
 * The stations' work of each tick: they rate how well their cargo is served, and what nobody fetches goes away.
 *
 * Each station counts for itself, so that the work is spread. Random numbers are drawn only where cargo may be lost.
 */
#include <algorithm>
#include <climits>

#include "base/date_func.h"
#include "base/math_func.h"
#include "base/random_func.h"
#include "cargo/cargotype.h"
#include "company/company_base.h"
#include "newgrf/infrastructure.h"
#include "newgrf/station_spec.h"
#include "settings/game_mode.h"
#include "station/station.h"
#include "station/station_func.h"
#include "town/town.h"
#include "vehicle/vehicle_type.h"
#include "window/window_func.h"
#include "window/window_type.h"

namespace {

constexpr uint8_t RATING_PERIOD = 185;      // ticks
constexpr unsigned ACCEPTANCE_PERIOD = 250; // ticks
constexpr uint8_t PERIODS_WITHOUT_PARTS = 8;

/** Points for a value up to a limit. */
struct RatingStep {
	// Inclusive; the steps of a table must rise, as the first that fits is taken.
	unsigned up_to;
	int points;
};

// Seven periods since the last pickup miss the limits 3 and 6 and give the 50 points of 12. Past
// the last step there are none, which is why the table for waiting cargo ends with UINT_MAX to
// keep its penalty.
template <size_t N>
int GetPoints(const RatingStep (&steps)[N], unsigned value)
{
	for (const RatingStep &step : steps) {
		if (value <= step.up_to) return step.points;
	}
	return 0;
}

constexpr RatingStep POINTS_FOR_PICKUP[] = {{3, 130}, {6, 95}, {12, 50}, {21, 25}};
constexpr RatingStep POINTS_FOR_WAITING[] = {{100, 40}, {300, 30}, {600, 10}, {1000, 0}, {1500, -35}, {UINT_MAX, -90}};
constexpr RatingStep POINTS_FOR_AGE[] = {{0, 33}, {1, 20}, {2, 10}};

// A train of speed 125 that came 5 periods ago, with 80 units waiting, gives 40 / 4 + 95 + 40 =
// 145. `days_since_pickup` counts rating periods, not days; for ships 12 of them count as 3.
int GetBuiltInRating(const Station *st, const GoodsEntry &goods)
{
	constexpr int SLOW = 85;
	constexpr unsigned SHIPS_MAY_TAKE = 4; // times as long
	const bool by_ship = st->last_vehicle_type == VEH_SHIP;
	const unsigned periods = goods.days_since_pickup / (by_ship ? SHIPS_MAY_TAKE : 1);
	return std::max(goods.last_speed - SLOW, 0) / 4 + GetPoints(POINTS_FOR_PICKUP, periods) +
		   GetPoints(POINTS_FOR_WAITING, goods.cargo.Count());
}

/** False when the cargo's add-on has no opinion. */
bool GetAddOnRating(const Station *st, const GoodsEntry &goods, const CargoSpec *cs, int *rating)
{
	constexpr unsigned FIRST_VEHICLE_FEATURE = 0x10;
	const uint8_t last_type = st->last_vehicle_type;
	const uint32_t kind = last_type == 255 ? 0 : last_type + FIRST_VEHICLE_FEATURE;
	const uint32_t speed = goods.last_speed == 0 ? 0xFF : goods.last_speed;
	// Limited to 16 bits, or it would run into the speed, which is packed above it from bit 24.
	const uint32_t waiting = std::min(goods.cargo.Count(), 0xFFFFu);
	const std::optional<uint16_t> answer = GetCargoCallback(
		CBID_CARGO_STATION_RATING_CALC, kind, goods.days_since_pickup | waiting << 8 | speed << 24, cs);
	// `rating` stays unset here, so the caller must use its own. An answer is a signed number of
	// 15 bits: 0x7FFF gives 0x3FFF - 0x4000 = -1.
	if (!answer.has_value()) return false;
	*rating = GB(*answer, 0, 14) - (HasBit(*answer, 14) ? 0x4000 : 0);
	return true;
}

bool HasStatue(const Station *st)
{
	// The owner must be a real company before its number may pick a bit.
	return Company::IsValidID(st->owner) && HasBit(st->town->statue_companies, st->owner);
}

/** The rating follows the service slowly. */
void UpdateRating(const Station *st, GoodsEntry &goods, const CargoSpec *cs)
{
	// Statue and vehicle age count on top of an add-on's rating as well as the built-in one.
	constexpr int POINTS_FOR_STATUE = 26;
	constexpr int MAX_STEP = 2;
	int target;
	if (!GetAddOnRating(st, goods, cs, &target)) target = GetBuiltInRating(st, goods);
	if (HasStatue(st)) target += POINTS_FOR_STATUE;
	target += GetPoints(POINTS_FOR_AGE, goods.last_age);
	// The target is limited first, so the step cannot carry the rating out of its range: from 254
	// towards 300 it goes up by 1 to 255.
	goods.rating += Clamp(Clamp(target, 0, 255) - goods.rating, -MAX_STEP, MAX_STEP);
}

/** How much still waits after some was stolen, went bad or was carried away by others. */
unsigned GetRemainingCargo(uint8_t rating, unsigned waiting)
{
	constexpr uint8_t BAD = 64;
	constexpr uint8_t MIDDLING = 127;
	constexpr unsigned SOME = 200;
	constexpr unsigned MUCH = 400;
	constexpr unsigned TOO_MUCH = 4096;
	constexpr unsigned MAX_WAITING = 32768;
	// Takes 1 to 8 units, or 1 to 32 from 400 on; with at least 200 waiting this cannot fall below
	// zero.
	if (rating <= BAD && waiting >= SOME) {
		const uint32_t r = Random();
		waiting -= GB(r, 0, waiting < MUCH ? 3 : 5) + 1;
	}
	if (rating <= MIDDLING && waiting != 0) {
		const uint32_t r = Random();
		// The worse the rating, the likelier: at 100, 28 of the 128 values take 1 to 4 units, at
		// 127 a single one.
		if (GB(r, 0, 7) >= rating) waiting -= std::min(waiting, GB(r, 8, 2) + 1);
	}
	// Of 8192 units, a 64th of the 4096 too many goes, which leaves 8128.
	if (waiting > TOO_MUCH) waiting = std::min(waiting - (waiting - TOO_MUCH) / 64, MAX_WAITING);
	return waiting;
}

/** A rating that was bad is forgotten while nobody brings the cargo here. */
void RecoverRating(GoodsEntry &goods)
{
	if (goods.rating < INITIAL_STATION_RATING) goods.rating++;
}

// Stops at 255; starting again from 0 would look like a visit just now.
void CountUp(uint8_t &periods)
{
	if (periods != 255) periods++;
}

void UpdateStationRating(Station *st)
{
	CountUp(st->time_since_load);
	CountUp(st->time_since_unload);

	bool cargo_lost = false;
	for (CargoID cargo : SetBits(_cargo_mask)) {
		GoodsEntry &goods = st->goods[cargo];
		// Cargo without supply neither ages nor gets lost here, its rating only recovers.
		if (!goods.IsSupplied()) {
			RecoverRating(goods);
			continue;
		}
		CountUp(goods.days_since_pickup);
		UpdateRating(st, goods, CargoSpec::Get(cargo));

		const unsigned remaining = GetRemainingCargo(goods.rating, goods.cargo.Count());
		if (remaining == goods.cargo.Count()) continue;
		goods.cargo.Truncate(remaining);
		cargo_lost = true;
	}

	// Lost cargo changes the list of what waits, so the whole window is drawn again, otherwise
	// just the ratings.
	if (cargo_lost) {
		SetWindowDirty(WCL_STATION_VIEW, st->index);
	} else {
		SetWindowWidgetDirty(WCL_STATION_VIEW, st->index, SVW_ACCEPTANCE_OR_RATINGS);
	}
}

// While a station has parts, `delete_counter` runs from 0 to 184 and starts over, and the rating
// is due at each 0. Waypoints have no ratings and leave here.
void CountRatingPeriod(BaseStation *base)
{
	Station *const st = Station::From(base);
	if (st == nullptr || !st->IsInUse()) return;
	st->delete_counter = st->delete_counter + 1 < RATING_PERIOD ? st->delete_counter + 1 : 0;
	if (st->delete_counter == 0) UpdateStationRating(st);
}

/** Looks around; a station that had no parts for long is forgotten. */
void PassAcceptancePeriod(BaseStation *base)
{
	// Without parts the same counter takes one step per pass instead; from 0 that makes 8 * 250 =
	// 2000 ticks. After Destroy the object must not be touched.
	if (!base->IsInUse() && ++base->delete_counter >= PERIODS_WITHOUT_PARTS) {
		base->Destroy();
		return;
	}
	Station *const st = Station::From(base);
	if (st != nullptr) UpdateStationAcceptance(st, true);
	StationAnimationTrigger(base, base->sign_tile, STAT_ANIM_250_TICKS);
}

} // namespace

void OnTick_Station()
{
	if (_game_mode == GM_EDITOR) return;
	for (BaseStation *base : BaseStation::Iterate()) {
		CountRatingPeriod(base);
		// The index shifts each station's turn: number 3 has it at tick 247, number 4 at 246. This
		// comes last because the station may be gone afterwards.
		if ((base->index + _tick_counter) % ACCEPTANCE_PERIOD == 0) PassAcceptancePeriod(base);
	}
}

void StationMonthlyLoop() {}

// Measures from the sign, not from the parts. `amount` may be negative, and ratings stay within 0
// to 255.
void ModifyStationRatingAround(TileIndex tile, Owner owner, int amount, unsigned radius)
{
	for (Station *st : Station::Iterate()) {
		if (st->owner != owner || DistanceManhattan(st->sign_tile, tile) > radius) continue;
		for (GoodsEntry &goods : st->goods) {
			if (goods.flags != GOODS_NONE) goods.rating = Clamp(goods.rating + amount, 0, 255);
		}
	}
}
