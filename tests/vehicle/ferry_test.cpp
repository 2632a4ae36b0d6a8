/** Years of a ferry line: ships, their orders, their timetable and their cargo earn what the books say. */
#include <cstdlib>

#include <gtest/gtest.h>

#include "base/date_func.h"
#include "company/company_base.h"
#include "saveload/state_hash.h"
#include "support/ferry_game.h"
#include "support/fresh_game.h"
#include "support/run_program.h"
#include "support/sound_world.h"
#include "vehicle/ship/ship.h"

namespace {

constexpr int YEARS = 5;

// Time moves one tick per round, so the loop stops at the first tick of the new year, when last
// year's figures have just become complete. The year is copied before the loop, because the global
// one changes under it.
void RunToNewYear(FerryGame &game)
{
	for (const Year year = _cur_year; _cur_year == year;) game.Run(1);
}

TEST(Ferries, EarnWhatTheBooksSayInEveryYear)
{
	FerryGame game({.ferries = 3, .service = true});
	for (int i = 0; i < YEARS; i++) {
		RunToNewYear(game);
		Money profits = 0;
		for (const Ship *ferry : game.ferries) {
			EXPECT_GT(ferry->profit_last_year, 0) << ferry->index << " in " << _cur_year - 1;
			profits += ferry->profit_last_year;
		}
		// Index 1 is the year that has just ended, like profit_last_year, since the loop stops
		// right after New Year.
		const auto &expenses = game.company->expenses_by_year[1]; // income is negative
		const Money balance = expenses[EXPENSES_SHIP_INC] + expenses[EXPENSES_SHIP_RUN];
		// Profits count in 256ths of the books' unit, so profits of 25700 against a balance of
		// -100 leave 100, which is within the one unit allowed for rounding.
		EXPECT_LE(std::abs(static_cast<int64_t>(profits + balance * 256)), 256) << _cur_year - 1;
	}
	EXPECT_EQ(FindFault(), "");
	EXPECT_TRUE(game.ferries.front()->orders->IsCompleteTimetable());
}

TEST(Ferries, BreakDownMoreOftenWithoutService)
{
	const auto count_breakdowns = [](bool service) {
		StartAfresh();
		FerryGame game({.ferries = 3, .service = service});
		for (int i = 0; i < YEARS; i++) RunToNewYear(game);
		return game.breakdowns;
	};
	const int with_service = count_breakdowns(true);
	const int without = count_breakdowns(false);
	EXPECT_GT(with_service, 0);
	// This is integer arithmetic: 5 breakdowns with service give a bound of 7, so 8 are needed
	// without it.
	EXPECT_GT(without, with_service * 3 / 2);
}

TEST(Ferries, SailAlikeOnEveryMachine)
{
	constexpr int A_YEAR = 365 * DAY_TICKS;
	FerryGame game({});
	game.Run(A_YEAR);
	// The other build gets the same number of ticks and prints its hash in hexadecimal, hence base
	// 16.
	const ProgramRun release = RunShell(Quoted(RELEASE_TESTS) + (" ferries " + std::to_string(A_YEAR)));
	EXPECT_EQ(std::strtoull(release.output.c_str(), nullptr, 16), StateHash())
		<< "is the release build of the same sources?";
}

} // namespace
