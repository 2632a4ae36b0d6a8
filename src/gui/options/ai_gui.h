/** The windows of computer players. */
#pragma once

#include "grid/owner_type.h"

void ShowAIConfigWindow();
/** What scripts have to say; that of a company, or INVALID_COMPANY for any. */
void ShowAIDebugWindow(CompanyID show = INVALID_COMPANY);
