/*
 * Chooses pairs of industries that can trade, finds them sites beside stations, and sets vehicles
 * running between stops. A trade joins a raw industry to one that accepts its cargo; FindSite then
 * looks for ground that the line leaves free, and FundIndustry builds there. StartTrains picks
 * engine and wagons and hands over to StartFleet, which also takes other kinds of vehicles. There
 * the first vehicle gets its cargo and orders before it is cloned.
 */
#include "support/busy/trades.h"

#include <algorithm>
#include <vector>

#include "grid/tile_map.h"
#include "industry/industry_build.h"
#include "industry/industrytype.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "settings/game_settings.h"
#include "station/depot.h"
#include "station/station.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"

static bool IsOfThisClimate(const IndustrySpec &spec)
{
	// FindSite reads the first layout, so an industry without one must not get through.
	return !spec.layouts.empty() && (spec.climate_mask & 1 << _settings_game.game_creation.landscape) != 0;
}

Trade Trade::Choose(Randomizer &dice)
{
	std::vector<Trade> trades;
	for (IndustryType source = 0; source < NEW_INDUSTRYOFFSET; source++) {
		const IndustrySpec &from = _industry_specs[source];
		if (!IsOfThisClimate(from) || !from.IsRawIndustry()) continue;
		// Only the first cargo that an industry produces counts for trade.
		const CargoID cargo = from.produced_cargo[0];
		for (IndustryType works = 0; works < NEW_INDUSTRYOFFSET; works++) {
			const IndustrySpec &to = _industry_specs[works];
			// Works that list a cargo twice still make one trade, so each pair has the same
			// chance.
			if (IsOfThisClimate(to) && std::ranges::count(to.accepted_cargo, cargo) > 0)
				trades.push_back({cargo, source, works});
		}
	}
	return trades[dice.Next(trades.size())];
}

TileIndex FindSite(IndustryType type, const TileArea &station, const TileArea &line)
{
	constexpr int BEFORE = 4; ///< industries reach from their tile towards the south
	constexpr int BEHIND = 2;
	const IndustryToBuild industry{.type = type};
	for (int dy = -BEFORE; dy < station.h + BEHIND; dy++) {
		// For a station 4 tiles wide, dx runs from -4 to 5.
		for (int dx = -BEFORE; dx < station.w + BEHIND; dx++) {
			const TileIndex tile = TileAddWrap(station.tile, dx, dy);
			if (tile == INVALID_TILE) continue;
			TileArea ground;
			// Collects the tiles of the first layout into one rectangle, so even a gap in the
			// layout may not overlap the line.
			for (const IndustryTileTable &piece : _industry_specs[type].layouts[0])
				ground.Add(tile + ToTileIndexDiff(piece.offset));
			if (!ground.Intersects(line) && MayDo(CMD_BUILD_INDUSTRY, tile, industry)) return tile;
		}
	}
	return INVALID_TILE;
}

void FundIndustry(IndustryType type, TileIndex site) { Do(CMD_BUILD_INDUSTRY, site, IndustryToBuild{.type = type}); }

static Order MakeOrder(VehicleType type, TileIndex stop)
{
	Order order;
	// What isn't a station is taken for a depot; StartFleet has dropped other tiles by then.
	if (!IsTileType(stop, MP_STATION)) {
		const DestinationID depot = Depot::GetByTile(stop)->index;
		order.MakeGoToDepot(depot, ODTF_PART_OF_ORDERS | ODTF_SERVICE, ONSF_STOP_EVERYWHERE);
		return order;
	}
	order.MakeGoToStation(Station::GetByTile(stop)->index);
	if (type != VEH_SHIP) order.SetNonStopType(ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS);
	order.SetStopLocation(OSL_PLATFORM_FAR_END);
	return order;
}

bool StartFleet(TileIndex depot, EngineID model, CargoID cargo, int vehicles, std::initializer_list<TileIndex> stops)
{
	const VehicleType type = Engine::Get(model)->type;
	if (Do(_veh_build_proc_table[type], depot, VehicleToBuild{model}).Failed()) return false;
	// Kept at once, because each clone puts its own number into `_new_vehicle_id`.
	const VehicleID first = _new_vehicle_id;
	// Trains are left out: StartTrains has chosen wagons for the cargo already.
	if (type != VEH_TRAIN && Vehicle::Get(first)->cargo_type != cargo) {
		const VehicleRefit refit = {.vehicle = first, .cargo = cargo};
		if (Do(_veh_refit_proc_table[type], depot, refit).Failed()) return false;
	}
	for (TileIndex stop : stops) {
		if (!IsTileType(stop, MP_STATION) && !IsRailDepotTile(stop)) continue; // a town didn't want it
		const Order order = MakeOrder(type, stop);
		// The number of orders so far is the place of the new one, so orders keep the sequence of
		// the stops.
		Do(CMD_INSERT_ORDER, 0, OrderToInsert{first, Vehicle::Get(first)->GetNumOrders(), order.Pack()});
	}
	Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{first});
	// Starts at 1 because the first vehicle exists. If a clone fails, those before it keep running
	// although the result is false.
	for (int i = 1; i < vehicles; i++) {
		if (Do(CMD_CLONE_VEHICLE, depot, VehicleToClone{first, true}).Failed()) return false;
		Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{_new_vehicle_id});
	}
	return true;
}

static bool IsForSale(const Engine *e)
{
	return IsEngineBuildable(e->index, VEH_TRAIN, _current_company) && HasPowerOnRail(e->rail.railtype, RAILTYPE_RAIL);
}

static EngineID FindWagon(CargoID cargo)
{
	for (const Engine *e : Engine::Iterate()) {
		if (IsForSale(e) && e->IsWagon() && e->info.cargo_type == cargo) return e->index;
	}
	return INVALID_ENGINE;
}

/** The fastest one: slow trains would wait for each other. */
static EngineID FindEngine()
{
	const Engine *best = nullptr;
	for (const Engine *e : Engine::Iterate()) {
		// Engines with room for cargo of their own are passed over, too.
		if (!IsForSale(e) || e->IsWagon() || e->rail.capacity != 0) continue;
		// Among equally fast engines the first one found stays.
		if (best == nullptr || e->rail.max_speed > best->rail.max_speed) best = e;
	}
	return best == nullptr ? INVALID_ENGINE : best->index;
}

bool StartTrains(CargoID cargo, int trains, std::initializer_list<TileIndex> stops)
{
	constexpr int WAGONS = 5;
	// The list must begin with a depot, since the trains are built there.
	const TileIndex depot = *stops.begin();
	const EngineID engine = FindEngine();
	const EngineID wagon = FindWagon(cargo);
	if (engine == INVALID_ENGINE || wagon == INVALID_ENGINE) return false;
	// Wagons are bought for the first train only and wait in the depot when its engine is built;
	// the other trains are clones.
	for (int i = 0; i < WAGONS; i++) Do(CMD_BUILD_RAIL_VEHICLE, depot, VehicleToBuild{wagon});
	return StartFleet(depot, engine, cargo, trains, stops);
}
