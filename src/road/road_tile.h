/**
 * What the commands, the procedures and the pictures of road tiles ask of each other.
 */
#pragma once

#include "grid/slope_type.h"
#include "grid/tile_type.h"
#include "road/road_type.h"

struct TileInfo;

/** Pieces towards edges that lie low: a road with one of them can't be levelled. */
RoadBits GetLowRoadBits(Slope tileh);
/** Whether a level crossing can lie on a slope: its foundation must be level at every edge that is crossed. */
bool CanCrossingLieOnSlope(Slope tileh);
/** Both heads of a tunnel or bridge, and the deck between them, look different now. */
void MarkTunnelBridgeDirty(TileIndex head);

void DrawTile_Road(TileInfo *ti);
