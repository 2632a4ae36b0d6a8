/**
 * The windows with orders and timetables, and the date picker: what players do in them, and that selections stay on
 * their orders whoever changes the list.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <vector>

#include "base/date_func.h"
#include "base/random_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/cursor.h"
#include "gui/building_site.h"
#include "gui/every_window.h"
#include "gui/options/date_gui.h"
#include "gui/vehicle/order_gui.h"
#include "gui/vehicle/timetable_arrivals.h"
#include "gui/vehicle/vehicle_gui.h"
#include "gui/vehicle_site.h"
#include "settings/client_settings.h"
#include "station/base_station.h"
#include "station/depot.h"
#include "station/roadstop_cmd.h"
#include "station/station_map.h"
#include "support/slow_network.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "window/window.h"

using namespace vehicle_site;

namespace {

// Widget numbers as the windows know them, passed as they are to Click, OnClick, OnDropdownSelect
// and the IsWidget queries. Names without a value count on from the last one given, so DELETE is
// 5, GO_TO is 7 and FULL_LOAD is 8; a name put in the middle shifts those behind it.
enum OrderButton { TIMETABLE = 1, SKIP = 4, DELETE, NON_STOP, GO_TO, FULL_LOAD, SHARED = 19 };
enum TimetableButton { SUMMARY = 6, START, CHANGE_TIME };

/** The site is the first thing that is built there, so its vehicle is the first one. */
constexpr VehicleID FIRST = 0;

// Returns the vehicle by its number and not by what Buy gave, so it can serve only once in a game:
// after a second call the caller would still get vehicle 0.
const Vehicle *BuyWithOrders(VehicleType type)
{
	Build();
	AddAllOrders(Buy(type));
	return Vehicle::Get(FIRST);
}

// The type is a template argument, so that each instance is a plain function without parameters,
// as the table of windows needs.
template <VehicleType TYPE>
void OpenOrders()
{
	ShowOrdersWindow(BuyWithOrders(TYPE));
}

/** With an order selected, so that its buttons are seen. */
template <VehicleType TYPE, int ROW>
void OpenOrdersAt()
{
	OpenOrders<TYPE>();
	const Window *w = FindWindowById(WCL_VEHICLE_ORDERS, FIRST);
	const Point row = GetRow(WCL_VEHICLE_ORDERS, FIRST, ROW);
	// HandleClick counts from the corner of the window, while GetRow answers in screen
	// coordinates. A row at x = 150 in a window at 100 becomes 50.
	FindWindowById(WCL_VEHICLE_ORDERS, FIRST)->HandleClick({row.x - w->left, row.y - w->top}, 2, 1);
}

// The ship is bought first, while the local company can still pay for it and own it. The company
// changes before the window opens, so the window is set up for somebody who may only look.
void OpenOrdersOfRival()
{
	const Vehicle *v = BuyWithOrders(VEH_SHIP);
	SetLocalCompany(OWNER_NONE);
	ShowOrdersWindow(v);
}

template <VehicleType TYPE>
void OpenTimetable()
{
	// Fetched again by index, because BuyWithOrders hands out a const pointer and the state is
	// written below.
	Vehicle *v = Vehicle::Get(BuyWithOrders(TYPE)->index);
	for (int place = 0; place < v->GetNumOrders(); place++) {
		const bool jumps = v->GetOrder(place)->IsType(OT_CONDITIONAL);
		// A station gets 20 days of waiting and 100 of travel, a jump 20 and 0, and depots and
		// waypoints 0 and 100. The list thus has lines with and without times.
		const bool waits = jumps || v->GetOrder(place)->IsType(OT_GOTO_STATION);
		const TimetableChange times = {v->index, static_cast<VehicleOrderID>(place), TimetableChange::BOTH_TIMES,
			static_cast<uint16_t>(waits ? 20 * DAY_TICKS : 0), static_cast<uint16_t>(jumps ? 0 : 100 * DAY_TICKS)};
		EXPECT_TRUE(DoCommandP(0, times, CMD_CHANGE_TIMETABLE).Succeeded());
	}
	// Written straight into the vehicle, without a command, and before the window opens, so that
	// its first picture already shows a started timetable that is three days late.
	v->state_flags |= VSF_TIMETABLE_STARTED;
	v->lateness = 3 * DAY_TICKS;
	ShowTimetableWindow(v);
}

// The picker is opened by the button of a timetable window, so that window has to be there first.
void OpenDatePicker()
{
	OpenTimetable<VEH_TRAIN>();
	FindWindowById(WCL_VEHICLE_TIMETABLE, FIRST)->OnClick({}, START, 1);
}

} // namespace

