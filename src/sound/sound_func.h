/**
 * Sounds: what the game asks to be heard.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"

struct Vehicle;

/** Heard in the middle, as loud as all effects: windows and news. */
void SndPlayFx(uint16_t sound);
/** Heard from where the tile or vehicle is in the view. */
void SndPlayTileFx(uint16_t sound, TileIndex tile);
void SndPlayVehicleFx(uint16_t sound, const Vehicle *v);
