/** The finances of companies: what the table shows, and what borrowing and repaying does. */
#include <gtest/gtest.h>

#include "base/date_func.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/economy.h"
#include "gfx/cursor.h"
#include "gui/building_site.h"
#include "gui/every_window.h"
#include "saveload/state_hash.h"
#include "settings/client_settings.h"

namespace {

// The finances window has its company as number, which is why the clicks below can name it with a
// plain 0.
constexpr auto PLAYER = static_cast<CompanyID>(0);

/* Widgets. */
constexpr int TOGGLE_SIZE = 1;
constexpr int BORROW = 14;
constexpr int REPAY = 15;

/** With large sums in all years. */
void OpenFinances()
{
	Company *c = Company::Get(PLAYER);
	// Founded five years back, so that the company has a past for the earlier columns.
	c->founding_year = _cur_year - 5;
	c->money = 123'456'789'012;
	for (auto &year : c->expenses_by_year) {
		Money amount = -2'000'000'000;
		// The sum grows before it is stored and starts again in each year: -1,666,666,667, then
		// -1,333,333,334, and so on. The sixth is -2 and the seventh 333,333,331, so long figures
		// of both signs appear.
		for (Money &expense : year) expense = amount += 333'333'333;
	}
	ShowCompanyFinances(PLAYER);
}

/** Their columns have no room for all figures. */
void OpenFinancesOfTheRich()
{
	OpenFinances();
	for (auto &year : Company::Get(PLAYER)->expenses_by_year) {
		for (Money &expense : year) expense = expense * 1'000'000;
	}
}

void OpenGroupedFinances()
{
	// Has to be set before the window opens, which is then laid out with groups from the start.
	_settings_client.gui.expenses_layout = true;
	OpenFinances();
}

void OpenSmallFinances()
{
	OpenFinances();
	FindWindowById(WCL_FINANCES, PLAYER)->OnClick({}, TOGGLE_SIZE, 1);
}

// Plays a script in a fresh game and returns a hash of the state at its end. The game is paused,
// so that time can't make a difference: one script below waits for frames, the other doesn't.
uint64_t HashAfter(const std::function<void(Robot &)> &script)
{
	uint64_t hash = 0;
	PlayOnBuildingSite([&](Robot &robot) {
		_pause_mode = PM_PAUSED_NORMAL;
		script(robot);
		// Taken inside the script, while its game is still there.
		hash = StateHash();
	});
	return hash;
}

} // namespace

TRY_WINDOWS(Finances, {"Finances", OpenFinances, WCL_FINANCES}, {"FinancesGrouped", OpenGroupedFinances, WCL_FINANCES},
	{"FinancesSmall", OpenSmallFinances, WCL_FINANCES}, {"FinancesOfTheRich", OpenFinancesOfTheRich, WCL_FINANCES});

TEST(Finances, BorrowAndRepay)
{
	const uint64_t clicked = HashAfter([](Robot &robot) {
		ShowCompanyFinances(PLAYER);
		robot.Click(WCL_FINANCES, 0, REPAY);
		robot.Wait();
		robot.Click(WCL_FINANCES, 0, REPAY);
		robot.Wait();
		robot.Click(WCL_FINANCES, 0, BORROW);
		// Ctrl makes this one click borrow all that can be had, which is LOAN_ALL in the script
		// below.
		_ctrl_pressed = true;
		robot.Click(WCL_FINANCES, 0, BORROW);
		_ctrl_pressed = false;
		robot.Wait();
		EXPECT_EQ(Company::Get(PLAYER)->loan, _economy.max_loan);
		EXPECT_TRUE(FindWindowById(WCL_FINANCES, 0)->IsWidgetDisabled(BORROW));
	});
	// The same steps as commands, in the same order: twice back, once more, then all. Equal hashes
	// show that the buttons do this and nothing else.
	EXPECT_EQ(clicked, HashAfter([](Robot &) {
		const auto change = [](LoanMethod method, Command<LoanChange> command) {
			EXPECT_TRUE(DoCommandP(0, LoanChange{method}, command).Succeeded());
		};
		change(LOAN_STEP, CMD_DECREASE_LOAN);
		change(LOAN_STEP, CMD_DECREASE_LOAN);
		change(LOAN_STEP, CMD_INCREASE_LOAN);
		change(LOAN_ALL, CMD_INCREASE_LOAN);
	}));
}

TEST(Finances, FollowTheirSettingsAndTheirPlayer)
{
	PlayOnBuildingSite([](Robot &robot) {
		ShowCompanyFinances(PLAYER);
		robot.Wait();
		Window *w = FindWindowById(WCL_FINANCES, 0);
		const int height = w->height;
		_economy.max_loan = 2'150'000; // it grows with the prices
		EXPECT_TRUE(FindFaults(w).empty());
		_settings_client.gui.expenses_layout = true;
		w->SetDirty();
		robot.Wait(2);
		// Grouping makes the window 3 * 22 = 66 pixels higher than before.
		EXPECT_EQ(w->height, height + 3 * (10 + 12)); // three lines with sums
		const int width = w->width;
		Company::Get(PLAYER)->money = Money(1) << 60;
		// The window isn't marked dirty here, so it has to notice by itself that
		// 1,152,921,504,606,846,976 needs more room.
		robot.Wait(400);
		EXPECT_GT(w->width, width);
		_local_company = COMPANY_SPECTATOR;
		w->SetDirty();
		robot.Wait(2);
		// The groups are still on, so the height is compared with the grouped one: without the
		// buttons it has to be less.
		EXPECT_LT(w->height, height + 3 * (10 + 12)) << "spectators can borrow";
	});
}
