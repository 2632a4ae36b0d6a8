/** What the program is showing: its title screen, a game, or the scenario editor. */
#pragma once

#include <cstdint>

enum GameMode : uint8_t {
	GM_MENU,
	GM_NORMAL,
	GM_EDITOR,
};

extern GameMode _game_mode;

/** While a world is being made; then nobody is asked, and land looks as if it had been there for ever. */
extern bool _generating_world;
