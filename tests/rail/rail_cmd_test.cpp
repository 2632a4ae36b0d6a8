/*
 * Runs the commands that build, drag, convert and remove rails, and those for depots, then checks
 * the price, the error and the tile they leave. Expected costs are sums of named prices, so each
 * sum tells what a command has to charge for. The steps of a test depend on each other: a later
 * price or error follows from the tracks, slopes and parked trains that earlier steps left. Calls
 * without DCF_EXECUTE just try a command, so the land stays as it was for the next check.
 */
#include "rail/rail_cmd.h"

#include "catalogue/texts/error.h"
#include "command/early_end.h"
#include "map/bridge_map.h"
#include "map/water_map.h"
#include "pathfinder/pathfinder.h"
#include "rail/rail.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/rail_tile.h"
#include "road/road_map.h"
#include "station/depot.h"
#include "support/land_world.h"
#include "town/town_map.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"

namespace {

// The checks centre on the tile at 20, 20. Adding n to it goes n tiles along x, and its origin in
// vehicle coordinates is 20 * 16 = 320 on both axes.
class Tracks : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		// Bits 0 to 3 let the company build the four types from plain rail to maglev, so a refusal
		// below has another reason than a missing type.
		this->company->rail_types = 0b1111;
		this->grass = _price[BPR_GRASS_CLEAR];
	}

	CommandCost Build(Track track, RailType rt = RAILTYPE_RAIL, DoCommandFlag flags = DCF_EXECUTE) const
	{
		return DoCommand(this->tile, TrackPiece{track, rt}, flags, CMD_BUILD_SINGLE_RAIL);
	}
	CommandCost Remove(Track track) const { return Do(CMD_REMOVE_SINGLE_RAIL, this->tile, TrackPiece{track}); }

	/** A train part that stands on a track. */
	static Train *Park(TileIndex tile, TrackBits track)
	{
		// Sets just the fields that the checks here need. The position hash is updated last, once
		// the tile is known, so that a search by tile finds the part. The caller has to destroy
		// it.
		Train *v = Train::Create();
		v->tile = tile;
		v->track_bits = track;
		UpdateVehiclePosHash(v, 0, 0);
		return v;
	}

	/** Lifts some corners of the tile by a level each. */
	void SetSlope(Slope slope, unsigned base = 1) const
	{
		// The tile itself holds the height of its northern corner; the other three belong to its
		// neighbours. SLOPE_W with base 1 gives the tile at x + 1 height 2 and leaves the other
		// corners at 1.
		SetTileHeight(tile, base + ((slope & SLOPE_N) != 0));
		SetTileHeight(tile + TileDiffXY(1, 0), base + ((slope & SLOPE_W) != 0));
		SetTileHeight(tile + TileDiffXY(0, 1), base + ((slope & SLOPE_E) != 0));
		SetTileHeight(tile + TileDiffXY(1, 1), base + ((slope & SLOPE_S) != 0));
	}

	const TileIndex tile = TileXY(20, 20);
	Money grass;
};

TEST_F(Tracks, ShareTilesByPieces)
{
	const Money piece = RailBuildCost(RAILTYPE_RAIL);
	const uint32_t layout = GetTrackLayoutVersion();
	// The first piece also pays for clearing the grass. The second one, further down, finds a rail
	// tile and costs the bare piece.
	EXPECT_EQ(Build(TRACK_Y).GetCost(), grass + piece);
	EXPECT_NE(GetTrackLayoutVersion(), layout);
	EXPECT_EQ(Build(TRACK_Y).GetErrorMessage(), TXT_ERROR_ALREADY_BUILT);
	// The two diagonals cross, which this flag forbids. Without it the same piece is accepted
	// below.
	EXPECT_EQ(
		Build(TRACK_X, RAILTYPE_RAIL, DCF_NO_TRACK_OVERLAP).GetErrorMessage(), TXT_ERROR_IMPOSSIBLE_TRACK_COMBINATION);
	EXPECT_EQ(Build(TRACK_X, RAILTYPE_MAGLEV).GetErrorMessage(), TXT_ERROR_IMPOSSIBLE_TRACK_COMBINATION);

	Train *v = Park(tile, TRACK_BIT_Y);
	// A train on one diagonal blocks the other, as the new track would cut through it.
	EXPECT_EQ(Build(TRACK_X).GetErrorMessage(), TXT_ERROR_TRAIN_IN_THE_WAY);
	// Upper and lower track don't touch, so a train on one leaves the other free. TRACK_BIT_HORZ
	// contains both and fails.
	v->track_bits = TRACK_BIT_UPPER;
	EXPECT_TRUE(EnsureNoTrainOnTrackBits(tile, TRACK_BIT_LOWER).Succeeded());
	EXPECT_TRUE(EnsureNoTrainOnTrackBits(tile, TRACK_BIT_HORZ).Failed());
	v->Destroy();

	EXPECT_EQ(Build(TRACK_X).GetCost(), piece);
	EXPECT_EQ(GetTrackBits(tile), TRACK_BIT_CROSS);
	EXPECT_EQ(Remove(TRACK_X).GetCost(), RailClearCost(RAILTYPE_RAIL));
	EXPECT_TRUE(Remove(TRACK_X).Failed());
	EXPECT_TRUE(Remove(TRACK_Y).Succeeded());
	// Taking away the last piece turns the tile back into clear land.
	EXPECT_TRUE(IsTileType(tile, MP_CLEAR));
}

