/**
 * Industries at work, month by month, and what is left when they close.
 */
#include <set>

#include "catalogue/texts/error.h"
#include "company/cheat.h"
#include "company/economy.h"
#include "map/clear_map.h"
#include "map/tree_map.h"
#include "settings/climate_type.h"
#include "station/station_map.h"
#include "support/industry_world.h"
#include "support/sound_world.h"
#include "worldgen/editor.h"

namespace {

// Runs just the parts of a tick that move industries. Days and months pass only when a test calls
// the daily or monthly loop itself.
class Industries : public IndustryWorld {
protected:
	void SetUp() override
	{
		IndustryWorld::SetUp();
		_current_company = OWNER_NONE;
	}

	static void Run(int ticks)
	{
		for (; ticks > 0; ticks--) {
			_tick_counter++;
			AnimateAnimatedTiles();
			RunTileLoop();
			OnTick_Industry();
		}
	}

	static unsigned CountFields(IndustryID farm)
	{
		unsigned fields = 0;
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			// The raw ground still says fields where snow lies on them, so hidden fields count as
			// well. The number of an industry is read only once a tile is known to be a field.
			const bool is_field = IsTileType(tile, MP_CLEAR) && GetRawClearGround(tile) == CLEAR_FIELDS;
			fields += is_field && GetIndustryIndexOfField(tile) == farm;
		}
		return fields;
	}
};

TEST_F(Industries, ProduceEvery256Ticks)
{
	Industry *mine = Found(COAL_MINE, TileXY(20, 20));
	ASSERT_NE(mine, nullptr);
	// Ten rounds of 256 ticks bring 10 * 15 = 150. That is below the minimum set two lines down,
	// so all of it is still waiting at the end.
	mine->production_rate = {15, 0};
	mine->produced_waiting = {0, 0};
	_industry_specs[COAL_MINE].minimal_cargo = 255; // nothing leaves it
	Run(2560);
	EXPECT_EQ(mine->produced_waiting[0], 150);

	/* At most 255 units leave it at once; in a recession half of them are lost. */
	_industry_specs[COAL_MINE].minimal_cargo = 5;
	_economy.cycle = 0;
	// The first call takes 255 of the 262, the second the other 7. Halves are rounded up, which
	// gives 128 and 4.
	mine->produced_waiting[0] = 262;
	MoveIndustryCargoToStations(mine->location.tile);
	MoveIndustryCargoToStations(mine->location.tile);
	EXPECT_EQ(mine->produced_waiting[0], 0);
	EXPECT_EQ(mine->month_production[0], 128 + 4);
	// An amount that just equals the minimum stays, for it has to be exceeded.
	mine->produced_waiting[0] = 5;
	MoveIndustryCargoToStations(mine->location.tile);
	EXPECT_EQ(mine->produced_waiting[0], 5);
}

TEST_F(Industries, AreOnlyRemovedByTheirOwnRules)
{
	SetClimate(CLIMATE_ARCTIC);
	_settings_game.game_creation.snow_line = 80;
	Industry *farm = Found(FARM, TileXY(20, 20));
	ASSERT_NE(farm, nullptr);
	// Tile and index are copied because the farm, and with it the pointer, is gone when they are
	// needed again.
	const TileIndex tile = farm->location.tile;
	const IndustryID index = farm->index;
	EXPECT_GT(CountFields(index), 300u);
	for (TileIndex t = 0; t < MapSize(); t += 3) {
		if (IsTileType(t, MP_CLEAR)) MakeSnow(t, 1); // fields come back when it melts
	}

	_current_company = this->company->index;
	// The player is refused without a message, while DCF_NO_STRUCTURES yields the reason. With the
	// cheat the same command goes through.
	EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, tile).GetErrorMessage(), INVALID_STRING_ID);
	EXPECT_EQ(
		DoCommand(tile, {}, DCF_NO_STRUCTURES, CMD_LANDSCAPE_CLEAR).GetErrorMessage(), TXT_ERROR_INDUSTRY_IN_THE_WAY);
	_cheats.remove_anything.value = true;
	EXPECT_TRUE(Do(CMD_LANDSCAPE_CLEAR, tile).Succeeded());

	EXPECT_EQ(Industry::GetNumItems(), 0u);
	EXPECT_EQ(_industries_of_type[FARM].size(), 0);
	EXPECT_EQ(CountFields(index), 0u);
	EXPECT_EQ(FindFault(), "");
}

