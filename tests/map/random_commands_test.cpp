/**
 * Thousands of random commands on small worlds.
 *
 * Half of them make sense, the others are any numbers at all. Whatever they are, testing one changes nothing, doing it
 * costs what the test said, and the land stays whole.
 */
#include "map/random_commands.h"

#include <cstdlib>
#include <map>
#include <tuple>
#include <vector>

#include "base/bitmath_func.h"
#include "map/bridge_map.h"
#include "map/tunnelbridge_map.h"
#include "map/water.h"
#include "newgrf/loader.h"
#include "pathfinder/pathfinder.h"
#include "pathfinder/ship/chart.h"
#include "rail/block_recount.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "saveload/state_hash.h"
#include "settings/climate_type.h"
#include "settings/game_settings.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/station_recount.h"
#include "station/stop_recount.h"
#include "support/land_world.h"
#include "support/random_network.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"
#include "vehicle/vehicle_tick.h"

// Seeded from the climate at the start of the test, so a failing run can be repeated with the same
// commands.
Randomizer _dice;

namespace {

// Keeps `hash` as the state of the world after the last change that was allowed. Give compares the
// world with it after testing a command, and LetTimePass renews it once a command is done.
// Whatever else changes the world, such as Park, has to be followed by a new hash, or the next
// comparison blames a command for it.
class RandomCommands : public LandWorld, public testing::WithParamInterface<Climate> {
protected:
	// The rival has to exist before the loop, so that both companies get the rail and road types
	// and commands are not refused for want of them.
	void SetUp() override
	{
		LandWorld::SetUp();
		this->rival = DoStartupNewCompany(false);
		for (Company *c : Company::Iterate()) {
			c->rail_types = 1 << RAILTYPE_RAIL | 1 << RAILTYPE_ELECTRIC;
			c->road_types = ROADTYPES_ALL;
		}
	}

	/** A ridge along y, up to height 3, with the sea at its foot. */
	static void MakeWorld(unsigned climate)
	{
		_settings_game.game_creation.landscape = climate;
		// Climates with an even number also have void along x = 0 and y = 0, so both kinds of
		// edges are tried.
		_settings_game.construction.freeform_edges = climate % 2 == 0;
		_settings_game.economy.found_town = 2;
		InitializeDepots();
		AllocateMap(64, 64);
		InitializeLandscape();
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			const int x = TileX(tile);
			if (_settings_game.construction.freeform_edges && (x == 0 || TileY(tile) == 0)) MakeVoid(tile);
			// Heights are 0 up to x = 12, then 1, 2 and 3 at x = 15, stay at 3 until x = 45 and
			// are back at 0 from x = 48. Neighbours never differ by more than 1, which CheckTile
			// demands.
			SetTileHeight(tile, Clamp(std::min(x - 12, 48 - x), 0, 3));
		}
		// Comes after the heights, since they decide where the sea is.
		ConvertGroundTilesIntoWaterTiles();
		GenerateClearTile();
		for (unsigned y = 2; y < MapMaxY(); y++) {
			// x = 30 is on the flat top, so the line is level all along, and Park finds track
			// above the sea before any command has built some.
			MakeRailNormal(TileXY(30, y), COMPANY_FIRST, TRACK_BIT_Y, RAILTYPE_RAIL); // roads can cross it
		}
	}

	/** Roads are level or climb straight on, and only straight ones are closed one way. */
	static void CheckRoad(TileIndex tile)
	{
		const Slope tileh = GetTileSlope(tile);
		if (IsRoadDepot(tile)) {
			ASSERT_EQ(Depot::GetByTile(tile)->tile, tile);
			return;
		}
		if (IsLevelCrossing(tile)) {
			ASSERT_TRUE(HasTileRoadType(tile, ROADTYPE_ROAD)) << tile;
			ASSERT_EQ(IsCrossingBarred(tile), HasCrossingReservation(tile)) << tile;
			return;
		}
		ASSERT_NE(GetRoadTypes(tile), ROADTYPES_NONE) << tile;
		for (RoadType rt = ROADTYPE_ROAD; rt < ROADTYPE_END; ++rt) {
			const RoadBits pieces = GetRoadBits(tile, rt);
			ASSERT_EQ(pieces != ROAD_NONE, HasTileRoadType(tile, rt)) << tile;
			if (pieces == ROAD_NONE) continue;
			// CheckRoadSlope may add pieces that a slope asks for. On a finished road it must have
			// nothing to add.
			RoadBits grown = pieces;
			ASSERT_TRUE(CheckRoadSlope(tileh, &grown, ROAD_NONE, ROAD_NONE).Succeeded()) << tile;
			ASSERT_EQ(grown, pieces) << "half a ramp at " << tile;
			// A tile has one foundation, so each road type alone must ask for the same one as all
			// of them together.
			ASSERT_EQ(GetRoadFoundation(tileh, pieces), GetRoadFoundation(tileh, GetAllRoadBits(tile))) << tile;
		}
		ASSERT_TRUE(GetOneWayState(tile) == ONEWAY_NONE || IsStraightRoad(GetRoadBits(tile, ROADTYPE_ROAD))) << tile;
	}

