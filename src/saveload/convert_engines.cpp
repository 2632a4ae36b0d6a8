/**
 * Engines of old savegames.
 */
#include <algorithm>
#include <array>
#include <vector>

#include "base/date_func.h"
#include "saveload/after_load.h"
#include "saveload/archive.h"
#include "saveload/convert.h"
#include "settings/climate_type.h"
#include "settings/game_settings.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle.h"

/** Add-ons changed the built-in engines, and added none. */
void KeepEnginesInTheirSlots() { _settings_game.vehicle.dynamic_engines = false; }

void CountEngineFromYearZero(Engine *e) { e->intro_date += DAYS_TILL_ORIGINAL_BASE_YEAR; }

/** There were eight companies. */
void WidenAvailability(Engine *e)
{
	constexpr CompanyMask EVERY_OLD_COMPANY = 0xFF;
	if (e->available_to == EVERY_OLD_COMPANY) e->available_to = EVERY_COMPANY;
}

/* KZQ had fewer engines. What its game tells of them has come to the first slots. */

/* clang-format off */
/** Today's engine for each of KZQ. */
static constexpr std::array<uint8_t, 103> KZQ_ENGINES = {
	/* Trains. */
	0, 0, 8, 8, 8, 8, 8, 9, 10, 11, 12, 13, 14, 15, 15, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36, 37,
	55, 57, 58, 59, 60, 61, 62, 63, 64, 65, 66, 67,
	/* Road vehicles. */
	116, 116, 117, 118, 123, 124, 126, 127, 132, 133, 135, 136, 138, 139, 141, 142, 144, 145, 147, 148, 150, 151, 153,
	154,
	/* Ships. */
	204, 205, 206, 207, 208, 211, 212, 211, 212, 211, 212,
	/* Aircraft. */
	215, 216, 217, 218, 219, 220, 221, 222, 223, 224, 225, 226, 227, 228, 229, 230, 231, 232, 233, 234, 235, 236, 237,
	238, 253};
/* clang-format on */

/** Of several that became one engine, those whose figures don't count. */
static constexpr uint8_t KZQ_DOUBLES[] = {1, 2, 3, 4, 6, 14, 43, 72, 73, 74, 75};

/** An engine that KZQ didn't have is as old as in a new game. */
static void StartNewEngine(Engine *e)
{
	constexpr Year LAST_YEAR = 2050;
	constexpr int DAYS_OF_MONTH = 30;
	StartupOneEngine(e, std::min(_date, ConvertYMDToDate(LAST_YEAR, 0, 1)));
	if (e->intro_date <= _date && HasBit(e->info.climates, CLIMATE_TEMPERATE)) {
		e->flags |= ENGINE_AVAILABLE;
		e->available_to = EVERY_COMPANY;
		e->age = (_date - e->intro_date) / DAYS_OF_MONTH;
	}
	e->intro_date -= DAYS_TILL_ORIGINAL_BASE_YEAR; // as all others, until CountEngineFromYearZero
}

void FixKZQEngines(const SavegameVersion &from)
{
	if (from.type != SGT_KZQ) return;
	for (Vehicle *v : Vehicle::Iterate()) {
		if (v->engine >= KZQ_ENGINES.size()) SlErrorCorrupt("Invalid engine of a vehicle");
		v->engine = KZQ_ENGINES[v->engine];
	}

	std::vector<Engine> old;
	for (EngineID engine = 0; engine < KZQ_ENGINES.size(); engine++) old.push_back(*Engine::Get(engine));
	for (EngineID engine = 0; engine < KZQ_ENGINES.size(); engine++) {
		if (std::ranges::find(KZQ_DOUBLES, engine) != std::end(KZQ_DOUBLES)) continue;
		Engine *e = Engine::Get(KZQ_ENGINES[engine]);
		TakeSavedFigures(e, old[engine]);
		e->available_to = 0;
		e->info.climates = 1 << CLIMATE_TEMPERATE;
	}
	/* Whoever could buy one of them can buy what it became. */
	for (EngineID engine = 0; engine < KZQ_ENGINES.size(); engine++) {
		if (old[engine].available_to == 0) continue;
		Engine *e = Engine::Get(KZQ_ENGINES[engine]);
		e->flags |= ENGINE_AVAILABLE;
		e->available_to = EVERY_COMPANY;
	}
	for (Engine *e : Engine::Iterate()) {
		if (std::ranges::find(KZQ_ENGINES, e->index) == KZQ_ENGINES.end()) StartNewEngine(e);
		e->name.clear();
		e->preview_rank = 0;
		e->preview_wait = 0;
	}
}
