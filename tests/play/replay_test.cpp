/** A game is played again from its log, and tells where it goes another way. */
#include "support/replay.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "base/date_func.h"
#include "base/log.h"
#include "command/rename.h"
#include "network/tick.h"
#include "play/random_manager.h"
#include "support/generated_world.h"
#include "support/run_program.h"

namespace fs = std::filesystem;

namespace {

/**
 * Two companies do what comes to their minds for some months, and one takes a name just before the game is saved for
 * the second time. The log stays open, so this needs a process of its own.
 */
void PlayAndLog()
{
	constexpr int DAYS = 100;
	constexpr int DAYS_BEFORE_SAVE = 33;
	_searchpaths[SP_PERSONAL_DIR] = std::string(std::getenv("HOME")) + "/";
	_debug_desync_level = 3;
	GenerateWorldSetCallback([] {
		for (int i = 0; i < 2; i++) DoStartupNewCompany(false);
	});
	GenerateWorld(GW_NEWGAME, 64, 64, true);
	RandomManager manager(1);
	for (int tick = 0; tick < DAYS * DAY_TICKS; tick++) {
		manager.Decide(static_cast<CompanyID>(tick % 2));
		if (tick == DAYS_BEFORE_SAVE * DAY_TICKS) {
			const ActAs company(COMPANY_FIRST);
			DoCommandPInternal(MakeCommand(0, NewName{.name = "\"Alpha\" Lines"}, CMD_RENAME_COMPANY));
		}
		StateGameLoop();
	}
}

class Replays : public GeneratedWorld {
protected:
	void SetUp() override
	{
		GeneratedWorld::SetUp();
		fs::create_directories(fs::path(this->log).parent_path());
		const pid_t player = fork();
		if (player == 0) {
			PlayAndLog();
			_exit(0);
		}
		int status = 0;
		waitpid(player, &status, 0);
		ASSERT_EQ(status, 0);
	}

	const std::string log = std::string(std::getenv("HOME")) + "/save/autosave/commands-out.log";
};

TEST_F(Replays, NameTheFirstGameThatDiffers)
{
	const std::string same = ReplayGame(this->log);
	EXPECT_NE(same.find(" 4 saved games, all the same"), std::string::npos) << same;

	ASSERT_EQ(system(("sed -i 's/Alpha/Omega/' " + Quoted(this->log)).c_str()), 0);
	EXPECT_EQ(ReplayGame(this->log), "dmp_cmds_00000001_000ade40.sav differs:\n"
									 R"(  PLYR 0 custom_name: "\"Alpha\" Lines", played again: "\"Omega\" Lines")"
									 "\n");
}

} // namespace
