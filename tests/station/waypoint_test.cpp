/*
 * Tests where waypoints can be built, how they are numbered, and what remains when they go. The
 * fixture lays three parallel tracks, and its helper turns a build command into an error text or
 * 0. Tests that ask for a waypoint by index, such as Get(0), rely on the order of building.
 */
#include "station/waypoint.h"

#include "catalogue/texts/error.h"
#include "map/water_map.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "support/industry_world.h"
#include "vehicle/order.h"
#include "vehicle/ship/ship.h"

namespace {

class Waypoints : public IndustryWorld {
protected:
	void SetUp() override
	{
		IndustryWorld::SetUp();
		this->company->rail_types = 1 << RAILTYPE_RAIL;
		// The tracks run from x = 10 to x = 40 in the rows 20, 21 and 22, so a waypoint four rows
		// high finds no track in its last one.
		for (int y = 0; y < 3; y++) {
			const TileIndex start = this->tile + TileDiffXY(0, y);
			Do(CMD_BUILD_RAILROAD_TRACK, start, TrackLine{start + 30, TRACK_X});
		}
	}

	/** Builds a row across tracks along x; returns why not, or 0. */
	static StringID Build(TileIndex tile, uint8_t tracks = 1, StationToJoin join = {})
	{
		const WaypointToBuild waypoint = {.height = tracks, .join = join};
		const CommandCost cost = Do(CMD_BUILD_RAIL_WAYPOINT, tile, waypoint);
		return cost.Succeeded() ? 0 : cost.GetErrorMessage();
	}

	const TileIndex tile = TileXY(10, 20);
};

TEST_F(Waypoints, LieOnSingleStraightTracks)
{
	Do(CMD_BUILD_SINGLE_RAIL, tile + 1, TrackPiece{TRACK_Y});
	Do(CMD_BUILD_SINGLE_SIGNAL, tile + 2, SignalToBuild{});
	EXPECT_EQ(Build(tile + 1), TXT_ERROR_NO_SUITABLE_TRACK);
	EXPECT_EQ(Build(tile + 2), TXT_ERROR_NO_SUITABLE_TRACK);
	EXPECT_EQ(Build(tile + 4, 4), TXT_ERROR_NO_SUITABLE_TRACK);

	// Just the first of three rows is reserved; the waypoint takes that over and doesn't spread
	// it.
	SetTrackReservation(tile + 4, TRACK_BIT_X);
	EXPECT_EQ(Build(tile + 4, 3), 0);
	EXPECT_TRUE(HasStationReservation(tile + 4));
	EXPECT_FALSE(HasStationReservation(tile + 4 + TileDiffXY(0, 1)));

	// With keep_rail the track is left behind, while the area shrinks from 3 tiles to 2.
	EXPECT_TRUE(Do(CMD_REMOVE_FROM_RAIL_WAYPOINT, tile + 4, PlatformsToRemove{.keep_rail = true}).Succeeded());
	EXPECT_TRUE(IsPlainRailTile(tile + 4));
	EXPECT_EQ(Waypoint::Get(0)->train_area.h, 2);
}

TEST_F(Waypoints, AreNumberedWithinTheirTown)
{
	const StationToJoin alone = {.station = NEW_STATION};
	for (int i = 0; i < 4; i++) EXPECT_EQ(Build(tile + 3 * i, 1, alone), 0);
	for (int i = 0; i < 4; i++) EXPECT_EQ(Waypoint::Get(i)->town_number, i);

	EXPECT_EQ(Build(tile + 1, 1, {.adjacent = true}), 0); // a new one beside the first
	EXPECT_EQ(Waypoint::GetByTile(tile + 1)->town_number, 4);
	// This frees number 2, but the tile at 3 * 2 = 6 would still refer to the waypoint, so plain
	// rail is put there. The next one takes the free 2, not 5.
	Waypoint::Get(2)->Destroy();
	MakeRailNormal(tile + 6, this->company->index, TRACK_BIT_X, RAILTYPE_RAIL);
	EXPECT_EQ(Build(tile + 20), 0);
	EXPECT_EQ(Waypoint::GetByTile(tile + 20)->town_number, 2);

	// Without tiles the waypoint is out of use but still in the pool, where one built nearby can
	// take over its index 0.
	Do(CMD_LANDSCAPE_CLEAR, tile);
	EXPECT_FALSE(Waypoint::Get(0)->IsInUse());
	Do(CMD_BUILD_SINGLE_RAIL, tile, TrackPiece{TRACK_X});
	EXPECT_EQ(Build(tile + TileDiffXY(0, 2)), 0);
	EXPECT_EQ(GetStationIndex(tile + TileDiffXY(0, 2)), 0) << "a forgotten one is used again";
}

/** Also where stations must be uniform, no waypoint loses its tiles to another one. */
TEST_F(Waypoints, KeepTheirTilesFromOthers)
{
	EXPECT_EQ(Build(tile), 0);
	for (const bool nonuniform : {true, false}) {
		_settings_game.station.nonuniform_stations = nonuniform;
		// The answer doesn't matter: with either setting the tile keeps its waypoint and no second
		// one appears.
		Build(tile, 1, {.station = NEW_STATION, .adjacent = true});
		EXPECT_EQ(GetStationIndex(tile), 0);
	}
	EXPECT_EQ(Waypoint::GetNumItems(), 1u);
}

TEST_F(Waypoints, OnWaterLeaveItAsItWas)
{
	const TileIndex canal = TileXY(5, 5);
	MakeCanal(canal, this->company->index, 0);
	EXPECT_TRUE(Do(CMD_BUILD_BUOY, canal).Succeeded());
	ASSERT_TRUE(IsBuoyTile(canal));

	// Ship, order and list are joined by hand; through first_shared the order has a vehicle that
	// follows it.
	Ship *ship = Ship::Create();
	Order *order = Order::Create();
	order->type = OT_GOTO_WAYPOINT;
	order->dest = GetStationIndex(canal);
	OrderList *orders = OrderList::Create();
	orders->first = order;
	orders->first_shared = ship;
	EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, canal).GetErrorMessage(), TXT_ERROR_BUOY_IN_USE);

	// Once no order leads here the buoy can go, and the canal comes back with its class and owner.
	order->dest = INVALID_STATION;
	EXPECT_TRUE(Do(CMD_LANDSCAPE_CLEAR, canal).Succeeded());
	EXPECT_TRUE(IsWaterTile(canal) && GetWaterClass(canal) == WATER_CLASS_CANAL);
	EXPECT_EQ(GetTileOwner(canal), this->company->index);
}

} // namespace
