/** Orders are refused when vehicles can't follow them, and the player hears why. */
#include "vehicle/order_cmd.h"

#include <functional>

#include "base/date_func.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/news.h"
#include "grid/landscape.h"
#include "gui/news/news_queue.h"
#include "map/water_map.h"
#include "saveload/archive.h"
#include "saveload/check.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/waypoint.h"
#include "support/vehicle_world.h"
#include "vehicle/engine.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_cmd.h"

namespace {

// Gives each test a ship without orders and places it can or can't go to. Orders enter through the
// same commands that players use, and tests write to fields directly where they need a state that
// the commands would refuse.
class OrderCommands : public VehicleWorld {
protected:
	void SetUp() override
	{
		VehicleWorld::SetUp();
		AllocateMap(256, 64);
		SetupEngines();
		this->ship = this->MakeShip();
		this->dock = this->MakeDock(TileXY(10, 10), this->company->index);
		this->foreign_dock = this->MakeDock(TileXY(20, 10), this->other->index);
		this->station = Station::Create(TileXY(30, 10));
		this->station->owner = this->company->index;
		// These two lie on either side of the longest way allowed between two orders. From the
		// first dock at x = 10 it is 129 tiles to this one, which is accepted, and 130 to the
		// next, which is refused.
		this->near = this->MakeDock(TileXY(139, 10), OWNER_NONE);
		this->far = this->MakeDock(TileXY(140, 10), OWNER_NONE);
		MakeShipDepot(TileXY(10, 20), this->company->index, 0, DEPOT_PART_NORTH, AXIS_X, WATER_CLASS_SEA);
		// The tests name the depots by number, so the order of creation counts: 0 is the usable
		// one, 1 is the one on land, and 2 doesn't exist.
		Depot::Create(TileXY(10, 20));
		Depot::Create(TileXY(20, 20)); // not on water
	}

	Ship *MakeShip() const
	{
		Ship *s = Ship::Create();
		s->owner = this->company->index;
		s->engine = _engine_offsets[VEH_SHIP];
		return s;
	}

	// Sets only the station's own data and builds nothing on the map. Tests later make a dock
	// unusable by clearing its facilities.
	static Station *MakeDock(TileIndex tile, Owner owner)
	{
		Station *st = Station::Create(tile);
		st->owner = owner;
		st->facilities |= FACILITY_DOCK;
		st->dock_tile = tile;
		return st;
	}

	static CommandCost Do(auto cmd, const auto &what) { return DoCommand(0, what, DCF_EXECUTE, cmd); }
	// The order travels in packed form, so what the command judges is what survives packing, not
	// the object built here.
	CommandCost Insert(const Order &order, VehicleOrderID place) const
	{
		return Do(CMD_INSERT_ORDER, OrderToInsert{this->ship->index, place, order.Pack()});
	}
	CommandCost Append(const Order &order) const { return this->Insert(order, this->ship->GetNumOrders()); }
	CommandCost Modify(VehicleOrderID place, ModifyOrderFlags what, uint16_t value) const
	{
		return Do(CMD_MODIFY_ORDER, OrderChange{this->ship->index, place, what, value});
	}
	CommandCost SetTimes(const TimetableChange &wish) const { return Do(CMD_CHANGE_TIMETABLE, wish); }

	// The kinds of loading and unloading are plain numbers, so that tests can also ask for values
	// that the enums don't name.
	static Order ToStation(const Station *st, int load = 0, int unload = 0)
	{
		Order order;
		order.MakeGoToStation(st->index);
		order.SetStopLocation(OSL_PLATFORM_FAR_END);
		order.SetLoadType(static_cast<OrderLoadFlags>(load));
		order.SetUnloadType(static_cast<OrderUnloadFlags>(unload));
		return order;
	}
	static Order ToDepot(DestinationID depot, int type = ODTF_PART_OF_ORDERS, int action = 0)
	{
		Order order;
		order.MakeGoToDepot(depot, static_cast<OrderDepotTypeFlags>(type), ONSF_STOP_EVERYWHERE,
			static_cast<OrderDepotActionFlags>(action));
		return order;
	}
	static Order Jump(VehicleOrderID target, int variable = OCV_UNCONDITIONALLY, int comparator = 0, int value = 0)
	{
		Order order;
		order.MakeConditional(target);
		order.SetConditionVariable(static_cast<OrderConditionVariable>(variable));
		order.SetConditionComparator(static_cast<OrderConditionComparator>(comparator));
		order.SetConditionValue(value);
		return order;
	}

