/*
 * Checks the table of rail types and what follows from it: free places, prices, and which rails
 * and roads a company may use. Rail types come from the engines a company can get, while roads
 * depend on its own setting and on the game mode. The tests change global prices, settings and
 * types, and their later lines count on the changes made before.
 */
#include "rail/rail.h"
#include "road/road_func.h"
#include "settings/changed.h"
#include "support/company_world.h"
#include "vehicle/engine.h"

namespace {

using RailTypeTable = CompanyWorld;

TEST_F(RailTypeTable, HasRoomForTypesOfAddOns)
{
	EXPECT_EQ(GetRailTypeByLabel(0x4D474C56), RAILTYPE_MAGLEV);
	// New types take the free places in order, so each label gets the next number until the table
	// is full.
	for (int rt = RAILTYPE_MAGLEV + 1; rt < RAILTYPE_END; rt++) EXPECT_EQ(AllocateRailType(0x54455354 + rt), rt);
	EXPECT_EQ(AllocateRailType(1), INVALID_RAILTYPE);
	// A new type begins compatible with itself alone.
	EXPECT_EQ(GetRailTypeInfo(static_cast<RailType>(7))->compatible_types, 1u << 7);
	ResetRailTypes();
	// The reset gave back the places that were taken above, so the first one after maglev is free
	// again.
	EXPECT_EQ(AllocateRailType(1), RAILTYPE_MAGLEV + 1);
}

TEST_F(RailTypeTable, TellsWhatTrackCosts)
{
	_price[BPR_RAIL_BUILD] = 100;
	// A negative price pays money out. The payout is limited to three quarters of the build cost,
	// so plain rail gives 75 instead of 500, and electric 112 after rounding towards zero.
	_price[BPR_RAIL_CLEAR] = -500;
	const int costs[] = {100, 150, 200, 300};
	for (int rt = RAILTYPE_RAIL; rt <= RAILTYPE_MAGLEV; rt++) {
		EXPECT_EQ(RailBuildCost(static_cast<RailType>(rt)), costs[rt]);
		EXPECT_EQ(RailClearCost(static_cast<RailType>(rt)), -costs[rt] * 3 / 4);
	}
	// Now the price is below the limit of 225 for maglev and counts as it is.
	_price[BPR_RAIL_CLEAR] = -50;
	EXPECT_EQ(RailClearCost(RAILTYPE_MAGLEV), -50);
}

TEST_F(RailTypeTable, CompaniesBuildWhatTheyHaveEnginesFor)
{
	const CompanyID company = DoStartupNewCompany(false)->index;
	const auto add_engine = [](VehicleType type) {
		Engine *e = Engine::Create();
		e->type = type;
		e->info.climates = 1;
		return e;
	};
	Engine *electric = add_engine(VEH_TRAIN);
	electric->rail.railtype = RAILTYPE_ELECTRIC;
	electric->rail.engine_class = EC_ELECTRIC;
	Engine *maglev = add_engine(VEH_TRAIN);
	maglev->rail.railtype = RAILTYPE_MAGLEV;
	Engine *tram = add_engine(VEH_ROAD);
	tram->info.extra_flags = EF_ROAD_TRAM;
	EXPECT_EQ(GetCompanyRailtypes(company), 0u);
	EXPECT_EQ(GetCompanyRoadtypes(company), ROADTYPES_NONE);

	// An engine counts when it is offered to this one company, as here, or available to everybody,
	// as the next two are.
	SetBit(electric->available_to, company);
	EXPECT_EQ(GetCompanyRailtypes(company), 1u << RAILTYPE_ELECTRIC);
	maglev->flags = tram->flags = ENGINE_AVAILABLE;
	EXPECT_EQ(GetCompanyRailtypes(company), 1u << RAILTYPE_ELECTRIC | 1u << RAILTYPE_MAGLEV);
	EXPECT_EQ(GetCompanyRoadtypes(company), ROADTYPES_TRAM);

	/* Without electric rails, electric engines run on plain ones. */
	SettingsDisableElrail(1);
	// ValParamRailtype takes no company, so the checks have to run as this one.
	const ActAs player(company);
	EXPECT_TRUE(ValParamRailtype(RAILTYPE_RAIL));
	EXPECT_FALSE(ValParamRailtype(RAILTYPE_ELECTRIC));
	SettingsDisableElrail(0);
	// With electric rails back, the electric engine no longer stands for plain ones, and no other
	// engine needs them.
	EXPECT_FALSE(ValParamRailtype(RAILTYPE_RAIL));
	EXPECT_EQ(GetBestRailtype(company), RAILTYPE_MAGLEV);
	EXPECT_FALSE(ValParamRailtype(RAILTYPE_END));
}

TEST_F(RailTypeTable, TownsAndEditorsBuildOnlyRoads)
{
	Company *c = DoStartupNewCompany(false);
	// Plain roads need no entry in road_types, which is why both types together pass once trams
	// are added.
	EXPECT_TRUE(HasRoadTypesAvail(c->index, ROADTYPES_ROAD));
	EXPECT_FALSE(HasRoadTypesAvail(c->index, ROADTYPES_TRAM));
	c->road_types = ROADTYPES_TRAM;
	EXPECT_TRUE(HasRoadTypesAvail(c->index, ROADTYPES_ALL));
	EXPECT_FALSE(HasRoadTypesAvail(OWNER_TOWN, ROADTYPES_ALL));
	EXPECT_FALSE(HasRoadTypesAvail(OWNER_NONE, ROADTYPES_ROAD));
	_game_mode = GM_EDITOR;
	EXPECT_TRUE(HasRoadTypesAvail(OWNER_NONE, ROADTYPES_ROAD));
	// In the editor roads are free to build, but trams are refused even to a company that has
	// them.
	EXPECT_FALSE(HasRoadTypesAvail(c->index, ROADTYPES_TRAM));
}

} // namespace
