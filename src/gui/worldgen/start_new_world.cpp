/** The last step of the windows that make new worlds, and the ways to do so without one. */
#include <utility>

#include "catalogue/sounds.h"
#include "gui/worldgen/genworld_gui.h"
#include "newgrf/grf_config.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/switch_mode.h"
#include "sound/sound_func.h"
#include "window/window_func.h"
#include "worldgen/reset.h"

// Land and heightmaps lead to the editor or to a game depending on where the player is now; a flat
// scenario leads to the editor from anywhere.
static SwitchMode GetSwitchModeFor(GenenerateLandscapeWindowMode mode)
{
	const bool is_editor = _game_mode == GM_EDITOR;
	switch (mode) {
		case GLWM_HEIGHTMAP: return is_editor ? SWITCH_EDIT_HEIGHTMAP : SWITCH_PLAY_HEIGHTMAP;
		case GLWM_SCENARIO: return SWITCH_EDITOR;
		default: return is_editor ? SWITCH_RANDOM_LAND : SWITCH_NEW_GAME;
	}
}

void StartGeneratingLandscape(GenenerateLandscapeWindowMode mode, FileToLoad heightmap)
{
	DeleteAllNonVitalWindows();
	MakeNewgameSettingsLive();
	ResetGRFConfig(true);
	SndPlayFx(SND_CLICK);
	// Requested last, once the settings are live; the file moves into the request and is empty
	// here afterwards.
	RequestSwitch({.mode = GetSwitchModeFor(mode), .file = std::move(heightmap)});
}

void StartNewGameWithoutGUI(uint32_t seed)
{
	// The seed travels only through these settings, so it must be stored before they are made live
	// in the call below.
	_settings_newgame.game_creation.generation_seed = seed;
	StartGeneratingLandscape(GLWM_GENERATE);
}

void StartScenarioEditor() { StartGeneratingLandscape(GLWM_SCENARIO); }
