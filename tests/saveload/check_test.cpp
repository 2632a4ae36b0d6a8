/** What a damaged savegame may tell of vehicles and their cargo, and what would crash later. */
#include <functional>
#include <stdexcept>
#include <type_traits>

#include "map/land.h"
#include "rail/rail_map.h"
#include "saveload/check.h"
#include "station/station_map.h"
#include "support/cargo_world.h"
#include "support/complete_game.h"
#include "support/sound_world.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"

// Damages a sound game in one place at a time and expects the checks to notice. The narrow checks,
// CheckLoadedCargo() and CheckLoadedGlobals(), throw a SaveLoadError, while FindFault() looks at
// the whole game and returns a text that is empty when all is well. Most damages are undone before
// the next one, so that each must be found on its own.
class CheckedVehicles : public CargoWorld {};

TEST_F(CheckedVehicles, LoadCargoOfTheirOwnWhereTheyWait)
{
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	v->cargo.Append(FromAfar(12));
	v->BeginLoading();
	// The undamaged state must pass, or the exceptions expected below would prove nothing.
	CheckLoadedCargo();

	Station *elsewhere = this->MakeStation(TileXY(30, 10));
	GoodsEntry &coal = this->station->goods[CARGO_COAL];
	// Each pair holds a damage and its repair: packets that belong to station and vehicle at once,
	// a cargo that doesn't exist, a vehicle loading at a station where it isn't, and a payment
	// without its vehicle.
	const std::pair<std::function<void()>, std::function<void()>> damages[] = {
		{[&] { coal.cargo.SavedPackets() = *v->cargo.Packets(); }, [&] { coal.cargo.SavedPackets().clear(); }},
		{[&] { v->cargo_type = 200; }, [&] { v->cargo_type = CARGO_COAL; }},
		{[&] { v->last_station = elsewhere->index; }, [&] { v->last_station = this->station->index; }},
		{[&] { v->cargo_payment->front = nullptr; }, [&] { v->cargo_payment->front = v; }},
	};
	int number = 0;
	for (const auto &[damage, repair] : damages) {
		SCOPED_TRACE(number++);
		damage();
		EXPECT_THROW(CheckLoadedCargo(), SaveLoadError);
		repair();
		// Throws if the repair was incomplete, so that no damage can hide behind the one before.
		CheckLoadedCargo();
	}
}

/** Capacities are found again after loading, when the check is over. */
TEST_F(CheckedVehicles, HaveNoRoomForWhatIsNoCargo)
{
	// The vehicle stays a road vehicle, but its engine now tells its capacity as a ship's does.
	this->engine->type = VEH_SHIP;
	this->engine->ship.capacity = 20;
	this->engine->info.cargo_type = CARGO_COAL;
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	EXPECT_EQ(GetVehicleCapacity(v), 20u);
	// This value is no index into anything kept per cargo, so the answer must be 0 without a look
	// there.
	v->cargo_type = INVALID_CARGO;
	EXPECT_EQ(GetVehicleCapacity(v), 0u);
}

/** A field of the running game gets a value that only a damaged file holds. */
template <class T>
static void ExpectRefused(T &field, std::type_identity_t<T> value)
{
	// The type comes from the field alone, so callers can pass a plain 200 or nullptr. The old
	// value is put back even when the fault isn't found, because EXPECT_NE doesn't leave the
	// function.
	const T sound = field;
	field = value;
	EXPECT_NE(FindFault(), "");
	field = sound;
}

// Returns the first vehicle that suits. It throws when there is none, so a test never goes on with
// a null pointer.
template <class T, class Suits>
static T *FindVehicle(Suits suits)
{
	for (T *v : T::Iterate()) {
		if (suits(v)) return v;
	}
	throw std::runtime_error("The game isn't complete.");
}

/** The tile loop goes on in the first block of the map; else it would come to tiles behind the last one. */
TEST(CheckedGames, GoOnWhereTheTileLoopCanBe)
{
	// The first block is 16 by 16 tiles: these lie just beyond it in x, just beyond it in y, and
	// behind the whole map.
	for (const TileIndex tile : {TileXY(16, 0), TileXY(0, 16), MapSize()}) {
		_cur_tileloop_tile = tile;
		EXPECT_THROW(CheckLoadedGlobals(), SaveLoadError) << tile;
	}
	// The last corner of that block is still a valid place.
	_cur_tileloop_tile = TileXY(15, 15);
	CheckLoadedGlobals();
}

