/**
 * What all windows with vehicles share.
 */
#pragma once

#include "grid/owner_type.h"
#include "vehicle/vehicle_type.h"

/** Forgets how lists of vehicles were sorted. */
void InitializeGUI();

void ShowVehicleListWindow(CompanyID company, VehicleType type);
