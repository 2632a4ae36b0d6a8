/**
 * Stand-ins for road stops.
 */
#include "program/stand_in.h"
#include "station/roadstop.h"
#include "station/station_build.h"

// Makes road stops unusable: none is found on a tile, no vehicle can enter one, and removal is
// refused with or without the flags for a trial run. Leaving and rebuilding change nothing.
STAND_IN void RoadStop::Entry::CheckIntegrity(const RoadStop *) const {}
STAND_IN RoadStop *RoadStop::GetByTile(TileIndex, RoadStopType) { return nullptr; }
STAND_IN void RoadStop::Leave(RoadVehicle *) {}
STAND_IN void RoadStop::MakeDriveThrough() {}
STAND_IN void RoadStop::Entry::Rebuild(const RoadStop *, int) {}
STAND_IN bool RoadStop::Enter(RoadVehicle *) { return false; }
STAND_IN CommandCost RemoveRoadStop(TileIndex, DoCommandFlag) { return CMD_ERROR; }
STAND_IN CommandCost CanRemoveRoadWithStop(TileIndex, DoCommandFlag) { return CMD_ERROR; }
