/**
 * The windows that show vehicles.
 */
#include <gtest/gtest.h>

#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/cursor.h"
#include "gui/building_site.h"
#include "gui/every_window.h"
#include "gui/garage.h"
#include "gui/vehicle/order_gui.h"
#include "gui/vehicle/vehicle_gui.h"
#include "gui/vehicle_site.h"
#include "settings/client_settings.h"
#include "station/station_map.h"
#include "vehicle/group.h"
#include "vehicle/group_cmd.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle_windows.h"
#include "vehicle/vehiclelist.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/keys.h"
#include "window/window.h"

namespace {

// The site is cleared first, so no earlier vehicle is left on it. The Garage ends with the
// statement, the vehicle stays.
template <VehicleType TYPE>
const Vehicle *BuyFirst()
{
	ClearBuildingSite();
	return Garage(TYPE).Buy();
}

template <VehicleType TYPE>
void OpenView()
{
	ShowVehicleViewWindow(BuyFirst<TYPE>()->index);
}

template <VehicleType TYPE>
void OpenDetails()
{
	ShowVehicleDetailsWindow(BuyFirst<TYPE>());
}

template <VehicleType TYPE>
void OpenRefit()
{
	ShowVehicleRefitWindow(BuyFirst<TYPE>(), INVALID_VEH_ORDER_ID, nullptr);
}

/** Enough for a scrollbar, some of them named or in a group. */
void FillList(VehicleType type)
{
	ClearBuildingSite();
	const Garage garage(type);
	// Leaves the number of the new group in _new_group_id, which the loop puts vehicles into.
	DoCommandP(0, GroupToCreate{type}, CMD_CREATE_GROUP);
	for (int i = 0; i < 12; i++) {
		Vehicle *v = garage.Buy();
		v->age = i * 1000;
		// Multiplied first, then shifted by 8 bits: from a loss of 18000 for the first vehicle
		// over 0 for the seventh to a profit of 15000 for the last.
		v->profit_last_year = Money(i - 6) * 3000 << 8;
		// Vehicles 1, 4, 7 and 10 share a name, 2, 5, 8 and 11 join the group, and the other four
		// stay plain.
		if (i % 3 == 1) v->name = "Morning Star";
		if (i % 3 == 2) DoCommandP(0, VehicleToGroup{_new_group_id, v->index}, CMD_ADD_VEHICLE_GROUP);
	}
}

template <VehicleType TYPE>
void OpenList()
{
	FillList(TYPE);
	// Has to be set before the window is opened: 0 leads to the plain list, 1 in OpenGroups to the
	// one with groups.
	_settings_client.gui.advanced_vehicle_list = 0;
	ShowVehicleListWindow(_local_company, TYPE);
}

template <VehicleType TYPE>
void OpenGroups()
{
	FillList(TYPE);
	_settings_client.gui.advanced_vehicle_list = 1;
	ShowVehicleListWindow(_local_company, TYPE);
}

// The window number of a list, packed from its kind, vehicle type and company. It fits as long as
// the player has the first company.
constexpr int ListOf(VehicleType type)
{
	return MakeVehicleListNumber(VLK_COMPANY, type, COMPANY_FIRST, COMPANY_FIRST);
}
constexpr int GroupsOf(VehicleType type) { return MakeVehicleListNumber(VLK_GROUP, type, COMPANY_FIRST); }

} // namespace

TRY_WINDOWS(VehicleView, {"TrainView", OpenView<VEH_TRAIN>, WCL_VEHICLE_VIEW},
	{"RoadVehicleView", OpenView<VEH_ROAD>, WCL_VEHICLE_VIEW}, {"ShipView", OpenView<VEH_SHIP>, WCL_VEHICLE_VIEW},
	{"AircraftView", OpenView<VEH_AIRCRAFT>, WCL_VEHICLE_VIEW});

TRY_WINDOWS(VehicleDetails, {"TrainDetails", OpenDetails<VEH_TRAIN>, WCL_VEHICLE_DETAILS},
	{"RoadVehicleDetails", OpenDetails<VEH_ROAD>, WCL_VEHICLE_DETAILS},
	{"ShipDetails", OpenDetails<VEH_SHIP>, WCL_VEHICLE_DETAILS},
	{"AircraftDetails", OpenDetails<VEH_AIRCRAFT>, WCL_VEHICLE_DETAILS});

TRY_WINDOWS(VehicleRefit, {"TrainRefit", OpenRefit<VEH_TRAIN>, WCL_VEHICLE_REFIT},
	{"RoadVehicleRefit", OpenRefit<VEH_ROAD>, WCL_VEHICLE_REFIT}, {"ShipRefit", OpenRefit<VEH_SHIP>, WCL_VEHICLE_REFIT},
	{"AircraftRefit", OpenRefit<VEH_AIRCRAFT>, WCL_VEHICLE_REFIT});

