/*
 * Lays out rails, roads, an airport and water on a cleared building site, then buys vehicles there
 * and gives them orders. Building, buying and adding orders go through commands, and Must turns a
 * refusal into a test failure that names the command and the tile. Build has to come first, since
 * Buy goes to the depot at a fixed tile and AddAllOrders looks up stations and depots on such
 * tiles. Buy hands back a vehicle number, which the functions for orders and GetRow take up.
 */
#include "gui/vehicle_site.h"

#include "command/acting.h"
#include "command/command_func.h"
#include "grid/tile_map.h"
#include "grid/tilearea_type.h"
#include "gui/building_site.h"
#include "map/water.h"
#include "rail/rail_cmd.h"
#include "road/road_cmd.h"
#include "station/airport.h"
#include "station/depot.h"
#include "station/port_cmd.h"
#include "station/roadstop_cmd.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "support/busy/business.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"

namespace {

// ASSERT_TRUE leaves just this function, so after a failure the caller goes on with its next step.
void Must(auto cmd, TileIndex tile, const auto &what)
{
	ASSERT_TRUE(Do(cmd, tile, what).Succeeded()) << GetCommandName(cmd) << " at " << TileX(tile) << ", " << TileY(tile);
}

// Takes the first model that can be bought. Trains without power are wagons, and road vehicles for
// other cargo than passengers can't use BUS_STOP, so both are passed over.
EngineID FindModel(VehicleType type)
{
	for (const Engine *e : Engine::Iterate()) {
		const bool is_wagon = type == VEH_TRAIN && e->GetPower() == 0;
		const bool is_lorry = type == VEH_ROAD && e->info.cargo_type != CARGO_PASSENGERS;
		if (!is_wagon && !is_lorry && IsEngineBuildable(e->index, type, _current_company)) return e->index;
	}
	ADD_FAILURE() << "nothing to buy of type " << type;
	return INVALID_ENGINE;
}

} // namespace

namespace vehicle_site {

void Build()
{
	constexpr StationToJoin NEW_ONE = {NEW_STATION, true};
	ClearBuildingSite();
	Must(CMD_BUILD_TRAIN_DEPOT, TRAIN_DEPOT, TrainDepotToBuild{});
	Must(CMD_BUILD_RAIL_STATION, TRAIN_STATION, RailStationToBuild{.join = NEW_ONE});
	Must(CMD_BUILD_SINGLE_RAIL, RAIL_WAYPOINT, TrackPiece{});
	Must(CMD_BUILD_RAIL_WAYPOINT, RAIL_WAYPOINT, WaypointToBuild{.join = NEW_ONE});
	Must(CMD_BUILD_ROAD_DEPOT, ROAD_DEPOT, RoadDepotToBuild{});
	Must(CMD_BUILD_ROAD_STOP, BUS_STOP, RoadStopToBuild{.type = ROADSTOP_BUS, .join = NEW_ONE});
	Must(CMD_BUILD_ROAD_STOP, TRUCK_STOP, RoadStopToBuild{.type = ROADSTOP_TRUCK, .join = NEW_ONE});
	Must(CMD_BUILD_AIRPORT, AIRPORT, AirportToBuild{.join = NEW_ONE});

	// Raises the corners at x 28 and 29, which turns the tile at 27, 33 into the slope for the
	// dock, with the canal from 24 to 26 before it.
	for (const TileIndex corner : TileArea(At(28, 33), At(29, 34))) SetTileHeight(corner, TileHeight(corner) + 1);
	Must(CMD_BUILD_CANAL, At(24, 33), WaterwayToDig{At(26, 33)});
	Must(CMD_BUILD_CANAL, At(25, 35), WaterwayToDig{SHIP_DEPOT});
	Must(CMD_BUILD_CANAL, BUOY, WaterwayToDig{BUOY});
	Must(CMD_BUILD_DOCK, DOCK, DockToBuild{.join = NEW_ONE});
	// Covers x 25 and 26; SHIP_DEPOT is the second of these tiles.
	Must(CMD_BUILD_SHIP_DEPOT, At(25, 35), ShipDepotToBuild{AXIS_X});
	Must(CMD_BUILD_BUOY, BUOY, NoFields{});
}

TileIndex GetDepot(VehicleType type)
{
	switch (type) {
		case VEH_TRAIN: return TRAIN_DEPOT;
		case VEH_ROAD: return ROAD_DEPOT;
		case VEH_SHIP: return SHIP_DEPOT;
		default: return AIRPORT + ToTileIndexDiff(AirportSpec::Get(AIRPORT_COUNTRY)->depot_table.front());
	}
}

VehicleID Buy(VehicleType type)
{
	Must(Command<VehicleToBuild>{_veh_build_proc_table[type] & CMDW_NUMBER_MASK}, GetDepot(type),
		VehicleToBuild{FindModel(type)});
	return _new_vehicle_id;
}

void AddOrder(VehicleID vehicle, const Order &order, int place)
{
	const VehicleOrderID at = place < 0 ? Vehicle::Get(vehicle)->GetNumOrders() : place;
	Must(CMD_INSERT_ORDER, 0, OrderToInsert{vehicle, at, order.Pack()});
}

void AddAllOrders(VehicleID vehicle)
{
	const VehicleType type = Vehicle::Get(vehicle)->type;
	// In the order of the vehicle types, which serve as index.
	constexpr TileIndex STATIONS[] = {TRAIN_STATION, BUS_STOP, DOCK, AIRPORT};
	Order order;
	order.MakeGoToStation(GetStationIndex(STATIONS[type]));
	order.SetStopLocation(OSL_PLATFORM_FAR_END);
	order.SetLoadType(OLF_FULL_LOAD_ANY);
	order.SetUnloadType(OUF_TRANSFER);
	AddOrder(vehicle, order);

	const TileIndex depot = GetDepot(type);
	// Hangars are numbered by their station, other depots have numbers of their own.
	order.MakeGoToDepot(type == VEH_AIRCRAFT ? GetStationIndex(depot) : Depot::GetByTile(depot)->index,
		ODTF_PART_OF_ORDERS, ONSF_STOP_EVERYWHERE, ODAF_HALT);
	AddOrder(vehicle, order);
	order.MakeGoToDepot(0, ODTF_PART_OF_ORDERS | ODTF_SERVICE, ONSF_STOP_EVERYWHERE, ODAF_NEAREST_DEPOT);
	AddOrder(vehicle, order);

	order = Order();
	order.MakeConditional(1);
	order.SetConditionVariable(OCV_MAX_SPEED);
	order.SetConditionComparator(OCC_MORE_EQUALS);
	order.SetConditionValue(100);
	AddOrder(vehicle, order);
	// Four orders so far; trains and ships get a fifth, as the site has waypoints just for them.
	if (type != VEH_TRAIN && type != VEH_SHIP) return;
	order = Order();
	order.MakeGoToWaypoint(GetStationIndex(type == VEH_TRAIN ? RAIL_WAYPOINT : BUOY));
	AddOrder(vehicle, order);
}

Point GetRow(WindowClass cls, VehicleID vehicle, int row)
{
	constexpr int LIST = 2;
	Window *w = FindWindowById(cls, vehicle);
	// Comes first, as the position is used below. With row 5, position 3 and rows 10 high, the
	// point is 25 below the first row's upper edge.
	w->vscroll.ScrollTowards(row);
	const Rect list = w->GetWidget<NWidgetBase>(LIST)->GetCurrentRect();
	const int height = w->resize.step_height;
	return {w->left + list.left + 60, w->top + list.top + 1 + (row - w->vscroll.position) * height + height / 2};
}

} // namespace vehicle_site
