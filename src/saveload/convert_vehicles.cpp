/**
 * Vehicles of old savegames: who follows whom, and what their fields meant.
 */
#include "catalogue/texts/error.h"
#include "catalogue/texts/newgrf.h"
#include "grid/landscape.h"
#include "map/bridge_map.h"
#include "saveload/after_load.h"
#include "saveload/check.h"
#include "saveload/convert.h"
#include "saveload/saveload_func.h"
#include "station/airport.h"
#include "station/station.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_move.h"

/* All vehicles. */

void LinkVehicles(const SavegameVersion &from)
{
	if (from.IsOlderThan(5, 2)) { // who shares orders follows from those
		for (Vehicle *v : Vehicle::Iterate()) v->next_shared = nullptr;
	}
	RequireChains<Vehicle>([](const Vehicle *v) { return v->next; }, "Parts of vehicles go round");
	RequireChains<Vehicle>([](const Vehicle *v) { return v->next_shared; }, "Vehicles share orders in a ring");
	RequireChains<Order>([](const Order *order) { return order->next; }, "Orders go round");
	for (const Vehicle *v : Vehicle::Iterate()) {
		Require(v->next == nullptr || v->next->type == v->type, "A vehicle with parts of another kind");
	}
	CompleteChains(true);

	CheckValidVehicles();
	for (const Vehicle *v : Vehicle::Iterate()) {
		Require(v->type >= VEH_COMPANY_END || Engine::IsValidID(v->engine), "A vehicle without an engine");
	}
}

/** Whoever stood could have a speed, and so had all parts behind the front of a train. */
void StopStandingVehicle(Vehicle *v, const SavegameVersion &from)
{
	const Train *t = Train::From(v);
	const bool is_part = t != nullptr && !t->IsFrontEngine();
	if (is_part && t->IsEngine()) v->status |= VS_STOPPED;
	const bool brakes = t != nullptr && !from.IsOlderThan(2, 1);
	if (is_part || (v->IsStopped() && !brakes)) v->speed = 0;
}

/**
 * Vehicles loaded each for itself; now the first one that came is the first to be loaded. Who was stopped meanwhile is
 * one of them, or it would never leave.
 */
void JoinLoadingVehicles(Vehicle *v)
{
	if (!v->IsPrimaryVehicle() || v->IsCrashed() || !v->current_order.IsType(OT_LOADING)) return;
	Station *st = Station::GetIfValid(v->last_station);
	if (st == nullptr) return;
	st->loading_vehicles.push_back(v);
	v->state_flags &= ~VSF_LOADING_FINISHED;
}

void ForgetPrototype(Vehicle *v) { v->state_flags &= ~VSF_BUILT_AS_PROTOTYPE; }

/** Money had nothing behind the point. */
void ConvertProfits(Vehicle *v)
{
	v->profit_this_year <<= 8;
	v->profit_last_year <<= 8;
}

/* Bridges. Vehicles knew the tile below them, and not that they were on a bridge. */

/** The ramp of a bridge above a tile; the file may have marked the tile without one. */
static TileIndex FindRamp(TileIndex tile, DiagDirection dir)
{
	const TileIndexDiff step = TileOffsByDiagDir(dir);
	while (tile < MapSize() && IsBridgeAbove(tile)) tile += step;
	Require(tile < MapSize() && IsBridgeTile(tile), "The middle of a bridge without its ends");
	return tile;
}

/** Whether a vehicle has just left a ramp for its bridge. */
static bool IsAtEndOfRamp(const Vehicle *v)
{
	const DiagDirection dir = GetTunnelBridgeDirection(v->tile);
	if (v->direction >= DIR_END) SlErrorCorrupt("Invalid vehicle direction");
	if (dir != DirToDiagDir(v->direction)) return false;
	const unsigned along = (DiagDirToAxis(dir) == AXIS_X ? v->x_pos : v->y_pos) % TILE_SIZE;
	return along == (dir == DIAGDIR_NE || dir == DIAGDIR_NW ? 0 : TILE_SIZE - 1);
}

void PutVehicleOnBridge(Vehicle *v)
{
	Train *t = Train::From(v);
	RoadVehicle *rv = RoadVehicle::From(v);
	if ((t == nullptr && rv == nullptr) || v->tile >= MapSize()) return;
	if (IsBridgeTile(v->tile)) {
		if (!IsAtEndOfRamp(v)) return;
	} else {
		if (!IsBridgeAbove(v->tile) || TileVirtXY(v->x_pos, v->y_pos) != v->tile) return;
		if (v->z_pos <= GetSlopeZ(v->x_pos, v->y_pos)) return;
		/* It knows the ramp where it came from. */
		const DiagDirection forward = DirToDiagDir(v->direction);
		if (DiagDirToAxis(forward) != GetBridgeAxis(v->tile)) SlErrorCorrupt("Invalid vehicle direction");
		v->tile = FindRamp(v->tile, ReverseDiagDir(forward));
	}
	if (t != nullptr) t->track_bits = TRACK_BIT_WORMHOLE;
	if (rv != nullptr) rv->drive_state = RVS_WORMHOLE;
}

/* Trains. */

