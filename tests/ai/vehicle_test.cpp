/** Vehicles, engines and groups, as scripts see and command them. */
#include "vehicle/vehicle.h"

#include "road/road_cmd.h"
#include "settings/game_settings.h"
#include "support/script_world.h"
#include "vehicle/train/train.h"

namespace {

// Builds one depot of each kind and gives scripts names for their tiles and for some engine
// models. The scripts in the tests use these names as plain variables, so a name changed here must
// change in their texts too.
class ScriptVehicles : public ScriptWorld {
protected:
	void SetUp() override
	{
		ScriptWorld::SetUp();
		this->Name("rails", BuildRailDepot(TileXY(10, 10)));
		this->Name("road", BuildRoadDepot(TileXY(10, 12)));
		this->Name("hangar", BuildAirport(TileXY(10, 40)));
		/* Models by number. */
		this->Name("steam_engine", 0);
		this->Name("two_heads", 13);
		this->Name("coach", 27);
		this->Name("coal_wagon", 28);
		this->Name("bus", 116);
		this->Name("aeroplane", 215);
	}
};

// Follows the vehicle numbers through a series of purchases and sales. A new vehicle takes the
// lowest free number and a sale frees it again, so adding, dropping or moving a row shifts the
// numbers in the rows below.
TEST_F(ScriptVehicles, AreBoughtChangedAndSold)
{
	// Wagon 1 joins wagon 0 and stops being valid by itself, as scripts know a train by its front
	// vehicle. The engine then takes numbers 2 and 3, and its 44 coal are two wagons of 22. Moving
	// one wagon to train 4 and the other to no train makes wagon 1 a front again. Selling wagon 0
	// frees the number that the clone gets. At the end the clone and train 4 remain, hence a count
	// of 2. The aeroplane's 25 passengers and 4 mail become 29 mail on refitting.
	this->Expect({
		{"AIVehicle.BuildVehicle(rails, coal_wagon)", "0 (1)"},
		{"AIVehicle.GetNumWagons(0) + AIVehicle.GetName(0)", "1Train 0"},
		{"AIVehicle.BuildVehicle(rails, coal_wagon)", "1 (1)"},
		{"AIVehicle.GetNumWagons(0)", "2"},
		{"AIVehicle.IsValidVehicle(1)", "false"},
		{"AIVehicle.BuildVehicle(rails, two_heads)", "2 (1)"},
		/* It took the wagons along, and vehicle 3 is its second head. */
		{"AIVehicle.GetNumWagons(2)", "3"},
		{"AIVehicle.GetWagonEngineType(2, 0) + \" \" + AIVehicle.GetWagonEngineType(2, 2)", "13 28"},
		{"AIVehicle.GetWagonEngineType(2, 3) + \" \" + AIVehicle.GetWagonAge(2, -1)", "65535 -1"},
		{"AIVehicle.GetLength(2) + \" \" + AIVehicle.GetCapacity(2, 1) + \" \" + AIVehicle.GetCapacity(2, 0)",
			"32 44 36"},
		{"AIVehicle.BuildVehicle(rails, steam_engine)", "4 (1)"},
		{"AIVehicle.MoveWagon(2, 1, 4, 0)", "true (1)"},
		{"AIVehicle.MoveWagonChain(2, 1, AIVehicle.VEHICLE_INVALID, 0)", "true (1)"},
		{"AIVehicle.GetNumWagons(2) + \" \" + AIVehicle.GetNumWagons(4) + \" \" + AIVehicle.GetNumWagons(1)", "1 2 1"},
		{"AIVehicle.SellWagon(4, -1)", "false ERR_PRECONDITION_FAILED"},
		{"AIVehicle.SellWagon(4, 2)", "false ERR_PRECONDITION_FAILED"},
		{"AIVehicle.SellWagon(4, 1)", "true (1)"},
		{"AIVehicle.CloneVehicle(rails, 2, false)", "0 (1)"},
		{"AIVehicle.GetEngineType(0)", "13"},
		{"AIVehicle.SellWagonChain(2, 0)", "true (1)"},
		{"AIVehicle.SellVehicle(1)", "true (1)"},
		{"AIVehicle.SellVehicle(1)", "false ERR_PRECONDITION_FAILED"},
		{"AIVehicleList().Count()", "2"},

		{"AIVehicle.BuildVehicle(hangar, aeroplane)", "1 (1)"},
		{"AIVehicle.GetLocation(1) == hangar", "true"},
		{"AIVehicle.GetRefitCapacity(1, 2)", "29"},
		{"AIVehicle.GetCapacity(1, 0) + \" \" + AIVehicle.GetCapacity(1, 2) + \" \" + AIVehicle.GetCapacity(1, 32)",
			"25 4 -1"},
		{"AIVehicle.RefitVehicle(1, 2)", "true (1)"},
		{"AIVehicle.GetCapacity(1, 0) + \" \" + AIVehicle.GetCapacity(1, 2)", "0 29"},
		{"AIVehicle.ReverseVehicle(1)", "false ERR_PRECONDITION_FAILED"},
	});
}

// Takes a bus from its depot along a straight road and back, checking which commands each state
// permits.
TEST_F(ScriptVehicles, GoWhereTheyAreTold)
{
	// A breakdown would change the speed and the distance expected below.
	_settings_game.difficulty.vehicle_breakdowns = 0;
	// Starts on the tile next to the road depot at (10, 12), so the bus can drive straight out.
	const RoadLine line = {.end = TileXY(20, 12)};
	ASSERT_TRUE(Do(CMD_BUILD_LONG_ROAD, TileXY(11, 12), line).Succeeded());
	// Tile numbers rise by one along x, so the difference is how many tiles the bus is from its
	// depot: 7 means (17, 12).
	constexpr const char *SPEED_AND_PLACE = "AIVehicle.GetCurrentSpeed(0) + \" \" + (AIVehicle.GetLocation(0) - road)";
	// A bus already in its depot can't be sent to one. StartStopVehicle is a toggle, so the same
	// call sets it off here and stops it later.
	this->Expect({
		{"AIVehicle.BuildVehicle(road, bus)", "0 (1)"},
		{"AIVehicle.GetState(0) == AIVehicle.VS_IN_DEPOT && AIVehicle.IsStoppedInDepot(0)", "true"},
		{"AIVehicle.SendVehicleToDepot(0)", "false ERR_UNKNOWN"},
		{"AIVehicle.StartStopVehicle(0)", "true (1)"},
	});
	Wait(300);
	// The bus is stopped and started again before it turns round, so that it is moving when it
	// gets its orders for the depot. The one for servicing comes first and must not keep the
	// second from being accepted.
	this->Expect({
		{SPEED_AND_PLACE, "56 7"},
		{"AIVehicle.GetState(0) == AIVehicle.VS_RUNNING && !AIVehicle.IsInDepot(0)", "true"},
		{"AIVehicle.SellVehicle(0)", "false ERR_VEHICLE_NOT_IN_DEPOT"},
		{"AIVehicle.GetRefitCapacity(0, 0)", "-1"},
		{"AIVehicle.StartStopVehicle(0)", "true (1)"},
		{"AIVehicle.GetState(0) == AIVehicle.VS_STOPPED", "true"},
		{"AIVehicle.StartStopVehicle(0)", "true (1)"},
		{"AIVehicle.ReverseVehicle(0)", "true (1)"},
		{"AIVehicle.SendVehicleToDepotForServicing(0)", "true (1)"},
		{"AIVehicle.SendVehicleToDepot(0)", "true (1)"},
	});
	Wait(600);
	// Distance 0 is the depot tile itself. The sale that was refused on the road goes through now,
	// which shows that the bus stopped inside.
	this->Expect({{SPEED_AND_PLACE, "0 0"}, {"AIVehicle.SellVehicle(0)", "true (1)"}});
}

// Sets up one cause of refusal after another and checks that the script is told that very cause.
// BuildVehicle answers 65535 when it fails, the others false.
TEST_F(ScriptVehicles, AreRefusedForAReason)
{
	this->Run("AIVehicle.BuildVehicle(rails, steam_engine)");
	this->Run("AIVehicle.BuildVehicle(road, bus)");
	this->Run("AIVehicle.SetName(1, \"Taken\")");
	// Kept for later, when the train is turned into a wreck. The train is vehicle 0 and the bus
	// vehicle 1, in the order they were bought.
	Train *wreck = Train::Get(0);
	// Model 204 is a ship. The rows below ask for it in a rail depot and still hear that ships are
	// disabled, so that is checked before the depot.
	_settings_game.ai.ai_disable_veh_ship = true;
	// Ends the sale of model 1, which makes it an engine that can't be built.
	Engine::Get(1)->available_to = 0;
	// Vehicle 1 is the bus, so it can neither take a wagon nor sell one. There is no vehicle 2 to
	// clone, and cargo 32 is out of range.
	this->Expect({
		{"AIVehicle.SetName(0, \"Taken\")", "false ERR_NAME_IS_NOT_UNIQUE"},
		{"AIVehicle.SetName(0, \"\")", "false ERR_PRECONDITION_FAILED"},
		{"AIVehicle.SetName(0, \"a name of thirty-one bytes, sir\")", "false ERR_PRECONDITION_STRING_TOO_LONG"},
		{"AIVehicle.BuildVehicle(rails, 1)", "65535 ERR_PRECONDITION_FAILED"},
		{"AIVehicle.BuildVehicle(rails, 204)", "65535 ERR_VEHICLE_BUILD_DISABLED"},
		{"AIVehicle.MoveWagon(0, 0, 1, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIVehicle.SellWagon(1, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIVehicle.RefitVehicle(0, 32)", "false ERR_PRECONDITION_FAILED"},
		{"AIVehicle.CloneVehicle(rails, 2, true)", "65535 ERR_PRECONDITION_FAILED"},
	});
	// Adds the flag to the status the train already has, without staging a collision. From here on
	// GetState answers crashed although the train stands in its depot.
	wreck->status |= VS_CRASHED;
	this->Expect({
		{"AIVehicle.SellVehicle(0)", "false ERR_VEHICLE_IS_DESTROYED"},
		{"AIVehicle.GetState(0) == AIVehicle.VS_CRASHED", "true"},
	});
	// The wreck still counts as a train, so the limit of one is reached. The company has no money
	// either, yet the train is refused for the limit, which is therefore checked first. The bus is
	// under no such limit and fails for the cash.
	_settings_game.vehicle.max_trains = 1;
	this->company->money = 0;
	this->Expect({
		{"AIVehicle.BuildVehicle(rails, steam_engine)", "65535 ERR_VEHICLE_TOO_MANY"},
		{"AIVehicle.BuildVehicle(road, bus)", "65535 ERR_NOT_ENOUGH_CASH"},
	});
}

/** What a script learns of a vehicle that isn't its company's. */
TEST_F(ScriptVehicles, OfRivalsAreUnknown)
{
	{
		// Commands are given in the rival's name until the end of this block. After it the
		// script's own company acts again, so vehicle 0 and group 0 are foreign to it.
		const ActAs rival(this->rival->index);
		ASSERT_TRUE(Do(CMD_BUILD_ROAD_DEPOT, TileXY(20, 30), RoadDepotToBuild{}).Succeeded());
		ASSERT_TRUE(Do(CMD_BUILD_ROAD_VEH, TileXY(20, 30), 116).Succeeded());
		ASSERT_TRUE(Do(CMD_CREATE_GROUP, 0, VEH_ROAD).Succeeded());
	}
	// The rival's vehicle, a negative number and one that was never given out must all get the
	// same answers, so a script can't tell them apart.
	for (const char *vehicle : {"0", "-1", "1000"}) {
		this->Name("v", std::stoi(vehicle));
		// The loop turns null into a word so that it can be joined to the text. Sums check two
		// answers at once: 255 + 255 = 510 for state and type, 65535 + 65535 = 131070 for engine
		// and group.
		this->Expect({
			{"local t = \"\"; foreach (f in [\"GetNumWagons\", \"GetName\", \"GetLocation\", \"GetUnitNumber\", "
			 "\"GetAge\","
			 "\"GetMaxAge\", \"GetAgeLeft\", \"GetCurrentSpeed\", \"GetRunningCost\", \"GetProfitThisYear\","
			 "\"GetProfitLastYear\", \"GetCurrentValue\", \"GetRoadType\", \"GetLength\", \"GetReliability\"])"
			 "	t += (AIVehicle[f](v) || \"null\") + \" \"; return t",
				"-1 null -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 "},
			{"AIVehicle.GetState(v) + AIVehicle.GetVehicleType(v)", "510"},
			{"AIVehicle.GetEngineType(v) + AIVehicle.GetGroupID(v)", "131070"},
			{"AIVehicle.StartStopVehicle(v)", "false ERR_PRECONDITION_FAILED"},
			{"AIGroup.MoveVehicle(AIGroup.GROUP_DEFAULT, v)", "false ERR_PRECONDITION_FAILED"},
		});
	}
	// Joined with "or", so a single false proves that none of the three is valid. GROUP_ALL can be
	// asked about in other calls but is no group by this test.
	this->Expect({
		{"AIGroup.IsValidGroup(0) || AIGroup.IsValidGroup(-1) || AIGroup.IsValidGroup(AIGroup.GROUP_ALL)", "false"},
		{"AIGroup.SetName(0, \"Stolen\")", "false ERR_PRECONDITION_FAILED"},
	});
}

// Sorts two engines into groups, then checks which replacement rule holds for a group as rules
// come and go.
TEST_F(ScriptVehicles, AreSortedIntoGroupsAndReplaced)
{
	// Group 0 has one engine, GROUP_DEFAULT (65534) the other, and GROUP_ALL counts both. A rule
	// for GROUP_ALL reaches group 0 until protection is switched on, after which the answer is
	// 65535, for none, until the group gets a rule of its own. Repeating a setting that already
	// holds succeeds without a number in brackets, unlike the first time. Deleting the group puts
	// its vehicle back into the default one.
	this->Expect({
		{"AIGroup.CreateGroup(AIVehicle.VT_RAIL)", "0 (1)"},
		{"AIGroup.CreateGroup(AIVehicle.VT_ROAD)", "1 (1)"},
		{"AIGroup.CreateGroup(8)", "65535 ERR_UNKNOWN"},
		{"AIGroup.SetName(1, \"Express\")", "true (1)"},
		{"AIGroup.SetName(0, \"Express\")", "false ERR_NAME_IS_NOT_UNIQUE"},
		{"AIGroup.GetName(0) + AIGroup.GetName(1) + AIGroup.GetVehicleType(1)", "Group 0Express1"},

		{"AIVehicle.BuildVehicle(rails, steam_engine) + AIVehicle.BuildVehicle(rails, steam_engine)", "1 (2)"},
		{"AIGroup.MoveVehicle(0, 0)", "true (1)"},
		{"AIGroup.MoveVehicle(AIGroup.GROUP_ALL, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIVehicle.GetGroupID(0) + AIVehicle.GetGroupID(1)", "65534"},
		{"AIGroup.GetNumEngines(0, 0) + \" \" + AIGroup.GetNumEngines(AIGroup.GROUP_ALL, 0) + \" \" +"
		 "AIGroup.GetNumEngines(AIGroup.GROUP_DEFAULT, 0) + \" \" + AIGroup.GetNumEngines(2, 0)",
			"1 2 1 -1"},

		{"AIGroup.SetAutoReplace(AIGroup.GROUP_ALL, steam_engine, two_heads)", "true (1)"},
		{"AIGroup.GetEngineReplacement(0, steam_engine)", "13"},
		{"AIGroup.EnableAutoReplaceProtection(0, true)", "true (1)"},
		{"AIGroup.GetEngineReplacement(0, steam_engine)", "65535"},
		{"AIGroup.SetAutoReplace(0, steam_engine, 1)", "true (1)"},
		{"AIGroup.GetEngineReplacement(0, steam_engine)", "1"},
		{"AIGroup.StopAutoReplace(0, steam_engine)", "true (1)"},
		{"AIGroup.GetEngineReplacement(0, steam_engine)", "65535"},
		{"AIGroup.SetAutoReplace(2, steam_engine, 1)", "false ERR_PRECONDITION_FAILED"},

		{"AIGroup.EnableWagonRemoval(true)", "true (1)"},
		{"AIGroup.EnableWagonRemoval(true)", "true"},
		{"AIGroup.HasWagonRemoval()", "true"},
		{"AIGroup.DeleteGroup(0)", "true (1)"},
		{"AIVehicle.GetGroupID(0) == AIGroup.GROUP_DEFAULT", "true"},
	});
}

TEST_F(ScriptVehicles, AreBuiltAfterEngines)
{
	/* A script can't buy any more what it still has. */
	this->Run("AIVehicle.BuildVehicle(road, bus)");
	// Neither model is on sale any more, but the bus bought before keeps 116 valid for its owner.
	// Buying it after this line would fail. Model 117, with no vehicle, becomes unknown.
	Engine::Get(116)->available_to = Engine::Get(117)->available_to = 0;
	// The second row defines Tell and the later ones call it, so it must run before them and last
	// from one script to the next. Values that don't apply to a vehicle read -1, or 255 for some
	// types. The -2 is a wagon's maximum age and reliability, -1 each.
	this->Expect({
		{"AIEngine.IsValidEngine(bus) + \" \" + AIEngine.IsBuildable(bus) + \" \" + AIEngine.IsValidEngine(117)",
			"true false false"},
		{"function Tell(e) {"
		 "	local t = AIEngine.GetName(e) || \"null\"; foreach (f in [\"GetVehicleType\", \"GetCargoType\", "
		 "\"GetCapacity\","
		 "		\"GetMaxSpeed\", \"GetPower\", \"GetWeight\", \"GetMaxTractiveEffort\", \"GetPlaneType\", "
		 "\"GetRoadType\","
		 "		\"GetRailType\", \"IsWagon\", \"IsArticulated\"]) t += \" \" + AIEngine[f](e); return t } return 0",
			"0"},
		{"Tell(steam_engine)", "Marrowby Pilot 0 255 -1 64 300 47 139 -1 -1 0 false false"},
		{"Tell(coal_wagon)", "Coal Wagon 0 1 22 160 -1 13 -1 -1 -1 0 true false"},
		{"Tell(bus)", "Pennick Omnibus 1 0 28 56 -1 -1 -1 -1 0 255 false false"},
		{"Tell(223)", "Cormorel Threetail 3 0 116 243 -1 -1 -1 3 -1 255 false false"},
		{"Tell(117)", "null 255 255 -1 -1 -1 -1 -1 -1 -1 255 false false"},
		{"AIEngine.GetMaxAge(coal_wagon) + AIEngine.GetReliability(coal_wagon)", "-2"},
		{"AIEngine.CanRunOnRail(0, 1) + \" \" + AIEngine.CanRunOnRail(0, 2) + \" \" + AIEngine.HasPowerOnRail(0, 16)",
			"true false false"},
		{"AIEngine.CanPullCargo(two_heads, 0) + \" \" + AIEngine.CanPullCargo(two_heads, 1)", "true false"},
		{"AIEngine.CanRefitCargo(coach, 0) + \" \" + AIEngine.CanRefitCargo(coach, 1)", "true false"},
	});
}

} // namespace
