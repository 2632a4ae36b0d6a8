/**
 * Stand-ins for the looks of railways: nothing is seen of them.
 */
#include "program/stand_in.h"
#include "rail/rail_tile.h"

STAND_IN void DrawTile_Track(TileInfo *) {}
