/**
 * Paths that end where the track does.
 *
 * Nothing can come from there, so a train may wait. When somebody builds on, its path must lead on, too: else it would
 * run into other trains' way.
 */
#include "grid/landscape.h"
#include "grid/map.h"
#include "grid/track_func.h"
#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "settings/settings_type.h"
#include "vehicle/train/train.h"

/** Whether trains need a path in the block where one ends. */
static bool NeedsPathAt(const PBSTileInfo &end, Owner owner)
{
	if (_settings_game.pf.reserve_paths) return true;
	const bool is_inside = IsRailDepotTile(end.tile) || IsTileType(end.tile, MP_TUNNELBRIDGE);
	const DiagDirection side = is_inside ? INVALID_DIAGDIR : TrackdirToExitdir(end.trackdir);
	return UpdateSignalsOnSegment(end.tile, side, owner) == SIGSEG_PBS;
}

void LengthenPathsTo(TileIndex tile)
{
	for (DiagDirection side = DIAGDIR_NE; side < DIAGDIR_END; ++side) {
		const TileIndex next = TileAddWrap(tile, _tileoffs_by_diagdir[side]);
		if (next == INVALID_TILE) continue;
		const Track track = FindFirstTrack(GetReservedTrackbits(next) & DiagdirReachesTracks(side));
		if (track == INVALID_TRACK) continue;
		Train *const train = GetTrainForReservation(next, track);
		if (train == nullptr || (train->rail_flags & TF_STUCK) != 0 || train->track_bits == TRACK_BIT_DEPOT) continue;
		const PBSTileInfo end = FollowTrainReservation(train);
		if (end.safe || !NeedsPathAt(end, train->owner)) continue;
		FreeTrainTrackReservation(train); // all of the way, or none
		TryPathReserve(train, true);
	}
}
