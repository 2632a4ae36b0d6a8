/*
 * Gives tests short ways to build a world by commands. ChooseCalmSettings() comes before the world
 * is made; then towns, streets and stops are built, and Buy() or BuyTrain() send vehicles between
 * those stops. Stops must exist before a vehicle is bought, because its orders are looked up by
 * their tiles. A refused command ends the test with an exception from ExpectSuccess() that names
 * the command and the place.
 */
#include "support/founder.h"

#include <stdexcept>
#include <string>

#include "map/tree.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "vehicle/order.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "worldgen/genworld.h"
#include "worldgen/reset.h"

void ChooseCalmSettings(uint32_t seed, Year year)
{
	// Everything goes back to its default first, so a test must make its own changes after this
	// call, not before.
	_settings_newgame = {};
	_settings_newgame.game_creation.generation_seed = seed;
	_settings_newgame.game_creation.starting_year = year;
	_settings_newgame.difficulty.vehicle_breakdowns = 0;
	_settings_newgame.difficulty.disasters = 0;
	_settings_newgame.vehicle.never_expire_vehicles = true;
	_settings_newgame.vehicle.plane_crashes = 0;
	_settings_newgame.economy.inflation = false;
	_settings_newgame.economy.found_town = 2;
	_settings_newgame.economy.mod_road_rebuild = false;
	_settings_newgame.economy.town_growth_rate = 0;
	MakeNewgameSettingsLive(); // a world begins on the running game's date
}

void ExpectSuccess(const CommandCost &cost, uint32_t cmd, TileIndex tile)
{
	if (cost.Succeeded()) return;
	// The reason is given as the number of the message, not its text. Commands that need no place
	// are given on tile 0 and read "at 0, 0".
	throw std::runtime_error(std::string(GetCommandName(cmd)) + " at " + std::to_string(TileX(tile)) + ", " +
							 std::to_string(TileY(tile)) + " was refused: " + std::to_string(cost.GetErrorMessage()));
}

void FoundTown(TileIndex tile, uint32_t name)
{
	Must(CMD_FOUND_TOWN, tile, TownToFound{.size = TS_SMALL, .layout = TL_3X3_GRID, .name_seed = name});
}

void LetTownGrow(TileIndex centre, int steps)
{
	// Picks the nearest town anew for each step, so `centre` needn't be exact, but no other town
	// may be closer.
	for (int i = 0; i < steps; i++) ExpandTown(CalcClosestTownFromTile(centre));
}

void PlantTrees()
{
	// Trees are planted as during the making of a world; the flag must be down again before play
	// goes on.
	_generating_world = true;
	GenerateTrees();
	_generating_world = false;
}

void BuildStreet(Axis axis, unsigned x, unsigned y, unsigned end)
{
	// `end` is a coordinate along the axis. From x = 10, y = 5 with an end of 20, the street leads
	// to 20, 5 along AXIS_X and to 10, 20 along the other.
	const TileIndex last = axis == AXIS_X ? TileXY(end, y) : TileXY(x, end);
	Do(CMD_BUILD_LONG_ROAD, TileXY(x, y), RoadLine{.end = last, .axis = axis, .ends_in_far_half = true});
}

void BuildStop(RoadStopType type, TileIndex tile, DiagDirection direction)
{
	// Each stop asks for a station of its own, so that orders can tell it from its neighbours.
	const StationToJoin new_one = {NEW_STATION, true};
	Must(CMD_BUILD_ROAD_STOP, tile,
		RoadStopToBuild{.type = type, .drive_through = true, .direction = direction, .join = new_one});
}

static void AddOrders(VehicleID vehicle, std::initializer_list<TileIndex> stops)
{
	const VehicleType type = Vehicle::Get(vehicle)->type;
	for (TileIndex stop : stops) {
		Order order;
		order.MakeGoToStation(Station::GetByTile(stop)->index);
		// Only trains and road vehicles pass through stations on their way to another; ships and
		// aircraft keep the default.
		if (type == VEH_TRAIN || type == VEH_ROAD) order.SetNonStopType(ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS);
		order.SetStopLocation(OSL_PLATFORM_FAR_END);
		Must(CMD_INSERT_ORDER, 0, OrderToInsert{vehicle, Vehicle::Get(vehicle)->GetNumOrders(), order.Pack()});
	}
}

// The orders are complete before the vehicle sets out. The command switches between standing and
// running, so this is for a vehicle that stands, as a new one does in its depot.
void Start(VehicleID vehicle, std::initializer_list<TileIndex> stops)
{
	AddOrders(vehicle, stops);
	Must(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{vehicle});
}

void Buy(Command<VehicleToBuild> cmd, TileIndex depot, EngineID model, std::initializer_list<TileIndex> stops)
{
	Must(cmd, depot, VehicleToBuild{model});
	// The number must be used before anything else is bought, as the global holds only the latest
	// vehicle.
	Start(_new_vehicle_id, stops);
}

void BuyTrain(
	TileIndex depot, EngineID engine, std::initializer_list<EngineID> wagons, std::initializer_list<TileIndex> stops)
{
	// The wagons come first and the engine last, so `_new_vehicle_id` names the engine when Buy()
	// hands out the orders. No command couples them here: the train relies on the game to join
	// waiting wagons to an engine bought in the same depot.
	for (EngineID wagon : wagons) Must(CMD_BUILD_RAIL_VEHICLE, depot, VehicleToBuild{wagon});
	Buy(CMD_BUILD_RAIL_VEHICLE, depot, engine, stops);
}
