/** What vehicles carry after a refit, and what it costs. */
#include "cargo/cargopacket.h"
#include "cargo/cargotype.h"
#include "support/vehicle_world.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_cmd.h"

namespace {

// Refits vehicles with RefitVehicle and checks their new capacity, what is left of their cargo,
// and the price. MakeEngine supplies an engine that may carry anything, and Make puts a vehicle of
// the test's company on it. A call with DCF_NONE only asks for the price, while DCF_EXECUTE
// changes the vehicle. Vehicles refer to their engine by index, so a test can alter the engine
// afterwards and the next refit goes by the new values.
constexpr CargoID PASSENGERS = 0;
constexpr CargoID COAL = 1;
constexpr CargoID MAIL = 2;
constexpr CargoID GOODS = 5;
constexpr CargoID TOURISTS = 11;

class Refits : public VehicleWorld {
protected:
	// Fills in the capacities of lorries, ships and aircraft whatever the type is, so a test only
	// has to choose the type. The full mask allows every cargo until a test clears it.
	static Engine *MakeEngine(VehicleType type)
	{
		Engine *e = Engine::Create();
		e->type = type;
		e->info.cargo_type = PASSENGERS;
		e->info.refit_mask = 0xFFFFFFFF;
		e->info.refit_cost = 64;
		e->road.capacity = 30;
		e->ship.capacity = 200;
		e->air.passenger_capacity = 100;
		e->air.mail_capacity = 20;
		return e;
	}

	// Takes the cargo type from the engine but sets no capacity, which is left to the first refit.
	template <class T>
	T *Make(const Engine *e)
	{
		T *v = T::Create();
		v->owner = this->company->index;
		v->engine = e->index;
		v->cargo_type = e->info.cargo_type;
		return v;
	}

	static CargoPacket *SomeCargo(uint16_t count)
	{
		return CargoPacket::Create(
			count, uint8_t{0}, StationID{0}, TileIndex{0}, TileIndex{0}, Money(0), ST_INDUSTRY, INVALID_SOURCE);
	}
};

TEST_F(Refits, MakeRoomByTheSizeOfTheCargo)
{
	// A lorry for 30 passengers takes 30 / 4 = 7 of coal and 30 / 2 = 15 of mail, while a ship's
	// 200 stay 200. For other cargo than passengers an aircraft adds its mail room first: 100 + 20
	// = 120 of mail, 120 / 4 = 30 of coal, 120 / 2 = 60 of goods.
	const struct {
		CargoID cargo;
		unsigned lorry, ship, plane, mail;
	} rows[] = {
		{PASSENGERS, 30, 200, 100, 20},
		{COAL, 7, 200, 30, 0},
		{MAIL, 15, 200, 120, 0},
		{GOODS, 15, 200, 60, 0},
		{TOURISTS, 7, 200, 25, 20},
	};
	// Being of the passenger class keeps the mail room separate: 100 / 4 = 25 tourists and 20 of
	// mail in the second part, not 120 / 4 = 30 and none.
	CargoSpec::Get(TOURISTS)->classes = CC_PASSENGERS; // of an add-on
	RoadVehicle *lorry = this->Make<RoadVehicle>(MakeEngine(VEH_ROAD));
	Ship *ship = this->Make<Ship>(MakeEngine(VEH_SHIP));
	Aircraft *plane = this->Make<Aircraft>(MakeEngine(VEH_AIRCRAFT));
	plane->SetNext(this->Make<Aircraft>(Engine::Get(plane->engine)));
	plane->next->subtype = AIR_SHADOW;

	for (const auto &row : rows) {
		RefitVehicle(lorry, false, row.cargo, 0, DCF_EXECUTE);
		RefitVehicle(ship, false, row.cargo, 0, DCF_EXECUTE);
		RefitVehicle(plane, true, row.cargo, 0, DCF_EXECUTE);
		EXPECT_EQ(lorry->cargo_capacity, row.lorry) << int{row.cargo};
		EXPECT_EQ(ship->cargo_capacity, row.ship) << int{row.cargo};
		EXPECT_EQ(plane->cargo_capacity, row.plane) << int{row.cargo};
		EXPECT_EQ(plane->next->cargo_capacity, row.mail) << int{row.cargo};
		EXPECT_EQ(lorry->cargo_type, row.cargo);
	}
}

TEST_F(Refits, ThrowAwayWhatNoLongerBelongsAboard)
{
	Ship *ship = this->Make<Ship>(MakeEngine(VEH_SHIP));
	// More than the 200 that fit, so that even a refit to the same cargo has something to throw
	// away.
	ship->cargo.Append(SomeCargo(250));
	RefitVehicle(ship, false, COAL, 0, DCF_NONE);
	EXPECT_EQ(ship->cargo.Count(), 250u);
	EXPECT_EQ(ship->cargo_type, PASSENGERS);
	// The same cargo stays aboard as far as there is room: 200 of the 250. A different cargo, as
	// below, empties the hold.
	RefitVehicle(ship, false, PASSENGERS, 1, DCF_EXECUTE);
	EXPECT_EQ(ship->cargo.Count(), 200u);
	RefitVehicle(ship, false, COAL, 0, DCF_EXECUTE);
	EXPECT_TRUE(ship->cargo.Empty());
}

TEST_F(Refits, CostBySizeOfTheVehicle)
{
	Engine *locomotive = MakeEngine(VEH_TRAIN);
	Engine *wagon = MakeEngine(VEH_TRAIN);
	wagon->rail.rail_kind = RAILVEH_WAGON;
	Engine *boat = MakeEngine(VEH_SHIP);
	const auto price = [](const Engine *e) { return GetRefitCost(e->index).GetCost(); };
	// The engine's refit cost is 64 in all three cases, but trains pay it twice, hence 128. Wagons
	// start from their own base price.
	EXPECT_EQ(price(locomotive), _price[BPR_TRAIN_ENGINE_BUY] * 128 / 1024);
	EXPECT_EQ(price(wagon), _price[BPR_WAGON_BUY] * 128 / 1024);
	EXPECT_EQ(price(boat), _price[BPR_SHIP_BUY] * 64 / 1024);

	Ship *ship = this->Make<Ship>(boat);
	EXPECT_EQ(RefitVehicle(ship, false, PASSENGERS, 3, DCF_NONE).GetCost(), 0);
	EXPECT_EQ(RefitVehicle(ship, false, COAL, 0, DCF_NONE).GetCost(), price(boat));
	// The ship uses this very engine, so from now on no cargo is allowed. The refit then costs
	// nothing and leaves the cargo type alone, even when executed.
	boat->info.refit_mask = 0;
	EXPECT_EQ(RefitVehicle(ship, false, COAL, 0, DCF_EXECUTE).GetCost(), 0);
	EXPECT_EQ(ship->cargo_type, PASSENGERS);
}

} // namespace