// Each entry has a name, a function that prepares the game and opens the window, and the class of
// the window to look at. The rows 0, 1 and 3 are the station, the depot and the jump of the list
// that AddAllOrders makes.
TRY_WINDOWS(Orders, {"OrdersOfTrain", OpenOrders<VEH_TRAIN>, WCL_VEHICLE_ORDERS},
	{"OrdersOfRoadVehicle", OpenOrders<VEH_ROAD>, WCL_VEHICLE_ORDERS},
	{"OrdersOfShip", OpenOrders<VEH_SHIP>, WCL_VEHICLE_ORDERS},
	{"OrdersOfAircraft", OpenOrders<VEH_AIRCRAFT>, WCL_VEHICLE_ORDERS},
	{"OrdersOfRival", OpenOrdersOfRival, WCL_VEHICLE_ORDERS},
	{"StationOrderOfTrain", OpenOrdersAt<VEH_TRAIN, 0>, WCL_VEHICLE_ORDERS},
	{"DepotOrderOfTrain", OpenOrdersAt<VEH_TRAIN, 1>, WCL_VEHICLE_ORDERS},
	{"JumpOfTrain", OpenOrdersAt<VEH_TRAIN, 3>, WCL_VEHICLE_ORDERS},
	{"DepotOrderOfShip", OpenOrdersAt<VEH_SHIP, 1>, WCL_VEHICLE_ORDERS},
	{"JumpOfShip", OpenOrdersAt<VEH_SHIP, 3>, WCL_VEHICLE_ORDERS},
	{"TimetableOfTrain", OpenTimetable<VEH_TRAIN>, WCL_VEHICLE_TIMETABLE},
	{"TimetableOfRoadVehicle", OpenTimetable<VEH_ROAD>, WCL_VEHICLE_TIMETABLE},
	{"TimetableOfShip", OpenTimetable<VEH_SHIP>, WCL_VEHICLE_TIMETABLE},
	{"TimetableOfAircraft", OpenTimetable<VEH_AIRCRAFT>, WCL_VEHICLE_TIMETABLE},
	{"TimetableWithoutDates",
		[] {
			// Set before the timetable opens, so that the window never exists with the other
			// setting.
			_settings_client.gui.timetable_arrival_departure = false;
			OpenTimetable<VEH_TRAIN>();
		},
		WCL_VEHICLE_TIMETABLE},
	{"DatePicker", OpenDatePicker, WCL_SET_DATE});

/* New orders. */