/** Whoever reads a field's number would find the next industry that gets it. */
TEST_F(Industries, LeaveNoFieldsWhateverHasBecomeOfTheirType)
{
	SetClimate(CLIMATE_ARCTIC); // with the largest fields
	_settings_game.game_creation.snow_line = 80;
	Industry *farm = Found(FARM, TileXY(25, 25));
	ASSERT_NE(farm, nullptr);
	farm->location.w = 15; // add-ons have such farms
	PlantFirstFields(farm);
	const IndustryID index = farm->index;
	EXPECT_GT(CountFields(index), 300u);
	// From here on the type no longer tells that this farm ever planted anything, so closing
	// cannot take that as a reason to leave the fields alone.
	_industry_specs[FARM].behaviour = INDUSTRYBEH_NONE; // nor does it plant any more when its add-on is gone
	farm->Destroy();
	EXPECT_EQ(CountFields(index), 0u);
}

/** Walls hold a building while its highest corner stays, unless players do not want them. */
TEST_F(Industries, StandOnFoundationsWhereLandSinks)
{
	Industry *station = Found(POWER_STATION, TileXY(20, 20));
	ASSERT_NE(station, nullptr);
	const TileIndex corner = station->location.tile;
	_current_company = this->company->index;
	_settings_game.construction.autoslope = false;
	EXPECT_TRUE(Test(CMD_TERRAFORM_LAND, corner, Lower(SLOPE_N)).Failed());
	_settings_game.construction.autoslope = true;
	// The land is one level high. Raising this corner would lift the highest one from 1 to 2.
	// Lowering it to 0 leaves three corners at 1, and a foundation fills the gap.
	EXPECT_TRUE(Test(CMD_TERRAFORM_LAND, corner, Raise(SLOPE_N)).Failed());
	EXPECT_TRUE(Do(CMD_TERRAFORM_LAND, corner, Lower(SLOPE_N)).Succeeded());
	EXPECT_EQ(GetTileSlope(corner), SLOPE_WSE);
	EXPECT_EQ(GetFoundationSlope(corner), SLOPE_FLAT);
	EXPECT_EQ(GetSlopeZ(TileX(corner) * TILE_SIZE, TileY(corner) * TILE_SIZE), TILE_HEIGHT);
}

/** An oil rig gets its station when it is finished, and the shore of its lake may have sunk by then. */
TEST_F(Industries, StandOnFoundationsInLakes)
{
	for (const TileIndex tile : TileArea(TileXY(8, 20), 16, 20)) MakeRiver(tile, 0);
	const TileIndex corner = TileXY(15, 30);
	_game_mode = GM_EDITOR;
	ASSERT_TRUE(PlaceIndustry(corner, {.type = OIL_RIG}).Succeeded());
	_game_mode = GM_NORMAL;
	_current_company = this->company->index;
	// The land has to sink before the ticks run, so that the station is put on a tile that already
	// needs a foundation.
	ASSERT_TRUE(Do(CMD_TERRAFORM_LAND, corner, Lower(SLOPE_N)).Succeeded());
	_current_company = OWNER_NONE;
	Run(256);
	EXPECT_TRUE(IsOilRigTile(corner));
	EXPECT_EQ(FindFault(), "");
}

