/*
 * Sets up repeatable games in which one company builds a railway and runs coal trains over it. The
 * base constructor resets the global map, economy, engines and company, and the derived
 * constructors lay track, signals, stations and depots on that world. Nearly all building goes
 * through the game's commands, and a refused one ends the set-up with an exception. Track has to
 * lie before its signals, and depots and stations before the trains that use them. Afterwards Run
 * advances the global game and keeps the stations supplied with coal.
 */
#include "support/railway_game.h"

#include <algorithm>
#include <stdexcept>

#include "base/date_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "grid/track_func.h"
#include "industry/industry.h"
#include "industry/industry_build.h"
#include "map/bridge.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "network/tick.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_cmd.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "support/busy/business.h"
#include "town/town.h"
#include "vehicle/engine.h"
#include "vehicle/order.h"
#include "vehicle/order_cmd.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"

namespace {

constexpr CargoID COAL = 1;
constexpr IndustryType POWER_STATION = 1;

// A refused command throws, so a mistake in a layout stops at the piece that caused it. The
// message carries the number of the game's error string, not its text.
void Must(const char *what, const CommandCost &result)
{
	if (result.Succeeded()) return;
	throw std::logic_error(std::string(what) + " is refused: " + std::to_string(result.GetErrorMessage()));
}

} // namespace

RailwayGame::RailwayGame(unsigned size_x, unsigned size_y, const RailwayKind &kind) : kind(kind)
{
	AllocateMap(size_x, size_y);
	_settings_game.construction.freeform_edges = false;
	_settings_game.vehicle.wagon_speed_limits = false;
	// Each station gets its own power station but the map has one town, so several of a kind must
	// be allowed near it.
	_settings_game.economy.multiple_industry_per_town = true;
	_game_mode = GM_NORMAL;
	StartupEconomy();
	InitializeLandscape();
	InitializeClearLand();
	for (TileIndex tile = 0; tile < MapSize(); tile++) SetTileHeight(tile, 1);
	// Stations and industries are tied to a nearby town, so one has to exist before the first is
	// built.
	Town::Create(TileXY(size_x / 2, 3));

	SetupEngines();
	StartupEngines();
	Company *company = DoStartupNewCompany(false);
	company->money = 1'000'000'000;
	company->rail_types = 1 << kind.rails;
	_current_company = _local_company = company->index;
	for (EngineID model : {kind.engine, kind.wagon}) Engine::Get(model)->available_to = EVERY_COMPANY;
}

/** A power station that takes the coal. */
static void BuildPowerStation(TileIndex near)
{
	// World generation is switched on just for the attempts, and off again before a failure is
	// reported.
	_generating_world = true;
	Industry *i = nullptr;
	// Tries up to four tiles along x, from near to near + 3, and stops at the first that yields an
	// industry.
	for (unsigned step = 0; i == nullptr && step < 4; step++) i = CreateNewIndustry(near + step, POWER_STATION);
	_generating_world = false;
	if (i == nullptr) throw std::logic_error("no room for a power station");
	for (const TileIndex t : i->location) {
		// The location is a rectangle round the industry, which need not fill it, so tiles of
		// other kinds are passed over.
		if (IsTileType(t, MP_INDUSTRY)) _tile_type_industry_procs.tile_loop(t);
	}
}

StationID RailwayGame::BuildStation(TileIndex tile, unsigned platforms, unsigned length)
{
	const RailStationToBuild wish = {.rail_type = this->kind.rails,
		.platforms = static_cast<uint8_t>(platforms),
		.length = static_cast<uint8_t>(length)};
	Must("a station", Do(CMD_BUILD_RAIL_STATION, tile, wish));
	// The first row after the platforms: with three platforms at y = 30 to 32, the search starts
	// at y = 33.
	BuildPowerStation(tile + TileXY(0, platforms));
	return GetStationIndex(tile);
}

void RailwayGame::BuildDepot(TileIndex tile, DiagDirection exit)
{
	Must("a depot", Do(CMD_BUILD_TRAIN_DEPOT, tile, TrainDepotToBuild{this->kind.rails, exit}));
}

void RailwayGame::BuildTrack(TileIndex tile, Track track)
{
	Must("a track", Do(CMD_BUILD_SINGLE_RAIL, tile, TrackPiece{track, this->kind.rails}));
}

