/*
 * Plays a busy game for thirty years into a savegame, and loads savegames back for tests to run
 * on. WriteFullGame lays out the world through BusyGame, lets time pass and saves it. LoadFullGame
 * and LookAtLargestTown both end up in LoadGame, which replaces the running world. What can't be
 * saved or loaded is thrown as std::runtime_error with the game's own message.
 */
#include "support/full_game.h"

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <string_view>

#include "base/date_func.h"
#include "command/setting_cmd.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/base_media.h"
#include "grid/landscape.h"
#include "saveload/saveload_func.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "support/busy/business.h"
#include "support/busy_game.h"
#include "support/fresh_game.h"
#include "support/paths.h"
#include "support/scenery.h"
#include "support/test_screen.h"
#include "town/town.h"

/** Companies buy the same again for vehicles that are too old. */
static void RenewOldVehicles()
{
	// The command names a setting by its position in the table, so this is looked up by key and
	// stays right when rows move.
	const auto row = std::ranges::find(_company_settings, std::string_view("engine_renew"), &SettingDesc::key);
	const auto index = static_cast<uint32_t>(row - _company_settings.begin());
	for (const Company *c : Company::Iterate()) {
		const ActAs company(c->index);
		Do(CMD_CHANGE_COMPANY_SETTING, 0, NewSettingValue{index, true});
	}
}

void WriteFullGame(const std::string &file)
{
	constexpr Year YEARS = 30;
	constexpr uint8_t NEVER = 255;
	// Goes to the settings for new games, as there is no world yet; those set further down belong
	// to the running one.
	_settings_newgame.vehicle.never_expire_vehicles = true;
	BusyGame game;
	RenewOldVehicles();
	if (!game.DoBusiness(COMPANY_FIRST, "railway networks"))
		throw std::runtime_error("There is no room for a railway network.");
	_settings_game.difficulty.disasters = 0;
	_settings_game.pf.wait_for_pbs_path = NEVER; // tracks for one way are no place to turn round
	// Takes a year, not a span: a game that stands in 1950 here is played until 1980.
	game.GrowUntil(_cur_year + YEARS);
	if (SaveOrLoad(file, SL_SAVE, NO_DIRECTORY) != SL_OK) throw std::runtime_error(GetSaveLoadErrorString());
}

void LoadFullGame() { LoadGame(SOURCE_DIR + std::string("/tests/play/full_game.sav")); }

void LoadGame(const std::string &file)
{
	if (!PrepareToMakeWorlds()) throw std::runtime_error("The game's pictures are missing: build it first.");
	_game_mode = GM_NORMAL;
	if (SaveOrLoad(file, SL_LOAD, NO_DIRECTORY) != SL_OK) throw std::runtime_error(GetSaveLoadErrorString());
}

std::function<void()> LookAtLargestTown()
{
	constexpr int WIDTH = 640;
	constexpr int HEIGHT = 480;
	LoadFullGame();
	// Shared, because std::function needs a target that can be copied; the returned function keeps
	// the screen alive.
	const auto screen = std::make_shared<TestScreen>("32bpp-optimized", WIDTH, HEIGHT);
	GfxLoadSprites(); // as this screen needs them

	const Town *largest = Town::Get(0);
	for (const Town *t : Town::Iterate()) {
		if (t->population > largest->population) largest = t;
	}
	const Point middle =
		RemapCoords(TileX(largest->centre_tile) * TILE_SIZE, TileY(largest->centre_tile) * TILE_SIZE, 0);
	ViewPort view;
	view.width = view.virtual_width = WIDTH;
	view.height = view.virtual_height = HEIGHT;
	// The town is put in the centre: with middle at (1000, 600) the view begins at (680, 360).
	view.virtual_left = middle.x - WIDTH / 2;
	view.virtual_top = middle.y - HEIGHT / 2;
	return [screen, view] { KeepPicture(DrawView(view, WIDTH, HEIGHT), "largest town"); };
}
