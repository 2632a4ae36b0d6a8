/*
 * Land levelled to height 2 is raised, lowered and levelled by command, and the tests compare
 * prices and corner heights with counts worked out by hand. Test() answers without touching the
 * map while Do() carries the command out, so later steps build on the corners that earlier ones
 * moved. The price is counted per corner and level, so a neighbour dragged along shows up both in
 * the cost and in MovedCorners().
 */
#include "map/terraform.h"

#include <algorithm>

#include "catalogue/texts/error.h"
#include "settings/game_settings.h"
#include "support/land_world.h"

namespace {

class Terraform : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		RaiseAll(2);
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			// Grass of density 0 adds nothing to the bill, so the sums expected below are made of
			// moved corners alone.
			if (IsTileType(tile, MP_CLEAR)) MakeClear(tile, CLEAR_GRASS, 0);
		}
	}

	/** The number of corners above or below the others. */
	static unsigned MovedCorners()
	{
		unsigned moved = 0;
		// Compares with the 2 from SetUp(), so the count has no meaning after RaiseAll() with
		// another height.
		for (TileIndex tile = 0; tile < MapSize(); tile++) moved += TileHeight(tile) != 2;
		return moved;
	}

	static StringID ErrorOf(auto cmd, TileIndex tile, const auto &what)
	{
		return Test(cmd, tile, what).GetErrorMessage();
	}
};

TEST_F(Terraform, TakesNeighboursAlong)
{
	const TileIndex tile = TileXY(20, 20);
	const Money price = _price[BPR_TERRAFORM];
	EXPECT_EQ(Test(CMD_TERRAFORM_LAND, tile, Raise(SLOPE_N)).GetCost(), price);
	EXPECT_EQ(MovedCorners(), 0u);
	EXPECT_EQ(Do(CMD_TERRAFORM_LAND, tile, Raise(SLOPE_N)).GetCost(), price);
	EXPECT_EQ(MovedCorners(), 1u);
	// The north corner of (20, 20) is the west corner of (19, 20).
	EXPECT_EQ(GetTileSlope(TileXY(19, 20)), SLOPE_W);
	// The corner goes from 3 to 4 and pulls its four neighbours from 2 to 3, so 1 + 4 = 5 corners
	// are paid for.
	EXPECT_EQ(Do(CMD_TERRAFORM_LAND, tile, Raise(SLOPE_N)).GetCost(), price * 5);
	EXPECT_EQ(MovedCorners(), 5u);

	EXPECT_EQ(Do(CMD_TERRAFORM_LAND, TileXY(40, 40), Lower(SLOPE_ELEVATED)).GetCost(), price * 4);
	EXPECT_EQ(MovedCorners(), 9u);
	EXPECT_EQ(GetTileSlope(TileXY(40, 40)), SLOPE_FLAT);
}

TEST_F(Terraform, RaisesAWholeMountain)
{
	RaiseAll(0);
	const TileIndex top = TileXY(30, 30);
	for (int height = 1; height < 15; height++) Do(CMD_TERRAFORM_LAND, top, Raise(SLOPE_ELEVATED));
	// The ring at distance d around the two by two top has 4d + 4 corners. Those with d from 0 to
	// 14 rise by one in this last step, which adds up to 480.
	EXPECT_EQ(Do(CMD_TERRAFORM_LAND, top, Raise(SLOPE_ELEVATED)).GetCost(), _price[BPR_TERRAFORM] * 480);
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const int x = TileX(tile);
		const int y = TileY(tile);
		// Columns and rows 30 and 31 both belong to the top. For (33, 29) the distance is 2 + 1 =
		// 3, so the height is 12.
		const int distance = std::max({30 - x, x - 31, 0}) + std::max({30 - y, y - 31, 0});
		ASSERT_EQ(TileHeight(tile), std::max(15 - distance, 0)) << x << ", " << y;
	}
}

TEST_F(Terraform, ClearsTheLandThatMoves)
{
	MakeClear(TileXY(19, 20), CLEAR_ROCKS, 3);
	const Money price = _price[BPR_TERRAFORM] + _price[BPR_ROCKS_CLEAR];
	EXPECT_EQ(Do(CMD_TERRAFORM_LAND, TileXY(20, 20), Raise(SLOPE_N)).GetCost(), price);
	EXPECT_TRUE(IsClearGround(TileXY(19, 20), CLEAR_GRASS));
}

