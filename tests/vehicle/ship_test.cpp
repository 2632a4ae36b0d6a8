/** How ships move: over canals, locks and aqueducts, past buoys, in and out of depots. */
#include "vehicle/ship/ship.h"

#include <set>

#include "catalogue/texts/error.h"
#include "grid/track_func.h"
#include "map/bridge.h"
#include "map/water.h"
#include "newgrf/loader.h"
#include "station/depot.h"
#include "station/port_cmd.h"
#include "station/station.h"
#include "station/station_map.h"
#include "support/land_world.h"
#include "support/sound_world.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_tick.h"

namespace {

// Sails one freighter along a canal that has an aqueduct and a lock, and checks its place, height
// and orders on the way. SetUp shapes the land, digs the canal and buys the ship in a depot at its
// western end. Tests then add orders, start the ship with StartOrStop and move it tick by tick,
// mostly by calling its Tick alone. Some change the map beneath it and ask FindFault whether the
// state of the game is still sound.
class Ships : public LandWorld {
protected:
	static constexpr unsigned ROW = 20;
	static constexpr EngineID FREIGHTER = 211;

	/** A canal from x = 3 to 45: over a valley behind x = 10, and down a lock at x = 30. */
	void SetUp() override
	{
		LandWorld::SetUp();
		_settings_game.difficulty.vehicle_breakdowns = 0;
		// Engines have to be ready before the ship is bought below.
		SetupEngines();
		FinaliseRefitMasks();
		SetYearEngineAgingStops();
		StartupEngines();
		SetCachedEngineCounts();
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			const unsigned x = TileX(tile);
			// A tile slopes when the next corner differs. Tiles 10 and 30 fall from 2 to 1 and
			// tile 14 rises from 1 to 2, which gives the aqueduct its two heads and the lock its
			// slope.
			SetTileHeight(tile, x <= 10 || (x >= 15 && x <= 30) ? 2 : 1);
		}
		Dig(3, 9);
		EXPECT_TRUE(
			Do(CMD_BUILD_BRIDGE, At(10), BridgeToBuild{.end = At(14), .transport = TRANSPORT_WATER}).Succeeded());
		// Ends at 28, because the lock around tile 30 covers 29 to 31 itself.
		Dig(15, 28);
		EXPECT_TRUE(Do(CMD_BUILD_LOCK, At(30)).Succeeded());
		Dig(32, 45);
		EXPECT_TRUE(Do(CMD_BUILD_SHIP_DEPOT, At(4), AXIS_X).Succeeded());
		EXPECT_TRUE(Do(CMD_BUILD_SHIP, At(4), VehicleToBuild{.engine = FREIGHTER}).Succeeded());
		// Set by the purchase just made, so it is read before anything else is bought.
		this->ship = Ship::Get(_new_vehicle_id);
	}

	static TileIndex At(unsigned x) { return TileXY(x, ROW); }
	static void Dig(unsigned from, unsigned to)
	{
		EXPECT_TRUE(Do(CMD_BUILD_CANAL, At(to), WaterwayToDig{At(from)}).Succeeded());
	}

	void AddOrder(const Order &order) const
	{
		// The number of orders is the place behind the last one, so this appends.
		const OrderToInsert last = {this->ship->index, this->ship->GetNumOrders(), order.Pack()};
		EXPECT_TRUE(Do(CMD_INSERT_ORDER, 0, last).Succeeded());
	}
	void AddBuoy(unsigned x) const
	{
		EXPECT_TRUE(Do(CMD_BUILD_BUOY, At(x)).Succeeded());
		Order order;
		// The buoy must stand already, as its index comes from the tile.
		order.MakeGoToWaypoint(GetStationIndex(At(x)));
		this->AddOrder(order);
	}
	void StartOrStop() const
	{
		// The same command starts and stops. The ship is stopped when bought, so the first call
		// starts it and a second would stop it.
		EXPECT_TRUE(Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{.vehicle = this->ship->index}).Succeeded());
	}

	Ship *ship = nullptr;
};

