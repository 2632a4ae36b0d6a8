/**
 * The console's commands for the running game: leaving it, starting another, and what it tells.
 */
#include "gui/console/game_cmds.h"

#include <cstdlib>

#include "base/date_func.h"
#include "base/string_func.h"
#include "command/outside.h"
#include "gfx/screenshot.h"
#include "grid/map.h"
#include "gui/console/file_cmds.h"
#include "gui/main/main_gui.h"
#include "gui/worldgen/genworld_gui.h"
#include "network/network_func.h"
#include "saveload/saveload_func.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/switch_mode.h"
#include "vehicle/engine.h"
#include "video/frame.h"
#include "viewport/viewport_func.h"
#include "window/outside.h"
#include "worldgen/genworld.h"

bool ConExit(std::span<const std::string> argv)
{
	if (argv.empty()) return Help("Exit the game. Usage: 'exit'");
	// Saving comes first in the condition, so a dedicated server tries it too, but exits whatever
	// the result. Elsewhere a failed save keeps the game running and leaves the decision to the
	// player.
	_exit_game = SaveBeforeExit() || _network_dedicated; // a server without a player can't be asked
	if (!_exit_game) {
		IConsoleError("The game could not be saved.");
		AskExitGame();
	}
	return true;
}

bool ConPart(std::span<const std::string> argv)
{
	if (argv.empty()) return Help("Leave the currently joined/running game (only ingame). Usage: 'part'");
	// Outside a normal game there is nothing to leave; false shows the help instead.
	if (_game_mode != GM_NORMAL) return false;
	RequestSwitch({SWITCH_MENU});
	return true;
}

bool ConNewGame(std::span<const std::string> argv)
{
	if (argv.empty()) {
		return Help("Start a new game. Usage: 'newgame [seed]'",
			"The server can force a new game using 'newgame'; any client joined will rejoin after the server is done "
			"generating the new game.");
	}
	// Only a single word after the name is taken as the seed, and it is read as decimal. With
	// none, or with several, a new seed is generated.
	const bool has_seed = argv.size() == 2;
	StartNewGameWithoutGUI(
		has_seed ? static_cast<uint32_t>(std::strtoul(argv[1].c_str(), nullptr, 10)) : GENERATE_NEW_SEED);
	return true;
}

bool ConRestart(std::span<const std::string> argv)
{
	if (argv.empty()) {
		return Help("Restart game. Usage: 'restart'",
			"Restarts a game. It tries to reproduce the exact same map as the game started with.", "However:",
			" * restarting games started in another version might create another map due to difference in map "
			"generation",
			" * restarting games based on scenarios, loaded games or heightmaps will start a new game based on the "
			"settings stored in the scenario/savegame");
	}
	// Stores the size of the present map in the settings before the restart is requested, as they
	// may hold another one. Both are powers of two: a side of 256 tiles is kept as 8.
	_settings_game.game_creation.map_x = static_cast<uint8_t>(MapLogX());
	_settings_game.game_creation.map_y = static_cast<uint8_t>(MapLogY());
	RequestSwitch({SWITCH_RESTART_GAME});
	return true;
}

bool ConGetSeed(std::span<const std::string> argv)
{
	if (argv.empty()) {
		return Help("Returns the seed used to create this game. Usage: 'getseed'",
			"The seed can be used to reproduce the exact same map as the game started with.");
	}
	IConsolePrintF(CC_DEFAULT, "Generation Seed: %u", _settings_game.game_creation.generation_seed);
	return true;
}

bool ConGetDate(std::span<const std::string> argv)
{
	if (argv.empty()) return Help("Returns the current date (day-month-year) of the game. Usage: 'getdate'");
	const YearMonthDay date = ConvertDateToYMD(_date);
	// Months are counted from 0, so January needs the 1 to be printed as 1; day and year are
	// printed as they are.
	IConsolePrintF(CC_DEFAULT, "Date: %d-%d-%d", date.day, date.month + 1, date.year);
	return true;
}

bool ConResetEngines(std::span<const std::string> argv)
{
	if (argv.empty()) {
		return Help("Reset status data of all engines. This might solve some issues with 'lost' engines. "
					"Usage: 'resetengines'");
	}
	StartupEngines();
	return true;
}

bool ConScrollToTile(std::span<const std::string> argv)
{
	if (argv.empty()) {
		return Help("Center the screen on a given tile.", "Usage: 'scrollto <tile>' or 'scrollto <x> <y>'",
			"Numbers can be either decimal (34161) or hexadecimal (0x4a5B).");
	}
	if (argv.size() != 2 && argv.size() != 3) return false;

	uint32_t x = 0;
	uint32_t y = 0;
	if (!GetArgumentInteger(&x, argv[1])) return false;
	if (argv.size() == 3 && !GetArgumentInteger(&y, argv[2])) return false;
	// A single number is a tile index and may go up to the size of the map, with y staying 0. With
	// two numbers x must fit into one row, or it would run on into the next. Without a map the
	// sizes are 0 and everything is refused here.
	if (x >= (argv.size() == 2 ? MapSize() : MapSizeX()) || y >= MapSizeY()) {
		IConsolePrint(CC_ERROR, "Tile does not exist");
		return true;
	}
	// On a map 256 tiles wide `MapLogX` is 8, so x 5 and y 2 give 5 + 512 = 517, the same tile as
	// `scrollto 517`.
	ScrollMainWindowToTile(x + (y << MapLogX()));
	return true;
}

bool ConScreenShot(std::span<const std::string> argv)
{
	if (argv.empty()) {
		return Help("Create a screenshot of the game. Usage: 'screenshot [big | no_con] [file name]'",
			"'big' makes a screenshot of the whole map, 'no_con' hides the console to create the screenshot. "
			"Screenshots "
			"of whole map are always drawn without console");
	}
	if (argv.size() > 3) return false;

	ScreenshotType type = SCREENSHOT_SCREEN;
	// "big" and "no_con" are always taken as the kind when they come first; a file of that name
	// needs a kind before it, as in `screenshot big big`.
	const bool has_kind = argv.size() > 1 && (argv[1] == "big" || argv[1] == "no_con");
	// Two words after the command are only right if the first is a kind. Together with the limit
	// above, this leaves at most one name.
	if (!has_kind && argv.size() > 2) return false;
	// What remains after the command and its kind: "map" for both `screenshot map` and `screenshot
	// big map`, nothing for `screenshot big`. A kind implies at least two words, so the offset
	// never lies beyond the end.
	const auto names = argv.subspan(has_kind ? 2 : 1);
	// Checked before the console is closed, so that a refused name changes nothing on the screen.
	if (!names.empty() && !IsPlainFileName(names[0])) {
		IConsoleError("screenshots need a plain file name");
		return true;
	}

	if (has_kind && argv[1] == "big") type = SCREENSHOT_WORLD;
	// Has to happen before the screenshot is asked for, or the console could be in the picture.
	if (has_kind && argv[1] == "no_con") IConsoleClose();
	MakeScreenshot(type, names.empty() ? "" : names[0]);
	return true;
}
