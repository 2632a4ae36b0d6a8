/** Houses: what towns build where and when, and what becomes of it. */
#include "town/house.h"

#include <set>
#include <tuple>

#include "catalogue/texts/error.h"
#include "catalogue/texts/house.h"
#include "catalogue/texts/land.h"
#include "grid/tilearea_type.h"
#include "map/water_map.h"
#include "saveload/after_load.h"
#include "settings/climate_type.h"
#include "support/land_world.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/town_growth.h"

namespace {

using Types = std::set<HouseID>;

// Each test gets a fresh world with a town at 20, 20. Allow decides which types can be built,
// Build puts up one of them, and Visit and Finish take the place of the time that would pass in a
// game.
class Houses : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		this->MakeTown(TileXY(20, 20));
	}

	void MakeTown(TileIndex centre)
	{
		this->town = Town::Create(centre);
		// Ten visits of a finished house in a growing town use this up, and the tenth replaces the
		// house.
		this->town->rebuild_countdown = 10;
		UpdateTownRadius(this->town);
	}

	/** Only these types are built from now on. */
	static void Allow(const Types &types)
	{
		for (HouseID house = 0; house < NEW_HOUSE_OFFSET; house++) {
			HouseSpec::Get(house)->enabled = types.contains(house);
		}
	}

	/** Builds a house of a type that needs no other place. */
	TileIndex Build(HouseID house, TileIndex tile, Year year = 2000)
	{
		_cur_year = year;
		// A town with funding treats the land near it as its centre. Types that have bit 4 among
		// their zones need that, the others must do without.
		this->town->funding_months = HasBit(HouseSpec::Get(house)->building_availability, 4);
		Allow({house});
		EXPECT_TRUE(BuildTownHouse(this->town, tile));
		EXPECT_EQ(GetHouseType(tile), house);
		return tile;
	}

	/** Lets a tile be visited, each time after 256 ticks. */
	static void Visit(TileIndex tile, int times = 1)
	{
		// A visit can remove the house, so the type of the tile is checked again before each one.
		for (int i = 0; i < times && IsTileType(tile, MP_HOUSE); i++) _tile_type_town_procs.tile_loop(tile);
	}

	// Three stages of 8 visits each. This finishes one tile, so a house of several tiles needs it
	// for each of them.
	static void Finish(TileIndex tile) { Visit(tile, 24); }

	Town *town = nullptr;
};

TEST_F(Houses, SuitTheirZoneYearAndClimate)
{
	const struct {
		Climate climate;
		bool above_snow, centre;
		Year year;
		Types types;
	} cases[] = {
		{CLIMATE_TEMPERATE, false, false, 1925, {3, 6, 20, 24, 25}},
		{CLIMATE_TEMPERATE, false, false, 1950, {3, 6, 20, 24, 25, 26}},
		{CLIMATE_TEMPERATE, false, true, 1925, {29, 31}},
		{CLIMATE_TEMPERATE, false, true, 1950, {9, 10, 14, 15, 16, 27, 29, 31, 39}},
		{CLIMATE_TEMPERATE, false, true, 2050, {0, 1, 4, 7, 9, 10, 13, 17, 18, 19, 27, 28, 30, 31, 36, 39, 40}},
		{CLIMATE_ARCTIC, false, false, 1950, {37, 46, 48, 56, 60, 62}},
		{CLIMATE_ARCTIC, true, false, 1950, {38, 47, 49, 57, 61, 63}},
		{CLIMATE_TROPIC, false, false, 1950, {81}},
		{CLIMATE_TROPIC, false, true, 1950, {9, 10, 78, 79, 80, 82, 84, 89}},
		{CLIMATE_TOYLAND, false, false, 1950, {91, 92, 93, 94, 95, 96, 97, 99, 102, 103, 108, 109}},
	};
	// Land at level 4 already counts as above the snow line, so raising the world to 4 or to 1
	// chooses the side.
	_settings_game.game_creation.snow_line = 4 * TILE_HEIGHT;
	const TileIndex tile = TileXY(21, 20);
	for (const auto &c : cases) {
		RaiseAll(c.above_snow ? 4 : 1);
		_settings_game.game_creation.landscape = c.climate;
		_cur_year = c.year;
		this->town->funding_months = c.centre;
		Types built;
		// The type is drawn at random, so many tries are needed until even the rare ones have
		// appeared. Clearing after each try frees the tile, and also the right to types that a
		// town has once.
		for (int i = 0; i < 1000; i++) {
			ASSERT_TRUE(BuildTownHouse(this->town, tile));
			HouseID house = GetHouseType(tile);
			// This turns the type of a part into that of the north part, which is the one the
			// lists name.
			GetHouseNorthPart(house);
			built.insert(house);
			ClearTownHouse(this->town, tile);
		}
		EXPECT_EQ(built, c.types) << "climate " << +c.climate << ", " << c.year << (c.centre ? ", centre" : "");
		EXPECT_EQ(this->town->house_count, 0u);
	}
}

