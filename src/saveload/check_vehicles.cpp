/** Vehicles: what they are, where they are, and who is linked with whom. */
#include "grid/map.h"
#include "saveload/check.h"
#include "vehicle/disaster.h"
#include "vehicle/effectvehicle.h"

/** Whoever flies may leave the map, but not for good. */
static bool IsNearMap(int position, unsigned side)
{
	constexpr int FAR_AWAY = 64 * TILE_SIZE;
	return position >= -FAR_AWAY && position < static_cast<int>(side) * TILE_SIZE + FAR_AWAY;
}

void CheckLoadedVehicles()
{
	for (const Vehicle *v : Vehicle::Iterate()) {
		const bool is_near = IsNearMap(v->x_pos, MapSizeX()) && IsNearMap(v->y_pos, MapSizeY());
		Require(v->tile < MapSize() && is_near, "Invalid place of a vehicle");
		Require(v->type < VEH_COMPANY_END || (v->status & VS_RECOLOURED) == 0, "Invalid colours of a vehicle");
		Require(v->direction < DIR_END || v->direction == INVALID_DIR, "Invalid direction of a vehicle");
	}
	for (const EffectVehicle *v : EffectVehicle::Iterate()) Require(v->IsSound(), "Invalid effect");
	for (const DisasterVehicle *v : DisasterVehicle::Iterate()) Require(v->subtype < DST_END, "Invalid disaster");
}
