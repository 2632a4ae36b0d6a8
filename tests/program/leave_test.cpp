/**
 * Leaving the program: no game is lost by it.
 */
#include <sys/resource.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>

#include "command/command_func.h"
#include "files/fileio.h"
#include "gui/console/console_func.h"
#include "map/water.h"
#include "network/network_func.h"
#include "program/options.h"
#include "saveload/saveload_func.h"
#include "settings/client_settings.h"
#include "settings/config_file.h"
#include "settings/game_mode.h"
#include "settings/switch_mode.h"
#include "support/robot.h"
#include "support/test_window.h"
#include "worldgen/reset.h"

class Leaving : public WindowTest {
protected:
	Leaving()
	{
		_searchpaths[SP_PERSONAL_DIR] = std::string(getenv("HOME")) + "/";
		FioCreateDirectory(FioAppendDirectory(SP_PERSONAL_DIR, AUTOSAVE_DIR));
		_realtime_tick = 1; // somebody has played
	}

	/** Whether the program ends when the player closes it, and there is room for a file of so many bytes. */
	static bool EndsWithRoomFor(rlim_t bytes, void (*close)() = HandleExitGameRequest)
	{
		rlimit all;
		getrlimit(RLIMIT_FSIZE, &all);
		const auto when_full = std::signal(SIGXFSZ, SIG_IGN);
		const rlimit room = {bytes, all.rlim_max};
		setrlimit(RLIMIT_FSIZE, &room);
		_exit_game = false;
		close();
		setrlimit(RLIMIT_FSIZE, &all);
		std::signal(SIGXFSZ, when_full);
		return _exit_game;
	}
};

TEST_F(Leaving, AsksUnlessTheGameIsSaved)
{
	EXPECT_TRUE(EndsWithRoomFor(0)) << "there is no game";
	_game_mode = GM_NORMAL;
	EXPECT_FALSE(EndsWithRoomFor(RLIM_INFINITY));
	EXPECT_NE(FindWindowById(WCL_CONFIRM_QUERY, 0), nullptr);

	_settings_client.gui.autosave_on_exit = true;
	EXPECT_TRUE(EndsWithRoomFor(RLIM_INFINITY));
	EXPECT_TRUE(FioCheckFileExists("exit.sav", AUTOSAVE_DIR));
	EXPECT_FALSE(EndsWithRoomFor(10)) << "the disk is full";
	EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
}

/** Without a question, unless the game is lost by it. */
TEST_F(Leaving, WorksByTheConsole)
{
	IConsoleInit();
	const auto exit = [] { IConsoleCmdExec("exit"); };
	_game_mode = GM_NORMAL;
	EXPECT_TRUE(EndsWithRoomFor(RLIM_INFINITY, exit));
	_settings_client.gui.autosave_on_exit = true;
	EXPECT_TRUE(EndsWithRoomFor(RLIM_INFINITY, exit));
	EXPECT_TRUE(FioCheckFileExists("exit.sav", AUTOSAVE_DIR));
	DeleteWindowById(WCL_ERRMSG, 0); // there is no picture for the pointer here
	EXPECT_FALSE(EndsWithRoomFor(10, exit)) << "the disk is full";
	EXPECT_NE(FindWindowById(WCL_CONFIRM_QUERY, 0), nullptr);
	EXPECT_EQ(FindWindowById(WCL_ERRMSG, 0), nullptr) << "it would lie over the question";
	_network_dedicated = true;
	EXPECT_TRUE(EndsWithRoomFor(10, exit)) << "nobody could answer";
}

/** What he has just saved may still be on its way into a file. */
TEST_F(Leaving, WaitsUntilThePlayerKnowsThatHisGameIsNotSaved)
{
	_game_mode = GM_NORMAL;
	_settings_client.gui.autosave_on_exit = true;
	RequestSwitch({.mode = SWITCH_SAVE_GAME, .file = {.name = "/no folder/mine.sav"}});
	CarryOutSwitch();
	EXPECT_FALSE(EndsWithRoomFor(RLIM_INFINITY));
	EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
	EXPECT_EQ(FindWindowById(WCL_CONFIRM_QUERY, 0), nullptr) << "it would lie over the message";
	EXPECT_TRUE(EndsWithRoomFor(RLIM_INFINITY)) << "he knows";
	EXPECT_TRUE(FioCheckFileExists("exit.sav", AUTOSAVE_DIR));
}

