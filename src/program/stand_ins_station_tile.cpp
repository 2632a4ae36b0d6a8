/**
 * Stand-ins for the tiles of stations.
 */
#include "program/empty_land.h"
#include "program/stand_in.h"
#include "station/station_build.h"

STAND_IN CommandCost ClearTile_Station(TileIndex, DoCommandFlag) { return CMD_ERROR; }
STAND_IN extern const TileTypeProcs _tile_type_station_procs = EMPTY_LAND;
