/**
 * The robot opens every window, pulls at it, rolls it up, turns it round for languages that are read from the right,
 * and closes it. With a folder in QUARVEX_PICTURES it keeps a picture of each step there, in both sizes of screen.
 */
#include <gtest/gtest.h>

#include "catalogue/texts/common.h"
#include "catalogue/texts/genworld.h"
#include "catalogue/texts/newgrf.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/construction/terraform_gui.h"
#include "gui/every_window.h"
#include "gui/main/about_gui.h"
#include "gui/main/land_info.h"
#include "gui/main/main_gui.h"
#include "gui/main/toolbar_widgets.h"
#include "gui/map/viewport_gui.h"
#include "settings/client_settings.h"
#include "support/robot.h"
#include "support/test_language.h"
#include "text/strings_func.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/dropdown.h"
#include "window/query.h"
#include "window/querystring.h"
#include "window/tooltip.h"

namespace {

/** How many pixels change when a window is drawn in strips, as happens where others lay over it. */
size_t CountPixelsLostInStrips(const Window *w)
{
	const auto draw = [w](int width, int height) {
		for (int y = 0; y < w->height; y += height) {
			for (int x = 0; x < w->width; x += width) {
				const int left = w->left + x;
				const int top = w->top + y;
				RedrawScreenRect(left, top, left + width, top + height);
			}
		}
		const auto *pixels = static_cast<const uint32_t *>(_screen.dst);
		return std::vector(pixels, pixels + _screen.pitch * _screen.height);
	};
	const std::vector<uint32_t> whole = draw(w->width, w->height);
	size_t lost = 0;
	for (const Point strip : {Point{w->width, 1}, Point{1, w->height}}) {
		const std::vector<uint32_t> parts = draw(strip.x, strip.y);
		for (size_t i = 0; i < whole.size(); i++) lost += whole[i] != parts[i];
	}
	return lost;
}

/** One window at the robot's hands. */
struct Trial {
	Opener opener;

	Window *Find() const { return FindWindowById(this->opener.cls, this->opener.number); }

