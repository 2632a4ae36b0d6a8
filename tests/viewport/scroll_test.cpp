/** Views move, and the point of the world under the pointer is the one that is seen there. */
#include <gtest/gtest.h>

#include "base/random_func.h"
#include "command/pause.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "gui/main/main_gui.h"
#include "gui/map/viewport_gui.h"
#include "map/clear_map.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "support/robot.h"
#include "support/scenery.h"
#include "support/test_window.h"
#include "town/town.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"

using namespace widgets;

namespace {

// Compares what is on the screen after scrolling, zooming or changing tiles with the same screen
// drawn anew, and checks where views end up and which point of the world lies under the pointer.
// The picture tests share one pattern: stop animation and pause the game, act, take the screen,
// mark everything dirty, draw, and take it again. The first picture must be taken before the full
// redraw, which would wipe out the very leftovers that are looked for. OnScreen maps world to
// screen, so that GetTileBelowCursor can be checked as its reverse.
constexpr Widgets SOME_WIDGETS{Panel{MinSize{150, 90}}};
constexpr WindowDesc IN_FRONT{.cls = WCL_TOWN_VIEW, .nwid_parts = SOME_WIDGETS};

Window *MainWindow() { return FindWindowById(WCL_MAIN_WINDOW, 0); }

std::vector<uint32_t> TakeScreen()
{
	// The pointer is taken off first, so that its picture does not become part of a comparison.
	UndrawMouseCursor();
	const uint32_t *pixels = static_cast<const uint32_t *>(_screen.dst);
	return {pixels, pixels + _screen.pitch * _screen.height};
}

/** Where a point of the ground is seen in a view. */
Point OnScreen(const ViewPort *vp, int x, int y)
{
	// The height of the ground counts too: a point on a hill is seen further up than one at sea
	// level with the same x and y.
	const Point pt = RemapCoords(x, y, static_cast<int>(GetSlopeZ(x, y)));
	return {vp->left + UnscaleByZoomLower(pt.x - vp->virtual_left, vp->zoom),
		vp->top + UnscaleByZoomLower(pt.y - vp->virtual_top, vp->zoom)};
}

} // namespace

/* Trees and their shadows hang over the sides of their tile. */
TEST(ChangedTiles, LeaveNothingOfTheirOldPictureBehind)
{
	Robot::Play([](Robot &robot) {
		MakeScenery();
		ClrBit(_display_opt, DO_FULL_ANIMATION);
		_pause_mode = PM_PAUSED_NORMAL;
		robot.Wait(10); // until the windows have lost their white borders
		ScrollMainWindowToTile(TileXY(40, 30), true);
		MarkWholeScreenDirty();
		robot.Wait();
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			if (!IsTileType(tile, MP_TREES)) continue;
			MakeClear(tile, CLEAR_GRASS, 3);
			MarkTileDirtyByTile(tile);
			// Each tile is drawn by itself, so that its own dirty area has to be large enough and
			// is not helped by being joined with those of others.
			DrawDirtyBlocks();
		}
		const std::vector<uint32_t> changed = TakeScreen();
		MarkWholeScreenDirty();
		DrawDirtyBlocks();
		EXPECT_TRUE(TakeScreen() == changed);
	});
}

