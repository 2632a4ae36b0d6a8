/*
 * Builds a small world around the spot that the menu's view looks at, runs it until vehicles of
 * all four types show beside the menu, and saves it. Land and sea come first, then a company with
 * enough money, since tracks, stops, docks, airports and vehicles are all built by its commands.
 * Streets have to lie before the road stops that stand on them, and the towns grow last, around
 * what is already there. The constants for middle, railway and coast tie the layout to the view,
 * so moving one of them shifts what players see.
 */
#include "support/title_game.h"

#include <cstdlib>
#include <initializer_list>
#include <stdexcept>

#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "grid/tile_map.h"
#include "map/water.h"
#include "network/tick.h"
#include "rail/rail_cmd.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "saveload/saveload_func.h"
#include "settings/game_mode.h"
#include "station/port_cmd.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "station/station_cmd.h"
#include "support/busy/business.h"
#include "support/founder.h"
#include "support/fresh_game.h"
#include "town/town.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "viewport/viewport_type.h"
#include "window/window.h"
#include "worldgen/genworld.h"

namespace {

constexpr uint32_t SEED = 1985;
constexpr unsigned MAP_SIZE = 128;
constexpr Year YEAR = 1985;

/* The menu hides the middle of the view, six tiles to each side. The railway and the coast run along x, so they cross
 * the view from its right edge to the lower left corner. */
constexpr unsigned MIDDLE = 64;
constexpr unsigned RAILWAY = 66; ///< the first of three tracks
constexpr unsigned COAST = 70;

enum Models : EngineID {
	EXPRESS = 14,
	STRONG_ENGINE = 12,
	RAILBUS = 19,
	COACH = 27,
	MAIL_WAGON = 29,
	BUS = 117,
	MAIL_VAN = 127,
	MOTOR_FERRY = 207,
	HOVERCRAFT = 208,
	FREIGHTER = 212,
	JET = 223,
	SMALL_JET = 226,
};

void MakeLand()
{
	GenerateWorld(GW_EMPTY, MAP_SIZE, MAP_SIZE, true);
	// Heights belong to the northern corners of tiles. With the corners from 71 on at 0, row 70
	// becomes the slope where the docks are built, and the rows behind it turn into sea.
	for (unsigned y = COAST + 1; y < MapSizeY(); y++) {
		for (unsigned x = 0; x < MapSizeX(); x++) SetTileHeight(TileXY(x, y), 0);
	}
	ConvertGroundTilesIntoWaterTiles();
}

/** A track with a train of its own, that stops in front of the town and at both ends. */
void OpenRailway(unsigned y, EngineID engine, std::initializer_list<EngineID> wagons)
{
	constexpr uint8_t PLATFORM = 4;
	constexpr unsigned DEPOT = 44;
	// Stations start at 45, 70 and 92 and take 4 tiles each, with the first one right at the
	// depot's exit.
	constexpr unsigned STATIONS[] = {DEPOT + 1, 70, 92};
	const TileIndex depot = TileXY(DEPOT, y);
	Must(CMD_BUILD_TRAIN_DEPOT, depot, TrainDepotToBuild{.exit = DIAGDIR_SW});
	for (unsigned x : STATIONS) Must(CMD_BUILD_RAIL_STATION, TileXY(x, y), RailStationToBuild{.length = PLATFORM});
	for (int i : {0, 1}) {
		// Track fills the gaps between the platforms: from 49 to 69 and from 74 to 91.
		const TileIndex end = TileXY(STATIONS[i + 1] - 1, y);
		Must(CMD_BUILD_RAILROAD_TRACK, TileXY(STATIONS[i] + PLATFORM, y), TrackLine{end, TRACK_X});
	}

	const TileIndex middle = TileXY(STATIONS[1], y);
	// The middle station is in the orders twice, so the train stops at the town on the way out and
	// on the way back.
	BuyTrain(depot, engine, wagons, {middle, TileXY(STATIONS[2], y), middle, TileXY(STATIONS[0], y)});
}

void OpenRoadLines()
{
	const TileIndex depot = TileXY(75, 63);
	Must(CMD_BUILD_ROAD_DEPOT, depot, RoadDepotToBuild{DIAGDIR_SE});
	// Half a road piece, towards the depot's exit, joins the depot to the street along y = 64.
	Must(CMD_BUILD_ROAD, TileXY(75, 64), RoadToBuild{.pieces = DiagDirToRoadBits(DIAGDIR_NW)});

	// The stops lie on the streets that WriteTitleGame has built before, and each faces along its
	// street: NE on those along x, SE on the one at x = 57.
	const TileIndex bus_stops[] = {TileXY(71, 64), TileXY(55, 60), TileXY(57, 51)};
	BuildStop(ROADSTOP_BUS, bus_stops[0], DIAGDIR_NE);
	BuildStop(ROADSTOP_BUS, bus_stops[1], DIAGDIR_NE);
	BuildStop(ROADSTOP_BUS, bus_stops[2], DIAGDIR_SE);
	const TileIndex mail_stops[] = {TileXY(67, 64), TileXY(55, 64), TileXY(51, 60)};
	for (TileIndex stop : mail_stops) BuildStop(ROADSTOP_TRUCK, stop, DIAGDIR_NE);
	for (int i = 0; i < 9; i++) {
		Buy(CMD_BUILD_ROAD_VEH, depot, BUS, {bus_stops[0], bus_stops[1], bus_stops[2]});
		Buy(CMD_BUILD_ROAD_VEH, depot, MAIL_VAN, {mail_stops[0], mail_stops[1], mail_stops[2]});
	}
}

void OpenHarbour()
{
	const TileIndex docks[] = {TileXY(68, COAST), TileXY(44, COAST), TileXY(88, COAST)};
	for (TileIndex dock : docks) Must(CMD_BUILD_DOCK, dock, DockToBuild{});
	// Five rows out, in open water. The dock at x = 68 is the one near the middle of the view, and
	// all ships but the freighter call there.
	const TileIndex depot = TileXY(80, COAST + 5);
	Must(CMD_BUILD_SHIP_DEPOT, depot, ShipDepotToBuild{AXIS_X});
	Buy(CMD_BUILD_SHIP, depot, MOTOR_FERRY, {docks[0], docks[1]});
	Buy(CMD_BUILD_SHIP, depot, MOTOR_FERRY, {docks[2], docks[0]});
	Buy(CMD_BUILD_SHIP, depot, MOTOR_FERRY, {docks[1], docks[0]});
	Buy(CMD_BUILD_SHIP, depot, FREIGHTER, {docks[2], docks[1]});
	Buy(CMD_BUILD_SHIP, depot, HOVERCRAFT, {docks[1], docks[0], docks[2], docks[0]});
}

void OpenAirline(TileIndex near, TileIndex far)
{
	for (TileIndex tile : {near, far}) Must(CMD_BUILD_AIRPORT, tile, AirportToBuild{.type = AIRPORT_CITY});
	// The hangar's place is an offset from the airport's northern tile. Aircraft start at the near
	// airport, so their first order is the far one.
	const TileIndex hangar = near + ToTileIndexDiff(AirportSpec::Get(AIRPORT_CITY)->depot_table.front());
	for (EngineID model : {JET, SMALL_JET, JET, SMALL_JET, JET}) Buy(CMD_BUILD_AIRCRAFT, hangar, model, {far, near});
}

constexpr Point HALF_SCREEN = {320, 240}; ///< the smallest one
constexpr Point HALF_MENU = {170, 110};

// One level up, because the land around the town lies at height 1.
Point GetMiddleOfView() { return RemapCoords(MIDDLE * TILE_SIZE, MIDDLE * TILE_SIZE, TILE_HEIGHT); }

/** Whether players see this many vehicles of a type beside the menu. */
bool AreInSight(VehicleType type, int wanted)
{
	constexpr int MARGIN = 30;
	const Point middle = GetMiddleOfView();
	for (const Vehicle *v : Vehicle::Iterate()) {
		// Only the vehicle that leads counts, so a train with five coaches is one.
		if (v->type != type || !v->IsPrimaryVehicle()) continue;
		const Point at = RemapCoords(v->x_pos, v->y_pos, v->z_pos);
		// Adding the margin to the distance keeps vehicles 30 pixels inside the screen's edge: x <
		// 320 means at most 289 pixels from the middle.
		const int x = std::abs(at.x - middle.x) + MARGIN;
		const int y = std::abs(at.y - middle.y) + MARGIN;
		// The margin counts twice here, as x already holds one: a vehicle has to be more than 200
		// pixels to the side or more than 140 up or down, which is 30 beyond the menu's edge.
		const bool beside_menu = x > HALF_MENU.x + 2 * MARGIN || y > HALF_MENU.y + 2 * MARGIN;
		if (x < HALF_SCREEN.x && y < HALF_SCREEN.y && beside_menu) wanted--;
	}
	return wanted <= 0;
}

/** The first moment that players see shows something of everything. */
void PlayUntilAllAreInSight()
{
	constexpr int PATIENCE = 100'000;
	for (int i = 0; i < PATIENCE; i++) {
		// Looked at before the first tick, so a moment that already fits is kept as it is.
		if (AreInSight(VEH_TRAIN, 2) && AreInSight(VEH_ROAD, 5) && AreInSight(VEH_SHIP, 2) &&
			AreInSight(VEH_AIRCRAFT, 1))
			return;
		StateGameLoop();
	}
	throw std::runtime_error("There is no moment with all kinds of vehicles in sight.");
}

void AimView()
{
	const Point middle = GetMiddleOfView();
	// The view is placed by its upper left corner, hence half a screen back from the middle.
	FindWindowById(WCL_MAIN_WINDOW, 0)->viewport->JumpTo(middle.x - HALF_SCREEN.x, middle.y - HALF_SCREEN.y);
}

} // namespace

