/** How companies are judged, and good and bad times. */
#include "company/performance.h"

#include "settings/game_settings.h"
#include "support/cargo_world.h"

// Sets up a company's stations, lorries, money and quarterly history, then compares the rating
// with points worked out by hand. UpdateCompanyRatingAndValue leaves what it measured in
// _score_part and, when told to update, writes to history[0]. A second fixture runs the monthly
// loop through a recession.
class Performance : public CargoWorld {};

TEST_F(Performance, BeginsWithWhatWasNotBorrowed)
{
	// 250,000 less the loan of 100,000 is 150,000, which brings 30 of 50 points; nothing else
	// scores yet.
	EXPECT_EQ(UpdateCompanyRatingAndValue(this->company, false), 30);
	// Money less loan is 0, but the value is never below 1. Passing false leaves the loan out.
	EXPECT_EQ(CalculateCompanyValue(this->company), 1);
	EXPECT_EQ(CalculateCompanyValue(this->company, false), 100'000);
}

TEST_F(Performance, IsMeasuredInNineParts)
{
	this->station->facilities = FACILITY_TRUCK_STOP | FACILITY_DOCK;
	// 20 is still recent enough for the station to count; the deserted one with 21 is not.
	this->station->time_since_load = 20;
	Station *deserted = this->MakeStation(TileXY(5, 5));
	deserted->facilities = FACILITY_BUS_STOP;
	deserted->time_since_load = deserted->time_since_unload = 21;

	const struct {
		Date age;
		// Vehicles count if they made a profit, which is two here. The lowest profit is taken from
		// those older than 730 days, so the loss of the third doesn't matter.
		int profit;
	} lorries[] = {{731, 6'000}, {731, 5'000}, {730, -1'000}};
	for (const auto &lorry : lorries) {
		RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
		v->age = lorry.age;
		// Vehicle profits are kept in 1/256 of a unit.
		v->profit_last_year = lorry.profit * 256;
		v->value = 1'001;
	}

	this->company->money = 2'000'000;
	this->company->loan = 50'000;
	this->company->cargo_types = 0b10110;
	this->company->history[0] = {.income = 70'000, .expenses = -10'000, .delivered_cargo = 4'000};
	this->company->history[1] = {.income = 25'000, .expenses = -5'000, .delivered_cargo = 1'000};
	this->company->history[2] = {.income = -1'000, .delivered_cargo = 9'000}; // before the company's time
	this->company->history_count = 2;

	/* What was measured, and its points. */
	const int parts[][2] = {
		{2, 1}, {2, 2}, {5'000, 50}, {20'000, 20}, {60'000, 60}, {5'000, 50}, {3, 18}, {2'000'000, 10}, {200'000, 40}};
	int total = 0;
	const int rating = UpdateCompanyRatingAndValue(this->company, true);
	for (int i = 0; i < SCORE_TOTAL; i++) {
		EXPECT_EQ(_score_part[this->company->index][i], parts[i][0]) << i;
		total += parts[i][1];
	}
	EXPECT_EQ(rating, total);
	EXPECT_EQ(this->company->history[0].performance, total);
	// All three facilities count here, even the deserted one, each at 25 times the station price
	// of 100. A vehicle counts half as much again as its value: 1,001 becomes 1,501.
	EXPECT_EQ(this->company->history[0].company_value, 2'000'000 - 50'000 + 3 * 100 * 25 + 3 * 1'501);
	EXPECT_EQ(this->company->cargo_types, 0u);
}

class EconomicCycle : public CompanyWorld {};

TEST_F(EconomicCycle, GoesFromGoodToBadTimesAndBack)
{
	_settings_game.difficulty.economy = 1;
	_economy.cycle = 2;
	CompaniesMonthlyLoop();
	EXPECT_FALSE(_economy.IsRecession());
	int bad_months = 0;
	// The first call in the loop brings the recession, and each later one that still finds it adds
	// a month.
	for (CompaniesMonthlyLoop(); _economy.IsRecession(); CompaniesMonthlyLoop()) bad_months++;
	EXPECT_GE(bad_months, 9);
	EXPECT_LE(bad_months, 12);
	EXPECT_GE(_economy.cycle, 312);

	_economy.cycle = -3;
	// With this setting off, a recession already under way ends with the next month.
	_settings_game.difficulty.economy = 0;
	CompaniesMonthlyLoop();
	EXPECT_GE(_economy.cycle, 312);
}
