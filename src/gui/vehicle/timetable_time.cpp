/** How times of timetables are told. */
#include "base/date_type.h"
#include "catalogue/texts/timetable.h"
#include "gui/vehicle/order_gui.h"
#include "settings/client_settings.h"
#include "text/strings_func.h"

// The unit is itself a string, passed by its ID. Days are cut to whole ones, so less than
// DAY_TICKS gives 0.
void SetTimetableParams(int unit_param, int number_param, int ticks)
{
	const bool in_ticks = _settings_client.gui.timetable_in_ticks;
	SetDParam(unit_param, in_ticks ? TXT_TIMETABLE_TICKS : TXT_TIMETABLE_DAYS);
	SetDParam(number_param, in_ticks ? ticks : ticks / DAY_TICKS);
}
