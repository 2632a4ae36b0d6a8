/**
 * The tools for roads and trams: what they build, and their windows.
 */
#include <gtest/gtest.h>

#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "grid/tilearea_type.h"
#include "gui/construction/bridge_gui.h"
#include "gui/construction/road_gui.h"
#include "gui/every_window.h"
#include "gui/gestures.h"
#include "gui/main/toolbar_widgets.h"
#include "map/bridge.h"
#include "map/water_map.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/station_map.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

namespace {

// The values are the toolbar's widget numbers, counted on from 0, so the order must match the
// window: DEPOT is widget 4, REMOVE is widget 10. An entry put in between would send each later
// click to another button.
enum RoadButton {
	ALONG_X,
	ALONG_Y,
	AUTOROAD,
	DEMOLISH,
	DEPOT,
	BUS_STOP,
	LORRY_STOP,
	ONE_WAY,
	BRIDGE,
	TUNNEL,
	REMOVE,
};

constexpr int NUMBER = 1; ///< of the toolbar and its pickers

// Grants the company both roads and trams before the toolbar opens, so the tram variant doesn't
// depend on what the company owns. The default argument lets `OpenToolbar<>` serve as a plain
// function pointer in the tables below.
template <RoadType TYPE = ROADTYPE_ROAD>
void OpenToolbar()
{
	Company::Get(_local_company)->road_types = ROADTYPES_ALL;
	ShowBuildRoadToolbar(TYPE);
}

// Type and button are template arguments so that each combination is a function without
// parameters, as the window table needs. The button's handler is called directly, without a robot
// that moves a pointer. The site is cleared first, so what an earlier window left there has no
// influence.
template <RoadType TYPE, int BUTTON>
void OpenWithTool()
{
	ClearBuildingSite();
	OpenToolbar<TYPE>();
	FindWindowById(WCL_BUILD_TOOLBAR, NUMBER)->OnClick({}, BUTTON, 1);
}

void OpenBridgeWindow()
{
	OpenWithTool<ROADTYPE_ROAD, BRIDGE>();
	ShowBuildBridgeWindow(At(30, 30), At(35, 30), TRANSPORT_ROAD, ROADTYPES_ROAD);
}

// The mode is set before the toolbar opens and stays set afterwards, so what the caller then draws
// is drawn in the editor, too.
void OpenInEditor()
{
	_game_mode = GM_EDITOR;
	ShowBuildRoadScenToolbar();
}

/** With a ridge along y that a tunnel can pass. */
void OpenBesideRidge()
{
	OpenToolbar();
	// The raised corners cover x = 36 to 37 and y = 38 to 41. Tile (35, 39) has its far corners at
	// x = 36, so it becomes the slope on which the tunnel gesture begins.
	for (const TileIndex corner : TileArea(At(36, 38), At(37, 41))) SetTileHeight(corner, 2);
}

// Fills in the window that the road gestures share. `chosen_row` is -1 where nothing is picked
// from a list, and `option` is the toolbar button that goes with REMOVING: usually REMOVE, but
// ONE_WAY in the row that builds one-way road.
constexpr Gesture Road(const char *name, int button, Spot from, Spot to, GestureMode mode,
	std::array<ExpectedCommand, 4> commands, int chosen_row = -1, void (*open)() = OpenToolbar<>, int option = REMOVE)
{
	return {name, open, WCL_BUILD_TOOLBAR, NUMBER, button, from, to, mode, commands, chosen_row, option};
}

// The order matters, because rows use what earlier ones built: the depot and the stops join the
// road at y = 34, and the removals take away the same stops again. In the last number of a long
// road, 1 means that it begins in the far half of its tile, 2 that it ends in the far half, 4 that
// it runs along y, 8 a tram track and 0x20 one way. Thus y from 8 to 12 gives 1 + 2 + 4 = 7, and
// from 3 to 12 gives 6.
constexpr Gesture _gestures[] = {
	/* The place in a tile chooses the half on which a road begins or ends. */
	Road("road along x", ALONG_X, {30, 34, 5, 8}, {36, 34, 12, 8}, PLAIN,
		{{{CMD_BUILD_LONG_ROAD, At(30, 34), At(36, 34), 2}}}),
	Road("road along y", ALONG_Y, {30, 30, 8, 8}, {30, 33, 8, 12}, PLAIN,
		{{{CMD_BUILD_LONG_ROAD, At(30, 30), At(30, 33), 7}}}),
	Road("road of the pointer", AUTOROAD, {36, 30, 8, 3}, {36, 33, 8, 12}, PLAIN,
		{{{CMD_BUILD_LONG_ROAD, At(36, 30), At(36, 33), 6}}}),
	Road("half a tile along x", AUTOROAD, {38, 30, 2, 9}, {38, 30, 2, 9}, PLAIN,
		{{{CMD_BUILD_LONG_ROAD, At(38, 30), At(38, 30), 0}}}),
	Road("half a tile along y", AUTOROAD, {38, 32, 9, 2}, {38, 32, 9, 2}, PLAIN,
		{{{CMD_BUILD_LONG_ROAD, At(38, 32), At(38, 32), 4}}}),
	Road("one way", ALONG_X, {31, 34, 4, 8}, {32, 34, 12, 8}, REMOVING,
		{{{CMD_BUILD_LONG_ROAD, At(31, 34), At(32, 34), 0x22}}}, -1, OpenToolbar<>, ONE_WAY),
	Road("remove a tile", AUTOROAD, {36, 31, 8, 4}, {36, 31, 8, 12}, WITH_CTRL,
		{{{CMD_REMOVE_LONG_ROAD, At(36, 31), At(36, 31), 6}}}),
	Road("remove half a tile", ALONG_X, {36, 34, 4, 8}, {36, 34, 4, 8}, REMOVING,
		{{{CMD_REMOVE_LONG_ROAD, At(36, 34), At(36, 34), 0}}}),

	Road("depot beside a road", DEPOT, {33, 35}, {33, 35}, PLAIN,
		{{{CMD_BUILD_ROAD_DEPOT, At(33, 35), 3, 0}, {CMD_BUILD_ROAD, At(33, 34), 4, 0}}}),
	Road("bus stop", BUS_STOP, {34, 35}, {34, 35}, PLAIN,
		{{{CMD_BUILD_ROAD_STOP, At(34, 35), 3, 0xFFFF0004}, {CMD_BUILD_ROAD, At(34, 34), 4, 0}}}),
	Road("lorry stop that joins it", LORRY_STOP, {35, 35}, {35, 35}, WITH_CTRL,
		{{{CMD_BUILD_ROAD_STOP, At(35, 35), 3, 0x00000025}, {CMD_BUILD_ROAD, At(35, 34), 4, 0}}}, 1),
	Road("remove the bus stop", BUS_STOP, {34, 35}, {34, 35}, REMOVING, {{{CMD_REMOVE_ROAD_STOP, At(34, 35), 0, 0}}}),
	Road("remove the lorry stop", LORRY_STOP, {35, 35}, {35, 35}, REMOVING,
		{{{CMD_REMOVE_ROAD_STOP, At(35, 35), 0, 1}}}),

	Road("bridge", BRIDGE, {26, 31}, {26, 34}, PLAIN, {{{CMD_BUILD_BRIDGE, At(26, 34), At(26, 31), 0x8101}}}, 1),
	Road("tram track", ALONG_X, {30, 37, 4, 8}, {34, 37, 4, 8}, PLAIN,
		{{{CMD_BUILD_LONG_ROAD, At(30, 37), At(34, 37), 8}}}, -1, OpenToolbar<ROADTYPE_TRAM>),
	Road("tram depot", DEPOT, {31, 38}, {31, 38}, PLAIN,
		{{{CMD_BUILD_ROAD_DEPOT, At(31, 38), 7, 0}, {CMD_BUILD_ROAD, At(31, 37), 0x14, 0}}}, -1,
		OpenToolbar<ROADTYPE_TRAM>),
	Road("tram stop", BUS_STOP, {35, 37}, {35, 37}, PLAIN,
		{{{CMD_BUILD_ROAD_STOP, At(35, 37), 0, 0xFFFF000A}, {CMD_BUILD_ROAD, At(34, 37), 0x12, 0}}}, -1,
		OpenToolbar<ROADTYPE_TRAM>),
	Road(
		"tunnel", TUNNEL, {35, 39}, {35, 39}, PLAIN, {{{CMD_BUILD_TUNNEL, At(35, 39), 0x101, 0}}}, -1, OpenBesideRidge),
	Road("demolish", DEMOLISH, {30, 30}, {30, 32}, PLAIN, {{{CMD_CLEAR_AREA, At(30, 32), At(30, 30), 0}}}),
};

} // namespace

