/*
 * Runs the road commands on a small piece of land and checks costs, errors and what lies on the
 * tiles afterwards. Do carries a command out, while Test and ErrorOf only try it, so a refused
 * request can be followed by the next step on the same land. Costs are reckoned in the prices that
 * SetUp stores, which makes them a count of the pieces that were built or removed. Many tests
 * build on the tile at (20, 20) and go on from the state that the step before has left, so their
 * order matters.
 */
#include "road/road_cmd.h"

#include "catalogue/texts/error.h"
#include "command/early_end.h"
#include "map/bridge.h"
#include "map/tunnel_map.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "station/depot.h"
#include "support/land_world.h"
#include "town/town.h"
#include "town/town_func.h"

namespace {

class Roads : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		// The tests build both roads and trams as this company.
		this->company->road_types = ROADTYPES_ALL;
		this->grass = _price[BPR_GRASS_CLEAR];
		this->piece = _price[BPR_ROAD_BUILD];
	}

	static RoadToBuild Road(RoadBits pieces, OneWayState turned = ONEWAY_NONE)
	{
		return RoadToBuild{.pieces = pieces, .turned_ways = turned};
	}
	static RoadToBuild Tram(RoadBits pieces) { return RoadToBuild{.pieces = pieces, .type = ROADTYPE_TRAM}; }

	static StringID ErrorOf(auto cmd, TileIndex tile, const auto &what)
	{
		// Without DCF_EXECUTE nothing is built. A result of 0 means that the command would
		// succeed.
		const CommandCost result = DoCommand(tile, what, DCF_NO_STRUCTURES, cmd);
		return result.Failed() ? result.GetErrorMessage() : 0;
	}

	const TileIndex tile = TileXY(20, 20);
	Money grass;
	Money piece;
};

TEST_F(Roads, GrowByPieces)
{
	EXPECT_EQ(Do(CMD_BUILD_ROAD, tile, Road(ROAD_SW)).GetCost(), grass + piece);
	// The south-west piece is there already, so only the north-east one is paid.
	EXPECT_EQ(Do(CMD_BUILD_ROAD, tile, Road(ROAD_X)).GetCost(), piece);
	EXPECT_EQ(ErrorOf(CMD_BUILD_ROAD, tile, Road(ROAD_NE)), TXT_ERROR_ALREADY_BUILT);

	/* One-way roads are straight, and turned once more they are as before. */
	EXPECT_EQ(Do(CMD_BUILD_ROAD, tile, Road(ROAD_X, ONEWAY_NO_FORWARD)).GetCost(), 0);
	EXPECT_EQ(GetOneWayState(tile), ONEWAY_NO_FORWARD);
	// A third piece would make a junction, which a one-way road cannot have. Tram pieces do not
	// count for this, so the next request may fill the whole tile.
	EXPECT_EQ(ErrorOf(CMD_BUILD_ROAD, tile, Road(ROAD_NW)), TXT_ERROR_ONE_WAY_ROAD_JUNCTION);
	EXPECT_TRUE(Do(CMD_BUILD_ROAD, tile, Tram(ROAD_ALL)).Succeeded());
	// The state is turned and not set: asking for ONEWAY_NO_FORWARD on a road that has it takes it
	// away.
	EXPECT_TRUE(Do(CMD_BUILD_ROAD, tile, Road(ROAD_X, ONEWAY_NO_FORWARD)).Succeeded());
	EXPECT_EQ(GetOneWayState(tile), ONEWAY_NONE);

	StartRoadWorks(tile);
	EXPECT_EQ(ErrorOf(CMD_BUILD_ROAD, tile, Road(ROAD_NW)), TXT_ERROR_ROAD_WORKS);
	EXPECT_EQ(RemoveRoad(tile, DCF_NONE, ROAD_X, ROADTYPE_ROAD, true).GetErrorMessage(), TXT_ERROR_ROAD_WORKS);
	TerminateRoadWorks(tile);

	/* Each type goes on its own, and then the land is free. */
	SetOneWayState(tile, ONEWAY_NO_FORWARD);
	// The request names four pieces, but only the two that exist are paid. The one-way state goes
	// with the road, while the trams stay.
	EXPECT_EQ(RemoveRoad(tile, DCF_EXECUTE, ROAD_ALL, ROADTYPE_ROAD, true).GetCost(), _price[BPR_ROAD_CLEAR] * 2);
	EXPECT_EQ(GetRoadTypes(tile), ROADTYPES_TRAM);
	EXPECT_EQ(GetOneWayState(tile), ONEWAY_NONE);
	EXPECT_EQ(RemoveRoad(tile, DCF_EXECUTE, ROAD_ALL, ROADTYPE_TRAM, true).GetCost(), _price[BPR_ROAD_CLEAR] * 4);
	EXPECT_TRUE(IsTileType(tile, MP_CLEAR));
}

