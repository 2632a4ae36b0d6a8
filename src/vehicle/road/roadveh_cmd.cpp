/** Buying, selling and refitting road vehicles, sending them to a depot, and turning them round. */
#include "command/command_procs.h"
#include "map/tunnelbridge_map.h"
#include "road/road_map.h"
#include "vehicle/articulated.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_move.h"

// May be asked of any part, since it starts from the front. A long vehicle can have its front in
// the depot while other parts are still on the road, so all must be inside, and on the same tile.
bool RoadVehicle::IsStoppedInDepot() const
{
	if (!IsRoadDepotTile(this->tile) || !this->First()->IsStopped()) return false;
	for (const RoadVehicle *part = this->First(); part != nullptr; part = part->Next()) {
		if (!part->IsInDepot() || part->tile != this->tile) return false;
	}
	return true;
}

/** Puts the front of a new vehicle into the depot. */
static RoadVehicle *MakeFront(const Engine *e, TileIndex depot, uint16_t unit_number)
{
	RoadVehicle *v = RoadVehicle::Create();
	SetUpPart(v, e, depot, {TILE_SIZE / 2, TILE_SIZE / 2});
	SetUpFront(v, e, unit_number);
	v->direction = DiagDirToDir(GetRoadDepotDirection(depot));
	v->drive_state = RVS_IN_DEPOT;
	// Sets the whole status at once, so bits to be kept from the set-up above must be named here.
	// The vehicle stays unseen and waits to be started.
	v->status = VS_HIDDEN | VS_STOPPED | VS_RECOLOURED;
	v->subtype = RVST_FRONT;
	v->road_type = e->IsTram() ? ROADTYPE_TRAM : ROADTYPE_ROAD;
	v->compatible_road_types = RoadTypeToRoadTypes(v->road_type);

	v->sprite_set = e->road.sprite_index;
	v->max_speed = e->road.max_speed;
	// A first value from the model; MakeRoadVehicle asks for the capacity of each part once the
	// chain is complete.
	v->cargo_capacity = e->road.capacity;
	return v;
}

static void MakeRoadVehicle(const Engine *e, TileIndex depot, uint16_t unit_number)
{
	RoadVehicle *v = MakeFront(e, depot, unit_number);
	AddArticulatedParts(v);
	for (RoadVehicle *part = v; part != nullptr; part = part->Next()) {
		// Cleared before, so that the capacity isn't found from outdated values, and after, so
		// that nothing cached under the former capacity remains.
		part->grf_cache_valid = 0;
		part->cargo_capacity = GetVehicleCapacity(part);
		part->grf_cache_valid = 0;
	}
	// Needs the complete chain, and so comes after the articulated parts are added.
	RoadVehUpdateCache(v);
	v->UpdateDeltaXY(v->direction);
	VehicleMove(v, false);
	RegisterNewVehicle(v);
	CheckConsistencyOfArticulatedVehicle(v);
}

CommandCost CmdBuildRoadVeh(TileIndex tile, DoCommandFlag flags, const VehicleToBuild &wish)
{
	// MakeRoadVehicle is handed over as the step that is particular to road vehicles.
	return BuyByCommand(VEH_ROAD, tile, flags, wish.engine, MakeRoadVehicle);
}

CommandCost CmdSellRoadVeh(TileIndex, DoCommandFlag flags, const VehicleToSell &wish)
{
	return SellByCommand(VEH_ROAD, flags, wish);
}

CommandCost CmdRefitRoadVeh(TileIndex, DoCommandFlag flags, const VehicleRefit &wish)
{
	return RefitByCommand(VEH_ROAD, flags, wish);
}

CommandCost CmdSendRoadVehToDepot(TileIndex, DoCommandFlag flags, const VehicleToDepot &wish)
{
	return SendToDepotByCommand(VEH_ROAD, flags, wish);
}

/** Whether the road lets a vehicle turn where it is. */
static bool HasRoomToTurn(const RoadVehicle *v)
{
	if (IsNormalRoadTile(v->tile)) return GetOneWayState(v->tile) == ONEWAY_NONE;
	// On a tunnel or bridge end, a vehicle that heads the way it leads can't turn, but one heading
	// the other way can.
	return !IsTileType(v->tile, MP_TUNNELBRIDGE) || DirToDiagDir(v->direction) != GetTunnelBridgeDirection(v->tile);
}

CommandCost CmdTurnRoadVeh(TileIndex, DoCommandFlag flags, const OneVehicle &wish)
{
	constexpr uint8_t TICKS_TO_TURN = 180;
	constexpr uint8_t STANDS_BROKEN_DOWN = 1;
	RoadVehicle *v;
	const CommandCost owned = FindOwn(wish.vehicle, &v);
	if (owned.Failed()) return owned;
	if (!v->IsRoadVehFront() || v->IsStopped() || v->IsCrashed()) return CMD_ERROR;
	// A vehicle on the other lane, or one that stands broken down, has to finish that first.
	if (v->breakdown_counter == STANDS_BROKEN_DOWN || v->overtaking != 0) return CMD_ERROR;
	if (v->drive_state == RVS_WORMHOLE || v->IsInDepot() || v->current_order.IsType(OT_LOADING)) return CMD_ERROR;
	if (!HasRoomToTurn(v)) return CMD_ERROR;

	// Nothing turns yet: this only sets how long the vehicle shall try. Another command while it
	// tries begins the 180 ticks anew.
	if ((flags & DCF_EXECUTE) != 0) v->reverse_counter = TICKS_TO_TURN;
	return CommandCost();
}