void RailwayGame::BuildDepotBeside(TileIndex track)
{
	// The depot lies one tile to the north-west and opens to the south-east onto the track.
	// TRACK_UPPER links it with the north-east side of that tile, TRACK_LEFT with the south-west
	// side.
	this->BuildDepot(track - TileXY(0, 1), DIAGDIR_SE);
	for (Track turn : {TRACK_UPPER, TRACK_LEFT}) this->BuildTrack(track, turn);
}

void RailwayGame::BuildLine(TileIndex from, TileIndex to)
{
	const TrackLine line = {.end = to, .track = TRACK_X, .rail_type = this->kind.rails, .all_or_nothing = true};
	Must("a line", Do(CMD_BUILD_RAILROAD_TRACK, from, line));
}

static void BuildSignalsAt(TileIndex tile, const SignalToBuild &signals)
{
	Must("a signal", Do(CMD_BUILD_SINGLE_SIGNAL, tile, signals));
}

void RailwayGame::BuildSignal(TileIndex tile, Trackdir td, SignalType type)
{
	BuildSignalsAt(tile, {.track = TrackdirToTrack(td), .type = type, .places = SignalAlongTrackdir(td)});
}

void RailwayGame::BuildSignals(TileIndex tile, Track track, SignalType type)
{
	BuildSignalsAt(tile, {.track = track, .type = type, .places = SignalOnTrack(track)});
}

Train *RailwayGame::StartTrain(TileIndex depot, unsigned wagons, const std::vector<StationID> &stations)
{
	// Wagons come first, because a new engine takes up the loose wagons in its depot; no command
	// here couples them. With 0 wagons the engine runs alone.
	for (unsigned i = 0; i < wagons; i++) {
		Must("a wagon", Do(CMD_BUILD_RAIL_VEHICLE, depot, VehicleToBuild{this->kind.wagon}));
	}
	Must("an engine", Do(CMD_BUILD_RAIL_VEHICLE, depot, VehicleToBuild{this->kind.engine}));
	// The global names the vehicle bought last, so it is read before anything else is bought.
	Train *train = Train::Get(_new_vehicle_id);

	for (size_t i = 0; i < stations.size(); i++) {
		Order order;
		order.MakeGoToStation(stations[i]);
		order.SetNonStopType(ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS);
		order.SetStopLocation(OSL_PLATFORM_FAR_END);
		const OrderToInsert wish = {
			.vehicle = train->index, .place = static_cast<VehicleOrderID>(i), .order = order.Pack()};
		Must("an order", Do(CMD_INSERT_ORDER, 0, wish));
	}
	// A new train stands still, and this command toggles between standing and running, so it is
	// given once, after the orders are in.
	Must("a start", Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{train->index}));
	return train;
}

void RailwayGame::Run(int ticks)
{
	constexpr unsigned COAL_A_DAY = 250;
	for (int i = 0; i < ticks; i++) {
		StateGameLoop();
		// Coal arrives on the first tick of a day. A day has 74 ticks, so Run(740) supplies each
		// station ten times.
		if (_date_fract != 0) continue;
		for (Station *st : Station::Iterate()) {
			// A list of one keeps stations from sharing: each is offered the full amount, whatever
			// stands near it.
			const StationList only_this = {st};
			MoveGoodsToStation(COAL, COAL_A_DAY, ST_INDUSTRY, INVALID_SOURCE, &only_this);
		}
	}
}

/* The line leads along x, from the stations' signals at 7 to those at 56. Second tracks lie in the next row. */

static TileIndex At(unsigned x, unsigned row = 0) { return TileXY(x, SingleTrackLine::ROW + row); }

/** Trains leave and reach it on the way to the north-east; the next one on the way back. */
static TileIndex DepotToNorthEast() { return At(16) - TileXY(0, 1); }
static TileIndex DepotToSouthWest() { return At(50, 2); }

