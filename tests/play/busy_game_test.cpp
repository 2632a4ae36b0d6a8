/** The busy game itself: all that companies can do happens in it, and it is the same everywhere. */
#include "support/busy_game.h"

#include <cstdlib>

#include <gtest/gtest.h>

#include "saveload/state_hash.h"
#include "support/busy/business.h"
#include "support/fresh_game.h"
#include "support/run_program.h"

TEST(BusyGames, HaveSomeOfEverything)
{
	const BusyGame game;
	for (const Business *business : Business::All()) {
		EXPECT_EQ(game.CountDone(business), business->at_start * BusyGame::COMPANIES) << business->name;
	}
}

TEST(BusyGames, BeginAnewInTheSameProcess)
{
	constexpr int TICKS = 5'000;
	const auto play = [] {
		BusyGame game;
		game.Run(TICKS);
		return StateHash();
	};
	const uint64_t state = play();
	StartAfresh();
	EXPECT_EQ(play(), state);
}

TEST(BusyGames, AreTheSameOnEveryMachineAfterAYear)
{
	constexpr int YEAR = 365 * 74;
	if (std::string(PROGRAM) == RELEASE_PROGRAM) GTEST_SKIP() << "the other builds compare themselves with this one";
	BusyGame game;
	game.Run(YEAR);
	const ProgramRun release = RunShell(RELEASE_TESTS + (" busy_game " + std::to_string(YEAR)));
	EXPECT_EQ(std::strtoull(release.output.c_str(), nullptr, 16), StateHash())
		<< "is the release build of the same sources?";
}
