/**
 * How vehicles wear out and end: they grow unreliable and break down, get old, lose their value, and crash.
 */
#include <algorithm>
#include <array>

#include "base/random_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/news.h"
#include "company/company_base.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_tick.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

/** The less reliable a vehicle is, the lower the chance that it can gather before it breaks down. */
static constexpr std::array<uint8_t, 64> _breakdown_chance = {3, 3, 3, 3, 3, 3, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7, //
	8, 8, 9, 9, 10, 10, 11, 11, 12, 13, 13, 13, 13, 14, 15, 16,                                               //
	17, 19, 21, 25, 28, 31, 34, 37, 40, 44, 48, 52, 56, 60, 64, 68,                                           //
	72, 80, 90, 100, 110, 120, 130, 140, 150, 170, 190, 210, 230, 250, 250, 250};

namespace {

/** Difficulty setting `vehicle_breakdowns`. */
enum BreakdownSetting : uint8_t {
	BREAKDOWNS_NONE,
	BREAKDOWNS_REDUCED,
	BREAKDOWNS_NORMAL,
};

} // namespace

// Reliability stops at 0, since no more than what is left of it is taken off.
static void WearOut(Vehicle *v)
{
	const uint16_t before = v->reliability;
	v->reliability -= std::min(v->reliability, v->reliability_decay);
	// The details window is drawn again only when the upper byte changes: 0x8010 less a decay of
	// 0x14 is 0x7FFC, so 0x80 becomes 0x7F.
	if (before >> 8 != v->reliability >> 8) SetWindowDirty(WCL_VEHICLE_DETAILS, v->index);
}

/** What it can gather before it breaks down; ships are robust, and so are all with reduced breakdowns. */
static uint8_t GetBreakdownLimit(const Vehicle *v)
{
	constexpr unsigned BONUS = 0x6666;
	unsigned reliability = v->reliability;
	if (v->type == VEH_SHIP) reliability += BONUS;
	if (_settings_game.difficulty.vehicle_breakdowns == BREAKDOWNS_REDUCED) reliability += BONUS;
	// Reliability 0x8000 gives index 32 and the limit 17; one bonus makes it 0xE666, index 57 and
	// the limit 170. With both bonuses the sum can pass 16 bits, and the cap keeps the index
	// within the table.
	return _breakdown_chance[std::min(reliability, 0xFFFFu) >> 10];
}

void CheckVehicleBreakdown(Vehicle *v)
{
	constexpr uint16_t SLOWEST_TO_BREAK_DOWN = 5;
	// Wear comes before the tests, so stopped vehicles and games without breakdowns lose
	// reliability too.
	WearOut(v);
	if (v->breakdown_counter != 0 || v->IsStopped() || v->speed < SLOWEST_TO_BREAK_DOWN ||
		_settings_game.difficulty.vehicle_breakdowns == BREAKDOWNS_NONE || _game_mode == GM_MENU) {
		return;
	}

	const uint32_t r = Random();
	// True for 0 to 2620 of the 65536 values, about one call in 25.
	const bool bad_day = (GB(r, 0, 16) * 25 + 12) >> 16 == 0;
	v->breakdown_chance = std::min(v->breakdown_chance + (bad_day ? 26 : 1), 255);
	if (v->breakdown_chance < GetBreakdownLimit(v)) return;

	// This gives 63 to 126, never 0, because 0 means that no breakdown is under way. Counter,
	// delay and bad day each use their own bits of `r`.
	v->breakdown_counter = GB(r, 16, 6) + 0x3F;
	v->breakdown_delay = GB(r, 24, 7) | 0x80;
	v->breakdown_chance = 0;
}

/** The owner hears of it, unless the vehicle will be renewed by itself. */
static void ReportAge(const Vehicle *v, StringID text)
{
	// Only the front of a chain reports, so a long train makes one message.
	if (v->Previous() != nullptr || v->owner != _local_company || v->IsCrashed()) return;
	const bool still_sold = Engine::Get(v->engine)->available_to != 0;
	if (Company::Get(v->owner)->settings.engine_renew && still_sold) return;
	SetDParam(0, v->index);
	AddVehicleNewsItem(text, NEWS_SUB_ADVICE, v->index);
}

void AgeVehicle(Vehicle *v)
{
	constexpr Date OLDEST = 0xFFFF;
	if (v->age < OLDEST) v->age++;
	SetWindowDirty(WCL_VEHICLE_DETAILS, v->index);

	// Only whole leap years before or after `max_age` count. With a `max_age` of 5490 days, the
	// first advice comes at 5124, the second at 5490, and the last kind from 5856 on, every 366
	// days.
	const Date too_old = v->age - v->max_age;
	if (too_old % DAYS_IN_LEAP_YEAR != 0) return;
	const int years = too_old / DAYS_IN_LEAP_YEAR;
	// Five doublings in all, from year 0 to year 4, so the decay ends at 32 times its former
	// value.
	if (years >= 0 && years <= 4) v->reliability_decay <<= 1;

	if (years == -1) ReportAge(v, TXT_NEWS_ADVICE_OLD);
	if (years == 0) ReportAge(v, TXT_NEWS_ADVICE_VERY_OLD);
	if (years > 0) ReportAge(v, TXT_NEWS_ADVICE_REPLACE_SOON);
}

void DecreaseVehicleValue(Vehicle *v)
{
	// Takes off a 256th: 25600 becomes 25500. Below 256 the shift gives 0 and the value stays.
	v->value -= v->value >> 8;
	SetWindowDirty(WCL_VEHICLE_DETAILS, v->index);
}

unsigned Vehicle::Crash(bool)
{
	unsigned passengers = 0;
	// Starts at this vehicle, so parts ahead of it are neither marked nor counted; other cargo
	// than passengers isn't counted either.
	for (Vehicle *v = this; v != nullptr; v = v->Next()) {
		if (IsCargoInClass(v->cargo_type, CC_PASSENGERS)) passengers += v->cargo.Count();
		v->status |= VS_CRASHED;
		MarkSingleVehicleDirty(v);
	}

	InvalidateWindowClassesData(GetWindowClassForVehicleType(this->type));
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, this->index, VVW_START_STOP);
	SetWindowDirty(WCL_VEHICLE_DETAILS, this->index);
	SetWindowDirty(WCL_VEHICLE_DEPOT, this->tile);
	return passengers;
}
