/** The vehicles' pool, and what is remembered of the last one that was built. */
#include "vehicle/vehicle.h"

#include "cargo/cargopayment.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_position.h"
#include "vehicle/vehicle_tick.h"
#include "vehicle/vehiclelist.h"
#include "window/window_type.h"

VehiclePool _vehicle_pool("Vehicle");
VehicleID _new_vehicle_id = INVALID_VEHICLE;
uint16_t _returned_refit_capacity = 0;
uint8_t _age_cargo_skip_counter = 1;

void InitializeVehicles()
{
	_vehicle_pool.CleanPool();
	_cargo_payment_pool.CleanPool();
	_age_cargo_skip_counter = 1;
	ResetVehiclePosHash();
}

WindowClass GetWindowClassForVehicleType(VehicleType type) { return static_cast<WindowClass>(WCL_TRAINS_LIST + type); }
