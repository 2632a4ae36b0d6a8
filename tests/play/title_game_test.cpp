/** The world behind the menu never stands still, however long nobody plays. */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <utility>

#include "company/company_base.h"
#include "gfx/gfx_func.h"
#include "gui/news/news_queue.h"
#include "network/tick.h"
#include "program/mode_switch.h"
#include "settings/game_mode.h"
#include "support/robot.h"
#include "support/temp_directory.h"
#include "support/title_game.h"
#include "vehicle/vehicle.h"
#include "viewport/viewport_type.h"
#include "window/window.h"

namespace {

/** Longer than any vehicle loads, and than aircraft wait for a runway. */
constexpr int LONGEST_STOP = 1'500;

/** How many vehicles of each type players see move. */
std::map<VehicleType, int> CountVehicles()
{
	std::map<VehicleType, int> count;
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->IsPrimaryVehicle()) count[v->type]++;
	}
	return count;
}

void ExpectAllToMove()
{
	std::map<VehicleID, std::pair<int, int>> places;
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->IsPrimaryVehicle()) places[v->index] = {v->x_pos, v->y_pos};
	}
	for (int i = 0; i < LONGEST_STOP && !places.empty(); i++) {
		StateGameLoop();
		std::erase_if(places, [](const auto &place) {
			const Vehicle *v = Vehicle::Get(place.first);
			return std::pair<int, int>(v->x_pos, v->y_pos) != place.second;
		});
	}
	for (const auto &[index, place] : places) ADD_FAILURE() << "vehicle " << index << " stands still";
}

TEST(TitleGame, NeverStandsStill)
{
	const char *wish = std::getenv("QUARVEX_TITLE_TICKS");
	const int ticks = wish != nullptr ? std::atoi(wish) : 5'000;
	Robot::Play(
		[ticks](Robot &robot) {
			ASSERT_EQ(_game_mode, GM_MENU);
			const std::map<VehicleType, int> at_start = CountVehicles();
			for (VehicleType type : {VEH_TRAIN, VEH_ROAD, VEH_SHIP, VEH_AIRCRAFT}) {
				EXPECT_GT(at_start.count(type), 0U) << "of type " << type;
			}
			robot.Wait(10);
			Robot::KeepPicture("title");
			for (int i = 0; i < ticks; i++) StateGameLoop();
			ExpectAllToMove();
			EXPECT_EQ(CountVehicles(), at_start);
			for (const Company *c : Company::Iterate()) {
				EXPECT_EQ(c->loan, 0);
				EXPECT_GT(c->money, 0);
			}
			EXPECT_TRUE(_news.empty());
			robot.Wait(10);
			Robot::KeepPicture("title-later");
		},
		{});
}

/** Where the middle of the view lies in the world, on a screen of this size. */
Point FindMiddleOfView(int width, int height)
{
	_screen.width = width;
	_screen.height = height;
	ScreenSizeChanged();
	LoadIntroGame();
	const WindowViewPort &vp = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
	return {vp.scroll_x + width / 2, vp.scroll_y + height / 2};
}

TEST(TitleGame, ShowsTheSameMiddleOnLargerScreens)
{
	Robot::Play(
		[](Robot &) {
			const DrawPixelInfo screen = _screen;
			const Point large = FindMiddleOfView(1280, 800);
			const Point small = FindMiddleOfView(screen.width, screen.height);
			EXPECT_EQ(large.x, small.x);
			EXPECT_EQ(large.y, small.y);
		},
		{});
}

/** The game's rules change, and the file with them. */
TEST(TitleGame, CanBeMadeAgain)
{
	const TempDirectory home;
	EXPECT_NO_THROW(WriteTitleGame(home.path + "title.sav"));
}

} // namespace
