/** The busy game itself: all that companies can do happens in it, and it is the same everywhere. */
#include "support/busy_game.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <tuple>
#include <vector>

#include <gtest/gtest.h>

#include "base/date_type.h"
#include "pathfinder/pathfinder.h"
#include "saveload/state_hash.h"
#include "support/busy/business.h"
#include "support/fresh_game.h"
#include "support/run_program.h"
#include "vehicle/train/train.h"

TEST(BusyGames, HaveSomeOfEverything)
{
	const BusyGame game;
	for (const Business *business : Business::All()) {
		// Run() isn't called here: each company must have done each business exactly at_start
		// times when the game is set up.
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
	// The first game object is gone by now, but what it left in global state has to be cleared, or
	// the second would run differently.
	StartAfresh();
	EXPECT_EQ(play(), state);
}

/** Companies build and remove tracks, signals and stations while their trains look for the way. */
TEST(BusyGames, HaveTrainsThatRememberNoTrackThatHasChanged)
{
	const auto choose = [](const Train *v) {
		const TrainPath path = DoTrainPathfind(v, v->tile, DIAGDIR_NE, TRACK_BIT_ALL, false);
		return std::tuple(path.track, path.found, TrainCheckReverse(v), TrainFindNearestDepot(v, 0).tile);
	};
	BusyGame game;
	int choices = 0;
	for (int day = 0; day < 100; day++) {
		game.Run(DAY_TICKS);
		std::vector<const Train *> trains;
		for (const Train *v : Train::Iterate()) {
			if (v->IsPrimaryVehicle() && !v->IsCrashed()) trains.push_back(v);
		}
		std::vector<decltype(choose(nullptr))> remembered;
		// Asks all trains before anything is forgotten, so these answers can rest on what was
		// remembered while tracks changed during the day.
		std::ranges::transform(trains, std::back_inserter(remembered), choose);
		for (size_t i = 0; i < trains.size(); i++) {
			// Each second answer starts from an empty memory; a difference means that something
			// remembered outlived a change of the tracks.
			ZodiNotifyTrackLayoutChange();
			EXPECT_EQ(choose(trains[i]), remembered[i]) << "vehicle " << trains[i]->index << " on day " << day;
		}
		for (const Train *v : trains) choose(v); // to remember much again
		choices += static_cast<int>(trains.size());
	}
	EXPECT_GT(choices, 1000);
}

TEST(BusyGames, AreTheSameOnEveryMachineAfterAYear)
{
	constexpr int YEAR = 365 * 74;
	if (std::string(PROGRAM) == RELEASE_PROGRAM) GTEST_SKIP() << "the other builds compare themselves with this one";
	BusyGame game;
	game.Run(YEAR);
	// The release build plays the same 365 * 74 = 27,010 ticks and prints its hash, read here as
	// hexadecimal. Output that doesn't begin with a number reads as 0, so a failed start shows up
	// as a mismatch.
	const ProgramRun release = RunShell(Quoted(RELEASE_TESTS) + (" busy_game " + std::to_string(YEAR)));
	EXPECT_EQ(std::strtoull(release.output.c_str(), nullptr, 16), StateHash())
		<< "is the release build of the same sources?";
}
