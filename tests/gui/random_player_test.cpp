/**
 * A player who doesn't know what he does: he clicks, drags and types anywhere, from the menu on. Whatever he begins and
 * breaks off, the game goes on. QUARVEX_SEED makes him do other things.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "settings/game_settings.h"
#include "support/paths.h"
#include "support/robot.h"
#include "video/frame.h"

namespace {

class RandomPlayer {
public:
	RandomPlayer(Robot &robot, unsigned seed) : robot(robot), random(seed) {}

	void DoSomething()
	{
		_ctrl_pressed = this->OneIn(6);
		_shift_pressed = this->OneIn(10);
		_right_button_down = _right_button_clicked = this->OneIn(15);
		_cursor.wheel = this->OneIn(15) ? this->Below(3) - 1 : 0;
		switch (this->Below(7)) {
			case 0:
			case 1:
			case 2: this->robot.Click(this->ChoosePlace()); break;
			case 3: this->robot.Drag(this->ChoosePlace(), this->AnyPoint()); break;
			case 4: this->robot.Wait(this->Below(30)); break;
			case 5: this->robot.Key(this->ChooseKey()); break;
			default: this->robot.Type(this->OneIn(2) ? "1; 'a" : "help %"); break;
		}
	}

private:
	int Below(int limit) { return static_cast<int>(this->random() % limit); }
	bool OneIn(int times) { return this->Below(times) == 0; }
	Point AnyPoint() { return {this->Below(_screen.width), this->Below(_screen.height)}; }

	/** A widget, or any place; often one at the top, where menus are. */
	Point ChoosePlace()
	{
		if (this->OneIn(3)) return {this->Below(_screen.width), this->Below(100)};
		std::vector<const Window *> windows;
		for (const Window *w : WindowsFromBack()) windows.push_back(w);
		const Window *w = windows[this->Below(static_cast<int>(windows.size()))];
		if (w->nested_array.empty() || this->OneIn(2)) return this->AnyPoint();
		const NWidgetBase *widget = w->nested_array[this->Below(static_cast<int>(w->nested_array.size()))];
		return widget != nullptr ? Robot::MiddleOf(w, widget) : this->AnyPoint();
	}

	uint16_t ChooseKey()
	{
		constexpr uint16_t MODIFIERS[] = {0, 0, 0, WKC_SHIFT, WKC_CTRL};
		constexpr int KEYS = 160;
		return static_cast<uint16_t>(this->Below(KEYS)) | MODIFIERS[this->Below(std::size(MODIFIERS))];
	}

	Robot &robot;
	std::mt19937 random;
};

/** Plays from what the program's options begin, in a process of his own, because he changes every setting he finds. */
void Play(const std::vector<std::string> &options, int steps)
{
	const char *wish = std::getenv("QUARVEX_SEED");
	const unsigned seed = wish != nullptr ? std::atoi(wish) : 1;
	const auto play = [seed, steps](Robot &robot) {
		RandomPlayer player(robot, seed);
		for (int i = 0; i < steps; i++) {
			uint8_t &width = _settings_newgame.game_creation.map_x;
			uint8_t &height = _settings_newgame.game_creation.map_y;
			width = std::min<uint8_t>(width, 7); // large maps only take time
			height = std::min<uint8_t>(height, 7);
			player.DoSomething();
			_exit_game = false; // he may have found how to leave it
		}
	};
	const auto play_and_exit = [&play, &options] {
		Robot::Play(play, options);
		std::exit(testing::Test::HasFailure() ? 1 : 0);
	};
	EXPECT_EXIT(play_and_exit(), testing::ExitedWithCode(0), "");
}

} // namespace

TEST(RandomPlayer, FindsNothingThatEndsTheGame) { Play({}, 4000); }
TEST(RandomPlayer, FindsNothingThatEndsAFullGame)
{
	Play({"-g", SOURCE_DIR + std::string("/tests/play/full_game.sav")}, 1000);
}
