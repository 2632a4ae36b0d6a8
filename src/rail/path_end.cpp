/**
 * Paths that end where the track does.
 *
 * Nothing can come from there, so a train may wait. When somebody builds on, its path must lead on, too: else it would
 * run into other trains' way. The same holds for trains that needed no path in a block that was cut off.
 */
#include <algorithm>

#include "grid/landscape.h"
#include "grid/map.h"
#include "grid/track_func.h"
#include "pathfinder/follow_track.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "settings/game_settings.h"
#include "vehicle/train/train.h"

/** Whether trains need a path in the block where one ends. */
static bool NeedsPathAt(const PBSTileInfo &end, Owner owner)
{
	if (_settings_game.pf.reserve_paths) return true;
	const bool is_inside = IsRailDepotTile(end.tile) || IsTileType(end.tile, MP_TUNNELBRIDGE);
	const DiagDirection side = is_inside ? INVALID_DIAGDIR : TrackdirToExitdir(end.trackdir);
	return IsBlockWithPaths(end.tile, side, owner);
}

/** The first train that stands or has its path along the track ahead, up to the next switch or signal; or null. */
static Train *FindTrainAhead(TileIndex tile, Trackdir trackdir)
{
	constexpr int MAX_STEPS = 64;
	CFollowTrackRail step(GetTileOwner(tile), GetRailTypeInfo(GetTileRailType(tile))->compatible_types);
	for (int i = 0; i < MAX_STEPS && step.Follow(tile, trackdir); i++) {
		const TrackBits tracks = TrackdirBitsToTrackBits(step.new_trackdirs);
		const Track reserved = FindFirstTrack(GetReservedTrackbits(step.new_tile) & tracks);
		if (reserved != INVALID_TRACK) return GetTrainForReservation(step.new_tile, reserved);
		tile = step.new_tile;
		trackdir = FindFirstTrackdir(step.new_trackdirs);
		const bool has_signal = IsPlainRailTile(tile) && HasSignalOnTrack(tile, TrackdirToTrack(trackdir));
		if (has_signal || KillFirstBit(tracks) != TRACK_BIT_NONE) return nullptr;
	}
	return nullptr;
}

/** Whether a train is out on the tracks and doesn't wait for a path. */
static bool IsOnItsWay(const Train *train)
{
	return (train->rail_flags & TF_STUCK) == 0 && train->track_bits != TRACK_BIT_DEPOT;
}

/** Whether a train runs where it needs a path, and has none to a place where it can wait. */
static bool LacksPath(const Train *train)
{
	if (!IsOnItsWay(train)) return false;
	const PBSTileInfo end = FollowTrainReservation(train);
	const bool is_leaving_depot = IsRailDepotTile(end.tile) && end.tile == train->tile && NeedsWayAtOnce(train);
	return (!end.safe || is_leaving_depot) && NeedsPathAt(end, train->owner);
}

std::vector<Train *> FreePathsTo(TileIndex tile)
{
	std::vector<Train *> trains;
	TrackdirBits ways = TrackStatusToTrackdirBits(GetTileTrackStatus(tile, TRANSPORT_RAIL, 0));
	for (; ways != TRACKDIR_BIT_NONE; ways = KillFirstBit(ways)) {
		Train *const train = FindTrainAhead(tile, FindFirstTrackdir(ways));
		if (train == nullptr || !LacksPath(train)) continue;
		FreeTrainTrackReservation(train); // all of the way, or none
		trains.push_back(train);
	}
	return trains;
}

/** Whether a tile connects tracks beside it, and now trains need paths there. */
static bool JoinsBlockWithPaths(TileIndex tile)
{
	const Owner owner = GetTileOwner(tile);
	const auto needs_paths = [=](DiagDirection side) { return IsBlockWithPaths(tile, side, owner); };
	if (IsTileType(tile, MP_TUNNELBRIDGE)) return needs_paths(INVALID_DIAGDIR);

	const auto has_rails = [](TileIndex t, DiagDirection entered) {
		const TrackBits tracks = TrackStatusToTrackBits(GetTileTrackStatus(t, TRANSPORT_RAIL, 0));
		return (tracks & DiagdirReachesTracks(entered)) != TRACK_BIT_NONE;
	};
	std::vector<DiagDirection> joined;
	for (DiagDirection side = DIAGDIR_NE; side < DIAGDIR_END; ++side) {
		const TileIndex next = TileAddWrap(tile, _tileoffs_by_diagdir[side]);
		if (next == INVALID_TILE || !IsTileOwner(next, owner)) continue;
		if (has_rails(tile, ReverseDiagDir(side)) && has_rails(next, side)) joined.push_back(side);
	}
	return joined.size() > 1 && std::ranges::any_of(joined, needs_paths);
}

void LengthenPathsTo(TileIndex tile)
{
	for (Train *train : FreePathsTo(tile)) TryPathReserve(train, true);
	if (JoinsBlockWithPaths(tile)) FindMissingPathsOf(GetTileOwner(tile)); // also of trains behind switches
}

/* When two companies become one. */

static bool IsRunningFor(const Train *train, Owner owner)
{
	return train->owner == owner && train->IsFrontEngine() && !train->IsCrashed() && IsOnItsWay(train);
}

void FreePathsToTracksOf(Owner neighbour, Owner owner)
{
	for (const Train *train : Train::Iterate()) {
		if (!IsRunningFor(train, owner)) continue;
		const PBSTileInfo end = FollowTrainReservation(train);
		const TileIndex beyond = TileAddWrap(end.tile, _tileoffs_by_diagdir[TrackdirToExitdir(end.trackdir)]);
		const bool at_border = beyond != INVALID_TILE && IsTileOwner(beyond, neighbour);
		if (at_border && GetTileRailType(beyond) != INVALID_RAILTYPE) FreeTrainTrackReservation(train);
	}
}

void FindMissingPathsOf(Owner owner)
{
	for (Train *train : Train::Iterate()) {
		if (IsRunningFor(train, owner) && LacksPath(train)) TryPathReserve(train, true);
	}
}
