/**
 * Stand-ins for the tiles of industries.
 */
#include "program/empty_land.h"
#include "program/stand_in.h"

STAND_IN extern const TileTypeProcs _tile_type_industry_procs = EMPTY_LAND;