TEST_F(Houses, FindRoomForAllTheirTiles)
{
	/* Free land, seen from the tile of the town's choice, and where the north tile then stands. */
	using Free = std::vector<TileIndexDiffC>;
	const struct {
		HouseID house;
		Free free;
		TileIndexDiffC north;
	} cases[] = {
		{20, {{0, 1}, {1, 0}, {1, 1}}, {0, 0}},
		{20, {{0, -1}, {1, 0}, {1, -1}}, {0, -1}},
		{20, {{-1, 0}, {0, -1}, {-1, -1}}, {-1, -1}},
		{20, {{-1, 0}, {0, 1}, {-1, 1}}, {-1, 0}},
		{7, {{0, 1}, {0, -1}}, {0, 0}},
		{7, {{0, -1}, {1, 0}}, {0, -1}},
		{74, {{1, 0}, {-1, 0}}, {0, 0}},
		{74, {{-1, 0}, {0, 1}}, {-1, 0}},
	};
	_cur_year = 2000;
	this->town->funding_months = 1;
	// Neither type would suit this zone or climate by itself, and the test is about room alone.
	HouseSpec::Get(20)->building_availability |= HZ_ZONES;
	HouseSpec::Get(74)->building_availability |= HZ_TEMPERATE;
	for (const auto &c : cases) {
		const TileIndex tile = TileXY(21, 20);
		// Sea all around leaves no room but the tile itself, so the first attempt must fail. After
		// that, just the tiles of the row are free.
		for (TileIndex around : TileArea(TileXY(20, 19), 3, 3)) MakeSea(around);
		MakeClear(tile, CLEAR_GRASS, 3);
		Allow({c.house});
		EXPECT_FALSE(BuildTownHouse(this->town, tile));
		for (TileIndexDiffC step : c.free) MakeClear(TileAddWrap(tile, step), CLEAR_GRASS, 3);

		ASSERT_TRUE(BuildTownHouse(this->town, tile));
		HouseID house = GetHouseType(tile);
		// GetHouseNorthPart returns the way to the north tile and changes house to the type of
		// that tile, which the second check relies on.
		EXPECT_EQ(tile + GetHouseNorthPart(house), TileAddWrap(tile, c.north)) << c.house;
		EXPECT_EQ(house, c.house);
		ClearTownHouse(this->town, tile);
		for (TileIndexDiffC step : c.free) EXPECT_TRUE(IsTileType(TileAddWrap(tile, step), MP_CLEAR));
	}
}

TEST_F(Houses, StayOnTheMapAndOnOneLevel)
{
	Allow({20});
	_cur_year = 1950;
	// A house of two by two tiles must find its place at these corners without reaching over the
	// edge.
	for (TileIndex corner : {TileXY(0, 0), TileXY(MapMaxX() - 1, 0), TileXY(0, MapMaxY() - 1)}) {
		ASSERT_TRUE(BuildTownHouse(this->town, corner));
		ClearTownHouse(this->town, corner);
	}

	const TileIndex tile = TileXY(40, 40);
	Do(CMD_TERRAFORM_LAND, tile, Raise(SLOPE_N)); // the four tiles around it slope up to one corner
	ASSERT_TRUE(BuildTownHouse(this->town, tile)) << "foundations make them level";
	// The raised corner is shared by four tiles, and foundations bring them all to its height.
	// Tiles further out stay low, so those four are the one place on a level, and the chosen tile
	// is the southernmost of them.
	EXPECT_EQ(GetHouseType(tile), 23) << "it is the south tile of a stadium on the hill";
}

