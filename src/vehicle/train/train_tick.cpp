/**
 * What a train does in each tick.
 *
 * The front drives the whole train, twice in a tick. The order of the steps, and of the random numbers they draw, is
 * part of the rules.
 */
#include "base/date_type.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/news.h"
#include "pathfinder/pathfinder.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_drive.h"
#include "vehicle/vehicle_tick.h"
#include "window/window_func.h"

namespace {

void RedrawStatus(const Train *v) { SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP); }

/** Whether a new order may turn the train round where it is. */
bool MayTurnForOrder(const Train *v)
{
	constexpr uint8_t ALSO_IN_STATIONS = 0;
	return _settings_game.difficulty.line_reverse_mode == ALSO_IN_STATIONS && v->track_bits != TRACK_BIT_DEPOT &&
		   v->track_bits != TRACK_BIT_WORMHOLE && IsDiagonalDirection(v->direction);
}

void ReportStuckTrain(const Train *v)
{
	if (!_settings_client.gui.lost_train_warn || v->owner != _local_company) return;
	SetDParam(0, v->index);
	AddVehicleNewsItem(TXT_NEWS_ADVICE_TRAIN_STUCK, NEWS_SUB_ADVICE, v->index);
}

/** A stuck train looks for a way now and then, and turns round after some days. True when it stays. */
bool StaysStuck(Train *v)
{
	const auto &pf = _settings_game.pf;
	const int patience = pf.wait_for_pbs_path * DAY_TICKS;
	v->wait_ticks++;
	const bool turns = pf.wait_for_pbs_path != WAIT_FOR_EVER && v->wait_ticks % patience == 0;
	const bool tries = turns || v->wait_ticks % pf.path_backoff_interval == 0 || v->proceed_mode != TPM_NONE;
	if (!tries) return true;
	if (TryPathReserve(v)) return false;

	if (turns) ReverseTrainDirection(v);
	if ((v->rail_flags & TF_STUCK) != 0 && v->wait_ticks > 2 * patience) {
		ReportStuckTrain(v);
		v->wait_ticks = 0;
	}
	if (v->proceed_mode == TPM_NONE) return true;
	ReleaseStuckTrain(v);
	v->wait_ticks = 0;
	return false;
}

/** A train that doesn't stop at its destination must notice that it is there, however fast it is. */
void NoticePassedDestination(Train *v)
{
	const Order &order = v->current_order;
	if (!order.IsType(OT_GOTO_STATION) && !order.IsType(OT_GOTO_WAYPOINT)) return;
	if ((order.GetNonStopType() & ONSF_NO_STOP_AT_DESTINATION) == 0) return;
	if (IsTileType(v->tile, MP_STATION) && GetStationIndex(v->tile) == order.dest) ProcessOrders(v);
}

int GetStepLength(const Train *v) { return IsDiagonalDirection(v->direction) ? 192 : 256; }

/** Moves the train as far as it gets; returns what is left of the way. */
int MoveAlong(Train *v, int way)
{
	int step = GetStepLength(v); // there is enough for this one, also if the train turns round first
	bool has_looked = TrainCheckIfLineEnds(v);
	while (true) {
		way -= step;
		TrainController(v, nullptr, has_looked);
		has_looked = false;
		step = GetStepLength(v);
		if (CheckTrainCollision(v) || way < step || v->speed == 0) return way;
		NoticePassedDestination(v);
	}
}

/** An add-on may draw a part anew in every tick, also where it stands. Most parts are far from all views. */
void RefreshPictures(Train *v, bool has_moved)
{
	for (Train *u = v; u != nullptr; u = u->Next()) {
		if (u->view_hash_link == nullptr || u->IsHidden()) continue;
		if (has_moved || u->IsDrawnByAddon()) u->UpdateViewport(false, false);
	}
}

/** Drives for half a tick; true when the train has got further. */
bool Drive(Train *v, bool second_half)
{
	int way = v->UpdateSpeed();
	if (v->speed == 0 && v->IsStopped() && v->proceed_mode != TPM_NONE) {
		v->proceed_mode = TPM_NONE;
		SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
	}

	const bool moves = way >= GetStepLength(v);
	if (moves) {
		way = MoveAlong(v, way);
		SetLastSpeed(v, v->speed);
	} else if (v->speed == 0) {
		SetLastSpeed(v, 0);
	}
	if (moves || second_half) RefreshPictures(v, moves);
	if (v->progress == 0) v->progress = way;
	return moves;
}

/** What a train did in half a tick. */
enum class HalfTick : uint8_t {
	GONE, ///< it is deleted
	DONE,
	ROLLED, ///< it drove, but came not a step further
};

HalfTick TrainLocoHandler(Train *v, bool second_half)
{
	if (v->IsCrashed()) return second_half || HandleCrashedTrain(v) ? HalfTick::DONE : HalfTick::GONE;
	if (v->proceed_mode != TPM_NONE) ReleaseStuckTrain(v);
	if (HandleBreakdown(v)) return HalfTick::DONE;
	if ((v->rail_flags & TF_REVERSING) != 0 && v->speed == 0) ReverseTrainDirection(v);
	if (v->IsStopped() && v->speed == 0) return HalfTick::DONE;

	const bool had_order = !v->current_order.IsType(OT_NOTHING) && !v->current_order.IsType(OT_CONDITIONAL);
	if (ProcessOrders(v) && MayTurnForOrder(v) && TrainCheckReverse(v)) {
		v->wait_ticks = 0;
		StopAtOnce(v);
		ReverseTrainDirection(v);
		return HalfTick::DONE;
	}

	v->HandleLoading(second_half);
	if (v->current_order.IsType(OT_LOADING) || StaysInDepot(v)) return HalfTick::DONE;

	if (!second_half) MakeTrainSmoke(v);
	if (!had_order && !v->current_order.IsType(OT_NOTHING)) CheckNextTrainTile(v);
	if (!second_half && (v->rail_flags & TF_STUCK) != 0 && StaysStuck(v)) return HalfTick::DONE;
	if (v->current_order.IsType(OT_LEAVESTATION)) {
		v->current_order.Free();
		RedrawStatus(v);
		return HalfTick::DONE;
	}

	return Drive(v, second_half) ? HalfTick::DONE : HalfTick::ROLLED;
}

/**
 * Whether a train that has rolled only does so again in the second half of the tick: it is on its way to a stop, where
 * its orders have just been found to lead it, and nothing holds it up.
 */
bool RollsOn(const Train *v)
{
	const Order &order = v->current_order;
	const bool has_stop = order.IsType(OT_GOTO_STATION) && (order.GetNonStopType() & ONSF_NO_STOP_AT_DESTINATION) == 0;
	return has_stop && v->dest_tile != 0 && v->speed > 0 && v->breakdown_counter == 0 && v->proceed_mode == TPM_NONE;
}

} // namespace

bool Train::Tick()
{
	constexpr uint16_t WRECK_IS_CLEARED = 4400;
	this->tick_counter++;
	if (this->IsFrontEngine()) {
		if (!this->IsStopped() || this->speed > 0) this->running_ticks++;
		this->current_order_time++;
		const HalfTick first = TrainLocoHandler(this, false);
		if (first == HalfTick::GONE) return false;
		if (first == HalfTick::ROLLED && RollsOn(this)) {
			Drive(this, true);
		} else {
			TrainLocoHandler(this, true);
		}
		return true;
	}
	if (this->IsFreeWagon() && this->IsCrashed() && ++this->crash_ticks >= WRECK_IS_CLEARED) {
		this->Destroy();
		return false;
	}
	return true;
}
