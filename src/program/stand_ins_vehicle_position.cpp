/**
 * Stand-ins for the places of vehicles: there are none, and nothing is in anybody's way.
 */
#include "program/stand_in.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_position.h"

STAND_IN CommandCost EnsureNoVehicleOnTunnelBridge(TileIndex, TileIndex, const Vehicle *) { return CommandCost(); }
STAND_IN CommandCost EnsureNoVehicleOnGround(TileIndex) { return CommandCost(); }
