/**
 * The first money of a player: a train is bought, gets its orders on the map, and earns.
 */
#include <gtest/gtest.h>

#include <vector>

#include "base/date_func.h"
#include "base/random_func.h"
#include "catalogue/texts/vehicle.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/building_site.h"
#include "gui/garage.h"
#include "gui/main/toolbar_widgets.h"
#include "rail/rail_cmd.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "support/industry_world.h"
#include "text/strings_func.h"
#include "vehicle/order.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehiclelist.h"
#include "viewport/viewport_func.h"
#include "window/screen.h"
#include "window/window.h"

namespace {

// Numbers of widgets in the windows that are clicked below; they have to follow the order in those
// windows. Names without a value count on, so COPY is 9.
enum DepotButton { CELLS = 5, NEW = 8, COPY };
enum PurchaseButton { CARGO_FILTER = 3, MODELS, BUY = 7 };
enum TrainButton { START = VVW_START_STOP, ORDERS = VVW_REFIT + 1, DETAILS };
enum OrderButton { GO_TO = 7 };

// Row 24, column 35 on a map that is 64 tiles wide. The other stop lies in the same column, so a
// straight track joins them.
constexpr TileIndex MINE_STATION = 24 * 64 + 35;
constexpr TileIndex POWER_STATION_STOP = 48 * 64 + 35;

// Makes Found public here, for the free function below.
struct Industries : IndustryWorld {
	using IndustryWorld::Found;
};

/** Coal waits at one end of a track, and is burnt at the other one. The depot lies beside its middle. */
void BuildRailway(
	TileIndex depot, TileIndex mine_station = MINE_STATION, TileIndex power_station_stop = POWER_STATION_STOP)
{
	// A failed command is reported by its name, but the building goes on, so one run shows all
	// that fail.
	const auto give = [](auto command, TileIndex tile, const auto &what) {
		EXPECT_TRUE(DoCommandP(tile, what, command).Succeeded()) << GetCommandName(command);
	};
	// Each industry has to lie on the tile next to its stop. Otherwise nothing is built, though
	// only this function is left and the test itself runs on.
	ASSERT_NE(Industries::Found(COAL_MINE, mine_station + 1), nullptr);
	ASSERT_NE(Industries::Found(POWER_STATION, power_station_stop + 1), nullptr);
	for (const TileIndex tile : {mine_station, power_station_stop}) {
		const RailStationToBuild station = {.axis = AXIS_Y, .length = 2, .join = {.station = NEW_STATION}};
		give(CMD_BUILD_RAIL_STATION, tile, station);
	}
	// A station covers two tiles, y and y + 1. The track therefore starts two tiles after the
	// mine's stop and ends one before the other: from row 26 to 47 with the default places.
	const TrackLine line = {.end = power_station_stop - TileXY(0, 1), .track = TRACK_Y};
	give(CMD_BUILD_RAILROAD_TRACK, mine_station + TileXY(0, 2), line);
	// Two curves on the tile beside the depot join it to both directions of the line, so a train
	// can leave either way.
	for (const Track curve : {TRACK_LEFT, TRACK_LOWER}) {
		give(CMD_BUILD_SINGLE_RAIL, depot - 1, TrackPiece{curve});
	}
}

using Pixels = std::vector<uint32_t>;

/** A part of the screen, row by row. */
Pixels Look(int left, int top, int width, int height)
{
	Pixels pixels;
	for (int y = top; y < top + height; y++) {
		// The pitch is added to a pointer to 32-bit pixels, so it counts pixels, not bytes.
		// Nothing is clipped: the part asked for must lie within the screen.
		const uint32_t *row = static_cast<const uint32_t *>(_screen.dst) + y * _screen.pitch + left;
		pixels.insert(pixels.end(), row, row + width);
	}
	return pixels;
}

/** Whether a text with one number, and 0 behind it, can be read in a window as it is on the screen now. */
bool CanBeRead(const Window *w, StringID text, Money number)
{
	// Both numbers are set before the text is measured, and are used again when it is drawn.
	// Otherwise the size wouldn't fit the letters.
	SetDParam(0, number);
	SetDParam(1, 0);
	const Dimension size = GetStringBoundingBox(text);
	const int width = static_cast<int>(size.width);
	const int height = static_cast<int>(size.height);
	// Copied before the sample is drawn, as that may paint over the window in the corner of the
	// screen.
	const Pixels window = Look(w->left, w->top, w->width, w->height);

	constexpr int WHITE = 15;
	// The sample is drawn on the real screen, at its upper left corner, and goes through the same
	// drawing of texts as the window did.
	_cur_dpi = &_screen;
	GfxFillRect(0, 0, width, height, WHITE);
	DrawString(0, width, 0, text);
	const Pixels letters = Look(0, 0, width, height);
	// The sample has spoilt a part of the screen, which has to be drawn again.
	MarkWholeScreenDirty();

	// The lower right pixel stands for the background, so no letter may reach it.
	const uint32_t paper = letters.back();
	// Compares only the pixels of letters, so the background of the window doesn't matter, but the
	// colour of its text does. With a width of 100, i = 205 is row 2 and column 5 of the sample.
	const auto is_at = [&](int left, int top) {
		for (int i = 0; i < width * height; i++) {
			if (letters[i] != paper && letters[i] != window[(top + i / width) * w->width + left + i % width])
				return false;
		}
		return true;
	};
	// The limits keep the whole sample inside the window. A text that is larger than the window is
	// never tried, and so counts as unreadable.
	for (int top = 0; top + height <= w->height; top++) {
		for (int left = 0; left + width <= w->width; left++) {
			if (is_at(left, top)) return true;
		}
	}
	return false;
}

} // namespace