TEST_F(Ships, SailOverLocksAndAqueducts)
{
	this->AddBuoy(43);
	this->AddBuoy(7);
	this->StartOrStop();
	std::set<unsigned> visited;
	int turns = 0;
	for (int tick = 0; tick < 20'000; tick++) {
		// Noted before the tick, so a change of order shows up right after it.
		const VehicleOrderID order = this->ship->current_order_index;
		this->ship->Tick();
		const unsigned x = this->ship->x_pos / TILE_SIZE;
		visited.insert(x);
		if (order != this->ship->current_order_index) {
			// Order 0 leads to the buoy at 43 and order 1 to the one at 7, so the ship turns at 43
			// - 3 = 40 and 7 + 3 = 10.
			EXPECT_EQ(x, order == 0 ? 40u : 10u) << "three tiles before the buoy";
			turns++;
		}
		const bool on_aqueduct = this->ship->ship_state == TRACK_BIT_WORMHOLE;
		// x = 175 is the last step on tile 10 and x = 224 the first on tile 14. On these two,
		// either state is allowed.
		const bool on_head = this->ship->x_pos == 11 * 16 - 1 || this->ship->x_pos == 14 * 16; // its inner edge
		ASSERT_TRUE(on_head || on_aqueduct == (x > 10 && x < 14)) << x;
		// The aqueduct keeps level at two steps of 8, while elsewhere the ship follows the ground.
		ASSERT_EQ(this->ship->z_pos, on_aqueduct ? 16u : GetSlopeZ(this->ship->x_pos, this->ship->y_pos)) << x;
		ASSERT_TRUE(on_aqueduct || this->ship->tile == At(x));
	}
	EXPECT_GT(turns, 4);
	// 40 - 4 + 1 = 37: each tile between the depot and the eastern turn, and none beyond.
	EXPECT_EQ(visited.size(), 37u) << "from 4 to 40";
	EXPECT_EQ(FindFault(), "");
}

