/** Aircraft of all looks in the air, in all directions, and airports at work. */
#include "base/date_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "network/tick.h"
#include "newgrf/file_numbers.h"
#include "newgrf/loader.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/port_cmd.h"
#include "station/station.h"
#include "support/scenery.h"
#include "town/town.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_position.h"
#include "worldgen/initialize_game.h"

namespace {

// Makes one part of an aircraft and hangs it behind `before`, which is null for the first. A
// rotor's state tells how it turns, that of the others where they head.
Aircraft *AddPart(Aircraft *before, AircraftSubtype subtype, VehicleStatus status)
{
	Aircraft *part = Aircraft::Create();
	part->subtype = subtype;
	part->owner = COMPANY_FIRST;
	part->status = status;
	part->state = subtype == AIR_ROTOR ? uint8_t{HRS_ROTOR_MOVING_2} : uint8_t{HEADING_FLYING};
	part->UpdateDeltaXY(DIR_N);
	if (before != nullptr) before->SetNext(part);
	return part;
}

// Puts together the chain of an aircraft without any command, so it needs no hangar, money or
// orders. The shadow comes second and a helicopter's rotor third, and the position is set once the
// chain is complete.
void PutAircraft(TileIndex tile, const Engine *e, Direction direction)
{
	constexpr int HEIGHT = 40;
	const bool is_helicopter = (e->air.plane_kind & PLANE_FIXED_WING) == 0;
	Aircraft *v = AddPart(nullptr, is_helicopter ? AIR_HELICOPTER : AIR_AEROPLANE, VS_RECOLOURED);
	v->engine = e->index;
	v->sprite_set = e->air.sprite_index;
	v->direction = direction;
	Aircraft *shadow = AddPart(v, AIR_SHADOW, VS_SHADOW);
	if (is_helicopter) AddPart(shadow, AIR_ROTOR, VS_NONE);
	SetAircraftPosition(v, TileX(tile) * TILE_SIZE, TileY(tile) * TILE_SIZE, HEIGHT);
}

/** An airport with some aircraft that fly to another one. */
Station *BuildAirport(AirportType type, TileIndex tile)
{
	const AirportToBuild airport = {.type = type, .join = {.station = NEW_STATION}};
	DoCommand(tile, airport, DCF_EXECUTE, CMD_BUILD_AIRPORT);
	return Station::GetByTile(tile);
}

void StartAircraft(EngineID engine, const Station *from, const Station *to)
{
	// The first hangar in the table is an offset from the airport's own tile.
	const TileIndexDiffC hangar = AirportSpec::Get(from->airport_type)->depot_table.front();
	const TileIndex tile = from->airport_tile + ToTileIndexDiff(hangar);
	DoCommand(tile, VehicleToBuild{engine}, DCF_EXECUTE, CMD_BUILD_AIRCRAFT);
	const VehicleID v = _new_vehicle_id;
	// Both orders go in at place 0, so the second pushes the first back: the list ends as `to`,
	// `from`, and the aircraft sets out for the other airport.
	for (const Station *st : {from, to}) {
		Order order;
		order.MakeGoToStation(st->index);
		order.SetStopLocation(OSL_PLATFORM_FAR_END);
		DoCommand(0, OrderToInsert{v, 0, order.Pack()}, DCF_EXECUTE, CMD_INSERT_ORDER);
	}
	DoCommand(0, VehicleToStartStop{v}, DCF_EXECUTE, CMD_START_STOP_VEHICLE);
}

} // namespace

// Shows each aircraft model of a climate in a row of its own, once for each direction.
void MakeSkyWithAircraft(unsigned climate)
{
	constexpr unsigned DISTANCE = 3;
	constexpr unsigned ROWS = 18;
	InitializeVehicles();
	MakeFlatLand(1);
	unsigned number = 0;
	for (const Engine *e : Engine::Iterate()) {
		// `climate` is the number of a bit in the engine's mask, not a mask itself.
		if (e->type != VEH_AIRCRAFT || (e->info.climates >> climate & 1) == 0) continue;
		// After 18 rows a new column begins 30 tiles further on. Model 20 gets x = 4 + 1 * 30 = 34
		// and y = 5 + 2 * 3 = 11.
		const TileIndex tile = TileXY(4 + number / ROWS * 30, 5 + number % ROWS * DISTANCE);
		for (Direction dir = DIR_N; dir < DIR_END; ++dir) {
			PutAircraft(tile + TileDiffXY(dir * DISTANCE, 0), e, dir);
		}
		number++;
	}
}

// Builds a new game with four airports and thirty aircraft, then lets it run for so many days.
void MakeAirportsAtWork(int days)
{
	constexpr EngineID MODELS[] = {215, 221, 223, 224, 228, 233, 249, 253, 254, 255};
	InitializeGame(64, 64, true, false);
	MakeFlatLand(1);
	_game_mode = GM_NORMAL;
	_settings_game.station.never_expire_airports = true;
	_settings_game.difficulty.vehicle_breakdowns = 0;
	_settings_game.vehicle.plane_crashes = 0;
	SetDate(ConvertYMDToDate(2010, 0, 1));
	// The towns stand at (10, 10), (10, 50), (50, 10) and (50, 50), one near each airport.
	for (unsigned i = 0; i < 4; i++) Town::Create(TileXY(10 + i / 2 * 40, 10 + i % 2 * 40))->custom_name = "Fenmouth";
	SetupEngines();
	ResetEngineData();
	FinaliseRefitMasks();
	StartupEngines();
	for (Engine *e : Engine::Iterate()) e->available_to = EVERY_COMPANY;

	Company *c = DoStartupNewCompany(false);
	c->money = 1'000'000'000;
	// Airports and aircraft below are built in this company's name, until `nobody` takes over for
	// the game loop.
	const ActAs company(c->index);
	const Station *airports[] = {
		BuildAirport(AIRPORT_INTERNATIONAL, TileXY(12, 12)),
		BuildAirport(AIRPORT_INTERCONTINENTAL, TileXY(40, 40)),
		BuildAirport(AIRPORT_COMMUTER, TileXY(42, 12)),
		BuildAirport(AIRPORT_CITY, TileXY(12, 42)),
	};
	// Each model flies three times. The way to the goal is 1 to 3 places in the list, never 0 or
	// 4, so no aircraft gets its own airport as goal: number 5 goes from 1 to (5 + 1 + 1) % 4 = 3.
	for (unsigned i = 0; i < 30; i++) StartAircraft(MODELS[i % 10], airports[i % 4], airports[(i + 1 + i / 4 % 3) % 4]);
	const ActAs nobody(OWNER_NONE);
	for (int tick = 0; tick < days * DAY_TICKS; tick++) StateGameLoop();
}
