/** The calendar. */
#include <gtest/gtest.h>

#include "base/date_func.h"

TEST(Calendar, EveryDayComesBack)
{
	Date date = 0;
	// Chosen around the leap year rules (every 4, not 100, but 400) and both ends of the calendar.
	for (Year year : {0, 1, 4, 100, 400, 1899, 1900, 1999, 2000, 2050, 4'999'999, MAX_YEAR}) {
		date = ConvertYMDToDate(year, 0, 1);
		const Date next = ConvertYMDToDate(year + 1, 0, 1);
		EXPECT_EQ(next - date, IsLeapYear(year) ? DAYS_IN_LEAP_YEAR : DAYS_IN_YEAR) << year;
		// Normally 31 December, so the first day passes as day 1. Date 0 has no day before it and
		// stands in for itself.
		YearMonthDay last = ConvertDateToYMD(date - (date > 0));
		for (; date < next; date++) {
			const YearMonthDay ymd = ConvertDateToYMD(date);
			ASSERT_EQ(ConvertYMDToDate(ymd.year, ymd.month, ymd.day), date);
			ASSERT_TRUE(ymd.year == year && (ymd.day == last.day + 1 || ymd.day == 1)) << date;
			last = ymd;
		}
		EXPECT_TRUE(last.month == 11 && last.day == 31) << year;
	}
	EXPECT_EQ(ConvertDateToYMD(INT32_MAX).year, MAX_YEAR + 1) << "a date from a damaged file";
	EXPECT_EQ(ConvertYMDToDate(ORIGINAL_BASE_YEAR, 0, 1), DAYS_TILL_ORIGINAL_BASE_YEAR);
	// Months count from 0, so this is February, and its day 29 runs over into 1 March.
	EXPECT_EQ(ConvertYMDToDate(1900, 1, 29), ConvertYMDToDate(1900, 2, 1)) << "1900 had no 29 February";
}
