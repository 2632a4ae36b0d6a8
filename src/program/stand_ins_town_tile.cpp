/**
 * Stand-ins for the tiles of towns.
 */
#include "program/empty_land.h"
#include "program/stand_in.h"

STAND_IN extern const TileTypeProcs _tile_type_town_procs = EMPTY_LAND;
