/*
 * Brings about a game that holds everything on a list at the same moment. PlayCompleteGame lets
 * BusyGame build a world with two companies, then adds what those don't build: a helicopter, a
 * train with two heads, a level crossing, a statue and an oil rig. After that it plays single
 * ticks until FindMissingThing has nothing to name. The functions that add vehicles copy lines
 * which the current company already runs, so they need BusyGame to be done and ActAs to be in
 * force.
 */
#include "support/complete_game.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "cargo/cargopacket.h"
#include "cargo/cargopayment.h"
#include "cargo/subsidy.h"
#include "company/sign.h"
#include "grid/tile_map.h"
#include "industry/industry.h"
#include "industry/industry_build.h"
#include "industry/industrytype.h"
#include "map/animated_tile.h"
#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "map/tunnel_map.h"
#include "map/tunnelbridge_map.h"
#include "map/unmovable_map.h"
#include "map/water_map.h"
#include "rail/rail_map.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "settings/game_settings.h"
#include "station/airport.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "support/busy/business.h"
#include "support/busy_game.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/autoreplace.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/order_cmd.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_stop.h"
#include "worldgen/reset.h"

namespace {

/* What there must be. */

template <auto suits>
bool HasTile()
{
	// Ends at the first match, so a kind that is missing costs a walk over the whole map.
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (suits(tile)) return true;
	}
	return false;
}

template <StationType type>
bool HasStationTile()
{
	// The lambda uses the template's parameter and captures nothing, which lets it be a template
	// argument itself. That way each check in the table is a plain function without arguments.
	return HasTile<[](TileIndex tile) { return IsStationTypeTile(tile, type); }>();
}

// Walks the pool of a type; without a condition, one object of any sort is enough.
template <class T, auto suits = [](const T *) { return true; }>
bool Has()
{
	for (const T *object : T::Iterate()) {
		if (suits(object)) return true;
	}
	return false;
}

template <OrderType type>
bool HasOrder()
{
	// Looks through the pool of all orders, whichever vehicle they belong to.
	return Has<Order, [](const Order *order) { return order->IsType(type); }>();
}

/** What a game can hold, and whether this one does. */
constexpr struct {
	// Also ends the message of the exception when the thing never turns up, so it must read well
	// after "There are no".
	const char *name;
	bool (*is_there)();
} EVERYTHING[] = {
	{"trains", Has<Train>},
	{"trains with two heads", Has<Train, [](const Train *v) { return v->IsMultiheaded(); }>},
	{"buses and lorries", Has<RoadVehicle>},
	{"ships", Has<Ship>},
	{"aeroplanes", Has<Aircraft, [](const Aircraft *v) { return v->subtype == AIR_AEROPLANE; }>},
	{"helicopters", Has<Aircraft, [](const Aircraft *v) { return v->subtype == AIR_HELICOPTER; }>},
	{"effects", Has<EffectVehicle>},
	{"disasters", Has<DisasterVehicle>},
	{"vehicles with shared orders", Has<Vehicle, [](const Vehicle *v) { return v->next_shared != nullptr; }>},
	{"loading vehicles", Has<Station, [](const Station *st) { return !st->loading_vehicles.empty(); }>},
	{"way to stations", HasOrder<OT_GOTO_STATION>},
	{"way to depots", HasOrder<OT_GOTO_DEPOT>},
	{"way to waypoints", HasOrder<OT_GOTO_WAYPOINT>},
	{"jumps in orders", HasOrder<OT_CONDITIONAL>},
	{"animated tiles", [] { return !_animated_tile_list.empty(); }},
	{"industries", Has<Industry>},
	{"cargo", Has<CargoPacket>},
	{"payments", Has<CargoPayment>},
	{"subsidies", Has<Subsidy>},
	{"awarded subsidies", Has<Subsidy, [](const Subsidy *s) { return s->IsAwarded(); }>},
	{"signs", Has<Sign>},
	{"groups", Has<Group>},
	{"renewals", Has<EngineRenew>},
	/* These take longest to look for. */
	{"tracks", HasTile<IsPlainRailTile>},
	{"signals", HasTile<[](TileIndex tile) { return IsPlainRailTile(tile) && HasSignals(tile); }>},
	{"depots for trains", HasTile<IsRailDepotTile>},
	{"level crossings", HasTile<IsLevelCrossingTile>},
	{"depots for road vehicles", HasTile<IsRoadDepotTile>},
	{"depots for ships", HasTile<IsShipDepotTile>},
	{"locks", HasTile<IsLockTile>},
	{"tunnels", HasTile<IsTunnelTile>},
	{"bridges", HasTile<IsBridgeTile>},
	{"aqueducts", HasTile<[](TileIndex tile) {
		 // An aqueduct is a bridge that carries water, so its tiles fulfil the check for bridges
		 // too.
		 return IsBridgeTile(tile) && GetTunnelBridgeTransportType(tile) == TRANSPORT_WATER;
	 }>},
	{"fields",
		HasTile<[](TileIndex tile) { return IsTileType(tile, MP_CLEAR) && GetRawClearGround(tile) == CLEAR_FIELDS; }>},
	{"trees", HasTile<[](TileIndex tile) { return IsTileType(tile, MP_TREES); }>},
	{"houses", HasTile<[](TileIndex tile) { return IsTileType(tile, MP_HOUSE); }>},
	{"rail stations", HasStationTile<STATION_RAIL>},
	{"airports", HasStationTile<STATION_AIRPORT>},
	{"lorry stops", HasStationTile<STATION_TRUCK>},
	{"bus stops", HasStationTile<STATION_BUS>},
	{"oil rigs", HasStationTile<STATION_OILRIG>},
	{"docks", HasStationTile<STATION_DOCK>},
	{"buoys", HasStationTile<STATION_BUOY>},
	{"rail waypoints", HasStationTile<STATION_WAYPOINT>},
	{"headquarters", HasTile<[](TileIndex tile) {
		 return IsTileType(tile, MP_UNMOVABLE) && GetUnmovableType(tile) == UNMOVABLE_HQ;
	 }>},
	{"statues", HasTile<[](TileIndex tile) {
		 return IsTileType(tile, MP_UNMOVABLE) && GetUnmovableType(tile) == UNMOVABLE_STATUE;
	 }>},
	{"towers", HasTile<[](TileIndex tile) {
		 return IsTileType(tile, MP_UNMOVABLE) && GetUnmovableType(tile) == UNMOVABLE_TRANSMITTER;
	 }>},
	{"owned land", HasTile<[](TileIndex tile) {
		 return IsTileType(tile, MP_UNMOVABLE) && GetUnmovableType(tile) == UNMOVABLE_OWNED_LAND;
	 }>},
};

