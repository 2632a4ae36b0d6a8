/** Stations with several tiles, and waypoints where a train has to wait. */
#include "pathfinder/destination.h"

#include "base/math_func.h"
#include "grid/map.h"
#include "grid/track_func.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/node_table.h"
#include "rail/pbs.h"
#include "settings/game_settings.h"
#include "station/base_station.h"

// Clamps each coordinate by itself: a rectangle with first x 10 and width 4 turns x 20 into 13 and
// leaves x 11 as it is.
TileIndex GetNearestStationTile(StationID station, StationType type, TileIndex from)
{
	const BaseStation *const st = BaseStation::Get(station);
	TileArea area;
	st->GetTileArea(&area, type);
	// Without tiles of this type there is no rectangle to clamp to, so the sign stands in.
	if (area.tile == INVALID_TILE) return st->sign_tile;
	const auto clamp = [](unsigned x, unsigned first, unsigned length) { return Clamp(x, first, first + length - 1); };
	return TileXY(clamp(TileX(from), TileX(area.tile), area.w), clamp(TileY(from), TileY(area.tile), area.h));
}

bool CanTrainWaitBehind(const Train *v, TileIndex tile, Trackdir td)
{
	const bool forbid_90deg = _settings_game.pf.forbid_90_deg;
	TrackPlace place{tile, td};
	TrackPlace seen = place; // moves on now and then, to notice a track that runs in a circle
	CFollowTrackRail step(v);
	for (unsigned steps = 1; step.Follow(place.tile, place.td); steps++) {
		if (!HasExactlyOneBit<uint16_t>(step.new_trackdirs)) return false;
		place = {step.new_tile, FindFirstTrackdir(step.new_trackdirs)};
		if (place == seen || IsSafeWaitingPosition(v, place.tile, place.td, true, forbid_90deg)) break;
		// Happens at steps 1, 2, 4, 8 and so on, so the gap grows until it spans a circle of
		// whatever length. Before the comparison, it would make every place equal to its own mark.
		if (HasExactlyOneBit(steps)) seen = place;
	}
	// The loop also ends where the track ends or closes a circle, so the last place is still to be
	// judged.
	return IsSafeWaitingPosition(v, place.tile, place.td, true, forbid_90deg) &&
		   IsWaitingPositionFree(v, place.tile, place.td, forbid_90deg);
}
