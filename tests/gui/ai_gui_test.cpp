/** The windows of computer players: who plays, how, and what they say. */
#include <gtest/gtest.h>

#include "ai/ai_config.h"
#include "ai/ai_instance.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "gui/console/console_func.h"
#include "gui/every_window.h"
#include "gui/options/ai_gui.h"
#include "gui/worldgen/genworld_gui.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "support/installed_scripts.h"
#include "support/robot.h"
#include "support/slow_network.h"

namespace {

// The robot clicks widgets by number, so the names in these lists have to stand in the order of
// the widgets in each window.
enum ConfigWidgets { FEWER, MORE, NUMBER, SLOTS, SLOTS_SCROLLBAR, MOVE_UP, MOVE_DOWN, CHOOSE, CONFIGURE };
enum ListWidgets { SCRIPTS, SCRIPTS_SCROLLBAR, ABOUT, ACCEPT };
enum SettingsWidgets { SETTINGS, SETTINGS_SCROLLBAR, DONE };
// The buttons of the companies come last, so that adding a company's number to FIRST_COMPANY gives
// its button.
enum DebugWidgets { LOG, LOG_SCROLLBAR, SCRIPT, RUNNING_SETTINGS, RELOAD, FIRST_COMPANY };

constexpr CompanyID RIVAL{1}; ///< the first company after the player's

/** Nothing is installed, so that a script of the game's own says so. */
void OpenDebugWindow()
{
	DoCommandP(0, CompanyControl{CCM_FOUND_FOR_AI, INVALID_COMPANY}, CMD_COMPANY_CTRL);
	ShowAIDebugWindow();
}

} // namespace

TRY_WINDOWS(ComputerPlayers, {"AIConfig", ShowAIConfigWindow, WCL_OPTIONS_DIALOG},
	{"AIList", [] { ShowAIListWindow(COMPANY_FIRST); }, WCL_AI_LIST},
	{"AISettings", [] { ShowAISettingsWindow(COMPANY_FIRST); }, WCL_AI_SETTINGS},
	{"AIDebug", OpenDebugWindow, WCL_AI_DEBUG});

/** He chooses a rival and meets him; the next time the program starts, the rival is still chosen. */
TEST(ComputerPlayers, AreChosenSetHeardAndRestarted)
{
	// Lives outside both runs, because the second one needs the same scripts and the settings the
	// first has saved.
	InstalledScripts scripts;
	// Prints as many lines as its setting says, then a warning and an error, and sleeps from then
	// on, so the log stays as it is.
	scripts.Add("Speaker", R"(
		function Start() {
			for (local i = 1; i <= GetSetting("lines"); i++) AILog.Info("line " + i);
			AILog.Warning("Careful");
			AILog.Error("What a pity");
			while (true) Sleep(10);
		})",
		1, R"(
		function GetSettings() {
			AddSetting({name = "lines", description = "How many lines he prints", min_value = 0, max_value = 200,
				easy_value = 1, medium_value = 1, hard_value = 1, custom_value = 99, flags = 0});
			AddSetting({name = "loud", description = "Whether he shouts",
				easy_value = 0, medium_value = 0, hard_value = 0, custom_value = 0,
				flags = AICONFIG_BOOLEAN | AICONFIG_INGAME});
		})");
	scripts.Add("Sleeper", "function Start() { while (true) Sleep(10) }");
	// Both runs read and write this file, which is how the choice outlives the first.
	const std::vector<std::string> own_settings = {"-c", scripts.path + "quarvex.cfg"};

	Robot::Play(
		[](Robot &robot) {
			_settings_newgame.game_creation.map_x = _settings_newgame.game_creation.map_y = 6;
			ShowAIConfigWindow();
			robot.Wait();
			robot.Click(WCL_OPTIONS_DIALOG, 0, MORE);
			robot.Click(WCL_OPTIONS_DIALOG, 0, MORE);
			DeleteWindowByClass(WCL_ERRMSG);
			EXPECT_EQ(_settings_newgame.difficulty.max_no_competitors, 2);

			robot.ClickRow(WCL_OPTIONS_DIALOG, 0, SLOTS, 2);
			robot.Click(WCL_OPTIONS_DIALOG, 0, CHOOSE);
			robot.ClickRow(WCL_AI_LIST, 0, SCRIPTS, 2); // behind chance and the other one
			Robot::KeepPicture("AIList");
			robot.Click(WCL_AI_LIST, 0, ACCEPT);
			EXPECT_EQ(FindWindowById(WCL_AI_LIST, 0), nullptr);
			// The script was chosen in row 2. One step up brings it to RIVAL, and the second must
			// not push it into the row of the player.
			robot.Click(WCL_OPTIONS_DIALOG, 0, MOVE_UP);
			robot.Click(WCL_OPTIONS_DIALOG, 0, MOVE_UP); // no further
			Robot::KeepPicture("AIConfig");
			// A reference, so the checks below see what the clicks have changed in the meantime.
			const AIConfig &config = AIConfig::GetConfig(RIVAL);
			ASSERT_EQ(config.GetName(), "Speaker");

			robot.Click(WCL_OPTIONS_DIALOG, 0, CONFIGURE);
			// The first row is the day of arrival, and the script's own settings follow in the
			// order it adds them.
			const Point start_date = Robot::FindRow(WCL_AI_SETTINGS, 1, SETTINGS, 0);
			Robot::KeepPicture("AISettings");
			// A click on the value asks for a number. Ctrl+U empties the field first, or the 1
			// would be added to what is there.
			robot.Click({start_date.x + 40, start_date.y});
			robot.Key(WKC_CTRL | 'U');
			robot.Type("1");
			robot.Key(WKC_RETURN);
			EXPECT_EQ(config.GetSetting("start_date"), 1);
			const Point lines = Robot::FindRow(WCL_AI_SETTINGS, 1, SETTINGS, 1);
			// To the left are the arrows, and this one adds a single step: 99 becomes 100.
			robot.Click({lines.x - 5, lines.y});
			EXPECT_EQ(config.GetSetting("lines"), 100);
			robot.ClickRow(WCL_AI_SETTINGS, 1, SETTINGS, 2);
			robot.Click(WCL_AI_SETTINGS, 1, DONE);
			IConsoleCmdExec("saveconfig");
		},
		own_settings);

	Robot::Play(
		[](Robot &robot) {
			ASSERT_EQ(AIConfig::GetConfig(RIVAL).GetName(), "Speaker");
			StartNewGameWithoutGUI(1);
			robot.Wait(5);
			ASSERT_EQ(_game_mode, GM_NORMAL);
			// Waits day by day, 74 ticks each, until the rival has come, but gives up after 60
			// days.
			for (int day = 0; day < 60 && !Company::IsValidID(RIVAL); day++) robot.Wait(74);
			ASSERT_TRUE(Company::IsValidID(RIVAL));
			robot.Wait(200);

			ShowAIDebugWindow();
			robot.Wait();
			Robot::KeepPicture("AIDebug");
			const Window *w = FindWindowById(WCL_AI_DEBUG, 0);
			// The script has written 100 lines, a warning and an error, 102 in all, and the log
			// keeps the last 80.
			EXPECT_EQ(w->vscroll.count, 80) << "older lines are gone";
			// The window has scrolled to the end, where the newest line is.
			EXPECT_EQ(w->vscroll.position + w->vscroll.capacity, 80);
			EXPECT_TRUE(w->IsWidgetDisabled(FIRST_COMPANY)) << "the player's own";
			EXPECT_TRUE(w->IsWidgetLowered(FIRST_COMPANY + RIVAL));

			_settings_game.difficulty.diff_level = 0; // where scripts have the settings of the level
			robot.Click(WCL_AI_DEBUG, 0, RUNNING_SETTINGS);
			{
				// Commands now take effect ten frames late, which tells a change sent as a command
				// from one made on the spot. The block ends the delay before the script is
				// reloaded.
				const SlowNetwork network(10);
				robot.ClickRow(WCL_AI_SETTINGS, RIVAL, SETTINGS, 2);
				EXPECT_EQ(_settings_game.difficulty.diff_level, 0) << "the others have to leave it, too";
				robot.Wait(10);
				EXPECT_EQ(_settings_game.difficulty.diff_level, DIFFICULTY_LEVEL_CUSTOM);
				EXPECT_EQ(AIConfig::GetConfig(RIVAL).GetSetting("loud"), 1);
			}

			robot.Click(WCL_AI_DEBUG, 0, RELOAD);
			ASSERT_NE(AI::GetInstance(RIVAL), nullptr);
			EXPECT_EQ(AI::GetInstance(RIVAL)->GetInfo().name, "Speaker");
			// More than 200 ticks have passed since he arrived, so a count this small can only
			// belong to a new start.
			EXPECT_LT(AIStorage::Find(RIVAL)->tick_count, 10u) << "he begins again";
		},
		own_settings);
}

