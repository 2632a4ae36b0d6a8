/**
 * The rail tools: what they build, and their windows.
 */
#include <gtest/gtest.h>

#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/cursor.h"
#include "grid/tile_map.h"
#include "grid/tilearea_type.h"
#include "gui/construction/bridge_gui.h"
#include "gui/construction/rail_gui.h"
#include "gui/construction/rail_tools.h"
#include "gui/every_window.h"
#include "gui/gestures.h"
#include "gui/main/toolbar_gui.h"
#include "gui/main/toolbar_widgets.h"
#include "gui/options/ai_gui.h"
#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "newgrf/reload.h"
#include "rail/rail_map.h"
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "station/station_map.h"
#include "support/add_on_game.h"
#include "town/town.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/error.h"
#include "window/screen.h"
#include "worldgen/reset.h"

namespace {

/** The widgets of the toolbar; its openers count from the first tool on. */
enum RailButton {
	// The names must follow the widgets of the toolbar without a gap. They run from 1 to 14, with
	// DEPOT at 7 and STATION at 9.
	NORTH_SOUTH = 1,
	ALONG_X,
	EAST_WEST,
	ALONG_Y,
	AUTORAIL,
	DEMOLISH,
	DEPOT,
	WAYPOINT,
	STATION,
	SIGNALS,
	BRIDGE,
	TUNNEL,
	REMOVE,
	CONVERT,
};

// The opener counts tools from 0 and the widgets start at 1, hence the difference: AUTORAIL is
// widget 5 and tool 4.
template <int BUTTON>
void OpenWithTool()
{
	ClearBuildingSite();
	ShowBuildRailToolbar(RAILTYPE_RAIL, BUTTON - 1);
}

template <RailType TYPE>
void OpenToolbar()
{
	// One bit for each of the four rail types, so that the toolbar of electric rails can be opened
	// as well as that of plain ones.
	Company::Get(_local_company)->rail_types = 0xF;
	ShowBuildRailToolbar(TYPE);
}

void OpenBridgeWindow()
{
	OpenWithTool<BRIDGE>();
	// The two ends are given directly, so the list of bridges opens without a drag on the map.
	ShowBuildBridgeWindow(At(30, 30), At(35, 30), TRANSPORT_RAIL, RAILTYPE_RAIL);
}

/** With a ridge along y that a tunnel can pass. */
void OpenBesideRidge()
{
	OpenToolbar<RAILTYPE_RAIL>();
	// Heights belong to corners, and a tile lies between its own corner and the next ones. Raising
	// x = 36 and 37 makes the tile at 35 slope up and the one at 37 slope down, which gives the
	// tunnel from (35, 39) its two ends.
	for (const TileIndex corner : TileArea(At(36, 38), At(37, 41))) SetTileHeight(corner, 2);
}

// The flag is global and outlives the toolbar, so whoever opens the tools after this has to clear
// it.
void OpenToChangeSignals()
{
	OpenToolbar<RAILTYPE_RAIL>();
	_convert_signal_button = true;
}

// Fills in what all gestures of this toolbar have in common: its window and the button that
// switches to removing. A chosen_row of -1 means that no row has to be picked in a list that
// opens, and entries of commands that aren't given stay zero.
constexpr Gesture Rail(const char *name, int button, Spot from, Spot to, GestureMode mode,
	std::array<ExpectedCommand, 4> commands, int chosen_row = -1, void (*open)() = OpenToolbar<RAILTYPE_RAIL>)
{
	return {name, open, WCL_BUILD_TOOLBAR, 0, button, from, to, mode, commands, chosen_row, REMOVE};
}

// The order matters, as later gestures use what earlier ones left. Track is laid from (34, 34) to
// (38, 34) and its end removed again; the waypoint, the depot's connection and the signals need
// the rest. In the track commands the last field holds the track from bit 4 on: 0x00 along x, 0x10
// along y, 0x20 upper, 0x40 left. Bridges, conversion, clearing and the removal of platforms name
// the end of the drag first, the others its start.
constexpr Gesture _gestures[] = {
	Rail("track along x", ALONG_X, {34, 34}, {38, 34}, PLAIN,
		{{{CMD_BUILD_RAILROAD_TRACK, At(34, 34), At(38, 34), 0x00}}}),
	Rail("remove its end", ALONG_X, {38, 34}, {38, 34}, WITH_CTRL,
		{{{CMD_REMOVE_RAILROAD_TRACK, At(38, 34), At(38, 34), 0x00}}}),
	Rail("track along y", ALONG_Y, {38, 30}, {38, 33}, PLAIN,
		{{{CMD_BUILD_RAILROAD_TRACK, At(38, 30), At(38, 33), 0x10}}}),
	Rail("left piece", NORTH_SOUTH, {32, 36, 12, 4}, {32, 36, 12, 4}, PLAIN,
		{{{CMD_BUILD_RAILROAD_TRACK, At(32, 36), At(32, 36), 0x40}}}),
	Rail("upper piece", EAST_WEST, {34, 37, 3, 3}, {34, 37, 3, 3}, PLAIN,
		{{{CMD_BUILD_RAILROAD_TRACK, At(34, 37), At(34, 37), 0x20}}}),
	Rail("single piece", AUTORAIL, {36, 36}, {36, 36}, PLAIN, {{{CMD_BUILD_SINGLE_RAIL, At(36, 36), 0, 0}}}),
	Rail("remove it", AUTORAIL, {36, 36}, {36, 36}, WITH_CTRL, {{{CMD_REMOVE_SINGLE_RAIL, At(36, 36), 0, 0}}}),
	Rail("line of the pointer", AUTORAIL, {39, 34}, {39, 31}, PLAIN,
		{{{CMD_BUILD_RAILROAD_TRACK, At(39, 34), At(39, 31), 0x10}}}),
	Rail("remove its start", AUTORAIL, {39, 31}, {39, 32}, REMOVING,
		{{{CMD_REMOVE_RAILROAD_TRACK, At(39, 31), At(39, 32), 0x10}}}),

	Rail("depot beside a track", DEPOT, {35, 35}, {35, 35}, PLAIN,
		{{{CMD_BUILD_TRAIN_DEPOT, At(35, 35), 0, 3}, {CMD_BUILD_SINGLE_RAIL, At(35, 34), 0, 5},
			{CMD_BUILD_SINGLE_RAIL, At(35, 34), 0, 3}}}),

	Rail("waypoint", WAYPOINT, {36, 34}, {36, 34}, PLAIN,
		{{{CMD_BUILD_RAIL_WAYPOINT, At(36, 34), 0x00010100, 0xFFFF0001}}}),
	Rail("waypoint of its own", WAYPOINT, {38, 31}, {38, 31}, WITH_CTRL,
		{{{CMD_BUILD_RAIL_WAYPOINT, At(38, 31), 0x01010110, 0xFFFE0001}}}, 0),
	Rail("remove a waypoint", WAYPOINT, {36, 34}, {36, 34}, REMOVING,
		{{{CMD_REMOVE_FROM_RAIL_WAYPOINT, At(36, 34), At(36, 34), 1}}}),

	Rail("station", STATION, {30, 38}, {31, 39}, PLAIN,
		{{{CMD_BUILD_RAIL_STATION, At(30, 38), 0x00020200, 0xFFFF0000}}}),
	Rail("platform that joins it", STATION, {33, 40}, {34, 40}, WITH_CTRL,
		{{{CMD_BUILD_RAIL_STATION, At(33, 40), 0x01020100, 0x00020000}}}, 1),
	Rail("remove a platform", STATION, {30, 39}, {31, 39}, REMOVING,
		{{{CMD_REMOVE_FROM_RAIL_STATION, At(31, 39), At(30, 39), 1}}}),
	Rail("platform on a track along y", STATION, {38, 30}, {38, 30}, PLAIN,
		{{{CMD_BUILD_RAIL_STATION, At(38, 30), 0x00010110, 0xFFFF0000}}}),
	Rail("platform along x again", STATION, {34, 31}, {34, 31}, PLAIN,
		{{{CMD_BUILD_RAIL_STATION, At(34, 31), 0x00010100, 0xFFFF0000}}}),
	Rail("platform on a track along x", STATION, {34, 34}, {34, 34}, PLAIN,
		{{{CMD_BUILD_RAIL_STATION, At(34, 34), 0x00010100, 0xFFFF0000}}}),

	Rail("signal", SIGNALS, {37, 34}, {37, 34}, PLAIN, {{{CMD_BUILD_SINGLE_SIGNAL, At(37, 34), 0x5080, 0}}}),
	Rail("signal of the next kind", SIGNALS, {37, 34}, {37, 34}, WITH_CTRL,
		{{{CMD_BUILD_SINGLE_SIGNAL, At(37, 34), 0x5088, 0}}}),
	Rail("row of signals", SIGNALS, {38, 33}, {38, 32}, PLAIN,
		{{{CMD_BUILD_SIGNAL_TRACK, At(38, 33), At(38, 32), 0x04000201}}}),
	Rail("signals up to the next junction", SIGNALS, {39, 34}, {39, 33}, WITH_CTRL,
		{{{CMD_BUILD_SIGNAL_TRACK, At(39, 34), At(39, 33), 0x04000241}}}),
	Rail("change one signal of a row", SIGNALS, {38, 33}, {38, 32}, PLAIN,
		{{{CMD_BUILD_SINGLE_SIGNAL, At(38, 33), 0x5181, 0}}}, -1, OpenToChangeSignals),
	Rail("remove a signal", SIGNALS, {37, 34}, {37, 34}, REMOVING, {{{CMD_REMOVE_SINGLE_SIGNAL, At(37, 34), 0, 0}}}),

	Rail("bridge", BRIDGE, {28, 35}, {31, 35}, PLAIN, {{{CMD_BUILD_BRIDGE, At(31, 35), At(28, 35), 1}}}, 1),
	Rail("bridge of the same kind", BRIDGE, {28, 36}, {31, 36}, WITH_CTRL,
		{{{CMD_BUILD_BRIDGE, At(31, 36), At(28, 36), 1}}}),
	Rail("tunnel", TUNNEL, {35, 39}, {35, 39}, PLAIN, {{{CMD_BUILD_TUNNEL, At(35, 39), 0, 0}}}, -1, OpenBesideRidge),
	Rail("wires over tracks", CONVERT, {38, 33}, {38, 30}, PLAIN, {{{CMD_CONVERT_RAIL, At(38, 30), At(38, 33), 1}}}, -1,
		OpenToolbar<RAILTYPE_ELECTRIC>),
	Rail("demolish", DEMOLISH, {32, 36}, {34, 37}, PLAIN, {{{CMD_CLEAR_AREA, At(34, 37), At(32, 36), 0}}}),
};

} // namespace

