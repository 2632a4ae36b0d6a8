/** How many vehicles there are, and which numbers are free for new ones. */
#include "vehicle/vehicle_count.h"

#include <algorithm>

#include "base/random_func.h"
#include "command/acting.h"
#include "settings/game_settings.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"

// Counts vehicles by chain or by company, and finds numbers for new ones. GetFreeUnitNumber first
// holds the company's count against GetVehicleLimit, and goes through the vehicles again with a
// FreeUnitIDGenerator when there is room for one more. Both steps work for the acting company.
// Nothing is cached: the counts and the used numbers are gathered anew from all vehicles.
uint8_t VehicleRandomBits() { return GB(Random(), 0, 8); }

bool Vehicle::IsEngineCountable() const
{
	switch (this->type) {
		case VEH_TRAIN: {
			const Train *t = Train::From(this);
			// Wagons count too. An engine with two heads counts once, by its front one.
			return !t->IsArticulatedPart() && !t->IsRearDualheaded();
		}
		case VEH_ROAD: return RoadVehicle::From(this)->IsRoadVehFront();
		case VEH_SHIP: return true;
		case VEH_AIRCRAFT: return Aircraft::From(this)->IsNormalAircraft();
		default: return false;
	}
}

unsigned CountVehiclesInChain(const Vehicle *v)
{
	unsigned count = 0;
	for (; v != nullptr; v = v->Next()) count++;
	return count;
}

void CountCompanyVehicles(CompanyID company, unsigned counts[VEH_COMPANY_END])
{
	std::fill_n(counts, VEH_COMPANY_END, 0);
	for (const Vehicle *v : Vehicle::Iterate()) {
		// The type is an index into counts, so primary vehicles must be of a type below
		// VEH_COMPANY_END.
		if (v->owner == company && v->IsPrimaryVehicle()) counts[v->type]++;
	}
}

bool RoadVehiclesAreBuilt() { return RoadVehicle::Iterate().begin() != nullptr; }

FreeUnitIDGenerator::FreeUnitIDGenerator(VehicleType type, CompanyID owner)
{
	for (const Vehicle *v : Vehicle::Iterate()) {
		// A unit number of 0 means that the vehicle has none.
		if (v->unit_number != 0 && v->type == type && v->owner == owner) this->used[v->unit_number] = true;
	}
}

uint16_t FreeUnitIDGenerator::NextID()
{
	do {
		// Steps on before it looks, so the search starts at 1 and a second call doesn't give the
		// same number again: with 1, 2 and 4 in use, the calls return 3, 5 and 6.
		this->current++;
	} while (this->used[this->current]);
	return this->current;
}

unsigned GetVehicleLimit(VehicleType type)
{
	const VehicleSettings &settings = _settings_game.vehicle;
	switch (type) {
		case VEH_TRAIN: return settings.max_trains;
		case VEH_ROAD: return settings.max_roadveh;
		case VEH_SHIP: return settings.max_ships;
		default: return settings.max_aircraft;
	}
}

uint16_t GetFreeUnitNumber(VehicleType type)
{
	constexpr uint16_t NO_MORE_ALLOWED = 0xFFFF;
	unsigned counts[VEH_COMPANY_END];
	CountCompanyVehicles(_current_company, counts);
	// A company that is exactly at its limit is refused, as the new vehicle would be one too many.
	if (counts[type] >= GetVehicleLimit(type)) return NO_MORE_ALLOWED;
	return FreeUnitIDGenerator(type, _current_company).NextID();
}
