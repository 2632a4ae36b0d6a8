/**
 * The fast pathfinder, which remembers what stretches of track cost.
 */
#pragma once

#include "grid/direction_type.h"
#include "grid/track_type.h"
#include "pathfinder/pathfinder_type.h"

struct PBSTileInfo;
struct RoadVehicle;
struct Ship;
struct Train;

/** Track, signals or rail types have changed somewhere: everybody who changes them tells it. */
void ZodiNotifyTrackLayoutChange(TileIndex tile, Track track);

/** The track to take on the tile ahead; `target` receives the end of the way, and whether it was reserved. */
Track ZodiTrainChooseTrack(const Train *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks,
	bool *path_not_found, bool reserve_track, PBSTileInfo *target);
/** Whether the way is better from the rear end. */
bool ZodiTrainCheckReverse(const Train *v);
/** `max_penalty` 0: at any distance. */
NearestDepotResult ZodiTrainFindNearestDepot(const Train *v, int max_penalty);
/** Reserves the way to the nearest place where a train can wait. */
bool ZodiTrainFindNearestSafeTile(const Train *v, TileIndex tile, Trackdir td, bool override_railtype);

Trackdir ZodiRoadVehicleChooseTrack(
	const RoadVehicle *v, TileIndex tile, DiagDirection enterdir, TrackdirBits trackdirs);
/** `max_distance` 0: at any distance. */
NearestDepotResult ZodiRoadVehicleFindNearestDepot(const RoadVehicle *v, int max_distance);

Track ZodiShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks);