// x grows to the south-west, so the station at x = 4 is the north-east one. The main line in row 0
// runs from 8 to 55; row 1 holds the second tracks of the loops at 9 to 21, 22 to 40 and 41 to 54.
SingleTrackLine::SingleTrackLine(const Options &options) : RailwayGame(64, 64, MAGLEV)
{
	constexpr uint8_t REDUCED = 1;
	_settings_game.pf.pathfinder_for_trains = options.pathfinder;
	_settings_game.vehicle.train_acceleration_model = options.acceleration;
	_settings_game.difficulty.vehicle_breakdowns = REDUCED;

	constexpr unsigned SMALL_HILL = 13;
	for (unsigned y = 0; y < MapSizeY(); y++) {
		// A height belongs to the northern corner of a tile. Raising 26, 27 and 28 makes tile 25
		// slope up and tile 28 slope down, which gives the tunnel its two mouths; raising 13 alone
		// makes a hill of tiles 12 and 13.
		for (unsigned x : {SMALL_HILL, 26U, 27U, 28U}) SetTileHeight(TileXY(x, y), 2);
	}
	this->north_east = this->BuildStation(At(4), 3, 3);
	this->south_west = this->BuildStation(At(57), 3, 3);
	this->BuildStationThroat(7, 8, TRACKDIR_X_SW);
	this->BuildStationThroat(56, 55, TRACKDIR_X_NE);

	this->BuildLine(At(8), At(24));
	for (unsigned row : {0, 1})
		Must("a tunnel", Do(CMD_BUILD_TUNNEL, At(25, row), TunnelToBuild{.rail_type = this->kind.rails}));
	this->BuildLine(At(29), At(44));
	constexpr BridgeType FAST = 9;
	Must("a bridge",
		Do(CMD_BUILD_BRIDGE, At(45), BridgeToBuild{.end = At(48), .type = FAST, .rail_type = this->kind.rails}));
	this->BuildLine(At(49), At(55));

	this->BuildLine(At(10, 1), At(20, 1));
	this->BuildLoop(9, 21, options.loop_signals);
	this->BuildLine(At(23, 1), At(24, 1));
	this->BuildLine(At(29, 1), At(39, 1));
	this->BuildLoop(22, 40, options.loop_signals);
	this->BuildLine(At(42, 1), At(53, 1));
	this->BuildLoop(41, 54, options.loop_signals);

	/* Long loops have room for more than one train. */
	for (unsigned x : {14, 34, 50}) this->BuildSignal(At(x), TRACKDIR_X_NE, options.loop_signals);
	// The rows differ at the last loop: in row 0 the bridge covers 45 to 48, and in row 1 the
	// depot's switches lie at 50.
	for (unsigned x : {15, 34, 47}) this->BuildSignal(At(x, 1), TRACKDIR_X_SW, options.loop_signals);

	this->BuildDepotBeside(At(16));
	this->BuildDepot(DepotToSouthWest(), DIAGDIR_NW);
	// This depot opens to the north-west, so TRACK_LOWER leads to the south-west and TRACK_RIGHT
	// to the north-east.
	for (Track track : {TRACK_LOWER, TRACK_RIGHT}) this->BuildTrack(DepotToSouthWest() - TileXY(0, 1), track);

	for (unsigned wagons : options.wagons) {
		const TileIndex depot = this->trains.size() % 2 == 0 ? DepotToNorthEast() : DepotToSouthWest();
		this->trains.push_back(this->StartTrain(depot, wagons, {this->north_east, this->south_west}));
	}
}

/** Three platforms with signals for trains that leave, and the switches that join them. */
void SingleTrackLine::BuildStationThroat(unsigned signals, unsigned switches, Trackdir out)
{
	for (unsigned platform : {0, 1, 2}) {
		this->BuildTrack(At(signals, platform), TRACK_X);
		this->BuildSignal(At(signals, platform), out, SIGTYPE_PBS);
	}
	const bool to_south_west = out == TRACKDIR_X_SW;
	// At the north-east station, TRACK_UPPER turns a train from platform 2 towards row 1, TRACK_Y
	// carries it on, and TRACK_LOWER in row 0 turns it onto the line. Platform 0 runs straight
	// through once BuildLine has laid TRACK_X there. The other station mirrors this.
	this->BuildTrack(At(switches, 2), to_south_west ? TRACK_UPPER : TRACK_LEFT);
	this->BuildTrack(At(switches, 1), to_south_west ? TRACK_UPPER : TRACK_LEFT);
	this->BuildTrack(At(switches, 1), TRACK_Y);
	this->BuildTrack(At(switches), to_south_west ? TRACK_LOWER : TRACK_RIGHT);
}

/** Joins a second track to the line. Trains to the south-west take it, the others stay on the line. */
void SingleTrackLine::BuildLoop(unsigned begin, unsigned end, SignalType signals)
{
	// The straight tracks must already lie, as the signals below stand on them: for a loop from 9
	// to 21, at x = 20 in row 1 and x = 10 in row 0, each on the last tile before its tracks join.
	this->BuildTrack(At(begin), TRACK_RIGHT);
	this->BuildTrack(At(begin, 1), TRACK_LEFT);
	this->BuildTrack(At(end, 1), TRACK_UPPER);
	this->BuildTrack(At(end), TRACK_LOWER);
	this->BuildSignal(At(end - 1, 1), TRACKDIR_X_SW, signals);
	this->BuildSignal(At(begin + 1), TRACKDIR_X_NE, signals);
}

