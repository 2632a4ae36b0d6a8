/** Tools mark tiles, and drags snap to lines and areas. */
#include <gtest/gtest.h>

#include "catalogue/sprites.h"
#include "gfx/cursor.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "map/land.h"
#include "settings/client_settings.h"
#include "support/robot.h"
#include "support/scenery.h"
#include "support/test_window.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"

using namespace widgets;

namespace {

// Checks how a drag with a tool becomes a marked line or area. The first test sets the global
// highlight state by hand and calls the snapping function directly, case by case. The second lets
// a robot player press, drag and release in a real main window, with ToolWindow receiving the
// calls. Both read the outcome from _thd, which holds the style, the start and the end of the
// drag. Line and Piece combine a track with the flag for a whole line or for a single rail.
constexpr HighLightStyle Line(Track track) { return HLS_LINE | static_cast<HighLightStyle>(track); }
constexpr HighLightStyle Piece(Track track) { return HLS_RAIL | static_cast<HighLightStyle>(track); }

/** All drags begin on tile (10, 10), whose north corner is at (160, 160). */
constexpr int START = 160;

// The pointer and the end are positions on the whole map, while the point where the drag began
// counts only within its tile, from 0 to 15.
struct DragCase {
	ViewportPlaceMethod method;
	Point began; ///< in the tile
	Point pointer;
	HighLightStyle style;
	Point end;
};

/** A window with a tool that marks areas; it remembers what the player did with it. */
struct ToolWindow : Window {
	static constexpr Widgets WIDGETS{Panel{MinSize{60, 20}}};
	static constexpr WindowDesc DESC{.default_pos = WPOS_MANUAL, .cls = WCL_BUILD_TOOLBAR, .nwid_parts = WIDGETS};

	ToolWindow() { this->InitNested(DESC); }
	void OnPlaceObject(Point, TileIndex tile) override
	{
		this->clicked = tile;
		// The callback captures nothing and asks for its window when it is called, so it keeps no
		// pointer to a window that may have closed in the meantime.
		VpStartPlaceSizing(
			tile, PLACE_AREA, [](const Drag &drag) { static_cast<ToolWindow *>(GetCallbackWnd())->dragged = drag; });
	}
	void OnPlaceObjectAbort() override
	{
		this->aborted++;
		ResetObjectToPlace(); // must not come back here
	}

	TileIndex clicked = INVALID_TILE;
	Drag dragged{};
	int aborted = 0;
};

/** The middle of a tile on the screen. */
Point OnScreen(TileIndex tile)
{
	const ViewPort *vp = FindWindowById(WCL_MAIN_WINDOW, 0)->viewport.get();
	const int x = static_cast<int>(TileX(tile) * TILE_SIZE + TILE_SIZE / 2);
	const int y = static_cast<int>(TileY(tile) * TILE_SIZE + TILE_SIZE / 2);
	// The ground's height shifts a point on the screen, so it has to be looked up for the tile's
	// middle.
	const Point pt = RemapCoords(x, y, static_cast<int>(GetSlopeZ(x, y)));
	// Takes off how far the view is scrolled and adds where it lies in the window. Zoom is not
	// accounted for, so this fits only a view at normal size.
	return {pt.x - vp->virtual_left + vp->left, pt.y - vp->virtual_top + vp->top};
}

} // namespace

