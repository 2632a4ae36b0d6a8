/*
 * Builds, fills and removes road stops by command and checks the tiles, the prices and the queues
 * that result. The fixture adds a rival company and helpers, which place drive-through stops in
 * one common station and set vehicles down without buying them. The first tests cover the roads
 * and trams under a stop and the wishes that are refused. The later ones call the stops' own
 * methods to see how vehicles enter, leave and choose them. Vehicles are set down before they
 * enter a stop, since the queues count their lengths.
 */
#include "station/roadstop.h"

#include "catalogue/texts/error.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "station/station_map.h"
#include "support/industry_world.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_position.h"

namespace {

class RoadStops : public IndustryWorld {
protected:
	void SetUp() override
	{
		IndustryWorld::SetUp();
		this->rival = DoStartupNewCompany(false);
		// This has to follow the founding of the rival, so that the loop reaches it as well.
		for (Company *c : Company::Iterate()) c->road_types = ROADTYPES_ALL;
	}

	static CommandCost Build(TileIndex tile, const RoadStopToBuild &stop)
	{
		return DoCommand(tile, stop, DCF_EXECUTE | DCF_NO_STRUCTURES, CMD_BUILD_ROAD_STOP);
	}
	/** On a road along x; all belong to one station. */
	static CommandCost BuildDriveThrough(TileIndex tile, RoadStopType type = ROADSTOP_BUS)
	{
		// The first stop founds a station, which gets index 0 in the empty pool, and later stops
		// join it by that index. A test that needs separate stations must call Build instead.
		const StationID station = Station::IsValidID(0) ? 0 : INVALID_STATION;
		return Build(tile, {.type = type, .drive_through = true, .join = {.station = station}});
	}
	static CommandCost Remove(TileIndex tile, RoadStopType type = ROADSTOP_BUS, DoCommandFlag flags = DCF_NONE)
	{
		return DoCommand(tile, RoadStopToRemove{type}, flags | DCF_EXECUTE, CMD_REMOVE_ROAD_STOP);
	}
	static const RoadStop *StopAt(TileIndex tile) { return RoadStop::GetByTile(tile, GetRoadStopType(tile)); }

	// The vehicle is set up by hand with only the fields that these tests need. Its length is what
	// a drive-through queue counts as occupied, and the position hash is how others find it on its
	// tile.
	static RoadVehicle *PutVehicle(TileIndex tile, Direction direction, uint16_t length)
	{
		RoadVehicle *rv = RoadVehicle::Create();
		rv->tile = tile;
		rv->direction = direction;
		rv->consist_length = length;
		rv->compatible_road_types = ROADTYPES_ROAD;
		UpdateVehiclePosHash(rv, 0, 0);
		return rv;
	}

