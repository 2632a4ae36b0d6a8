/** A busy game that was saved goes on as if nothing had happened. */
#include <sstream>

#include <gtest/gtest.h>

#include "network/tick.h"
#include "saveload/saveload_func.h"
#include "support/busy_game.h"
#include "support/complete_game.h"
#include "support/fresh_game.h"
#include "support/game_state.h"
#include "support/railway_game.h"
#include "support/sound_world.h"
#include "support/temp_directory.h"
#include "town/town.h"

namespace {

/** The first lines in which two states differ; a cache that isn't found again after loading shows there. */
std::string FirstDifferences(const std::string &expected, const std::string &found)
{
	std::stringstream a(expected), b(found), differences;
	// Lines are compared by their position, so one line too many makes nearly all that follow it
	// differ. No more than ten pairs are told.
	int left = 10;
	for (std::string line_a, line_b; left > 0 && std::getline(a, line_a) && std::getline(b, line_b);) {
		if (line_a == line_b) continue;
		differences << line_a << "\n    but after loading: " << line_b << '\n';
		left--;
	}
	return differences.str();
}

TEST(SavedGames, GoOnLikeTheGameThatRan)
{
	constexpr int MOMENTS = 10;
	// That is 27010 / 10 = 2701 ticks. The moments lie that far apart because the ticks played
	// after each save are undone by loading.
	constexpr int TICKS_BETWEEN = 365 * 74 / MOMENTS;
	constexpr int TICKS_AFTER = 2'000;
	const TempDirectory home;
	const std::string file = home.path + "busy.sav";
	const auto load = [&file] { return SaveOrLoad(file, SL_LOAD, NO_DIRECTORY); };

	BusyGame game;
	if (Town::GetNumItems() == 0) Town::Create(TileXY(99, 99));
	for (int moment = 0; moment < MOMENTS; moment++) {
		SCOPED_TRACE(moment);
		game.Run(TICKS_BETWEEN);
		ASSERT_EQ(FindFault(), "") << "saveload/check_*.cpp refuses what the game itself has made";
		ASSERT_EQ(SaveOrLoad(file, SL_SAVE, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
		// Taken before the game plays on, so that a loss in loading itself can be told from one
		// that shows only after further ticks.
		const uint64_t saved = StateHash();
		for (int i = 0; i < TICKS_AFTER; i++) StateGameLoop();
		// The whole text instead of a hash, so that a failure can name the lines that differ.
		const std::string later = GameState();

		ASSERT_EQ(load(), SL_OK) << GetSaveLoadErrorString();
		// Only expected, not asserted: if it fails, the ticks below still run and show which lines
		// went astray.
		EXPECT_EQ(StateHash(), saved);
		for (int i = 0; i < TICKS_AFTER; i++) StateGameLoop();
		ASSERT_EQ(FirstDifferences(later, GameState()), "");
		// Goes back to the saved moment. Without this the next one would start 2000 ticks later,
		// and the moments would lie 4701 ticks apart.
		ASSERT_EQ(load(), SL_OK);
	}
}

/** Realistic trains look ahead: what they find there is no state. */
TEST(SavedGames, AreTheSameWhereverTrainsAreJustThen)
{
	const TempDirectory home;
	const std::string file = home.path + "railway.sav";
	ASSERT_TRUE(PrepareToMakeWorlds());
	const SingleTrackLine line({.acceleration = TAM_REALISTIC});
	if (Town::GetNumItems() == 0) Town::Create(TileXY(9, 9));
	for (int moment = 0; moment < 20; moment++) {
		line.Run(101);
		// Here the hash is older than the file, so a change that saving itself makes to the game
		// would show as well.
		const uint64_t saved = StateHash();
		ASSERT_EQ(SaveOrLoad(file, SL_SAVE, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
		ASSERT_EQ(SaveOrLoad(file, SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
		EXPECT_EQ(StateHash(), saved) << moment;
	}
}

/** Also what only few games have, such as helicopters, trains with two heads and disasters. */
TEST(SavedGames, KeepOneOfEverything)
{
	constexpr int MOMENTS = 10;
	constexpr int TICKS_AFTER = 2'000;
	const TempDirectory home;
	const std::string file = home.path + "complete.sav";
	PlayCompleteGame();
	for (int moment = 0; moment < MOMENTS; moment++) {
		SCOPED_TRACE(moment);
		ASSERT_EQ(SaveOrLoad(file, SL_SAVE, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
		const std::string saved = home.Read("complete.sav");
		for (int i = 0; i < TICKS_AFTER; i++) StateGameLoop();
		const std::string later = GameState();

		ASSERT_EQ(SaveOrLoad(file, SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
		ASSERT_EQ(SaveOrLoad(file, SL_SAVE, NO_DIRECTORY), SL_OK);
		// The loaded game is written again before it plays on, and must give the same file byte
		// for byte. A value that loading drops or replaces shows here even if no later tick
		// depends on it.
		EXPECT_EQ(home.Read("complete.sav"), saved);
		// Nothing is loaded after these ticks, so the next moment is 2000 ticks further on, in a
		// game that has already been loaded once more.
		for (int i = 0; i < TICKS_AFTER; i++) StateGameLoop();
		ASSERT_EQ(FirstDifferences(later, GameState()), "");
	}
}

} // namespace
