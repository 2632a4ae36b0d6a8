/**
 * One step of a train: each part moves by one unit, from the front to the end.
 *
 * The front chooses the track on a new tile, and stops at signals; the others follow. A train that can't go on turns
 * round. Invariant: neighbouring parts are as far apart as the one ahead is long.
 */
#include <algorithm>

#include "base/log.h"
#include "catalogue/sounds.h"
#include "grid/landscape.h"
#include "grid/track_func.h"
#include "map/bridge.h"
#include "map/bridge_map.h"
#include "map/tunnelbridge_map.h"
#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "road/road_map.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_drive.h"
#include "vehicle/train/train_station.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_position.h"
#include "vehicle/vehiclelist.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"

DiagDirection TrainExitDir(Direction direction, TrackBits tracks)
{
	static constexpr TrackBits state_dir_table[DIAGDIR_END] = {
		TRACK_BIT_RIGHT, TRACK_BIT_LOWER, TRACK_BIT_LEFT, TRACK_BIT_UPPER};
	const DiagDirection dir = DirToDiagDir(direction);
	if (IsDiagonalDirection(direction) || tracks == state_dir_table[dir]) return dir;
	return ChangeDiagDir(dir, -1);
}

bool TrainCanLeaveTile(const Train *v)
{
	if (v->track_bits == TRACK_BIT_WORMHOLE || v->track_bits == TRACK_BIT_DEPOT) return false;
	if (IsTileType(v->tile, MP_TUNNELBRIDGE)) return v->direction != DiagDirToDir(GetTunnelBridgeDirection(v->tile));
	return !IsRailDepotTile(v->tile) || v->direction == DiagDirToDir(GetRailDepotDirection(v->tile));
}

void StopAtOnce(Train *v)
{
	v->speed = 0;
	v->speed_fraction = 0;
}

