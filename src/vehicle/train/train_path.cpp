/**
 * How trains choose their track, and reserve it up to a place where they can wait.
 *
 * The way grows from where the train's reservation ends: along single track by itself, at junctions and platforms by
 * the pathfinder, and by later orders until it ends well. Invariant: a train has a whole way to such a place, or none;
 * and a path signal is green only for a train that has reserved the way behind it.
 */
#include <vector>

#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/news.h"
#include "command/script_event.h"
#include "grid/landscape.h"
#include "grid/track_func.h"
#include "map/tunnelbridge_map.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "vehicle/train/order_lookahead.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_drive.h"
#include "vehicle/vehiclelist.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"

namespace {

/** Where a train can go on. */
struct NextTile {
	TileIndex tile;
	DiagDirection side; ///< the way it enters
	// Those that can be reached from that side; TRACK_BIT_NONE when there is no way on.
	TrackBits tracks;
};

// Looks one step past the end of a reservation, without asking whose track it is or whether it is
// free.
NextTile GetNextTile(const PBSTileInfo &from)
{
	const DiagDirection side = TrackdirToExitdir(from.trackdir);
	// The direction of a tunnel or bridge head points inwards, so a train that leaves the tile by
	// that side goes in, and its next tile is the far end, not the neighbour.
	const bool goes_in = IsTileType(from.tile, MP_TUNNELBRIDGE) && GetTunnelBridgeDirection(from.tile) == side;
	const TileIndex tile = goes_in ? GetOtherTunnelBridgeEnd(from.tile) : TileAddByDiagDir(from.tile, side);
	TrackBits tracks = TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_RAIL, 0)) & DiagdirReachesTracks(side);
	if (_settings_game.pf.forbid_90_deg) tracks &= ~TrackCrossesTracks(TrackdirToTrack(from.trackdir));
	return {tile, side, tracks};
}

bool HasPathSignal(TileIndex tile, Trackdir td)
{
	// INVALID_TRACKDIR is allowed and gives false. The signal type is read last, as it means
	// something only on plain rail with a signal for this direction.
	return td != INVALID_TRACKDIR && IsPlainRailTile(tile) && HasSignalOnTrackdir(tile, td) &&
		   IsPbsSignal(GetSignalType(tile, TrackdirToTrack(td)));
}

/* Along single track. */

/** Lengthens a train's reservation up to a choice or a place to wait, or not at all when it gets to neither. */
class TrainReservationExtension {
public:
	explicit TrainReservationExtension(const Train *v) : v(v), step(v) {}

	/** False when the way is closed. */
	bool Extend()
	{
		// Starts at the end of what the train already holds, so `taken` lists only what is added
		// here.
		PBSTileInfo here = FollowTrainReservation(this->v);
		while (this->step.Follow(here.tile, here.trackdir)) {
			switch (this->GoOn(&here)) {
				// Goes to the next turn of the while loop; GoOn() has already moved `here` ahead.
				case GOES_ON: continue;
				case ENDS: return true;
				case CLOSED: this->GiveBack(); return false;
			}
		}
		// Rails that end, or go on as another owner's, leave the train a safe end on the last
		// piece. Any other error means that the way can't be used, and the pieces go back.
		if (this->step.error == FOLLOW_ERR_OWNER || this->step.error == FOLLOW_ERR_NO_WAY) {
			this->end = {.tile = here.tile, .trackdir = here.trackdir, .safe = true};
			return true;
		}
		this->GiveBack();
		return false;
	}

	/** The place to wait, or what comes before the choice. */
	const PBSTileInfo &GetEnd() const { return this->end; }
	/** Where the choice is. */
	const NextTile &GetChoice() const { return this->choice; }

private:
	enum Outcome { GOES_ON, ENDS, CLOSED };

