/**
 * Stand-ins for ships.
 */
#include "program/stand_in.h"
#include "vehicle/ship/ship.h"

// Lets ships exist without moving, being drawn or costing anything. No depot is found, and the
// results of FindClosestDepot stay unwritten; stations have no valid tile.
STAND_IN void Ship::MarkDirty() {}
STAND_IN void Ship::UpdateDeltaXY(Direction) {}
STAND_IN void Ship::PlayLeaveStationSound() const {}
STAND_IN SpriteID Ship::GetImage(Direction) const { return 0; }
STAND_IN Money Ship::GetRunningCost() const { return 0; }
STAND_IN bool Ship::Tick() { return true; }
STAND_IN void Ship::OnNewDay() {}
STAND_IN TileIndex Ship::GetOrderStationLocation(StationID) { return INVALID_TILE; }
STAND_IN bool Ship::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }
