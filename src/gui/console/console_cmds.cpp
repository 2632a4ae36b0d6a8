/**
 * The console's own commands: help, output, scripts, aliases, the game and its settings.
 */
#include <climits>
#include <cstdlib>

#include "base/date_func.h"
#include "base/string_func.h"
#include "command/outside.h"
#include "files/fileio.h"
#include "gfx/gfx_func.h"
#include "gfx/screenshot.h"
#include "grid/map.h"
#include "gui/console/command_line.h"
#include "gui/console/console_internal.h"
#include "gui/console/file_cmds.h"
#include "gui/console/gamelog_console.h"
#include "gui/console/setting_console.h"
#include "gui/worldgen/genworld_gui.h"
#include "network/network_func.h"
#include "saveload/saveload_func.h"
#include "settings/config_file.h"
#include "settings/game_mode.h"
#include "settings/settings_type.h"
#include "settings/switch_mode.h"
#include "vehicle/engine.h"
#include "video/frame.h"
#include "viewport/viewport_func.h"
#include "window/outside.h"
#include "window/window_func.h"
#include "worldgen/genworld.h"

using Words = std::span<const std::string>;

void IConsoleHelp(const std::string &text) { IConsolePrint(CC_WARNING, "- " + text); }

/* Hooks. */

static bool IsNetworkThere()
{
	if (!_network_available) IConsoleError("You cannot use this command because there is no network available.");
	return _network_available;
}

bool ConHookClientOnly()
{
	if (!IsNetworkThere()) return false;
	if (_network_server) IConsoleError("This command is not available to a network server.");
	return !_network_server;
}

bool ConHookServerOnly()
{
	if (!IsNetworkThere()) return false;
	if (!_network_server) IConsoleError("This command is only available to a network server.");
	return _network_server;
}

bool ConHookNeedNetwork()
{
	if (!IsNetworkThere()) return false;
	if (!_networking) IConsoleError("Not connected. This command is only available in multiplayer.");
	return _networking;
}

bool ConHookNoNetwork()
{
	if (_networking) IConsoleError("This command is forbidden in multiplayer.");
	return !_networking;
}

