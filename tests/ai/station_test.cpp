/** Stations, waypoints, water and airports, as scripts see and build them. */
#include "station/station.h"

#include "map/bridge.h"
#include "support/script_world.h"

namespace {

// Asks about and builds stations through script lines. The places that are used without being
// named here, such as platform, coast and apron, come from the base class. Lines in one test share
// the map, so later ones depend on what earlier ones built or removed.
class ScriptStations : public ScriptWorldWithStops {};

TEST_F(ScriptStations, TellWhatTheyAre)
{
	// Scripts see the rating as a percentage: 128 is about half of a byte's range and is told as
	// 50.
	Station::Get(0)->goods[1].rating = 128;
	// The distances are for a tile 3 along x and 2 along y: 3 + 2 = 5, and 9 + 4 = 13 squared.
	// Station types are asked for singly, so the combined STATION_ANY is false even for a station
	// that has one of them, and the radius for 31 is -1. Stations and waypoints share their
	// numbers, but number 1 is valid only as a waypoint.
	this->Expect({
		{"AIStation.GetStationID(platform + 1) + \" \" + AIStation.GetStationID(100)", "0 65535"},
		{"AIStation.GetName(0)", "Lowmarsh North"},
		{"AIStation.GetLocation(0) == platform", "true"},
		{"AIStation.GetCargoRating(0, 1) + \" \" + AIStation.GetCargoRating(0, 32)", "50 -1"},
		{"AIStation.GetCargoWaiting(0, 1) + \" \" + AIStation.GetCargoWaiting(1, 1)", "0 -1"},
		{"AIStation.GetDistanceManhattanToTile(0, platform + 2 * south + 3)", "5"},
		{"AIStation.GetDistanceSquareToTile(0, platform + 2 * south + 3)", "13"},
		{"AIStation.GetDistanceSquareToTile(0, -1)", "-1"},
		{"AIStation.HasStationType(0, AIStation.STATION_TRAIN)", "true"},
		{"AIStation.HasStationType(0, AIStation.STATION_ANY)", "false"},
		{"AIStation.HasRoadType(AIStation.GetStationID(bus_stop), 0)", "true"},
		{"AIStation.HasRoadType(AIStation.GetStationID(bus_stop), 1) || AIStation.HasRoadType(0, 0)", "false"},
		{"AIStation.GetNearestTown(0) + \" \" + AIStation.IsWithinTownInfluence(0, 0)", "0 false"},
		{"local t = \"\"; foreach (part in [1, 2, 4, 8, 16, 31, 32]) t += AIStation.GetCoverageRadius(part) + \" \";"
		 "return t",
			"4 3 3 -1 5 -1 0 "},

		{"AIWaypoint.GetWaypointID(rail_waypoint) + \" \" + AIWaypoint.GetWaypointID(platform)", "1 65535"},
		{"AIWaypoint.GetName(1)", "Lowmarsh Waypoint"},
		{"AIWaypoint.IsValidWaypoint(1) + \" \" + AIWaypoint.IsValidWaypoint(0) + \" \" + AIStation.IsValidStation(1)",
			"true false false"},
		{"AIWaypoint.HasWaypointType(1, AIWaypoint.WAYPOINT_RAIL)", "true"},
		{"AIWaypoint.HasWaypointType(1, AIWaypoint.WAYPOINT_ANY)", "false"},
	});
}

TEST_F(ScriptStations, AreNamed)
{
	// A station's name must differ from those of other stations, yet a waypoint may have the same
	// one. The long name has exactly 31 bytes, one more than is accepted for signs.
	this->Expect({
		{"AIBaseStation.SetName(0, \"Central\")", "true (1)"},
		{"AIStation.SetName(AIStation.GetStationID(bus_stop), \"Central\")", "false ERR_NAME_IS_NOT_UNIQUE"},
		{"AIWaypoint.SetName(1, \"Central\")", "true (1)"},
		{"AIWaypoint.GetName(1)", "Central"},
		{"AIStation.SetName(0, \"a name of thirty-one bytes, sir\")", "false ERR_PRECONDITION_STRING_TOO_LONG"},
		{"AIStation.SetName(0, null)", "false ERR_PRECONDITION_FAILED"},
	});
	// The owner is changed directly, with no command. From then on the station's details answer as
	// if it didn't exist, while GetStationID, which goes by the tile, still finds number 0.
	Station::Get(0)->owner = this->rival->index;
	this->Expect({
		{"AIStation.SetName(0, \"Stolen\")", "false ERR_PRECONDITION_FAILED"},
		{"AIStation.GetName(0) == null && !AIStation.IsValidBaseStation(0)", "true"},
		{"AIStation.GetLocation(0) + \" \" + AIStation.GetConstructionDate(0) + \" \" + AIStation.GetNearestTown(0)",
			"-1 -1 65535"},
		{"AIStation.GetStationID(platform)", "0"},
	});
}

TEST_F(ScriptStations, StandInTheWater)
{
	const BridgeToBuild aqueduct = {.end = TileXY(49, 31), .transport = TRANSPORT_WATER};
	// The bridge runs along x from (57, 31) to (49, 31), and the name below stands for its far
	// end. The water tests need it, so the test stops if it can't be built.
	ASSERT_TRUE(Do(CMD_BUILD_BRIDGE, TileXY(57, 31), aqueduct).Succeeded());
	this->Name("aqueduct", TileXY(49, 31));
	// The dock covers coast and coast + 1, and the lock three tiles around coast + south. The loop
	// therefore steps from the canal at -2 through the lock at -1 to 1 out to the sea at 2, four
	// connections in a row. From the end of the aqueduct, water leads outwards to aqueduct - 1 but
	// not to the tile below the bridge. The buoy can't go while the ship has an order to it, but
	// the dock can, and its order then has no destination. The ship must be sold before its depot
	// is removed.
	this->Expect({
		{"AIMarine.BuildDock(coast, AIStation.STATION_NEW)", "true (1)"},
		{"AIMarine.IsDockTile(coast) && AIMarine.IsDockTile(coast + 1)", "true"},
		{"AIMarine.BuildDock(coast + 2 * south, AIStation.GetStationID(coast))",
			"false ERR_STATION_TOO_CLOSE_TO_ANOTHER_STATION"},
		{"AIMarine.BuildDock(coast + 2 * south, 77)", "false ERR_PRECONDITION_FAILED"},
		{"AIMarine.BuildWaterDepot(coast + 5, coast + 7)", "true (1)"},
		{"AIMarine.IsWaterDepotTile(coast + 6) && !AIMarine.IsWaterDepotTile(coast + 7)", "true"},
		{"AIMarine.BuildWaterDepot(coast + 3, coast + 2 + south)", "false ERR_PRECONDITION_FAILED"},
		{"AIMarine.BuildWaterDepot(coast + south, coast)", "false ERR_MARINE_MUST_BE_BUILT_ON_WATER"},
		{"AIMarine.BuildBuoy(coast + 3)", "true (1)"},
		{"buoy <- AIWaypoint.GetWaypointID(coast + 3); return AIWaypoint.HasWaypointType(buoy, "
		 "AIWaypoint.WAYPOINT_BUOY)",
			"true"},
		{"AIMarine.BuildLock(coast + south)", "true (1)"},
		{"AIMarine.BuildCanal(coast - 2 + south)", "true (1)"},
		{"AIMarine.BuildCanal(coast - 2 + south)", "false ERR_ALREADY_BUILT"},
		{"AIMarine.IsCanalTile(coast - 2 + south) && !AIMarine.IsCanalTile(coast + 2)", "true"},

		/* From the sea through the lock into the canal, but not past its walls. */
		{"local t = \"\"; for (local x = -2; x < 2; x++)"
		 "	t += AIMarine.AreWaterTilesConnected(coast + south + x, coast + south + x + 1) + \" \"; return t",
			"true true true true "},
		{"AIMarine.AreWaterTilesConnected(coast + south + 1, coast + 1)", "false"},
		{"AIMarine.AreWaterTilesConnected(coast + 2, coast + 4)", "false"},
		{"AIMarine.BuildCanal(aqueduct - 1)", "true (1)"},
		{"AIMarine.AreWaterTilesConnected(aqueduct - 1, aqueduct)", "true"},
		{"AIMarine.AreWaterTilesConnected(aqueduct, aqueduct + 1)", "false"},

		{"ship <- AIVehicle.BuildVehicle(coast + 5, 204)", "0 (1)"},
		{"AIOrder.AppendOrder(ship, coast, 0) && AIOrder.AppendOrder(ship, coast + 3, 0)", "true (2)"},
		{"AIOrder.GetOrderDestination(ship, 0) == coast && AIOrder.GetOrderDestination(ship, 1) == coast + 3", "true"},
		{"AIMarine.RemoveBuoy(coast + 3)", "false ERR_VEHICLE_IN_THE_WAY"},
		{"AIMarine.RemoveDock(coast + 1)", "true (1)"},
		{"AIOrder.GetOrderDestination(ship, 0)", "-1"},
		{"AIMarine.RemoveLock(coast - 1 + south)", "true (1)"},
		{"AIMarine.RemoveLock(coast + south)", "false ERR_PRECONDITION_FAILED"},
		{"AIMarine.RemoveCanal(coast - 2 + south)", "true (1)"},
		{"AIVehicle.SellVehicle(ship) && AIMarine.RemoveWaterDepot(coast + 6)", "true (2)"},
		{"AIMarine.GetBuildCost(AIMarine.BT_DOCK) + \" \" + AIMarine.GetBuildCost(3)", "350 -1"},
	});
}

TEST_F(ScriptStations, HaveAirports)
{
	// The large airport can be asked for its size and radius before it is available, but its price
	// is -1 and building it fails. The town lets the small one at 2000 be built and refuses
	// another at 2010. Any tile of an airport serves to remove it, as 2001 does; a second try
	// finds nothing there.
	this->Expect({
		{"AIAirport.GetAirportType(apron) + \" \" + AIAirport.GetAirportType(platform)", "0 255"},
		{"AIAirport.GetNumHangars(apron) + \" \" + AIAirport.GetNumHangars(platform)", "1 -1"},
		{"AIAirport.GetHangarOfAirport(apron) == hangar", "true"},
		{"AIAirport.IsHangarTile(hangar) && !AIAirport.IsHangarTile(apron) && AIAirport.IsAirportTile(apron)", "true"},
		{"AIAirport.GetAirportWidth(AIAirport.AT_INTERCON) + \" \" + AIAirport.GetAirportHeight(AIAirport.AT_INTERCON)",
			"9 11"},
		{"AIAirport.GetAirportCoverageRadius(AIAirport.AT_INTERCON) + \" \" + AIAirport.GetAirportWidth(256)", "10 -1"},
		/* It will only be built in later years. */
		{"AIAirport.GetPrice(AIAirport.AT_SMALL) + \" \" + AIAirport.GetPrice(AIAirport.AT_INTERCON)", "7200 -1"},
		{"AIAirport.BuildAirport(2000, AIAirport.AT_INTERCON, AIStation.STATION_NEW)", "false ERR_PRECONDITION_FAILED"},
		{"AIAirport.BuildAirport(2000, 256, AIStation.STATION_NEW)", "false ERR_PRECONDITION_FAILED"},

		{"AIAirport.GetNearestTown(2000, 0) + \" \" + AIAirport.GetNoiseLevelIncrease(2000, 0)", "0 1"},
		{"AIAirport.BuildAirport(2000, AIAirport.AT_SMALL, AIStation.STATION_NEW)", "true (1)"},
		{"AIAirport.BuildAirport(2010, AIAirport.AT_SMALL, AIStation.STATION_NEW)",
			"false ERR_STATION_TOO_MANY_STATIONS_IN_TOWN"},
		{"AIAirport.RemoveAirport(2001)", "true (1)"},
		{"AIAirport.RemoveAirport(2001)", "false ERR_PRECONDITION_FAILED"},
	});

	// With this setting the increase depends on more than the number of airports: the small one
	// counts 3 at tile (30, 30), while the answer without it was 1 at tile 2000.
	_settings_game.economy.station_noise_level = true;
	// The airport now belongs to the rival, so the script gets the same -1 and 255 as for a tile
	// without one.
	Station::GetByTile(TileXY(10, 40))->owner = this->rival->index;
	this->Expect({
		{"AIAirport.GetNoiseLevelIncrease(30 * south + 30, 0)", "3"},
		{"AIAirport.GetNumHangars(apron) + \" \" + AIAirport.GetAirportType(apron)", "-1 255"},
		{"AIAirport.GetHangarOfAirport(apron)", "-1"},
	});
	this->town->Destroy();
	// Without a town the first answer is 65535 and the second -1, so the sum is 65534.
	EXPECT_EQ(this->Run("AIAirport.GetNearestTown(2000, 0) + AIAirport.GetNoiseLevelIncrease(2000, 0)"), "65534");
}

} // namespace
