/**
 * Texts above the map that last for a while: how full a vehicle is, and what a transfer is worth.
 */
#pragma once

#include <cstdint>

#include "base/money.h"
#include "base/strings_type.h"

/** How far above a vehicle they begin. What it has earned rises from above the percentage, not through it. */
constexpr int PERCENT_ABOVE_VEHICLE = 20;
constexpr int EARNINGS_ABOVE_VEHICLE = 46;

/** Returns the text's number for the next two; `string` tells whether it loads or unloads. */
uint16_t ShowFillingPercent(int x, int y, int z, uint8_t percent, StringID string);
void UpdateFillingPercent(uint16_t text_effect, uint8_t percent, StringID string);
/** Sets the number to INVALID_TEXT_EFFECT_ID. */
void HideFillingPercent(uint16_t *text_effect);
/** What a transfer is worth. */
void ShowFeederIncomeAnimation(int x, int y, int z, Money amount);
