/*
 * Checks the track that ships choose at the next tile, for each pathfinder. On random canals the
 * choice is judged by its result: an exhaustive search prices the best way over all tracks ahead
 * and the best way over the chosen one, and the two may differ by a few percent at most, or by
 * more where nodes are merged. A second test uses a cross of canals, where the right answers can
 * be read from the map, also for destinations that no canal reaches.
 */
#include <limits>

#include "map/bridge_map.h"
#include "map/water_map.h"
#include "pathfinder/each_pathfinder.h"
#include "pathfinder/exhaustive_search.h"
#include "pathfinder/follow_track.h"
#include "support/land_world.h"
#include "support/random_network.h"
#include "vehicle/ship/ship.h"

namespace {

constexpr int UNREACHABLE = std::numeric_limits<int>::max();

class ShipsOfEachPathfinder : public OfEachPathfinder<LandWorld> {
protected:
	void SetUp() override
	{
		OfEachPathfinder::SetUp();
		this->dice.SetSeed(5);
		this->ship = Ship::Create();
		this->ship->owner = this->company->index;
	}

	/** Canals with islands, and an aqueduct over every row. */
	void DigWaters()
	{
		const Owner owner = this->company->index;
		for (unsigned y = 0; y < NETWORK_SIDE; y++) {
			for (unsigned x = 0; x < NETWORK_SIDE; x++) {
				DoClearSquare(TileXY(x, y));
				if (this->dice.Next(4) != 0) MakeCanal(TileXY(x, y), owner, 0);
			}
			// The first head is at most at NETWORK_SIDE - 7 and the other one to five tiles
			// further, so both stay inside the row. Ramps come after the canals because they
			// replace what is on their tiles.
			const TileIndex head = TileXY(this->dice.Next(NETWORK_SIDE - 6), y);
			MakeBridgeRamp(head, owner, 0, DIAGDIR_SW, TRANSPORT_WATER, RAILTYPE_RAIL);
			MakeBridgeRamp(head + 1 + this->dice.Next(5), owner, 0, DIAGDIR_NE, TRANSPORT_WATER, RAILTYPE_RAIL);
		}
	}

	TileIndex AnyTile() { return RandomTile(this->dice); }

	static int Price(const Place &from, const auto &step, const Place &to)
	{
		const int length =
			to.td == TRACKDIR_X_NE || to.td == TRACKDIR_X_SW || to.td == TRACKDIR_Y_SE || to.td == TRACKDIR_Y_NW ? 100
																												 : 71;
		// Only the fast pathfinder charges for the tiles of an aqueduct between its heads.
		const int bridge = GetParam() == VPF_NPF ? 0 : 100 * step.tiles_skipped;
		// Going straight on is free even along corner pieces, where the track changes from tile to
		// tile. A turn from a straight track into a corner costs 71 + 100 = 171.
		return length + (to.td == NextTrackdir(from.td) ? 0 : 100) + bridge;
	}

	/** What the way costs from the ship over some trackdirs of the tile ahead. */
	template <class Follower>
	int CostOver(const Follower &ahead, TrackdirBits trackdirs) const
	{
		const Place here{this->ship->tile, this->ship->GetVehicleTrackdir()};
		std::map<Place, int> starts;
		// The ship must enter the next tile anyway, so each allowed trackdir there is a start that
		// already carries the price of that first step. A track stands for two trackdirs, and the
		// mask keeps those that can be entered from here.
		for (uint8_t td : SetBits(ahead.new_trackdirs & trackdirs)) {
			const Place start{ahead.new_tile, static_cast<Trackdir>(td)};
			starts[start] = Price(here, ahead, start);
		}
		int best = UNREACHABLE;
		const auto price = [](const Place &from, const Follower &step, const Place &to) {
			return Price(from, step, to);
		};
		for (const auto &[place, cost] : FindAllCosts<Follower>(this->ship, starts, price)) {
			if (place.tile == this->ship->dest_tile) best = std::min(best, cost);
		}
		return best;
	}

