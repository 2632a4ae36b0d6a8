/**
 * Leaving the program.
 *
 * With `autosave_on_exit` the player finds his last game again, whichever way the program ended. Invariant: only a game
 * that somebody could play takes the place of the one before.
 */
#include "program/leaving.h"

#include "gui/main/main_gui.h"
#include "gui/worldgen/replace_scenario.h"
#include "program/mode_switch.h"
#include "saveload/saveload_func.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "video/frame.h"

/** Whoever leaves while a world is made or loaded does so before anybody has seen it. */
static bool HasAnybodyPlayed() { return !IsGeneratingWorld() && _realtime_tick != 0; }

/** A scenario in which nothing was done is where it came from. */
static bool IsWorthSaving()
{
	if (!_settings_client.gui.autosave_on_exit || !HasAnybodyPlayed()) return false;
	return _game_mode == GM_NORMAL || IsScenarioUnsaved();
}

bool SaveBeforeExit() { return !IsWorthSaving() || DoExitSave(); }

void HandleExitGameRequest()
{
	if (!WaitTillSaved()) return;
	const bool saves = _settings_client.gui.autosave_on_exit;
	if (_game_mode == GM_MENU || (saves && SaveBeforeExit())) {
		_exit_game = true;
		return;
	}
	AskExitGame();
	if (saves) ShowAutosaveError();
}

void HandleEndSignal() { SaveBeforeExit(); }

void RescueBeforeExit()
{
	RescueSaving();
	if (IsWorthSaving()) RescueGame();
}
