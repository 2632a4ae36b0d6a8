/**
 * The snow line: above this height, in world units, the arctic climate has snow. An add-on can let it change with the
 * seasons.
 */
#pragma once

#include <cstdint>

constexpr unsigned SNOW_LINE_MONTHS = 12;
constexpr unsigned SNOW_LINE_DAYS = 32; ///< by day of the month; the first of each row is not used

bool IsSnowLineSet();
void SetSnowLine(const uint8_t table[SNOW_LINE_MONTHS][SNOW_LINE_DAYS]);
void ClearSnowLine();

/** Today. */
uint8_t GetSnowLine();
/** In the whole year. */
uint8_t HighestSnowLine();
uint8_t LowestSnowLine();
