/**
 * Sounds: what the game asks to be heard.
 */
#pragma once

#include <cstdint>

#include "base/geometry_type.h"
#include "grid/tile_type.h"

struct Vehicle;

/** Heard in the middle, as loud as all effects: windows and news. */
void SndPlayFx(uint16_t sound);
/** Heard from where a rectangle of the whole world's picture is in the view; not at all when it isn't in any. */
void SndPlayScreenCoordFx(uint16_t sound, const Rect &box);
void SndPlayTileFx(uint16_t sound, TileIndex tile);

/* Bell: the world knows where its vehicles are. */

void SndPlayVehicleFx(uint16_t sound, const Vehicle *v);
