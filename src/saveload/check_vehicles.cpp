/** Vehicles: what they are, where they are, and who is linked with whom. */
#include "base/bitmath_func.h"
#include "base/math_func.h"
#include "company/company_base.h"
#include "grid/landscape.h"
#include "grid/map.h"
#include "grid/track_func.h"
#include "map/tunnelbridge_map.h"
#include "map/tunnelbridge_vehicle.h"
#include "rail/rail_map.h"
#include "saveload/check.h"
#include "station/airport.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

/** Whoever flies may leave the map, but not for good. */
static bool IsNearMap(int position, unsigned side)
{
	constexpr int FAR_AWAY = 64 * TILE_SIZE;
	return position >= -FAR_AWAY && position < static_cast<int>(side) * TILE_SIZE + FAR_AWAY;
}

/** Between two heads, and on the way to one of them: else it would never come out. */
static bool IsInWormhole(const Train *v)
{
	if (!IsTileType(v->tile, MP_TUNNELBRIDGE) || GetTunnelBridgeTransportType(v->tile) != TRANSPORT_RAIL) return false;
	return IsBetweenHeads(v) && (v->IsCrashed() || IsAlongTrack(GetTunnelBridgeTrack(v->tile), v->direction));
}

/** Whether a train's part is where its track bits tell. Wrecks lie as they were thrown. */
static bool IsOnItsTrack(const Train *v)
{
	const bool is_on_map = IsInsideMM(v->x_pos, 0, MapSizeX() * TILE_SIZE) && //
						   IsInsideMM(v->y_pos, 0, MapSizeY() * TILE_SIZE);
	if (!is_on_map || v->direction >= DIR_END) return false;
	if (v->track_bits == TRACK_BIT_WORMHOLE) return IsInWormhole(v);
	if (TileVirtXY(v->x_pos, v->y_pos) != v->tile) return false;
	if (v->track_bits == TRACK_BIT_DEPOT) return IsRailDepotTile(v->tile);
	if (!HasExactlyOneBit(v->track_bits)) return false;
	if (!v->IsCrashed() && !IsAlongTrack(FindFirstTrack(v->track_bits), v->direction)) return false;
	return (TrackStatusToTrackBits(GetTileTrackStatus(v->tile, TRANSPORT_RAIL, 0)) & v->track_bits) != 0;
}

/** Whether a vehicle's subtype tells rightly that it leads others, or follows them. */
static bool IsInItsPlace(const Vehicle *v, bool is_part)
{
	switch (v->type) {
		case VEH_TRAIN: {
			const Train *t = Train::From(v);
			if (is_part) return !t->IsFrontEngine() && !t->IsFreeWagon();
			return t->IsFrontEngine() != t->IsFreeWagon() && t->IsFreeWagon() == t->IsWagon() &&
				   !t->IsArticulatedPart();
		}
		case VEH_ROAD: return v->subtype == (is_part ? RVST_ARTICULATED_PART : RVST_FRONT);
		case VEH_AIRCRAFT: return Aircraft::From(v)->IsNormalAircraft() != is_part;
		case VEH_DISASTER: return true; // it knows its parts itself
		default: return !is_part;
	}
}

/** Chains have an end, one type, one owner, and a leader. */
static void CheckParts()
{
	RequireChains<Vehicle>([](const Vehicle *v) { return v->next; }, "Parts of vehicles go round");
	std::vector<bool> is_part(Vehicle::GetPoolSize());
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->next == nullptr) continue;
		Require(v->next->type == v->type && v->next->owner == v->owner, "A vehicle with parts of another kind");
		is_part[v->next->index] = true;
	}
	for (const Vehicle *v : Vehicle::Iterate()) {
		Require(IsInItsPlace(v, is_part[v->index]), "A vehicle whose parts are out of order");
	}
}

/** What has lost its engine gets another one of its type. */
static void CheckEngines()
{
	std::array<bool, VEH_COMPANY_END> has_engine = {};
	for (const EngineMappingEntry &entry : _engine_mngr.mapping) has_engine[entry.type] = true;
	for (const Vehicle *v : Vehicle::Iterate()) {
		Require(v->type >= VEH_COMPANY_END || has_engine[v->type], "A vehicle without an engine");
	}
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
		case AIR_SHADOW:
			Require(v->next == nullptr || leads_to(v, AIR_ROTOR), "An aircraft with too many parts");
			break;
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
	CheckEngines();
	CheckParts();
	for (const Train *v : Train::Iterate()) {
		Require(IsOnItsTrack(v), "Invalid track of a train");
	}
	for (const RoadVehicle *v : RoadVehicle::Iterate()) Require(v->IsSound(), "Invalid way of a road vehicle");
	for (const Ship *v : Ship::Iterate()) Require(v->IsSound(), "Invalid track of a ship");
	for (const Aircraft *v : Aircraft::Iterate()) CheckAircraft(v);
	for (const EffectVehicle *v : EffectVehicle::Iterate()) Require(v->IsSound(), "Invalid effect");
	for (const DisasterVehicle *v : DisasterVehicle::Iterate()) Require(v->IsSound(), "Invalid disaster");
}
