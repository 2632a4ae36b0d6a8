/** Trains share a single track for a year, also while it is rebuilt in front of them. */
#include <algorithm>
#include <cinttypes>
#include <cstdlib>
#include <set>

#include <gtest/gtest.h>

#include "base/date_func.h"
#include "catalogue/texts/news.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "grid/landscape.h"
#include "grid/track_func.h"
#include "gui/news/news_queue.h"
#include "map/bridge.h"
#include "map/bridge_map.h"
#include "map/tunnelbridge_map.h"
#include "rail/pbs.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "saveload/state_hash.h"
#include "settings/game_settings.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "support/busy/business.h"
#include "support/fresh_game.h"
#include "support/railway_game.h"
#include "support/run_program.h"
#include "vehicle/order.h"
#include "vehicle/order_cmd.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/** Pieces of track that are reserved for no train. */
int CountLostReservations()
{
	// Takes the pieces of each tile one by one and asks for the train that holds them. A piece may
	// stay reserved only as long as a train can be found for it.
	int lost = 0;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		// RemoveFirstTrack takes one bit out of this local value in each round, which is what ends
		// the loop. The map itself stays as it is.
		TrackBits reserved = GetReservedTrackbits(tile);
		while (reserved != TRACK_BIT_NONE) {
			if (GetTrainForReservation(tile, RemoveFirstTrack(&reserved)) == nullptr) lost++;
		}
	}
	return lost;
}

/** Parts on level tiles don't ask for their height again. */
void ExpectTrainsToBeOnTheirRails()
{
	// Looks at every part of every train, not only at the front engines. Parts in a tunnel or on a
	// bridge are left out, since the ground below or above says nothing about their height.
	for (const Train *t : Train::Iterate()) {
		if (t->track_bits == TRACK_BIT_WORMHOLE) continue;
		EXPECT_EQ(t->z_pos, GetSlopeZ(t->x_pos, t->y_pos)) << t->index << " at " << t->x_pos << ", " << t->y_pos;
	}
}

/** Lets trains run for some days, and finds those that delivered something. */
std::set<const Train *> FindDeliveries(const SingleTrackLine &line, int days)
{
	// Compares the profit of each train before and after every single day. A set, so that a train
	// with several deliveries counts once.
	std::set<const Train *> delivered;
	for (int day = 0; day < days; day++) {
		std::vector<Money> profits;
		// Taken anew each day and in the order of line.trains, so that index i means the same
		// train below. A fall on one day can't hide a rise on the next.
		for (const Train *t : line.trains) profits.push_back(t->profit_this_year);
		line.Run(DAY_TICKS);
		for (size_t i = 0; i < line.trains.size(); i++) {
			EXPECT_FALSE(line.trains[i]->IsCrashed()) << "train " << i;
			if (line.trains[i]->profit_this_year > profits[i]) delivered.insert(line.trains[i]);
		}
		// Has to come before the look at _pause_mode: it doesn't report parts that lie apart by
		// itself, but pauses the game with an error.
		CheckTrainsLengths();
		ExpectTrainsToBeOnTheirRails();
		EXPECT_EQ(_pause_mode, PM_UNPAUSED);
		EXPECT_EQ(CountLostReservations(), 0);
		// One failure would mostly bring others on the following days. The set is incomplete then,
		// but the test has failed anyway.
		if (testing::Test::HasFailure()) break;
	}
	return delivered;
}

// What differs between the runs of the test for a whole year.
struct LineCase {
	PathfinderChoice pathfinder;
	TrainAccelerationModel acceleration;
};

class SingleTrackLines : public testing::TestWithParam<LineCase> {};

