/**
 * What the program says about itself: diagnostics by category, fatal errors, information.
 *
 * A category's level is tested before anything is formatted, so silent diagnostics cost one comparison.
 */
#pragma once

#include <cstdio>
#include <string>

#define PRINTF_LIKE(text, first) __attribute__((format(printf, text, first)))

/* The level of each category: messages up to this level are written. */
extern int _debug_ai_level;
extern int _debug_driver_level;
extern int _debug_grf_level;
extern int _debug_map_level;
extern int _debug_misc_level;
extern int _debug_net_level;
extern int _debug_sprite_level;
extern int _debug_oldloader_level;
extern int _debug_npf_level;
extern int _debug_zodi_level;
extern int _debug_freetype_level;
extern int _debug_sl_level;
extern int _debug_gamelog_level;
extern int _debug_desync_level;
extern int _debug_console_level;

/** Writes a message of a category; use DEBUG, which tests the level first. */
void debug(const char *category, const char *format, ...) PRINTF_LIKE(2, 3);

#define DEBUG(category, level, ...)                                                                                    \
	do {                                                                                                               \
		if (_debug_##category##_level >= (level)) debug(#category, __VA_ARGS__);                                       \
	} while (false)

/** A connection that receives all diagnostics in place of terminal and console; -1 for none. */
extern int _debug_socket;

/** Sets levels from a text such as "2" or "net=6,sl=1". What follows an unknown category is ignored. */
void SetDebugString(const char *text);
/** The levels of all categories as such a text. */
std::string GetDebugString();

/** The time stamp before a logged line, or nothing. */
std::string GetLogPrefix();

/** Ends the program with a crash report: the program itself is at fault. */
[[noreturn]] void error(const char *format, ...) PRINTF_LIKE(1, 2);

/** Ends the program with status 1: its user, or what is installed, is at fault. */
[[noreturn]] void usererror(const char *format, ...) PRINTF_LIKE(1, 2);

/** Tells the person at the terminal something. */
void ShowInfoF(const char *format, ...) PRINTF_LIKE(1, 2);

/* Bells: what else happens when the program speaks. */

/** Whether the player wants lines with date and time. */
bool AreLogLinesDated();
/** Shows a diagnostic in the console. */
void IConsoleDebug(const char *category, const std::string &text);
/** Opens the log from which a game that went wrong can be played again; null when it can't be written. */
FILE *OpenDesyncLog();
/** The program is at fault and will end; the message stays where it is. */
void NoteFatalError(const char *message);
/** The program ends without its usual way out: the screen must be given back. */
void GiveBackScreen();

#define NOT_REACHED() error("NOT_REACHED triggered at line %i of %s", __LINE__, __FILE__)