TEST_F(Roads, BelongToWhoBuildsThem)
{
	Town *near = Town::Create(TileXY(22, 20));
	Town *far = Town::Create(TileXY(30, 20));
	EXPECT_TRUE(Do(CMD_BUILD_ROAD, tile, Road(ROAD_X)).Succeeded());
	// The nearer town is 2 tiles away and the other 10.
	EXPECT_EQ(GetTownIndex(tile), near->index);
	EXPECT_EQ(GetRoadOwner(tile, ROADTYPE_ROAD), this->company->index);
	RoadToBuild of_town{.pieces = ROAD_X, .town = far->index};
	EXPECT_TRUE(Test(CMD_BUILD_ROAD, TileXY(40, 40), of_town).Failed()) << "companies build for nobody else";

	const ActAs town(OWNER_TOWN);
	// The given town counts, not the nearest: (23, 20) is 1 tile from one and 7 from the other.
	EXPECT_TRUE(Do(CMD_BUILD_ROAD, TileXY(23, 20), of_town).Succeeded());
	EXPECT_EQ(GetTownIndex(TileXY(23, 20)), far->index);
	EXPECT_TRUE(HasTownOwnedRoad(TileXY(23, 20)));
	of_town.town = 7;
	EXPECT_TRUE(Test(CMD_BUILD_ROAD, TileXY(40, 40), of_town).Failed()) << "there is no such town";
	EXPECT_TRUE(Test(CMD_BUILD_ROAD, TileXY(40, 40), Tram(ROAD_X)).Failed()) << "towns have no trams";

	// The far town is now 1 tile from the company's road and the near one 2, so that road changes
	// its town. The centre is written directly, hence the two calls that bring the rest up to
	// date.
	far->centre_tile = TileXY(21, 20);
	ForgetTownPlaces();
	UpdateNearestTownForRoadTiles(false);
	EXPECT_EQ(GetTownIndex(tile), far->index);
	// This tile is 1 tile from the near town and 2 from the far one, but a road that a town owns
	// stays with that town.
	EXPECT_EQ(GetTownIndex(TileXY(23, 20)), far->index);
}

TEST_F(Roads, CrossRails)
{
	MakeRailNormal(tile, this->company->index, TRACK_BIT_X, RAILTYPE_RAIL);
	SetTrackReservation(tile, TRACK_BIT_X);
	// A single piece was asked for, but a crossing has a whole road: two pieces of road and two of
	// tram track make four. The new crossing is barred at once because the rails are reserved.
	EXPECT_EQ(Do(CMD_BUILD_ROAD, tile, Tram(ROAD_NW)).GetCost(), piece * 4);
	ASSERT_TRUE(IsLevelCrossingTile(tile));
	EXPECT_EQ(GetCrossingRoadAxis(tile), AXIS_Y);
	EXPECT_EQ(GetRoadTypes(tile), ROADTYPES_ALL);
	EXPECT_TRUE(IsCrossingBarred(tile));
	EXPECT_EQ(ErrorOf(CMD_BUILD_ROAD, tile, Road(ROAD_Y)), TXT_ERROR_ALREADY_BUILT);

	/* The road stays while trams cross. Behind them the rails are as before. */
	EXPECT_TRUE(RemoveRoad(tile, DCF_NONE, ROAD_Y, ROADTYPE_ROAD, true).Failed());
	// Trams have to go first. When the road follows, the crossing turns back into plain rail and
	// must keep the reservation.
	EXPECT_TRUE(RemoveRoad(tile, DCF_EXECUTE, ROAD_Y, ROADTYPE_TRAM, true).Succeeded());
	EXPECT_TRUE(RemoveRoad(tile, DCF_EXECUTE, ROAD_Y, ROADTYPE_ROAD, true).Succeeded());
	ASSERT_TRUE(IsPlainRailTile(tile));
	EXPECT_EQ(GetTrackBits(tile), TRACK_BIT_X);
	EXPECT_EQ(GetRailReservationTrackBits(tile), TRACK_BIT_X);

	// This raises the north and east corners, so the land climbs along x. The rails can follow it,
	// but a road along y would lie across the slope.
	SetTileHeight(tile, 1);
	SetTileHeight(TileXY(20, 21), 1);
	EXPECT_EQ(ErrorOf(CMD_BUILD_ROAD, tile, Road(ROAD_Y)), TXT_ERROR_LAND_SLOPED_WRONG);
}

