/**
 * The first minutes of a player: from the menu into a game, around the map, and the first hill.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "command/acting.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "grid/tile_map.h"
#include "gui/main/main_gui.h"
#include "gui/main/toolbar_widgets.h"
#include "gui/map/viewport_gui.h"
#include "gui/worldgen/genworld_gui.h"
#include "gui/worldgen/genworld_widgets.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "settings/switch_mode.h"
#include "support/robot.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

namespace {

constexpr int NEW_GAME = 0;   ///< buttons of the menu
constexpr int RAISE_LAND = 1; ///< and of the landscaping toolbar

// Asks for the window each time, so there must be one with a view. A reference that is kept over a
// change of the game may point to a view that is gone.
const WindowViewPort &MainView() { return *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport; }

// In the coordinates of the drawn world, not of the screen, so the result can be compared across
// zoom levels.
Point GetMiddle(const WindowViewPort &vp)
{
	return {vp.scroll_x + vp.virtual_width / 2, vp.scroll_y + vp.virtual_height / 2};
}

/** The same of a flat tile. */
Point GetMiddleOfTile(TileIndex tile)
{
	// Half a tile is added to get from its corner to its middle: with tiles of 16 units, 30
	// becomes 488.
	const int x = TileX(tile) * TILE_SIZE + TILE_SIZE / 2;
	const int y = TileY(tile) * TILE_SIZE + TILE_SIZE / 2;
	return RemapCoords(x, y, TileHeight(tile) * TILE_HEIGHT);
}

// First the distance from the edge of the view, then the zoom, then the place of the view on the
// screen. In another order the view's own offset would be scaled as well. The result holds only
// until the view is scrolled.
Point OnScreen(TileIndex tile)
{
	const Point pt = GetMiddleOfTile(tile);
	const WindowViewPort &vp = MainView();
	return {UnscaleByZoom(pt.x - vp.virtual_left, vp.zoom) + vp.left,
		UnscaleByZoom(pt.y - vp.virtual_top, vp.zoom) + vp.top};
}

} // namespace

/** With nothing but the keys of the handheld. */
TEST(FirstSteps, FromTheMenuToAHill)
{
	Robot::Play(
		[](Robot &robot) {
			ASSERT_EQ(_game_mode, GM_MENU);
			_settings_newgame.game_creation.map_x = _settings_newgame.game_creation.map_y = 6;
			robot.DeviceClick(WCL_SELECT_GAME, 0, NEW_GAME);
			robot.DeviceClick(WCL_GENERATE_LANDSCAPE, GLWM_GENERATE, GLW_GENERATE);
			robot.Wait(5);
			ASSERT_EQ(_game_mode, GM_NORMAL);
			ASSERT_EQ(FindWindowById(WCL_SELECT_GAME, 0), nullptr);
			const Company *c = Company::GetIfValid(_local_company);
			ASSERT_NE(c, nullptr);

			const TileIndex tile = TileXY(30, 30);
			ScrollMainWindowToTile(tile, true);
			// The view needs frames to get there, and OnScreen() below relies on where it is.
			robot.Wait(2);
			// Height and money are noted before the tool is used, as the checks compare with them.
			const unsigned height = TileHeight(tile);
			const Money money = c->money;

			robot.DeviceClick(WCL_MAIN_TOOLBAR, 0, WTB_LANDSCAPING);
			robot.DeviceClick(WCL_SCEN_LAND_GEN, 0, RAISE_LAND);
			ASSERT_TRUE(FindWindowById(WCL_SCEN_LAND_GEN, 0)->IsWidgetLowered(RAISE_LAND));
			const Point corner = OnScreen(tile);
			// Eight pixels above the middle of the tile, so that the nearest corner is the upper
			// one, whose height TileHeight() tells.
			robot.DeviceClick({corner.x, corner.y - 8}); // the tool takes the nearest corner
			EXPECT_EQ(TileHeight(tile), height + 1);
			EXPECT_LT(c->money, money);

			robot.HoldDeviceKey(SDLK_TAB); // now it only tells what it would cost
			// The place was worked out before the hill rose. The corner is now higher on the
			// screen, so this click goes further up than the first.
			robot.DeviceClick({corner.x, corner.y - 16});
			robot.ReleaseDeviceKey(SDLK_TAB);
			// Still one step above the start: only a message with the cost has come, and nothing
			// was built.
			EXPECT_EQ(TileHeight(tile), height + 1);
			EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);

			// Escape puts the tool away but leaves its toolbar open, which the next lines need.
			robot.DeviceKey(SDLK_ESCAPE);
			EXPECT_EQ(_thd.tool_style, HLS_NONE);
			EXPECT_FALSE(FindWindowById(WCL_SCEN_LAND_GEN, 0)->IsWidgetLowered(RAISE_LAND));
			robot.DeviceKey(SDLK_BACKSPACE); // first the message, then all others
			EXPECT_EQ(FindWindowById(WCL_ERRMSG, 0), nullptr);
			EXPECT_NE(FindWindowById(WCL_SCEN_LAND_GEN, 0), nullptr);
			robot.DeviceKey(SDLK_BACKSPACE);
			EXPECT_EQ(FindWindowById(WCL_SCEN_LAND_GEN, 0), nullptr);
			robot.DeviceKey(SDLK_RETURN);
			EXPECT_EQ(_pause_mode, PM_PAUSED_NORMAL);
		},
		{});
}

