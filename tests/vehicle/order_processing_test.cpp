/** Vehicles follow their lists of orders and keep their timetables. */
#include "base/date_func.h"
#include "settings/game_settings.h"
#include "station/depot.h"
#include "station/station.h"
#include "support/vehicle_world.h"
#include "vehicle/timetable.h"

namespace {

/** A vehicle that can get anywhere, and serves itself when it is told. */
struct Traveller : Vehicle {
	// The tests need a vehicle without sailing or pathfinding, so its overrides answer at once
	// with fixed places.
	Traveller() : Vehicle(VEH_SHIP) {}
	bool IsPrimaryVehicle() const override { return true; }
	TileIndex GetOrderStationLocation(StationID station) override { return Station::Get(station)->dock_tile; }
	bool FindClosestDepot(TileIndex *location, DestinationID *destination, bool *reverse) override
	{
		// Counted before the depot is looked up, so a failed search counts as well.
		this->searches++;
		// Depot 1 is the one answer this search can give. Once a test has destroyed it the search
		// fails and leaves the out parameters untouched.
		if (!Depot::IsValidID(1)) return false;
		*location = Depot::Get(1)->tile;
		*destination = 1;
		*reverse = false;
		return true;
	}

	int searches = 0; ///< for a depot
};

// Gives each test one vehicle without orders, three docks at (10..12, 11) and three depots at
// (10..12, 20). Station 2 therefore means tile (12, 11), and depot 1 means (11, 20).
class Orders : public VehicleWorld {
protected:
	void SetUp() override
	{
		VehicleWorld::SetUp();
		// The date has to stand before the vehicle takes it over as its last service date below.
		// The vehicle thus starts freshly serviced, and a test makes service due by moving that
		// date back.
		SetDate(ConvertYMDToDate(1950, 0, 1));
		_settings_game.difficulty.vehicle_breakdowns = 2;
		for (unsigned i = 0; i < 3; i++) {
			Station::Create(TileXY(10 + i, 10))->dock_tile = TileXY(10 + i, 11);
			Depot::Create(TileXY(10 + i, 20));
		}
		this->v = _vehicle_pool.Create<Traveller>();
		this->v->owner = this->company->index;
		this->v->service_interval = 150;
		this->v->last_service_date = _date;
	}

	// The first order has to create the list, since there is none to insert into; later ones go to
	// the end. The result is the listed order and not the wish, so a test can watch what becomes
	// of it.
	Order *Append(const Order &wish)
	{
		Order *order = Order::Create();
		order->AssignOrder(wish);
		if (this->v->orders == nullptr) {
			this->v->orders = OrderList::Create(order, this->v);
		} else {
			this->v->orders->InsertOrderAt(order, INVALID_VEH_ORDER_ID);
		}
		return order;
	}

	static Order ToStation(StationID station)
	{
		Order order;
		order.MakeGoToStation(station);
		return order;
	}
	// The type is an int so that callers can join flags with |, and it is cast back here.
	static Order ToDepot(DestinationID depot, int type, OrderDepotActionFlags action = ODAF_SERVICE_ONLY)
	{
		Order order;
		order.MakeGoToDepot(depot, static_cast<OrderDepotTypeFlags>(type), ONSF_STOP_EVERYWHERE, action);
		return order;
	}
	static Order Jump(
		VehicleOrderID target, OrderConditionVariable variable, OrderConditionComparator comparator, uint16_t value)
	{
		Order order;
		order.MakeConditional(target);
		order.SetConditionVariable(variable);
		order.SetConditionComparator(comparator);
		order.SetConditionValue(value);
		return order;
	}

