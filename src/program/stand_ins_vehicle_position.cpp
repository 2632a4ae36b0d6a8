/**
 * Stand-ins for the places of vehicles: there are none, and nothing is in anybody's way.
 */
#include "program/stand_in.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_position.h"

STAND_IN bool HasVehicleOnTunnelBridge(TileIndex, TileIndex, const Vehicle *) { return false; }
STAND_IN bool EnsureNoVehicleOnGround(TileIndex) { return true; }
