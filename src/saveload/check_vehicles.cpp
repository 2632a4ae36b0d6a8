/** Vehicles: what they are, where they are, and who is linked with whom. */
#include "company/company_base.h"
#include "grid/map.h"
#include "saveload/check.h"
#include "station/airport.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/effectvehicle.h"

/** Whoever flies may leave the map, but not for good. */
static bool IsNearMap(int position, unsigned side)
{
	constexpr int FAR_AWAY = 64 * TILE_SIZE;
	return position >= -FAR_AWAY && position < static_cast<int>(side) * TILE_SIZE + FAR_AWAY;
}

/** An aircraft has its shadow and nothing more, a helicopter also a rotor. */
static void CheckAircraft(const Aircraft *v)
{
	const auto leads_to = [](const Vehicle *part, uint8_t subtype) {
		return part->next != nullptr && part->next->type == VEH_AIRCRAFT && part->next->subtype == subtype;
	};
	Require(v->direction < DIR_END, "Invalid direction of an aircraft");
	switch (v->subtype) {
		case AIR_AEROPLANE:
		case AIR_HELICOPTER: {
			Require(v->state > HEADING_ANY && v->state <= MAX_HEADINGS, "Invalid state of an aircraft");
			Require(leads_to(v, AIR_SHADOW), "An aircraft without a shadow");
			const bool is_helicopter = v->subtype == AIR_HELICOPTER;
			Require(leads_to(v->next, AIR_ROTOR) == is_helicopter, "A helicopter without a rotor");
			Require(is_helicopter || v->next->next == nullptr, "An aircraft with too many parts");
			break;
		}
		case AIR_SHADOW: break;
		case AIR_ROTOR:
			Require(v->state <= HRS_ROTOR_MOVING_3, "Invalid state of a rotor");
			Require(v->next == nullptr, "An aircraft with too many parts");
			break;
		default: SlErrorCorrupt("Invalid part of an aircraft");
	}
}

void CheckLoadedVehicles()
{
	for (const Vehicle *v : Vehicle::Iterate()) {
		const bool is_near = IsNearMap(v->x_pos, MapSizeX()) && IsNearMap(v->y_pos, MapSizeY());
		Require((v->tile < MapSize() || v->type == VEH_DISASTER) && is_near, "Invalid place of a vehicle");
		Require(v->type >= VEH_COMPANY_END || Company::IsValidID(v->owner), "Invalid owner of a vehicle");
		Require(v->type < VEH_COMPANY_END || (v->status & VS_RECOLOURED) == 0, "Invalid colours of a vehicle");
		Require(v->direction < DIR_END || v->direction == INVALID_DIR, "Invalid direction of a vehicle");
	}
	RequireChains<Vehicle>([](const Vehicle *v) { return v->next; }, "Parts of vehicles go round");
	for (const Aircraft *v : Aircraft::Iterate()) CheckAircraft(v);
	for (const EffectVehicle *v : EffectVehicle::Iterate()) Require(v->IsSound(), "Invalid effect");
	for (const DisasterVehicle *v : DisasterVehicle::Iterate()) Require(v->IsSound(), "Invalid disaster");
}
