/**
 * Reserved paths.
 *
 * Only the tiles know what is reserved, not by whom: whoever asks follows the reserved pieces to where a train stands.
 */
#include "rail/pbs.h"

#include "grid/landscape.h"
#include "map/tunnelbridge_map.h"
#include "pathfinder/follow_track.h"
#include "rail/rail.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "settings/game_settings.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

/* Single pieces. */

TrackBits GetReservedTrackbits(TileIndex tile)
{
	const auto if_reserved = [](bool reserved, Track track) {
		return reserved ? TrackToTrackBits(track) : TRACK_BIT_NONE;
	};
	switch (GetTileType(tile)) {
		case MP_RAILWAY:
			if (IsPlainRail(tile)) return GetRailReservationTrackBits(tile);
			return if_reserved(HasDepotReservation(tile), GetRailDepotTrack(tile));
		case MP_ROAD:
			if (!IsLevelCrossing(tile)) return TRACK_BIT_NONE;
			return if_reserved(HasCrossingReservation(tile), GetCrossingRailTrack(tile));
		case MP_STATION:
			if (!HasStationRail(tile)) return TRACK_BIT_NONE;
			return if_reserved(HasStationReservation(tile), GetRailStationTrack(tile));
		case MP_TUNNELBRIDGE:
			if (GetTunnelBridgeTransportType(tile) != TRANSPORT_RAIL) return TRACK_BIT_NONE;
			return if_reserved(HasTunnelBridgeReservation(tile), GetTunnelBridgeTrack(tile));
		default: return TRACK_BIT_NONE;
	}
}

bool TryReserveRailTrack(TileIndex tile, Track track)
{
	if (AreReservationsShown()) MarkTileDirtyByTile(tile);

	if (IsPlainRailTile(tile)) return TryReserveTrack(tile, track);
	if (GetReservedTrackbits(tile) != TRACK_BIT_NONE) return false;
	switch (GetTileType(tile)) {
		case MP_RAILWAY: SetDepotReservation(tile, true); break;
		case MP_ROAD:
			if (!IsLevelCrossing(tile)) return false;
			SetCrossingReservation(tile, true);
			SetCrossingBarred(tile, true);
			break;
		case MP_STATION:
			if (!HasStationRail(tile)) return false;
			SetRailStationReservation(tile, true);
			break;
		case MP_TUNNELBRIDGE:
			if (GetTunnelBridgeTransportType(tile) != TRANSPORT_RAIL) return false;
			SetTunnelBridgeReservation(tile, true);
			return true; // looks the same
		default: return false;
	}
	MarkTileDirtyByTile(tile);
	return true;
}

void UnreserveRailTrack(TileIndex tile, Track track)
{
	if (AreReservationsShown()) MarkTileDirtyByTile(tile);

	switch (GetTileType(tile)) {
		case MP_RAILWAY:
			if (IsPlainRail(tile)) return UnreserveTrack(tile, track);
			SetDepotReservation(tile, false);
			break;
		case MP_ROAD:
			if (!IsLevelCrossing(tile)) return;
			SetCrossingReservation(tile, false);
			return UpdateLevelCrossing(tile); // the barriers may stay down for another train
		case MP_STATION:
			if (!HasStationRail(tile)) return;
			SetRailStationReservation(tile, false);
			break;
		case MP_TUNNELBRIDGE:
			if (GetTunnelBridgeTransportType(tile) == TRANSPORT_RAIL) SetTunnelBridgeReservation(tile, false);
			return;
		default: return;
	}
	MarkTileDirtyByTile(tile);
}

void SetRailStationPlatformReservation(TileIndex start, DiagDirection dir, bool reserve)
{
	TileIndex tile = start;
	do {
		SetRailStationReservation(tile, reserve);
		MarkTileDirtyByTile(tile);
		tile = TileAddByDiagDir(tile, dir);
	} while (IsSamePlatform(tile, start));
}

bool TryReserveTrackBelowTrain(TileIndex tile, Track track)
{
	if (!IsRailStationTile(tile)) return TryReserveRailTrack(tile, track);
	const DiagDirection forward = AxisToDiagDir(GetRailStationAxis(tile));
	const TileIndexDiff step = TileOffsByDiagDir(forward);
	TileIndex first = tile;
	while (IsSamePlatform(first - step, tile)) first -= step;
	for (TileIndex t = first; IsSamePlatform(t, tile); t += step) {
		if (HasStationReservation(t)) return false;
	}
	SetRailStationPlatformReservation(first, forward, true);
	return true;
}

