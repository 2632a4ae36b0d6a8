/**
 * What keeps signals up to date.
 *
 * Invariant: outside a command, every block signal agrees with its block.
 */
#pragma once

#include "grid/direction_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "rail/signal_type.h"

/** Notes that a track piece changed; the blocks at both its ends are looked at when the command is over. */
void AddTrackToSignalBuffer(TileIndex tile, Track track, Owner owner);
/** The same for one side of a tile; INVALID_DIAGDIR for a depot, or the head of a tunnel or bridge. */
void AddSideToSignalBuffer(TileIndex tile, DiagDirection side, Owner owner);
/** Brings the signals of all noted blocks up to date, when the command is over. */
void UpdateSignalsInBuffer();
/** The same before it is over; tells whether trains need paths in the block at this side. */
bool IsBlockWithPaths(TileIndex tile, DiagDirection side, Owner owner);

/** Brings a block up to date at once, and tells what a train finds there that enters from this side. */
SignalSegmentState UpdateSignalsOnSegment(TileIndex tile, DiagDirection side, Owner owner);
/** The same for the blocks at both ends of a track piece; tells of the one at its second side. */
SignalSegmentState SetSignalsOnBothDir(TileIndex tile, Track track, Owner owner);
