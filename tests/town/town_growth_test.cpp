/** How towns begin, grow and end. */
#include "catalogue/texts/error.h"
#include "command/rename.h"
#include "map/bridge_map.h"
#include "map/snow_line.h"
#include "map/water_map.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "saveload/after_load.h"
#include "settings/climate_type.h"
#include "support/land_world.h"
#include "support/sound_world.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "town/town_func.h"
#include "town/town_growth.h"

namespace {

// Founds, renames, grows and removes towns on a small map and checks what that leaves in the tiles
// and in the pool of towns. The fixture raises the land, sets the founding rule and seeds the
// dice, so that each test starts from the same state. Tests get their towns from the real command
// through Found, except where one needs a bare town whose house count it can set itself. Rules
// with a limit are tried on both sides of it, and effects on the land are checked by scanning the
// whole map.
class Towns : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		RaiseAll(2);
		_settings_game.economy.found_town = 2;
		_random.SetSeed(1);
	}

	/** A town in the middle of the map, with a name of its own. */
	static Town *Found(TownToFound wish = {.size = TS_MEDIUM}, TileIndex tile = TileXY(30, 30))
	{
		// Overwrites the seed of the wish. The first town gets 0x12345678, the second 0x2468ACF0;
		// with one seed for both, the second would be refused because its name is taken.
		wish.name_seed = 0x12345678 * (1 + static_cast<uint32_t>(Town::GetNumItems()));
		const CommandCost cost = Do(CMD_FOUND_TOWN, tile, wish);
		EXPECT_TRUE(cost.Succeeded());
		// Takes the town with the highest index. That is the new one only if no lower index was
		// free.
		return cost.Succeeded() ? Town::Get(Town::GetPoolSize() - 1) : nullptr;
	}

	static CommandCost Rename(const Town *t, const char *name)
	{
		return Do(CMD_RENAME_TOWN, 0, NewName{t->index, name});
	}
};

TEST_F(Towns, AreFoundedWhereAndHowTheGameAllows)
{
	constexpr uint32_t OTHER_NAME = 0x76543210;
	// Asks for the price or the refusal without founding anything, so the count of towns is still
	// 0 further down.
	const auto found = [](unsigned x, unsigned y, const TownToFound &wish) {
		return Test(CMD_FOUND_TOWN, TileXY(x, y), wish);
	};
	EXPECT_EQ(found(30, 30, {.size = TS_MEDIUM}).GetCost(), _price[BPR_TOWN_FOUND] * 25);
	EXPECT_EQ(found(30, 30, {.size = TS_RANDOM, .is_city = true}).GetCost(), _price[BPR_TOWN_FOUND] * 35);
	EXPECT_TRUE(found(30, 30, {.size = TS_LARGE}).Failed());
	EXPECT_TRUE(found(30, 30, {.at_random_place = true}).Failed());
	EXPECT_TRUE(found(30, 30, {.layout = TL_END}).Failed());
	// The rule about the edge ends between x = 11 and x = 12: the second tile gets past it and is
	// refused for its water instead.
	EXPECT_EQ(found(11, 30, {}).GetErrorMessage(), TXT_ERROR_TOWN_TOO_CLOSE_TO_MAP_EDGE);
	MakeSea(TileXY(12, 30));
	EXPECT_EQ(found(12, 30, {}).GetErrorMessage(), TXT_ERROR_SITE_UNSUITABLE);

	// A default town costs 15 times the base price. One unit less is refused, and the unit added
	// below makes it exactly enough, leaving 0.
	this->company->money = _price[BPR_TOWN_FOUND] * 15 - 1;
	EXPECT_EQ(DoCommandP(TileXY(30, 30), TownToFound{}, CMD_FOUND_TOWN).GetErrorMessage(), TXT_ERROR_NOT_ENOUGH_CASH);
	EXPECT_EQ(Town::GetNumItems(), 0u);
	this->company->money += 1;
	EXPECT_TRUE(DoCommandP(TileXY(30, 30), TownToFound{}, CMD_FOUND_TOWN).Succeeded());
	EXPECT_EQ(this->company->money, Money(0));
	this->company->money = 100'000'000;
	EXPECT_GT(Town::Get(0)->population, 0u);
	// This flag is global and outlives the command, so founding must not leave it set.
	EXPECT_FALSE(_generating_world);
	// Distance is the sum along both axes: 10 + 9 = 19 is too close, 10 + 10 = 20 is not. The
	// other name makes sure that only the distance can be at fault here.
	EXPECT_EQ(found(40, 39, {.name_seed = OTHER_NAME}).GetErrorMessage(), TXT_ERROR_TOO_CLOSE_TO_TOWN);
	EXPECT_EQ(found(40, 40, {}).GetErrorMessage(), TXT_ERROR_NAME_NOT_UNIQUE);
	EXPECT_TRUE(found(40, 40, {.name_seed = OTHER_NAME}).Succeeded());

	// With 1 instead of 2, a wish for a layout is refused until it agrees with the one in the
	// settings.
	_settings_game.economy.found_town = 1;
	EXPECT_TRUE(found(40, 40, {.layout = TL_2X2_GRID, .name_seed = OTHER_NAME}).Failed());
	_settings_game.economy.town_layout = TL_2X2_GRID;
	EXPECT_TRUE(found(40, 40, {.layout = TL_2X2_GRID, .name_seed = OTHER_NAME}).Succeeded());
}

