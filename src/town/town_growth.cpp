/**
 * How often towns grow, and many steps of growth at once.
 */
#include "town/town_growth.h"

#include <algorithm>

#include "base/random_func.h"
#include "catalogue/texts/error.h"
#include "grid/tile_map.h"
#include "map/snow_line.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "town/town.h"
#include "town/town_func.h"
#include "window/error.h"

bool AreTownRoadsAllowed() { return _settings_game.economy.allow_town_roads || _generating_world; }

/** In snow and deserts only villages live without what others bring. */
static bool IsStarving(const Town *t)
{
	constexpr uint32_t SNOW_VILLAGE = 90;
	constexpr uint32_t DESERT_VILLAGE = 60;

	switch (GetClimate()) {
		case CLIMATE_ARCTIC:
			// The height is scaled to the unit of the snow line before they are compared.
			return TileHeight(t->centre_tile) * TILE_HEIGHT >= GetSnowLine() && t->food_received_last_month == 0 &&
				   t->population > SNOW_VILLAGE;
		case CLIMATE_TROPIC:
			return GetTropicZone(t->centre_tile) == TROPICZONE_DESERT &&
				   (t->food_received_last_month == 0 || t->water_received_last_month == 0) &&
				   t->population > DESERT_VILLAGE;
		default: return false;
	}
}

/** Turns of the town between two steps of growth at the slowest rate; 0 when it doesn't grow this month. */
static uint16_t GetGrowthInterval(Town *t, unsigned served_stations)
{
	static constexpr uint16_t _grow_count_values[2][6] = {
		{120, 120, 120, 100, 80, 60}, // somebody pays for new buildings
		{320, 420, 300, 220, 160, 100},
	};
	const unsigned stations = std::min(served_stations, 5u);
	// Each call uses up a paid month, so this may run only once a month for each town. Paid growth
	// also works when the setting turns growth off.
	if (t->funding_months != 0) {
		t->funding_months--;
		return _grow_count_values[0][stations];
	}
	if (_settings_game.economy.town_growth_rate == 0) return 0;
	// Without served stations a town grows in only about one month of twelve, which is why 320 in
	// the table is still slower overall than the 420 for one station.
	if (stations == 0 && !Chance16(1, 12)) return 0;
	return _grow_count_values[1][stations];
}

void UpdateTownGrowRate(Town *t, const StationsInRows &stations)
{
	constexpr uint32_t HOUSES_FOR_ANOTHER_STEP = 50;

	// Comes first, so that opinions change even in months when the town doesn't grow.
	const unsigned served_stations = UpdateTownRatings(t, stations);
	t->flags &= ~TOWN_IS_GROWING;
	uint16_t interval = GetGrowthInterval(t, served_stations);
	if (interval == 0 || IsStarving(t)) return;

	const uint8_t rate = _settings_game.economy.town_growth_rate;
	// Rate 0 gets here only with paid buildings. Example: four served stations give 160, rate 3
	// makes it 40, a city 20, and 120 houses divide that by 3, to 6.
	interval >>= rate == 0 ? 1 : rate - 1;
	if (t->is_city) interval /= 2;

	t->growth_interval = static_cast<int16_t>(interval / (t->house_count / HOUSES_FOR_ANOTHER_STEP + 1));
	// A countdown that is already shorter runs on, so the monthly update never delays the next
	// step.
	t->growth_countdown = std::min(t->growth_countdown, interval);
	t->flags |= TOWN_IS_GROWING;
}

const Town *GrowthBurst::growing;

GrowthBurst::GrowthBurst(Town *t, uint32_t planned_houses) : t(t), planned_houses(planned_houses)
{
	// The radius must be updated before `growing` is set, as UpdateTownRadius leaves a growing
	// town alone. With 40 houses and 7 planned, the zones are those of 47.
	t->house_count += planned_houses;
	UpdateTownRadius(t);
	growing = t;
}

GrowthBurst::~GrowthBurst()
{
	// Reset first, or the update below would do nothing and the zones would stay too wide. Houses
	// built meanwhile remain in the count; only the planned ones are taken off.
	growing = nullptr;
	this->t->house_count -= this->planned_houses;
	UpdateTownRadius(this->t);
	this->t->UpdateVirtCoord();
}

/** Says once that towns will be small. */
static void WarnOfMissingRoads()
{
	static bool warned;
	if (_settings_game.economy.allow_town_roads || warned) return;
	warned = true;
	ShowErrorMessage(TXT_ERROR_TOWNS_BUILD_NO_ROADS, INVALID_STRING_ID, 0, 0);
}

void ExpandTown(Town *t)
{
	WarnOfMissingRoads();
	const uint32_t more_houses = RandomRange(std::min(t->house_count / 10, 0xFFFFu));
	{
		const GrowthBurst burst(t, more_houses + 3);
		// Ten attempts for each planned house, since many may fail; their results are ignored. If
		// 4 is drawn, 7 houses are planned and 70 attempts made.
		for (uint32_t i = 0; i < more_houses * 10 + 30; i++) GrowTown(t);
	}
	UpdateTownMaxPass(t);
}