void WriteTitleGame(const std::string &file)
{
	constexpr uint32_t MONEY = 1'000'000'000;
	constexpr int TICKS_UNTIL_ALL_IS_BUILT = 30'000;
	if (!PrepareToMakeWorlds()) throw std::runtime_error("The game's pictures are missing: build it first.");
	_game_mode = GM_NORMAL;
	ChooseCalmSettings(SEED, YEAR);
	MakeLand();

	const ActAs company(DoStartupNewCompany(false)->index);
	// The money comes before the loan is paid back, so that there is enough to repay all of it.
	Must(CMD_MONEY_CHEAT, 0, CheatedMoney{MONEY});
	Must(CMD_DECREASE_LOAN, 0, LoanChange{LOAN_ALL});
	Must(CMD_SET_COMPANY_COLOUR, 0, LiveryChange{.value = COLOUR_ORANGE}); // seen from afar on land and water
	const TileIndex town = TileXY(57, 60);
	const TileIndex neighbour = TileXY(20, 56);
	FoundTown(town, 0x12345678);
	FoundTown(neighbour, 0x76543210);
	OpenAirline(TileXY(59, 53), TileXY(22, 48));
	for (unsigned y : {60, 64}) BuildStreet(AXIS_X, 47, y, 77);
	// The streets are 4 tiles apart but for the gap between 57 and 65, where the near airport
	// stands.
	for (unsigned x : {49, 53, 57, 65, 69, 73}) BuildStreet(AXIS_Y, x, 50, 64);
	OpenRailway(RAILWAY, EXPRESS, {COACH, COACH, COACH, COACH, COACH});
	OpenRailway(RAILWAY + 1, STRONG_ENGINE, {MAIL_WAGON, MAIL_WAGON, COACH, COACH, COACH, COACH});
	OpenRailway(RAILWAY + 2, RAILBUS, {COACH, COACH});
	OpenHarbour();
	OpenRoadLines();
	PlantTrees();
	LetTownGrow(town, 12);
	LetTownGrow(neighbour, 3);

	for (int i = 0; i < TICKS_UNTIL_ALL_IS_BUILT; i++) StateGameLoop();
	PlayUntilAllAreInSight();
	// The view is part of what is saved, so it has to be aimed before that.
	AimView();
	if (SaveOrLoad(file, SL_SAVE, NO_DIRECTORY) != SL_OK) throw std::runtime_error(GetSaveLoadErrorString());
}
