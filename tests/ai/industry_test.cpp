/** Cargos, the industries that make them, and subsidies, as scripts see them. */
#include "base/date_func.h"
#include "cargo/subsidy.h"
#include "industry/industry.h"
#include "support/script_world.h"

namespace {

// Each test sets the world up directly in C++ and then hands Expect pairs of a script snippet and
// the text it must yield. The snippets run in order in one world, so later ones build on what
// earlier ones have changed.
class ScriptIndustries : public ScriptWorld {
protected:
	void SetUp() override
	{
		ScriptWorld::SetUp();
		// Industries are called after their town, hence "Lowmarsh Coal Mine" below.
		this->town->custom_name = "Lowmarsh";
		this->Name("here", TileXY(10, 10));
	}
};

TEST_F(ScriptIndustries, MakeAndTakeCargo)
{
	// Industries are numbered in the order in which they are founded: the mine is 0 and the power
	// station 1. Number 2 stands for one that doesn't exist.
	Industry *mine = Found(COAL_MINE, TileXY(10, 10));
	Industry *station = Found(POWER_STATION, TileXY(10, 50));
	// The lines below write through both pointers, so the test must stop here if either is null.
	ASSERT_TRUE(mine != nullptr && station != nullptr);
	mine->last_month_production[0] = 100;
	mine->last_month_transported[0] = 70;
	// The percentage comes from this field and not from the two amounts: 180 of 255 is 70.6, which
	// reads as 71, whereas 70 of 100 would read as 70.
	mine->last_month_transported_share[0] = 180;
	station->incoming_waiting[0] = 5;
	// The number of stations around the mine is asked before and after one is built two tiles
	// away, so those snippets must keep their order. Where there is no answer, as for cargo 99, or
	// for a stockpile of coal at the mine that doesn't take any, the result is -1.
	this->Expect({
		{"AIIndustry.GetIndustryCount() + \" \" + AIIndustry.IsValidIndustry(1) + \" \" + "
		 "AIIndustry.IsValidIndustry(2)",
			"2 true false"},
		{"AIIndustry.GetName(0) + \" \" + (AIIndustry.GetName(2) == null)", "Lowmarsh Coal Mine true"},
		{"AIIndustry.GetLocation(0) == here && AIIndustry.GetLocation(2) == -1", "true"},
		{"AIIndustry.GetLastMonthProduction(0, 1) + \" \" + AIIndustry.GetLastMonthTransported(0, 1) + \" \" + "
		 "AIIndustry.GetLastMonthTransportedPercentage(0, 1)",
			"100 70 71"},
		{"AIIndustry.GetLastMonthProduction(1, 1) + \" \" + AIIndustry.GetLastMonthTransported(0, 99) + \" \" + "
		 "AIIndustry.GetLastMonthTransportedPercentage(2, 1)",
			"-1 -1 -1"},
		{"AIIndustry.IsCargoAccepted(1, 1) + \" \" + AIIndustry.IsCargoAccepted(0, 1) + \" \" + "
		 "AIIndustry.IsCargoAccepted(1, 255)",
			"true false false"},
		{"AIIndustry.GetStockpiledCargo(1, 1) + \" \" + AIIndustry.GetStockpiledCargo(0, 1)", "5 -1"},
		{"AIIndustry.GetDistanceManhattanToTile(0, here + 7) + \" \" + AIIndustry.GetDistanceSquareToTile(0, here + 7)",
			"7 49"},
		{"AIIndustry.GetDistanceManhattanToTile(2, here)", "-1"},
		{"AIIndustry.GetIndustryType(0) + \" \" + AIIndustry.GetIndustryType(2)", "0 64"},
		{"AIIndustry.GetAmountOfStationsAround(0)", "0"},
		{"AIRail.SetCurrentRailType(0); return AIRail.BuildRailStation(here - 2, 1, 1, 1, AIStation.STATION_NEW)",
			"true (1)"},
		{"AIIndustry.GetAmountOfStationsAround(0) + \" \" + AIIndustry.GetAmountOfStationsAround(2)", "1 -1"},
		{"AIIndustry.HasDock(0) || AIIndustry.HasHeliport(0) || AIIndustry.IsBuiltOnWater(0)", "false"},
		{"AIIndustry.GetDockLocation(0)", "-1"},
	});
}

TEST_F(ScriptIndustries, StandInTheSeaWithAStation)
{
	// The land must be at sea level before the conversion, which would otherwise leave it dry, and
	// the rig needs water to stand in.
	for (TileIndex corner : TileArea(TileXY(1, 1), 20, 20)) SetTileHeight(corner, 0);
	ConvertGroundTilesIntoWaterTiles();
	ASSERT_NE(Found(OIL_RIG, TileXY(6, 6)), nullptr);
	// The rig brings a station of its own, whose one tile serves as both dock and heliport.
	this->Expect({
		{"AIIndustry.IsBuiltOnWater(0) && AIIndustry.HasDock(0) && AIIndustry.HasHeliport(0)", "true"},
		{"AITile.IsStationTile(AIIndustry.GetDockLocation(0)) && "
		 "AIIndustry.GetHeliportLocation(0) == AIIndustry.GetDockLocation(0)",
			"true"},
	});
}

TEST_F(ScriptIndustries, AreBuiltOrLookedFor)
{
	// A reference, so each assignment below changes the game's setting itself, and the snippets
	// that follow see the new rule.
	auto &raw_rule = _settings_game.construction.raw_industry_construction;
	raw_rule = RAW_FORBIDDEN;
	// The rule concerns raw industries only. The coal mine, type 0, has no price and can't be
	// built, while the power station, type 1, still can. Tile 63 lies on the border of the map and
	// is refused whatever the type. Type 64 is the first number beyond the valid ones.
	this->Expect({
		{"AIIndustryType.IsValidIndustryType(0) && !AIIndustryType.IsValidIndustryType(64)", "true"},
		{"AIIndustryType.GetName(1) + \" \" + (AIIndustryType.GetName(64) == null)", "Power Station true"},
		{"AIIndustryType.GetProducedCargo(0).HasItem(1) && AIIndustryType.GetAcceptedCargo(0).IsEmpty()", "true"},
		{"AIIndustryType.GetProducedCargo(64) == null", "true"},
		{"AIIndustryType.IsRawIndustry(0) && !AIIndustryType.IsRawIndustry(1)", "true"},
		{"AIIndustryType.ProductionCanIncrease(0) + \" \" + AIIndustryType.ProductionCanIncrease(11)", "true false"},
		{"AIIndustryType.GetConstructionCost(0) + \" \" + (AIIndustryType.GetConstructionCost(1) > 0)", "-1 true"},
		{"AIIndustryType.HasDock(5) && AIIndustryType.HasHeliport(5) && AIIndustryType.IsBuiltOnWater(5)", "true"},

		{"AIIndustryType.BuildIndustry(1, here)", "true (1)"},
		{"AIIndustry.GetIndustryType(0)", "1"},
		{"AIIndustryType.BuildIndustry(1, 63)", "false ERR_PRECONDITION_FAILED"},
		{"AIIndustryType.BuildIndustry(0, here + 30)", "false ERR_PRECONDITION_FAILED"},
		{"AIIndustryType.ProspectIndustry(0) || AIIndustryType.ProspectIndustry(1)", "false ERR_PRECONDITION_FAILED"},
	});
	raw_rule = RAW_AS_OTHERS;
	this->Expect({
		{"AIIndustryType.CanBuildIndustry(0) && !AIIndustryType.CanProspectIndustry(0)", "true"},
		{"AIIndustryType.BuildIndustry(0, here + 40)", "true (1)"},
	});
	// Now the mine can be had only without choosing a tile: ProspectIndustry works and
	// CanBuildIndustry says no.
	raw_rule = RAW_BY_PROSPECTING;
	this->Expect({
		{"AIIndustryType.CanProspectIndustry(0) && !AIIndustryType.CanBuildIndustry(0)", "true"},
		{"AIIndustryType.ProspectIndustry(0)", "true (1)"},
	});
}

TEST_F(ScriptIndustries, KnowTheirCargos)
{
	// Having one of the classes asked for is enough, so passengers match passengers or mail.
	// 100000 units must earn 1000 times as much as 100, which an overflow on the way would spoil.
	// A time of -1 counts like a very long one, not like day 0.
	this->Expect({
		{"AICargo.IsValidCargo(0) + \" \" + AICargo.IsValidCargo(31) + \" \" + AICargo.IsValidCargo(255)",
			"true false false"},
		{"AICargo.GetCargoLabel(0) + \" \" + AICargo.GetCargoLabel(1) + \" \" + (AICargo.GetCargoLabel(32) == null)",
			"PASS COAL true"},
		{"AICargo.IsFreight(1) && !AICargo.IsFreight(0)", "true"},
		{"AICargo.HasCargoClass(0, AICargo.CC_PASSENGERS | AICargo.CC_MAIL)", "true"},
		{"AICargo.HasCargoClass(0, AICargo.CC_BULK)", "false"},
		{"AICargo.GetTownEffect(2) + \" \" + AICargo.GetTownEffect(1) + \" \" + AICargo.GetTownEffect(99)", "2 0 0"},
		{"AICargo.GetCargoIncome(99, 10, 10)", "-1"},
		{"AICargo.GetCargoIncome(1, 100, 0) > AICargo.GetCargoIncome(1, 100, 200)", "true"},
		{"AICargo.GetCargoIncome(1, 100000, 0) / 1000 == AICargo.GetCargoIncome(1, 100, 0)", "true"},
		{"AICargo.GetCargoIncome(1, 100, 638) == AICargo.GetCargoIncome(1, 100, -1)", "true"},
	});
}

TEST_F(ScriptIndustries, AreSubsidised)
{
	// Months count from 0 here but from 1 in AIDate: 10 is November, and three months on the offer
	// ends on the first of February 1951.
	SetDate(ConvertYMDToDate(1950, 10, 15));
	Subsidy *s = Subsidy::Create();
	s->cargo_type = 1;
	s->src_type = ST_INDUSTRY;
	// No industry is founded in this test; the script just gets the stored number back.
	s->src = 7;
	s->dst_type = ST_TOWN;
	s->dst = 0;
	s->remaining = 3;
	this->Expect({
		{"AISubsidy.IsValidSubsidy(0) && !AISubsidy.IsValidSubsidy(1)", "true"},
		{"AISubsidy.IsAwarded(0) + \" \" + AISubsidy.GetAwardedTo(0)", "false -1"},
		{"AISubsidy.GetCargoType(0) + \" \" + AISubsidy.GetSourceType(0) + \" \" + AISubsidy.GetSourceIndex(0) + \" \" "
		 "+ "
		 "AISubsidy.GetDestinationType(0) + \" \" + AISubsidy.GetDestinationIndex(0)",
			"1 0 7 1 0"},
		{"AISubsidy.GetExpireDate(0) == AIDate.GetDate(1951, 2, 1)", "true"},
		{"AISubsidy.GetCargoType(1) + \" \" + AISubsidy.GetSourceType(1) + \" \" + AISubsidy.GetSourceIndex(1) + \" \" "
		 "+ "
		 "AISubsidy.GetExpireDate(1)",
			"255 255 65535 -1"},
	});
	// Only now, because the list above expects the offer to be still open. The rival is company 1.
	s->awarded = this->rival->index;
	EXPECT_EQ(this->Run("AISubsidy.IsAwarded(0) + \" \" + AISubsidy.GetAwardedTo(0)"), "true 1");
}

} // namespace
