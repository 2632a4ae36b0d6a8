/** Random commands for ships, groups, engines and orders. */
#include "base/date_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "map/random_commands.h"
#include "map/water_map.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/waypoint.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/group_cmd.h"
#include "vehicle/order_cmd.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_cmd.h"

namespace {

// Makes random parameters for vehicle commands and ties them to those commands in
// VEHICLE_COMMANDS. Small pickers such as this one let AnyOf choose an id that fits, mostly
// something of _current_company; the functions that return Parameters combine such ids with rolls
// of Dice. So _current_company has to be set before an entry of the table is called, while the
// tile handed in goes unread. A picker may find nothing, which is why ids are looked up with
// GetIfValid before anything behind them is read.
GroupID OwnGroup()
{
	return AnyOf<Group>([](const Group *g) { return g->owner == _current_company; });
}

VehicleID OwnVehicle()
{
	return AnyOf<Vehicle>([](const Vehicle *v) { return v->owner == _current_company && v->IsPrimaryVehicle(); });
}

Parameters VehicleIntoGroup(TileIndex)
{
	// The vehicle is drawn first, since its type decides which groups fit.
	const VehicleID vehicle = OwnVehicle();
	const Vehicle *v = Vehicle::GetIfValid(vehicle);
	// Without a vehicle no group matches, because v is tested before its type is read.
	const GroupID group = AnyOf<Group>(
		[v](const Group *g) { return g->owner == _current_company && v != nullptr && g->vehicle_type == v->type; });
	return {0, VehicleToGroup{Dice(4) == 0 ? DEFAULT_GROUP : group, vehicle}};
}

// OwnGroup doesn't look at the vehicle type, so the group may be one for another type than
// VEH_SHIP.
Parameters AllOfGroup(TileIndex) { return {0, GroupOfType{OwnGroup(), VEH_SHIP}}; }

/* Ships. */

TileIndex OwnShipDepot()
{
	const Depot *depot = Depot::GetIfValid(AnyOf<Depot>(
		[](const Depot *d) { return IsShipDepotTile(d->tile) && IsTileOwner(d->tile, _current_company); }));
	// Tile 0 stands for "no depot" in the commands that use this.
	return depot == nullptr ? 0 : depot->tile;
}

VehicleID OwnShipInDepot()
{
	return AnyOf<Ship>([](const Ship *v) { return v->owner == _current_company && v->IsStoppedInDepot(); });
}

Parameters NewShip(TileIndex)
{
	const TileIndex depot = OwnShipDepot();
	// Ship models have consecutive engine ids from the offset on, so a roll below the count stays
	// among ships. Whether the company can buy the model isn't asked.
	const EngineID model = _engine_offsets[VEH_SHIP] + Dice(_engine_counts[VEH_SHIP]);
	return {depot, VehicleToBuild{.engine = model}};
}

Parameters ClonedShip(TileIndex)
{
	const TileIndex depot = OwnShipDepot();
	// OwnVehicle takes primary vehicles of any type, so the one to copy needn't be a ship,
	// although the depot is one for ships.
	return {depot, VehicleToClone{.vehicle = OwnVehicle(), .share_orders = Dice(2) == 0}};
}

Parameters RefittedShip(TileIndex)
{
	const VehicleID ship = OwnShipInDepot();
	return {0, VehicleRefit{.vehicle = ship, .cargo = static_cast<CargoID>(Dice(NUM_CARGO))}};
}

Parameters ShipSentToDepot(TileIndex)
{
	// A mass send names no single ship, so it leaves before one is chosen.
	if (Dice(8) == 0) return {0, VehicleToDepot{.command = DEPOT_COMMAND_MASS_SEND}};
	const VehicleID ship =
		AnyOf<Ship>([](const Ship *v) { return v->owner == _current_company && !v->IsStoppedInDepot(); });
	return {0, VehicleToDepot{.id = ship, .command = static_cast<DepotCommand>(Dice(2))}};
}

Parameters AllInDepot(TileIndex)
{
	const TileIndex depot = OwnShipDepot();
	// Three rolls in four start the ships, so they are let out more often than they are held back.
	return {depot, VehiclesToStartStop{.type = VEH_SHIP, .start = Dice(4) != 0}};
}

/* Orders. */

/** A vehicle with so many orders that they can change places. */
VehicleID OwnVehicleWithOrders()
{
	return AnyOf<Vehicle>([](const Vehicle *v) { return v->owner == _current_company && v->GetNumOrders() > 1; });
}

/** A place in a vehicle's list, seldom behind it. */
VehicleOrderID AnyOrder(VehicleID vehicle)
{
	const Vehicle *v = Vehicle::GetIfValid(vehicle);
	const unsigned num_orders = v == nullptr ? 0 : v->GetNumOrders();
	// No vehicle or no orders gives 0, and the first test also keeps Dice from being called with
	// 0. With 4 orders, one roll in 32 gives 4, the place behind the last; the others give 0 to 3.
	return num_orders == 0 || Dice(32) == 0 ? num_orders : Dice(num_orders);
}

/** What a ship can do: load at a dock, visit a depot, pass a buoy, or jump. */
Parameters NewOrder(TileIndex)
{
	// Drawn before the order is made, since a jump needs a place in this vehicle's own list.
	const VehicleID vehicle = OwnVehicle();
	Order order;
	switch (Dice(5)) {
		case 0:
			order.MakeGoToStation(AnyOf<Station>([](const Station *st) { return st->dock_tile != INVALID_TILE; }));
			order.SetStopLocation(OSL_PLATFORM_FAR_END);
			break;
		// With ODAF_NEAREST_DEPOT the depot is searched for, so the 0 names none.
		case 1: order.MakeGoToDepot(0, ODTF_PART_OF_ORDERS, ONSF_STOP_EVERYWHERE, ODAF_NEAREST_DEPOT); break;
		case 2:
			order.MakeGoToDepot(AnyOf<Depot>([](const Depot *) { return true; }), ODTF_PART_OF_ORDERS | ODTF_SERVICE,
				ONSF_STOP_EVERYWHERE);
			break;
		case 3: order.MakeGoToWaypoint(AnyOf<Waypoint>([](const Waypoint *) { return true; })); break;
		default:
			order.MakeConditional(AnyOrder(vehicle));
			order.SetConditionVariable(OCV_UNCONDITIONALLY);
			break;
	}
	// This place is rolled apart from a jump's target. One equal to the number of orders appends;
	// in an empty list that is 0.
	return {0, OrderToInsert{vehicle, AnyOrder(vehicle), order.Pack()}};
}

Parameters ChangedOrder(TileIndex)
{
	const VehicleID vehicle = OwnVehicleWithOrders();
	const VehicleOrderID place = AnyOrder(vehicle);
	const Vehicle *v = Vehicle::GetIfValid(vehicle);
	// AnyOrder can point behind the list, so the order is tested for null as well as the vehicle.
	const Order *order = v == nullptr ? nullptr : v->GetOrder(place);
	const bool jumps = order != nullptr && order->IsType(OT_CONDITIONAL);
	const ModifyOrderFlags of_jump = Dice(2) == 0 ? MOF_COND_VARIABLE : MOF_COND_DESTINATION;
	// The order decides what can change: a jump gets a new variable or destination, while the
	// others get a new depot action, even those that lead to a station or buoy.
	const ModifyOrderFlags what = jumps ? of_jump : MOF_DEPOT_ACTION;
	return {0, OrderChange{vehicle, place, what, static_cast<uint16_t>(Dice(4))}};
}

Parameters PlaceOfOrder(TileIndex)
{
	const VehicleID vehicle = OwnVehicleWithOrders();
	return {0, OrderOfVehicle{vehicle, AnyOrder(vehicle)}};
}

Parameters MovedOrder(TileIndex)
{
	const VehicleID vehicle = OwnVehicleWithOrders();
	const VehicleOrderID from = AnyOrder(vehicle);
	// Both places are rolled independently, so they can be the same.
	return {0, OrderToMove{vehicle, from, AnyOrder(vehicle)}};
}

Parameters RefittingOrder(TileIndex)
{
	const VehicleID vehicle = OwnVehicleWithOrders();
	const VehicleOrderID place = AnyOrder(vehicle);
	return {0, OrderRefit{vehicle, place, static_cast<CargoID>(Dice(NUM_CARGO))}};
}

Parameters ClonedOrders(TileIndex)
{
	const VehicleID vehicle = OwnVehicle();
	const VehicleID source = OwnVehicleWithOrders();
	// CO_UNSHARE is the upper bound of the second roll, which therefore yields the options below
	// it.
	const CloneOptions option = Dice(8) == 0 ? CO_UNSHARE : static_cast<CloneOptions>(Dice(CO_UNSHARE));
	return {0, OrdersToClone{vehicle, source, option}};
}

Parameters RestoredOrder(TileIndex)
{
	const VehicleID vehicle = OwnVehicleWithOrders();
	return {0, OrderIndexToRestore{vehicle, AnyOrder(vehicle), 150}};
}

Parameters ChangedTimes(TileIndex)
{
	const VehicleID vehicle = OwnVehicleWithOrders();
	const VehicleOrderID place = AnyOrder(vehicle);
	// 0 to 65535, the whole range of the type.
	const uint16_t time = Dice(0x10000);
	return {0, TimetableChange{vehicle, place, TimetableChange::TRAVEL_TIME, 0, time}};
}

/* Replacing. */

/** For something that the company has; seldom a rule is given up. */
Parameters NewRule(TileIndex)
{
	// Primary or not doesn't matter here, unlike in OwnVehicle, so wagons get rules too.
	const VehicleID part = AnyOf<Vehicle>([](const Vehicle *v) { return v->owner == _current_company; });
	const Vehicle *v = Vehicle::GetIfValid(part);
	// The rule below needs the engine and group of v.
	if (v == nullptr) return {};
	const EngineID better =
		AnyOf<Engine>([v](const Engine *e) { return CheckAutoreplaceValidity(v->engine, e->index, _current_company); });
	const ReplacementRule rule{v->engine, Dice(8) == 0 ? INVALID_ENGINE : better, Dice(2) == 0 ? v->group : ALL_GROUP};
	return {0, rule};
}

/** A vehicle or part of a train whose time is over. */
VehicleID OldVehicleInDepot()
{
	// Read without a test for null, so the current company must exist.
	const Company *c = Company::Get(_current_company);
	return AnyOf<Vehicle>([c](const Vehicle *v) {
		// GetNewEngineType comes last and is asked only about company vehicles in a depot. The
		// front is what must be there, so a wagon further back in the train counts too.
		return v->owner == c->index && v->type < VEH_COMPANY_END && v->First()->IsInDepot() &&
			   GetNewEngineType(v, c) != INVALID_ENGINE;
	});
}

Parameters DepotWithOldVehicles(TileIndex)
{
	const Vehicle *v = Vehicle::GetIfValid(OldVehicleInDepot());
	// Tile and type come from the same vehicle, so the depot asked is one where something is due.
	return v == nullptr ? Parameters() : Parameters(v->tile, v->type);
}

} // namespace