TEST_F(Houses, LeaveTheStreetsOfAGridFree)
{
	const struct {
		TownLayout layout;
		// Streets repeat after this many tiles, counted from the town centre: two tiles of houses
		// and one of street, or three and one.
		int side;
	} cases[] = {{TL_2X2_GRID, 3}, {TL_3X3_GRID, 4}};
	_cur_year = 1950;
	for (const auto &c : cases) {
		this->town->road_layout = c.layout;
		for (const Types &types : {Types{6}, Types{20}}) {
			Allow(types);
			for (TileIndex tile : TileArea(TileXY(12, 12), 18, 18)) {
				BuildTownHouse(this->town, tile);
				// A town has one stadium at a time. Without its mark, more of them can be built,
				// and the grid is tested in many places.
				this->town->flags = TOWN_FLAGS_NONE;
			}
			int houses = 0;
			for (TileIndex tile : TileArea(TileXY(10, 10), 22, 22)) {
				if (!IsTileType(tile, MP_HOUSE)) continue;
				houses++;
				// This is 20 - TileX, the distance from the centre, so 0 and the multiples of side
				// are street. The cast comes before the subtraction because tile coordinates are
				// unsigned.
				const int x = 40 - static_cast<int>(TileX(tile) + 20), y = 40 - static_cast<int>(TileY(tile) + 20);
				ASSERT_TRUE(x % c.side != 0 && y % c.side != 0) << x << ", " << y;
				// All parts of a stadium go at once, so it counts as one house.
				ClearTownHouse(this->town, tile);
			}
			EXPECT_GE(houses, 16);
		}
	}
}

TEST_F(Houses, ComeOnceIfTheyAreChurches)
{
	this->Build(3, TileXY(21, 20));
	EXPECT_FALSE(BuildTownHouse(this->town, TileXY(22, 20)));
	// Clearing the church also takes back the mark that the town has one.
	ClearTownHouse(this->town, TileXY(21, 20));
	EXPECT_TRUE(BuildTownHouse(this->town, TileXY(22, 20)));
}

TEST_F(Houses, AreBuiltInStages)
{
	const TileIndex north = this->Build(7, TileXY(21, 20)); // a hotel of two tiles
	const TileIndex south = north + TileDiffXY(0, 1);
	for (unsigned step = 0; step < 24; step++) {
		for (TileIndex tile : {north, south}) {
			// A visit moves the tick on, and after 8 of them the stage: at step 23 the house is in
			// stage 2 at tick 7, and the next visit completes it.
			EXPECT_EQ(GetHouseBuildingStage(tile), step / 8);
			EXPECT_EQ(GetHouseConstructionTick(tile), step % 8);
		}
		TileDesc td;
		GetTileDesc(north, &td);
		EXPECT_EQ(td.text, TXT_LAND_TILE_UNDER_CONSTRUCTION);
		EXPECT_EQ(td.text_params[0], TXT_HOUSE_HOTEL);
		EXPECT_EQ(this->town->population, 0u);
		// Each half is built by visits to its own tile, so both need one in each step to stay
		// alike.
		Visit(south);
		Visit(north);
	}
	EXPECT_TRUE(IsHouseCompleted(north) && IsHouseCompleted(south));
	// People move in when the house is complete, not stage by stage.
	EXPECT_EQ(this->town->population, 140u);
	EXPECT_EQ(GetHouseAge(north), 0u);

	// Either half takes the whole house with it, and its people are subtracted once.
	ClearTownHouse(this->town, south);
	EXPECT_EQ(this->town->population, 0u);
	EXPECT_TRUE(IsTileType(north, MP_CLEAR));
}

TEST_F(Houses, MostlyStandFinishedInNewWorlds)
{
	Allow({6});
	// World generation completes most houses at once, whereas in play they begin as building
	// sites.
	_generating_world = true;
	const GrowthBurst all_in_one_zone(this->town, 0);
	unsigned houses = 0, finished = 0;
	for (TileIndex tile : TileArea(TileXY(1, 1), 60, 60)) {
		houses += BuildTownHouse(this->town, tile);
		finished += IsHouseCompleted(tile);
	}
	EXPECT_EQ(houses, 3600u);
	// 1/7 times 3/4 is 3/28, so about 385 of the 3600 houses are unfinished and some 3215 done.
	// The choice is random, hence the margin of 60.
	EXPECT_NEAR(finished, 3600 - 3600 * 3 / 28, 60)
		<< "one of 7 would be building sites, and a quarter of them are done";
	EXPECT_EQ(this->town->population, finished * 30);
	EXPECT_EQ(this->town->house_count, houses);
}

