/**
 * The looks of industry tiles that do something of their own, as `assets/industry_tiles.txt` numbers them.
 */
#pragma once

#include "industry/industry_type.h"

enum IndustryLook : IndustryGfx {
	GFX_COAL_TOWER_STILL = 0,
	GFX_COAL_TOWER_MOVING = 1,
	GFX_POWER_CHIMNEY = 8,
	GFX_POWER_SPARKS = 10,
	GFX_RIG_HELIPAD = 24, ///< its northern tile becomes a station
	GFX_OIL_PUMP_STILL = 29,
	GFX_OIL_PUMP_MOVING_FIRST = 30,
	GFX_OIL_PUMP_MOVING_LAST = 32,
	GFX_COPPER_TOWER_STILL = 47,
	GFX_COPPER_TOWER_MOVING = 48,
	GFX_COPPER_SMELTER = 49,
	GFX_GOLD_TOWER_STILL = 79,
	GFX_GOLD_TOWER_MOVING = 88,
	GFX_TOY_PRESS = 143,
	GFX_FOUNTAIN_FIRST = 148,
	GFX_FOUNTAIN_LAST = 155,
	GFX_BUBBLE_ORGAN = 161,
	GFX_BUBBLE_CATCHER = 162,
	GFX_TOFFEE_HAMMER = 165,
	GFX_SUGAR_SIEVE = 174,
};
