/*
 * Builds and removes rail stations through the player's commands and looks at what they leave on
 * the map. The cases cover which station new platforms join, how far one may spread, uniform
 * blocks, old tracks, waiting trains and signals. Build and Remove carry out their commands at
 * once, so the steps of a test build on each other and can't change places. Station numbers are
 * compared directly and depend on the order in which the stations were founded.
 */
#include "catalogue/texts/error.h"
#include "company/company_func.h"
#include "rail/pbs.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "station/station.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "support/industry_world.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"

namespace {

class RailStations : public IndustryWorld {
protected:
	void SetUp() override
	{
		// The world must exist before the rival joins it, and the rival before the loop, which
		// gives both companies rail and money.
		IndustryWorld::SetUp();
		this->rival = DoStartupNewCompany(false);
		for (Company *c : Company::Iterate()) {
			c->rail_types = 1 << RAILTYPE_RAIL;
			c->money = 100'000'000;
		}
	}

	/** Builds platforms along x; returns why not, or 0. */
	static StringID Build(TileIndex tile, StationToJoin join = {}, uint8_t platforms = 1, uint8_t length = 3)
	{
		const RailStationToBuild station = {.platforms = platforms, .length = length, .join = join};
		const CommandCost cost = DoCommand(tile, station, DCF_EXECUTE | DCF_NO_STRUCTURES, CMD_BUILD_RAIL_STATION);
		// A refusal without a text comes back as INVALID_STRING_ID, so it can't be taken for the 0
		// of success.
		return cost.Succeeded() ? 0 : cost.GetErrorMessage();
	}
	static CommandCost Remove(TileIndex tile, TileIndex end = 0, bool keep_rail = false)
	{
		return Do(CMD_REMOVE_FROM_RAIL_STATION, tile, PlatformsToRemove{end, keep_rail});
	}
	static StationID StationOf(TileIndex tile)
	{
		return IsTileType(tile, MP_STATION) ? GetStationIndex(tile) : INVALID_STATION;
	}

