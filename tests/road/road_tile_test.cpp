/*
 * Checks what a road tile does for the rest of the game: which ways it offers to vehicles, how
 * road works end, who may clear it, what a change of owner leaves, how vehicles enter a depot, and
 * when the land under it may change. MakeRoad and the map functions write a tile directly and
 * overwrite what was there, so one test can go through several tiles in the same place. The
 * handlers are reached through the tile functions and commands, or called in _tile_type_road_procs
 * where a test must control each step.
 */
#include "catalogue/texts/error.h"
#include "catalogue/texts/land.h"
#include "rail/rail_map.h"
#include "road/road_cmd.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "station/depot.h"
#include "support/land_world.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_position.h"

namespace {

class RoadTiles : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		this->company->road_types = ROADTYPES_ALL;
		this->other = DoStartupNewCompany(false);
	}

	void MakeRoad(RoadBits pieces, RoadTypes types = ROADTYPES_ROAD) const
	{
		// Road and tram track both go to the company. Tests that need another owner set it
		// afterwards.
		MakeRoadNormal(tile, pieces, types, INVALID_TOWN, this->company->index, this->company->index);
	}
	static StringID ErrorOf(TileIndex tile, DoCommandFlag flags)
	{
		const CommandCost result = DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
		// Only a test run: the tile is still there afterwards, and 0 means that it could be
		// cleared.
		return result.Failed() ? result.GetErrorMessage() : 0;
	}

	const TileIndex tile = TileXY(20, 20);
	Company *other = nullptr;
};

TEST_F(RoadTiles, LeadVehiclesWhereTheirPiecesGo)
{
	// The side is where a vehicle comes from, and INVALID_DIAGDIR asks for the ways from anywhere.
	const auto ways = [this](DiagDirection side = INVALID_DIAGDIR, RoadTypes types = ROADTYPES_ROAD) {
		return TrackStatusToTrackdirBits(GetTileTrackStatus(tile, TRANSPORT_ROAD, types, side));
	};
	MakeRoad(ROAD_NW | ROAD_SW | ROAD_SE, ROADTYPES_ALL);
	// Each pair of pieces makes a track: north-west and south-east the straight one, south-west
	// with south-east the lower curve, north-west with south-west the left one.
	const TrackBits fork = TRACK_BIT_Y | TRACK_BIT_LOWER | TRACK_BIT_LEFT;
	EXPECT_EQ(ways(), TrackBitsToTrackdirBits(fork));
	EXPECT_EQ(ways(DIAGDIR_SW), TrackBitsToTrackdirBits(fork));
	// There is no piece on this side, so nothing can enter. A side that has one gets all tracks of
	// the tile, not just those that begin there.
	EXPECT_EQ(ways(DIAGDIR_NE), TRACKDIR_BIT_NONE);

	SetRoadBits(tile, ROAD_X, ROADTYPE_ROAD);
	SetRoadBits(tile, ROAD_X, ROADTYPE_TRAM);
	SetOneWayState(tile, ONEWAY_NO_FORWARD);
	EXPECT_EQ(ways(), TrackdirToTrackdirBits(TRACKDIR_X_SW));
	SetOneWayState(tile, ONEWAY_NO_BACKWARD);
	EXPECT_EQ(ways(), TrackdirToTrackdirBits(TRACKDIR_X_NE));
	EXPECT_EQ(ways(INVALID_DIAGDIR, ROADTYPES_TRAM), TrackBitsToTrackdirBits(TRACK_BIT_X)) << "trams don't care";
	StartRoadWorks(tile);
	EXPECT_EQ(ways(), TRACKDIR_BIT_NONE);

	MakeRoadCrossing(tile, OWNER_NONE, OWNER_NONE, OWNER_NONE, AXIS_Y, RAILTYPE_RAIL, ROADTYPES_ROAD, INVALID_TOWN);
	SetCrossingBarred(tile, true);
	const TrackStatus barred = GetTileTrackStatus(tile, TRANSPORT_ROAD, ROADTYPES_ROAD, DIAGDIR_NW);
	// A barred crossing still offers its track, but with red signals in both directions.
	EXPECT_EQ(TrackStatusToRedSignals(barred), TrackBitsToTrackdirBits(TRACK_BIT_Y));
	EXPECT_EQ(ways(DIAGDIR_SW), TRACKDIR_BIT_NONE);
	EXPECT_EQ(GetTileTrackStatus(tile, TRANSPORT_RAIL, 0), TrackBitsToTrackdirBits(TRACK_BIT_X));
}

