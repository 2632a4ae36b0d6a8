/**
 * The small map shows places where a click finds them.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <optional>
#include <set>

#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "gui/every_window.h"
#include "gui/map/smallmap_gui.h"
#include "industry/industrytype.h"
#include "map/clear_map.h"
#include "map/tunnel_map.h"
#include "newgrf/loaded.h"
#include "rail/rail_map.h"
#include "settings/climate_type.h"
#include "support/robot.h"
#include "text/strings_func.h"
#include "viewport/viewport_func.h"
#include "worldgen/genworld.h"

namespace {

/** The widgets of the window. */
enum SmallMapButton {
	// Number 6, the contours, has no name here and is passed to Open as it is.
	MAP = 2,
	ZOOM_NEARER = 4,
	ZOOM_FARTHER,
	INDUSTRIES = 8,
	VEGETATION = 10,
	OWNERS,
	CENTRE,
	TOWN_NAMES
};

constexpr int ZOOMS[] = {1, 2, 4, 6, 8}; ///< tiles along the side of a cell
constexpr uint8_t RAILWAY = 0x0A;        ///< no other colour of the picture

// The type is a template argument so that each kind of map yields a plain function without
// parameters, as the table of windows below uses it.
template <int TYPE>
void Open()
{
	ShowSmallMap();
	FindWindowById(WCL_SMALLMAP, 0)->OnClick({}, TYPE, 1);
}

/** As many as add-ons may bring. */
void OpenWithMostIndustries()
{
	for (IndustrySpec &spec : _industry_specs) {
		// Slots that aren't enabled become copies of the first industry, so every slot yields an
		// entry for the legend.
		if (!spec.enabled) spec = _industry_specs[0];
	}
	// The legend is made from the specs, so it must be rebuilt after they change and before the
	// window opens.
	BuildIndustriesLegend();
	Open<INDUSTRIES>();
}

WindowViewPort &MainView() { return *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport; }

Rect GetPicture()
{
	const Window *w = FindWindowById(WCL_SMALLMAP, 0);
	const Rect r = w->GetWidget<NWidgetBase>(MAP)->GetCurrentRect();
	// Leaves out one pixel of border on every side. All four edges belong to the picture, so loops
	// over it run up to and including right and bottom.
	return {w->left + r.left + 1, w->top + r.top + 1, w->left + r.right - 1, w->top + r.bottom - 1};
}

bool IsRailway(int x, int y)
{
	// Reads a pixel as 32 bits, so the screen must have that depth. The pitch counts pixels here,
	// not bytes, because the pointer is already one to uint32_t.
	return static_cast<const uint32_t *>(_screen.dst)[y * _screen.pitch + x] == _cur_palette[RAILWAY].data;
}

/** The one piece of railway. */
std::optional<Point> FindRailway()
{
	// Goes row by row from the top, so it gives the leftmost pixel of the uppermost row of the
	// railway. With a second railway on the map the result could belong to either.
	const Rect r = GetPicture();
	for (int y = r.top; y <= r.bottom; y++) {
		for (int x = r.left; x <= r.right; x++) {
			if (IsRailway(x, y)) return Point{x, y};
		}
	}
	return std::nullopt;
}

/** How far the middle of the main view will be from a tile's, in pixels of the small map. */
double GetDistance(TileIndex tile, int zoom)
{
	const WindowViewPort &vp = MainView();
	// The middle of the tile, at height 0: the height of the land isn't taken into account.
	const Point there =
		RemapCoords(TileX(tile) * TILE_SIZE + TILE_SIZE / 2, TileY(tile) * TILE_SIZE + TILE_SIZE / 2, 0);
	// Uses the position the view is heading for, so the distance is right even while it still
	// scrolls.
	const double x = vp.dest_scroll_x + vp.virtual_width / 2 - there.x;
	const double y = vp.dest_scroll_y + vp.virtual_height / 2 - there.y;
	return std::hypot(x, y) / (TILE_SIZE * zoom);
}

/** A large empty world, and the small map of it without names. */
void OpenEmptyWorld(Robot &robot)
{
	GenerateWorld(GW_EMPTY, 512, 512, false);
	ShowSmallMap();
	robot.Click(WCL_SMALLMAP, 0, TOWN_NAMES);
}

} // namespace

TEST(SmallMap, TellsIndustriesApart)
{
	constexpr uint8_t TOWNS = 0x13;
	for (int climate = 0; climate < CLIMATE_END; climate++) {
		// The colour of towns is in the set from the start, so an industry that shares it fails
		// just like two industries that share one. The set is new for each climate, as industries
		// that never meet may look alike.
		std::set<uint8_t> colours = {TOWNS};
		for (IndustryType type = 0; type < NEW_INDUSTRYOFFSET; type++) {
			const IndustrySpec *spec = GetIndustrySpec(type);
			if (!HasBit(spec->climate_mask, climate)) continue;
			EXPECT_TRUE(colours.insert(spec->map_colour).second) << GetString(spec->name_text) << " in " << climate;
		}
	}
}