// Lists and groups share a window class per vehicle type, so the number has to tell them apart.
TRY_WINDOWS(VehicleList, {"TrainList", OpenList<VEH_TRAIN>, WCL_TRAINS_LIST, ListOf(VEH_TRAIN)},
	{"RoadVehicleList", OpenList<VEH_ROAD>, WCL_ROADVEH_LIST, ListOf(VEH_ROAD)},
	{"ShipList", OpenList<VEH_SHIP>, WCL_SHIPS_LIST, ListOf(VEH_SHIP)},
	{"AircraftList", OpenList<VEH_AIRCRAFT>, WCL_AIRCRAFT_LIST, ListOf(VEH_AIRCRAFT)});

TRY_WINDOWS(VehicleGroups, {"TrainGroups", OpenGroups<VEH_TRAIN>, WCL_TRAINS_LIST, GroupsOf(VEH_TRAIN)},
	{"RoadVehicleGroups", OpenGroups<VEH_ROAD>, WCL_ROADVEH_LIST, GroupsOf(VEH_ROAD)},
	{"ShipGroups", OpenGroups<VEH_SHIP>, WCL_SHIPS_LIST, GroupsOf(VEH_SHIP)},
	{"AircraftGroups", OpenGroups<VEH_AIRCRAFT>, WCL_AIRCRAFT_LIST, GroupsOf(VEH_AIRCRAFT)});

namespace {

constexpr int LIST = 3;  ///< the widget with the vehicles, in both kinds of lists
constexpr int GO_TO = 7; ///< in the orders window

/** The middle of the first row. */
Point FirstRow(const Window *w)
{
	// Counted from the corner of the window, as HandleClick takes it; for a click by the robot the
	// window's left and top are added.
	const Rect list = w->GetWidget<NWidgetBase>(LIST)->GetCurrentRect();
	return {(list.left + list.right) / 2, list.top + 8};
}

void Follow(VehicleID vehicle) { FindWindowById(WCL_MAIN_WINDOW, 0)->viewport->follow_vehicle = vehicle; }

} // namespace

/** It is in all windows, hangs on the pointer, and is clicked before they are drawn again. */
class VehicleWindowsOf : public testing::TestWithParam<bool> {};

/** The vehicle is sold, or crashes and is cleared away. */
TEST_P(VehicleWindowsOf, LetGoOfAVehicleThatEnds)
{
	const bool crashes = GetParam();
	PlayOnBuildingSite([crashes](Robot &robot) {
		for (VehicleType type = VEH_TRAIN; type < VEH_COMPANY_END; ++type) {
			ClearBuildingSite();
			const Garage garage(type);
			const VehicleID sold = garage.Buy()->index;
			const VehicleID kept = garage.Buy()->index;
			ShowCompanyGroup(_local_company, type);
			Window *list = FindWindowById(GetWindowClassForVehicleType(type), GroupsOf(type));
			ASSERT_NE(list, nullptr);
			ShowVehicleViewWindow(sold);
			ShowVehicleDetailsWindow(Vehicle::Get(sold));
			ShowVehicleRefitWindow(Vehicle::Get(sold), INVALID_VEH_ORDER_ID, nullptr);
			// The windows opened since may cover the list, and the robot clicks points on the
			// screen, so the list must be on top.
			BringWindowToFront(list);
			robot.Wait(2);
			Follow(sold);

			const Point row = FirstRow(list);
			// The button goes down and stays down, which starts to drag the vehicle in the first
			// row, the one bought first. Release comes after it has ended.
			robot.Press({list->left + row.x, list->top + row.y});
			EXPECT_EQ(_special_mouse_mode, MOUSE_MODE_DRAG_DROP);
			if (crashes) {
				Vehicle::Get(sold)->Crash();
				robot.Wait(2);
				// A crashed vehicle may already be cleared away within the two frames, so it is
				// destroyed here just if it is left.
				if (Vehicle::IsValidID(sold)) Vehicle::Get(sold)->Destroy();
			} else {
				garage.Sell(Vehicle::Get(sold));
			}
			EXPECT_EQ(_special_mouse_mode, MOUSE_MODE_NONE);
			// After a sale no frame has passed, so the list may still have its old rows. The click
			// must not start to drag a vehicle that no longer exists.
			list->HandleClick(row, LIST, 1);
			EXPECT_EQ(_special_mouse_mode, MOUSE_MODE_NONE) << "the row is empty";
			robot.Release();
			robot.Wait(2);

			for (WindowClass cls : {WCL_VEHICLE_VIEW, WCL_VEHICLE_DETAILS, WCL_VEHICLE_REFIT}) {
				EXPECT_EQ(FindWindowById(cls, sold), nullptr) << cls;
			}
			EXPECT_EQ(FindWindowById(WCL_MAIN_WINDOW, 0)->viewport->follow_vehicle, WindowViewPort::NO_VEHICLE);
			robot.Click({list->left + row.x, list->top + row.y});
			EXPECT_NE(FindWindowById(WCL_VEHICLE_VIEW, kept), nullptr) << "the other one has moved up";
			DeleteAllNonVitalWindows();
		}
	});
}

