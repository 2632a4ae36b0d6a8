/** The calendar: days counted from the year 0, and years with months and days. */
#pragma once

#include "base/date_type.h"

/* The game's today, as every player has it. */
extern Date _date;
extern DateFract _date_fract;
extern Year _cur_year; ///< of `_date`, as the next one
extern Month _cur_month;
extern uint16_t _tick_counter; ///< every tick of the game, also of its title screen

/** Makes a date today; the time of the day stays. */
void SetDate(Date date);

constexpr bool IsLeapYear(Year year) { return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0); }

/** The year, month and day of a date; one that the calendar lacks counts as its first or last day. */
YearMonthDay ConvertDateToYMD(Date date);

/** The date of a day; 29 February of a common year is 1 March. */
Date ConvertYMDToDate(Year year, Month month, Day day);
