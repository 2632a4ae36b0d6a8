/**
 * The ships' own pathfinder: a search in depth along all tracks ahead, for the tile nearest to the destination.
 *
 * Only the best tile of each first track counts. So the search leaves out every branch that couldn't come up to the
 * best, if all around were open water, or that comes where another one was before with more left to go, and follows the
 * most promising ones first. Invariant: the answer and the random numbers drawn for it are those of a search that
 * visits everything.
 */
#include "pathfinder/ship/opf_ship.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cstdlib>

#include "base/random_func.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "grid/track_func.h"
#include "map/tunnelbridge_map.h"
#include "vehicle/ship/ship.h"

namespace {

constexpr int MAX_LENGTH = 50; ///< of a branch, in tiles
constexpr int MAX_DEPTH = 4;   ///< changes of track on a branch

/**
 * How good a track is, less being better: the length of the shortest way to the destination or, when that is out of
 * reach, MAX_LENGTH and how far from it the way ends.
 */
using Score = int;
constexpr Score NOTHING_FOUND = INT_MAX;

constexpr bool IsReached(Score score) { return score <= MAX_LENGTH; }
constexpr int GetBirdDistance(Score score) { return IsReached(score) ? 0 : score - MAX_LENGTH; }

TrackBits GetTracksAhead(TileIndex tile, DiagDirection dir)
{
	return TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_WATER, 0)) & DiagdirReachesTracks(dir);
}

/** The way so far. */
struct Branch {
	int length = 0;
	int depth = 0;
	Track last_chosen = INVALID_TRACK;
};

/** Remembers where branches have been. It may forget some, for newer ones with the same place in its table. */
class Trail {
public:
	/** Forgets everything: another search begins. */
	void Clear()
	{
		if (++this->search == 0) this->footprints = {}; // those of long ago would look new
	}

	/** Whether a branch has left a tile like this one that could go at least as far; else this one is remembered. */
	bool IsCovered(TileIndex tile, DiagDirection dir, const Branch &branch)
	{
		const uint32_t way = tile << 2 | dir;
		Footprint &old = this->footprints[way * SPREAD >> (32 - SIZE_BITS)];
		if (old.way == way && old.search == this->search && old.length <= branch.length) {
			const int change = old.last_chosen != branch.last_chosen; // it can still take the other's track
			if (old.depth + change <= branch.depth) return true;
		}
		old = {way, this->search, static_cast<uint8_t>(branch.length), static_cast<uint8_t>(branch.depth),
			branch.last_chosen};
		return false;
	}

private:
	static constexpr unsigned SIZE_BITS = 12;
	static constexpr uint32_t SPREAD = 0x9E37'79B1; ///< neighbours get places far apart
	struct Footprint {
		uint32_t way; ///< tile and direction
		uint16_t search;
		uint8_t length;
		uint8_t depth;
		Track last_chosen;
	};
	std::array<Footprint, 1 << SIZE_BITS> footprints = {};
	uint16_t search = 0;
};
Trail _trail; ///< of the current search

class TrackPathFinder {
public:
	/** Scores above `worst_useful` need not be exact. */
	TrackPathFinder(TileIndex destination, TileIndex skip_tile, Score worst_useful)
		: destination(destination), skip_tile(skip_tile), worst_useful(worst_useful)
	{
		_trail.Clear();
	}

	/** The score of leaving a tile in a direction. */
	Score Search(TileIndex tile, DiagDirection dir)
	{
		if (tile == this->destination) return 0;
		if (tile != this->skip_tile) this->Note(this->GetScore(tile));
		if (this->GetBestScoreBehind(tile, dir, 0) <= this->worst_useful) this->TPFModeShip(tile, dir, {});
		return this->best;
	}

private:
	/** A way on from a tile. */
	struct WayOn {
		Score promise; ///< no tile on it is better
		DiagDirection dir;
		Branch branch;
	};

