/** The towns of a new world. */
#include "base/random_func.h"
#include "map/worldgen_progress.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "town/found_town.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/townname.h"

// Fills a new world with towns. DrawNumberOfTowns sets how many are attempted, and GenerateTowns
// finds a free name for each and lets CreateRandomTown look for a place. Attempts that fail are
// passed over, so fewer towns may come out; if there are none at all, one last town gets far more
// tries.
static unsigned DrawNumberOfTowns()
{
	static constexpr uint8_t _num_initial_towns[] = {5, 11, 23, 46}; // on 256 x 256 tiles
	constexpr uint8_t EDITOR_TOWNS = 5;

	const uint8_t wanted = _settings_game.difficulty.number_towns;
	if (_game_mode == GM_EDITOR) return ScaleByMapSize(EDITOR_TOWNS + (Random() & 7));
	// A number beyond the table stands for the player's own count, which isn't scaled by the map.
	if (wanted >= std::size(_num_initial_towns)) return _settings_game.game_creation.custom_town_number;
	return ScaleByMapSize(_num_initial_towns[wanted] + (Random() & 7));
}

bool GenerateTowns(TownLayout layout)
{
	constexpr unsigned TRIES = 20;
	constexpr unsigned TRIES_FOR_ONLY_TOWN = 10'000;

	const uint8_t cities = _settings_game.economy.larger_towns; // one town in so many
	const unsigned wanted = DrawNumberOfTowns();
	SetGeneratingWorldProgress(GEN_TOWNS, wanted);

	FreeTownNames names;
	bool found = false;
	for (unsigned i = 0; i < wanted; i++) {
		// With 4, one town in four is a city; 0 means none.
		const bool is_city = cities != 0 && Chance16(1, cities);
		IncreaseGeneratingWorldProgress(GEN_TOWNS);
		const std::optional<uint32_t> name = names.Find();
		if (!name.has_value()) continue;
		if (CreateRandomTown(TRIES, {.name_seed = *name, .is_city = is_city, .layout = layout}) == nullptr) continue;
		// Taken only now, so a failed attempt leaves the name free.
		names.Take(*name);
		found = true;
	}
	if (found) return true;

	const std::optional<uint32_t> name = names.Find();
	return name.has_value() && CreateRandomTown(TRIES_FOR_ONLY_TOWN,
								   {.name_seed = *name, .is_city = cities != 0, .layout = layout}) != nullptr;
}
