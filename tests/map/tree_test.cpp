/*
 * Trees are planted by command, aged, spread and scattered over new worlds, with the outcome read
 * back from the map. Age() drives the tile loop procedure of a single tile, RunTileLoop() that of
 * the whole map, and OnTick_Trees() the trees that appear by themselves. Climate, placement rule
 * and game mode are globals, so a test sets them before the calls that depend on them.
 */
#include "map/tree.h"

#include "catalogue/texts/error.h"
#include "map/water_map.h"
#include "settings/game_settings.h"
#include "support/land_world.h"

namespace {

class Trees : public LandWorld {
protected:
	/** 16 visits of the tile loop: trees get a step older. */
	static void Age(TileIndex tile, int steps = 1)
	{
		// Stops as soon as the last tree is gone, because the procedure for trees must not run on
		// a tile of another type.
		for (int i = 0; i < steps * 16 && IsTileType(tile, MP_TREES); i++) _tile_type_trees_procs.tile_loop(tile);
	}

	static unsigned CountTrees()
	{
		unsigned trees = 0;
		// Counts tiles with trees, so a tile with four of them adds one.
		for (TileIndex tile = 0; tile < MapSize(); tile++) trees += IsTileType(tile, MP_TREES);
		return trees;
	}
};

TEST_F(Trees, ArePlantedWhereTheyGrow)
{
	const Money price = _price[BPR_TREE_PLANT];
	const TileIndex tile = TileXY(10, 10);
	for (unsigned trees = 1; trees <= 4; trees++) {
		EXPECT_EQ(
			Do(CMD_PLANT_TREE, tile, TreesToPlant{tile, TREE_TEMPERATE}).GetCost(), trees == 1 ? price : price * 2);
		EXPECT_EQ(GetTreeCount(tile), trees);
	}
	EXPECT_EQ(
		Do(CMD_PLANT_TREE, tile, TreesToPlant{tile, TREE_TEMPERATE}).GetErrorMessage(), TXT_ERROR_TREE_ALREADY_HERE);
	_game_mode = GM_EDITOR;
	// In the editor a full tile is no error: the command succeeds and is charged, but the count
	// stays at four.
	EXPECT_EQ(Do(CMD_PLANT_TREE, tile, TreesToPlant{tile, TREE_TEMPERATE}).GetCost(), price * 2);
	EXPECT_EQ(GetTreeCount(tile), 4u);
	// What follows is about a game in play, so the global mode is put back first.
	_game_mode = GM_NORMAL;

	MakeField(TileXY(20, 10), 0, INVALID_INDUSTRY, 0);
	MakeSea(TileXY(21, 10));
	MakeShore(TileXY(22, 10));
	// The row holds a field, sea and a shore. The sea is passed over without failing the command,
	// so two trees are paid for, and the field has to be cleared for its one. TREE_INVALID leaves
	// the type to the command.
	EXPECT_EQ(Do(CMD_PLANT_TREE, TileXY(20, 10), TreesToPlant{TileXY(22, 10), TREE_INVALID}).GetCost(),
		price * 2 + _price[BPR_FIELDS_CLEAR]);
	EXPECT_EQ(GetTreeGround(TileXY(20, 10)), TREE_GROUND_GRASS);
	EXPECT_EQ(GetTreeGround(TileXY(22, 10)), TREE_GROUND_SHORE);

	EXPECT_TRUE(Test(CMD_PLANT_TREE, tile, TreesToPlant{tile, TREE_CACTUS}).Failed());
	// MapSize() is one past the last tile, so this corner of the area lies outside the map.
	EXPECT_TRUE(Test(CMD_PLANT_TREE, tile, TreesToPlant{MapSize(), TREE_TEMPERATE}).Failed());
}

TEST_F(Trees, KeepToTheirZoneInTheTropics)
{
	_settings_game.game_creation.landscape = CLIMATE_TROPIC;
	const TileIndex desert = TileXY(10, 10);
	const TileIndex normal = TileXY(20, 10);
	SetTropicZone(desert, TROPICZONE_DESERT);
	EXPECT_EQ(Test(CMD_PLANT_TREE, normal, TreesToPlant{normal, TREE_CACTUS}).GetErrorMessage(),
		TXT_ERROR_WRONG_TERRAIN_FOR_TREE);
	EXPECT_TRUE(Test(CMD_PLANT_TREE, normal, TreesToPlant{normal, TREE_RAINFOREST}).Failed());
	// A type left open is chosen to suit the zone, which in the desert gives a cactus.
	EXPECT_TRUE(Do(CMD_PLANT_TREE, desert, TreesToPlant{desert, TREE_INVALID}).Succeeded());
	EXPECT_EQ(GetTreeType(desert), TREE_CACTUS);

	_game_mode = GM_EDITOR;
	EXPECT_TRUE(Do(CMD_PLANT_TREE, normal, TreesToPlant{normal, TREE_RAINFOREST}).Succeeded());
	// In the editor the zone follows the tree, where the game in play refused the same tree on
	// this very tile.
	EXPECT_EQ(GetTropicZone(normal), TROPICZONE_RAINFOREST);
	EXPECT_EQ(GetTreeGrowth(normal), TREE_GROWTH_FULL);
	AddTreeCount(normal, 2);
	// One tree was planted and two were added, and rainforest trees count fourfold: 3 * 4 = 12.
	EXPECT_EQ(Test(CMD_LANDSCAPE_CLEAR, normal).GetCost(), _price[BPR_TREE_CLEAR] * 12);
}

TEST_F(Trees, LeaveTheGroundThatTheyStoodOn)
{
	const TileIndex tile = TileXY(10, 10);
	const struct {
		TreeGround ground;
		int climate;
		uint8_t m3;
		uint8_t m5;
	} cases[] = {
		{TREE_GROUND_GRASS, CLIMATE_TEMPERATE, 0, CLEAR_GRASS << 2 | 3}, // it has grown in this very turn
		{TREE_GROUND_ROUGH, CLIMATE_TEMPERATE, 0, CLEAR_ROUGH << 2 | 3},
		{TREE_GROUND_SNOW_DESERT, CLIMATE_TROPIC, 0, CLEAR_DESERT << 2 | 2},
		{TREE_GROUND_SNOW_DESERT, CLIMATE_TEMPERATE, 0x10, CLEAR_GRASS << 2 | 2},
		{TREE_GROUND_ROUGH_SNOW, CLIMATE_TEMPERATE, 0x10, CLEAR_ROUGH << 2 | 2},
	};
	for (const auto &c : cases) {
		_settings_game.game_creation.landscape = c.climate;
		MakeTree(tile, TREE_TEMPERATE, 1, TREE_GROWTH_LAST, c.ground, 2);
		// At 15 the next visit is the sixteenth, so a single call takes the tree past its last
		// stage and removes it.
		SetTreeCounter(tile, 15);
		_tile_type_trees_procs.tile_loop(tile);
		ASSERT_TRUE(IsTileType(tile, MP_CLEAR)) << c.ground;
		EXPECT_EQ(_m[tile].m3, c.m3) << c.ground;
		EXPECT_EQ(_m[tile].m5, c.m5) << c.ground;
	}
	MakeSea(TileXY(9, 10));
	MakeTree(tile, TREE_TEMPERATE, 2, TREE_GROWTH_LAST, TREE_GROUND_SHORE, 3);
	Age(tile);
	// With two trees on the tile one dies and the other starts again as fully grown. When that one
	// goes too, the shore comes back.
	EXPECT_EQ(GetTreeCount(tile), 1u);
	EXPECT_EQ(GetTreeGrowth(tile), TREE_GROWTH_FULL);
	SetTreeGrowth(tile, TREE_GROWTH_LAST);
	Age(tile);
	EXPECT_TRUE(IsCoastTile(tile));
}

TEST_F(Trees, SpreadOnlyWhereTheyMay)
{
	const auto spread = [](unsigned placement) {
		_settings_game.construction.extra_tree_placement = placement;
		InitializeLandscape();
		for (unsigned i = 0; i < 100; i++) {
			// A grid of 10 by 10 with six tiles between neighbours leaves free ground around each
			// tree.
			MakeTree(TileXY(i % 10 * 6, i / 10 * 6), TREE_TEMPERATE, 1, TREE_GROWTH_FULL, TREE_GROUND_GRASS, 3);
		}
		// The tile loop reaches a tile once in 256 ticks, so this makes 16 * 60 visits, or 60
		// steps of age.
		for (int tick = 0; tick < 256 * 16 * 60; tick++) RunTileLoop();
		return CountTrees();
	};
	EXPECT_LE(spread(EXTRA_TREES_RAINFOREST), 100u);
	EXPECT_GT(spread(EXTRA_TREES_EVERYWHERE), 100u);

	InitializeLandscape();
	InitializeTrees();
	// At most one tile gains trees in 256 ticks, so 20 rounds give no more than 20. The lower
	// bound allows for tries that find no suitable place.
	for (int tick = 0; tick < 256 * 20; tick++) OnTick_Trees();
	EXPECT_GT(CountTrees(), 15u);
	EXPECT_LE(CountTrees(), 20u);
}

TEST_F(Trees, CoverANewWorldWithTypesOfItsClimate)
{
	for (int climate = CLIMATE_TEMPERATE; climate < CLIMATE_END; climate++) {
		_settings_game.game_creation.landscape = climate;
		InitializeLandscape();
		RaiseAll(4);
		GenerateTrees();
		EXPECT_GT(CountTrees(), 100u) << climate;
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			if (!IsTileType(tile, MP_TREES)) continue;
			ASSERT_GE(GetTreeType(tile), _tree_base_by_landscape[climate]);
			// The types of a climate are a continuous range, and its end is not part of it.
			ASSERT_LT(GetTreeType(tile), _tree_base_by_landscape[climate] + _tree_count_by_landscape[climate]);
		}
	}
}

} // namespace