/* What a request becomes on a slope: the pieces that lie there in the end, and whether a foundation is paid. */
TEST_F(Roads, LieLevelOrClimb)
{
	// A result without pieces marks the rows that must fail.
	constexpr RoadBits REFUSED = ROAD_NONE;
	const struct {
		Slope tileh;
		// The wish is what is asked for, existing the pieces of the same type and other those of
		// the other type. On SLOPE_NE, a wish for ROAD_SW becomes ROAD_X and climbs without a
		// foundation, while ROAD_NE stays a single piece and pays for a level one.
		RoadBits wish, existing, other, result;
		bool foundation;
		Foundation lies_on;
	} CASES[] = {
		{SLOPE_NE, ROAD_NE, ROAD_NONE, ROAD_NONE, ROAD_NE, true, FOUNDATION_LEVELED},
		{SLOPE_NE, ROAD_SW, ROAD_NONE, ROAD_NONE, ROAD_X, false, FOUNDATION_NONE},
		{SLOPE_NE, ROAD_Y, ROAD_NONE, ROAD_NONE, ROAD_Y, true, FOUNDATION_LEVELED},
		{SLOPE_NE, ROAD_Y, ROAD_NONE, ROAD_X, REFUSED, false, FOUNDATION_NONE},
		{SLOPE_W, ROAD_NW, ROAD_NONE, ROAD_NONE, ROAD_NW, true, FOUNDATION_LEVELED},
		{SLOPE_W, ROAD_SE, ROAD_NONE, ROAD_NONE, ROAD_Y, true, FOUNDATION_INCLINED_Y},
		{SLOPE_W, ROAD_SE, ROAD_NW, ROAD_NONE, ROAD_Y, false, FOUNDATION_INCLINED_Y},
		{SLOPE_NWS, ROAD_ALL, ROAD_NONE, ROAD_NONE, ROAD_ALL, true, FOUNDATION_LEVELED},
		{SLOPE_STEEP_N, ROAD_NE, ROAD_NONE, ROAD_NONE, ROAD_X, true, FOUNDATION_INCLINED_X},
		{SLOPE_STEEP_N, ROAD_NE, ROAD_NONE, ROAD_Y, REFUSED, false, FOUNDATION_NONE},
		{SLOPE_FLAT, ROAD_ALL, ROAD_X, ROAD_NONE, ROAD_Y, false, FOUNDATION_NONE},
		{SLOPE_FLAT, ROAD_NE, ROAD_X, ROAD_NONE, REFUSED, false, FOUNDATION_NONE},
	};
	for (const auto &c : CASES) {
		SCOPED_TRACE(testing::Message() << "slope " << int{c.tileh} << ", pieces " << int{c.wish});
		RoadBits pieces = c.wish;
		const CommandCost cost = CheckRoadSlope(c.tileh, &pieces, c.existing, c.other);
		EXPECT_EQ(cost.Succeeded(), c.result != REFUSED);
		// A refused request promises nothing about pieces or foundation.
		if (cost.Failed()) continue;
		// On flat land, pieces that exist are taken out of the wish: ROAD_ALL over ROAD_X leaves
		// ROAD_Y to be built.
		EXPECT_EQ(pieces, c.result);
		EXPECT_EQ(cost.GetCost() != 0, c.foundation);
		// The foundation depends on old and new pieces together, so both are passed.
		EXPECT_EQ(GetRoadFoundation(c.tileh, pieces | c.existing), c.lies_on);
	}
}

