/*
 * A strip of sea, a sloped coast and land behind it serve to test flooding, canals, locks, ship
 * depots and the tracks open to ships. Water moves in the tile loop, so a test changes the land
 * first, lets each tile have its turn, and then reads what the tiles have become. Commands give
 * different answers to a company, to the sea and to nobody, and ActAs switches between them for as
 * long as its scope lasts.
 */
#include "map/water.h"

#include "catalogue/texts/error.h"
#include "grid/track_func.h"
#include "map/bridge_map.h"
#include "map/terraform.h"
#include "map/tree_map.h"
#include "network/tick.h"
#include "station/depot.h"
#include "support/complete_game.h"
#include "support/land_world.h"
#include "support/sound_world.h"
#include "vehicle/vehicle.h"

namespace {

/** The sea up to x = 18, the coast at x = 19, and land at height 1 behind it. */
class Water : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		// The comparison gives height 0 or 1. Tiles up to x = 18 are flat at 0, and those at x =
		// 19 have their two far corners raised. The heights have to be set before the conversion,
		// which reads them to tell sea from coast.
		for (TileIndex tile = 0; tile < MapSize(); tile++) SetTileHeight(tile, TileX(tile) >= 20);
		ConvertGroundTilesIntoWaterTiles();
	}

	/** Every tile has its turn, which is the sea's or nobody's. */
	static void LetTheSeaMove()
	{
		const ActAs nobody(OWNER_NONE);
		// One round of 256 ticks gives each tile one turn.
		for (int tick = 0; tick < 256; tick++) RunTileLoop();
	}

	static WaterClass OpenWaterAt(TileIndex tile)
	{
		// Ship depots and locks carry a water class as well, so the tile has to be plain water
		// before its class counts.
		return IsWaterTile(tile) ? GetWaterClass(tile) : WATER_CLASS_INVALID;
	}
};

TEST_F(Water, CoversLowLandOfNewWorlds)
{
	EXPECT_EQ(OpenWaterAt(TileXY(0, 0)), WATER_CLASS_SEA);
	EXPECT_EQ(OpenWaterAt(TileXY(18, 30)), WATER_CLASS_SEA);
	EXPECT_TRUE(IsCoastTile(TileXY(19, 30)));
	EXPECT_TRUE(IsTileType(TileXY(20, 30), MP_CLEAR));
}

TEST_F(Water, FloodsLoweredLandAndLeavesShoresThatAreCutOff)
{
	/* Land beside the sea, lowered to its height. */
	const TileIndex low = TileXY(19, 30);
	// Corners (20, 30) and (20, 31) are the far ones of the coast tile (19, 30). Lowering both
	// from 1 to 0 makes it flat, and the command leaves it as bare land until the sea has its
	// turn.
	ASSERT_TRUE(Do(CMD_LEVEL_LAND, TileXY(20, 30), LandToLevel{TileXY(20, 31), -1}).Succeeded());
	ASSERT_EQ(GetTileSlope(low), SLOPE_FLAT);
	ASSERT_TRUE(IsTileType(low, MP_CLEAR));

	/* A canal takes the place of the sea in front of a shore. */
	const TileIndex shore = TileXY(19, 50);
	ASSERT_TRUE(Do(CMD_BUILD_CANAL, TileXY(18, 50), WaterwayToDig{TileXY(18, 50)}).Succeeded());

	LetTheSeaMove();
	EXPECT_EQ(OpenWaterAt(low), WATER_CLASS_SEA);
	// With a canal in front the shore has lost its sea and dries up to grass, while the coast at y
	// = 45 still touches the sea and stays.
	EXPECT_TRUE(IsTileType(shore, MP_CLEAR) && IsClearGround(shore, CLEAR_GRASS));
	EXPECT_TRUE(IsCoastTile(TileXY(19, 45)));
	// The tile loop ran as nobody, so the company has to be back in charge once LetTheSeaMove()
	// has returned.
	EXPECT_EQ(_current_company, this->company->index);
}