/* The network: one long ring that winds through ten rows, there and back. */

namespace {

constexpr unsigned NUM_ROWS = 10;
constexpr unsigned WEST_BEND = 248; ///< x of the track from one row to the next
constexpr unsigned EAST_BEND = 7;
constexpr unsigned WAY_BACK = 4; ///< x of the track from the last row to the first
constexpr unsigned STATIONS_IN_ROW[] = {60, 170};
constexpr unsigned SIGNAL_DISTANCE = 8;

TileIndex AtRow(unsigned row, unsigned x, unsigned track = 0) { return TileXY(x, 12 + row * 24 + track); }
Trackdir GetWay(unsigned row) { return row % 2 == 0 ? TRACKDIR_X_SW : TRACKDIR_X_NE; }

} // namespace

RailwayNetwork::RailwayNetwork(unsigned num_trains) : RailwayGame(256, 256, OLD_RAILWAY)
{
	_settings_game.vehicle.max_trains = num_trains;
	_settings_game.difficulty.vehicle_breakdowns = 0;
	_settings_game.order.gradual_loading = false; // short stops keep the line free
	for (unsigned row = 0; row < NUM_ROWS; row++) this->BuildRow(row);
	// Closes the ring: the last row runs north-east to x = 4, and from there this track climbs
	// from y = 228 to 12, outside the bends at x = 7.
	this->BuildBend(AtRow(NUM_ROWS - 1, WAY_BACK), AtRow(0, WAY_BACK), TRACK_LEFT, TRACK_LOWER);

	for (unsigned train = 0; train < num_trains; train++) {
		const size_t home = train % this->stations.size();
		std::vector<StationID> orders;
		for (size_t i = 2; i <= this->stations.size(); i += 2) {
			// Steps of two pick one station in each row, as BuildRow adds two. With 20 stations,
			// home 3 gives 5, 7 and so on to 19, then 1, and at last 3 itself.
			orders.push_back(this->stations[(home + i) % this->stations.size()]);
		}
		this->StartTrain(this->depots[home], 5, orders);
	}
}

void RailwayNetwork::BuildBend(TileIndex from, TileIndex to, Track first, Track last)
{
	// Both ends must share x, since the loop stops on the end tile itself. The negated step wraps
	// round as an unsigned number, and adding it moves one tile to the north-west.
	const TileIndex step = from < to ? TileXY(0, 1) : -TileXY(0, 1);
	this->BuildTrack(from, first);
	const Trackdir way = from < to ? TRACKDIR_Y_SE : TRACKDIR_Y_NW;
	for (TileIndex tile = from + step; tile != to; tile += step) {
		this->BuildTrack(tile, TRACK_Y);
		// A bend from y = 12 to 36 gets signals at 16, 24 and 32.
		if (TileY(tile) % SIGNAL_DISTANCE == 0) this->BuildSignal(tile, way, SIGTYPE_PBS_ONEWAY);
	}
	this->BuildTrack(to, last);
}

void RailwayNetwork::BuildRow(unsigned row)
{
	const bool is_first = row == 0;
	const bool is_last = row == NUM_ROWS - 1;
	// The first and last rows start at x = 5 to meet the way back, the others at 8 beside their
	// bend.
	const unsigned begin = (is_first || is_last ? WAY_BACK : EAST_BEND) + 1;
	this->BuildLine(AtRow(row, begin), AtRow(row, WEST_BEND - 1));
	if (row % 2 == 0) {
		this->BuildBend(AtRow(row, WEST_BEND), AtRow(row + 1, WEST_BEND), TRACK_RIGHT, TRACK_UPPER);
	} else if (!is_last) {
		this->BuildBend(AtRow(row, EAST_BEND), AtRow(row + 1, EAST_BEND), TRACK_LOWER, TRACK_LEFT);
	}

	for (unsigned x = SIGNAL_DISTANCE * 2; x < WEST_BEND; x += SIGNAL_DISTANCE) {
		// Keeps these signals off the junctions: the station at 60 drops x = 56 and 64, the one at
		// 170 drops 168 and 176. At 56 lie the depot's switches.
		const bool is_free = std::ranges::none_of(
			STATIONS_IN_ROW, [x](unsigned station) { return x + SIGNAL_DISTANCE > station && x < station + 12; });
		if (is_free) this->BuildSignal(AtRow(row, x), GetWay(row), SIGTYPE_PBS_ONEWAY);
	}
	for (unsigned x : STATIONS_IN_ROW) this->BuildJunctions(row, x);
}