	Outcome GoOn(PBSTileInfo *here)
	{
		TrackdirBits trackdirs = this->step.new_trackdirs;
		const bool is_single = KillFirstBit(trackdirs) == TRACKDIR_BIT_NONE;
		if (is_single && HasOnewaySignalBlockingTrackdir(this->step.new_tile, FindFirstTrackdir(trackdirs)))
			return CLOSED;
		if (_settings_game.pf.forbid_90_deg) trackdirs &= ~TrackdirCrossesTrackdirs(here->trackdir);
		if (trackdirs == TRACKDIR_BIT_NONE) return CLOSED;

		// A station or depot may be where an order leads, so the pathfinder gets it even when only
		// one track goes in.
		const bool is_target = this->step.is_station || IsRailDepotTile(this->step.new_tile);
		if (is_target || KillFirstBit(trackdirs) != TRACKDIR_BIT_NONE) return this->EndAtChoice(*here, trackdirs);

		*here = {.tile = this->step.new_tile, .trackdir = FindFirstTrackdir(trackdirs)};
		const bool forbid_90deg = _settings_game.pf.forbid_90_deg;
		const bool can_wait = IsSafeWaitingPosition(this->v, here->tile, here->trackdir, true, forbid_90deg);
		// A place to wait that is taken closes the way: there was no earlier one on this stretch,
		// or the loop would have ended there.
		if (can_wait && !IsWaitingPositionFree(this->v, here->tile, here->trackdir, forbid_90deg)) return CLOSED;
		if (!TryReserveRailTrack(here->tile, TrackdirToTrack(here->trackdir))) return CLOSED;
		// Only pieces that were really reserved are listed, or GiveBack() would free another
		// train's track.
		this->taken.push_back(*here);
		if (!can_wait) return GOES_ON;
		this->end = *here;
		this->end.safe = true;
		return ENDS;
	}

	// Stops before the new tile and reserves nothing on it. `safe` stays false, which tells
	// Reserve() to let the pathfinder go on from the choice.
	Outcome EndAtChoice(const PBSTileInfo &here, TrackdirBits trackdirs)
	{
		const TrackBits reached = TrackdirBitsToTrackBits(TrackdirReachesTrackdirs(here.trackdir));
		// One reserved track among those that can be reached is enough to close the way, even if
		// others are free.
		if ((GetReservedTrackbits(this->step.new_tile) & reached) != TRACK_BIT_NONE) return CLOSED;
		TileIndex tile = this->step.new_tile;
		// Follow() jumps over the platform to its far end, but the search must start where the
		// train comes in: with tiles_skipped at 3, the tile goes back by three.
		if (this->step.is_station) tile -= TileOffsByDiagDir(this->step.exit_direction) * this->step.tiles_skipped;
		this->end = {.tile = tile, .trackdir = here.trackdir};
		this->choice = {tile, this->step.exit_direction, TrackdirBitsToTrackBits(trackdirs)};
		return ENDS;
	}

	void GiveBack()
	{
		for (const PBSTileInfo &place : this->taken) UnreserveRailTrack(place.tile, TrackdirToTrack(place.trackdir));
	}

	const Train *v;
	CFollowTrackRail step;
	std::vector<PBSTileInfo> taken;
	PBSTileInfo end;
	NextTile choice{};
};

/* The whole choice. */

/** Tells the owner once that a train can't find its way. Who has no destination is not lost. */
void ReportLostTrain(Train *v, bool path_found)
{
	if (path_found || v->dest_tile == 0) {
		v->rail_flags &= ~TF_LOST;
		return;
	}
	// The flag stays while searches fail, so only the first of them sends the messages.
	if ((v->rail_flags & TF_LOST) != 0) return;
	v->rail_flags |= TF_LOST;
	SendScriptEvent(v->owner, {.type = AI_ET_VEHICLE_LOST, .vehicle = v->index});
	if (!_settings_client.gui.lost_train_warn || v->owner != _local_company) return;
	SetDParam(0, v->index);
	AddVehicleNewsItem(TXT_NEWS_ADVICE_TRAIN_LOST, NEWS_SUB_ADVICE, v->index);
}

// Tells whether a search should already aim at the next order.
bool HasReachedDestination(const Train *v)
{
	const Order &order = v->current_order;
	if (order.IsType(OT_LOADING)) return true;
	if (order.IsType(OT_GOTO_DEPOT)) return false; // the way ends there in any case
	if (order.IsType(OT_GOTO_STATION)) return IsRailStationTile(v->tile) && GetStationIndex(v->tile) == order.dest;
	return v->tile == v->dest_tile;
}

