/** Towns, as scripts see them and deal with them. */
#include "town/town.h"

#include "support/script_world.h"

namespace {

// The town every test asks about has its numbers set by hand, so the expected answers don't depend
// on how ScriptWorld made it. The base SetUp must come first, since it provides the town.
class ScriptTowns : public ScriptWorld {
protected:
	void SetUp() override
	{
		ScriptWorld::SetUp();
		this->town->custom_name = "Lowmarsh";
		this->town->population = 1234;
		this->town->house_count = 20;
		// Squared tiles: a tile 10 away (100) is still within the influence, while one 11 away
		// (121) is not.
		this->town->zone_radius_sq = {100};
	}
};

TEST_F(ScriptTowns, TellWhatTheyAre)
{
	Town *t = this->town;
	t->pass_produced_last_month = 300;
	t->pass_moved_last_month = 150;
	// Shares go up to 255 rather than 100, so 128 reads as 50 percent and 255 as 100.
	t->pass_moved_share = 128;
	t->mail_moved_share = 255;
	t->road_works_months = 5;
	t->road_layout = TL_3X3_GRID;
	// Town 1 doesn't exist and shows the answer for a bad number: null for the name, -1 for
	// counts. From (30, 30) to tile 0 it is 30 + 30 = 60 tiles, or 900 + 900 = 1800 squared.
	this->Expect({
		{"AITown.GetTownCount() + \" \" + AITown.IsValidTown(0) + \" \" + AITown.IsValidTown(1)", "1 true false"},
		{"AITown.GetName(0) + \" \" + (AITown.GetName(1) == null)", "Lowmarsh true"},
		{"AITown.GetPopulation(0) + \" \" + AITown.GetHouseCount(0) + \" \" + AITown.GetPopulation(1)", "1234 20 -1"},
		{"AITown.GetLocation(0) == AIMap.GetTileIndex(30, 30) && AITown.GetLocation(1) == AIMap.TILE_INVALID", "true"},
		{"AITown.GetLastMonthProduction(0, 0) + \" \" + AITown.GetLastMonthTransported(0, 0)", "300 150"},
		{"AITown.GetLastMonthTransportedPercentage(0, 0) + \" \" + AITown.GetLastMonthTransportedPercentage(0, 2)",
			"50 100"},
		{"AITown.GetLastMonthProduction(0, 5) + \" \" + AITown.GetLastMonthTransported(0, 32)", "-1 -1"},
		{"AITown.GetRoadReworkDuration(0) + \" \" + AITown.GetRoadLayout(0) + \" \" + AITown.GetRoadLayout(1)",
			"5 3 -1"},
		{"AITown.GetDistanceManhattanToTile(0, 0) + \" \" + AITown.GetDistanceSquareToTile(0, 0)", "60 1800"},
		{"AITown.GetDistanceManhattanToTile(1, 0) + \" \" + AITown.GetDistanceSquareToTile(0, -1)", "-1 -1"},
		{"local t = AITown.GetLocation(0); return AITown.IsWithinTownInfluence(0, t + 10) + \" \" +"
		 "AITile.IsWithinTownInfluence(t + 11, 0) + \" \" + AITown.IsWithinTownInfluence(0, -1)",
			"true false false"},
	});
}

TEST_F(ScriptTowns, ThinkSomethingOfCompanies)
{
	EXPECT_EQ(this->Run("AITown.GetRating(0, 0)"), "0") << "nothing yet";
	// One bit for each company. Until bit 0 is set, company 0 reads as 0, whatever its rating.
	this->town->rated_companies = 1;
	// A bound belongs to the lower step: -400 is still 1 and -399 is 2, 0 is 3 and 1 is 4, 800 is
	// 7 and 801 is 8.
	const std::pair<int, const char *> steps[] = {
		{-1000, "1"}, {-400, "1"}, {-399, "2"}, {0, "3"}, {1, "4"}, {400, "5"}, {600, "6"}, {800, "7"}, {801, "8"}};
	for (const auto &[rating, step] : steps) {
		this->town->ratings[0] = static_cast<int16_t>(rating);
		EXPECT_EQ(this->Run("AITown.GetRating(0, 254)"), step) << rating;
	}
	EXPECT_EQ(this->Run("AITown.GetRating(0, 1) + \" \" + AITown.GetRating(0, 2)"), "0 -1");
}

TEST_F(ScriptTowns, TakeMoneyForThings)
{
	// Each row acts on what the rows before it left, so the order matters: the second statue is
	// refused because the first one stands. Action 256 would pass for action 0 if it were cut to a
	// byte before the check.
	this->Expect({
		{"AITown.IsActionAvailable(0, AITown.TOWN_ACTION_BUILD_STATUE)", "true"},
		{"AITown.PerformTownAction(0, AITown.TOWN_ACTION_BUILD_STATUE)", "true (1)"},
		{"AITown.HasStatue(0)", "true"},
		{"AITown.PerformTownAction(0, AITown.TOWN_ACTION_BUILD_STATUE)", "false ERR_PRECONDITION_FAILED"},
		{"AITown.GetExclusiveRightsCompany(0) + \" \" + AITown.GetExclusiveRightsDuration(0)", "-1 0"},
		{"AITown.PerformTownAction(0, AITown.TOWN_ACTION_BUY_RIGHTS)", "true (1)"},
		{"AITown.GetExclusiveRightsCompany(0) + \" \" + AITown.GetExclusiveRightsDuration(0)", "0 12"},
		{"AITown.PerformTownAction(0, 8)", "false ERR_PRECONDITION_FAILED"},
		{"AITown.PerformTownAction(0, 256)", "false ERR_PRECONDITION_FAILED"},
		{"AITown.PerformTownAction(1, 0)", "false ERR_PRECONDITION_FAILED"},
	});
	this->company->money = 0;
	EXPECT_EQ(this->Run("AITown.IsActionAvailable(0, AITown.TOWN_ACTION_ADVERTISE_LARGE)"), "false");
}

TEST_F(ScriptTowns, StandOnlySomeAirports)
{
	EXPECT_EQ(this->Run("AITown.GetAllowedNoise(0) + \" \" + AITown.GetAllowedNoise(1)"), "2 -1");
	BuildAirport(TileXY(10, 40));
	EXPECT_EQ(this->Run("AITown.GetAllowedNoise(0)"), "1");
	// With this setting the answer is the noise still allowed instead of a number of airports. It
	// may fall below zero: a limit of 4 less the 10 reached gives -6.
	_settings_game.economy.station_noise_level = true;
	this->town->noise_reached = 10;
	EXPECT_EQ(this->Run("AITown.GetAllowedNoise(0)"), "-6");
}

} // namespace
