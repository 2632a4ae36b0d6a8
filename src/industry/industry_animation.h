/**
 * The looks of industry tiles that do something of their own, and what moves on them.
 */
#pragma once

#include "grid/tile_type.h"
#include "industry/industry_type.h"

enum IndustryGraphics : IndustryGfx {
	GFX_COAL_MINE_TOWER_NOT_ANIMATED = 0,
	GFX_COAL_MINE_TOWER_ANIMATED = 1,
	GFX_POWERPLANT_CHIMNEY = 8,
	GFX_POWERPLANT_SPARKS = 10,
	GFX_OILRIG_1 = 24,
	GFX_OILWELL_NOT_ANIMATED = 29,
	GFX_OILWELL_ANIMATED_1 = 30,
	GFX_OILWELL_ANIMATED_2 = 31,
	GFX_OILWELL_ANIMATED_3 = 32,
	GFX_COPPER_MINE_TOWER_NOT_ANIMATED = 47,
	GFX_COPPER_MINE_TOWER_ANIMATED = 48,
	GFX_COPPER_MINE_CHIMNEY = 49,
	GFX_GOLD_MINE_TOWER_NOT_ANIMATED = 79,
	GFX_GOLD_MINE_TOWER_ANIMATED = 88,
	GFX_TOY_FACTORY = 143,
	GFX_PLASTIC_FOUNTAIN_FIRST = 148,
	GFX_PLASTIC_FOUNTAIN_LAST = 155,
	GFX_BUBBLE_GENERATOR = 161,
	GFX_BUBBLE_CATCHER = 162,
	GFX_TOFFEE_QUARRY = 165,
	GFX_SUGAR_MINE_SIEVE = 174,
};

/** In the toffee quarry's animation, this frame is the blow of the hammer. */
constexpr uint8_t TOFFEE_HAMMER_DOWN = 255;
constexpr unsigned TOFFEE_FRAMES = 70;

/** How far the toffee hammer is lifted in a frame; TOFFEE_HAMMER_DOWN at the blow. */
uint8_t GetToffeeHammerLift(unsigned frame);

/** A tick of a tile that moves. */
void AnimateTile_Industry(TileIndex tile);
/** The turn of a finished tile: what moves starts or stops, and what smokes gives off smoke. */
void StartIndustryTileWork(TileIndex tile);