TRY_WINDOWS(RailTools, {"RailToolbar", OpenWithTool<AUTORAIL>, WCL_BUILD_TOOLBAR},
	{"RailDepotPicker", OpenWithTool<DEPOT>, WCL_BUILD_DEPOT},
	{"RailStationPicker", OpenWithTool<STATION>, WCL_BUILD_STATION},
	{"SignalPicker", OpenWithTool<SIGNALS>, WCL_BUILD_SIGNAL}, {"Bridges", OpenBridgeWindow, WCL_BUILD_BRIDGE},
	{"RailToolbarWithLandscaping",
		[] {
			// Set before the toolbar opens, so that it comes with the landscaping tools from the
			// start.
			_settings_client.gui.link_terraform_toolbar = true;
			OpenWithTool<STATION>();
		},
		WCL_BUILD_TOOLBAR});

TEST(RailTools, BuildWhatThePlayerDraws)
{
	// The function clears the flag that OpenToChangeSignals leaves behind and opens the toolbar
	// with another rail type and tool than the gestures begin with.
	TryGestures(_gestures, [] {
		_convert_signal_button = false;
		ShowBuildRailToolbar(RAILTYPE_MONORAIL, DEMOLISH - 1);
	});
}

TEST(RailTools, TakeTurnsAndRemove)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenToolbar<RAILTYPE_RAIL>();
		// The window is looked up at each call, so no pointer is kept while tools open and close
		// windows.
		const auto is_lowered = [](int button) {
			return FindWindowById(WCL_BUILD_TOOLBAR, 0)->IsWidgetLowered(button);
		};
		const auto can_remove = [] { return !FindWindowById(WCL_BUILD_TOOLBAR, 0)->IsWidgetDisabled(REMOVE); };
		const auto click = [&](int button) { robot.Click(WCL_BUILD_TOOLBAR, 0, button); };
		// Setting the variable alone tells nobody; the windows learn of the key by
		// HandleCtrlChanged.
		const auto hold_ctrl = [](bool held) {
			_ctrl_pressed = held;
			HandleCtrlChanged();
		};

		EXPECT_FALSE(can_remove());
		click(AUTORAIL);
		EXPECT_TRUE(is_lowered(AUTORAIL) && can_remove());
		hold_ctrl(true);
		EXPECT_TRUE(is_lowered(REMOVE));
		hold_ctrl(false);
		EXPECT_FALSE(is_lowered(REMOVE));
		// A second click on the tool in hand puts it away, and the remove button goes with it.
		click(AUTORAIL);
		EXPECT_FALSE(is_lowered(AUTORAIL) || can_remove());

		click(STATION);
		EXPECT_TRUE(can_remove());
		hold_ctrl(true); // on the map it lets the player choose which station is joined
		EXPECT_FALSE(is_lowered(REMOVE));
		hold_ctrl(false);
		// Taking another tool closes the window of the last one. Depots can't be removed this way,
		// so the button is disabled again.
		click(DEPOT);
		EXPECT_FALSE(is_lowered(STATION) || can_remove());
		EXPECT_EQ(FindWindowById(WCL_BUILD_STATION, 0), nullptr);
		FindWindowById(WCL_BUILD_DEPOT, 0)->Close();
		EXPECT_FALSE(is_lowered(DEPOT)) << "the tool outlives its window";

		/* Tools that the player doesn't keep. */
		_settings_client.gui.persistent_buildingtools = false;
		for (const int button : {DEPOT, STATION}) {
			click(button);
			// The number of the button is added to y, so the two tools build on different tiles:
			// the depot at y = 41 and the station at 43.
			robot.Click(Spot{34, 34u + button}.OnScreen());
			EXPECT_FALSE(is_lowered(button)) << button;
		}
		click(AUTORAIL);
		// Called directly, as the answer to a command would, while the player already holds
		// another tool. The callback may put away only the tool it belongs to.
		CcBuildRailTunnel(CommandCost(), {.tile = TileXY(34, 34)}); // on the network it comes late
		EXPECT_TRUE(is_lowered(AUTORAIL)) << "a tunnel took the tool that came after its own";

		click(DEPOT);
		// The depot button was the last one used, but the hand now belongs to the main window. The
		// callback has to look at who holds the tool, not just at what the toolbar did last.
		SetObjectToPlace(0, 0, HLS_AREA, WCL_MAIN_WINDOW, 0); // as windows do whose tools have no procedure
		CcRailDepot(CommandCost(), {.tile = TileXY(34, 34)});
		EXPECT_EQ(_thd.tool_style, HLS_AREA) << "a depot took what another window had in hand";
	});
}

