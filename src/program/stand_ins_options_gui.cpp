/**
 * Stand-ins for the windows of options: nothing opens.
 */
#include "command/clicked.h"
#include "gui/options/cheat_gui.h"
#include "gui/options/music_gui.h"
#include "gui/options/settings_gui.h"
#include "program/stand_in.h"
#include "worldgen/reset.h"

STAND_IN void ShowCheatWindow() {}
STAND_IN void ShowMusicWindow() {}
STAND_IN void ShowGameOptions() {}
STAND_IN void ShowGameDifficulty() {}
