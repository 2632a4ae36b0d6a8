/** What towns think of companies, and what they do for money. */
#include "base/bitmath_func.h"
#include "catalogue/texts/error.h"
#include "map/unmovable_map.h"
#include "station/station.h"
#include "support/land_world.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "town/town_func.h"
#include "town/town_growth.h"

namespace {

// Checks how the rating of a company moves, what it permits and what a town sells. The fixture
// makes a bare town without houses, and Rating gives a reference into its table, so a test can put
// any rating there before it acts. Act sends the real command, while GetOffered asks which actions
// the company could take at that moment. Several tests call the monthly update themselves, as no
// time passes on its own.
class TownRatings : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		this->town = Town::Create(TileXY(30, 30));
		UpdateTownRadius(this->town);
	}

	int16_t &Rating() { return this->town->ratings[this->company->index]; }
	CommandCost Act(TownActions action)
	{
		return Do(CMD_DO_TOWN_ACTION, 0, TownActionToTake{this->town->index, action});
	}
	// Bit n of the mask stands for action n, so a TownActions value can be given to HasBit.
	unsigned GetOffered() { return GetMaskOfTownActions(nullptr, this->company->index, this->town); }

	Town *town = nullptr;
};

TEST_F(TownRatings, MoveTowardsTheirBoundOnly)
{
	// The bound is a ceiling for gains and a floor for losses. 790 + 200 stops at 800, but 850 is
	// already beyond it and stays, rather than being pulled back to 800.
	static constexpr struct {
		int16_t before;
		int add;
		int bound;
		int16_t after;
	} CASES[] = {{790, 200, 800, 800}, {850, 200, 800, 850}, {500, 20, 800, 520}, {150, -140, -1000, 10},
		{-90, -50, -100, -100}, {-300, -50, -100, -300}};
	for (const auto &c : CASES) {
		this->Rating() = c.before;
		ChangeTownRating(this->town, c.add, c.bound, DCF_NONE);
		EXPECT_EQ(this->Rating(), c.after) << c.before;
	}
	EXPECT_TRUE(HasBit(this->town->rated_companies, this->company->index));
}

TEST_F(TownRatings, AreOnlyRememberedDuringATest)
{
	this->Rating() = 100;
	SetTownRatingTestMode(true);
	ChangeTownRating(this->town, -50, RATING_MINIMUM, DCF_NONE);
	// Test mode nests. Both losses add up to 100 - 50 - 50 = 0, and the first switch off below
	// must not forget them yet; only the second one does.
	SetTownRatingTestMode(true);
	ChangeTownRating(this->town, -50, RATING_MINIMUM, DCF_NONE);
	SetTownRatingTestMode(false);
	EXPECT_EQ(CheckforTownRating(DCF_NONE, this->town, ROAD_REMOVE).GetErrorMessage(), TXT_ERROR_TOWN_REFUSES);
	SetTownRatingTestMode(false);
	EXPECT_EQ(this->Rating(), 100);
	EXPECT_TRUE(CheckforTownRating(DCF_NONE, this->town, ROAD_REMOVE).Succeeded());

	// A new test must start from the real 100, not from the 0 remembered by the last one.
	SetTownRatingTestMode(true);
	EXPECT_TRUE(CheckforTownRating(DCF_NONE, this->town, ROAD_REMOVE).Succeeded());
	SetTownRatingTestMode(false);
}

TEST_F(TownRatings, DecideWhatMayGoAndCome)
{
	// Rows go by tolerance, columns by the value of the check type. The number itself is enough:
	// at tolerance 0, a rating of 15 can't remove a road and 16 can.
	static constexpr int NEEDED[3][2] = {{16, 144}, {64, 208}, {112, 400}};
	for (uint8_t tolerance = 0; tolerance < 3; tolerance++) {
		_settings_game.difficulty.town_council_tolerance = tolerance;
		for (const TownRatingCheckType type : {ROAD_REMOVE, TUNNELBRIDGE_REMOVE}) {
			this->Rating() = static_cast<int16_t>(NEEDED[tolerance][type] - 1);
			EXPECT_TRUE(CheckforTownRating(DCF_NONE, this->town, type).Failed());
			this->Rating()++;
			EXPECT_TRUE(CheckforTownRating(DCF_NONE, this->town, type).Succeeded());
		}
	}
	// The tolerance is still 2 from the loop. A site 19 tiles away is under this town, one 20
	// tiles away is not, so there the bad rating doesn't count.
	this->Rating() = -200;
	EXPECT_TRUE(CheckIfAuthorityAllowsNewStation(TileXY(40, 39), DCF_NONE).Failed());
	EXPECT_TRUE(CheckIfAuthorityAllowsNewStation(TileXY(40, 40), DCF_NONE).Succeeded());
	this->Rating() = -199;
	EXPECT_TRUE(CheckIfAuthorityAllowsNewStation(TileXY(40, 39), DCF_NONE).Succeeded());
}

