/** Trains that are forced past their signals run into each other. */
#include <gtest/gtest.h>

#include "catalogue/texts/news.h"
#include "gui/news/news_queue.h"
#include "rail/pbs.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "support/busy/business.h"
#include "support/fresh_game.h"
#include "support/railway_game.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_position.h"

namespace {

// Drives trains into each other or has them flooded, and checks that wrecks disappear and leave no
// reserved track behind. LineWithCrossing builds the line that most tests share, BuildBranch adds
// a station beside it, and ForceToProceed sends a waiting train past its signal. Tests run the
// game until trains are where they want them, then cause the crash and look at the reservations.
// ExpectTrainsOnReservedTrack compares these with the places of the trains.
constexpr unsigned ROW = 30;

/** A line between two depots with a signal before each, and a crossing in the middle. */
class LineWithCrossing : public RailwayGame {
public:
	LineWithCrossing() : RailwayGame(64, 64, OLD_RAILWAY)
	{
		// The tiles declared at the end of the class already have their values here, as members
		// are set before the body runs. The road goes from row 28 to 32.
		const RoadLine road = {.end = this->crossing + TileXY(0, 2), .axis = AXIS_Y, .ends_in_far_half = true};
		Do(CMD_BUILD_LONG_ROAD, this->crossing - TileXY(0, 2), road);
		this->BuildDepot(this->depot, DIAGDIR_SW);
		this->BuildDepot(this->other_depot, DIAGDIR_NE);
		// After the road, so that laying rails over it makes the crossing.
		this->BuildLine(this->depot + 1, this->other_depot - 1);
		// Each signal faces the trains from the depot on its side. The track between 16 and 34 is
		// shared, so only one train can have a path there.
		this->BuildSignal(TileXY(16, ROW), TRACKDIR_X_SW, SIGTYPE_PBS);
		this->BuildSignal(TileXY(34, ROW), TRACKDIR_X_NE, SIGTYPE_PBS);
	}

	/** A stuck train must be told twice: to go on, and not to mind the signal. */
	static void ForceToProceed(const Train *t)
	{
		// A tick passes after each command, until the train is ready to pass the signal.
		while (t->proceed_mode != TPM_SIGNAL) {
			ASSERT_TRUE(Do(CMD_FORCE_TRAIN_PROCEED, 0, OneVehicle{t->index}).Succeeded());
			Run(1);
		}
	}

	/** Beside the line; trains from the first depot leave it behind the crossing. */
	StationID BuildBranch()
	{
		const TileIndex junction = this->crossing + 1;
		// Two diagonal pieces lead from row 30 to row 31 at x = 26. From there the branch runs
		// from 27 to 32, up to the platform on 33 to 35.
		this->BuildTrack(junction, TRACK_RIGHT);
		this->BuildTrack(junction + TileXY(0, 1), TRACK_LEFT);
		this->BuildLine(junction + TileXY(1, 1), this->platform - 1);
		return this->BuildStation(this->platform, 1, 3);
	}

	const TileIndex depot = TileXY(9, ROW);
	const TileIndex platform = TileXY(33, ROW + 1);
	const TileIndex crossing = TileXY(25, ROW);
	const TileIndex other_depot = TileXY(41, ROW);
};

void ExpectTrainsOnReservedTrack()
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		// Works one way only: reserved track needs a train on it, but a train on unreserved track
		// isn't reported.
		if (GetReservedTrackbits(tile) == TRACK_BIT_NONE) continue;
		EXPECT_TRUE(HasVehicleOnPos(tile, [](Vehicle *v) { return Train::From(v) != nullptr; }))
			<< "at " << TileX(tile) << ", " << TileY(tile);
	}
}

TEST(Collisions, AreReportedAndClearedAway)
{
	constexpr int CREW = 4;
	LineWithCrossing line;
	ASSERT_TRUE(IsLevelCrossingTile(line.crossing));
	const Train *one = line.StartTrain(line.depot, 3, {});
	const Train *other = line.StartTrain(line.other_depot, 3, {});
	line.Run(2000);
	// Each waits at its own signal, as neither gets a path through to the other's depot.
	ASSERT_NE(one->rail_flags & TF_STUCK, 0);
	ASSERT_NE(other->rail_flags & TF_STUCK, 0);

	line.ForceToProceed(one);
	line.ForceToProceed(other);
	for (int i = 0; i < 2000 && !one->IsCrashed(); i++) line.Run(1);
	ASSERT_TRUE(one->IsCrashed() && other->IsCrashed());
	ASSERT_FALSE(_news.empty());
	EXPECT_EQ(_news.back().string, TXT_NEWS_CRASH_TRAINS);
	// 2 crews of 4 make 8 victims; nobody else is on board.
	EXPECT_EQ(_news.back().params[0].number, 2U * CREW);
	EXPECT_TRUE(IsCrossingBarred(line.crossing));

	// 4600 ticks. A flooded train, in the last test, gets 4000 fewer.
	line.Run(4440 + 5 * 32);
	for (const Train *t : Train::Iterate()) ADD_FAILURE() << "train " << t->index << " is still there";
	for (TileIndex tile = 0; tile < MapSize(); tile++) EXPECT_EQ(GetReservedTrackbits(tile), TRACK_BIT_NONE);
	EXPECT_FALSE(IsCrossingBarred(line.crossing));
}

