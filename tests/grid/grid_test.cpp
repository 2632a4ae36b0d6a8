/*
 * Checks the geometry of the map: distances, searches around a tile, areas, slopes, foundations
 * and tracks. The map is global, so each test of it calls AllocateMap first and then sets the
 * heights or types it needs; the rest is expected to be flat land at height 0. Four neighbouring
 * tiles give the corners of one tile's slope, which is why tests raise tiles beside the one they
 * ask about. The tests of slopes and tracks alone work on plain values and need no map.
 */
#include <cstdlib>
#include <vector>

#include <gtest/gtest.h>

#include "grid/map.h"
#include "grid/slope_func.h"
#include "grid/tile_map.h"
#include "grid/tilearea_type.h"
#include "grid/track_func.h"
#include "settings/game_settings.h"

namespace {

TEST(Map, TakesOnlyPowersOfTwoWithinItsLimits)
{
	AllocateMap(64, 2048);
	EXPECT_EQ(MapSize(), 64u * 2048);
	EXPECT_EQ(TileX(TileXY(7, 9)), 7u);
	EXPECT_EQ(TileY(TileXY(7, 9)), 9u);
	// 96 is no power of two, and 4096 is a power of two but too large. Each call dies in a process
	// of its own.
	EXPECT_DEATH(AllocateMap(96, 64), "Invalid map size");
	EXPECT_DEATH(AllocateMap(4096, 64), "Invalid map size");
}

TEST(Map, MeasuresDistances)
{
	AllocateMap(64, 64);
	const TileIndex from = TileXY(10, 10);
	// The larger difference plus the sum of both: 3 + (3 + 3) here, and 4 + (4 + 1) for the next
	// two.
	EXPECT_EQ(DistanceMaxPlusManhattan(from, TileXY(13, 13)), 9u);
	EXPECT_EQ(DistanceMaxPlusManhattan(from, TileXY(14, 11)), 9u);
	EXPECT_EQ(DistanceMaxPlusManhattan(from, TileXY(11, 14)), 9u);
	EXPECT_EQ(DistanceSquare(from, TileXY(7, 14)), 25u);
	EXPECT_EQ(DistanceFromEdge(TileXY(62, 10)), 1u);
	// Column 63 exists in memory, but as the last one it doesn't count as land.
	EXPECT_EQ(TileAddWrap(TileXY(62, 5), 1, 0), INVALID_TILE);
	EXPECT_EQ(TileAddWrap(TileXY(0, 5), -1, 0), INVALID_TILE);
}

TEST(Map, HasABorderOnAllSidesWhenLandReachesItsEdges)
{
	AllocateMap(64, 64);
	const TileIndex tile = TileXY(0, 5);
	// This tile is the W corner of the one at the edge. Whether that one slopes depends on whether
	// the edge itself is land.
	SetTileHeight(TileXY(1, 5), 1);
	for (const bool freeform_edges : {true, false}) {
		_settings_game.construction.freeform_edges = freeform_edges;
		EXPECT_EQ(TileAddWrap(TileXY(1, 5), -1, 0), freeform_edges ? INVALID_TILE : tile);
		EXPECT_EQ(GetTileSlope(tile), freeform_edges ? SLOPE_FLAT : SLOPE_W);
	}
}

TEST(Map, SearchesRingByRing)
{
	AllocateMap(64, 64);
	std::vector<TileIndex> seen;
	TileIndex tile = TileXY(10, 10);
	// The comma makes the function return false after noting the tile, so the search never stops
	// early. Having found nothing, it leaves INVALID_TILE behind, and the start must be set again
	// before the next search.
	EXPECT_FALSE(CircularTileSearch(&tile, 3, [&](TileIndex t) { return seen.push_back(t), false; }));
	EXPECT_EQ(tile, INVALID_TILE);
	const std::vector<TileIndex> expected = {TileXY(10, 10), TileXY(11, 9), TileXY(10, 9), TileXY(9, 9), TileXY(9, 10),
		TileXY(9, 11), TileXY(10, 11), TileXY(11, 11), TileXY(11, 10)};
	EXPECT_EQ(seen, expected);

	seen.clear();
	tile = TileXY(0, 10);
	CircularTileSearch(&tile, 3, [&](TileIndex t) { return seen.push_back(t), false; });
	// Tiles beyond the edge are left out, and the others keep their order.
	EXPECT_EQ(seen, (std::vector<TileIndex>{
						TileXY(0, 10), TileXY(1, 9), TileXY(0, 9), TileXY(0, 11), TileXY(1, 11), TileXY(1, 10)}));

	seen.clear();
	tile = TileXY(0, 0);
	// Goes once around an area of 2 by 1 tiles without visiting the area itself.
	CircularTileSearch(&tile, 1, 2, 1, [&](TileIndex t) { return seen.push_back(t), false; });
	EXPECT_EQ(seen, (std::vector<TileIndex>{TileXY(0, 1), TileXY(1, 1), TileXY(2, 1), TileXY(2, 0)}));

	for (TileIndex t = 0; t < MapSize(); t++) SetTileType(t, MP_WATER);
	// Asks for the nearest land where there is only water: 512 stands for none. With land at (13,
	// 11) the answer is 3 + 1 = 4.
	EXPECT_EQ(GetClosestWaterDistance(TileXY(10, 10), false), 512u);
	SetTileType(TileXY(13, 11), MP_CLEAR);
	EXPECT_EQ(GetClosestWaterDistance(TileXY(10, 10), false), 4u);
	EXPECT_EQ(GetClosestWaterDistance(TileXY(13, 11), true), 1u);
}

TEST(Map, KnowsSlopes)
{
	AllocateMap(64, 64);
	SetTileHeight(TileXY(5, 5), 3);
	SetTileHeight(TileXY(6, 5), 2);
	SetTileHeight(TileXY(5, 6), 2);
	SetTileHeight(TileXY(6, 6), 1);
	unsigned h;
	EXPECT_EQ(GetTileSlope(TileXY(5, 5), &h), SLOPE_STEEP_N);
	// Heights are given in units of 8 per level: the lowest corner is at 1 and the highest at 3,
	// hence 8 and 24.
	EXPECT_EQ(h, 8u);
	EXPECT_EQ(GetTileMaxZ(TileXY(5, 5)), 24u);
	SetTileHeight(TileXY(5, 63), 4);
	// Tiles of the last row count as height 0, whatever is stored there.
	EXPECT_EQ(GetTileZ(TileXY(5, 63)), 0u);
}

TEST(Map, FindsTheSlopeOfEveryShapeOfLand)
{
	AllocateMap(64, 64);
	const TileIndex tiles[] = {TileXY(6, 5), TileXY(6, 6), TileXY(5, 6), TileXY(5, 5)}; // by corner
	for (int shape = 0; shape < 5 * 5 * 5 * 5; shape++) {
		// The digits of the number in base 5 are the heights of the corners. Shape 7 gives 2, 1, 0
		// and 0, and is skipped below as a cliff, because the last and the first corner differ by
		// 2.
		const int heights[] = {shape % 5, shape / 5 % 5, shape / 25 % 5, shape / 125};
		bool is_cliff = false;
		for (int corner = 0; corner < 4; corner++) {
			// Only neighbouring corners are compared. Opposite ones may differ by two levels,
			// which makes a steep slope.
			is_cliff |= std::abs(heights[corner] - heights[(corner + 1) % 4]) > 1;
			SetTileHeight(tiles[corner], heights[corner]);
		}
		if (is_cliff) continue;

		unsigned z;
		const Slope slope = GetTileSlope(TileXY(5, 5), &z);
		for (Corner corner = CORNER_W; corner < CORNER_END; ++corner) {
			EXPECT_EQ(z + GetSlopeZInCorner(slope, corner), heights[corner] * TILE_HEIGHT) << shape;
		}
	}
}

TEST(Map, JoinsAndCutsAreas)
{
	AllocateMap(64, 64);
	// The two corners may come in any order and both belong to the area: 10 - 5 + 1 = 6 and 20 - 7
	// + 1 = 14.
	TileArea area(TileXY(10, 20), TileXY(5, 7));
	EXPECT_EQ(area.tile, TileXY(5, 7));
	EXPECT_EQ(area.w, 6);
	EXPECT_EQ(area.h, 14);
	EXPECT_TRUE(area.Intersects(TileArea(TileXY(10, 20), 3, 3)));
	// Column 10 is the last of the area, so one that begins at 11 only touches it.
	EXPECT_FALSE(area.Intersects(TileArea(TileXY(11, 20), 3, 3)));

	TileArea small(TileXY(2, 3), 2, 3);
	std::vector<TileIndex> tiles;
	for (TileIndex tile : small) tiles.push_back(tile);
	EXPECT_EQ(tiles,
		(std::vector<TileIndex>{TileXY(2, 3), TileXY(3, 3), TileXY(2, 4), TileXY(3, 4), TileXY(2, 5), TileXY(3, 5)}));
}

TEST(Slope, HasAHeightEverywhere)
{
	// Positions within a tile run from 0 to 15, and (0, 0) lies at the N corner.
	const struct {
		int x, y;
		int slope;
		unsigned z;
	} cases[] = {{15, 0, SLOPE_SW, 8}, {3, 7, SLOPE_W, 0}, {0, 0, SLOPE_STEEP_N, 16}, {0, 0, SLOPE_HALFTILE_N, 8}};
	for (const auto &c : cases) EXPECT_EQ(GetPartialZ(c.x, c.y, static_cast<Slope>(c.slope)), c.z) << c.slope;
	EXPECT_EQ(GetSlopeZInCorner(SLOPE_STEEP_N, CORNER_N), 16u);
	EXPECT_EQ(GetSlopeZInCorner(SLOPE_STEEP_N, CORNER_S), 0u);
}

TEST(Slope, IsChangedByFoundations)
{
	const struct {
		Foundation foundation;
		Slope slope;
		unsigned rise;
		// The slope that remains above the foundation. It is a plain number because one of the
		// results has no name of its own.
		int on_top;
	} cases[] = {
		{FOUNDATION_LEVELED, SLOPE_STEEP_N, 16, SLOPE_FLAT},
		{FOUNDATION_INCLINED_X, SLOPE_STEEP_W, 8, SLOPE_SW},
		{FOUNDATION_INCLINED_Y, SLOPE_E, 0, SLOPE_SE},
		{FOUNDATION_STEEP_BOTH, SLOPE_STEEP_S, 8, 98},
		{FOUNDATION_RAIL_S, SLOPE_W, 0, SLOPE_WSE},
	};
	for (const auto &c : cases) {
		// The function overwrites the slope it is given, so it works on a copy.
		Slope slope = c.slope;
		EXPECT_EQ(ApplyFoundationToSlope(c.foundation, &slope), c.rise);
		EXPECT_EQ(slope, c.on_top);
	}
	Slope two_corners = SLOPE_EW;
	EXPECT_DEATH(ApplyFoundationToSlope(FOUNDATION_INCLINED_X, &two_corners), "NOT_REACHED");
}

TEST(Track, ContinuesBehindEveryEdge)
{
	for (Trackdir t = TRACKDIR_X_NE; t < TRACKDIR_END; ++t) {
		if (IsReversingRoadTrackdir(t)) continue;
		EXPECT_EQ(ReverseTrackdir(ReverseTrackdir(t)), t);
		const DiagDirection exit = TrackdirToExitdir(t);
		// A track and the edge where it is left are enough to tell the direction of travel.
		EXPECT_EQ(TrackExitdirToTrackdir(TrackdirToTrack(t), exit), t);
		// Whatever can be entered behind the edge must lead back through the same edge when it is
		// turned around.
		for (uint8_t next : SetBits(DiagdirReachesTrackdirs(exit))) {
			const Trackdir back = ReverseTrackdir(static_cast<Trackdir>(next));
			EXPECT_EQ(TrackdirToExitdir(back), ReverseDiagDir(exit));
		}
	}
	EXPECT_FALSE(TracksOverlap(TRACK_BIT_HORZ));
	EXPECT_TRUE(TracksOverlap(TRACK_BIT_CROSS));
	EXPECT_TRUE(TracksOverlap(TRACK_BIT_3WAY_NE));
}

} // namespace
