/**
 * Signals: where on a track they stand, and what keeps them up to date.
 *
 * A tile has four places for signals: bits 8 and 4 guard the two ways of its first track (x, y, upper or left), bits 2
 * and 1 those of the second (lower or right). Invariant: outside a command, every block signal agrees with its block.
 */
#pragma once

#include "grid/direction_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "rail/signal_type.h"

/** The two places on each track. */
inline constexpr uint8_t _signal_on_track[TRACK_END] = {12, 12, 12, 3, 12, 3};
/** The signal that a train on this trackdir obeys. */
inline constexpr uint8_t _signal_along_trackdir[TRACKDIR_END] = {8, 8, 8, 2, 4, 1, 0, 0, 4, 4, 4, 1, 8, 2, 0, 0};
/** The signal of the opposite way. */
inline constexpr uint8_t _signal_against_trackdir[TRACKDIR_END] = {4, 4, 4, 1, 8, 2, 0, 0, 8, 8, 8, 2, 4, 1, 0, 0};

constexpr uint8_t SignalOnTrack(Track track) { return _signal_on_track[track]; }
constexpr uint8_t SignalAlongTrackdir(Trackdir trackdir) { return _signal_along_trackdir[trackdir]; }
constexpr uint8_t SignalAgainstTrackdir(Trackdir trackdir) { return _signal_against_trackdir[trackdir]; }

/** Notes that a track piece changed; the blocks at both its ends are looked at when the command is over. */
void AddTrackToSignalBuffer(TileIndex tile, Track track, Owner owner);
/** The same for one side of a tile; INVALID_DIAGDIR for a depot, or the head of a tunnel or bridge. */
void AddSideToSignalBuffer(TileIndex tile, DiagDirection side, Owner owner);
/** Brings the signals of all noted blocks up to date. */
void UpdateSignalsInBuffer();

/** Brings a block up to date at once, and tells what a train finds there that enters from this side. */
SignalSegmentState UpdateSignalsOnSegment(TileIndex tile, DiagDirection side, Owner owner);
/** The same for the blocks at both ends of a track piece; tells of the one at its second side. */
SignalSegmentState SetSignalsOnBothDir(TileIndex tile, Track track, Owner owner);