/** With nothing but the keys of the handheld. */
TEST(RailTools, BuildARailwayOnTheDevice)
{
	PlayOnBuildingSite([](Robot &robot) {
		const auto take = [&robot](int button) { robot.DeviceClick(WCL_BUILD_TOOLBAR, 0, button); };
		const auto drag = [&robot](Spot from, Spot to) { robot.DeviceDrag(from.OnScreen(), to.OnScreen()); };
		robot.DeviceClick(WCL_MAIN_TOOLBAR, 0, WTB_RAIL);
		take(STATION);
		// The pieces make one line from x = 29 to 39 at y = 37: stations at both ends, track
		// beside them, and the bridge from 33 to 35 in the gap. The depot at (36, 38) stands next
		// to the track.
		drag({29, 37}, {30, 37});
		drag({38, 37}, {39, 37});
		take(AUTORAIL);
		drag({31, 37}, {32, 37});
		drag({36, 37}, {37, 37});
		take(BRIDGE);
		drag({33, 37}, {35, 37});
		constexpr int LIST_OF_BRIDGES = 3;
		robot.DeviceClick(Robot::FindRow(WCL_BUILD_BRIDGE, TRANSPORT_RAIL, LIST_OF_BRIDGES, 0));
		EXPECT_TRUE(IsBridgeTile(At(33, 37)));
		take(DEPOT);
		drag({36, 38}, {36, 38});
		Robot::KeepPicture("railway");

		/* A train finds its way from one end to the other. */
		const auto give = [](auto command, TileIndex tile, const auto &what) {
			EXPECT_TRUE(DoCommandP(tile, what, command).Succeeded()) << GetCommandName(command);
		};
		EngineID engine = INVALID_ENGINE;
		for (const Engine *e : Engine::Iterate()) {
			// Wagons are vehicles of trains too, but have no power. Without this condition the
			// loop could end with something that can't drive. If several engines fit, the last one
			// is taken.
			if (IsEngineBuildable(e->index, VEH_TRAIN, _local_company) && e->GetPower() > 0) engine = e->index;
		}
		give(CMD_BUILD_RAIL_VEHICLE, At(36, 38), VehicleToBuild{.engine = engine});
		// Holds the number from the latest purchase, so it is read before anything else can be
		// bought.
		const VehicleID train = _new_vehicle_id;
		for (const TileIndex station : {At(29, 37), At(39, 37)}) {
			// Only a station tile has a station index to read, so the test stops here if the
			// building above failed.
			ASSERT_TRUE(IsRailStationTile(station));
			Order order;
			order.MakeGoToStation(GetStationIndex(station));
			give(CMD_INSERT_ORDER, 0, OrderToInsert{train, Vehicle::Get(train)->GetNumOrders(), order.Pack()});
		}
		give(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{.vehicle = train});
		for (const TileIndex station : {At(29, 37), At(39, 37)}) {
			const StationID wanted = GetStationIndex(station);
			// The limit keeps a train that is lost from holding up the test for ever; the line
			// below then reports it. The second round goes on from where the first one left the
			// train.
			for (int frame = 0; frame < 3000 && Vehicle::Get(train)->last_station != wanted; frame++) robot.Wait();
			EXPECT_EQ(Vehicle::Get(train)->last_station, wanted);
		}
	});
}

