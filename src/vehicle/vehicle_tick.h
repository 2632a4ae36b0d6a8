/**
 * The vehicles' work of each tick, day and year: they run, break down and grow old.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "vehicle/vehicle.h"

void CallVehicleTicks();
void VehiclesYearlyLoop();
void StopAllVehicles();

/** Ticks until all cargo in vehicles gets a period older. */
extern uint8_t _age_cargo_skip_counter;

/** A vehicle that has entered a depot in this tick; at its end it may be replaced. */
struct VehicleToAutoreplace {
	VehicleID vehicle;
	bool restart; ///< it was running, and goes on
};
extern std::vector<VehicleToAutoreplace> _vehicles_to_autoreplace;

/* The daily work of each type calls these. */
void CheckVehicleBreakdown(Vehicle *v);
void AgeVehicle(Vehicle *v);
void DecreaseVehicleValue(Vehicle *v);
void PayRunningCost(Vehicle *v);

/** A tick of the way to a breakdown, or of one; true while the vehicle stands. Aircraft have their own. */
bool GoOnBreakingDown(Vehicle *v);
/** The same for any vehicle; most are not about to break down. */
inline bool HandleBreakdown(Vehicle *v) { return v->breakdown_counter != 0 && GoOnBreakingDown(v); }