TEST_F(Roads, AreDrawnInLines)
{
	const TileIndex east = TileXY(22, 20);
	RoadLine line = {.end = east, .axis = AXIS_X, .starts_in_far_half = true, .one_way = true};
	// The line covers the south-west half of x = 20, both halves of x = 21 and the north-east half
	// of x = 22, which makes four pieces on three tiles.
	EXPECT_EQ(Do(CMD_BUILD_LONG_ROAD, tile, line).GetCost(), grass * 3 + piece * 4);
	EXPECT_EQ(GetRoadBits(tile, ROADTYPE_ROAD), ROAD_SW);
	EXPECT_EQ(GetRoadBits(TileXY(21, 20), ROADTYPE_ROAD), ROAD_X);
	EXPECT_EQ(GetOneWayState(TileXY(21, 20)), ONEWAY_NO_FORWARD) << "only the way it was drawn is open";
	EXPECT_EQ(GetRoadBits(east, ROADTYPE_ROAD), ROAD_NE);
	// Without the one-way flag the line asks for nothing that is not there.
	line.one_way = false;
	EXPECT_EQ(ErrorOf(CMD_BUILD_LONG_ROAD, tile, line), TXT_ERROR_ALREADY_BUILT);

	/* Drawn the other way, between the same halves. */
	line = {.end = tile, .axis = AXIS_X, .ends_in_far_half = true};
	const Money removal = _price[BPR_ROAD_CLEAR];
	// The far half is the south-west one in whichever direction a line is drawn. This line starts
	// in the near half of x = 22 and ends in the far half of x = 20, so it meets the same four
	// pieces.
	EXPECT_EQ(Test(CMD_REMOVE_LONG_ROAD, east, line).GetCost(), removal * 4);

	// The money is enough for one piece at x = 20 and two at x = 21. The work starts at the low
	// end although the line was drawn from the other, so the piece at x = 22 remains. The command
	// still counts as a success and reports the missing sum.
	this->company->money = removal * 3;
	EXPECT_FALSE(DoCommandP(east, line, CMD_REMOVE_LONG_ROAD).Failed());
	EXPECT_EQ(_additional_cash_required, removal) << "the last piece could not be paid";
	EXPECT_TRUE(IsTileType(tile, MP_CLEAR));
	EXPECT_TRUE(IsTileType(TileXY(21, 20), MP_CLEAR));
	EXPECT_EQ(GetRoadBits(east, ROADTYPE_ROAD), ROAD_NE);
}

/* Its people mind only what is taken from them. */
TEST_F(Roads, OfTownsAreCrossedWithoutHarm)
{
	Town *town = Town::Create(TileXY(30, 30));
	int16_t &rating = town->ratings[this->company->index];
	// The rating starts well above zero, so that a loss would be seen.
	rating = 500;
	const TileIndex street = TileXY(22, 20);
	{
		// The town builds only within this block. After it the company acts again.
		const ActAs builder(OWNER_TOWN);
		const RoadToBuild along_y{.pieces = ROAD_Y, .town = town->index};
		for (int dy = -1; dy <= 1; dy++)
			EXPECT_TRUE(Do(CMD_BUILD_ROAD, street + TileDiffXY(0, dy), along_y).Succeeded());
	}
	for (TileIndex t : {TileXY(21, 20), TileXY(23, 20)}) EXPECT_TRUE(Do(CMD_BUILD_ROAD, t, Road(ROAD_X)).Succeeded());

	const RoadLine line = {.end = TileXY(24, 20), .axis = AXIS_X};
	// The line asks for pieces along x. The street at x = 22 has none, so only the two tiles of
	// the company are paid, with two pieces each.
	EXPECT_EQ(Do(CMD_REMOVE_LONG_ROAD, tile, line).GetCost(), _price[BPR_ROAD_CLEAR] * 4);
	EXPECT_EQ(GetRoadBits(street, ROADTYPE_ROAD), ROAD_Y);
	EXPECT_EQ(rating, 500);

	/* Nor what nobody can pay. */
	const RoadLine whole_street = {.end = street + TileDiffXY(0, 1), .axis = AXIS_Y, .ends_in_far_half = true};
	// This setting lets the company take the town's road at all.
	_settings_game.construction.extra_dynamite = true;
	// The money is enough for the two pieces of the first tile, at y = 19. The next tile is tried
	// but cannot be paid, and the rating must not drop for it.
	this->company->money = _price[BPR_ROAD_CLEAR] * 2;
	DoCommandP(street - TileDiffXY(0, 1), whole_street, CMD_REMOVE_LONG_ROAD);
	EXPECT_EQ(GetRoadBits(street, ROADTYPE_ROAD), ROAD_Y);
	EXPECT_EQ(rating, 500 - 18) << "for the first tile alone";
}