TEST(CheckedGames, HaveStationsThatKnowTheirParts)
{
	PlayCompleteGame();
	ASSERT_EQ(FindFault(), "");
	for (BaseStation *st : BaseStation::Iterate()) {
		const uint8_t parts = st->facilities & FACILITY_IN_USE;
		// Takes away all flags of parts at once while the parts still stand on the map.
		if (parts != 0) ExpectRefused(st->facilities, static_cast<StationFacility>(st->facilities & ~FACILITY_IN_USE));
	}

	const Station *port = nullptr;
	for (const Station *st : Station::Iterate()) {
		if (st->dock_tile != INVALID_TILE && IsDockTile(st->dock_tile)) port = st;
	}
	ASSERT_NE(port, nullptr);
	// The tile in front of the dock's slope. One of its corners is raised next, which leaves the
	// dock without level water.
	const TileIndex pier = TileAddByDiagDir(port->dock_tile, GetDockDirection(port->dock_tile));
	SetTileHeight(pier, TileHeight(pier) + 1);
	EXPECT_EQ(FindFault(), "A dock that doesn't lie in the water");
}

TEST(CheckedGames, HaveVehiclesInGoodOrder)
{
	PlayCompleteGame();
	ASSERT_EQ(FindFault(), "");
	const auto is_first = [](const auto *v) { return v->IsPrimaryVehicle(); };

	// The train needs a second vehicle, because some of the damages below are done to train->next.
	Train *train = FindVehicle<Train>([](const Train *v) { return v->IsFrontEngine() && v->Next() != nullptr; });
	ExpectRefused(train->owner, OWNER_NONE);
	// At the head of a train, an engine that isn't marked as the front is refused, and so is one
	// marked as an engine and a free wagon at once. Further back, a second front is refused.
	ExpectRefused(train->subtype, TS_ENGINE);
	ExpectRefused(train->subtype, TS_ENGINE | TS_FREE_WAGON);
	ExpectRefused(train->next->subtype, TS_ENGINE | TS_FRONT);
	// The second vehicle points back to the first, so a walk along the chain would never end.
	ExpectRefused(train->next->next, train);

	// On plain rails outside a depot, the track bits, the position and the direction all have to
	// agree with the tile.
	Train *moving = FindVehicle<Train>([](const Train *v) { return !v->IsInDepot() && IsPlainRailTile(v->tile); });
	for (const TrackBits tracks : {TRACK_BIT_NONE, TRACK_BIT_CROSS, TRACK_BIT_WORMHOLE, TRACK_BIT_DEPOT}) {
		ExpectRefused(moving->track_bits, tracks);
	}
	// Picks a track that the train is certainly not on: Y if it is on X, otherwise X.
	ExpectRefused(moving->track_bits, moving->track_bits == TRACK_BIT_X ? TRACK_BIT_Y : TRACK_BIT_X);
	ExpectRefused(moving->x_pos, -1);
	ExpectRefused(moving->direction, ChangeDir(moving->direction, DIRDIFF_45LEFT));

	Ship *ship = FindVehicle<Ship>(is_first);
	// A ship has no followers, be it another ship or, in the next line, a vehicle of another kind.
	ExpectRefused(ship->next, FindVehicle<Ship>([ship](const Ship *v) { return v != ship; }));
	ExpectRefused(ship->next, train);
	ExpectRefused(ship->current_order_index, ship->GetNumOrders());
	Ship *sailing = FindVehicle<Ship>([](const Ship *v) { return !v->IsInDepot(); });
	ExpectRefused(sailing->direction, ChangeDir(sailing->direction, DIRDIFF_45LEFT));
	ExpectRefused(sailing->status, sailing->status | VS_CRASHED);

	RoadVehicle *bus = FindVehicle<RoadVehicle>(is_first);
	// An articulated part can follow a road vehicle but can't lead one; the same goes for an
	// aircraft's shadow below.
	ExpectRefused(bus->subtype, RVST_ARTICULATED_PART);
	ExpectRefused(bus->drive_state, 200);

	Aircraft *plane = FindVehicle<Aircraft>(is_first);
	ExpectRefused(plane->subtype, AIR_SHADOW);
	// An aircraft never stands alone in its chain.
	ExpectRefused(plane->next, nullptr);
	// Every field has its old value again, so nothing may be left to find.
	EXPECT_EQ(FindFault(), "");
}
