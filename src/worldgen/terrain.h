/**
 * The shape of new land.
 *
 * Every map has a void border behind its last column and row, and with freeform edges also in the first ones.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"
#include "worldgen/genworld.h"

/** Heights, water, and the deserts of the tropics. */
void GenerateLandscape(GenWorldMode mode, const FileToLoad &heightmap);
/** Lifts the whole map to a height, with slopes down to its edges where there must be sea. */
void FlatEmptyWorld(uint8_t tile_height);

/* What these are made of. */

/** Lowers land until neighbouring corners differ by one level at most. */
void FixSlopes();
/** Gives a tile its height, and grass unless it belongs to the border. */
void MakeLand(TileIndex tile, unsigned height);

/** Land from noise. */
void GenerateTerrainPerlin();
/** Land from hills of given shapes, as many as the climate wants. */
void GenerateHills();
/** Where the tropics are desert and where rain forest; clear land already looks so afterwards. */
void GenerateTropicZones();