// Each row names a function that opens and the window that must then stand there. For the pickers
// that isn't the toolbar but the second window, which the click on the tool brings up.
TRY_WINDOWS(RoadTools, {"RoadToolbar", OpenWithTool<ROADTYPE_ROAD, AUTOROAD>, WCL_BUILD_TOOLBAR, NUMBER},
	{"TramToolbar", OpenWithTool<ROADTYPE_TRAM, AUTOROAD>, WCL_BUILD_TOOLBAR, NUMBER},
	{"RoadToolbarOfTheEditor", OpenInEditor, WCL_SCEN_BUILD_TOOLBAR},
	{"RoadDepotPicker", OpenWithTool<ROADTYPE_ROAD, DEPOT>, WCL_BUILD_DEPOT, NUMBER},
	{"TramDepotPicker", OpenWithTool<ROADTYPE_TRAM, DEPOT>, WCL_BUILD_DEPOT, NUMBER},
	{"BusStopPicker", OpenWithTool<ROADTYPE_ROAD, BUS_STOP>, WCL_BUS_STATION, NUMBER},
	{"LorryStopPicker", OpenWithTool<ROADTYPE_ROAD, LORRY_STOP>, WCL_TRUCK_STATION, NUMBER},
	{"TramStopPicker", OpenWithTool<ROADTYPE_TRAM, BUS_STOP>, WCL_BUS_STATION, NUMBER},
	{"RoadBridges", OpenBridgeWindow, WCL_BUILD_BRIDGE, NUMBER});

