/**
 * The windows of stations, waypoints and buoys, and the list of a company's stations.
 */
#include <cstdlib>

#include <gtest/gtest.h>

#include "base/bitmath_func.h"
#include "cargo/cargotype.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "grid/landscape.h"
#include "gui/building_site.h"
#include "gui/every_window.h"
#include "gui/map/station_gui.h"
#include "gui/vehicle/vehicle_gui.h"
#include "map/clear_map.h"
#include "map/water_map.h"
#include "rail/rail_cmd.h"
#include "station/station.h"
#include "station/station_cmd.h"
#include "station/waypoint.h"
#include "support/cargo_world.h"

namespace {

/** The widgets of a station's window. */
enum StationButton { WAITING = 1, SERVICE = 3, SWITCH = 5, RENAME = 6 };
/** The widgets of the list. */
enum ListButton { LIST = 1, LORRY_STOPS = 4, ALL_FACILITIES = 8, NO_CARGO, ALL_CARGOS, ORDER, CRITERION, CARGOS };

// Deliver adds the station's id to it, which gives the cargo of each origin a different source
// tile.
constexpr TileIndex NO_TILE = 0;

Station *BuildStation(unsigned y, const char *name)
{
	const TileIndex tile = TileXY(30, y);
	// NEW_STATION together with adjacent gives every platform a station of its own, even where it
	// stands beside another.
	const RailStationToBuild platform{.length = 4, .join = {.station = NEW_STATION, .adjacent = true}};
	DoCommandP(tile, platform, CMD_BUILD_RAIL_STATION);
	Station *st = Station::GetByTile(tile);
	// Set directly, without a command, so the name is in place before any window opens.
	st->custom_name = name;
	return st;
}

void Deliver(Station *st, CargoID cargo, uint16_t units, StationID from, uint8_t rating)
{
	GoodsEntry &goods = st->goods[cargo];
	goods.flags |= GOODS_SUPPLIED;
	// Replaces the rating with each delivery, so the last one counts. That is why the three loads
	// of coal for Mill Lane all carry 60.
	goods.rating = rating;
	goods.cargo.Append(CargoPacket::Create(from, NO_TILE + from, units, ST_INDUSTRY, INVALID_SOURCE));
}

/** Mill Lane, Abbey and Quarry, from the north to the south. */
void BuildStations()
{
	ClearBuildingSite();
	Station *mill = BuildStation(28, "Mill Lane");
	Station *abbey = BuildStation(32, "Abbey");
	Station *quarry = BuildStation(36, "Quarry");
	// Only the flags are set, and no stop or dock is built. It is enough for the filter by lorry
	// stops and for sorting by kind.
	mill->facilities |= FACILITY_TRUCK_STOP | FACILITY_DOCK;
	Deliver(mill, CARGO_COAL, 700, mill->index, 60);
	Deliver(mill, CARGO_COAL, 40, quarry->index, 60);
	// Coal from a station that no longer exists, which must still be shown as an origin of its
	// own.
	Deliver(mill, CARGO_COAL, 30, INVALID_STATION, 60);
	Deliver(mill, CARGO_PASSENGERS, 12, mill->index, 200);
	Deliver(mill, CARGO_MAIL, 4, abbey->index, 150);
	Deliver(quarry, CARGO_PASSENGERS, 90, quarry->index, 230);
	// Goods are accepted though none are waiting, and coal is waiting though it isn't accepted, so
	// the two lists differ.
	for (const CargoID cargo : {CARGO_PASSENGERS, CARGO_MAIL, CARGO_GOODS}) mill->goods[cargo].flags |= GOODS_ACCEPTED;
}

void OpenStation()
{
	BuildStations();
	// Stations are numbered in the order they are built, so 0 is Mill Lane, 1 Abbey and 2 Quarry.
	ShowStationViewWindow(0);
}

/** With all its cargos rated, and every cargo's origins listed. */
void OpenRatings()
{
	BuildStations();
	// The + 1 keeps cargo 0 from being empty. Station 1 is the origin, so all of these loads come
	// from elsewhere. The rating must fit into a uint8_t: cargo 12 gives 240, and 13 would wrap to
	// 4.
	for (const CargoID cargo : SetBits(_cargo_mask)) Deliver(Station::Get(0), cargo, 20 * cargo + 1, 1, 20 * cargo);
	ShowStationViewWindow(0);
	FindWindowById(WCL_STATION_VIEW, 0)->HandleClick({}, SWITCH, 1);
}

void OpenStationList()
{
	BuildStations();
	ShowCompanyStations(_local_company);
}

void OpenWaypoint()
{
	ClearBuildingSite();
	const TileIndex tile = TileXY(32, 32);
	// The waypoint is put on existing track, so the track must come first.
	DoCommandP(tile, TrackLine{tile + 4, TRACK_X}, CMD_BUILD_RAILROAD_TRACK);
	DoCommandP(tile, WaypointToBuild{}, CMD_BUILD_RAIL_WAYPOINT);
	ShowWaypointWindow(0);
}

void OpenBuoy()
{
	ClearBuildingSite();
	const TileIndex tile = TileXY(32, 32);
	// The buoy needs water under it, so the tile is turned into sea before the command.
	MakeSea(tile);
	DoCommandP(tile, {}, CMD_BUILD_BUOY);
	ShowWaypointWindow(0);
}

// Gives a point relative to the window, as HandleClick takes it, and not on the screen, as
// Robot::Click does.
Point RowOf(const Window *w, int widget, int row)
{
	const Rect r = w->GetWidget<NWidgetBase>(widget)->GetCurrentRect();
	return {r.left + 20, r.top + 2 + row * static_cast<int>(w->resize.step_height)};
}

/** Clicks the first row of the list, and tells which station the main view goes to. */
std::string GetFirst(Window *list)
{
	WindowViewPort &vp = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
	// Moved away first, so that a click that leads nowhere gives "none" and not the station of the
	// call before.
	vp.JumpTo(0, 0);
	list->HandleClick(RowOf(list, LIST, 0), LIST, 1);
	const Point middle = {vp.dest_scroll_x + vp.virtual_width / 2, vp.dest_scroll_y + vp.virtual_height / 2};
	for (const Station *st : Station::Iterate()) {
		const int x = TileX(st->sign_tile) * TILE_SIZE + TILE_SIZE / 2;
		const int y = TileY(st->sign_tile) * TILE_SIZE + TILE_SIZE / 2;
		// Here the height of the land counts, unlike at height 0, since the view is centred on the
		// sign where it stands on the ground.
		const Point there = RemapCoords(x, y, GetSlopeZ(x, y));
		if (std::abs(there.x - middle.x) <= 32 && std::abs(there.y - middle.y) <= 16) return st->custom_name;
	}
	return "none";
}

/** With as many as add-ons may bring. */
void OpenStationListWithMostCargos()
{
	for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
		// Unused slots become copies of coal, and every bit of the mask is set, so the list gets a
		// button for each of the NUM_CARGO cargos. This has to happen before the window opens.
		if (!CargoSpec::Get(cargo)->IsValid()) *CargoSpec::Get(cargo) = *CargoSpec::Get(CARGO_COAL);
		SetBit(_cargo_mask, cargo);
	}
	OpenStationList();
}

} // namespace

