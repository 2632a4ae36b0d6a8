/*
 * Builds a small fixed world by commands, lets it run, and keeps for each of four places a picture
 * of the moment with the most vehicles in view. MakeWorld does the building in an order that
 * matters: land first, then the company and its money, then tracks, towns, stations and vehicles,
 * and last the growth of towns and the trees, which take what ground is left. All positions are
 * fixed tile coordinates, so a change to the constants has to fit HeightAt and the building
 * functions. After a warm-up, TakePostcards compares the views at each tick.
 */
#include "support/postcards.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <string>

#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "grid/track_func.h"
#include "industry/industry_build.h"
#include "map/bridge.h"
#include "map/unmovable_map.h"
#include "map/water.h"
#include "network/tick.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/misc_settings.h"
#include "station/airport.h"
#include "station/port_cmd.h"
#include "station/station_cmd.h"
#include "support/busy/business.h"
#include "support/founder.h"
#include "town/town.h"
#include "vehicle/vehicle.h"
#include "viewport/texteff.h"
#include "viewport/viewport_type.h"
#include "worldgen/genworld.h"

namespace {

constexpr uint32_t SEED = 5;
constexpr unsigned MAP_SIZE = 128;
constexpr Year YEAR = 1998;

/* A main line along x with a track for each direction. A branch leads from it through a hill to the north-west, and all
 * three ends are loops, so trains run on for ever. A road accompanies the main line. */
constexpr unsigned OUT = 60, BACK = 61;
constexpr unsigned WEST_END = 12, EAST_END = 112;
constexpr unsigned BRANCH_OUT = 44, BRANCH_BACK = 45, BRANCH_END = 20;
// HeightAt gives the tiles in rows 50 and 39 one edge higher than the other, as tunnel entrances
// need.
constexpr unsigned HILL_FOOT = 50, HILL_BACK = 39; ///< the tunnel's entrances
constexpr unsigned MAIN_ROAD = 56;
// HeightAt knows the inlet by numbers of its own: corners 81 to 86 lie at 0, so tiles 80 and 86
// slope down to the water and can hold the heads.
constexpr unsigned SHORE_WEST = 80, SHORE_EAST = 86; ///< of the inlet that both cross, the bridges' heads
constexpr unsigned COAST = 66;

enum Models : EngineID {
	STEAM_ENGINE = 10,
	EXPRESS = 15,
	DIESEL = 17,
	COACH = 27,
	COAL_WAGON = 28,
	MAIL_WAGON = 29,
	BUS = 118,
	MAIL_VAN = 127,
	GOODS_VAN = 140,
	TANKER = 205,
	STEAM_FERRY = 206,
	MOTOR_FERRY = 207,
	FREIGHTER = 212,
	JET = 223,
	SMALL_JET = 229,
	JUMBO = 228,
	HELICOPTER = 254,
};

unsigned HeightAt(int x, int y)
{
	// Grows by one row for each column west of 74 until 14: at x = 70 the land ends at y = 70,
	// from x = 60 on westwards at 80.
	const int beach = x < 74 ? std::min(74 - x, 14) : 0; // the land reaches farther in the west
	if (y > static_cast<int>(COAST) + beach) return 0;
	if (x > 80 && x < 87 && y > 53) return 0;
	// The smallest distance from the four sides, at most 2, so the slope rises one level per tile:
	// at (44, 50) it is min(2, 1, 11, 10, 14) = 1, and the corner gets height 2. Outside the hill
	// a term is 0 or less, which the max below drops.
	const int hill = std::min({2, 51 - y, y - 39, x - 34, 58 - x});
	const int mountains = std::min((17 - y) / 2, 4);
	return 1 + std::max({0, hill, mountains});
}

void MakeLand()
{
	GenerateWorld(GW_EMPTY, MAP_SIZE, MAP_SIZE, true);
	for (unsigned y = 1; y < MapMaxY(); y++) {
		for (unsigned x = 1; x < MapMaxX(); x++) SetTileHeight(TileXY(x, y), HeightAt(x, y));
	}
	ConvertGroundTilesIntoWaterTiles();
}

void LayTrack(TileIndex tile, Track track) { Must(CMD_BUILD_SINGLE_RAIL, tile, TrackPiece{track}); }

void LayLine(TileIndex from, TileIndex to, Track track)
{
	Must(CMD_BUILD_RAILROAD_TRACK, from, TrackLine{.end = to, .track = track, .all_or_nothing = true});
}

void BuildRailBridge(unsigned row, BridgeType type)
{
	Must(CMD_BUILD_BRIDGE, TileXY(SHORE_WEST, row), BridgeToBuild{.end = TileXY(SHORE_EAST, row), .type = type});
}

void LayMainLine()
{
	constexpr BridgeType TRUSS = 7;
	for (unsigned row : {OUT, BACK}) {
		LayLine(TileXY(WEST_END + 1, row), TileXY(SHORE_WEST - 1, row), TRACK_X);
		BuildRailBridge(row, TRUSS);
		LayLine(TileXY(SHORE_EAST + 1, row), TileXY(EAST_END - 1, row), TRACK_X);
	}
	// The rows are neighbours, so one curve in each closes the loop: a train comes from x = 111 in
	// row 60, turns south-east into row 61, and there north-east, back towards the west end.
	LayTrack(TileXY(EAST_END, OUT), TRACK_RIGHT);
	LayTrack(TileXY(EAST_END, BACK), TRACK_UPPER);
	LayTrack(TileXY(WEST_END, BACK), TRACK_LEFT);
	LayTrack(TileXY(WEST_END, OUT), TRACK_LOWER);
}

void LayBranch()
{
	for (unsigned column : {BRANCH_OUT, BRANCH_BACK}) {
		// Reaches into row 60 itself, so that trains from row 61 can cross that row on their way
		// to the branch.
		LayLine(TileXY(column, HILL_FOOT + 1), TileXY(column, OUT), TRACK_Y);
		// The command gets one entrance only; the other has to come out at HILL_BACK, since the
		// track goes on right behind it.
		Must(CMD_BUILD_TUNNEL, TileXY(column, HILL_FOOT), TunnelToBuild{});
		LayLine(TileXY(column, BRANCH_END + 1), TileXY(column, HILL_BACK - 1), TRACK_Y);
	}
	LayTrack(TileXY(BRANCH_OUT, BRANCH_END), TRACK_LOWER);
	LayTrack(TileXY(BRANCH_BACK, BRANCH_END), TRACK_RIGHT);
	/* The junction: both ways to the branch, both ways back. */
	LayTrack(TileXY(BRANCH_OUT, OUT), TRACK_UPPER);
	// From row 61 north-west, straight over row 60 into the branch.
	LayTrack(TileXY(BRANCH_OUT, BACK), TRACK_LEFT);
	// Out of the branch into row 60, towards the east end.
	LayTrack(TileXY(BRANCH_BACK, OUT), TRACK_LEFT);
	// Trains that cross row 60 straight on turn here towards the west end.
	LayTrack(TileXY(BRANCH_BACK, BACK), TRACK_UPPER);
}

void BuildSignal(TileIndex tile, Trackdir way)
{
	const SignalToBuild signal = {
		.track = TrackdirToTrack(way), .type = SIGTYPE_PBS_ONEWAY, .places = SignalAlongTrackdir(way)};
	Must(CMD_BUILD_SINGLE_SIGNAL, tile, signal);
}

void BuildSignals()
{
	// These directions make the traffic circulate: row 60 runs towards growing x, row 61 back,
	// column 44 up to the hills and column 45 down. The lists leave out the junction at 44 and 45,
	// the bridge and the tunnel, and the tiles where platforms and depot tracks come later.
	for (unsigned x : {22, 27, 32, 37, 42, 51, 56, 61, 74, 79, 93, 98, 110}) BuildSignal(TileXY(x, OUT), TRACKDIR_X_SW);
	for (unsigned x : {107, 102, 97, 92, 87, 74, 69, 58, 53, 47, 38, 33, 28, 21})
		BuildSignal(TileXY(x, BACK), TRACKDIR_X_NE);
	for (unsigned y : {54, 37, 32, 22}) BuildSignal(TileXY(BRANCH_OUT, y), TRACKDIR_Y_NW);
	for (unsigned y : {28, 33, 37, 52, 58}) BuildSignal(TileXY(BRANCH_BACK, y), TRACKDIR_Y_SE);
}

TileIndex BuildPlatforms(TileIndex tile, Axis axis, uint8_t platforms)
{
	Must(CMD_BUILD_RAIL_STATION, tile, RailStationToBuild{.axis = axis, .platforms = platforms, .length = 5});
	return tile;
}

void BuildIndustry(TileIndex tile, IndustryType type)
{
	// Is set for this call alone, and reset before the check, so the throw leaves it off.
	_generating_world = true;
	const Industry *built = CreateNewIndustry(tile, type);
	_generating_world = false;
	if (built == nullptr) throw std::runtime_error("no room for industry " + std::to_string(type));
}

/** Trains of all kinds, each between two of the three ends, and through the town. */
void RunTrains()
{
	const TileIndex west = BuildPlatforms(TileXY(15, BACK), AXIS_X, 1);
	const TileIndex east = BuildPlatforms(TileXY(104, OUT), AXIS_X, 1);
	const TileIndex hills = BuildPlatforms(TileXY(BRANCH_OUT, 24), AXIS_Y, 1);
	// Two platforms cover rows 60 and 61, so trains stop here in both directions.
	const TileIndex town = BuildPlatforms(TileXY(63, OUT), AXIS_X, 2);
	const TileIndex depots[] = {TileXY(100, OUT - 1), TileXY(24, OUT - 1), TileXY(60, OUT - 1)};
	for (TileIndex depot : depots) {
		Must(CMD_BUILD_TRAIN_DEPOT, depot, TrainDepotToBuild{.exit = DIAGDIR_SE});
		// Joins the depot to row 60 in the direction of its traffic, towards growing x.
		LayTrack(depot + TileXY(0, 1), TRACK_LEFT);
	}
	static constexpr std::initializer_list<EngineID> COACHES = {COACH, COACH, COACH, COACH, COACH},
													 COAL = {COAL_WAGON, COAL_WAGON, COAL_WAGON, COAL_WAGON, COAL_WAGON,
														 COAL_WAGON},
													 MIXED = {MAIL_WAGON, MAIL_WAGON, COACH, COACH, COACH};
	BuyTrain(depots[0], EXPRESS, COACHES, {east, town, west, town});
	BuyTrain(depots[1], STEAM_ENGINE, MIXED, {east, hills});
	BuyTrain(depots[2], DIESEL, COAL, {east, hills});
	BuyTrain(depots[0], DIESEL, COAL, {hills, west});
	BuyTrain(depots[1], STEAM_ENGINE, MIXED, {town, west, hills});
	BuyTrain(depots[2], EXPRESS, COACHES, {west, hills, east});
	BuyTrain(depots[1], DIESEL, COAL, {hills, west});
	BuyTrain(depots[0], STEAM_ENGINE, COACHES, {hills, east, west});
	BuyTrain(depots[2], EXPRESS, COACHES, {hills, town});
}

void BuildRoads()
{
	constexpr BridgeType SUSPENSION = 4;
	BuildStreet(AXIS_X, 20, MAIN_ROAD, SHORE_WEST - 1);
	Must(CMD_BUILD_BRIDGE, TileXY(SHORE_WEST, MAIN_ROAD),
		BridgeToBuild{TileXY(SHORE_EAST, MAIN_ROAD), SUSPENSION, TRANSPORT_ROAD, RAILTYPE_RAIL, ROADTYPES_ROAD});
	BuildStreet(AXIS_X, SHORE_EAST + 1, MAIN_ROAD, 106);
	for (unsigned y : {44, 48, 52}) BuildStreet(AXIS_X, 56, y, 78);
	for (unsigned x : {56, 60, 64, 68, 72, 76}) BuildStreet(AXIS_Y, x, 44, MAIN_ROAD);
}

/** Between two docks and a third one that is out of sight. */
void RunShips()
{
	const TileIndex docks[] = {TileXY(SHORE_WEST, 64), TileXY(SHORE_EAST, 64), TileXY(90, COAST), TileXY(108, COAST)};
	for (TileIndex dock : docks) Must(CMD_BUILD_DOCK, dock, DockToBuild{});
	const TileIndex depot = TileXY(98, COAST + 5);
	Must(CMD_BUILD_SHIP_DEPOT, depot, ShipDepotToBuild{AXIS_X});
	for (EngineID model : {FREIGHTER, TANKER, STEAM_FERRY, MOTOR_FERRY, FREIGHTER})
		Buy(CMD_BUILD_SHIP, depot, model, {docks[0], docks[1]});
	for (EngineID model : {MOTOR_FERRY, FREIGHTER, STEAM_FERRY})
		Buy(CMD_BUILD_SHIP, depot, model, {docks[2], docks[0]});
}

void RunAircraft(TileIndex near, TileIndex far)
{
	Must(CMD_BUILD_AIRPORT, near, AirportToBuild{.type = AIRPORT_INTERNATIONAL});
	Must(CMD_BUILD_AIRPORT, far, AirportToBuild{.type = AIRPORT_CITY});
	const TileIndex hangar = near + ToTileIndexDiff(AirportSpec::Get(AIRPORT_INTERNATIONAL)->depot_table.front());
	for (EngineID model :
		{JET, SMALL_JET, JUMBO, HELICOPTER, JET, HELICOPTER, SMALL_JET, JUMBO, JET, HELICOPTER, JET, JUMBO, SMALL_JET})
		Buy(CMD_BUILD_AIRCRAFT, hangar, model, {far, near});
}

void RunRoadVehicles()
{
	const TileIndex depot = TileXY(70, MAIN_ROAD + 1);
	Must(CMD_BUILD_ROAD_DEPOT, depot, RoadDepotToBuild{DIAGDIR_NW});
	// The depot opens to the north-west, and the road tile there needs a piece that points back at
	// it.
	Must(CMD_BUILD_ROAD, TileXY(70, MAIN_ROAD), RoadToBuild{.pieces = DiagDirToRoadBits(DIAGDIR_SE)});
	const TileIndex stops[] = {TileXY(30, MAIN_ROAD), TileXY(66, MAIN_ROAD), TileXY(58, 48), TileXY(92, MAIN_ROAD)};
	for (TileIndex stop : stops) BuildStop(ROADSTOP_BUS, stop, DIAGDIR_NE);
	const TileIndex yards[] = {TileXY(34, MAIN_ROAD), TileXY(62, 52), TileXY(96, MAIN_ROAD)};
	for (TileIndex yard : yards) BuildStop(ROADSTOP_TRUCK, yard, DIAGDIR_NE);
	for (int i = 0; i < 8; i++) {
		Buy(CMD_BUILD_ROAD_VEH, depot, BUS, {stops[0], stops[1], stops[2], stops[3]});
		// Even rounds buy goods vans and odd ones mail vans; the yard in the town comes twice in
		// the orders, between the two others.
		Buy(CMD_BUILD_ROAD_VEH, depot, i % 2 ? MAIL_VAN : GOODS_VAN, {yards[0], yards[1], yards[2], yards[1]});
	}
}

void MakeWorld()
{
	constexpr uint32_t MONEY = 1'000'000'000;
	constexpr IndustryType COAL_MINE = 0, POWER_STATION = 1;
	_game_mode = GM_NORMAL;
	ChooseCalmSettings(SEED, YEAR);
	MakeLand();
	const ActAs company(DoStartupNewCompany(false)->index);
	Must(CMD_MONEY_CHEAT, 0, CheatedMoney{MONEY});
	Must(CMD_SET_COMPANY_COLOUR, 0, LiveryChange{.value = COLOUR_ORANGE});

	LayMainLine();
	LayBranch();
	BuildSignals();
	const TileIndex town = TileXY(68, 52), neighbour = TileXY(24, 40), port = TileXY(92, 64);
	FoundTown(town, 0x12345678);
	FoundTown(neighbour, 0x76543210);
	RunShips();
	FoundTown(port, 0x13572468);
	RunAircraft(TileXY(64, 37), TileXY(18, 30));
	BuildRoads();
	BuildIndustry(TileXY(47, 63), COAL_MINE);
	BuildIndustry(TileXY(40, 22), COAL_MINE);
	BuildIndustry(TileXY(104, 52), POWER_STATION);
	RunTrains();
	RunRoadVehicles();
	LetTownGrow(town, 24);
	LetTownGrow(port, 8);
	MakeUnmovable(TileXY(79, 65), UNMOVABLE_LIGHTHOUSE, OWNER_NONE);
	PlantTrees();
}

/** What a picture shows, and the vehicles that it is about. */
struct Place {
	const char *name;
	unsigned x, y;
	VehicleType subject;
};
constexpr Place PLACES[] = {{"town", 69, 55, VEH_ROAD}, {"harbour", 82, 65, VEH_SHIP}, {"junction", 46, 60, VEH_TRAIN},
	{"airport", 68, 41, VEH_AIRCRAFT}};

constexpr int WIDTH = 480, HEIGHT = 300;

ViewPort ViewOf(const Place &place)
{
	// TILE_HEIGHT stands for land one level up, the height of flat ground here.
	const Point middle = RemapCoords(place.x * TILE_SIZE, place.y * TILE_SIZE, TILE_HEIGHT);
	ViewPort vp;
	vp.width = vp.virtual_width = WIDTH;
	vp.height = vp.virtual_height = HEIGHT;
	vp.virtual_left = middle.x - WIDTH / 2;
	vp.virtual_top = middle.y - HEIGHT / 2;
	return vp;
}

/** Away from the rim and from each other. */
int CountVehicles(const ViewPort &vp, VehicleType type)
{
	constexpr int MARGIN = 20, DISTANCE = 48;
	std::vector<Point> seen;
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->type != type || !v->IsPrimaryVehicle() || (v->status & VS_HIDDEN) != 0) continue;
		const Point at = RemapCoords(v->x_pos, v->y_pos, v->z_pos);
		const int x = at.x - vp.virtual_left, y = at.y - vp.virtual_top;
		if (x < MARGIN || y < MARGIN || x >= vp.width - MARGIN || y >= vp.height - MARGIN) continue;
		// Vehicles close together count once: after one at (100, 100), another at (130, 110) is
		// only 30 + 10 = 40 away and is left out, so a queue doesn't pass for a lively scene.
		const auto is_near = [&](const Point &p) { return std::abs(p.x - x) + std::abs(p.y - y) < DISTANCE; };
		if (std::ranges::none_of(seen, is_near)) seen.push_back({x, y});
	}
	return static_cast<int>(seen.size());
}

} // namespace

