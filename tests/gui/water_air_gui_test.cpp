/**
 * The tools that build on water, and those for airports: what they build, and their windows.
 */
#include <gtest/gtest.h>

#include <tuple>

#include "base/date_func.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "grid/tile_map.h"
#include "grid/tilearea_type.h"
#include "gui/construction/airport_gui.h"
#include "gui/construction/dock_gui.h"
#include "gui/construction/road_gui.h"
#include "gui/every_window.h"
#include "gui/gestures.h"
#include "map/water_map.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/airport.h"
#include "window/window.h"

namespace {

// The values are the widget numbers of the buttons in their toolbars, so their order counts.
enum WaterButton { CANAL, LOCK, DEMOLISH, DEPOT, DOCK, BUOY, RIVER, AQUEDUCT };
enum AirButton { AIRPORT, DEMOLISH_AIRPORT };

/** The number of the toolbar and its pickers. */
constexpr int WATER = 2;
constexpr int AIR = 3;

/** In a valley along y. */
void OpenWaterToolbar()
{
	// Raised corners at x 27, 28 and 36, 37 leave tiles 28 and 35 as the slopes of the valley:
	// docks and lock are built at 35, and the aqueduct spans from 28 to 35.
	for (const TileIndex corner : TileArea(At(27, 33), At(28, 37))) SetTileHeight(corner, 2);
	for (const TileIndex corner : TileArea(At(36, 33), At(37, 37))) SetTileHeight(corner, 2);
	ShowBuildDocksToolbar();
}

// The site is cleared before OPEN runs, so that the valley raised by OpenWaterToolbar stays. The
// button is pressed directly, which also opens its picker if it has one.
template <void (*OPEN)(), int NUMBER, int BUTTON>
void OpenWithTool()
{
	ClearBuildingSite();
	OPEN();
	FindWindowById(WCL_BUILD_TOOLBAR, NUMBER)->OnClick({}, BUTTON, 1);
}

void OpenNoisyAirportPicker()
{
	_settings_game.economy.station_noise_level = true;
	OpenWithTool<ShowBuildAirToolbar, AIR, AIRPORT>();
}

void OpenInEditor()
{
	_game_mode = GM_EDITOR;
	ShowBuildDocksScenToolbar();
}

constexpr Gesture Water(
	const char *name, int button, Spot from, Spot to, GestureMode mode, ExpectedCommand command, int chosen_row = -1)
{
	return {name, OpenWaterToolbar, WCL_BUILD_TOOLBAR, WATER, button, from, to, mode, {{command}}, chosen_row};
}

// For what is dragged, the expected tile is the end and p1 the start: the canal from 34 to 30
// gives tile 30 and p1 34. The upper half of a dock's p2 holds the station to join, 0xFFFF for
// none chosen and 0xFFFE for a new one, which row 0 of the list picks.
constexpr Gesture _water_gestures[] = {
	Water("canal", CANAL, {34, 33}, {30, 33}, PLAIN, {CMD_BUILD_CANAL, At(30, 33), At(34, 33), 0}),
	Water("companies dig no sea", CANAL, {34, 34}, {30, 34}, WITH_CTRL, {CMD_BUILD_CANAL, At(30, 34), At(34, 34), 0}),
	Water("dock", DOCK, {35, 33}, {35, 33}, PLAIN, {CMD_BUILD_DOCK, At(35, 33), 0, 0xFFFF0000}),
	Water("dock of its own", DOCK, {35, 34}, {35, 34}, WITH_CTRL, {CMD_BUILD_DOCK, At(35, 34), 1, 0xFFFE0000}, 0),
	Water("ship depot", DEPOT, {30, 34}, {30, 34}, PLAIN, {CMD_BUILD_SHIP_DEPOT, At(30, 34), 0, 0}),
	Water("buoy", BUOY, {30, 33}, {30, 33}, PLAIN, {CMD_BUILD_BUOY, At(30, 33), 0, 0}),
	Water("lock", LOCK, {35, 35}, {35, 35}, PLAIN, {CMD_BUILD_LOCK, At(35, 35), 0, 0}),
	Water("aqueduct", AQUEDUCT, {28, 36}, {35, 36}, PLAIN, {CMD_BUILD_BRIDGE, At(35, 36), At(28, 36), 0x10000}),
	Water("demolish", DEMOLISH, {30, 33}, {31, 33}, PLAIN, {CMD_CLEAR_AREA, At(31, 33), At(30, 33), 0}),
};

constexpr Gesture Air(
	const char *name, int button, Spot from, Spot to, GestureMode mode, ExpectedCommand command, int chosen_row = -1)
{
	return {name, ShowBuildAirToolbar, WCL_BUILD_TOOLBAR, AIR, button, from, to, mode, {{command}}, chosen_row};
}

// Ctrl shows in the lowest bit of p2 here, while docks have it in p1.
constexpr Gesture _air_gestures[] = {
	Air("airport", AIRPORT, {30, 34}, {30, 34}, PLAIN, {CMD_BUILD_AIRPORT, At(30, 34), 0, 0xFFFF0000}),
	Air("airport of its own", AIRPORT, {34, 34}, {34, 34}, WITH_CTRL, {CMD_BUILD_AIRPORT, At(34, 34), 0, 0xFFFE0001},
		0),
	Air("demolish", DEMOLISH_AIRPORT, {30, 34}, {30, 34}, PLAIN, {CMD_CLEAR_AREA, At(30, 34), At(30, 34), 0}),
};

} // namespace