	Company *rival = nullptr;
};

TEST_F(RailStations, HaveRoofsOverPairsOfPlatforms)
{
	struct Case {
		unsigned platforms, length;
		std::vector<uint8_t> layout;
	};
	// The layout lists one platform after another. An odd platform stands alone with its 2 in the
	// middle, at index (length - 1) / 2, and the others form pairs of 4 and 6. With a length of 6
	// the ends of a pair stay 0.
	const Case cases[] = {
		{1, 1, {2}},
		{4, 1, {0, 2, 0, 0}},
		{1, 4, {0, 2, 0, 0}},
		{3, 3, {0, 2, 0, 4, 4, 4, 6, 6, 6}},
		{2, 6, {0, 4, 4, 4, 4, 0, 0, 6, 6, 6, 6, 0}},
	};
	for (const Case &c : cases) EXPECT_EQ(GetStationLayout(c.platforms, c.length, nullptr), c.layout);
}

TEST_F(RailStations, JoinWhatTheyAreToldTo)
{
	/* Two stations beside each other, at y = 20 and 21, and one further on. */
	const TileIndex first = TileXY(20, 20);
	EXPECT_EQ(Build(first), 0);
	EXPECT_EQ(Build(TileXY(20, 21), {.station = NEW_STATION, .adjacent = true}), 0);
	// Station 0 is named outright, so it grows by a platform that doesn't touch it.
	EXPECT_EQ(Build(TileXY(20, 24), {.station = 0}), 0);
	EXPECT_EQ(StationOf(first), 0);
	EXPECT_EQ(StationOf(TileXY(20, 21)), 1);
	EXPECT_EQ(StationOf(TileXY(22, 24)), 0);

	struct Case {
		TileIndex tile;
		StationToJoin join;
		StringID refusal;
	};
	// The cases that succeed really build, so the order counts. At (23, 20) both stations are near
	// and none is named, which is refused. At (32, 20) station 0 would reach from x = 20 to 34, or
	// 15 tiles. Station 7 doesn't exist, and that refusal has no text.
	const Case cases[] = {
		{TileXY(20, 22), {}, 0}, // only station 1 is near
		{TileXY(23, 20), {}, TXT_ERROR_ADJOINS_STATIONS},
		{TileXY(23, 20), {.station = 0, .adjacent = true}, 0},
		{TileXY(19, 21), {.station = 0, .adjacent = true}, TXT_ERROR_ADJOINS_STATION}, // over station 1
		{TileXY(32, 20), {.station = 0}, TXT_ERROR_STATION_TOO_SPREAD_OUT},
		{TileXY(40, 20), {.station = 7}, INVALID_STRING_ID},
	};
	for (const Case &c : cases) EXPECT_EQ(Build(c.tile, c.join), c.refusal) << c.tile;
	EXPECT_EQ(StationOf(TileXY(20, 22)), 1);

	const ActAs other(this->rival->index);
	EXPECT_EQ(Build(TileXY(19, 19)), TXT_ERROR_TOO_CLOSE_TO_STATION);
	EXPECT_EQ(Build(TileXY(19, 19), {.adjacent = true}), 0);
	// Without adjacent_stations the wish to stay apart is ignored, and the new platform joins the
	// station it touches.
	_settings_game.station.adjacent_stations = false;
	EXPECT_EQ(Build(TileXY(18, 18), {.adjacent = true}), 0);
	EXPECT_EQ(StationOf(TileXY(18, 18)), StationOf(TileXY(19, 19)));
}

TEST_F(RailStations, AreWholeBlocksWhenTheyMustBeUniform)
{
	_settings_game.station.nonuniform_stations = false;
	const TileIndex tile = TileXY(0, 0); // at the corner of the map
	EXPECT_EQ(Build(tile, {}, 1, 5), 0);
	EXPECT_EQ(Build(TileXY(0, 1), {}, 1, 4), TXT_ERROR_NONUNIFORM_STATION);
	// Two more platforms of the same length keep the block whole: 5 by 3. The next try would make
	// it 5 + 8 = 13 tiles long.
	EXPECT_EQ(Build(TileXY(0, 1), {}, 2, 5), 0);
	EXPECT_EQ(Build(TileXY(5, 0), {}, 3, 8), TXT_ERROR_STATION_TOO_SPREAD_OUT);

	const Station *st = Station::GetByTile(tile);
	EXPECT_EQ(st->train_area.tile, tile);
	EXPECT_EQ(st->train_area.w, 5);
	EXPECT_EQ(st->train_area.h, 3);
	EXPECT_EQ(Remove(tile).GetErrorMessage(), TXT_ERROR_NONUNIFORM_STATION);

	// A single platform tile can't go from a uniform station, but clearing takes all 15 tiles at
	// once.
	const CommandCost clearing = Do(CMD_LANDSCAPE_CLEAR, tile);
	EXPECT_EQ(clearing.GetCost(), _price[BPR_RAIL_STATION_CLEAR] * 15);
	EXPECT_TRUE(st->rect.IsEmpty());
	EXPECT_FALSE(st->IsInUse());
}

TEST_F(RailStations, AreFoundAgainNearby)
{
	const auto build_and_remove = [](TileIndex tile) {
		EXPECT_EQ(Build(tile, {}, 1, 1), 0);
		// The number must be read before the tile is removed, as the map doesn't know it
		// afterwards.
		const StationID station = StationOf(tile);
		EXPECT_TRUE(Remove(tile).Succeeded());
		return station;
	};
	const TileIndex tile = TileXY(20, 20);
	EXPECT_EQ(build_and_remove(tile), 0);
	EXPECT_EQ(build_and_remove(TileXY(24, 24)), 1); // 8 tiles away
	// This is 3 + 4 = 7 tiles from the first place, near enough to take station 0 again, while 8
	// were too far. The sign moves along. The rival gets a new station even on the old tile.
	EXPECT_EQ(build_and_remove(TileXY(17, 16)), 0);
	EXPECT_EQ(Station::Get(0)->sign_tile, TileXY(17, 16));

	const ActAs other(this->rival->index);
	EXPECT_EQ(build_and_remove(tile), 2);
}

TEST_F(RailStations, TakeTracksOverAndLeaveThem)
{
	const TileIndex tile = TileXY(20, 20);
	Do(CMD_BUILD_RAILROAD_TRACK, tile, TrackLine{tile + 4, TRACK_X});
	// A second direction of track on the fifth tile is what stops a platform of five; four tiles
	// of plain track are taken over.
	Do(CMD_BUILD_SINGLE_RAIL, tile + 4, TrackPiece{TRACK_Y});
	EXPECT_EQ(Build(tile, {}, 1, 5), TXT_ERROR_REMOVE_TRACK_FIRST);
	EXPECT_EQ(Build(tile, {}, 1, 4), 0);

	// The two ends can be given in either order. With keep_rail the track stays behind, and the
	// station shrinks to its last tile.
	EXPECT_TRUE(Remove(tile + 3, tile + 1, true).Succeeded());
	EXPECT_TRUE(IsRailStationTile(tile));
	for (int x = 1; x < 4; x++) EXPECT_TRUE(IsPlainRailTile(tile + x) && GetTrackBits(tile + x) == TRACK_BIT_X);
	EXPECT_EQ(Station::GetByTile(tile)->rect.Width(), 1);
}

TEST_F(RailStations, LeaveTrainsTheirPlatforms)
{
	const TileIndex tile = TileXY(20, 20);
	EXPECT_EQ(Build(tile, {}, 1, 5), 0);
	Train *v = Train::Create();
	v->owner = this->company->index;
	v->subtype = TS_FRONT | TS_ENGINE;
	v->tile = tile + 1;
	v->track_bits = TRACK_BIT_X;
	v->direction = DIR_SW;
	// Trains are found by their place in this hash, so it must be renewed whenever the tile is set
	// by hand.
	UpdateVehiclePosHash(v, 0, 0);
	SetRailStationPlatformReservation(tile, DIAGDIR_SW, true);

	const auto count_reserved = [=] {
		int reserved = 0;
		// A reservation may be asked only of station tiles, and the last tile is not one until the
		// platform has grown.
		for (int x = 0; x < 6; x++) reserved += IsRailStationTile(tile + x) && HasStationReservation(tile + x);
		return reserved;
	};
	EXPECT_EQ(Build(tile + 3, {}, 1, 3), 0); // anew, and a tile more
	EXPECT_EQ(count_reserved(), 6);
	// The tile under the train stays, and the command succeeds all the same because the others
	// went.
	EXPECT_TRUE(Remove(tile, tile + 5).Succeeded());
	EXPECT_EQ(count_reserved(), 1) << "the train stands there";
}

/** A signal guards the tracks that lead to all platforms, and the last of these closes the gap to a train. */
TEST_F(RailStations, JoinBlocksHoweverLargeTheyAre)
{
	constexpr int LENGTH = 6;
	_settings_game.station.station_spread = 30;
	const TileIndex signal = TileXY(9, 10);
	const TileIndex first = signal + 2;
	Train *const train = Train::Create();
	train->owner = this->company->index;
	train->track_bits = TRACK_BIT_X;
	for (uint8_t platforms = 1; platforms <= 30; platforms++) {
		const TileIndex last = first + TileDiffXY(0, platforms - 1);
		// The column behind the signal has crossing tracks and ties all rows together, so one
		// signal watches every platform.
		for (TileIndex tile : TileArea(signal, last + LENGTH)) {
			const TrackBits tracks = TileX(tile) == TileX(signal) + 1 ? TRACK_BIT_CROSS : TRACK_BIT_X;
			MakeRailNormal(tile, this->company->index, tracks, RAILTYPE_RAIL);
		}
		// In the last row this leaves a gap from x = 13 to 16, with the train behind it at x = 17.
		// The signal is green until the station fills the gap, and then the train belongs to its
		// block.
		for (TileIndex tile : TileArea(last + 2, last + LENGTH - 1)) MakeClear(tile, CLEAR_GRASS, 3);
		Do(CMD_BUILD_SINGLE_SIGNAL, signal, SignalToBuild{.track = TRACK_X});
		train->tile = last + LENGTH;
		UpdateVehiclePosHash(train, 0, 0);
		UpdateSignalsInBuffer();
		EXPECT_EQ(GetSignalStateByTrackdir(signal, TRACKDIR_X_SW), SIGNAL_STATE_GREEN);

		EXPECT_EQ(Build(first, {}, platforms, LENGTH), 0);
		UpdateSignalsInBuffer();
		EXPECT_EQ(GetSignalStateByTrackdir(signal, TRACKDIR_X_SW), SIGNAL_STATE_RED) << int{platforms} << " platforms";
		Remove(first, last + LENGTH - 1);
	}
}

TEST_F(RailStations, LoseToTheSeaOnlyWhatItReaches)
{
	const TileIndex tile = TileXY(20, 20);
	EXPECT_EQ(Build(tile), 0);
	const ActAs sea(OWNER_WATER);
	// The trial succeeds but must leave the platform standing.
	EXPECT_TRUE(Test(CMD_LANDSCAPE_CLEAR, tile).Succeeded());
	EXPECT_TRUE(IsRailStationTile(tile));
	EXPECT_TRUE(Do(CMD_LANDSCAPE_CLEAR, tile).Succeeded());
	EXPECT_FALSE(IsRailStationTile(tile));
	EXPECT_TRUE(IsRailStationTile(tile + 1));

	_settings_game.station.nonuniform_stations = false;
	// The sea reaches only this tile, but a station that must be uniform can't lose a part, so the
	// tile beside it goes too.
	EXPECT_TRUE(Do(CMD_LANDSCAPE_CLEAR, tile + 1).Succeeded());
	EXPECT_FALSE(IsRailStationTile(tile + 2));
}

} // namespace
