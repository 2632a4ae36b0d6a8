/** The windows of stations. */
#pragma once

#include "grid/owner_type.h"

void ShowCompanyStations(CompanyID company);
