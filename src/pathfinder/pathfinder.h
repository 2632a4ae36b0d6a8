/**
 * The door to all pathfinders: vehicles ask here for their way, and the settings of the game choose who answers.
 *
 * Searches remember what stretches of track cost. Invariant: whoever changes anything that such a cost was made from
 * says so here. Else trains follow routes that are gone, and who joins a network game later sees them go other ways.
 */
#pragma once

#include "grid/direction_type.h"
#include "pathfinder/pathfinder_type.h"
#include "vehicle/vehicle_type.h"

struct RoadVehicle;
struct Ship;
struct Train;

/**
 * Somewhere rails, signals, depots, crossings, platforms, tunnels or bridges have changed, or their owner, their slope,
 * a setting, the add-ons, or the whole map. Costs next to nothing.
 */
void ZodiNotifyTrackLayoutChange();
/** Another number than before: what was remembered is out of date. */
uint32_t GetTrackLayoutVersion();

/** Water, a shore, an aqueduct, rails on a shore or the height of a tile has changed. Costs next to nothing. */
void NotifyWaterwayChange(TileIndex tile);
/** There is another map. */
void NotifyNewWaterways();

/**
 * How far a vehicle goes to be serviced without an order, as a cost: 100 for each tile. It is the limit for the
 * searches below, and the length they find must be within it, too.
 */
uint32_t GetMaxServiceDepotCost(VehicleType type);

/* Trains. The way begins where the train's reservation ends; `tracks` are open on the tile behind that. */

/** The way to where the current order leads; `reserve` takes it for the train, up to a place where it can wait. */
TrainPath DoTrainPathfind(const Train *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks, bool reserve);
/** Reserves the way from a piece of track to the nearest place where the train can wait; false when there is none. */
bool TryReserveSafeTrack(const Train *v, TileIndex tile, Trackdir td, bool override_railtype);
/** Whether the way is better from the rear end. */
bool TrainCheckReverse(const Train *v);
/** `max_cost` 0: at any distance. */
NearestDepotResult TrainFindNearestDepot(const Train *v, uint32_t max_cost);

/* Road vehicles. `trackdirs` are open on the tile ahead; the answer is one of them. */

Trackdir RoadVehicleChooseTrack(const RoadVehicle *v, TileIndex tile, DiagDirection enterdir, TrackdirBits trackdirs);
NearestDepotResult RoadVehicleFindNearestDepot(const RoadVehicle *v, uint32_t max_cost);
/** As long as there is one, neither roads nor stops change. So a whole fleet finds its depots with less work. */
struct UnchangedRoads {
	UnchangedRoads();
	~UnchangedRoads();
	UnchangedRoads(const UnchangedRoads &) = delete;
	UnchangedRoads &operator=(const UnchangedRoads &) = delete;
};

/* Ships. */

/** One of the tracks on the tile ahead, or INVALID_TRACK when the ship should rather turn back. */
Track ShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks);
/** Whether there is any way by water, however long. */
bool CanShipReach(const Ship *v, TileIndex tile);
