/**
 * The state of a game in one number, and as a text.
 *
 * Two games with the same hash are the same for every rule of the game: the map, all objects, the random generator, the
 * date, money and settings. What only one player sees is left out, and so are caches and the history of the game. The
 * number is the same on every machine.
 */
#pragma once

#include <cstdint>
#include <iosfwd>

uint64_t StateHash();
/** Only of what the author of a scenario makes, but for trees: what happens by itself doesn't change it. */
uint64_t ScenarioHash();

/** One line for each field and tile: `diff` of two texts shows where two games differ. */
void DumpState(std::ostream &out);