	/** The window is there, and nobody could complain of it. */
	void Look(Robot &robot, const char *when) const
	{
		MarkWholeScreenDirty();
		robot.Wait();
		Window *w = this->Find();
		ASSERT_NE(w, nullptr) << when;
		for (const std::string &fault : FindFaults(w)) ADD_FAILURE() << when << ": " << fault;
		Robot::KeepPicture(std::string(this->opener.name) + ", " + when);
		EXPECT_EQ(CountPixelsLostInStrips(w), 0u) << when;
		for (int i = 0; i < static_cast<int>(w->nested_array.size()); i++) { // the pointer may rest anywhere
			const auto *nw = w->GetWidget<NWidgetBase>(i);
			if (nw != nullptr) w->GetCutTextAt(i, {static_cast<int>(nw->pos_x) + 5, static_cast<int>(nw->pos_y) + 5});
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
			const int beside_edge = _screen.width - 10; // a grip can't be pulled further
			robot.Drag(*grip, {std::min(grip->x + 55, beside_edge), grip->y + 45});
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

void OpenDropdown()
{
	static constexpr StringID items[] = {
		TXT_GENWORLD_VARIETY_NONE, TXT_GENWORLD_VARIETY_LOW, TXT_GENWORLD_VARIETY_VERY_HIGH, INVALID_STRING_ID};
	Window *toolbar = FindWindowById(WCL_MAIN_TOOLBAR, 0);
	ShowDropDownMenu(toolbar, items, 1, WTB_HELP, 0b001, 0, 100);
}

void OpenTooltip()
{
	_right_button_down = true; // as long as it is held
	GuiShowTooltips(TXT_GENWORLD_TIP_SEED);
}

void OpenTextQuery()
{
	ShowQueryString(TXT_COMMON_EMPTY, TXT_COMMON_FILTER_CAPTION, 20, 0, nullptr, CS_ALPHANUMERAL, QUERY_SHOW_DEFAULT);
}

void OpenKeyboard()
{
	OpenTextQuery();
	static_cast<QueryStringBaseWindow *>(FindWindowById(WCL_QUERY_STRING, 0))->OnOpenOSKWindow(1);
}

void OpenLandInfo()
{
	PlaceLandBlockInfo();
	_place_proc(TileXY(32, 32));
	ResetObjectToPlace();
}

} // namespace

TEST(MainView, IsScrolledAtItsEdges)
{
	Robot::Play([](Robot &robot) {
		_settings_client.gui.autoscroll = true;
		const WindowViewPort &view = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
		const auto scroll_at = [&](Point edge) {
			ScrollMainWindowToTile(TileXY(32, 32), true);
			const Point before = {view.scroll_x, view.scroll_y};
			robot.MoveTo(edge);
			robot.Wait(3);
			return Point{view.scroll_x - before.x, view.scroll_y - before.y};
		};
		EXPECT_LT(scroll_at({300, GetMainViewTop()}).y, 0) << "beside the toolbar";
		EXPECT_GT(scroll_at({300, GetMainViewBottom() - 1}).y, 0);
		EXPECT_LT(scroll_at({0, 240}).x, 0);
		EXPECT_GT(scroll_at({640, 240}).x, 0);
		EXPECT_EQ(scroll_at({320, 240}), Point());
	});
}

TEST(MainView, IsScrolledByTheWheel)
{
	Robot::Play([](Robot &robot) {
		constexpr uint8_t SCROLLS = 1;
		_settings_client.gui.scrollwheel_scrolling = SCROLLS;
		ScrollMainWindowToTile(TileXY(32, 32), true);
		robot.MoveTo({320, 240});
		robot.Wait(2);
		const WindowViewPort &view = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
		const int before = view.scroll_y;
		_cursor.wheel = 1;
		_cursor.wheel_v = 40;
		robot.Wait(5);
		EXPECT_EQ(view.scroll_y, before + 40);
		EXPECT_EQ(_cursor.wheel_v, 0);
	});
}

TEST_P(EveryWindow, IsWellMade)
{
	Robot::Play([trial = Trial{this->GetParam()}](Robot &robot) {
		const LanguageFolder languages;
		const auto count = [] {
			int windows = 0;
			for ([[maybe_unused]] const Window *w : WindowsFromBack()) windows++;
			return windows;
		};
		const int before = count();
		_decode_parameters.fill(StringParameter(std::string(100, 'W'))); // left over from other texts
		trial.opener.open();
		trial.Look(robot, "opened");
		trial.PullAndRollUp(robot);

		languages.Speak("direction : right to left");
		ReInitAllWindows();
		trial.Look(robot, "from the right");
		trial.PullAndRollUp(robot);

		Window *below = trial.Find()->parent; // a window that had to be there before
		if (const auto close = trial.FindBox(WGT_CLOSE_BOX)) {
			robot.Click(*close);
		} else if (Window *w = trial.Find()) {
			w->Close();
		}
		robot.Wait();
		EXPECT_EQ(trial.Find(), nullptr);
		if (below != nullptr) below->Close();
		EXPECT_LE(count(), before) << "something stayed open";
	});
}

/* Those of the window system, and those that have no tests of their own. */
TRY_WINDOWS(Game, {"Dropdown", OpenDropdown, WCL_DROPDOWN_MENU}, {"Tooltip", OpenTooltip, WCL_TOOLTIPS},
	{"TextQuery", OpenTextQuery, WCL_QUERY_STRING}, {"Keyboard", OpenKeyboard, WCL_OSK},
	{"Query", [] { ShowQuery(TXT_NEWGRF_UNPAUSE_CAPTION, TXT_NEWGRF_UNPAUSE_QUESTION, nullptr, nullptr); },
		WCL_CONFIRM_QUERY},
	{"ExtraView", [] { ShowExtraViewPortWindow(); }, WCL_EXTRA_VIEWPORT},
	{"IntroMenu", ShowSelectGameWindow, WCL_SELECT_GAME}, {"About", ShowAboutWindow, WCL_OPTIONS_DIALOG},
	{"LandInfo", OpenLandInfo, WCL_LAND_INFO}, {"Landscaping", [] { ShowTerraformToolbar(); }, WCL_SCEN_LAND_GEN});
