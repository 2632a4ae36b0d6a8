/**
 * The robot opens every window, pulls at it, rolls it up, turns it round for languages that are read from the right,
 * and closes it. With a folder in QUARVEX_PICTURES it keeps a picture of each step there, in both sizes of screen.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "gfx/gfx_func.h"
#include "gui/openers.h"
#include "gui/robot.h"
#include "text/test_language.h"

namespace {

class EveryWindow : public testing::TestWithParam<Opener> {
protected:
	Window *Find() const { return FindWindowById(this->GetParam().cls, this->GetParam().number); }

	/** The window is there, and nobody could complain of it. */
	void Look(Robot &robot, const char *when) const
	{
		MarkWholeScreenDirty();
		robot.Wait();
		Window *w = this->Find();
		ASSERT_NE(w, nullptr) << when;
		for (const std::string &fault : FindFaults(w)) ADD_FAILURE() << when << ": " << fault;
		if (const char *folder = std::getenv("QUARVEX_PICTURES")) {
			Robot::SavePicture(std::string(folder) + '/' + this->GetParam().name + ", " + when);
		}
	}

	/** The middle of a box in the title row or in a corner; nothing when the window has none. */
	std::optional<Point> FindBox(WidgetType type) const
	{
		const Window *w = this->Find();
		const NWidgetBase *box = w != nullptr ? w->nested_root->GetWidgetOfType(type) : nullptr;
		if (box == nullptr || box->current_width == 0) return std::nullopt;
		return Robot::MiddleOf(w, box);
	}

	void PullAndRollUp(Robot &robot) const
	{
		if (const auto grip = this->FindBox(WGT_RESIZE_BOX)) {
			robot.Drag(*grip, {grip->x + 55, grip->y + 45});
			this->Look(robot, "larger");
			if (const auto again = this->FindBox(WGT_RESIZE_BOX)) {
				const bool at_left = again->x < this->Find()->left + this->Find()->width / 2;
				robot.Drag(*again, {again->x + (at_left ? 300 : -300), again->y - 300});
			}
			this->Look(robot, "smallest");
		}
		if (const auto shade = this->FindBox(WGT_SHADE_BOX)) {
			robot.Click(*shade);
			EXPECT_TRUE(this->Find()->IsShaded());
			this->Look(robot, "rolled up");
			robot.Click(*shade);
			this->Look(robot, "rolled down again");
		}
	}
};

} // namespace

TEST_P(EveryWindow, IsWellMade)
{
	Robot::Play([this](Robot &robot) {
		const LanguageFolder languages;
		const auto count = [] {
			int windows = 0;
			for ([[maybe_unused]] const Window *w : WindowsFromBack()) windows++;
			return windows;
		};
		const int before = count();
		this->GetParam().open();
		this->Look(robot, "opened");
		this->PullAndRollUp(robot);

		languages.Speak("direction : right to left");
		ReInitAllWindows();
		this->Look(robot, "from the right");
		this->PullAndRollUp(robot);

		Window *below = this->Find()->parent; // a window that had to be there before
		if (const auto close = this->FindBox(WGT_CLOSE_BOX)) {
			robot.Click(*close);
		} else if (Window *w = this->Find()) {
			w->Close();
		}
		robot.Wait();
		EXPECT_EQ(this->Find(), nullptr);
		if (below != nullptr) below->Close();
		EXPECT_LE(count(), before) << "something stayed open";
	});
}

INSTANTIATE_TEST_SUITE_P(Game, EveryWindow, testing::ValuesIn(GetOpeners().begin(), GetOpeners().end()),
	[](const auto &info) { return std::string(info.param.name); });
