/**
 * Stand-ins for companies: their records come and go, and nobody hears of it.
 */
#include "company/company_base.h"
#include "program/stand_in.h"

STAND_IN Company::~Company() {}
STAND_IN void Company::PostDestructor(size_t) {}
