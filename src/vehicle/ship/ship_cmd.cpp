/** Buying, selling and refitting ships, and sending them to a depot. */
#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "grid/landscape.h"
#include "map/water_map.h"
#include "settings/settings_type.h"
#include "vehicle/engine.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_count.h"
#include "vehicle/vehicle_move.h"

/** Puts a new ship of a model into the depot. */
static Ship *LaunchShip(const Engine *e, TileIndex depot, uint16_t unit_number)
{
	Ship *v = Ship::Create();
	v->owner = _current_company;
	v->tile = depot;
	v->x_pos = TileX(depot) * TILE_SIZE + TILE_SIZE / 2;
	v->y_pos = TileY(depot) * TILE_SIZE + TILE_SIZE / 2;
	v->z_pos = GetSlopeZ(v->x_pos, v->y_pos);
	v->direction = DIR_N;
	v->ship_state = TRACK_BIT_DEPOT;
	v->status = VS_HIDDEN | VS_STOPPED | VS_RECOLOURED;
	v->UpdateDeltaXY(v->direction);

	v->engine = e->index;
	v->sprite_set = e->ship.sprite_index;
	v->cargo_type = e->info.cargo_type;
	v->cargo_capacity = e->ship.capacity;
	v->max_speed = e->ship.max_speed;
	v->value = e->GetCost();
	SetUpFront(v, e, unit_number);
	v->build_year = _cur_year;
	v->image = SPR_QUERY;
	v->random_bits = VehicleRandomBits();

	v->grf_cache_valid = 0;
	v->cargo_capacity = GetVehicleCapacity(v);
	v->grf_cache_valid = 0;
	return v;
}

CommandCost CmdBuildShip(TileIndex tile, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	const VehicleToBuild order = VehicleToBuild::Unpack(p1, p2);
	if (!IsEngineBuildable(order.engine, VEH_SHIP, _current_company)) return CommandCost(TXT_ERROR_SHIP_NOT_AVAILABLE);
	const Engine *e = Engine::Get(order.engine);
	const CommandCost cost(EXPENSES_NEW_VEHICLES, e->GetCost());
	if (e->info.cargo_type == INVALID_CARGO) return CMD_ERROR;
	if ((flags & DCF_NO_MONEY_CHECK) != 0) return cost;

	if (!IsShipDepotTile(tile) || !IsTileOwner(tile, _current_company)) return CMD_ERROR;
	const uint16_t unit_number = (flags & DCF_REPLACING) != 0 ? 0 : GetFreeUnitNumber(VEH_SHIP);
	if (!Vehicle::CanAllocateItem() || unit_number > _settings_game.vehicle.max_ships) {
		return CommandCost(TXT_ERROR_TOO_MANY_VEHICLES);
	}
	if ((flags & DCF_EXECUTE) == 0) return cost;

	Ship *v = LaunchShip(e, tile, unit_number);
	VehicleMove(v, false);
	RegisterNewVehicle(v);
	return cost;
}

CommandCost CmdSellShip(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	Ship *v;
	const CommandCost owned = FindOwn(VehicleToSell::Unpack(p1, p2).vehicle, &v);
	if (owned.Failed()) return owned;
	if (v->IsCrashed()) return CommandCost(TXT_ERROR_CANT_SELL_DESTROYED_VEHICLE);
	if (!v->IsStoppedInDepot()) return CommandCost(TXT_ERROR_SHIP_NOT_IN_DEPOT);

	const CommandCost income(EXPENSES_NEW_VEHICLES, -v->value);
	if ((flags & DCF_EXECUTE) != 0) v->Destroy();
	return income;
}

CommandCost CmdRefitShip(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	const VehicleRefit order = VehicleRefit::Unpack(p1, p2);
	Ship *v;
	const CommandCost owned = FindOwn(order.vehicle, &v);
	if (owned.Failed()) return owned;
	if (!v->IsStoppedInDepot()) return CommandCost(TXT_ERROR_SHIP_NOT_IN_DEPOT);
	if (v->IsCrashed()) return CommandCost(TXT_ERROR_CANT_REFIT_DESTROYED_VEHICLE);
	if (order.cargo >= NUM_CARGO) return CMD_ERROR;

	const CommandCost cost = RefitVehicle(v, true, order.cargo, order.subtype, flags);
	v->grf_cache_valid = 0;
	if ((flags & DCF_EXECUTE) == 0) return cost;

	v->colour_map = 0;
	ShowRefit(v);
	return cost;
}

CommandCost CmdSendShipToDepot(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	return SendToDepotByCommand(VEH_SHIP, flags, p1, p2);
}
