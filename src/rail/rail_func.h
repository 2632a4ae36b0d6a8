/**
 * What the rest of the game asks of rail tiles.
 */
#pragma once

#include "command/command_type.h"
#include "grid/direction_type.h"
#include "grid/slope_type.h"
#include "grid/track_type.h"
#include "rail/rail_type.h"

struct Train;

/** What track needs on a slope; FOUNDATION_INVALID when it cannot lie there. */
Foundation GetRailFoundation(Slope tileh, TrackBits bits);
/** The cost of a foundation for more track, or why it cannot lie there. */
CommandCost CheckRailSlope(Slope tileh, TrackBits rail_bits, TrackBits existing, TileIndex tile);
/** Whether no train stands on these pieces, or across them. */
CommandCost EnsureNoTrainOnTrackBits(TileIndex tile, TrackBits tracks);
/** The sea rises to a rail tile; true when that changed it. */
bool FloodHalftile(TileIndex tile);

/** Steps until a part that leaves a depot is at the door. */
int TicksToLeaveDepot(const Train *v);
/** Whether the player sees which tracks are reserved. */
bool AreReservationsShown();
/** A depot in a window. */
void DrawTrainDepotSprite(int x, int y, DiagDirection dir, RailType railtype);
