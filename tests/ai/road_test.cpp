/** Roads that scripts build. */
#include "road/road_map.h"

#include "support/script_world.h"

namespace {

// Runs lines of script against a prepared map and compares each answer, as text, with the expected
// one. What a line does stays for the later lines of the same test: the road type it chooses, the
// slots it makes with <- and the tiles it builds, so the order of the lines matters. The number in
// brackets grows with the commands that were carried out: three removals joined by && give "true
// (3)". Pieces looks past the script at the map itself.
class ScriptRoads : public ScriptWorld {
protected:
	void SetUp() override
	{
		ScriptWorld::SetUp();
		// Adding a plain number moves along x, so here + 3 is the tile (13, 10) that the tests
		// look up with Pieces.
		this->Name("here", TileXY(10, 10));
		// This is an offset and not a tile, so lines may multiply and subtract it: here + 5 *
		// south is (10, 15).
		this->Name("south", TileDiffXY(0, 1));
	}

	// Asks for ROADTYPE_ROAD alone, so tram tracks on the tile would not show in the result.
	static int Pieces(unsigned x, unsigned y) { return GetAnyRoadBits(TileXY(x, y), ROADTYPE_ROAD); }
};

TEST_F(ScriptRoads, HaveATypeThatIsChosenFirst)
{
	// Until a type is chosen the answer is 255 and building fails. The 2, 257 and -1 that follow
	// the valid 1 must leave it in place. Type 1 builds normal roads but is refused for one-way
	// roads. The cost loop runs from -1 to 4 to step over both ends of the valid range 0 to 3,
	// hence the -1 first and last.
	this->Expect({
		{"AIRoad.GetCurrentRoadType()", "255"},
		{"AIRoad.BuildRoad(here, here + 3)", "false ERR_PRECONDITION_FAILED"},
		{"AIRoad.BuildRoadDepot(here, here + 3)", "false ERR_PRECONDITION_FAILED"},
		{"foreach (type in [1, 2, 257, -1]) AIRoad.SetCurrentRoadType(type); return AIRoad.GetCurrentRoadType()", "1"},
		{"AIRoad.BuildRoad(here, here + 3)", "true (1)"},
		{"AIRoad.HasRoadType(here, 1) + \" \" + AIRoad.HasRoadType(here, 0) + \" \" + AIRoad.IsRoadTile(here)",
			"true false true"},
		{"AIRoad.BuildOneWayRoad(here + south, here + south + 3)", "false ERR_PRECONDITION_FAILED"},
		{"local t = \"\"; for (local what = -1; what < 5; what++) t += AIRoad.GetBuildCost(0, what) + \" \"; return t",
			"-1 95 500 200 200 -1 "},
		{"AIRoad.GetBuildCost(2, 0) + \" \" + AIRoad.IsRoadTypeAvailable(2)", "-1 false"},
		{"AIRoad.GetRoadVehicleTypeForCargo(0) + \" \" + AIRoad.GetRoadVehicleTypeForCargo(1) + \" \" + "
		 "AIRoad.GetRoadVehicleTypeForCargo(99)",
			"0 1 1"},
	});
}

TEST_F(ScriptRoads, LeadFromMiddleToMiddleOrFromEdgeToEdge)
{
	// Start and end are swapped on purpose: the result is the same road from (10, 10) to (13, 10).
	// Its end tiles get just the half that points inwards, and the tiles between get both halves.
	EXPECT_EQ(this->Run("AIRoad.SetCurrentRoadType(0); return AIRoad.BuildRoad(here + 3, here)"), "true (1)");
	EXPECT_EQ(Pieces(10, 10), ROAD_SW);
	EXPECT_EQ(Pieces(11, 10), ROAD_X);
	EXPECT_EQ(Pieces(13, 10), ROAD_NE);
	// The full variant runs from edge to edge, so the end tiles (15, 10) and (15, 12) get both
	// halves too.
	EXPECT_EQ(this->Run("AIRoad.BuildRoadFull(here + 5, here + 5 + 2 * south)"), "true (1)");
	EXPECT_EQ(Pieces(15, 10), ROAD_Y);
	EXPECT_EQ(Pieces(15, 12), ROAD_Y);
	// Removing from middle to middle takes the inner halves of the end tiles and clears (15, 11)
	// between them. The outer halves stay, which is why (15, 10) still has ROAD_NW.
	EXPECT_EQ(this->Run("AIRoad.RemoveRoad(here + 5, here + 5 + 2 * south)"), "true (1)");
	EXPECT_EQ(Pieces(15, 10), ROAD_NW);
	EXPECT_EQ(Pieces(15, 11), ROAD_NONE);
	// Going from edge to edge also takes the outer halves that were left, although the tile
	// between is already empty and the direction is reversed.
	EXPECT_EQ(this->Run("AIRoad.RemoveRoadFull(here + 5 + 2 * south, here + 5)"), "true (1)");
	EXPECT_EQ(Pieces(15, 12), ROAD_NONE);
	// Building needs two different tiles in one row or column. Removing accepts the same tile
	// twice and then clears it whole, as here + 1 shows.
	this->Expect({
		{"AIRoad.BuildRoad(here, here)", "false ERR_PRECONDITION_FAILED"},
		{"AIRoad.BuildRoad(here, here + 1 + south)", "false ERR_PRECONDITION_FAILED"},
		{"AIRoad.BuildRoad(here, here + 3)", "false ERR_ALREADY_BUILT"},
		{"AIRoad.RemoveRoad(here + 1, here + 1)", "true (1)"},
		{"AIRoad.IsRoadTile(here + 1)", "false"},
		{"AIRoad.RemoveRoad(-1, -1)", "false ERR_PRECONDITION_FAILED"},
	});
}

TEST_F(ScriptRoads, KnowTheirNeighbours)
{
	// The one-way commands toggle. The first bars the way from here + 2 to here + 1, the second,
	// given in the opposite direction, bars the other way as well, and the third lifts the first
	// bar again, so that just the way back is open. The road laid from crossing + south later
	// counts as a neighbour of crossing although its piece there points away from it.
	this->Expect({
		{"AIRoad.SetCurrentRoadType(0); return AIRoad.BuildOneWayRoad(here, here + 3)", "true (1)"},
		{"AIRoad.AreRoadTilesConnected(here + 1, here + 2) + \" \" + AIRoad.AreRoadTilesConnected(here + 2, here + 1)",
			"true false"},
		/* Each command turns the way back. */
		{"AIRoad.BuildOneWayRoadFull(here + 2, here + 1)", "true (1)"},
		{"AIRoad.AreRoadTilesConnected(here + 1, here + 2) || AIRoad.AreRoadTilesConnected(here + 2, here + 1)",
			"false"},
		{"AIRoad.BuildOneWayRoadFull(here + 1, here + 2)", "true (1)"},
		{"AIRoad.AreRoadTilesConnected(here + 1, here + 2) + \" \" + AIRoad.AreRoadTilesConnected(here + 2, here + 1)",
			"false true"},
		{"AIRoad.BuildRoadFull(here + 5 * south, here + 6 * south)", "true (1)"},
		{"local a = here + 5 * south; return AIRoad.AreRoadTilesConnected(a, a + south) && "
		 "AIRoad.AreRoadTilesConnected(a + south, a) && !AIRoad.AreRoadTilesConnected(a, a - south) && "
		 "!AIRoad.AreRoadTilesConnected(a, a + 2 * south)",
			"true"},

		/* A depot and a stop that leads past don't count. */
		{"crossing <- here + 20; return AIRoad.BuildRoadDepot(crossing - 1, crossing)", "true (1)"},
		{"AIRoad.BuildDriveThroughRoadStation(crossing + 1, crossing + 1 + south, AIRoad.ROADVEHTYPE_BUS, "
		 "AIStation.STATION_NEW)",
			"true (1)"},
		{"AIRoad.GetNeighbourRoadCount(crossing)", "0"},
		{"AIRoad.BuildRoad(crossing + south, crossing + 2 * south)", "true (1)"},
		{"AIRoad.GetNeighbourRoadCount(crossing) + \" \" + AIRoad.GetNeighbourRoadCount(63)", "1 0"},
	});
}

TEST_F(ScriptRoads, FitOnSlopesTogether)
{
	const struct {
		// The places are offsets from the tile: 1 and -1 are its neighbours along x, south and
		// -south those along y. Anything else, such as 5 or a piece [2], and a start equal to the
		// end give -1.
		const char *question; ///< slope, pieces that are there, start, end
		// The answer while building on slopes is off. A straight road up SLOPE_SW or SLOPE_SE is
		// possible even then, but a bend or a road across them is 0.
		const char *flat_only;
		// The answer while it is on. The order of start and end counts here: on SLOPE_SW, 1 then
		// -1 gives 1, but -1 then 1 gives 2, which means that the first piece brings the second
		// along.
		const char *on_slopes;
	} cases[] = {
		{"AITile.SLOPE_FLAT, [], 1, -1", "1", "1"},
		{"AITile.SLOPE_FLAT, [], 5, -1", "-1", "-1"},
		{"AITile.SLOPE_FLAT, [], 1, 1", "-1", "-1"},
		{"AITile.SLOPE_FLAT, [2], 1, -1", "-1", "-1"},
		{"AITile.SLOPE_SW, [], 1, -1", "2", "1"},
		{"AITile.SLOPE_SW, [], -1, 1", "2", "2"},
		{"AITile.SLOPE_SW, [-1], 1, -1", "1", "1"},
		{"AITile.SLOPE_SW, [south], 1, -1", "0", "0"},
		{"AITile.SLOPE_SW, [], 1, south", "0", "1"},
		{"AITile.SLOPE_SW, [], -1, south", "0", "0"},
		{"AITile.SLOPE_SW, [], south, -south", "0", "1"},
		{"AITile.SLOPE_SE, [], south, -south", "2", "1"},
		{"AITile.SLOPE_W, [], -1, 1", "0", "2"},
		{"AITile.SLOPE_W, [], 1, -1", "0", "1"},
		{"AITile.SLOPE_W, [], -south, 1", "0", "1"},
		{"AITile.SLOPE_W, [-1], -south, 1", "0", "0"},
		{"AITile.SLOPE_S, [], -south, south", "0", "2"},
		{"AITile.SLOPE_STEEP_N, [], 1, -1", "0", "2"},
		{"AITile.SLOPE_STEEP_N, [south], 1, -1", "0", "0"},
		{"AITile.SLOPE_STEEP, [], 1, -1", "0", "-1"},
		{"AITile.SLOPE_ELEVATED, [], 1, -1", "0", "-1"},
		{"AITile.SLOPE_EW, [], 1, south", "0", "1"},
		{"256, [], 1, -1", "0", "-1"},
	};
	for (const auto &c : cases) {
		const std::string line = std::string("AIRoad.CanBuildConnectedRoadParts(") + c.question + ')';
		// The setting is read when the question is asked, so the same line can be put twice with
		// different results.
		_settings_game.construction.build_on_slopes = false;
		EXPECT_EQ(this->Run(line), c.flat_only) << c.question;
		_settings_game.construction.build_on_slopes = true;
		EXPECT_EQ(this->Run(line), c.on_slopes) << c.question;
	}
	// This relies on build_on_slopes being left on by the last round of the loop. With it off, the
	// table expects 0 for the same question on SLOPE_W, not 2.
	this->Expect({
		{"AITile.RaiseTile(here, AITile.SLOPE_W)", "true (1)"},
		{"AIRoad.CanBuildConnectedRoadPartsHere(here, here - 1, here + 1)", "2"},
		{"AIRoad.CanBuildConnectedRoadPartsHere(here, here - 1, here + 2)", "-1"},
		{"AIRoad.SetCurrentRoadType(0); return AIRoad.BuildRoad(here - 1, here)", "true (1)"},
		{"AIRoad.AreRoadTilesConnected(here - 1, here)", "true"},
	});
	// BuildRoad to here asks for no more than the half towards here - 1, yet both halves are
	// there, as the answer 2 foretold.
	EXPECT_EQ(Pieces(10, 10), ROAD_X) << "the first piece has brought the other one along";
}

TEST_F(ScriptRoads, HaveDepotsAndStops)
{
	// The second tile gives just a direction: a depot told to face here + 5 * south has here +
	// south as its front. A drive-through stop must follow the road that is there, and its front
	// is stop - 1 even though it was built towards stop + 1. It counts as a road tile, while the
	// bay and the depot don't.
	this->Expect({
		{"AIRoad.SetCurrentRoadType(0); return AIRoad.BuildRoadDepot(here, here + 5 * south)", "true (1)"},
		{"AIRoad.IsRoadDepotTile(here) && !AIRoad.IsRoadTile(here) && AIRoad.GetRoadDepotFrontTile(here) == here + "
		 "south",
			"true"},
		{"bay <- here + 4; return AIRoad.BuildRoadStation(bay, bay - south, AIRoad.ROADVEHTYPE_TRUCK, "
		 "AIStation.STATION_NEW)",
			"true (1)"},
		{"AIRoad.IsRoadStationTile(bay) && !AIRoad.IsRoadTile(bay) && AIRoad.GetRoadStationFrontTile(bay) == bay - "
		 "south",
			"true"},
		{"AIStation.HasStationType(AIStation.GetStationID(bay), AIStation.STATION_TRUCK_STOP)", "true"},
		{"AIRoad.GetDriveThroughBackTile(bay)", "-1"},
		{"AIRoad.BuildRoadFull(here + 8, here + 12)", "true (1)"},
		{"stop <- here + 10; return AIRoad.BuildDriveThroughRoadStation(stop, stop + south, AIRoad.ROADVEHTYPE_BUS, "
		 "AIStation.STATION_NEW)",
			"false ERR_ROAD_DRIVE_THROUGH_WRONG_DIRECTION"},
		{"AIRoad.BuildDriveThroughRoadStation(stop, stop + 1, AIRoad.ROADVEHTYPE_BUS, AIStation.GetStationID(bay))",
			"true (1)"},
		{"AIRoad.IsDriveThroughRoadStationTile(stop) && AIRoad.IsRoadTile(stop) && "
		 "AIRoad.GetRoadStationFrontTile(stop) == stop - 1 && AIRoad.GetDriveThroughBackTile(stop) == stop + 1",
			"true"},
		{"AIRoad.BuildRoadStation(here + 20, here + 21, 2, AIStation.STATION_NEW)", "false ERR_PRECONDITION_FAILED"},
		{"AIRoad.BuildRoadStation(here + 20, here + 21, 0, 77)", "false ERR_PRECONDITION_FAILED"},

		/* Who lays tram tracks doesn't see what is there for the road, but can remove it. */
		{"AIRoad.SetCurrentRoadType(1); return AIRoad.IsRoadDepotTile(here) || AIRoad.IsRoadStationTile(stop)",
			"false"},
		{"AIRoad.RemoveRoadDepot(here) && AIRoad.RemoveRoadStation(bay) && AIRoad.RemoveRoadStation(stop)", "true (3)"},
		{"AIRoad.RemoveRoadStation(bay) || AIRoad.RemoveRoadDepot(here)", "false ERR_PRECONDITION_FAILED"},
	});
	// The tile is free again after the removals above. The depot is put on the map directly,
	// because a script's own command would make its own company the owner.
	MakeRoadDepot(TileXY(10, 10), this->rival->index, 0, DIAGDIR_SW, ROADTYPE_ROAD);
	EXPECT_EQ(this->Run("AIRoad.RemoveRoadDepot(here)"), "false ERR_OWNED_BY_ANOTHER_COMPANY");
}

} // namespace
