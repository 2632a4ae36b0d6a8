/**
 * Stand-ins for the regular work of the world: days, months and years pass, and nothing happens.
 */
#include "industry/industry_func.h"
#include "program/stand_in.h"
#include "station/roadstop.h"
#include "town/town_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/road/roadveh.h"

STAND_IN void TownsMonthlyLoop() {}
STAND_IN void TownsYearlyLoop() {}
STAND_IN bool GenerateTowns(TownLayout) { return true; }
STAND_IN void IndustryDailyLoop() {}
STAND_IN void IndustryMonthlyLoop() {}
STAND_IN void GenerateIndustries() {}


STAND_IN void RoadStop::Entry::CheckIntegrity(const RoadStop *) const {}
STAND_IN void RoadVehUpdateCache(RoadVehicle *) {}
STAND_IN void UpdateAircraftCache(Aircraft *) {}
