/*
 * Owned land, company headquarters, transmitters and lighthouses are built, moved and cleared on a
 * small map, along with the check for level ground that buildings share. The headquarters exist
 * twice, as four tiles and as the company's hq_tile, and the tests look at both after each change.
 * Who is acting decides what may be cleared, so some steps switch the current company or the owner
 * of a tile.
 */
#include "map/unmovable.h"

#include "catalogue/texts/error.h"
#include "map/unmovable_map.h"
#include "map/water_map.h"
#include "settings/game_settings.h"
#include "station/station_build.h"
#include "support/land_world.h"

namespace {

using Unmovable = LandWorld;

TEST_F(Unmovable, LandIsBoughtAndSold)
{
	const TileIndex tile = TileXY(10, 10);
	EXPECT_EQ(Do(CMD_PURCHASE_LAND_AREA, tile).GetCost(), _price[BPR_GRASS_CLEAR] + _price[BPR_LAND_BUY] * 10);
	EXPECT_EQ(Do(CMD_PURCHASE_LAND_AREA, tile).GetErrorMessage(), TXT_ERROR_LAND_ALREADY_OWNED);

	EXPECT_EQ(
		Do(CMD_TERRAFORM_LAND, tile, Raise(SLOPE_N)).GetCost(), _price[BPR_TERRAFORM] + _price[BPR_GRASS_CLEAR] * 3);
	EXPECT_TRUE(IsUnmovableTile(tile, UNMOVABLE_OWNED_LAND));

	SetTileOwner(tile, static_cast<Owner>(5));
	EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, tile).GetErrorMessage(), TXT_ERROR_OWNED_BY);
	SetTileOwner(tile, _current_company);
	// A negative cost is income.
	EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, tile).GetCost(), _price[BPR_LAND_SELL] * -2);
	EXPECT_TRUE(IsTileType(tile, MP_CLEAR));
}

TEST_F(Unmovable, HeadquartersGrowAndMove)
{
	const TileIndex first = TileXY(10, 10);
	const TileIndex second = TileXY(20, 20);
	EXPECT_EQ(Do(CMD_BUILD_COMPANY_HQ, first).GetCost(), _price[BPR_GRASS_CLEAR] * 4);
	EXPECT_EQ(this->company->hq_tile, first);
	// The section number is twice the offset in x plus the offset in y.
	EXPECT_EQ(GetCompanyHQSection(TileXY(10, 11)), 1u);
	EXPECT_EQ(GetCompanyHQSection(TileXY(11, 10)), 2u);

	// The first score makes the building grow to size 2, and the lower one after it must not make
	// it shrink.
	for (unsigned score : {500, 200}) {
		UpdateCompanyHQ(this->company, score);
		EXPECT_EQ(GetCompanyHQSize(TileXY(11, 11)), 2u);
	}
	CargoArray acceptance;
	uint32_t always_accepted = 0;
	_tile_type_unmovable_procs.add_accepted_cargo(first, acceptance, &always_accepted);
	EXPECT_EQ(acceptance[CARGO_PASSENGERS], 3u);
	EXPECT_EQ(acceptance[CARGO_MAIL], 1u);

	// Moving pays for the four new tiles and for giving up the old site, which is cleared by the
	// same command.
	EXPECT_GT(Do(CMD_BUILD_COMPANY_HQ, second).GetCost(), _price[BPR_GRASS_CLEAR] * 4 + 100'000);
	EXPECT_EQ(this->company->hq_tile, second);
	EXPECT_TRUE(IsTileType(TileXY(11, 11), MP_CLEAR));

	EXPECT_TRUE(Do(CMD_LANDSCAPE_CLEAR, second).Failed());
	// The player may not clear the headquarters, but the flood may. This holds until the end of
	// the test.
	const ActAs sea(OWNER_WATER);
	EXPECT_TRUE(Test(CMD_LANDSCAPE_CLEAR, second).Succeeded());
	EXPECT_EQ(this->company->hq_tile, second);
	// Clearing one tile takes the other three along and must also reset hq_tile, or the company
	// would point at bare land.
	EXPECT_TRUE(Do(CMD_LANDSCAPE_CLEAR, TileXY(21, 21)).Succeeded());
	EXPECT_EQ(this->company->hq_tile, INVALID_TILE);
	EXPECT_TRUE(IsTileType(second, MP_CLEAR));
}

TEST_F(Unmovable, BuildingsNeedLevelGround)
{
	/* A plateau that begins at x = 21, so that the tiles at x = 20 slope up to it. */
	for (unsigned y = 0; y < 63; y++) {
		for (unsigned x = 21; x < 40; x++) SetTileHeight(TileXY(x, y), 1);
	}
	const auto check = [](unsigned x, unsigned w, unsigned invalid_dirs) {
		return CheckFlatLandBelow(TileXY(x, 10), w, 2, DCF_NONE, invalid_dirs, nullptr, false);
	};
	// The area covers x = 20 and 21 in two rows. The two tiles at 20 need a foundation and the two
	// at 21 are flat already.
	EXPECT_EQ(check(20, 2, 0).GetCost(), _price[BPR_FOUNDATION_BUILD] * 2);
	EXPECT_EQ(check(20, 2, 1 << DIAGDIR_SW).GetCost(), _price[BPR_FOUNDATION_BUILD] * 2);
	// The slope is low in the northeast, where a foundation leaves a wall that cannot be an
	// entrance. In the southwest it is level with the plateau.
	EXPECT_EQ(check(20, 2, 1 << DIAGDIR_NE).GetErrorMessage(), TXT_ERROR_FLAT_LAND_REQUIRED);
	// Here x = 19 is flat at height 0, while x = 20 would be raised to 1, so the building would
	// stand on two levels.
	EXPECT_EQ(check(19, 2, 0).GetErrorMessage(), TXT_ERROR_FLAT_LAND_REQUIRED);
	_settings_game.construction.build_on_slopes = false;
	EXPECT_TRUE(check(20, 2, 0).Failed());
	EXPECT_EQ(check(22, 2, 0).GetCost(), Money(0));
}

TEST_F(Unmovable, NewWorldsHaveTransmittersApartAndLighthousesAtTheSea)
{
	RaiseAll(4);
	for (unsigned i = 0; i < 63; i++) {
		// A ring of sea one tile inside the edge of the map, on its four sides.
		for (TileIndex tile : {TileXY(i, 1), TileXY(1, i), TileXY(i, 62), TileXY(62, i)}) {
			MakeSea(tile);
		}
	}
	GenerateUnmovables();
	std::vector<TileIndex> transmitters;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (IsUnmovableTile(tile, UNMOVABLE_TRANSMITTER)) transmitters.push_back(tile);
	}
	// A map of 64 by 64 has a sixteenth of the tiles of one of 256 by 256, so 15 shrinks to 15 /
	// 16, rounded up to 1.
	EXPECT_EQ(transmitters.size(), 1u); // of 15 for a usual map
	RaiseAll(1);
	GenerateUnmovables();
	unsigned lighthouses = 0;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		lighthouses += IsUnmovableTile(tile, UNMOVABLE_LIGHTHOUSE);
	}
	EXPECT_GE(lighthouses, 2u);
	EXPECT_LE(lighthouses, 3u);
}

} // namespace