/** With nothing but the keys of the handheld. */
TEST(FirstLine, EarnsMoneyOnTheDevice)
{
	PlayOnBuildingSite([](Robot &robot) {
		// A fixed seed, so that each run plays the same game.
		_random.SetSeed(1);
		const Garage garage(VEH_TRAIN);
		BuildRailway(garage.depot);
		robot.DeviceClick(WCL_MAIN_TOOLBAR, 0, WTB_ZOOM_OUT);
		const auto click = [&robot](TileIndex tile) { robot.DeviceClick(Spot{TileX(tile), TileY(tile)}.OnScreen()); };

		const int depot = static_cast<int>(garage.depot);
		click(garage.depot);
		robot.DeviceClick(WCL_VEHICLE_DEPOT, depot, NEW);
		robot.DeviceClick(WCL_BUILD_VEHICLE, depot, BUY);
		// Read right after the first purchase, before the two that follow can change
		// _new_vehicle_id.
		const Vehicle *train = Vehicle::Get(_new_vehicle_id);
		robot.DeviceClick(WCL_BUILD_VEHICLE, depot, CARGO_FILTER);
		constexpr int COAL = 3; // behind all, none and passengers
		const Window *list = FindWindowById(WCL_DROPDOWN_MENU, 0);
		ASSERT_NE(list, nullptr);
		// The rows are 10 pixels high below a border of 1, so the middle of row 3 is 1 + 30 + 5 =
		// 36 pixels below the top.
		robot.DeviceClick({list->left + 20, list->top + 1 + COAL * 10 + 5});
		robot.DeviceClick(WCL_BUILD_VEHICLE, depot, BUY);
		robot.DeviceClick(WCL_BUILD_VEHICLE, depot, BUY);
		Robot::KeepPicture("first line, train bought");
		robot.DeviceKey(SDLK_BACKSPACE);

		click(garage.depot);
		robot.DeviceClick(Robot::FindRow(WCL_VEHICLE_DEPOT, depot, CELLS, 0));
		robot.DeviceClick(WCL_VEHICLE_VIEW, train->index, ORDERS);
		const Window *depot_window = FindWindowById(WCL_VEHICLE_DEPOT, depot);
		robot.DeviceClick({depot_window->left + 5, depot_window->top + 7}); // it hides the mine
		// The button is pressed anew for each order. The mine comes first, so the train loads
		// before it goes to the power station.
		for (const TileIndex station : {MINE_STATION, POWER_STATION_STOP}) {
			robot.DeviceClick(WCL_VEHICLE_ORDERS, train->index, GO_TO);
			click(station);
		}
		Robot::KeepPicture("first line, orders given");
		ASSERT_EQ(train->GetNumOrders(), 2);
		robot.DeviceClick(WCL_VEHICLE_VIEW, train->index, START);
		robot.DeviceClick(WCL_VEHICLE_VIEW, train->index, DETAILS);
		robot.DeviceClick(WCL_MAIN_TOOLBAR, 0, WTB_TRAINS);
		Robot::KeepPicture("first line, started");

		for (const Date start = _date; _date < start + 180;) robot.Wait();
		Robot::KeepPicture("first line, half a year later");
		const auto &year = Company::Get(_local_company)->expenses_by_year[0];
		// The train counts its profit in 256ths of a pound, the company in whole ones. 256,000
		// becomes 1000 here.
		const Money profit = train->profit_this_year >> 8;
		EXPECT_GT(profit, 0);
		// Income is negative among the expenses, hence the sign. Both sums are rounded on their
		// own, so they may differ by one.
		EXPECT_NEAR(profit, -(year[EXPENSES_TRAIN_INC] + year[EXPENSES_TRAIN_RUN]), 1); // parts of a pound
		// No frame passes between reading the profit and looking for it, so the windows that were
		// opened at the start must show this very number.
		EXPECT_TRUE(CanBeRead(FindWindowById(WCL_VEHICLE_DETAILS, train->index), TXT_VEHICLE_DETAILS_PROFIT, profit));
		const int trains = MakeVehicleListNumber(VLK_GROUP, VEH_TRAIN, _local_company);
		EXPECT_TRUE(CanBeRead(FindWindowById(WCL_TRAINS_LIST, trains), TXT_VEHICLE_LIST_PROFIT, profit));
	});
}

