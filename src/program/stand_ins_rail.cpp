/**
 * Stand-ins for railways: there are no tracks.
 */
#include "program/empty_land.h"
#include "program/stand_in.h"
#include "rail/rail_func.h"

STAND_IN Foundation GetRailFoundation(Slope, TrackBits) { return FOUNDATION_NONE; }
STAND_IN bool FloodHalftile(TileIndex) { return false; }
STAND_IN extern const TileTypeProcs _tile_type_rail_procs = EMPTY_LAND;
