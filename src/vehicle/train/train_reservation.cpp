/**
 * How trains give back what they have reserved: the way ahead when they won't take it, and the track behind them.
 */
#include "grid/landscape.h"
#include "grid/track_func.h"
#include "map/tunnelbridge_map.h"
#include "pathfinder/follow_track.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_drive.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

namespace {

/** The last part comes out of a tunnel or off a bridge. */
void FreeTunnelBridge(const Train *v, TileIndex head)
{
	const TileIndex other = GetOtherTunnelBridgeEnd(head);
	if (EnsureNoVehicleOnTunnelBridge(head, other, v).Failed()) return;
	for (TileIndex tile : {head, other}) {
		SetTunnelBridgeReservation(tile, false);
		if (AreReservationsShown()) MarkTileDirtyByTile(tile);
	}
}

/** What a reserved way does at a signal. */
enum class AtSignal {
	GOES_ON,
	ENDS_BEHIND, ///< this piece is still part of it
	ENDS_BEFORE,
};

AtSignal PassSignal(TileIndex tile, Trackdir td)
{
	if (!IsPlainRailTile(tile) || !HasSignals(tile)) return AtSignal::GOES_ON;
	const SignalType type = GetSignalType(tile, TrackdirToTrack(td));
	if (!HasSignalOnTrackdir(tile, td)) {
		const bool is_wrong_way = HasSignalOnTrackdir(tile, ReverseTrackdir(td)) && type != SIGTYPE_PBS;
		return is_wrong_way ? AtSignal::ENDS_BEFORE : AtSignal::GOES_ON;
	}
	if (!IsPbsSignal(type)) return AtSignal::ENDS_BEHIND;
	if (GetSignalStateByTrackdir(tile, td) == SIGNAL_STATE_RED) return AtSignal::ENDS_BEFORE; // another train's way
	SetSignalStateByTrackdir(tile, td, SIGNAL_STATE_RED);
	MarkTileDirtyByTile(tile);
	return AtSignal::GOES_ON;
}

} // namespace

void ClearPathReservation(const Train *v, TileIndex tile, Trackdir trackdir)
{
	const DiagDirection exit = TrackdirToExitdir(trackdir);
	if (IsTileType(tile, MP_TUNNELBRIDGE)) {
		if (GetTunnelBridgeDirection(tile) == ReverseDiagDir(exit)) FreeTunnelBridge(v, tile);
	} else if (IsRailStationTile(tile)) {
		const bool leaves_platform = !IsSamePlatform(TileAddByDiagDir(tile, exit), tile);
		if (leaves_platform) SetRailStationPlatformReservation(tile, ReverseDiagDir(exit), false);
	} else {
		UnreserveRailTrack(tile, TrackdirToTrack(trackdir));
	}
}

void FreeTrainTrackReservation(const Train *v, TileIndex origin, Trackdir orig_td)
{
	TileIndex tile = origin == INVALID_TILE ? v->tile : origin;
	Trackdir td = orig_td == INVALID_TRACKDIR ? v->GetVehicleTrackdir() : orig_td;
	if (td == INVALID_TRACKDIR) return;                                                        // a wreck goes nowhere
	if (IsRailDepotTile(tile) && TrackdirToExitdir(td) != GetRailDepotDirection(tile)) return; // its way ends here
	if (TracksOverlap(GetReservedTrackbits(tile) | TrackToTrackBits(TrackdirToTrack(td)))) return; // not its own

	/* The platform, tunnel or bridge below the train stays reserved as a whole. */
	const bool on_platform = IsRailStationTile(v->tile);
	bool keeps_first = tile == v->tile && (on_platform || IsTileType(v->tile, MP_TUNNELBRIDGE));

	CFollowTrackRail step(v, GetRailTypeInfo(v->rail_type)->compatible_types);
	while (step.Follow(tile, td)) {
		tile = step.new_tile;
		td = FindFirstTrackdir(step.new_trackdirs & TrackBitsToTrackdirBits(GetReservedTrackbits(tile)));
		if (td == INVALID_TRACKDIR || FindWreck(step, td) != nullptr) return;

		const AtSignal signal = PassSignal(tile, td);
		if (signal == AtSignal::ENDS_BEHIND) UnreserveRailTrack(tile, TrackdirToTrack(td));
		if (signal != AtSignal::GOES_ON) return;

		const bool is_own_platform =
			on_platform && step.is_station && GetStationIndex(tile) == GetStationIndex(v->tile);
		const bool is_below_train = is_own_platform || step.is_tunnel || step.is_bridge;
		if (!keeps_first || !is_below_train) ClearPathReservation(v, tile, td);
		keeps_first = false;
	}
}
