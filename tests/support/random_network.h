/**
 * Rails, roads and tramways as dense as can be, with depots, stations, crossings, tunnels and bridges.
 *
 * They fill a square in the northern corner of flat land, up to the border of the map.
 */
#pragma once

#include "base/random_func.h"
#include "grid/direction_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "rail/signal_type.h"

constexpr unsigned NETWORK_SIDE = 24;

/** A tile of a square in the northern corner. One number is drawn after the other, so that every compiler agrees. */
TileIndex RandomTile(Randomizer &dice, unsigned side = NETWORK_SIDE);

void LayRandomNetwork(Randomizer &dice, Owner owner);
/** New tracks on a tile, and perhaps signals of these types. */
void LayRandomTracks(Randomizer &dice, TileIndex tile, Owner owner, SignalType first, SignalType last);

/** The direction of a vehicle on a trackdir; corner tracks run N, E, S or W. */
Direction TrackdirToDirection(Trackdir td);
