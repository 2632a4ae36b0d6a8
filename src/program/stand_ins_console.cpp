/**
 * Stand-ins for the console: its lines go to the terminal.
 */
#include <cstdio>

#include "base/log.h"
#include "gui/console/console_func.h"
#include "program/stand_in.h"

STAND_IN void IConsolePrint(ConsoleColour, const std::string &text) { std::puts(text.c_str()); }
STAND_IN void IConsoleError(const std::string &text) { IConsolePrint(CC_ERROR, "ERROR: " + text); }
STAND_IN void IConsoleDebug(const char *, const std::string &) {}