TEST_P(SingleTrackLines, CarryTrainsBothWaysForAYear)
{
	// The result of the first call is dropped, as only its daily checks matter. In these last days
	// every train has to deliver once more, which finds a line that got stuck during the year.
	constexpr int LAST_DAYS = 31;
	SingleTrackLine line({.pathfinder = GetParam().pathfinder, .acceleration = GetParam().acceleration});
	FindDeliveries(line, DAYS_IN_YEAR - LAST_DAYS);
	EXPECT_EQ(FindDeliveries(line, LAST_DAYS).size(), line.trains.size());

	// Only this one of the four cases is compared with the other program.
	const LineCase of_release = {VPF_ZODI, TAM_REALISTIC};
	const bool is_same =
		GetParam().pathfinder == of_release.pathfinder && GetParam().acceleration == of_release.acceleration;
	// The release program has nothing to compare itself with.
	if (!is_same || std::string(PROGRAM) == RELEASE_PROGRAM) return;
	// The same number of ticks as both calls of FindDeliveries together. With fewer or more of
	// them the two hashes would belong to different moments.
	const ProgramRun release = RunShell(Quoted(RELEASE_TESTS) + " railway " + std::to_string(DAYS_IN_YEAR * DAY_TICKS));
	// The output is read as a hexadecimal number from its beginning. If there is none, strtoull
	// gives 0, and the comparison fails unless the hash is 0 as well.
	EXPECT_EQ(std::strtoull(release.output.c_str(), nullptr, 16), StateHash())
		<< "is the release build of the same sources?";
}

INSTANTIATE_TEST_SUITE_P(All, SingleTrackLines,
	testing::Values(LineCase{VPF_ZODI, TAM_ORIGINAL}, LineCase{VPF_ZODI, TAM_REALISTIC},
		LineCase{VPF_NPF, TAM_ORIGINAL}, LineCase{VPF_NPF, TAM_REALISTIC}));

/* Rebuilding. */

/** Takes something of the line away and puts it back some time later. */
class Rebuilder {
public:
	// The fixed seed gives the same row of choices on each run. The line is only pointed to and
	// has to outlive this object.
	explicit Rebuilder(SingleTrackLine *line) : line(line) { this->dice.SetSeed(5); }

	/** False when there was nothing on a tile, or a train in the way. */
	bool Rebuild(TileIndex tile)
	{
		// One time in four the rails are converted, whatever kind of tile it is. Otherwise the
		// tile decides, and where there are signals they are taken away while the track below them
		// stays.
		if (this->dice.Next(4) == 0) return this->ConvertThereAndBack(tile);
		if (IsTileType(tile, MP_TUNNELBRIDGE)) return this->RebuildHeads(tile);
		if (IsPlainRailTile(tile)) return HasSignals(tile) ? this->RebuildSignal(tile) : this->RebuildTrack(tile);
		if (IsRailDepotTile(tile)) return this->RebuildDepot(tile);
		return IsRailStationTile(tile) && this->RebuildPlatform(tile);
	}

private:
	/** Whoever has lost its way stops, or has found another one. */
	void CheckWaysAhead() const
	{
		// Trains that stand still or are in a depot need no reservation. One that moves must have
		// a way that ends at a safe place.
		for (const Train *t : this->line->trains) {
			const bool runs = t->speed > 0 && t->track_bits != TRACK_BIT_DEPOT;
			EXPECT_TRUE(!runs || FollowTrainReservation(t).safe) << "train " << t->index << " runs without a way";
		}
	}

	/** Trains come to the gap before it is closed, and one of them may be in the way. */
	void CloseGap(auto cmd, TileIndex tile, const auto &what)
	{
		// No tick has passed since the gap was made, so trains still have the speed they had
		// before. Their ways must have been put right by the command itself.
		this->CheckWaysAhead();
		// Each try waits for less than three days, so the gap stays open for a random time. The
		// first try comes after such a wait, too, never at once.
		for (int tries = 0; tries < 100 && !testing::Test::HasFailure(); tries++) {
			// Looks at what the command before it has left behind, be it the one that opened the
			// gap or a try that failed. The second count looks at what the trains did since.
			EXPECT_EQ(CountLostReservations(), 0);
			this->line->Run(this->dice.Next(3 * DAY_TICKS));
			EXPECT_EQ(CountLostReservations(), 0);
			if (Do(cmd, tile, what).Succeeded()) return;
		}
		// Also reached when something else has failed in the meantime, as that ends the loop too.
		ADD_FAILURE() << "the gap at tile " << tile << " can't be closed";
	}

	/** For a while, the trains can't use the rails. */
	bool ConvertThereAndBack(TileIndex tile)
	{
		// A refused conversion changes nothing, so there is no gap to close and the caller doesn't
		// count it. The company must have been given monorail before.
		if (Do(CMD_CONVERT_RAIL, tile, RailConversion{tile, RAILTYPE_MONORAIL}).Failed()) return false;
		this->CloseGap(CMD_CONVERT_RAIL, tile, RailConversion{tile, MAGLEV.rails});
		return true;
	}

