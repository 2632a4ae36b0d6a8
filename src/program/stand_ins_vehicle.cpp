/**
 * Stand-ins for what all vehicles share.
 */
#include "program/stand_in.h"
#include "vehicle/livery.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_count.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehicle_tick.h"
#include "viewport/scene.h"

STAND_IN void CallVehicleTicks() {}
STAND_IN void VehiclesYearlyLoop() {}
STAND_IN void StopAllVehicles() {}
STAND_IN void ResetVehicleColourMap() {}
STAND_IN bool RoadVehiclesAreBuilt() { return false; }
STAND_IN bool CanBuildVehicleInfrastructure(VehicleType) { return true; }
STAND_IN void CountCompanyVehicles(CompanyID, unsigned counts[VEH_COMPANY_END])
{
	std::fill_n(counts, VEH_COMPANY_END, 0);
}
STAND_IN uint8_t CalcPercentVehicleFilled(const Vehicle *, StringID *) { return 0; }
STAND_IN bool Vehicle::IsEngineCountable() const { return false; }
STAND_IN FreeUnitIDGenerator::FreeUnitIDGenerator(VehicleType, CompanyID) {}
STAND_IN uint16_t FreeUnitIDGenerator::NextID() { return ++this->current; }
STAND_IN void Vehicle::PreDestructor() {}
STAND_IN unsigned Vehicle::Crash(bool) { return 0; }
STAND_IN void ViewportAddVehicles(DrawPixelInfo *) {}
STAND_IN Vehicle *CheckClickOnVehicle(const ViewPort *, int, int) { return nullptr; }
