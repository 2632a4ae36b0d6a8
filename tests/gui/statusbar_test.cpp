/**
 * News run through the status bar once, and not while the game stands still.
 */
#include <gtest/gtest.h>

#include "catalogue/texts.h"
#include "command/pause.h"
#include "gui/every_window.h"
#include "gui/main/statusbar_gui.h"
#include "gui/news/news_func.h"
#include "support/robot.h"

TRY_WINDOWS(StatusBar, {"StatusBar", [] {}, WCL_STATUS_BAR});

TEST(StatusBar, NewsRunThroughOnce)
{
	Robot::Play([](Robot &robot) {
		constexpr int PANEL_TICKS = 180; // its 360 pixels
		NewsItem item{.string = TXT_COMMON_RAW_TEXT};
		item.params[0] = StringParameter("A new mine\nnear the river");
		_statusbar_news_item = &item;

		InvalidateWindowData(WCL_STATUS_BAR, 0, SBI_SHOW_TICKER);
		robot.Wait(PANEL_TICKS);
		EXPECT_TRUE(IsNewsTickerShown());
		_pause_mode = PM_PAUSED_NORMAL;
		robot.Wait(PANEL_TICKS);
		EXPECT_TRUE(IsNewsTickerShown());
		_pause_mode = PM_UNPAUSED;
		robot.Wait(PANEL_TICKS);
		EXPECT_FALSE(IsNewsTickerShown());
		_statusbar_news_item = nullptr;
	});
}