	// Takes a whole bridge or tunnel away, starting from one of its ends, and builds it again from
	// the same end.
	bool RebuildHeads(TileIndex tile)
	{
		// All of this is read before clearing, because the tile knows nothing about the bridge
		// afterwards. The type is asked for on bridges only.
		const bool is_bridge = IsBridge(tile);
		const TileIndex end = GetOtherTunnelBridgeEnd(tile);
		const BridgeType type = is_bridge ? GetBridgeType(tile) : 0;
		if (Do(CMD_LANDSCAPE_CLEAR, tile).Failed()) return false;
		if (is_bridge) {
			const BridgeToBuild bridge = {.end = end, .type = type, .rail_type = MAGLEV.rails};
			this->CloseGap(CMD_BUILD_BRIDGE, tile, bridge);
		} else {
			// A tunnel needs no other end in its order, unlike a bridge: it comes out where the
			// slope on the far side is.
			this->CloseGap(CMD_BUILD_TUNNEL, tile, TunnelToBuild{.rail_type = MAGLEV.rails});
		}
		return true;
	}

	// Removes one piece of track, and not always the first of a tile that has two.
	bool RebuildTrack(TileIndex tile)
	{
		TrackBits tracks = GetTrackBits(tile);
		// Half of the time the first piece is skipped. With two pieces the second one is chosen
		// then; with a single one nothing is left, FindFirstTrack gives INVALID_TRACK, and the
		// tile is left alone.
		if (this->dice.Next(2) == 0) RemoveFirstTrack(&tracks);
		const TrackPiece piece = {FindFirstTrack(tracks), GetRailType(tile)};
		if (piece.track == INVALID_TRACK || Do(CMD_REMOVE_SINGLE_RAIL, tile, piece).Failed()) return false;
		this->CloseGap(CMD_BUILD_SINGLE_RAIL, tile, piece);
		return true;
	}

	// Type and places are noted first, since they can't be read from the tile once its signal is
	// gone.
	bool RebuildSignal(TileIndex tile)
	{
		const SignalToBuild signal = {.type = GetSignalType(tile, TRACK_X), .places = GetPresentSignals(tile)};
		if (Do(CMD_REMOVE_SINGLE_SIGNAL, tile, {}).Failed()) return false;
		this->CloseGap(CMD_BUILD_SINGLE_SIGNAL, tile, signal);
		return true;
	}

	// A train inside makes the clearing fail, and then the depot stays as it was. Rail type and
	// direction are noted first to build the same one again.
	bool RebuildDepot(TileIndex tile)
	{
		const TrainDepotToBuild depot = {GetRailType(tile), GetRailDepotDirection(tile)};
		if (Do(CMD_LANDSCAPE_CLEAR, tile).Failed()) return false;
		this->CloseGap(CMD_BUILD_TRAIN_DEPOT, tile, depot);
		return true;
	}

	// Half of the time the rail stays, and trains may cross the tile while it has no platform.
	// Otherwise there is a real gap in the line.
	bool RebuildPlatform(TileIndex tile)
	{
		const RailStationToBuild platform = {.rail_type = GetRailType(tile)};
		const PlatformsToRemove only_this = {.keep_rail = this->dice.Next(2) == 0};
		if (Do(CMD_REMOVE_FROM_RAIL_STATION, tile, only_this).Failed()) return false;
		this->CloseGap(CMD_BUILD_RAIL_STATION, tile, platform);
		return true;
	}

	// Not owned.
	SingleTrackLine *line;
	// Decides both what is rebuilt and how long the gaps stay open. One draw more or less changes
	// all that come after it.
	Randomizer dice;
};

// Rows 0 to 5 have track and row 6 has the depot, which makes 7 rows. The set is sorted, so its
// first element is the row nearest to the border, and that has to be 0.
TEST(TrainsOnTheirWay, TurnRoundAtTheBorderOfTheMap)
{
	constexpr unsigned COLUMN = 30;
	RailwayGame game(64, 64, OLD_RAILWAY);
	game.BuildDepot(TileXY(COLUMN, 6), DIAGDIR_NW);
	for (unsigned y = 0; y < 6; y++) game.BuildTrack(TileXY(COLUMN, y), TRACK_Y);
	const Train *const train = game.StartTrain(TileXY(COLUMN, 6), 1, {});
	std::set<unsigned> rows;
	for (int i = 0; i < 1000; i++) {
		game.Run(1);
		rows.insert(TileY(train->tile));
	}
	EXPECT_EQ(rows.size(), 7U);
	EXPECT_EQ(*rows.begin(), 0U);
}