namespace {

// One click on the map with the Go To tool, the conditions under which it is made, and the order
// that must come of it. The last three fields are joined into an Order, which is packed and
// compared with the command that was sent.
struct MapClick {
	const char *name;
	VehicleType type;
	TileIndex tile;
	bool ctrl;
	bool new_nonstop;
	OrderType expected; ///< OT_NOTHING: no command
	uint8_t type_bits;  ///< how it stops
	uint8_t flags;
};

// The type byte of an order holds its type in the low four bits, the place to stop from bit 4 on
// and the non-stop kind from bit 6 on. These constants are shifted there, so that they can be
// joined to an OrderType with a plain "or".
constexpr uint8_t NEAR_END = OSL_PLATFORM_NEAR_END << 4;
constexpr uint8_t FAR_END = OSL_PLATFORM_FAR_END << 4;
constexpr uint8_t PASSING = ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS << 6;
constexpr uint8_t PASSING_ALL = ONSF_NO_STOP_AT_ANY << 6;
// This one belongs to the flags byte, where the way of loading starts at bit 4. The depot flags
// below lie in its low bits and need no shift.
constexpr uint8_t FULL_LOAD_ANY = OLF_FULL_LOAD_ANY << 4;
constexpr uint8_t LISTED = ODTF_PART_OF_ORDERS;
constexpr uint8_t SERVICE = ODTF_PART_OF_ORDERS | ODTF_SERVICE;

// The cases run from top to bottom in one game, and each accepted click makes the list of its
// vehicle longer. Ctrl adds a full load to a station and a service to a depot. The non-stop
// setting adds PASSING for trains and buses, but changes nothing for ships and aircraft. At a
// waypoint the two work against each other: Ctrl alone gives PASSING_ALL, Ctrl with the setting
// gives 0.
constexpr MapClick _map_clicks[] = {
	{"station", VEH_TRAIN, TRAIN_STATION, false, false, OT_GOTO_STATION, NEAR_END, 0},
	{"station, full load", VEH_TRAIN, TRAIN_STATION, true, true, OT_GOTO_STATION, NEAR_END | PASSING, FULL_LOAD_ANY},
	{"depot", VEH_TRAIN, TRAIN_DEPOT, false, true, OT_GOTO_DEPOT, PASSING, LISTED},
	{"depot, service", VEH_TRAIN, TRAIN_DEPOT, true, false, OT_GOTO_DEPOT, 0, SERVICE},
	{"waypoint, passing", VEH_TRAIN, RAIL_WAYPOINT, true, false, OT_GOTO_WAYPOINT, PASSING_ALL, 0},
	{"waypoint", VEH_TRAIN, RAIL_WAYPOINT, true, true, OT_GOTO_WAYPOINT, 0, 0},
	{"trains don't use roads", VEH_TRAIN, BUS_STOP, false, false, OT_NOTHING, 0, 0},
	{"bus stop", VEH_ROAD, BUS_STOP, false, true, OT_GOTO_STATION, FAR_END | PASSING, 0},
	{"buses don't take goods", VEH_ROAD, TRUCK_STOP, false, false, OT_NOTHING, 0, 0},
	{"road depot", VEH_ROAD, ROAD_DEPOT, false, false, OT_GOTO_DEPOT, 0, LISTED},
	{"dock", VEH_SHIP, DOCK, false, true, OT_GOTO_STATION, FAR_END, 0},
	{"ship depot", VEH_SHIP, SHIP_DEPOT, false, true, OT_GOTO_DEPOT, 0, LISTED},
	{"buoy", VEH_SHIP, BUOY, true, false, OT_GOTO_WAYPOINT, 0, 0},
	{"airport", VEH_AIRCRAFT, AIRPORT + At(1, 1), false, true, OT_GOTO_STATION, FAR_END, 0},
	{"grass", VEH_AIRCRAFT, At(30, 30), false, false, OT_NOTHING, 0, 0},
};

// Depot orders name a depot, all others a station, and waypoints and buoys are numbered among the
// stations. Must not be called for a case that expects OT_NOTHING, as its tile may have no station
// to ask.
DestinationID GetDestination(const MapClick &click)
{
	return click.expected == OT_GOTO_DEPOT ? Depot::GetByTile(click.tile)->index : GetStationIndex(click.tile);
}

} // namespace