TEST_F(Tracks, StandOnFoundations)
{
	// The foundation depends on the slope and on all tracks of the tile together. With the western
	// corner raised, the right track lies on the flat half and needs none, while both vertical
	// tracks need the western half levelled. Both horizontal ones fit no foundation there.
	static constexpr struct {
		Slope slope;
		TrackBits tracks;
		Foundation foundation;
	} CASES[] = {
		{SLOPE_FLAT, TRACK_BIT_ALL, FOUNDATION_NONE},
		{SLOPE_W, TRACK_BIT_X, FOUNDATION_INCLINED_X},
		{SLOPE_W, TRACK_BIT_RIGHT, FOUNDATION_NONE},
		{SLOPE_W, TRACK_BIT_VERT, FOUNDATION_HALFTILE_W},
		{SLOPE_W, TRACK_BIT_HORZ, FOUNDATION_INVALID},
		{SLOPE_N, TRACK_BIT_UPPER, FOUNDATION_HALFTILE_N},
		{SLOPE_NE, TRACK_BIT_UPPER, FOUNDATION_RAIL_N},
		{SLOPE_NE, TRACK_BIT_X, FOUNDATION_NONE},
		{SLOPE_NE, TRACK_BIT_Y, FOUNDATION_LEVELED},
		{SLOPE_NS, TRACK_BIT_ALL, FOUNDATION_LEVELED},
		{SLOPE_NS, TRACK_BIT_LOWER, FOUNDATION_HALFTILE_S},
		{SLOPE_NWS, TRACK_BIT_LEFT, FOUNDATION_NONE},
		{SLOPE_NWS, TRACK_BIT_RIGHT, FOUNDATION_LEVELED},
		{SLOPE_STEEP_N, TRACK_BIT_X, FOUNDATION_INCLINED_X},
		{SLOPE_STEEP_N, TRACK_BIT_UPPER, FOUNDATION_HALFTILE_N},
		{SLOPE_STEEP_N, TRACK_BIT_LOWER, FOUNDATION_STEEP_LOWER},
		{SLOPE_STEEP_N, TRACK_BIT_HORZ, FOUNDATION_STEEP_BOTH},
		{SLOPE_STEEP_N, TRACK_BIT_LEFT, FOUNDATION_INVALID},
	};
	for (const auto &c : CASES) EXPECT_EQ(GetRailFoundation(c.slope, c.tracks), c.foundation) << c.slope << c.tracks;

	SetSlope(SLOPE_W);
	// The right track lies on the low, flat half. The left one then needs a half-tile foundation
	// under the raised corner, but no more grass is cleared.
	EXPECT_EQ(Build(TRACK_RIGHT).GetCost(), grass + RailBuildCost(RAILTYPE_RAIL));
	EXPECT_EQ(Build(TRACK_LEFT).GetCost(), RailBuildCost(RAILTYPE_RAIL) + _price[BPR_FOUNDATION_BUILD]);
	// The new track is judged together with the two that are there, and no foundation carries all
	// three.
	EXPECT_EQ(Build(TRACK_X).GetErrorMessage(), TXT_ERROR_LAND_SLOPED_WRONG);
	_settings_game.construction.build_on_slopes = false;
	// With building on slopes switched off, tracks that need a foundation are refused, and those
	// that lie on the ground as it is still pass.
	EXPECT_TRUE(CheckRailSlope(SLOPE_W, TRACK_BIT_X, TRACK_BIT_NONE, tile).Failed());
	EXPECT_TRUE(CheckRailSlope(SLOPE_W, TRACK_BIT_RIGHT, TRACK_BIT_NONE, tile).Succeeded());
}

