/** The vehicles' pool. */
#include "vehicle/vehicle.h"

#include "vehicle/vehicle_func.h"

VehiclePool _vehicle_pool("Vehicle");
VehicleID _new_vehicle_id = INVALID_VEHICLE;
uint16_t _returned_refit_capacity = 0;
uint8_t _age_cargo_skip_counter = 1;