TEST(Scrolling, LeavesTheSamePictureAsDrawing)
{
	Robot::Play([](Robot &robot) {
		MakeScenery();
		// Windows are 150 by 90: the first two overlap each other, and the third sticks out at the
		// top and at the right of the 640 by 480 screen. Scrolling must not drag their pixels
		// along.
		for (const Point corner : {Point{40, 300}, {150, 350}, {560, -20}}) {
			Window *w = OpenWindow<HearingWindow>(IN_FRONT, corner.x);
			w->left = corner.x;
			w->top = corner.y;
		}
		// nothing else may move
		ClrBit(_display_opt, DO_FULL_ANIMATION);
		_pause_mode = PM_PAUSED_NORMAL;
		robot.Wait(10); // until the windows have lost their white borders
		MarkWholeScreenDirty();
		robot.Wait();
		WindowViewPort *vp = MainWindow()->viewport.get();
		Randomizer dice;
		// A fixed seed makes a failing step come back in the next run.
		dice.SetSeed(1);
		for (int i = 0; i < 40; i++) {
			if (i % 10 == 9) DoZoomInOutWindow(ZOOM_OUT, MainWindow());
			// Most steps move by at most 30 each way, so much of the old picture can be reused;
			// each fifth may go up to 1000, which is more than the screen holds.
			const int reach = i % 5 == 0 ? 2000 : 60;
			vp->dest_scroll_x += static_cast<int>(dice.Next(reach)) - reach / 2;
			vp->dest_scroll_y += static_cast<int>(dice.Next(reach)) - reach / 2;
			robot.Wait();
			const std::vector<uint32_t> scrolled = TakeScreen();
			MarkWholeScreenDirty();
			DrawDirtyBlocks();
			const std::vector<uint32_t> drawn = TakeScreen();
			// Both pictures are kept before the comparison, because a failing ASSERT leaves the
			// test at once.
			KeepPicture({640, 480, scrolled}, "scrolled");
			KeepPicture({640, 480, drawn}, "drawn");
			ASSERT_TRUE(drawn == scrolled) << "step " << i;
			/* The small display shows two columns and rows as one: labels stay sharp while the map moves. */
			EXPECT_NE((UnscaleByZoomLower(vp->virtual_left, vp->zoom) - vp->left) % 2, 0);
			// Columns have to be odd and rows even. Both are compared with 0 because the remainder
			// of a negative odd number is -1, not 1.
			EXPECT_EQ((UnscaleByZoomLower(vp->virtual_top, vp->zoom) - vp->top) % 2, 0);
		}
	});
}

/* Letters that moved by a single column would be blurred on the small display. */
TEST(Scrolling, IsNotNeededAfterZooming)
{
	Robot::Play([](Robot &robot) {
		Town *town = Town::Create(TileXY(32, 32));
		town->custom_name = "Somewhere";
		town->UpdateVirtCoord();
		ClrBit(_display_opt, DO_FULL_ANIMATION);
		_pause_mode = PM_PAUSED_NORMAL;
		ScrollMainWindowToTile(town->centre_tile, true);
		ShowExtraViewPortWindow(town->centre_tile);
		robot.Wait(10); // until the windows have lost their white borders
		Window *view = FindWindowById(WCL_EXTRA_VIEWPORT, 0);
		for (int step = 0; step < 6; step++) {
			// The main view goes out, out and in on the even steps, the extra view out, in and in
			// on the odd ones, so each is zoomed while the other one stays.
			DoZoomInOutWindow(step < 3 ? ZOOM_OUT : ZOOM_IN, step % 2 == 0 ? MainWindow() : view);
			robot.Wait();
			const std::vector<uint32_t> shown = TakeScreen();
			MarkWholeScreenDirty();
			DrawDirtyBlocks();
			EXPECT_TRUE(TakeScreen() == shown) << "step " << step;
		}
	});
}

/** Vehicles draw it again piece by piece, so any piece that had moved would be seen. */
TEST(Scrolling, LeavesTheNameOnTheTitleScreenInItsPlace)
{
	Robot::Play(
		[](Robot &robot) {
			ClrBit(_display_opt, DO_FULL_ANIMATION);
			_pause_mode = PM_PAUSED_NORMAL;
			robot.Wait(10);
			MainWindow()->viewport->dest_scroll_x += 2;
			robot.Wait(2);
			const std::vector<uint32_t> scrolled = TakeScreen();
			MarkWholeScreenDirty();
			DrawDirtyBlocks();
			EXPECT_TRUE(TakeScreen() == scrolled);
		},
		{});
}

