/** The pictures of the ground, laid side by side on land with every slope beside every other one. */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <map>
#include <random>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "catalogue/sprites.h"
#include "gfx/base_media.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "grid/map.h"
#include "grid/slope_func.h"
#include "grid/tile_map.h"
#include "gui/main/main_gui.h"
#include "settings/game_settings.h"
#include "support/paths.h"
#include "support/robot.h"
#include "support/scenery.h"
#include "viewport/viewport_func.h"

namespace {

// Checks that the pictures of the ground fit together on sloping land and that a redrawn screen
// keeps no hole. MakeRuggedLand builds the map, PixelsOf draws one sprite off screen and lists the
// pixels it touches, and CountSeams lays those lists out tile by tile and counts the pixels that
// do not have exactly one owner. The first test repeats this with the sprites of four climates,
// which must be loaded before they are measured. The second one draws a saved game at one zoom
// level after another.
constexpr int SIZE = 64;

/** Random heights; neighbouring corners differ by a level at most. */
void MakeRuggedLand()
{
	AllocateMap(SIZE, SIZE);
	std::mt19937 random(1);
	std::array<std::array<int, SIZE>, SIZE> heights;
	for (auto &row : heights) {
		for (int &height : row) height = 3 + static_cast<int>(random() % 7);
	}
	// Each round carries a limit at least one tile further in all four directions. Heights run
	// from 3 to 9, so a low corner can only pull down corners less than 6 steps away, and 8 rounds
	// are enough. Opposite corners of a tile may still differ by 2, which makes the steep slopes.
	for (int round = 0; round < 8; round++) {
		for (int y = 0; y < SIZE; y++) {
			for (int x = 0; x < SIZE; x++) {
				if (x > 0) heights[y][x] = std::min(heights[y][x], heights[y][x - 1] + 1);
				if (y > 0) heights[y][x] = std::min(heights[y][x], heights[y - 1][x] + 1);
				if (x + 1 < SIZE) heights[y][x] = std::min(heights[y][x], heights[y][x + 1] + 1);
				if (y + 1 < SIZE) heights[y][x] = std::min(heights[y][x], heights[y + 1][x] + 1);
			}
		}
	}
	for (int y = 0; y < SIZE; y++) {
		for (int x = 0; x < SIZE; x++) SetTileHeight(TileXY(x, y), heights[y][x]);
	}
}

/** The pixels that a picture covers, counted from the place at which it is drawn. */
std::vector<Point> PixelsOf(SpriteID sprite)
{
	constexpr int WIDTH = 80, HEIGHT = 64, LEFT = 40, TOP = 24;
	constexpr uint32_t UNTOUCHED = 0x123456;
	std::vector<uint32_t> pixels(WIDTH * HEIGHT, UNTOUCHED);
	DrawPixelInfo area = {pixels.data(), 0, 0, WIDTH, HEIGHT, WIDTH, ZOOM_NORMAL};
	const DrawInto picture(area);
	// _screen stands for the small buffer during this one call and must be put back, or later
	// drawing would go to memory that is freed on return.
	const DrawPixelInfo screen = std::exchange(_screen, area);
	_screen_disable_anim = true;
	DrawSprite(sprite, 0, LEFT, TOP);
	_screen_disable_anim = false;
	_screen = screen;

	std::vector<Point> covered;
	for (int i = 0; i < WIDTH * HEIGHT; i++) {
		// Positions count from the drawing place: index 1960 is column 40 of row 24 and gives {0,
		// 0}. The list is in row order, so two equal shapes compare equal as vectors.
		if (pixels[i] != UNTOUCHED) covered.push_back({i % WIDTH - LEFT, i / WIDTH - TOP});
	}
	return covered;
}

/** How many pixels in the middle of the land belong to no tile, or to several. */
int CountSeams(SpriteID flat)
{
	constexpr int WIDTH = SIZE * 64, HEIGHT = SIZE * 32;
	std::vector<uint8_t> owners(WIDTH * HEIGHT);
	std::map<int, std::vector<Point>> shapes;
	// The last row and column have no further corners to make a slope with.
	for (int y = 0; y < SIZE - 1; y++) {
		for (int x = 0; x < SIZE - 1; x++) {
			unsigned z;
			const int shape = _tileh_to_sprite[GetTileSlope(TileXY(x, y), &z)];
			// Each shape is drawn once and then reused for all tiles that have it.
			if (!shapes.contains(shape)) shapes[shape] = PixelsOf(flat + shape);
			const Point at = RemapCoords(x * TILE_SIZE, y * TILE_SIZE, z);
			for (const Point &pixel : shapes[shape]) {
				const int column = WIDTH / 2 + at.x + pixel.x, row = at.y + pixel.y;
				if (column >= 0 && column < WIDTH && row >= 0 && row < HEIGHT) owners[row * WIDTH + column]++;
			}
		}
	}
	EXPECT_EQ(shapes.size(), 19u) << "the land lacks a slope";
	int seams = 0;
	// The land is a diamond on the screen, so the corners of the array stay bare; only the middle
	// third each way is counted.
	for (int row = HEIGHT / 3; row < HEIGHT * 2 / 3; row++) {
		for (int column = WIDTH / 3; column < WIDTH * 2 / 3; column++) seams += owners[row * WIDTH + column] != 1;
	}
	return seams;
}

} // namespace