TEST(OrdersWindow, MakesOrdersOfClicksOnTheMap)
{
	PlayOnBuildingSite([](Robot &robot) {
		Build();
		_settings_client.gui.stop_location = OSL_PLATFORM_NEAR_END;
		// Indexed by click.type, so the vehicles have to stand in the order of VehicleType.
		VehicleID vehicles[] = {Buy(VEH_TRAIN), Buy(VEH_ROAD), Buy(VEH_SHIP), Buy(VEH_AIRCRAFT)};
		for (const MapClick &click : _map_clicks) {
			SCOPED_TRACE(click.name);
			const Vehicle *v = Vehicle::Get(vehicles[click.type]);
			// Taken before the click: new orders go to the end, so the old count is both the place
			// of the new order and the number to compare with afterwards.
			const VehicleOrderID place = v->GetNumOrders();
			_settings_client.gui.new_nonstop = click.new_nonstop;
			ShowOrdersWindow(v);
			robot.Click(WCL_VEHICLE_ORDERS, v->index, GO_TO);
			{
				// With commands going through SlowNetwork, the packet itself can be read by
				// TakeSent. The wait leaves time for the command to be carried out, because the
				// number of orders is compared below.
				const SlowNetwork network(5);
				// Ctrl is held for the click on the map alone; left on, it would change the clicks
				// of the next case.
				_ctrl_pressed = click.ctrl;
				robot.Click(Spot{TileX(click.tile), TileY(click.tile)}.OnScreen());
				_ctrl_pressed = false;
				robot.Wait(10);
				const std::vector<CommandPacket> sent = SlowNetwork::TakeSent();
				ASSERT_EQ(sent.size(), click.expected == OT_NOTHING ? 0u : 1u);
				if (!sent.empty()) {
					Order order;
					order.type = click.expected | click.type_bits;
					order.flags = click.flags;
					order.dest = GetDestination(click);
					// The expected fields come from the same packing that commands use, so the
					// test doesn't depend on how a record is spread over p1 and p2.
					OrderToInsert wish{v->index, place, order.Pack()};
					const CommandFields expected = WriteRecord(wish);
					// The mask leaves the number of the command and drops the other bits that
					// travel in the same field.
					EXPECT_EQ(sent[0].cmd & CMDW_NUMBER_MASK, CMD_INSERT_ORDER);
					EXPECT_EQ(sent[0].p1, expected.p1);
					EXPECT_EQ(sent[0].p2, expected.p2);
					EXPECT_EQ(v->GetNumOrders(), place + 1) << "the game refused it";
				}
			}
			// Each case gets a new window, so a tool that a refused click left in hand isn't
			// carried into the next case.
			FindWindowById(WCL_VEHICLE_ORDERS, v->index)->Close();
		}

		/* The name of a station is as good as its platform. */
		const Vehicle *train = Vehicle::Get(vehicles[VEH_TRAIN]);
		const BaseStation *station = BaseStation::GetByTile(TRAIN_STATION);
		const WindowViewPort &view = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
		const VehicleOrderID place = train->GetNumOrders();
		ShowOrdersWindow(train);
		robot.Click(WCL_VEHICLE_ORDERS, train->index, GO_TO);
		// From the coordinates of the map to those of the screen: take off the scrolled part,
		// unscale, add the corner of the view. With the sign at 1000, virtual_left at 600 and a
		// zoom that halves, this is 200 pixels from view.left. The 3 pixels lead from the upper
		// edge into the sign.
		robot.Click({UnscaleByZoom(station->sign.center - view.virtual_left, view.zoom) + view.left,
			UnscaleByZoom(station->sign.top - view.virtual_top, view.zoom) + view.top + 3});
		// ASSERT leaves the whole lambda, so the next line never asks for an order that wasn't
		// made.
		ASSERT_EQ(train->GetNumOrders(), place + 1);
		EXPECT_EQ(train->GetOrder(place)->dest, station->index);

		/* So is the roof of a hangar, though it hides the grass behind it. */
		const Vehicle *aircraft = Vehicle::Get(vehicles[VEH_AIRCRAFT]);
		const TileIndex hangar = GetDepot(VEH_AIRCRAFT);
		const Point ground = Spot{TileX(hangar), TileY(hangar)}.OnScreen();
		const VehicleOrderID last = aircraft->GetNumOrders();
		ShowOrdersWindow(aircraft);
		robot.Click(WCL_VEHICLE_ORDERS, aircraft->index, GO_TO);
		// Screen coordinates grow downwards, so 24 less is higher up, on the roof and no longer on
		// the ground of the hangar's own tile.
		robot.Click({ground.x, ground.y - 24});
		ASSERT_EQ(aircraft->GetNumOrders(), last + 1);
		EXPECT_TRUE(aircraft->GetOrder(last)->IsType(OT_GOTO_DEPOT));

		/* A bus has no use for a hangar, so the stop behind it is meant. */
		const RoadStopToBuild stop{.type = ROADSTOP_BUS, .join = {NEW_STATION, true}};
		// One tile less in y lies further back, so the hangar is drawn in front of this stop.
		ASSERT_TRUE(DoCommandP(hangar - At(0, 1), stop, CMD_BUILD_ROAD_STOP).Succeeded());
		const Vehicle *bus = Vehicle::Get(vehicles[VEH_ROAD]);
		const VehicleOrderID next = bus->GetNumOrders();
		ShowOrdersWindow(bus);
		robot.Click(WCL_VEHICLE_ORDERS, bus->index, GO_TO);
		// The last two numbers are the place within the tile. With y at 13 of 16, the click falls
		// on the side next to the hangar, where the two pictures overlap.
		robot.Click(Spot{TileX(hangar), TileY(hangar) - 1, 3, 13}.OnScreen());
		EXPECT_EQ(bus->GetNumOrders(), next + 1);
	});
}

