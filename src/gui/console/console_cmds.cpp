/**
 * What players can type on the console, and its commands for help, output, aliases and settings.
 */
#include <cstdlib>

#include "base/string_func.h"
#include "command/outside.h"
#include "gfx/gfx_func.h"
#include "gui/console/ai_cmds.h"
#include "gui/console/command_line.h"
#include "gui/console/console_internal.h"
#include "gui/console/content_cmds.h"
#include "gui/console/file_cmds.h"
#include "gui/console/game_cmds.h"
#include "gui/console/gamelog_console.h"
#include "gui/console/network_cmds.h"
#include "gui/console/script_cmds.h"
#include "gui/console/setting_console.h"
#include "network/network_func.h"
#include "saveload/saveload_func.h"
#include "settings/config_file.h"
#include "window/window_func.h"

using Words = std::span<const std::string>;

void IConsoleHelp(const std::string &text) { IConsolePrint(CC_WARNING, "- " + text); }

namespace {

/* Hooks. */

bool IsNetworkThere()
{
	// Prints the reason itself, so the hooks that call it only have to return false.
	if (!_network_available) IConsoleError("You cannot use this command because there is no network available.");
	return _network_available;
}

/** For all that ends the running game. A server without a player goes on: nobody may be there to type it again. */
bool ConHookGameSaved()
{
	// `WaitTillSaved` is called on a dedicated server too; there its failure just doesn't hold the
	// command back.
	if (WaitTillSaved() || _network_dedicated) return true;
	IConsoleError("The game could not be saved. Enter the command again to leave it all the same.");
	return false;
}

/** For whoever joins a server: its game takes the place of the running one. */
bool ConHookClientOnly()
{
	// The saving comes last, so that a command that is refused anyway doesn't wait for it.
	if (!IsNetworkThere()) return false;
	if (_network_server) IConsoleError("This command is not available to a network server.");
	return !_network_server && ConHookGameSaved();
}

bool ConHookServerOnly()
{
	if (!IsNetworkThere()) return false;
	if (!_network_server) IConsoleError("This command is only available to a network server.");
	return _network_server;
}

bool ConHookNeedNetwork()
{
	// Asked first so that a refusal prints one error: without a network, "Not connected" would
	// only be a second one.
	if (!IsNetworkThere()) return false;
	if (!_networking) IConsoleError("Not connected. This command is only available in multiplayer.");
	return _networking;
}

bool ConHookNoNetwork()
{
	if (_networking) IConsoleError("This command is forbidden in multiplayer.");
	return !_networking;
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
			 " - with the game's own keys, scroll console output with space + (up | down)",
			 "",
		 }) {
		IConsolePrint(CC_DEFAULT, line);
	}
	return true;
}

bool ConHelp(Words argv)
{
	// Any other number of words ends here, among them none at all, as when `help help` asks this
	// command for its own usage. Below this line `argv[1]` exists.
	if (argv.size() != 2) return ShowGeneralHelp();

	const IConsoleCmd *command = IConsoleCmdGet(argv[1]);
	if (command == nullptr) {
		const IConsoleAlias *alias = IConsoleAliasGet(argv[1]);
		if (alias == nullptr) {
			IConsoleError("command not found");
			return true;
		}
		// The whole text of the alias is looked up as a name. `dir` stands for `ls` and shows the
		// help of that command, but `del` stands for `rm %+`, which is no command name, so its
		// text is printed instead.
		command = IConsoleCmdGet(alias->cmdline);
		if (command == nullptr) {
			IConsolePrint(CC_ERROR, "ERROR: alias is of special type, please see its execution-line: '" +
										HidePasswordsOfAlias(alias->cmdline) + "'");
			return true;
		}
	}
	// No words means a request for the usage. The hook isn't asked, so the help on a multiplayer
	// command can be read outside of multiplayer as well.
	command->proc({});
	return true;
}

bool ConInfoCmd(Words argv)
{
	if (argv.empty()) return Help("Print out debugging information about a command. Usage: 'info_cmd <cmd>'");
	// False makes `RunCommand` call this again without words, which prints the usage above. The
	// other commands here refuse a wrong number of words in the same way.
	if (argv.size() < 2) return false;

	const IConsoleCmd *command = IConsoleCmdGet(argv[1]);
	if (command == nullptr) {
		IConsoleError("the given command was not found");
		return true;
	}
	IConsolePrint(CC_DEFAULT, "command name: " + argv[1]);
	IConsolePrint(CC_DEFAULT, std::string("command proc: ") + command->proc_name);
	// Being a warning, this line only appears when the developer setting is above 0.
	if (command->hook != nullptr) IConsoleWarning("command is hooked");
	return true;
}

