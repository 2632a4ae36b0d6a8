/**
 * The general pathfinder, for trains, road vehicles and ships.
 */
#pragma once

#include "grid/direction_type.h"
#include "grid/track_type.h"
#include "pathfinder/pathfinder_type.h"

struct RoadVehicle;
struct Ship;
struct Train;

/** With `reserve`, the way is reserved up to the first place where the train can wait. */
TrainPath NPFTrainChooseTrack(const Train *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks, bool reserve);
/** Whether the way is better from the rear end. */
bool NPFTrainCheckReverse(const Train *v);
NearestDepotResult NPFTrainFindNearestDepot(const Train *v, uint32_t max_cost);
/** Reserves the way to the nearest place where a train can wait. */
bool NPFTrainFindNearestSafeTile(const Train *v, TileIndex tile, Trackdir td, bool override_railtype);

Trackdir NPFRoadVehicleChooseTrack(
	const RoadVehicle *v, TileIndex tile, DiagDirection enterdir, TrackdirBits trackdirs);
NearestDepotResult NPFRoadVehicleFindNearestDepot(const RoadVehicle *v, uint32_t max_cost);

Track NPFShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks);