/** Wherever its parts are: on their way in or out, or inside. */
TEST(TrainsOnTheirWay, TurnRoundInTunnels)
{
	// A ridge across the whole map leaves slopes at columns 25 and 28. These become the ends of
	// the tunnel, so the line stops at 24 and goes on at 29.
	constexpr unsigned ROW = 31;
	RailwayGame game(64, 64, OLD_RAILWAY);
	for (unsigned x : {26, 27, 28}) {
		for (unsigned y = 0; y < MapSizeY(); y++) SetTileHeight(TileXY(x, y), 2);
	}
	game.BuildDepot(TileXY(38, ROW), DIAGDIR_NE);
	game.BuildLine(TileXY(12, ROW), TileXY(24, ROW));
	ASSERT_TRUE(Do(CMD_BUILD_TUNNEL, TileXY(25, ROW), TunnelToBuild{}).Succeeded());
	game.BuildLine(TileXY(29, ROW), TileXY(37, ROW));
	// A breakdown would hold up the train at a random place.
	_settings_game.difficulty.vehicle_breakdowns = 0;

	Train *const train = game.StartTrain(TileXY(38, ROW), 3, {});
	const auto go_on = [&](int steps) {
		// Counts from where the front is now, in either direction. A train that was stopped would
		// never get there, so that ends the wait as well, and the assertion in the loop below
		// reports it.
		const int begin = train->x_pos;
		while (std::abs(train->x_pos - begin) < steps && !train->IsStopped()) game.Run(1);
	};
	const auto turn = [train] {
		EXPECT_TRUE(Do(CMD_REVERSE_TRAIN_DIRECTION, 0, TrainToTurn{train->index}).Succeeded());
	};
	go_on(6 * TILE_SIZE);
	// Two steps on and one back gain about one step per round, so that the train turns round at
	// one place after another. It is done when its last part has reached column 23, beyond the
	// tunnel and the tile before it.
	while (TileX(train->Last()->tile) > 23 && !HasFailure()) {
		go_on(2);
		turn();
		go_on(1);
		turn();
		// Pauses the game when the parts don't fit together, which the next line finds.
		CheckTrainsLengths();
		ASSERT_EQ(_pause_mode, PM_UNPAUSED) << "at " << train->x_pos;
		ASSERT_FALSE(train->IsStopped()) << "at " << train->x_pos;
	}
}

/** An add-on may change their lengths while somebody acts, who goes on to do so. */
TEST(TrainsOnTheirWay, StopTheGameWhenTheirPartsLieApart)
{
	// After 500 ticks the train is out on the line. Making its front shorter by hand then gives a
	// length that no longer fits the distance to the next part.
	RailwayGame game(64, 64, OLD_RAILWAY);
	game.BuildDepot(TileXY(10, 31), DIAGDIR_SW);
	game.BuildLine(TileXY(11, 31), TileXY(35, 31));
	Train *const train = game.StartTrain(TileXY(10, 31), 1, {});
	game.Run(500);
	train->part_length--;
	// The game is paused in the middle of somebody's action, so the current company must be the
	// same afterwards.
	const Owner actor = _current_company;
	CheckTrainsLengths();
	EXPECT_EQ(_pause_mode, PM_PAUSED_ERROR);
	EXPECT_EQ(_current_company, actor);
}