/** Whether a name holds the word that a list was asked for, if any. */
bool IsWanted(const std::string &name, Words argv)
{
	// The filter may match anywhere in the name and minds upper and lower case: `ai` finds
	// `list_ai` as well as `rescan_ai`. Words after it are ignored.
	return argv.size() < 2 || name.find(argv[1]) != std::string::npos;
}

bool ConListCommands(Words argv)
{
	if (argv.empty()) return Help("List all registered commands. Usage: 'list_cmds [<pre-filter>]'");
	// The map is sorted by name, and so is the list.
	for (const auto &[name, command] : _iconsole_cmds) {
		if (IsWanted(name, argv)) IConsolePrint(CC_DEFAULT, name);
	}
	return true;
}

bool ConListAliases(Words argv)
{
	if (argv.empty()) return Help("List all registered aliases. Usage: 'list_aliases [<pre-filter>]'");
	for (const auto &[name, alias] : _iconsole_aliases) {
		// The text of an alias may hold a password, for instance one for `rcon`, so it isn't
		// printed as it is.
		if (IsWanted(name, argv)) IConsolePrint(CC_DEFAULT, name + " => " + HidePasswordsOfAlias(alias.cmdline));
	}
	return true;
}

/* Output. */

bool ConEcho(Words argv)
{
	if (argv.empty()) return Help("Print back the first argument to the console. Usage: 'echo <arg>'");
	if (argv.size() < 2) return false;
	// Only one word is printed; a text with blanks needs quotes around it.
	IConsolePrint(CC_DEFAULT, argv[1]);
	return true;
}

bool ConEchoC(Words argv)
{
	if (argv.empty()) {
		return Help("Print back the first argument to the console in a given colour. Usage: 'echoc <colour> <arg2>'");
	}
	if (argv.size() < 3) return false;
	// `atoi` gives 0 for a word that is no number, so such a word selects colour 0 and not the
	// default. Numbers below 0 or from `TC_END` on fall back to `CC_DEFAULT`.
	const int colour = std::atoi(argv[1].c_str());
	const bool is_colour = colour >= 0 && colour < TC_END;
	IConsolePrint(is_colour ? static_cast<ConsoleColour>(colour) : CC_DEFAULT, argv[2]);
	return true;
}

bool ConClearBuffer(Words argv)
{
	if (argv.empty()) return Help("Clear the console buffer. Usage: 'clear'");
	IConsoleClearBuffer();
	// Has the console window drawn again, now without the old lines.
	SetWindowDirty(WCL_CONSOLE, 0);
	return true;
}

/* Aliases and settings. */

bool ConAlias(Words argv)
{
	if (argv.empty()) {
		return Help(
			"Add a new alias, or redefine the behaviour of an existing alias . Usage: 'alias <name> <command>'");
	}
	// The command has to be typed as one quoted word. In `alias x echo hi` only `echo` would be
	// kept, because words after the third are ignored.
	if (argv.size() < 3) return false;
	if (IConsoleAlias *alias = IConsoleAliasGet(argv[1])) {
		// Changes the entry in place, since registering a name again would be refused. This may
		// happen while the same alias is running, which is why `RunAlias` gets a copy of the text.
		// The new text isn't checked before it is used.
		alias->cmdline = argv[2];
	} else {
		IConsoleAliasRegister(argv[1], argv[2]);
	}
	return true;
}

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

// Shared by both setting commands; `new_game` is passed on to tell which game's value is meant.
// The count includes the command itself: two words show a value, three change it. A value with
// blanks therefore needs quotes, as `setting server_name My Server` has four words and only brings
// up the usage.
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
	// Stricter than the other lists, which ignore further words.
	if (argv.size() > 2) return false;
	IConsoleListSettings(argv.size() == 2 ? argv[1] : "");
	return true;
}

bool ConGamelogPrint(Words argv)
{
	if (argv.empty()) return Help("Print what has changed the rules of this game. Usage: 'gamelog'");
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
	// The command's own name is the first word, so a size of 1 means that no level was given.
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
	// The hook in it may be null, which lets the command run under all circumstances.
	IConsoleCmd command;
};