namespace {

/** What is behind an edge of a tile. */
struct WayAhead {
	TileIndex tile;
	DiagDirection side; ///< the way over the edge
	TrackdirBits trackdirs;
	TrackdirBits red_signals;
	TrackBits tracks; ///< that the part can take
};

WayAhead LookBehindEdge(const Train *v, TileIndex tile, DiagDirection side)
{
	const TrackStatus status = GetTileTrackStatus(tile, TRANSPORT_RAIL, 0, ReverseDiagDir(side));
	const TrackdirBits reached = DiagdirReachesTrackdirs(side);
	WayAhead way{
		.tile = tile,
		.side = side,
		.trackdirs = TrackStatusToTrackdirBits(status) & reached,
		.red_signals = TrackStatusToRedSignals(status) & reached,
		.tracks = TRACK_BIT_NONE,
	};
	if (way.trackdirs == TRACKDIR_BIT_NONE || !IsTileOwner(tile, v->owner)) return way;
	const bool leads = v->Previous() == nullptr;
	if (leads && !HasBit(v->compat_rail_types, GetRailType(tile))) return way;

	way.tracks = TrackdirBitsToTrackBits(way.trackdirs);
	/* The others have to follow, also when the setting has changed below the train. */
	if (leads && _settings_game.pf.forbid_90_deg) way.tracks &= ~TrackCrossesTracks(FindFirstTrack(v->track_bits));
	return way;
}

/** At the end of the line the train turns round as soon as half its front part would stick out; then it is false. */
bool TrainApproachingLineEnd(Train *v, bool at_signal)
{
	if (!at_signal && GetWayAlongTile(v) + (v->part_length + 1) / 2 >= TILE_SIZE) {
		v->speed = 0;
		ReverseTrainDirection(v);
		return false;
	}
	SlowDownToLineEnd(v);
	return true;
}

/** How the step of a part ended. */
enum class StepEnd : uint8_t {
	MOVED,
	WAITS,   ///< and all behind it
	BLOCKED, ///< it can't go there
	TURNS,   ///< it has waited long enough
};

void PlaceAt(Train *v, int x, int y, bool new_tile)
{
	v->UpdateDeltaXY(v->direction);
	v->x_pos = x;
	v->y_pos = y;
	const uint8_t height_before = v->z_pos;
	AfterSetTrainPos(v, new_tile);
	if (v->Previous() == nullptr) ChangeSpeedOnSlope(v, height_before);
}

/** Not in each tick, since it takes time. */
void LookAheadSometimes(Train *v)
{
	if (v->IsFrontEngine() && v->tick_counter % _settings_game.pf.path_backoff_interval == 0) CheckNextTrainTile(v);
}

StepEnd MoveInWormhole(Train *v, const GetNewVehiclePosResult &next)
{
	if (!v->IsHidden()) v->speed = std::min(v->speed, GetBridgeSpec(GetBridgeType(v->tile))->speed);

	const bool comes_out = IsTileType(next.new_tile, MP_TUNNELBRIDGE) &&
						   (VehicleEnterTile(v, next.new_tile, next.x, next.y) & VETS_ENTERED_WORMHOLE) != 0;
	if (!comes_out) {
		v->x_pos = next.x;
		v->y_pos = next.y;
		VehicleMove(v, !v->IsHidden());
		return StepEnd::MOVED;
	}
	if (v->IsFrontEngine()) {
		TryReserveRailTrack(next.new_tile, GetTunnelBridgeTrack(next.new_tile));
		CheckNextTrainTile(v);
	}
	PlaceAt(v, next.x, next.y, true);
	LookAheadSometimes(v);
	return StepEnd::MOVED;
}

StepEnd MoveOnTile(Train *v, const GetNewVehiclePosResult &next, bool has_looked)
{
	if (v->track_bits == TRACK_BIT_DEPOT) return StepEnd::MOVED; // where it is
	if (v->IsFrontEngine() && !has_looked && !TrainCheckIfLineEnds(v)) return StepEnd::WAITS;

	const uint32_t answer = VehicleEnterTile(v, next.new_tile, next.x, next.y);
	if ((answer & VETS_CANNOT_ENTER) != 0) return StepEnd::BLOCKED;
	if ((answer & VETS_ENTERED_STATION) != 0) TrainEnterStation(v, answer >> VETS_STATION_SHIFT);
	PlaceAt(v, next.x, next.y, false);
	LookAheadSometimes(v);
	return StepEnd::MOVED;
}

/* Signals. */

/** Whether a slow train stands on a tile and wants to leave it through an edge. */
bool CheckTrainAtSignal(TileIndex tile, DiagDirection exit)
{
	constexpr uint16_t SLOW = 5;
	return HasVehicleOnPos(tile, [exit](Vehicle *vehicle) {
		const Train *t = Train::From(vehicle);
		if (t == nullptr || t->IsCrashed() || !t->IsFrontEngine()) return false;
		if (t->track_bits == TRACK_BIT_WORMHOLE || t->track_bits == TRACK_BIT_DEPOT) return false;
		return t->speed <= SLOW && TrainExitDir(t->direction, t->track_bits) == exit;
	});
}

/** A train that may pass a signal at danger has come to one. */
void UsePermission(Train *v, const WayAhead &way)
{
	if (v->proceed_mode == TPM_NONE || !IsPlainRailTile(way.tile) || !HasSignals(way.tile)) return;
	const Trackdir td = FindFirstTrackdir(way.trackdirs);
	const bool is_path_signal_from_behind = GetSignalType(way.tile, TrackdirToTrack(td)) == SIGTYPE_PBS &&
											HasSignalOnTrackdir(way.tile, ReverseTrackdir(td));
	if (is_path_signal_from_behind) return;
	v->proceed_mode = v->proceed_mode == TPM_SIGNAL ? TPM_STUCK : TPM_NONE;
	SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
}

/** Waits for some time. True when it is over. */
bool WaitAtSignal(Train *v, uint8_t setting, int ticks_for_each, uint8_t progress)
{
	StopAtOnce(v);
	v->progress = progress; // the next try comes soon
	return setting != WAIT_FOR_EVER && ++v->wait_ticks >= setting * ticks_for_each;
}

/** Whether a train that waits for paths never turns round in its block. */
bool MustWaitForPath(const Train *v, const WayAhead &way, Trackdir td)
{
	if (_settings_game.pf.wait_for_pbs_path != WAIT_FOR_EVER) return false;
	const bool is_wrong_way = IsPlainRailTile(way.tile) && HasSignalOnTrackdir(way.tile, ReverseTrackdir(td)) &&
							  !HasSignalOnTrackdir(way.tile, td) &&
							  GetSignalType(way.tile, TrackdirToTrack(td)) != SIGTYPE_PBS;
	return !is_wrong_way && UpdateSignalsOnSegment(v->tile, way.side, v->owner) == SIGSEG_PBS;
}

StepEnd StopAtRedSignal(Train *v, const WayAhead &way)
{
	constexpr int ONE_WAY_TICKS = 20;
	constexpr int TWO_WAY_TICKS = 73;
	if ((v->rail_flags & TF_STUCK) != 0) return StepEnd::WAITS;

	const Trackdir td = FindFirstTrackdir(way.trackdirs);
	if (!HasSignalOnTrackdir(way.tile, ReverseTrackdir(td))) {
		if (!WaitAtSignal(v, _settings_game.pf.wait_oneway_signal, ONE_WAY_TICKS, 155)) return StepEnd::WAITS;
	} else if (HasSignalOnTrackdir(way.tile, td)) {
		const DiagDirection exit = TrackdirToExitdir(td);
		const bool is_over = WaitAtSignal(v, _settings_game.pf.wait_twoway_signal, TWO_WAY_TICKS, 245);
		/* If another train waits on the other side, neither can ever go on. */
		if (!is_over && !CheckTrainAtSignal(TileAddByDiagDir(way.tile, exit), ReverseDiagDir(exit))) {
			return StepEnd::WAITS;
		}
	}
	if (!MustWaitForPath(v, way, td)) return StepEnd::TURNS;
	v->wait_ticks = 0;
	return StepEnd::WAITS;
}

/* New tiles. */

/** A train that minds no signal may run into the path of another one, which then needs another path or stops. */
void TakeTrack(const Train *v, TileIndex tile, Track track)
{
	Train *const other = v->proceed_mode == TPM_NONE ? nullptr : FindOtherWithPathOver(v, tile, track);
	if (other != nullptr) {
		FreeTrainTrackReservation(other);
		v->ReserveTrackUnderConsist(); // it may have gone on below this one
	}
	TryReserveTrackBelowTrain(tile, track);
	if (other != nullptr && !other->current_order.IsType(OT_LOADING)) TryPathReserve(other, true);
}

/** The front's choice; INVALID_TRACK when it stays, and *end tells how. */
Track ChooseWay(Train *v, const WayAhead &way, StepEnd *end)
{
	const Track track = ChooseTrainTrack(v, way.tile, way.side, way.tracks, false, true).track;
	*end = StepEnd::BLOCKED;
	if (track == INVALID_TRACK) return track;

	UsePermission(v, way);
	const bool is_red = (TrackdirBitsToTrackBits(way.red_signals) & TrackToTrackBits(track)) != TRACK_BIT_NONE;
	if (is_red && v->proceed_mode == TPM_NONE) {
		*end = StopAtRedSignal(v, way);
		return INVALID_TRACK;
	}
	TakeTrack(v, way.tile, track);
	return track;
}

/** The track that leads to the part ahead. */
Track FollowPartAhead(const Train *ahead, const WayAhead &way)
{
	constexpr TrackBits NONE = TRACK_BIT_NONE;
	static constexpr TrackBits _connecting_track[DIAGDIR_END][DIAGDIR_END] = {
		{TRACK_BIT_X, TRACK_BIT_LOWER, NONE, TRACK_BIT_LEFT},
		{TRACK_BIT_UPPER, TRACK_BIT_Y, TRACK_BIT_LEFT, NONE},
		{NONE, TRACK_BIT_RIGHT, TRACK_BIT_X, TRACK_BIT_UPPER},
		{TRACK_BIT_RIGHT, NONE, TRACK_BIT_LOWER, TRACK_BIT_Y},
	};
	/* One that has turned round in a tunnel or on a bridge still names the other head as its tile. */
	if (ahead->track_bits == TRACK_BIT_WORMHOLE) return FindFirstTrack(way.tracks);
	if (ahead->tile == way.tile) return FindFirstTrack(way.tracks & ahead->track_bits);
	const DiagDirection exit = DiagdirBetweenTiles(way.tile, ahead->tile);
	return exit == INVALID_DIAGDIR ? INVALID_TRACK : FindFirstTrack(way.tracks & _connecting_track[way.side][exit]);
}

/** A front that passes a path signal closes it behind itself. */
void ClosePathSignal(TileIndex tile, Trackdir td)
{
	if (!IsPlainRailTile(tile) || !HasSignalOnTrackdir(tile, td)) return;
	if (!IsPbsSignal(GetSignalType(tile, TrackdirToTrack(td)))) return;
	SetSignalStateByTrackdir(tile, td, SIGNAL_STATE_RED);
	MarkTileDirtyByTile(tile);
}

void MoveToTile(Train *v, TileIndex tile, Track track, Direction direction)
{
	if (v->IsFrontEngine()) ClosePathSignal(tile, TrackDirectionToTrackdir(track, direction));
	if (v->Next() == nullptr) ClearPathReservation(v, v->tile, v->GetVehicleTrackdir());

	const bool other_rails = GetRailType(tile) != GetRailType(v->tile);
	v->tile = tile;
	if (other_rails) v->First()->RailtypeChanged();
	v->track_bits = TrackToTrackBits(track);
}

void TurnTo(Train *v, Direction direction)
{
	const Direction before = v->direction;
	v->direction = direction;
	if (v->Previous() == nullptr && direction != before) SlowDownInTurn(v, before);
}

void LookAheadFromNewTile(Train *v)
{
	v->wait_ticks = 0;
	const TileIndex crossing = TrainApproachingCrossingTile(v);
	if (crossing != INVALID_TILE && HasCrossingReservation(crossing)) SndPlayTileFx(SND_LEVEL_CROSSING, crossing);
	CheckNextTrainTile(v);
}

/**
 * Brings the signals around an edge up to date. True when a train that comes from there has passed a signal that knows
 * nothing of paths, into a block where trains need one.
 */
bool TrainMovedChangeSignals(TileIndex tile, DiagDirection side)
{
	if (!IsPlainRailTile(tile) || !HasSignals(tile)) return false;
	const Trackdir td = FindFirstTrackdir(TrackBitsToTrackdirBits(GetTrackBits(tile)) & DiagdirReachesTrackdirs(side));
	if (td == INVALID_TRACKDIR) return false;
	const SignalSegmentState ahead = UpdateSignalsOnSegment(tile, TrackdirToExitdir(td), GetTileOwner(tile));
	return ahead == SIGSEG_PBS && HasSignalOnTrackdir(tile, td) &&
		   !IsPbsSignal(GetSignalType(tile, TrackdirToTrack(td)));
}

/** Such a train needs a way at once. */
void TakePathInBlock(Train *v)
{
	const Track track = TrackdirToTrack(v->GetVehicleTrackdir());
	const bool has_track = (GetReservedTrackbits(v->tile) & TrackToTrackBits(track)) != TRACK_BIT_NONE;
	if ((!has_track && !TryReserveRailTrack(v->tile, track)) || !TryPathReserve(v)) MarkTrainAsStuck(v);
}

void TellOfMove(Train *v, const GetNewVehiclePosResult &next, DiagDirection side)
{
	if (v->IsFrontEngine() && TrainMovedChangeSignals(next.new_tile, side)) TakePathInBlock(v);
	if (v->Next() != nullptr) return;
	TrainMovedChangeSignals(next.old_tile, ReverseDiagDir(side));
	if (IsLevelCrossingTile(next.old_tile)) UpdateLevelCrossing(next.old_tile);
}

StepEnd EnterNextTile(Train *v, const GetNewVehiclePosResult &next)
{
	const DiagDirection side = DiagdirBetweenTiles(next.old_tile, next.new_tile);
	if (side == INVALID_DIAGDIR) return StepEnd::BLOCKED;
	const WayAhead way = LookBehindEdge(v, next.new_tile, side);
	if (way.tracks == TRACK_BIT_NONE) return StepEnd::BLOCKED;

	StepEnd end = StepEnd::BLOCKED;
	const Train *const ahead = v->Previous();
	const Track track = ahead == nullptr ? ChooseWay(v, way, &end) : FollowPartAhead(ahead, way);
	if (track == INVALID_TRACK) return end;

	const TrackStart &start = _initial_tile_subcoord[side][track];
	const int x = TileX(next.new_tile) * TILE_SIZE + start.x;
	const int y = TileY(next.new_tile) * TILE_SIZE + start.y;
	const uint32_t answer = VehicleEnterTile(v, next.new_tile, x, y);
	if ((answer & VETS_CANNOT_ENTER) != 0) return StepEnd::BLOCKED;
	if ((answer & VETS_ENTERED_WORMHOLE) == 0) MoveToTile(v, next.new_tile, track, start.direction);
	TurnTo(v, start.direction);
	if (v->IsFrontEngine()) LookAheadFromNewTile(v);
	if ((answer & VETS_ENTERED_STATION) != 0) TrainEnterStation(v, answer >> VETS_STATION_SHIFT);

	PlaceAt(v, x, y, true);
	TellOfMove(v, next, side);
	LookAheadSometimes(v);
	return StepEnd::MOVED;
}

StepEnd Move(Train *v, const GetNewVehiclePosResult &next, bool has_looked)
{
	if (v->track_bits == TRACK_BIT_WORMHOLE) return MoveInWormhole(v, next);
	return next.old_tile == next.new_tile ? MoveOnTile(v, next, has_looked) : EnterNextTile(v, next);
}

/** Whether a part keeps its height until it leaves its tile: that was found out when it came there. */
bool StaysLevel(const Train *v)
{
	const bool is_straight = v->track_bits == TRACK_BIT_X || v->track_bits == TRACK_BIT_Y;
	return is_straight && (v->rail_flags & (TF_GOING_UP | TF_GOING_DOWN)) == 0;
}

/** Most steps: a part follows the one ahead over a tile where nothing else awaits it, neither depot nor ramp. */
bool FollowOnTile(Train *v, const GetNewVehiclePosResult &next)
{
	if (next.new_tile != next.old_tile || v->Previous() == nullptr) return false;
	if (!IsPlainRailTile(v->tile) && !IsTileType(v->tile, MP_STATION)) return false;
	v->x_pos = next.x;
	v->y_pos = next.y;
	if (!StaysLevel(v)) v->z_pos = GetSlopeZ(next.x, next.y);
	VehicleMoveOnTile(v);
	return true;
}

/** A part can't follow the one ahead. Its train must not be torn further. */
void StopTornTrain(Train *front)
{
	DEBUG(misc, 0, "Train %d of company %d is torn apart and stops", front->unit_number, front->owner + 1);
	StopAtOnce(front);
	front->status |= VS_STOPPED;
}

} // namespace

