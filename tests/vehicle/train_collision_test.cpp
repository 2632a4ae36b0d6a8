/** Trains that are forced past their signals run into each other. */
#include <gtest/gtest.h>

#include "catalogue/texts.h"
#include "gui/news/news_queue.h"
#include "rail/pbs.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "support/busy/business.h"
#include "support/railway_game.h"

namespace {

constexpr unsigned ROW = 30;

/** A line between two depots with a signal before each, and a crossing in the middle. */
class LineWithCrossing : public RailwayGame {
public:
	LineWithCrossing() : RailwayGame(64, 64, OLD_RAILWAY)
	{
		const RoadLine road = {.end = this->crossing + TileXY(0, 2), .axis = AXIS_Y, .ends_in_far_half = true};
		Do(CMD_BUILD_LONG_ROAD, this->crossing - TileXY(0, 2), road.Pack());
		this->BuildDepot(this->depot, DIAGDIR_SW);
		this->BuildDepot(this->other_depot, DIAGDIR_NE);
		this->BuildLine(this->depot + 1, this->other_depot - 1);
		this->BuildSignal(TileXY(16, ROW), TRACKDIR_X_SW, SIGTYPE_PBS);
		this->BuildSignal(TileXY(34, ROW), TRACKDIR_X_NE, SIGTYPE_PBS);
	}

	/** A stuck train must be told twice: to go on, and not to mind the signal. */
	static void ForceToProceed(const Train *t)
	{
		while (t->proceed_mode != TPM_SIGNAL) {
			ASSERT_TRUE(Do(CMD_FORCE_TRAIN_PROCEED, 0, {t->index}).Succeeded());
			Run(1);
		}
	}

	const TileIndex depot = TileXY(9, ROW);
	const TileIndex crossing = TileXY(25, ROW);
	const TileIndex other_depot = TileXY(41, ROW);
};

TEST(Collisions, AreReportedAndClearedAway)
{
	constexpr int CREW = 4;
	LineWithCrossing line;
	ASSERT_TRUE(IsLevelCrossingTile(line.crossing));
	const Train *one = line.StartTrain(line.depot, 3, {});
	const Train *other = line.StartTrain(line.other_depot, 3, {});
	line.Run(2000);
	ASSERT_NE(one->rail_flags & TF_STUCK, 0);
	ASSERT_NE(other->rail_flags & TF_STUCK, 0);

	line.ForceToProceed(one);
	line.ForceToProceed(other);
	for (int i = 0; i < 2000 && !one->IsCrashed(); i++) line.Run(1);
	ASSERT_TRUE(one->IsCrashed() && other->IsCrashed());
	ASSERT_FALSE(_news.empty());
	EXPECT_EQ(_news.back().string, TXT_NEWS_CRASH_TRAINS);
	EXPECT_EQ(_news.back().params[0].number, 2U * CREW);
	EXPECT_TRUE(IsCrossingBarred(line.crossing));

	line.Run(4440 + 5 * 32);
	for (const Train *t : Train::Iterate()) ADD_FAILURE() << "train " << t->index << " is still there";
	for (TileIndex tile = 0; tile < MapSize(); tile++) EXPECT_EQ(GetReservedTrackbits(tile), TRACK_BIT_NONE);
	EXPECT_FALSE(IsCrossingBarred(line.crossing));
}

TEST(FloodedTrains, KeepOthersAwayUntilTheyAreGone)
{
	LineWithCrossing line;
	Train *const wreck = line.StartTrain(line.depot, 3, {});
	line.Run(150);
	ASSERT_NE(wreck->Last()->track_bits, TRACK_BIT_DEPOT);
	wreck->Crash(true);
	for (const Train *u = wreck; u != nullptr; u = u->Next()) {
		EXPECT_EQ(GetReservedTrackbits(u->tile), u->track_bits) << "below part " << u->index;
	}

	line.Run(440 + 5 * 32);
	for (const Train *t : Train::Iterate()) ADD_FAILURE() << "train " << t->index << " is still there";
	for (TileIndex tile = 0; tile < MapSize(); tile++) EXPECT_EQ(GetReservedTrackbits(tile), TRACK_BIT_NONE);
}

} // namespace
