/**
 * Stand-ins for railways and roads: no company can build any.
 */
#include "program/stand_in.h"
#include "rail/pbs.h"
#include "rail/rail_func.h"

STAND_IN Train *GetTrainForReservation(TileIndex, Track) { return nullptr; }
STAND_IN Foundation GetRailFoundation(Slope, TrackBits) { return FOUNDATION_NONE; }
STAND_IN bool FloodHalftile(TileIndex) { return false; }
