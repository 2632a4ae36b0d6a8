/**
 * What companies pay every month, and how they are judged every quarter.
 *
 * A company that ends one quarter after the other in debt is warned, offered for sale, and closed.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/random_func.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/command_type.h"
#include "command/news.h"
#include "command/outside.h"
#include "command/script_event.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/company_news.h"
#include "company/economy.h"
#include "company/performance.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "window/window_func.h"

namespace {

constexpr Month MONTHS_IN_YEAR = 12;
constexpr Month MONTHS_IN_QUARTER = 3;

/** `Economy::cycle` at which a recession is over. */
constexpr int16_t RECESSION_END = -12;

void PayForStations()
{
	const CommandCost maintenance(EXPENSES_PROPERTY, _price[BPR_STATION_VALUE] >> 1);
	for (const Station *st : Station::Iterate()) {
		_current_company = st->owner;
		SubtractMoneyFromCompany(maintenance);
	}
}

void PayForLoans()
{
	const CommandCost fee(EXPENSES_OTHER, _price[BPR_STATION_VALUE] >> 2);
	for (const Company *c : Company::Iterate()) {
		_current_company = c->index;
		/* Rounded so that twelve months are exactly a year. */
		const Money yearly = c->loan * _economy.interest_rate / 100;
		const Money paid_before = yearly * _cur_month / MONTHS_IN_YEAR;
		const Money paid_now = yearly * (_cur_month + 1) / MONTHS_IN_YEAR;
		SubtractMoneyFromCompany(CommandCost(EXPENSES_LOAN_INT, paid_now - paid_before));
		SubtractMoneyFromCompany(fee);
	}
}

void WarnCompany(const Company *c)
{
	AddCompanyNews(NEWS_SUB_COMPANY_TROUBLE, TXT_NEWS_COMPANY_TROUBLE_TITLE, TXT_NEWS_COMPANY_TROUBLE, c);
	BroadcastScriptEvent({.type = AI_ET_COMPANY_IN_TROUBLE, .company = c->index});
}

/** Acts on the money that a company has at the end of a quarter; the company may be gone afterwards. */
void CheckSolvency(Company *c)
{
	if (c->money >= 0) {
		c->quarters_in_debt = 0;
		c->offered_to = 0;
		return;
	}

	switch (++c->quarters_in_debt) {
		case 1: break;
		case 2: WarnCompany(c); break;
		case 3:
			c->offer_value = CalculateCompanyValue(c, false);
			c->offered_to = static_cast<CompanyMask>(1 << c->index); // it does not buy itself
			c->offer_timeout = 0;
			break;
		default:
			if (!_networking && c->index == _local_company) {
				c->offered_to = OFFERED_TO_ALL; // whoever plays alone may go on
				c->quarters_in_debt = 4;
			} else {
				CloseDownCompany(c);
			}
	}
}

void CloseQuarter(Company *c)
{
	std::rotate(c->history.begin(), c->history.end() - 1, c->history.end());
	c->history[0] = c->cur_quarter;
	c->cur_quarter = {};
	if (c->history_count < MAX_HISTORY_QUARTERS) c->history_count++;

	UpdateCompanyRatingAndValue(c, true);
	if (c->preview_block != 0) c->preview_block--;
	CheckSolvency(c);
}

void CloseQuarterOfAll()
{
	for (Company *c : Company::Iterate()) CloseQuarter(c);
	for (WindowClass figures : {WCL_INCOME_GRAPH, WCL_OPERATING_PROFIT, WCL_DELIVERED_CARGO, WCL_PERFORMANCE_HISTORY,
			 WCL_COMPANY_VALUE, WCL_COMPANY_LEAGUE}) {
		SetWindowDirty(figures, 0);
	}
}

/** Good times and recessions take turns. */
void HandleEconomyFluctuations()
{
	if (_settings_game.difficulty.economy != 0) {
		_economy.cycle--;
	} else if (_economy.IsRecession()) {
		_economy.cycle = RECESSION_END; // a steady economy has none
	} else {
		return;
	}

	if (_economy.cycle == 0) {
		_economy.cycle = static_cast<int16_t>(-static_cast<int>(GB(Random(), 0, 2)));
		AddNewsItem(TXT_NEWS_ECONOMY_RECESSION, NEWS_SUB_ECONOMY);
	} else if (_economy.cycle == RECESSION_END) {
		_economy.cycle = static_cast<int16_t>(GB(Random(), 0, 8) + 312);
		AddNewsItem(TXT_NEWS_ECONOMY_RECESSION_OVER, NEWS_SUB_ECONOMY);
	}
}

} // namespace

void CompaniesMonthlyLoop()
{
	PayForStations();
	if (_cur_month % MONTHS_IN_QUARTER == 0) CloseQuarterOfAll();
	if (_settings_game.economy.inflation) {
		AddInflation();
		RecomputePrices();
	}
	PayForLoans();
	_current_company = OWNER_NONE;
	HandleEconomyFluctuations();
}
