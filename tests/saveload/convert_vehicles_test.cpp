/**
 * Vehicles and orders of old games, where a whole game wouldn't show what went wrong.
 */
#include <functional>

#include <gtest/gtest.h>

#include "base/date_func.h"
#include "catalogue/texts/error.h"
#include "map/bridge_map.h"
#include "network/tick.h"
#include "saveload/after_load.h"
#include "saveload/archive.h"
#include "saveload/convert.h"
#include "saveload/old_orders.h"
#include "saveload/saveload_func.h"
#include "settings/client_settings.h"
#include "support/complete_game.h"
#include "support/sound_world.h"
#include "support/train_world.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"

namespace {

// Packs each old order as its type in the low byte and its flags in the byte above, lets
// ConvertOrders turn it into the new layout, and compares type and flags apart.
TEST(OldOrders, ToldTheSameInFewerBits)
{
	// The same bits mean other things for stations and depots: 2 is UNLOAD or IN_LIST, 4 is
	// FULL_LOAD or HALT, and SERVICE is both bits together. Only NON_STOP is shared, so a flag
	// can't be read without the type of its order.
	enum : uint8_t { TRANSFER = 1, UNLOAD = 2, FULL_LOAD = 4, NON_STOP = 8, IN_LIST = 2, HALT = 4, SERVICE = 6 };
	struct Meaning {
		int type;
		int flags;
		int new_type;
		int new_flags;
	};
	// Non-stop moves from the flags into the type, so that 0x21 becomes 0x61 and 0x02 becomes
	// 0x42. Unloading wins over a full load: both together give 0x41, the same as UNLOAD alone.
	constexpr Meaning CASES[] = {
		{OT_GOTO_STATION, 0, 0x21, 0x00},
		{OT_GOTO_STATION, TRANSFER, 0x21, 0x02},
		{OT_GOTO_STATION, UNLOAD, 0x21, 0x41},
		{OT_GOTO_STATION, FULL_LOAD | NON_STOP, 0x61, 0x30},
		{OT_GOTO_STATION, UNLOAD | FULL_LOAD, 0x21, 0x41},
		{OT_LOADING, TRANSFER | FULL_LOAD, 0x03, 0x32},
		{OT_GOTO_DEPOT, IN_LIST | NON_STOP, 0x42, 0x02},
		{OT_GOTO_DEPOT, HALT, 0x02, 0x10},
		{OT_GOTO_DEPOT, SERVICE, 0x02, 0x03},
		{OT_GOTO_WAYPOINT, NON_STOP, 0x46, 0x00},
	};
	for (const Meaning &meaning : CASES) {
		Order *order = Order::Create(static_cast<uint32_t>(meaning.flags << 8 | meaning.type));
		ConvertOrders({.major = 92});
		EXPECT_EQ(order->type, meaning.new_type) << meaning.type << ' ' << meaning.flags;
		EXPECT_EQ(order->flags, meaning.new_flags) << meaning.type << ' ' << meaning.flags;
		// ConvertOrders is given a version but no order, so the converted one has to go before the
		// next case, or it would be there to be converted a second time.
		order->Destroy();
	}

	/* Players had chosen that all trains pass the stations on their way, and that a train waits for all its cargo. */
	_settings_client.gui.sg_new_nonstop = true;
	_settings_client.gui.sg_full_load_any = false;
	// The same order as in the fourth case, which came out as 0x61 and 0x30. With these settings,
	// its meaning has to follow what the player had chosen.
	const Order *order = Order::Create(uint32_t{FULL_LOAD | NON_STOP} << 8 | OT_GOTO_STATION);
	ConvertOrders({.major = 92});
	EXPECT_EQ(order->GetNonStopType(), ONSF_NO_STOP_AT_ANY);
	EXPECT_EQ(order->GetLoadType(), OLF_FULL_LOAD);
}

// The old numbers 250, 251 and 255 are special and get today's names, two of them the same one.
// Any other state, such as 9, has to stay as it is.
TEST(OldRoadVehicles, HadOtherNumbersForDepotAndTunnel)
{
	constexpr std::pair<int, int> CASES[] = {{250, RVS_IN_DEPOT}, {251, RVS_WORMHOLE}, {255, RVS_WORMHOLE}, {9, 9}};
	RoadVehicle *rv = RoadVehicle::Create();
	for (const auto &[old, now] : CASES) {
		rv->drive_state = static_cast<uint8_t>(old);
		ConvertDriveState(rv);
		EXPECT_EQ(rv->drive_state, now) << old;
	}
}

/** They may be on the road, load, share orders and have parts. */
TEST(OldTrams, GoAndThePlayerIsTold)
{
	constexpr int MONTH = 30 * DAY_TICKS;
	PlayCompleteGame();
	for (Engine *e : Engine::Iterate()) {
		// With every road engine a tram, all road vehicles of the complete game are of the kind
		// that RemoveTrams takes away.
		if (e->type == VEH_ROAD) e->info.extra_flags |= EF_ROAD_TRAM;
	}
	RemoveTrams();
	EXPECT_EQ(_load_warning, TXT_ERROR_TRAMS_REMOVED);
	_load_warning = INVALID_STRING_ID;
	for (const Vehicle *v : Vehicle::Iterate()) EXPECT_NE(v->type, VEH_ROAD) << v->index;
	// Looked at twice: now for what the removal itself left behind, and after a month for what
	// only shows once the game has gone on.
	EXPECT_EQ(FindFault(), "");
	for (int tick = 0; tick < MONTH; tick++) StateGameLoop();
	EXPECT_EQ(FindFault(), "");
}

using OldTrains = TrainWorld;

// The old subtype was a plain number, the new one is a set of bits that also depends on the
// engine. One train is reused, as each case sets all three fields that the test varies.
TEST_F(OldTrains, HadNumbersForThePlacesOfTheirParts)
{
	enum : uint8_t { FRONT = 0, ARTICULATED = 1, PART = 2, FREE_WAGON = 4 };
	struct Part {
		EngineID engine;
		int subtype;
		int heads; ///< added to the engine's picture
		int now;
	};
	constexpr Part CASES[] = {
		{MODEL_STEAM_ENGINE, FRONT, 0, TS_FRONT | TS_ENGINE},
		{MODEL_STEAM_ENGINE, ARTICULATED, 0, TS_ARTICULATED_PART},
		{MODEL_STEAM_ENGINE, PART, 0, TS_ENGINE},
		{MODEL_TWO_HEADS, FRONT, 0, TS_FRONT | TS_ENGINE | TS_MULTIHEADED},
		{MODEL_TWO_HEADS, PART, 0, TS_ENGINE | TS_MULTIHEADED},
		{MODEL_TWO_HEADS, PART, 1, TS_MULTIHEADED},
		{MODEL_COACH, PART, 0, TS_WAGON},
		{MODEL_COACH, FREE_WAGON, 0, TS_WAGON | TS_FREE_WAGON},
	};
	Train *t = Train::Create();
	for (const Part &part : CASES) {
		t->engine = part.engine;
		t->subtype = static_cast<uint8_t>(part.subtype);
		// Both heads of a two-headed engine have the same engine and subtype as PART, so only the
		// picture tells them apart: with 0 added it is an engine, with 1 added it is the other
		// head and gets no TS_ENGINE.
		t->sprite_set = static_cast<uint8_t>(Engine::Get(part.engine)->rail.sprite_index + part.heads);
		ConvertOldMultiheadToNew(t);
		EXPECT_EQ(t->subtype, part.now) << part.engine << ' ' << part.subtype;
	}
	// No place of a part had the number 3, so the game is refused instead of guessing.
	t->subtype = 3;
	EXPECT_THROW(ConvertOldMultiheadToNew(t), SaveLoadError);
}

TEST_F(OldTrains, OfTheFirstProgramGetTodaysEngines)
{
	constexpr SavegameVersion KZQ_GAME = {.major = 0, .type = SGT_KZQ};
	constexpr EngineID NEW_STEAM_ENGINE = 8; // five engines of that program became this one
	constexpr EngineID ONLY_TODAY = 16;
	for (EngineID engine = 0; engine < 103; engine++) {
		Engine *e = Engine::Get(engine);
		// Each old engine carries its own number as reliability, which shows later where a new
		// engine got its values from: engine 8 ends with 5, so it took them from old engine 5,
		// though the train had engine 2.
		e->reliability = engine;
		// Only old engine 3 has a buyer, a single bit for one company. It is one of those merged
		// into engine 8, which is then open to every company, while engine 9 stays at 0.
		e->available_to = engine == 3 ? 0x04 : 0;
		e->flags = ENGINE_NONE;
	}
	Train *t = Train::Create();
	t->engine = 2;
	FixKZQEngines(KZQ_GAME);
	EXPECT_EQ(t->engine, NEW_STEAM_ENGINE);
	EXPECT_EQ(Engine::Get(NEW_STEAM_ENGINE)->reliability, 5);
	EXPECT_EQ(Engine::Get(NEW_STEAM_ENGINE)->available_to, EVERY_COMPANY) << "one company could buy one of them";
	EXPECT_EQ(Engine::Get(9)->available_to, 0);
	const Engine *added = Engine::Get(ONLY_TODAY);
	// The two dates count from different days, so the constant has to be added before they can be
	// compared.
	EXPECT_GE(added->intro_date + DAYS_TILL_ORIGINAL_BASE_YEAR, added->info.base_intro_date);

	// The old engines are 0 to 102, so 103 is the first number that has no counterpart.
	t->engine = 103;
	EXPECT_THROW(FixKZQEngines(KZQ_GAME), SaveLoadError);
}

TEST_F(OldTrains, DidNotKnowThatTheyWereOnABridge)
{
	const TileIndex north = TileXY(20, 10);
	const TileIndex south = TileXY(24, 10);
	// The ramps face each other along the x axis, at x 20 and 24, and the tiles 21 to 23 between
	// them are marked as lying under the bridge.
	MakeBridgeRamp(north, COMPANY_FIRST, 0, DIAGDIR_SW, TRANSPORT_RAIL, RAILTYPE_RAIL);
	MakeBridgeRamp(south, COMPANY_FIRST, 0, DIAGDIR_NE, TRANSPORT_RAIL, RAILTYPE_RAIL);
	for (TileIndex tile = north + 1; tile < south; tile++) SetBridgeMiddle(tile, AXIS_X);
	struct Place {
		int x; ///< from the northern ramp on
		int z;
		Direction direction;
		TileIndex tile; ///< now
		bool is_on_bridge;
	};
	// With 16 units to a tile, 0 to 15 is the northern ramp, 16 to 63 the middle and 64 the start
	// of the southern ramp. A train on the bridge belongs to the ramp it came from, so at 40 the
	// direction decides. The edge of a ramp counts only when heading onto the bridge: 15 does
	// towards the south-west, but not towards the north-east. Height tells a train on the bridge
	// from one below it.
	const Place CASES[] = {
		{40, 10, DIR_SW, north, true},
		{40, 10, DIR_NE, south, true},
		{40, 0, DIR_SW, north + 2, false}, // below it
		{15, 10, DIR_SW, north, true},
		{14, 10, DIR_SW, north, false},
		{15, 10, DIR_NE, north, false},
		{64, 10, DIR_NE, south, true},
	};
	Train *t = Train::Create();
	for (const Place &place : CASES) {
		t->x_pos = static_cast<int>(TileX(north) * TILE_SIZE) + place.x;
		t->y_pos = static_cast<int>(TileY(north) * TILE_SIZE) + 8;
		t->z_pos = static_cast<uint8_t>(place.z);
		t->direction = place.direction;
		// Set anew for each case, because PutVehicleOnBridge changes both the tile and the track
		// bits.
		t->tile = TileVirtXY(t->x_pos, t->y_pos);
		t->track_bits = TRACK_BIT_X;
		PutVehicleOnBridge(t);
		EXPECT_EQ(t->tile, place.tile) << place.x << ' ' << place.direction;
		EXPECT_EQ(t->track_bits, place.is_on_bridge ? TRACK_BIT_WORMHOLE : TRACK_BIT_X) << place.x;
	}

	/* A bridge without an end is none. */
	MakeTile(north, MP_CLEAR, OWNER_NONE);
	// The last case left the train at 64, so this puts it at 24, above the first middle tile and
	// still at height 10. Heading south-west, it looks for the northern ramp, which is gone.
	t->x_pos += 24 - 64;
	t->tile = TileVirtXY(t->x_pos, t->y_pos);
	t->direction = DIR_SW;
	EXPECT_THROW(PutVehicleOnBridge(t), SaveLoadError);
}

TEST_F(OldTrains, ShareOrdersWithWhomHasTheSameFirstOne)
{
	// The low byte is the type and the high byte the station, which is why the order's destination
	// is 5 below.
	constexpr uint16_t TO_STATION = 0x0501;
	for (unsigned place : {0, 1, 3}) PlaceOldOrder(place, UnpackOldOrder(TO_STATION));
	// An empty order ends a list. So the list that starts at place 0 has the orders 0 and 1, and
	// the one at place 3 has a single order.
	PlaceOldOrder(2, UnpackOldOrder(0));
	std::vector<Train *> trains;
	for (OrderID first : {0, 3, 0, 0}) {
		trains.push_back(Train::Create());
		OldFirstOrder(trains.back()) = Order::Get(first);
	}
	// In a game this old the links don't count: sharing is worked out from equal first orders, so
	// trains 0, 2 and 3 share one list and train 1 keeps its own.
	trains[1]->next_shared = trains[1]; // nonsense of those days
	constexpr SavegameVersion OLD = {.major = 5, .minor = 1};
	LinkVehicles(OLD);
	MakeOrderLists(OLD);
	EXPECT_EQ(trains[0]->GetNumOrders(), 2);
	EXPECT_EQ(trains[0]->GetOrder(1)->dest, 5);
	EXPECT_EQ(trains[0]->orders->num_vehicles, 3u);
	EXPECT_EQ(trains[2]->orders, trains[3]->orders);
	EXPECT_EQ(trains[1]->GetNumOrders(), 1);
}

// Builds one broken link at a time and expects loading to throw, where following the links could
// otherwise go on without end or end up in a vehicle of another type.
TEST_F(OldTrains, AreNoRings)
{
	Train *a = Train::Create();
	Train *b = Train::Create();
	Vehicle *rv = RoadVehicle::Create();
	rv->engine = 116;
	Order *first = Order::Create(uint32_t{OT_DUMMY});
	Order *second = Order::Create(uint32_t{OT_DUMMY});
	constexpr SavegameVersion OLD = {.major = 60};
	const auto load = [OLD] {
		LinkVehicles(OLD);
		MakeOrderLists(OLD);
	};
	// Besides the three rings, there is a train that goes on as a road vehicle, and a vehicle
	// whose first order is the second one of a chain.
	const std::function<void()> FAULTS[] = {
		[=] { a->next = b, b->next = a; },
		[=] { a->next = rv; },
		[=] { a->next_shared = b, b->next_shared = a; },
		[=] { first->next = second, second->next = first; },
		[=] { first->next = second, OldFirstOrder(a) = second; },
	};
	// Has to reset every pointer that a fault sets. A new fault that touches another one needs it
	// added here, or the next case would throw because of the last one.
	const auto mend = [=] {
		a->next = b->next = a->next_shared = b->next_shared = nullptr;
		first->next = second->next = OldFirstOrder(a) = nullptr;
	};
	for (const auto &make_fault : FAULTS) {
		make_fault();
		EXPECT_THROW(load(), SaveLoadError);
		mend();
	}
	// Shows that the vehicles and orders are sound without a fault, so that the throws above came
	// from the faults alone.
	EXPECT_NO_THROW(load());
}

} // namespace
