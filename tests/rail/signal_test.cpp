/*
 * Lays rail and signals straight into the map, stands trains on it, and checks which state the
 * signals show and a segment reports. Signals are brought up to date in two ways: Update works on
 * one segment at once and returns its state, while Queue puts the tracks of a tile into the signal
 * buffer, which UpdateSignalsInBuffer then works off. The laying and placing helpers queue
 * nothing, so a test has to do one or the other before it looks at a signal. The random tests end
 * their rounds with ExpectSignalsToAgreeWithBlocks.
 */
#include "rail/signal.h"

#include "grid/tilearea_type.h"
#include "map/tunnel_map.h"
#include "rail/block_recount.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "support/land_world.h"
#include "support/random_network.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"

namespace {

class SignalBlocks : public LandWorld {
protected:
	void Lay(TileIndex t, TrackBits tracks) const { MakeRailNormal(t, this->company->index, tracks, RAILTYPE_RAIL); }

	/** Signals stand on the x track, and face trains that go north-east (8), south-west (4), or both. */
	void LaySignal(TileIndex t, SignalType type, uint8_t places) const
	{
		// The rail has to come first, because it makes the tile anew. The signals start out red,
		// which the first check of ShowWhatTheyHold relies on.
		this->Lay(t, TRACK_BIT_X);
		SetHasSignals(t, true);
		SetPresentSignals(t, places);
		SetSignalType(t, TRACK_X, type);
	}

	static void Place(Train *v, TileIndex tile, Track track)
	{
		// The tile is set before the last call, which files the train under its place. A train
		// that is not filed again would be looked for where it was.
		v->tile = tile;
		v->track_bits = TrackToTrackBits(track);
		v->owner = GetTileOwner(tile);
		UpdateVehiclePosHash(v, 0, 0);
	}

	/** Whatever was or is on a tile has changed. */
	static void Queue(TileIndex tile)
	{
		const Owner owner = GetTileOwner(tile);
		// These are entered by their side and not by a track. INVALID_DIAGDIR stands for the
		// inside.
		if (IsRailDepotTile(tile) || IsTileType(tile, MP_TUNNELBRIDGE)) {
			AddSideToSignalBuffer(tile, INVALID_DIAGDIR, owner);
			return;
		}
		// A tile without rails has no track bits, so nothing is queued for it and callers may pass
		// any land.
		for (uint8_t track : SetBits(TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_RAIL, 0)))) {
			AddTrackToSignalBuffer(tile, static_cast<Track>(track), owner);
		}
	}

	SignalSegmentState Update(TileIndex t, DiagDirection side) const
	{
		// The side is the edge of the tile beyond which the segment lies. X grows towards the
		// south-west, so DIAGDIR_SW on a signal at (20, 20) means the block that begins at (21,
		// 20).
		return UpdateSignalsOnSegment(t, side, this->company->index);
	}
};

