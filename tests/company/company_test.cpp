/** Companies are founded, named, pay, are judged, and end. */
#include "settings/game_settings.h"
#include "support/company_world.h"

#include <set>

#include "catalogue/texts/common.h"
#include "catalogue/texts/company.h"
#include "company/manager_face.h"
#include "company/performance.h"
#include "text/strings_func.h"

// Founds companies in a CompanyWorld and puts them through payments, ticks and monthly loops. The
// tests keep the pointer that DoStartupNewCompany returns and read the results from the company's
// own fields. Dates and settings are set before the loop that depends on them.
class Companies : public CompanyWorld {};

TEST_F(Companies, AreAllDifferent)
{
	std::set<Colours> colours;
	std::set<std::string> presidents;
	for (int i = 0; i < MAX_COMPANIES; i++) {
		const Company *c = DoStartupNewCompany(false);
		ASSERT_NE(c, nullptr);
		EXPECT_TRUE(colours.insert(c->colour).second);
		EXPECT_TRUE(presidents.insert(GetString(TXT_COMMON_NAME_OF_PRESIDENT, {c->index})).second);
		EXPECT_TRUE(IsValidCompanyManagerFace(c->manager_face));
		EXPECT_EQ(c->money, 100'000);
	}
	// Every place is taken by now, so founding one more returns null.
	EXPECT_EQ(DoStartupNewCompany(false), nullptr);
}

TEST_F(Companies, PayFractions)
{
	const Company *c = DoStartupNewCompany(false);
	// Whole units are booked and the rest is kept in 1/256. From 100, a cost of 300 (256 + 44)
	// books 1 and leaves 56. From 10, a cost of 20 must borrow: 1 is booked and 10 - 20 + 256 =
	// 246 is left.
	const struct {
		uint8_t fraction;
		int cost, booked;
		uint8_t left;
	} cases[] = {{100, 300, 1, 56}, {100, 50, 0, 50}, {10, 20, 1, 246}, {0, -256, -1, 0}};
	for (const auto &t : cases) {
		Company::Get(c->index)->money_fraction = t.fraction;
		const Money before = c->money;
		SubtractMoneyFromCompanyFract(c->index, CommandCost(EXPENSES_TRAIN_RUN, t.cost));
		EXPECT_EQ(before - c->money, t.booked) << t.cost;
		EXPECT_EQ(c->money_fraction, t.left) << t.cost;
	}
	EXPECT_EQ(c->cur_quarter.expenses, -1);
	EXPECT_EQ(c->expenses_by_year[0][EXPENSES_TRAIN_RUN], 1);
}

TEST_F(Companies, GetTheirNameWhenTheyBuild)
{
	Company *c = DoStartupNewCompany(false);
	// One full round of ticks, so that the company has had its turn and is still unnamed.
	for (int i = 0; i < MAX_COMPANIES; i++) OnTick_Companies();
	EXPECT_EQ(c->name_id, TXT_COMPANY_UNNAMED);
	c->last_build_tile = TileXY(5, 5);
	for (int i = 0; i < MAX_COMPANIES; i++) OnTick_Companies();
	EXPECT_EQ(c->name_id, TXT_COMPANY_GENERATED_NAME_SURNAME);
	EXPECT_EQ(c->name_seed, c->president_name_seed);
}

TEST_F(Companies, PayTheirLoanByTheMonth)
{
	const Company *c = DoStartupNewCompany(false);
	_settings_game.economy.inflation = false;
	for (int month = 0; month < 12; month++) {
		SetDate(ConvertYMDToDate(1951, month, 1));
		CompaniesMonthlyLoop();
	}
	// A twelfth of 2,000 isn't whole, so the monthly rounding has to even out over the year.
	EXPECT_EQ(c->expenses_by_year[0][EXPENSES_LOAN_INT], 2'000);
	EXPECT_EQ(c->expenses_by_year[0][EXPENSES_OTHER], 12 * 25);
}
