/**
 * The windows of computer players.
 */
#pragma once

#include "grid/owner_type.h"

/** Who plays the companies of the next game. */
void ShowAIConfigWindow();
/* The scripts that can play a company, and what can be set about its script. */
void ShowAIListWindow(CompanyID slot);
void ShowAISettingsWindow(CompanyID slot);
/** What scripts have to say; that of a company, or INVALID_COMPANY for any. */
void ShowAIDebugWindow(CompanyID show = INVALID_COMPANY);