/** A part had a number for its place in the train. */
void ConvertOldMultiheadToNew(Train *t)
{
	enum OldSubtype : uint8_t {
		OLD_FRONT,
		OLD_ARTICULATED_PART,
		OLD_PART,
		OLD_FREE_WAGON = 4,
	};
	const RailEngineInfo &model = Engine::Get(t->engine)->rail;
	const bool is_multihead = model.rail_kind == RAILVEH_MULTIHEAD;
	switch (t->subtype) {
		case OLD_FRONT: t->subtype = TS_FRONT | TS_ENGINE | (is_multihead ? TS_MULTIHEADED : 0); break;
		case OLD_ARTICULATED_PART: t->subtype = TS_ARTICULATED_PART; break;
		case OLD_PART:
			if (model.rail_kind == RAILVEH_WAGON) {
				t->subtype = TS_WAGON;
			} else if (!is_multihead) {
				t->subtype = TS_ENGINE;
			} else {
				const bool is_rear = t->sprite_set == model.sprite_index + 1;
				t->subtype = is_rear ? TS_MULTIHEADED : TS_MULTIHEADED | TS_ENGINE;
			}
			break;
		case OLD_FREE_WAGON: t->subtype = TS_WAGON | TS_FREE_WAGON; break;
		default: SlErrorCorrupt("Invalid train subtype");
	}
}

void ConvertProceedMode(Train *t)
{
	if (t->proceed_mode != TPM_NONE) t->proceed_mode = TPM_STUCK;
}

/** Waiting was counted together with loading. */
void SetWaitTicks(Train *t) { t->wait_ticks = t->current_order.IsType(OT_LOADING) ? 0 : t->load_unload_ticks; }

void ReserveTrackOfTrain(Train *t)
{
	if (t->First() == t) t->ReserveTrackUnderConsist();
}

/* Road vehicles. */

void ClearSmoke(RoadVehicle *rv) { rv->status &= ~VS_AIRCRAFT_SMOKE; }

void ConvertDriveState(RoadVehicle *rv)
{
	constexpr uint8_t OLD_IN_DEPOT = 250;
	constexpr uint8_t OLD_WORMHOLE = 251;
	if (rv->drive_state == OLD_IN_DEPOT) rv->drive_state = RVS_IN_DEPOT;
	if (rv->drive_state == OLD_WORMHOLE) rv->drive_state = RVS_WORMHOLE;
}

/** Nothing is left of the tracks below a tram. */
void RemoveTrams()
{
	for (RoadVehicle *rv : RoadVehicle::Iterate()) {
		if (!rv->IsRoadVehFront() || !Engine::Get(rv->engine)->IsTram()) continue;
		rv->Destroy();
		if (_load_warning != TXT_NEWGRF_LOADED_MISSING) _load_warning = TXT_ERROR_TRAMS_REMOVED;
	}
}

/* Aircraft. */

void ConvertAircraftSpeed(Aircraft *a)
{
	if (!a->IsNormalAircraft()) return;
	const AircraftEngineInfo &model = Engine::Get(a->engine)->air;
	a->speed = static_cast<uint16_t>(a->speed * 128) / 10;
	a->max_speed = model.max_speed;
	a->acceleration = model.acceleration;
}

/** Shadows and rotors had no engine. */
void SetEngineOfAircraftPart(Aircraft *a)
{
	if (!a->IsNormalAircraft()) a->engine = a->First()->engine;
}

void SetTurnCounter(Aircraft *a)
{
	a->turn_counter = a->current_order.IsType(OT_LOADING) ? 0 : GB(a->load_unload_ticks, 0, 8);
}

/** The ways at airports were others: only who stood in a hangar can stay there. */
void SettleOldAircraft(Aircraft *a)
{
	if (a->IsNormalAircraft()) {
		a->state = a->IsStopped() && a->state == HEADING_ANY ? HEADING_HANGAR : HEADING_FLYING;
	} else {
		a->state = HRS_ROTOR_STOPPED;
	}
}

/** Whoever isn't in a hangar begins its flight anew, and all airports are free. */
void UpdateOldAircraft()
{
	for (Station *st : Station::Iterate()) st->airport_blocks = 0;
	for (Aircraft *a : Aircraft::Iterate()) {
		if (!a->IsNormalAircraft() || a->state == HEADING_HANGAR) continue;
		AircraftLeaveHangar(a);
		a->status &= ~VS_STOPPED;
		a->speed = a->max_speed;
		const Order &order = a->current_order;
		if (!order.IsType(OT_GOTO_STATION) && !order.IsType(OT_GOTO_DEPOT)) a->current_order.MakeDummy();
		a->state = HEADING_FLYING;
		AircraftNextAirportPos_and_Order(a);
		const GetNewVehiclePosResult next = GetNewVehiclePos(a);
		a->tile = 0;
		if (a->subtype == AIR_HELICOPTER) a->Next()->Next()->speed = ROTOR_LIFTS;
		SetAircraftPosition(a, next.x, next.y, GetAircraftFlyingAltitude(a));
	}
}

/* Disasters. */

/** Their targets could vanish without their knowledge. */
void RemoveLostDisasters()
{
	for (DisasterVehicle *v : DisasterVehicle::Iterate()) {
		if (!v->IsSound()) v->First()->Destroy();
	}
}
