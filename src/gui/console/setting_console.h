/**
 * Settings on the console: shown, listed and changed by name.
 */
#pragma once

#include <cstdint>
#include <string>

/** Prints a value of the game that is shown, or with `new_game` of the next one. */
void IConsoleGetSetting(const std::string &name, bool new_game = false);
void IConsoleSetSetting(const std::string &name, const std::string &value, bool new_game = false);
/** For windows that know a setting by its name, which must exist. */
void IConsoleSetSetting(const std::string &name, int32_t value);

/** Prints all settings whose names hold `filter`. */
void IConsoleListSettings(const std::string &filter = "");
