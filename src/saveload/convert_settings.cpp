/**
 * Settings and dates of old savegames.
 */
#include "base/date_func.h"
#include "company/company_base.h"
#include "industry/industry.h"
#include "saveload/convert.h"
#include "settings/game_settings.h"
#include "station/base_station.h"
#include "vehicle/vehicle.h"

/** Engines and waypoints follow later. */
void CountDatesFromYearZero()
{
	// Dates count days and the other fields count years, so each gets its own offset. Running this
	// twice would shift them twice.
	_date += DAYS_TILL_ORIGINAL_BASE_YEAR;
	for (BaseStation *st : BaseStation::Iterate()) st->build_date += DAYS_TILL_ORIGINAL_BASE_YEAR;
	for (Company *c : Company::Iterate()) c->founding_year += ORIGINAL_BASE_YEAR;
	for (Industry *i : Industry::Iterate()) i->last_production_year += ORIGINAL_BASE_YEAR;
	for (Vehicle *v : Vehicle::Iterate()) {
		v->build_year += ORIGINAL_BASE_YEAR;
		v->last_service_date += DAYS_TILL_ORIGINAL_BASE_YEAR;
	}
}

void AllowElectricRails() { _settings_game.vehicle.disable_elrails = false; }

/** "Very low" was no choice yet, neither for towns nor for industries. */
void ConvertNumbersOfPlaces()
{
	constexpr uint8_t HIGH_TOWNS = 3;
	constexpr uint8_t HIGH_INDUSTRIES = 4;
	DifficultySettings &difficulty = _settings_game.difficulty;
	// The old choices move up by one, capped at the top: 0 becomes 1, 2 becomes 3, and 3 stays 3.
	difficulty.number_towns = std::min<uint8_t>(difficulty.number_towns + 1, HIGH_TOWNS);
	// Zero must not move up, or a game without industries would get some.
	if (difficulty.number_industries == 0) return; // none
	difficulty.number_industries = std::min<uint8_t>(difficulty.number_industries + 1, HIGH_INDUSTRIES);
}

void ChoosePathfinders(const SavegameVersion &from)
{
	enum : uint8_t { GENERAL = 1, FAST = 2 };
	PathfinderSettings &pf = _settings_game.pf;
	const bool has_choice = !from.IsOlderThan(28);
	// Before version 28 the old switch is ignored and the result is FAST; from then on, GENERAL is
	// taken where the switch is off.
	pf.pathfinder_for_trains = has_choice && !pf.zodi.rail_use_zodi ? GENERAL : FAST;
	pf.pathfinder_for_roadvehs = has_choice && !pf.zodi.road_use_zodi ? GENERAL : FAST;
	// Ships go by their switches whatever the version, and the first wins when both are on.
	pf.pathfinder_for_ships = pf.zodi.ship_use_zodi ? FAST : pf.new_pathfinding_all ? GENERAL : 0;
}
