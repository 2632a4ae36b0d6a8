/**
 * Buying engines and wagons.
 *
 * Free wagons of a model stand in one row, and a new engine takes all free wagons of its depot.
 */
#include "base/date_func.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "rail/rail_map.h"
#include "vehicle/articulated.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_move.h"

namespace {

/** What any new part of a model has. */
Train *MakePart(const Engine *e, TileIndex depot, uint8_t subtype)
{
	// The side that the depot opens to picks the place: for the first and third one y stays 8 and
	// x changes, for the others it is the other way round.
	static constexpr Point INSIDE[DIAGDIR_END] = {{10, 8}, {8, 4}, {4, 8}, {8, 10}};
	const DiagDirection exit = GetRailDepotDirection(depot);

	Train *v = Train::Create();
	SetUpPart(v, e, depot, INSIDE[exit]);
	v->subtype = subtype;
	v->direction = DiagDirToDir(exit);
	v->track_bits = TRACK_BIT_DEPOT;
	v->status = VS_HIDDEN | VS_RECOLOURED;
	v->UpdateDeltaXY(v->direction);

	v->sprite_set = e->rail.sprite_index;
	v->rail_type = e->rail.railtype;
	v->cargo_type = e->info.cargo_type;
	v->cargo_capacity = e->rail.capacity;
	v->value = e->GetCost();
	v->build_year = _cur_year;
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
	// Each head carries half the price, so that selling both counts it once. An odd price loses
	// one: 1001 gives 500 and 500.
	front->value >>= 1;
	rear->value = front->value;
	front->SetNext(rear);
	front->partner_head = rear;
	rear->partner_head = front;
	// PutIntoService() does this for the first part alone, so the rear head needs its own call.
	VehicleMove(rear, false);
}

/** Completes what was bought, with all its parts. */
void PutIntoService(Train *v)
{
	// All parts must be linked by now, since ConsistChanged() walks the whole chain. With false it
	// accepts the length of each part instead of reporting a changed one.
	VehicleMove(v, false);
	v->ConsistChanged(false);
	UpdateTrainGroupID(v);
	RegisterNewVehicle(v);
	CheckConsistencyOfArticulatedVehicle(v);
}

CommandCost Attach(const Train *part, const Train *behind)
{
	// Without DCF_REPLACING the move goes through the full check of CmdMoveRailVehicle(), which
	// may refuse it.
	const TrainPartToMove order{.part = part->index, .behind = behind->index, .with_rest = true};
	return DoCommand(0, order, DCF_EXECUTE, CMD_MOVE_RAIL_VEHICLE);
}

void JoinWagonsOfKind(const Train *wagon)
{
	for (Train *head : Train::Iterate()) {
		const bool is_row_of_kind = head->IsFreeWagon() && head->tile == wagon->tile && head->engine == wagon->engine;
		// The new wagon is itself a free wagon of this kind, so it has to be passed over, or it
		// would be its own row.
		if (!is_row_of_kind || head == wagon || head->IsCrashed()) continue;
		// The result isn't looked at: after a refusal the wagon just stays a row of its own.
		Attach(wagon, head->Last());
		return;
	}
}

void TakeFreeWagons(const Train *engine)
{
	// Each row is put behind the engine itself, not behind the last wagon, so rows A and B, found
	// in this order, end up as engine, B, A. The first refusal ends the search, and rows taken
	// before it stay.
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

CommandCost CmdBuildRailVehicle(TileIndex tile, DoCommandFlag flags, const VehicleToBuild &order)
{
	// An engine bought as a replacement leaves free wagons alone, whatever the order says.
	const bool takes_wagons = !order.leave_wagons && (flags & DCF_REPLACING) == 0;
	const auto make = [takes_wagons](const Engine *e, TileIndex depot, uint16_t unit_number) {
		if (e->IsWagon()) {
			BuyWagon(e, depot);
		} else {
			BuyEngine(e, depot, unit_number, takes_wagons);
		}
	};
	return BuyByCommand(VEH_TRAIN, tile, flags, order.engine, make);
}