TEST_F(RoadTiles, AreDugUpForFifteenRounds)
{
	MakeRoad(ROAD_ALL);
	MakeRailNormal(TileXY(20, 19), OWNER_NONE, TRACK_BIT_Y, RAILTYPE_RAIL); // nothing to join in the north-west
	SetRoadside(tile, ROADSIDE_TREES);
	StartRoadWorks(tile);
	const ActAs nobody(OWNER_NONE);
	// These are 14 rounds, after which the works must still be there. The 15th ends them.
	for (int round = 1; round < 15; round++) _tile_type_road_procs.tile_loop(tile);
	EXPECT_TRUE(HasRoadWorks(tile));
	_tile_type_road_procs.tile_loop(tile);
	EXPECT_EQ(GetRoadside(tile), ROADSIDE_PAVED);
	// When the works end, pieces that lead nowhere are taken away. The rails to the north-west run
	// along y, so no road can cross them in that direction.
	EXPECT_EQ(GetRoadBits(tile, ROADTYPE_ROAD), ROAD_ALL ^ ROAD_NW);
}

TEST_F(RoadTiles, AreClearedByTheirOwners)
{
	MakeRoad(ROAD_SW);
	EXPECT_EQ(ErrorOf(tile, DCF_NO_STRUCTURES), 0) << "one piece is in nobody's way";
	MakeRoad(ROAD_X, ROADTYPES_ALL);
	EXPECT_EQ(ErrorOf(tile, DCF_NO_STRUCTURES), TXT_ERROR_REMOVE_ROAD_FIRST);
	// Two pieces of road and two of tram track.
	EXPECT_EQ(Test(CMD_LANDSCAPE_CLEAR, tile).GetCost(), _price[BPR_ROAD_CLEAR] * 4);
	SetRoadOwner(tile, ROADTYPE_TRAM, this->other->index);
	EXPECT_EQ(ErrorOf(tile, DCF_NONE), TXT_ERROR_OWNED_BY);
}

TEST_F(RoadTiles, PassToWhoeverFollows)
{
	const Owner first = this->company->index;
	const Owner heir = this->other->index;
	// The owners are those of the road, the tram track and the rails, in this order.
	MakeRoadCrossing(tile, first, heir, first, AXIS_X, RAILTYPE_RAIL, ROADTYPES_ALL, INVALID_TOWN);
	TileDesc desc;
	GetTileDesc(tile, &desc);
	EXPECT_EQ(desc.text, TXT_LAND_TILE_LEVEL_CROSSING);
	EXPECT_EQ(desc.owners[2], heir);
	EXPECT_EQ(desc.owner_labels[2], TXT_LAND_INFO_TRAM_OWNER);
	// Both the rails and the road belonged to the first company, and both must pass on.
	ChangeTileOwner(tile, first, heir);
	EXPECT_EQ(GetTileOwner(tile), heir);
	EXPECT_EQ(GetRoadOwner(tile, ROADTYPE_ROAD), heir);

	MakeRoadCrossing(tile, OWNER_TOWN, first, first, AXIS_X, RAILTYPE_RAIL, ROADTYPES_ALL, INVALID_TOWN);
	// INVALID_OWNER means that nobody takes over. The rails vanish, the town keeps its road, and
	// the tram track stays without an owner.
	ChangeTileOwner(tile, first, INVALID_OWNER);
	ASSERT_TRUE(IsNormalRoadTile(tile)) << "the rails go with their company";
	EXPECT_EQ(GetRoadOwner(tile, ROADTYPE_ROAD), OWNER_TOWN);
	EXPECT_EQ(GetRoadOwner(tile, ROADTYPE_TRAM), OWNER_NONE);

	MakeRoad(ROAD_X, ROADTYPES_ALL);
	ChangeTileOwner(tile, first, INVALID_OWNER);
	for (RoadType rt : {ROADTYPE_ROAD, ROADTYPE_TRAM}) EXPECT_EQ(GetRoadOwner(tile, rt), OWNER_NONE);

	const TileIndex depot = TileXY(30, 30);
	EXPECT_TRUE(Do(CMD_BUILD_ROAD_DEPOT, depot, RoadDepotToBuild{}).Succeeded());
	ChangeTileOwner(depot, first, INVALID_OWNER);
	EXPECT_TRUE(IsTileType(depot, MP_CLEAR));
	// The depot must leave the pool along with its tile.
	EXPECT_EQ(Depot::GetNumItems(), 0);
}