TEST_F(Roads, TakeTramsThroughTunnelsAndAcrossBridges)
{
	const TileIndex end = TileXY(25, 20);
	MakeRoadTunnel(tile, this->company->index, DIAGDIR_SW, ROADTYPES_ROAD);
	MakeRoadTunnel(end, this->company->index, DIAGDIR_NE, ROADTYPES_ROAD);
	const RoadLine line = {.end = end, .axis = AXIS_X, .type = ROADTYPE_TRAM, .ends_in_far_half = true};
	// The tunnel spans six tiles, from x = 20 to x = 25, and costs one piece for each. The test
	// run and the real one must agree, so neither may charge for both heads separately.
	EXPECT_EQ(Test(CMD_BUILD_LONG_ROAD, tile, line).GetCost(), piece * 6);
	EXPECT_EQ(Do(CMD_BUILD_LONG_ROAD, tile, line).GetCost(), piece * 6);
	EXPECT_EQ(_early_end.tile, INVALID_TILE);
	for (TileIndex head : {tile, end}) EXPECT_EQ(GetRoadTypes(head), ROADTYPES_ALL);
	EXPECT_TRUE(IsTileType(TileXY(21, 20), MP_CLEAR)) << "nothing leads over the hill";

	EXPECT_TRUE(RemoveRoad(end, DCF_EXECUTE, ROAD_Y, ROADTYPE_ROAD, true).Failed()) << "it runs along x";
	// Removal at one head takes the road out of both and is charged for the full length. When the
	// trams go too, the tunnel itself is gone.
	EXPECT_EQ(RemoveRoad(end, DCF_EXECUTE, ROAD_X, ROADTYPE_ROAD, true).GetCost(), _price[BPR_ROAD_CLEAR] * 6);
	for (TileIndex head : {tile, end}) EXPECT_EQ(GetRoadTypes(head), ROADTYPES_TRAM);
	EXPECT_TRUE(RemoveRoad(end, DCF_EXECUTE, ROAD_X, ROADTYPE_TRAM, true).Succeeded());
	EXPECT_TRUE(IsTileType(tile, MP_CLEAR));
}

/* The road across the valley is there: nobody asked for one through it. */
TEST_F(Roads, EndWhereABridgeCarriesThemOn)
{
	const TileIndex end = TileXY(25, 20);
	MakeRoadBridgeRamp(tile, this->company->index, 0, DIAGDIR_SW, ROADTYPES_ROAD);
	MakeRoadBridgeRamp(end, this->company->index, 0, DIAGDIR_NE, ROADTYPES_ROAD);
	RoadLine line = {.end = TileXY(27, 20), .axis = AXIS_X, .ends_in_far_half = true};
	// Only x = 18 and x = 19 are built. The line stops at the ramp without failing, and _early_end
	// tells where and why.
	EXPECT_EQ(Do(CMD_BUILD_LONG_ROAD, TileXY(18, 20), line).GetCost(), (grass + piece * 2) * 2);
	EXPECT_EQ(_early_end.tile, tile);
	EXPECT_EQ(_early_end.obstacle.GetErrorMessage(), TXT_ERROR_BRIDGE_OR_TUNNEL_LEADS_ON);
	line.type = ROADTYPE_TRAM;
	// The bridge has no tram track yet, so a line that starts on the ramp follows the bridge to
	// its other end. The land at x = 26 stays clear although the line was drawn to x = 27.
	EXPECT_EQ(Do(CMD_BUILD_LONG_ROAD, tile, line).GetCost(), piece * 6) << "trams share the bridge";
	line.type = ROADTYPE_ROAD;
	EXPECT_TRUE(IsTileType(TileXY(21, 20), MP_CLEAR));
	EXPECT_TRUE(IsTileType(TileXY(26, 20), MP_CLEAR));
	EXPECT_EQ(Do(CMD_BUILD_LONG_ROAD, end, line).GetCost(), (grass + piece * 2) * 2) << "it leads away";
	// With whole set, a line that cannot be finished is an error and no longer ends early.
	line.whole = true;
	EXPECT_EQ(ErrorOf(CMD_BUILD_LONG_ROAD, TileXY(18, 20), line), TXT_ERROR_BRIDGE_OR_TUNNEL_LEADS_ON);
	// This line ends on the ramp and does not have to go past it. Its pieces all exist, so that is
	// the error.
	line.end = tile;
	EXPECT_EQ(ErrorOf(CMD_BUILD_LONG_ROAD, TileXY(18, 20), line), TXT_ERROR_ALREADY_BUILT);
}

