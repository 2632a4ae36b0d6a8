/**
 * Stand-ins for what each type of vehicle does: they stand where they are, without a picture, and nothing needs them.
 */
#include "program/stand_in.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/disaster.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

// Gives the vehicle classes bodies that neither read nor change a vehicle: actions do nothing, and
// questions get one fixed answer whatever the arguments. Trains, road vehicles, ships and aircraft
// answer alike where they share a method. The destructor's own body releases nothing, though C++
// still destroys members and bases after it.
STAND_IN Vehicle::~Vehicle() {}
STAND_IN void Vehicle::PreDestructor() {}
STAND_IN unsigned Vehicle::Crash(bool) { return 0; }

STAND_IN void Train::MarkDirty() {}
STAND_IN void Train::UpdateDeltaXY(Direction) {}
STAND_IN void Train::PlayLeaveStationSound() const {}
STAND_IN SpriteID Train::GetImage(Direction) const { return 0; }
STAND_IN Money Train::GetRunningCost() const { return 0; }
// Agrees with IsStoppedInDepot below: a train that is nowhere in a depot can't be stopped in one,
// so the two must change together.
STAND_IN bool Train::IsInDepot() const { return false; }
STAND_IN bool Train::IsStoppedInDepot() const { return false; }
// True although nothing has moved; each type here gives the same answer.
STAND_IN bool Train::Tick() { return true; }
STAND_IN void Train::OnNewDay() {}
STAND_IN unsigned Train::Crash(bool) { return 0; }
// No direction at all, so callers must test for it before they use the result as an index or a bit
// number.
STAND_IN Trackdir Train::GetVehicleTrackdir() const { return INVALID_TRACKDIR; }
STAND_IN TileIndex Train::GetOrderStationLocation(StationID) { return INVALID_TILE; }
// The pointers are never written to, so callers must look at the result first: a tile set to
// INVALID_TILE before the call is still INVALID_TILE after it.
STAND_IN bool Train::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }

STAND_IN void RoadVehicle::MarkDirty() {}
STAND_IN void RoadVehicle::UpdateDeltaXY(Direction) {}
STAND_IN SpriteID RoadVehicle::GetImage(Direction) const { return 0; }
STAND_IN Money RoadVehicle::GetRunningCost() const { return 0; }
STAND_IN bool RoadVehicle::IsInDepot() const { return false; }
STAND_IN bool RoadVehicle::IsStoppedInDepot() const { return false; }
STAND_IN bool RoadVehicle::Tick() { return true; }
STAND_IN void RoadVehicle::OnNewDay() {}
STAND_IN unsigned RoadVehicle::Crash(bool) { return 0; }
STAND_IN Trackdir RoadVehicle::GetVehicleTrackdir() const { return INVALID_TRACKDIR; }
// The same for each station, so it says nothing about whether the station exists.
STAND_IN TileIndex RoadVehicle::GetOrderStationLocation(StationID) { return INVALID_TILE; }
STAND_IN bool RoadVehicle::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }

STAND_IN void Ship::MarkDirty() {}
STAND_IN void Ship::UpdateDeltaXY(Direction) {}
STAND_IN void Ship::PlayLeaveStationSound() const {}
STAND_IN SpriteID Ship::GetImage(Direction) const { return 0; }
STAND_IN Money Ship::GetRunningCost() const { return 0; }
STAND_IN bool Ship::Tick() { return true; }
STAND_IN void Ship::OnNewDay() {}
STAND_IN Trackdir Ship::GetVehicleTrackdir() const { return INVALID_TRACKDIR; }
STAND_IN TileIndex Ship::GetOrderStationLocation(StationID) { return INVALID_TILE; }
STAND_IN bool Ship::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }

STAND_IN void Aircraft::MarkDirty() {}
STAND_IN void Aircraft::UpdateDeltaXY(Direction) {}
STAND_IN SpriteID Aircraft::GetImage(Direction) const { return 0; }
STAND_IN Money Aircraft::GetRunningCost() const { return 0; }
STAND_IN bool Aircraft::IsInDepot() const { return false; }
STAND_IN bool Aircraft::Tick() { return true; }
STAND_IN void Aircraft::OnNewDay() {}
STAND_IN unsigned Aircraft::Crash(bool) { return 0; }
STAND_IN TileIndex Aircraft::GetOrderStationLocation(StationID) { return INVALID_TILE; }
STAND_IN bool Aircraft::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }

STAND_IN void EffectVehicle::UpdateDeltaXY(Direction) {}
// Nothing is counted down here, so an effect doesn't end by itself however often it ticks.
STAND_IN bool EffectVehicle::Tick() { return true; }
STAND_IN void DisasterVehicle::UpdateDeltaXY(Direction) {}
STAND_IN bool DisasterVehicle::Tick() { return true; }