/** A world in which everything stands and drives sinks to the height of the sea. */
TEST(Deluge, LeavesOnlyWhatFloats)
{
	constexpr int MONTHS = 3 * 30 * DAY_TICKS;
	PlayCompleteGame();
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		SetTileHeight(tile, 0);
		// Sea is placed on bare tiles in every sixteenth column, so nothing built is removed by
		// the test itself. It has to be the flood that takes it.
		if (IsTileType(tile, MP_CLEAR) && TileX(tile) % 16 == 1) MakeSea(tile);
	}
	for (Vehicle *v : Vehicle::Iterate()) {
		// The land was lowered under the vehicles, so those on the ground have to be brought down
		// to it before the game goes on.
		if (v->type == VEH_TRAIN || v->type == VEH_ROAD) v->z_pos = GetSlopeZ(v->x_pos, v->y_pos);
	}

	for (int tick = 0; tick < MONTHS; tick++) StateGameLoop();
	EXPECT_EQ(FindFault(), "");
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		for (TileType lost : {MP_RAILWAY, MP_ROAD, MP_HOUSE, MP_TUNNELBRIDGE, MP_UNMOVABLE}) {
			ASSERT_FALSE(IsTileType(tile, lost)) << tile;
		}
	}
	// Relies on the order of the vehicle types, where trains and road vehicles come before ships.
	for (const Vehicle *v : Vehicle::Iterate()) EXPECT_GE(v->type, VEH_SHIP) << v->index;
}

TEST_F(Water, LeavesTreesOnTheShore)
{
	const TileIndex tile = TileXY(19, 30);
	// Trees take the place of a coast tile, standing on grass. The sea then turns the ground to
	// shore without killing them, and once a canal cuts it off the ground turns back.
	MakeTree(tile, TREE_TEMPERATE, 1, TREE_GROWTH_SEEDLING, TREE_GROUND_GRASS, 3);
	LetTheSeaMove();
	EXPECT_EQ(GetTreeGround(tile), TREE_GROUND_SHORE);
	MakeCanal(TileXY(18, 30), OWNER_NONE, 0);
	LetTheSeaMove();
	EXPECT_EQ(GetTreeGround(tile), TREE_GROUND_GRASS);
}

TEST_F(Water, CanalsRunStraightOverFlatLand)
{
	const Money price = _price[BPR_WATER_CLEAR];
	const TileIndex from = TileXY(30, 30);
	EXPECT_EQ(
		Do(CMD_BUILD_CANAL, from, WaterwayToDig{TileXY(32, 30)}).GetCost(), (price + _price[BPR_GRASS_CLEAR]) * 3);
	EXPECT_EQ(OpenWaterAt(TileXY(32, 30)), WATER_CLASS_CANAL);
	EXPECT_TRUE(IsTileOwner(from, _current_company));
	// The first three tiles are canal already and are passed over, so just the fourth is paid for.
	EXPECT_EQ(Do(CMD_BUILD_CANAL, from, WaterwayToDig{TileXY(33, 30)}).GetCost(), price + _price[BPR_GRASS_CLEAR]);

	EXPECT_EQ(Test(CMD_BUILD_CANAL, from, WaterwayToDig{from}).GetErrorMessage(), TXT_ERROR_ALREADY_BUILT);
	// The line ends on the sloped coast tile at x = 19. The two tests after it fail because a
	// company may dig neither a diagonal nor a river.
	EXPECT_EQ(
		Test(CMD_BUILD_CANAL, from, WaterwayToDig{TileXY(19, 30)}).GetErrorMessage(), TXT_ERROR_FLAT_LAND_REQUIRED);
	EXPECT_TRUE(Test(CMD_BUILD_CANAL, from, WaterwayToDig{TileXY(31, 31)}).Failed());
	EXPECT_TRUE(Test(CMD_BUILD_CANAL, from, WaterwayToDig{from, DIG_RIVER}).Failed());
	EXPECT_EQ(Test(CMD_TERRAFORM_LAND, from, Raise(SLOPE_N)).GetErrorMessage(), TXT_ERROR_REMOVE_CANAL_FIRST);

	/* Who draws a map may dig anything. */
	_game_mode = GM_EDITOR;
	const ActAs nobody(OWNER_NONE);
	// In the editor the two tiles span a rectangle, which was refused to the company above.
	EXPECT_TRUE(Do(CMD_BUILD_CANAL, TileXY(40, 40), WaterwayToDig{TileXY(41, 41), DIG_SEA}).Succeeded());
	EXPECT_EQ(OpenWaterAt(TileXY(41, 41)), WATER_CLASS_CANAL) << "there is no sea on hills";
	// The coast tile is a slope, so this river is a rapid, and a lock cannot be built into it.
	EXPECT_TRUE(Do(CMD_BUILD_CANAL, TileXY(19, 40), WaterwayToDig{TileXY(19, 40), DIG_RIVER}).Succeeded());
	EXPECT_EQ(OpenWaterAt(TileXY(19, 40)), WATER_CLASS_RIVER);
	EXPECT_EQ(Test(CMD_BUILD_LOCK, TileXY(19, 40)).GetErrorMessage(), TXT_ERROR_LOCK_IN_RAPIDS);
}