// Good for one Choose(): it keeps the track and the opened signal between its steps.
class TrackChoice {
public:
	TrackChoice(Train *v, const NextTile &next, bool mark_stuck) : v(v), next(next), mark_stuck(mark_stuck) {}

	ChosenTrack Choose(bool reserve)
	{
		if (KillFirstBit(this->next.tracks) == TRACK_BIT_NONE) {
			this->best = FindFirstTrack(this->next.tracks);
			// A path signal on the only track demands a reservation, even if the caller asked for
			// none.
			if (this->OpenPathSignal()) {
				reserve = true;
			} else if (!reserve) {
				return {this->best};
			}
		}
		if (!reserve) return {this->FindTrack()};

		const bool is_reserved = this->Reserve();
		if (is_reserved) {
			TryReserveTrackBelowTrain(this->v->tile, TrackdirToTrack(this->v->GetVehicleTrackdir()));
		} else if (this->mark_stuck) {
			MarkTrainAsStuck(this->v);
		}
		// Comes after Reserve(), because a failed search turns the opened signal back to red.
		this->SetPathSignal(is_reserved);
		return {this->best, is_reserved};
	}

private:
	Trackdir GetOnlyTrackdir() const
	{
		return this->best == INVALID_TRACK ? INVALID_TRACKDIR : TrackEnterdirToTrackdir(this->best, this->next.side);
	}

	/** The signal is green while the pathfinder looks. */
	bool OpenPathSignal()
	{
		const Trackdir td = this->GetOnlyTrackdir();
		if (!HasPathSignal(this->next.tile, td)) return false;
		SetSignalStateByTrackdir(this->next.tile, td, SIGNAL_STATE_GREEN);
		this->opened_signal = td;
		return true;
	}

	void SetPathSignal(bool is_reserved) const
	{
		if (this->opened_signal == INVALID_TRACKDIR) return;
		if (!is_reserved) SetSignalStateByTrackdir(this->next.tile, this->opened_signal, SIGNAL_STATE_RED);
		MarkTileDirtyByTile(this->next.tile);
	}

	void SkipReachedOrder(VehicleOrderSaver *orders) const
	{
		if (this->v->current_order.IsType(OT_LEAVESTATION)) {
			orders->SwitchToNextOrder(false);
		} else if (HasReachedDestination(this->v)) {
			orders->SwitchToNextOrder(true);
		}
	}

	/** Without a reservation. */
	Track FindTrack() const
	{
		VehicleOrderSaver orders(this->v);
		// The pathfinder isn't handed an order and takes it from the train, so the switch must
		// come first.
		this->SkipReachedOrder(&orders);
		const TrainPath path = DoTrainPathfind(this->v, this->next.tile, this->next.side, this->next.tracks, false);
		ReportLostTrain(this->v, path.found);
		return path.track;
	}

	/** False when there is no free way, and then nothing ahead is reserved. */
	bool Reserve()
	{
		CheckIfTrainNeedsService(this->v);
		// A reference into the train, so it shows the order as the service check has left it.
		const Order &order = this->v->current_order;
		if (order.IsType(OT_GOTO_DEPOT) || order.IsType(OT_DUMMY) || order.IsType(OT_CONDITIONAL)) {
			ProcessOrdersOnTheWay(this->v);
		}

		TrainReservationExtension extension(this->v);
		if (!extension.Extend()) {
			// The caller gets a track even when the way is closed.
			this->best = FindFirstTrack(this->next.tracks);
			return false;
		}

		VehicleOrderSaver orders(this->v);
		this->SkipReachedOrder(&orders);
		PBSTileInfo target = extension.GetEnd();
		if (!target.safe) target = this->FindWay(extension.GetChoice());
		// INVALID_TILE means that there is no way to the destination; a target that is not safe
		// goes to Complete(), which refuses it.
		const bool is_reserved = target.tile == INVALID_TILE ? this->ReserveAnyWay() : this->Complete(target, &orders);
		if (!is_reserved) FreeTrainTrackReservation(this->v);
		return is_reserved;
	}

	PBSTileInfo FindWay(const NextTile &choice)
	{
		const TrainPath path = DoTrainPathfind(this->v, choice.tile, choice.side, choice.tracks, true);
		// Further on, path.track belongs to another tile than the one that Choose() answers for.
		if (choice.tile == this->next.tile) this->best = path.track;
		ReportLostTrain(this->v, path.found);
		return path.target;
	}