TEST(OrdersWindow, ChangesTheListByHand)
{
	PlayOnBuildingSite([](Robot &robot) {
		const Vehicle *v = BuyWithOrders(VEH_TRAIN); // station, depot, nearest depot, jump, waypoint
		ShowOrdersWindow(v);
		const auto row = [v](int row) { return GetRow(WCL_VEHICLE_ORDERS, v->index, row); };
		const auto click = [&](int button) { robot.Click(WCL_VEHICLE_ORDERS, v->index, button); };

		// The first click selects the row; the second, on a row already selected, changes where
		// the train stops.
		robot.Click(row(0));
		robot.Click(row(0));
		EXPECT_EQ(v->GetOrder(0)->GetStopLocation(), OSL_PLATFORM_NEAR_END);
		click(FULL_LOAD);
		EXPECT_EQ(v->GetOrder(0)->GetLoadType(), OLF_LOAD_IF_POSSIBLE);

		// Row 5 is the line below the five orders. The depot goes there from place 1, which leaves
		// station, nearest depot, jump, waypoint, depot.
		robot.Drag(row(1), row(5)); // behind the last one
		EXPECT_TRUE(v->GetOrder(4)->IsType(OT_GOTO_DEPOT));

		/* A jump to the last order, before the selected one. */
		robot.Click(row(1));
		Window *w = FindWindowById(WCL_VEHICLE_ORDERS, v->index);
		// The entry of the list chooses a jump, and the next click on a row names its target
		// instead of selecting it. The target is at 4 when it is clicked; the jump goes in at 1,
		// before the selected order, so it has to point to 5 afterwards.
		w->OnDropdownSelect(GO_TO, 2);
		robot.Click(row(4));
		ASSERT_EQ(v->GetNumOrders(), 6);
		EXPECT_TRUE(v->GetOrder(1)->IsType(OT_CONDITIONAL));
		EXPECT_EQ(v->GetOrder(1)->GetConditionSkipToOrder(), 5);

		// The selection was on the nearest depot at 1, which is now at 2. Had it stayed at 1, the
		// new jump would be deleted and a depot order would be found there.
		click(DELETE); // the selected order has moved
		ASSERT_EQ(v->GetNumOrders(), 5);
		EXPECT_TRUE(v->GetOrder(1)->IsType(OT_CONDITIONAL));

		// With five orders left, row 5 is again the line below the last one, and deleting there
		// empties the list.
		robot.Click(row(5));
		click(DELETE); // all
		EXPECT_EQ(v->GetNumOrders(), 0);
		EXPECT_TRUE(w->IsWidgetDisabled(DELETE));
		// No order is left for the key to work on. If it sent a command all the same, the refusal
		// would show as an error window.
		robot.Key('F');
		EXPECT_EQ(FindWindowByClass(WCL_ERRMSG), nullptr);
	});
}

TEST(OrdersWindow, GetsItsButtonsWhenThePlayerBuysTheCompany)
{
	PlayOnBuildingSite([](Robot &robot) {
		const Vehicle *v = BuyWithOrders(VEH_TRAIN);
		const Owner rival = v->owner;
		SetLocalCompany(DoStartupNewCompany(false)->index);
		// Opened while the train still belongs to the rival, and kept open through the sale. The
		// test is about this same window changing, so it must not be opened again afterwards.
		ShowOrdersWindow(v);
		ChangeOwnershipOfCompanyItems(rival, _local_company);
		robot.Wait(5);
		robot.Click(GetRow(WCL_VEHICLE_ORDERS, v->index, 3)); // a jump
		robot.Click(WCL_VEHICLE_ORDERS, v->index, DELETE);
		EXPECT_EQ(v->GetNumOrders(), 4);
	});
}

TEST(OrdersWindow, SelectsTheNextOrderAfterADeletionInANetworkGame)
{
	PlayOnBuildingSite([](Robot &robot) {
		const Vehicle *v = BuyWithOrders(VEH_TRAIN);
		ShowOrdersWindow(v);
		robot.Click(GetRow(WCL_VEHICLE_ORDERS, v->index, 2));
		// The command is carried out some time after the click, so the window has to move its
		// selection when the list really changes.
		const SlowNetwork network(10);
		// The first round deletes the nearest depot at 2, and the jump moves up into its place.
		// The second must hit that jump, which leaves station, depot and waypoint.
		for (int i = 0; i < 2; i++) {
			robot.Click(WCL_VEHICLE_ORDERS, v->index, DELETE);
			robot.Wait(20);
		}
		ASSERT_EQ(v->GetNumOrders(), 3);
		EXPECT_TRUE(v->GetOrder(1)->IsType(OT_GOTO_DEPOT));
		EXPECT_TRUE(v->GetOrder(2)->IsType(OT_GOTO_WAYPOINT)) << "the jump stood behind the deleted order";
	});
}

