/** What add-ons find out about the land. */
#include "newgrf/nearby.h"

#include <gtest/gtest.h>

#include "grid/tile_map.h"
#include "map/tree_map.h"
#include "rail/rail_map.h"
#include "settings/climate_type.h"
#include "settings/game_mode.h"
#include "station/station_map.h"
#include "support/land_world.h"

namespace {

class NearbyLand : public LandWorld {};

// What GetTerrainType returns for land under snow.
constexpr unsigned SNOW = 4;

} // namespace

TEST_F(NearbyLand, IsCountedAlongPlatforms)
{
	const TileIndex tile = TileXY(20, 20);
	// The low half of the byte is x and the high half is y, both signed: 0xF1 is 1 and -1.
	EXPECT_EQ(GetNearbyTile(0xF1, tile), TileXY(21, 19));
	// Without signs, the high half is 15, which leads to 20 + 15 = 35.
	EXPECT_EQ(GetNearbyTile(0xF1, tile, false), TileXY(21, 35));
	// One step back from tile 0 wraps round to the last tile.
	EXPECT_EQ(GetNearbyTile(0x0F, 0), MapSize() - 1) << "the map has no end";
	MakeRailStation(tile, OWNER_NONE, 0, AXIS_Y, 0, RAILTYPE_RAIL);
	// Along a platform in the other direction x and y change places, so the steps become -1 and 1.
	EXPECT_EQ(GetNearbyTile(0xF1, tile), TileXY(19, 21));
}

TEST_F(NearbyLand, HasTheTerrainThatPlayersSee)
{
	const TileIndex tile = TileXY(20, 20);
	SetTropicZone(tile, TROPICZONE_DESERT);
	// The desert is still stored in the tile but only counts in the tropics.
	_settings_game.game_creation.landscape = CLIMATE_TEMPERATE;
	EXPECT_EQ(GetTerrainType(tile), 0u);
	_settings_game.game_creation.landscape = CLIMATE_TROPIC;
	EXPECT_EQ(GetTerrainType(tile), TROPICZONE_DESERT);

	_settings_game.game_creation.landscape = CLIMATE_ARCTIC;
	_settings_game.game_creation.snow_line = 2 * TILE_HEIGHT;
	// The land now lies above the snow line, although the tile itself has little snow so far.
	RaiseAll(3);
	MakeSnow(tile, 1);
	EXPECT_EQ(GetTerrainType(tile), 0u) << "a little snow";
	_generating_world = true;
	EXPECT_EQ(GetTerrainType(tile), SNOW) << "it will lie there";
	_generating_world = false;
	MakeSnow(tile, 2);
	EXPECT_EQ(GetTerrainType(tile), SNOW);
	MakeTree(tile, TREE_SUB_ARCTIC, 1, 0, TREE_GROUND_ROUGH_SNOW, 2);
	EXPECT_EQ(GetTerrainType(tile), SNOW);
	MakeRailStation(tile, OWNER_NONE, 0, AXIS_Y, 0, RAILTYPE_RAIL);
	EXPECT_EQ(GetTerrainType(tile), SNOW);
	// Plain rails go by their own ground, which has no snow here, whatever the height.
	MakeRailNormal(tile, OWNER_NONE, TRACK_BIT_UPPER, RAILTYPE_RAIL);
	EXPECT_EQ(GetTerrainType(tile), 0u);
	SetRailGroundType(tile, RAIL_GROUND_HALF_SNOW);
	EXPECT_EQ(GetTerrainType(tile), 0u);
	// With half a tile of snow, only the upper half counts as snowy.
	EXPECT_EQ(GetTerrainType(tile, TCX_UPPER_HALFTILE), SNOW);
}

TEST_F(NearbyLand, IsToldInOneNumber)
{
	const TileIndex tile = TileXY(20, 20);
	_settings_game.game_creation.landscape = CLIMATE_TROPIC;
	SetTropicZone(tile, TROPICZONE_RAINFOREST);
	SetTileHeight(tile, 2);
	// Only the north corner stays at 2, which gives SLOPE_N. The lowest height is 1, told as 8 in
	// the bits from 16 on.
	for (const TileIndex corner : {TileXY(21, 20), TileXY(20, 21), TileXY(21, 21)}) SetTileHeight(corner, 1);
	EXPECT_EQ(GetNearbyTileInformation(tile), MP_CLEAR << 24 | 8u << 16 | 2u << 10 | SLOPE_N);
	MakeTree(tile, TREE_RAINFOREST, 1, 0, TREE_GROUND_SHORE, 0);
	// Trees on a shore are told as water, and bit 9 is set as well. The 2 from bit 10 on is the
	// rainforest.
	EXPECT_EQ(GetNearbyTileInformation(tile), MP_WATER << 24 | 8u << 16 | 2u << 10 | 1u << 9 | SLOPE_N);
}