// A new command needs an entry here besides its function. Functions can serve several commands:
// AllOfGroup and PlaceOfOrder fill two entries each, and NewOrder stands twice for the same
// command.
const std::vector<RandomCommand> VEHICLE_COMMANDS = {
	{CMD_SET_AUTO_REPLACE, NewRule},
	{CMD_AUTOREPLACE_VEHICLE, [](TileIndex) { return Parameters(0, OldVehicleInDepot()); }},
	{CMD_DEPOT_MASS_AUTO_REPLACE, DepotWithOldVehicles},
	{CMD_BUILD_SHIP, NewShip},
	{CMD_CLONE_VEHICLE, ClonedShip},
	{CMD_REFIT_SHIP, RefittedShip},
	{CMD_SEND_SHIP_TO_DEPOT, ShipSentToDepot},
	{CMD_SELL_SHIP, [](TileIndex) { return Parameters(0, OwnShipInDepot()); }},
	{CMD_START_STOP_VEHICLE, [](TileIndex) { return Parameters(0, OwnVehicle()); }},
	{CMD_MASS_START_STOP_VEHICLE, AllInDepot},
	{CMD_CHANGE_SERVICE_INT,
		[](TileIndex) {
			// 30 to 799.
			return Parameters{0, OwnVehicle(), 30 + Dice(770)};
		}},
	{CMD_CREATE_GROUP, [](TileIndex) { return Parameters(0, Dice(2) == 0 ? unsigned{VEH_SHIP} : Dice(4)); }},
	{CMD_DELETE_GROUP, [](TileIndex) { return Parameters(0, OwnGroup()); }},
	{CMD_RENAME_GROUP, [](TileIndex) { return Parameters(0, OwnGroup()); }},
	{CMD_ADD_VEHICLE_GROUP, VehicleIntoGroup},
	{CMD_ADD_SHARED_VEHICLE_GROUP, AllOfGroup},
	{CMD_REMOVE_ALL_VEHICLES_GROUP, AllOfGroup},
	{CMD_SET_GROUP_REPLACE_PROTECTION,
		[](TileIndex) {
			return Parameters(0, GroupProtection{OwnGroup(), Dice(2) == 0});
		}},
	{CMD_RENAME_ENGINE, [](TileIndex) { return Parameters(0, Dice(256)); }},
	{CMD_WANT_ENGINE_PREVIEW,
		[](TileIndex) { return Parameters(0, AnyOf<Engine>([](const Engine *e) { return e->preview_rank == 1; })); }},
	{CMD_INSERT_ORDER, NewOrder},
	{CMD_INSERT_ORDER, NewOrder},
	{CMD_MODIFY_ORDER, ChangedOrder, 5},
	{CMD_SKIP_TO_ORDER, PlaceOfOrder},
	{CMD_DELETE_ORDER, PlaceOfOrder},
	{CMD_MOVE_ORDER, MovedOrder, 10},
	{CMD_ORDER_REFIT, RefittingOrder},
	{CMD_CLONE_ORDER, ClonedOrders, 10},
	{CMD_RESTORE_ORDER_INDEX, RestoredOrder},
	{CMD_CHANGE_TIMETABLE, ChangedTimes, 10},
	{CMD_SET_VEHICLE_ON_TIME, [](TileIndex) { return Parameters(0, OwnVehicle()); }},
	{CMD_AUTOFILL_TIMETABLE,
		[](TileIndex) {
			return Parameters(0, TimetableAutofill{OwnVehicle(), Dice(2) == 0, Dice(2) == 0});
		}},
	{CMD_SET_TIMETABLE_START,
		[](TileIndex) {
			// From today to 99 days ahead.
			return Parameters(0, TimetableStart{OwnVehicle(), static_cast<Date>(_date + Dice(100))});
		}},
};
