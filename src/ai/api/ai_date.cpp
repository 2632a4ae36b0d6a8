/*
 * Translates between day numbers and years, months and days for scripts. Negative dates give -1
 * before any conversion is tried.
 */
#include "ai/api/ai_date.h"

#include "ai/script_convert.h"
#include "base/date_func.h"
#include "base/math_func.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIDate),
	METHOD(AIDate, GetCurrentDate),
	METHOD(AIDate, GetYear),
	METHOD(AIDate, GetMonth),
	METHOD(AIDate, GetDayOfMonth),
	METHOD(AIDate, GetDate),
};

} // namespace

const ApiClass AIDate::script_class("AIDate", MEMBERS);

Date AIDate::GetCurrentDate() { return _date; }
int32_t AIDate::GetYear(Date date) { return date < 0 ? -1 : ConvertDateToYMD(date).year; }
// The conversion counts months from 0, scripts from 1; GetDate takes the 1 off again.
int32_t AIDate::GetMonth(Date date) { return date < 0 ? -1 : ConvertDateToYMD(date).month + 1; }
int32_t AIDate::GetDayOfMonth(Date date) { return date < 0 ? -1 : ConvertDateToYMD(date).day; }

Date AIDate::GetDate(int32_t year, int32_t month, int32_t day_of_month)
{
	// The upper bounds are exclusive: MAX_YEAR, month 12 and day 31 still pass.
	const bool exists =
		IsInsideMM(year, 0, MAX_YEAR + 1) && IsInsideMM(month, 1, 13) && IsInsideMM(day_of_month, 1, 32);
	return exists ? ConvertYMDToDate(year, month - 1, day_of_month) : -1;
}
