/**
 * What all pathfinders ask about the places where vehicles want to go.
 */
#pragma once

#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "station/station_type.h"

struct Train;

/** The tile of a station that is nearest to another one, as far as its rectangle tells. */
TileIndex GetNearestStationTile(StationID station, StationType type, TileIndex from);
/** Whether a train that has come to a waypoint finds a free place to wait, there or before the next junction. */
bool CanTrainWaitBehind(const Train *v, TileIndex tile, Trackdir td);