TEST_F(Towns, HaveNamesOfTheirOwn)
{
	Town *one = Found();
	const Town *other = Found({}, TileXY(14, 14));
	// This name has 31 characters and the next one 30, which is the limit.
	EXPECT_TRUE(Rename(one, "Thirty letters are not too many").Failed());
	EXPECT_TRUE(Rename(one, "Thirty letters aren't too many").Succeeded());
	EXPECT_EQ(one->custom_name.size(), 30u);
	EXPECT_EQ(Rename(other, one->custom_name.c_str()).GetErrorMessage(), TXT_ERROR_NAME_NOT_UNIQUE);
	EXPECT_TRUE(Rename(one, "").Succeeded());
	EXPECT_EQ(one->custom_name, "");
}

TEST_F(Towns, LayStreetsInAGrid)
{
	for (const TownLayout layout : {TL_2X2_GRID, TL_3X3_GRID}) {
		const Town *t = Found({.size = TS_MEDIUM, .is_city = true, .layout = layout});
		// Streets repeat after two or three tiles of houses and one of road, counted from the
		// centre at 30.
		const int side = layout == TL_2X2_GRID ? 3 : 4;
		int streets = 0;
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			// The casts matter: for x = 29 the remainder of -1 by 3 is -1, so the tile is off the
			// line, while unsigned arithmetic would give 4294967295, a multiple of 3.
			const bool on_line =
				(static_cast<int>(TileX(tile)) - 30) % side == 0 || (static_cast<int>(TileY(tile)) - 30) % side == 0;
			if (IsTileType(tile, MP_ROAD)) {
				EXPECT_TRUE(on_line) << tile;
				streets++;
			}
			EXPECT_FALSE(on_line && IsTileType(tile, MP_HOUSE)) << tile;
		}
		// Without this, a town with no streets at all would pass.
		EXPECT_GT(streets, 20);
		Town::Get(t->index)->Destroy();
	}
}

TEST_F(Towns, GrowAtThePaceOfTheirService)
{
	Town *t = Town::Create(TileXY(30, 30));
	t->house_count = 120;
	// Returns 0 for a town that doesn't grow, so that one number tells both whether it grows and
	// how fast.
	const auto interval_with = [t](uint8_t rate, uint8_t funding_months) {
		_settings_game.economy.town_growth_rate = rate;
		t->funding_months = funding_months;
		UpdateTownGrowRate(t, StationsInRows());
		return t->IsGrowing() ? t->growth_interval : 0;
	};
	EXPECT_EQ(interval_with(0, 0), 0);
	EXPECT_EQ(interval_with(0, 1), 120 / 2 / 3);
	EXPECT_EQ(interval_with(1, 1), 120 / 3);
	EXPECT_EQ(interval_with(4, 1), 120 / 8 / 3);
	t->is_city = true;
	EXPECT_EQ(interval_with(1, 1), 120 / 2 / 3);

	_settings_game.game_creation.landscape = CLIMATE_ARCTIC;
	for (const uint8_t height : {6, 7}) {
		SetTileHeight(t->centre_tile, height);
		for (const uint32_t population : {90, 91}) {
			t->population = population;
			// A town starves only if it is both high enough and has more than 90 inhabitants; then
			// even funding doesn't help. Tile heights are in levels and must be scaled before they
			// are compared with the snow line.
			const bool starves = height * TILE_HEIGHT >= GetSnowLine() && population > 90;
			EXPECT_EQ(interval_with(1, 1) == 0, starves) << int{height} << ", " << population;
		}
	}
	t->food_received_last_month = 1;
	EXPECT_NE(interval_with(1, 1), 0);
}

