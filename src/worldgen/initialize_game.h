/**
 * A clean start for a new or loaded map.
 */
#pragma once

/** Resets all state of the game for a map of this size; the sides are powers of two. */
void InitializeGame(unsigned size_x, unsigned size_y, bool reset_date, bool reset_settings);

/**
 * Removes every object of the game, and what its room remembers of them. Engines stay: they come and go with the
 * add-on files.
 */
void EmptyPools();
