/**
 * Sounds of add-ons.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"

struct GRFFile;

/** The game's number of a sound; there may be none. A file counts its own from behind the built-in ones. */
uint16_t MapGRFSound(const GRFFile *file, uint16_t sound_id);
/** A sound as the file numbers it. */
void PlayTileSound(const GRFFile *file, uint16_t sound_id, TileIndex tile);