TEST_F(Roads, LeadToDepots)
{
	const auto depot = [](DiagDirection exit) { return RoadDepotToBuild{.exit = exit}; };
	EXPECT_EQ(Do(CMD_BUILD_ROAD_DEPOT, tile, depot(DIAGDIR_SE)).GetCost(), grass + _price[BPR_ROAD_DEPOT_BUILD]);
	ASSERT_TRUE(IsRoadDepotTile(tile));
	EXPECT_EQ(Depot::GetByTile(tile)->tile, tile);
	EXPECT_EQ(GetAnyRoadBits(tile, ROADTYPE_ROAD), ROAD_SE);
	EXPECT_EQ(ErrorOf(CMD_BUILD_ROAD, tile, Road(ROAD_SE)), TXT_ERROR_ALREADY_BUILT);

	const TileIndex slope = TileXY(30, 30);
	SetTileHeight(slope, 1);
	SetTileHeight(TileXY(30, 31), 1); // rises towards north-east
	// The north and east corners are up. The south-west edge has neither of them, the south-east
	// edge has the east one.
	EXPECT_EQ(ErrorOf(CMD_BUILD_ROAD_DEPOT, slope, depot(DIAGDIR_SW)), TXT_ERROR_FLAT_LAND_REQUIRED);
	EXPECT_EQ(ErrorOf(CMD_BUILD_ROAD_DEPOT, slope, depot(DIAGDIR_SE)), 0);
}

TEST_F(Roads, KeepPiecesThatCanJoinSomething)
{
	// Asks for all four pieces and tells whether the one on this side is kept. The neighbour
	// decides, so the steps below change only that tile.
	const auto joins = [this](DiagDirection dir) {
		return (CleanUpRoadBits(tile, ROAD_ALL) & DiagDirToRoadBits(dir)) != ROAD_NONE;
	};
	const TileIndex north_east = TileXY(19, 20);
	EXPECT_TRUE(joins(DIAGDIR_NE));
	// A straight road along y has no piece that points here, and it is complete.
	MakeRoadNormal(north_east, ROAD_Y, ROADTYPES_ROAD, INVALID_TOWN, OWNER_TOWN, OWNER_NONE);
	EXPECT_FALSE(joins(DIAGDIR_NE));
	SetRoadBits(north_east, ROAD_NW, ROADTYPE_ROAD);
	EXPECT_TRUE(joins(DIAGDIR_NE)) << "a dead end can grow";
	// Rails along x cannot be crossed by a road along x. Rails along y can.
	MakeRailNormal(north_east, OWNER_NONE, TRACK_BIT_X, RAILTYPE_RAIL);
	EXPECT_FALSE(joins(DIAGDIR_NE));
	MakeRailNormal(north_east, OWNER_NONE, TRACK_BIT_Y, RAILTYPE_RAIL);
	EXPECT_TRUE(joins(DIAGDIR_NE));
	// Tile 0 is the northern corner of the map, so it has no neighbours to the north-east and
	// north-west.
	EXPECT_EQ(CleanUpRoadBits(0, ROAD_ALL), ROAD_SW | ROAD_SE) << "beyond the map is nothing";
}

TEST_F(Roads, AskTheNearestTown)
{
	Town *first = Town::Create(TileXY(10, 10));
	Town::Create(TileXY(10, 14));
	// Both towns are 2 tiles away, and the first one wins. The limit in the next line is
	// exclusive: 2 tiles are not below 2.
	EXPECT_EQ(CalcClosestTownFromTile(TileXY(10, 12)), first);
	EXPECT_EQ(CalcClosestTownFromTile(TileXY(10, 12), 2), nullptr);

	first->zone_radius_sq = {81, 64, 0, 36, 9};
	// The squared distance must be below the radius: at x = 3 it is 9, not below 9, so zone 3
	// follows zone 4. At x = 6 it is 36, which leaves zone 3; zone 2 has radius 0 and is skipped,
	// and 36 < 64 gives zone 1. At x = 8 it is 64, and only zone 0 remains.
	const unsigned zones[] = {4, 4, 4, 3, 3, 3, 1, 1, 0};
	for (unsigned x = 0; x < std::size(zones); x++) EXPECT_EQ(GetTownRadiusGroup(first, TileXY(10 + x, 10)), zones[x]);
	// At x = 15 the squared distance is 25, which was zone 3 above. Funding lifts it to the
	// centre.
	first->funding_months = 1;
	EXPECT_EQ(GetTownRadiusGroup(first, TileXY(15, 10)), 4);
}

} // namespace
