/*
 * Fills lists for scripts with the numbers of things in the game, such as indices, types, cargos
 * or tiles, each added with the value 0. The list functions at the end are thin: where an argument
 * names nothing that the company may know, they leave the list as it is, and otherwise they mostly
 * pass a condition to a helper. The helpers go through a range of numbers, a pool or a vehicle's
 * orders and add what fits. Those that scan a pool charge the script for the pool's size.
 */
#include "ai/api/ai_lists.h"

#include <algorithm>

#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "base/date_func.h"
#include "cargo/cargotype.h"
#include "cargo/subsidy.h"
#include "command/acting.h"
#include "company/sign.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "map/bridge.h"
#include "rail/rail.h"
#include "station/airport.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "town/town.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/vehicle.h"

namespace {

const ApiClass FILLED_LISTS[] = {
	FILLED_LIST(AIAbstractList, AIBridgeList),
	FILLED_LIST(AIAbstractList, AIBridgeList_Length),
	FILLED_LIST(AIAbstractList, AICargoList),
	FILLED_LIST(AIAbstractList, AICargoList_IndustryAccepting),
	FILLED_LIST(AIAbstractList, AICargoList_IndustryProducing),
	FILLED_LIST(AIAbstractList, AIDepotList),
	FILLED_LIST(AIAbstractList, AIEngineList),
	FILLED_LIST(AIAbstractList, AIGroupList),
	FILLED_LIST(AIAbstractList, AIIndustryList),
	FILLED_LIST(AIAbstractList, AIIndustryList_CargoAccepting),
	FILLED_LIST(AIAbstractList, AIIndustryList_CargoProducing),
	FILLED_LIST(AIAbstractList, AIIndustryTypeList),
	FILLED_LIST(AIAbstractList, AIRailTypeList),
	FILLED_LIST(AIAbstractList, AISignList),
	FILLED_LIST(AIAbstractList, AIStationList),
	FILLED_LIST(AIAbstractList, AIStationList_Vehicle),
	FILLED_LIST(AIAbstractList, AISubsidyList),
	FILLED_LIST(AIAbstractList, AITownList),
	FILLED_LIST(AIAbstractList, AIVehicleList),
	FILLED_LIST(AIAbstractList, AIVehicleList_DefaultGroup),
	FILLED_LIST(AIAbstractList, AIVehicleList_Depot),
	FILLED_LIST(AIAbstractList, AIVehicleList_Group),
	FILLED_LIST(AIAbstractList, AIVehicleList_SharedOrders),
	FILLED_LIST(AIAbstractList, AIVehicleList_Station),
	FILLED_LIST(AIAbstractList, AIWaypointList),
	FILLED_LIST(AIAbstractList, AIWaypointList_Vehicle),
};

/** Adds the numbers below an end of which something is so. */
template <class Condition>
void AddNumbers(AIAbstractList &list, unsigned end, const Condition &is_wanted)
{
	for (unsigned number = 0; number < end; number++) {
		if (is_wanted(number)) list.AddItem(static_cast<int32_t>(number));
	}
}

constexpr auto ALL = [](const auto *) { return true; };

/** Adds the objects of a pool of which something is so. */
template <class T, class Condition>
void AddObjects(AIAbstractList &list, const Condition &is_wanted)
{
	// The charge is for the whole pool and not for what is found, since the loop tests each object
	// even when none is added.
	_scr_account->Charge(T::GetPoolSize());
	for (const T *object : T::Iterate()) {
		if (is_wanted(object)) list.AddItem(static_cast<int32_t>(object->index));
	}
}

template <class Condition>
void AddVehicles(AIAbstractList &list, const Condition &is_wanted)
{
	// is_wanted is asked only about primary vehicles of the current company, so the conditions
	// given to this helper needn't test the owner.
	AddObjects<Vehicle>(
		list, [&](const Vehicle *v) { return v->owner == _current_company && v->IsPrimaryVehicle() && is_wanted(v); });
}

template <class Condition>
void AddVehiclesWithOrder(AIAbstractList &list, const Condition &is_wanted)
{
	// Counts the orders passed over: a vehicle whose third order fits adds 2, one with five orders
	// that don't fit adds 5. The sum is known only after the scan, and is charged then, on top of
	// the pool.
	size_t seen = 0;
	AddVehicles(list, [&](const Vehicle *v) {
		const Order *order = v->GetOrder(0);
		for (; order != nullptr && !is_wanted(v, order); order = order->next) seen++;
		return order != nullptr;
	});
	_scr_account->Charge(seen);
}

/** Adds where a vehicle's orders of a type lead to. */
void AddDestinations(AIAbstractList &list, VehicleID vehicle, OrderType type)
{
	const Vehicle *v = KnownVehicle(vehicle);
	if (v == nullptr) return;
	for (const Order *order = v->GetOrder(0); order != nullptr; order = order->next) {
		// AddItem ignores what is there already, so a station that is visited twice appears once.
		if (order->IsType(type)) list.AddItem(order->dest);
	}
}

void AddCargos(AIAbstractList &list, std::span<const CargoID> cargos)
{
	for (CargoID cargo : cargos) {
		// A slot without a cargo holds INVALID_CARGO, which would otherwise become an item.
		if (cargo != INVALID_CARGO) list.AddItem(cargo);
	}
}

bool Contains(std::span<const CargoID> cargos, CargoID cargo)
{
	return std::ranges::find(cargos, cargo) != cargos.end();
}

void AddDepots(AIAbstractList &list, TileType type)
{
	_scr_account->Charge(Depot::GetPoolSize());
	for (const Depot *depot : Depot::Iterate()) {
		// Depots of rail, road and water share one pool, so the type of the tile tells them apart.
		// The item is the tile, not the depot's index.
		if (IsTileType(depot->tile, type) && IsTileOwner(depot->tile, _current_company)) list.AddItem(depot->tile);
	}
}

void AddHangars(AIAbstractList &list)
{
	_scr_account->Charge(Station::GetPoolSize());
	for (const Station *st : Station::Iterate()) {
		if (st->owner != _current_company || st->airport_tile == INVALID_TILE) continue;
		for (const TileIndexDiffC &hangar : AirportSpec::Get(st->airport_type)->depot_table) {
			// The table holds offsets from the airport's tile. An airport with two hangars adds
			// two items.
			list.AddItem(st->airport_tile + ToTileIndexDiff(hangar));
		}
	}
}

bool IsBridgeKnown(BridgeType type) { return GetBridgeSpec(type)->avail_year <= _cur_year; }

} // namespace

