/**
 * How companies grow: each month more vehicles, on lines that earn money and have few, or on a new line.
 *
 * What goes on losing money is sold. Invariant: a fleet grows up to the size in its row and no further.
 */
#include <algorithm>
#include <string_view>
#include <vector>

#include "station/airport.h"
#include "station/station.h"
#include "support/busy/business.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"

namespace {

struct Fleet {
	VehicleType type;
	int vehicles;             ///< of each company
	uint32_t most_on_line;    ///< else they stand in each other's way
	std::string_view opening; ///< the business that opens a line
};
constexpr Fleet FLEETS[] = {
	{VEH_TRAIN, 38, 8, "main lines"},
	{VEH_ROAD, 50, 6, "lorries"},
	{VEH_SHIP, 20, 6, "freighters"},
	{VEH_AIRCRAFT, 18, 6, "airlines"},
};

std::vector<const Vehicle *> FindVehicles(VehicleType type)
{
	std::vector<const Vehicle *> vehicles;
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->type == type && v->owner == _current_company && v->IsPrimaryVehicle()) vehicles.push_back(v);
	}
	return vehicles;
}

/** Where more of the same can be bought; INVALID_TILE for nowhere. */
TileIndex FindDepot(const Vehicle *v)
{
	if (v->type == VEH_AIRCRAFT) {
		const Station *st = Station::GetIfValid(v->GetOrder(0)->dest);
		if (st == nullptr || st->airport_tile == INVALID_TILE) return INVALID_TILE;
		const AirportSpec *as = AirportSpec::Get(st->airport_type);
		return st->airport_tile + ToTileIndexDiff(as->depot_table.front());
	}
	TileIndex depot = INVALID_TILE;
	return const_cast<Vehicle *>(v)->FindClosestDepot(&depot, nullptr, nullptr) ? depot : INVALID_TILE;
}

/** A train that shares its orders with nobody has its track for itself. */
bool DeservesMore(const Vehicle *v, const Fleet &fleet)
{
	if (v->orders == nullptr || v->GetNumOrders() < 2 || v->IsCrashed()) return false;
	if (v->profit_last_year <= 0) return false;
	if (v->type == VEH_TRAIN && !v->IsOrderListShared()) return false;
	return v->orders->num_vehicles < fleet.most_on_line;
}

bool EnlargeLine(const Vehicle *model)
{
	const TileIndex depot = FindDepot(model);
	if (depot == INVALID_TILE) return false;
	if (Do(CMD_CLONE_VEHICLE, depot, VehicleToClone{model->index, true}).Failed()) return false;
	return Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{_new_vehicle_id}).Succeeded();
}

bool OpenLine(Randomizer &dice, const Fleet &fleet)
{
	const auto business = std::ranges::find(Business::All(), fleet.opening, &Business::name);
	return (*business)->act(dice);
}

/** One a month goes to a depot, and those that have arrived are sold. */
void SellWhatLosesMoney(const std::vector<const Vehicle *> &vehicles)
{
	constexpr Date TIME_TO_PROVE = 3 * 365;
	std::vector<VehicleID> arrived;
	for (const Vehicle *v : vehicles) {
		if (v->IsStoppedInDepot()) arrived.push_back(v->index);
	}
	const auto loser = std::ranges::find_if(vehicles, [](const Vehicle *v) {
		return v->age > TIME_TO_PROVE && v->profit_last_year < 0 && !v->current_order.IsType(OT_GOTO_DEPOT);
	});
	if (loser != vehicles.end()) {
		const auto cmd = _send_to_depot_proc_table[(*loser)->type];
		Do(cmd, (*loser)->tile, VehicleToDepot{.id = (*loser)->index});
	}
	for (VehicleID id : arrived) {
		const Vehicle *v = Vehicle::Get(id);
		Do(_veh_sell_proc_table[v->type], v->tile, VehicleToSell{id});
	}
}

bool GrowFleets(Randomizer &dice)
{
	for (const Fleet &fleet : FLEETS) {
		SellWhatLosesMoney(FindVehicles(fleet.type));
		const std::vector<const Vehicle *> vehicles = FindVehicles(fleet.type);
		if (std::ssize(vehicles) >= fleet.vehicles) continue;
		const auto model = std::ranges::find_if(vehicles, [&](const Vehicle *v) { return DeservesMore(v, fleet); });
		if (model == vehicles.end() || !EnlargeLine(*model)) OpenLine(dice, fleet);
	}
	return true;
}

const Business _fleets("fleets", 0, GrowFleets);

} // namespace
