/** Buses, lorries and trams on their roads. */
#include "vehicle/road/roadveh.h"

#include "catalogue/texts.h"
#include "support/road_world.h"

namespace {

class RoadVehicles : public RoadWorld {
protected:
	/** What a vehicle has earned since it was bought, in whole money. */
	static Money GetProfit(const Vehicle *v) { return (v->profit_this_year + v->profit_last_year) >> 8; }

	/** Lets it run for a year; then it must have earned something, and been serviced. */
	static void ExpectAGoodYear(const RoadVehicle *v)
	{
		ASSERT_NE(v, nullptr);
		const Date bought = _date;
		Start(v);
		Run(YEAR);
		EXPECT_GT(GetProfit(v), 1000);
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
	const StationID east = BuildStop(48, {.join = {.station = NEW_STATION}});
	ExpectAGoodYear(Buy(OLD_BUS, BuildDepot(30), {west, east}));
}

TEST_F(RoadVehicles, CarryCoal)
{
	_settings_game.difficulty.vehicle_breakdowns = 2;
	BuildStreet(5, 55);
	ASSERT_NE(Found(COAL_MINE, TileXY(8, STREET + 3)), nullptr);
	ASSERT_NE(Found(POWER_STATION, TileXY(46, STREET + 3)), nullptr);
	const StationID mine = BuildStop(10, {.type = ROADSTOP_TRUCK});
	const StationID works = BuildStop(48, {.type = ROADSTOP_TRUCK, .drive_through = true});
	ExpectAGoodYear(Buy(COAL_LORRY, BuildDepot(30), {mine, works}));
}

TEST_F(RoadVehicles, RunOnTramTracksAndTurnAtTheirEnds)
{
	_settings_game.difficulty.vehicle_breakdowns = 1;
	SetUpEngines(OLD_BUS);
	BuildStreet(5, 55, ROADTYPE_TRAM);
	this->BuildHouses(8, 12);
	this->BuildHouses(46, 50);
	const RoadStopToBuild stop = {.drive_through = true, .road_types = ROADTYPES_TRAM};
	const StationID west = BuildStop(10, stop);
	const StationID east = BuildStop(48, stop);
	ExpectAGoodYear(Buy(OLD_BUS, BuildDepot(30, ROADTYPE_TRAM), {west, east}));
}

} // namespace