void AIBridgeList(AIAbstractList &list) { AddNumbers(list, MAX_BRIDGES, IsBridgeKnown); }

void AIBridgeList_Length(AIAbstractList &list, uint32_t length)
{
	// length is unsigned: without this test, one shorter than the ramps would wrap around to a
	// huge number in the subtraction below. A bridge of nothing but ramps passes, with 0 tiles
	// between them.
	if (length < BRIDGE_RAMPS) return;
	AddNumbers(list, MAX_BRIDGES,
		[=](BridgeType type) { return CheckBridgeAvailability(type, length - BRIDGE_RAMPS).Succeeded(); });
}

void AICargoList(AIAbstractList &list)
{
	AddNumbers(list, NUM_CARGO, [](CargoID cargo) { return KnownCargo(cargo) != nullptr; });
}

void AICargoList_IndustryAccepting(AIAbstractList &list, IndustryID industry)
{
	if (const Industry *i = Industry::GetIfValid(industry)) AddCargos(list, i->accepted_cargo);
}

void AICargoList_IndustryProducing(AIAbstractList &list, IndustryID industry)
{
	if (const Industry *i = Industry::GetIfValid(industry)) AddCargos(list, i->produced_cargo);
}

void AIDepotList(AIAbstractList &list, int32_t transport_type)
{
	switch (transport_type) {
		case TRANSPORT_RAIL: return AddDepots(list, MP_RAILWAY);
		case TRANSPORT_ROAD: return AddDepots(list, MP_ROAD);
		case TRANSPORT_WATER: return AddDepots(list, MP_WATER);
		// Hangars are found through the stations and not in the depot pool, so they need a search
		// of their own.
		case TRANSPORT_AIR: return AddHangars(list);
		default: return;
	}
}

void AIEngineList(AIAbstractList &list, int32_t vehicle_type)
{
	// available_to has one bit for each company. A vehicle_type that no engine has gives an empty
	// list.
	AddObjects<Engine>(
		list, [=](const Engine *e) { return e->type == vehicle_type && HasBit(e->available_to, _current_company); });
}

void AIGroupList(AIAbstractList &list)
{
	AddObjects<Group>(list, [](const Group *g) { return g->owner == _current_company; });
}

void AIIndustryList(AIAbstractList &list) { AddObjects<Industry>(list, ALL); }

void AIIndustryList_CargoAccepting(AIAbstractList &list, CargoID cargo)
{
	AddObjects<Industry>(list, [=](const Industry *i) { return Contains(i->accepted_cargo, cargo); });
}