/** The sea beside rails may dry up. */
TEST_F(Ships, LeaveLandThatHasRisenUnderThem)
{
	this->StartOrStop();
	for (int tick = 0; tick < 100; tick++) this->ship->Tick();
	const TileIndex risen = this->ship->tile;
	ASSERT_TRUE(IsWaterTile(risen));
	// Changes the map directly, as a command might refuse with a ship on the tile.
	MakeClear(risen, CLEAR_GRASS, 3);
	EXPECT_EQ(FindFault(), "") << "the game can be saved and loaded";
	const TileIndex beyond = risen + TileDiffXY(0, 3);
	for (const int fall : {0, 8}) { // of the land below it
		// The second round lifts the ship one level above the land, which must not let the bridge
		// through either.
		this->ship->z_pos += fall;
		EXPECT_EQ(
			Do(CMD_BUILD_BRIDGE, risen, BridgeToBuild{.end = beyond, .transport = TRANSPORT_RAIL}).GetErrorMessage(),
			TXT_ERROR_SHIP_IN_THE_WAY)
			<< "it would sail along the bridge";
	}
	EXPECT_TRUE(Do(CMD_PURCHASE_LAND_AREA, risen).Succeeded());
	EXPECT_EQ(FindFault(), "") << "also when somebody builds there";
	for (int tick = 0; tick < 1'000; tick++) this->ship->Tick();
	EXPECT_NE(this->ship->tile, risen);
}

/** Whatever somebody has built there, the game can be saved and loaded. */
TEST_F(Ships, SailOnWhereTheyHaveRunAground)
{
	const auto run_aground = [this](TileIndex tile, DiagDirection dir, Track track) {
		// Gives the point and direction at which a ship enters a tile on this track, so it stands
		// just where it could have sailed in.
		const TrackStart &start = _initial_tile_subcoord[dir][track];
		this->ship->tile = tile;
		this->ship->ship_state = TrackToTrackBits(track);
		this->ship->direction = start.direction;
		this->ship->x_pos = TileX(tile) * TILE_SIZE + start.x;
		this->ship->y_pos = TileY(tile) * TILE_SIZE + start.y;
		// The height depends on the new x and y, so it comes after them.
		this->ship->z_pos = GetSlopeZ(this->ship->x_pos, this->ship->y_pos);
		VehicleMove(this->ship, false);
	};
	const TileIndex slope = TileXY(30, 25);
	// This slope is like the one at tile 30 of the canal, where a lock could be built if the ship
	// weren't there.
	run_aground(slope, DIAGDIR_SE, TRACK_Y);
	EXPECT_EQ(Do(CMD_BUILD_LOCK, slope).GetErrorMessage(), TXT_ERROR_SHIP_IN_THE_WAY);
	EXPECT_EQ(Do(CMD_BUILD_DOCK, slope).GetErrorMessage(), TXT_ERROR_SHIP_IN_THE_WAY);
	this->ship->x_pos++;
	EXPECT_NE(FindFault(), "") << "beside its track, it would leave by another edge";

	const TileIndex lock = At(30);
	const TileIndex bridge = TileXY(10, 30);
	// Tile 14 rises towards the hill from 15 to 30, so a tunnel can begin here.
	const TileIndex tunnel = TileXY(14, 35);
	EXPECT_TRUE(Do(CMD_BUILD_BRIDGE, bridge, {.end = TileXY(14, 30), .transport = TRANSPORT_RAIL}).Succeeded());
	EXPECT_TRUE(Do(CMD_BUILD_TUNNEL, tunnel, {.transport = TRANSPORT_RAIL}).Succeeded());
	this->StartOrStop();
	for (const TileIndex tile : {lock, bridge, tunnel}) {
		for (int pathfinder = 0; pathfinder < 3; pathfinder++) {
			_settings_game.pf.pathfinder_for_ships = pathfinder;
			for (DiagDirection dir = DIAGDIR_NE; dir < DIAGDIR_END; ++dir) {
				// Takes one track after another out of the set until it is empty. Three tracks for
				// each of 4 directions, 3 pathfinders and 3 tiles make 108 runs.
				for (TrackBits tracks = DiagdirReachesTracks(dir); tracks != TRACK_BIT_NONE;) {
					const Track track = RemoveFirstTrack(&tracks);
					run_aground(tile, dir, track);
					for (int tick = 0; tick < 200; tick++) {
						this->ship->Tick();
						// Faults are looked for on every tenth tick, 20 times in a run.
						ASSERT_EQ(tick % 10 == 0 ? FindFault() : "", "") << tile << " " << int{dir} << int{track};
					}
				}
			}
		}
	}
}

TEST_F(Ships, GoOnWhereThereIsNoDock)
{
	Station *st = Station::Create(At(20));
	st->owner = this->company->index;
	st->facilities = FACILITY_DOCK;
	st->dock_tile = At(20);
	Order order;
	order.MakeGoToStation(st->index);
	order.SetStopLocation(OSL_PLATFORM_FAR_END);
	this->AddOrder(order);
	this->AddBuoy(43);
	// The dock goes after the order has been accepted but before the ship starts, so the ship has
	// to skip to the buoy.
	st->dock_tile = INVALID_TILE;
	this->StartOrStop();
	for (int tick = 0; tick < 3; tick++) this->ship->Tick();
	EXPECT_EQ(this->ship->current_order_index, 1);
	EXPECT_EQ(this->ship->dest_tile, At(43));
}

TEST_F(Ships, ComeHomeWhenTheyAreCalled)
{
	this->StartOrStop();
	for (int tick = 0; tick < 1'000; tick++) this->ship->Tick();
	EXPECT_FALSE(this->ship->IsInDepot());
	EXPECT_TRUE(Do(CMD_SELL_SHIP, 0, VehicleToSell{.vehicle = this->ship->index}).Failed());

	EXPECT_TRUE(Do(CMD_SEND_SHIP_TO_DEPOT, 0, VehicleToDepot{.id = this->ship->index}).Succeeded());
	for (int tick = 0; tick < 20'000 && !this->ship->IsInDepot(); tick++) this->ship->Tick();
	ASSERT_TRUE(this->ship->IsStoppedInDepot());
	// Read before the sale, which removes the ship.
	const Money value = this->ship->value;
	EXPECT_EQ(Do(CMD_SELL_SHIP, 0, VehicleToSell{.vehicle = this->ship->index}).GetCost(), -value);
	EXPECT_EQ(Ship::GetNumItems(), 0u);
}

/** And stay there when their owner can't pay for it. */
TEST_F(Ships, AreRefittedWhereTheirOrdersSaySo)
{
	const auto refit_to = [this](CargoID cargo) {
		// Place 1 is the depot order, since the buoy was added first.
		const OrderRefit wish{.vehicle = this->ship->index, .place = 1, .cargo = cargo};
		EXPECT_TRUE(Do(CMD_ORDER_REFIT, 0, wish).Succeeded());
	};
	const auto run_until = [](auto condition) {
		for (int tick = 0; tick < 20'000 && !condition(); tick++) CallVehicleTicks();
		// Asked again after the loop, so running out of ticks counts as a failure.
		EXPECT_TRUE(condition());
	};
	this->AddBuoy(9);
	Order order;
	order.MakeGoToDepot(Depot::GetByTile(At(4))->index, ODTF_PART_OF_ORDERS, ONSF_STOP_EVERYWHERE);
	this->AddOrder(order);
	const CargoID before = this->ship->cargo_type;
	const Money money = this->company->money;
	refit_to(CARGO_MAIL);
	this->StartOrStop();
	run_until([this] { return this->ship->cargo_type == CARGO_MAIL; });
	EXPECT_FALSE(this->ship->IsStopped());
	EXPECT_EQ(this->ship->current_order_index, 0);
	// Profit has 8 bits of fractions, so this is a loss of more than 100 in whole money. The next
	// line compares it with what the company paid.
	EXPECT_LT(this->ship->profit_this_year, -100 * 256);
	EXPECT_EQ(this->ship->profit_this_year >> 8, this->company->money - money);

	refit_to(before);
	// With no money the refit back can't be paid: the ship must stay in the depot with its mail.
	this->company->money = 0;
	run_until([this] { return this->ship->IsStoppedInDepot(); });
	EXPECT_EQ(this->ship->cargo_type, CARGO_MAIL);
}

TEST_F(Ships, LookForTheNearestDepotOfTheirOwner)
{
	EXPECT_TRUE(Do(CMD_BUILD_SHIP_DEPOT, At(24), AXIS_X).Succeeded());
	// The search starts from the tile, so setting it is enough. From 16 it is 8 tiles to the depot
	// at 24 and 12 to the one at 4.
	this->ship->tile = At(16);
	EXPECT_EQ(FindClosestShipDepot(this->ship, 0)->tile, At(24));
	// The limit includes its own distance: 8 finds the depot and 7 doesn't, while 0 sets no limit.
	EXPECT_EQ(FindClosestShipDepot(this->ship, 8)->tile, At(24));
	EXPECT_EQ(FindClosestShipDepot(this->ship, 7), nullptr);
	// 10 tiles from both depots.
	this->ship->tile = At(14);
	EXPECT_EQ(FindClosestShipDepot(this->ship, 0)->tile, At(4)) << "the older one of two";
	SetTileOwner(At(4), OWNER_NONE);
	EXPECT_EQ(FindClosestShipDepot(this->ship, 0)->tile, At(24));
	// Cuts the canal between the ship and 24; the depot at 4 has already lost its owner.
	DoClearSquare(At(19));
	EXPECT_EQ(FindClosestShipDepot(this->ship, 0), nullptr) << "no water leads there";
}

} // namespace
