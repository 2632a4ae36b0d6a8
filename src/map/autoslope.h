/**
 * Land that is reshaped under what stands on it.
 */
#pragma once

#include "command/acting.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"

/** Whether buildings may stay where land changes under them: for companies, and for nobody in the editor. */
inline bool AutoslopeEnabled()
{
	return AllowsAutoslope() &&
		   (_current_company < MAX_COMPANIES || (_current_company == OWNER_NONE && _game_mode == GM_EDITOR));
}