/** A waypoint across several tracks is reached on any of them: the way behind it leads to the next order. */
TEST(TrainsOnTheirWay, PassWaypointsOnAnyTrack)
{
	// The line runs from column 11 to the station at 36, with a waypoint at 20 over rows 30 and
	// 31. At column 24 a switch leads to a dead end in row 32, so a train that looks for the wrong
	// goal leaves row 31.
	constexpr unsigned ROW = 31;
	const TileIndex switch_tile = TileXY(24, ROW);
	RailwayGame game(64, 64, OLD_RAILWAY);
	game.BuildDepot(TileXY(10, ROW), DIAGDIR_SW);
	game.BuildLine(TileXY(11, ROW), TileXY(35, ROW));
	game.BuildTrack(TileXY(20, ROW - 1), TRACK_X);
	game.BuildTrack(switch_tile, TRACK_RIGHT);
	game.BuildTrack(switch_tile + TileXY(0, 1), TRACK_Y);
	// Right behind the waypoint, so a new way begins here, where the train has just passed column
	// 20.
	game.BuildSignal(TileXY(21, ROW), TRACKDIR_X_SW, SIGTYPE_PBS_ONEWAY);
	const StationID station = game.BuildStation(TileXY(36, ROW), 1, 4);
	const WaypointToBuild waypoint{.height = 2};
	ASSERT_TRUE(Do(CMD_BUILD_RAIL_WAYPOINT, TileXY(20, ROW - 1), waypoint).Succeeded());

	const Train *const train = game.StartTrain(TileXY(10, ROW), 1, {});
	Order orders[2];
	orders[0].MakeGoToWaypoint(GetStationIndex(TileXY(20, ROW)));
	orders[1].MakeGoToStation(station);
	// The place grows with each order, which keeps the waypoint before the station.
	for (VehicleOrderID i = 0; i < std::size(orders); i++) {
		const OrderToInsert order = {.vehicle = train->index, .place = i, .order = orders[i].Pack()};
		ASSERT_TRUE(Do(CMD_INSERT_ORDER, 0, order).Succeeded());
	}
	// Looks after every tick, as a train could be lost for a moment and find its way again. If it
	// never arrives, the loop ends after 4000 ticks and the last expectation fails.
	for (int tick = 0; tick < 4000 && !train->current_order.IsType(OT_LOADING); tick++) {
		game.Run(1);
		ASSERT_EQ(train->rail_flags & TF_LOST, TF_NONE) << "at column " << TileX(train->tile);
		ASSERT_EQ(TileY(train->tile), ROW);
	}
	EXPECT_EQ(train->last_station, station);
}

// The switch at column 24 gives the train something to choose. Without orders, either way will do
// and nobody is warned. With an order for a station it can't reach, there is one warning, and no
// second one within 2000 ticks.
TEST(TrainsOnTheirWay, AreLostOnlyWhenTheyWantToGoSomewhere)
{
	constexpr unsigned ROW = 31;
	RailwayGame game(64, 64, OLD_RAILWAY);
	game.BuildDepot(TileXY(10, ROW), DIAGDIR_SW);
	game.BuildLine(TileXY(11, ROW), TileXY(35, ROW));
	game.BuildTrack(TileXY(24, ROW), TRACK_RIGHT);
	// The line ends at column 35, so no track leads across columns 36 to 39.
	const StationID beyond_reach = game.BuildStation(TileXY(40, ROW), 1, 4);
	const auto count_warnings = [] { return std::ranges::count(_news, TXT_NEWS_ADVICE_TRAIN_LOST, &NewsItem::string); };

	const Train *const train = game.StartTrain(TileXY(10, ROW), 1, {});
	game.Run(2000);
	EXPECT_EQ(count_warnings(), 0);
	Order order;
	order.MakeGoToStation(beyond_reach);
	ASSERT_TRUE(Do(CMD_INSERT_ORDER, 0, OrderToInsert{.vehicle = train->index, .order = order.Pack()}).Succeeded());
	game.Run(2000);
	EXPECT_EQ(count_warnings(), 1);
}

/** The track stays when its waypoint goes, and the way of a train in the door of its depot, too. */
TEST(TrainsOnTheirWay, KeepThemWhenWaypointsAreRemoved)
{
	// The way out of the depot at column 10 crosses the waypoint at 15 and ends at 20, before the
	// signal at 21. Removing the waypoint in its middle must not cut it short.
	constexpr unsigned ROW = 31;
	const TileIndex waypoint = TileXY(15, ROW);
	RailwayGame game(64, 64, OLD_RAILWAY);
	game.BuildDepot(TileXY(10, ROW), DIAGDIR_SW);
	game.BuildLine(TileXY(11, ROW), TileXY(35, ROW));
	game.BuildSignal(TileXY(21, ROW), TRACKDIR_X_SW, SIGTYPE_PBS);
	ASSERT_TRUE(Do(CMD_BUILD_RAIL_WAYPOINT, waypoint, WaypointToBuild{}).Succeeded());

	const Train *const train = game.StartTrain(TileXY(10, ROW), 1, {});
	// Ends at the first tick when the front is no longer wholly inside, which is when it has
	// reserved its way.
	for (int tick = 0; tick < 100 && train->track_bits == TRACK_BIT_DEPOT; tick++) game.Run(1);
	ASSERT_EQ(FollowTrainReservation(train).tile, TileXY(20, ROW));
	const PlatformsToRemove only_this = {.keep_rail = true};
	ASSERT_TRUE(Do(CMD_REMOVE_FROM_RAIL_WAYPOINT, waypoint, only_this).Succeeded());
	EXPECT_EQ(FollowTrainReservation(train).tile, TileXY(20, ROW));
}