/* From a piece to its train. */

namespace {

/** Whether a signal stands before a train on this trackdir. */
bool HasSignalFacing(TileIndex tile, Trackdir trackdir)
{
	return IsPlainRailTile(tile) && HasSignalOnTrackdir(tile, trackdir);
}

/** The same, but only for signals that know nothing of paths. */
bool HasBlockSignalFacing(TileIndex tile, Trackdir trackdir)
{
	return HasSignalFacing(tile, trackdir) && !IsPbsSignal(GetSignalType(tile, TrackdirToTrack(trackdir)));
}

bool IsReserved(TileIndex tile, Trackdir trackdir)
{
	return (GetReservedTrackbits(tile) & TrackToTrackBits(TrackdirToTrack(trackdir))) != TRACK_BIT_NONE;
}

RailTypes GetTypesFor(RailType rail_type) { return GetRailTypeInfo(rail_type)->compatible_types; }

/** Looks for the train on one track. */
struct TrainOnTrackSearch {
	PBSTileInfo place;
	bool wrecks = false;   ///< look for them instead
	Train *best = nullptr; ///< of all trains there the one with the lowest number
};

void FindTrainOnTrackEnum(Vehicle *v, TrainOnTrackSearch *search)
{
	Train *const t = Train::From(v);
	if (t == nullptr || t->IsCrashed() != search->wrecks) return;
	const TrackBits track = TrackToTrackBits(TrackdirToTrack(search->place.trackdir));
	if (t->track_bits != TRACK_BIT_WORMHOLE && (t->track_bits & track) == TRACK_BIT_NONE) return;
	Train *const front = t->First();
	if (search->best == nullptr || front->index < search->best->index) search->best = front;
}

Train *FindTrainOnTrack(TileIndex tile, Trackdir trackdir, bool wrecks = false)
{
	TrainOnTrackSearch search{.place = {.tile = tile, .trackdir = trackdir}, .wrecks = wrecks};
	FindVehicleOnPos(tile, [&search](Vehicle *v) { FindTrainOnTrackEnum(v, &search); });
	return search.best;
}

/** Looks for a train where a reservation ends: also on the platform behind, and at the other end of a tunnel. */
Train *FindTrainAtEnd(const PBSTileInfo &end)
{
	Train *train = FindTrainOnTrack(end.tile, end.trackdir);
	if (train != nullptr) return train;

	if (IsRailStationTile(end.tile)) {
		const TileIndexDiff back = TileOffsByDiagDir(TrackdirToExitdir(ReverseTrackdir(end.trackdir)));
		for (TileIndex tile = end.tile + back; train == nullptr && IsSamePlatform(tile, end.tile); tile += back) {
			train = FindTrainOnTrack(tile, end.trackdir);
		}
	} else if (IsTileType(end.tile, MP_TUNNELBRIDGE)) {
		train = FindTrainOnTrack(GetOtherTunnelBridgeEnd(end.tile), end.trackdir);
	}
	return train;
}

/**
 * The last reserved position ahead, or the first one with a train; trains may have come through one-way signals. What
 * is reserved below a wreck is nobody's way.
 */
PBSTileInfo FollowReservation(Owner o, RailTypes rts, TileIndex tile, Trackdir trackdir, bool to_train = false)
{
	PBSTileInfo here{.tile = tile, .trackdir = trackdir};
	if (!IsReserved(tile, trackdir)) return here;

	PBSTileInfo first;
	CFollowTrackRail step(o, rts);
	while (step.Follow(here.tile, here.trackdir)) {
		const TrackdirBits reserved = step.new_trackdirs & TrackBitsToTrackdirBits(GetReservedTrackbits(step.new_tile));
		if (reserved == TRACKDIR_BIT_NONE) break;
		const PBSTileInfo next{.tile = step.new_tile, .trackdir = FindFirstTrackdir(reserved)};
		if (!to_train && HasOnewaySignalBlockingTrackdir(next.tile, next.trackdir)) break;
		if (FindWreck(step, next.trackdir) != nullptr) break;

		here = next;
		if (here == first) break; // the path runs in a circle
		if (first.tile == INVALID_TILE) first = here;
		if (to_train && FindTrainAtEnd(here) != nullptr) break;
		if (IsRailDepotTile(here.tile) || HasBlockSignalFacing(here.tile, here.trackdir)) break;
	}
	return here;
}

/** Another train ahead on a reserved way, and no signal before it: from there on, the way belongs to that one. */
Train *FindTrainOnWay(const Train *v, const PBSTileInfo &end)
{
	PBSTileInfo here{.tile = v->tile, .trackdir = v->GetVehicleTrackdir()};
	CFollowTrackRail step(v->owner, GetTypesFor(v->rail_type));
	while ((here.tile != end.tile || here.trackdir != end.trackdir) && step.Follow(here.tile, here.trackdir)) {
		const TrackdirBits reserved = step.new_trackdirs & TrackBitsToTrackdirBits(GetReservedTrackbits(step.new_tile));
		here = {.tile = step.new_tile, .trackdir = FindFirstTrackdir(reserved)};
		if (HasSignalFacing(here.tile, here.trackdir)) break;
		Train *const train = FindTrainAtEnd(here);
		if (train != nullptr && train != v) return train;
	}
	return nullptr;
}

/** The wreck that ends a way where no train can wait. */
Train *FindWreckInTheWay(const Train *v, const PBSTileInfo &end)
{
	CFollowTrackRail step(v->owner, GetTypesFor(v->rail_type));
	if (end.safe || !step.Follow(end.tile, end.trackdir)) return nullptr;
	const TrackdirBits reserved = step.new_trackdirs & TrackBitsToTrackdirBits(GetReservedTrackbits(step.new_tile));
	return reserved == TRACKDIR_BIT_NONE ? nullptr : FindWreck(step, FindFirstTrackdir(reserved));
}

/** Whether a train that was found at the end of a walk has its way back along it. */
bool LeadsBack(const Train *v, const PBSTileInfo &end)
{
	return (v->rail_flags & TF_STUCK) == 0 && v->GetVehicleTrackdir() == ReverseTrackdir(end.trackdir);
}

} // namespace

