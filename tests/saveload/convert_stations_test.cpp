/**
 * Stations, waypoints, buoys and depots of old games, where a whole game wouldn't show what went wrong.
 */
#include <gtest/gtest.h>

#include "saveload/archive.h"
#include "saveload/convert.h"
#include "saveload/old_waypoints.h"
#include "station/airport.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "support/cargo_world.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

namespace {

// Builds stations, waypoints, buoys and depots the way old games stored them, calls one conversion
// and checks that objects, tiles and orders agree afterwards. MakeVehicleTo() makes a vehicle
// whose order still uses the old type and number, and WayOf() turns an order into a pair that can
// be compared. An order exists twice, in the vehicle's list and as a copy in current_order, so a
// conversion has to change both.
class OldStations : public CargoWorld {
protected:
	/** A vehicle with a single order, which it follows now. */
	template <class T>
	T *MakeVehicleTo(OrderType type, DestinationID destination)
	{
		T *v = T::Create();
		Order *order = Order::Create();
		order->type = type;
		order->dest = destination;
		v->current_order = *order;
		v->orders = OrderList::Create(order, v);
		return v;
	}
	static std::pair<int, DestinationID> WayOf(const Order &order) { return {order.GetType(), order.dest}; }
};

TEST_F(OldStations, HadTheSizeOfPlatformsInOneByte)
{
	struct Size {
		SavegameType type;
		Axis axis;
		// The length along the axis comes first, then the number of platforms. SGT_QVXD uses four
		// bits for each, so 0x52 is 5 and 2. SGT_KZO uses three, so octal 052 is 5 and 2 as well.
		// Along the other axis, width and height change places.
		uint16_t packed;
		int w;
		int h;
	};
	constexpr Size CASES[] = {
		{SGT_QVXD, AXIS_X, 0x52, 5, 2}, {SGT_QVXD, AXIS_Y, 0x52, 2, 5}, {SGT_KZO, AXIS_X, 052, 5, 2}};
	const TileIndex tile = TileXY(5, 5);
	for (const Size &size : CASES) {
		// The packed number doesn't tell the axis, so the tile must be a rail station before the
		// size is unpacked.
		MakeRailStation(tile, COMPANY_FIRST, this->station->index, size.axis, 0, RAILTYPE_RAIL);
		// The packed byte stands where the width will be, and the height is still 0.
		this->station->train_area = TileArea(tile, size.packed, 0);
		UnpackPlatformSize(this->station, {.major = 0, .type = size.type});
		EXPECT_EQ(this->station->train_area.w, size.w) << size.packed;
		EXPECT_EQ(this->station->train_area.h, size.h) << size.packed;
	}
}

TEST_F(OldStations, HadAnotherNumberForOilRigs)
{
	// A wrong type on purpose: the conversion has to go by the tile, which is an oil rig.
	this->station->airport_type = AIRPORT_COMMUTER;
	MakeOilRig(this->station->sign_tile, this->station->index, WATER_CLASS_SEA);
	SetTypeOfOilRig(this->station->sign_tile);
	EXPECT_EQ(this->station->airport_type, AIRPORT_OILRIG);
}

TEST_F(OldStations, HadWaypointsBesideThem)
{
	/* The old number of one is the new one of the other, but each order changes only once. */
	const TileIndex tile = TileXY(5, 5);
	constexpr uint8_t WAYPOINT_ALONG_Y = 0x81;
	constexpr uint8_t RESERVED = 0x10;
	// The old waypoint is a railway tile, with its axis and reservation in m5. All of this must be
	// found again in the station tile that replaces it.
	MakeTile(tile, MP_RAILWAY, COMPANY_FIRST, {.m2 = 2, .m3 = RAILTYPE_ELECTRIC, .m5 = WAYPOINT_ALONG_Y | RESERVED});
	// The first has been deleted and keeps only its name and number. The second stands on the map
	// but names town 99, which doesn't exist.
	_old_waypoints = {{.index = 1, .tile = TileXY(6, 6), .name = "Gone", .deleted = 1},
		{.index = 2, .tile = tile, .town_index = 99, .town_number = 7}};
	const Train *train = this->MakeVehicleTo<Train>(OT_GOTO_WAYPOINT, 1);
	const Train *other = this->MakeVehicleTo<Train>(OT_GOTO_WAYPOINT, 2);
	MoveWaypointsToBaseStations({.major = 100});

	const Waypoint *gone = Waypoint::Get(1);
	EXPECT_EQ(gone->custom_name, "Gone");
	EXPECT_FALSE(gone->IsInUse());
	const Waypoint *wp = Waypoint::Get(2);
	EXPECT_EQ(wp->town, this->town) << "the nearest, since its own is lost";
	EXPECT_EQ(wp->town_number, 7);
	EXPECT_EQ(wp->owner, COMPANY_FIRST);
	EXPECT_EQ(wp->facilities, FACILITY_WAYPOINT | FACILITY_TRAIN);
	ASSERT_TRUE(IsRailWaypointTile(tile));
	EXPECT_EQ(GetStationIndex(tile), wp->index);
	EXPECT_EQ(GetRailType(tile), RAILTYPE_ELECTRIC);
	EXPECT_EQ(GetRailStationAxis(tile), AXIS_Y);
	EXPECT_TRUE(HasStationReservation(tile));
	// The list and the current order are checked for both trains, so an order that was missed or
	// changed twice would show.
	for (const auto &[v, id] : {std::pair(train, gone->index), std::pair(other, wp->index)}) {
		EXPECT_EQ(WayOf(*v->orders->first), std::pair(int{OT_GOTO_WAYPOINT}, id));
		EXPECT_EQ(WayOf(v->current_order), std::pair(int{OT_GOTO_WAYPOINT}, id));
	}

	// MapSize() is one past the last tile. Such a waypoint must be refused before anything is read
	// from the map there.
	_old_waypoints = {{.index = 1, .tile = MapSize()}};
	EXPECT_THROW(MoveWaypointsToBaseStations({.major = 100}), SaveLoadError);
	// The list is global, so nothing may stay in it, whatever the exception has left there.
	_old_waypoints.clear();
}

TEST_F(OldStations, WereBuoys)
{
	constexpr uint8_t BUOY = 0x40;
	const TileIndex tile = TileXY(5, 5);
	Station *buoy = this->MakeStation(tile);
	// The number behind the first name for buoys becomes the town_number of the waypoint.
	buoy->default_name = WAYPOINT_NAME_BUOY + 2;
	buoy->arrived_vehicle_kinds = static_cast<ArrivedVehicleKinds>(BUOY);
	// The Station object is replaced by a Waypoint with the same number, so only the number may be
	// used after the conversion.
	const StationID index = buoy->index;
	MakeBuoy(tile, OWNER_NONE, index, WATER_CLASS_SEA);
	const Ship *ship = this->MakeVehicleTo<Ship>(OT_GOTO_STATION, index);
	// Its destination is a real station, so this order must stay as it is.
	const Ship *other = this->MakeVehicleTo<Ship>(OT_GOTO_STATION, this->station->index);
	MoveBuoysToWaypoints();

	const Waypoint *wp = Waypoint::GetIfValid(index);
	ASSERT_NE(wp, nullptr);
	EXPECT_EQ(wp->town_number, 2);
	EXPECT_EQ(wp->owner, OWNER_NONE);
	EXPECT_EQ(wp->facilities, FACILITY_WAYPOINT | FACILITY_DOCK);
	EXPECT_EQ(WayOf(*ship->orders->first), std::pair(int{OT_GOTO_WAYPOINT}, index));
	EXPECT_EQ(WayOf(ship->current_order), std::pair(int{OT_GOTO_WAYPOINT}, index));
	EXPECT_EQ(WayOf(other->current_order), std::pair(int{OT_GOTO_STATION}, this->station->index));
}

TEST_F(OldStations, HadDepotsThatTheirTilesDidNotKnow)
{
	const TileIndex tile = TileXY(5, 5);
	// Both tiles are made with depot number 0, and the conversion has to write the real one into
	// each.
	for (const DepotPart part : {DEPOT_PART_NORTH, DEPOT_PART_SOUTH}) {
		MakeShipDepot(tile + part, COMPANY_FIRST, 0, part, AXIS_X, WATER_CLASS_SEA);
	}
	// A depot behind the end of the map can't have a tile. It is removed, and the order that leads
	// to it becomes a dummy so that the train doesn't look for it.
	const DepotID lost = Depot::Create(MapSize())->index;
	const Depot *depot = Depot::Create(tile);
	const Train *train = this->MakeVehicleTo<Train>(OT_GOTO_DEPOT, lost);
	NumberDepotTiles();

	EXPECT_EQ(_m[tile].m2, depot->index);
	EXPECT_EQ(_m[tile + 1].m2, depot->index);
	EXPECT_EQ(depot->town, this->town->index);
	EXPECT_FALSE(Depot::IsValidID(lost));
	EXPECT_TRUE(train->orders->first->IsType(OT_DUMMY));
}

} // namespace
