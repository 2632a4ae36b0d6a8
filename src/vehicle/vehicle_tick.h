/**
 * The vehicles' work of each tick, day and year: they run, break down and grow old.
 */
#pragma once

#include <cstdint>

struct Vehicle;

void CallVehicleTicks();
void VehiclesYearlyLoop();
void StopAllVehicles();

/** Ticks until all cargo in vehicles gets a period older. */
extern uint8_t _age_cargo_skip_counter;

/* The daily work of each type calls these. */
void CheckVehicleBreakdown(Vehicle *v);
void AgeVehicle(Vehicle *v);
void DecreaseVehicleValue(Vehicle *v);
