/** How long trains wait at red signals before they turn round. */
#include <algorithm>

#include <gtest/gtest.h>

#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "settings/game_settings.h"
#include "support/busy/business.h"
#include "support/railway_game.h"

namespace {

constexpr int FOR_EVER = 255;

struct SignalCase {
	const char *name;
	bool along;   ///< a signal faces the train
	bool against; ///< and one the other way
	uint8_t setting;
	int tries;                 ///< to pass it, or FOR_EVER
	bool has_opponent = false; ///< another train waits on the other side
};

class RedSignals : public testing::TestWithParam<SignalCase> {};

INSTANTIATE_TEST_SUITE_P(, RedSignals,
	testing::Values( //
		SignalCase{"OneWay", true, false, 3, 3 * 20}, SignalCase{"OneWayForEver", true, false, 255, FOR_EVER},
		SignalCase{"TwoWay", true, true, 2, 2 * 73}, SignalCase{"TwoWayForEver", true, true, 255, FOR_EVER},
		SignalCase{"TwoWayWithOpponent", true, true, 255, 1, true}, SignalCase{"FromBehind", false, true, 255, 1}),
	[](const auto &info) { return info.param.name; });

TEST_P(RedSignals, HoldTrainsForAWhile)
{
	constexpr unsigned ROW = 31;
	constexpr unsigned SIGNAL = 20;
	constexpr int LONG = 6000; ///< ticks
	const SignalCase &c = GetParam();
	RailwayGame game(64, 64, OLD_RAILWAY);
	_settings_game.pf.wait_oneway_signal = _settings_game.pf.wait_twoway_signal = c.setting;
	game.BuildDepot(TileXY(10, ROW), DIAGDIR_SW);
	game.BuildDepot(TileXY(30, ROW), DIAGDIR_NE);
	game.BuildLine(TileXY(11, ROW), TileXY(29, ROW));

	/* The other train is there already when the signal is built. */
	Train *const other = game.StartTrain(TileXY(30, ROW), 0, {});
	const unsigned column = c.has_opponent ? SIGNAL + 1 : SIGNAL + 4;
	for (int tick = 0; tick < LONG && TileX(other->tile) != column; tick++) game.Run(1);
	if (!c.has_opponent) other->status |= VS_STOPPED;
	const unsigned places =
		(c.along ? SignalAlongTrackdir(TRACKDIR_X_SW) : 0) | (c.against ? SignalAlongTrackdir(TRACKDIR_X_NE) : 0);
	const SignalToBuild signal{.places = places};
	ASSERT_TRUE(Do(CMD_BUILD_SINGLE_SIGNAL, TileXY(SIGNAL, ROW), signal).Succeeded());

	const Train *const train = game.StartTrain(TileXY(10, ROW), 0, {});
	int waited = 0;
	int ticks = 0;
	for (; ticks < LONG && (TileX(train->tile) != SIGNAL - 1 || train->direction != DIR_NE); ticks++) {
		game.Run(1);
		if (TileX(train->tile) == SIGNAL - 1) waited = std::max<int>(waited, train->wait_ticks);
	}
	EXPECT_EQ(ticks == LONG, c.tries == FOR_EVER);
	if (c.tries != FOR_EVER) {
		EXPECT_NEAR(waited, c.tries - 1, 1); // there may be two tries in a tick
	}
}

} // namespace
