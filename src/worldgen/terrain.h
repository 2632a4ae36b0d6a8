/**
 * The shape of new land.
 */
#pragma once

#include <cstdint>

#include "worldgen/genworld.h"

/** Heights, water, and the deserts of the tropics. */
void GenerateLandscape(GenWorldMode mode);
/** Lifts the whole map to a height, with slopes down to its edges where there must be sea. */
void FlatEmptyWorld(uint8_t tile_height);