namespace {

/** Prints the help of a command; true, so that commands can end with it. */
template <typename... Lines>
bool Help(const Lines &...lines)
{
	(IConsoleHelp(lines), ...);
	return true;
}

/* Help. */

bool ShowGeneralHelp()
{
	IConsolePrint(CC_WARNING, " ---- Quarvex Console Help ---- ");
	for (const char *line : {
			 " - commands: [command to list all commands: list_cmds]",
			 " call commands with '<command> <arg2> <arg3>...'",
			 " - to assign strings, or use them as arguments, enclose it within quotes",
			 " like this: '<command> \"string argument with spaces\"'",
			 " - use 'help <command>' to get specific information",
			 " - scroll console output with shift + (up | down) | (pageup | pagedown))",
			 " - scroll console input history with the up | down arrows",
			 "",
		 }) {
		IConsolePrint(CC_DEFAULT, line);
	}
	return true;
}

bool ConHelp(Words argv)
{
	if (argv.size() != 2) return ShowGeneralHelp();

	const IConsoleCmd *command = IConsoleCmdGet(argv[1]);
	if (command == nullptr) {
		const IConsoleAlias *alias = IConsoleAliasGet(argv[1]);
		if (alias == nullptr) {
			IConsoleError("command not found");
			return true;
		}
		command = IConsoleCmdGet(alias->cmdline);
		if (command == nullptr) {
			IConsolePrint(CC_ERROR, "ERROR: alias is of special type, please see its execution-line: '" +
										HidePasswordsOfAlias(alias->cmdline) + "'");
			return true;
		}
	}
	command->proc({});
	return true;
}

bool ConInfoCmd(Words argv)
{
	if (argv.empty()) return Help("Print out debugging information about a command. Usage: 'info_cmd <cmd>'");
	if (argv.size() < 2) return false;

	const IConsoleCmd *command = IConsoleCmdGet(argv[1]);
	if (command == nullptr) {
		IConsoleError("the given command was not found");
		return true;
	}
	IConsolePrint(CC_DEFAULT, "command name: " + argv[1]);
	IConsolePrint(CC_DEFAULT, std::string("command proc: ") + command->proc_name);
	if (command->hook != nullptr) IConsoleWarning("command is hooked");
	return true;
}

/** Whether a name holds the word that a list was asked for, if any. */
bool IsWanted(const std::string &name, Words argv)
{
	return argv.size() < 2 || name.find(argv[1]) != std::string::npos;
}

bool ConListCommands(Words argv)
{
	if (argv.empty()) return Help("List all registered commands. Usage: 'list_cmds [<pre-filter>]'");
	for (const auto &[name, command] : _iconsole_cmds) {
		if (IsWanted(name, argv)) IConsolePrint(CC_DEFAULT, name);
	}
	return true;
}

bool ConListAliases(Words argv)
{
	if (argv.empty()) return Help("List all registered aliases. Usage: 'list_aliases [<pre-filter>]'");
	for (const auto &[name, alias] : _iconsole_aliases) {
		if (IsWanted(name, argv)) IConsolePrint(CC_DEFAULT, name + " => " + HidePasswordsOfAlias(alias.cmdline));
	}
	return true;
}

/* Output. */

bool ConEcho(Words argv)
{
	if (argv.empty()) return Help("Print back the first argument to the console. Usage: 'echo <arg>'");
	if (argv.size() < 2) return false;
	IConsolePrint(CC_DEFAULT, argv[1]);
	return true;
}

bool ConEchoC(Words argv)
{
	if (argv.empty()) {
		return Help("Print back the first argument to the console in a given colour. Usage: 'echoc <colour> <arg2>'");
	}
	if (argv.size() < 3) return false;
	const int colour = std::atoi(argv[1].c_str());
	const bool is_colour = colour >= 0 && colour < TC_END;
	IConsolePrint(is_colour ? static_cast<ConsoleColour>(colour) : CC_DEFAULT, argv[2]);
	return true;
}

bool ConClearBuffer(Words argv)
{
	if (argv.empty()) return Help("Clear the console buffer. Usage: 'clear'");
	IConsoleClearBuffer();
	SetWindowDirty(WCL_CONSOLE, 0);
	return true;
}

bool ConScript(Words argv)
{
	if (argv.empty()) {
		return Help("Start or stop logging console output to a file. Usage: 'script <filename>'",
			"If filename is omitted, a running log is stopped if it is active");
	}
	if (CloseConsoleLogIfActive()) return true;
	if (argv.size() < 2) return false;
	if (!IsPlainFileName(argv[1])) {
		IConsoleError("could not open file");
		return true;
	}
	IConsolePrint(CC_DEFAULT, "file output started to: " + argv[1]);
	if (!OpenConsoleLog(_personal_dir + argv[1])) IConsoleError("could not open file");
	return true;
}

/* Scripts and aliases. */

bool _script_running; ///< one for all scripts: the end of one also ends the one that has called it

/** The lines of an open script. One that lies in an archive ends before the next file there. */
void RunScript(FILE *script, size_t size)
{
	constexpr size_t LINE_SIZE = 1024;
	char buffer[LINE_SIZE];
	while (_script_running && size > 0) {
		if (std::fgets(buffer, static_cast<int>(std::min(LINE_SIZE, size + 1)), script) == nullptr) break;
		std::string line = buffer;
		size -= std::min(size, std::max<size_t>(line.size(), 1));
		line.resize(std::min(line.find_first_of("\r\n"), line.size()));
		IConsoleCmdExec(line);
		if (IsConsoleGivingUp()) break;
	}
	if (std::ferror(script) != 0) IConsoleError("Encountered errror while trying to read from script file");
}

bool ConExec(Words argv)
{
	if (argv.empty()) return Help("Execute a local script file. Usage: 'exec <script> <?>'");
	if (argv.size() < 2) return false;

	const bool may_read = !argv[1].empty() && IsBelow(argv[1]);
	size_t size = 0;
	const FileHandle script = may_read ? FioFOpenFile(argv[1], "r", BASE_DIR, &size) : nullptr;
	if (script == nullptr) {
		const bool quiet = argv.size() > 2 && std::atoi(argv[2].c_str()) == 0;
		if (!quiet) IConsoleError("script file not found");
		return true;
	}
	_script_running = true;
	RunScript(script.get(), size);
	_script_running = false;
	return true;
}

bool ConReturn(Words argv)
{
	if (argv.empty()) return Help("Stop executing a running script. Usage: 'return'");
	_script_running = false;
	return true;
}

bool ConAlias(Words argv)
{
	if (argv.empty()) {
		return Help(
			"Add a new alias, or redefine the behaviour of an existing alias . Usage: 'alias <name> <command>'");
	}
	if (argv.size() < 3) return false;
	if (IConsoleAlias *alias = IConsoleAliasGet(argv[1])) {
		alias->cmdline = argv[2];
	} else {
		IConsoleAliasRegister(argv[1], argv[2]);
	}
	return true;
}

/* The game. */

bool ConExit(Words argv)
{
	if (argv.empty()) return Help("Exit the game. Usage: 'exit'");
	if (_game_mode == GM_NORMAL && _settings_client.gui.autosave_on_exit) DoExitSave();
	_exit_game = true;
	return true;
}

bool ConPart(Words argv)
{
	if (argv.empty()) return Help("Leave the currently joined/running game (only ingame). Usage: 'part'");
	if (_game_mode != GM_NORMAL) return false;
	_switch_mode = SWITCH_MENU;
	return true;
}

bool ConNewGame(Words argv)
{
	if (argv.empty()) {
		return Help("Start a new game. Usage: 'newgame [seed]'",
			"The server can force a new game using 'newgame'; any client joined will rejoin after the server is done "
			"generating the new game.");
	}
	const bool has_seed = argv.size() == 2;
	StartNewGameWithoutGUI(
		has_seed ? static_cast<uint32_t>(std::strtoul(argv[1].c_str(), nullptr, 10)) : GENERATE_NEW_SEED);
	return true;
}

bool ConRestart(Words argv)
{
	if (argv.empty()) {
		return Help("Restart game. Usage: 'restart'",
			"Restarts a game. It tries to reproduce the exact same map as the game started with.", "However:",
			" * restarting games started in another version might create another map due to difference in map "
			"generation",
			" * restarting games based on scenarios, loaded games or heightmaps will start a new game based on the "
			"settings stored in the scenario/savegame");
	}
	_settings_game.game_creation.map_x = static_cast<uint8_t>(MapLogX());
	_settings_game.game_creation.map_y = static_cast<uint8_t>(MapLogY());
	_switch_mode = SWITCH_RESTART_GAME;
	return true;
}

bool ConGetSeed(Words argv)
{
	if (argv.empty()) {
		return Help("Returns the seed used to create this game. Usage: 'getseed'",
			"The seed can be used to reproduce the exact same map as the game started with.");
	}
	IConsolePrintF(CC_DEFAULT, "Generation Seed: %u", _settings_game.game_creation.generation_seed);
	return true;
}

bool ConGetDate(Words argv)
{
	if (argv.empty()) return Help("Returns the current date (day-month-year) of the game. Usage: 'getdate'");
	const YearMonthDay date = ConvertDateToYMD(_date);
	IConsolePrintF(CC_DEFAULT, "Date: %d-%d-%d", date.day, date.month + 1, date.year);
	return true;
}

bool ConResetEngines(Words argv)
{
	if (argv.empty()) {
		return Help("Reset status data of all engines. This might solve some issues with 'lost' engines. "
					"Usage: 'resetengines'");
	}
	StartupEngines();
	return true;
}

bool ConScrollToTile(Words argv)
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
	if (x >= (argv.size() == 2 ? MapSize() : MapSizeX()) || y >= MapSizeY()) {
		IConsolePrint(CC_ERROR, "Tile does not exist");
		return true;
	}
	ScrollMainWindowToTile(x + (y << MapLogX()));
	return true;
}

