/**
 * What the program shall show next: a new game, a loaded one, the editor, its title screen.
 *
 * Whoever wants to change the whole game asks for it here, with all that belongs to the change. It is carried out
 * before the next frame, when no window and no command is in the middle of something. One that is asked for while
 * another is carried out is lost.
 */
#pragma once

#include <cstdint>

#include "base/strings_type.h"
#include "files/file_to_load.h"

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
	SWITCH_PLAY_HEIGHTMAP, ///< a new game on a heightmap
	SWITCH_EDIT_HEIGHTMAP, ///< in the editor
};

struct GameSwitch {
	SwitchMode mode = SWITCH_NONE;
	FileToLoad file = {};                 ///< or the one to save, which only has a name
	StringID message = INVALID_STRING_ID; ///< what the player reads afterwards
	bool shows_servers = false;           ///< the title screen comes with their list
};

/** Takes the place of what was asked for before. */
void RequestSwitch(GameSwitch wanted);
/** What was asked for, until it is done. */
const GameSwitch &RequestedSwitch();

extern bool _do_autosave; ///< an automatic save is due, before the next frame, too
