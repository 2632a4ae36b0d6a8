/** Vehicles at stations, and on their way to depots. */
#include "vehicle/vehicle_stop.h"

#include "catalogue/texts/error.h"
#include "catalogue/texts/viewport.h"
#include "support/cargo_world.h"

namespace {

// Follows vehicles through a stop at a station, from BeginLoading through HandleLoading to
// departure, and through commands that send them to a depot. The current order carries the state
// in both cases: its type changes as the vehicle loads, leaves, heads for a depot or is called
// back. SetUp makes the vehicles' owner the current company, since depot commands from anyone else
// are refused.
class VehicleStops : public CargoWorld {
protected:
	void SetUp() override
	{
		CargoWorld::SetUp();
		_current_company = this->company->index;
	}
};

TEST_F(VehicleStops, LastUntilAllIsLoadedAndTheTimetableAgrees)
{
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	v->current_order.type = OT_GOTO_STATION;
	v->current_order.dest = this->station->index;
	v->current_order.SetLoadType(OLF_FULL_LOAD);
	// The vehicle is 30 late, so it waits only 100 - 30 = 70. Below, 70 is not enough while
	// loading is unfinished, and 69 is not enough once it has finished; only both together let it
	// leave.
	v->current_order.wait_time = 100;
	v->lateness = 30;
	v->speed = 50;

	v->BeginLoading();
	EXPECT_TRUE(v->current_order.IsType(OT_LOADING));
	// Turning the order into a loading one must keep its load type, which is still needed during
	// the stop.
	EXPECT_EQ(v->current_order.GetLoadType(), OLF_FULL_LOAD);
	EXPECT_EQ(this->station->loading_vehicles, std::list<Vehicle *>{v});
	EXPECT_EQ(v->speed, 0);

	v->current_order_time = 70;
	v->HandleLoading();
	EXPECT_TRUE(v->current_order.IsType(OT_LOADING));
	v->state_flags |= VSF_LOADING_FINISHED;
	v->current_order_time = 69;
	v->HandleLoading();
	EXPECT_TRUE(v->current_order.IsType(OT_LOADING));
	v->current_order_time = 70;
	v->HandleLoading();
	EXPECT_TRUE(v->current_order.IsType(OT_LEAVESTATION));
	EXPECT_TRUE(this->station->loading_vehicles.empty());
}

TEST_F(VehicleStops, EndWhenTheVehicleIsGone)
{
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	v->BeginLoading();
	// The station lists loading vehicles by pointer, so one destroyed in the middle of loading has
	// to be taken off the list, and no payment may outlive it.
	v->Destroy();
	EXPECT_TRUE(this->station->loading_vehicles.empty());
	EXPECT_EQ(CargoPayment::GetNumItems(), 0u);
}

TEST_F(VehicleStops, ShowHowFullTheWholeVehicleIs)
{
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	v->SetNext(this->MakeVehicle(CARGO_COAL, 20));
	v->next->cargo.Append(FromAfar(20));
	StringID text;
	// The first vehicle holds 0 of 20 and the second 20 of 20, which makes 20 / 40 = 50 percent
	// for the chain.
	EXPECT_EQ(CalcPercentVehicleFilled(v, &text), 50);
	EXPECT_EQ(text, TXT_VIEWPORT_UNLOADING_PERCENT);
	this->station->goods[CARGO_COAL].days_since_pickup = 0;
	// The flag is set on the second vehicle, not on the one asked about. Together with the pickup
	// above it turns the text from unloading alone into loading and unloading.
	v->next->state_flags = VSF_CARGO_UNLOADING;
	CalcPercentVehicleFilled(v, &text);
	EXPECT_EQ(text, TXT_VIEWPORT_LOADING_UNLOADING_PERCENT);
	// Without any capacity there is nothing to divide by, and the vehicle counts as full. Whoever
	// needs no text may pass a null pointer.
	v->cargo_capacity = v->next->cargo_capacity = 0;
	EXPECT_EQ(CalcPercentVehicleFilled(v, nullptr), 100);
}

/** Always finds its way to depot 3, unless there is none. */
struct VehicleNearDepot : Vehicle {
	bool has_depot = true;

	VehicleNearDepot() : Vehicle(VEH_SHIP) {}
	bool IsPrimaryVehicle() const override { return true; }
	bool FindClosestDepot(TileIndex *location, DestinationID *destination, bool *reverse) override
	{
		*location = TileXY(7, 7);
		*destination = 3;
		*reverse = false;
		// The location and destination are filled in even if there is no depot, so the caller has
		// to go by this result.
		return this->has_depot;
	}
};

TEST_F(VehicleStops, InDepotsAreWantedChangedAndCancelled)
{
	VehicleNearDepot *v = _vehicle_pool.Create<VehicleNearDepot>();
	v->owner = this->company->index;
	const auto send = [v](DepotCommand command) { return v->SendToDepot(DCF_EXECUTE, command).Succeeded(); };
	const Order &order = v->current_order;

	v->has_depot = false;
	EXPECT_EQ(v->SendToDepot(DCF_EXECUTE, DEPOT_COMMAND_NONE).GetErrorMessage(), TXT_ERROR_NO_DEPOT_NEARBY);
	v->has_depot = true;
	// Without DCF_EXECUTE the command only says whether it would work, and the order stays
	// untouched.
	EXPECT_TRUE(v->SendToDepot(DCF_NONE, DEPOT_COMMAND_NONE).Succeeded());
	EXPECT_TRUE(order.IsType(OT_NOTHING));

	EXPECT_TRUE(send(DEPOT_COMMAND_NONE));
	EXPECT_TRUE(order.IsType(OT_GOTO_DEPOT));
	EXPECT_EQ(order.dest, 3);
	EXPECT_EQ(order.GetDepotActionType(), ODAF_HALT);
	EXPECT_EQ(v->dest_tile, TileXY(7, 7));

	// Already on its way, the vehicle refuses a command that must not cancel. Asking for service
	// instead changes the kind of visit, and asking for the same kind again cancels it.
	EXPECT_FALSE(send(DEPOT_COMMAND_DONT_CANCEL));
	EXPECT_TRUE(send(DEPOT_COMMAND_SERVICE));
	EXPECT_EQ(order.GetDepotActionType(), ODAF_SERVICE_ONLY);
	EXPECT_TRUE(send(DEPOT_COMMAND_SERVICE));
	EXPECT_TRUE(order.IsType(OT_DUMMY));

	/* Its orders lead to the nearest depot, and there was none. */
	v->current_order.MakeGoToDepot(0, ODTF_PART_OF_ORDERS, ONSF_STOP_EVERYWHERE, ODAF_NEAREST_DEPOT);
	v->has_depot = false;
	EXPECT_FALSE(send(DEPOT_COMMAND_NONE));
	v->has_depot = true;
	// Unlike a repeated command above, this one does not cancel: the visit from the orders becomes
	// a trip to the depot that was found, and the destination goes from 0 to 3.
	EXPECT_TRUE(send(DEPOT_COMMAND_NONE));
	EXPECT_EQ(order.dest, 3);

	_current_company = OWNER_NONE;
	EXPECT_FALSE(send(DEPOT_COMMAND_NONE));
}

} // namespace
