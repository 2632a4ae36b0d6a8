/**
 * Reserved paths: a train takes the track ahead of it piece by piece, and no other train can have it.
 *
 * Invariants: of a tile, only two parallel tracks are reserved at once; from a reserved piece, the reservation leads to
 * its train.
 */
#pragma once

#include <vector>

#include "grid/direction_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "pathfinder/follow_track.h"
#include "rail/pbs_type.h"

struct Train;
struct Vehicle;

/** What is reserved on any tile with rails. */
TrackBits GetReservedTrackbits(TileIndex tile);
bool TryReserveRailTrack(TileIndex tile, Track track);
void UnreserveRailTrack(TileIndex tile, Track track);
/** Reserves or frees a platform from a tile on. */
void SetRailStationPlatformReservation(TileIndex start, DiagDirection dir, bool reserve);
/** For a train without a path. It gets a platform whole or not at all, since paths only look at the end of one. */
bool TryReserveTrackBelowTrain(TileIndex tile, Track track);

/**
 * The end of a train's reservation. *train_on_res, if given, receives a wreck that lies in the way, or another train
 * that stands on it before the next signal, or else any train at its end.
 */
PBSTileInfo FollowTrainReservation(const Train *v, Vehicle **train_on_res = nullptr);
/** The train that has reserved a piece, or null. */
Train *GetTrainForReservation(TileIndex tile, Track track);
/** A wreck on the track of a step, or on the platform that it passes; or null. No train's way leads over one. */
Train *FindWreck(const CFollowTrackRail &step, Trackdir trackdir);
/** Another train that comes to a piece by its path, or null. */
Train *FindOtherWithPathOver(const Train *v, TileIndex tile, Track track);

/** Whether a train would pass a signal from behind that forbids it. */
bool HasOnewaySignalBlockingTrackdir(TileIndex tile, Trackdir trackdir);

/**
 * There is track on a tile where none was, or no signal any more: paths that ended there lead on, and trains that come
 * to it without one take one if they need it now.
 */
void LengthenPathsTo(TileIndex tile);
/** The first half of it: the trains give back their paths, and the caller lets them reserve new ones. */
std::vector<Train *> FreePathsTo(TileIndex tile);

/** Before a company gets the tracks of its neighbour, or the other way round: no path may lead up to the border. */
void FreePathsToTracksOf(Owner neighbour, Owner owner);
/** After that, and when a block has got path signals: all trains that need a path now get one, or stop. */
void FindMissingPathsOf(Owner owner);

/** Whether a train may end its path here; `include_line_end`: also where the track ends. */
bool IsSafeWaitingPosition(
	const Train *v, TileIndex tile, Trackdir trackdir, bool include_line_end, bool forbid_90deg = false);
/** Whether nobody else waits there, or will pass. */
bool IsWaitingPositionFree(const Train *v, TileIndex tile, Trackdir trackdir, bool forbid_90deg = false);
