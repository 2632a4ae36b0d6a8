/**
 * Only what changes is drawn again, and what scrolls is moved; players must not see the difference.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include <cstring>
#include <vector>

#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/main/main_gui.h"
#include "industry/industry.h"
#include "industry/industry_func.h"
#include "map/tree.h"
#include "settings/misc_settings.h"
#include "support/paths.h"
#include "support/robot.h"
#include "town/town.h"
#include "video/video_driver.h"
#include "viewport/viewport_func.h"
#include "window/screen.h"

namespace {

std::vector<uint32_t> GetDisplay()
{
	VideoDriver::Current()->ShowScreen();
	const SDL_Surface *display = SDL_GetVideoSurface();
	std::vector<uint32_t> pixels;
	for (int y = 0; y < display->h; y++) {
		const uint8_t *row = static_cast<const uint8_t *>(display->pixels) + y * display->pitch;
		pixels.insert(pixels.end(), reinterpret_cast<const uint32_t *>(row),
			reinterpret_cast<const uint32_t *>(row) + display->w);
	}
	return pixels;
}

/** How many pixels of the display look otherwise when everything is drawn anew. */
size_t CountStalePixels()
{
	const std::vector<uint32_t> shown = GetDisplay();
	MarkWholeScreenDirty();
	UpdateWindows();
	const std::vector<uint32_t> anew = GetDisplay();
	size_t stale = 0;
	for (size_t i = 0; i < shown.size(); i++) stale += shown[i] != anew[i];
	return stale;
}

} // namespace

TEST(View, ShowsNothingThatIsGone)
{
	Robot::Play(
		[](Robot &robot) {
			_display_opt &= ~(1 << DO_FULL_ANIMATION); // the sea moves only when it is its turn
			Window *main_window = FindWindowById(WCL_MAIN_WINDOW, 0);
			for (int zoom = 0; zoom < ZOOM_OUT_4X; zoom++) {
				ScrollMainWindowToTile(Town::Get(0)->centre_tile, true);
				robot.Wait();
				CountStalePixels();
				for (int frame = 0; frame < 60; frame++) {
					if (frame > 30) _dirkeys = 1 << frame % 4;
					robot.Wait();
					EXPECT_EQ(CountStalePixels(), 0U) << "zoom " << zoom << ", frame " << frame;
				}
				_dirkeys = 0;
				DoZoomInOutWindow(ZOOM_OUT, main_window);
			}
		},
		{"-g", SOURCE_DIR + std::string("/assets/title_game.sav")});
}

/* Water in a field stays as it is, but the land beside it gets its fence. */
TEST(View, ShowsNewFieldsWithAllTheirFences)
{
	Robot::Play([](Robot &robot) {
		_display_opt &= ~(1 << DO_FULL_ANIMATION);
		for (const Industry *farm : Industry::Iterate()) {
			ScrollMainWindowToTile(farm->location.tile, true);
			robot.Wait(2);
			CountStalePixels();
			for (int field = 0; field < 5; field++) PlantRandomFarmField(farm);
			UpdateWindows();
			EXPECT_EQ(CountStalePixels(), 0U) << "around industry " << farm->index;
		}
	});
}

TEST(View, ShowsTreesThatComeUp)
{
	Robot::Play([](Robot &robot) {
		_display_opt &= ~(1 << DO_FULL_ANIMATION);
		robot.Wait(2);
		CountStalePixels();
		constexpr int TICKS_PER_TREE = 256;
		for (int i = 0; i < 2000 * TICKS_PER_TREE; i++) OnTick_Trees();
		UpdateWindows();
		EXPECT_EQ(CountStalePixels(), 0U);
	});
}
