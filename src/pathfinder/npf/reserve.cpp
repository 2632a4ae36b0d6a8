/** Reservations of the general pathfinder. */
#include "pathfinder/npf/reserve.h"

#include <span>

#include "grid/map.h"
#include "grid/track_func.h"
#include "rail/pbs.h"
#include "settings/game_settings.h"
#include "station/base_station.h"
#include "station/station_map.h"

namespace {

/** The first place on the way where the train can wait, or its end. */
const PathNode &FindSafePosition(const Train *v, const PathNode &destination)
{
	// The walk runs back from the destination, so each safe place replaces the one found farther
	// on, and the one nearest the start is left. The start node has no parent and isn't tested.
	const PathNode *first = &destination;
	for (const PathNode *node = &destination; node->parent != nullptr; node = node->parent) {
		const auto [tile, td] = node->key;
		if (IsSafeWaitingPosition(v, tile, td, true, _settings_game.pf.forbid_90_deg)) first = node;
	}
	return *first;
}

bool ReserveAll(std::span<const TrackPlace> way)
{
	// A refusal at index `taken` gives back just the places before it: when the third of five
	// fails, `taken` is 2 and places 0 and 1 are released.
	for (size_t taken = 0; taken < way.size(); taken++) {
		if (TryReserveRailTrack(way[taken].tile, TrackdirToTrack(way[taken].td))) continue;
		for (const TrackPlace &place : way.first(taken)) UnreserveRailTrack(place.tile, TrackdirToTrack(place.td));
		return false;
	}
	return true;
}

} // namespace

PBSTileInfo ReserveNPFPath(const Train *v, const PathNode &destination)
{
	const PathNode &last = FindSafePosition(v, destination);
	PBSTileInfo end{.tile = last.key.tile, .trackdir = last.key.td};
	std::vector<TrackPlace> way;
	if (IsRailStationTile(end.tile)) { // the train needs the whole platform
		const DiagDirection dir = TrackdirToExitdir(end.trackdir);
		const unsigned length = BaseStation::GetByTile(end.tile)->GetPlatformLength(end.tile, dir);
		// Begins at 1 because the loop over the nodes adds the first platform tile. With a length
		// of 4, three tiles are added and `end` moves to the last of them, which is then tested
		// below.
		for (unsigned i = 1; i < length; i++) {
			end.tile = TileAddByDiagDir(end.tile, dir);
			way.push_back({end.tile, end.trackdir});
		}
	}
	// Asked before anything is reserved, so nothing has to be given back here.
	if (!IsWaitingPositionFree(v, end.tile, end.trackdir, _settings_game.pf.forbid_90_deg)) return end;
	for (const PathNode *node = &last; node->parent != nullptr; node = node->parent) way.push_back(node->key);
	end.safe = ReserveAll(way);
	return end;
}
