/** Buses, lorries and trams on their roads. */
#include "vehicle/road/roadveh.h"

#include "catalogue/texts/error.h"
#include "road/road_cmd.h"
#include "station/roadstop_cmd.h"
#include "support/road_world.h"
#include "vehicle/vehicle_cmd.h"

namespace {

// Sends single road vehicles to work and checks what they earn, where they turn and which commands
// they refuse. The first three tests build a street with two stops and a depot between them, buy a
// vehicle with orders for both stops and hand it to ExpectAGoodYear. The other two drive a tram
// against the end of its track and lead one bus from purchase to sale. Engines have to be set up
// before the purchase where a model is to be a tram.
class RoadVehicles : public RoadWorld {
protected:
	/** What a vehicle has earned since it was bought, in whole money. */
	static Money GetProfit(const Vehicle *v) { return (v->profit_this_year + v->profit_last_year) >> 8; }

	/** Lets it run for a year; then it must have earned something, and been serviced. */
	static void ExpectAGoodYear(const RoadVehicle *v)
	{
		// Callers pass on what Buy returns unchecked, so a failed purchase ends here.
		ASSERT_NE(v, nullptr);
		const Date bought = _date;
		Start(v);
		Run(YEAR);
		// The run can pass the turn of the year, so GetProfit adds both years. It also drops 8
		// bits of fractions: a stored 256,256 is 1001, the least that will do.
		EXPECT_GT(GetProfit(v), 1000);
		// More than 100 days after the purchase, so that the date from the purchase itself doesn't
		// count.
		EXPECT_GT(v->last_service_date, bought + 100);
	}
};

TEST_F(RoadVehicles, CarryPassengers)
{
	_settings_game.difficulty.vehicle_breakdowns = 1;
	BuildStreet(5, 55);
	this->BuildHouses(8, 12);
	this->BuildHouses(46, 50);
	const StationID west = BuildStop(10);
	// NEW_STATION asks for a station of its own.
	const StationID east = BuildStop(48, {.join = {.station = NEW_STATION}});
	ExpectAGoodYear(Buy(OLD_BUS, BuildDepot(30), {west, east}));
}

TEST_F(RoadVehicles, CarryCoal)
{
	_settings_game.difficulty.vehicle_breakdowns = 2;
	BuildStreet(5, 55);
	// Both industries lie beside the street close to the later stops; without them there would be
	// no coal to load or nobody to take it.
	ASSERT_NE(Found(COAL_MINE, TileXY(8, STREET + 3)), nullptr);
	ASSERT_NE(Found(POWER_STATION, TileXY(46, STREET + 3)), nullptr);
	const StationID mine = BuildStop(10, {.type = ROADSTOP_TRUCK});
	const StationID works = BuildStop(48, {.type = ROADSTOP_TRUCK, .drive_through = true});
	ExpectAGoodYear(Buy(COAL_LORRY, BuildDepot(30), {mine, works}));
}

TEST_F(RoadVehicles, RunOnTramTracksAndTurnAtTheirEnds)
{
	_settings_game.difficulty.vehicle_breakdowns = 1;
	// Makes this model a tram, so it needs tram tracks, a tram depot and stops for trams.
	SetUpEngines(OLD_BUS);
	BuildStreet(5, 55, ROADTYPE_TRAM);
	this->BuildHouses(8, 12);
	this->BuildHouses(46, 50);
	const RoadStopToBuild stop = {.drive_through = true, .road_types = ROADTYPES_TRAM};
	const StationID west = BuildStop(10, stop);
	const StationID east = BuildStop(48, stop);
	ExpectAGoodYear(Buy(OLD_BUS, BuildDepot(30, ROADTYPE_TRAM), {west, east}));
}

/** At a track that ends at the edge of its tile a tram waits for more, unless a house is in the way. */
TEST_F(RoadVehicles, TurnTramsInFrontOfHouses)
{
	constexpr unsigned END = 20;
	SetUpEngines(OLD_BUS);
	BuildStreet(5, END, ROADTYPE_TRAM);
	// The half towards higher x, so the track reaches the far edge of the last tile.
	const RoadToBuild other_half = {.pieces = ROAD_SW, .type = ROADTYPE_TRAM};
	ASSERT_TRUE(Do(CMD_BUILD_ROAD, TileXY(END, STREET), other_half).Succeeded());
	const RoadVehicle *tram = Buy(OLD_BUS, BuildDepot(10, ROADTYPE_TRAM));
	Start(tram);
	Run(3000);
	EXPECT_EQ(TileX(tram->tile), END);
	EXPECT_LE(tram->speed, 1);

	// Placed straight into the map, on the tile that the tram faces. Now it has to turn back to
	// lower x, which is DIR_NE.
	MakeHouseTile(TileXY(END + 1, STREET), this->town->index, 0, TOWN_HOUSE_COMPLETED, 0, 0, 0);
	Run(200);
	EXPECT_LT(TileX(tram->tile), END);
	EXPECT_EQ(tram->direction, DIR_NE);
}

TEST_F(RoadVehicles, ObeyOnlyWhenTheyCan)
{
	// FAST_BUS becomes the tram, so each of the two models has one depot that is wrong for it.
	SetUpEngines(FAST_BUS);
	BuildStreet(5, 55);
	BuildStreet(5, 55, ROADTYPE_TRAM);
	const TileIndex depot = BuildDepot(30);
	const TileIndex tram_depot = BuildDepot(32, ROADTYPE_TRAM);
	// Success becomes 0, which differs from the messages expected below.
	const auto error_of = [](const CommandCost &cost) { return cost.Failed() ? cost.GetErrorMessage() : 0; };
	const auto build = [&](EngineID engine, TileIndex tile) {
		// Asked with Test, so that nothing is bought yet.
		return error_of(Test(CMD_BUILD_ROAD_VEH, tile, VehicleToBuild{engine}));
	};
	EXPECT_EQ(build(OLD_BUS, tram_depot), TXT_ERROR_WRONG_DEPOT_TYPE);
	EXPECT_EQ(build(FAST_BUS, depot), TXT_ERROR_WRONG_DEPOT_TYPE);
	EXPECT_EQ(build(0, depot), TXT_ERROR_ROADVEH_NOT_AVAILABLE);
	_settings_game.vehicle.max_roadveh = 0;
	EXPECT_EQ(build(OLD_BUS, depot), TXT_ERROR_TOO_MANY_VEHICLES);
	// Room for exactly one: the purchase below succeeds and the next is refused.
	_settings_game.vehicle.max_roadveh = 1;

	const Money money = this->company->money;
	RoadVehicle *bus = Buy(OLD_BUS, depot);
	const Money price = money - this->company->money;
	EXPECT_GT(price, 0);
	EXPECT_EQ(build(OLD_BUS, depot), TXT_ERROR_TOO_MANY_VEHICLES);
	const auto sell = [bus] { return Do(CMD_SELL_ROAD_VEH, 0, VehicleToSell{bus->index}); };
	const auto turn = [bus] { return Do(CMD_TURN_ROAD_VEH, 0, OneVehicle{bus->index}); };
	EXPECT_TRUE(turn().Failed());

	Start(bus);
	Run(150);
	EXPECT_EQ(error_of(sell()), TXT_ERROR_ROADVEH_NOT_IN_DEPOT);
	const Direction before = bus->direction;
	EXPECT_TRUE(turn().Succeeded());
	// Turning takes a while, but at most 60 ticks.
	for (int tick = 0; tick < 60 && bus->direction != ReverseDir(before); tick++) Run(1);
	EXPECT_EQ(bus->direction, ReverseDir(before));

	EXPECT_TRUE(Do(CMD_SEND_ROAD_VEH_TO_DEPOT, 0, VehicleToDepot{bus->index}).Succeeded());
	Run(2000);
	EXPECT_TRUE(bus->IsStoppedInDepot());
	// A sale has a negative cost. It is made once here, and the bus may not be used afterwards.
	const Money income = -sell().GetCost();
	// For a price of 1000, the income must lie between 901 and 999.
	EXPECT_GT(income, price * 9 / 10);
	EXPECT_LT(income, price);
	EXPECT_EQ(RoadVehicle::GetNumItems(), 0u);
}

} // namespace
