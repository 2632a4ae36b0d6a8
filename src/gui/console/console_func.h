/**
 * The console: lines that the program prints, and lines that it carries out.
 *
 * What is printed goes to one place: to the player who commands a server from afar, to the terminal of a server without
 * a player, or into the window. The log file gets a copy of the last two.
 */
#pragma once

#include <cstdint>
#include <string>

#include "base/log.h"
#include "network/chat.h"

/** What a line is; each kind has a colour of the text palette. What players say has that of their company. */
enum ConsoleColour : uint16_t {
	CC_DEFAULT = 1,
	CC_COMMAND = 2, ///< what the player typed
	CC_ERROR = 3,
	CC_DEBUG = 5,
	CC_INFO = 8,
	CC_WHITE = 12,
	CC_WARNING = 13, ///< also help
};

void IConsolePrint(ConsoleColour colour, const std::string &text);
void IConsolePrintF(ConsoleColour colour, const char *format, ...) PRINTF_LIKE(2, 3);

/** Prints "ERROR: " and the text. */
void IConsoleError(const std::string &text);
/** Prints "WARNING: " and the text, unless the player wants none. */
void IConsoleWarning(const std::string &text);

/** Who gets all lines in place of everybody else; INVALID_CLIENT_ID: nobody. */
extern ClientID _redirect_console_to_client;

/** Reads "on", "off" or a number with its base told by its beginning; false when it is none. */
bool GetArgumentInteger(uint32_t *value, const std::string &arg);

/** The console is there from the start of the program to its end; its log file closes with it. */
void IConsoleInit();
void IConsoleFree();

/** Opens the console, or closes it. */
void IConsoleSwitch();

/** Runs a line as if it had been typed. */
void IConsoleCmdExec(const std::string &line);
