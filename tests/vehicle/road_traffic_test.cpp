/** Many road vehicles on one road: they queue, overtake, follow each other and crash. */
#include <algorithm>
#include <cstdlib>

#include "catalogue/sprites.h"
#include "road/road_map.h"
#include "station/stop_recount.h"
#include "support/road_world.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_move.h"

namespace {

// Watches road vehicles get in each other's way on one straight street. The tests first build the
// street with its stops and depots, then buy and start vehicles, and let ticks pass with Run while
// they compare positions, orders and states. MakeLonger adds parts to a vehicle for the test of
// long ones. Two fixtures derive from this one to repeat their test for both kinds of stop and for
// road and tram tracks.
class RoadTraffic : public RoadWorld {
protected:
	/** Hangs parts on a vehicle in its depot, as add-ons do. */
	static void MakeLonger(RoadVehicle *front, int parts)
	{
		// The front must still be in its depot, because each part starts at the same spot with the
		// state RVS_IN_DEPOT.
		for (; parts > 0; parts--) {
			RoadVehicle *part = RoadVehicle::Create();
			part->subtype = RVST_ARTICULATED_PART;
			part->engine = front->engine;
			part->owner = front->owner;
			part->tile = front->tile;
			part->x_pos = front->x_pos;
			part->y_pos = front->y_pos;
			part->direction = front->direction;
			// Only the front keeps the stopped flag; the other bits are shared.
			part->status = front->status & ~VS_STOPPED;
			part->drive_state = RVS_IN_DEPOT;
			part->road_type = front->road_type;
			part->compatible_road_types = front->compatible_road_types;
			// Last() is asked anew each time, so parts queue up behind each other: 3 parts make a
			// chain of 4.
			front->Last()->SetNext(part);
			part->image = front->image;
			VehicleMove(part, false);
		}
		// Once the chain is complete, since what the front caches depends on all its parts.
		RoadVehUpdateCache(front);
	}
};

TEST_F(RoadTraffic, FastBusesOvertakeSlowOnes)
{
	BuildStreet(5, 55);
	const StationID end = BuildStop(50);
	const TileIndex depot = BuildDepot(8);
	const RoadVehicle *slow = Buy(OLD_BUS, depot, {end});
	const RoadVehicle *fast = Buy(FAST_BUS, depot, {end});
	// The slow bus gets a head start of 150 ticks, so that there is something to overtake.
	Start(slow);
	Run(150);
	Start(fast);
	Run(300);
	ASSERT_GT(slow->x_pos, fast->x_pos);
	ASSERT_EQ(slow->y_pos, fast->y_pos);

	bool was_on_other_lane = false;
	// Both drive towards higher x. The second condition ends the loop two tiles before the stop at
	// 50, even if nobody has overtaken.
	while (fast->x_pos <= slow->x_pos && slow->x_pos < 48 * TILE_SIZE) {
		Run(1);
		// Remembered across ticks, because the fast bus is back in its lane by the end.
		was_on_other_lane |= fast->overtaking != 0 && fast->y_pos != slow->y_pos;
	}
	EXPECT_TRUE(was_on_other_lane);
	EXPECT_GT(fast->x_pos, slow->x_pos);
	Run(300);
	EXPECT_EQ(fast->overtaking, 0);
}

TEST_F(RoadTraffic, TrainsDestroyWhatStandsOnCrossings)
{
	BuildStreet(5, 55);
	const TileIndex crossing = TileXY(30, STREET);
	MakeRoadCrossing(crossing, this->company->index, OWNER_NONE, this->company->index, AXIS_X, RAILTYPE_RAIL,
		ROADTYPES_ROAD, this->town->index);
	// A lone wagon that doesn't move is enough to hit; no track leads up to the crossing.
	Train *wagon = Train::Create();
	wagon->subtype = TS_WAGON;
	wagon->status = VS_HIDDEN;
	wagon->image = SPR_QUERY;
	wagon->tile = crossing;
	wagon->x_pos = 30 * TILE_SIZE + TILE_SIZE / 2;
	wagon->y_pos = STREET * TILE_SIZE + TILE_SIZE / 2;
	wagon->z_pos = TILE_HEIGHT;
	// After the coordinates are set, since this puts the wagon where they say.
	VehicleMove(wagon, false);

	const RoadVehicle *bus = Buy(OLD_BUS, BuildDepot(26));
	// Kept apart, because the bus itself is gone at the end and may not be read then.
	const VehicleID index = bus->index;
	Start(bus);
	for (int tick = 0; tick < YEAR && !bus->IsCrashed(); tick++) Run(1);
	ASSERT_TRUE(bus->IsCrashed());
	EXPECT_EQ(bus->tile, crossing);
	// The wreck has to last at least 2100 ticks and be gone after 2300.
	Run(2100);
	EXPECT_TRUE(RoadVehicle::IsValidID(index));
	Run(200);
	EXPECT_FALSE(RoadVehicle::IsValidID(index));
}

class BusyStops : public RoadTraffic, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(, BusyStops, testing::Bool());

/** Five buses and two places: each must come in as often as the others, more or less. */
TEST_P(BusyStops, ServeEverybodyInTurn)
{
	const bool drive_through = GetParam();
	BuildStreet(5, 55);
	this->BuildHouses(18, 22);
	const StationID busy = BuildStop(20, {.drive_through = drive_through});
	// A drive-through stop gets a second tile that joins the same station.
	if (drive_through) BuildStop(21, {.drive_through = true, .join = {.station = busy}});
	const StationID other = BuildStop(32, {.drive_through = true});
	const TileIndex depot = BuildDepot(26);

	struct Visitor {
		RoadVehicle *bus;
		int visits = 0;
		bool is_inside = false;
	};
	Visitor visitors[5];
	for (Visitor &v : visitors) {
		v.bus = Buy(OLD_BUS, depot, {busy, other});
		Start(v.bus);
	}
	for (int tick = 0; tick < YEAR; tick++) {
		Run(1);
		for (Visitor &v : visitors) {
			// A visit counts on the tick when loading begins. Loading for 50 ticks in a row adds
			// 1, as is_inside was already true on the other 49.
			const bool is_inside = v.bus->current_order.IsType(OT_LOADING) && v.bus->last_station == busy;
			v.visits += is_inside && !v.is_inside;
			v.is_inside = is_inside;
		}
		if (tick % 100 == 0) ExpectStopsAndNoiseToBeCounted();
	}
	const auto [least, most] = std::minmax(
		{visitors[0].visits, visitors[1].visits, visitors[2].visits, visitors[3].visits, visitors[4].visits});
	EXPECT_GE(least, 5);
	// If the unluckiest bus came 5 times, no other may have come more than 7 times.
	EXPECT_LE(most, least + 2);
}

/** What stops and tracks a long vehicle needs. */
class LongVehicles : public RoadTraffic, public testing::WithParamInterface<RoadType> {};
INSTANTIATE_TEST_SUITE_P(, LongVehicles, testing::Values(ROADTYPE_ROAD, ROADTYPE_TRAM));

TEST_P(LongVehicles, StayTogether)
{
	const RoadType type = GetParam();
	// Names the model that is to run on tram tracks; for roads there is none.
	SetUpEngines(type == ROADTYPE_TRAM ? OLD_BUS : INVALID_ENGINE);
	BuildStreet(5, 55, type);
	const RoadStopToBuild stop = {.drive_through = true, .road_types = RoadTypeToRoadTypes(type)};
	const StationID west = BuildStop(10, stop);
	const StationID east = BuildStop(48, stop);
	RoadVehicle *front = Buy(OLD_BUS, BuildDepot(30, type), {west, east});
	MakeLonger(front, 3);
	Start(front);

	int ticks_in_stations[] = {0, 0};
	for (int tick = 0; tick < YEAR; tick++) {
		Run(1);
		ASSERT_FALSE(front->IsStopped()) << "at " << front->x_pos << ", " << front->y_pos << " tick " << tick;
		for (const RoadVehicle *part = front->Next(); part != nullptr; part = part->Next()) {
			const RoadVehicle *ahead = part->Previous();
			// Parts leave a depot one after another, so distances mean nothing until both are out.
			if (part->IsInDepot() || ahead->IsInDepot()) continue;
			// The sum of both axes also covers corners: 6 along x and 6 along y make 12, which
			// still holds together.
			ASSERT_LE(std::abs(part->x_pos - ahead->x_pos) + std::abs(part->y_pos - ahead->y_pos), 14)
				<< "tick " << tick;
		}
		// The comparison serves as index: 0 for west, 1 for east.
		if (front->current_order.IsType(OT_LOADING)) ticks_in_stations[front->last_station == east]++;
	}
	EXPECT_GT(ticks_in_stations[0], 0);
	EXPECT_GT(ticks_in_stations[1], 0);
}

} // namespace
