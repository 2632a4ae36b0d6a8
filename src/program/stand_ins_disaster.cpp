/**
 * Stand-ins for disasters: none happens.
 */
#include "program/stand_in.h"
#include "vehicle/disaster.h"

// Keeps disasters out of the game: neither the start nor the daily loop touches the delay, and the
// release calls have nothing to let go.
STAND_IN uint16_t _disaster_delay = 0;
STAND_IN void StartupDisasters() {}
STAND_IN void DisasterDailyLoop() {}
STAND_IN void ReleaseDisastersTargetingIndustry(IndustryID) {}
STAND_IN void DisasterVehicle::UpdateDeltaXY(Direction) {}
STAND_IN bool DisasterVehicle::Tick() { return true; }
STAND_IN void ReleaseDisastersTargetingVehicle(VehicleID) {}
