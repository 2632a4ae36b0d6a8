/**
 * What players do in depots: they put trains together, sell, copy and buy them.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <climits>
#include <vector>

#include "catalogue/sprites.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/building_site.h"
#include "gui/garage.h"
#include "gui/vehicle/vehicle_gui.h"
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "window/screen.h"
#include "window/window.h"

namespace {

// The numbers are those of the windows' widgets and must follow their layout. Only the first of a
// run is written out: SELL_CHAIN is 2, CLONE 9 and MODELS 4.
enum DepotButton { SELL = 1, SELL_CHAIN, CELLS = 5, NEW = 8, CLONE };
enum PurchaseButton { SORT_ORDER = 1, SORT_CRITERION, CARGO_FILTER, MODELS, BUY = 7 };
enum ReplaceButton { NEW_MODELS = 3, START = 7, STOP = 9 };

constexpr EngineID COAL_WAGON = 28;

// The state lasts until it is changed again, so each use has to be paired with a release, or the
// clicks that follow would count as Ctrl clicks.
void HoldCtrl(bool held)
{
	_ctrl_pressed = held;
	HandleCtrlChanged();
}

void Give(auto command, TileIndex tile, const auto &what)
{
	const CommandCost result = DoCommandP(tile, what, command);
	EXPECT_TRUE(result.Succeeded()) << GetCommandName(command) << ": " << result.GetErrorMessage();
}

/** The window of a garage, as the robot sees it. */
struct DepotOnScreen {
	explicit DepotOnScreen(const Garage &garage) : depot(static_cast<int>(garage.depot))
	{
		ShowDepotWindow(garage.depot, garage.type);
	}

	// Looks the window up anew each time, so no pointer to a closed window is kept. Part and
	// Middle need it to be open.
	const Window *Get() const { return FindWindowById(WCL_VEHICLE_DEPOT, this->depot); }

	/** A part of a train, which may be one behind its end. */
	Point Part(int row, int part) const
	{
		// Each part is taken to be 29 pixels wide, behind a header with the flag and four digits.
		// Part 2 is thus hit at 2 * 29 + 14 = 72 pixels after the header. A number past the last
		// part gives a point in the free space behind the train, where a drop appends.
		constexpr int PART_WIDTH = 29;
		const Window *w = this->Get();
		const Rect cells = w->GetWidget<NWidgetBase>(CELLS)->GetCurrentRect();
		const int header = static_cast<int>(GetSpriteSize(SPR_FLAG_STOPPED).width) + 4 + 4 * GetDigitWidth();
		return {w->left + cells.left + header + part * PART_WIDTH + PART_WIDTH / 2,
			w->top + cells.top + row * static_cast<int>(w->resize.step_height) + 8};
	}
	Point Middle(int widget) const { return Robot::MiddleOf(this->Get(), this->Get()->GetWidget<NWidgetBase>(widget)); }

	int depot;
};

// Lists the parts from v to the end, so v must be the front to get the whole train; null gives an
// empty list. Numbers are kept instead of pointers, because they can still be looked up after a
// part has been sold.
std::vector<VehicleID> PartsOf(const Vehicle *v)
{
	std::vector<VehicleID> parts;
	for (; v != nullptr; v = v->Next()) parts.push_back(v->index);
	return parts;
}

// Compares orders by where they lead, so two separate lists with the same stations count as equal.
std::vector<StationID> DestinationsOf(const Vehicle *v)
{
	std::vector<StationID> stations;
	for (const Order *order = v->GetOrder(0); order != nullptr; order = order->next) stations.push_back(order->dest);
	return stations;
}

/** A track from the depot with two stations, to which a train is sent. */
std::vector<StationID> BuildLine(const Vehicle *v)
{
	// The track runs from the tile beside the depot to x = 24. The stations, two tiles long,
	// follow at x = 22 and x = 20 and touch each other, so NEW_STATION is needed to keep the
	// second from becoming part of the first.
	Give(CMD_BUILD_RAILROAD_TRACK, TileXY(35, 34), TrackLine{.end = TileXY(24, 34)});
	std::vector<StationID> stations;
	for (const TileIndex tile : {TileXY(22, 34), TileXY(20, 34)}) {
		Give(CMD_BUILD_RAIL_STATION, tile, RailStationToBuild{.length = 2, .join = {.station = NEW_STATION}});
		stations.push_back(GetStationIndex(tile));
		Order order;
		order.MakeGoToStation(stations.back());
		// The current number of orders is the position after the last one, so the stations are
		// visited in the order they were built.
		Give(CMD_INSERT_ORDER, 0, OrderToInsert{v->index, v->GetNumOrders(), order.Pack()});
	}
	return stations;
}

