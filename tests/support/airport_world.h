/** Flat land with two towns, airports near them, and a company that buys aircraft. */
#pragma once

#include <initializer_list>

#include "company/company_func.h"
#include "network/tick.h"
#include "newgrf/loader.h"
#include "station/airport.h"
#include "station/port_cmd.h"
#include "station/station.h"
#include "station/station_map.h"
#include "support/industry_world.h"
#include "town/town_func.h"
#include "town/town_map.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle_cmd.h"

/* Models by number. */
constexpr EngineID SMALL_AEROPLANE = 215;
constexpr EngineID FAST_JET = 223;
constexpr EngineID SMALL_HELICOPTER = 253;

/* Tests build airports, Buy aircraft into a hangar, Start them and Run the game. A command that
   fails marks the test as failed, and BuildAirport and Buy then return null, so a test that goes
   on must check for it. */
class AirportWorld : public IndustryWorld {
protected:
	/* A year in ticks, the unit that Run takes. */
	static constexpr int YEAR = DAYS_IN_YEAR * DAY_TICKS;

	void SetUp() override
	{
		/* Goes first, as the company and the town used below come from it. */
		IndustryWorld::SetUp();
		SetDate(ConvertYMDToDate(2010, 0, 1));
		_settings_game.station.never_expire_airports = true;
		/* Without breakdowns, town growth and crashes, a long Run depends less on chance. */
		_settings_game.difficulty.vehicle_breakdowns = 0;
		_settings_game.economy.town_growth_rate = 0;
		_settings_game.vehicle.plane_crashes = 0;
		_local_company = this->company->index;
		/* Must be set before BuildHouses, which counts its tiles from the centre. */
		this->town->centre_tile = West();
		this->BuildHouses(this->town);
		this->BuildHouses(Town::Create(East()));

		SetupEngines();
		FinaliseRefitMasks();
		StartupEngines();
		SetCachedEngineCounts();
		for (Engine *e : Engine::Iterate()) e->available_to = EVERY_COMPANY;
	}

	/** Finished ones, in a row beside the town's airport. */
	void BuildHouses(const Town *owner)
	{
		constexpr HouseID TALL_OFFICES = 0;
		for (unsigned i = 0; i < 12; i++) {
			/* Two rows of six: house 7 stands at x + 1 and y - 2 from the centre. The cast keeps
			   the subtraction signed. */
			const TileIndex tile = owner->centre_tile + TileDiffXY(i % 6, -1 - static_cast<int>(i / 6));
			MakeHouseTile(tile, owner->index, 0, TOWN_HOUSE_COMPLETED, TALL_OFFICES, 0, 0);
		}
	}

	static Station *BuildAirport(AirportType type, TileIndex tile)
	{
		const AirportToBuild airport = {.type = type, .join = {.station = NEW_STATION}};
		const CommandCost cost = Do(CMD_BUILD_AIRPORT, tile, airport);
		EXPECT_TRUE(cost.Succeeded()) << cost.GetErrorMessage();
		return cost.Succeeded() ? Station::GetByTile(tile) : nullptr;
	}

	/* Needs a station with an airport; of several hangars it takes the first in the table. */
	static TileIndex GetHangar(const Station *st)
	{
		return st->airport_tile + ToTileIndexDiff(AirportSpec::Get(st->airport_type)->depot_table.front());
	}

	/** An aircraft in the hangar of a station, with orders to others. */
	static Aircraft *Buy(EngineID engine, const Station *at, std::initializer_list<const Station *> stations = {})
	{
		const CommandCost cost = Do(CMD_BUILD_AIRCRAFT, GetHangar(at), VehicleToBuild{engine});
		EXPECT_TRUE(cost.Succeeded()) << cost.GetErrorMessage();
		if (cost.Failed()) return nullptr;
		/* Read right after the purchase, before another one can replace the number. */
		Aircraft *v = Aircraft::Get(_new_vehicle_id);
		for (const Station *st : stations) {
			Order order;
			order.MakeGoToStation(st->index);
			order.SetStopLocation(OSL_PLATFORM_FAR_END);
			/* The count of orders is the place behind the last one, so the aircraft visits the
			   stations as they are listed. */
			const OrderToInsert what = {v->index, v->GetNumOrders(), order.Pack()};
			EXPECT_TRUE(Do(CMD_INSERT_ORDER, 0, what).Succeeded());
		}
		return v;
	}
	/* The command learns only the vehicle and not whether to start or stop it, so call this once
	   for one that stands still. */
	static void Start(const Aircraft *v)
	{
		EXPECT_TRUE(Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{v->index}).Succeeded());
	}

	static void Run(int ticks)
	{
		while (ticks-- > 0) StateGameLoop();
	}

	/* The two centres lie 42 + 20 = 62 tiles apart, counted along the axes. */
	static TileIndex West() { return TileXY(6, 20); }
	static TileIndex East() { return TileXY(48, 40); }
};
