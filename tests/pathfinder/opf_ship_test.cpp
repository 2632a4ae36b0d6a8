/** The ships' own pathfinder against a plain one that visits everything it may. */
#include "pathfinder/ship/opf_ship.h"

#include <algorithm>
#include <climits>
#include <set>
#include <tuple>
#include <utility>
#include <vector>

#include "grid/tilearea_type.h"
#include "map/bridge_map.h"
#include "map/water_map.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/pathfinder.h"
#include "support/land_world.h"
#include "support/random_network.h"
#include "vehicle/ship/ship.h"

namespace {

// Waters lie in this corner of the map only, which makes it likelier that tile and destination
// have something to do with each other.
constexpr unsigned SIDE = 48;

// The tracks for ships on a tile that can be entered by moving in `dir`.
TrackBits GetTracks(TileIndex tile, DiagDirection dir)
{
	return TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_WATER, 0)) & DiagdirReachesTracks(dir);
}

DiagDirection GetExit(Track track, DiagDirection enter)
{
	return TrackdirToExitdir(TrackEnterdirToTrackdir(track, enter));
}

/** One track: the smallest distance, and the shortest way once the destination is reached. */
struct PlainSearch {
	TileIndex destination;
	// This tile does not count for the distance, unless it is the destination. 0 stands for none.
	TileIndex skip_tile;
	unsigned best_bird_dist = UINT_MAX;
	unsigned best_length = UINT_MAX;
	unsigned length = 0;
	unsigned depth = 0;
	Track last_chosen = INVALID_TRACK;
	// Stays 0 in a dead end, where no track follows on the first one.
	int tiles_entered = 0;

	void LookAt(TileIndex tile)
	{
		if (tile == this->destination) {
			// A distance of 0 marks the destination as reached; from then on lengths decide
			// between tracks.
			this->best_bird_dist = 0;
			this->best_length = std::min(this->best_length, this->length);
		} else if (tile != this->skip_tile) {
			this->best_bird_dist = std::min(this->best_bird_dist, DistanceMaxPlusManhattan(this->destination, tile));
		}
	}

	// Goes on from `tile` in `dir` and calls itself for each track it finds, so all ways within
	// the limits are tried. It may return with `length` already raised; the caller puts back
	// length, depth and last choice after each track.
	void Explore(TileIndex tile, DiagDirection dir)
	{
		if (IsTileType(tile, MP_TUNNELBRIDGE)) {
			// The ramp points the way the ship moves, so it crosses to the far end. With ramps 4
			// tiles apart the length grows by 4, and by 1 more for the tile behind. A ramp that
			// points against the ship has just been left, and one that lies across cannot be
			// passed.
			if (GetTunnelBridgeDirection(tile) == dir) {
				const TileIndex end = GetOtherTunnelBridgeEnd(tile);
				this->length += DistanceManhattan(tile, end);
				tile = end;
			} else if (GetTunnelBridgeDirection(tile) != ReverseDiagDir(dir)) {
				return;
			}
		}
		// The mask lets a step over the edge of the map come out on the other side and keeps the
		// index valid.
		tile = (tile + TileOffsByDiagDir(dir)) & _map_tile_mask;
		if (++this->length > 50) return;
		const TrackBits tracks = GetTracks(tile, dir);
		const auto before = std::tuple(this->length, this->depth, this->last_chosen);
		for (Track track = TRACK_X; track < TRACK_END; ++track) {
			if ((tracks & TrackToTrackBits(track)) == 0) continue;
			this->tiles_entered++;
			// Only a tile with several tracks offers a choice, and keeping to the track chosen
			// last costs nothing. So a ship may cross open water in a line for long, but takes at
			// most four new choices.
			if (CountBits(static_cast<uint8_t>(tracks)) > 1 && track != this->last_chosen) {
				if (++this->depth > 4) {
					// The fifth choice ends the search on this tile, also for the tracks that come
					// later in the order. Both pathfinders must agree on this, or the results
					// differ.
					std::tie(this->length, this->depth, this->last_chosen) = before;
					return;
				}
				this->last_chosen = track;
			}
			this->LookAt(tile);
			if (tile != this->destination) this->Explore(tile, GetExit(track, dir));
			std::tie(this->length, this->depth, this->last_chosen) = before;
		}
	}
};