	/** Sends the ship from anywhere to anywhere; its way costs at most `percent` more than the best one. */
	template <class Follower>
	void SailSomewhere(int percent)
	{
		const TileIndex tile = this->AnyTile();
		if (!IsWaterTile(tile)) return;
		const Track track = static_cast<Track>(this->dice.Next(TRACK_END));
		this->ship->tile = tile;
		this->ship->ship_state = TrackToTrackBits(track);
		// Bit 3 of a trackdir is the direction along its track, so this picks one of the two at
		// random.
		this->ship->direction = TrackdirToDirection(static_cast<Trackdir>(track | this->dice.Next(2) << 3));
		this->ship->dest_tile = this->AnyTile();
		if (tile == this->ship->dest_tile) return;

		Follower ahead(this->ship);
		// Skips ships that would cross an aqueduct in their first step.
		if (!ahead.Follow(tile, this->ship->GetVehicleTrackdir()) || ahead.tiles_skipped != 0) return;
		const TrackBits tracks = TrackdirBitsToTrackBits(ahead.new_trackdirs);
		const Track choice = ShipChooseTrack(this->ship, ahead.new_tile, ahead.exit_direction, tracks);
		ASSERT_NE(tracks & TrackToTrackBits(choice), TRACK_BIT_NONE);
		const int best = this->CostOver(ahead, TRACKDIR_BIT_MASK);
		if (best == UNREACHABLE || ahead.new_tile == this->ship->dest_tile) return;
		this->voyages++;
		// Needs 64 bits: if the chosen track leads nowhere, the cost is UNREACHABLE, and a hundred
		// times that overflows an int. The comparison then fails, as it must.
		const int64_t cost = this->CostOver(ahead, TrackToTrackdirBits(choice));
		EXPECT_LE(cost * 100, int64_t{best} * (100 + percent)) << tile << " to " << this->ship->dest_tile;
	}

	Randomizer dice;
	Ship *ship = nullptr;
	int voyages = 0;
};

TEST_P(ShipsOfEachPathfinder, TakeTheCheapestWay)
{
	auto &pf = _settings_game.pf;
	const int percent = GetParam() == VPF_NPF ? 2 : 0; // it counts 141 for two corners, which cost 140
	for (int i = 0; i < 120 && !this->HasFailure(); i++) {
		if (i % 20 == 0) this->DigWaters();
		pf.forbid_90_deg = false;
		pf.zodi.disable_node_optimization = true;
		this->SailSomewhere<CFollowTrackWater>(percent);
		pf.forbid_90_deg = true;
		this->SailSomewhere<CFollowTrackWaterNo90>(percent);
		// With merged nodes the result is only nearly the best, so a way of 1000 may become one of
		// 1200.
		pf.forbid_90_deg = pf.zodi.disable_node_optimization = false;
		this->SailSomewhere<CFollowTrackWater>(20); // the tracks to an edge count as one
	}
	EXPECT_GT(this->voyages, 90);
}

TEST_P(ShipsOfEachPathfinder, GoNearerWhenThereIsNoWay)
{
	// The canals cross at (15, 10). Their ends at (15, 5), (15, 14) and (19, 10) are the nearest
	// water to the first three destinations, so the ship has to turn towards those ends.
	for (unsigned x = 10; x < 20; x++) MakeCanal(TileXY(x, 10), this->company->index, 0);
	for (unsigned y = 5; y < 15; y++) MakeCanal(TileXY(15, y), this->company->index, 0);
	this->ship->tile = TileXY(14, 10);
	this->ship->ship_state = TRACK_BIT_X;
	this->ship->direction = DIR_SW;
	const auto choose = [this](TileIndex destination) {
		this->ship->dest_tile = destination;
		return ShipChooseTrack(this->ship, TileXY(15, 10), DIAGDIR_SW, TRACK_BIT_ALL);
	};
	EXPECT_EQ(choose(TileXY(15, 2)), TRACK_UPPER);
	EXPECT_EQ(choose(TileXY(15, 18)), TRACK_RIGHT);
	EXPECT_EQ(choose(TileXY(22, 10)), TRACK_X);
	const Track any_track = GetParam() == VPF_NPF ? TRACK_X : TRACK_RIGHT;
	EXPECT_EQ(choose(TileXY(15, 10)), any_track) << "it is there";

	this->ship->tile = TileXY(19, 10);
	this->ship->dest_tile = TileXY(15, 5);
	EXPECT_EQ(ShipChooseTrack(this->ship, TileXY(20, 10), DIAGDIR_SW, TRACK_BIT_X), INVALID_TRACK) << "land ahead";
}

INSTANTIATE_TEST_SUITE_P(, ShipsOfEachPathfinder, EACH_PATHFINDER);

} // namespace
