/** A street between houses, with stops and a depot, and a company that buys vehicles for it. */
#pragma once

#include <initializer_list>

#include "company/company_func.h"
#include "network/tick.h"
#include "newgrf/loader.h"
#include "road/road_cmd.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "station/station_map.h"
#include "support/industry_world.h"
#include "town/town_func.h"
#include "town/town_map.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_cmd.h"

/* Models by number. */
constexpr EngineID OLD_BUS = 116;
constexpr EngineID FAST_BUS = 118;
constexpr EngineID COAL_LORRY = 123;

class RoadWorld : public IndustryWorld {
protected:
	static constexpr unsigned STREET = 20; ///< its y
	static constexpr int YEAR = DAYS_IN_YEAR * DAY_TICKS;

	void SetUp() override
	{
		IndustryWorld::SetUp();
		_settings_game.difficulty.vehicle_breakdowns = 0;
		_settings_game.economy.town_growth_rate = 0;
		_local_company = this->company->index;
		this->SetUpEngines(INVALID_ENGINE);
	}

	/** All models are for sale, and one may be a tram. */
	static void SetUpEngines(EngineID tram)
	{
		SetupEngines();
		FinaliseRefitMasks();
		if (tram != INVALID_ENGINE) Engine::Get(tram)->info.extra_flags |= EF_ROAD_TRAM;
		StartupEngines();
		SetCachedEngineCounts();
		for (Company *c : Company::Iterate()) c->road_types = ROADTYPES_ALL;
		for (Engine *e : Engine::Iterate()) e->available_to = EVERY_COMPANY;
	}

	/** Along the street, from the middle of one column to that of another: trams turn round where the track ends so. */
	static void BuildStreet(unsigned from, unsigned to, RoadType type = ROADTYPE_ROAD)
	{
		const RoadLine line = {.end = TileXY(to, STREET), .type = type, .starts_in_far_half = true};
		ASSERT_TRUE(Do(CMD_BUILD_LONG_ROAD, TileXY(from, STREET), line).Succeeded());
	}

	/** Finished houses on both sides of the street. */
	void BuildHouses(unsigned from, unsigned to)
	{
		constexpr HouseID TALL_OFFICES = 0;
		for (unsigned x = from; x <= to; x++) {
			for (unsigned y : {STREET - 3, STREET - 2, STREET + 2, STREET + 3}) {
				MakeHouseTile(TileXY(x, y), this->town->index, 0, TOWN_HOUSE_COMPLETED, TALL_OFFICES, 0, 0);
			}
		}
	}

	/** Beside the street, or on it when it is a drive-through stop. */
	static StationID BuildStop(unsigned column, RoadStopToBuild stop = {})
	{
		stop.direction = stop.drive_through ? DIAGDIR_NE : DIAGDIR_NW;
		const TileIndex tile = TileXY(column, stop.drive_through ? STREET : STREET + 1);
		EXPECT_TRUE(Do(CMD_BUILD_ROAD_STOP, tile, stop).Succeeded());
		if (!stop.drive_through) JoinStreet(column);
		return GetStationIndex(tile);
	}

	static TileIndex BuildDepot(unsigned column, RoadType type = ROADTYPE_ROAD)
	{
		const TileIndex tile = TileXY(column, STREET + 1);
		EXPECT_TRUE(Do(CMD_BUILD_ROAD_DEPOT, tile, RoadDepotToBuild{DIAGDIR_NW, type}).Succeeded());
		JoinStreet(column, type);
		return tile;
	}

	static void JoinStreet(unsigned column, RoadType type = ROADTYPE_ROAD)
	{
		const RoadToBuild piece = {.pieces = ROAD_SE, .type = type};
		EXPECT_TRUE(Do(CMD_BUILD_ROAD, TileXY(column, STREET), piece).Succeeded());
	}

	/** A vehicle in the depot with orders to stations. */
	static RoadVehicle *Buy(EngineID engine, TileIndex depot, std::initializer_list<StationID> stations = {})
	{
		const CommandCost cost = Do(CMD_BUILD_ROAD_VEH, depot, VehicleToBuild{engine});
		EXPECT_TRUE(cost.Succeeded()) << cost.GetErrorMessage();
		if (cost.Failed()) return nullptr;
		RoadVehicle *v = RoadVehicle::Get(_new_vehicle_id);
		for (StationID station : stations) {
			Order order;
			order.MakeGoToStation(station);
			order.SetStopLocation(OSL_PLATFORM_FAR_END);
			const OrderToInsert what = {v->index, v->GetNumOrders(), order.Pack()};
			EXPECT_TRUE(Do(CMD_INSERT_ORDER, 0, what).Succeeded());
		}
		return v;
	}
	static void Start(const RoadVehicle *v)
	{
		EXPECT_TRUE(Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{v->index}).Succeeded());
	}

	static void Run(int ticks)
	{
		while (ticks-- > 0) StateGameLoop();
	}
};
