/** Where the map has no border of its own, tracks may lead up to its last tile. */
#include <gtest/gtest.h>

#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "settings/game_settings.h"
#include "support/busy/business.h"
#include "support/railway_game.h"

namespace {

// Lets a train shuttle between its depot and a track that ends on the map's outermost row, just
// behind a level crossing, and checks with two pathfinders that it turns there and stays on its
// column.
TEST(LinesOfRails, MayEndAtTheBorderOfTheMap)
{
	constexpr unsigned COLUMN = 30;
	constexpr unsigned DEPOT = 6;
	RailwayGame game(64, 64, OLD_RAILWAY);
	_settings_game.pf.reserve_paths = true;
	const TileIndex crossing = TileXY(COLUMN, 1);
	Do(CMD_BUILD_LONG_ROAD, crossing - 2, RoadLine{.end = crossing + 2, .ends_in_far_half = true});
	game.BuildDepot(TileXY(COLUMN, DEPOT), DIAGDIR_NW);
	// Laid after the road, so tile 1 becomes a crossing; row 0 is the last.
	for (unsigned y = 0; y < DEPOT; y++) game.BuildTrack(TileXY(COLUMN, y), TRACK_Y);
	ASSERT_TRUE(IsLevelCrossingTile(crossing));

	const Train *t = game.StartTrain(TileXY(COLUMN, DEPOT), 1, {});
	for (const PathfinderChoice pathfinder : {VPF_NPF, VPF_ZODI}) {
		_settings_game.pf.pathfinder_for_trains = pathfinder;
		unsigned turns = 0;
		for (int tick = 0; tick < 2000; tick++) {
			const Direction before = t->direction;
			game.Run(1);
			// Turning at the border flips the direction within one tick.
			if (before == DIR_NW && t->direction == DIR_SE) turns++;
			ASSERT_EQ(TileX(t->tile), COLUMN);
		}
		EXPECT_GE(turns, 2U);
	}
}

} // namespace
