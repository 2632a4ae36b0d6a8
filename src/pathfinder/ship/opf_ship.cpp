/**
 * The ships' own pathfinder: a search in depth along all tracks ahead, for the tile nearest to the destination.
 *
 * Only the best tile of each first track counts. So the search leaves out every branch that couldn't come up to the
 * best, if all around were open water, or that comes where another one was before with more left to go, and follows the
 * most promising ones first. It doesn't go over the open sea tile by tile, but looks along straight lines and from them
 * to both sides: there are too few changes of track for more.
 * Invariant: the answer and the random numbers drawn for it are those of a search that visits everything.
 */
#include "pathfinder/ship/opf_ship.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cstdlib>
#include <vector>

#include "base/math_func.h"
#include "base/random_func.h"
#include "grid/tile_map.h"
#include "grid/track_func.h"
#include "map/tunnelbridge_map.h"
#include "pathfinder/ship/chart.h"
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

/** The way so far. */
struct Branch {
	uint8_t length = 0;
	uint8_t depth = 0;
	Track last_chosen = INVALID_TRACK;
};

/** Spreads numbers of neighbours over a table of 2^bits places. */
constexpr uint32_t GetPlaceInTable(uint32_t number, unsigned bits) { return number * 0x9E37'79B1 >> (32 - bits); }

/** Remembers where branches have been. It may forget some, for newer ones with the same place in its table. */
class Trail {
public:
	/** Forgets everything: another search begins. */
	void Clear()
	{
		if (++this->search != 0) return;
		this->footprints = {}; // those of long ago would look new
		this->search = 1;
	}

	/** Whether a branch has entered a tile like this one that could go at least as far; else this one is remembered. */
	bool IsCovered(TileIndex tile, DiagDirection dir, const Branch &branch)
	{
		const uint32_t way = tile << 2 | dir;
		Footprint &old = this->footprints[GetPlaceInTable(way, SIZE_BITS)];
		if (old.way == way && old.search == this->search && old.branch.length <= branch.length) {
			const int change = old.branch.last_chosen != branch.last_chosen; // it can still take the other's track
			if (old.branch.depth + change <= branch.depth) return true;
		}
		old = {way, this->search, branch};
		return false;
	}

private:
	static constexpr unsigned SIZE_BITS = 12;
	struct Footprint {
		uint32_t way; ///< tile and direction
		uint16_t search;
		Branch branch;
	};
	std::array<Footprint, 1 << SIZE_BITS> footprints = {};
	uint16_t search = 0;
};
Trail _trail; ///< of the current search

/** The track from one edge round the corner to the next one. */
Track GetCurve(DiagDirection enter, DiagDirection exit)
{
	return FindFirstTrack(DiagdirReachesTracks(enter) & DiagdirReachesTracks(ReverseDiagDir(exit)));
}

class TrackPathFinder {
public:
	/** Scores above `worst_useful` need not be exact. */
	TrackPathFinder(TileIndex destination, TileIndex skip_tile, Score worst_useful)
		: destination(destination),
		  destination_x(static_cast<int>(TileX(destination))),
		  destination_y(static_cast<int>(TileY(destination))),
		  skip_tile(skip_tile),
		  worst_useful(worst_useful)
	{
		_trail.Clear();
	}

	/** The score of leaving a tile in a direction. */
	Score Search(TileIndex tile, DiagDirection dir)
	{
		if (tile == this->destination) return 0;
		if (tile != this->skip_tile) this->Note(GetScore(this->GetOffset(tile)));
		Branch branch;
		Arrival next;
		if (CrossAqueduct(&tile, dir, &branch) && GoTo(tile, dir, branch, &next)) this->TPFModeShip(next);
		return this->best;
	}

private:
	/** A branch that has come to a tile, and can go on there. */
	struct Arrival {
		TileIndex tile;
		DiagDirection dir; ///< in which it came
		TrackBits tracks;  ///< that it may take
		Branch branch;
	};

	void Note(Score score)
	{
		this->best = std::min(this->best, score);
		this->worst_useful = std::min(this->worst_useful, score - 1);
	}

	/** How far a tile lies behind the destination along both axes. */
	struct Offset {
		int x;
		int y;
	};
	Offset GetOffset(TileIndex tile) const
	{
		return {
			static_cast<int>(TileX(tile)) - this->destination_x, static_cast<int>(TileY(tile)) - this->destination_y};
	}

	/** The best score of a branch that has come there, if there is open water all around. */
	static Score GetBestScore(Offset there, int length)
	{
		const int dx = std::abs(there.x);
		const int dy = std::abs(there.y);
		if (length + dx + dy <= MAX_LENGTH) return length + dx + dy;

		/* The longer distance counts twice: the ship makes it as short as the other, and then both in turn. */
		const int longer = std::max(dx, dy);
		const int shorter = std::min(dx, dy);
		const int left = MAX_LENGTH - length;
		if (left <= longer - shorter) return MAX_LENGTH + 2 * (longer - left) + shorter;
		const int both = left - (longer - shorter);
		return MAX_LENGTH + 3 * shorter - both / 2 * 3 - both % 2;
	}
	/** The score of a tile that isn't the destination. */
	static Score GetScore(Offset tile)
	{
		const int dx = std::abs(tile.x);
		const int dy = std::abs(tile.y);
		return MAX_LENGTH + dx + dy + std::max(dx, dy);
	}

	/** Leaves a tile in a direction; false when the branch ends there. */
	static bool GoTo(TileIndex tile, DiagDirection dir, const Branch &branch, Arrival *next)
	{
		if (branch.length >= MAX_LENGTH) return false;
		/* Beyond the border of the map comes void on the other side. */
		next->tile = (tile + _chart.GetStep(dir)) & _map_tile_mask;
		next->tracks = _chart.GetTracksAhead(next->tile, dir);
		if (next->tracks == TRACK_BIT_NONE) return false;
		if (branch.depth == MAX_DEPTH && IsChoice(next->tracks)) {
			/* The first track that would be another change ends it. */
			if (FindFirstTrack(next->tracks) != branch.last_chosen) return false;
			next->tracks = TrackToTrackBits(branch.last_chosen);
		}
		next->dir = dir;
		next->branch = branch;
		next->branch.length++;
		return true;
	}
	static bool IsChoice(TrackBits tracks) { return KillFirstBit(tracks) != TRACK_BIT_NONE; }

	/** Sails onto an aqueduct, and comes to its other end; false when that is too far. */
	static bool CrossAqueduct(TileIndex *tile, DiagDirection dir, Branch *branch)
	{
		if (!IsTileType(*tile, MP_TUNNELBRIDGE) || GetTunnelBridgeDirection(*tile) != dir) return true;
		const TileIndex end = GetOtherTunnelBridgeEnd(*tile);
		const unsigned length = branch->length + DistanceManhattan(*tile, end);
		if (length > MAX_LENGTH) return false;
		branch->length = static_cast<uint8_t>(length);
		*tile = end;
		return true;
	}

	/** Explores a tile where a branch has arrived, and what lies behind it. */
	void TPFModeShip(Arrival here)
	{
		while (true) {
			const int sea = this->CountOpenSea(here);
			if (sea > 0) {
				if (!_trail.IsCovered(here.tile, here.dir, here.branch)) this->CrossOpenSea(here, sea, false);
				return;
			}
			if (here.tile == this->destination) {
				this->Note(here.branch.length);
				return;
			}
			const Offset offset = this->GetOffset(here.tile);
			if (here.tile != this->skip_tile) this->Note(GetScore(offset));
			if (GetBestScore(offset, here.branch.length) > this->worst_useful) return;
			if (IsChoice(here.tracks)) {
				if (!_trail.IsCovered(here.tile, here.dir, here.branch)) this->TryAll(here, offset);
				return;
			}
			const DiagDirection dir = TrackdirToExitdir(TrackEnterdirToTrackdir(FindFirstTrack(here.tracks), here.dir));
			if (!CrossAqueduct(&here.tile, dir, &here.branch) || !GoTo(here.tile, dir, here.branch, &here)) return;
		}
	}

	/** Follows the tracks of a tile, the most promising first; of equals, one that goes on as before. */
	void TryAll(const Arrival &here, Offset offset)
	{
		struct Way {
			Score promise; ///< no tile behind is better
			Arrival next;
		};
		constexpr int MAX_WAYS = 3;
		const auto is_better = [](const Way &a, const Way &b) {
			return a.promise != b.promise ? a.promise < b.promise : a.next.branch.depth < b.next.branch.depth;
		};
		Way ways[MAX_WAYS];
		int count = 0;
		for (TrackBits tracks = here.tracks; tracks != TRACK_BIT_NONE;) {
			const Track track = RemoveFirstTrack(&tracks);
			const DiagDirection dir = TrackdirToExitdir(TrackEnterdirToTrackdir(track, here.dir));
			Branch branch = here.branch;
			if (track != branch.last_chosen) {
				branch.depth++;
				branch.last_chosen = track;
			}
			Way way;
			if (!GoTo(here.tile, dir, branch, &way.next)) continue;
			const TileIndexDiffC step = _tileoffs_by_diagdir[dir];
			way.promise = GetBestScore({offset.x + step.x, offset.y + step.y}, way.next.branch.length);
			int place = count++;
			for (; place > 0 && is_better(way, ways[place - 1]); place--) ways[place] = ways[place - 1];
			ways[place] = way;
		}
		for (int i = 0; i < count; i++) {
			if (ways[i].promise <= this->worst_useful) this->TPFModeShip(ways[i].next);
		}
	}

	/** How far a branch could go straight on over the open sea. */
	static int CountOpenSea(const Arrival &here)
	{
		return _chart.CountOpenSea(here.tile, here.dir, MAX_LENGTH + 1 - here.branch.length);
	}

	/** Notes the best tile of a straight line; true when the destination is on it. */
	bool NoteLine(const Arrival &here, Offset offset, TileIndexDiffC step, int count)
	{
		const auto get_score = [&](int i) { return GetScore({offset.x + i * step.x, offset.y + i * step.y}); };
		const int nearest = Clamp(-(offset.x * step.x + offset.y * step.y), 0, count - 1);
		const Score score = get_score(nearest);
		if (score == MAX_LENGTH) {
			this->Note(here.branch.length + nearest);
			return true;
		}
		if (score > this->worst_useful) return false;
		if (here.tile + nearest * _chart.GetStep(here.dir) != this->skip_tile) {
			this->Note(score);
		} else {
			if (nearest > 0) this->Note(get_score(nearest - 1));
			if (nearest + 1 < count) this->Note(get_score(nearest + 1));
		}
		return false;
	}

	/**
	 * Goes straight on over some tiles of open sea, and from them to both sides. `is_beside_other`: a branch like this
	 * one has gone the same way from the tile beside, and turned here, too; it has seen all that lies over the sea.
	 */
	void CrossOpenSea(const Arrival &here, int count, bool is_beside_other)
	{
		const Offset offset = this->GetOffset(here.tile);
		const TileIndexDiffC step = _tileoffs_by_diagdir[here.dir];
		if (this->NoteLine(here, offset, step, count)) return;

		Branch straight = here.branch;
		if (straight.last_chosen != DiagDirToDiagTrack(here.dir)) {
			straight.depth++;
			straight.last_chosen = DiagDirToDiagTrack(here.dir);
		}
		Branch last = straight;
		last.length = static_cast<uint8_t>(last.length + count - 1);
		Arrival end;
		if (GoTo(here.tile + (count - 1) * _chart.GetStep(here.dir), here.dir, last, &end)) {
			const Offset behind = {offset.x + count * step.x, offset.y + count * step.y};
			if (GetBestScore(behind, end.branch.length) <= this->worst_useful) this->TPFModeShip(end);
		}

		/* A bend takes two changes of track, the second one on the tile beside. */
		const int first_bend = here.branch.depth < MAX_DEPTH - 1 ? 0 : 1;
		const int end_of_bends = straight.depth < MAX_DEPTH - 1 ? count : 1;
		if (first_bend >= end_of_bends) return;
		const DiagDirection right = ChangeDiagDir(here.dir, 1);
		const TileIndexDiffC aside = _tileoffs_by_diagdir[right];
		const bool is_right_nearer = offset.x * aside.x + offset.y * aside.y <= 0;
		const DiagDirection nearer = is_right_nearer ? right : ReverseDiagDir(right);
		for (const DiagDirection side : {nearer, ReverseDiagDir(nearer)}) {
			this->TurnAside(here, straight.depth, side, first_bend, end_of_bends, is_beside_other);
		}
	}

	/** Turns to one side from tiles of a line over the open sea. */
	void TurnAside(const Arrival &line, int depth, DiagDirection side, int first, int end, bool is_beside_other)
	{
		const Offset offset = this->GetOffset(line.tile + _chart.GetStep(side));
		const TileIndexDiffC step = _tileoffs_by_diagdir[line.dir];
		Branch branch = line.branch;
		branch.last_chosen = GetCurve(line.dir, side);
		bool is_beside_sea = false; // the last bend led there
		for (int i = first; i < end; i++) {
			branch.depth = static_cast<uint8_t>((i == 0 ? line.branch.depth : depth) + 1);
			branch.length = static_cast<uint8_t>(line.branch.length + i);
			const Score promise = GetBestScore({offset.x + i * step.x, offset.y + i * step.y}, branch.length + 1);
			if (promise > this->worst_useful) return; // nor is the next one better
			Arrival there;
			const bool leads_on = GoTo(line.tile + i * _chart.GetStep(line.dir), side, branch, &there);
			const int sea = leads_on ? CountOpenSea(there) : 0;
			if (sea > 0) {
				if (i > 0 || !is_beside_other) this->CrossOpenSea(there, sea, is_beside_sea);
			} else if (leads_on) {
				this->TPFModeShip(there);
			}
			is_beside_sea = sea > 0;
		}
	}

	TileIndex destination;
	int destination_x;
	int destination_y;
	TileIndex skip_tile; ///< its distance doesn't count; 0 for none
	Score worst_useful;
	Score best = NOTHING_FOUND;
};

/** Answers of earlier searches: ships come the same way again. They hold until tracks change on the water around. */
class Logbook {
public:
	/** A ship is about to ask. Larger maps have more pages. */
	void Open()
	{
		constexpr unsigned MOST_BITS = 16;
		if (!this->pages.empty()) return;
		this->size_bits = std::min(MapLogX() + MapLogY() - 5, MOST_BITS);
		this->pages.resize(size_t{1} << this->size_bits);
	}
	void Clear() { this->pages = {}; }

	/** The score of leaving a tile in a direction, as TrackPathFinder finds it. */
	Score Search(TileIndex destination, TileIndex skip_tile, Score worst_useful, TileIndex tile, DiagDirection dir)
	{
		_chart.GetTracks(tile); // it tells only of changes where it has looked, and an aqueduct may begin here
		const Question question = {tile << 2 | dir, destination, skip_tile, _chart.GetVersion(tile, REACH)};
		Page &page = this->pages[question.GetPlace(this->size_bits)];
		if (page.latest.Answers(question, worst_useful)) return page.latest.score;
		if (page.latest.question != question) std::swap(page.latest, page.older);
		if (!page.latest.Answers(question, worst_useful)) {
			const Score score = TrackPathFinder(destination, skip_tile, worst_useful).Search(tile, dir);
			page.latest = {question, score, worst_useful};
		}
		return page.latest.score;
	}

private:
	static constexpr unsigned REACH = MAX_LENGTH + 3; ///< neighbours of the last tile count, and theirs
	struct Question {
		uint32_t way = UINT32_MAX; ///< tile and direction
		TileIndex destination;
		TileIndex skip_tile;
		uint32_t version;

		bool operator==(const Question &) const = default;
		uint32_t GetPlace(unsigned bits) const
		{
			return GetPlaceInTable(this->way ^ this->destination * 0x85EB'CA6B ^ this->skip_tile * 0xC2B2'AE35, bits);
		}
	};
	struct Entry {
		Question question;
		Score score;
		Score worst_useful; ///< up to here the score is exact

		bool Answers(const Question &asked, Score worst) const
		{
			return this->question == asked && std::min(this->score, worst) <= this->worst_useful;
		}
	};
	/** Questions that share a place: the one that was asked last, and one before it. */
	struct Page {
		Entry latest;
		Entry older;
	};
	std::vector<Page> pages;
	unsigned size_bits = 0;
};
Logbook _logbook;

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
		const Score score = _logbook.Search(v->dest_tile, 0, best.score, tile, exit);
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
	return onto_aqueduct || _chart.GetTracksAhead(TileAddByDiagDir(tile, dir), dir) != TRACK_BIT_NONE;
}

