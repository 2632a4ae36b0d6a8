/** A town, a station and the cargos of the temperate climate; vehicles and industries are made by hand. */
#pragma once

#include "cargo/cargopacket.h"
#include "cargo/cargopayment.h"
#include "cargo/cargotype.h"
#include "cargo/subsidy.h"
#include "industry/industry.h"
#include "industry/industry_func.h"
#include "settings/climate_type.h"
#include "station/station.h"
#include "station/station_func.h"
#include "support/company_world.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"

constexpr CargoID CARGO_COAL = 1; ///< in the temperate climate

class CargoWorld : public CompanyWorld {
protected:
	static constexpr unsigned LOAD_AMOUNT = 5;

	void SetUp() override
	{
		CompanyWorld::SetUp();
		this->company = DoStartupNewCompany(false);
		this->town = Town::Create(TileXY(20, 20));
		this->station = this->MakeStation(TileXY(20, 10));
		this->engine = Engine::Create();
		this->engine->info.load_amount = LOAD_AMOUNT;
	}

	Station *MakeStation(TileIndex tile)
	{
		Station *st = Station::Create(tile);
		st->town = this->town;
		st->owner = this->company->index;
		return st;
	}

	/** A lorry at the station. */
	RoadVehicle *MakeVehicle(CargoID cargo, uint16_t capacity)
	{
		RoadVehicle *v = RoadVehicle::Create();
		v->engine = this->engine->index;
		v->owner = this->company->index;
		v->last_station = this->station->index;
		v->tile = this->station->sign_tile;
		v->cargo_type = cargo;
		v->cargo_capacity = capacity;
		return v;
	}

	/** An industry near the station that wants a cargo. */
	Industry *MakeIndustry(CargoID accepted)
	{
		Industry *ind = Industry::Create();
		ind->type = NUM_INDUSTRYTYPES - 1;
		ind->location = TileArea(TileXY(22, 10), 1, 1);
		ind->town = this->town;
		ind->accepted_cargo[0] = accepted;
		this->station->industries_near.push_back(ind);
		return ind;
	}

	/** Cargo that set out 50 tiles from here. */
	static CargoPacket *FromAfar(uint16_t count, Money feeder_share = 0)
	{
		constexpr StationID SOMEWHERE = 60'000;
		return CargoPacket::Create(
			count, uint8_t{5}, SOMEWHERE, TileXY(60, 20), TileXY(60, 20), feeder_share, ST_INDUSTRY, INVALID_SOURCE);
	}

	Company *company = nullptr;
	Town *town = nullptr;
	Station *station = nullptr;
	Engine *engine = nullptr;
};