// Bool yields false, which sells the vehicle, and true, which crashes it.
INSTANTIATE_TEST_SUITE_P(SoldAndCrashed, VehicleWindowsOf, testing::Bool());

TEST(MainView, FollowsAVehicleUntilThePlayerScrolls)
{
	PlayOnBuildingSite([](Robot &robot) {
		const WindowViewPort &view = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
		ScrollMainWindowToTile(TileXY(1, 1));
		Follow(Garage(VEH_TRAIN).Buy()->index);
		robot.Wait();
		const int followed_to = view.virtual_left;
		// One frame of scrolling to the left. The frame after it would bring the view back to the
		// vehicle if it were still followed.
		_dirkeys = DIRKEY_LEFT;
		robot.Wait();
		_dirkeys = 0;
		robot.Wait();
		EXPECT_EQ(view.virtual_left, followed_to - 20);
	});
}

TEST(MainView, OpensNothingThatLiesFarBelowAClickedAircraft)
{
	PlayOnBuildingSite([](Robot &robot) {
		vehicle_site::Build();
		Vehicle *aircraft = Vehicle::Get(vehicle_site::Buy(VEH_AIRCRAFT));
		// A vehicle in its depot is hidden, and a hidden one can't be clicked.
		aircraft->status &= ~VS_HIDDEN;
		aircraft->x_pos = TileX(vehicle_site::AIRPORT) * TILE_SIZE + 24;
		aircraft->y_pos = TileY(vehicle_site::AIRPORT) * TILE_SIZE + 24;
		aircraft->z_pos = 120;
		// Has to follow the new position, since it renews sprite_box, from which the click is
		// worked out below.
		aircraft->UpdateViewport(true, true);
		robot.Wait();
		const ViewPort &view = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
		const Rect &seen = aircraft->sprite_box;
		// The middle of the picture in the coordinates of the world, less the corner of the view,
		// scaled to pixels and moved to where the view lies on the screen.
		robot.Click({view.left + UnscaleByZoom((seen.left + seen.right) / 2 - view.virtual_left, view.zoom),
			view.top + UnscaleByZoom((seen.top + seen.bottom) / 2 - view.virtual_top, view.zoom)});
		EXPECT_NE(FindWindowById(WCL_VEHICLE_VIEW, aircraft->index), nullptr);
		EXPECT_EQ(FindWindowByClass(WCL_STATION_VIEW), nullptr);
	});
}

TEST(VehicleWindows, ShowTheVehicleThatTookThePlaceOfAnother)
{
	PlayOnBuildingSite([](Robot &robot) {
		const Garage garage(VEH_TRAIN);
		const VehicleID before = garage.Buy()->index;
		const VehicleID after = garage.Buy()->index;
		ShowVehicleViewWindow(before);
		ShowVehicleDetailsWindow(Vehicle::Get(before));
		// Sticky windows stay when others of the same vehicle are opened; details, timetable and
		// orders must be open together here.
		FindWindowById(WCL_VEHICLE_DETAILS, before)->flags |= WFL_STICKY;
		ShowTimetableWindow(Vehicle::Get(before));
		FindWindowById(WCL_VEHICLE_TIMETABLE, before)->flags |= WFL_STICKY;
		ShowOrdersWindow(Vehicle::Get(before));
		robot.Click(WCL_VEHICLE_ORDERS, before, GO_TO);
		Follow(before);
		// Windows and views move over while both vehicles exist. After the sale it would be too
		// late, as the end of a vehicle closes its windows.
		ChangeVehicleViewports(before, after);
		ChangeVehicleViewWindow(before, after);
		garage.Sell(Vehicle::Get(before));
		robot.Wait(2);
		ASSERT_NE(FindWindowById(WCL_VEHICLE_VIEW, after), nullptr);
		EXPECT_EQ(FindWindowById(WCL_VEHICLE_VIEW, after)->viewport->follow_vehicle, after);
		EXPECT_EQ(FindWindowById(WCL_MAIN_WINDOW, 0)->viewport->follow_vehicle, after);
		for (WindowClass cls : {WCL_VEHICLE_DETAILS, WCL_VEHICLE_TIMETABLE, WCL_VEHICLE_ORDERS}) {
			EXPECT_NE(FindWindowById(cls, after), nullptr) << cls;
		}
		EXPECT_TRUE(FindWindowById(WCL_VEHICLE_ORDERS, after)->IsWidgetLowered(GO_TO));
		// A click on the lowered button puts the tool away, which shows that the tool has moved to
		// the new vehicle along with the window.
		robot.Click(WCL_VEHICLE_ORDERS, after, GO_TO);
		EXPECT_FALSE(FindWindowById(WCL_VEHICLE_ORDERS, after)->IsWidgetLowered(GO_TO)) << "it has the tool still";
	});
}

