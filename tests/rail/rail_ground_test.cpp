/*
 * Follows the ground under rails as time, climate, water and terraforming change it. Tracks are
 * written straight to the map, without commands or costs, then the tile loop, a flood or a
 * terraform command acts on them. What happens depends on which half of the tile the tracks use
 * and how high it lies, so the tests pair slopes with tracks. Heights have to be set before the
 * tile is visited, as the ground is worked out anew from them.
 */
#include "catalogue/texts/error.h"
#include "map/snow_line.h"
#include "map/water_map.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/rail_tile.h"
#include "settings/climate_type.h"
#include "support/land_world.h"

namespace {

class GroundUnderRails : public LandWorld {
protected:
	void Lay(TileIndex t, TrackBits tracks) const { MakeRailNormal(t, this->company->index, tracks, RAILTYPE_RAIL); }

	/** What grows there after two visits. */
	static RailGroundType GroundOf(TileIndex t)
	{
		// The first visit grows grass on bare ground and the second puts up fences, so a single
		// one would show too little.
		TileLoop_Track(t);
		TileLoop_Track(t);
		return GetRailGroundType(t);
	}

	/** Lifts some corners of the tile by a level each. */
	void SetSlope(Slope slope, unsigned base) const
	{
		// Just the raised corners are set afterwards. The others rely on this call for their
		// height, so it has to come first.
		RaiseAll(base);
		if (slope & SLOPE_N) SetTileHeight(tile, base + 1);
		if (slope & SLOPE_W) SetTileHeight(tile + TileDiffXY(1, 0), base + 1);
		if (slope & SLOPE_E) SetTileHeight(tile + TileDiffXY(0, 1), base + 1);
		if (slope & SLOPE_S) SetTileHeight(tile + TileDiffXY(1, 1), base + 1);
	}