TEST_F(Tracks, CrossRoads)
{
	const Owner rival = static_cast<Owner>(7);
	// There are just tram tracks at first, of a rival and in town 3, so the test can tell which of
	// these facts outlive the crossing.
	MakeRoadNormal(tile, ROAD_Y, ROADTYPES_TRAM, 3, OWNER_NONE, rival);
	StartRoadWorks(tile);
	EXPECT_EQ(Build(TRACK_X).GetErrorMessage(), TXT_ERROR_ROAD_WORKS);
	TerminateRoadWorks(tile);
	EXPECT_TRUE(Build(TRACK_Y).Failed()) << "that would be on the road";

	// The crossing gains a road beside the tram tracks, owned by the builder, yet the price is
	// that of the rail alone.
	EXPECT_EQ(Build(TRACK_X).GetCost(), RailBuildCost(RAILTYPE_RAIL));
	ASSERT_TRUE(IsLevelCrossingTile(tile));
	EXPECT_EQ(GetCrossingRailTrack(tile), TRACK_X);
	EXPECT_EQ(GetRoadTypes(tile), ROADTYPES_ALL);
	EXPECT_EQ(GetRoadOwner(tile, ROADTYPE_ROAD), this->company->index);
	EXPECT_EQ(GetRoadOwner(tile, ROADTYPE_TRAM), rival);
	EXPECT_EQ(Build(TRACK_X).GetErrorMessage(), TXT_ERROR_ALREADY_BUILT);

	// Removing the rail leaves a normal road with both road types and the town it had before.
	EXPECT_TRUE(Remove(TRACK_X).Succeeded());
	ASSERT_TRUE(IsNormalRoadTile(tile));
	EXPECT_EQ(GetRoadBits(tile, ROADTYPE_ROAD), ROAD_Y);
	EXPECT_EQ(GetRoadBits(tile, ROADTYPE_TRAM), ROAD_Y);
	EXPECT_EQ(GetTownIndex(tile), 3);
}

TEST_F(Tracks, KeepTheShoreBelow)
{
	// The northern corner is at height 1 and the others at 0, so the lower half of the tile lies
	// at sea level.
	SetSlope(SLOPE_N, 0);
	MakeShore(tile);
	EXPECT_EQ(Build(TRACK_LOWER).GetErrorMessage(), TXT_ERROR_CANT_BUILD_ON_WATER);
	// The upper track stands on a half-tile foundation above the water. Water stays on the other
	// half, where ships can still use the lower track, and the tile is a coast again once the rail
	// is gone.
	EXPECT_EQ(Build(TRACK_UPPER).GetCost(),
		_price[BPR_ROUGH_CLEAR] + _price[BPR_FOUNDATION_BUILD] + RailBuildCost(RAILTYPE_RAIL));
	EXPECT_EQ(GetRailGroundType(tile), RAIL_GROUND_WATER);
	EXPECT_EQ(TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_WATER, 0)), TRACK_BIT_LOWER);
	EXPECT_TRUE(Remove(TRACK_UPPER).Succeeded());
	EXPECT_TRUE(IsCoastTile(tile));

	/* Who clears the tile pays for the water, too, and gets land. */
	EXPECT_TRUE(Build(TRACK_UPPER).Succeeded());
	EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, tile).GetCost(), RailClearCost(RAILTYPE_RAIL) + _price[BPR_WATER_CLEAR]);
	EXPECT_TRUE(IsTileType(tile, MP_CLEAR));
}

