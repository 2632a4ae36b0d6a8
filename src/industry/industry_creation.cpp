/**
 * The industries of a new world.
 *
 * Most types get one in any case; the others are drawn by their weights. Their number follows from the area of the map,
 * and for those that stand at its edge from its circumference.
 */
#include <array>
#include <numeric>

#include "base/random_func.h"
#include "command/acting.h"
#include "industry/industry_build.h"
#include "industry/industry_func.h"
#include "industry/industrytype.h"
#include "map/worldgen_progress.h"
#include "newgrf/industries.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"

/** How often a type is drawn; 0 when it takes no part. */
static uint32_t GetChance(IndustryType type)
{
	constexpr uint32_t PRECISION = 16; // small maps scale the weights down
	const IndustrySpec *spec = GetIndustrySpec(type);
	const uint32_t weight = spec->appear_creation[GetClimate()];
	const bool wanted = _game_mode == GM_EDITOR || _settings_game.difficulty.number_industries != 0;
	if (!spec->CanBeBuilt() || weight == 0 || !wanted) return 0;
	if (!CheckIfCallBackAllowsAvailability(type, IACT_MAPGENERATION)) return 0;

	const bool at_edge = spec->check_proc == CHECK_REFINERY || spec->check_proc == CHECK_OIL_RIG;
	return at_edge ? ScaleByMapSize1D(PRECISION * weight) : ScaleByMapSize(PRECISION * weight);
}

/** Tries random places. */
static void PlaceInitialIndustry(IndustryType type, bool try_hard)
{
	const ActAs nobody(OWNER_NONE);
	IncreaseGeneratingWorldProgress(GEN_INDUSTRIES);
	for (int tries = try_hard ? 10000 : 2000; tries > 0; tries--) {
		if (CreateNewIndustry(RandomTile(), type) != nullptr) return;
	}
}

void GenerateIndustries()
{
	static constexpr unsigned _numof_industry_table[] = {0, 10, 25, 55, 80}; // by difficulty, on 256 x 256 tiles
	constexpr unsigned LEVEL_IN_EDITOR = 1;
	const bool in_editor = _game_mode == GM_EDITOR;
	const unsigned level = in_editor ? LEVEL_IN_EDITOR : _settings_game.difficulty.number_industries;
	unsigned total = ScaleByMapSize(_numof_industry_table[level]);
	if (total == 0) return;

	std::array<uint32_t, NUM_INDUSTRYTYPES> chances;
	std::array<bool, NUM_INDUSTRYTYPES> forced{};
	unsigned num_forced = 0;
	for (IndustryType type = 0; type < NUM_INDUSTRYTYPES; type++) {
		chances[type] = GetChance(type);
		const bool may_be_missing = (GetIndustrySpec(type)->behaviour & INDUSTRYBEH_NOBUILT_MAPCREATION) != 0;
		forced[type] = chances[type] > 0 && !may_be_missing && !in_editor;
		num_forced += forced[type];
	}
	const uint32_t sum = std::accumulate(chances.begin(), chances.end(), uint32_t{0});
	if (sum == 0 || total < num_forced) total = num_forced;
	SetGeneratingWorldProgress(GEN_INDUSTRIES, total);

	for (IndustryType type = 0; type < NUM_INDUSTRYTYPES; type++) {
		if (forced[type]) PlaceInitialIndustry(type, true);
	}
	for (unsigned i = num_forced; i < total; i++) {
		uint32_t drawn = RandomRange(sum);
		IndustryType type = 0;
		while (drawn >= chances[type]) drawn -= chances[type++];
		PlaceInitialIndustry(type, false);
	}
}