	const TileIndex tile = TileXY(20, 20);
};

TEST_F(GroundUnderRails, IsFencedWhereNoTrackLeadsOn)
{
	for (const TrackBits tracks : {TRACK_BIT_X, TRACK_BIT_Y}) {
		// The neighbour beside the track: an X track has it at y + 1, on its south-eastern side,
		// and a Y track at x + 1, to the south-west.
		const TileIndexDiff across = tracks == TRACK_BIT_X ? TileDiffXY(0, 1) : TileDiffXY(1, 0);
		const bool along_x = tracks == TRACK_BIT_X;
		Lay(tile, tracks);
		TileLoop_Track(tile);
		EXPECT_EQ(GetRailGroundType(tile), RAIL_GROUND_GRASS) << "first";
		EXPECT_EQ(GroundOf(tile), along_x ? RAIL_GROUND_FENCE_SENW : RAIL_GROUND_FENCE_NESW);
		Lay(tile + across, tracks);
		// A parallel track next door removes the fence between the two, on both tiles. The outer
		// fences stay.
		EXPECT_EQ(GroundOf(tile), along_x ? RAIL_GROUND_FENCE_NW : RAIL_GROUND_FENCE_NE);
		EXPECT_EQ(GroundOf(tile + across), along_x ? RAIL_GROUND_FENCE_SE : RAIL_GROUND_FENCE_SW);
		SetTileOwner(tile + across, static_cast<Owner>(5));
		EXPECT_EQ(GroundOf(tile), along_x ? RAIL_GROUND_FENCE_SENW : RAIL_GROUND_FENCE_NESW) << "rivals stay apart";
		// The neighbour is emptied, so that the next direction starts with a lone track again.
		DoClearSquare(tile + across);
	}
	Lay(tile, TRACK_BIT_LEFT);
	EXPECT_EQ(GroundOf(tile), RAIL_GROUND_FENCE_LEFT);
	Lay(tile, TRACK_BIT_CROSS);
	EXPECT_EQ(GroundOf(tile), RAIL_GROUND_GRASS);
	Lay(TileXY(20, 0), TRACK_BIT_X);
	EXPECT_EQ(GroundOf(TileXY(20, 0)), RAIL_GROUND_FENCE_SENW) << "nothing lies beyond the map";
}

TEST_F(GroundUnderRails, LiesUnderSnowAndSand)
{
	_settings_game.game_creation.landscape = CLIMATE_ARCTIC;
	const unsigned snow_line = GetSnowLine() / TILE_HEIGHT;
	// Snow lies above the line, not on it. Here the track stands on its raised half one level
	// above, while the lower half is just at the line. One level more covers both halves, and one
	// less covers none.
	SetSlope(SLOPE_N, snow_line);
	Lay(tile, TRACK_BIT_UPPER);
	EXPECT_EQ(GroundOf(tile), RAIL_GROUND_HALF_SNOW);
	SetSlope(SLOPE_N, snow_line + 1);
	EXPECT_EQ(GroundOf(tile), RAIL_GROUND_ICE_DESERT);
	SetSlope(SLOPE_N, snow_line - 1);
	EXPECT_EQ(GroundOf(tile), RAIL_GROUND_FENCE_UPPER);

	_settings_game.game_creation.landscape = CLIMATE_TROPIC;
	SetTropicZone(tile, TROPICZONE_DESERT);
	// Desert is kept as the same ground type as full snow.
	EXPECT_EQ(GroundOf(tile), RAIL_GROUND_ICE_DESERT);
}

TEST_F(GroundUnderRails, IsFloodedByHalves)
{
	// Water takes the low half of a tile. With the northern corner raised, an upper track stays
	// dry and a lower one is lost, which leaves a coast if it was the last. A diagonal track runs
	// through both halves and keeps the water out.
	static constexpr struct {
		Slope slope;
		TrackBits before, after;
		bool flooded;
	} CASES[] = {
		{SLOPE_N, TRACK_BIT_UPPER, TRACK_BIT_UPPER, true},
		{SLOPE_N, TRACK_BIT_HORZ, TRACK_BIT_UPPER, true},
		{SLOPE_N, TRACK_BIT_LOWER, TRACK_BIT_NONE, true},
		{SLOPE_N, TRACK_BIT_X, TRACK_BIT_X, false},
		{SLOPE_ENW, TRACK_BIT_UPPER, TRACK_BIT_UPPER, true},
		{SLOPE_ENW, TRACK_BIT_LOWER, TRACK_BIT_LOWER, false},
		{SLOPE_NE, TRACK_BIT_X, TRACK_BIT_X, false},
	};
	for (const auto &c : CASES) {
		SCOPED_TRACE(testing::Message() << c.slope << " with " << c.before);
		SetSlope(c.slope, 0);
		Lay(tile, c.before);
		EXPECT_EQ(FloodHalftile(tile), c.flooded);
		if (c.after == TRACK_BIT_NONE) {
			EXPECT_TRUE(IsCoastTile(tile));
			// There is no rail left whose tracks or ground could be read.
			continue;
		}
		ASSERT_TRUE(IsPlainRailTile(tile));
		EXPECT_EQ(GetTrackBits(tile), c.after);
		EXPECT_EQ(GetRailGroundType(tile) == RAIL_GROUND_WATER, c.flooded);
		EXPECT_FALSE(FloodHalftile(tile)) << "once is enough";
	}
}

TEST_F(GroundUnderRails, MovesWhereTracksStay)
{
	// Without DCF_EXECUTE the land isn't moved, so each call starts from the same heights.
	const auto raise = [&](Slope corner) {
		return DoCommand(tile, Raise(corner), DCF_NO_STRUCTURES, CMD_TERRAFORM_LAND);
	};
	// One corner is shared by four tiles. Three are grass and get cleared; the fourth has the rail
	// and adds its own part of the cost.
	const Money moved = _price[BPR_TERRAFORM] + _price[BPR_GRASS_CLEAR] * 3; // the tiles around
	SetSlope(SLOPE_FLAT, 2);
	Lay(tile, TRACK_BIT_UPPER);
	SetRailGroundType(tile, RAIL_GROUND_GRASS);
	EXPECT_EQ(raise(SLOPE_N).GetErrorMessage(), TXT_ERROR_REMOVE_TRACK_FIRST);
	// The upper track doesn't touch the southern corner, so its tile adds nothing.
	EXPECT_EQ(raise(SLOPE_S).GetCost(), moved);

	/* The foundation follows the land. */
	SetSlope(SLOPE_EW, 2);
	Lay(tile, TRACK_BIT_CROSS);
	// The rails stand level with the two raised corners. Lifting the northern one to the same
	// height leaves them there, for the price of a foundation. Lifting the eastern one further
	// would move them, and is refused.
	EXPECT_EQ(raise(SLOPE_N).GetCost(), moved + _price[BPR_FOUNDATION_BUILD]);
	EXPECT_TRUE(raise(SLOPE_E).Failed());
	MakeRailDepot(tile, this->company->index, 0, DIAGDIR_NE, RAILTYPE_RAIL);
	EXPECT_EQ(raise(SLOPE_N).GetCost(), moved + _price[BPR_FOUNDATION_BUILD]);
	EXPECT_EQ(raise(SLOPE_E).GetErrorMessage(), TXT_ERROR_REMOVE_BUILDING_FIRST);
	_settings_game.construction.autoslope = false;
	// Without autoslope even the change that was accepted above fails.
	EXPECT_TRUE(raise(SLOPE_N).Failed());
}

} // namespace
