/**
 * Commands and aliases of the console. Those that players can type are rows of two tables in `console_cmds.cpp`.
 *
 * A command is a function that gets the words of its line, its own name first. Without any words it prints its help and
 * returns true. It returns false when it is used wrongly, and is then called again for its help.
 */
#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>

#include "gui/console/console_func.h"

using IConsoleCmdProc = bool(std::span<const std::string> argv);
/** Whether a command may be used now; says why not. */
using IConsoleHook = bool();

struct IConsoleCmd {
	IConsoleCmdProc *proc;
	const char *proc_name;
	IConsoleHook *hook = nullptr; ///< null: always
};

struct IConsoleAlias {
	std::string cmdline; ///< what it stands for; see `ExpandAlias`
};

/* By name. */

extern std::map<std::string, IConsoleCmd, std::less<>> _iconsole_cmds;
extern std::map<std::string, IConsoleAlias, std::less<>> _iconsole_aliases;

/** The first command of a name stays. */
void IConsoleCmdRegister(const std::string &name, const IConsoleCmd &command);
void IConsoleAliasRegister(const std::string &name, const std::string &cmdline);
/** Null for an unknown name. */
const IConsoleCmd *IConsoleCmdGet(std::string_view name);
IConsoleAlias *IConsoleAliasGet(std::string_view name);

/** Registers everything that players can type. */
void IConsoleStdLibRegister();

/** Prints a line of help. */
void IConsoleHelp(const std::string &text);
/** Prints the help of a command; true, so that commands can end with it. */
template <typename... Lines>
bool Help(const Lines &...lines)
{
	(IConsoleHelp(lines), ...);
	return true;
}

/** Commands have called each other too often, and all of them end. */
bool IsConsoleGivingUp();

/* The log file. */

/** Appends all lines from now on to a file; false when it can't be opened. */
bool OpenConsoleLog(const std::string &path);
bool CloseConsoleLogIfActive();

/* The window and its lines. */

void IConsoleGUIInit();
void IConsoleGUIFree();
void IConsoleGUIPrint(ConsoleColour colour, std::string text);
void IConsoleClearBuffer();
