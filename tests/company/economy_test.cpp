/** Prices follow difficulty, inflation and add-ons. */
#include "company/economy.h"

#include "settings/game_settings.h"
#include "support/company_world.h"

// Changes what prices depend on, calls RecomputePrices and reads the results from _price.
// Difficulty, add-on multipliers and inflation have no effect on the table until that call. Income
// and refunds are negative prices, which shows in how they round.
class Prices : public CompanyWorld {};

TEST_F(Prices, FollowTheDifficulty)
{
	EXPECT_EQ(_price[BPR_RAIL_BUILD], 100);
	EXPECT_EQ(_price[BPR_RAIL_CLEAR], -70);

	// Level 0 takes 3/4 of the middle price and level 2 takes 9/8, both rounded down: -70 becomes
	// -52.5 and then -53, and 100 becomes 112. The station value stays the same.
	const struct {
		uint8_t level;
		int rail, rail_clear, aircraft;
	} cases[] = {{0, 75, -53, 7200}, {2, 112, -79, 10'800}};
	for (const auto &c : cases) {
		_settings_game.difficulty.construction_cost = _settings_game.difficulty.vehicle_costs = c.level;
		RecomputePrices();
		EXPECT_EQ(_price[BPR_RAIL_BUILD], c.rail);
		EXPECT_EQ(_price[BPR_RAIL_CLEAR], c.rail_clear);
		EXPECT_EQ(_price[BPR_AIRCRAFT_RUNNING], c.aircraft);
		EXPECT_EQ(_price[BPR_STATION_VALUE], 100);
	}
}

TEST_F(Prices, FollowAddOns)
{
	// Multipliers are powers of two, so 1 doubles the price. The 40 further down is cut to 16,
	// hence 95 << 16.
	SetPriceBaseMultiplier(BPR_RAIL_BUILD, 1);
	SetPriceBaseMultiplier(BPR_RAIL_CLEAR, -20); // 1/256 is the least
	SetPriceBaseMultiplier(BPR_ROAD_BUILD, 40);
	RecomputePrices();
	EXPECT_EQ(_price[BPR_RAIL_BUILD], 200);
	EXPECT_EQ(_price[BPR_RAIL_CLEAR], -1);
	EXPECT_EQ(_price[BPR_ROAD_BUILD], 95 << 16);
	ResetPriceBaseMultipliers();
	RecomputePrices();

	// Three units at 100, doubled by the shift of 1, make 600.
	EXPECT_EQ(GetPrice(BPR_RAIL_BUILD, 3, nullptr, 1), 600);
	EXPECT_EQ(GetPrice(BPR_RAIL_CLEAR, 1, nullptr, -8), -1);
	EXPECT_EQ(GetPrice(BPR_END, 3, nullptr), 0);
}

TEST_F(Prices, GrowFor170Years)
{
	_economy.price_inflation = 72'089; // 1.1
	RecomputePrices();
	// 72,089 / 65,536 is slightly below 1.1, so rounding down loses one unit.
	EXPECT_EQ(_price[BPR_HOUSE_CLEAR], 1760 - 1);
	EXPECT_EQ(_economy.max_loan, 300'000);

	InitializeEconomy();
	for (int month = 0; month < 12; month++) AddInflation();
	EXPECT_NEAR(static_cast<double>(_economy.price_inflation) / 65'536, 1.02, 0.001);

	const uint64_t before = _economy.price_inflation;
	// After 170 years the check of the date stops inflation; passing false leaves that check out.
	SetDate(ConvertYMDToDate(1950 + 170, 0, 1));
	AddInflation();
	EXPECT_EQ(_economy.price_inflation, before);
	AddInflation(false);
	EXPECT_GT(_economy.price_inflation, before);
}
