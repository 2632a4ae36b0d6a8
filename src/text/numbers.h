/** Numbers, money, bytes and measures as people read them, in the player's units and with the language's separators. */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/strings_type.h"

/** Writes a number with a separator between groups of three digits, and with at least `digits` digits. */
void FormatNumber(std::string &out, int64_t number, std::string_view separator, uint64_t digits = 1);

/** Writes a number with the usual separator. */
void FormatCommaNumber(std::string &out, int64_t number);

/** Writes an amount of money in the player's currency; the short form rounds large ones to thousands or millions. */
void FormatGenericCurrency(std::string &out, int64_t money, bool compact);

/** Writes a number of bytes, as in "4.88 KiB". */
void FormatBytes(std::string &out, int64_t number);

/** What can be measured. */
enum class Measure : uint8_t {
	VELOCITY,
	POWER,
	WEIGHT,
	WEIGHT_SHORT,
	VOLUME,
	VOLUME_SHORT,
	FORCE,
};

/** A value in the player's units, and the text that shows it. */
struct Measured {
	StringID text;
	uint64_t value;
};

Measured ConvertMeasure(Measure measure, int32_t value);
