/**
 * Stand-ins for the tiles of stations.
 */
#include "program/stand_in.h"
#include "station/station_build.h"

STAND_IN CommandCost ClearTile_Station(TileIndex, DoCommandFlag) { return CMD_ERROR; }
