/**
 * What the parts of driving ask of each other: steps, paths, depots, crossings and wrecks.
 */
#pragma once

#include "grid/direction_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"

struct Train;

/* Where a train goes. */

/** The edge through which a part leaves its tile. */
DiagDirection TrainExitDir(Direction direction, TrackBits tracks);
/** Whether the next tile is behind an edge: not from inside a tunnel, a bridge or a depot, nor on the way into one. */
bool TrainCanLeaveTile(const Train *v);

/* Steps. */

/**
 * Moves a part and all behind it by one step, up to `stop_at`, which stays. With `has_looked`, TrainCheckIfLineEnds has
 * just found nothing that ends the front's way.
 */
void TrainController(Train *v, const Train *stop_at, bool has_looked = false);
/** Brakes for what is ahead; false when the train has turned round at the end of the line. */
bool TrainCheckIfLineEnds(Train *v);
/** A part has moved: finds its height and shows it there; on a new tile also whether it climbs. */
void AfterSetTrainPos(Train *v, bool new_tile);
void StopAtOnce(Train *v);

/* Paths. */

struct ChosenTrack {
	Track track = INVALID_TRACK;
	bool is_reserved = false; ///< just now, with the way behind it
};
/**
 * Chooses one of the tracks on the next tile. Where path signals stand, or with `force_reserve`, it takes a way with
 * it; when there is none the train gets stuck, if `mark_stuck` says so.
 */
ChosenTrack ChooseTrainTrack(
	Train *v, TileIndex tile, DiagDirection side, TrackBits tracks, bool force_reserve, bool mark_stuck);
/** Looks whether the train can take a way behind the next signal before it gets there. */
void CheckNextTrainTile(Train *v);
/** The last part leaves a piece of track. */
void ClearPathReservation(const Train *v, TileIndex tile, Trackdir trackdir);
/** The train waits for a way. */
void MarkTrainAsStuck(Train *v);
/** It no longer does; false when it didn't before. */
bool ReleaseStuckTrain(Train *v);

/* Orders. */

/** Makes the train look for a depot when it needs service, or forget it. */
void CheckIfTrainNeedsService(Train *v);
/** Follows new orders in the middle of a step. If they want the train to turn round, that waits until the next one. */
void ProcessOrdersOnTheWay(Train *v);

/* Depots. */

/** Lets a train out of a depot; true when it stays. */
bool StaysInDepot(Train *v);

/* Crossings. */

/** The crossing that a part is about to enter, or INVALID_TILE. */
TileIndex TrainApproachingCrossingTile(const Train *v);
/** Closes a crossing, if the tile is one that is open. */
void MaybeBarCrossingWithSound(TileIndex tile);

/* Wrecks. */

/** Whether the front has run into another train. */
bool CheckTrainCollision(Train *v);
/** A tick of a wreck; false when nothing is left of it. */
bool HandleCrashedTrain(Train *v);

/* Smoke. */

void MakeTrainSmoke(Train *v);