TEST_F(TownRatings, FollowServiceEachMonth)
{
	const Company *rival = DoStartupNewCompany(false);
	const auto build = [this](Owner owner, uint8_t time_since_load) {
		Station *st = Station::Create(TileXY(31, 30));
		st->owner = owner;
		st->town = this->town;
		st->time_since_load = time_since_load;
	};
	// 20 still counts as served and 21 no longer does, hence the single active station. The first
	// rating stops at 1000, the other loses 13 in all.
	build(this->company->index, 20);
	build(rival->index, 21);
	this->Rating() = 995;
	this->town->ratings[rival->index] = 198;
	EXPECT_EQ(UpdateTownRatings(this->town, StationsInRows()), 1u);
	EXPECT_EQ(this->Rating(), 1000);
	EXPECT_EQ(this->town->ratings[rival->index], 185);
}

TEST_F(TownRatings, CanBeBought)
{
	_random.SetSeed(1);
	const Money price = _price[BPR_TOWN_ACTION] * 175 / 256;
	bool was_found_out = false;
	for (int i = 0; i < 100 && !was_found_out; i++) {
		// Set anew each time, as a bribe that works leaves 800, where no further one is offered.
		this->Rating() = 700;
		EXPECT_EQ(this->Act(TOWN_ACTION_BRIBE).GetCost(), price);
		was_found_out = this->town->ban_months[this->company->index] != 0;
		EXPECT_EQ(this->Rating(), was_found_out ? -50 : 800);
		EXPECT_FALSE(HasBit(this->GetOffered(), TOWN_ACTION_BRIBE));
	}
	EXPECT_TRUE(was_found_out);
	EXPECT_EQ(this->GetOffered(), 0u);
	for (int month = 0; month < 6; month++) TownsMonthlyLoop();
	EXPECT_EQ(this->GetOffered(), 0xFFu);
}

TEST_F(TownRatings, AreNotAllThatMoneyBuys)
{
	const CompanyID company = this->company->index;
	EXPECT_TRUE(this->Act(TOWN_ACTION_BUILD_STATUE).Succeeded());
	EXPECT_TRUE(IsUnmovableTile(this->town->centre_tile, UNMOVABLE_STATUE));
	EXPECT_TRUE(IsTileOwner(this->town->centre_tile, company));
	EXPECT_FALSE(HasBit(this->GetOffered(), TOWN_ACTION_BUILD_STATUE));

	EXPECT_TRUE(this->Act(TOWN_ACTION_FUND_BUILDINGS).Succeeded());
	EXPECT_TRUE(this->town->IsGrowing());
	EXPECT_TRUE(this->Act(TOWN_ACTION_BUY_RIGHTS).Succeeded());
	// Looks before each month passes: funding reads 3, 2, 1 and then 0, while the rights last
	// through all twelve looks and end with the twelfth month.
	for (int month = 0; month < 12; month++) {
		EXPECT_EQ(this->town->exclusive_company, company);
		EXPECT_EQ(this->town->funding_months, std::max(3 - month, 0));
		TownsMonthlyLoop();
	}
	EXPECT_EQ(this->town->exclusive_company, INVALID_COMPANY);

	// The offer counts 200 station values on top of the cash, so this sum is exactly the price of
	// the third action. One unit less clears bit 2 and turns 0x7 into 0x3.
	this->company->money = _price[BPR_TOWN_ACTION] * 9 / 256 - _price[BPR_STATION_VALUE] * 200;
	EXPECT_EQ(this->GetOffered(), 0x7u);
	this->company->money -= 1;
	EXPECT_EQ(this->GetOffered(), 0x3u);
}

} // namespace
