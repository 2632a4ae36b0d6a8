/**
 * Bell: all players are ready for the next tick of the game, or that of a server takes its place. The program answers.
 */
#pragma once

#include <string>

/** One tick of the game. */
void StateGameLoop();
/** Saves the game under the next of the names that take turns. */
void DoAutosave();
/** Plays a saved game from here on; false when it can't be loaded. */
bool LoadGameOfServer(const std::string &path);