	/** A lost train goes where it can wait. */
	bool ReserveAnyWay()
	{
		const PBSTileInfo origin = FollowTrainReservation(this->v);
		if (!TryReserveSafeTrack(this->v, origin.tile, origin.trackdir, false)) return false;
		// TryReserveSafeTrack() tells only whether it worked, so the track is read back from the
		// reservation.
		this->best = FindFirstTrack(GetReservedTrackbits(this->next.tile) & DiagdirReachesTracks(this->next.side));
		return true;
	}

	/** Leads a way on, by later orders, until the train can wait at its end. */
	bool Complete(PBSTileInfo target, VehicleOrderSaver *orders) const
	{
		if (!target.safe) return false;
		// A way that ends at a waypoint, say, where the train can't wait, goes on towards the next
		// order, and so on from each new end.
		while (!IsSafeWaitingPosition(this->v, target.tile, target.trackdir, true, _settings_game.pf.forbid_90_deg)) {
			PBSTileInfo longer;
			if (orders->SwitchToNextOrder(true)) {
				const NextTile behind = GetNextTile(target);
				longer = DoTrainPathfind(this->v, behind.tile, behind.side, behind.tracks, true).target;
			}
			// No later order, or no way to it: now any place to wait will do, reached from the
			// last target.
			if (longer.tile == INVALID_TILE) {
				return TryReserveSafeTrack(this->v, target.tile, target.trackdir, true);
			}
			if (!longer.safe) return false;
			target = longer;
		}
		return true;
	}

	Train *v;
	NextTile next;
	bool mark_stuck;
	Track best = INVALID_TRACK;
	Trackdir opened_signal = INVALID_TRACKDIR;
};

} // namespace

ChosenTrack ChooseTrainTrack(
	Train *v, TileIndex tile, DiagDirection side, TrackBits tracks, bool force_reserve, bool mark_stuck)
{
	/* A way that is reserved counts, whatever turns are allowed now. */
	const TrackBits reserved = GetReservedTrackbits(tile) & DiagdirReachesTracks(side);
	// A new search might choose another track than the one that is already reserved.
	if (reserved != TRACK_BIT_NONE) return {FindFirstTrack(reserved)};
	return TrackChoice(v, {tile, side, tracks}, mark_stuck).Choose(force_reserve || _settings_game.pf.reserve_paths);
}

/* Trains that wait. */

void MarkTrainAsStuck(Train *v)
{
	// A train that fails again keeps its wait_ticks, which would otherwise start from zero at each
	// try.
	if ((v->rail_flags & TF_STUCK) != 0) return;
	v->rail_flags |= TF_STUCK;
	v->wait_ticks = 0;
	StopAtOnce(v);
	SetLastSpeed(v, 0);
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
}

bool ReleaseStuckTrain(Train *v)
{
	if ((v->rail_flags & TF_STUCK) == 0) return false;
	v->rail_flags &= ~TF_STUCK;
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
	return true;
}

namespace {

/** A train in a depot reserves its tile only while it looks for a way. */
void SetOwnDepotReservation(const Train *v, bool reserve)
{
	if (v->track_bits != TRACK_BIT_DEPOT) return;
	SetDepotReservation(v->tile, reserve);
	if (AreReservationsShown()) MarkTileDirtyByTile(v->tile);
}

bool IsWayOutOfDepotReserved(const Train *v)
{
	const DiagDirection exit = GetRailDepotDirection(v->tile);
	const TileIndex tile = TileAddByDiagDir(v->tile, exit);
	return (GetReservedTrackbits(tile) & DiagdirReachesTracks(exit)) != TRACK_BIT_NONE;
}

} // namespace

// Where this is true, a reservation that ends below the train isn't enough: FindNewWay() then
// passes first_tile_okay as false.
bool NeedsWayAtOnce(const Train *v)
{
	if (IsRailDepotTile(v->tile)) return v->direction == DiagDirToDir(GetRailDepotDirection(v->tile));
	if (!IsPlainRailTile(v->tile)) return false;
	const Trackdir td = v->GetVehicleTrackdir();
	return HasSignalOnTrackdir(v->tile, td) && !IsPbsSignal(GetSignalType(v->tile, TrackdirToTrack(td)));
}