TEST(RoadTools, BuildWhatThePlayerDraws)
{
	TryGestures(_gestures, [] { ShowBuildRoadToolbar(ROADTYPE_TRAM); });
}

TEST(RoadTools, TellWhyALineEndsEarly)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenToolbar();
		// One tile of sea blocks each of two rows at x = 33, so the drags below can stop before
		// it, run into it or start on it.
		MakeSea(At(33, 34));
		MakeSea(At(33, 36));
		robot.Click(WCL_BUILD_TOOLBAR, NUMBER, ALONG_X);
		// This line ends at x = 32, just before the water, and shows that a complete road brings
		// no message.
		robot.Drag(Spot{30, 34, 4, 8}.OnScreen(), Spot{32, 34, 12, 8}.OnScreen());
		EXPECT_EQ(FindWindowById(WCL_ERRMSG, 0), nullptr);
		// Meant to reach x = 36, this one is cut off at 33. The part before the sea stays built,
		// which is why (32, 36) is a road although there is an error, and the red mark stands on
		// the tile that stopped it.
		robot.Drag(Spot{30, 36, 4, 8}.OnScreen(), Spot{36, 36, 12, 8}.OnScreen());
		EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
		EXPECT_TRUE(IsNormalRoadTile(At(32, 36)));
		EXPECT_EQ(_thd.error_tile, At(33, 36));
		robot.Drag(Spot{33, 34, 4, 8}.OnScreen(), Spot{36, 34, 12, 8}.OnScreen());
		EXPECT_EQ(_thd.error_tile, At(33, 34)) << "it can't even begin";
		_settings_client.gui.errmsg_duration = 0; // then no message takes the mark along
		// The lock fails at (28, 28), which has nothing to do with the marked sea. The mark must
		// go, or it would point at a tile that isn't to blame.
		DoCommandP(At(28, 28), {}, CMD_BUILD_LOCK | CMD_MSG(TXT_ERROR_CANT_BUILD_LOCK));
		EXPECT_EQ(_thd.error_tile, INVALID_TILE) << "this went wrong elsewhere";
		// The step before has removed the mark, so it is set by hand for the estimate to clear.
		SetRedErrorSquare(At(33, 34));
		ShowEstimatedCostOrIncome(1, 0, 0);
		EXPECT_EQ(_thd.error_tile, INVALID_TILE) << "he thinks about something else";
	});
}