/** An entry signal before a fork, an exit signal on either branch, and trains behind those. */
TEST_F(SignalBlocks, ShowWhatTheyHold)
{
	// The entry is at (20, 20) and the fork at (21, 20). Straight on is the exit at (22, 20); the
	// right-hand track leaves the fork by its south-east edge, and the curve at (21, 21) leads on
	// to the exit at (22, 21).
	const TileIndex entry = TileXY(20, 20);
	const TileIndex fork = entry + 1;
	const TileIndex curve = fork + TileDiffXY(0, 1);
	const TileIndex exits[] = {fork + 1, curve + 1};
	this->LaySignal(entry, SIGTYPE_ENTRY, 4);
	this->Lay(fork, TRACK_BIT_X | TRACK_BIT_RIGHT);
	this->Lay(curve, TRACK_BIT_LEFT);
	for (TileIndex exit : exits) {
		this->LaySignal(exit, SIGTYPE_EXIT, 4);
		this->Lay(exit + 1, TRACK_BIT_X);
	}
	const auto is_green = [](TileIndex t) { return GetSignalStateByTrackdir(t, TRACKDIR_X_SW) == SIGNAL_STATE_GREEN; };

	EXPECT_EQ(this->Update(entry, DIAGDIR_SW), SIGSEG_FULL) << "both exits are still red";
	// Only the exits are updated here, yet the entry is green afterwards: an exit that changes its
	// state has the block before it looked at again.
	for (TileIndex exit : exits) EXPECT_EQ(this->Update(exit, DIAGDIR_SW), SIGSEG_FREE);
	EXPECT_TRUE(is_green(entry) && is_green(exits[0]) && is_green(exits[1]));

	Train *const first = Train::Create();
	Place(first, exits[0] + 1, TRACK_X);
	EXPECT_EQ(this->Update(exits[0], DIAGDIR_SW), SIGSEG_FULL);
	EXPECT_FALSE(is_green(exits[0]));
	EXPECT_TRUE(is_green(entry)) << "there is another way";

	Place(Train::Create(), exits[1] + 1, TRACK_X);
	// This starts from the track under the train instead of from a signal, and searches both ways
	// along it. With the second exit red too, the entry has no way left.
	EXPECT_EQ(SetSignalsOnBothDir(exits[1] + 1, TRACK_X, this->company->index), SIGSEG_FULL);
	EXPECT_FALSE(is_green(exits[1]) || is_green(entry));

	// The train keeps its tile, but one that is in a depot does not hold the block.
	first->track_bits = TRACK_BIT_DEPOT;
	EXPECT_EQ(this->Update(exits[0], DIAGDIR_SW), SIGSEG_FREE);
	// A one-way path signal cannot be passed from behind, so it leaves the block before it an
	// ordinary one. The entry is free because the first exit is green again.
	SetSignalType(exits[1], TRACK_X, SIGTYPE_PBS_ONEWAY);
	EXPECT_EQ(this->Update(entry, DIAGDIR_SW), SIGSEG_FREE);
	SetSignalType(exits[1], TRACK_X, SIGTYPE_PBS);
	EXPECT_EQ(this->Update(entry, DIAGDIR_SW), SIGSEG_PBS) << "trains may come from behind";
}

/** More signals and more ways to go on than any sensible station has. */
TEST_F(SignalBlocks, MayBeHuge)
{
	// The signals at x = 0 and x = 60 all face inwards and guard one block of 59 * 60 = 3540 tiles
	// with six tracks each. Updating a single one of the 120 has to set the others as well.
	constexpr unsigned SIDE = 60;
	for (unsigned y = 0; y < SIDE; y++) {
		for (unsigned x = 1; x < SIDE; x++) this->Lay(TileXY(x, y), TRACK_BIT_ALL);
		this->LaySignal(TileXY(0, y), SIGTYPE_NORMAL, 4);
		this->LaySignal(TileXY(SIDE, y), SIGTYPE_NORMAL, 8);
	}
	EXPECT_EQ(this->Update(TileXY(0, 0), DIAGDIR_SW), SIGSEG_FREE);
	ExpectSignalsToAgreeWithBlocks();
	Place(Train::Create(), TileXY(30, 30), TRACK_X);
	EXPECT_EQ(this->Update(TileXY(0, 0), DIAGDIR_SW), SIGSEG_FULL);
	ExpectSignalsToAgreeWithBlocks();
}

TEST_F(SignalBlocks, MayBeCircles)
{
	const TileIndex begin = TileXY(10, 10);
	const TileIndex opposite = begin + TileDiffXY(1, 1);
	this->Lay(begin, TRACK_BIT_LOWER);
	this->Lay(begin + TileDiffXY(1, 0), TRACK_BIT_RIGHT);
	this->Lay(opposite, TRACK_BIT_UPPER);
	this->Lay(begin + TileDiffXY(0, 1), TRACK_BIT_LEFT);
	// The four curves close into a ring without a signal, so the search has to stop where it meets
	// its own way. Either side of the first tile must give the same answer.
	for (DiagDirection side : {DIAGDIR_SE, DIAGDIR_SW}) EXPECT_EQ(this->Update(begin, side), SIGSEG_FREE);
	Place(Train::Create(), opposite, TRACK_UPPER);
	for (DiagDirection side : {DIAGDIR_SE, DIAGDIR_SW}) EXPECT_EQ(this->Update(begin, side), SIGSEG_FULL);
}

