/**
 * Stand-ins for road vehicles.
 */
#include "program/stand_in.h"
#include "vehicle/road/roadveh.h"

// Gives road vehicles a body without behaviour: they don't move, cost nothing to run and are never
// in a depot.
STAND_IN void RoadVehicle::MarkDirty() {}
STAND_IN void RoadVehicle::UpdateDeltaXY(Direction) {}
STAND_IN SpriteID RoadVehicle::GetImage(Direction) const { return 0; }
STAND_IN Money RoadVehicle::GetRunningCost() const { return 0; }
STAND_IN bool RoadVehicle::IsInDepot() const { return false; }
STAND_IN bool RoadVehicle::IsStoppedInDepot() const { return false; }
STAND_IN bool RoadVehicle::Tick() { return true; }
STAND_IN void RoadVehicle::OnNewDay() {}
STAND_IN unsigned RoadVehicle::Crash(bool) { return 0; }
// INVALID_TILE says that there is no place to go to, so it must not be used to read the map.
STAND_IN TileIndex RoadVehicle::GetOrderStationLocation(StationID) { return INVALID_TILE; }
// The three results stay unwritten, so they mean nothing after false.
STAND_IN bool RoadVehicle::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }
STAND_IN bool RoadVehicle::IsBus() const { return false; }
STAND_IN void RoadVehUpdateCache(RoadVehicle *) {}
