/**
 * The ships' own pathfinder: looks a little ahead and goes where the destination is nearer.
 */
#pragma once

#include "grid/direction_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"

struct Ship;

/** The track to take on the tile ahead, or INVALID_TRACK when the ship should rather turn back. */
Track OPFShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks);
/** Forgets the ways of all ships: there is another map. */
void OPFShipForgetWays();