// Takes the middle of the vehicle's sprite and moves it from the map's coordinates into those of
// the screen. No zoom is applied, so it is right only while one unit of the map's picture is one
// pixel.
Point OnScreen(const Vehicle *v)
{
	const WindowViewPort &vp = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
	const Rect &box = v->sprite_box;
	return {
		(box.left + box.right) / 2 - vp.virtual_left + vp.left, (box.top + box.bottom) / 2 - vp.virtual_top + vp.top};
}

} // namespace

TEST(Depots, WagonsAreDraggedFromTrainToTrainAndSold)
{
	PlayOnBuildingSite([](Robot &robot) {
		const Garage garage(VEH_TRAIN);
		const Vehicle *first = garage.Buy();
		const Vehicle *second = garage.Buy();
		// Each train is an engine with two wagons. The numbers are noted now, because the trains
		// are taken apart and sold below.
		const std::vector<VehicleID> a = PartsOf(first);
		const std::vector<VehicleID> b = PartsOf(second);
		const DepotOnScreen depot(garage);
		robot.Wait(2);

		robot.Drag(depot.Part(0, 2), depot.Part(1, 3)); // behind the other train
		EXPECT_EQ(PartsOf(first), (std::vector{a[0], a[1]}));
		EXPECT_EQ(PartsOf(second), (std::vector{b[0], b[1], b[2], a[2]}));
		// A wagon dropped on another one is put before it.
		robot.Drag(depot.Part(1, 3), depot.Part(1, 1)); // before its first wagon
		EXPECT_EQ(PartsOf(second), (std::vector{b[0], a[2], b[1], b[2]}));
		robot.Drag(depot.Part(1, 1), depot.Part(1, 0)); // nothing goes before an engine
		EXPECT_EQ(PartsOf(second), (std::vector{b[0], a[2], b[1], b[2]}));

		HoldCtrl(true);
		// With Ctrl the dragged wagon takes along all those behind it, here a[2], b[1] and b[2].
		// They then form row 2, below the two trains.
		robot.Drag(depot.Part(1, 1), depot.Part(3, 1)); // all wagons into the empty row
		HoldCtrl(false);
		EXPECT_EQ(PartsOf(second), (std::vector{b[0]}));
		EXPECT_EQ(PartsOf(Vehicle::Get(a[2])), (std::vector{a[2], b[1], b[2]}));
		Robot::KeepPicture("depot, wagons without an engine");

		const Company *c = Company::Get(_local_company);
		// The value has to be read before the sale, which deletes the vehicle. The company gets
		// exactly that value back.
		Money expected = c->money + Vehicle::Get(b[2])->value;
		// A row without an engine leaves the engine's place empty, so its three wagons are parts 1
		// to 3 and this is b[2].
		robot.Drag(depot.Part(2, 3), depot.Middle(SELL));
		EXPECT_EQ(PartsOf(Vehicle::Get(a[2])), (std::vector{a[2], b[1]}));
		EXPECT_EQ(c->money, expected);

		expected = c->money + Vehicle::Get(a[2])->value + Vehicle::Get(b[1])->value;
		HoldCtrl(true);
		robot.Drag(depot.Part(2, 1), depot.Middle(SELL));
		HoldCtrl(false);
		EXPECT_EQ(Vehicle::GetIfValid(a[2]), nullptr);
		EXPECT_EQ(Vehicle::GetIfValid(b[1]), nullptr);
		EXPECT_EQ(c->money, expected);

		expected = c->money + first->value + Vehicle::Get(a[1])->value;
		// This button sells the whole train without Ctrl. Afterwards "first" points to a deleted
		// vehicle and must not be used.
		robot.Drag(depot.Part(0, 0), depot.Middle(SELL_CHAIN));
		EXPECT_EQ(Vehicle::GetIfValid(a[0]), nullptr);
		EXPECT_EQ(Vehicle::GetIfValid(a[1]), nullptr);
		EXPECT_EQ(c->money, expected);
	});
}