TEST_F(RoadTiles, WaitForVehicles)
{
	EXPECT_TRUE(Do(CMD_BUILD_ROAD_DEPOT, tile, RoadDepotToBuild{.exit = DIAGDIR_SE}).Succeeded());
	RoadVehicle *rv = RoadVehicle::Create();
	rv->SetNext(RoadVehicle::Create()); // who is still outside
	// The vehicle comes from the tile south-east of the depot, where the exit is, and drives
	// north-west into it.
	rv->tile = TileXY(20, 21);
	rv->direction = DIR_NW;
	rv->drive_state = TRACKDIR_Y_NW;
	const auto drive_on = [&](uint8_t frame) {
		rv->frame = frame;
		return _tile_type_road_procs.vehicle_enter_tile(rv, tile, 0, 0);
	};
	EXPECT_EQ(drive_on(10), VETS_CONTINUE);
	// Frame 11 is where it goes in. The front is hidden, turned round and moved to the depot tile,
	// even though the second part has not arrived.
	EXPECT_EQ(drive_on(11), VETS_ENTERED_WORMHOLE);
	EXPECT_TRUE(rv->IsHidden());
	EXPECT_EQ(rv->drive_state, RVS_IN_DEPOT);
	EXPECT_EQ(rv->direction, DIR_SE) << "ready to leave";
	EXPECT_EQ(rv->tile, tile);

	// The search for vehicles goes by this hash, so it has to learn the new tile before the depot
	// is found occupied.
	UpdateVehiclePosHash(rv, 0, 0);
	EXPECT_EQ(ErrorOf(tile, DCF_NONE), TXT_ERROR_ROADVEH_IN_THE_WAY);
}

/* A road keeps its height and slope, or the land under it stays. */
TEST_F(RoadTiles, StandOnFoundationsWhenTheLandChanges)
{
	const struct {
		RoadBits pieces;
		// The corners that are lowered, not the slope that results.
		Slope lowered;
		bool stays;
	} CASES[] = {
		{ROAD_ALL, SLOPE_W, true},
		{ROAD_X, SLOPE_NW, true},
		{ROAD_Y, SLOPE_NW, false}, // it would have to climb
		{ROAD_SW | ROAD_SE, SLOPE_NE, true},
		{ROAD_NE | ROAD_SE, SLOPE_NE, false},
	};
	// The land starts level at height 2, which leaves room to lower it.
	RaiseAll(2);
	for (const auto &c : CASES) {
		MakeRoad(c.pieces);
		// Nothing is carried out, so the land is level again for the next case.
		const CommandCost cost = DoCommand(tile, Lower(c.lowered), DCF_NO_STRUCTURES, CMD_TERRAFORM_LAND);
		EXPECT_EQ(cost.Succeeded(), c.stays) << int{c.pieces} << " above " << int{c.lowered};
	}
}

} // namespace
