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

/** Whether snow or desert lies beside a road, whatever the town has built there. */
bool AlwaysDrawUnpavedRoads(TileIndex tile, Roadside roadside);
void DrawTile_Road(TileInfo *ti);