TEST_F(Tracks, AreDraggedInLines)
{
	// A line has |x| + |y| + 1 pieces. Along an axis that is 5 + 0 + 1 = 6. Off the axes, upper
	// and lower or left and right pieces take turns, so 3 + 3 + 1 = 7. Distances of 4 and 3 still
	// end on such a line and give 8, while 3 and 5 don't.
	static constexpr struct {
		Track track;
		TileIndexDiffC to;
		int pieces; ///< 0 when no line leads there
	} CASES[] = {
		{TRACK_X, {5, 0}, 6},
		{TRACK_X, {-5, 0}, 6},
		{TRACK_X, {5, 1}, 0},
		{TRACK_Y, {0, -3}, 4},
		{TRACK_UPPER, {3, -3}, 7},
		{TRACK_UPPER, {-3, 3}, 7},
		{TRACK_UPPER, {-4, 3}, 8},
		{TRACK_UPPER, {3, -4}, 8},
		{TRACK_UPPER, {3, 3}, 0},
		{TRACK_LEFT, {3, 3}, 7},
		{TRACK_LEFT, {-3, -3}, 7},
		{TRACK_LEFT, {3, 5}, 0},
		{TRACK_RIGHT, {0, 0}, 1},
	};
	for (const auto &c : CASES) {
		SCOPED_TRACE(testing::Message() << c.track << " to " << c.to.x << ", " << c.to.y);
		const TrackLine line{tile + ToTileIndexDiff(c.to), c.track};
		const CommandCost cost = Do(CMD_BUILD_RAILROAD_TRACK, tile, line);
		ASSERT_EQ(cost.Succeeded(), c.pieces != 0);
		// Each piece lies on a tile of its own, so each pays for its grass. A failed command costs
		// 0, which the product gives for 0 pieces as well.
		EXPECT_EQ(cost.GetCost(), (grass + RailBuildCost(RAILTYPE_RAIL)) * c.pieces);
		if (c.pieces == 0) continue;
		EXPECT_EQ(Do(CMD_BUILD_RAILROAD_TRACK, tile, line).GetErrorMessage(), TXT_ERROR_ALREADY_BUILT);
		EXPECT_EQ(Do(CMD_REMOVE_RAILROAD_TRACK, tile, line).GetCost(), RailClearCost(RAILTYPE_RAIL) * c.pieces);
		// Fresh land for the next case, which again expects to pay for grass on each tile.
		InitializeLandscape();
	}

	/* Up to an obstacle, or not at all. */
	MakeSea(tile + 3);
	TrackLine line{tile + 5, TRACK_X};
	const auto build = [&] { return DoCommand(tile, line, DCF_NO_WATER, CMD_BUILD_RAILROAD_TRACK); };
	// The pieces at 0, 1 and 2 fit before the sea at 3. The command succeeds with their price and
	// reports where and why it stopped in _early_end.
	EXPECT_EQ(build().GetCost(), (grass + RailBuildCost(RAILTYPE_RAIL)) * 3);
	EXPECT_EQ(_early_end.tile, tile + 3);
	EXPECT_EQ(_early_end.obstacle.GetErrorMessage(), TXT_ERROR_CANT_BUILD_ON_WATER);
	line.all_or_nothing = true;
	EXPECT_EQ(build().GetErrorMessage(), TXT_ERROR_CANT_BUILD_ON_WATER);

	MakeRailDepot(tile, this->company->index, 0, DIAGDIR_SW, RAILTYPE_RAIL);
	line.all_or_nothing = false;
	// An obstacle on the very first tile leaves nothing to build, so the command fails even though
	// a part of the line would do.
	EXPECT_EQ(build().GetErrorMessage(), TXT_ERROR_REMOVE_BUILDING_FIRST);
}