// Searches from each of `tracks` on its own and returns the smallest distance, which is 0 if the
// destination is reached. It does not return the length.
unsigned FindTrackPlainly(
	const Ship *v, TileIndex tile, DiagDirection dir, TrackBits tracks, TileIndex skip_tile, Track *best_track)
{
	// For each track the direction modulo 4, in which both ways along it are alike: X has 1, since
	// north-east is 1 and south-west 5.
	constexpr unsigned HEADINGS[] = {1, 3, 2, 2, 0, 0};
	PlainSearch best{};
	*best_track = INVALID_TRACK;
	for (Track track = TRACK_X; track < TRACK_END; ++track) {
		if ((tracks & TrackToTrackBits(track)) == 0) continue;
		PlainSearch search{.destination = v->dest_tile, .skip_tile = skip_tile};
		search.LookAt(tile);
		search.Explore(tile, GetExit(track, dir));
		// Only the search behind the ship names a tile to skip, so only there a dead end counts as
		// no way.
		if (skip_tile != 0 && search.tiles_entered == 0 && tile != v->dest_tile) return UINT_MAX; // a dead end
		bool wins = *best_track == INVALID_TRACK;
		if (!wins) {
			const bool reached = search.best_bird_dist == 0;
			const unsigned now = reached ? search.best_length : search.best_bird_dist;
			// If the earlier track did not reach the destination, its length is still UINT_MAX,
			// and one that does reach it wins.
			const unsigned before = reached ? best.best_length : best.best_bird_dist;
			wins = now < before;
			if (now == before) {
				// Chance decides between equals. A track along the ship's heading gets 80 more and
				// so wins from 48 on instead of from 128. Numbers are drawn for ties only, and the
				// test compares how many were drawn.
				unsigned r = GB(Random(), 0, 8);
				if (HEADINGS[track] == v->direction % 4u) r += 80;
				if (HEADINGS[*best_track] == v->direction % 4u) r -= 80;
				wins = r > 127;
			}
		}
		if (!wins) continue;
		best = search;
		*best_track = track;
	}
	return best.best_bird_dist;
}

// Weighs the way behind the ship against the one ahead. INVALID_TRACK tells it to turn round.
Track ChoosePlainly(const Ship *v, TileIndex tile, DiagDirection dir, TrackBits tracks)
{
	const TileIndex own = TileAddByDiagDir(tile, ReverseDiagDir(dir));
	// Of the tracks that touch the side towards `tile`, only the one on which the ship lies.
	const TrackBits own_track = GetTracks(own, ReverseDiagDir(dir)) & v->ship_state;
	Track track = INVALID_TRACK;
	unsigned behind = UINT_MAX;
	if (own_track != 0) behind = FindTrackPlainly(v, own, ReverseDiagDir(dir), own_track, tile, &track);
	// Has to come second, for both searches write to `track` and the answer is the one ahead.
	const unsigned ahead = FindTrackPlainly(v, tile, dir, tracks, 0, &track);
	// The way behind must be better by more than 1: with 5 behind, the ship goes on at 6 ahead and
	// turns at 7. UINT_MAX is ruled out first, as adding 1 would make it 0.
	return behind != UINT_MAX && behind + 1 < ahead ? INVALID_TRACK : track;
}

/** Whether a search of all that the ship can get to finds a tile. */
bool CanReachPlainly(const Ship *v, TileIndex goal)
{
	std::set<TileIndex> seen = {v->tile};
	std::vector<TileIndex> open = {v->tile};
	while (!open.empty()) {
		const TileIndex tile = open.back();
		open.pop_back();
		// All trackdirs of the tile are tried, whichever way it was entered, so it is enough to
		// remember tiles.
		TrackdirBits ways = TrackStatusToTrackdirBits(GetTileTrackStatus(tile, TRANSPORT_WATER, 0));
		for (; ways != TRACKDIR_BIT_NONE; ways = KillFirstBit(ways)) {
			CFollowTrackWater step(v);
			const bool is_open = step.Follow(tile, FindFirstTrackdir(ways));
			if (is_open && seen.insert(step.new_tile).second) open.push_back(step.new_tile);
		}
	}
	return seen.contains(goal);
}

