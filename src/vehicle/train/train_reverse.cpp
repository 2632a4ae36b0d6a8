/**
 * How trains turn round: the parts change places, the first with the last one and so on, and each faces the other way.
 *
 * A long part takes more room than a short one. So where the one that leads is longer, the parts between move up before
 * they change places, and else after it.
 */
#include <algorithm>
#include <utility>

#include "cargo/floating_texts.h"
#include "catalogue/texts/error.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_func.h"
#include "grid/track_func.h"
#include "newgrf/callbacks.h"
#include "rail/pbs.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "settings/game_settings.h"
#include "station/station_map.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/train/train_drive.h"
#include "vehicle/vehicle_count.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

namespace {

/** Whether a path is being chosen, in the middle of a step. */
bool _is_on_the_way = false;

/* Moving up. */

void MoveUp(Train *from, const Train *stop_at, int steps)
{
	for (int i = 0; i < steps; i++) TrainController(from, stop_at);
}

void AdvanceWagonsBeforeSwap(Train *v)
{
	Train *first = v;
	Train *last = v->Last();
	for (int n = CountVehiclesInChain(v); n > 2; n -= 2) {
		const Train *base = first;
		last = last->Previous();
		first = first->Next();
		MoveUp(first, last->Next(), base->part_length - last->part_length);
	}
}

/** The last part outside a depot, when the next one is still inside; or null. */
Train *FindLastPartOutside(Train *v)
{
	for (Train *u = v; u->Next() != nullptr; u = u->Next()) {
		if (u->track_bits != TRACK_BIT_DEPOT && u->Next()->track_bits == TRACK_BIT_DEPOT) return u;
	}
	return nullptr;
}

/** The next part follows at once if the one ahead has already gone far enough. */
void PullOutOfDepot(const Train *outside)
{
	const int ticks = TicksToLeaveDepot(outside);
	if (ticks > 0) return;
	Train *next = outside->Next();
	next->status &= ~VS_HIDDEN;
	next->track_bits = TrackToTrackBits(GetRailDepotTrack(next->tile));
	MoveUp(next, nullptr, 1 - ticks);
}

void AdvanceWagonsAfterSwap(Train *v)
{
	Train *const outside = FindLastPartOutside(v);
	if (outside != nullptr) PullOutOfDepot(outside);

	/* What comes out of a depot has its place already, and goes with those ahead; also if it only comes out now. */
	bool has_limit = outside == nullptr;
	Train *first = v;
	Train *last = v->Last();
	for (int n = CountVehiclesInChain(v); n > 2 && first != outside; n -= 2) {
		if (last == outside) has_limit = true;
		const Train *base = first;
		last = last->Previous();
		first = first->Next();
		MoveUp(first, has_limit ? last->Next() : nullptr, last->part_length - base->part_length);
	}
}

/* Changing places. */

/** Who climbed goes down now. */
TrainFlags TurnSlopeFlags(TrainFlags flags)
{
	TrainFlags turned = flags & ~(TF_GOING_UP | TF_GOING_DOWN);
	if ((flags & TF_GOING_UP) != 0) turned |= TF_GOING_DOWN;
	if ((flags & TF_GOING_DOWN) != 0) turned |= TF_GOING_UP;
	return turned;
}

/** What belongs to the place, not to the part. */
void SwapPlaces(Train *a, Train *b)
{
	const VehicleStatus hidden_a = a->status & VS_HIDDEN;
	const VehicleStatus hidden_b = b->status & VS_HIDDEN;
	a->status = (a->status & ~VS_HIDDEN) | hidden_b;
	b->status = (b->status & ~VS_HIDDEN) | hidden_a;

	constexpr TrainFlags SLOPE = TF_GOING_UP | TF_GOING_DOWN;
	const TrainFlags slope_a = a->rail_flags & SLOPE;
	const TrainFlags slope_b = b->rail_flags & SLOPE;
	a->rail_flags = (a->rail_flags & ~SLOPE) | slope_b;
	b->rail_flags = (b->rail_flags & ~SLOPE) | slope_a;

	std::swap(a->track_bits, b->track_bits);
	std::swap(a->direction, b->direction);
	std::swap(a->x_pos, b->x_pos);
	std::swap(a->y_pos, b->y_pos);
	std::swap(a->z_pos, b->z_pos);
	std::swap(a->tile, b->tile);
}

void TurnPart(Train *u)
{
	if (u->track_bits != TRACK_BIT_DEPOT) u->direction = ReverseDir(u->direction);
	u->rail_flags = TurnSlopeFlags(u->rail_flags);
	u->UpdateViewport(true, true);
}

void EnterTileAgain(Train *u)
{
	if (u->track_bits != TRACK_BIT_WORMHOLE) VehicleEnterTile(u, u->tile, u->x_pos, u->y_pos);
}

void SwapParts(Train *v)
{
	Train *a = v;
	Train *b = v->Last();
	for (int n = CountVehiclesInChain(v); n > 0; n -= 2) {
		if (a != b) SwapPlaces(a, b);
		TurnPart(a);
		if (a != b) TurnPart(b);
		EnterTileAgain(a);
		if (a != b) EnterTileAgain(b);
		v->RailtypeChanged();
		a = a->Next();
		b = b->Previous();
	}
}

/* The new way. */

void FindNewWay(Train *v)
{
	const bool on_any_side = IsRailDepotTile(v->tile) || IsTileType(v->tile, MP_TUNNELBRIDGE);
	const DiagDirection side = on_any_side ? INVALID_DIAGDIR : TrainExitDir(v->direction, v->track_bits);
	const bool needs_path =
		UpdateSignalsOnSegment(v->tile, side, v->owner) == SIGSEG_PBS || _settings_game.pf.reserve_paths;
	if (!needs_path) {
		if (ReleaseStuckTrain(v)) v->wait_ticks = 0;
		return;
	}

	if (IsRailStationTile(v->tile)) {
		SetRailStationPlatformReservation(v->tile, TrackdirToExitdir(v->GetVehicleTrackdir()), true);
	}
	if (TryPathReserve(v, false, !NeedsWayAtOnce(v))) {
		CheckNextTrainTile(v);
	} else if (!v->current_order.IsType(OT_LOADING)) {
		MarkTrainAsStuck(v);
	}
}

void RefreshDepotWindow(const Train *v)
{
	if (IsRailDepotTile(v->tile)) InvalidateWindowData(WCL_VEHICLE_DEPOT, v->tile);
}

} // namespace