	/** Tracks lie on what the slope allows, and only those that don't meet have signals. */
	static void CheckRails(TileIndex tile)
	{
		if (IsRailDepot(tile)) {
			ASSERT_EQ(Depot::GetByTile(tile)->tile, tile);
			return;
		}
		const TrackBits tracks = GetTrackBits(tile);
		ASSERT_NE(tracks, TRACK_BIT_NONE) << tile;
		ASSERT_NE(GetRailFoundation(GetTileSlope(tile), tracks), FOUNDATION_INVALID) << tile;
		ASSERT_EQ(HasSignals(tile), GetPresentSignals(tile) != 0) << tile;
		ASSERT_FALSE(HasSignals(tile) && TracksOverlap(tracks)) << tile;
		// Only tracks that exist can be reserved; removing a track must take its reservation
		// along.
		ASSERT_EQ(GetRailReservationTrackBits(tile) & ~tracks, 0) << tile;
	}

	/** What holds for every tile. */
	static void CheckTile(TileIndex tile)
	{
		if (IsTileType(tile, MP_VOID)) return;
		// Two sides are enough, as the other two are looked at from the neighbours there.
		for (DiagDirection side : {DIAGDIR_SW, DIAGDIR_SE}) {
			const int difference = TileHeight(tile) - TileHeight(TileAddByDiagDir(tile, side));
			ASSERT_LE(std::abs(difference), 1) << "a cliff at " << tile;
		}
		const int x = TileX(tile) * TILE_SIZE + 3;
		const int y = TileY(tile) * TILE_SIZE + 9;
		ASSERT_EQ(GetSlopeZ(x, y), _tile_type_procs[GetTileType(tile)]->get_slope_z(tile, x, y)) << tile;
		// The middle of a lock is on the slope, and its other parts are the tiles above and below.
		// Finding all three shows that no command removed a part alone.
		if (IsLockTile(tile) && GetLockPart(tile) == LOCK_PART_MIDDLE) {
			const DiagDirection up = GetLockDirection(tile);
			ASSERT_EQ(GetInclinedSlopeDirection(GetTileSlope(tile)), up) << tile;
			ASSERT_TRUE(IsLockTile(TileAddByDiagDir(tile, up))) << tile;
			ASSERT_TRUE(IsLockTile(TileAddByDiagDir(tile, ReverseDiagDir(up)))) << tile;
		}
		if (IsTileType(tile, MP_ROAD)) CheckRoad(tile);
		if (IsTileType(tile, MP_RAILWAY)) CheckRails(tile);
		if (IsShipDepotTile(tile)) {
			ASSERT_TRUE(IsShipDepotTile(GetOtherShipDepotTile(tile))) << tile;
			// A ship depot has two tiles but a single record, which is kept at the northern one.
			ASSERT_EQ(Depot::GetByTile(tile)->tile, GetShipDepotNorthTile(tile));
		}
		if (IsTileType(tile, MP_TUNNELBRIDGE)) {
			const TileIndex end = GetOtherTunnelBridgeEnd(tile);
			ASSERT_TRUE(IsTileType(end, MP_TUNNELBRIDGE)) << tile;
			ASSERT_EQ(IsBridge(end), IsBridge(tile)) << tile;
			// The ends have to find each other. A bridge that lost one end, or whose ends pair
			// with another, fails here.
			ASSERT_EQ(GetOtherTunnelBridgeEnd(end), tile);
		}
		if (IsBridgeAbove(tile)) {
			// The highest corner counts, so land raised below a bridge has to stay under it at
			// each corner.
			ASSERT_LT(GetTileMaxZ(tile), GetBridgeHeight(GetNorthernBridgeEnd(tile))) << "no room below at " << tile;
			ASSERT_EQ(GetOtherTunnelBridgeEnd(GetNorthernBridgeEnd(tile)), GetSouthernBridgeEnd(tile)) << tile;
		}
	}