/** Whether a ship comes nearer than some distance, by more than the trouble of turning, when it turns back. */
bool IsBetterBehind(const Ship *v, TileIndex tile, DiagDirection enterdir, int distance)
{
	constexpr int TROUBLE = 1;
	const int worst_useful = distance - TROUBLE - 1;
	if (worst_useful < 0) return false;

	const DiagDirection back = ReverseDiagDir(enterdir);
	const TileIndex own_tile = TileAddByDiagDir(tile, back);
	const TrackBits own_track = _chart.GetTracksAhead(own_tile, back) & v->ship_state;
	if (own_track == TRACK_BIT_NONE) return false;
	const DiagDirection exit = TrackdirToExitdir(TrackEnterdirToTrackdir(FindFirstTrack(own_track), back));
	/* Out of a dead end there is only the way ahead. */
	if (own_tile != v->dest_tile && !LeadsOn(own_tile, exit)) return false;
	const Score score = _logbook.Search(v->dest_tile, tile, MAX_LENGTH + worst_useful, own_tile, exit);
	return GetBirdDistance(score) <= worst_useful;
}

} // namespace

void OPFShipForgetWays() { _logbook.Clear(); }

Track OPFShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks)
{
	_chart.Open();
	_logbook.Open();
	const ChosenTrack ahead = FindShipTrack(v, tile, enterdir, tracks);
	return IsBetterBehind(v, tile, enterdir, GetBirdDistance(ahead.score)) ? INVALID_TRACK : ahead.track;
}
