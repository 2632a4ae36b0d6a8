/** The pool of companies. */
#include "company/company_base.h"

#include "command/clicked.h"
#include "window/window_func.h"

// Keeps the pool and the state shared by all companies, and tidies up when one goes. The
// destructor still has the company and closes its windows; PostDestructor gets just the number and
// refreshes windows that list companies.
CompanyPool _company_pool("Company");

Colours _company_colours[MAX_COMPANIES];
uint8_t _cur_company_tick_index;
unsigned _next_competitor_start;

Company::Company(StringID name_id, bool is_ai) : name_id(name_id), is_ai(is_ai) {}

Company::~Company()
{
	// Emptying the whole pool skips this tidying.
	if (CleaningPool()) return;
	DeleteCompanyWindows(this->index);
	StopSendingToCompany(this->index);
}

void Company::PostDestructor(size_t index)
{
	const int company = static_cast<int>(index);
	InvalidateWindowData(WCL_GRAPH_LEGEND, 0, company);
	InvalidateWindowData(WCL_PERFORMANCE_DETAIL, 0, company);
	InvalidateWindowData(WCL_COMPANY_LEAGUE, 0, LIST_REBUILD);
	InvalidateWindowData(WCL_ERRMSG, 0);
}