TEST(Ground, MeetsItsNeighboursOnAllSlopes)
{
	static constexpr std::pair<SpriteID, unsigned> FLAT_PATCHES[] = {{SPR_MEADOW_PATCHES, 24}, {SPR_SNOW_PATCHES, 64},
		{SPR_SEA_PATCHES, 16}, {SPR_ROCKS_FLAT, 8}, {SPR_ROUGH_PATCH, 4}};
	Robot::Play([](Robot &) {
		MakeRuggedLand();
		for (const int climate : {0, 1, 2, 3}) {
			_settings_game.game_creation.landscape = climate;
			GfxLoadSprites();
			for (const SpriteID ground : {SPR_BARE_LAND, SPR_GRASS_THIRD, SPR_GRASS_TWO_THIRDS, SPR_GRASS_FULL,
					 SPR_ROUGH_LAND, SPR_ROCKS, SPR_SLOPE_PATCH})
				EXPECT_EQ(CountSeams(ground), 0) << "picture " << ground << ", climate " << climate;
			const std::vector<Point> flat = PixelsOf(SPR_GRASS_FULL);
			// These pictures lie on flat tiles only, so it is enough that they cover the same
			// pixels as flat grass, which has just passed the seam count.
			for (const auto &[first, count] : FLAT_PATCHES) {
				for (SpriteID patch = first; patch < first + count; patch++)
					EXPECT_TRUE(PixelsOf(patch) == flat) << "picture " << patch << ", climate " << climate;
			}
		}
	});
}

/* Foundations stand between flat ground and that of their neighbours. */
TEST(Ground, HasNoHolesFromAnyDistance)
{
	Robot::Play(
		[](Robot &robot) {
			Window *w = FindWindowById(WCL_MAIN_WINDOW, 0);
			for (int zoom = 0; zoom < ZOOM_END; zoom++) {
				ScrollMainWindowToTile(TileXY(128, 128), true);
				robot.Wait();
				UndrawMouseCursor();
				constexpr uint32_t UNTOUCHED = 0x123456;
				// The span covers the whole pitch while the redraw covers the width, so the count
				// can only be 0 if the two are equal.
				const std::span pixels(static_cast<uint32_t *>(_screen.dst), _screen.pitch * _screen.height);
				std::ranges::fill(pixels, UNTOUCHED);
				RedrawScreenRect(0, 0, _screen.width, _screen.height);
				EXPECT_EQ(std::ranges::count(pixels, UNTOUCHED), 0) << "level " << zoom;
				DoZoomInOutWindow(ZOOM_OUT, w);
			}
		},
		{"-g", SOURCE_DIR + std::string("/tests/play/full_game.sav")});
}