TEST(RailTools, StationWindowTellsWhatThePlaceAccepts)
{
	Robot::Play([](Robot &robot) {
		const auto towns = Town::Iterate();
		// The first town is where the search starts, so the map must have at least one.
		const Town *largest = *towns.begin();
		for (const Town *town : towns) {
			if (town->population > largest->population) largest = town;
		}
		OpenToolbar<RAILTYPE_RAIL>();
		robot.Click(WCL_BUILD_TOOLBAR, 0, STATION);
		const Window *w = FindWindowById(WCL_BUILD_STATION, 0);
		// Measured before the pointer is over the town; the window is compared with it twice, once
		// grown and once back again.
		const int height = w->height;

		ScrollMainWindowToTile(largest->centre_tile, true);
		robot.MoveTo({230, 300});
		robot.Wait(2);
		EXPECT_GT(w->height, height) << "no room for more lines";
		// Far from the town, in the corner of the map, nothing is accepted, so the lines that were
		// added have to go again.
		ScrollMainWindowToTile(At(1, 1), true);
		robot.MoveTo({230, 400});
		robot.Wait(2);
		EXPECT_EQ(w->height, height);
	});
}

TEST(RailTools, StationWindowForgetsLooksWhoseAddOnIsGone)
{
	PlayOnBuildingSite([](Robot &robot) {
		const AddOnGame add_ons;
		add_ons.Use(R"(
add_on "STAT" "Stations" "For tests"
sprites station: boxes = 10x10 red
look station boxes: boxes
station 0..1: station_class TEST
use station 0..1: boxes
)");
		ReloadNewGRFData();
		// The class after that of the waypoints is the first one that an add-on can bring, and 1
		// is the second of its two stations. The list below therefore has two rows.
		_railstation.look = {static_cast<StationClassID>(STAT_CLASS_WAYP + 1), 1};
		OpenToolbar<RAILTYPE_RAIL>();
		robot.Click(WCL_BUILD_TOOLBAR, 0, STATION);
		const Window *w = FindWindowById(WCL_BUILD_STATION, 0);
		const int height = w->height;
		EXPECT_EQ(w->vscroll.count, 2);

		// The add-on goes while the window is open and its look is chosen. Both the choice and the
		// window have to let go of it: the class returns to the default one, and the list
		// disappears.
		_grfconfig.clear();
		ReloadNewGRFData();
		robot.Wait();
		EXPECT_EQ(_railstation.look.sclass, STAT_CLASS_DFLT);
		EXPECT_LT(w->height, height) << "there is nothing to choose";
	});
}