TEST_F(SignalBlocks, AgreeWithTheirSignalsInRandomNetworks)
{
	Randomizer dice;
	dice.SetSeed(5);
	// The second company gets one in eight of the tiles that are laid anew below, so that tracks
	// of different owners meet.
	const Owner owners[] = {this->company->index, DoStartupNewCompany(false)->index};
	const auto any_tile = [&dice] { return RandomTile(dice); };
	LayRandomNetwork(dice, owners[0]);
	std::vector<Train *> trains;
	for (int i = 0; i < 12; i++) trains.push_back(Train::Create());
	for (TileIndex tile = 0; tile < MapSize(); tile++) Queue(tile);
	UpdateSignalsInBuffer();
	ExpectSignalsToAgreeWithBlocks();

	for (int i = 0; i < 5000 && !this->HasFailure(); i++) {
		const TileIndex tile = any_tile();
		if (!IsPlainRailTile(tile)) continue;
		// The old tracks have to be queued before they are replaced, as nothing tells afterwards
		// which blocks they belonged to. New tracks are queued once more when they lie.
		Queue(tile);
		if (dice.Next(3) == 0) {
			Train *const v = trains[dice.Next(trains.size())];
			// The tile a train leaves must be queued while v->tile still names it. A train that
			// has not been placed yet has no track bits and leaves nothing behind.
			if (v->track_bits != TRACK_BIT_NONE) Queue(v->tile);
			Place(v, tile, FindFirstTrack(GetTrackBits(tile)));
		} else if (!HasVehicleOnPos(tile, [](Vehicle *) { return true; })) {
			LayRandomTracks(dice, tile, owners[dice.Next(8) == 0], SIGTYPE_NORMAL, SIGTYPE_PBS_ONEWAY);
			Queue(tile);
		}
		UpdateSignalsInBuffer();
		ExpectSignalsToAgreeWithBlocks();
	}
}

/** A train beyond the last of them. */
TEST_F(SignalBlocks, AreOneWhenTheSignalsBetweenAreGone)
{
	const TileIndex first = TileXY(10, 20);
	const TileIndex last = first + 30;
	// These are 31 signals, from x = 10 to x = 40, and a train at x = 41. At first only the last
	// signal has it in its block.
	for (TileIndex tile = first; tile <= last; tile++) this->LaySignal(tile, SIGTYPE_NORMAL, 4);
	this->Lay(last + 1, TRACK_BIT_X);
	Place(Train::Create(), last + 1, TRACK_X);
	for (TileIndex tile = first; tile <= last; tile++) Queue(tile);
	UpdateSignalsInBuffer();
	EXPECT_EQ(GetSignalStateByTrackdir(first, TRACKDIR_X_SW), SIGNAL_STATE_GREEN);

	// The test queues nothing here, so the command must do it. Without the 30 signals the block of
	// the first one reaches as far as the train.
	EXPECT_TRUE(Do(CMD_REMOVE_SIGNAL_TRACK, first + 1, SignalLine{.end = last, .track = TRACK_X}).Succeeded());
	UpdateSignalsInBuffer();
	EXPECT_FALSE(HasSignals(last));
	EXPECT_EQ(GetSignalStateByTrackdir(first, TRACKDIR_X_SW), SIGNAL_STATE_RED);
}

