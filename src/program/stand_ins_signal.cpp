/**
 * Stand-ins for signals and reserved paths.
 */
#include "program/stand_in.h"
#include "rail/pbs.h"
#include "rail/signal.h"
#include "vehicle/train/train.h"

// Answers as if no track were reserved: no reserved bits and, to match, no train that holds them.
// Signal updates are dropped, not buffered.
STAND_IN TrackBits GetReservedTrackbits(TileIndex) { return TRACK_BIT_NONE; }
STAND_IN bool IsSafeWaitingPosition(const Train *, TileIndex, Trackdir, bool, bool) { return false; }
STAND_IN Train *GetTrainForReservation(TileIndex, Track) { return nullptr; }
STAND_IN void UpdateSignalsInBuffer() {}
STAND_IN void AddTrackToSignalBuffer(TileIndex, Track, Owner) {}
STAND_IN void AddSideToSignalBuffer(TileIndex, DiagDirection, Owner) {}
STAND_IN Trackdir Train::GetVehicleTrackdir() const { return INVALID_TRACKDIR; }
// The segment is reported free without a look at the tile, and no signal changes.
STAND_IN SignalSegmentState UpdateSignalsOnSegment(TileIndex, DiagDirection, Owner) { return SIGSEG_FREE; }
