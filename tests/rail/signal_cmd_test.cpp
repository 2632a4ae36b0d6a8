/*
 * Places signals by click and by line, and checks sides, types, prices and the ways they close. A
 * click on an existing signal changes it, so the result depends on what earlier clicks left, and
 * the tests walk through these states in order. Lines start from the signal on their first tile
 * and follow the track from there. Track, tunnels and crossings are written directly to the map,
 * so just the signal commands cost money.
 */
#include "catalogue/texts/error.h"
#include "catalogue/texts/land.h"
#include "map/tunnel_map.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "support/land_world.h"

namespace {

class Signals : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		Lay(tile, TRACK_BIT_X);
	}

	void Lay(TileIndex t, TrackBits tracks) const { MakeRailNormal(t, this->company->index, tracks, RAILTYPE_RAIL); }
	CommandCost Build(const SignalToBuild &signal) const { return Do(CMD_BUILD_SINGLE_SIGNAL, tile, signal); }
	/** The trackdirs of the tile that a red signal closes. */
	TrackdirBits Red() const
	{
		// The status may mark trackdirs red that the tile doesn't have, so they are cut down to
		// the present ones.
		const TrackStatus status = GetTileTrackStatus(tile, TRANSPORT_RAIL, 0);
		return TrackStatusToRedSignals(status) & TrackStatusToTrackdirBits(status);
	}

	const TileIndex tile = TileXY(20, 20);
};

TEST_F(Signals, TurnWhenTheyAreClicked)
{
	EXPECT_EQ(Build({.track = TRACK_X}).GetCost(), _price[BPR_SIGNAL_BUILD]);
	EXPECT_EQ(GetSignalStates(tile), 0b1111);
	// Each round checks the sides and then clicks: both, one, the other, both again. The fourth
	// click leads to 0b1000, which is what the click with keep finds and leaves alone.
	for (uint8_t sides : {0b1100, 0b1000, 0b0100, 0b1100}) {
		EXPECT_EQ(GetPresentSignals(tile), sides);
		EXPECT_EQ(Build({.track = TRACK_X}).GetCost(), 0);
	}
	EXPECT_EQ(Build({.track = TRACK_X, .keep = true}).GetCost(), 0);
	EXPECT_EQ(GetPresentSignals(tile), 0b1000);
	// A block signal on one side closes the track for trains that come from the other.
	EXPECT_EQ(Red(), TrackdirToTrackdirBits(TRACKDIR_X_SW)) << "nobody passes it from behind";

	EXPECT_EQ(Do(CMD_REMOVE_SINGLE_SIGNAL, tile, SignalToRemove{TRACK_X}).GetCost(), _price[BPR_SIGNAL_CLEAR]);
	EXPECT_FALSE(HasSignals(tile));
	EXPECT_EQ(GetSignalStates(tile), 0);
	EXPECT_TRUE(Do(CMD_REMOVE_SINGLE_SIGNAL, tile, SignalToRemove{TRACK_X}).Failed());

	EXPECT_TRUE(Build({.track = TRACK_X, .type = SIGTYPE_PBS}).Succeeded());
	// Path signals start on one side and just swap it, without a state for both.
	for (uint8_t sides : {0b1000, 0b0100, 0b1000}) {
		EXPECT_EQ(GetPresentSignals(tile), sides);
		Build({.track = TRACK_X});
	}
	// The way is reserved before the last click, which turns the signal to 0b1000 once more.
	SetTrackReservation(tile, TRACK_BIT_X);
	Build({.track = TRACK_X});
	EXPECT_EQ(Red(), TRACKDIR_BIT_NONE) << "the way is reserved, and path signals can be passed from behind";
}

