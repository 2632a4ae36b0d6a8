/** Ferries between two docks of a company, with a depot on their way. */
#include "map/water.h"
#include "map/water_map.h"
#include "station/depot.h"
#include "station/port_cmd.h"
#include "station/station.h"
#include "station/station_func.h"
#include "support/busy/business.h"
#include "support/busy/models.h"
#include "vehicle/order_cmd.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_cmd.h"

namespace {

// Looks the station up by its coast tile, for the command returns only a cost; null when the dock
// was refused.
const Station *BuildDock(TileIndex coast)
{
	return Do(CMD_BUILD_DOCK, coast, DockToBuild{}).Succeeded() ? Station::GetByTile(coast) : nullptr;
}

/** Where some people live; with eight eighths they also arrive. */
bool IsPlaceForDock(TileIndex tile)
{
	constexpr int CATCHMENT = 5;
	constexpr unsigned ENOUGH = 3;
	return IsCoastTile(tile) && GetAcceptanceAroundTiles(tile, 1, 1, CATCHMENT)[CARGO_PASSENGERS] >= ENOUGH &&
		   MayDo(CMD_BUILD_DOCK, tile, DockToBuild{});
}

/** In the water around a place; INVALID_TILE when there is no room. */
TileIndex BuildDepotNear(TileIndex place)
{
	constexpr unsigned REACH = 12;
	for (Axis axis : {AXIS_X, AXIS_Y}) {
		// Starts again from the place for each axis, because the search moves the tile it is
		// given.
		TileIndex tile = place;
		const auto fits = [axis](TileIndex t) { return MayDo(CMD_BUILD_SHIP_DEPOT, t, ShipDepotToBuild{axis}); };
		if (!CircularTileSearch(&tile, REACH, fits)) continue;
		if (Do(CMD_BUILD_SHIP_DEPOT, tile, ShipDepotToBuild{axis}).Succeeded()) return tile;
	}
	return INVALID_TILE;
}

void AddOrder(VehicleID ship, const Order &order)
{
	// The number of orders so far is the position behind the last one: a ship with two orders gets
	// the next at position 2.
	Do(CMD_INSERT_ORDER, 0, OrderToInsert{ship, Vehicle::Get(ship)->GetNumOrders(), order.Pack()});
}

// The round is `from`, `to`, then a service visit to the depot. All three go to the one ship,
// before it is cloned.
void GiveOrders(VehicleID ship, const Station *from, const Station *to, TileIndex depot)
{
	for (const Station *st : {from, to}) {
		Order order;
		order.MakeGoToStation(st->index);
		order.SetStopLocation(OSL_PLATFORM_FAR_END);
		AddOrder(ship, order);
	}
	Order service;
	service.MakeGoToDepot(Depot::GetByTile(depot)->index, ODTF_PART_OF_ORDERS | ODTF_SERVICE, ONSF_STOP_EVERYWHERE);
	AddOrder(ship, service);
}

/** There are few good places, so every coast is looked at. */
template <typename Suits>
TileIndex FindCoast(Randomizer &dice, Suits suits)
{
	// One round over the whole map from a random tile. The mask wraps the index: with 65536 tiles,
	// 65535 is followed by 0, so each tile comes up once.
	const TileIndex begin = dice.Next(MapSize());
	for (TileIndex i = 0; i < MapSize(); i++) {
		const TileIndex tile = (begin + i) & _map_tile_mask;
		// The caller's test goes first, since the other one sums up acceptance and tries a
		// command.
		if (suits(tile) && IsPlaceForDock(tile)) return tile;
	}
	return INVALID_TILE;
}

/** Two ships that share their orders. */
bool OpenLine(Randomizer &dice)
{
	constexpr unsigned SHORTEST_LINE = 12;
	constexpr unsigned LONGEST_LINE = 60;
	const TileIndex coast = FindCoast(dice, [](TileIndex) { return true; });
	if (coast == INVALID_TILE) return false;
	const TileIndex other_coast = FindCoast(dice, [coast](TileIndex t) {
		const unsigned distance = DistanceManhattan(coast, t);
		// Both limits are allowed. A coast 30 tiles away along x and 20 along y has a distance of
		// 50 and suits.
		return distance >= SHORTEST_LINE && distance <= LONGEST_LINE;
	});
	const EngineID model = ChooseModelFor(dice, VEH_SHIP, CARGO_PASSENGERS);
	// Nothing is built until both coasts and a model are known, so a company without a passenger
	// ship leaves no docks behind.
	if (other_coast == INVALID_TILE || model == INVALID_ENGINE) return false;

	const Station *from = BuildDock(coast);
	const Station *to = BuildDock(other_coast);
	const TileIndex depot = BuildDepotNear(coast);
	if (from == nullptr || to == nullptr || depot == INVALID_TILE) return false;
	if (Do(CMD_BUILD_SHIP, depot, VehicleToBuild{.engine = model}).Failed()) return false;
	// Kept before the cloning, which puts the second ship's number into the same variable.
	const VehicleID first = _new_vehicle_id;
	GiveOrders(first, from, to, depot);
	if (Do(CMD_CLONE_VEHICLE, depot, VehicleToClone{.vehicle = first, .share_orders = true}).Failed()) return false;
	// New ships stand still in their depot until this command starts them.
	for (VehicleID ship : {first, _new_vehicle_id}) {
		Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{.vehicle = ship});
	}
	return true;
}

const Business _ferries("ferries", 1, OpenLine);

} // namespace
