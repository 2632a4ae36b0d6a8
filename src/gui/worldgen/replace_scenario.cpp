/*
 * Tells whether the editor's scenario would be lost by comparing its hash with the one from when
 * it was last kept, and lets a caller's callback run at once or after a question.
 */
#include "gui/worldgen/replace_scenario.h"

#include "catalogue/texts/menu.h"
#include "saveload/saveload_func.h"
#include "saveload/state_hash.h"
#include "settings/game_mode.h"

static uint64_t _kept_scenario; ///< 0: it has changed

void MarkScenarioKept()
{
	if (_game_mode == GM_EDITOR) _kept_scenario = ScenarioHash();
}

void MarkScenarioChanged() { _kept_scenario = 0; }

bool IsScenarioUnsaved()
{
	WaitTillSaved(); // that may fail
	return _game_mode == GM_EDITOR && ScenarioHash() != _kept_scenario;
}

void AskToReplaceScenario(StringID caption, Window *asker, QueryCallbackProc *callback)
{
	// If saving fails, the callback isn't called at all, not even with a refusal.
	if (!WaitTillSaved()) return;
	if (!IsScenarioUnsaved()) return callback(asker, true);
	ShowQuery(caption, TXT_MENU_ABANDON_SCENARIO_QUESTION, asker, callback);
}