class SimpleShips : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		this->ship = Ship::Create();
		this->ship->owner = this->company->index;
	}

	TileIndex AnyTile() { return RandomTile(this->dice, SIDE); }

	/** One tile of `water` is land, and some aqueducts cross. */
	void DigWaters(int water)
	{
		// Clears the whole map but its far edges, so nothing is left of earlier waters or
		// aqueducts.
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			if (TileX(tile) == MapMaxX() || TileY(tile) == MapMaxY()) continue;
			DoClearSquare(tile);
			if (TileX(tile) < SIDE && TileY(tile) < SIDE && this->dice.Next(water) != 0) MakeCanal(tile, OWNER_NONE, 0);
		}
		for (unsigned y = 3; y < SIDE; y += 7) {
			// Heads have an x of 1 to 36 and the other end lies 1 to 9 tiles further, so 45 at
			// most, within the corner.
			const TileIndex head = TileXY(1 + this->dice.Next(SIDE - 12), y);
			MakeBridgeRamp(head, OWNER_NONE, 0, DIAGDIR_SW, TRANSPORT_WATER, RAILTYPE_RAIL);
			MakeBridgeRamp(head + 1 + this->dice.Next(9), OWNER_NONE, 0, DIAGDIR_NE, TRANSPORT_WATER, RAILTYPE_RAIL);
		}
		// The ships' pathfinder remembers what it found, so it must hear of the new waters before
		// it is asked.
		NotifyNewWaterways();
	}

	/** Another tile becomes land or water while ships are under way. */
	void ChangeATile()
	{
		const TileIndex tile = this->AnyTile();
		// Without one of its ramps an aqueduct would lead nowhere, so they stay.
		if (IsTileType(tile, MP_TUNNELBRIDGE)) return;
		if (IsTileType(tile, MP_WATER)) {
			DoClearSquare(tile);
		} else {
			MakeCanal(tile, OWNER_NONE, 0);
			NotifyWaterwayChange(tile);
		}
	}

	/** Asks both for a ship that comes to any tile from anywhere. */
	void ExpectSameChoice()
	{
		const TileIndex tile = this->AnyTile();
		const DiagDirection dir = static_cast<DiagDirection>(this->dice.Next(DIAGDIR_END));
		const TileIndex from = TileAddByDiagDir(tile, ReverseDiagDir(dir));
		// Beyond the first tile the unsigned index wraps to a huge number, which this catches as
		// well.
		if (from >= MapSize()) return;
		const TrackBits tracks = GetTracks(tile, dir);
		TrackBits own_tracks = GetTracks(from, ReverseDiagDir(dir));
		// Drops up to two of the lowest tracks but keeps one, so that ships also come on tracks
		// late in the order.
		for (unsigned skip = this->dice.Next(3); skip > 0 && KillFirstBit(own_tracks) != 0; skip--) {
			own_tracks = KillFirstBit(own_tracks);
		}
		if (tracks == TRACK_BIT_NONE || own_tracks == TRACK_BIT_NONE) return;

		const Track own_track = FindFirstTrack(own_tracks);
		this->ship->tile = from;
		this->ship->ship_state = TrackToTrackBits(own_track);
		this->ship->direction = TrackdirToDirection(TrackExitdirToTrackdir(own_track, dir));
		this->ship->dest_tile = this->AnyTile();

		// Both pathfinders start from the same state of the game's random numbers and must leave
		// the same behind, which shows that they drew equally often.
		const Randomizer before = _random;
		const Track expected = ChoosePlainly(this->ship, tile, dir, tracks);
		const Randomizer after = _random;
		// The second question is the same as the first and must not be answered differently from
		// memory.
		for (const char *time : {"first", "second"}) { // then it remembers
			SCOPED_TRACE(time);
			_random = before;
			EXPECT_EQ(OPFShipChooseTrack(this->ship, tile, dir, tracks), expected)
				<< from << " to " << tile << ", destination " << this->ship->dest_tile;
			EXPECT_TRUE(_random == after) << "other draws";
		}
		this->voyages++;
		if (expected == INVALID_TRACK) this->turns++;
	}

	// Kept apart from `_random`, so that making up voyages does not disturb the draws being
	// compared.
	Randomizer dice;
	Ship *ship = nullptr;
	int voyages = 0;
	int turns = 0;
};