TEST_F(Signals, ChangeTypeAndVariant)
{
	const Money new_signal = _price[BPR_SIGNAL_BUILD] + _price[BPR_SIGNAL_CLEAR];
	EXPECT_TRUE(Build({.track = TRACK_X, .convert = true}).Failed()) << "there is nothing to convert";
	Build({.track = TRACK_X});
	// The cycle runs from entry to combo. A normal signal lies outside and enters at its start,
	// and combo wraps round to entry. Changing the type is free.
	for (SignalType next : {SIGTYPE_ENTRY, SIGTYPE_EXIT, SIGTYPE_COMBO, SIGTYPE_ENTRY}) {
		const SignalToBuild cycle{
			.track = TRACK_X, .control = true, .cycle_first = SIGTYPE_ENTRY, .cycle_last = SIGTYPE_COMBO};
		EXPECT_EQ(Build(cycle).GetCost(), 0);
		EXPECT_EQ(GetSignalType(tile, TRACK_X), next);
	}
	// Another variant means a new signal, so the old one is cleared and a new one is paid for.
	// With control, converting switches to the other variant, here back to electric.
	EXPECT_EQ(Build({.track = TRACK_X, .semaphore = true, .convert = true}).GetCost(), new_signal);
	EXPECT_EQ(Build({.track = TRACK_X, .control = true, .convert = true}).GetCost(), new_signal);
	EXPECT_EQ(GetSignalVariant(tile, TRACK_X), SIG_ELECTRIC);
	EXPECT_EQ(Build({.track = TRACK_X, .type = SIGTYPE_PBS_ONEWAY, .convert = true}).GetCost(), 0);
	// A one-way signal can't keep both sides, so the conversion leaves one.
	EXPECT_EQ(GetPresentSignals(tile), 0b1000);

	static constexpr struct {
		SignalType first, second;
		StringID text;
	} NAMES[] = {{SIGTYPE_EXIT, SIGTYPE_EXIT, TXT_LAND_TILE_TRACK_EXIT},
		{SIGTYPE_PBS, SIGTYPE_NORMAL, TXT_LAND_TILE_TRACK_BLOCK_AND_PATH},
		{SIGTYPE_COMBO, SIGTYPE_PBS_ONEWAY, TXT_LAND_TILE_TRACK_COMBO_AND_ONE_WAY_PATH}};
	Lay(tile, TRACK_BIT_HORZ);
	for (const auto &name : NAMES) {
		// The sides are given outright: 8 is 0b1000 and 2 is 0b0010, so the two tracks use
		// separate bits. Later rounds put their types over the signals of the round before.
		Build({.track = TRACK_UPPER, .type = name.first, .places = 8});
		Build({.track = TRACK_LOWER, .type = name.second, .places = 2});
		TileDesc desc;
		GetTileDesc(tile, &desc);
		EXPECT_EQ(desc.text, name.text);
	}
	Lay(tile, TRACK_BIT_CROSS);
	// Tracks that cross make a switch, and signals can't stand there.
	EXPECT_EQ(Build({.track = TRACK_X}).GetErrorMessage(), TXT_ERROR_SIGNAL_ON_SWITCH);
}

TEST_F(Signals, StandAlongLines)
{
	for (int x = 1; x < 10; x++) Lay(tile + x, TRACK_BIT_X);
	Build({.track = TRACK_X, .type = SIGTYPE_PBS, .semaphore = true});
	const SignalLine line{.end = tile + 9, .track = TRACK_X, .density = 4};
	// Signals fall on tiles 0, 4 and 8. The first is there already, so two are paid for, but
	// removing the line later takes away three.
	EXPECT_EQ(Do(CMD_BUILD_SIGNAL_TRACK, tile, line).GetCost(), _price[BPR_SIGNAL_BUILD] * 2);
	for (int x = 0; x < 10; x++) EXPECT_EQ(HasSignals(tile + x), x % 4 == 0) << x;
	// The line names neither type nor variant. Sides, type and variant are copied from the signal
	// on the first tile.
	EXPECT_EQ(GetPresentSignals(tile + 8), GetPresentSignals(tile));
	EXPECT_EQ(GetSignalType(tile + 8, TRACK_X), SIGTYPE_PBS);
	EXPECT_EQ(GetSignalVariant(tile + 8, TRACK_X), SIG_SEMAPHORE);
	EXPECT_EQ(Do(CMD_REMOVE_SIGNAL_TRACK, tile, line).GetCost(), _price[BPR_SIGNAL_CLEAR] * 3);
	EXPECT_TRUE(Do(CMD_REMOVE_SIGNAL_TRACK, tile, line).Failed());
}

/** Round a curve, over a road, through a tunnel, up to a junction. */
TEST_F(Signals, FollowTheTrack)
{
	const Owner owner = this->company->index;
	MakeRoadCrossing(tile + 1, OWNER_TOWN, OWNER_NONE, owner, AXIS_Y, RAILTYPE_RAIL, ROADTYPES_ROAD, 0);
	MakeRailTunnel(tile + 2, owner, DIAGDIR_SW, RAILTYPE_RAIL);
	MakeRailTunnel(tile + 5, owner, DIAGDIR_NE, RAILTYPE_RAIL);
	Lay(tile + 6, TRACK_BIT_X);
	Lay(tile + 7, TRACK_BIT_RIGHT);
	// The right track takes trains that come along x out towards y + 1.
	const TileIndex behind_curve = tile + 7 + TileDiffXY(0, 1);
	Lay(behind_curve, TRACK_BIT_Y);
	const TileIndex junction = behind_curve + TileDiffXY(0, 1);
	Lay(junction, TRACK_BIT_CROSS);

	// The end is just the next tile and gives the direction. With autofill the line goes on past
	// it, as far as the track leads without a junction.
	const SignalLine line{.end = tile + 1, .track = TRACK_X, .autofill = true, .density = 1};
	// Three signals: on the first tile, behind the tunnel and behind the curve. The crossing, the
	// tunnel ends and the curve itself get none.
	EXPECT_EQ(Do(CMD_BUILD_SIGNAL_TRACK, tile, line).GetCost(), _price[BPR_SIGNAL_BUILD] * 3);
	EXPECT_TRUE(HasSignals(tile));
	EXPECT_TRUE(HasSignals(tile + 6));
	EXPECT_TRUE(HasSignals(behind_curve));
	EXPECT_FALSE(HasSignals(junction));
	// Removal follows the same way and so finds all three again.
	EXPECT_EQ(Do(CMD_REMOVE_SIGNAL_TRACK, tile, line).GetCost(), _price[BPR_SIGNAL_CLEAR] * 3);
}

} // namespace