TEST(OrdersWindow, TakesOrdersOfClickedVehicles)
{
	PlayOnBuildingSite([](Robot &robot) {
		const Vehicle *v = BuyWithOrders(VEH_TRAIN);
		const Vehicle *other = Vehicle::Get(Buy(VEH_TRAIN));
		ShowOrdersWindow(other);
		const auto click_in_depot = [&](bool ctrl) {
			robot.Click(WCL_VEHICLE_ORDERS, other->index, GO_TO);
			_ctrl_pressed = ctrl;
			// Stands for a click on the vehicle in a depot window. The orders window picks it up
			// during the wait and sets it back to INVALID_VEHICLE, so Ctrl must stay held until
			// the wait is over.
			_place_clicked_vehicle = v->index;
			robot.Wait();
			_ctrl_pressed = false;
			EXPECT_EQ(_place_clicked_vehicle, INVALID_VEHICLE);
		};
		// Without Ctrl the orders are copied, so the counts agree but the list isn't shared. The
		// second call, with Ctrl, replaces the copy by the shared list.
		click_in_depot(false);
		EXPECT_EQ(other->GetNumOrders(), v->GetNumOrders());
		EXPECT_FALSE(other->IsOrderListShared());
		click_in_depot(true);
		EXPECT_TRUE(other->IsOrderListShared());
		const Window *w = FindWindowById(WCL_VEHICLE_ORDERS, other->index);
		EXPECT_FALSE(w->IsWidgetLowered(GO_TO));
		EXPECT_FALSE(w->IsWidgetDisabled(SHARED));

		// It is v that leaves, by a command and not by a click, and the open window of the other
		// train has to notice.
		const OrdersToClone unshare{v->index, INVALID_VEHICLE, CO_UNSHARE};
		ASSERT_TRUE(DoCommandP(0, unshare, CMD_CLONE_ORDER).Succeeded());
		EXPECT_TRUE(w->IsWidgetDisabled(SHARED)) << "nobody shares them any longer";
	});
}

/* Selections. */

namespace {

/** Orders that are known by number, and what is selected in a window. */
struct Selection {
	WindowClass cls;
	// The number that SharedOrders gave the order, not its place; -1 when nothing is selected.
	int order = -1;
	// In a timetable, whether the line of the journey is selected and not the line of the stop.
	bool is_travel = false;
};

// Keeps a second list beside that of the game, where orders have lasting numbers. Each change is
// made in both, by a command for the other vehicle and by hand in the vector, so the test knows
// where an order went. The two vehicles must already share one empty list, or the places don't
// agree from the start.
class SharedOrders {
public:
	SharedOrders(Robot &robot, const Vehicle *watched, const Vehicle *other)
		: robot(robot), watched(watched), other(other)
	{
		// A fixed seed gives the same changes on each run, so a failing round can be repeated.
		this->dice.SetSeed(7);
		while (this->orders.size() < 4) this->Insert();
	}

	/** Through the other vehicle. */
	void ChangeSomething()
	{
		// The list stays between 2 and 12 orders, so Next is never asked to choose from none. At
		// either limit a round may pass without a change.
		const unsigned count = this->orders.size();
		switch (this->dice.Next(3)) {
			case 0:
				if (count < 12) this->Insert();
				break;
			case 1:
				if (count > 2) this->Delete(this->dice.Next(count));
				break;
			default: {
				const unsigned from = this->dice.Next(count);
				this->Move(from, this->dice.Next(count));
				break;
			}
		}
	}

	void SelectAnyOrder(Selection &selection)
	{
		// A selection is kept from round to round until its order is deleted, so it goes through
		// many changes.
		if (selection.order >= 0) return;
		const int count = this->orders.size();
		const bool is_timetable = selection.cls == WCL_VEHICLE_TIMETABLE;
		const int row = this->dice.Next(is_timetable ? 2 * count : count);
		// Each order has a line for its stop, at twice its place, and after it a line for the
		// journey to the next one. With 4 orders, row 3 is the journey to order 2, and row 7 leads
		// back to order 0, as (7 + 1) / 2 % 4 = 0.
		const int place = is_timetable ? (row + 1) / 2 % count : row;
		selection.order = this->orders[place];
		selection.is_travel = is_timetable && row % 2 != 0;
		this->robot.Click(GetRow(selection.cls, this->watched->index, row));
	}

