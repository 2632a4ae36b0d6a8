/*
 * Puts clear land through its tile loop and through the clearing commands, and checks the ground,
 * density, fences and prices that come out. Growth, fences, snow and desert are driven by
 * GiveTurns, which calls the tile procedure on one tile, so a test knows exactly how many turns
 * that tile had. Tables of cases often work on the same tile, so a row may start from what the row
 * before it left behind.
 */
#include <gtest/gtest.h>

#include "catalogue/texts/land.h"
#include "map/land.h"
#include "settings/climate_type.h"
#include "settings/game_settings.h"
#include "support/land_world.h"

namespace {

// Grass at density 0 stays there for seven turns and gains a level on the eighth. Fields change
// their type after the same number.
constexpr unsigned TURNS_TO_GROW = 8;

const TileTypeProcs &ClearLand() { return _tile_type_clear_procs; }

// Calls the procedure of clear land whatever the tile is, so the tile has to be clear. Its
// neighbours get no turn.
void GiveTurns(TileIndex tile, int turns)
{
	for (int i = 0; i < turns; i++) ClearLand().tile_loop(tile);
}

TEST_F(LandWorld, ChargesForWhatIsVisibleOnAClearedTile)
{
	const TileIndex tile = TileXY(10, 10);
	const struct {
		void (*make)(TileIndex);
		Money price;
		StringID name;
	} cases[] = {
		{[](TileIndex t) { MakeClear(t, CLEAR_GRASS, 0); }, 0, TXT_LAND_TILE_BARE},
		{[](TileIndex t) { MakeClear(t, CLEAR_GRASS, 1); }, _price[BPR_GRASS_CLEAR], TXT_LAND_TILE_GRASS},
		{[](TileIndex t) { MakeClear(t, CLEAR_ROCKS, 3); }, _price[BPR_ROCKS_CLEAR], TXT_LAND_TILE_ROCKS},
		{[](TileIndex t) { MakeField(t, 2, 7, 0); }, _price[BPR_FIELDS_CLEAR], TXT_LAND_TILE_FIELDS},
		{[](TileIndex t) {
			 MakeField(t, 2, 7, 0);
			 // The snow lies on a field, yet the price is that of rough land and not that of the
			 // field below.
			 MakeSnow(t, 0);
		 },
			_price[BPR_ROUGH_CLEAR], TXT_LAND_TILE_SNOW},
	};
	for (const auto &c : cases) {
		c.make(tile);
		TileDesc desc;
		GetTileDesc(tile, &desc);
		EXPECT_EQ(desc.text, c.name);
		// The test has to come first: once the command is done the tile is bare grass, which costs
		// 0.
		EXPECT_EQ(Test(CMD_LANDSCAPE_CLEAR, tile).GetCost(), c.price) << c.name;
		EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, tile).GetCost(), c.price);
		EXPECT_TRUE(IsClearGround(tile, CLEAR_GRASS));
		EXPECT_EQ(GetClearDensity(tile), 0u);
	}
}

TEST_F(LandWorld, KeepsBridgesAboveOnlyWhereTheyMayBe)
{
	const TileIndex tile = TileXY(10, 10);
	SetTropicZone(tile, TROPICZONE_DESERT);
	_m[tile].m6 |= 0x40;
	DoClearSquare(tile);
	// 0x40 | 0x01: clear land keeps the bit that was set by hand. On the house below the same bit
	// is wiped, while 0x01 stays in both cases.
	EXPECT_EQ(_m[tile].m6, 0x41);
	SetTileType(tile, MP_HOUSE); // whose own bits these are
	DoClearSquare(tile);
	EXPECT_EQ(_m[tile].m6, 0x01);
}

TEST_F(LandWorld, GrowsGrassAndRotatesCrops)
{
	const TileIndex grass = TileXY(10, 10);
	MakeClear(grass, CLEAR_GRASS, 0);
	GiveTurns(grass, TURNS_TO_GROW - 1);
	EXPECT_EQ(GetClearDensity(grass), 0u);
	GiveTurns(grass, 1);
	EXPECT_EQ(GetClearDensity(grass), 1u);

	const TileIndex field = TileXY(20, 10);
	// Type 8 is followed by 0, so a field that has an industry goes round through its types.
	MakeField(field, 8, 5, 0);
	GiveTurns(field, TURNS_TO_GROW);
	EXPECT_EQ(GetFieldType(field), 0u);

	const TileIndex abandoned = TileXY(30, 10);
	// Without an industry, type 6 still becomes 7 after eight turns, but the next eight turn the
	// field into grass of density 2.
	MakeField(abandoned, 6, INVALID_INDUSTRY, 0);
	GiveTurns(abandoned, TURNS_TO_GROW);
	EXPECT_EQ(GetFieldType(abandoned), 7u);
	GiveTurns(abandoned, TURNS_TO_GROW);
	EXPECT_TRUE(IsClearGround(abandoned, CLEAR_GRASS));
	EXPECT_EQ(GetClearDensity(abandoned), 2u);
}

TEST_F(LandWorld, FencesFieldsOff)
{
	const TileIndex tile = TileXY(10, 10);
	const TileIndex fields[] = {TileXY(11, 10), TileXY(10, 11)};
	for (TileIndex field : fields) MakeField(field, 0, 5, 0);
	GiveTurns(tile, 1);
	EXPECT_EQ(GetFenceSW(tile), 3u);
	EXPECT_EQ(GetFenceSE(tile), 3u);

	// Another kind of fence than the 3 that the loop puts up shows that a fence is not replaced
	// while its field is there. The SE fence goes in one turn, as its field has been cleared.
	SetFenceSW(tile, 5);
	DoClearSquare(fields[1]);
	GiveTurns(tile, 1);
	EXPECT_EQ(GetFenceSW(tile), 5u);
	EXPECT_EQ(GetFenceSE(tile), 0u);
}