TEST_F(SimpleShips, ChooseAsIfTheyLookedEverywhere)
{
	for (int seed : {66, 107}) {
		this->dice.SetSeed(seed);
		// From one tile of land in three to practically open water, where many ways are equally
		// long and chance decides often.
		for (int water : {3, 5, 12, 60, 100'000}) {
			for (int i = 0; i < 400 && !this->HasFailure(); i++) {
				if (i % 100 == 0) this->DigWaters(water);
				const Randomizer voyage = this->dice;
				this->ExpectSameChoice();
				this->ChangeATile();
				// Puts back the dice from before the voyage, so that the same one is drawn again,
				// and keeps the later state. Without going on from that state, the next round
				// would repeat this one.
				const Randomizer next = std::exchange(this->dice, voyage);
				this->ExpectSameChoice(); // the same voyage on other waters
				this->dice = next;
			}
		}
	}
	// Of 8000 questions, those without a track at either tile are dropped, so the count shows that
	// enough remain.
	EXPECT_GT(this->voyages, 3600);
	EXPECT_GT(this->turns, 300);
}

TEST_F(SimpleShips, KnowWhichWatersHangTogether)
{
	int reached = 0;
	for (int water : {2, 3, 4, 12}) {
		this->DigWaters(water);
		for (int i = 0; i < 300; i++) {
			this->ship->tile = this->AnyTile();
			const TileIndex goal = this->AnyTile();
			const bool expected = CanReachPlainly(this->ship, goal);
			ASSERT_EQ(CanShipReach(this->ship, goal), expected) << this->ship->tile << " to " << goal;
			reached += expected;
			if (i % 3 == 0) this->ChangeATile();
		}
	}
	// Of 1200 pairs, more than 300 must hang together and more than 300 must not, so that a
	// constant answer cannot pass.
	EXPECT_GT(reached, 300);
	EXPECT_LT(reached, 900);
}

TEST_F(SimpleShips, LeaveADeadEndEvenAwayFromTheirDestination)
{
	for (unsigned x = 10; x < 20; x++) MakeCanal(TileXY(x, 10), OWNER_NONE, 0);
	NotifyNewWaterways();
	this->ship->tile = TileXY(10, 10);
	this->ship->ship_state = TRACK_BIT_X;
	this->ship->direction = DIR_SW;
	this->ship->dest_tile = TileXY(2, 10);
	// The destination lies behind the ship, but there is only land at x = 9, so no tile is entered
	// that way and the ship goes on.
	EXPECT_EQ(OPFShipChooseTrack(this->ship, TileXY(11, 10), DIAGDIR_SW, TRACK_BIT_X), TRACK_X);

	this->ship->tile = TileXY(15, 10);
	// From x = 15 the canal leads back to x = 10, where the distance is 8 + 8 = 16. Ahead it is 28
	// at best, so the ship turns.
	EXPECT_EQ(OPFShipChooseTrack(this->ship, TileXY(16, 10), DIAGDIR_SW, TRACK_BIT_X), INVALID_TRACK);
}

// The second aqueduct starts on the same tile as the first, so what was remembered of the way
// ahead no longer holds and must be forgotten.
TEST_F(SimpleShips, HearOfAnotherAqueductAhead)
{
	const TileIndex head = TileXY(10, 20);
	const auto build = [head](int length) {
		MakeBridgeRamp(head, OWNER_NONE, 0, DIAGDIR_SW, TRANSPORT_WATER, RAILTYPE_RAIL);
		MakeBridgeRamp(head + length, OWNER_NONE, 0, DIAGDIR_NE, TRANSPORT_WATER, RAILTYPE_RAIL);
		for (TileIndex end : {head, head + length}) NotifyWaterwayChange(end);
	};
	/* Behind the aqueduct lies a lock. From the ship's tile another canal leads round to the destination. */
	const TileArea canals[] = {{TileXY(8, 20), 2, 5}, {TileXY(10, 24), 11, 1}, {TileXY(16, 20), 5, 4}};
	for (const TileArea &canal : canals) {
		for (TileIndex tile : canal) MakeCanal(tile, OWNER_NONE, 0);
	}
	// Takes up the gap between the far ramp at x = 14 and the canal at x = 16.
	MakeLockTile(head + 5, OWNER_NONE, LOCK_PART_UPPER, DIAGDIR_NE, WATER_CLASS_CANAL);
	NotifyNewWaterways();
	this->ship->tile = head - 1;
	this->ship->ship_state = TRACK_BIT_X;
	this->ship->direction = DIR_SW;
	this->ship->dest_tile = TileXY(20, 22);

	build(4);
	EXPECT_EQ(OPFShipChooseTrack(this->ship, head, DIAGDIR_SW, TRACK_BIT_X), TRACK_X);
	for (TileIndex end : {head, head + 4}) DoClearSquare(end);
	// The far ramp is now at x = 12 with land behind it. The nearest tile ahead is the ramp at x =
	// 10, at a distance of 10 + 12 = 22, and the canal behind the ship comes nearer.
	build(2);
	EXPECT_EQ(OPFShipChooseTrack(this->ship, head, DIAGDIR_SW, TRACK_BIT_X), INVALID_TRACK) << "it ends before land";
}

} // namespace