TEST(Depots, TrainsAreCopiedFromTheMapAndBoughtAgain)
{
	PlayOnBuildingSite([](Robot &robot) {
		const Garage garage(VEH_TRAIN);
		Vehicle *original = garage.Buy();
		const std::vector<StationID> stations = BuildLine(original);
		Give(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{original->index});
		// The whole train must be out on the map to be clicked there. The limit of 1000 frames
		// keeps the test from hanging if the train never leaves.
		for (int frame = 0; frame < 1000 && original->Last()->IsInDepot(); frame++) robot.Wait();
		// The same command that started the train now stops it. The wait after it lets the train
		// come to rest, so that it is still where OnScreen finds it when the click arrives.
		Give(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{original->index});
		robot.Wait(50);

		const DepotOnScreen depot(garage);
		robot.Wait(2);
		robot.Click(WCL_VEHICLE_DEPOT, depot.depot, CLONE);
		EXPECT_TRUE(depot.Get()->IsWidgetLowered(CLONE));
		// Ctrl makes the copy share the orders, so both vehicles point to the same list.
		HoldCtrl(true);
		robot.Click(OnScreen(original));
		HoldCtrl(false);
		EXPECT_FALSE(depot.Get()->IsWidgetLowered(CLONE));
		// The number may belong to any part of the new train, hence the step to its front.
		const Vehicle *copy = Vehicle::Get(_new_vehicle_id)->First();
		ASSERT_NE(copy, original);
		EXPECT_EQ(copy->orders, original->orders);
		EXPECT_EQ(PartsOf(copy).size(), 3u);

		robot.Click(WCL_VEHICLE_DEPOT, depot.depot, CLONE); // now one in the depot, with orders of its own
		// A click on a wagon stands for its whole train. The original is out on the line, so row 0
		// is the first copy. Without Ctrl the new train gets a list of its own with the same
		// stations.
		robot.Click(depot.Part(0, 1));
		const Vehicle *second_copy = Vehicle::Get(_new_vehicle_id)->First();
		ASSERT_NE(second_copy, copy);
		EXPECT_NE(second_copy->orders, original->orders);
		EXPECT_EQ(DestinationsOf(second_copy), stations);

		// Noted before the sale, after which second_copy can't be read any more.
		const VehicleID sold = second_copy->index;
		robot.Drag(depot.Part(1, 0), depot.Middle(SELL_CHAIN));
		EXPECT_EQ(Vehicle::GetIfValid(sold), nullptr);
		robot.Click(WCL_VEHICLE_DEPOT, depot.depot, NEW);
		robot.Click(WCL_BUILD_VEHICLE, depot.depot, BUY);
		const Vehicle *bought = Vehicle::Get(_new_vehicle_id);
		ASSERT_NE(bought->First(), copy->First());
		// The orders of the train just sold have outlived it, and the next one bought in this
		// depot takes them over.
		EXPECT_EQ(DestinationsOf(bought), stations);
		Robot::KeepPicture("depot, copied trains");
	});
}

/** With nothing but the keys of the handheld. */
TEST(Depots, AnEngineAndTwoWagonsAreBoughtOnTheDevice)
{
	PlayOnBuildingSite([](Robot &robot) {
		const Garage garage(VEH_TRAIN);
		const int depot = static_cast<int>(garage.depot);
		const Point ground = Spot{TileX(garage.depot), TileY(garage.depot)}.OnScreen();
		robot.DeviceClick({ground.x, ground.y - 20}); // the roof, which hides the tile behind it
		robot.DeviceClick(WCL_VEHICLE_DEPOT, depot, NEW);
		robot.DeviceClick(WCL_BUILD_VEHICLE, depot, BUY);
		Robot::KeepPicture("device, engine bought");
		Train *train = Train::Get(_new_vehicle_id);
		ASSERT_TRUE(train->IsFrontEngine());

		robot.DeviceClick(WCL_BUILD_VEHICLE, depot, CARGO_FILTER);
		constexpr int COAL = 3; // behind all, none and passengers
		const Window *list = FindWindowById(WCL_DROPDOWN_MENU, 0);
		ASSERT_NE(list, nullptr);
		// Below a border of one pixel each entry is 10 pixels high, so the click lands 1 + 30 + 5
		// = 36 pixels down, in the middle of the fourth entry.
		robot.DeviceClick({list->left + 20, list->top + 1 + COAL * 10 + 5});
		// The list of models has to be filtered before the next click on BUY, or that would buy
		// another engine.
		robot.Wait();
		Robot::KeepPicture("device, wagon chosen");
		robot.DeviceClick(WCL_BUILD_VEHICLE, depot, BUY);
		robot.DeviceClick(WCL_BUILD_VEHICLE, depot, BUY);
		Robot::KeepPicture("device, wagons bought");
		// Nothing was dragged: wagons bought in the depot join the waiting engine by themselves.
		EXPECT_EQ(PartsOf(train).size(), 3u);
		EXPECT_EQ(train->Last()->engine, COAL_WAGON);
	});
}