void AIIndustryList_CargoProducing(AIAbstractList &list, CargoID cargo)
{
	AddObjects<Industry>(list, [=](const Industry *i) { return Contains(i->produced_cargo, cargo); });
}

void AIIndustryTypeList(AIAbstractList &list)
{
	AddNumbers(list, NUM_INDUSTRYTYPES, [](IndustryType type) { return GetIndustrySpec(type)->enabled; });
}

void AIRailTypeList(AIAbstractList &list) { AddNumbers(list, RAILTYPE_END, CanUseRailType); }

void AISignList(AIAbstractList &list)
{
	AddObjects<Sign>(list, [](const Sign *sign) { return sign->owner == _current_company; });
}

void AIStationList(AIAbstractList &list, int32_t station_types)
{
	// One common bit is enough: with station_types 5, facilities 4 fit and facilities 2 don't.
	// With 0, no station fits.
	AddObjects<Station>(list,
		[=](const Station *st) { return st->owner == _current_company && (st->facilities & station_types) != 0; });
}

void AIStationList_Vehicle(AIAbstractList &list, VehicleID vehicle) { AddDestinations(list, vehicle, OT_GOTO_STATION); }

void AISubsidyList(AIAbstractList &list) { AddObjects<Subsidy>(list, ALL); }
void AITownList(AIAbstractList &list) { AddObjects<Town>(list, ALL); }
void AIVehicleList(AIAbstractList &list) { AddVehicles(list, ALL); }

void AIVehicleList_DefaultGroup(AIAbstractList &list, int32_t vehicle_type)
{
	AddVehicles(list, [=](const Vehicle *v) { return v->type == vehicle_type && v->group == DEFAULT_GROUP; });
}

void AIVehicleList_Depot(AIAbstractList &list, TileIndex tile)
{
	// The tests below read the map at this tile, so it must be a valid one.
	if (!IsValidTile(tile)) return;
	VehicleType type;
	DestinationID depot;
	if (IsAirportTile(tile)) {
		type = VEH_AIRCRAFT;
		// Depot orders of aircraft name the station. Stations and depots are numbered apart, so
		// one number can mean either, and the condition below has to compare the vehicle's type as
		// well.
		depot = GetStationIndex(tile);
	} else if (IsRailDepotTile(tile) || IsRoadDepotTile(tile) || IsShipDepotTile(tile)) {
		type = IsRailDepotTile(tile) ? VEH_TRAIN : IsRoadDepotTile(tile) ? VEH_ROAD : VEH_SHIP;
		depot = Depot::GetByTile(tile)->index;
	} else {
		return;
	}
	AddVehiclesWithOrder(list, [=](const Vehicle *v, const Order *order) {
		return v->type == type && order->IsType(OT_GOTO_DEPOT) && order->dest == depot;
	});
}

void AIVehicleList_Group(AIAbstractList &list, GroupID group)
{
	if (KnownGroup(group) != nullptr) AddVehicles(list, [=](const Vehicle *v) { return v->group == group; });
}

void AIVehicleList_SharedOrders(AIAbstractList &list, VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	if (v == nullptr) return;
	// The chain is followed from its first vehicle, because the given one may stand anywhere in it
	// and NextShared leads only forward.
	for (v = v->FirstShared(); v != nullptr; v = v->NextShared()) list.AddItem(v->index);
}

void AIVehicleList_Station(AIAbstractList &list, StationID station)
{
	if (KnownBaseStation(station) == nullptr) return;
	// Stations and waypoints are looked up by the same kind of number here, but a depot order can
	// have an equal dest, so the order's type must be tested, too.
	AddVehiclesWithOrder(list, [=](const Vehicle *, const Order *order) {
		return (order->IsType(OT_GOTO_STATION) || order->IsType(OT_GOTO_WAYPOINT)) && order->dest == station;
	});
}

void AIWaypointList(AIAbstractList &list, int32_t waypoint_types)
{
	// There is no test of the owner here: KnownWaypoint decides, and is asked only about waypoints
	// with a wanted facility.
	AddObjects<Waypoint>(list, [=](const Waypoint *wp) {
		return (wp->facilities & waypoint_types) != 0 && KnownWaypoint(wp->index) != nullptr;
	});
}

void AIWaypointList_Vehicle(AIAbstractList &list, VehicleID vehicle)
{
	AddDestinations(list, vehicle, OT_GOTO_WAYPOINT);
}
