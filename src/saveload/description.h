/**
 * Tables that more than one source of this room needs.
 */
#pragma once

#include "saveload/fields.h"
#include "vehicle/vehicle_type.h"

class Archive;
class OverrideManagerBase;

/** Of a vehicle's type; VEH_END gives what trains, road vehicles, ships and aircraft have in common. */
SaveLoadTable GetVehicleDescription(VehicleType type);
SaveLoadTable GetOrderDescription();
SaveLoadTable GetOrderListDescription();
SaveLoadTable GetBaseStationDescription();
SaveLoadTable GetGoodsDesc();
SaveLoadTable GetCargoPacketDesc();

/** The chunk of a manager's numbers. */
void SlMapping(Archive &archive, OverrideManagerBase &manager);
