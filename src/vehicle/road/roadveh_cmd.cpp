/** Buying, selling and refitting road vehicles, sending them to a depot, and turning them round. */
#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "grid/landscape.h"
#include "map/tunnelbridge_map.h"
#include "road/road_map.h"
#include "settings/settings_type.h"
#include "vehicle/articulated.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_count.h"
#include "vehicle/vehicle_move.h"

bool RoadVehicle::IsInDepot() const { return this->drive_state == RVS_IN_DEPOT; }

bool RoadVehicle::IsStoppedInDepot() const
{
	if (!IsRoadDepotTile(this->tile) || !this->First()->IsStopped()) return false;
	for (const RoadVehicle *part = this->First(); part != nullptr; part = part->Next()) {
		if (!part->IsInDepot() || part->tile != this->tile) return false;
	}
	return true;
}

/* Buying. */

static RoadType GetRoadTypeOf(const Engine *e)
{
	return (e->info.extra_flags & EF_ROAD_TRAM) != 0 ? ROADTYPE_TRAM : ROADTYPE_ROAD;
}

/** Puts the front of a new vehicle into the depot. */
static RoadVehicle *MakeFront(const Engine *e, TileIndex depot, uint16_t unit_number)
{
	RoadVehicle *v = RoadVehicle::Create();
	v->owner = _current_company;
	v->tile = depot;
	v->x_pos = TileX(depot) * TILE_SIZE + TILE_SIZE / 2;
	v->y_pos = TileY(depot) * TILE_SIZE + TILE_SIZE / 2;
	v->z_pos = GetSlopeZ(v->x_pos, v->y_pos);
	v->direction = DiagDirToDir(GetRoadDepotDirection(depot));
	v->drive_state = RVS_IN_DEPOT;
	v->status = VS_HIDDEN | VS_STOPPED | VS_RECOLOURED;
	v->subtype = RVST_FRONT;
	v->road_type = GetRoadTypeOf(e);
	v->compatible_road_types = RoadTypeToRoadTypes(v->road_type);

	v->engine = e->index;
	v->sprite_set = e->road.sprite_index;
	v->cargo_type = e->info.cargo_type;
	v->cargo_capacity = e->road.capacity;
	v->max_speed = e->road.max_speed;
	v->value = e->GetCost();
	SetUpFront(v, e, unit_number);
	v->build_year = _cur_year;
	v->image = SPR_QUERY;
	v->random_bits = VehicleRandomBits();
	return v;
}

static void CompleteParts(RoadVehicle *front)
{
	AddArticulatedParts(front);
	for (RoadVehicle *part = front; part != nullptr; part = part->Next()) {
		part->grf_cache_valid = 0;
		part->cargo_capacity = GetVehicleCapacity(part);
		part->grf_cache_valid = 0;
	}
	RoadVehUpdateCache(front);
}

CommandCost CmdBuildRoadVeh(TileIndex tile, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	const VehicleToBuild order = VehicleToBuild::Unpack(p1, p2);
	if (!IsEngineBuildable(order.engine, VEH_ROAD, _current_company)) {
		return CommandCost(TXT_ERROR_ROADVEH_NOT_AVAILABLE);
	}
	const Engine *e = Engine::Get(order.engine);
	if (e->info.cargo_type == INVALID_CARGO) return CMD_ERROR;
	const CommandCost cost(EXPENSES_NEW_VEHICLES, e->GetCost());
	if ((flags & DCF_NO_MONEY_CHECK) != 0) return cost;

	if (!IsRoadDepotTile(tile) || !IsTileOwner(tile, _current_company)) return CMD_ERROR;
	if (HasTileRoadType(tile, ROADTYPE_TRAM) != (GetRoadTypeOf(e) == ROADTYPE_TRAM)) {
		return CommandCost(TXT_ERROR_WRONG_DEPOT_TYPE);
	}
	const uint16_t unit_number = (flags & DCF_REPLACING) != 0 ? 0 : GetFreeUnitNumber(VEH_ROAD);
	if (!Vehicle::CanAllocateItem(1 + CountArticulatedParts(e->index, false)) ||
		unit_number > _settings_game.vehicle.max_roadveh) {
		return CommandCost(TXT_ERROR_TOO_MANY_VEHICLES);
	}
	if ((flags & DCF_EXECUTE) == 0) return cost;

	RoadVehicle *v = MakeFront(e, tile, unit_number);
	CompleteParts(v);
	v->UpdateDeltaXY(v->direction);
	VehicleMove(v, false);
	RegisterNewVehicle(v);
	CheckConsistencyOfArticulatedVehicle(v);
	return cost;
}

