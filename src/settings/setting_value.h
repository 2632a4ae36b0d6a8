/**
 * Values of settings as numbers and as texts of the configuration file.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "settings/setting_desc.h"

/** The number at `variable`, which is the place of the row's value. */
int64_t ReadSetting(const void *variable, const SettingDesc &row);

/** Stores a number, brought within the row's limits; every number that enters a setting comes through here. */
void Write_ValidateSetting(void *variable, const SettingDesc &row, int32_t value);

/** The text at `variable`; nothing when an optional text is not set. */
std::optional<std::string_view> ReadSettingText(const void *variable, const SettingDesc &row);

/** Stores a text, cut to the row's length. Without a text, an optional one is unset and any other becomes empty. */
void WriteSettingText(void *variable, const SettingDesc &row, std::optional<std::string_view> text);

/** A number with its base told by its beginning: 0x10, 010 or 10. Reads the text's start and says where it ended. */
std::optional<int64_t> ParseNumber(std::string_view text, size_t *end = nullptr);

/** The number that a text of the configuration file means for a row; a text that means none is reported, and is 0. */
int32_t string_to_val(const SettingDesc &row, std::string_view text);

/** Fills an array from a text such as "1,2,3". False, and nothing stored, unless it holds `count` numbers. */
bool load_intlist(std::string_view text, void *array, int count, VarType type);

/** How a value is written in the configuration file. */
std::string FormatSetting(const void *variable, const SettingDesc &row);

/** Knows the climates by their former names too. */
int32_t ConvertLandscape(std::string_view name);