// Pickers share the number of their toolbar and are told apart by their class.
TRY_WINDOWS(WaterTools, {"WaterToolbar", OpenWithTool<OpenWaterToolbar, WATER, CANAL>, WCL_BUILD_TOOLBAR, WATER},
	{"WaterToolbarOfTheEditor", OpenInEditor, WCL_SCEN_BUILD_TOOLBAR, WATER},
	{"ShipDepotPicker", OpenWithTool<OpenWaterToolbar, WATER, DEPOT>, WCL_BUILD_DEPOT, WATER},
	{"DockPicker", OpenWithTool<OpenWaterToolbar, WATER, DOCK>, WCL_BUILD_STATION, WATER},
	{"AirToolbar", OpenWithTool<ShowBuildAirToolbar, AIR, DEMOLISH_AIRPORT>, WCL_BUILD_TOOLBAR, AIR},
	{"AirportPicker", OpenNoisyAirportPicker, WCL_BUILD_STATION, AIR});

TEST(WaterTools, BuildWhatThePlayerDraws)
{
	TryGestures(_water_gestures, [] { ShowBuildRoadToolbar(ROADTYPE_ROAD); });
}

TEST(WaterTools, DigLakesAndRiversInTheEditor)
{
	PlayOnBuildingSite([](Robot &robot) {
		// The editor acts for no company, so what is dug there belongs to nobody.
		SetLocalCompany(OWNER_NONE);
		OpenInEditor();
		// The canal covers x 28 to 30, the river 32 to 34, so neither touches the other's tiles.
		for (const auto &[button, x, expected] :
			{std::tuple(CANAL, 28u, WATER_CLASS_CANAL), std::tuple(RIVER, 32u, WATER_CLASS_RIVER)}) {
			robot.Click(WCL_SCEN_BUILD_TOOLBAR, WATER, button);
			robot.Drag(Spot{x, 32}.OnScreen(), Spot{x + 2, 33}.OnScreen());
			for (const TileIndex tile : TileArea(At(x, 32), At(x + 2, 33))) {
				// Asserted first, because the class of water has a meaning just on a tile with
				// water.
				ASSERT_TRUE(IsWaterTile(tile)) << button;
				EXPECT_EQ(GetWaterClass(tile), expected) << button;
			}
		}
	});
}

TEST(AirTools, BuildWhatThePlayerDraws)
{
	TryGestures(_air_gestures, [] { ShowBuildRoadToolbar(ROADTYPE_ROAD); });
}

TEST(AirTools, OfferWhatCanBeBuiltThisYear)
{
	PlayOnBuildingSite([](Robot &robot) {
		ShowBuildAirToolbar();
		robot.Click(WCL_BUILD_TOOLBAR, AIR, AIRPORT);
		Window *w = FindWindowById(WCL_BUILD_STATION, AIR);
		// Sets the year directly and has the picker look again. An enabled airport lowers
		// available by one, so 0 at the end means that exactly as many can be built as the caller
		// said. The widget numbers are the airport types.
		const auto expect = [w](Year year, int chosen, int available) {
			_cur_year = year;
			w->InvalidateData();
			for (int type = 0; type < NUM_AIRPORTS; type++) {
				EXPECT_EQ(w->IsWidgetLowered(type), type == chosen) << year << ", " << type;
				if (!w->IsWidgetDisabled(type)) available--;
			}
			EXPECT_EQ(available, 0) << year;
		};
		_settings_game.station.never_expire_airports = false;
		expect(1950, AIRPORT_COUNTRY, 1);
		// The country airport of 1950 has expired, so the choice has moved on to the city airport.
		expect(1965, AIRPORT_CITY, 2);
		_settings_game.station.never_expire_airports = true;
		// Same year, one more: the expired airport is back on offer, but the choice stays where it
		// was.
		expect(1965, AIRPORT_CITY, 3);
	});
}
