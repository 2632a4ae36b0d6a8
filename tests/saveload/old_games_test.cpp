/**
 * Games that old versions saved are the same games today, but for what those versions could not hold.
 */
#include <gtest/gtest.h>

#include "saveload/saveload_func.h"
#include "support/complete_game.h"
#include "support/game_difference.h"
#include "support/game_state.h"
#include "support/old_savegame.h"
#include "support/temp_directory.h"

namespace {

TEST(OldVersions, HoldTheSameGame)
{
	constexpr SavegameVersion VERSIONS[] = {{137}, {136}};
	PlayCompleteGame();
	const std::string before = GameState();
	const TempDirectory home;
	std::vector<std::string> files;
	for (const SavegameVersion &version : VERSIONS) {
		files.push_back(home.Write(std::to_string(version.Number()) + ".sav", MakeOldSavegame(version)));
	}
	EXPECT_EQ(GameState(), before) << "writing changes nothing";
	const auto *version = std::begin(VERSIONS);
	for (const std::string &file : files) {
		SCOPED_TRACE(version->major);
		ASSERT_EQ(SaveOrLoad(file, SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
		for (const auto &[kind, example] : FindDifferences(before, GameState())) {
			ADD_FAILURE() << kind << ": " << example;
		}
		version++;
	}
}

} // namespace