TEST_F(Industries, GoUnderInTheSeaUnlessTheyFloat)
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (IsTileType(tile, MP_VOID)) continue;
		SetTileHeight(tile, 0);
		if (TileX(tile) < 32) MakeSea(tile);
	}
	_settings_game.construction.freeform_edges = true;
	Industry *rig = Found(OIL_RIG, TileXY(16, 30));
	Industry *mine = Found(COAL_MINE, TileXY(50, 30));
	ASSERT_TRUE(rig != nullptr && mine != nullptr);
	// This tile belongs to the rig itself, as GetByTile needs further down. The corner of a
	// finished rig holds its station instead.
	const TileIndex rig_tile = rig->location.tile + TileDiffXY(1, 1);
	const TileIndex mine_tile = mine->location.tile;

	_current_company = OWNER_WATER;
	EXPECT_TRUE(Do(CMD_LANDSCAPE_CLEAR, rig_tile).Failed());
	EXPECT_TRUE(Do(CMD_LANDSCAPE_CLEAR, mine_tile).Succeeded());
	EXPECT_TRUE(IsTileType(mine_tile, MP_CLEAR));

	/* The water comes back when a rig is removed. */
	Industry::GetByTile(rig_tile)->Destroy();
	EXPECT_TRUE(IsWaterTile(rig_tile));
}

TEST_F(Industries, FellTreesAroundLumberMills)
{
	SetClimate(CLIMATE_TROPIC);
	for (TileIndex tile = 0; tile < MapSize(); tile++) SetTropicZone(tile, TROPICZONE_RAINFOREST);
	Industry *mill = Found(LUMBER_MILL, TileXY(20, 20));
	ASSERT_NE(mill, nullptr);
	const TileIndex young = TileXY(24, 20);
	const TileIndex grown = TileXY(20, 30);
	// The single tree is one stage short of full growth and stands nearer to the mill than the
	// four grown ones, so the search has to pass it by.
	MakeTree(young, TREE_RAINFOREST, 1, TREE_GROWTH_FULL - 1, TREE_GROUND_GRASS, 3);
	MakeTree(grown, TREE_RAINFOREST, 4, TREE_GROWTH_FULL, TREE_GROUND_GRASS, 3);
	mill->produced_waiting = {};
	_industry_specs[LUMBER_MILL].minimal_cargo = 255;
	// One tick takes the counter from 1 to 0, when the mill fells. The four trees go together for
	// 45 units, too few to leave the mill.
	mill->counter = 1;
	OnTick_Industry();
	EXPECT_EQ(mill->produced_waiting[0], 45);
	EXPECT_TRUE(IsTileType(young, MP_TREES));
	EXPECT_TRUE(IsTileType(grown, MP_CLEAR));
	EXPECT_EQ(_industry_sound_tile, grown);
}

TEST_F(Industries, TurnTheirWheelsInACommonRhythm)
{
	constexpr IndustryGfx TOWER_MOVES = 1;
	Industry *mine = Found(COAL_MINE, TileXY(20, 20));
	ASSERT_NE(mine, nullptr);
	const TileIndex tower = mine->location.tile;
	const auto moves = [tower]() { return GetIndustryGfx(tower) == TOWER_MOVES; };
	_tick_counter = 0;
	// The rhythm repeats after 2048 ticks. Waiting in whole rounds keeps the counter at 1023
	// within a round, so the later steps stop at 1473, at 1923 and at 255 of the next round,
	// whenever the tower happens to start.
	Run(1023);
	while (!moves()) Run(2048); // each turn it may start or stop
	EXPECT_EQ(GetIndustryAnimationFrame(tower), 0x80);
	Run(450);
	EXPECT_TRUE(moves());
	// Bit 0x40 is set by turning forwards and cleared by turning back, while 0x80 stays. The mask
	// hides the lower bits.
	EXPECT_EQ(GetIndustryAnimationFrame(tower) & 0xC0, 0xC0) << "it has turned forwards, and was heard";
	Run(450);
	EXPECT_TRUE(moves());
	EXPECT_EQ(GetIndustryAnimationFrame(tower) & 0xC0, 0x80) << "it has turned back";
	Run(380);
	EXPECT_FALSE(moves());
}

TEST_F(Industries, PressToysAfterADelivery)
{
	SetClimate(CLIMATE_TOYLAND);
	Industry *factory = Found(TOY_FACTORY, TileXY(20, 20));
	ASSERT_NE(factory, nullptr);
	_animated_tile_list.clear();
	factory->cargo_delivered = 1;
	// The first tile that finds the delivery uses it up, so the others start nothing. The
	// rectangle may also hold tiles that are not part of the factory.
	for (const TileIndex tile : factory->location) {
		if (IsTileType(tile, MP_INDUSTRY)) _tile_type_industry_procs.tile_loop(tile);
	}
	EXPECT_EQ(factory->cargo_delivered, 0);
	ASSERT_EQ(_animated_tile_list.size(), 1u);
	int ticks = 0;
	// Run is not used because it would call the tile loop too. The limit ends the test if the
	// animation never does.
	for (; !_animated_tile_list.empty() && ticks < 1000; ticks++) {
		_tick_counter++;
		AnimateAnimatedTiles();
	}
	EXPECT_NEAR(ticks, 800, 1);
}

