/** The map and its land, as scripts see and shape it. */
#include "map/clear_map.h"
#include "map/tree_map.h"
#include "station/station_map.h"
#include "support/script_world.h"

namespace {

// The tests make tiles directly or through script commands and compare the text that snippets
// yield. Tile (10, 10) is called here; adding 1 to it goes one column on, adding south one row.
class ScriptLand : public ScriptWorld {
protected:
	void SetUp() override
	{
		ScriptWorld::SetUp();
		this->Name("here", TileXY(10, 10));
		// On this map, 64 tiles wide, a row is 64, so here + south is 650 + 64, the tile (10, 11).
		this->Name("south", TileDiffXY(0, 1));
	}
};

TEST_F(ScriptLand, IsAMap)
{
	// Tile 63 is on the map but part of its border, and 4096 is the first number beyond it;
	// neither is valid. An offset of 3 and 4 gives 7 as a sum, 4 as the maximum and 9 + 16 = 25
	// squared.
	this->Expect({
		{"AIMap.GetMapSize() + \" \" + AIMap.GetMapSizeX() + \" \" + AIMap.GetMapSizeY()", "4096 64 64"},
		{"AIMap.GetTileIndex(10, 10) == here && AIMap.IsValidTile(here)", "true"},
		{"AIMap.GetTileX(here + 1) + \" \" + AIMap.GetTileY(here + south)", "11 11"},
		{"AIMap.GetTileX(63) + \" \" + AIMap.GetTileY(4096) + \" \" + AIMap.IsValidTile(63)", "-1 -1 false"},
		{"AIMap.DistanceManhattan(here, here + 3 + 4 * south)", "7"},
		{"AIMap.DistanceMax(here, here + 3 + 4 * south)", "4"},
		{"AIMap.DistanceSquare(here, here + 3 + 4 * south)", "25"},
		{"AIMap.DistanceSquare(here, 63) + \" \" + AIMap.DistanceMax(-1, here)", "-1 -1"},
		{"AIMap.DistanceFromEdge(here + 1) + \" \" + AIMap.DistanceFromEdge(AIMap.TILE_INVALID)", "10 -1"},
	});
}

TEST_F(ScriptLand, HasManyGrounds)
{
	const struct {
		const char *name;
		void (*make)(TileIndex tile);
		const char *answers; ///< the names of all questions that it says yes to
	} cases[] = {
		{"grass", [](TileIndex t) { MakeClear(t, CLEAR_GRASS, 3); }, "IsBuildable "},
		{"fields", [](TileIndex t) { MakeField(t, 0, 0, 0); }, "IsBuildable IsFarmTile "},
		{"fields under snow", [](TileIndex t) { MakeField(t, 0, 0, 0), MakeSnow(t, 3); }, "IsBuildable IsSnowTile "},
		{"rocks under snow", [](TileIndex t) { MakeClear(t, CLEAR_ROCKS, 3), MakeSnow(t, 3); },
			"IsBuildable IsRockTile IsSnowTile "},
		{"rough land", [](TileIndex t) { MakeClear(t, CLEAR_ROUGH, 3); }, "IsBuildable IsRoughTile "},
		{"desert", [](TileIndex t) { MakeClear(t, CLEAR_DESERT, 3); }, "IsBuildable IsDesertTile "},
		{"trees", [](TileIndex t) { MakeTree(t, TREE_TEMPERATE, 1, 3, TREE_GROUND_GRASS, 3); },
			"IsBuildable HasTreeOnTile "},
		{"trees at the coast", [](TileIndex t) { MakeTree(t, TREE_TEMPERATE, 1, 3, TREE_GROUND_SHORE, 3); },
			"IsBuildable IsCoastTile HasTreeOnTile "},
		{"coast", MakeShore, "IsBuildable IsCoastTile "},
		{"sea", MakeSea, "IsWaterTile "},
		{"border", MakeVoid, ""},
		{"buoy", [](TileIndex t) { MakeBuoy(t, OWNER_NONE, 0, WATER_CLASS_SEA); }, "IsStationTile "},
	};
	// Looks each method up by its name and collects those that say yes. The answers in the table
	// must therefore be complete and in the order of this list, with a space after each.
	const std::string ask =
		"local yes = \"\"; foreach (name in [\"IsBuildable\", \"IsWaterTile\", \"IsCoastTile\", "
		"\"IsStationTile\", \"HasTreeOnTile\", \"IsFarmTile\", \"IsRockTile\", \"IsRoughTile\", "
		"\"IsSnowTile\", \"IsDesertTile\"]) if (AITile[name](here)) yes += name + \" \"; return yes";
	for (const auto &c : cases) {
		// All cases use the same tile, each replacing the one before.
		c.make(TileXY(10, 10));
		EXPECT_EQ(this->Run(ask), c.answers) << c.name;
	}
}

TEST_F(ScriptLand, CanBeBuiltOnWhereARoadEnds)
{
	// The owner is given for both road and tram, while the types decide which of them exists.
	const auto is_buildable = [this](RoadBits pieces, RoadTypes types, Owner owner) {
		MakeRoadNormal(TileXY(10, 10), pieces, types, this->town->index, owner, owner);
		return this->Run("AITile.IsBuildable(here)");
	};
	// A single piece ends on the tile and can be built over if it belongs to a town or to the
	// company itself. A rival's piece, a road that passes through, or tram tracks as well rule
	// that out.
	EXPECT_EQ(is_buildable(ROAD_NE, ROADTYPES_ROAD, OWNER_TOWN), "true");
	EXPECT_EQ(is_buildable(ROAD_NE, ROADTYPES_ROAD, this->company->index), "true");
	EXPECT_EQ(is_buildable(ROAD_NE, ROADTYPES_ROAD, this->rival->index), "false");
	EXPECT_EQ(is_buildable(ROAD_X, ROADTYPES_ROAD, OWNER_TOWN), "false");
	EXPECT_EQ(is_buildable(ROAD_NE, ROADTYPES_ALL, OWNER_TOWN), "false");
	// The last call has left a tile here that can't be built on. From x = 8, a width of 2 stops
	// short of it and 3 takes it in. From x = 11, a width of 52 ends at 62, and 53 touches the
	// border. The huge sizes mustn't wrap round to a small area.
	this->Expect({
		{"AITile.IsBuildableRectangle(here - 2, 2, 5) + \" \" + AITile.IsBuildableRectangle(here - 2, 3, 5)",
			"true false"},
		{"AITile.IsBuildableRectangle(here + 1, 52, 1) + \" \" + AITile.IsBuildableRectangle(here + 1, 53, 1)",
			"true false"},
		{"AITile.IsBuildableRectangle(here, 0, 5) + \" \" + AITile.IsBuildableRectangle(here, -1, 5)", "true false"},
		{"AITile.IsBuildableRectangle(here + 1, 2147483647, 2147483647)", "false"},
	});
}

TEST_F(ScriptLand, RisesAndSinks)
{
	// Each snippet starts from the land that the one before has left. Raising the north corner
	// twice takes it from 1 to 3 and pulls its neighbours up to 2. The corners then read 2 1 2 3,
	// and the closing 13 is the lowest height, 1, followed by the highest, 3. Later, 14 raises
	// bring a corner from 1 to 15, where the next one fails.
	this->Expect({
		{"AITile.GetSlope(here) + \" \" + AITile.GetMinHeight(here) + \" \" + AITile.GetMaxHeight(here)", "0 1 1"},
		{"AITile.RaiseTile(here, AITile.SLOPE_N)", "true (1)"},
		{"AITile.GetSlope(here) == AITile.SLOPE_N && AITile.GetSlope(here - 1 - south) == AITile.SLOPE_S", "true"},
		{"AITile.RaiseTile(here, AITile.SLOPE_N)", "true (1)"},
		{"AITile.GetSlope(here) == AITile.SLOPE_STEEP_N && AITile.IsSteepSlope(AITile.GetSlope(here))", "true"},
		{"local t = \"\"; foreach (corner in [0, 1, 2, 3, 4, -1]) t += AITile.GetCornerHeight(here, corner) + \" \";"
		 "return t + AITile.GetMinHeight(here) + AITile.GetMaxHeight(here)",
			"2 1 2 3 -1 -1 13"},
		{"AITile.GetComplementSlope(AITile.SLOPE_N) == AITile.SLOPE_WSE", "true"},
		{"AITile.GetComplementSlope(AITile.SLOPE_STEEP_N) == AITile.SLOPE_INVALID", "true"},
		{"AITile.IsSteepSlope(AITile.SLOPE_INVALID) || AITile.IsHalftileSlope(AITile.SLOPE_INVALID)", "false"},
		{"AITile.GetSlope(63) + \" \" + AITile.GetMinHeight(-1) + \" \" + AITile.GetCornerHeight(63, 0)",
			"65535 -1 -1"},

		{"AITile.LevelTiles(here + 5 + 5 * south, here - 5 - 5 * south)", "true (1)"},
		{"AITile.LevelTiles(here + 5 + 5 * south, here - 5 - 5 * south)", "false ERR_AREA_ALREADY_FLAT"},
		{"AITile.LowerTile(here, AITile.SLOPE_ELEVATED)", "true (1)"},
		{"AITile.LowerTile(here, AITile.SLOPE_ELEVATED)", "false ERR_TILE_TOO_LOW"},
		{"for (local i = 1; i < 15; i++) AITile.RaiseTile(here + 20 + 20 * south, AITile.SLOPE_N);"
		 "return AITile.RaiseTile(here + 20 + 20 * south, AITile.SLOPE_N)",
			"false ERR_TILE_TOO_HIGH (14)"},
		{"AITile.RaiseTile(4096, AITile.SLOPE_N)", "false ERR_PRECONDITION_FAILED"},
		{"AITile.LevelTiles(here, 4096)", "false ERR_PRECONDITION_FAILED"},
	});
}

TEST_F(ScriptLand, IsClearedAndPlanted)
{
	// A side may have 1 to 20 tiles. The rectangle from x = 60 passes the edge: counting on by
	// index would reach the next row, so the tile (2, 11) is checked to be still bare.
	this->Expect({
		{"AITile.PlantTree(here)", "true (1)"},
		{"AITile.HasTreeOnTile(here)", "true"},
		{"AITile.PlantTreeRectangle(here, 20, 1) && AITile.HasTreeOnTile(here + 19)", "true (1)"},
		{"AITile.PlantTreeRectangle(here, 21, 1)", "false ERR_PRECONDITION_FAILED"},
		{"AITile.PlantTreeRectangle(here, 1, 0)", "false ERR_PRECONDITION_FAILED"},
		/* What reaches beyond the edge doesn't go on at the other side. */
		{"AITile.PlantTreeRectangle(here + 50, 20, 1)", "true (1)"},
		{"AITile.HasTreeOnTile(here + 52) + \" \" + AITile.HasTreeOnTile(south * 11 + 2)", "true false"},
		{"AITile.DemolishTile(here)", "true (1)"},
		{"AITile.HasTreeOnTile(here)", "false"},
		{"AITile.DemolishTile(63)", "false ERR_PRECONDITION_FAILED"},
		{"AITile.GetBuildCost(AITile.BT_CLEAR_HOUSE) + \" \" + AITile.GetBuildCost(8) + \" \" + "
		 "AITile.GetBuildCost(-1)",
			"1600 -1 -1"},
	});
	MakeRailNormal(TileXY(10, 10), this->rival->index, TRACK_BIT_X, RAILTYPE_RAIL);
	EXPECT_EQ(this->Run("AITile.DemolishTile(here)"), "false ERR_OWNED_BY_ANOTHER_COMPANY");
}

TEST_F(ScriptLand, BelongsToSomebody)
{
	MakeRailNormal(TileXY(10, 10), this->rival->index, TRACK_BIT_X, RAILTYPE_RAIL);
	MakeRoadNormal(TileXY(11, 10), ROAD_X, ROADTYPES_ROAD, this->town->index, OWNER_TOWN, OWNER_NONE);
	// Only companies count as owners, so the town's road and bare land both give -1. A transport
	// type of 256 would turn into 0 if cut to a byte, and must be refused instead.
	this->Expect({
		{"AITile.GetOwner(here) + \" \" + AITile.GetOwner(here + 1) + \" \" + AITile.GetOwner(here + 2)", "1 -1 -1"},
		{"AITile.HasTransportType(here, AITile.TRANSPORT_RAIL)", "true"},
		{"AITile.HasTransportType(here, AITile.TRANSPORT_ROAD)", "false"},
		{"AITile.HasTransportType(here + 1, AITile.TRANSPORT_ROAD)", "true"},
		{"AITile.HasTransportType(here, 256) || AITile.HasTransportType(here, -1)", "false"},
		{"AITile.GetClosestTown(here) + \" \" + AITile.GetClosestTown(63)", "0 65535"},
		{"AITile.GetDistanceManhattanToTile(here, here + 9) + \" \" + AITile.GetDistanceSquareToTile(here, here + 9)",
			"9 81"},
	});
}

TEST_F(ScriptLand, TellsWhatIsAcceptedAndProducedAround)
{
	// The nearest column of the mine is 4 tiles from here, so a radius of 4 reaches it and 3
	// doesn't.
	ASSERT_NE(Found(COAL_MINE, TileXY(14, 10)), nullptr);
	ASSERT_NE(Found(POWER_STATION, TileXY(14, 50)), nullptr);
	this->Expect({
		{"AITile.GetCargoProduction(here, 1, 1, 1, 4) + \" \" + AITile.GetCargoProduction(here, 1, 1, 1, 3)", "1 0"},
		{"AITile.GetCargoAcceptance(here + 4 + 40 * south, 1, 1, 1, 4) > 7", "true"},
		{"AITile.GetCargoAcceptance(here, 1, 1, 1, 4)", "0"},
		{"AITile.GetCargoAcceptance(here, 32, 1, 1, 4) + \" \" + AITile.GetCargoAcceptance(here, 1, 0, 1, 4)", "-1 -1"},
		{"AITile.GetCargoProduction(here, 1, 2147483647, 2147483647, 2147483647)", "1"},
	});
	// With this setting off, the radius that the script passes no longer matters: 0 still finds
	// the mine 4 tiles away.
	_settings_game.station.modified_catchment = false;
	EXPECT_EQ(this->Run("AITile.GetCargoProduction(here, 1, 1, 1, 0)"), "1") << "all stations reach 4 tiles";
}

} // namespace