	/** Changes the selected order by its window, and looks which one has changed. */
	void Check(Selection &selection)
	{
		// Serves both windows: as three days typed into the timetable, and as an entry of the list
		// of load types that reads back as 3. Cleared fields read 0.
		constexpr int MARK = 3;
		// After a deletion no number matches, so the loop below expects 0 everywhere: the window
		// must have dropped its selection and not passed it on to a neighbour.
		if (std::ranges::find(this->orders, selection.order) == this->orders.end()) selection.order = -1;
		const bool is_timetable = selection.cls == WCL_VEHICLE_TIMETABLE;
		const auto field = [&](Order &order) -> int {
			if (!is_timetable) return order.GetLoadType();
			return (selection.is_travel ? order.travel_time : order.wait_time) / DAY_TICKS;
		};
		const auto clear = [this] {
			for (Order *order = this->watched->GetOrder(0); order != nullptr; order = order->next) {
				order->SetLoadType(OLF_LOAD_IF_POSSIBLE);
				order->wait_time = order->travel_time = 0;
			}
			// The times are cleared without commands, so the total of the list has to be reset by
			// hand to agree with them.
			this->watched->orders->timetable_duration = 0;
		};

		clear();
		Window *w = FindWindowById(selection.cls, this->watched->index);
		is_timetable ? w->OnQueryTextFinished(std::to_string(MARK)) : w->OnDropdownSelect(FULL_LOAD, MARK);
		for (size_t place = 0; place < this->orders.size(); place++) {
			const int expected = this->orders[place] == selection.order ? MARK : 0;
			// Leaves only Check and not the test, which is why the caller asks for failures
			// itself.
			ASSERT_EQ(field(*this->watched->GetOrder(place)), expected) << "order " << place;
		}
		clear();
	}

private:
	void Insert()
	{
		// One more than the size, so that an order can also go behind the last one.
		const unsigned place = this->dice.Next(this->orders.size() + 1);
		Order order;
		order.MakeGoToStation(GetStationIndex(TRAIN_STATION));
		AddOrder(this->other->index, order, place);
		// Numbers are never used twice, so a new order can't be taken for a deleted one that was
		// selected.
		this->orders.insert(this->orders.begin() + place, this->next_number++);
	}
	void Delete(unsigned place)
	{
		const OrderOfVehicle wish{this->other->index, static_cast<VehicleOrderID>(place)};
		EXPECT_TRUE(DoCommandP(0, wish, CMD_DELETE_ORDER).Succeeded());
		this->orders.erase(this->orders.begin() + place);
	}
	void Move(unsigned from, unsigned to)
	{
		if (from == to) return;
		// The target counts in the list without the moved order, as the erase and insert below do:
		// moving 0 to 2 turns a, b, c, d into b, c, a, d.
		const OrderToMove wish{this->other->index, static_cast<VehicleOrderID>(from), static_cast<VehicleOrderID>(to)};
		EXPECT_TRUE(DoCommandP(0, wish, CMD_MOVE_ORDER).Succeeded());
		const int order = this->orders[from];
		this->orders.erase(this->orders.begin() + from);
		this->orders.insert(this->orders.begin() + to, order);
	}

	Robot &robot;
	const Vehicle *watched;
	const Vehicle *other;
	// The number of the order at each place, in the same sequence as the list of the game.
	std::vector<int> orders;
	int next_number = 0;
	Randomizer dice;
};

} // namespace

TEST(OrdersWindow, KeepsItsSelectionWhoeverChangesTheList)
{
	PlayOnBuildingSite([](Robot &robot) {
		Build();
		const Vehicle *watched = Vehicle::Get(Buy(VEH_TRAIN));
		const Vehicle *other = Vehicle::Get(Buy(VEH_TRAIN));
		const OrdersToClone share{other->index, watched->index, CO_SHARE};
		ASSERT_TRUE(DoCommandP(0, share, CMD_CLONE_ORDER).Succeeded());
		SharedOrders orders(robot, watched, other);
		ShowTimetableWindow(watched);
		// Set before the orders window opens, because the loop clicks in both windows of the same
		// train and needs them open together.
		FindWindowById(WCL_VEHICLE_TIMETABLE, watched->index)->flags |= WFL_STICKY;
		ShowOrdersWindow(watched);

		Selection selections[] = {{WCL_VEHICLE_ORDERS}, {WCL_VEHICLE_TIMETABLE}};
		int deleted = 0;
		for (int i = 0; i < 1000; i++) {
			SCOPED_TRACE(i);
			// Both windows have their selections before the list changes, and both are checked
			// after the same change.
			for (Selection &selection : selections) orders.SelectAnyOrder(selection);
			orders.ChangeSomething();
			for (Selection &selection : selections) {
				orders.Check(selection);
				if (selection.order < 0) deleted++;
			}
			if (testing::Test::HasFailure()) return;
		}
		// Makes sure that the dice met the rare case often enough; without deletions of selected
		// orders the test would prove little.
		EXPECT_GT(deleted, 50);
	});
}

/* Times and dates. */