void ReverseTrainDirection(Train *v)
{
	RefreshDepotWindow(v);
	/* What leads to a depot is the way of another train that comes in. */
	const bool has_way = (v->rail_flags & TF_STUCK) == 0 && v->track_bits != TRACK_BIT_DEPOT;
	if (has_way) FreeTrainTrackReservation(v);
	const TileIndex left_crossing = TrainApproachingCrossingTile(v);

	AdvanceWagonsBeforeSwap(v);
	SwapParts(v);
	AdvanceWagonsAfterSwap(v);

	RefreshDepotWindow(v);
	v->rail_flags ^= TF_REVERSE_TOGGLE;
	v->rail_flags &= ~TF_REVERSING;
	v->ConsistChanged(true);
	for (Train *u = v; u != nullptr; u = u->Next()) u->UpdateViewport(false, false);

	if (left_crossing != INVALID_TILE) UpdateLevelCrossing(left_crossing);
	const TileIndex crossing = TrainApproachingCrossingTile(v);
	if (crossing != INVALID_TILE) MaybeBarCrossingWithSound(crossing);

	if (v->track_bits == TRACK_BIT_DEPOT) {
		ReleaseStuckTrain(v);
	} else {
		FindNewWay(v);
	}
}

void ProcessOrdersOnTheWay(Train *v)
{
	const bool before = std::exchange(_is_on_the_way, true);
	ProcessOrders(v);
	_is_on_the_way = before;
}

/* The command. */

/** Turns a single vehicle in its depot, which only looks different. */
static CommandCost FlipVehicle(Train *v, DoCommandFlag flags)
{
	const bool has_parts = Engine::Get(v->engine)->addon.Answers(CBID_VEHICLE_ARTIC_ENGINE);
	if (v->IsMultiheaded() || has_parts) return CommandCost(TXT_ERROR_TURN_SEVERAL_UNITS);
	if (!v->First()->IsStoppedInDepot()) return CommandCost(TXT_ERROR_TRAIN_CHANGE_NOT_IN_DEPOT);
	if ((flags & DCF_EXECUTE) == 0) return CommandCost();

	v->rail_flags ^= TF_FLIPPED;
	v->proceed_mode = TPM_NONE;
	SetWindowDirty(WCL_VEHICLE_DEPOT, v->tile);
	SetWindowDirty(WCL_VEHICLE_DETAILS, v->index);
	SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
	return CommandCost();
}

/** A train whose end is not at the platform can't load on when it has turned round. */
static void LeaveStationIfTooLong(Train *v)
{
	if (!v->current_order.IsType(OT_LOADING)) return;
	const TileIndex end = v->Last()->tile;
	const bool is_at_station = IsTileType(end, MP_STATION) && GetStationIndex(end) == GetStationIndex(v->tile);
	if (!is_at_station) v->LeaveStation();
}

static CommandCost TurnTrain(Train *v, DoCommandFlag flags)
{
	if (!v->IsFrontEngine() || v->IsCrashed() || v->breakdown_counter != 0) return CMD_ERROR;
	if ((flags & DCF_EXECUTE) == 0) return CommandCost();

	LeaveStationIfTooLong(v);
	v->proceed_mode = TPM_NONE;
	SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
	if (_settings_game.vehicle.train_acceleration_model != TAM_ORIGINAL && v->speed != 0) {
		v->rail_flags ^= TF_REVERSING;
		return CommandCost();
	}

	v->speed = 0;
	SetLastSpeed(v, 0);
	HideFillingPercent(&v->fill_text_effect);
	if (_is_on_the_way) {
		v->rail_flags |= TF_REVERSING;
	} else {
		ReverseTrainDirection(v);
	}
	return CommandCost();
}

CommandCost CmdReverseTrainDirection(TileIndex, DoCommandFlag flags, const TrainToTurn &order)
{
	Train *v = Train::GetIfValid(order.vehicle);
	if (v == nullptr || CheckOwnership(v->owner).Failed()) return CMD_ERROR;
	return order.only_this ? FlipVehicle(v, flags) : TurnTrain(v, flags);
}