/* Owners and their vehicles. */

CommandCost CmdSellRoadVeh(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	RoadVehicle *v;
	const CommandCost owned = FindOwn(VehicleToSell::Unpack(p1, p2).vehicle, &v);
	if (owned.Failed()) return owned;
	if (!v->IsRoadVehFront()) return CMD_ERROR;
	if (v->IsCrashed()) return CommandCost(TXT_ERROR_CANT_SELL_DESTROYED_VEHICLE);
	if (!v->IsStoppedInDepot()) return CommandCost(TXT_ERROR_ROADVEH_NOT_IN_DEPOT);

	const CommandCost income(EXPENSES_NEW_VEHICLES, -v->value);
	if ((flags & DCF_EXECUTE) != 0) v->Destroy();
	return income;
}

CommandCost CmdRefitRoadVeh(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	const VehicleRefit order = VehicleRefit::Unpack(p1, p2);
	RoadVehicle *v;
	const CommandCost owned = FindOwn(order.vehicle, &v);
	if (owned.Failed()) return owned;
	if (!v->IsStoppedInDepot()) return CommandCost(TXT_ERROR_ROADVEH_NOT_IN_DEPOT);
	if (v->IsCrashed()) return CommandCost(TXT_ERROR_CANT_REFIT_DESTROYED_VEHICLE);
	if (order.cargo >= NUM_CARGO) return CMD_ERROR;

	const CommandCost cost = RefitVehicle(v, order.only_this, order.cargo, order.subtype, flags);
	if ((flags & DCF_EXECUTE) == 0) {
		for (RoadVehicle *part = v; part != nullptr; part = part->Next()) part->grf_cache_valid = 0;
		return cost;
	}

	RoadVehicle *front = v->First();
	RoadVehUpdateCache(front);
	ShowRefit(front);
	return cost;
}

CommandCost CmdSendRoadVehToDepot(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	return SendToDepotByCommand(VEH_ROAD, flags, p1, p2);
}

/** Whether the road lets a vehicle turn where it is. */
static bool HasRoomToTurn(const RoadVehicle *v)
{
	if (IsNormalRoadTile(v->tile)) return GetOneWayState(v->tile) == ONEWAY_NONE;
	return !IsTileType(v->tile, MP_TUNNELBRIDGE) || DirToDiagDir(v->direction) != GetTunnelBridgeDirection(v->tile);
}

CommandCost CmdTurnRoadVeh(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t, const char *)
{
	constexpr uint8_t TICKS_TO_TURN = 180;
	constexpr uint8_t STANDS_BROKEN_DOWN = 1;
	RoadVehicle *v;
	const CommandCost owned = FindOwn(p1, &v);
	if (owned.Failed()) return owned;
	if (!v->IsRoadVehFront() || v->IsStopped() || v->IsCrashed()) return CMD_ERROR;
	if (v->breakdown_counter == STANDS_BROKEN_DOWN || v->overtaking != 0) return CMD_ERROR;
	if (v->drive_state == RVS_WORMHOLE || v->IsInDepot() || v->current_order.IsType(OT_LOADING)) return CMD_ERROR;
	if (!HasRoomToTurn(v)) return CMD_ERROR;

	if ((flags & DCF_EXECUTE) != 0) v->reverse_counter = TICKS_TO_TURN;
	return CommandCost();
}
