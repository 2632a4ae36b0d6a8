/**
 * Sounds of add-ons.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"

struct GRFFile;

/** A sound as the file numbers it. */
void PlayTileSound(const GRFFile *file, uint16_t sound_id, TileIndex tile);
