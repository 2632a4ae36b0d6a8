/**
 * Stand-ins for what all vehicles share.
 */
#include "program/stand_in.h"
#include "vehicle/livery.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehicle_tick.h"
#include "viewport/scene.h"

// Gives fixed answers and keeps no state: ticks, the yearly loop and entering a depot change
// nothing, building is allowed for whichever type is asked, and a click finds no vehicle, so
// callers must cope with null.
STAND_IN void CallVehicleTicks() {}
STAND_IN void VehiclesYearlyLoop() {}
STAND_IN void ResetVehicleColourMap() {}
STAND_IN bool CanBuildVehicleInfrastructure(VehicleType) { return true; }
STAND_IN uint8_t CalcPercentVehicleFilled(const Vehicle *, StringID *) { return 0; }
STAND_IN unsigned Vehicle::Crash(bool) { return 0; }
STAND_IN void ViewportAddVehicles(DrawPixelInfo *) {}
STAND_IN Vehicle *CheckClickOnVehicle(const ViewPort *, int, int) { return nullptr; }
STAND_IN void VehicleEnterDepot(Vehicle *) {}
