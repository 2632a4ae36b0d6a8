/** What the program is showing: its title screen, a game, or the scenario editor. */
#pragma once

#include <cstdint>

enum GameMode : uint8_t {
	GM_MENU,
	GM_NORMAL,
	GM_EDITOR,
};

extern GameMode _game_mode;
