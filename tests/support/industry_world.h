/** Flat grass with a company and a town, where industries can be built. */
#pragma once

#include "industry/industry.h"
#include "industry/industry_build.h"
#include "industry/industry_func.h"
#include "industry/industrytype.h"
#include "support/land_world.h"
#include "town/town.h"

/** Types by number. */
enum IndustryTypeNumber : IndustryType {
	COAL_MINE = 0,
	POWER_STATION = 1,
	FOREST = 3,
	REFINERY = 4,
	OIL_RIG = 5,
	FARM = 9,
	OIL_WELLS = 11,
	BANK = 12,
	FRUIT_PLANTATION = 19,
	RUBBER_PLANTATION = 20,
	WATER_SUPPLY = 21,
	WATER_TOWER = 22,
	FACTORY_TROPIC = 23,
	FARM_TROPIC = 24,
	LUMBER_MILL = 25,
	TOY_SHOP = 30,
	TOY_FACTORY = 31,
	BUBBLE_GENERATOR = 34,
};

class IndustryWorld : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		RaiseAll(1);
		this->town = Town::Create(TileXY(30, 30));
	}

	/** Another climate has other types. */
	static void SetClimate(uint8_t climate)
	{
		_settings_game.game_creation.landscape = climate;
		ResetIndustries();
	}

	/** A finished industry, as in a new world. */
	static Industry *Found(IndustryType type, TileIndex tile)
	{
		_generating_world = true;
		Industry *i = CreateNewIndustry(tile, type);
		_generating_world = false;
		if (i == nullptr) return nullptr;
		for (const TileIndex t : i->location) {
			if (IsTileType(t, MP_INDUSTRY)) _tile_type_industry_procs.tile_loop(t);
		}
		return i;
	}

	Town *town = nullptr;
};