TEST_F(Water, LocksJoinTwoLevels)
{
	const TileIndex lower = TileXY(18, 30);
	const TileIndex middle = TileXY(19, 30);
	const TileIndex upper = TileXY(20, 30);
	// Each round removes the lock by another of its three tiles, with the same result. The fee for
	// building stays the same too, although the upper end is grass in the first round and canal
	// from then on.
	for (TileIndex cleared : {lower, middle, upper}) {
		ASSERT_EQ(Do(CMD_BUILD_LOCK, middle).GetCost(), _price[BPR_WATER_CLEAR] * 22 / 8);
		EXPECT_EQ(GetLockPart(lower), LOCK_PART_LOWER);
		EXPECT_EQ(GetLockPart(upper), LOCK_PART_UPPER);
		EXPECT_EQ(TrackStatusToTrackBits(GetTileTrackStatus(middle, TRANSPORT_WATER, 0)), TRACK_BIT_X);
		{
			// The block ends the sea's turn, so that the company is the one to clear the lock
			// below.
			const ActAs sea(OWNER_WATER);
			EXPECT_TRUE(Test(CMD_LANDSCAPE_CLEAR, cleared).Failed());
		}
		EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, cleared).GetCost(), _price[BPR_WATER_CLEAR] * 2);
		// The ends go back to water, each of its own class, and the slope between them to bare
		// land. The upper canal is thus left behind by the lock.
		EXPECT_EQ(OpenWaterAt(lower), WATER_CLASS_SEA);
		EXPECT_TRUE(IsTileType(middle, MP_CLEAR));
		EXPECT_EQ(OpenWaterAt(upper), WATER_CLASS_CANAL);
	}

	SetBridgeMiddle(upper, AXIS_Y);
	EXPECT_EQ(Test(CMD_BUILD_LOCK, middle).GetErrorMessage(), TXT_ERROR_REMOVE_BRIDGE_FIRST);
	EXPECT_EQ(Test(CMD_BUILD_LOCK, TileXY(30, 30)).GetErrorMessage(), TXT_ERROR_LOCK_NEEDS_SLOPE);

	/* A slope at the edge of the map, whose lower end would lie beyond it. */
	for (unsigned x = 0; x < 64; x++) SetTileHeight(TileXY(x, 0), 0);
	for (unsigned x = 40; x < 50; x++) MakeClear(TileXY(x, 0), CLEAR_GRASS, 3);
	ASSERT_EQ(GetTileSlope(TileXY(45, 0)), SLOPE_SE);
	EXPECT_TRUE(Test(CMD_BUILD_LOCK, TileXY(45, 0)).Failed());

	/* One whose upper end would lie beyond it: the player hears of the lower one, which is sloped. */
	for (unsigned x = 0; x < 4; x++) {
		for (unsigned y = 44; y < 48; y++) {
			MakeClear(TileXY(x, y), CLEAR_GRASS, 3);
			// Heights alternate 1, 0, 1, 0 along x. Tile (0, 45) falls away from the edge, and its
			// lower neighbour (1, 45) rises again and is no place for the end of a lock.
			SetTileHeight(TileXY(x, y), x % 2 == 0);
		}
	}
	EXPECT_EQ(Test(CMD_BUILD_LOCK, TileXY(0, 45)).GetErrorMessage(), TXT_ERROR_LOCK_NEEDS_SLOPE);
}