/** A device that draws slowly must not lose them. */
TEST(FirstSteps, ShortStrokesAreClicks)
{
	Robot::Play([](Robot &robot) {
		const Window *toolbar = FindWindowById(WCL_MAIN_TOOLBAR, 0);
		// The key clicks where the pointer is, so the pointer has to be on the button first.
		robot.MoveTo(Robot::MiddleOf(toolbar, toolbar->GetWidget<NWidgetBase>(WTB_PAUSE)));
		robot.TapDeviceKey(SDLK_LALT);
		EXPECT_EQ(_pause_mode, PM_PAUSED_NORMAL);
		// The release must be noticed as well, or the game would go on as if the button were held.
		EXPECT_FALSE(_left_button_down);
		robot.TapDeviceKey(SDLK_LALT);
		EXPECT_EQ(_pause_mode, PM_UNPAUSED);
		// Two clicks pause and go on again, so the state is the same as before. If one got lost,
		// the game would now be paused.
		robot.TapDeviceKey(SDLK_LALT, 2);
		EXPECT_EQ(_pause_mode, PM_UNPAUSED) << "both count";
	});
}

TEST(FirstSteps, TheLastButtonIsReachedAtTheEdgeOfTheScreen)
{
	Robot::Play([](Robot &robot) {
		robot.DeviceMoveTo({700, 10});
		robot.HoldDeviceKey(SDLK_LALT);
		// A button is lowered only while it is held, so the check stands between pressing and
		// releasing.
		EXPECT_TRUE(FindWindowById(WCL_MAIN_TOOLBAR, 0)->IsWidgetLowered(WTB_HELP));
		robot.ReleaseDeviceKey(SDLK_LALT);
	});
}

TEST(FirstSteps, ZoomAndPause)
{
	Robot::Play([](Robot &robot) {
		const Window *toolbar = FindWindowById(WCL_MAIN_TOOLBAR, 0);
		const Point before = GetMiddle(MainView());
		EXPECT_TRUE(toolbar->IsWidgetDisabled(WTB_ZOOM_IN));
		// Three steps lead from the normal view to 8x. The fourth click meets a button that is
		// already disabled and must change nothing.
		for (int i = 0; i < 4; i++) robot.Click(WCL_MAIN_TOOLBAR, 0, WTB_ZOOM_OUT);
		EXPECT_EQ(MainView().zoom, ZOOM_OUT_8X);
		EXPECT_TRUE(toolbar->IsWidgetDisabled(WTB_ZOOM_OUT));
		// The keys go back the same way, again with one step too many.
		for (int i = 0; i < 4; i++) robot.Key(WKC_EQUALS);
		EXPECT_EQ(MainView().zoom, ZOOM_NORMAL);
		// Exactly the same middle: no rounding may add up on the way out and back.
		EXPECT_EQ(GetMiddle(MainView()), before);

		robot.Key(WKC_F1);
		EXPECT_EQ(_pause_mode, PM_PAUSED_NORMAL);
		EXPECT_TRUE(toolbar->IsWidgetLowered(WTB_PAUSE));
		robot.Key(WKC_F1);
		EXPECT_EQ(_pause_mode, PM_UNPAUSED);
	});
}

