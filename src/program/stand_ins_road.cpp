/**
 * Stand-ins for roads.
 */
#include "program/empty_land.h"
#include "program/stand_in.h"

STAND_IN extern const TileTypeProcs _tile_type_road_procs = EMPTY_LAND;
