/**
 * What becomes of a game over the years: whether its world lives on, and how much memory it takes.
 */
#pragma once

#include <functional>

/**
 * Plays on, and writes a line at each new year: memory in use, the vehicles of each kind with last year's profit in
 * thousands, how many of them lose money, have lost their way or have not moved for a month, people and industries.
 */
void TellYears(const std::function<void()> &play_tick, int years);