void AfterSetTrainPos(Train *v, bool new_tile)
{
	const uint8_t old_z = v->z_pos;
	if (new_tile || !StaysLevel(v)) v->z_pos = GetSlopeZ(v->x_pos, v->y_pos);
	if (new_tile) {
		v->rail_flags &= ~(TF_GOING_UP | TF_GOING_DOWN);
		if (v->track_bits == TRACK_BIT_X || v->track_bits == TRACK_BIT_Y) {
			constexpr int MIDDLE = TILE_SIZE / 2;
			const unsigned middle_z =
				GetSlopeZ((v->x_pos & ~(TILE_SIZE - 1)) | MIDDLE, (v->y_pos & ~(TILE_SIZE - 1)) | MIDDLE);
			if (middle_z != v->z_pos) v->rail_flags |= middle_z > old_z ? TF_GOING_UP : TF_GOING_DOWN;
		}
	}
	VehicleMove(v, true);
}

bool TrainCheckIfLineEnds(Train *v)
{
	SlowDownToBreakDown(v);
	if (!TrainCanLeaveTile(v)) return true;

	const DiagDirection side = TrainExitDir(v->direction, v->track_bits);
	const WayAhead way = LookBehindEdge(v, TileAddByDiagDir(v->tile, side), side);
	if (way.tracks == TRACK_BIT_NONE) return TrainApproachingLineEnd(v, false);
	if ((way.trackdirs & way.red_signals) != TRACKDIR_BIT_NONE) return TrainApproachingLineEnd(v, true);
	MaybeBarCrossingWithSound(way.tile);
	return true;
}

void TrainController(Train *v, const Train *stop_at, bool has_looked)
{
	Train *const front = v->First();
	bool has_turned = false;
	for (; v != stop_at; v = v->Next()) {
		const GetNewVehiclePosResult next = GetNewVehiclePos(v);
		if (FollowOnTile(v, next)) continue;
		const Direction before = v->direction;
		const StepEnd end = Move(v, next, has_looked);
		if (end == StepEnd::WAITS) return;
		if (end != StepEnd::MOVED) {
			if (v != front) return StopTornTrain(front);
			v->wait_ticks = 0;
			StopAtOnce(v);
			return ReverseTrainDirection(v);
		}
		has_turned |= v->direction != before;
	}
	if (has_turned) front->curve_speed_limit = front->GetCurveSpeedLimit();
}