/** One train is halfway into its depot, the next one comes to a signal behind it. */
TEST(TrainsOnTheirWay, KeepOnlyWhatTheyNeedWhenSignalsAreRemoved)
{
	// Two signals, at columns 20 and 27, stand between depots at 10 and 30. Each is removed once:
	// the first time the reservation below a train has to stay, the second time one that no longer
	// ends safely has to go.
	constexpr unsigned ROW = 31;
	const TileIndex signal = TileXY(20, ROW);
	const TileIndex last_signal = TileXY(27, ROW);
	RailwayGame game(64, 64, OLD_RAILWAY);
	game.BuildDepot(TileXY(10, ROW), DIAGDIR_SW);
	game.BuildLine(TileXY(11, ROW), TileXY(29, ROW));
	game.BuildDepot(TileXY(30, ROW), DIAGDIR_NE);
	game.BuildSignal(signal, TRACKDIR_X_SW, SIGTYPE_PBS);
	game.BuildSignal(last_signal, TRACKDIR_X_NE, SIGTYPE_PBS);

	Train *const first = game.StartTrain(TileXY(10, ROW), 5, {});
	// The column tells the far depot from the one at column 10, where the train begins with the
	// same track bits.
	const auto is_inside = [first] { return first->track_bits == TRACK_BIT_DEPOT && TileX(first->tile) == 30; };
	for (int tick = 0; tick < 4000 && !is_inside(); tick++) game.Run(1);
	// The front is inside at column 30 while the last wagon is still at 28, right behind the
	// signal. Its track must stay reserved, and the train needs no new way.
	ASSERT_EQ(first->Last()->tile, last_signal + 1);
	ASSERT_TRUE(Do(CMD_REMOVE_SINGLE_SIGNAL, last_signal, {}).Succeeded());
	EXPECT_NE(GetReservedTrackbits(last_signal + 1), TRACK_BIT_NONE);
	EXPECT_EQ(first->rail_flags & TF_STUCK, TF_NONE);

	// Stopped halfway in, the first train keeps the track before the depot occupied.
	ASSERT_TRUE(Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{first->index}).Succeeded());
	const Train *const second = game.StartTrain(TileXY(10, ROW), 1, {});
	// The second train is at column 15 now and its way ends at 19. Without the signal that is no
	// place to wait, and the track ahead is taken, so it gives its way back and is stuck.
	for (int tick = 0; tick < 2000 && second->tile != signal - 5; tick++) game.Run(1);
	ASSERT_EQ(FollowTrainReservation(second).tile, signal - 1);
	ASSERT_TRUE(Do(CMD_REMOVE_SINGLE_SIGNAL, signal, {}).Succeeded());
	EXPECT_NE(second->rail_flags & TF_STUCK, TF_NONE);
	EXPECT_EQ(GetReservedTrackbits(signal - 1), TRACK_BIT_NONE);
}