// Writes the function twice, once as a pointer and once as text for `info_cmd`, so that the two
// can't drift apart. The optional third argument is the hook. When it is left out, `##` drops the
// comma before it.
#define COMMAND(name, proc, ...)                                                                                       \
	{                                                                                                                  \
		name, { proc, #proc, ##__VA_ARGS__ }                                                                           \
	}

// A command that ends or replaces the running game needs a hook that saves it first:
// `ConHookGameSaved`, or `ConHookClientOnly` for joining a server. The commands for AIs have no
// hook and make their checks themselves. The order of the rows doesn't matter as long as each name
// is there once, for a second row with the same name would be refused with an error.
constexpr Command _commands[] = {
	COMMAND("debug_level", ConDebugLevel),
	COMMAND("echo", ConEcho),
	COMMAND("echoc", ConEchoC),
	COMMAND("exec", ConExec),
	COMMAND("exit", ConExit, ConHookGameSaved),
	COMMAND("quit", ConExit, ConHookGameSaved),
	COMMAND("part", ConPart, ConHookGameSaved),
	COMMAND("help", ConHelp),
	COMMAND("info_cmd", ConInfoCmd),
	COMMAND("list_cmds", ConListCommands),
	COMMAND("list_aliases", ConListAliases),
	COMMAND("newgame", ConNewGame, ConHookGameSaved),
	COMMAND("restart", ConRestart, ConHookGameSaved),
	COMMAND("getseed", ConGetSeed),
	COMMAND("getdate", ConGetDate),
	COMMAND("resetengines", ConResetEngines, ConHookNoNetwork),
	COMMAND("return", ConReturn),
	COMMAND("screenshot", ConScreenShot),
	COMMAND("script", ConScript),
	COMMAND("scrollto", ConScrollToTile),
	COMMAND("alias", ConAlias),
	COMMAND("load", ConLoad, ConHookGameSaved),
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

	COMMAND("say", ConSay, ConHookNeedNetwork),
	COMMAND("say_company", ConSayCompany, ConHookNeedNetwork),
	COMMAND("say_client", ConSayClient, ConHookNeedNetwork),
	COMMAND("connect", ConNetworkConnect, ConHookClientOnly),
	COMMAND("reconnect", ConNetworkReconnect, ConHookClientOnly),
	COMMAND("clients", ConNetworkClients, ConHookNeedNetwork),
	COMMAND("status", ConStatus, ConHookServerOnly),
	COMMAND("server_info", ConServerInfo, ConHookServerOnly),
	COMMAND("companies", ConCompanies, ConHookServerOnly),
	COMMAND("join", ConJoinCompany, ConHookNeedNetwork),
	COMMAND("move", ConMoveClient, ConHookServerOnly),
	COMMAND("reset_company", ConResetCompany, ConHookServerOnly),
	COMMAND("company_pw", ConCompanyPassword, ConHookNeedNetwork),
	COMMAND("client_name", ConClientNickChange, ConHookServerOnly),
	COMMAND("rcon", ConRcon, ConHookNeedNetwork),
	COMMAND("kick", ConKick, ConHookServerOnly),
	COMMAND("ban", ConBan, ConHookServerOnly),
	COMMAND("unban", ConUnBan, ConHookServerOnly),
	COMMAND("banlist", ConBanList, ConHookServerOnly),
	COMMAND("pause", ConPauseGame, ConHookServerOnly),
	COMMAND("unpause", ConUnPauseGame, ConHookServerOnly),

	COMMAND("list_ai", ConListAI),
	COMMAND("rescan_ai", ConRescanAI),
	COMMAND("start_ai", ConStartAI),
	COMMAND("stop_ai", ConStopAI),
	COMMAND("reload_ai", ConReloadAI),

	COMMAND("content", ConContent),
};

// Other names for commands, expanded by `ExpandAlias`. With `%+` the typed arguments are passed
// on, each in quotes: `set max_clients 10` becomes `setting "max_clients" "10"`, which has three
// words and changes the value. `max_clients` alone becomes `setting max_clients` and shows it.
// Without a code the arguments are dropped, so `dir` passes nothing on to `ls`. `%A` demands an
// argument: `clean_company` alone ends with an error. The password search follows these texts too,
// so an alias that leads to a password setting needs no entry of its own there.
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
	// Both maps must be empty of these names, as they are after `IConsoleFree`. A second call
	// without that would change nothing and print an error for each row.
	for (const auto &[name, command] : _commands) IConsoleCmdRegister(name, command);
	for (const auto &[name, cmdline] : _aliases) IConsoleAliasRegister(name, cmdline);
}
