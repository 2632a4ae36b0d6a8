/**
 * Changes of the whole game: new, loaded, saved, the editor, the title screen.
 */
#pragma once

#include <string>

#include "files/file_to_load.h"
#include "files/fileio.h"
#include "settings/game_mode.h"
#include "settings/switch_mode.h"

/** Add-ons number their engines, houses and industries anew. */
void InitializeDynamicVariables();

/** The title screen with its game. */
void LoadIntroGame();

/**
 * Loads a game for a mode. When that fails after the running game was given up, that goes on. If it can't, either, it
 * is kept as a savegame, and another one takes its place: a new world on a server, an empty one in the editor, else the
 * title screen.
 */
bool SafeSaveOrLoad(const std::string &filename, SaveOrLoadMode mode, GameMode newgm, Subdirectory subdir);

/** Tells the player why his game wasn't saved by itself. */
void ShowAutosaveError();