/** A train has come to the end of the track, and behind the gap another one stands at the platform. */
TEST(TrainsOnTheirWay, StopBeforePlatformsThatGrowTowardsThem)
{
	// Tried twice: once the first tile of the platform is converted and back, once it is removed
	// and built again.
	constexpr unsigned ROW = 31;
	const TileIndex gap = TileXY(30, ROW);
	for (const bool is_converted : {false, true}) {
		SCOPED_TRACE(is_converted);
		// Each round needs a new world, and it has to be there before the RailwayGame is made.
		StartAfresh();
		RailwayGame game(64, 64, OLD_RAILWAY);
		Company::Get(_current_company)->rail_types |= 1 << RAILTYPE_MONORAIL;
		game.BuildDepot(TileXY(10, ROW), DIAGDIR_SW);
		game.BuildLine(TileXY(11, ROW), TileXY(29, ROW));
		game.BuildSignal(TileXY(14, ROW), TRACKDIR_X_SW, SIGTYPE_PBS_ONEWAY);
		const StationID station = game.BuildStation(gap, 1, 4);

		const Train *const first = game.StartTrain(TileXY(10, ROW), 1, {station});
		for (int tick = 0; tick < 4000 && !first->current_order.IsType(OT_LOADING); tick++) game.Run(1);
		ASSERT_TRUE(first->current_order.IsType(OT_LOADING));
		// Stopped while loading, so that the first train still stands at the platform when the
		// second one comes.
		ASSERT_TRUE(Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{first->index}).Succeeded());

		const CommandCost opened = is_converted ? Do(CMD_CONVERT_RAIL, gap, RailConversion{gap, RAILTYPE_MONORAIL})
												: Do(CMD_REMOVE_FROM_RAIL_STATION, gap);
		ASSERT_TRUE(opened.Succeeded());
		const Train *const second = game.StartTrain(TileXY(10, ROW), 1, {station});
		for (int tick = 0; tick < 2000 && second->tile != gap - 1; tick++) game.Run(1);
		// The way ends at column 29, on the last tile before the gap.
		ASSERT_EQ(FollowTrainReservation(second).tile, gap - 1);
		const CommandCost closed = is_converted ? Do(CMD_CONVERT_RAIL, gap, RailConversion{gap})
												: Do(CMD_BUILD_RAIL_STATION, gap, RailStationToBuild{});
		ASSERT_TRUE(closed.Succeeded());
		// Time enough for the second train to drive on if it took the grown platform for its own.
		// The new tile has to be reserved for the train that stands at the platform.
		game.Run(1000);
		EXPECT_FALSE(first->IsCrashed());
		EXPECT_EQ(GetTrainForReservation(gap, TRACK_X), first);

		/* They stand nose to nose. When one turns round, the other must not take its way. */
		_settings_game.pf.path_backoff_interval = 1;
		// The first train wants to leave now, but the second one blocks the only way out until it
		// is turned round. From then on that track is reserved for the second train, and the first
		// must stay stuck although it tries again and again.
		ASSERT_TRUE(Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{first->index}).Succeeded());
		for (int tick = 0; tick < 4000 && (first->rail_flags & TF_STUCK) == 0; tick++) game.Run(1);
		ASSERT_TRUE(Do(CMD_REVERSE_TRAIN_DIRECTION, 0, TrainToTurn{second->index}).Succeeded());
		ASSERT_TRUE(FollowTrainReservation(second).safe);
		game.Run(20);
		EXPECT_NE(first->rail_flags & TF_STUCK, TF_NONE) << "it has no way of its own";
	}
}

/** The border between two companies was the end of the line for both, and only one of them had path signals. */
TEST(TrainsOnTheirWay, StopWhenTheirCompanyBuysTheTrackAhead)
{
	// Trains of two companies come towards each other, with tracks that meet between columns 29
	// and 30. The purchase comes after 400 to 975 ticks in steps of 25, so it finds them at 24
	// different moments.
	constexpr unsigned ROW = 31;
	const TileIndex border = TileXY(30, ROW);
	for (int begin = 400; begin < 1000; begin += 25) {
		SCOPED_TRACE(begin);
		StartAfresh();
		RailwayGame game(64, 64, OLD_RAILWAY);
		// Kept because _current_company changes below, to build the other half of the line and its
		// train in the name of the other company.
		const CompanyID buyer = _current_company;
		game.BuildDepot(TileXY(10, ROW), DIAGDIR_SW);
		game.BuildLine(TileXY(11, ROW), border - 1);
		game.BuildSignal(TileXY(14, ROW), TRACKDIR_X_SW, SIGTYPE_PBS_ONEWAY);
		const Train *const first = game.StartTrain(TileXY(10, ROW), 1, {});

		Company *const other = DoStartupNewCompany(false);
		other->money = 100'000'000;
		other->rail_types = 1 << RAILTYPE_RAIL;
		_current_company = other->index;
		game.BuildLine(border, TileXY(38, ROW));
		game.BuildDepot(TileXY(39, ROW), DIAGDIR_NE);
		const Train *const second = game.StartTrain(TileXY(39, ROW), 1, {});

		game.Run(begin);
		// From here on both halves belong to one company, and what ended the line for both trains
		// is gone.
		ChangeOwnershipOfCompanyItems(other->index, buyer);
		game.Run(500);
		EXPECT_FALSE(first->IsCrashed() || second->IsCrashed());
	}
}

