/**
 * Stand-ins for railways: there are no tracks.
 */
#include "program/stand_in.h"
#include "rail/pbs.h"
#include "rail/rail_func.h"
#include "rail/signal.h"
#include "vehicle/train/train.h"

STAND_IN void FreeTrainTrackReservation(const Train *, TileIndex, Trackdir) {}
STAND_IN bool TryPathReserve(Train *, bool, bool) { return false; }
STAND_IN void UpdateLevelCrossing(TileIndex, bool) {}
STAND_IN Train *GetTrainForReservation(TileIndex, Track) { return nullptr; }
STAND_IN Foundation GetRailFoundation(Slope, TrackBits) { return FOUNDATION_NONE; }
STAND_IN bool FloodHalftile(TileIndex) { return false; }
STAND_IN void UpdateSignalsInBuffer() {}
STAND_IN void AddTrackToSignalBuffer(TileIndex, Track, Owner) {}
STAND_IN void AddSideToSignalBuffer(TileIndex, DiagDirection, Owner) {}