/** Savegames may hold them; memory beyond the cargos is left alone. */
TEST(VehicleWindows, ShowTrainsWithoutCargo)
{
	PlayOnBuildingSite([](Robot &robot) {
		constexpr int CRITERION = 2;
		constexpr int BY_CAPACITY = 5;
		constexpr int TOTALS = 12;
		const Garage garage(VEH_TRAIN);
		// Two trains, because sorting by capacity compares nothing in a list of one.
		for (int trains = 0; trains < 2; trains++) {
			Vehicle *engine = garage.Buy();
			// Lies beyond the range of cargos, so it must not serve as an index when a window adds
			// up or compares capacities by cargo.
			engine->cargo_type = INVALID_CARGO;
			engine->cargo_capacity = 0;
			ShowVehicleDetailsWindow(engine);
			robot.Click(WCL_VEHICLE_DETAILS, engine->index, TOTALS);
		}
		ShowCompanyGroup(_local_company, VEH_TRAIN);
		Window *list = FindWindowById(WCL_TRAINS_LIST, GroupsOf(VEH_TRAIN));
		list->HandleDropdownSelect(CRITERION, BY_CAPACITY);
		robot.Wait(2);
		EXPECT_EQ(list->vscroll.count, 2);
	});
}

/** Whose name was asked for before doesn't matter. */
TEST(VehicleWindows, NameTheGroupThatWasAskedForLast)
{
	PlayOnBuildingSite([](Robot &robot) {
		constexpr int CREATE = 13;
		ShowCompanyGroup(_local_company, VEH_TRAIN);
		for (const char *name : {"Coal", "Mail"}) {
			robot.Click(WCL_TRAINS_LIST, GroupsOf(VEH_TRAIN), CREATE);
			// Asks for a name again while the first question is still open. What is typed has to
			// go to the group in _new_group_id, the last one made.
			robot.Click(WCL_TRAINS_LIST, GroupsOf(VEH_TRAIN), CREATE);
			robot.Type(name);
			robot.Key(WKC_RETURN);
			EXPECT_EQ(Group::Get(_new_group_id)->name, name);
		}
	});
}

/** Others insert and delete orders before the one that the player refits. */
TEST(VehicleWindows, RefitTheOrderTheyWereOpenedFor)
{
	PlayOnBuildingSite([](Robot &robot) {
		constexpr int OPTIONS = 2;
		const Garage garage(VEH_AIRCRAFT);
		const Vehicle *v = garage.Buy();
		const auto insert = [&](VehicleOrderID place) {
			Order order;
			// Hangars go by the number of their station.
			order.MakeGoToDepot(GetStationIndex(garage.depot), ODTF_PART_OF_ORDERS, ONSF_STOP_EVERYWHERE);
			ASSERT_TRUE(DoCommandP(0, OrderToInsert{v->index, place, order.Pack()}, CMD_INSERT_ORDER).Succeeded());
		};
		for (VehicleOrderID place : {0, 1, 2}) insert(place);
		ShowVehicleRefitWindow(v, 1, nullptr);
		// The order at place 1 moves to 2 and then to 3; the deletion at place 1 takes it back to
		// 2, where the refit must land.
		insert(0);
		insert(0);
		ASSERT_TRUE(DoCommandP(0, OrderOfVehicle{v->index, 1}, CMD_DELETE_ORDER).Succeeded());
		robot.Wait(2);
		Window *w = FindWindowById(WCL_VEHICLE_REFIT, v->index);
		ASSERT_NE(w, nullptr);
		const Rect list = w->GetWidget<NWidgetBase>(OPTIONS)->GetCurrentRect();
		// A double click chooses the cargo and confirms it, which closes the window; no frame
		// follows, so w can still be asked.
		w->HandleClick({list.left + 5, list.top + 8}, OPTIONS, 2);
		for (int place = 0; place < v->GetNumOrders(); place++)
			EXPECT_EQ(v->GetOrder(place)->IsRefit(), place == 2) << place;
		EXPECT_TRUE(w->IsClosed());

		ShowVehicleRefitWindow(v, 2, nullptr);
		// This time the order itself goes, and its window must close at once, without a frame in
		// between.
		ASSERT_TRUE(DoCommandP(0, OrderOfVehicle{v->index, 2}, CMD_DELETE_ORDER).Succeeded());
		EXPECT_EQ(FindWindowById(WCL_VEHICLE_REFIT, v->index), nullptr);
	});
}