TEST_F(LandWorld, LetsSnowComeAndGoWithTheHeight)
{
	_settings_game.game_creation.landscape = CLIMATE_ARCTIC;
	_settings_game.game_creation.snow_line = 56;
	const TileIndex tile = TileXY(10, 10);
	MakeField(tile, 4, 5, 0);
	// The rows build on each other. At height 10 two turns bring the density to 2 and five more
	// stop at 3. Back at height 5, three turns take it down to 0 with the snow still there, and
	// only the fourth uncovers the field.
	const struct {
		unsigned height;
		unsigned turns;
		bool snow;
		unsigned density;
	} cases[] = {
		{5, 1, false, 3}, {6, 5, true, 0}, {10, 2, true, 2}, {10, 5, true, 3}, {5, 3, true, 0}, {5, 1, false, 3}};
	for (const auto &c : cases) {
		RaiseAll(c.height);
		GiveTurns(tile, c.turns);
		EXPECT_EQ(IsSnowTile(tile), c.snow) << c.height;
		EXPECT_EQ(GetClearDensity(tile), c.density) << c.height;
	}
	EXPECT_EQ(GetRawClearGround(tile), CLEAR_FIELDS);
	EXPECT_EQ(GetFieldType(tile), 4u);
}

TEST_F(LandWorld, LetsDesertThinOut)
{
	_settings_game.game_creation.landscape = CLIMATE_TROPIC;
	SetTropicZone(TileXY(0, 0), TROPICZONE_DESERT);
	// Only (0, 0) is in the desert zone. Tiles that share an edge with it get desert of density 1,
	// the diagonal one stays grass.
	const struct {
		TileIndex tile;
		ClearGround ground;
		unsigned density;
	} cases[] = {
		{TileXY(0, 0), CLEAR_DESERT, 3},
		{TileXY(1, 0), CLEAR_DESERT, 1},
		{TileXY(0, 1), CLEAR_DESERT, 1},
		{TileXY(1, 1), CLEAR_GRASS, 3},
	};
	for (const auto &c : cases) {
		GiveTurns(c.tile, 1);
		EXPECT_EQ(GetClearGround(c.tile), c.ground) << c.tile;
		EXPECT_EQ(GetClearDensity(c.tile), c.density) << c.tile;
	}
	SetTropicZone(TileXY(0, 0), TROPICZONE_NORMAL);
	// One turn brings the grass back, although (0, 0) has had none since its zone changed.
	GiveTurns(TileXY(1, 0), 1);
	EXPECT_TRUE(IsClearGround(TileXY(1, 0), CLEAR_GRASS));
}

TEST_F(LandWorld, HasRoughLandAndRocksInTheBeginning)
{
	GenerateClearTile();
	unsigned rough = 0;
	unsigned rocks = 0;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (!IsTileType(tile, MP_CLEAR)) continue;
		if (IsClearGround(tile, CLEAR_ROUGH)) rough++;
		if (IsClearGround(tile, CLEAR_ROCKS)) rocks++;
	}
	EXPECT_GT(rough, 40u);
	EXPECT_LE(rough, 128u);
	EXPECT_GT(rocks, 16u);
	EXPECT_LE(rocks, 16u * 20);
}

TEST_F(LandWorld, ClearsWhatItCanPayForInAnArea)
{
	const TileIndex from = TileXY(10, 10);
	const TileIndex to = TileXY(12, 11);
	const Money price = _price[BPR_GRASS_CLEAR];
	// The corners may come in either order: 3 by 2 tiles make 6 prices. MapSize() is one past the
	// last tile, so it is refused as a corner.
	EXPECT_EQ(Test(CMD_CLEAR_AREA, to, from).GetCost(), price * 6);
	EXPECT_TRUE(Test(CMD_CLEAR_AREA, TileXY(62, 62), MapSize()).Failed());

	// Enough for four of the six tiles. Both tiles of x = 10 and of x = 11 are cleared, x = 12 is
	// left, and the command still succeeds.
	this->company->money = price * 4;
	EXPECT_TRUE(DoCommandP(from, AreaToClear{to}, CMD_CLEAR_AREA).Succeeded());
	EXPECT_EQ(this->company->money, Money(0));
	EXPECT_EQ(GetClearDensity(TileXY(11, 11)), 0u); // column by column
	EXPECT_EQ(GetClearDensity(TileXY(12, 10)), 3u);
}

TEST_F(LandWorld, RemembersAnimatedTilesInOrder)
{
	// The second 7 is ignored and the first keeps its place. Deleting 100, which was never added,
	// changes nothing.
	for (TileIndex tile : {7u, 9u, 7u, 8u}) AddAnimatedTile(tile);
	EXPECT_EQ(_animated_tile_list, (std::vector<TileIndex>{7, 9, 8}));
	DeleteAnimatedTile(100);
	DeleteAnimatedTile(9);
	AnimateAnimatedTiles(); // grass does not move
	EXPECT_EQ(_animated_tile_list, (std::vector<TileIndex>{7, 8}));
}

} // namespace