/** Three trains earn nearly three times as much as one, once each direction has a track. */
TEST(FirstLine, EarnsMoreWithASecondTrack)
{
	PlayOnBuildingSite([](Robot &robot) {
		enum RailButton { NORTH_SOUTH = 1, EAST_WEST = 3, AUTORAIL = 5, STATION = 9, SIGNALS };
		enum StationButton { ALONG_Y = 2 };
		enum SignalButton { ONE_WAY = 11 };
		constexpr unsigned FIRST = 35;
		constexpr unsigned SECOND = 34;
		constexpr unsigned MINE = 5;
		constexpr unsigned HALFWAY = 31;
		constexpr unsigned STOP = 57;

		_random.SetSeed(1);
		const Garage garage(VEH_TRAIN);
		BuildRailway(garage.depot, TileXY(FIRST, MINE), TileXY(FIRST, STOP));
		const Vehicle *train = garage.Buy();
		for (const unsigned y : {MINE, STOP}) {
			Order order;
			order.MakeGoToStation(GetStationIndex(TileXY(FIRST, y)));
			// Only the mine's order waits for a full load; the other one just unloads and goes
			// back.
			if (y == MINE) order.SetLoadType(OLF_FULL_LOAD);
			// The present number of orders is the place behind the last one, so the mine becomes
			// order 0 and the power station order 1.
			DoCommandP(0, OrderToInsert{train->index, train->GetNumOrders(), order.Pack()}, CMD_INSERT_ORDER);
		}
		robot.DeviceClick(WCL_MAIN_TOOLBAR, 0, WTB_TRAINS);
		const int trains = MakeVehicleListNumber(VLK_GROUP, VEH_TRAIN, _local_company);
		constexpr int LIST_OF_TRAINS = 3;
		robot.DeviceClick(Robot::FindRow(WCL_TRAINS_LIST, trains, LIST_OF_TRAINS, 0));
		robot.DeviceClick(WCL_VEHICLE_VIEW, train->index, START);
		robot.DeviceKey(SDLK_BACKSPACE);

		/* From one New Year to the next. */
		const auto earn_in_a_year = [&robot] {
			// Waits through the rest of this year and all of the next. Begun in the middle of
			// 1950, it ends with the first day of 1952, and index 1 is then the whole of 1951.
			for (const Year end = _cur_year + 2; _cur_year < end;) robot.Wait();
			robot.DeviceKey(SDLK_BACKSPACE); // messages, and then the finances
			robot.DeviceKey(SDLK_BACKSPACE);
			return -Company::Get(_local_company)->expenses_by_year[1][EXPENSES_TRAIN_INC];
		};
		const Money alone = earn_in_a_year();
		EXPECT_GT(alone, 0);

		const auto take = [&robot](int button) { robot.DeviceClick(WCL_BUILD_TOOLBAR, 0, button); };
		const auto look_at = [&robot](unsigned x, unsigned y) {
			ScrollMainWindowToTile(TileXY(x, y), true);
			robot.Wait(2);
		};
		// Scrolls to the middle of the stroke first, because both ends have to be on the screen.
		// The places on it are worked out only afterwards.
		const auto drag_along = [&](unsigned x, unsigned from, unsigned to) {
			look_at(x, (from + to) / 2);
			robot.DeviceDrag(Spot{x, from}.OnScreen(), Spot{x, to}.OnScreen());
		};
		robot.DeviceClick(WCL_MAIN_TOOLBAR, 0, WTB_RAIL);
		robot.DeviceClick(WCL_MAIN_TOOLBAR, 0, WTB_ZOOM_OUT);
		take(AUTORAIL);
		// Two strokes, rows 7 to 31 and 32 to 56, as the whole length would be too much for one
		// view. They fill the gap between the platforms.
		drag_along(SECOND, MINE + 2, HALFWAY);
		drag_along(SECOND, HALFWAY + 1, STOP - 1);
		robot.DeviceClick(WCL_MAIN_TOOLBAR, 0, WTB_ZOOM_IN);
		for (const unsigned y : {MINE, STOP}) {
			look_at(FIRST - 2, y + 2); // left of the station's window
			take(STATION);
			robot.DeviceClick(WCL_BUILD_STATION, 0, ALONG_Y);
			robot.DeviceDrag(Spot{SECOND, y}.OnScreen(), Spot{SECOND, y + 1}.OnScreen());
			// The new platform has to become a part of the old station, or the orders of the
			// trains wouldn't lead to it.
			EXPECT_EQ(GetStationIndex(TileXY(SECOND, y)), GetStationIndex(TileXY(FIRST, y)));

			/* A cross, by two short strokes over the border between the tracks. */
			const Point border = Spot{SECOND, y == MINE ? y + 3 : y - 2, 16, 8}.OnScreen();
			take(NORTH_SOUTH);
			// Twelve pixels across the border are enough to lay a piece on each side. The crosses
			// come to lie at rows 8 and 55, between the platforms and the signals.
			robot.DeviceDrag({border.x, border.y - 6}, {border.x, border.y + 6});
			take(EAST_WEST);
			robot.DeviceDrag({border.x + 12, border.y}, {border.x - 12, border.y});
			Robot::KeepPicture(y == MINE ? "second track, at the mine" : "second track, at the power station");
		}
		robot.DeviceClick(WCL_MAIN_TOOLBAR, 0, WTB_ZOOM_OUT);
		take(SIGNALS);
		robot.DeviceClick(WCL_BUILD_SIGNAL, 0, ONE_WAY);
		// The direction of the stroke is that of the signals: away from the mine on the first
		// track, back to it on the second. They run from row 9 to 54, so none stands on a cross.
		drag_along(FIRST, MINE + 4, HALFWAY);
		drag_along(FIRST, HALFWAY, STOP - 3);
		drag_along(SECOND, STOP - 3, HALFWAY);
		drag_along(SECOND, HALFWAY, MINE + 4);
		Robot::KeepPicture("second track, signals");
		robot.DeviceKey(SDLK_ESCAPE);
		robot.DeviceKey(SDLK_BACKSPACE); // there may be news before the tools
		robot.DeviceKey(SDLK_BACKSPACE);

		look_at(TileX(garage.depot), TileY(garage.depot));
		robot.DeviceClick(Spot{TileX(garage.depot), TileY(garage.depot)}.OnScreen());
		robot.DeviceClick(WCL_MAIN_TOOLBAR, 0, WTB_TRAINS);
		robot.DeviceClick(Robot::FindRow(WCL_TRAINS_LIST, trains, LIST_OF_TRAINS, 0));
		for (int copies = 0; copies < 2; copies++) {
			robot.DeviceClick(WCL_VEHICLE_DEPOT, static_cast<int>(garage.depot), COPY);
			_ctrl_pressed = true;
			const Window *view = FindWindowById(WCL_VEHICLE_VIEW, train->index);
			// The click on the view of the first train tells the depot what to copy. Ctrl is held
			// for this click alone.
			robot.DeviceClick({view->left + 60, view->top + 100}); // beside the train, which drives on
			_ctrl_pressed = false;
			robot.DeviceClick(WCL_VEHICLE_VIEW, _new_vehicle_id, START);
		}
		Robot::KeepPicture("second track, trains copied");
		// Skips the rest of the year in which the track was built, so a full year with three
		// trains is compared with a full year with one.
		const Money together = earn_in_a_year();
		// At least two and a half times as much, in whole numbers: 1000 alone asks for more than
		// 2500 together.
		EXPECT_GT(together, alone * 5 / 2);
	});
}
