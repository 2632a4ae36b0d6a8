/** The calendar: days counted from the year 0, and years with months and days. */
#include "base/date_func.h"

#include <algorithm>
#include <iterator>

#include "base/math_func.h"

Date _date;
DateFract _date_fract;
Year _cur_year;
Month _cur_month;
uint16_t _tick_counter;

/** On which day of a leap year each month begins. */
static constexpr uint16_t _accum_days_for_month[] = {0, 31, 60, 91, 121, 152, 182, 213, 244, 274, 305, 335};

static constexpr int FIRST_OF_MARCH = 60; ///< of a leap year, counted from 0

/** The days before a year. */
static constexpr Date DaysTillYear(Year year)
{
	if (year == 0) return 0;
	return DAYS_IN_YEAR * year + (year - 1) / 4 - (year - 1) / 100 + (year - 1) / 400 + 1;
}

YearMonthDay ConvertDateToYMD(Date date)
{
	constexpr Date LAST_DATE = DaysTillYear(MAX_YEAR + 2) - 1; // whoever ends a year looks at the next one
	date = Clamp(date, 0, LAST_DATE);
	constexpr Date DAYS_IN_400_YEARS = DaysTillYear(400);
	Year year = static_cast<Year>(int64_t{date} * 400 / DAYS_IN_400_YEARS);
	while (DaysTillYear(year) > date) year--;
	while (DaysTillYear(year + 1) <= date) year++;

	int day = date - DaysTillYear(year);
	if (!IsLeapYear(year) && day >= FIRST_OF_MARCH - 1) day++;
	const auto *month = std::upper_bound(std::begin(_accum_days_for_month), std::end(_accum_days_for_month), day) - 1;
	return {
		.year = year,
		.month = static_cast<Month>(month - _accum_days_for_month),
		.day = static_cast<Day>(day - *month + 1),
	};
}

Date ConvertYMDToDate(Year year, Month month, Day day)
{
	int days = _accum_days_for_month[month] + day - 1;
	if (!IsLeapYear(year) && days >= FIRST_OF_MARCH) days--;
	return DaysTillYear(year) + days;
}

void SetDate(Date date)
{
	_date = date;
	const YearMonthDay today = ConvertDateToYMD(date);
	_cur_year = today.year;
	_cur_month = today.month;
}