/** Two platforms beside the line, and a depot: five junctions. */
void RailwayNetwork::BuildJunctions(unsigned row, unsigned x)
{
	const unsigned end = x + 7;
	this->BuildTrack(AtRow(row, x), TRACK_RIGHT);
	for (Track track : {TRACK_LEFT, TRACK_Y}) this->BuildTrack(AtRow(row, x, 1), track);
	this->BuildTrack(AtRow(row, x, 2), TRACK_LEFT);
	this->BuildTrack(AtRow(row, end, 2), TRACK_UPPER);
	for (Track track : {TRACK_UPPER, TRACK_Y}) this->BuildTrack(AtRow(row, end, 1), track);
	this->BuildTrack(AtRow(row, end), TRACK_LOWER);

	const bool to_south_west = GetWay(row) == TRACKDIR_X_SW;
	for (unsigned track : {1, 2}) {
		for (unsigned beside : {x + 1, end - 1}) this->BuildTrack(AtRow(row, beside, track), TRACK_X);
	}
	for (unsigned track : {0, 1, 2}) {
		// Signals stand where trains leave the three parallel tracks, and one more before the
		// first switch. For x = 60 that is 66 and 59 in a row to the south-west, 61 and 68 in a
		// row to the north-east.
		this->BuildSignal(AtRow(row, to_south_west ? end - 1 : x + 1, track), GetWay(row), SIGTYPE_PBS_ONEWAY);
	}
	this->BuildSignal(AtRow(row, to_south_west ? x - 1 : end + 1), GetWay(row), SIGTYPE_PBS_ONEWAY);
	this->stations.push_back(this->BuildStation(AtRow(row, x + 2, 1), 2, 4));

	this->BuildDepotBeside(AtRow(row, x - 4));
	// Added in the same call as the station, so that one index finds both; the constructor relies
	// on this for a train's home.
	this->depots.push_back(AtRow(row, x - 4) - TileXY(0, 1));
}

RailwayLattice::RailwayLattice(unsigned lines, bool has_signals) : RailwayGame(1024, 1024, OLD_RAILWAY)
{
	constexpr unsigned DISTANCE = 16; ///< of junctions; signals stand behind each
	constexpr unsigned PLATFORM = 4;
	constexpr unsigned BEGIN = 24;
	// Three lines give junctions at 24, 40 and 56. There must be at least one, as the subtraction
	// is unsigned.
	const unsigned end = BEGIN + (lines - 1) * DISTANCE;
	_settings_game.difficulty.vehicle_breakdowns = 0;

	for (unsigned x = BEGIN; x <= end; x += DISTANCE) {
		for (unsigned y = BEGIN; y <= end; y += DISTANCE) {
			for (Track track = TRACK_X; track < TRACK_END; ++track) this->BuildTrack(TileXY(x, y), track);
			if (!has_signals) continue;
			for (const auto &[tile, track] :
				{std::pair(TileXY(x + 1, y), TRACK_X), std::pair(TileXY(x, y + 1), TRACK_Y)}) {
				this->BuildTrack(tile, track);
				this->BuildSignals(tile, track, SIGTYPE_PBS);
			}
		}
	}
	/* Not by commands, each of which would look through all tracks that hang together. */
	for (unsigned line = BEGIN; line <= end; line += DISTANCE) {
		for (unsigned along = BEGIN - 1; along <= end + 1; along++) {
			for (const auto &[tile, track] :
				{std::pair(TileXY(along, line), TRACK_BIT_X), std::pair(TileXY(line, along), TRACK_BIT_Y)}) {
				// Junctions and signal tiles are railway already and keep their tracks, which is
				// why this pass comes after them. The remaining tiles get one plain track.
				if (!IsTileType(tile, MP_RAILWAY)) MakeRailNormal(tile, _current_company, track, this->kind.rails);
			}
		}
	}

	// The lines begin at x = 23, so these platforms cover 19 to 22 and touch the first one.
	const StationID first = this->BuildStation(TileXY(BEGIN - 1 - PLATFORM, BEGIN), 1, PLATFORM);
	const StationID last = this->BuildStation(TileXY(end + 2, end), 1, PLATFORM);
	this->BuildDepotBeside(TileXY(BEGIN - 1, BEGIN));
	this->StartTrain(TileXY(BEGIN - 1, BEGIN - 1), 3, {last, first});
}
