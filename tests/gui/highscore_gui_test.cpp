/** The pictures at the end of a game, and the list of subsidies. */
#include <gtest/gtest.h>

#include "base/date_func.h"
#include "cargo/subsidy.h"
#include "command/acting.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/highscore.h"
#include "gui/building_site.h"
#include "gui/company/highscore_gui.h"
#include "gui/company/subsidy_gui.h"
#include "gui/console/console_func.h"
#include "gui/every_window.h"
#include "saveload/state_hash.h"
#include "settings/game_settings.h"
#include "town/town.h"
#include "viewport/viewport_func.h"

namespace {

constexpr Year LAST_YEAR = 2051; ///< begins with the end of the game

void Rate(int performance) { Company::Get(_local_company)->history[0].performance = performance; }

void OpenHighscores()
{
	for (const int performance : {400, 999, 700, 30}) {
		Rate(performance);
		SaveHighScoreValue(Company::Get(_local_company));
	}
	ShowHighscoreTable(_settings_game.difficulty.diff_level, 1);
}

// The value is a template parameter, so that each ending is a plain function without arguments, as
// the table of pictures wants it.
template <int PERFORMANCE>
void OpenEnd()
{
	Rate(PERFORMANCE);
	ShowEndGameChart();
}

/** A service between two towns. */
void AddSubsidy(TownID from, TownID to, CompanyID winner)
{
	Subsidy *s = Subsidy::Create();
	s->cargo_type = 0;
	s->remaining = 7;
	// INVALID_COMPANY means that nobody has won it yet.
	s->awarded = winner;
	s->src_type = s->dst_type = ST_TOWN;
	s->src = from;
	s->dst = to;
}

void OpenSubsidies()
{
	AddSubsidy(0, 1, INVALID_COMPANY);
	AddSubsidy(1, 0, INVALID_COMPANY);
	AddSubsidy(1, 0, _local_company);
	ShowSubsidiesList();
}

} // namespace

TRY_WINDOWS(EndOfGame, {"Subsidies", OpenSubsidies, WCL_SUBSIDIES_LIST},
	{"NoSubsidies", ShowSubsidiesList, WCL_SUBSIDIES_LIST});

/** They fill the screen, so what is asked of other windows doesn't suit them. */
TEST(EndOfGame, ShowsPictures)
{
	struct {
		const char *name;
		void (*open)();
		WindowClass cls;
	} static constexpr pictures[] = {
		{"EndOfGame", OpenEnd<500>, WCL_ENDSCREEN},
		{"EndOfBestGame", OpenEnd<1000>, WCL_ENDSCREEN},
		{"Highscores", OpenHighscores, WCL_HIGHSCORE},
	};
	for (const auto &picture : pictures) {
		PlayOnBuildingSite([&](Robot &robot) {
			picture.open();
			robot.Wait();
			const Window *w = FindWindowByClass(picture.cls);
			ASSERT_NE(w, nullptr);
			EXPECT_EQ(w->width, 640);
			EXPECT_EQ(w->height, 480);
			Robot::KeepPicture(picture.name);
		});
	}
}

TEST(EndOfGame, GoesOnAsIfNothingHadHappened)
{
	// Plays from the last day before LAST_YEAR for 1000 ticks and returns the hash of the state.
	// One run has a player who clicks the pictures away, the other a spectator; equal hashes show
	// that the pause and the pictures left no trace in the game.
	const auto play = [](bool with_player, bool paused) {
		uint64_t hash = 0;
		PlayOnBuildingSite([&](Robot &robot) {
			if (!with_player) SetLocalCompany(COMPANY_SPECTATOR);
			// Months count from 0, so this is 31 December.
			SetDate(ConvertYMDToDate(LAST_YEAR - 1, 11, 31));
			// The counter has 16 bits and wraps: from 65000 the end is at 464. The loop below
			// therefore waits for equality and not for a greater value.
			const uint16_t end = _tick_counter + 1000;
			// The limit lets the run of a spectator go on without a picture; the waits must not
			// run past the tick at which the run ends.
			for (int frames = 0; frames < 200 && FindWindowByClass(WCL_ENDSCREEN) == nullptr; frames++) robot.Wait();
			if (with_player) {
				EXPECT_EQ(_pause_mode, PM_PAUSED_NORMAL);
				robot.Click({300, 300});
				robot.Wait();
				EXPECT_NE(FindWindowByClass(WCL_HIGHSCORE), nullptr);
				EXPECT_EQ(FindWindowByClass(WCL_MAIN_TOOLBAR), nullptr);
				robot.Click({300, 300});
				EXPECT_NE(FindWindowByClass(WCL_MAIN_TOOLBAR), nullptr);
			}
			EXPECT_EQ(_pause_mode, PM_UNPAUSED);
			while (_tick_counter != end) robot.Wait();
			// The hash is taken before the part below, which only one of the two runs plays.
			hash = StateHash();
			if (!paused) return;

			// Closing the table lifts only the pause that the end of the game set; one by the
			// player stays.
			_pause_mode = PM_PAUSED_NORMAL; // by the player, who then looks at the table
			ShowHighscoreTable(0);
			robot.Wait();
			robot.Click({300, 300});
			EXPECT_EQ(_pause_mode, PM_PAUSED_NORMAL);

			ShowEndGameChart();
			IConsoleCmdExec("save end");
			IConsoleCmdExec("load end.sav");
			robot.Wait(3);
			EXPECT_EQ(FindWindowByClass(WCL_ENDSCREEN), nullptr) << "another game has begun";
			EXPECT_NE(FindWindowByClass(WCL_MAIN_TOOLBAR), nullptr);
			ShowEndGameChart(); // and leaves the program
		});
		return hash;
	};
	EXPECT_EQ(play(true, true), play(false, false));
}

TEST(SubsidyList, LeadToTheirPlaces)
{
	PlayOnBuildingSite([](Robot &robot) {
		const TileIndex places[] = {TileXY(12, 50), TileXY(50, 12)};
		TownID towns[2];
		for (int i = 0; i < 2; i++) towns[i] = Town::Create(places[i])->index;
		AddSubsidy(towns[0], towns[1], INVALID_COMPANY);
		ShowSubsidiesList();
		robot.Wait();
		for (const TileIndex place : places) { // the second click leads on
			// An offer has one line for both towns: the first click goes to its source and the
			// next to its destination.
			robot.ClickRow(WCL_SUBSIDIES_LIST, 0, 0, 1);
			robot.Wait(300);
			// This returns false when the view is already there.
			EXPECT_FALSE(ScrollMainWindowToTile(place, true));
		}
		robot.ClickRow(WCL_SUBSIDIES_LIST, 0, 0, 4); // none was won
		robot.Wait(10);
		EXPECT_FALSE(ScrollMainWindowToTile(places[1], true));
	});
}

TEST(SubsidyList, ForgetsWhatAClosedCompanyHadWon)
{
	PlayOnBuildingSite([](Robot &robot) {
		const TownID town = Town::Create(TileXY(12, 50))->index;
		Company *rival = DoStartupNewCompany(false);
		for (int i = 0; i < 3; i++) AddSubsidy(town, town, rival->index);
		ShowSubsidiesList();
		robot.Wait();
		CloseDownCompany(rival);
		robot.Wait();
		// With nothing won, the list has five rows, of which the last says so; the three lines of
		// the rival must be gone.
		EXPECT_EQ(FindWindowById(WCL_SUBSIDIES_LIST, 0)->vscroll.count, 5);
	});
}