TEST(RoadTools, EitherRemoveOrMakeOneWay)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenToolbar();
		const auto click = [&](int button) { robot.Click(WCL_BUILD_TOOLBAR, NUMBER, button); };
		// The flags come in pairs, first for REMOVE and then for ONE_WAY: whether the button can
		// be pressed, and whether it is down. Window and state are looked up anew at each call, so
		// nothing stale is compared.
		const auto expect = [](const char *when, bool can_remove, bool removes, bool can_turn, bool turns) {
			const Window *w = FindWindowById(WCL_BUILD_TOOLBAR, NUMBER);
			EXPECT_EQ(!w->IsWidgetDisabled(REMOVE), can_remove) << when;
			EXPECT_EQ(w->IsWidgetLowered(REMOVE), removes) << when;
			EXPECT_EQ(!w->IsWidgetDisabled(ONE_WAY), can_turn) << when;
			EXPECT_EQ(w->IsWidgetLowered(ONE_WAY), turns) << when;
		};
		expect("at first", false, false, false, false);
		// Without a tool both options are grey; a road in hand makes both available but presses
		// neither.
		click(ALONG_X);
		expect("road in hand", true, false, true, false);
		click(ONE_WAY);
		expect("one way", true, false, true, true);
		// The two options exclude each other: pressing one lifts the other, which stays available.
		// The next click proves the same in the other direction.
		click(REMOVE);
		expect("removing", true, true, true, false);
		click(ONE_WAY);
		expect("one way again", true, false, true, true);
		// ONE_WAY is still down when the tool changes. A stop can be removed but has no one-way
		// form, so the option must be both lifted and greyed, not just greyed.
		click(BUS_STOP);
		expect("bus stop in hand", true, false, false, false);
		// A depot takes neither option, so REMOVE goes grey as well.
		click(DEPOT);
		expect("depot in hand", false, false, false, false);
	});
}

TEST(RoadTools, OfferStopsWhereVehiclesAreAllowed)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenToolbar();
		// Zero comes first, so the second round also shows that the button recovers. The toolbar
		// is opened once, before the loop, and has to follow the setting while it stands open.
		for (const int most : {0, 1}) {
			_settings_game.vehicle.max_roadveh = most;
			// The setting is written behind the window's back, so a repaint is forced and waited
			// for before the button is asked.
			MarkWholeScreenDirty();
			robot.Wait();
			EXPECT_EQ(FindWindowById(WCL_BUILD_TOOLBAR, NUMBER)->IsWidgetDisabled(BUS_STOP), most == 0);
		}
	});
}

TEST(RoadTools, BuildInTheEditor)
{
	PlayOnBuildingSite([](Robot &robot) {
		// In the editor no company builds, so the local one is taken away before the toolbar
		// opens.
		SetLocalCompany(OWNER_NONE);
		OpenInEditor();
		robot.Click(WCL_SCEN_BUILD_TOOLBAR, 0, AUTOROAD);
		// Offset 4 lies in the near half of the first tile and 12 in the far half of the last, so
		// all four tiles get both halves. Begun at offset 8, tile 30 would hold half a road and
		// fail the check for ROAD_X.
		robot.Drag(Spot{30, 34, 4, 8}.OnScreen(), Spot{33, 34, 12, 8}.OnScreen());
		for (unsigned x = 30; x <= 33; x++) {
			ASSERT_TRUE(IsNormalRoadTile(At(x, 34))) << x;
			EXPECT_EQ(GetRoadBits(At(x, 34), ROADTYPE_ROAD), ROAD_X) << x;
		}
	});
}

TEST(BridgeWindow, SortsAndBuildsTheFirstByKey)
{
	PlayOnBuildingSite([](Robot &robot) {
		// The first two are widgets of the window, while BY_SPEED is a row in the list of
		// criteria.
		constexpr int SORT_ORDER = 1, SORT_CRITERION = 2, BY_SPEED = 2;
		OpenToolbar();
		ShowBuildBridgeWindow(At(30, 30), At(34, 30), TRANSPORT_ROAD, ROADTYPES_ROAD);
		Window *w = FindWindowById(WCL_BUILD_BRIDGE, NUMBER);
		w->HandleDropdownSelect(SORT_CRITERION, BY_SPEED);
		// Turns the order round so that the fastest bridge heads the list, which is the one that
		// the key 1 builds.
		robot.Click(WCL_BUILD_BRIDGE, NUMBER, SORT_ORDER);
		robot.Key('1');
		EXPECT_EQ(FindWindowById(WCL_BUILD_BRIDGE, NUMBER), nullptr);
		ASSERT_TRUE(IsBridgeTile(At(30, 30)));
		const BridgeType built = GetBridgeType(At(30, 30));
		for (BridgeType type = 0; type < MAX_BRIDGES; type++) {
			// The 3 is the number of tiles between the ramps: 34 - 30 - 1. It must change together
			// with the ends given above.
			const bool offered = CheckBridgeAvailability(type, 3).Succeeded();
			// Types that can't be built at this length pass without a comparison; the others may
			// not be faster than the one built.
			EXPECT_TRUE(!offered || GetBridgeSpec(type)->speed <= GetBridgeSpec(built)->speed) << int{type};
		}

		/* Nothing can be built over this, and the player hears why. */
		ShowBuildBridgeWindow(At(30, 30), At(35, 31), TRANSPORT_ROAD, ROADTYPES_ROAD);
		// The ends differ in both x and y, so no type fits, and an error appears in place of an
		// empty list.
		EXPECT_EQ(FindWindowById(WCL_BUILD_BRIDGE, NUMBER), nullptr);
		EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
	});
}

