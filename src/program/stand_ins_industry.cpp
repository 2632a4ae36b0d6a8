/**
 * Stand-ins for industries: there are none.
 */
#include "industry/industry.h"
#include "industry/industry_func.h"
#include "industry/industrytype.h"
#include "program/stand_in.h"

// Keeps the world free of industry work: generating makes none, the loops change nothing, and
// destroying a record has no effects on others.
STAND_IN Industry::~Industry() {}
STAND_IN void Industry::PostDestructor(size_t) {}
STAND_IN void OnTick_Industry() {}
STAND_IN void IndustryDailyLoop() {}
STAND_IN void IndustryMonthlyLoop() {}
STAND_IN void GenerateIndustries() {}
STAND_IN void ResetIndustries() {}