TEST(TimetableWindow, TakesDaysAndTicks)
{
	PlayOnBuildingSite([](Robot &robot) {
		const Vehicle *v = BuyWithOrders(VEH_TRAIN);
		ShowTimetableWindow(v);
		Window *w = FindWindowById(WCL_VEHICLE_TIMETABLE, v->index);
		// Five orders have ten lines, and row 9 is the journey from the last order to the first.
		// This is why the travel time of order 0 is read below.
		robot.Click(GetRow(WCL_VEHICLE_TIMETABLE, v->index, 2 * v->GetNumOrders() - 1)); // back to the first order
		// Days are turned into ticks, 74 to a day: 2 gives 148. 1000 days would be 74000, more
		// than the 16 bits of the field hold, so it stops at 65535, as does a number too long for
		// any integer. Ticks are taken as they are, and an empty text clears the time.
		constexpr struct {
			bool in_ticks;
			const char *typed;
			int expected;
		} CASES[] = {{false, "2", 148}, {false, "1000", 65535}, {false, "99999999999999999999", 65535},
			{true, "75", 75}, {true, "", 0}};
		for (const auto &c : CASES) {
			_settings_client.gui.timetable_in_ticks = c.in_ticks;
			w->OnQueryTextFinished(c.typed);
			EXPECT_EQ(v->GetOrder(0)->travel_time, c.expected) << c.typed;
		}
	});
}

TEST(TimetableWindow, ForecastsArrivals)
{
	PlayOnBuildingSite([](Robot &) {
		Build();
		Vehicle *v = Vehicle::Get(Buy(VEH_TRAIN));
		Order order;
		order.MakeGoToStation(GetStationIndex(TRAIN_STATION));
		for (int i = 0; i < 3; i++) AddOrder(v->index, order);
		constexpr uint16_t WAIT[] = {10, 20, 30};
		constexpr uint16_t TRAVEL[] = {100, 200, 300};
		for (VehicleOrderID i = 0; i < 3; i++) {
			const TimetableChange times{v->index, i, TimetableChange::BOTH_TIMES, WAIT[i], TRAVEL[i]};
			ASSERT_TRUE(DoCommandP(0, times, CMD_CHANGE_TIMETABLE).Succeeded());
		}
		EXPECT_TRUE(ForecastArrivals(v).stops.empty()) << "it hasn't started";

		v->state_flags |= VSF_TIMETABLE_STARTED;
		v->current_order_index = 1;
		v->current_order_time = 50;
		v->lateness = -1;
		_date_fract = 0;
		// Expects arrival and departure in turn for each order, in ticks from now, with -1 for a
		// time that can't be told.
		const auto expect = [v](std::array<int, 6> expected, int early) {
			const ArrivalForecast forecast = ForecastArrivals(v);
			ASSERT_EQ(forecast.stops.size(), 3u);
			for (int i = 0; i < 3; i++) {
				EXPECT_EQ(forecast.stops[i].arrival.value_or(-1), expected[2 * i]) << i;
				EXPECT_EQ(forecast.stops[i].departure.value_or(-1), expected[2 * i + 1]) << i;
			}
			EXPECT_EQ(forecast.early_stop, early);
		};
		// 50 of the 200 ticks to order 1 have passed, so it arrives in 150 and leaves 20 later.
		// Order 2 follows at 170 + 300 = 470 and leaves at 500, and order 0 comes last, at 600.
		expect({600, 610, 150, 170, 470, 500}, 1); // on its way to the second one
		v->current_order.MakeLoading(true);
		v->current_order.SetNonStopType(ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS);
		// It now stands at order 1, where 50 ticks of a stop of 20 have passed, so the departure
		// was due 30 ticks ago. The others count from there: 270, then 400, and 610 is the next
		// arrival at order 1, a round later.
		expect({400, 410, 610, -30, 270, 300}, -1); // loads there
		// Without a travel time nothing can be told about order 0 or the arrival after it. What
		// comes before, the departure from order 1 and the stop at order 2, is still known.
		v->GetOrder(0)->travel_time = 0;
		expect({-1, -1, -1, -30, 270, 300}, -1);
	});
}

TEST(DatePicker, TellsTheChosenDate)
{
	PlayOnBuildingSite([](Robot &robot) {
		// Static, because a lambda that captures can't be passed as a plain function. It is reset
		// by hand, as the initialiser runs only once.
		static Date chosen;
		chosen = 0;
		Window *asks = FindWindowById(WCL_MAIN_TOOLBAR, 0);
		ShowSetDateWindow(
			asks, 5, ConvertYMDToDate(1940, 0, 31), 1950, 1960, [](const Window *, Date date) { chosen = date; });
		Window *w = FindWindowById(WCL_SET_DATE, 5);
		// Months count from 0, so entry 1 is February. The day stays at 31 and the year 1940 is
		// raised to 1950, the first one allowed; 31 February then runs over into 2 March.
		w->OnDropdownSelect(1, 1);
		robot.Click(WCL_SET_DATE, 5, 3);
		EXPECT_EQ(chosen, ConvertYMDToDate(1950, 2, 2)) << "31 February 1950";
		EXPECT_EQ(FindWindowById(WCL_SET_DATE, 5), nullptr);
	});
}
