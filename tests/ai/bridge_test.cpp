/** Bridges and tunnels that scripts build. */
#include "map/bridge.h"

#include "base/date_func.h"
#include "grid/tilearea_type.h"
#include "road/road_map.h"
#include "support/script_world.h"
#include "support/slow_network.h"

namespace {

// Builds, inspects and removes bridges and tunnels through script lines on a small map, and
// compares each result with a text. Such a text holds the script's answer, then the error if there
// is one, then in parentheses how many commands were carried out: "true (3)" is a road bridge and
// the two road pieces that join it. The lines of one test share a script and a map, so what an
// earlier line builds, names or selects is still there for later ones, and their order matters.
// The fixture names a starting tile and a step to the south, and selects a rail type.
class ScriptBridges : public ScriptWorld {
protected:
	void SetUp() override
	{
		ScriptWorld::SetUp();
		this->Name("here", TileXY(10, 10));
		this->Name("south", TileDiffXY(0, 1));
		this->Run("AIRail.SetCurrentRailType(0)");
	}
};

TEST_F(ScriptBridges, HaveTypes)
{
	// The month counts from 0 here, so this is the first of January.
	SetDate(ConvertYMDToDate(1950, 0, 1));
	_settings_game.construction.longbridges = false;
	// The numbers 13 and 256 are both refused: 256 must not be cut down to a byte, which would
	// make it the valid type 0. The price for the greatest possible length has to stay positive,
	// so it must not overflow.
	this->Expect({
		{"AIBridge.GetName(0) + \" \" + (AIBridge.GetName(13) == null)", "Wooden bridge true"},
		{"AIBridge.IsValidBridge(0) && !AIBridge.IsValidBridge(13) && !AIBridge.IsValidBridge(256)", "true"},
		{"AIBridge.GetMaxLength(0) + \" \" + AIBridge.GetMinLength(0) + \" \" + AIBridge.GetMaxSpeed(0)", "18 2 32"},
		{"AIBridge.GetMaxLength(1) + \" \" + AIBridge.GetMinLength(1) + \" \" + AIBridge.GetMaxLength(-1)", "4 2 -1"},
		{"AIBridge.GetPrice(0, 3) + \" \" + AIBridge.GetPrice(0, -5) + \" \" + AIBridge.GetPrice(99, 3)", "257 0 -1"},
		{"AIBridge.GetPrice(0, 2147483647) > 0", "true"},
	});
	SetDate(ConvertYMDToDate(2010, 0, 1));
	// Lengths count both ends: from here to here + 33 are 34 tiles, just what type 12 can span.
	this->Expect({
		{"AIBridge.GetMaxLength(12) + \" \" + AIBridgeList_Length(34).Count()", "34 2"},
		{"AIBridge.BuildBridge(AIVehicle.VT_RAIL, 12, here, here + 33)", "true (1)"},
	});
	// The setting moves the limit of type 0 from 18 to 102, while type 1 keeps its own shorter
	// limit of 4.
	_settings_game.construction.longbridges = true;
	EXPECT_EQ(this->Run("AIBridge.GetMaxLength(0) + \" \" + AIBridge.GetMaxLength(1)"), "102 4");
}

TEST_F(ScriptBridges, CarryRailsAndRoads)
{
	// The rail bridge at here stays until RemoveBridge takes it away by its far end, after which
	// the near end has nothing left to remove. The first road bridge fails because no road type is
	// selected yet. Later a rail track lies on the tile beyond the far end of another road bridge:
	// the answer is still true, with an error left behind, and the (2) counts the track and the
	// bridge but no road piece.
	this->Expect({
		{"AIBridge.BuildBridge(AIVehicle.VT_RAIL, 0, here, here + 5)", "true (1)"},
		{"AIBridge.IsBridgeTile(here) && !AIBridge.IsBridgeTile(here + 1) && AIBridge.GetOtherBridgeEnd(here) == here "
		 "+ 5",
			"true"},
		{"AIBridge.GetBridgeID(here) + \" \" + AIBridge.GetBridgeID(here + 1) + \" \" + "
		 "AIBridge.GetOtherBridgeEnd(here + 1)",
			"0 -1 -1"},
		{"AIRail.GetRailType(here) + \" \" + AIRail.IsRailTile(here)", "0 false"},

		/* The road is laid at both sides, with a command for each. */
		{"road <- here + 5 * south; return AIBridge.BuildBridge(AIVehicle.VT_ROAD, 0, road, road + 5)",
			"false ERR_PRECONDITION_FAILED"},
		{"AIRoad.SetCurrentRoadType(0); return AIBridge.BuildBridge(AIVehicle.VT_ROAD, 0, road, road + 5)", "true (3)"},
		{"AIRoad.AreRoadTilesConnected(road - 1, road) && AIRoad.AreRoadTilesConnected(road + 6, road + 5)", "true"},
		{"AIRail.BuildRailTrack(road + 7 * south, AIRail.RAILTRACK_NW_NE) && "
		 "AIBridge.BuildBridge(AIVehicle.VT_ROAD, 0, road + south, road + 6 * south)",
			"true ERR_AREA_NOT_CLEAR (2)"},
		{"AIRoad.IsRoadTile(road)", "false"},

		{"AIBridge.RemoveBridge(here + 5)", "true (1)"},
		{"AIBridge.RemoveBridge(here)", "false ERR_PRECONDITION_FAILED"},
		{"AIBridge.BuildBridge(AIVehicle.VT_RAIL, 256, here, here + 5)", "false ERR_BRIDGE_TYPE_UNAVAILABLE"},
		{"AIBridge.BuildBridge(AIVehicle.VT_RAIL, 0, here, here + 5 + south)", "false ERR_PRECONDITION_FAILED"},
		{"AIBridge.BuildBridge(AIVehicle.VT_AIR, 0, here, here + 5)", "false ERR_PRECONDITION_FAILED"},
		{"AIBridge.BuildBridge(-1, 0, here, here + 5)", "false ERR_PRECONDITION_FAILED"},
	});
	// The tiles between here and here + 5 are free again by now, so the refusal comes from the
	// year, in which type 5 can't be had yet.
	SetDate(ConvertYMDToDate(1900, 0, 1));
	EXPECT_EQ(
		this->Run("AIBridge.BuildBridge(AIVehicle.VT_RAIL, 5, here, here + 5)"), "false ERR_BRIDGE_TYPE_UNAVAILABLE");
}

TEST_F(ScriptBridges, HaveTunnelsAsNeighbours)
{
	// Raises the corners with x from 30 to 33, so tile 29 slopes up and tile 33 slopes down. A
	// tunnel that starts at x = 29 therefore comes out 4 tiles further on. The ridge is 20 rows
	// long, which leaves room for a second tunnel two rows to the south.
	for (TileIndex corner : TileArea(TileXY(30, 4), 4, 20)) SetTileHeight(corner, 2);
	this->Name("hill", TileXY(29, 10));
	// The other end can be asked for before anything is built, since it follows from the slopes.
	// The rail tunnel must stand while the land above it is lowered, because it is the reason for
	// that refusal, so it is removed last.
	this->Expect({
		{"AITunnel.GetOtherTunnelEnd(hill) == hill + 4", "true"},
		{"AITunnel.GetOtherTunnelEnd(here) + \" \" + AITunnel.GetOtherTunnelEnd(-1)", "-1 -1"},
		{"AITunnel.BuildTunnel(AIVehicle.VT_RAIL, hill)", "true (1)"},
		{"AITunnel.IsTunnelTile(hill + 4) && !AITunnel.IsTunnelTile(hill + 1)", "true"},
		{"AITunnel.GetOtherTunnelEnd(hill + 4) == hill", "true"},
		{"AITunnel.BuildTunnel(AIVehicle.VT_ROAD, hill + 2 * south)", "false ERR_PRECONDITION_FAILED"},
		{"AIRoad.SetCurrentRoadType(1); return AITunnel.BuildTunnel(AIVehicle.VT_ROAD, hill + 2 * south)", "true (3)"},
		{"local t = hill + 2 * south; return AIRoad.AreRoadTilesConnected(t - 1, t) && "
		 "AIRoad.AreRoadTilesConnected(t + 5, t + 4)",
			"true"},
		{"AITunnel.BuildTunnel(AIVehicle.VT_WATER, hill)", "false ERR_PRECONDITION_FAILED"},
		{"AITunnel.BuildTunnel(AIVehicle.VT_RAIL, here)", "false ERR_TUNNEL_START_SITE_UNSUITABLE"},
		{"AITile.LowerTile(hill + 2, AITile.SLOPE_ELEVATED)", "false ERR_EXCAVATION_WOULD_DAMAGE"},
		{"AITunnel.RemoveTunnel(hill + 4)", "true (1)"},
		{"AITunnel.RemoveTunnel(hill)", "false ERR_PRECONDITION_FAILED"},
	});
}

/** For water they are all built alike, but the type that the script names decides what they cost. */
TEST_F(ScriptBridges, CarryWaterAtThePriceOfTheirType)
{
	// Two raised blocks, with corners at x from 30 to 33 and from 40 to 43. Tile 33 slopes down to
	// the east of the first and tile 39 slopes up to the second, so the ends of the bridge, 6
	// tiles apart, face each other over low ground.
	for (const unsigned x : {30, 40}) {
		for (TileIndex corner : TileArea(TileXY(x, 4), 4, 4)) SetTileHeight(corner, 2);
	}
	this->Name("slope", TileXY(33, 5));
	// Test mode lasts as long as its object, and the global slot keeps that alive between lines.
	// The same bridge can so be priced again and again without the first one being in the way.
	this->Run("trying <- AITestMode()");
	const auto get_cost = [this](const std::string &type) {
		return this->script->Run("AIBridge.BuildBridge(AIVehicle.VT_WATER, " + type + ", slope, slope + 6)").cost;
	};
	EXPECT_GT(get_cost("0"), 0);
	EXPECT_GT(get_cost("5"), get_cost("0"));
	// Unlike a rail bridge, which is refused with type 256, this one is priced as type 0.
	EXPECT_EQ(get_cost("256"), get_cost("0"));
}

TEST_F(ScriptBridges, AreJoinedToRoadsOverANetwork)
{
	const SlowNetwork network(5);
	const std::string road_bridge = "AIBridge.BuildBridge(AIVehicle.VT_ROAD, 0, here, here + 5)";
	EXPECT_EQ(this->script->Run("AIRoad.SetCurrentRoadType(0); return " + road_bridge).answer, "true");
	// A bridge gives true even when its road pieces fail, so the answer above isn't enough: both
	// joints have to be looked for on the map.
	EXPECT_EQ(
		this->Run("AIRoad.AreRoadTilesConnected(here - 1, here) && AIRoad.AreRoadTilesConnected(here + 6, here + 5)"),
		"true");
}

TEST_F(ScriptBridges, AreOnlyPricedInTestMode)
{
	const ScriptOutcome outcome =
		this->script->Run("AIRoad.SetCurrentRoadType(0); mode <- AITestMode();"
						  "return AIBridge.BuildBridge(AIVehicle.VT_ROAD, 0, here, here + 5)");
	EXPECT_EQ(outcome.answer, "true");
	EXPECT_GT(outcome.cost, 0);
	// Asks the map itself, since a true answer and a cost would look the same if the bridge had
	// been built.
	EXPECT_FALSE(IsBridgeTile(TileXY(10, 10)));
}

} // namespace