/** The first thing that there isn't; null when the game is complete. */
const char *FindMissingThing()
{
	// Stops at the first check that fails. As the walks over the map come last in the table, they
	// are spared for as long as a cheaper check fails.
	const auto *thing = std::ranges::find_if(EVERYTHING, [](const auto &wanted) { return !wanted.is_there(); });
	return thing != std::end(EVERYTHING) ? thing->name : nullptr;
}

/* What the busy companies don't do. */

void AddOrder(VehicleID vehicle, const Order &order)
{
	Do(CMD_INSERT_ORDER, 0, OrderToInsert{vehicle, Vehicle::Get(vehicle)->GetNumOrders(), order.Pack()});
}

/** A model of the company's that a depot sells, and that suits. */
template <typename Suits>
EngineID FindModel(VehicleType type, Suits suits)
{
	for (const Engine *e : Engine::Iterate()) {
		// Takes the first match in the order of the pool, so the choice is the same in each game.
		// Callers get INVALID_ENGINE when nothing suits.
		if (IsEngineBuildable(e->index, type, _current_company) && suits(e)) return e->index;
	}
	return INVALID_ENGINE;
}

/** Another vehicle for a line of the company's: it leaves the same depot and does the same. */
void JoinLine(Command<VehicleToBuild> cmd, TileIndex depot, EngineID model, const Vehicle *colleague)
{
	if (Do(cmd, depot, VehicleToBuild{model}).Failed()) return;
	// Kept in a variable because _new_vehicle_id is shared by everything that buys vehicles.
	const VehicleID vehicle = _new_vehicle_id;
	// A copy, not shared orders: StartExpress adds a waypoint and a jump to the new train, and its
	// colleague must not get them as well.
	Do(CMD_CLONE_ORDER, 0, OrdersToClone{vehicle, colleague->index, CO_COPY});
	Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{vehicle});
}

template <class T, typename Suits>
const T *FindOwn(Suits suits)
{
	for (const T *v : T::Iterate()) {
		// IsPrimaryVehicle leaves out wagons and other parts, which have no orders of their own to
		// copy.
		if (v->owner == _current_company && v->IsPrimaryVehicle() && suits(v)) return v;
	}
	// Throws rather than returning null, so callers use the result without a check.
	throw std::runtime_error("A company has no vehicle of a kind.");
}

void StartHelicopter()
{
	const Aircraft *plane = FindOwn<Aircraft>([](const Aircraft *) { return true; });
	// Relies on the plane's first order being one to a station, for only then is dest a station's
	// index.
	const Station *home = Station::Get(plane->orders->first->dest);
	const AirportSpec *airport = AirportSpec::Get(home->airport_type);
	const EngineID model =
		FindModel(VEH_AIRCRAFT, [](const Engine *e) { return e->air.plane_kind == PLANE_HELICOPTER; });
	// The table holds offsets from the airport's own tile; the first depot in it will do.
	JoinLine(CMD_BUILD_AIRCRAFT, home->airport_tile + ToTileIndexDiff(airport->depot_table.front()), model, plane);
}

