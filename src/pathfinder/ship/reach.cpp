/**
 * Whether water leads from a ship to another place.
 *
 * Two searches set out, one from each end, and take turns. When there is no way, one of the two waters is mostly small,
 * and seen whole soon.
 */
#include <functional>
#include <queue>
#include <unordered_set>
#include <utility>
#include <vector>

#include "grid/landscape.h"
#include "grid/track_func.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/pathfinder.h"
#include "vehicle/ship/ship.h"

namespace {

class WaterSearch {
public:
	WaterSearch(const Ship *v, TileIndex start, TileIndex goal) : ship(v), goal(goal) { this->See(start); }

	bool IsOver() const { return this->open.empty(); }
	bool HasSeen(TileIndex tile) const { return this->seen.contains(tile); }

	/** Looks around from the tile that is nearest to the goal, and returns it. */
	TileIndex GoOn()
	{
		const TileIndex tile = this->open.top().second;
		this->open.pop();
		const TrackBits tracks = TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_WATER, 0));
		for (const DiagDirection exit : {DIAGDIR_NE, DIAGDIR_SE, DIAGDIR_SW, DIAGDIR_NW}) {
			const TrackBits leading_there = tracks & DiagdirReachesTracks(ReverseDiagDir(exit));
			if (leading_there == TRACK_BIT_NONE) continue;
			CFollowTrackWater step(this->ship);
			const Trackdir td = TrackExitdirToTrackdir(FindFirstTrack(leading_there), exit);
			if (step.Follow(tile, td)) this->See(step.new_tile);
		}
		return tile;
	}

private:
	void See(TileIndex tile)
	{
		if (this->seen.insert(tile).second) this->open.emplace(DistanceManhattan(tile, this->goal), tile);
	}

	using Place = std::pair<unsigned, TileIndex>; ///< with its distance from the goal
	const Ship *ship;
	TileIndex goal;
	std::unordered_set<TileIndex> seen;
	std::priority_queue<Place, std::vector<Place>, std::greater<>> open;
};

} // namespace

bool CanShipReach(const Ship *v, TileIndex tile)
{
	WaterSearch searches[] = {{v, v->tile, tile}, {v, tile, v->tile}};
	for (int turn = 0; !searches[turn].IsOver(); turn = 1 - turn) {
		if (searches[1 - turn].HasSeen(searches[turn].GoOn())) return true;
	}
	return false;
}
