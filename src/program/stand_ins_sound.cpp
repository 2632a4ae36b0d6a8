/**
 * Stand-ins for sounds: silence.
 */
#include "program/stand_in.h"
#include "sound/sound_func.h"

// Drops each sound at once, wherever it would have come from.
STAND_IN void SndPlayFx(uint16_t) {}
STAND_IN void SndPlayTileFx(uint16_t, TileIndex) {}
STAND_IN void SndPlayVehicleFx(uint16_t, const Vehicle *) {}
