/**
 * How many vehicles there are, and the numbers that players know them by.
 */
#pragma once

#include <bitset>
#include <cstdint>

#include "grid/owner_type.h"
#include "vehicle/vehicle_type.h"

struct Vehicle;

unsigned CountVehiclesInChain(const Vehicle *v);
/** How many primary vehicles of each type a company has. */
void CountCompanyVehicles(CompanyID company, unsigned counts[VEH_COMPANY_END]);
bool RoadVehiclesAreBuilt();

/** How many vehicles of a type each company may have. */
unsigned GetVehicleLimit(VehicleType type);
/** The lowest number for a new vehicle of the acting company; 0xFFFF when it has as many as it may. */
uint16_t GetFreeUnitNumber(VehicleType type);
/** Numbers that a company's vehicles of one type leave free, one after the other. */
class FreeUnitIDGenerator {
public:
	FreeUnitIDGenerator(VehicleType type, CompanyID owner);
	uint16_t NextID();

private:
	std::bitset<UINT16_MAX + 1> used;
	uint16_t current = 0;
};