	/** All that pathfinders know of rails: what lies where, whose it is, and its signals. */
	static uint64_t LayoutOfRails()
	{
		uint64_t hash = 0;
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			// Other tiles are left out, so that building a house, for example, does not count as a
			// change of rails.
			if (GetTileRailType(tile) == INVALID_RAILTYPE) continue;
			const bool plain = IsPlainRailTile(tile);
			const uint8_t m5 = plain ? _m[tile].m5 : _m[tile].m5 & 0xCF; // without reservations and barriers
			const uint8_t m3 = plain ? _m[tile].m3 : _m[tile].m3 & 0x0F; // without owners of trams
			const uint64_t signals = plain ? GB(_m[tile].m2, 0, 8) : 0;
			// Each value has bits of its own, so that a change of one cannot be hidden by another.
			// Signals and slope are 64 bits wide because they are shifted up to bit 28 and 36.
			const uint64_t rails = _m[tile].type_height >> 4 | GetTileOwner(tile) << 4 | m3 << 12 | m5 << 20 |
								   signals << 28 | static_cast<uint64_t>(GetTileSlope(tile)) << 36;
			// The tile number goes in as well, so the same track in another place gives another
			// hash.
			hash = (hash ^ rails ^ uint64_t{tile} << 44) * 0x9E3779B97F4A7C15;
			hash ^= hash >> 32;
		}
		return hash;
	}

	/** Ships have heard of all that has changed on the water. */
	static void ExpectShipsToKnowTheWater()
	{
		_chart.Open();
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			// The land itself is asked again for each tile. A command that changes water without
			// telling the chart leaves old tracks there, which shows as a difference.
			const TrackBits tracks = TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_WATER, 0));
			ASSERT_EQ(_chart.GetTracks(tile), tracks) << "ships know nothing of it at " << tile;
		}
	}

	/** Puts a train that stands still onto another track, if that is free. */
	static void Park(Train *v)
	{
		const TileIndex tile = NextTile(
			Nearby(0, 62), [](TileIndex t) { return IsPlainRailTile(t) && GetTileZ(t) > 0 && !HasSignals(t); });
		// NextTile returns its starting tile when nothing suits, so the tile is checked once more.
		if (!IsPlainRailTile(tile) || EnsureNoTrainOnTrackBits(tile, TRACK_BIT_ALL).Failed()) return;
		// Kept before the fields are overwritten, because the signals of the block that the train
		// leaves have to be updated as well.
		const TileIndex left = v->tile;
		const TrackBits left_track = v->track_bits;
		const Owner left_owner = v->owner;
		const Track track = FindFirstTrack(GetTrackBits(tile));
		// The train takes the owner of the track, as commands may have built it for either
		// company.
		v->owner = GetTileOwner(tile);
		v->track_bits = TrackToTrackBits(track);
		v->direction = TrackdirToDirection(TrackToTrackdir(track));
		v->tile = tile;
		v->x_pos = TileX(tile) * TILE_SIZE + TILE_SIZE / 2;
		v->y_pos = TileY(tile) * TILE_SIZE + TILE_SIZE / 2;
		v->z_pos = GetSlopeZ(v->x_pos, v->y_pos);
		// Needs the new coordinates, and comes before the signals, which depend on where trains
		// are.
		UpdateVehiclePosHash(v, 0, 0);
		// A train that was never parked has no track and so leaves no block behind.
		if (left_track != TRACK_BIT_NONE) AddTrackToSignalBuffer(left, FindFirstTrack(left_track), left_owner);
		AddTrackToSignalBuffer(tile, track, v->owner);
		UpdateSignalsInBuffer();
	}

	/** Some ships that are nowhere, and new engines to try out. */
	void MakeFleet() const
	{
		SetupEngines();
		FinaliseRefitMasks();
		for (Engine *e : Engine::Iterate()) {
			if (e->type != VEH_TRAIN) e->preview_rank = 1;
			if (e->type != VEH_ROAD) e->available_to = EVERY_COMPANY;
		}
		for (unsigned i = 0; i < 12; i++) {
			Ship *ship = Ship::Create();
			ship->status = VS_STOPPED;
			// Ships 0, 3, 6 and 9 belong to the rival. Sharing goes back by six, a multiple of
			// three, so ships with shared orders have the same owner. It relies on the ships being
			// created one after the other, with consecutive numbers.
			ship->owner = i % 3 == 0 ? this->rival->index : this->company->index;
			ship->engine = _engine_offsets[VEH_SHIP] + i % _engine_counts[VEH_SHIP];
			if (i >= 6) ship->AddToShared(Ship::Get(ship->index - 6));
		}
		// The ships were put together by hand, so the counts are made once all of them have an
		// owner and an engine.
		SetCachedEngineCounts();
	}

	/** Ships that left their depot are on water, and on a track that it has. */
	static void CheckShips()
	{
		for (const Ship *v : Ship::Iterate()) {
			// Ships that MakeFleet made stay at tile 0 until something places them, and those in a
			// wormhole are on no track of their tile.
			if (v->tile == 0 || v->ship_state == TRACK_BIT_WORMHOLE) continue;
			const TrackBits tracks = TrackStatusToTrackBits(GetTileTrackStatus(v->tile, TRANSPORT_WATER, 0));
			ASSERT_TRUE(v->IsInDepot() ? IsShipDepotTile(v->tile) : (tracks & v->ship_state) != 0) << v->index;
			ASSERT_EQ(TileVirtXY(v->x_pos, v->y_pos), v->tile) << v->index;
		}
	}

	using Ways = std::vector<std::tuple<Track, bool, bool, TileIndex>>;

	/** Where trains would go now. It makes them remember tracks. */
	static Ways ChooseWays(const std::vector<Train *> &trains)
	{
		Ways ways;
		for (const Train *v : trains) {
			// Trains that were never parked have nowhere to start from. They are skipped in both
			// rounds of CheckWays, so the lists still match.
			if (v->track_bits == TRACK_BIT_NONE) continue;
			const TrainPath path = DoTrainPathfind(v, v->tile, DIAGDIR_NE, TRACK_BIT_NONE, false);
			ways.emplace_back(path.track, path.found, TrainCheckReverse(v), TrainFindNearestDepot(v, 0).tile);
		}
		return ways;
	}

	/** What they remember leads them as if they had to look at all tracks again. */
	static void CheckWays(const std::vector<Train *> &trains)
	{
		// This round has to come first, as it may use what earlier calls remembered. The notice
		// then makes that stale, and the second round has to find the same ways by searching.
		const Ways remembered = ChooseWays(trains);
		ZodiNotifyTrackLayoutChange();
		ASSERT_EQ(ChooseWays(trains), remembered);
	}

	/** Groups know how many vehicles they have, and of which engines. */
	static void CheckGroups()
	{
		for (const Group *g : Group::Iterate()) {
			// Has a place for each engine of the pool, because comparing it with the group's list
			// also compares the lengths.
			std::vector<uint16_t> engines(Engine::GetPoolSize());
			unsigned vehicles = 0;
			for (const Vehicle *v : Vehicle::Iterate()) {
				if (v->group != g->index) continue;
				ASSERT_TRUE(v->owner == g->owner && v->type == g->vehicle_type) << v->index;
				// Vehicles and engines are separate sums: one that isn't primary can still count
				// for its engine.
				if (v->IsPrimaryVehicle()) vehicles++;
				if (v->IsEngineCountable()) engines[v->engine]++;
			}
			ASSERT_EQ(g->num_vehicle, vehicles) << g->index;
			ASSERT_EQ(g->num_engines, engines) << g->index;
		}
	}

	/** Gives a command and returns whether it succeeded. */
	bool Give(uint32_t cmd, const Parameters &p)
	{
		// Any failure below, also one in a helper, is reported with the command and its
		// parameters.
		SCOPED_TRACE(testing::Message() << GetCommandName(cmd) << " " << p.tile << " " << p.p1 << " " << p.p2);
		const auto run = [&](bool only_test) {
			return DoCommandPInternal({p.tile, p.p1, p.p2, cmd, nullptr, p.text}, only_test);
		};
		const CommandCost price = run(true);
		// Nothing is compared here. The hash stays as it was, so a change made by a refused
		// command shows at the next comparison.
		if (price.Failed()) return false;
		this->ExpectTheSameWorld();

		const Company *actor = Company::Get(_current_company);
		const Money money = actor->money;
		const uint64_t layout = LayoutOfRails();
		const uint32_t version = GetTrackLayoutVersion();
		const CommandCost cost = run(false);
		// A new version without a change of rails is allowed; a change without a new version would
		// leave trains with old ways.
		EXPECT_TRUE(LayoutOfRails() == layout || GetTrackLayoutVersion() != version)
			<< "pathfinders know nothing of it";
		// Commands with this flag may turn out differently from their test. What they cost must
		// still be what is taken from the company.
		if ((GetCommandFlags(cmd) & CMDF_NO_TEST) == 0) {
			EXPECT_TRUE(cost.Succeeded());
			EXPECT_EQ(cost.GetCost(), price.GetCost());
		}
		EXPECT_EQ(actor->money, money - cost.GetCost());
		ExpectSignalsToAgreeWithBlocks();
		// Looked at twice: now for the command itself, and again after the ticks, in which the
		// land may change the water too.
		ExpectShipsToKnowTheWater();
		this->LetTimePass();
		ExpectShipsToKnowTheWater();
		ExpectStationsToKnowWhereTheyAre();
		return cost.Succeeded();
	}

	/** Refused commands and tests of others, also those since the last look, have changed nothing. */
	void ExpectTheSameWorld() const { EXPECT_EQ(StateHash(), this->hash) << "a test has changed the world"; }

	/** The land lives, ships sail, and the companies get new money. */
	void LetTimePass()
	{
		{
			const ActAs nobody(OWNER_NONE);
			for (int tick = 0; tick < 16; tick++) {
				// Only the fraction goes round within a day; the date itself is not moved here.
				_date_fract = (_date_fract + 1) % DAY_TICKS;
				RunTileLoop();
				CallVehicleTicks();
			}
		}
		// Large enough that commands are seldom refused for want of money.
		for (Company *c : Company::Iterate()) c->money = 1'000'000'000;
		// Has to be last, after the ticks and the money have changed the state.
		this->hash = StateHash();
	}

	Company *rival = nullptr;
	uint64_t hash = 0; ///< of the world as it is
};