TEST_F(Terraform, RefusesWhatCannotBe)
{
	const TileIndex tile = TileXY(20, 20);
	EXPECT_EQ(ErrorOf(CMD_TERRAFORM_LAND, TileXY(1, 20), Raise(SLOPE_N)), TXT_ERROR_TOO_CLOSE_TO_MAP_EDGE);
	EXPECT_EQ(_terraform_err_tile, TileXY(0, 20));

	// the west corner takes the north one along, which then is where it should go
	Do(CMD_TERRAFORM_LAND, tile, Raise(SLOPE_W));
	// West would go from 3 to 4 and drag north from 2 to 3. That is already north's own target, so
	// its turn finds nothing to do and the command fails.
	EXPECT_TRUE(Test(CMD_TERRAFORM_LAND, tile, Raise(SLOPE_W | SLOPE_N)).Failed());

	RaiseAll(15);
	EXPECT_EQ(ErrorOf(CMD_TERRAFORM_LAND, tile, Raise(SLOPE_N)), TXT_ERROR_LAND_TOO_HIGH);
	EXPECT_EQ(ErrorOf(CMD_LEVEL_LAND, tile, LandToLevel{tile, 1}), TXT_ERROR_LAND_TOO_HIGH);
	RaiseAll(0);
	EXPECT_EQ(ErrorOf(CMD_TERRAFORM_LAND, tile, Lower(SLOPE_N)), TXT_ERROR_LAND_TOO_LOW);
}

TEST_F(Terraform, NeverReachesAroundTheMap)
{
	_settings_game.construction.freeform_edges = true;
	// On a map 64 wide, x + 1 = 64 is the index of x = 0 in the next row. The west and south
	// corners must be skipped, not raised over there.
	EXPECT_TRUE(DoCommandP(TileXY(63, 20), Raise(SLOPE_W | SLOPE_S | SLOPE_N), CMD_TERRAFORM_LAND).Succeeded());
	EXPECT_EQ(MovedCorners(), 1u);
	EXPECT_EQ(TileHeight(TileXY(63, 20)), 3u);
}

TEST_F(Terraform, LevelsAnArea)
{
	const TileIndex hill = TileXY(20, 20);
	const TileIndex reference = TileXY(30, 30);
	for (int i = 0; i < 4; i++) Do(CMD_TERRAFORM_LAND, hill, Raise(SLOPE_N));
	EXPECT_GT(MovedCorners(), 20u);
	EXPECT_TRUE(DoCommandP(TileXY(15, 15), LandToLevel{reference}, CMD_LEVEL_LAND).Succeeded());
	EXPECT_EQ(MovedCorners(), 0u);
	EXPECT_EQ(ErrorOf(CMD_LEVEL_LAND, TileXY(15, 15), LandToLevel{reference}), TXT_ERROR_LAND_ALREADY_LEVEL);

	// The area from (20, 20) to (21, 22) has 2 * 3 = 6 corners, which go down to 1 without taking
	// others along.
	EXPECT_TRUE(DoCommandP(TileXY(20, 20), LandToLevel{TileXY(21, 22), -1}, CMD_LEVEL_LAND).Succeeded());
	EXPECT_EQ(MovedCorners(), 6u);
}

TEST_F(Terraform, LevelsAsFarAsTheMoneyGoes)
{
	const TileIndex hill = TileXY(20, 20);
	const Money price = _price[BPR_TERRAFORM];
	const auto raise = [hill](bool only_estimate) {
		return DoCommandPInternal(MakeCommand(hill, LandToLevel{hill, 3}, CMD_LEVEL_LAND), only_estimate).GetCost();
	};
	EXPECT_EQ(raise(true), price * 3) << "an estimate leaves the land as it is, so no neighbours follow";

	// The levels cost 1, 5 and 13 corners, 19 together, so money for 18 pays for two of them and
	// leaves 12.
	this->company->money = price * 18; // the third level would take 13 corners along
	EXPECT_EQ(raise(false), price * 6);
	EXPECT_EQ(_additional_cash_required, price * 13);
	EXPECT_EQ(TileHeight(hill), 4u);
	EXPECT_EQ(this->company->money, price * 12);
}

} // namespace
