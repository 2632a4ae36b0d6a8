/** Buying, selling and refitting ships, and sending them to a depot. */
#include "command/command_procs.h"
#include "vehicle/engine.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_move.h"

/** Puts a new ship of a model into the depot. */
static void LaunchShip(const Engine *e, TileIndex depot, uint16_t unit_number)
{
	Ship *v = Ship::Create();
	SetUpPart(v, e, depot, {TILE_SIZE / 2, TILE_SIZE / 2});
	SetUpFront(v, e, unit_number);
	v->direction = DIR_N;
	v->ship_state = TRACK_BIT_DEPOT;
	v->status = VS_HIDDEN | VS_STOPPED | VS_RECOLOURED;
	v->UpdateDeltaXY(v->direction);

	v->sprite_set = e->ship.sprite_index;
	v->max_speed = e->ship.max_speed;
	v->cargo_capacity = e->ship.capacity; // add-ons may ask for it
	v->cargo_capacity = GetVehicleCapacity(v);
	v->grf_cache_valid = 0;

	VehicleMove(v, false);
	RegisterNewVehicle(v);
}

CommandCost CmdBuildShip(TileIndex tile, DoCommandFlag flags, const VehicleToBuild &wish)
{
	return BuyByCommand(VEH_SHIP, tile, flags, wish.engine, LaunchShip);
}

CommandCost CmdSellShip(TileIndex, DoCommandFlag flags, const VehicleToSell &wish)
{
	return SellByCommand(VEH_SHIP, flags, wish);
}

CommandCost CmdRefitShip(TileIndex, DoCommandFlag flags, const VehicleRefit &wish)
{
	return RefitByCommand(VEH_SHIP, flags, wish);
}

CommandCost CmdSendShipToDepot(TileIndex, DoCommandFlag flags, const VehicleToDepot &wish)
{
	return SendToDepotByCommand(VEH_SHIP, flags, wish);
}