TEST_F(Tracks, EndInDepots)
{
	const TrainDepotToBuild depot{RAILTYPE_ELECTRIC, DIAGDIR_NE};
	SetSlope(SLOPE_W);
	EXPECT_EQ(Do(CMD_BUILD_TRAIN_DEPOT, tile, depot).GetErrorMessage(), TXT_ERROR_FLAT_LAND_REQUIRED);
	// The exit faces north-east, between the northern and eastern corners. On this slope one of
	// them is raised and the depot is accepted, unlike with the western corner above.
	SetSlope(SLOPE_E);
	SetBridgeMiddle(tile, AXIS_X);
	EXPECT_EQ(Do(CMD_BUILD_TRAIN_DEPOT, tile, depot).GetErrorMessage(), TXT_ERROR_REMOVE_BRIDGE_FIRST);
	ClearBridgeMiddle(tile);
	EXPECT_EQ(Do(CMD_BUILD_TRAIN_DEPOT, tile, depot).GetCost(),
		grass + _price[BPR_RAIL_DEPOT_BUILD] + RailBuildCost(RAILTYPE_ELECTRIC));
	ASSERT_TRUE(IsRailDepotTile(tile));
	EXPECT_EQ(Depot::GetByTile(tile)->tile, tile);
	// A depot can be entered through its exit alone: asked from the opposite side, it offers no
	// track.
	EXPECT_EQ(GetTileTrackStatus(tile, TRANSPORT_RAIL, 0, DIAGDIR_SW), 0u);
	EXPECT_EQ(TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_RAIL, 0, DIAGDIR_NE)), TRACK_BIT_X);
	// The floor is level with the raised corner, at 1 + 1 levels. The remainder by 64 takes x out
	// of the tile index, on a map 64 tiles wide.
	EXPECT_EQ(GetSlopeZ(tile % 64 * 16, 20 * 16), 2 * TILE_HEIGHT);

	EXPECT_EQ(
		DoCommand(tile, {}, DCF_NO_STRUCTURES, CMD_LANDSCAPE_CLEAR).GetErrorMessage(), TXT_ERROR_REMOVE_BUILDING_FIRST);
	// The rail inside isn't charged separately, and the depot record goes together with the tile.
	EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, tile).GetCost(), _price[BPR_RAIL_DEPOT_CLEAR]);
	EXPECT_EQ(Depot::GetNumItems(), 0u);
}

/** A train of two parts drives in and out. */
TEST_F(Tracks, LetTrainsIntoDepots)
{
	// Points within the tile, from 0 to 15, for each exit: the middle of the back edge, where
	// trains are kept out, the place where they stop inside, and the one where the front calls the
	// next part out.
	struct Door {
		DiagDirection exit;
		int wall_x, wall_y, stop_x, stop_y, call_x, call_y;
	};
	static constexpr Door DOORS[] = {{DIAGDIR_NE, 15, 8, 10, 8, 1, 8}, {DIAGDIR_SE, 8, 0, 8, 4, 8, 13},
		{DIAGDIR_SW, 0, 8, 4, 8, 13, 8}, {DIAGDIR_NW, 8, 15, 8, 10, 8, 1}};
	for (const Door &door : DOORS) {
		MakeRailDepot(tile, this->company->index, 0, door.exit, RAILTYPE_RAIL);
		Train *v = Park(tile, DiagDirToDiagTrackBits(door.exit));
		Train *wagon = Park(tile, TRACK_BIT_DEPOT);
		v->SetNext(wagon);
		v->part_length = 8;
		// The train starts out facing into the depot. Entering turns it towards the exit, and the
		// part about leaving further down relies on that.
		v->direction = DiagDirToDir(ReverseDiagDir(door.exit));
		const auto enter = [&](int x, int y) { return VehicleEnter_Track(v, tile, 320 + x, 320 + y); };
		EXPECT_EQ(enter(door.wall_x, door.wall_y), VETS_CANNOT_ENTER);
		EXPECT_EQ(enter(door.stop_x, door.stop_y), VETS_ENTERED_WORMHOLE);
		EXPECT_EQ(v->track_bits, TRACK_BIT_DEPOT);
		EXPECT_TRUE(v->status & VS_HIDDEN);
		EXPECT_EQ(v->direction, DiagDirToDir(door.exit));

		v->x_pos = 320 + door.stop_x;
		v->y_pos = 320 + door.stop_y;
		// A part of length 8 needs one tick more than its length. That is also the distance from
		// stop to call, such as from 10 to 1 for the north-eastern exit.
		EXPECT_EQ(TicksToLeaveDepot(v), 9);
		wagon->status |= VS_HIDDEN;
		// When the front reaches this point, the wagon behind it becomes visible and is put on the
		// track of the depot.
		EXPECT_EQ(enter(door.call_x, door.call_y), VETS_CONTINUE);
		EXPECT_FALSE(wagon->status & VS_HIDDEN);
		EXPECT_EQ(wagon->track_bits, DiagDirToDiagTrackBits(door.exit));
		// The parts are unlinked first, so that each can be destroyed by itself.
		v->SetNext(nullptr);
		v->Destroy();
		wagon->Destroy();
	}
}