TEST_F(Houses, CostMoneyAndTheTownsFavourToClear)
{
	const TileIndex tile = this->Build(0, TileXY(21, 20)); // its people mind with 140 points
	// A reference, so it follows what the commands do to the rating.
	int16_t &rating = this->town->ratings[this->company->index];

	EXPECT_EQ(DoCommand(tile, {}, DCF_EXECUTE | DCF_NO_STRUCTURES, CMD_LANDSCAPE_CLEAR).GetErrorMessage(),
		TXT_ERROR_REMOVE_BUILDING_FIRST);
	// One point less than the house costs is refused. With 150 the clearing goes through and
	// leaves 150 - 140 = 10.
	rating = 139;
	EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, tile).GetErrorMessage(), TXT_ERROR_TOWN_REFUSES);
	rating = 150;
	// A test run tells the price but must not touch the rating or the house.
	EXPECT_EQ(Test(CMD_LANDSCAPE_CLEAR, tile).GetCost(), _price[BPR_HOUSE_CLEAR] * 150 / 256);
	EXPECT_EQ(rating, 150);
	EXPECT_TRUE(IsTileType(tile, MP_HOUSE));
	EXPECT_TRUE(Do(CMD_LANDSCAPE_CLEAR, tile).Succeeded());
	EXPECT_EQ(rating, 10);
	EXPECT_TRUE(IsTileType(tile, MP_CLEAR));
	EXPECT_EQ(this->town->house_count, 0u);
}

TEST_F(Houses, StandOnLandThatChangesBelow)
{
	_settings_game.construction.autoslope = true;
	const TileIndex tile = this->Build(0, TileXY(21, 20));
	RaiseAll(2);
	// The south corner sinks, but foundations hold the house at its old height. Point 15, 15 is at
	// that corner, so the height there shows that the ground under the house stays flat.
	EXPECT_TRUE(Do(CMD_TERRAFORM_LAND, tile, Lower(SLOPE_S)).Succeeded());
	EXPECT_TRUE(IsTileType(tile, MP_HOUSE));
	EXPECT_EQ(GetFoundationSlope(tile), SLOPE_FLAT);
	EXPECT_EQ(GetSlopeZ(TileX(tile) * TILE_SIZE + 15, TileY(tile) * TILE_SIZE + 15), 2 * TILE_HEIGHT);

	EXPECT_EQ(Do(CMD_TERRAFORM_LAND, tile, Raise(SLOPE_N)).GetErrorMessage(), TXT_ERROR_REMOVE_BUILDING_FIRST)
		<< "the house would have to rise";
}

