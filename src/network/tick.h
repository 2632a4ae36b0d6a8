/**
 * Bell: all players are ready for the next tick of the game. The program answers.
 */
#pragma once

/** One tick of the game. */
void StateGameLoop();