/** A train with two heads, which passes a waypoint and leaves out stops. */
void StartExpress()
{
	TileIndex depot = INVALID_TILE;
	// The condition has a second task: it leaves the depot's tile in the variable outside. A train
	// without a depot order keeps it at INVALID_TILE and is passed over, so the depot belongs to
	// the train that is returned.
	const Train *train = FindOwn<Train>([&depot](const Train *v) {
		for (const Order *order = v->GetOrder(0); order != nullptr; order = order->next) {
			if (order->IsType(OT_GOTO_DEPOT)) depot = Depot::Get(order->dest)->tile;
		}
		return depot != INVALID_TILE;
	});
	JoinLine(CMD_BUILD_RAIL_VEHICLE, depot,
		FindModel(VEH_TRAIN, [](const Engine *e) { return e->rail.rail_kind == RAILVEH_MULTIHEAD; }), train);
	const VehicleID express = _new_vehicle_id;
	for (const Waypoint *wp : Waypoint::Iterate()) {
		// Waypoints can also be for other vehicles, such as buoys for ships, so the rail facility
		// is asked for. One is enough, hence the break below.
		if (wp->owner != _current_company || (wp->facilities & FACILITY_TRAIN) == 0) continue;
		Order order;
		order.MakeGoToWaypoint(wp->index);
		AddOrder(express, order);
		break;
	}
	Order jump;
	// A conditional order that leads back to the first one, placed at the end of the list.
	jump.MakeConditional(0);
	AddOrder(express, jump);
}

void BuildCrossing(Randomizer &dice)
{
	const auto road = [](TileIndex tile) {
		// The road must cross the track at a right angle: track along x gets a road along y. All
		// other track gets ROAD_X, and MayDo decides whether that is possible.
		return RoadToBuild{.pieces = GetTrackBits(tile) == TRACK_BIT_X ? ROAD_Y : ROAD_X};
	};
	// IsPlainRailTile must come first, because road() reads track bits, which only a rail tile
	// has.
	const TileIndex tile = FindTile(
		dice, [&](TileIndex t) { return IsPlainRailTile(t) && !HasSignals(t) && MayDo(CMD_BUILD_ROAD, t, road(t)); });
	if (tile != INVALID_TILE) Do(CMD_BUILD_ROAD, tile, road(tile));
}

void BuildStatue()
{
	for (const Town *t : Town::Iterate()) {
		// A town may refuse, so the next one is asked; the first statue ends the search.
		if (Do(CMD_DO_TOWN_ACTION, 0, TownActionToTake{t->index, TOWN_ACTION_BUILD_STATUE}).Succeeded()) return;
	}
}

void BuildOilRig()
{
	// Finds the oil rig by its rule for sites instead of a fixed number. The loop has no bound:
	// the loaded specs must contain a type with this check.
	IndustryType type = 0;
	while (_industry_specs[type].check_proc != CHECK_OIL_RIG) type++;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		// Tries tiles from the map's first corner on, and leaves it to CreateNewIndustry to refuse
		// those that don't suit.
		if (CreateNewIndustry(tile, type) != nullptr) return;
	}
}

} // namespace

void PlayCompleteGame(unsigned map_side)
{
	constexpr int PATIENCE = 50'000;
	// Must be set before BusyGame is constructed, since its constructor generates the world.
	_settings_newgame.game_creation.starting_year = 1985; // there are helicopters, and trains with two heads
	MakeNewgameSettingsLive();
	BusyGame game({.map_side = map_side, .companies = 2});
	{
		// Dice of its own, so that the search for a crossing doesn't change what the businesses of
		// the game draw later.
		Randomizer dice;
		dice.SetSeed(1985);
		// Lasts to the end of this block, so that the game doesn't run on with the first company
		// still acting.
		const ActAs company(COMPANY_FIRST);
		StartHelicopter();
		StartExpress();
		BuildCrossing(dice);
		BuildStatue();
		BuildOilRig();
	}
	for (int ticks = 0; ticks < PATIENCE; ticks++) {
		// Everything must be there at once, and things such as effects or payments last only a
		// short time. That is why the check is made before every single tick and not once a month.
		if (FindMissingThing() == nullptr) return;
		game.Run(1);
		for (Subsidy *s : Subsidy::Iterate()) {
			// Only subsidies with an even index are awarded; the odd ones are left alone, so that
			// open ones can remain beside them. Repeated each tick because new ones may be offered
			// meanwhile.
			if (s->index % 2 == 0 && !s->IsAwarded()) s->AwardTo(COMPANY_FIRST);
		}
	}
	throw std::runtime_error(std::string("There are no ") + FindMissingThing());
}
