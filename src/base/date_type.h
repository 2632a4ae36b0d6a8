/**
 * The calendar's units: days since 1 January of year 0 (Gregorian, also before its invention), and ticks within a day.
 */
#pragma once

#include <cstdint>

using Date = int32_t;       ///< days since 1 January of year 0
using DateFract = uint16_t; ///< ticks since the day began, below DAY_TICKS
using Year = int32_t;
using Month = uint8_t; ///< 0 is January
using Day = uint8_t;   ///< 1 to 31

inline constexpr int DAY_TICKS = 74;
inline constexpr int DAYS_IN_YEAR = 365;
inline constexpr int DAYS_IN_LEAP_YEAR = 366;

inline constexpr Year MIN_YEAR = 0;
inline constexpr Year MAX_YEAR = 5'000'000;

/** Add-ons and old savegames count their dates from this year's first day. */
inline constexpr Year ORIGINAL_BASE_YEAR = 1920;
inline constexpr Date DAYS_TILL_ORIGINAL_BASE_YEAR = 701'265;

inline constexpr Date INVALID_DATE = -1;

struct YearMonthDay {
	Year year = 0;
	Month month = 0;
	Day day = 1;
};