	void Note(Score score)
	{
		this->best = std::min(this->best, score);
		this->worst_useful = std::min(this->worst_useful, score - 1);
	}

	Score GetScore(TileIndex tile) const
	{
		return MAX_LENGTH + static_cast<int>(DistanceMaxPlusManhattan(this->destination, tile));
	}

	/** The best score that a branch of some length could have if it left a tile over open water. */
	Score GetBestScoreBehind(TileIndex tile, DiagDirection dir, int length) const
	{
		const TileIndexDiffC step = _tileoffs_by_diagdir[dir];
		const int dx = std::abs(static_cast<int>(TileX(tile) - TileX(this->destination)) + step.x);
		const int dy = std::abs(static_cast<int>(TileY(tile) - TileY(this->destination)) + step.y);
		length++;
		if (length + dx + dy <= MAX_LENGTH) return length + dx + dy;

		/* The longer distance counts twice: the ship makes it as short as the other, and then both in turn. */
		const int longer = std::max(dx, dy);
		const int shorter = std::min(dx, dy);
		const int left = MAX_LENGTH - length;
		if (left <= longer - shorter) return MAX_LENGTH + 2 * (longer - left) + shorter;
		const int both = left - (longer - shorter);
		return MAX_LENGTH + 3 * shorter - both / 2 * 3 - both % 2;
	}

	/** Explores what lies behind a tile. */
	void TPFModeShip(TileIndex tile, DiagDirection dir, Branch branch)
	{
		if (_trail.IsCovered(tile, dir, branch)) return;
		if (IsTileType(tile, MP_TUNNELBRIDGE)) {
			if (GetTunnelBridgeTransportType(tile) != TRANSPORT_WATER) return;
			const DiagDirection onto_bridge = GetTunnelBridgeDirection(tile);
			if (onto_bridge == dir) {
				const TileIndex end = GetOtherTunnelBridgeEnd(tile);
				branch.length += static_cast<int>(DistanceManhattan(tile, end));
				tile = end;
			} else if (onto_bridge != ReverseDiagDir(dir)) {
				return;
			}
		}

		/* Beyond the border of the map comes void on the other side. */
		const TileIndex next = (tile + TileOffsByDiagDir(dir)) & _map_tile_mask;
		if (++branch.length > MAX_LENGTH) return;
		TrackBits tracks = GetTracksAhead(next, dir);
		if (tracks == TRACK_BIT_NONE) return;
		const bool is_choice = KillFirstBit(tracks) != TRACK_BIT_NONE;
		if (is_choice && branch.depth == MAX_DEPTH) {
			/* The first track that would be another change ends it. */
			if (FindFirstTrack(tracks) != branch.last_chosen) return;
			tracks = TrackToTrackBits(branch.last_chosen);
		}

		if (next == this->destination) {
			this->Note(branch.length);
			return;
		}
		if (next != this->skip_tile) this->Note(this->GetScore(next));
		this->GoOn(next, dir, tracks, is_choice, branch);
	}

	/** Follows the tracks of a tile, the most promising first; of equals, one that goes on as before. */
	void GoOn(TileIndex tile, DiagDirection dir, TrackBits tracks, bool is_choice, const Branch &branch)
	{
		constexpr int MAX_WAYS = 3;
		const auto is_better = [](const WayOn &a, const WayOn &b) {
			return a.promise != b.promise ? a.promise < b.promise : a.branch.depth < b.branch.depth;
		};
		WayOn ways[MAX_WAYS];
		int count = 0;
		while (tracks != TRACK_BIT_NONE) {
			const Track track = RemoveFirstTrack(&tracks);
			WayOn way = {.promise = 0, .dir = TrackdirToExitdir(TrackEnterdirToTrackdir(track, dir)), .branch = branch};
			way.promise = this->GetBestScoreBehind(tile, way.dir, branch.length);
			if (way.promise > this->worst_useful) continue;
			if (is_choice && track != branch.last_chosen) {
				way.branch.depth++;
				way.branch.last_chosen = track;
			}
			int place = count++;
			for (; place > 0 && is_better(way, ways[place - 1]); place--) ways[place] = ways[place - 1];
			ways[place] = way;
		}
		for (int i = 0; i < count; i++) {
			if (ways[i].promise <= this->worst_useful) this->TPFModeShip(tile, ways[i].dir, ways[i].branch);
		}
	}