TEST_P(RandomCommands, LeaveTheWorldWhole)
{
	// About half of the 180 make sense, which gives the 90 that `expected` refers to.
	constexpr int COMMANDS_OF_EACH_KIND = 180;
	std::vector<RandomCommand> commands = LAND_COMMANDS;
	commands.insert(commands.end(), ROAD_COMMANDS.begin(), ROAD_COMMANDS.end());
	commands.insert(commands.end(), RAIL_COMMANDS.begin(), RAIL_COMMANDS.end());
	commands.insert(commands.end(), TOWN_COMMANDS.begin(), TOWN_COMMANDS.end());
	commands.insert(commands.end(), STATION_COMMANDS.begin(), STATION_COMMANDS.end());
	commands.insert(commands.end(), VEHICLE_COMMANDS.begin(), VEHICLE_COMMANDS.end());
	commands.insert(commands.end(), TRAIN_COMMANDS.begin(), TRAIN_COMMANDS.end());
	commands.insert(commands.end(), ROADVEH_COMMANDS.begin(), ROADVEH_COMMANDS.end());
	commands.insert(commands.end(), AIRCRAFT_COMMANDS.begin(), AIRCRAFT_COMMANDS.end());
	commands.insert(commands.end(), INDUSTRY_COMMANDS.begin(), INDUSTRY_COMMANDS.end());
	commands.insert(commands.end(), STOP_COMMANDS.begin(), STOP_COMMANDS.end());

	// Has to come before the first draw, and differs by climate, so that each climate gets other
	// commands.
	_dice.SetSeed(7 + this->GetParam());
	std::map<uint32_t, int> succeeded;
	MakeWorld(this->GetParam());
	std::vector<Train *> trains;
	for (unsigned i = 0; i < 8; i++) {
		trains.push_back(Train::Create());
		trains.back()->compat_rail_types = 1 << RAILTYPE_RAIL | 1 << RAILTYPE_ELECTRIC;
		trains.back()->dest_tile = TileXY(8 + i * 6, 30);
	}
	this->MakeFleet();
	this->LetTimePass();
	for (size_t i = 0; i < COMMANDS_OF_EACH_KIND * commands.size(); i++) {
		const RandomCommand &row = commands[i % commands.size()];
		// Park and ChooseWays may change the state. The world is therefore compared before them
		// and hashed again after them. The trains take turns: i = 0 parks the first, i = 16 the
		// second, and i = 128 the first again.
		if (i % 16 == 0) {
			this->ExpectTheSameWorld();
			Park(trains[i / 16 % trains.size()]);
			// Fills the memory of the pathfinder, so that CheckWays below can tell whether the one
			// command between them left something outdated in it.
			ChooseWays(trains);
			this->hash = StateHash();
		}
		const ActAs actor(Dice(4) == 0 ? this->rival->index : this->company->index);
		Parameters p;
		if (Dice(2) == 0) {
			// Draws x and y from 0 to 62, which leaves out the void at 63.
			p = row.plausible(Nearby(0, 62));
		} else {
			// The shift makes small numbers as likely as large ones: by 24, for example, at most
			// 255 is left. The left side of a shift is evaluated first, so the draws keep their
			// order on all machines.
			p.tile = _dice.Next() >> Dice(32);
			p.p1 = _dice.Next() >> Dice(32);
			p.p2 = _dice.Next() >> Dice(32);
		}
		if (this->Give(row.cmd, p)) succeeded[row.cmd]++;
		for (TileIndex tile = 0; tile < MapSize() && i % 16 == 0; tile++) CheckTile(tile);
		if (i % 16 == 0) CheckGroups();
		if (i % 16 == 0) CheckShips();
		if (i % 16 == 0) CheckWays(trains);
		if (i % 16 == 0) ExpectStopsAndNoiseToBeCounted();
		if (i % 16 == 0) ExpectRoadVehiclesToBeOnTheirWay();
		// An ASSERT in a helper leaves only that helper, so the test has to ask for failures
		// itself before it goes on with a broken world.
		if (this->HasFailure()) return;
	}
	for (const RandomCommand &row : commands) {
		// A command that never succeeded has no entry yet and gets 0 here, so it fails too.
		EXPECT_GE(succeeded[row.cmd], row.expected) << GetCommandName(row.cmd);
	}

	for (Vehicle *v : Vehicle::Iterate()) v->Destroy(); // buoys that are in use stay
	// With the vehicles gone, nobody may still hold a block of an airport.
	for (const Station *st : Station::Iterate()) EXPECT_EQ(st->airport_blocks, 0u) << st->index;

	/* A company closes, and the other one clears its stations. */
	ChangeOwnershipOfCompanyItems(this->rival->index, INVALID_OWNER);
	ExpectStationsToKnowWhereTheyAre();
	RemoveAllStations();

	/* The sea takes what belongs to anybody, and no record of a depot stays behind. */
	const ActAs sea(OWNER_WATER);
	const auto carries_way = [](TileIndex t) {
		return IsTileType(t, MP_ROAD) || IsTileType(t, MP_RAILWAY) || IsTileType(t, MP_TUNNELBRIDGE);
	};
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (carries_way(tile)) DoCommand(tile, {}, DCF_EXECUTE, CMD_LANDSCAPE_CLEAR);
		// Asked again, since the first clearing may already have emptied the tile.
		if (carries_way(tile)) DoCommand(tile, {}, DCF_EXECUTE, CMD_LANDSCAPE_CLEAR); // where they crossed
		EXPECT_FALSE(carries_way(tile)) << tile;
	}
	// The loop above cleared no ship depots, so theirs are the only records that may be left.
	for (const Depot *depot : Depot::Iterate()) EXPECT_TRUE(IsShipDepotTile(depot->tile));
}

INSTANTIATE_TEST_SUITE_P(InEveryClimate, RandomCommands,
	testing::Values(CLIMATE_TEMPERATE, CLIMATE_ARCTIC, CLIMATE_TROPIC, CLIMATE_TOYLAND));

} // namespace
