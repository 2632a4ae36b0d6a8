/**
 * What moves on industry tiles.
 */
#pragma once

#include "grid/tile_type.h"

/** In the toffee quarry's animation, this frame is the blow of the hammer. */
constexpr uint8_t TOFFEE_HAMMER_DOWN = 255;

/** How far the toffee hammer is lifted in a frame; TOFFEE_HAMMER_DOWN at the blow. */
uint8_t GetToffeeHammerLift(unsigned frame);

/** A tick of a tile that moves. */
void AnimateTile_Industry(TileIndex tile);
/** The turn of a finished tile: what moves starts or stops, and what smokes gives off smoke. */
void StartIndustryTileWork(TileIndex tile);