TEST_F(Leaving, ByTheConsoleWaitsLikewise)
{
	IConsoleInit();
	_game_mode = GM_NORMAL;
	for (const char *command : {"exit", "part", "newgame", "restart"}) {
		RequestSwitch({.mode = SWITCH_SAVE_GAME, .file = {.name = "/no folder/mine.sav"}});
		CarryOutSwitch();
		IConsoleCmdExec(command);
		EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr) << command;
		EXPECT_FALSE(_exit_game) << command;
		EXPECT_EQ(RequestedSwitch().mode, SWITCH_NONE) << command;
		DeleteWindowById(WCL_ERRMSG, 0);
	}
}

/** Whoever is refused there, or can't load the server's game, finds his own again. */
TEST_F(Leaving, ForAServerKeepsTheGame)
{
	const std::string folder = FioAppendDirectory(SP_PERSONAL_DIR, AUTOSAVE_DIR);
	IConsoleInit();
	_network_available = true;
	const auto join = [&folder](GameMode mode, bool networking) {
		_game_mode = mode;
		_networking = networking;
		IConsoleCmdExec("connect 127.0.0.1:1");
		WaitTillSaved();
		return std::filesystem::is_empty(folder);
	};
	EXPECT_TRUE(join(GM_MENU, false));
	EXPECT_TRUE(join(GM_NORMAL, true)) << "another server's game, which goes on there";
	EXPECT_FALSE(join(GM_NORMAL, false));
}

TEST_F(Leaving, KeepsTheSettingsOfWhoSavesAndSwitchesTheDeviceOff)
{
	const std::string home = std::string(getenv("HOME")) + '/';
	_config_file = home + "quarvex.cfg";
	_settings_client.network.reload_cfg = true; // what an owner writes meanwhile stays, too
	for (const bool keeps_them : {false, true}) {
		_keeps_config = keeps_them;
		RequestSwitch({.mode = SWITCH_SAVE_GAME, .file = {.name = home + "mine.sav"}});
		CarryOutSwitch();
		EXPECT_EQ(FileExists(_config_file), keeps_them);
		WaitTillSaved(); // not during the next test
	}
}

/** Not where the tests run, and somebody may have played. */
static bool HasSaved(const std::string &file) { return CheckSavegame(_personal_dir + file, SL_LOAD, NO_DIRECTORY); }
static bool HasExitSave() { return HasSaved("save/autosave/exit.sav"); }

/** Programs are ended in the middle of anything, and what was played before may be all that the player has. */
TEST(LeavingAtOnce, SavesNoWorldThatNobodyHasSeen)
{
	Robot::Play([](Robot &robot) {
		_settings_client.gui.autosave_on_exit = true;
		RequestSwitch({SWITCH_NEW_GAME});
		CarryOutSwitch();
		HandleEndSignal();
		HandleExitGameRequest();
		EXPECT_TRUE(_exit_game);
		EXPECT_FALSE(HasExitSave());
		robot.Wait();
		HandleEndSignal();
		EXPECT_TRUE(HasExitSave());
	});
}

TEST(LeavingTheEditor, KeepsWhatWasBuiltBesideTheLastGame)
{
	Robot::Play(
		[](Robot &robot) {
			robot.Wait(); // somebody has seen the land
			_settings_client.gui.autosave_on_exit = true;
			const auto is_kept = [] { return HasSaved("scenario/autosave/exit.scn"); };
			HandleExitGameRequest();
			EXPECT_TRUE(_exit_game);
			EXPECT_FALSE(is_kept()) << "nothing was";
			DoCommandP(TileXY(10, 10), WaterwayToDig{TileXY(10, 10)}, CMD_BUILD_CANAL);
			HandleExitGameRequest();
			EXPECT_TRUE(is_kept());
			EXPECT_FALSE(HasExitSave());
		},
		{"-e"});
}

/** Its library ends the program at once, and would then wait for the display. */
TEST(LosingTheDisplay, StillBringsTheGameIntoItsFile)
{
	Robot::Play([](Robot &robot) {
		robot.Wait(); // somebody has seen the game
		_settings_client.gui.autosave_on_exit = true;
		const std::string file = std::string(getenv("HOME")) + "/mine.sav";
		const auto lose = [&file] {
			_options.save_config = true;
			BeginToSave(file, NO_DIRECTORY, [](bool) {});
			std::exit(EXIT_SUCCESS);
		};
		EXPECT_EXIT(lose(), testing::ExitedWithCode(EXIT_FAILURE), "");
		EXPECT_TRUE(CheckSavegame(file, SL_LOAD, NO_DIRECTORY));
		EXPECT_TRUE(HasExitSave());
		EXPECT_TRUE(FileExists(_config_file));
	});
}