TEST(FirstSteps, ExtraViewsShowWhatTheMainViewShows)
{
	Robot::Play([](Robot &robot) {
		constexpr int VIEW = 1;
		// Without a tile the window takes over the middle of the main view. The two windows get
		// the numbers 0 and 1 in the order in which they are opened.
		ShowExtraViewPortWindow();
		ShowExtraViewPortWindow(TileXY(20, 40));
		robot.Wait(2);
		for (const int number : {0, 1}) {
			const Window *w = FindWindowById(WCL_EXTRA_VIEWPORT, number);
			const WindowViewPort &vp = *w->viewport;
			// The view has to lie exactly where its widget is within the window, or it would be
			// drawn over the frame.
			EXPECT_EQ(vp.left, w->left + static_cast<int>(w->GetWidget<NWidgetBase>(VIEW)->pos_x));
			EXPECT_EQ(vp.top, w->top + static_cast<int>(w->GetWidget<NWidgetBase>(VIEW)->pos_y));
			const Point middle = number == 0 ? GetMiddle(MainView()) : GetMiddleOfTile(TileXY(20, 40));
			// Halving odd sizes may shift the middle a little, so two units are allowed.
			EXPECT_NEAR(GetMiddle(vp).x, middle.x, 2);
			EXPECT_NEAR(GetMiddle(vp).y, middle.y, 2);
		}
	});
}

/** What is locked stays; everything else is looked through at once, and back. */
TEST(FirstSteps, TransparencyKeys)
{
	Robot::Play([](Robot &robot) {
		_transparency_opt = 0b1;
		// Bits 0 and 1 are locked, one of them set and the other not, so that both cases are seen.
		_transparency_lock = 0b11;
		_invisibility_opt = 0;
		robot.Key('X');
		// Of the nine bits, 2 to 8 are switched on, bit 0 stays on and bit 1 stays off: 1 1111
		// 1101. The second press takes back only those seven.
		EXPECT_EQ(_transparency_opt, 0x1FDu);
		robot.Key('X');
		EXPECT_EQ(_transparency_opt, 0b1u);
		robot.Key(WKC_CTRL | '9');
		// Digits count from 1, so 9 changes bit 8, which is 0x100.
		EXPECT_EQ(_transparency_opt, 0x101u);
		robot.Key(WKC_CTRL | WKC_SHIFT | '2');
		EXPECT_EQ(_invisibility_opt, 0b10u);
		// What is made invisible also becomes transparent, even though bit 1 is locked: 0x101
		// becomes 0x103.
		EXPECT_EQ(_transparency_opt, 0x103u);
		robot.Key(WKC_CTRL | WKC_SHIFT | '9'); // nobody hides loading indicators
		EXPECT_EQ(_invisibility_opt, 0b10u);
	});
}

TEST(FirstSteps, BeginAtTheMenuWhenTheNamedGameIsMissing)
{
	Robot::Play(
		[](Robot &) {
			EXPECT_EQ(_game_mode, GM_MENU);
			EXPECT_GT(Company::GetNumItems(), 0u) << "nobody lives behind the menu";
			// The missing file doesn't end the program: the menu opens, and a message is there to
			// tell.
			EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
		},
		{"-g", "missing.sav"});
}

TEST(FirstSteps, BeginWithWhatAScriptSets)
{
	const std::filesystem::path scripts = std::string(getenv("HOME")) + "/scripts";
	std::filesystem::create_directory(scripts);
	// The stream is a temporary, so the file is closed and complete at the end of this line. It
	// has to be there before the game starts.
	std::ofstream(scripts / "game_start.scr") << "setting vehicle.max_trains 7\nsetting company.engine_renew on\n";
	Robot::Play([](Robot &) {
		// One setting belongs to the game and the other to the company, so the script must have
		// run when the company already existed or its settings were yet to be copied.
		EXPECT_EQ(_settings_game.vehicle.max_trains, 7);
		EXPECT_TRUE(Company::Get(_local_company)->settings.engine_renew);
	});
	// The whole folder goes, with all that is in it, so that no later test starts with these
	// settings.
	std::filesystem::remove_all(scripts);
}
