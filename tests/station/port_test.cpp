/*
 * Tests airports, docks and oil rigs through the commands that players give, on a small world with
 * one town. A command either runs at once or is only tried, and its CommandCost tells the price or
 * the reason for refusal. The tests then compare the map, the stations, the money and the noise
 * that towns have counted. One long test plays random commands of two companies and checks after
 * each success that these counts still agree with the world.
 */
#include "station/port_cmd.h"

#include "catalogue/texts/error.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "map/tree_map.h"
#include "map/water_map.h"
#include "saveload/state_hash.h"
#include "station/airport.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "station/station_recount.h"
#include "station/stop_recount.h"
#include "support/industry_world.h"
#include "text/strings_func.h"
#include "vehicle/air/aircraft.h"

namespace {

class Ports : public IndustryWorld {
protected:
	static CommandCost BuildAirport(TileIndex tile, uint8_t type = AIRPORT_COUNTRY, StationToJoin join = {})
	{
		return DoCommand(tile, AirportToBuild{type, join}, DCF_EXECUTE, CMD_BUILD_AIRPORT);
	}
	static CommandCost Clear(TileIndex tile) { return Do(CMD_LANDSCAPE_CLEAR, tile); }

	// There is one static spec, overwritten by each call, so a pointer is good only until the next
	// call.
	static const AirportSpec *WithNoise(uint8_t noise)
	{
		static AirportSpec spec;
		spec = {.size_x = 4, .size_y = 3, .noise_level = noise};
		return &spec;
	}
};

TEST_F(Ports, MakeNoiseThatGrowsFaint)
{
	/* The town lies at 30, 30; the airport is four tiles wide. */
	struct Case {
		uint8_t noise, tolerance;
		int distance;
		uint8_t heard;
	};
	constexpr Case cases[] = {
		{1, 0, 20, 1}, {8, 0, 0, 8}, {8, 0, 7, 8}, {8, 0, 20, 6}, {3, 0, 24, 1}, {17, 2, 20, 16}, {0, 0, 9, 0}};
	// Without tolerance the numbers fit one level less for every full eight tiles: 7 tiles take
	// nothing from 8, and 20 take two. A noise of 3 stays at 1 after 24 tiles instead of falling
	// to 0. With a tolerance of 2, twenty tiles take only one level.
	for (const Case &c : cases) {
		_settings_game.difficulty.town_council_tolerance = c.tolerance;
		const TileIndex after = TileXY(30 + c.distance, 30);
		EXPECT_EQ(GetAirportNoiseLevelForTown(WithNoise(c.noise), this->town->centre_tile, after), c.heard);
		// Here the airport ends where the distance begins: it is 4 by 3 tiles, so its last tile is
		// at x = 30 - distance and y = 30. Both sides must hear the same, which shows that the
		// nearest edge counts and not the first tile.
		const TileIndex before = TileXY(30 - 3 - c.distance, 28);
		EXPECT_EQ(GetAirportNoiseLevelForTown(WithNoise(c.noise), this->town->centre_tile, before), c.heard);
	}
}

TEST_F(Ports, AreLimitedByTheTown)
{
	EXPECT_TRUE(BuildAirport(TileXY(10, 10)).Succeeded());
	EXPECT_TRUE(BuildAirport(TileXY(20, 10)).Succeeded());
	EXPECT_EQ(BuildAirport(TileXY(30, 10)).GetErrorMessage(), TXT_ERROR_TOWN_REFUSES_AIRPORT);
	EXPECT_EQ(this->town->noise_reached, 2); // both are far away

	/* The town that hears it is another one than that of the tile. */
	_settings_game.economy.station_noise_level = true;
	Town *deaf = Town::Create(TileXY(50, 44));
	Town *near = Town::Create(TileXY(57, 52));
	this->town->population = deaf->population = 10'000;
	UpdateAirportsNoise();
	// The tile is 6 away from the deaf town and further from the near one. But the airport reaches
	// to x = 53 and y = 52, which leaves 4 tiles to the near town, so that town has to bear the
	// noise.
	ASSERT_EQ(AirportGetNearestTown(AirportSpec::Get(AIRPORT_COUNTRY), TileXY(50, 50)), near);
	const CommandCost refused = BuildAirport(TileXY(50, 50));
	EXPECT_EQ(refused.GetErrorMessage(), TXT_ERROR_TOWN_REFUSES_NOISE);
	refused.SetTextParameters();
	// The refusal names the town that hears the airport, not the one at the tile.
	EXPECT_EQ(GetDParam(0), near->index);
	near->population = 799; // three levels of noise
	EXPECT_TRUE(BuildAirport(TileXY(50, 50)).Succeeded());
	EXPECT_EQ(near->noise_reached, 3);
	EXPECT_TRUE(Clear(TileXY(52, 51)).Succeeded());
	EXPECT_EQ(near->noise_reached, 0);
}

/** Two companies build airports wherever they please, and clear others. */
TEST_F(Ports, ComeAndGoBesideManyTowns)
{
	Company *const rival = DoStartupNewCompany(false);
	for (const TileIndex place : {TileXY(8, 8), TileXY(55, 8), TileXY(8, 55), TileXY(55, 55)}) Town::Create(place);
	Randomizer dice;
	dice.SetSeed(5);
	int built = 0;
	for (int i = 0; i < 6000 && !this->HasFailure(); i++) {
		const ActAs actor(dice.Next(2) == 0 ? rival->index : this->company->index);
		// This is drawn in a statement of its own, because the order in which arguments are
		// evaluated is not fixed. Otherwise the same seed could lead to different places.
		const unsigned y = dice.Next(60);
		TileIndex tile = TileXY(dice.Next(60), y);
		for (const Station *st : Station::Iterate()) {
			// Now and then the place is an airport of the company itself, as random tiles alone
			// would seldom hit one.
			if (st->owner == _current_company && dice.Next(30) == 0) tile = st->airport_tile;
		}
		if (tile == INVALID_TILE) continue; // its station is only remembered
		const bool clear = IsTileType(tile, MP_STATION);
		const AirportToBuild airport = {static_cast<uint8_t>(dice.Next(NUM_AIRPORTS))};
		const auto give = [&](DoCommandFlag flags) {
			return clear ? DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR)
						 : DoCommand(tile, airport, flags, CMD_BUILD_AIRPORT);
		};

		Company *const c = Company::Get(_current_company);
		// The money is filled up each time so that it never decides the result, and before the
		// hash is taken, since it may be part of the state.
		const Money before = c->money = 1'000'000'000;
		const uint64_t hash = StateHash();
		// A trial must leave the world untouched and foretell both the success and the price of
		// the real command that follows.
		const CommandCost price = give(DCF_NONE);
		EXPECT_EQ(StateHash(), hash) << "the test has changed the world";
		const CommandCost cost = give(DCF_EXECUTE);
		EXPECT_EQ(cost.Succeeded(), price.Succeeded());
		if (cost.Failed()) continue;
		EXPECT_EQ(cost.GetCost(), price.GetCost());
		EXPECT_EQ(before - c->money, cost.GetCost());
		ExpectStopsAndNoiseToBeCounted();
		ExpectStationsToKnowWhereTheyAre();
		// Only buildings count, not clearings. The sum at the end shows that the loop didn't pass
		// by being refused all the time.
		built += !clear;
	}
	EXPECT_GE(built, 100);
}

