/**
 * Buying engines and wagons.
 *
 * Free wagons of a model stand in one row, and a new engine takes all free wagons of its depot.
 */
#include "base/date_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "grid/landscape.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "settings/settings_type.h"
#include "vehicle/articulated.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_count.h"
#include "vehicle/vehicle_move.h"

namespace {

/** What any new part of a model has. */
Train *MakePart(const Engine *e, TileIndex depot, uint8_t subtype)
{
	static constexpr uint8_t _vehicle_initial_x_fract[DIAGDIR_END] = {10, 8, 4, 8};
	static constexpr uint8_t _vehicle_initial_y_fract[DIAGDIR_END] = {8, 4, 8, 10};
	const DiagDirection exit = GetRailDepotDirection(depot);

	Train *v = Train::Create();
	v->subtype = subtype;
	v->owner = _current_company;
	v->tile = depot;
	v->direction = DiagDirToDir(exit);
	v->x_pos = TileX(depot) * TILE_SIZE + _vehicle_initial_x_fract[exit];
	v->y_pos = TileY(depot) * TILE_SIZE + _vehicle_initial_y_fract[exit];
	v->z_pos = GetSlopeZ(v->x_pos, v->y_pos);
	v->track_bits = TRACK_BIT_DEPOT;
	v->status = VS_HIDDEN | VS_RECOLOURED;
	v->UpdateDeltaXY(v->direction);

	v->engine = e->index;
	v->sprite_set = e->rail.sprite_index;
	v->rail_type = e->rail.railtype;
	v->cargo_type = e->info.cargo_type;
	v->cargo_capacity = e->rail.capacity;
	v->value = e->GetCost();
	v->build_year = _cur_year;
	v->image = SPR_QUERY;
	v->random_bits = VehicleRandomBits();
	return v;
}

Train *MakeEngine(const Engine *e, TileIndex depot, uint16_t unit_number)
{
	Train *v = MakePart(e, depot, TS_FRONT | TS_ENGINE);
	v->status |= VS_STOPPED;
	v->max_speed = e->rail.max_speed;
	SetUpFront(v, e, unit_number);
	return v;
}

void AddRearHead(Train *front, const Engine *e)
{
	Train *rear = MakePart(e, front->tile, TS_MULTIHEADED);
	rear->sprite_set++;
	front->subtype |= TS_MULTIHEADED;
	front->value >>= 1;
	rear->value = front->value;
	front->SetNext(rear);
	front->partner_head = rear;
	rear->partner_head = front;
	VehicleMove(rear, false);
}

/** Completes what was bought, with all its parts. */
void PutIntoService(Train *v)
{
	VehicleMove(v, false);
	v->ConsistChanged(false);
	UpdateTrainGroupID(v);
	RegisterNewVehicle(v);
	CheckConsistencyOfArticulatedVehicle(v);
}

CommandCost Attach(const Train *part, const Train *behind)
{
	const TrainPartToMove order{.part = part->index, .behind = behind->index, .with_rest = true};
	return DoCommand(0, order.Pack(), DCF_EXECUTE, CMD_MOVE_RAIL_VEHICLE);
}

void JoinWagonsOfKind(const Train *wagon)
{
	for (Train *head : Train::Iterate()) {
		const bool is_row_of_kind = head->IsFreeWagon() && head->tile == wagon->tile && head->engine == wagon->engine;
		if (!is_row_of_kind || head == wagon || head->IsCrashed()) continue;
		Attach(wagon, head->Last());
		return;
	}
}

void TakeFreeWagons(const Train *engine)
{
	for (const Train *head : Train::Iterate()) {
		const bool is_here = head->tile == engine->tile && head->track_bits == TRACK_BIT_DEPOT;
		if (head->IsFreeWagon() && is_here && Attach(head, engine).Failed()) return;
	}
}

void BuyWagon(const Engine *e, TileIndex depot)
{
	Train *v = MakePart(e, depot, TS_WAGON | TS_FREE_WAGON);
	AddArticulatedParts(v);
	PutIntoService(v);
	JoinWagonsOfKind(v);
}

void BuyEngine(const Engine *e, TileIndex depot, uint16_t unit_number, bool takes_wagons)
{
	Train *v = MakeEngine(e, depot, unit_number);
	if (e->rail.rail_kind == RAILVEH_MULTIHEAD) {
		AddRearHead(v, e);
	} else {
		AddArticulatedParts(v);
	}
	PutIntoService(v);
	if (takes_wagons) TakeFreeWagons(v);
}

} // namespace

CommandCost CmdBuildRailVehicle(TileIndex tile, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	const VehicleToBuild order = VehicleToBuild::Unpack(p1, p2);
	if (!IsEngineBuildable(order.engine, VEH_TRAIN, _current_company)) {
		return CommandCost(TXT_ERROR_TRAIN_NOT_AVAILABLE);
	}
	const Engine *e = Engine::Get(order.engine);
	const CommandCost cost(EXPENSES_NEW_VEHICLES, e->GetCost());
	if (e->info.cargo_type == INVALID_CARGO) return CMD_ERROR;
	if ((flags & DCF_NO_MONEY_CHECK) != 0) return cost;

	if (!IsRailDepotTile(tile) || !IsTileOwner(tile, _current_company)) return CMD_ERROR;
	const bool is_wagon = e->IsWagon();
	const RailType rt = GetRailType(tile);
	if (is_wagon ? !IsCompatibleRail(e->rail.railtype, rt) : !HasPowerOnRail(e->rail.railtype, rt)) return CMD_ERROR;

	const bool is_replacing = (flags & DCF_REPLACING) != 0;
	const unsigned heads = e->rail.rail_kind == RAILVEH_MULTIHEAD ? 2 : 1;
	const uint16_t unit_number = is_wagon || is_replacing ? 0 : GetFreeUnitNumber(VEH_TRAIN);
	if (!Vehicle::CanAllocateItem(heads + CountArticulatedParts(order.engine, false)) ||
		unit_number > _settings_game.vehicle.max_trains) {
		return CommandCost(TXT_ERROR_TOO_MANY_VEHICLES);
	}
	if ((flags & DCF_EXECUTE) == 0) return cost;

	if (is_wagon) {
		BuyWagon(e, tile);
	} else {
		BuyEngine(e, tile, unit_number, !order.leave_wagons && !is_replacing);
	}
	return cost;
}