TEST_F(Houses, ProduceAndAcceptCargo)
{
	const TileIndex tile = this->Build(0, TileXY(21, 20)); // 187 people
	Finish(tile);
	// No passengers come from a building site, although it was visited 24 times.
	EXPECT_EQ(this->town->pass_produced, 0u);

	CargoArray produced, accepted;
	uint32_t always_accepted = 0;
	_tile_type_town_procs.add_produced_cargo(tile, produced);
	_tile_type_town_procs.add_accepted_cargo(tile, accepted, &always_accepted);
	EXPECT_TRUE(produced[CARGO_PASSENGERS] > 0 && produced[CARGO_MAIL] > 0);
	EXPECT_EQ(accepted[CARGO_PASSENGERS], 8u);
	EXPECT_EQ(accepted[CARGO_MAIL], 3u);
	EXPECT_EQ(accepted[5], 4u) << "goods";
	// One bit for each cargo: 0 for passengers, 2 for mail and 5 for goods.
	EXPECT_EQ(always_accepted, 0b100101u);

	const auto produce = [&](uint32_t Town::*produced) {
		this->town->*produced = 0;
		// 256 visits meet each value of a random byte once on average. A hundred times as many,
		// divided by 100, give the sum over all values with less noise. The town isn't growing, so
		// the house survives them.
		Visit(tile, 25'600);
		return this->town->*produced / 100;
	};
	/* Each number below 187 comes once in 256 visits, and an eighth of it travels. */
	EXPECT_NEAR(produce(&Town::pass_produced), 2276, 60);
	EXPECT_NEAR(produce(&Town::mail_produced), 338, 20);
	// A cycle below zero is a recession, in which about half as many people travel.
	_economy.cycle = -1;
	EXPECT_NEAR(produce(&Town::pass_produced), 1188, 40);
	EXPECT_EQ(_current_company, OWNER_NONE);
}

TEST_F(Houses, AreReplacedInGrowingTowns)
{
	const TileIndex tile = this->Build(6, TileXY(21, 20));
	Finish(tile);
	Allow({2});
	Visit(tile, 100);
	EXPECT_EQ(GetHouseType(tile), 6) << "the town doesn't grow";

	// The countdown stood still until now: neither the visits during construction nor the hundred
	// in a town without growth used any of it. So nine visits change nothing, and the tenth acts.
	this->town->flags = TOWN_IS_GROWING;
	this->town->house_count = 40;
	UpdateTownRadius(this->town);
	Visit(tile, 9);
	EXPECT_EQ(GetHouseType(tile), 6);
	Visit(tile);
	// After the old house is gone, a new one may or may not follow at once. A new one is still a
	// building site, so the town has no people either way.
	EXPECT_TRUE(!IsTileType(tile, MP_HOUSE) || GetHouseType(tile) == 2);
	// The next countdown is 192 plus a random byte, from 192 to 447.
	EXPECT_GE(this->town->rebuild_countdown, 192);
	EXPECT_LE(this->town->rebuild_countdown, 447);
	EXPECT_EQ(this->town->population, 0u);
}

/** With 24 houses a town has parks two tiles from its centre, with 23 it has not. */
TEST_F(Houses, AreReplacedByWhatSuitsTheTownWithThem)
{
	constexpr HouseID PARK = 11;
	const TileIndex tile = this->Build(6, TileXY(22, 20));
	Finish(tile);
	Allow({PARK});
	this->town->flags = TOWN_IS_GROWING;
	// The count includes the house to be replaced. Without it there are 23, which is too few for a
	// park, so the zone must be judged before that house is taken away, or the tile would not get
	// one.
	this->town->house_count = 24;
	UpdateTownRadius(this->town);
	Visit(tile, 10);
	ASSERT_TRUE(IsTileType(tile, MP_HOUSE));
	EXPECT_EQ(GetHouseType(tile), PARK);
	EXPECT_EQ(this->town->house_count, 24u);
}

TEST_F(Houses, AreCountedAsTheyComeAndGo)
{
	_cur_year = 1990;
	Town *t = this->town;
	const auto build_somewhere = [t] { BuildTownHouse(t, TileXY(12 + RandomRange(16), 12 + RandomRange(16))); };
	for (int i = 0; i < 300; i++) build_somewhere();
	for (int round = 0; round < 200; round++) {
		// Set again in every round, so that houses keep being replaced as well as built.
		t->flags |= TOWN_IS_GROWING;
		for (TileIndex tile : TileArea(TileXY(10, 10), 20, 20)) Visit(tile);
		build_somewhere();
	}
	const auto count = [t] { return std::tuple(t->house_count, t->population, t->zone_radius_sq); };
	// The tuple holds copies, so it keeps the running totals while UpdateHousesAndTowns counts
	// everything again from the map. Both ways must agree after all the building, replacing and
	// clearing.
	const auto counted = count();
	EXPECT_GT(t->house_count, 100u);
	UpdateHousesAndTowns();
	EXPECT_EQ(count(), counted);
}

TEST_F(Houses, LoseWhatIsLeftOfADamagedOne)
{
	constexpr HouseID NORTH = 20;
	// Three of these tiles lie at the edge of the map, where the missing parts of a house would be
	// outside of it.
	const TileIndex alone[] = {TileXY(0, 0), TileXY(30, 0), TileXY(0, 30), TileXY(30, 30)};
	for (int part = 0; part < 4; part++) {
		for (TileIndex tile : alone)
			MakeHouseTile(tile, this->town->index, 0, TOWN_HOUSE_COMPLETED, NORTH + part, 0, 0);
		UpdateHousesAndTowns();
		for (TileIndex tile : alone) EXPECT_TRUE(IsTileType(tile, MP_CLEAR)) << part;
		EXPECT_EQ(this->town->house_count, 0u);
	}
}

TEST_F(Houses, HaveALift)
{
	const TileIndex tile = this->Build(4, TileXY(21, 20));
	Finish(tile);
	std::set<unsigned> floors;
	unsigned position = 0;
	for (int i = 0; i < 20'000; i++) {
		// An empty list means that the lift stands still. Its floor is noted, and a visit may send
		// it off again.
		if (_animated_tile_list.empty()) {
			floors.insert(position);
			Visit(tile);
		}
		_tick_counter++;
		AnimateAnimatedTiles();
		// Gives 0 for a step down, 1 for standing still and 2 for a step up. The numbers are
		// unsigned, so a longer jump down becomes huge and fails the check as well.
		const unsigned moved = GetLiftPosition(tile) - position + 1;
		ASSERT_TRUE(moved == 1 || (_tick_counter % 4 == 0 && moved <= 2));
		position = GetLiftPosition(tile);
	}
	// Floors are 6 positions apart. Position 6 is missing, since the lift passes the first floor
	// without a stop.
	EXPECT_EQ(floors, (std::set<unsigned>{0, 12, 18, 24, 30, 36}))
		<< "six steps to each, and it never calls at the first";
}

} // namespace