	Traveller *v = nullptr;
};

TEST_F(Orders, LeadToServiceOnlyWhenItIsDue)
{
	// The vehicle was serviced today, so this order is passed over and the station behind it
	// becomes the destination.
	this->Append(ToDepot(0, ODTF_PART_OF_ORDERS | ODTF_SERVICE, ODAF_NEAREST_DEPOT));
	this->Append(ToStation(2));
	EXPECT_TRUE(ProcessOrders(this->v));
	EXPECT_EQ(this->v->current_order_index, 1);
	EXPECT_EQ(this->v->dest_tile, TileXY(12, 11));
	EXPECT_FALSE(ProcessOrders(this->v)) << "it is under way already";

	// 151 days is one more than the interval of 150, so service is due now.
	this->v->last_service_date = _date - 151;
	// Without a current order the next call has to take one from the list again. The index then
	// wraps from 1, the last place, to 0.
	this->v->current_order.Free();
	this->v->IncrementOrderIndex();
	EXPECT_EQ(this->v->current_order_index, 0);
	EXPECT_TRUE(ProcessOrders(this->v));
	EXPECT_EQ(this->v->current_order.dest, 1) << "the nearest depot";
	EXPECT_EQ(this->v->current_order.GetDepotActionType(), ODAF_SERVICE_ONLY);
	EXPECT_EQ(this->v->dest_tile, TileXY(11, 20));
	// No depot stands on this tile. If the order were worked out again the tile would change back
	// to (11, 20), so a 77 that survives shows that no new search overwrote it.
	this->v->dest_tile = 77;
	EXPECT_FALSE(ProcessOrders(this->v));
	EXPECT_EQ(this->v->dest_tile, 77u) << "it keeps going to the depot that it found";
}

TEST_F(Orders, ToTheNearestDepotHaveItLookedForOnce)
{
	for (int i = 0; i < 100; i++) this->Append(ToDepot(0, ODTF_PART_OF_ORDERS, ODAF_NEAREST_DEPOT));
	// From here on every search fails, and each of the hundred orders would ask for one. One
	// failure has to answer for all of them in the same call.
	Depot::Get(1)->Destroy();
	ProcessOrders(this->v);
	EXPECT_EQ(this->v->searches, 1);
	EXPECT_EQ(this->v->dest_tile, 0u);

	this->Append(ToStation(2));
	ProcessOrders(this->v);
	// The counter runs on from the first call, so 2 means one more search. The failed search must
	// not keep the vehicle from reaching the station order at the end of the list.
	EXPECT_EQ(this->v->searches, 2);
	EXPECT_EQ(this->v->dest_tile, TileXY(12, 11));
}

TEST_F(Orders, JumpWhenTheirConditionHolds)
{
	// The full 0xFFFF counts as 100 percent: "equals 100" holds and "more than 100" does not. An
	// age of 365 days still counts as 0 years, so "less than 1" holds and "not equal to 0" does
	// not.
	this->v->reliability = 0xFFFF;
	this->v->age = 365;
	// The unconditional jump carries a comparator and a value that must both be ignored. The
	// vehicle was serviced today, so "requires service" is false in the last two cases.
	const struct {
		Order jump;
		bool taken;
	} cases[] = {
		{Jump(2, OCV_UNCONDITIONALLY, OCC_IS_FALSE, 9), true},
		{Jump(2, OCV_RELIABILITY, OCC_EQUALS, 100), true},
		{Jump(2, OCV_RELIABILITY, OCC_MORE_THAN, 100), false},
		{Jump(2, OCV_AGE, OCC_LESS_THAN, 1), true},
		{Jump(2, OCV_AGE, OCC_NOT_EQUALS, 0), false},
		{Jump(2, OCV_MAX_SPEED, OCC_LESS_EQUALS, 0), true},
		{Jump(2, OCV_LOAD_PERCENTAGE, OCC_MORE_EQUALS, 100), true},
		{Jump(2, OCV_REQUIRES_SERVICE, OCC_IS_TRUE, 0), false},
		{Jump(2, OCV_REQUIRES_SERVICE, OCC_IS_FALSE, 0), true},
	};
	for (const auto &c : cases) {
		// Each case needs a fresh list, no current order and index 0, or it would go on from where
		// the case before it stopped.
		DeleteVehicleOrders(this->v);
		this->v->current_order.Free();
		this->v->current_order_index = 0;
		this->Append(c.jump);
		this->Append(ToStation(1));
		this->Append(ToStation(2));
		EXPECT_TRUE(ProcessOrders(this->v));
		// A jump that is taken skips place 1 and lands on 2; otherwise the next order follows. The
		// packed jump in the message tells which case failed.
		EXPECT_EQ(this->v->current_order_index, c.taken ? 2 : 1) << c.jump.Pack();
	}
}

TEST_F(Orders, ThatOnlyJumpInARingLeadNowhere)
{
	// Order 0 leads to 1 and order 1 back to 0, so processing has to notice the ring and give up
	// instead of going round forever.
	this->Append(Jump(1, OCV_UNCONDITIONALLY, OCC_EQUALS, 0));
	this->Append(Jump(0, OCV_UNCONDITIONALLY, OCC_EQUALS, 0));
	EXPECT_FALSE(ProcessOrders(this->v));
	EXPECT_EQ(this->v->dest_tile, 0u);
}

TEST_F(Orders, ThatLedInARingAreFollowedAsSoonAsTheyLeadOut)
{
	// This order jumps to itself for as long as service is due, and the station behind it is out
	// of reach.
	this->Append(Jump(0, OCV_REQUIRES_SERVICE, OCC_IS_TRUE, 0));
	this->Append(ToStation(1));
	this->v->last_service_date = _date - 151;
	this->v->dest_tile = 77; // of its orders before
	ProcessOrders(this->v);
	EXPECT_EQ(this->v->dest_tile, 77u);

	this->v->last_service_date = _date;
	// The way out need not be found at the first tick, only within these 256.
	for (int tick = 0; tick < 256; tick++) {
		this->v->tick_counter++;
		ProcessOrders(this->v);
	}
	EXPECT_EQ(this->v->dest_tile, TileXY(11, 11));
}

TEST_F(Orders, LoseADestinationThatVanishesOnceForAllWhoShareThem)
{
	Vehicle *other = _vehicle_pool.Create<Traveller>();
	const Order *gone = this->Append(ToStation(1));
	const Order *stays = this->Append(ToStation(2));
	const Order *depot = this->Append(ToDepot(1, ODTF_PART_OF_ORDERS));
	const Order *nearest = this->Append(ToDepot(1, ODTF_PART_OF_ORDERS, ODAF_NEAREST_DEPOT));
	other->AddToShared(this->v);
	// Makes the first order the current one, so that the vehicle's own copy has to be blanked
	// along with the listed order.
	ProcessOrders(this->v);

	Station::Get(1)->Destroy();
	EXPECT_TRUE(gone->IsType(OT_DUMMY));
	EXPECT_TRUE(this->v->current_order.IsType(OT_DUMMY));
	EXPECT_TRUE(stays->IsType(OT_GOTO_STATION));
	EXPECT_TRUE(depot->IsType(OT_GOTO_DEPOT)) << "its number is the same, but it is no station";
	Depot::Get(1)->Destroy();
	EXPECT_TRUE(depot->IsType(OT_DUMMY));
	// This order also holds number 1, but it asks for whichever depot is nearest, so the loss of
	// one depot leaves it alone.
	EXPECT_TRUE(nearest->IsType(OT_GOTO_DEPOT));
	EXPECT_EQ(this->v->orders->num_vehicles, 2u);
	// Only this vehicle leaves the shared list. The other one keeps all four orders, blanked ones
	// included, because a lost destination does not shorten the list.
	DeleteVehicleOrders(this->v);
	EXPECT_EQ(other->GetNumOrders(), 4);
	EXPECT_EQ(other->orders->num_vehicles, 1u);
}

/* A measured time is rounded up to whole days; those that don't fit are as long as possible. */
TEST_F(Orders, AreTimedByAVehicleThatFillsItsTimetable)
{
	const Order *first = this->Append(ToStation(0));
	const Order *second = this->Append(ToStation(1));
	// Pretends that the current travel or wait took this many ticks, then reports its end.
	const auto pass = [this](bool travelling, uint32_t ticks) {
		this->v->current_order_time = ticks;
		UpdateVehicleTimetable(this->v, travelling);
	};
	// Loads the next order, for which the following passes are timed. With two orders, every
	// second call is back at the first.
	const auto go_on = [this] {
		this->v->IncrementOrderIndex();
		ProcessOrders(this->v);
	};
	this->v->state_flags = VSF_AUTOFILL_TIMETABLE;
	ProcessOrders(this->v);
	pass(true, 500);
	EXPECT_EQ(first->travel_time, 0) << "nobody knows where it came from";
	pass(false, 74);
	EXPECT_EQ(first->wait_time, 74);
	go_on();
	pass(true, 75);
	// A day has 74 ticks, so 75 are rounded up to two days, which is 148.
	EXPECT_EQ(second->travel_time, 148);
	pass(false, 100'000);
	// 65,490 is 885 days of 74 ticks. One day more would be 65,564, above the 65,535 that 16 bits
	// hold.
	EXPECT_EQ(second->wait_time, 65'490);
	go_on();
	// Back at the first order, its travel time is the last one missing. Recording it completes the
	// round and ends the filling.
	pass(true, 1);
	EXPECT_EQ(first->travel_time, 74);
	EXPECT_EQ(this->v->state_flags, VSF_TIMETABLE_STARTED);
	EXPECT_EQ(this->v->orders->timetable_duration, 74 + 148 + 65'490 + 74);
	EXPECT_TRUE(this->v->orders->IsCompleteTimetable());

	/* From now on it is late or early. */
	go_on();
	// The second order allows 148 ticks of travel, so 158 are 10 too many.
	pass(true, 158);
	EXPECT_EQ(this->v->lateness, 10);

	/* The player takes the orders away while it measures. */
	this->v->state_flags |= VSF_AUTOFILL_TIMETABLE;
	// With no order left there is nothing to write a time to. The two passes below expect nothing;
	// they only have to get through.
	DeleteVehicleOrders(this->v);
	pass(false, 500);
	pass(true, 500);
}

} // namespace