TEST(RailTools, WaypointWindowForgetsLooksWhoseAddOnIsGone)
{
	PlayOnBuildingSite([](Robot &robot) {
		const AddOnGame add_ons;
		add_ons.Use(R"(
add_on "STAT" "Waypoints" "For tests"
sprites station: boxes = 10x10 red
look station boxes: boxes
station 0: station_class WAYP
use station 0: boxes
)");
		ReloadNewGRFData();
		// Type 0 is the waypoint of the game itself, so 1 is the first one from the add-on and the
		// window offers two. Without the add-on the choice falls back to 0 and one is left.
		_cur_waypoint_type = 1;
		OpenToolbar<RAILTYPE_RAIL>();
		robot.Click(WCL_BUILD_TOOLBAR, 0, WAYPOINT);
		const Window *w = FindWindowById(WCL_BUILD_DEPOT, 0);
		EXPECT_EQ(w->hscroll.count, 2);

		_grfconfig.clear();
		ReloadNewGRFData();
		EXPECT_EQ(_cur_waypoint_type, 0);
		EXPECT_EQ(w->hscroll.count, 1);
	});
}

/** A question, a message, or any window: also one that he has asked a slow server for. */
TEST(RailTools, GoOnBelowWhatComesUnasked)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenWithTool<ALONG_X>();
		struct Case {
			// The y of the tiles to draw on. Each case has its own, so the track found at the end
			// can't come from another one.
			unsigned row;
			WindowClass window;
			void (*open)();
		};
		// Captures nothing, as the company is a global; only so does it fit the plain function
		// pointer in Case.
		const auto open_finances = [] { ShowCompanyFinances(_local_company); };
		const Case cases[] = {
			{32, WCL_ENGINE_PREVIEW, [] { ShowEnginePreviewWindow(0); }},
			{31, WCL_ERRMSG, [] { ShowErrorMessage(TXT_ERROR_AUTOSAVE_FAILED, INVALID_STRING_ID, 0, 0, true); }},
			{30, WCL_FINANCES, open_finances},
			{29, WCL_AI_DEBUG, [] { ShowAIDebugWindow(); }},
		};
		const auto draw_below = [&robot](const Case &c) {
			// The button goes down before the window opens and comes up after it. The drag has to
			// end on the map although its end is now covered.
			robot.Press(Spot{31, c.row}.OnScreen());
			c.open();
			const Point end = Spot{33, c.row}.OnScreen();
			robot.MoveTo(end);
			robot.Release();
			EXPECT_TRUE(IsTileType(At(33, c.row), MP_RAILWAY)) << c.window;
			// Proves that the window really lay over the end of the drag; otherwise the track
			// would show nothing.
			EXPECT_EQ(FindWindowFromPt(end.x, end.y), FindWindowById(c.window, 0)) << "now he can use it";
		};
		for (const auto &c : cases) {
			draw_below(c);
			// Closed again, so that it doesn't cover the beginning of the next drag.
			DeleteWindowById(c.window, 0);
		}

		open_finances();
		// The same window is asked for again during the drag, when it already exists and is rolled
		// up. Row 28 hasn't been used yet.
		FindWindowById(WCL_FINANCES, 0)->SetShaded(true);
		draw_below({28, WCL_FINANCES, open_finances});
	});
}