TRY_WINDOWS(SmallMap, {"SmallMapContours", Open<6>, WCL_SMALLMAP},
	{"SmallMapIndustries", Open<INDUSTRIES>, WCL_SMALLMAP}, {"SmallMapVegetation", Open<VEGETATION>, WCL_SMALLMAP},
	{"SmallMapOwners", Open<OWNERS>, WCL_SMALLMAP}, {"SmallMapMostIndustries", OpenWithMostIndustries, WCL_SMALLMAP});

TEST(SmallMap, StaysInViewWithLargeLetters)
{
	Robot::Play([](Robot &) {
		// Must be set before the window opens, since its size follows from the height of the
		// letters. The longest legend makes it the hardest case.
		_font_height[FS_NORMAL] = 20;
		OpenWithMostIndustries();
		const Window *w = FindWindowById(WCL_SMALLMAP, 0);
		EXPECT_GE(w->top, GetMainViewTop());
		EXPECT_LE(w->top + w->height, GetMainViewBottom());
	});
}

TEST(SmallMap, LeadsToWhatWasClicked)
{
	Robot::Play([](Robot &robot) {
		OpenEmptyWorld(robot);
		for (const int zoom : ZOOMS) {
			for (int i = 0; i < 20; i++) {
				const TileIndex middle = TileXY(250 + i % 5, 250 + i % 7);
				const int dx = (i % 2 == 0 ? 1 : -1) * (8 + i % 5); // beside the frame of the view
				// For i = 3 and zoom 2, middle is (253, 253) and dx is -11. The tile lies -11 * 2
				// + 1 = -21 along x and (15 - 9) * 2 = 12 along y, at (232, 265). Adding i % zoom
				// varies the place within a cell, and odd i go to the other side.
				const TileIndex tile = middle + TileDiffXY(dx * zoom + i % zoom, (i * 5 % 19 - 9) * zoom);
				MakeRailNormal(tile, OWNER_NONE, TRACK_BIT_X, RAILTYPE_RAIL);
				// Both the view and the small map start at middle, so only the click on the
				// railway can bring the view to the tile.
				ScrollMainWindowToTile(middle, true);
				robot.Click(WCL_SMALLMAP, 0, CENTRE);

				const auto at = FindRailway();
				ASSERT_TRUE(at) << zoom << ", " << i;
				robot.Click(*at);
				// A few pixels are allowed, because a cell stands for zoom * zoom tiles and the
				// click hits the first pixel found, not the tile's own middle.
				EXPECT_LE(GetDistance(tile, zoom), 3) << zoom << ", " << i;
				// Takes the railway away again, so that FindRailway has just one to find in the
				// next round.
				MakeClear(tile, CLEAR_GRASS, MAX_DENSITY);
			}
			robot.Click(WCL_SMALLMAP, 0, ZOOM_FARTHER);
		}
	});
}

TEST(SmallMap, ZoomsAroundItsMiddle)
{
	Robot::Play([](Robot &robot) {
		OpenEmptyWorld(robot);
		const Rect r = GetPicture();
		// Both edges are part of the picture, so 1 is added before halving: edges 10 and 19 give
		// 15.
		const Point middle = {(r.left + r.right + 1) / 2, (r.top + r.bottom + 1) / 2};
		for (int i = 0; i < 12; i++) {
			const TileIndex tile = TileXY(200 + 3 * i, 260 - 5 * i);
			if (i % 2 == 0) {
				MakeRailNormal(tile, OWNER_NONE, TRACK_BIT_X, RAILTYPE_RAIL);
			} else { // it shows what it carries
				MakeRailTunnel(tile, OWNER_NONE, DIAGDIR_NE, RAILTYPE_RAIL);
			}
			ScrollMainWindowToTile(tile, true);
			robot.Click(WCL_SMALLMAP, 0, CENTRE);
			// Five clicks each way, though only four steps lie between the five levels. The last
			// click in each direction thus comes at the end of the range, and must not shift the
			// map either.
			for (const int button : {ZOOM_FARTHER, ZOOM_NEARER}) {
				for (const int zoom : ZOOMS) {
					EXPECT_TRUE(IsRailway(middle.x, middle.y)) << i << ", " << zoom << ", " << button;
					robot.Click(WCL_SMALLMAP, 0, button);
				}
			}
			MakeClear(tile, CLEAR_GRASS, MAX_DENSITY);
		}
	});
}