TRY_WINDOWS(Stations, {"Station", OpenStation, WCL_STATION_VIEW}, {"StationRatings", OpenRatings, WCL_STATION_VIEW},
	{"StationList", OpenStationList, WCL_STATION_LIST},
	{"StationListMostCargos", OpenStationListWithMostCargos, WCL_STATION_LIST},
	{"Waypoint", OpenWaypoint, WCL_WAYPOINT_VIEW}, {"Buoy", OpenBuoy, WCL_WAYPOINT_VIEW});

TEST(StationWindows, TellWhereCargoComesFrom)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenStation();
		robot.Wait();
		Window *w = FindWindowById(WCL_STATION_VIEW, 0);
		// One row at the top, and one each for the passengers, coal and mail that wait at Mill
		// Lane.
		EXPECT_EQ(w->vscroll.count, 1 + 3);

		// Passengers have no other origin than the station itself, so the click must not unfold
		// any rows.
		w->HandleClick(RowOf(w, WAITING, 1), WAITING, 1); // all passengers are from here
		robot.Wait();
		EXPECT_EQ(w->vscroll.count, 1 + 3);
		w->HandleClick(RowOf(w, WAITING, 2), WAITING, 1);
		robot.Wait();
		// Of the 770 units of coal, 700 are the station's own and get no row. The 40 from Quarry
		// and the 30 without a station make the two.
		EXPECT_EQ(w->vscroll.count, 1 + 3 + 2) << "coal of Quarry, and of a station that is gone";

		robot.Click(WCL_STATION_VIEW, 0, RENAME);
		robot.Type(" Hub");
		robot.Key(WKC_RETURN);
		EXPECT_EQ(Station::Get(0)->custom_name, "Mill Lane Hub");
	});
}