TEST_F(Towns, BridgeWaterThatIsNotTooWide)
{
	for (const unsigned width : {10, 11}) {
		/* A valley along y, whose slopes lie at x = 32 and behind the water. */
		InitializeClearLand();
		RaiseAll(1);
		for (unsigned y = 0; y < MapMaxY(); y++) {
			// One column more than the water is lowered, as a tile is flat only if its far corners
			// are low too. For width 10 the sea covers x = 33 to 42, and x = 43 is the far slope.
			for (unsigned x = 33; x <= 33 + width; x++) {
				SetTileHeight(TileXY(x, y), 0);
				if (x < 33 + width) MakeSea(TileXY(x, y));
			}
		}
		Town *t = Found({.size = TS_MEDIUM}, TileXY(26, 30));
		// Calls the growth step directly, without waiting for the interval, and equally often for
		// both widths.
		for (int i = 0; i < 2000; i++) GrowTown(t);
		int bridges = 0;
		for (TileIndex tile = 0; tile < MapSize(); tile++) bridges += IsBridgeTile(tile);
		EXPECT_EQ(bridges > 0, width == 10);
		t->Destroy();
	}
}

TEST_F(Towns, ExpandInTheEditor)
{
	Town *t = Found();
	const uint32_t houses = t->house_count;
	_game_mode = GM_EDITOR;
	ExpandTown(t);
	EXPECT_GT(t->house_count, houses + 3);
	// Expanding must leave the zones up to date, so computing them afresh changes nothing.
	const auto zones = t->zone_radius_sq;
	UpdateHousesAndTowns();
	EXPECT_EQ(t->zone_radius_sq, zones);
}

/** Nothing in the world may name a town that is gone. */
TEST_F(Towns, GoWithAllThatIsTheirs)
{
	Town *t = Found();
	const Town *neighbour = Found({}, TileXY(50, 30));
	const TileIndex road = TileXY(30, 10);
	EXPECT_TRUE(Do(CMD_BUILD_ROAD, road, RoadToBuild{.pieces = ROAD_X}).Succeeded());
	EXPECT_EQ(ClosestTownFromTile(road, NO_DISTANCE_LIMIT), t);
	// The road is exactly 20 tiles from the town, so the limit itself is excluded. The neighbour
	// is 40 away.
	EXPECT_EQ(ClosestTownFromTile(road, 20), nullptr);
	EXPECT_TRUE(Do(CMD_DO_TOWN_ACTION, 0, TownActionToTake{t->index, TOWN_ACTION_BUILD_STATUE}).Succeeded());
	/* A tram runs on a street of the town. */
	const TileIndex street = [t] {
		TileIndex tile = t->centre_tile;
		CircularTileSearch(
			&tile, 9, [](TileIndex i) { return IsNormalRoadTile(i) && IsStraightRoad(GetAllRoadBits(i)); });
		return tile;
	}();
	this->company->road_types = ROADTYPES_ALL;
	const RoadToBuild tram = {.pieces = GetAllRoadBits(street), .type = ROADTYPE_TRAM};
	EXPECT_TRUE(Do(CMD_BUILD_ROAD, street, tram).Succeeded());

	_game_mode = GM_EDITOR;
	_current_company = OWNER_NONE;
	t->Destroy();
	EXPECT_EQ(FindFault(), "");
	EXPECT_EQ(ClosestTownFromTile(road, NO_DISTANCE_LIMIT), neighbour);
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const bool of_town = IsTileType(tile, MP_HOUSE) || (IsNormalRoadTile(tile) && HasTownOwnedRoad(tile));
		// The order of the test matters: only tiles that belong to a town are asked which one it
		// is.
		ASSERT_TRUE(!of_town || Town::GetByTile(tile) == neighbour) << tile;
	}
}

} // namespace