/** One train has a path to the branch when the other one comes towards it. */
TEST(Collisions, EndThePathsOfBothTrains)
{
	LineWithCrossing line;
	const Train *const one = line.StartTrain(line.depot, 1, {line.BuildBranch()});
	// Tile 18 lies behind the signal at 16, so the train has already reserved its path to the
	// branch.
	for (int i = 0; i < 2000 && TileX(one->tile) < 18; i++) line.Run(1);
	ASSERT_NE(GetReservedTrackbits(line.platform), TRACK_BIT_NONE);
	// Stopped on the way, it keeps this path while the other one comes.
	ASSERT_TRUE(Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{one->index}).Succeeded());

	const Train *const other = line.StartTrain(line.other_depot, 1, {});
	line.Run(1000);
	ASSERT_FALSE(one->IsCrashed());
	line.ForceToProceed(other);
	for (int i = 0; i < 2000 && !one->IsCrashed(); i++) line.Run(1);
	ASSERT_TRUE(one->IsCrashed() && other->IsCrashed());
	ExpectTrainsOnReservedTrack();
}

/** Else a path from the other end would lead over it. */
TEST(TrainsWithoutPaths, TakeTheirPlatformWhole)
{
	constexpr unsigned LENGTH = 4;
	const TileIndex depot = TileXY(9, ROW);
	const TileIndex platform = TileXY(20, ROW);
	RailwayGame game(64, 64, OLD_RAILWAY);
	game.BuildDepot(depot, DIAGDIR_SW);
	game.BuildLine(depot + 1, platform - 1);
	const Train *const train = game.StartTrain(depot, 1, {game.BuildStation(platform, 1, LENGTH)});
	// Stops as soon as the train enters the first tile. The other three must be reserved by then,
	// although it hasn't reached them.
	for (int i = 0; i < 2000 && train->tile != platform; i++) game.Run(1);
	ASSERT_EQ(train->tile, platform);
	for (unsigned i = 0; i < LENGTH; i++) EXPECT_NE(GetReservedTrackbits(platform + i), TRACK_BIT_NONE) << i;
}

TEST(FloodedTrains, LeaveTheRestOfTheirPlatform)
{
	LineWithCrossing line;
	Train *const wreck = line.StartTrain(line.depot, 1, {line.BuildBranch()});
	// The second of three tiles: the crash has to free those before and behind it that the train
	// doesn't cover.
	for (int i = 0; i < 2000 && wreck->tile != line.platform + 1; i++) line.Run(1);
	ASSERT_EQ(wreck->tile, line.platform + 1);
	wreck->Crash(true);
	ExpectTrainsOnReservedTrack();
}

/** A train comes up to one from behind, with and without a signal between them, and looks for a way again. */
TEST(FloodedTrains, EndTheWaysOfOthers)
{
	// Tile 16 has the signal, so it stands between the wreck and a train on 15. A train on 21 has
	// already passed it.
	for (const TileIndex end : {TileXY(16, ROW), TileXY(22, ROW)}) {
		SCOPED_TRACE(TileX(end));
		// The second round needs an empty world before it builds the same line again.
		StartAfresh();
		LineWithCrossing line;
		Train *const wreck = line.StartTrain(line.depot, 2, {});
		// For tile 16 this is 16 * 16 + 8 = 264. The last part has to get there, so that the whole
		// train is out of the way of the next.
		const int middle = static_cast<int>(TileX(end) * TILE_SIZE + TILE_SIZE / 2);
		for (int i = 0; i < 2000 && wreck->Last()->x_pos < middle; i++) line.Run(1);
		wreck->Crash(true);

		const Train *const next = line.StartTrain(line.depot, 1, {});
		line.ForceToProceed(next);
		for (int i = 0; i < 300 && next->tile != end - 1; i++) line.Run(1);
		ASSERT_EQ(next->tile, end - 1);
		// Two turns leave the train heading as before, but make it look for a way each time.
		for (int turn = 0; turn < 2; turn++) {
			ASSERT_TRUE(Do(CMD_REVERSE_TRAIN_DIRECTION, 0, TrainToTurn{next->index}).Succeeded());
		}
		ExpectTrainsOnReservedTrack();
		line.Run(50);
		EXPECT_FALSE(next->IsCrashed());
	}
}

TEST(FloodedTrains, KeepOthersAwayUntilTheyAreGone)
{
	LineWithCrossing line;
	Train *const wreck = line.StartTrain(line.depot, 3, {});
	line.Run(150);
	// The whole train must be outside, or the comparison below would include the depot.
	ASSERT_NE(wreck->Last()->track_bits, TRACK_BIT_DEPOT);
	wreck->Crash(true);
	for (const Train *u = wreck; u != nullptr; u = u->Next()) {
		// Exactly the track below each part stays reserved, which keeps others from running into
		// the wreck.
		EXPECT_EQ(GetReservedTrackbits(u->tile), u->track_bits) << "below part " << u->index;
	}

	line.Run(440 + 5 * 32);
	for (const Train *t : Train::Iterate()) ADD_FAILURE() << "train " << t->index << " is still there";
	for (TileIndex tile = 0; tile < MapSize(); tile++) EXPECT_EQ(GetReservedTrackbits(tile), TRACK_BIT_NONE);
}

} // namespace
