#include "support/full_game.h"

#include <stdexcept>

#include "base/date_func.h"
#include "saveload/saveload_func.h"
#include "settings/game_mode.h"
#include "settings/settings_type.h"
#include "support/busy_game.h"
#include "support/fresh_game.h"
#include "support/paths.h"

void WriteFullGame(const std::string &file)
{
	constexpr Year YEARS = 30;
	_settings_newgame.vehicle.never_expire_vehicles = true;
	_settings_client.company.engine_renew = true;
	_settings_client.company.engine_renew_money = 0;
	BusyGame game;
	_settings_game.difficulty.disasters = 0;
	game.GrowUntil(_cur_year + YEARS);
	if (SaveOrLoad(file, SL_SAVE, NO_DIRECTORY) != SL_OK) throw std::runtime_error(GetSaveLoadErrorString());
}

void LoadFullGame()
{
	if (!PrepareToMakeWorlds()) throw std::runtime_error("The game's pictures are missing: build it first.");
	_game_mode = GM_NORMAL;
	if (SaveOrLoad(SOURCE_DIR + std::string("/tests/play/full_game.sav"), SL_LOAD, NO_DIRECTORY) != SL_OK)
		throw std::runtime_error(GetSaveLoadErrorString());
}
