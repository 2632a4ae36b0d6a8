/**
 * What the program shall show next: a new game, a loaded one, the editor, its title screen.
 *
 * Whoever wants to change the whole game leaves the request here. It is carried out before the next frame, when no
 * window and no command is in the middle of something. One that is left while another is carried out is lost.
 */
#pragma once

#include <cstdint>

#include "base/strings_type.h"

enum SwitchMode : uint8_t {
	SWITCH_NONE,
	SWITCH_NEW_GAME,
	SWITCH_RESTART_GAME, ///< another world with the settings of the running game
	SWITCH_EDITOR,
	SWITCH_LOAD_GAME,
	SWITCH_MENU,
	SWITCH_SAVE_GAME,
	SWITCH_RANDOM_LAND,    ///< in the editor
	SWITCH_EDIT_SCENARIO,  ///< load into the editor
	SWITCH_PLAY_SCENARIO,  ///< load as a new game
	SWITCH_PLAY_HEIGHTMAP, ///< a new game on the chosen heightmap
	SWITCH_EDIT_HEIGHTMAP, ///< in the editor
	SWITCH_END,
};

extern SwitchMode _switch_mode;
extern StringID _switch_mode_errorstr; ///< what the player reads after the change; INVALID_STRING_ID: nothing
extern bool _switch_mode_to_servers;   ///< the title screen comes with the list of servers
extern bool _do_autosave;              ///< an automatic save is due, before the next frame, too