bool TryPathReserve(Train *v, bool mark_as_stuck, bool first_tile_okay)
{
	const auto fail = [v, mark_as_stuck] {
		if (mark_as_stuck) MarkTrainAsStuck(v);
		return false;
	};
	if (v->track_bits == TRACK_BIT_DEPOT) {
		if (HasDepotReservation(v->tile)) return fail();
		// Another way passes the door. The train just stays inside, without being marked as stuck.
		if (IsWayOutOfDepotReserved(v)) return false;
	}

	Vehicle *other = nullptr;
	const PBSTileInfo origin = FollowTrainReservation(v, &other);
	if (other != nullptr && other != v) return fail();
	// With first_tile_okay false, a way that ends on the train's own tile doesn't count, and the
	// search goes on past it.
	if (origin.safe && (origin.tile != v->tile || first_tile_okay)) {
		ReleaseStuckTrain(v);
		return true;
	}

	SetOwnDepotReservation(v, true);
	const NextTile next = GetNextTile(origin);
	if (!ChooseTrainTrack(v, next.tile, next.side, next.tracks, true, mark_as_stuck).is_reserved) {
		SetOwnDepotReservation(v, false);
		return false;
	}
	// The count starts anew only for a train that was stuck.
	if (ReleaseStuckTrain(v)) v->wait_ticks = 0;
	return true;
}

/* On the way. */

/** Whether the train stops before it comes to the next tile, or doesn't know yet where to go. */
static bool HasNoNeedToLookAhead(const Train *v)
{
	const Order &order = v->current_order;
	const bool is_idle = order.IsType(OT_NOTHING) || order.IsType(OT_LOADING) || order.IsType(OT_LEAVESTATION);
	// A train without any orders may be idle too, but still has to look ahead.
	if (is_idle && v->GetNumOrders() > 0) return true;

	const Trackdir td = v->GetVehicleTrackdir();
	return IsPlainRailTile(v->tile) && HasSignalOnTrackdir(v->tile, td) &&
		   !IsPbsSignal(GetSignalType(v->tile, TrackdirToTrack(td))) &&
		   GetSignalStateByTrackdir(v->tile, td) == SIGNAL_STATE_RED;
}

/** On any track of it. */
static bool IsOnOrderedWaypoint(const Train *v)
{
	return v->current_order.IsType(OT_GOTO_WAYPOINT) && IsRailWaypointTile(v->tile) &&
		   GetStationIndex(v->tile) == v->current_order.dest;
}

void CheckNextTrainTile(Train *v)
{
	// A setting of 255 turns off looking ahead.
	constexpr uint8_t NEVER = 255;
	if (_settings_game.pf.path_backoff_interval == NEVER || v->track_bits == TRACK_BIT_DEPOT) return;
	if (v->current_order.IsType(OT_GOTO_DEPOT) && v->tile == v->dest_tile) return;
	if (IsRailStationTile(v->tile) && v->current_order.ShouldStopAtStation(v, GetStationIndex(v->tile))) return;

	// Comes first, since it may change the order that HasNoNeedToLookAhead() reads.
	if (IsOnOrderedWaypoint(v)) ProcessOrdersOnTheWay(v);
	if (HasNoNeedToLookAhead(v)) return;

	const Trackdir td = v->GetVehicleTrackdir();
	CFollowTrackRail step(v);
	if (!step.Follow(v->tile, td)) return;
	TrackBits tracks = TrackdirBitsToTrackBits(step.new_trackdirs);
	if ((GetReservedTrackbits(step.new_tile) & tracks) != TRACK_BIT_NONE) return;
	if (KillFirstBit(step.new_trackdirs) != TRACKDIR_BIT_NONE) return;
	if (!HasPathSignal(step.new_tile, FindFirstTrackdir(step.new_trackdirs))) return;

	if (_settings_game.pf.forbid_90_deg) tracks &= ~TrackCrossesTracks(TrackdirToTrack(td));
	// Nothing is forced here, yet the path signal on the track makes Choose() reserve. A failure
	// doesn't mark the train as stuck, as it hasn't come to the signal yet.
	ChooseTrainTrack(v, step.new_tile, step.exit_direction, tracks, false, false);
}