TEST(RailTools, BeginWithTheRailTypeThatThePlayerPrefers)
{
	// In the order of the values of the setting, to which they are assigned below.
	enum Preference { FIRST, BEST, MOST_USED };
	// In available, bit 0 is plain rail, 1 electric, 2 monorail and 3 maglev, so 0b1010 offers
	// electric and maglev, and the first is electric. With two tracks each of plain and electric
	// rail, electric wins. Without any track the first available type is taken. The last row
	// relies on the one before it: nothing is available, so the monorail chosen there stays.
	struct {
		Preference preference;
		RailTypes available;
		std::vector<RailType> on_map;
		RailType expected;
	} static const cases[] = {
		{FIRST, 0b1010, {}, RAILTYPE_ELECTRIC}, {BEST, 0b1011, {}, RAILTYPE_MAGLEV},
		{MOST_USED, 0b1111, {RAILTYPE_ELECTRIC, RAILTYPE_RAIL, RAILTYPE_RAIL, RAILTYPE_ELECTRIC}, RAILTYPE_ELECTRIC},
		{MOST_USED, 0b1100, {}, RAILTYPE_MONORAIL},
		{FIRST, 0, {}, RAILTYPE_MONORAIL}, // the company has none: as before
	};
	Company *c = DoStartupNewCompany(false);
	_local_company = c->index;
	for (const auto &row : cases) {
		_settings_client.gui.default_rail_type = row.preference;
		c->rail_types = row.available;
		for (size_t i = 0; i < row.on_map.size(); i++) {
			// Written straight into the map, side by side from x = 10 on, so the company needs
			// neither money nor the rail type.
			MakeRailNormal(At(10 + i, 10), c->index, TRACK_BIT_X, row.on_map[i]);
		}
		ChooseDefaultRailType();
		EXPECT_EQ(_last_built_railtype, row.expected) << &row - cases;
		// Cleared again, or the tracks would be counted in the next case that asks for the most
		// used type.
		for (size_t i = 0; i < row.on_map.size(); i++) MakeClear(At(10 + i, 10), CLEAR_GRASS, 3);
	}
	// Electric rails are switched off while they are the last type used, so the choice has to move
	// to plain rail.
	_last_built_railtype = RAILTYPE_ELECTRIC;
	ReinitGuiAfterToggleElrail(true);
	EXPECT_EQ(_last_built_railtype, RAILTYPE_RAIL);
}