/** Path signals make paths necessary, also for who just leaves a depot, or comes from behind a switch. */
TEST(TrainsOnTheirWay, NeedOneAsSoonAsThereIsAPathSignal)
{
	// A path signal and the missing piece at column 19 come one after the other, with a train
	// already on its way. Only then does a second train start from the other side.
	constexpr unsigned ROW = 31;
	const TileIndex gap = TileXY(19, ROW);
	const TileIndex junction = TileXY(25, ROW);
	for (int begin = 0; begin < 180; begin += 5) {
		// Even numbers begin on the branch, odd ones at the far depot. Multiples of three get the
		// signal last. Together they give all four combinations: 0, 10, 15 and 5 are the first of
		// each.
		const bool is_on_branch = begin % 2 == 0;
		SCOPED_TRACE(begin);
		StartAfresh();
		RailwayGame game(64, 64, OLD_RAILWAY);
		game.BuildDepot(TileXY(10, ROW), DIAGDIR_SW);
		game.BuildLine(TileXY(11, ROW), gap - 1);
		game.BuildLine(gap + 1, TileXY(38, ROW));
		game.BuildDepot(TileXY(39, ROW), DIAGDIR_NE);
		// The branch comes down from row 19 to the junction, where two curves lead to both sides
		// of the line.
		game.BuildDepot(junction - TileXY(0, 12), DIAGDIR_SE);
		for (unsigned y = 1; y < 12; y++) game.BuildTrack(junction - TileXY(0, y), TRACK_Y);
		for (Track turn : {TRACK_UPPER, TRACK_LEFT}) game.BuildTrack(junction, turn);

		const Train *const first = game.StartTrain(is_on_branch ? junction - TileXY(0, 12) : TileXY(39, ROW), 1, {});
		const auto build_signal = [&] { game.BuildSignal(TileXY(14, ROW), TRACKDIR_X_SW, SIGTYPE_PBS); };
		const auto close_gap = [&] { game.BuildTrack(gap, TRACK_X); };
		const bool is_signal_last = begin % 3 == 0;
		// Exactly one of the two is done before the wait and the other after it.
		is_signal_last ? close_gap() : build_signal();
		game.Run(begin);
		is_signal_last ? build_signal() : close_gap();
		const Train *const second = game.StartTrain(TileXY(10, ROW), 1, {});
		game.Run(1500);
		EXPECT_FALSE(first->IsCrashed() || second->IsCrashed());
	}
}

TEST(TrainsOnTheirWay, FindOneWhateverIsRebuiltInFrontOfThem)
{
	/* Nobody is caught behind a one-way signal when the other way is closed. */
	SingleTrackLine line({.loop_signals = SIGTYPE_PBS, .wagons = {1, 4, 2}});
	// Without it the Rebuilder couldn't convert anything to monorail.
	Company::Get(_current_company)->rail_types |= 1 << RAILTYPE_MONORAIL;
	// Lets the trains leave their depots and spread over the line first.
	line.Run(30 * DAY_TICKS);

	Rebuilder rebuilder(&line);
	Randomizer dice;
	dice.SetSeed(6);
	// Only what was really taken away and put back is counted; a bare tile or a train in the way
	// costs nothing.
	for (int done = 0; done < 500 && !HasFailure();) {
		// Any column, and the four rows from ROW - 1 to ROW + 2.
		const TileIndex tile = TileXY(dice.Next(64), SingleTrackLine::ROW - 1 + dice.Next(4));
		// Reserved tiles are always tried, others only one time in sixteen, so most rebuilding
		// hits the way of some train.
		const bool is_on_the_way = GetReservedTrackbits(tile) != TRACK_BIT_NONE;
		if ((is_on_the_way || dice.Next(16) == 0) && rebuilder.Rebuild(tile)) done++;
	}
	EXPECT_EQ(FindDeliveries(line, 62).size(), line.trains.size());
}

} // namespace