/** A crossing has no room for any: that is refused, and the next place gets what the player has chosen. */
TEST(RoadTools, LayStopsAlongStreetsAndElsewhereAsChosen)
{
	PlayOnBuildingSite([](Robot &robot) {
		for (const Axis axis : {AXIS_X, AXIS_Y}) {
			// Begin and end for each axis, found at 2 * axis and the place after it: x runs from
			// (31, 32) to (35, 32), y from (32, 31) to (32, 33). They cross at (32, 32).
			const TileIndex ends[] = {At(31, 32), At(35, 32), At(32, 31), At(32, 33)};
			const RoadLine line{.end = ends[2 * axis + 1], .axis = axis};
			ASSERT_TRUE(DoCommandP(ends[2 * axis], line, CMD_BUILD_LONG_ROAD).Succeeded());
		}
		OpenToolbar();
		// Takes up the tool again just when its picker has gone, and tells whether a station now
		// stands on the tile.
		const auto place_stop = [&robot](Spot spot) {
			if (FindWindowById(WCL_BUS_STATION, NUMBER) == nullptr) robot.Click(WCL_BUILD_TOOLBAR, NUMBER, BUS_STOP);
			robot.Click(spot.OnScreen());
			return IsTileType(spot.Tile(), MP_STATION);
		};
		EXPECT_FALSE(place_stop({32, 32}));
		// Nothing is picked between this place and the next, so the ground alone makes the
		// difference: off the street comes a stop with a bay, on the street at y = 32 one to drive
		// through.
		ASSERT_TRUE(place_stop({34, 30}));
		EXPECT_FALSE(IsDriveThroughStopTile(At(34, 30)));
		ASSERT_TRUE(place_stop({34, 32}));
		EXPECT_TRUE(IsDriveThroughStopTile(At(34, 32)));
	});
}

/** With nothing but the keys of the handheld. */
TEST(RoadTools, PutABusStopOnATownsRoadOnTheDevice)
{
	Robot::Play([](Robot &robot) {
		TileIndex road = 0;
		// Looks for a straight, flat piece of town road, where a stop to drive through fits. The
		// check for a road tile stands first because the questions after it make sense on such a
		// tile alone.
		while (!IsNormalRoadTile(road) || GetRoadOwner(road, ROADTYPE_ROAD) != OWNER_TOWN ||
			   GetRoadBits(road, ROADTYPE_ROAD) != ROAD_X || GetTileSlope(road) != SLOPE_FLAT) {
			// The search moves on inside the check, so a map without such a road ends the test
			// instead of running past the last tile.
			ASSERT_LT(++road, MapSize());
		}
		// The tile has to be in view before it is clicked, as the click goes to a place on the
		// screen.
		ScrollMainWindowToTile(road, true);
		robot.Wait(2);

		robot.DeviceClick(WCL_MAIN_TOOLBAR, 0, WTB_ROAD);
		robot.DeviceClick(WCL_BUILD_TOOLBAR, NUMBER, BUS_STOP);
		robot.DeviceClick(Spot{TileX(road), TileY(road)}.OnScreen());
		Robot::KeepPicture("bus stop in a town");
		ASSERT_TRUE(IsTileType(road, MP_STATION));
		EXPECT_TRUE(IsDriveThroughStopTile(road));
		// The road belonged to the town, as the search made sure, but the stop on it must be the
		// player's.
		EXPECT_EQ(GetTileOwner(road), _local_company);
	});
}
