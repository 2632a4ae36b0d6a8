/**
 * How reliable engines are while they get older.
 *
 * A model gets better for some months, stays at its best for years, then gets worse until nobody makes it any longer.
 * Invariant: `available_to` only changes when an engine comes, is tried out, or goes.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/random_func.h"
#include "company/company_base.h"
#include "rail/rail.h"
#include "road/road_func.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_windows.h"
#include "window/window_func.h"

Year _year_engine_aging_stops = 0;

namespace {

constexpr int MONTHS_IN_YEAR = 12;

/** Nobody can buy it any longer. */
void Withdraw(Engine *e)
{
	if (e->available_to == 0) return;
	e->available_to = 0;
	AddRemoveEngineFromAutoreplaceAndBuildWindows(e->type);
}

bool NeverExpires(const Engine *e)
{
	return _settings_game.vehicle.never_expire_vehicles || e->info.model_life == NEVER_EXPIRES;
}

/** Whether an add-on wants it gone before it gets worse. */
bool RetiresEarly(const Engine *e)
{
	if (e->available_to == 0 || NeverExpires(e) || e->info.early_retirement == 0) return false;
	const int last_month = e->phase1_months + e->phase2_months - e->info.early_retirement * MONTHS_IN_YEAR;
	return last_month < 0 || e->age >= static_cast<uint32_t>(last_month);
}

/** A value on its way from one to another one. Savegames may tell of thousands of years. */
uint16_t Between(int from, int to, int64_t month, int months) { return from + month * (to - from) / months; }

/** The dice of an engine: always three throws, so that the next engine's are the same. */
void DrawFortune(Engine *e, uint32_t r1)
{
	const uint32_t r2 = Random();
	const uint32_t r3 = Random();
	e->reliability_start = GB(r1, 16, 14) + 0x7AE0;
	e->reliability_final = GB(r2, 16, 14) + 0x3FFF;
	e->reliability_max = GB(r2, 0, 14) + 0xBFFF;
	e->phase1_months = GB(r3, 0, 5) + 7;
	/* The months in which it gets better and worse belong to its life; a short one has no best time. */
	const int at_its_best = e->info.model_life * MONTHS_IN_YEAR + static_cast<int>(GB(r3, 5, 4)) - 96;
	e->phase2_months = std::max(at_its_best, 0);
	e->phase3_months = GB(r3, 9, 7) + 120;
}

} // namespace

void CalcEngineReliability(Engine *e)
{
	if (RetiresEarly(e)) Withdraw(e);

	const unsigned worsens = e->phase1_months + e->phase2_months;
	if (e->age < e->phase1_months) {
		e->reliability = Between(e->reliability_start, e->reliability_max, e->age, e->phase1_months);
	} else if (e->age < worsens || NeverExpires(e)) {
		e->reliability = e->reliability_max;
	} else if (e->age - worsens < e->phase3_months) {
		e->reliability = Between(e->reliability_max, e->reliability_final, e->age - worsens, e->phase3_months);
	} else {
		e->reliability = e->reliability_final;
		Withdraw(e);
	}
	SetWindowClassesDirty(WCL_BUILD_VEHICLE);
	SetWindowClassesDirty(WCL_REPLACE_VEHICLE);
}

void SetYearEngineAgingStops()
{
	constexpr Year EARLIEST = 2050;
	constexpr int DAYS_IN_HALF_A_YEAR = DAYS_IN_LEAP_YEAR / 2;

	_year_engine_aging_stops = EARLIEST;
	for (const Engine *e : Engine::Iterate()) {
		if (!HasBit(e->info.climates, GetClimate()) || e->IsWagon()) continue;
		const Date middle_of_life = e->info.base_intro_date + e->info.vehicle_life * DAYS_IN_HALF_A_YEAR;
		_year_engine_aging_stops = std::max(_year_engine_aging_stops, ConvertDateToYMD(middle_of_life).year);
	}
}

void StartupOneEngine(Engine *e, Date aging_date)
{
	constexpr Year YEARS_WITHOUT_SURPRISE = 2;
	const Date surprises_begin =
		ConvertYMDToDate(_settings_game.game_creation.starting_year + YEARS_WITHOUT_SURPRISE, 0, 1);

	e->age = 0;
	e->flags = ENGINE_NONE;
	e->available_to = 0;

	const uint32_t r = Random();
	e->intro_date = e->info.base_intro_date;
	if (e->intro_date > surprises_begin) e->intro_date += GB(r, 0, 9);
	if (e->intro_date <= _date) {
		e->age = std::max(aging_date - e->intro_date, 0) >> 5;
		e->available_to = EVERY_COMPANY;
		e->flags |= ENGINE_AVAILABLE;
	}
	DrawFortune(e, r);
	e->reliability_decay = e->info.decay_speed * 4;
	CalcEngineReliability(e);

	/* It has been there, but not here. */
	if (!HasBit(e->info.climates, GetClimate())) {
		e->available_to = 0;
		e->flags |= ENGINE_AVAILABLE;
	}
}

void StartupEngines()
{
	const Date aging_date = std::min(_date, ConvertYMDToDate(_year_engine_aging_stops, 0, 1));
	for (Engine *e : Engine::Iterate()) StartupOneEngine(e, aging_date);
	for (Company *c : Company::Iterate()) {
		c->rail_types = GetCompanyRailtypes(c->index);
		c->road_types = GetCompanyRoadtypes(c->index);
	}
}
