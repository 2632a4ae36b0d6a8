/*
 * Looks up a game in a fixed table and loads its savegame from the build folder, after making that
 * file if there is none. Making it leaves a world and changed settings behind, so StartAfresh runs
 * before the load. An existing file is used as it is: after a change to the table or the layout,
 * delete it to have it made anew.
 */
#include "support/large_game.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <string>

#include "base/date_type.h"
#include "saveload/saveload_func.h"
#include "settings/game_settings.h"
#include "support/busy_game.h"
#include "support/fresh_game.h"
#include "support/full_game.h"
#include "support/paths.h"

namespace {

struct LargeGame {
	std::string_view name;
	unsigned map_side;
	size_t vehicles;
};
constexpr LargeGame GAMES[] = {
	{"large_500", 1024, 500},
	{"large_1500", 1024, 1500},
	{"large_5000", 1024, 5000},
	{"huge_5000", 2048, 5000},
};

void WriteLargeGame(const LargeGame &large, const std::string &file)
{
	constexpr int COMPANIES = 8;
	constexpr int DAYS_TO_SPREAD = 100; ///< until vehicles are all over their lines
	constexpr uint16_t ANY_NUMBER = 5000;
	VehicleSettings &vehicle = _settings_newgame.vehicle;
	// The limits must be raised before the BusyGame is made, since they are those for new games.
	for (uint16_t *most : {&vehicle.max_trains, &vehicle.max_roadveh, &vehicle.max_ships, &vehicle.max_aircraft})
		*most = ANY_NUMBER;
	vehicle.never_expire_vehicles = true;
	BusyGame game({.map_side = large.map_side, .companies = COMPANIES});
	game.OpenLinesFor(large.vehicles);
	_settings_game.difficulty.disasters = 0;
	game.Run(DAYS_TO_SPREAD * DAY_TICKS);
	if (SaveOrLoad(file, SL_SAVE, NO_DIRECTORY) != SL_OK) throw std::runtime_error(GetSaveLoadErrorString());
}

} // namespace

bool LoadLargeGame(std::string_view name)
{
	const auto large = std::ranges::find(GAMES, name, &LargeGame::name);
	// An unknown name returns here, before the running game is touched.
	if (large == std::end(GAMES)) return false;
	const std::string file = BUILD_DIR + std::string("/") + std::string(name) + ".sav";
	if (!std::filesystem::exists(file)) {
		WriteLargeGame(*large, file);
		StartAfresh();
	}
	LoadGame(file);
	return true;
}
