/** Which companies the player doesn't want to see in graphs. */
#pragma once

#include "grid/owner_type.h"

/** Stays when the windows close. Only companies that exist are hidden: a new one is always seen. */
extern CompanyMask _legend_excluded_companies;