TEST_F(Water, ShipDepotsStandInTheWater)
{
	const TileIndex north = TileXY(10, 30);
	const TileIndex south = TileXY(10, 31);
	EXPECT_EQ(Test(CMD_BUILD_SHIP_DEPOT, TileXY(30, 30), AXIS_X).GetErrorMessage(), TXT_ERROR_MUST_BE_ON_WATER);

	EXPECT_EQ(Do(CMD_BUILD_SHIP_DEPOT, north, AXIS_Y).GetCost(), _price[BPR_SHIP_DEPOT_BUILD]);
	// The depot is registered under its northern tile but has to be found from either one.
	EXPECT_EQ(Depot::GetByTile(south)->tile, north);
	EXPECT_EQ(GetOtherShipDepotTile(south), north);
	EXPECT_EQ(GetOtherShipDepotTile(north), south);
	// Clearing one half removes both, and the water class kept in the tiles brings the sea back.
	EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, south).GetCost(), _price[BPR_SHIP_DEPOT_CLEAR]);
	EXPECT_EQ(OpenWaterAt(north), WATER_CLASS_SEA);
	EXPECT_EQ(Depot::GetNumItems(), 0u);

	/* When a company ends, its depots go, and its canals are left to everybody. */
	const TileIndex canal = TileXY(30, 30);
	ASSERT_TRUE(Do(CMD_BUILD_CANAL, canal, WaterwayToDig{TileXY(31, 30)}).Succeeded());
	ASSERT_TRUE(Do(CMD_BUILD_SHIP_DEPOT, canal, AXIS_X).Succeeded());
	// With INVALID_OWNER there is no company to take over, so things are removed or become
	// nobody's.
	ChangeOwnershipOfCompanyItems(this->company->index, INVALID_OWNER);
	EXPECT_EQ(Depot::GetNumItems(), 0u);
	for (TileIndex tile : {canal, TileXY(31, 30)}) {
		EXPECT_EQ(OpenWaterAt(tile), WATER_CLASS_CANAL);
		EXPECT_TRUE(IsTileOwner(tile, OWNER_NONE));
	}
}

TEST_F(Water, ShipsStayOnTheMap)
{
	const struct {
		TileIndex tile;
		TrackBits tracks;
	} cases[] = {
		{TileXY(10, 10), TRACK_BIT_ALL},
		{TileXY(0, 10), TRACK_BIT_Y | TRACK_BIT_LOWER | TRACK_BIT_LEFT},
		{TileXY(10, 0), TRACK_BIT_X | TRACK_BIT_LOWER | TRACK_BIT_RIGHT},
		{TileXY(0, 0), TRACK_BIT_LOWER},
		{TileXY(19, 10), TRACK_BIT_NONE},
	};
	for (const auto &c : cases) {
		EXPECT_EQ(TrackStatusToTrackBits(GetTileTrackStatus(c.tile, TRANSPORT_WATER, 0)), c.tracks) << c.tile;
	}
	// Open water answers for ships and has no tracks for other transport.
	EXPECT_EQ(GetTileTrackStatus(TileXY(10, 10), TRANSPORT_ROAD, 0), 0u);
}

} // namespace
