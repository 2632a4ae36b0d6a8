/**
 * The general pathfinder, for trains, road vehicles and ships.
 */
#pragma once

#include "grid/direction_type.h"
#include "grid/track_type.h"
#include "pathfinder/pathfinder_type.h"

struct PBSTileInfo;
struct RoadVehicle;
struct Ship;
struct Train;

/** Makes it ready for a new map and for the current settings. */
void InitializeNPF();

/** The track to take on the tile ahead; `target` receives the end of the way, and whether it was reserved. */
Track NPFTrainChooseTrack(const Train *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks,
	bool *path_not_found, bool reserve_track, PBSTileInfo *target);
/** Whether the way is better from the rear end. */
bool NPFTrainCheckReverse(const Train *v);
NearestDepotResult NPFTrainFindNearestDepot(const Train *v, int max_distance);
/** Reserves the way to the nearest place where a train can wait. */
bool NPFTrainFindNearestSafeTile(const Train *v, TileIndex tile, Trackdir td, bool override_railtype);

Trackdir NPFRoadVehicleChooseTrack(
	const RoadVehicle *v, TileIndex tile, DiagDirection enterdir, TrackdirBits trackdirs);
NearestDepotResult NPFRoadVehicleFindNearestDepot(const RoadVehicle *v, int max_distance);

Track NPFShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks);