TEST_F(Ports, BelongToStations)
{
	ASSERT_TRUE(BuildAirport(TileXY(10, 10)).Succeeded());
	Station *st = Station::GetByTile(TileXY(13, 12));
	EXPECT_EQ(BuildAirport(TileXY(14, 10)).GetErrorMessage(), TXT_ERROR_TOO_CLOSE_TO_AIRPORT);
	EXPECT_TRUE(IsHangar(TileXY(13, 10)));

	Aircraft *a = Aircraft::Create();
	a->subtype = AIR_AEROPLANE;
	a->target_airport = st->index;
	// An aircraft that takes off from this airport still needs it and stops the clearing. Once it
	// is flying, the same target no longer does.
	a->state = HEADING_TAKEOFF;
	a->SetNext(Aircraft::Create());
	a->Next()->subtype = AIR_SHADOW;
	EXPECT_EQ(Clear(st->airport_tile).GetErrorMessage(), TXT_ERROR_AIRCRAFT_IN_THE_WAY);
	a->state = HEADING_FLYING;
	const CommandCost cost = Clear(TileXY(11, 11));
	// Clearing one tile in the middle takes the whole airport and costs all 4 * 3 tiles.
	EXPECT_EQ(cost.GetCost(), _price[BPR_AIRPORT_CLEAR] * 12);
	EXPECT_FALSE(st->IsInUse());
	EXPECT_TRUE(st->rect.IsEmpty());
	// The station has no parts now but is still remembered, and a new airport close by takes it
	// over.
	EXPECT_TRUE(BuildAirport(TileXY(12, 12)).Succeeded());
	EXPECT_EQ(Station::GetNumItems(), 1u) << "the old station is used again";
}