TEST(ComputerPlayers, ObeyTheConsole)
{
	InstalledScripts scripts;
	for (const char *name : {"Sleeper", "Dreamer"}) {
		scripts.Add(name, "function Start() { while (true) Sleep(10) }");
	}
	Robot::Play(
		[](Robot &robot) {
			// A script that isn't installed must not leave a company behind.
			IConsoleCmdExec("start_ai Nobody");
			EXPECT_FALSE(Company::IsValidID(RIVAL));
			IConsoleCmdExec("start_ai Sleeper start_date=5");
			ASSERT_NE(AI::GetInstance(RIVAL), nullptr);
			EXPECT_EQ(AI::GetInstance(RIVAL)->GetInfo().name, "Sleeper");
			EXPECT_EQ(AIConfig::GetConfig(RIVAL).GetSetting("start_date"), 5);

			robot.Wait(20);
			EXPECT_GT(AIStorage::Find(RIVAL)->tick_count, 0u);
			// The console counts companies from 1, so 2 is RIVAL.
			IConsoleCmdExec("reload_ai 2");
			// No tick has passed since the command, so the count is exactly 0.
			EXPECT_EQ(AIStorage::Find(RIVAL)->tick_count, 0u);
			IConsoleCmdExec("stop_ai 1");
			EXPECT_TRUE(Company::IsValidID(COMPANY_FIRST)) << "no script plays it";
			SetLocalCompany(RIVAL); // by the cheat
			IConsoleCmdExec("stop_ai 2");
			EXPECT_TRUE(Company::IsValidID(RIVAL)) << "the player would have none";
			SetLocalCompany(COMPANY_FIRST);
			IConsoleCmdExec("stop_ai 2");
			EXPECT_FALSE(Company::IsValidID(RIVAL));

			/* On a server they come some frames later. */
			const SlowNetwork network(10);
			_settings_game.ai.ai_in_multiplayer = true;
			IConsoleCmdExec("start_ai Sleeper");
			// Given before the first company exists. Each command has to keep its own script in
			// mind, or both companies would get the same one.
			IConsoleCmdExec("start_ai Dreamer");
			robot.Wait(20);
			EXPECT_EQ(AI::GetScriptName(RIVAL), "Sleeper (v1)");
			EXPECT_EQ(AI::GetScriptName(static_cast<CompanyID>(RIVAL + 1)), "Dreamer (v1)");
		},
		{"-c", scripts.path + "quarvex.cfg", "-G", "1", "-g"});
}
