/** What a damaged savegame may tell of vehicles and their cargo, and what would crash later. */
#include <functional>

#include "saveload/check.h"
#include "support/cargo_world.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"

class CheckedVehicles : public CargoWorld {};

TEST_F(CheckedVehicles, LoadCargoOfTheirOwnWhereTheyWait)
{
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	v->cargo.Append(FromAfar(12));
	v->BeginLoading();
	CheckLoadedCargo();

	Station *elsewhere = this->MakeStation(TileXY(30, 10));
	GoodsEntry &coal = this->station->goods[CARGO_COAL];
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
		CheckLoadedCargo();
	}
}

/** Capacities are found again after loading, when the check is over. */
TEST_F(CheckedVehicles, HaveNoRoomForWhatIsNoCargo)
{
	this->engine->type = VEH_SHIP;
	this->engine->ship.capacity = 20;
	this->engine->info.cargo_type = CARGO_COAL;
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	EXPECT_EQ(GetVehicleCapacity(v), 20u);
	v->cargo_type = INVALID_CARGO;
	EXPECT_EQ(GetVehicleCapacity(v), 0u);
}

TEST_F(CheckedVehicles, BelongToACompany)
{
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	CheckLoadedVehicles();
	v->owner = OWNER_NONE;
	EXPECT_THROW(CheckLoadedVehicles(), SaveLoadError);
}

TEST_F(CheckedVehicles, AreWhereTheirTracksTell)
{
	Train *v = Train::Create();
	v->owner = this->company->index;
	v->tile = TileXY(5, 6);
	v->x_pos = 5 * TILE_SIZE;
	v->y_pos = 6 * TILE_SIZE;
	v->track_bits = TRACK_BIT_X;
	CheckLoadedVehicles();

	for (const TrackBits tracks : {TRACK_BIT_NONE, TRACK_BIT_CROSS, TRACK_BIT_WORMHOLE, TRACK_BIT_DEPOT}) {
		v->track_bits = tracks;
		EXPECT_THROW(CheckLoadedVehicles(), SaveLoadError) << int{tracks};
	}
	v->track_bits = TRACK_BIT_X;
	v->x_pos = -1;
	EXPECT_THROW(CheckLoadedVehicles(), SaveLoadError);
}

TEST_F(CheckedVehicles, HavePartsOfTheirOwnType)
{
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	v->next = this->MakeVehicle(CARGO_COAL, 20);
	CheckLoadedVehicles();
	Vehicle *part = v->next;
	part->type = VEH_EFFECT;
	EXPECT_THROW(CheckLoadedVehicles(), SaveLoadError);
	part->type = VEH_ROAD;
	v->next = nullptr;
}
