/** Cheats: each row does what it says and is remembered, and the game survives whatever it is turned into. */
#include <gtest/gtest.h>

#include "base/date_func.h"
#include "command/command_func.h"
#include "company/cheat.h"
#include "company/company_base.h"
#include "gfx/fontcache.h"
#include "gui/every_window.h"
#include "gui/options/cheat_gui.h"
#include "settings/settings_type.h"
#include "support/robot.h"
#include "vehicle/engine.h"

namespace {

enum Rows { MONEY, COMPANY, BULLDOZE, TUNNELS, BUILD_PAUSED, SMALL_AIRPORTS, PRODUCTION, CLIMATE, DATE, ROWS };
enum Arrow { LESS = 25, MORE = 35 };

void ClickCheat(Robot &robot, int row, Arrow arrow)
{
	const Window *w = FindWindowById(WCL_CHEATS, 0);
	ASSERT_NE(w, nullptr);
	const Rect r = w->GetWidget<NWidgetBase>(0)->GetCurrentRect();
	const int row_height = GetCharacterHeight(FS_NORMAL) + 2;
	robot.Click({w->left + r.left + arrow, w->top + r.bottom - 3 - (ROWS - row) * row_height + row_height / 2});
}

} // namespace

TRY_WINDOWS(Cheats, {"Cheats", ShowCheatWindow, WCL_CHEATS});

TEST(CheatWindow, DoesWhatItSays)
{
	Robot::Play([](Robot &robot) {
		ShowCheatWindow();
		const Company *own = Company::Get(_local_company);
		const Money before = own->money;
		ClickCheat(robot, MONEY, MORE);
		EXPECT_EQ(own->money, before + 10'000'000);
		ClickCheat(robot, MONEY, LESS);
		EXPECT_EQ(own->money, before);
		EXPECT_TRUE(_cheats.money.been_used);

		const CompanyID company = _local_company;
		ClickCheat(robot, COMPANY, LESS); // there is none before the first
		EXPECT_EQ(_local_company, company);
		EXPECT_TRUE(_cheats.switch_company.been_used);

		EXPECT_FALSE(_cheats.crossing_tunnels.been_used);
		ClickCheat(robot, TUNNELS, LESS);
		EXPECT_TRUE(_cheats.crossing_tunnels.value);
		ClickCheat(robot, TUNNELS, MORE);
		EXPECT_FALSE(_cheats.crossing_tunnels.value);
		EXPECT_TRUE(_cheats.crossing_tunnels.been_used);

		const Year year = _cur_year;
		ClickCheat(robot, DATE, MORE);
		EXPECT_EQ(_cur_year, year + 1);
		ClickCheat(robot, CLIMATE, LESS);
		EXPECT_EQ(_settings_game.game_creation.landscape, 3);
		ClickCheat(robot, CLIMATE, MORE);
		EXPECT_EQ(_settings_game.game_creation.landscape, 0);
	});
}