/* Changes of production. */

TEST_F(Industries, CloseUnlessTheyAreTheLastOfTheirType)
{
	_settings_game.economy.smooth_economy = true;
	ASSERT_NE(Found(COAL_MINE, TileXY(20, 20)), nullptr);
	ASSERT_NE(Found(OIL_WELLS, TileXY(40, 40)), nullptr);
	// A town accepts one industry of each type, so the second mine needs another town.
	Town::Create(TileXY(50, 50));
	ASSERT_NE(Found(COAL_MINE, TileXY(50, 50)), nullptr);

	/* Unserved mines hardly grow, and wells never do. Both mines want to close in the same month. */
	for (int month = 0; month < 3; month++) {
		for (Industry *i : Industry::Iterate()) i->production_rate = {1, 0};
		IndustryMonthlyLoop();
	}
	EXPECT_EQ(_industries_of_type[COAL_MINE].size(), 1);
	// The wells go although they are the last of their type: what spares one mine does not hold
	// for them.
	EXPECT_EQ(_industries_of_type[OIL_WELLS].size(), 0);
}

TEST_F(Industries, DoubleAndHalveInTheOldModel)
{
	_settings_game.economy.smooth_economy = false;
	Industry *mines[] = {Found(COAL_MINE, TileXY(10, 10)), nullptr};
	Town::Create(TileXY(50, 50));
	mines[1] = Found(COAL_MINE, TileXY(50, 40));
	ASSERT_TRUE(mines[0] != nullptr && mines[1] != nullptr);
	IndustryMonthlyLoop();
	EXPECT_EQ(mines[0]->production_level, 16) << "it changes on any day, not every month";

	_economy.industry_change_increment = 1 << 16; // one a day
	std::set<int> levels;
	// Both pointers are read only while two industries exist. The loop ends once the monthly loop
	// has removed one that was at level 0.
	for (int day = 0; day < 2000 && Industry::GetNumItems() == 2; day++) {
		IndustryDailyLoop();
		for (const Industry *i : Industry::Iterate()) {
			levels.insert(i->production_level);
			if (i->production_level == 0) continue;
			// The base rate of 15 is scaled in sixteenths and rounded up: level 16 gives 255 / 16
			// = 15, level 4 gives 75 / 16 = 4, level 128 gives 120.
			ASSERT_EQ(i->production_rate[0], std::min((15 * i->production_level + 15) / 16, 255));
		}
		if (mines[0]->production_level == 0 || mines[1]->production_level == 0) IndustryMonthlyLoop();
	}
	EXPECT_EQ(levels, (std::set<int>{0, 4, 8, 16, 32, 64, 128}));
}

/** Also the last type with a weight. */
TEST_F(Industries, OpenByTheirWeights)
{
	_settings_game.economy.multiple_industry_per_town = true;
	for (IndustrySpec &spec : _industry_specs) std::ranges::fill(spec.appear_ingame, 0);
	for (const IndustryType type : {COAL_MINE, POWER_STATION, FOREST}) {
		_industry_specs[type].appear_ingame[CLIMATE_TEMPERATE] = 1;
		// Types that do not bear each other nearby would otherwise keep one another from opening,
		// and the counts would not depend on the weights alone.
		std::ranges::fill(_industry_specs[type].conflicting_types, INVALID_INDUSTRYTYPE);
	}

	_economy.industry_change_increment = 1 << 16;
	for (int day = 0; day < 2000; day++) IndustryDailyLoop();
	for (const IndustryType type : {COAL_MINE, POWER_STATION, FOREST})
		EXPECT_GT(_industries_of_type[type].size(), 10) << type;
}

} // namespace
