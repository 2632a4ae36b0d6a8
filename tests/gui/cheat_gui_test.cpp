/** Cheats: each row does what it says and is remembered, and the game survives whatever it is turned into. */
#include <gtest/gtest.h>

#include "base/date_func.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "company/cheat.h"
#include "company/company_base.h"
#include "gfx/fontcache.h"
#include "gui/company/graph_gui.h"
#include "gui/company/subsidy_gui.h"
#include "gui/every_window.h"
#include "gui/options/cheat_gui.h"
#include "gui/options/music_gui.h"
#include "gui/options/music_tracks.h"
#include "gui/options/settings_gui.h"
#include "saveload/saveload_func.h"
#include "settings/game_settings.h"
#include "support/busy_game.h"
#include "support/fresh_game.h"
#include "support/robot.h"
#include "support/temp_directory.h"
#include "vehicle/engine.h"
#include "video/frame.h"

namespace {

// In the order of the window, from top to bottom; ROWS is their number and serves to count from
// the bottom.
enum Rows { MONEY, COMPANY, BULLDOZE, TUNNELS, BUILD_PAUSED, SMALL_AIRPORTS, PRODUCTION, CLIMATE, DATE, ROWS };
// Distances in pixels from the left edge of the window's contents to the two arrows of a row.
enum Arrow { LESS = 25, MORE = 35 };
constexpr int LIST = 2; ///< the widget with the rows

void ClickCheat(Robot &robot, int row, Arrow arrow)
{
	// Other windows may cover this one, and the click would then land on them.
	const Window *w = BringWindowToFrontById(WCL_CHEATS, 0);
	ASSERT_NE(w, nullptr);
	const Rect r = w->GetWidget<NWidgetBase>(0)->GetCurrentRect();
	const int row_height = GetCharacterHeight(FS_NORMAL) + 2;
	// Counted from the bottom, so the height of what stands above the rows does not matter. With
	// rows 12 pixels high, DATE is hit 3 + 12 - 6 = 9 pixels above the bottom and MONEY 3 + 108 -
	// 6 = 105.
	robot.Click({w->left + r.left + arrow, w->top + r.bottom - 3 - (ROWS - row) * row_height + row_height / 2});
}

} // namespace

TRY_WINDOWS(Cheats, {"Cheats", ShowCheatWindow, WCL_CHEATS});

TEST(CheatWindow, DoesWhatItSays)
{
	Robot::Play([](Robot &robot) {
		ShowCheatWindow();
		for (const int row : {DATE, MONEY}) robot.MoveTo(Robot::FindRow(WCL_CHEATS, 0, LIST, row));
		robot.Wait(2);
		// Moves the clock of real time on, which spares the test the wait for the tooltip.
		_realtime_tick += 1000; // the pointer rests there
		robot.Wait(2);
		EXPECT_NE(FindWindowById(WCL_TOOLTIPS, 0), nullptr);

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
		// Trying is enough to be remembered, even though the company stayed the same.
		EXPECT_TRUE(_cheats.switch_company.been_used);

		EXPECT_FALSE(_cheats.crossing_tunnels.been_used);
		// For a cheat that is on or off either arrow switches it, and having been used outlasts
		// switching it off.
		ClickCheat(robot, TUNNELS, LESS);
		EXPECT_TRUE(_cheats.crossing_tunnels.value);
		ClickCheat(robot, TUNNELS, MORE);
		EXPECT_FALSE(_cheats.crossing_tunnels.value);
		EXPECT_TRUE(_cheats.crossing_tunnels.been_used);

		const Year year = _cur_year;
		ClickCheat(robot, DATE, MORE);
		EXPECT_EQ(_cur_year, year + 1);
		// The climates form a ring of four: one step down from 0 leads to 3, and one step up leads
		// back to 0.
		ClickCheat(robot, CLIMATE, LESS);
		EXPECT_EQ(_settings_game.game_creation.landscape, 3);
		ClickCheat(robot, CLIMATE, MORE);
		EXPECT_EQ(_settings_game.game_creation.landscape, 0);
	});
}

TEST(CheatWindow, TurnsABusyGameRound)
{
	constexpr int TICKS = 100;
	const TempDirectory home;
	const std::string file = home.path + "busy.sav";
	{
		// The block ends the busy game before a fresh one starts, so that only the saved file
		// carries it over.
		BusyGame game;
		game.Run(5'000);
		ASSERT_EQ(SaveOrLoad(file, SL_SAVE, NO_DIRECTORY), SL_OK);
	}
	StartAfresh();
	const auto play = [](Robot &robot) {
		// Makes sure that the saved game was really loaded, as the rest would prove little in an
		// empty one.
		ASSERT_EQ(Company::GetNumItems(), static_cast<size_t>(BusyGame::COMPANIES));
		// All these windows stay open during the cheats, so each must cope with figures, cargos
		// and dates that change under it.
		for (void (*open)() : {ShowCheatWindow, ShowMusicWindow, ShowMusicTrackSelection, ShowSubsidiesList,
				 ShowOperatingProfitGraph, ShowIncomeGraph, ShowDeliveredCargoGraph, ShowPerformanceHistoryGraph,
				 ShowCompanyValueGraph, ShowGraphLegend, ShowCargoPaymentRates, ShowCompanyLeagueTable,
				 ShowPerformanceRatingDetail, ShowGameSettings, ShowGameOptions}) {
			open();
		}
		ShowCompany(_local_company);
		ShowCompanyFinances(_local_company);
		const auto click = [&robot](int row, Arrow arrow, int times) {
			for (int i = 0; i < times; i++) {
				ClickCheat(robot, row, arrow);
				robot.Wait(TICKS);
			}
		};
		const Year year = _cur_year;
		// Four steps go once round the climates and end where they began.
		click(CLIMATE, MORE, 4);
		EXPECT_EQ(_settings_game.game_creation.landscape, 0);
		EXPECT_EQ(FindWindowById(WCL_PAYMENT_RATES, 0), nullptr) << "it would show cargos that are gone";
		click(DATE, MORE, 10);
		EXPECT_GE(_cur_year, year + 10);
		click(DATE, LESS, 10);
		// Ten years forward and ten back cancel out; the one year of tolerance is for the time
		// that passes during the waits.
		EXPECT_LE(_cur_year, year + 1);
		Robot::KeepPicture("CheatedGame");
	};
	Robot::Play(play, {"-g", file});
}