	TileIndex destination;
	TileIndex skip_tile; ///< its distance doesn't count; 0 for none
	Score worst_useful;
	Score best = NOTHING_FOUND;
};

struct ChosenTrack {
	Track track;
	Score score;
};

/** Chance decides between equals, but a ship likes to keep its heading. */
bool WinsTie(const Ship *v, Track track, Track best)
{
	/** The directions along a track, modulo 4. */
	static constexpr uint8_t _pick_shiptrack_table[TRACK_END] = {1, 3, 2, 2, 0, 0};
	constexpr unsigned BONUS = 80;
	const unsigned heading = v->direction % 4;
	unsigned r = GB(Random(), 0, 8);
	if (_pick_shiptrack_table[track] == heading) r += BONUS;
	if (_pick_shiptrack_table[best] == heading) r -= BONUS; // below 0 it becomes very large, and wins
	return r > 127;
}

/** The best of some tracks on a tile that a ship enters. */
ChosenTrack FindShipTrack(const Ship *v, TileIndex tile, DiagDirection dir, TrackBits tracks)
{
	ChosenTrack best = {INVALID_TRACK, NOTHING_FOUND};
	while (tracks != TRACK_BIT_NONE) {
		const Track track = RemoveFirstTrack(&tracks);
		const DiagDirection exit = TrackdirToExitdir(TrackEnterdirToTrackdir(track, dir));
		const Score score = TrackPathFinder(v->dest_tile, 0, best.score).Search(tile, exit);
		const bool wins =
			best.track == INVALID_TRACK || score < best.score || (score == best.score && WinsTie(v, track, best.track));
		if (wins) best = {track, score};
	}
	return best;
}

/** Whether there is more water behind a tile. */
bool LeadsOn(TileIndex tile, DiagDirection dir)
{
	const bool onto_aqueduct = IsTileType(tile, MP_TUNNELBRIDGE) && GetTunnelBridgeDirection(tile) == dir;
	return onto_aqueduct || GetTracksAhead((tile + TileOffsByDiagDir(dir)) & _map_tile_mask, dir) != TRACK_BIT_NONE;
}

/** Whether a ship comes nearer than some distance, by more than the trouble of turning, when it turns back. */
bool IsBetterBehind(const Ship *v, TileIndex tile, DiagDirection enterdir, int distance)
{
	constexpr int TROUBLE = 1;
	const int worst_useful = distance - TROUBLE - 1;
	if (worst_useful < 0) return false;

	const DiagDirection back = ReverseDiagDir(enterdir);
	const TileIndex own_tile = TileAddByDiagDir(tile, back);
	const TrackBits own_track = GetTracksAhead(own_tile, back) & v->ship_state;
	if (own_track == TRACK_BIT_NONE) return false;
	const DiagDirection exit = TrackdirToExitdir(TrackEnterdirToTrackdir(FindFirstTrack(own_track), back));
	/* Out of a dead end there is only the way ahead. */
	if (own_tile != v->dest_tile && !LeadsOn(own_tile, exit)) return false;
	const Score score = TrackPathFinder(v->dest_tile, tile, MAX_LENGTH + worst_useful).Search(own_tile, exit);
	return GetBirdDistance(score) <= worst_useful;
}

} // namespace

Track OPFShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks)
{
	const ChosenTrack ahead = FindShipTrack(v, tile, enterdir, tracks);
	return IsBetterBehind(v, tile, enterdir, GetBirdDistance(ahead.score)) ? INVALID_TRACK : ahead.track;
}
