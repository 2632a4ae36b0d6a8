/**
 * Bell: all players are ready for the next tick of the game, or the game of a server has come. The program answers.
 */
#pragma once

#include <string>

/** One tick of the game. */
void StateGameLoop();
/** Plays a saved game from here on; false when it can't be loaded. */
bool LoadGameOfServer(const std::string &path);