std::vector<Postcard> TakePostcards()
{
	constexpr int TICKS_UNTIL_ALL_IS_BUILT = 25'000, TICKS = 20'000;
	MakeWorld();
	/* No names, and no money or loads above the vehicles. */
	_display_opt = 1 << DO_FULL_ANIMATION | 1 << DO_FULL_DETAIL;
	_settings_client.gui.loading_indicators = 0;
	for (int i = 0; i < TICKS_UNTIL_ALL_IS_BUILT; i++) StateGameLoop();

	std::vector<Postcard> cards;
	// In the order of PLACES, as the loop below pairs them by index. A place that never shows a
	// vehicle keeps an empty picture.
	for (const Place &place : PLACES) cards.push_back({place.name, {}, 0});
	for (int i = 0; i < TICKS; i++) {
		StateGameLoop();
		for (size_t k = 0; k < cards.size(); k++) {
			const ViewPort vp = ViewOf(PLACES[k]);
			const int vehicles = CountVehicles(vp, PLACES[k].subject);
			// Only a higher count draws again: of the counts 2, 3, 3, 5 the second 3 is passed
			// over, so the first tick with the most vehicles wins.
			if (vehicles <= cards[k].vehicles) continue;
			cards[k].vehicles = vehicles;
			// Removes texts that float over the view, such as incomes, before it is drawn.
			InitTextEffects();
			cards[k].picture = DrawView(vp, vp.width, vp.height);
		}
	}
	return cards;
}
