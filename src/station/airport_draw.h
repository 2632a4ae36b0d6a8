/**
 * The look of airport tiles.
 */
#pragma once

#include <cstdint>

struct DrawTileSprites;

/** The look with a number, in a frame of its animation. */
const DrawTileSprites *GetAirportTileLayout(uint8_t gfx, uint8_t frame);
