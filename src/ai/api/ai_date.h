#pragma once

#include <cstdint>

#include "ai/ai_object.h"
#include "ai/script_class.h"
#include "base/date_type.h"

/** The calendar. A date is a number of days. */
class AIDate : public AIObject {
public:
	static const ApiClass script_class;

	/** Today. */
	static Date GetCurrentDate();
	/** The year of a date; -1 for a negative date. */
	static int32_t GetYear(Date date);
	/** The month of a date, from 1 to 12; -1 for a negative date. */
	static int32_t GetMonth(Date date);
	/** The day of the month, from 1 to 31; -1 for a negative date. */
	static int32_t GetDayOfMonth(Date date);
	/** The date of a day; -1 when there are no such years, months or days. */
	static Date GetDate(int32_t year, int32_t month, int32_t day_of_month);
};