TEST(Scrolling, EndsAtTheEdgeOfTheMap)
{
	Robot::Play([](Robot &robot) {
		const ViewPort *vp = MainWindow()->viewport.get();
		const int extent = static_cast<int>(MapMaxX() * TILE_SIZE);
		for (const Point corner : {Point{0, 0}, {extent, 0}, {0, extent}, {extent, extent}}) {
			// The target lies 500 outside the map on both axes, as {-500, -500} for the first
			// corner, and the view has to stop with its middle on the corner itself.
			const auto beyond = [](int value) { return value == 0 ? -500 : value + 500; };
			ScrollWindowTo(beyond(corner.x), beyond(corner.y), 0, MainWindow(), true);
			robot.Wait();
			const Point middle = RemapCoords(corner.x, corner.y, 0);
			// Halving the size of the view may round, hence the tolerance of 1.
			EXPECT_NEAR(vp->virtual_left + vp->virtual_width / 2, middle.x, 1);
			EXPECT_NEAR(vp->virtual_top + vp->virtual_height / 2, middle.y, 1);
		}
	});
}

TEST(Scrolling, IsSmoothWhenThePlayerWantsThat)
{
	Robot::Play([](Robot &robot) {
		_settings_client.gui.smooth_scroll = true;
		WindowViewPort *vp = MainWindow()->viewport.get();
		const int start = vp->scroll_x;
		vp->dest_scroll_x += 100;
		robot.Wait();
		// Each step covers a quarter of what is left, rounded down: 100 / 4 is 25, then 75 / 4 is
		// 18.
		EXPECT_EQ(vp->scroll_x, start + 25);
		robot.Wait();
		EXPECT_EQ(vp->scroll_x, start + 25 + 18);
		robot.Wait(50);
		// A quarter of less than 4 is 0 in whole numbers, so the view may stop up to 3 short.
		EXPECT_NEAR(vp->scroll_x, start + 100, 3);
		// The setting is global and would otherwise change how later tests scroll.
		_settings_client.gui.smooth_scroll = false;
	});
}

TEST(Pointer, MarksTilesInTheColourOfItsTool)
{
	Robot::Play([](Robot &robot) {
		ClrBit(_display_opt, DO_FULL_ANIMATION);
		_pause_mode = PM_PAUSED_NORMAL;
		robot.Wait(10); // until the windows have lost their white borders
		robot.MoveTo({320, 240});
		SetObjectToPlaceWnd(ANIMCURSOR_DEMOLISH, 0, HLS_AREA, MainWindow());
		SetSelectionRed(true);
		MarkWholeScreenDirty();
		robot.Wait();
		// The tool is chosen again while the red mark is on the screen. Nothing here marks the
		// screen dirty before it is taken, so a mark that changed colour without being redrawn
		// shows up as a difference.
		SetObjectToPlaceWnd(ANIMCURSOR_DEMOLISH, 0, HLS_AREA, MainWindow());
		robot.Wait();
		const std::vector<uint32_t> shown = TakeScreen();
		MarkWholeScreenDirty();
		DrawDirtyBlocks();
		EXPECT_TRUE(TakeScreen() == shown);
	});
}

TEST(Pointer, IsOverThePointThatIsSeenThere)
{
	Robot::Play([](Robot &robot) {
		MakeScenery();
		const ViewPort *vp = MainWindow()->viewport.get();
		for (int zoom = 0; zoom < 2; zoom++) {
			int seen = 0;
			// Steps of 37 and 41 do not match the tile size of 16, so the samples fall on
			// different places within their tiles.
			for (int x = 25; x < 1000; x += 37) {
				for (int y = 25; y < 1000; y += 41) {
					const Point at = OnScreen(vp, x, y);
					// Points off the screen or behind another window cannot be pointed at in the
					// main view.
					if (FindWindowFromPt(at.x, at.y) != MainWindow()) continue;
					_cursor.pos = at;
					const Point pt = GetTileBelowCursor();
					EXPECT_NEAR(pt.x, x, 3) << "at " << x << ", " << y;
					EXPECT_NEAR(pt.y, y, 3) << "at " << x << ", " << y;
					seen++;
				}
			}
			// Without this the test would also pass if no point had been in view.
			EXPECT_GT(seen, 20);
			DoZoomInOutWindow(ZOOM_OUT, MainWindow());
			robot.Wait();
		}
		// The last column is width - 1, so this is just outside the screen.
		_cursor.pos = {_screen.width, 0};
		EXPECT_EQ(GetTileBelowCursor().x, -1);
	});
}
