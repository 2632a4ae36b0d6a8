/**
 * The game's clock, and the regular work of each day, month and year.
 *
 * Invariant: the order of this work is part of the game's rules. Every player of a network game draws the same random
 * numbers in it.
 */
#include "program/calendar.h"

#include "base/date_func.h"
#include "cargo/subsidy.h"
#include "catalogue/texts/news.h"
#include "command/news.h"
#include "command/outside.h"
#include "company/company_func.h"
#include "gui/company/highscore_gui.h"
#include "gui/main/main_gui.h"
#include "industry/industry_func.h"
#include "network/network_func.h"
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "settings/currency.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/switch_mode.h"
#include "station/station_func.h"
#include "town/town_func.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_tick.h"
#include "window/window_func.h"
#include "worldgen/reset.h"

namespace {

/** Months between two automatic saves, for each choice of the player; 0: never. */
constexpr uint8_t _autosave_months[] = {0, 1, 3, 6, 12};

bool IsAutosaveMonth()
{
	const uint8_t months = _autosave_months[_settings_client.gui.autosave];
	return months != 0 && _cur_month % months == 0;
}

void OnNewDay()
{
	NetworkChatMessageDailyLoop();
	DisasterDailyLoop();
	IndustryDailyLoop();
	SetWindowWidgetDirty(WCL_STATUS_BAR, 0, 0);
	EnginesDailyLoop();
	SetWindowClassesDirty(WCL_TOWN_VIEW);
	SetWindowClassesDirty(WCL_CHEATS); // one of them changes the date
}

void OnNewMonth()
{
	if (IsAutosaveMonth()) {
		_do_autosave = true;
		RedrawAutosave();
	}

	CompaniesMonthlyLoop();
	SubsidyMonthlyLoop();
	EnginesMonthlyLoop();
	TownsMonthlyLoop();
	IndustryMonthlyLoop();
	StationMonthlyLoop();
	if (_network_server) NetworkServerMonthlyLoop();
}

/** The calendar ends; the last year begins again. */
void RepeatLastYear()
{
	_cur_year = MAX_YEAR;
	_date -= DAYS_IN_LEAP_YEAR;
	for (Vehicle *v : Vehicle::Iterate()) v->last_service_date -= DAYS_IN_LEAP_YEAR;
	NetworkInitChatMessage(); // they go by the date
}

/** The game's currency becomes the euro when its year has come. */
void CheckSwitchToEuro()
{
	const Year to_euro = _currency_specs[_settings_game.locale.currency].to_euro;
	if (to_euro == CF_NOEURO || to_euro == CF_ISEURO || _cur_year < to_euro) return;

	_settings_game.locale.currency = CURRENCY_EURO;
	AddNewsItem(TXT_NEWS_ECONOMY_EURO, NEWS_SUB_ECONOMY);
}

void OnNewYear()
{
	CompaniesYearlyLoop();
	VehiclesYearlyLoop();
	TownsYearlyLoop();
	InvalidateWindowClassesData(WCL_BUILD_STATION);
	if (_network_server) NetworkServerYearlyLoop();

	if (_cur_year == _settings_client.gui.semaphore_build_before) ResetSignalVariant(0);

	if (_cur_year == END_YEAR) {
		ShowEndGameChart();
	} else if (_cur_year > MAX_YEAR) {
		RepeatLastYear();
	}

	if (_settings_client.gui.auto_euro) CheckSwitchToEuro();
}

} // namespace

void IncreaseDate()
{
	_tick_counter++;
	if (_game_mode == GM_MENU) return;

	_date_fract++;
	if (_date_fract < DAY_TICKS) return;
	_date_fract = 0;
	_date++;
	OnNewDay();

	const YearMonthDay today = ConvertDateToYMD(_date);
	if (today.month == _cur_month) return;
	_cur_month = today.month;
	OnNewMonth();

	if (today.year == _cur_year) return;
	_cur_year = today.year;
	OnNewYear();
}