PBSTileInfo FollowTrainReservation(const Train *v, Vehicle **train_on_res)
{
	const Trackdir trackdir = v->GetVehicleTrackdir();
	if (IsRailDepotTile(v->tile) && !HasDepotReservation(v->tile)) return {.tile = v->tile, .trackdir = trackdir};

	PBSTileInfo end = FollowReservation(v->owner, GetTypesFor(v->rail_type), v->tile, trackdir);
	end.safe = IsSafeWaitingPosition(v, end.tile, end.trackdir, true, _settings_game.pf.forbid_90_deg);
	if (train_on_res != nullptr) {
		Train *train = FindWreckInTheWay(v, end);
		if (train == nullptr) train = FindTrainOnWay(v, end);
		if (train == nullptr) train = FindTrainAtEnd(end);
		if (train != nullptr) *train_on_res = train;
	}
	return end;
}

Train *GetTrainForReservation(TileIndex tile, Track track)
{
	const RailTypes types = GetTypesFor(GetTileRailType(tile));
	const Trackdir forward = TrackToTrackdir(track);
	for (Trackdir trackdir : {forward, ReverseTrackdir(forward)}) {
		Train *const train = FindTrainAtEnd({.tile = tile, .trackdir = trackdir});
		if (train != nullptr) return train;
	}

	/* Where the path ends, another train may stand. */
	Train *neighbour = nullptr;
	for (Trackdir trackdir : {forward, ReverseTrackdir(forward)}) {
		/* The train that holds this piece has come the other way. */
		if (HasBlockSignalFacing(tile, trackdir) && !HasSignalFacing(tile, ReverseTrackdir(trackdir))) continue;
		const PBSTileInfo end = FollowReservation(GetTileOwner(tile), types, tile, trackdir, true);
		Train *const train = FindTrainAtEnd(end);
		if (train != nullptr && LeadsBack(train, end)) return train;
		if (neighbour == nullptr) neighbour = train;
	}
	return neighbour;
}