bool ConScreenShot(Words argv)
{
	if (argv.empty()) {
		return Help("Create a screenshot of the game. Usage: 'screenshot [big | no_con] [file name]'",
			"'big' makes a screenshot of the whole map, 'no_con' hides the console to create the screenshot. "
			"Screenshots "
			"of whole map are always drawn without console");
	}
	if (argv.size() > 3) return false;

	ScreenshotType type = SCREENSHOT_SCREEN;
	const bool has_kind = argv.size() > 1 && (argv[1] == "big" || argv[1] == "no_con");
	if (!has_kind && argv.size() > 2) return false;
	const Words names = argv.subspan(has_kind ? 2 : 1);
	if (!names.empty() && !IsPlainFileName(names[0])) {
		IConsoleError("screenshots need a plain file name");
		return true;
	}

	if (has_kind && argv[1] == "big") type = SCREENSHOT_WORLD;
	if (has_kind && argv[1] == "no_con") IConsoleClose();
	MakeScreenshot(type, names.empty() ? "" : names[0]);
	return true;
}

/* Settings. */

bool ConSaveConfig(Words argv)
{
	if (argv.empty()) return Help("Saves the current config, typically to 'quarvex.cfg'.");
	if (SaveToConfig()) {
		IConsolePrint(CC_DEFAULT, "Saved config.");
	} else {
		IConsoleError("could not write the config");
	}
	return true;
}

