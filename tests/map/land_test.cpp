/*
 * Checks the 64 by 64 test world: where it is void, how the tile loop moves on, and how a table of
 * snow lines replaces the setting until it is cleared.
 */
#include "map/land.h"

#include <set>

#include "map/snow_line.h"
#include "support/land_world.h"

namespace {

TEST_F(LandWorld, HasABorderOfVoid)
{
	unsigned empty = 0;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const bool border = TileX(tile) == 63 || TileY(tile) == 63;
		EXPECT_EQ(IsTileType(tile, MP_VOID), border);
		if (border) empty++;
	}
	// 64 + 64 - 1, as the corner (63, 63) is on both edges.
	EXPECT_EQ(empty, 127u);
	EXPECT_EQ(GetClearDensity(TileXY(5, 5)), 3u);
	EXPECT_TRUE(Test(CMD_LANDSCAPE_CLEAR, TileXY(63, 5)).Failed());
}

TEST_F(LandWorld, LetsTheTileLoopStepThroughAllBlocks)
{
	const TileIndex expected[] = {TileXY(9, 0), TileXY(2, 1), TileXY(11, 1), TileXY(4, 2)};
	for (TileIndex next : expected) {
		RunTileLoop();
		EXPECT_EQ(_cur_tileloop_tile, next);
	}
	std::set<TileIndex> seen(std::begin(expected), std::end(expected));
	// With the four ticks above this makes 256, after which the loop is back at 0 without having
	// repeated a start.
	for (int tick = 4; tick < 256; tick++) {
		RunTileLoop();
		seen.insert(_cur_tileloop_tile);
	}
	EXPECT_EQ(_cur_tileloop_tile, 0u);
	EXPECT_EQ(seen.size(), 256u);
}

TEST_F(LandWorld, HasASnowLineThatAddOnsMove)
{
	_settings_game.game_creation.snow_line = 56;
	EXPECT_EQ(GetSnowLine(), 56);
	uint8_t table[SNOW_LINE_MONTHS][SNOW_LINE_DAYS] = {};
	// The indices are the month and day given to ConvertYMDToDate below.
	table[2][1] = 40;
	table[7][0] = 99;
	SetSnowLine(table);
	SetDate(ConvertYMDToDate(1950, 2, 1));
	EXPECT_EQ(GetSnowLine(), 40);
	EXPECT_EQ(HighestSnowLine(), 99);
	EXPECT_EQ(LowestSnowLine(), 0);
	ClearSnowLine();
	EXPECT_EQ(GetSnowLine(), 56);
}

} // namespace