	Company *rival = nullptr;
};

TEST_F(RoadStops, StandOnRoadsThatStayWithTheirOwners)
{
	const Owner own = this->company->index;
	const Owner other = this->rival->index;
	// One road before the stop is built, and what is expected of it afterwards. When refusal isn't
	// 0, types_after and new_pieces are not looked at.
	struct Case {
		RoadBits road, tram;
		Owner road_owner, tram_owner;
		RoadTypes types_after; ///< ROADTYPES_NONE when refused
		unsigned new_pieces;
		StringID refusal = 0;
		bool on_town_road = true, on_competitor_road = true;
	};
	// new_pieces counts the road pieces that the stop still lacks. Bare ground needs 2, a road
	// with only ROAD_NE needs 1, and a full ROAD_X needs none. A tile with nothing but tram track
	// needs 2 as well, because the stop adds a road beside the track.
	const Case cases[] = {
		{ROAD_NONE, ROAD_NONE, own, own, ROADTYPES_ROAD, 2},
		{ROAD_X, ROAD_X, OWNER_TOWN, other, ROADTYPES_ALL, 0},
		{ROAD_X, ROAD_NONE, OWNER_TOWN, own, ROADTYPES_ROAD, 0, 0, true, false},
		{ROAD_NE, ROAD_NONE, OWNER_NONE, own, ROADTYPES_ROAD, 1, 0, false, false},
		{ROAD_NONE, ROAD_X, own, OWNER_NONE, ROADTYPES_ALL, 2},
		{ROAD_X, ROAD_NONE, OWNER_TOWN, own, ROADTYPES_NONE, 0, TXT_ERROR_STOP_ON_TOWN_ROAD, false},
		{ROAD_X, ROAD_NONE, other, own, ROADTYPES_NONE, 0, TXT_ERROR_OWNED_BY, true, false},
		{ROAD_X, ROAD_X, OWNER_TOWN, other, ROADTYPES_NONE, 0, TXT_ERROR_OWNED_BY, true, false},
		{ROAD_X | ROAD_SE, ROAD_NONE, own, own, ROADTYPES_NONE, 0, TXT_ERROR_STOP_WRONG_DIRECTION},
	};
	TileIndex tile = TileXY(10, 10);
	for (const Case &c : cases) {
		// Each case moves three rows on, from y = 13, so it starts on fresh ground and its stop
		// isn't next to an earlier one.
		tile += TileXY(0, 3);
		SCOPED_TRACE(&c - cases);
		const RoadTypes before = (c.road != ROAD_NONE ? ROADTYPES_ROAD : ROADTYPES_NONE) |
								 (c.tram != ROAD_NONE ? ROADTYPES_TRAM : ROADTYPES_NONE);
		if (before != ROADTYPES_NONE) {
			// The road is made without pieces first, because this call takes one set of pieces for
			// both types, while the cases give road and tram different ones.
			MakeRoadNormal(tile, ROAD_NONE, before, this->town->index, c.road_owner, c.tram_owner);
			SetRoadBits(tile, c.road, ROADTYPE_ROAD);
			SetRoadBits(tile, c.tram, ROADTYPE_TRAM);
		}
		// Both settings are written for each case, since the case before may have switched them
		// off.
		_settings_game.construction.road_stop_on_town_road = c.on_town_road;
		_settings_game.construction.road_stop_on_competitor_road = c.on_competitor_road;

		const CommandCost cost = BuildDriveThrough(tile);
		EXPECT_EQ(cost.Succeeded(), c.refusal == 0);
		if (c.refusal != 0) {
			EXPECT_EQ(cost.GetErrorMessage(), c.refusal);
			// Nothing was built, so there is no stop to remove and no price to compare.
			continue;
		}
		// Only a tile without road or tram still has grass to clear, so the first case alone pays
		// for it.
		const Money clearing = _price[BPR_GRASS_CLEAR] * (before == ROADTYPES_NONE ? 1 : 0);
		EXPECT_EQ(cost.GetCost(), _price[BPR_BUS_STOP_BUILD] + _price[BPR_ROAD_BUILD] * c.new_pieces + clearing);

		EXPECT_TRUE(Remove(tile).Succeeded());
		ASSERT_TRUE(IsNormalRoadTile(tile));
		EXPECT_EQ(GetRoadTypes(tile), c.types_after);
		// The road left behind is whole along x even where it began with a single piece, as in the
		// case with ROAD_NE.
		EXPECT_EQ(GetAllRoadBits(tile), ROAD_X);
		EXPECT_EQ(GetRoadOwner(tile, ROADTYPE_ROAD), c.road_owner);
		EXPECT_EQ(GetRoadOwner(tile, ROADTYPE_TRAM), c.tram_owner);
		// This holds for the first case too, where no road was there before to name a town.
		EXPECT_EQ(GetTownIndex(tile), this->town->index);
	}
}

TEST_F(RoadStops, TakeTramsToo)
{
	const TileIndex tile = TileXY(20, 20);
	this->company->road_types = ROADTYPES_ALL;
	ASSERT_TRUE(BuildDriveThrough(tile).Succeeded());
	const RoadToBuild tram{.pieces = ROAD_NE, .type = ROADTYPE_TRAM};
	// One piece is asked for and two are paid, as a road type always crosses the whole tile of a
	// drive-through stop.
	EXPECT_EQ(Do(CMD_BUILD_ROAD, tile, tram).GetCost(), _price[BPR_ROAD_BUILD] * 2) << "all of it or nothing";
	EXPECT_EQ(GetRoadTypes(tile), ROADTYPES_ALL);

	// The line starts and ends on the same tile, and ends_in_far_half makes it cover both halves.
	// That is why two pieces are paid for below.
	const auto remove = [tile](RoadType rt) {
		const RoadLine line = {.end = tile, .axis = AXIS_X, .type = rt, .ends_in_far_half = true};
		return DoCommand(tile, line, DCF_EXECUTE | DCF_NO_STRUCTURES, CMD_REMOVE_LONG_ROAD);
	};
	EXPECT_EQ(remove(ROADTYPE_ROAD).GetCost(), _price[BPR_ROAD_CLEAR] * 2);
	EXPECT_EQ(GetRoadTypes(tile), ROADTYPES_TRAM);
	// The road could go because the tram track remained under the stop. The last type can't go
	// while the stop stands.
	EXPECT_EQ(remove(ROADTYPE_TRAM).GetErrorMessage(), TXT_ERROR_REMOVE_PASSENGER_TRAM_STOP_FIRST);
}

TEST_F(RoadStops, RefuseWhatCannotBe)
{
	const RoadStopToBuild cases[] = {
		{.road_types = ROADTYPES_ALL},
		{.road_types = ROADTYPES_NONE},
		{.road_types = ROADTYPES_TRAM}, // trams can't turn in a bay
		{.direction = INVALID_DIAGDIR},
		{.drive_through = true, .direction = DIAGDIR_SW},
	};
	for (const RoadStopToBuild &stop : cases) EXPECT_TRUE(Build(TileXY(20, 20), stop).Failed());
	// A valid stop succeeds on the same tile, which shows that the refusals above came from the
	// wishes and not from the place.
	EXPECT_TRUE(Build(TileXY(20, 20), {.type = ROADSTOP_TRUCK}).Succeeded());
	EXPECT_TRUE(Remove(TileXY(20, 20), ROADSTOP_BUS).Failed());
}

TEST_F(RoadStops, InLineShareTheirQueues)
{
	// Checks that the stops from base onwards form one line. Only the first carries ROADSTOP_BASE,
	// all point to the same entry objects, and the length is that of all their tiles together.
	const auto expect_line = [](TileIndex base, int stops) {
		for (int i = 0; i < stops; i++) {
			const RoadStop *stop = StopAt(base + i);
			EXPECT_EQ((stop->status & ROADSTOP_BASE) != 0, i == 0);
			EXPECT_EQ(stop->east_entry, StopAt(base)->east_entry);
			EXPECT_EQ(stop->west_entry->length, stops * TILE_SIZE);
			stop->west_entry->CheckIntegrity(StopAt(base));
		}
	};
	// The orders cover the ways in which a line can grow: at its far end, at its front, where the
	// base has to move to the new stop, and in a gap, where the third stop joins two lines into
	// one.
	const TileIndex orders[][3] = {{0, 1, 2}, {2, 1, 0}, {0, 2, 1}, {1, 2, 0}};
	for (const auto &order : orders) {
		const TileIndex first = TileXY(0, 20); // at the border of the map
		for (TileIndex place : order) ASSERT_TRUE(BuildDriveThrough(first + place).Succeeded());
		expect_line(first, 3);

		// A vehicle bound for the south-west is counted in the west entry, with its length of 12,
		// while the east entry stays empty.
		RoadVehicle *rv = PutVehicle(first + 2, DIR_SW, 12);
		EXPECT_TRUE(RoadStop::GetByTile(first + 2, ROADSTOP_BUS)->Enter(rv));
		EXPECT_EQ(StopAt(first)->west_entry->occupied, 12);
		EXPECT_EQ(StopAt(first)->east_entry->occupied, 0);

		// Without its middle the line falls into two, each with entries of its own. The vehicle's
		// length must go to the part where it stands, hence 0 for the first and 12 for the other.
		EXPECT_TRUE(Remove(first + 1).Succeeded());
		expect_line(first, 1);
		expect_line(first + 2, 1);
		EXPECT_EQ(StopAt(first)->west_entry->occupied, 0);
		EXPECT_EQ(StopAt(first + 2)->west_entry->occupied, 12);

		EXPECT_TRUE(Remove(first + 2).Failed()) << "a bus is there";
		// The vehicle has to go before its stop can, and the next order needs the tiles empty
		// again.
		rv->Destroy();
		for (TileIndex place : {0, 2}) EXPECT_TRUE(Remove(first + place).Succeeded());
	}
	EXPECT_EQ(RoadStop::GetNumItems(), 0u);
}

/** A rival's bus is in the line of a company that ends. */
TEST_F(RoadStops, VanishUnderVehicles)
{
	const TileIndex first = TileXY(20, 20);
	for (TileIndex tile : {first, first + 1}) ASSERT_TRUE(BuildDriveThrough(tile).Succeeded());
	RoadVehicle *rv = PutVehicle(first, DIR_SW, 8);
	rv->drive_state = TRACKDIR_X_SW;
	EXPECT_TRUE(RoadStop::GetByTile(first, ROADSTOP_BUS)->Enter(rv));

	// With DCF_NO_PAYMENT the stop goes although a vehicle is in it, which the test above sees
	// refused without that flag. The vehicle keeps its direction of travel, and its 8 units leave
	// the queue of the stop that remains.
	EXPECT_TRUE(Remove(first, ROADSTOP_BUS, DCF_NO_PAYMENT).Succeeded());
	EXPECT_EQ(rv->drive_state, TRACKDIR_X_SW);
	EXPECT_EQ(StopAt(first + 1)->west_entry->occupied, 0);
}

TEST_F(RoadStops, HaveTwoBaysAndOneEntrance)
{
	const TileIndex tile = TileXY(20, 20);
	ASSERT_TRUE(Build(tile, {.direction = DIAGDIR_SW}).Succeeded());
	RoadStop *stop = RoadStop::GetByTile(tile, ROADSTOP_BUS);
	RoadVehicle *vehicles[3];
	for (RoadVehicle *&rv : vehicles) rv = PutVehicle(tile, DIR_NE, 8);

	EXPECT_TRUE(stop->Enter(vehicles[0]));
	EXPECT_FALSE(stop->Enter(vehicles[1])) << "the entrance is busy";
	// Entering marks the entrance as busy. The test clears the mark by hand, in place of a vehicle
	// that has driven on into its bay.
	stop->status &= ~ROADSTOP_ENTRANCE_BUSY;
	EXPECT_TRUE(stop->Enter(vehicles[1]));
	EXPECT_EQ(vehicles[0]->drive_state, RVS_IN_ROAD_STOP);
	EXPECT_EQ(vehicles[1]->drive_state, RVS_IN_ROAD_STOP | RVS_SECOND_BAY);
	stop->status &= ~ROADSTOP_ENTRANCE_BUSY;
	EXPECT_FALSE(stop->Enter(vehicles[2])) << "both bays are taken";
	// The entrance is already free here, so only the bays matter. The third vehicle gets the first
	// bay, the one just left, and its state therefore lacks RVS_SECOND_BAY.
	stop->Leave(vehicles[0]);
	EXPECT_TRUE(stop->Enter(vehicles[2]));
	EXPECT_EQ(vehicles[2]->drive_state, RVS_IN_ROAD_STOP);
}

TEST_F(RoadStops, SuitSomeVehicles)
{
	ASSERT_TRUE(Build(TileXY(20, 20), {.type = ROADSTOP_TRUCK}).Succeeded());
	ASSERT_TRUE(BuildDriveThrough(TileXY(20, 21), ROADSTOP_TRUCK).Succeeded());
	const RoadStop *bay = StopAt(TileXY(20, 20));
	const RoadStop *drive_through = StopAt(TileXY(20, 21));
	// Both stops are in one station, since the second joined index 0, so they are linked in the
	// order in which they were built.
	EXPECT_EQ(bay->next, drive_through);

	RoadVehicle *rv = PutVehicle(TileXY(40, 40), DIR_NE, 8);
	EXPECT_TRUE(bay->SuitsVehicle(rv));
	RoadVehicle *part = PutVehicle(TileXY(40, 40), DIR_NE, 8);
	// One articulated part behind the front is enough to rule out the bay, so the search has to go
	// on to the drive-through stop.
	part->subtype = RVST_ARTICULATED_PART;
	rv->SetNext(part);
	EXPECT_FALSE(bay->SuitsVehicle(rv));
	EXPECT_EQ(bay->GetNextRoadStop(rv), drive_through);
	// Neither stop has tram track, so for a tram the search runs to the end of the list and finds
	// nothing.
	rv->compatible_road_types = ROADTYPES_TRAM;
	EXPECT_EQ(bay->GetNextRoadStop(rv), nullptr);
}

} // namespace