	Ship *ship = nullptr;
	Station *dock = nullptr;
	Station *foreign_dock = nullptr;
	Station *station = nullptr; ///< without a dock
	Station *near = nullptr;
	Station *far = nullptr; ///< 130 tiles from the first dock
};

TEST_F(OrderCommands, InsertWhatAVehicleCanFollow)
{
	constexpr StringID NO_TEXT = INVALID_STRING_ID;
	// Passing through without a stop is refused for a ship, so this order serves as one of the bad
	// examples.
	Order via = ToStation(this->dock);
	via.SetNonStopType(ONSF_NO_STOP_AT_DESTINATION);
	const struct {
		const char *what;
		Order order;
		StringID error;
	} refused[] = {
		{"foreign dock", ToStation(this->foreign_dock), TXT_ERROR_OWNED_BY},
		{"no dock", ToStation(this->station), TXT_ERROR_CANT_GO_TO_STATION},
		{"via", via, NO_TEXT},
		{"load kind 1", ToStation(this->dock, 1), NO_TEXT},
		{"unload kind 3", ToStation(this->dock, 0, 3), NO_TEXT},
		{"neither load nor unload", ToStation(this->dock, OLF_NO_LOAD, OUF_NO_UNLOAD), NO_TEXT},
		{"no such depot", ToDepot(2), NO_TEXT},
		{"depot on land", ToDepot(1), NO_TEXT},
		{"service, but not of the list", ToDepot(0, ODTF_SERVICE), NO_TEXT},
		{"service and halt", ToDepot(0, ODTF_PART_OF_ORDERS | ODTF_SERVICE, ODAF_HALT), NO_TEXT},
		{"jump too far", Jump(1), NO_TEXT},
		{"no such condition", Jump(0, OCV_END), NO_TEXT},
		{"more than all", Jump(0, OCV_RELIABILITY, OCC_EQUALS, 101), NO_TEXT},
		{"true age", Jump(0, OCV_AGE, OCC_IS_TRUE), NO_TEXT},
		{"service more than 0", Jump(0, OCV_REQUIRES_SERVICE, OCC_MORE_THAN), NO_TEXT},
		{"loading", Order(OT_LOADING), NO_TEXT},
	};
	for (const auto &c : refused) {
		const CommandCost result = this->Append(c.order);
		EXPECT_TRUE(result.Failed()) << c.what;
		EXPECT_EQ(result.GetErrorMessage(), c.error) << c.what;
	}
	// Not even an empty list may be left behind by a refused order.
	EXPECT_EQ(this->ship->orders, nullptr);

	// The list is still empty, so place 1 lies beyond its end, and the order itself is not to
	// blame.
	EXPECT_TRUE(this->Insert(ToStation(this->dock), 1).Failed());
	EXPECT_TRUE(this->Append(ToStation(this->dock)).Succeeded());
	EXPECT_TRUE(this->Append(ToStation(this->near)).Succeeded());
	// Depot 9 doesn't exist, but the number doesn't matter when the vehicle looks for the nearest
	// depot itself.
	EXPECT_TRUE(this->Append(ToDepot(9, ODTF_PART_OF_ORDERS, ODAF_NEAREST_DEPOT)).Succeeded());
	// The station would come between the dock and the near one. It is next to the near one, but
	// 130 tiles from the dock, so the message speaks of the previous order.
	EXPECT_EQ(this->Insert(ToStation(this->far), 1).GetErrorMessage(), TXT_ERROR_TOO_FAR_FROM_PREVIOUS_ORDER);
	while (this->ship->GetNumOrders() < 254) ASSERT_TRUE(this->Append(Jump(1)).Succeeded());
	// The loop fills the list up to 254 orders, which is the most it takes.
	EXPECT_EQ(this->Append(Jump(1)).GetErrorMessage(), TXT_ERROR_TOO_MANY_ORDERS);
}

/* Forty jumps have a million million ways through them. */
TEST_F(OrderCommands, FindTheWayThroughManyJumps)
{
	EXPECT_TRUE(this->Append(ToStation(this->dock)).Succeeded());
	// A jump can't be added with a target that doesn't exist yet, so each one points at the order
	// before it for now.
	for (int i = 0; i < 60; i++) EXPECT_TRUE(this->Append(Jump(this->ship->GetNumOrders() - 1)).Succeeded());
	// Now jump i leads to i + 2, while i + 1 comes next in the list. Whoever follows both has 1,
	// 2, 3, 5, 8 and so on ways to reach the later orders. The last target is 60, which is also
	// the last order in the list.
	for (int i = 1; i < 59; i++) EXPECT_TRUE(this->Modify(i, MOF_COND_DESTINATION, i + 2).Succeeded());
	// Inserting makes the command look through the whole tangle. A search that doesn't remember
	// where it has been would not come back in any bearable time.
	EXPECT_TRUE(this->Insert(Jump(1), 1).Succeeded());
}

TEST_F(OrderCommands, ChangeWhatFitsTheKindOfOrder)
{
	this->Append(ToStation(this->dock, OLF_NO_LOAD));
	this->Append(ToDepot(0));
	this->Append(Jump(0, OCV_LOAD_PERCENTAGE, OCC_LESS_THAN, 90));
	// The steps build on each other, so their order matters. At place 0, choosing not to unload
	// takes back the earlier choice not to load, and the other way round, as an order that does
	// neither is refused. In the packed results the 4 moves from one digit to the other: 4321,
	// 0421, 4021.
	const struct {
		VehicleOrderID place;
		ModifyOrderFlags what;
		uint16_t value;
		uint32_t result; ///< 0 when it is refused
	} steps[] = {
		{0, MOF_NON_STOP, ONSF_NO_STOP_AT_ANY, 0},
		{0, MOF_UNLOAD, OUF_UNLOAD | OUF_TRANSFER, 0x0000'4321},
		{0, MOF_UNLOAD, OUF_NO_UNLOAD, 0x0000'0421},
		{0, MOF_LOAD, 1, 0},
		{0, MOF_LOAD, OLF_NO_LOAD, 0x0000'4021},
		{0, MOF_COND_VALUE, 1, 0},
		{1, MOF_DEPOT_ACTION, DA_STOP, 0x0000'1202},
		{1, MOF_DEPOT_ACTION, DA_SERVICE, 0x0000'0302},
		{1, MOF_LOAD, 0, 0},
		{2, MOF_COND_COMPARATOR, OCC_IS_TRUE, 0},
		{2, MOF_COND_VALUE, 101, 0},
		{2, MOF_COND_VARIABLE, OCV_MAX_SPEED, 0x105A'0047},
		{2, MOF_COND_VALUE, 2000, 0x17D0'0047},
		{2, MOF_COND_VARIABLE, OCV_REQUIRES_SERVICE, 0x27D0'00C7},
		{2, MOF_COND_VARIABLE, OCV_RELIABILITY, 0x0864'0007},
		{2, MOF_COND_DESTINATION, 3, 0},
		{2, MOF_COND_VARIABLE, OCV_UNCONDITIONALLY, 0x2800'0007},
		{2, MOF_COND_VALUE, 0, 0},
		{3, MOF_COND_VALUE, 0, 0},
	};
	// At place 2 the condition's value outlives a change of variable as long as it fits. The load
	// of 90 (0x5A) is still there as a speed, 2000 (0x7D0) stays through the question about
	// service, and reliability cuts it to 100 (0x64). A jump without condition resets it to 0.
	for (const auto &step : steps) {
		SCOPED_TRACE(testing::Message() << int{step.place} << " " << step.what << " " << step.value);
		EXPECT_EQ(this->Modify(step.place, step.what, step.value).Succeeded(), step.result != 0);
		if (step.result == 0) continue;
		EXPECT_EQ(this->ship->GetOrder(step.place)->Pack(), step.result);
	}
}

TEST_F(OrderCommands, LetALoadingShipGoWhenItsOrderIsDeleted)
{
	Ship *next = this->MakeShip();
	this->Append(ToStation(this->dock, OLF_FULL_LOAD));
	this->Append(ToStation(this->near, OLF_FULL_LOAD));
	EXPECT_TRUE(Do(CMD_CLONE_ORDER, OrdersToClone{next->index, this->ship->index, CO_SHARE}).Succeeded());
	// Both ships share one list but load at different orders, so deleting the first order concerns
	// just one of them.
	next->current_order_index = 1;
	for (Ship *s : {this->ship, next}) {
		s->current_order.AssignOrder(*s->GetOrder(s->current_order_index));
		// An unlikely value, so that the reset to 0 can be seen below.
		s->current_order.wait_time = 9999;
		s->last_station = s->current_order.dest;
		s->BeginLoading();
	}
	// The first ship loses the order that it is loading for and must stop waiting for a full load.
	// The other one keeps waiting, but its place moves from 1 to 0, because the list got shorter
	// before it.
	EXPECT_TRUE(Do(CMD_DELETE_ORDER, OrderOfVehicle{this->ship->index, 0}).Succeeded());
	EXPECT_EQ(this->ship->current_order.GetLoadType(), OLF_LOAD_IF_POSSIBLE);
	EXPECT_EQ(this->ship->current_order.wait_time, 0);
	EXPECT_EQ(this->ship->current_order_index, 0);
	EXPECT_EQ(next->current_order.GetLoadType(), OLF_FULL_LOAD) << "its order is still there";
	EXPECT_EQ(next->current_order_index, 0);
	// Leaving the shared list takes all its orders away, so now this ship is let go as well.
	EXPECT_TRUE(Do(CMD_CLONE_ORDER, OrdersToClone{next->index, INVALID_VEHICLE, CO_UNSHARE}).Succeeded());
	EXPECT_EQ(next->current_order.GetLoadType(), OLF_LOAD_IF_POSSIBLE);
}

/* Who already has the same list doesn't hear of stations, and who copies it does. */
TEST_F(OrderCommands, AreSharedOnlyOnce)
{
	const Ship *partner = this->MakeShip();
	this->Append(ToStation(this->dock));
	const auto clone = [&](CloneOptions how) {
		return Do(CMD_CLONE_ORDER, OrdersToClone{partner->index, this->ship->index, how});
	};
	EXPECT_TRUE(clone(CO_SHARE).Succeeded());
	// From here on any check of the stations would fail, and the messages tell whether one was
	// made.
	this->dock->facilities = FACILITY_NONE;
	EXPECT_EQ(clone(CO_SHARE).GetErrorMessage(), INVALID_STRING_ID);
	EXPECT_EQ(clone(CO_COPY).GetErrorMessage(), TXT_ERROR_CANT_GO_TO_ALL_STATIONS);
	// The refused copy must not have cost the partner the list that it already had.
	EXPECT_EQ(partner->orders, this->ship->orders);
}

/** Nobody waits at a station because it was early for orders that it no longer has. */
TEST_F(OrderCommands, BeginWithoutDelay)
{
	const Ship *source = this->MakeShip();
	const VehicleID id = this->ship->index;
	const auto clone = [=](CloneOptions option) { return OrdersToClone{id, source->index, option}; };
	// Four ways to lose one's orders, run in this sequence. The source has no orders, so copying
	// or sharing its list leaves none either, and leaving a shared list comes after sharing one.
	const std::function<CommandCost()> ends[] = {
		[=] {
			return Do(CMD_DELETE_ORDER, OrderOfVehicle{id, 0});
		},
		[=] { return Do(CMD_CLONE_ORDER, clone(CO_COPY)); },
		[=] { return Do(CMD_CLONE_ORDER, clone(CO_SHARE)); },
		[=] { return Do(CMD_CLONE_ORDER, clone(CO_UNSHARE)); },
	};
	EXPECT_TRUE(this->Append(ToStation(this->dock)).Succeeded());
	for (const auto &end : ends) {
		// The ship is a whole year early, and would wait that long if this outlived its orders.
		this->ship->lateness = -DAY_TICKS * DAYS_IN_YEAR;
		this->ship->state_flags |= VSF_TIMETABLE_STARTED | VSF_AUTOFILL_TIMETABLE;
		EXPECT_TRUE(end().Succeeded());
		EXPECT_EQ(this->ship->lateness, 0);
		EXPECT_EQ(this->ship->state_flags, VSF_NONE);
	}
}

TEST_F(OrderCommands, SetTimesWhereVehiclesSpendThem)
{
	this->Append(ToStation(this->dock));
	this->Append(ToDepot(0));
	this->Append(Jump(0));
	const VehicleID v = this->ship->index;
	// The waiting time comes first and the travel time second.
	EXPECT_TRUE(this->SetTimes({v, 0, TimetableChange::BOTH_TIMES, 100, 200}).Succeeded());
	EXPECT_TRUE(this->SetTimes({v, 1, TimetableChange::TRAVEL_TIME, 0, 300}).Succeeded());
	EXPECT_EQ(
		this->SetTimes({v, 1, TimetableChange::WAIT_TIME, 1}).GetErrorMessage(), TXT_ERROR_WAITING_TIME_STATIONS_ONLY);
	// A jump is the other way round from a depot: it takes a waiting time but no travel time.
	EXPECT_TRUE(this->SetTimes({v, 2, TimetableChange::WAIT_TIME, 400}).Succeeded());
	EXPECT_TRUE(this->SetTimes({v, 2, TimetableChange::TRAVEL_TIME, 0, 1}).Failed());
	// This is written straight into the order, since the command refuses to insert such an order
	// for a ship.
	this->ship->GetOrder(0)->SetNonStopType(ONSF_NO_STOP_AT_DESTINATION);
	EXPECT_EQ(
		this->SetTimes({v, 0, TimetableChange::WAIT_TIME, 1}).GetErrorMessage(), TXT_ERROR_VEHICLE_DOES_NOT_STOP_HERE);
	// 100 + 200 at the dock, 300 on the way to the depot and 400 for the jump. The refused changes
	// must not add to it.
	EXPECT_EQ(this->ship->orders->timetable_duration, 1000);

	// A start may lie up to 366 days back and 5490 days ahead, and one day more is refused on
	// either side.
	const struct {
		Date date;
		bool accepted;
	} starts[] = {{_date - 366, true}, {_date - 367, false}, {_date + 5490, true}, {_date + 5491, false}, {-1, false}};
	for (const auto &start : starts) {
		EXPECT_EQ(Do(CMD_SET_TIMETABLE_START, TimetableStart{v, start.date}).Succeeded(), start.accepted);
	}
	// The two refused dates that came after this one haven't replaced it.
	EXPECT_EQ(this->ship->timetable_start, _date + 5490);
	_settings_game.order.timetabling = false;
	EXPECT_TRUE(DoCommand(0, OneVehicle{v}, DCF_EXECUTE, CMD_SET_VEHICLE_ON_TIME).Failed());
}

TEST_F(OrderCommands, AreReviewedUntilTheyCanWork)
{
	// Returns the text of the latest news, or 0 when there is none.
	const auto review = [this]() -> StringID {
		CheckOrders(this->ship);
		return _news.empty() ? 0 : _news.back().string;
	};
	// The day counter decides whether the ship gets a review at all: 19 passes by in silence, and
	// 20 is a day for it.
	this->ship->day_counter = 19;
	EXPECT_EQ(review(), 0);
	this->ship->day_counter = 20;
	this->Append(ToStation(this->dock));
	EXPECT_EQ(review(), TXT_NEWS_ADVICE_TOO_FEW_ORDERS);
	this->Append(ToStation(this->near));
	EXPECT_TRUE(_news.empty()) << "the player has done something about it";
	EXPECT_EQ(review(), 0);
	this->dock->facilities = FACILITY_NONE;
	EXPECT_EQ(review(), TXT_NEWS_ADVICE_UNUSABLE_STATION);
	// The dock is still unusable, but an order without a station is the graver matter and is the
	// one reported.
	this->near->Destroy();
	EXPECT_EQ(review(), TXT_NEWS_ADVICE_VOID_ORDER);
	this->dock->facilities = FACILITY_DOCK;
	// The first and last order are now alike, and this advice goes before the one about the void
	// order between them.
	this->Append(ToStation(this->dock));
	EXPECT_EQ(review(), TXT_NEWS_ADVICE_SAME_ORDERS);
}

/* A sold vehicle's orders come back as they were, jumps forwards, too. */
TEST_F(OrderCommands, GiveBackWhatASoldVehicleHad)
{
	this->Append(ToStation(this->dock));
	this->Append(Jump(0));
	this->Append(ToStation(this->near));
	// The jump was added with target 0, because order 2 didn't exist yet.
	this->Modify(1, MOF_COND_DESTINATION, 2);
	this->SetTimes({this->ship->index, 2, TimetableChange::BOTH_TIMES, 74, 148});
	this->ship->service_interval = 200;
	this->ship->current_order_index = 2;
	this->ship->name = "Heron";
	BackupVehicleOrders(this->ship);
	this->ship->Destroy();

	const Ship *heir = this->MakeShip();
	RestoreVehicleOrders(heir);
	ASSERT_EQ(heir->GetNumOrders(), 3);
	EXPECT_EQ(heir->GetOrder(1)->GetConditionSkipToOrder(), 2);
	// 74 + 148: the duration belongs to the list and has to be right again after the orders are
	// restored.
	EXPECT_EQ(heir->orders->timetable_duration, 222);
	EXPECT_EQ(heir->current_order_index, 2);
	EXPECT_EQ(heir->service_interval, 200);
	EXPECT_EQ(heir->name, "Heron");

	Ship *partner = this->MakeShip();
	partner->AddToShared(Ship::Get(heir->index));
	// The list has another user now, so the backup must lead back to that shared list and not to a
	// copy of it.
	BackupVehicleOrders(heir);
	const Ship *third = this->MakeShip();
	RestoreVehicleOrders(third);
	EXPECT_EQ(third->orders, partner->orders);
}

/** What the heir can't follow is left out, and all else is as it was: refits, jumps, and where it goes on. */
TEST_F(OrderCommands, GiveBackWhatIsLeftOfASoldVehiclesWay)
{
	Station *closed = MakeDock(TileXY(12, 10), this->company->index);
	// The jump at place 3 leads to the depot at place 2, and both ends of the list go to the
	// station that will close.
	for (const Order &order : {ToStation(closed), ToStation(this->dock), ToDepot(0), Jump(2), ToStation(closed)}) {
		ASSERT_TRUE(this->Append(order).Succeeded());
	}
	ASSERT_TRUE(Do(CMD_ORDER_REFIT, OrderRefit{this->ship->index, 2, 5, 1}).Succeeded());
	// The first order is void already when it is backed up, while the last one becomes impossible
	// only afterwards, when its station loses the dock.
	this->ship->GetOrder(0)->MakeDummy();
	this->ship->service_interval = 200;
	this->ship->current_order_index = 2;
	BackupVehicleOrders(this->ship);
	this->ship->Destroy();
	closed->facilities = FACILITY_NONE;

	const Ship *heir = this->MakeShip();
	RestoreVehicleOrders(heir);
	ASSERT_EQ(heir->GetNumOrders(), 3);
	EXPECT_TRUE(heir->GetOrder(0)->Equals(ToStation(this->dock)));
	EXPECT_EQ(heir->GetOrder(1)->refit_cargo, 5);
	EXPECT_EQ(heir->GetOrder(1)->refit_subtype, 1);
	// With the first order gone, everything behind it moves up by one. The depot goes from 2 to 1,
	// and so do the jump's target and the place where the heir goes on.
	EXPECT_EQ(heir->GetOrder(2)->GetConditionSkipToOrder(), 1);
	EXPECT_EQ(heir->current_order_index, 1);
	EXPECT_EQ(heir->service_interval, 200);
}

/** Others get the numbers of what has gone since the vehicle was sold. */
TEST_F(OrderCommands, GiveBackNothingOfStrangers)
{
	const StationID gone = this->dock->index;
	this->Append(ToStation(this->dock));
	this->Append(ToStation(this->near));
	BackupVehicleOrders(this->ship);
	this->ship->Destroy();
	this->dock->Destroy();
	// The new station has the old number, the same owner and a dock, so the ship could well go
	// there. Only a backup that knows more than the number can tell that it is another one.
	ASSERT_EQ(MakeDock(TileXY(12, 10), this->company->index)->index, gone);
	Ship *heir = this->MakeShip();
	RestoreVehicleOrders(heir);
	ASSERT_EQ(heir->GetNumOrders(), 1);
	EXPECT_TRUE(heir->GetOrder(0)->Equals(ToStation(this->near)));

	Ship *partner = this->MakeShip();
	partner->AddToShared(heir);
	const VehicleID number = partner->index;
	BackupVehicleOrders(heir);
	heir->Destroy();
	partner->Destroy();
	this->ship = this->MakeShip();
	const Ship *stranger = this->MakeShip();
	// Makes sure that a stranger now has the number of the ship that once shared the list. Without
	// this, the check below would prove nothing.
	ASSERT_EQ(stranger->index, number);
	RestoreVehicleOrders(this->ship);
	EXPECT_FALSE(this->ship->IsOrderListShared());
	EXPECT_EQ(this->ship->GetNumOrders(), 1) << "those that it shared with the other";
}

/* What a damaged savegame may hold. */
TEST_F(OrderCommands, NeverMeetOrdersThatCantBe)
{
	Ship *partner = this->MakeShip();
	this->Append(ToStation(this->dock));
	this->Append(ToDepot(0));
	this->Append(Jump(0));
	partner->AddToShared(this->ship);
	Order *first = this->ship->GetOrder(0);
	Order *last = this->ship->GetOrder(2);
	// The orders pass while they are whole, so each refusal below comes from the one field that
	// was changed.
	CheckLoadedOrders();

	// Damages one field in place and puts it back before the next, so that faults don't add up and
	// broken links don't outlast the check.
	const auto expect_refusal = [](auto &field, auto damaged) {
		const auto before = field;
		field = damaged;
		EXPECT_THROW(CheckLoadedOrders(), SaveLoadError) << testing::PrintToString(damaged);
		field = before;
	};
	// The list would run in a circle and never end.
	expect_refusal(last->next, first);
	expect_refusal(last->flags, 3);
	// The last order is a jump, so its destination is a place in the list, and this one is far
	// beyond its end. For the first order the destination is a station that doesn't exist.
	expect_refusal(last->dest, 0xFFFF);
	expect_refusal(first->dest, 999);
	expect_refusal(first->type, OT_LOADING);
	expect_refusal(this->ship->current_order.type, OT_LOADING);
	// The chain of ships that share the list must hold each of them once: it may not run in a
	// circle, contain a ship without the list, or miss one that has it.
	expect_refusal(partner->next_shared, this->ship);
	expect_refusal(partner->orders, nullptr);
	expect_refusal(this->ship->next_shared, nullptr);
	CheckLoadedOrders();
}

} // namespace
