/**
 * News run through the status bar once, and not while the game stands still.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include <vector>

#include "catalogue/texts/common.h"
#include "command/pause.h"
#include "gui/every_window.h"
#include "gui/main/statusbar_gui.h"
#include "gui/news/news_func.h"
#include "saveload/saveload_func.h"
#include "support/robot.h"
#include "video/video_driver.h"

TRY_WINDOWS(StatusBar, {"StatusBar", [] {}, WCL_STATUS_BAR});

TEST(StatusBar, NewsRunThroughOnce)
{
	Robot::Play([](Robot &robot) {
		// The text moves 2 pixels a tick, so 360 pixels take 180 ticks. It has to cross the panel
		// and then leave it as well, and so it is still there after the first wait.
		constexpr int PANEL_TICKS = 180; // its 360 pixels
		NewsItem item{.string = TXT_COMMON_RAW_TEXT};
		item.params[0] = StringParameter("A new mine\nnear the river");
		// Points to a local variable, so it must be set back to nullptr before the lambda ends.
		_statusbar_news_item = &item;

		InvalidateWindowData(WCL_STATUS_BAR, 0, SBI_SHOW_TICKER);
		robot.Wait(PANEL_TICKS);
		EXPECT_TRUE(IsNewsTickerShown());
		_pause_mode = PM_PAUSED_NORMAL;
		// 360 ticks are enough for the whole run, as the last wait shows. The text can still be
		// here after this one only because it stood still during the pause.
		robot.Wait(PANEL_TICKS);
		EXPECT_TRUE(IsNewsTickerShown());
		_pause_mode = PM_UNPAUSED;
		robot.Wait(PANEL_TICKS);
		EXPECT_FALSE(IsNewsTickerShown());
		_statusbar_news_item = nullptr;
	});
}

/** Nothing is drawn while somebody waits for the file, so the display must tell it before. */
TEST(StatusBar, TellsThatTheGameIsSaved)
{
	Robot::Play([](Robot &robot) {
		const auto get_display = [] {
			constexpr int ROWS = 6;
			const SDL_Surface *display = SDL_GetVideoSurface();
			// Points just past the last row, and the copy starts 6 rows before it, where the
			// status bar is. A copy is needed because the surface changes with the next drawing.
			const auto *end = static_cast<const uint8_t *>(display->pixels) + display->h * display->pitch;
			return std::vector<uint8_t>(end - ROWS * display->pitch, end);
		};
		const auto refresh = [&] {
			robot.Wait();
			VideoDriver::Current()->ShowScreen();
			return get_display();
		};
		const std::vector<uint8_t> before = refresh();
		ASSERT_EQ(SaveOrLoad("status.sav", SL_SAVE, SAVE_DIR), SL_OK);
		// Reads the display without refreshing it, so the message counts only if saving itself has
		// brought it to the screen. The refresh after it must show the bar as it was.
		EXPECT_NE(get_display(), before);
		EXPECT_EQ(refresh(), before);
	});
}