/** They change hundreds of tracks at once, most of them far from any signal or train. */
TEST_F(SignalBlocks, AgreeWithTheirSignalsAfterLargeCommands)
{
	constexpr unsigned SIDE = 40;
	const TileArea railway(TileXY(1, 1), SIDE, SIDE);
	Randomizer dice;
	dice.SetSeed(8);
	const auto any_tile = [&dice] { return RandomTile(dice, SIDE) + TileDiffXY(1, 1); };
	const auto lay_railway = [&] {
		constexpr TrackBits LINES[] = {TRACK_BIT_X, TRACK_BIT_Y, TRACK_BIT_CROSS, TRACK_BIT_HORZ, TRACK_BIT_ALL};
		for (TileIndex tile : railway) {
			// Rails remain where both x % 12 and y % 12 are 5 or more. This gives squares of 7 by
			// 7 tiles with strips of 5 between them, which the long commands can join or cut.
			const bool is_gap = TileX(tile) % 12 < 5 || TileY(tile) % 12 < 5;
			is_gap ? MakeClear(tile, CLEAR_GRASS, 3) : this->Lay(tile, LINES[dice.Next(std::size(LINES))]);
		}
		for (int i = 0; i < 30; i++) {
			LayRandomTracks(dice, any_tile(), this->company->index, SIGTYPE_NORMAL, SIGTYPE_COMBO);
		}
		for (TileIndex tile : railway) Queue(tile);
	};
	Train *const train = Train::Create();
	int done = 0;
	for (int i = 0; i < 300 && !this->HasFailure(); i++) {
		// New rails every ten rounds keep the clearing commands from using them up. The train may
		// be left on grass by this, but it is moved to a rail tile before the buffer is worked
		// off.
		if (i % 10 == 0) lay_railway();
		const TileIndex left = train->tile;
		TileIndex place = any_tile();
		while (!IsPlainRailTile(place)) place = any_tile();
		const Track stand = FindFirstTrack(GetTrackBits(place));
		train->direction = TrackdirToDirection(TrackToTrackdir(stand));
		Place(train, place, stand);
		for (TileIndex tile : {left, place}) Queue(tile);
		UpdateSignalsInBuffer();

		const TileIndex from = any_tile();
		const TileIndex to = any_tile();
		const Track track = static_cast<Track>(dice.Next(2));
		// Lines are straight, so the end takes one coordinate from each tile. From (5, 9) to (20,
		// 30) it is (20, 9) along x and (5, 30) along y.
		const TileIndex end = track == TRACK_X ? TileXY(TileX(to), TileY(from)) : TileXY(TileX(from), TileY(to));
		const SignalType type = static_cast<SignalType>(dice.Next(SIGTYPE_END));
		const SignalLine signals{.end = end, .track = track, .type = type, .autofill = i % 2 == 0};
		switch (dice.Next(5)) {
			case 0: done += Do(CMD_CLEAR_AREA, from, AreaToClear{to}).Succeeded(); break;
			case 1: done += Do(CMD_BUILD_RAILROAD_TRACK, from, TrackLine{end, track}).Succeeded(); break;
			case 2: done += Do(CMD_REMOVE_RAILROAD_TRACK, from, TrackLine{end, track}).Succeeded(); break;
			case 3: done += Do(CMD_REMOVE_SIGNAL_TRACK, from, signals).Succeeded(); break;
			default: done += Do(CMD_BUILD_SIGNAL_TRACK, from, signals).Succeeded(); break;
		}
		// No tile is queued by hand after the command: a piece of track it forgets to report shows
		// up in the comparison.
		UpdateSignalsInBuffer();
		ExpectSignalsToAgreeWithBlocks();
	}
	// Many commands are refused, which is fine, but a run in which hardly any succeeds would prove
	// nothing.
	EXPECT_GT(done, 50);
}

/**
 * A hundred tiles, on a map with so many other pieces of track. What an update costs must not depend on those:
 * valgrind --tool=callgrind --toggle-collect='UpdateSignalsOnSegment*' counts the instructions of all ten together.
 */
class LongBlock : public SignalBlocks, public testing::WithParamInterface<unsigned> {};

TEST_P(LongBlock, ShowsATrainAtItsEnd)
{
	constexpr unsigned LENGTH = 100;
	AllocateMap(256, 256);
	InitializeLandscape();
	const TileIndex others = TileXY(0, 50);
	// On a map 256 tiles wide, 20000 pieces fill the rows from 50 to 128. They never touch the
	// block in row 20.
	for (TileIndex tile = others; tile < others + GetParam(); tile++) this->Lay(tile, TRACK_BIT_X);
	const TileIndex entry = TileXY(20, 20);
	this->LaySignal(entry, SIGTYPE_NORMAL, 4);
	for (unsigned i = 1; i <= LENGTH; i++) this->Lay(entry + i, TRACK_BIT_X);

	Train *const v = Train::Create();
	for (int i = 0; i < 5; i++) {
		// The train is on the last tile of the block, so the search has to go the whole length to
		// find it.
		Place(v, entry + LENGTH, TRACK_X);
		EXPECT_EQ(this->Update(entry, DIAGDIR_SW), SIGSEG_FULL);
		// One tile further there is no track, so the same search finds nothing. Five rounds of
		// both make ten updates.
		Place(v, entry + LENGTH + 1, TRACK_X);
		EXPECT_EQ(this->Update(entry, DIAGDIR_SW), SIGSEG_FREE);
	}
}

INSTANTIATE_TEST_SUITE_P(OnAnyMap, LongBlock, testing::Values(0, 20'000));

} // namespace
