/**
 * Stand-ins for the windows of options: nothing opens.
 */
#include "gui/options/cheat_gui.h"
#include "gui/options/music_gui.h"
#include "program/stand_in.h"
#include "worldgen/reset.h"

STAND_IN void ShowCheatWindow() {}
STAND_IN void ShowMusicWindow() {}
