/**
 * The fast pathfinder, which remembers what stretches of track cost.
 */
#pragma once

#include "grid/direction_type.h"
#include "grid/track_type.h"
#include "pathfinder/pathfinder_type.h"

struct RoadVehicle;
struct Ship;
struct Train;

/** With `reserve`, the way is reserved up to the first place where the train can wait. */
TrainPath ZodiTrainChooseTrack(const Train *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks, bool reserve);
/** Whether the way is better from the rear end. */
bool ZodiTrainCheckReverse(const Train *v);
/** `max_cost` 0: at any distance. */
NearestDepotResult ZodiTrainFindNearestDepot(const Train *v, uint32_t max_cost);
/** Reserves the way to the nearest place where a train can wait. */
bool ZodiTrainFindNearestSafeTile(const Train *v, TileIndex tile, Trackdir td, bool override_railtype);

Trackdir ZodiRoadVehicleChooseTrack(
	const RoadVehicle *v, TileIndex tile, DiagDirection enterdir, TrackdirBits trackdirs);
/** `max_cost` 0: at any distance. */
NearestDepotResult ZodiRoadVehicleFindNearestDepot(const RoadVehicle *v, uint32_t max_cost);
/** Whether searches for depots remember streets, which must not change then. */
void ZodiRememberStreets(bool remember);

Track ZodiShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks);