TEST_F(Tracks, ChangeTheirType)
{
	const auto convert = [&](RailType to, DoCommandFlag flags = DCF_EXECUTE) {
		return DoCommand(tile, RailConversion{tile, to}, flags, CMD_CONVERT_RAIL);
	};
	EXPECT_EQ(convert(RAILTYPE_ELECTRIC).GetErrorMessage(), TXT_ERROR_NO_SUITABLE_TRACK);
	_price[BPR_RAIL_BUILD] = 100;
	Build(TRACK_X);
	Build(TRACK_Y);
	// Both pieces are paid for. Going electric costs 50 more per piece than going back, which is
	// the difference of the build costs, 150 and 100.
	EXPECT_EQ(convert(RAILTYPE_ELECTRIC).GetCost(), 2 * 62);
	EXPECT_EQ(GetRailType(tile), RAILTYPE_ELECTRIC);
	EXPECT_EQ(convert(RAILTYPE_RAIL).GetCost(), 2 * 12);

	SetupEngines();
	Train *v = Park(tile, TRACK_BIT_X);
	// A train on the tile stops the change to monorail, but not the one from plain to electric
	// rails.
	EXPECT_EQ(convert(RAILTYPE_MONORAIL).GetErrorMessage(), TXT_ERROR_TRAIN_IN_THE_WAY);
	EXPECT_TRUE(convert(RAILTYPE_ELECTRIC).Succeeded());
	v->Destroy();
	// Between these types nothing is reused: each piece is cleared and built anew, for 200 plus
	// the clearing of the electric one.
	EXPECT_EQ(convert(RAILTYPE_MONORAIL).GetCost(), 2 * (200 + RailClearCost(RAILTYPE_ELECTRIC)));

	/* Plain rails take electric ones as they are, the other way round the whole tile changes. */
	SetRailType(tile, RAILTYPE_RAIL);
	Remove(TRACK_X);
	// The new piece costs 150, and the other diagonal is converted along with it for 62.
	EXPECT_EQ(Build(TRACK_X, RAILTYPE_ELECTRIC).GetCost(), 150 + 62);
	EXPECT_EQ(GetRailType(tile), RAILTYPE_ELECTRIC);
	Remove(TRACK_X);
	// The plain piece is charged at its own price, though the tile stays electric.
	EXPECT_EQ(Build(TRACK_X, RAILTYPE_RAIL).GetCost(), 100);
	EXPECT_EQ(GetRailType(tile), RAILTYPE_ELECTRIC);

	/* A bridge is paid once, by its length; crossings keep their type where the new one has none. */
	MakeBridgeRamp(tile + 1, this->company->index, 0, DIAGDIR_SW, TRANSPORT_RAIL, RAILTYPE_RAIL);
	MakeBridgeRamp(tile + 5, this->company->index, 0, DIAGDIR_NE, TRANSPORT_RAIL, RAILTYPE_RAIL);
	const RailConversion all{tile + 1, RAILTYPE_ELECTRIC};
	// The ramps at 1 and 5 make a bridge of five tiles. The area covers both ends, but the price
	// is counted once. This is a trial, so the bridge is still plain afterwards.
	EXPECT_EQ(Test(CMD_CONVERT_RAIL, tile + 6, all).GetCost(), 5 * 62);
	// Converting one ramp changes the other as well, although it lies outside the area.
	EXPECT_TRUE(Do(CMD_CONVERT_RAIL, tile + 5, RailConversion{tile + 5, RAILTYPE_ELECTRIC}).Succeeded());
	EXPECT_EQ(GetRailType(tile + 1), RAILTYPE_ELECTRIC);
	MakeRoadCrossing(tile, OWNER_TOWN, OWNER_NONE, this->company->index, AXIS_X, RAILTYPE_RAIL, ROADTYPES_ROAD, 0);
	_railtypes[RAILTYPE_MAGLEV].type_flags = RTF_NO_LEVEL_CROSSING;
	EXPECT_EQ(convert(RAILTYPE_MAGLEV).GetErrorMessage(), TXT_ERROR_RAIL_TYPE_ALLOWS_NO_CROSSING);
	// The flag was set in the global table of rail types, so it has to be undone for the tests
	// that follow.
	ResetRailTypes();
}

} // namespace
