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

/** Half a world is no game, and a scenario in which nothing was done is where it came from. */
static bool IsWorthSaving()
{
	if (!_settings_client.gui.autosave_on_exit || IsGeneratingWorld()) return false;
	return _game_mode == GM_NORMAL || IsScenarioUnsaved();
}

/** Whoever was told to end while a world was made or loaded does so before anybody has seen it. */
static bool IsAnybodyPlaying() { return _realtime_tick != 0; }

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

void HandleEndSignal()
{
	if (IsAnybodyPlaying()) SaveBeforeExit();
}

void RescueBeforeExit()
{
	RescueSaving();
	if (IsAnybodyPlaying() && IsWorthSaving()) RescueGame();
}
