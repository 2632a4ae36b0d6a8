/*
 * Sets up a small world by hand, without the world generator, and runs ferries across it. The
 * constructor fixes settings, seed and date, shapes the strait, starts economy, companies and
 * engines, and then acts as the new company to found two cities and build docks, depot and ships.
 * The first ferry gets the orders and the others share them. Run() then plays tick by tick and
 * counts breakdowns.
 */
#include "support/ferry_game.h"

#include "base/date_func.h"
#include "base/random_func.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/map.h"
#include "grid/tile_map.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/water.h"
#include "network/tick.h"
#include "newgrf/loader.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/depot.h"
#include "station/port_cmd.h"
#include "station/station.h"
#include "support/founder.h"
#include "town/town_cmd.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/engine.h"
#include "vehicle/order.h"
#include "vehicle/order_cmd.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_cmd.h"

namespace {

constexpr EngineID STEAM_FERRY = 206;

/* The strait runs along y. */
constexpr unsigned WEST_SHORE = 20;
constexpr unsigned EAST_SHORE = 107;

void MakeStrait()
{
	AllocateMap(128, 64);
	InitializeLandscape();
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const bool border = _settings_game.construction.freeform_edges && (TileX(tile) == 0 || TileY(tile) == 0);
		if (border) MakeVoid(tile);
		// A tile's height is that of one corner, so a tile slopes where its neighbour's height
		// differs. Corners up to x = 20 and from x = 108 are raised; the tiles at 20 and 107 lie
		// between high and low and become the coast. That is why one comparison includes its shore
		// and the other doesn't, and why both constants can serve as places for docks.
		SetTileHeight(tile, TileX(tile) <= WEST_SHORE || TileX(tile) > EAST_SHORE ? 1 : 0);
	}
	// Must come after all heights are set, as they decide what becomes water.
	ConvertGroundTilesIntoWaterTiles();
}

/** A town with thousands of people. */
void FoundCity(TileIndex tile, uint32_t name)
{
	constexpr int STEPS_OF_GROWTH = 10;
	Must(CMD_FOUND_TOWN, tile, TownToFound{.size = TS_MEDIUM, .is_city = true, .name_seed = name});
	// The closest town to its own centre is the one just founded.
	for (int i = 0; i < STEPS_OF_GROWTH; i++) ExpandTown(CalcClosestTownFromTile(tile));
}

} // namespace

FerryGame::FerryGame(Options options)
{
	constexpr int NORMAL_BREAKDOWNS = 2;
	_settings_game.difficulty.vehicle_breakdowns = NORMAL_BREAKDOWNS;
	_settings_game.economy.found_town = 1;
	_game_mode = GM_NORMAL;
	// The seed is set before anything draws a random number for this world; moving it further down
	// would make games differ.
	_random.SetSeed(1);
	// Months count from 0, so this is 1 January 1950.
	SetDate(ConvertYMDToDate(1950, 0, 1));
	MakeStrait();
	StartupEconomy();
	StartupCompanies();
	SetupEngines();
	FinaliseRefitMasks();
	SetYearEngineAgingStops();
	StartupEngines();
	StartupDisasters();

	this->company = DoStartupNewCompany(false);
	this->company->money = 1'000'000'000;
	_local_company = this->company->index;
	// All commands from here to the end of the constructor are given in the company's name.
	const ActAs owner(this->company->index);
	FoundCity(TileXY(WEST_SHORE - 6, 20), 0x12345678);
	FoundCity(TileXY(EAST_SHORE + 7, 44), 0x76543210);
	const StationID west = this->BuildDock(TileXY(WEST_SHORE, 20));
	const StationID east = this->BuildDock(TileXY(EAST_SHORE, 44));
	this->depot = TileXY(WEST_SHORE + 5, 24);
	Must(CMD_BUILD_SHIP_DEPOT, this->depot, ShipDepotToBuild{AXIS_X});
	this->BuyFerries(options.ferries);
	// GiveOrders() takes the first ferry as the owner of the orders, so there must be one.
	if (options.ferries > 0) this->GiveOrders(west, east, options.service);
}

/** On a tile of the coast, whatever the town has built there. */
StationID FerryGame::BuildDock(TileIndex coast)
{
	Must(CMD_LANDSCAPE_CLEAR, coast);
	Must(CMD_BUILD_DOCK, coast, DockToBuild{});
	return Station::GetByTile(coast)->index;
}

void FerryGame::BuyFerries(int count)
{
	for (int i = 0; i < count; i++) {
		Must(CMD_BUILD_SHIP, this->depot, VehicleToBuild{.engine = STEAM_FERRY});
		// The command leaves the number of the new ship in a global, which the next purchase
		// overwrites. The pointers are only borrowed: the ships belong to the game.
		this->ferries.push_back(Ship::Get(_new_vehicle_id));
	}
}

void FerryGame::GiveOrders(StationID from, StationID to, bool service)
{
	const VehicleID first = this->ferries.front()->index;
	// The position is the present number of orders, so each order goes to the end: 0 and 1 for the
	// docks, 2 for the depot.
	const auto add = [first](const Order &order) {
		Must(CMD_INSERT_ORDER, 0, OrderToInsert{first, Vehicle::Get(first)->GetNumOrders(), order.Pack()});
	};
	Order order;
	for (StationID dock : {from, to}) {
		order.MakeGoToStation(dock);
		order.SetStopLocation(OSL_PLATFORM_FAR_END);
		add(order);
	}
	if (service) {
		order.MakeGoToDepot(
			Depot::GetByTile(this->depot)->index, ODTF_PART_OF_ORDERS | ODTF_SERVICE, ONSF_STOP_EVERYWHERE);
		add(order);
	} else {
		this->company->settings.vehicle.servint_ships = 0;
	}
	for (const Ship *ferry : this->ferries) {
		// The first ferry has the orders already; the others are linked to its list and don't get
		// copies of their own.
		if (ferry->index != first) Must(CMD_CLONE_ORDER, 0, OrdersToClone{ferry->index, first, CO_SHARE});
		Must(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{.vehicle = ferry->index});
	}
	Must(CMD_AUTOFILL_TIMETABLE, 0, TimetableAutofill{.vehicle = first});
}

void FerryGame::Run(int ticks)
{
	constexpr uint8_t ABOUT_TO_BREAK_DOWN = 2;
	for (int i = 0; i < ticks; i++) {
		// Looks at each ferry before the tick and adds 1 if its counter stands at 2. This counts
		// breakdowns correctly as long as a counter holds that value for a single tick on its way
		// down.
		for (const Ship *ferry : this->ferries) this->breakdowns += ferry->breakdown_counter == ABOUT_TO_BREAK_DOWN;
		StateGameLoop();
	}
}