bool ShowOrChangeSetting(Words argv, bool new_game)
{
	if (argv.size() == 2) {
		IConsoleGetSetting(argv[1], new_game);
	} else if (argv.size() == 3) {
		IConsoleSetSetting(argv[1], argv[2], new_game);
	} else {
		return false;
	}
	return true;
}

constexpr char HELP_ON_VALUE[] = "Omitting <value> will print out the current value of the setting.";

bool ConSetting(Words argv)
{
	if (argv.empty()) return Help("Change setting for all clients. Usage: 'setting <name> [<value>]'", HELP_ON_VALUE);
	return ShowOrChangeSetting(argv, false);
}

bool ConSettingNewgame(Words argv)
{
	if (argv.empty()) {
		return Help("Change setting for the next game. Usage: 'setting_newgame <name> [<value>]'", HELP_ON_VALUE);
	}
	return ShowOrChangeSetting(argv, true);
}

bool ConListSettings(Words argv)
{
	if (argv.empty()) return Help("List settings. Usage: 'list_settings [<pre-filter>]'");
	if (argv.size() > 2) return false;
	IConsoleListSettings(argv.size() == 2 ? argv[1] : "");
	return true;
}

bool ConGamelogPrint(Words)
{
	GamelogPrintConsole();
	return true;
}

bool ConDebugLevel(Words argv)
{
	if (argv.empty()) {
		return Help("Get/set the default debugging level for the game. Usage: 'debug_level [<level>]'",
			"Level can be any combination of names, levels. Eg 'net=5 ms=4'. Remember to enclose it in \"'s");
	}
	if (argv.size() > 2) return false;
	if (argv.size() == 1) {
		IConsolePrint(CC_DEFAULT, "Current debug-level: '" + GetDebugString() + "'");
	} else {
		SetDebugString(argv[1].c_str());
	}
	return true;
}

/* What there is to type. */

struct Command {
	const char *name;
	IConsoleCmd command;
};