/** Wagons are slower than all engines, and still come last. */
TEST(Depots, ModelsAreSorted)
{
	PlayOnBuildingSite([](Robot &robot) {
		const Garage garage(VEH_TRAIN);
		const int depot = static_cast<int>(garage.depot);
		constexpr int BY_SPEED = 2;
		ShowBuildVehicleWindow(garage.depot, VEH_TRAIN);
		FindWindowById(WCL_BUILD_VEHICLE, depot)->HandleDropdownSelect(SORT_CRITERION, BY_SPEED);
		FindWindowById(WCL_BUILD_VEHICLE, depot)->OnDropdownSelect(CARGO_FILTER, 0);
		// The limits are worked out from the engines themselves, apart from the window's sorting.
		// Only models that can be bought and have power on plain rail count, as those are the ones
		// this depot can offer.
		unsigned fastest = 0;
		unsigned slowest = UINT_MAX;
		for (const Engine *e : Engine::Iterate()) {
			if (!IsEngineBuildable(e->index, VEH_TRAIN, _local_company) || e->IsWagon()) continue;
			if (!HasPowerOnRail(e->rail.railtype, RAILTYPE_RAIL)) continue;
			fastest = std::max(fastest, e->GetDisplayMaxSpeed());
			slowest = std::min(slowest, e->GetDisplayMaxSpeed());
		}
		// The list begins with the slowest engine on top. The click at the end of the round
		// reverses it, so row 0 is the fastest in the second. Wagons must not come first in either
		// direction.
		for (const unsigned expected : {slowest, fastest}) {
			robot.Wait();
			robot.ClickRow(WCL_BUILD_VEHICLE, depot, MODELS, 0);
			robot.Click(WCL_BUILD_VEHICLE, depot, BUY);
			const Engine *bought = Engine::Get(Vehicle::Get(_new_vehicle_id)->engine);
			EXPECT_EQ(bought->GetDisplayMaxSpeed(), expected);
			EXPECT_FALSE(bought->IsWagon());
			robot.Click(WCL_BUILD_VEHICLE, depot, SORT_ORDER);
		}
	});
}

TEST(Depots, EnginesAreReplacedByRule)
{
	PlayOnBuildingSite([](Robot &robot) {
		const EngineID old_model = Garage(VEH_ROAD).Buy()->engine;
		// Asks the company anew on each call, so it tells which rule holds after the latest click,
		// or INVALID_ENGINE if there is none.
		const auto replacement = [&] {
			return EngineReplacement(Company::Get(_local_company)->engine_renewals, old_model, DEFAULT_GROUP);
		};
		ShowReplaceGroupVehicleWindow(DEFAULT_GROUP, VEH_ROAD);
		robot.Wait(2);
		const Window *w = FindWindowById(WCL_REPLACE_VEHICLE, VEH_ROAD);
		EXPECT_TRUE(w->IsWidgetDisabled(STOP));
		robot.ClickRow(WCL_REPLACE_VEHICLE, VEH_ROAD, NEW_MODELS, 1);
		robot.Click(WCL_REPLACE_VEHICLE, VEH_ROAD, START);
		const EngineID new_model = replacement();
		EXPECT_NE(new_model, INVALID_ENGINE);
		// The rule just made is still selected, and making it again would change nothing.
		EXPECT_TRUE(w->IsWidgetDisabled(START));
		robot.ClickRow(WCL_REPLACE_VEHICLE, VEH_ROAD, NEW_MODELS, 0);
		// A new choice takes the place of the old rule directly, without a click on STOP in
		// between.
		robot.Click(WCL_REPLACE_VEHICLE, VEH_ROAD, START);
		EXPECT_NE(replacement(), new_model);
		robot.Click(WCL_REPLACE_VEHICLE, VEH_ROAD, STOP);
		EXPECT_EQ(replacement(), INVALID_ENGINE);
	});
}