TEST(StationWindows, GrowWithoutLeavingTheView)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenStation();
		Window *w = FindWindowById(WCL_STATION_VIEW, 0);
		// Puts the window's lower edge at the end of the view, so the larger form has room only if
		// the window moves up.
		MoveWindow(w, 100, GetMainViewBottom() - w->height);
		robot.Click(WCL_STATION_VIEW, 0, SWITCH);
		EXPECT_EQ(w->top + w->height, GetMainViewBottom());
		EXPECT_GE(w->top, GetMainViewTop());
	});
}

TEST(StationList, IsFilteredAndSorted)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenStationList();
		robot.Wait();
		Window *list = FindWindowById(WCL_STATION_LIST, _local_company);

		// Coal waits only at Mill Lane, passengers there and at Quarry, and nothing at Abbey. The
		// order matters: ALL_CARGOS must come before LORRY_STOPS, and the table ends with all
		// stations shown, as the sorting below needs them.
		static constexpr struct {
			int button;
			int rows;
		} FILTERS[] = {{CARGOS + CARGO_COAL, 1}, {CARGOS + CARGO_PASSENGERS, 2}, {NO_CARGO, 1}, {ALL_CARGOS, 3},
			{LORRY_STOPS, 1}, {ALL_FACILITIES, 3}};
		for (const auto &[button, rows] : FILTERS) {
			robot.Click(WCL_STATION_LIST, _local_company, button);
			EXPECT_EQ(list->vscroll.count, rows) << button;
		}

		/* By name, kind, value of the cargo, best and worst rating. */
		static constexpr const char *FIRST[] = {"Abbey", "Abbey", "Abbey", "Abbey", "Abbey"};
		// By best rating Quarry's 230 follows Mill Lane's 200. By worst rating the order runs
		// downwards: Mill Lane's 60 is the lowest and comes last, while Abbey, which has no
		// ratings, comes first.
		static constexpr const char *LAST[] = {"Quarry", "Mill Lane", "Mill Lane", "Quarry", "Mill Lane"};
		for (int criterion = 0; criterion < 5; criterion++) {
			list->HandleDropdownSelect(CRITERION, criterion);
			robot.Wait();
			EXPECT_EQ(GetFirst(list), FIRST[criterion]) << criterion;
			robot.Click(WCL_STATION_LIST, _local_company, ORDER);
			EXPECT_EQ(GetFirst(list), LAST[criterion]) << criterion;
			// Turns the order back, so that the next criterion starts in the same direction.
			robot.Click(WCL_STATION_LIST, _local_company, ORDER);
		}
	});
}

TEST(StationWindows, OutliveTheirStations)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenStationList();
		for (const StationID st : {0, 1, 2}) ShowStationViewWindow(st);
		// Both lists of aircraft are opened for number 0, the first station, and both must be gone
		// once it is destroyed.
		for (const VehicleListKind kind : {VLK_STATION, VLK_DEPOT})
			ShowVehicleListWindow(_local_company, VEH_AIRCRAFT, kind, 0);
		robot.Wait();

		/* Nobody tells a company's list of what belongs to nobody. */
		Window *list = FindWindowById(WCL_STATION_LIST, _local_company);
		// The list belongs to the company, so it isn't told when this station goes and still holds
		// a row for it.
		Station::Get(1)->owner = OWNER_NONE;
		for (const StationID st : {0, 1, 2}) {
			// The tiles are cleared before the station is destroyed, so none of them is left
			// pointing to a station that doesn't exist.
			for (const TileIndex tile : TileArea(Station::Get(st)->train_area))
				MakeClear(tile, CLEAR_GRASS, MAX_DENSITY);
			Station::Get(st)->Destroy();
			EXPECT_EQ(FindWindowById(WCL_STATION_VIEW, st), nullptr);
			// Four clicks for at most three rows: they hit rows of stations that are gone as well
			// as the space below the last row.
			for (int row = 0; row < 4; row++) list->HandleClick(RowOf(list, LIST, row), LIST, 1);
			// Only here is the window given time to catch up. After the other two stations the
			// clicks come while the list is still out of date.
			if (st == 1) robot.Wait();
		}
		EXPECT_EQ(FindWindowByClass(WCL_AIRCRAFT_LIST), nullptr);
		robot.Wait();
		EXPECT_EQ(list->vscroll.count, 0);
	});
}