/** A basin of water on all sides of which docks can stand. */
TEST_F(Ports, AreDocksOnCoasts)
{
	struct Side {
		DiagDirection to_water;
		TileIndex coast;
	};
	const Side sides[] = {{DIAGDIR_SW, TileXY(19, 22)}, {DIAGDIR_NE, TileXY(25, 22)}, {DIAGDIR_SE, TileXY(22, 19)},
		{DIAGDIR_NW, TileXY(22, 25)}};
	// Heights belong to the corners of tiles, so the five by five tiles of sea need six by six
	// corners at 0. This also makes the tiles around the basin slope down to it.
	for (unsigned y = 20; y <= 25; y++) {
		for (unsigned x = 20; x <= 25; x++) SetTileHeight(TileXY(x, y), 0);
	}
	for (unsigned y = 20; y < 25; y++) {
		for (unsigned x = 20; x < 25; x++) MakeSea(TileXY(x, y));
	}
	const auto build = [](TileIndex tile) {
		return Do(CMD_BUILD_DOCK, tile, DockToBuild{{.station = NEW_STATION, .adjacent = true}});
	};
	// This tile touches the basin at one corner only.
	EXPECT_EQ(build(TileXY(19, 19)).GetErrorMessage(), TXT_ERROR_DOCK_NEEDS_SHORE);

	/* An old station seven tiles from the coast, eight from the water. */
	Station *old = Station::Create(TileXY(32, 22));
	old->owner = _current_company;
	old->town = this->town;
	ASSERT_TRUE(Do(CMD_BUILD_DOCK, TileXY(25, 22), DockToBuild{}).Succeeded());
	EXPECT_EQ(Station::GetByTile(TileXY(25, 22)), old);
	EXPECT_TRUE(Clear(TileXY(25, 22)).Succeeded());

	for (const Side &side : sides) {
		SCOPED_TRACE(side.to_water);
		const CommandCost cost = build(side.coast);
		ASSERT_TRUE(cost.Succeeded()) << cost.GetErrorMessage();
		EXPECT_EQ(cost.GetCost(), _price[BPR_DOCK_BUILD]);
		EXPECT_EQ(GetDockDirection(side.coast), side.to_water);
		// A dock covers the coast and the water before it. Clearing the wet half removes both for
		// the price of one dock and brings the sea back.
		const TileIndex wet = TileAddByDiagDir(side.coast, side.to_water);
		EXPECT_TRUE(IsDockTile(wet));

		EXPECT_EQ(Clear(wet).GetCost(), _price[BPR_DOCK_CLEAR]);
		EXPECT_TRUE(IsWaterTile(wet));
		EXPECT_EQ(GetWaterClass(wet), WATER_CLASS_SEA);
		EXPECT_TRUE(IsTileType(side.coast, MP_CLEAR));
	}
	// The dock would cover x = 19 and 20, and this is the tile in front of it, where ships would
	// have to come.
	MakeClear(TileXY(21, 22), CLEAR_GRASS, 3);
	EXPECT_EQ(build(TileXY(19, 22)).GetErrorMessage(), TXT_ERROR_DOCK_NEEDS_SHORE) << "ships can't reach it";
}

/** The second water tile would lie beyond the map. */
TEST_F(Ports, NeedWaterWithinTheMap)
{
	_settings_game.construction.freeform_edges = true;
	for (unsigned y = 10; y <= 12; y++) {
		for (unsigned x = 1; x <= 2; x++) SetTileHeight(TileXY(x, y), 0);
	}
	MakeSea(TileXY(1, 10));
	MakeSea(TileXY(1, 11));
	EXPECT_EQ(Test(CMD_BUILD_DOCK, TileXY(2, 10), DockToBuild{}).GetErrorMessage(), TXT_ERROR_DOCK_NEEDS_SHORE);
}

TEST_F(Ports, OfOilRigsBelongToNobody)
{
	const TileIndex tile = TileXY(20, 20);
	MakeSea(tile);
	BuildOilRig(tile);
	const Station *st = Station::GetByTile(tile);
	EXPECT_EQ(st->owner, OWNER_NONE);
	EXPECT_TRUE(st->airport_tile == tile && st->dock_tile == tile);
	EXPECT_EQ(st->Airport()->delta_z, 54);
	EXPECT_EQ(this->town->noise_reached, 0);
	// A player can't clear an oil rig. DeleteOilRig can, and unlike a cleared airport it leaves no
	// station to be remembered.
	EXPECT_TRUE(Clear(tile).Failed());
	DeleteOilRig(tile);
	EXPECT_EQ(Station::GetNumItems(), 0u);
	EXPECT_TRUE(IsWaterTile(tile));
}

} // namespace