#define COMMAND(name, proc, ...)                                                                                       \
	{                                                                                                                  \
		name, { proc, #proc, ##__VA_ARGS__ }                                                                           \
	}

constexpr Command _commands[] = {
	COMMAND("debug_level", ConDebugLevel),
	COMMAND("echo", ConEcho),
	COMMAND("echoc", ConEchoC),
	COMMAND("exec", ConExec),
	COMMAND("exit", ConExit),
	COMMAND("quit", ConExit),
	COMMAND("part", ConPart),
	COMMAND("help", ConHelp),
	COMMAND("info_cmd", ConInfoCmd),
	COMMAND("list_cmds", ConListCommands),
	COMMAND("list_aliases", ConListAliases),
	COMMAND("newgame", ConNewGame),
	COMMAND("restart", ConRestart),
	COMMAND("getseed", ConGetSeed),
	COMMAND("getdate", ConGetDate),
	COMMAND("resetengines", ConResetEngines, ConHookNoNetwork),
	COMMAND("return", ConReturn),
	COMMAND("screenshot", ConScreenShot),
	COMMAND("script", ConScript),
	COMMAND("scrollto", ConScrollToTile),
	COMMAND("alias", ConAlias),
	COMMAND("load", ConLoad),
	COMMAND("rm", ConRemove),
	COMMAND("save", ConSave),
	COMMAND("saveconfig", ConSaveConfig),
	COMMAND("ls", ConListFiles),
	COMMAND("cd", ConChangeDirectory),
	COMMAND("pwd", ConPrintWorkingDirectory),
	COMMAND("clear", ConClearBuffer),
	COMMAND("setting", ConSetting),
	COMMAND("setting_newgame", ConSettingNewgame),
	COMMAND("list_settings", ConListSettings),
	COMMAND("gamelog", ConGamelogPrint),
};

constexpr struct {
	const char *name;
	const char *cmdline;
} _aliases[] = {
	{"dir", "ls"},
	{"del", "rm %+"},
	{"newmap", "newgame"},
	{"new_map", "newgame"},
	{"new_game", "newgame"},
	{"patch", "setting %+"},
	{"set", "setting %+"},
	{"set_newgame", "setting_newgame %+"},
	{"list_patches", "list_settings %+"},
	{"developer", "setting developer %+"},
	{"players", "companies"},
	{"say_player", "say_company %+"},
	{"info", "server_info"},
	{"spectate", "join 255"},
	{"clean_company", "reset_company %A"},
	{"company_password", "company_pw %+"},
	{"net_frame_freq", "setting frame_freq %+"},
	{"net_sync_freq", "setting sync_freq %+"},
	{"server_pw", "setting server_password %+"},
	{"server_password", "setting server_password %+"},
	{"rcon_pw", "setting rcon_password %+"},
	{"rcon_password", "setting rcon_password %+"},
	{"name", "setting client_name %+"},
	{"server_name", "setting server_name %+"},
	{"server_port", "setting server_port %+"},
	{"server_advertise", "setting server_advertise %+"},
	{"max_clients", "setting max_clients %+"},
	{"max_companies", "setting max_companies %+"},
	{"max_spectators", "setting max_spectators %+"},
	{"max_join_time", "setting max_join_time %+"},
	{"pause_on_join", "setting pause_on_join %+"},
	{"autoclean_companies", "setting autoclean_companies %+"},
	{"autoclean_protected", "setting autoclean_protected %+"},
	{"autoclean_unprotected", "setting autoclean_unprotected %+"},
	{"restart_game_year", "setting restart_game_year %+"},
	{"min_players", "setting min_active_clients %+"},
	{"reload_cfg", "setting reload_cfg %+"},
};

} // namespace

void IConsoleStdLibRegister()
{
	for (const auto &[name, command] : _commands) IConsoleCmdRegister(name, command);
	for (const auto &[name, cmdline] : _aliases) IConsoleAliasRegister(name, cmdline);
}