TEST(Drag, SnapsByItsMethod)
{
	AllocateMap(64, 64);
	InitializeLandscape();
	_settings_client.gui.measure_tooltip = false;
	constexpr Point MIDDLE = {8, 8};
	constexpr ViewportPlaceMethod RAIL = PLACE_RAIL_PIECES;
	constexpr ViewportPlaceMethod SIGNALS = PLACE_SIGNAL_PIECES;

	// For the longer axis, a pointer at (300, 250) is 140 away in x and 90 in y, so y goes back to
	// 160. The last case runs level on the screen, where y grows as x falls: ten tiles from (10,
	// 10) reach x = 0 at y = 20, and the expected end is one tile farther, at 21 * 16 = 336,
	// although the pointer is at 900.
	const DragCase CASES[] = {
		/* Whole tiles; what is marked stays as it is. */
		{PLACE_LONGER_AXIS, MIDDLE, {300, 250}, HLS_AREA, {300, START}},
		{PLACE_LONGER_AXIS, MIDDLE, {250, 300}, HLS_AREA, {START, 300}},
		{PLACE_KEEP_X, MIDDLE, {300, 170}, HLS_AREA, {START, 170}},
		{PLACE_KEEP_Y, MIDDLE, {300, 170}, HLS_AREA, {300, START}},
		{PLACE_AREA, MIDDLE, {300, 170}, HLS_AREA, {300, 170}},
		{PLACE_AREA_CAPPED, MIDDLE, {300, 100}, HLS_AREA, {START + 48, START - 48}},
		{PLACE_KEEP_X_CAPPED, MIDDLE, {300, 300}, HLS_AREA, {START, START + 48}},
		{PLACE_KEEP_Y_CAPPED, MIDDLE, {20, 300}, HLS_AREA, {START - 48, START}},

		/* One tile: the piece under the pointer. */
		{RAIL, MIDDLE, {START + 1, START + 1}, Piece(TRACK_UPPER), {START + 1, START + 1}},
		{RAIL, MIDDLE, {START + 14, START + 2}, Piece(TRACK_LEFT), {START + 14, START + 2}},
		{RAIL, MIDDLE, {START + 8, START + 3}, Piece(TRACK_Y), {START + 8, START + 3}},
		{SIGNALS, MIDDLE, {START + 1, START + 1}, HLS_AREA, {START + 1, START + 1}},

		/* Two tiles: straight on, or round the corner that both ends are near. */
		{RAIL, MIDDLE, {START + 24, START + 8}, Line(TRACK_X), {START + 24, START}},
		{RAIL, {13, 13}, {START + 17, START + 2}, Line(TRACK_LOWER), {START + 17, START}},
		{RAIL, {2, 12}, {START + 12, START - 14}, Line(TRACK_Y), {START, START - 14}},
		{RAIL, {12, 2}, {START + 2, START - 4}, Line(TRACK_LEFT), {START, START - 4}},

		/* More: along an axis, or diagonally, which looks upright or level on the screen. */
		{RAIL, MIDDLE, {START + 100, START + 20}, Line(TRACK_X), {START + 100, START}},
		{RAIL, MIDDLE, {START - 20, START + 100}, Line(TRACK_Y), {START, START + 100}},
		{RAIL, MIDDLE, {START + 40, START + 36}, Line(TRACK_LEFT), {START + 40, START + 36}},
		{RAIL, MIDDLE, {START + 60, START + 36}, Line(TRACK_LEFT), {START + 48, START + 36}},
		{RAIL, MIDDLE, {START - 30, START + 60}, Line(TRACK_LOWER), {START - 30, START + 48}},
		{RAIL | PLACE_KEEP_X, MIDDLE, {300, 170}, Line(TRACK_Y), {START, 170}},
		{RAIL | PLACE_SCREEN_VERTICAL, MIDDLE, {START + 50, START + 40}, Line(TRACK_LEFT), {START + 48, START + 32}},
		/* The end slides along the line back onto the map. */
		{RAIL | PLACE_SCREEN_HORIZONTAL, MIDDLE, {5, 900}, Line(TRACK_LOWER), {0, START + START + 16}},
	};
	for (const DragCase &c : CASES) {
		// Clears what the case before left behind, as snapping to rails changes the style as well
		// as the end.
		_thd = {};
		_thd.drag_style = HLS_AREA;
		_thd.drag_start = {START, START};
		_tile_fract_coords = c.began;
		// Four tiles including the first leave three to go: the capped cases end at most 3 * 16 =
		// 48 from the start, in either direction.
		VpSetPlaceSizingLimit(4);
		VpSelectTilesWithMethod(c.pointer.x, c.pointer.y, c.method);
		// Gives the pointer relative to the start, as the rail cases above are written.
		const std::string name = "method " + std::to_string(c.method) + " to " + std::to_string(c.pointer.x - START) +
								 ", " + std::to_string(c.pointer.y - START);
		EXPECT_EQ(_thd.drag_style, c.style) << name;
		EXPECT_EQ(_thd.drag_end.x, c.end.x) << name;
		EXPECT_EQ(_thd.drag_end.y, c.end.y) << name;
	}
	// An x of -1 stands for no end at all, which the next test relies on too.
	VpSelectTilesWithMethod(-1, 0, PLACE_AREA);
	EXPECT_EQ(_thd.drag_end.x, -1) << "off the map";
}

TEST(Tool, GetsWhatThePlayerDragsOver)
{
	Robot::Play([](Robot &robot) {
		MakeScenery();
		ScrollMainWindowToTile(TileXY(14, 14), true);
		robot.Wait();
		ToolWindow *w = OpenWindow<ToolWindow>();
		SetObjectToPlaceWnd(ANIMCURSOR_DEMOLISH, 0, HLS_AREA, w);

		const TileIndex from = TileXY(12, 15), to = TileXY(16, 13);
		robot.MoveTo(OnScreen(from));
		// Before anything is pressed, the tool already marks the one tile under the pointer.
		EXPECT_EQ(_thd.style, HLS_AREA);
		EXPECT_EQ(_thd.size.x, static_cast<int>(TILE_SIZE));

		robot.Press(OnScreen(from));
		robot.MoveTo(OnScreen(TileXY(13, 14)));
		const Window *size = FindWindowById(WCL_TOOLTIPS, 0);
		ASSERT_NE(size, nullptr);
		// Puts the pointer on the tooltip itself, where it is over a window and not over the map.
		// The drag must not lose its end there.
		robot.MoveTo({size->left + size->width / 2, size->top + size->height / 2});
		EXPECT_NE(_thd.drag_end.x, -1) << "a fast pointer drags on where the size is told";
		robot.MoveTo(OnScreen(to));
		robot.Wait(2);
		// From x 12 to 16 are 5 tiles and from y 15 to 13 are 3, both ends included, although y
		// runs backwards.
		EXPECT_EQ(_thd.size.x, static_cast<int>(5 * TILE_SIZE));
		EXPECT_EQ(_thd.size.y, static_cast<int>(3 * TILE_SIZE));
		// Taken before the release, while the area is still marked.
		Robot::KeepPicture("drag");
		robot.Release();
		EXPECT_EQ(w->clicked, from);
		// Start and end come in the order of the drag, not sorted into corners: the start has the
		// larger y.
		EXPECT_EQ(w->dragged.start, from);
		EXPECT_EQ(w->dragged.end, to);
		EXPECT_EQ(_thd.tool_style, HLS_AREA) << "the tool stays in hand";

		// Taking up another tool aborts the first one, even for the same window, and the count
		// shows that this happens just once.
		SetObjectToPlaceWnd(SPR_CURSOR_QUERY, 0, HLS_POINT, w);
		EXPECT_EQ(w->aborted, 1);
		EXPECT_EQ(_thd.tool_style, HLS_POINT);
		// Closing the window must also take its tool away, or later clicks would go to a window
		// that is gone.
		w->Close();
		EXPECT_EQ(_thd.tool_style, HLS_NONE);
	});
}