Train *FindWreck(const CFollowTrackRail &step, Trackdir trackdir)
{
	Train *wreck = FindTrainOnTrack(step.new_tile, trackdir, true);
	const TileIndexDiff back = TileOffsByDiagDir(ReverseDiagDir(step.exit_direction));
	for (int i = 1; step.is_station && wreck == nullptr && i <= step.tiles_skipped; i++) {
		wreck = FindTrainOnTrack(step.new_tile + back * i, trackdir, true);
	}
	return wreck;
}

Train *FindOtherWithPathOver(const Train *v, TileIndex tile, Track track)
{
	const Trackdir forward = TrackToTrackdir(track);
	if (!IsReserved(tile, forward)) return nullptr;
	for (Trackdir trackdir : {forward, ReverseTrackdir(forward)}) {
		const PBSTileInfo end = FollowReservation(v->owner, GetTypesFor(GetTileRailType(tile)), tile, trackdir, true);
		Train *const train = FindTrainAtEnd(end);
		if (train != nullptr && train != v && LeadsBack(train, end)) return train;
	}
	return nullptr;
}

/* Where paths may end. */

bool HasOnewaySignalBlockingTrackdir(TileIndex tile, Trackdir trackdir)
{
	return HasSignalFacing(tile, ReverseTrackdir(trackdir)) && !HasSignalFacing(tile, trackdir) &&
		   GetSignalType(tile, TrackdirToTrack(trackdir)) != SIGTYPE_PBS;
}

/** Where a train can go on after a step, also when the step itself failed. */
static TrackdirBits GetWaysOn(const CFollowTrackRail &step, bool forbid_90deg)
{
	const TrackdirBits reached = step.new_trackdirs & DiagdirReachesTrackdirs(step.exit_direction);
	return forbid_90deg ? reached & ~TrackdirCrossesTrackdirs(step.old_trackdir) : reached;
}

/** Whether plain track without signals lies ahead, as it mostly does; with turns forbidden it may still be the end. */
static bool HasOpenLineAhead(const Train *v, TileIndex tile, Trackdir trackdir)
{
	const DiagDirection exit = TrackdirToExitdir(trackdir);
	const TileIndex next = TileAddByDiagDir(tile, exit);
	return IsPlainRailTile(tile) && IsPlainRailTile(next) && !HasSignals(next) && IsTileOwner(next, v->owner) &&
		   HasBit(GetTypesFor(v->rail_type), GetRailType(next)) &&
		   (GetTrackBits(next) & DiagdirReachesTracks(exit)) != TRACK_BIT_NONE;
}

bool IsSafeWaitingPosition(const Train *v, TileIndex tile, Trackdir trackdir, bool include_line_end, bool forbid_90deg)
{
	if (IsRailDepotTile(tile) || HasBlockSignalFacing(tile, trackdir)) return true;
	if (!forbid_90deg && HasOpenLineAhead(v, tile, trackdir)) return false;

	CFollowTrackRail step(v, GetTypesFor(v->rail_type));
	if (!step.Follow(tile, trackdir) && include_line_end) return true;
	const TrackdirBits ways = GetWaysOn(step, forbid_90deg);
	if (ways == TRACKDIR_BIT_NONE) return include_line_end;
	if (KillFirstBit(ways) != TRACKDIR_BIT_NONE) return false; // a junction

	const Trackdir ahead = FindFirstTrackdir(ways);
	const SignalType type = GetSignalType(step.new_tile, TrackdirToTrack(ahead));
	if (HasSignalFacing(step.new_tile, ahead) && IsPbsSignal(type)) return true;
	const bool closed = HasSignalFacing(step.new_tile, ReverseTrackdir(ahead)) && type == SIGTYPE_PBS_ONEWAY;
	return closed && include_line_end;
}

bool IsWaitingPositionFree(const Train *v, TileIndex tile, Trackdir trackdir, bool forbid_90deg)
{
	if (TrackOverlapsTracks(GetReservedTrackbits(tile), TrackdirToTrack(trackdir))) return false;
	if (IsRailDepotTile(tile) || HasBlockSignalFacing(tile, trackdir)) return true;

	CFollowTrackRail step(v, GetTypesFor(v->rail_type));
	if (!step.Follow(tile, trackdir)) return true;
	const TrackBits ways = TrackdirBitsToTrackBits(GetWaysOn(step, forbid_90deg));
	return (ways & GetReservedTrackbits(step.new_tile)) == TRACK_BIT_NONE;
}
