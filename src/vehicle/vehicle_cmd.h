/**
 * What the commands for vehicles of all types share: buying, refitting, and what the last one made.
 */
#pragma once

#include <cstdint>

#include "cargo/cargo_type.h"
#include "command/command_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/vehicle_type.h"

struct Vehicle;

/* Results of the last command. */
extern VehicleID _new_vehicle_id;
extern uint16_t _returned_refit_capacity;

/* Command words by vehicle type, with captions. */
extern const uint32_t _veh_build_proc_table[VEH_COMPANY_END];
extern const uint32_t _veh_sell_proc_table[VEH_COMPANY_END];
extern const uint32_t _veh_refit_proc_table[VEH_COMPANY_END];
extern const uint32_t _send_to_depot_proc_table[VEH_COMPANY_END];

/** Whether the local company has a use for rails, roads, docks or airports. */
bool CanBuildVehicleInfrastructure(VehicleType type);

/** Random bits for a new vehicle. */
uint8_t VehicleRandomBits();

CommandCost RefitVehicle(Vehicle *v, bool only_this, CargoID new_cargo, uint8_t new_subtype, DoCommandFlag flags);
CommandCost GetRefitCost(EngineID engine);
/** The cargo subtype with which one vehicle becomes what the other is; 0 when there is none. */
uint8_t GetBestFittingSubType(Vehicle *from, Vehicle *to);
unsigned GetVehicleCapacity(const Vehicle *v, uint16_t *mail_capacity = nullptr);
