/** The pool of companies. */
#include "company/company_base.h"

CompanyPool _company_pool("Company");

Colours _company_colours[MAX_COMPANIES];
uint8_t _cur_company_tick_index;
unsigned _next_competitor_start;
