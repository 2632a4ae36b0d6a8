/**
 * The game's clock.
 */
#pragma once

/** The year whose beginning ends the game's count; play may go on. */
inline constexpr int END_YEAR = 2051;

/** One tick. A new day, month or year sets off the regular work of the whole game. */
void IncreaseDate();
