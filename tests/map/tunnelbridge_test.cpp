/*
 * Ramps and tunnel mouths are set straight into a bare map, and the lookups have to find the
 * opposite end by searching along the axis. Neither end stores where the other one is, so
 * direction and height decide which candidate matches. Each case puts something in the way that a
 * careless search would trip over.
 */
#include <gtest/gtest.h>

#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "map/tunnel_map.h"

namespace {

constexpr Owner COMPANY = static_cast<Owner>(3);

class TunnelBridge : public testing::Test {
protected:
	void SetUp() override
	{
		AllocateMap(64, 64);
		for (TileIndex tile = 0; tile < MapSize(); tile++) MakeClear(tile, CLEAR_GRASS, 3);
	}
};

TEST_F(TunnelBridge, FindsTheRampsBeyondACrossingBridge)
{
	const TileIndex north = TileXY(10, 20);
	const TileIndex south = TileXY(16, 20);
	MakeBridgeRamp(north, COMPANY, 0, DIAGDIR_SW, TRANSPORT_RAIL, RAILTYPE_RAIL);
	MakeBridgeRamp(south, COMPANY, 0, DIAGDIR_NE, TRANSPORT_RAIL, RAILTYPE_RAIL);
	// Marks the five tiles between the ramps as lying under a bridge. The ramp made at (13, 20)
	// afterwards keeps that mark, but it faces along y, so a search along x has to pass it.
	for (TileIndex tile = north + 1; tile < south; tile++) SetBridgeMiddle(tile, AXIS_X);
	/* A lower bridge passes under this one, with a ramp in the middle. */
	MakeBridgeRamp(TileXY(13, 20), COMPANY, 0, DIAGDIR_SE, TRANSPORT_RAIL, RAILTYPE_RAIL);

	EXPECT_EQ(GetOtherTunnelBridgeEnd(north), south);
	EXPECT_EQ(GetOtherTunnelBridgeEnd(south), north);
	EXPECT_EQ(GetNorthernBridgeEnd(TileXY(14, 20)), north);
	EXPECT_EQ(GetSouthernBridgeEnd(TileXY(12, 20)), south);
	// The ramps are not counted: 16 - 10 - 1 = 5.
	EXPECT_EQ(GetTunnelBridgeLength(north, south), 5u);
}

TEST_F(TunnelBridge, FindsATunnelUnderAHill)
{
	/* A ridge along y, two levels high, with a tunnel at its foot. */
	for (unsigned y = 0; y < 63; y++) {
		// The corners run 0, 1, 2, 2, 2, 1, 0 from x = 20 to 26, so the tiles at 20 and 25 are
		// slopes with their feet at height 0.
		for (unsigned x = 21; x <= 25; x++) SetTileHeight(TileXY(x, y), x == 21 || x == 25 ? 1 : 2);
	}
	const TileIndex east = TileXY(20, 30);
	const TileIndex west = TileXY(25, 30);
	MakeRailTunnel(east, COMPANY, DIAGDIR_SW, RAILTYPE_RAIL);
	MakeRailTunnel(west, COMPANY, DIAGDIR_NE, RAILTYPE_RAIL);

	EXPECT_EQ(GetOtherTunnelBridgeEnd(east), west);
	EXPECT_EQ(GetOtherTunnelBridgeEnd(west), east);
	EXPECT_TRUE(IsTunnelInWay(TileXY(23, 30), 0));
	// The height counts in units of which a level has 8, so this asks one level above the tunnel.
	// The next line asks one row beside it.
	EXPECT_FALSE(IsTunnelInWay(TileXY(23, 30), 8));
	EXPECT_FALSE(IsTunnelInWay(TileXY(23, 31), 0));
}

} // namespace
