/**
 * The toolbar at every width: which buttons are shown, and that they fill the row.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "gui/every_window.h"
#include "gui/main/toolbar_gui.h"
#include "gui/main/toolbar_layout.h"
#include "gui/main/toolbar_widgets.h"
#include "settings/game_mode.h"
#include "support/robot.h"
#include "vehicle/engine.h"
#include "window/window_func.h"

namespace {

/** The numbers of what is shown, from left to right. */
std::vector<int> GetShown(const Window *w)
{
	std::vector<const NWidgetBase *> shown;
	for (const NWidgetBase *widget : w->nested_array) {
		// Widgets that the layout leaves out have a width of 0.
		if (widget->current_width != 0) shown.push_back(widget);
	}
	// The array follows the numbers of the widgets, not their places, so it is sorted by position
	// to give the order on the screen.
	std::sort(shown.begin(), shown.end(), [](const auto *a, const auto *b) { return a->pos_x < b->pos_x; });
	std::vector<int> numbers;
	for (const NWidgetBase *widget : shown) numbers.push_back(static_cast<const NWidgetCore *>(widget)->index);
	return numbers;
}

void SwitchHalves() { FindWindowById(WCL_MAIN_TOOLBAR, 0)->OnClick({}, WTB_SWITCH, 1); }

void OpenEditorToolbar()
{
	// The old windows go first, as the toolbar is found by class and number. The mode must be set
	// before AllocateToolbar, which makes the toolbar that belongs to it.
	HideVitalWindows();
	_game_mode = GM_EDITOR;
	AllocateToolbar();
}

} // namespace

TRY_WINDOWS(Toolbars, {"MainToolbar", [] {}, WCL_MAIN_TOOLBAR},
	{"MainToolbarLowerHalf", SwitchHalves, WCL_MAIN_TOOLBAR}, {"EditorToolbar", OpenEditorToolbar, WCL_MAIN_TOOLBAR},
	{"EditorToolbarLowerHalf",
		[] {
			OpenEditorToolbar();
			SwitchHalves();
		},
		WCL_MAIN_TOOLBAR});

TEST(Toolbar, ShowsAHalfWhereThereIsNoRoomForAll)
{
	Robot::Play([](Robot &) {
		// SwitchHalves changes this global, so it is set at the start and put back at the end.
		_toolbar_mode = TB_NORMAL;
		Window *w = FindWindowById(WCL_MAIN_TOOLBAR, 0);
		// Numbers start at 0, so as many buttons as the number of WTB_SWITCH means all before it.
		// The switch itself is hidden, as there is nothing to switch to.
		EXPECT_EQ(GetShown(w).size(), size_t{WTB_SWITCH}); // all that stand before it
		EXPECT_EQ(GetShown(w).back(), WTB_HELP);

		// ResizeWindow takes the change and not the new width, hence the subtraction.
		ResizeWindow(w, 320 - w->width, 0); // 15 buttons of 22
		// Pause, map and switch appear in both halves, at the same places in the row.
		const std::vector<int> upper = {WTB_PAUSE, WTB_FAST_FORWARD, WTB_MAP, WTB_TRAINS, WTB_ROAD_VEHICLES, WTB_SHIPS,
			WTB_AIRCRAFT, WTB_RAIL, WTB_ROAD, WTB_WATER, WTB_AIR, WTB_LANDSCAPING, WTB_ZOOM_IN, WTB_ZOOM_OUT,
			WTB_SWITCH};
		EXPECT_EQ(GetShown(w), upper);
		const Rect last = w->GetWidget<NWidgetBase>(WTB_SWITCH)->GetCurrentRect();
		// The right edge is inclusive, so a row that fills 320 pixels ends at 319.
		EXPECT_EQ(last.right, 319);
		for (const std::string &fault : FindFaults(w)) ADD_FAILURE() << fault;

		SwitchHalves();
		const std::vector<int> lower = {WTB_PAUSE, WTB_SETTINGS, WTB_MAP, WTB_SAVE, WTB_TOWNS, WTB_SUBSIDIES,
			WTB_STATIONS, WTB_FINANCES, WTB_COMPANIES, WTB_GRAPHS, WTB_INDUSTRIES, WTB_MUSIC, WTB_MESSAGES, WTB_HELP,
			WTB_SWITCH};
		EXPECT_EQ(GetShown(w), lower);
		EXPECT_TRUE(w->IsWidgetLowered(WTB_SWITCH));
		SwitchHalves();
		EXPECT_EQ(GetShown(w), upper);
		_toolbar_mode = TB_NORMAL;
	});
}

TEST(Toolbar, OffersAirportsWithTheFirstAircraft)
{
	Robot::Play([](Robot &robot) {
		for (Engine *e : Engine::Iterate()) {
			if (e->type != VEH_AIRCRAFT) continue;
			// Takes every aircraft from the market and from the companies, so that the airport
			// button has a reason to be disabled.
			e->flags &= ~ENGINE_AVAILABLE;
			e->available_to = 0;
		}
		const Window *w = FindWindowById(WCL_MAIN_TOOLBAR, 0);
		// The engines were changed behind the toolbar's back, so it must be told to draw itself
		// again.
		w->SetDirty();
		robot.Wait(2);
		EXPECT_TRUE(w->IsWidgetDisabled(WTB_AIR));
		// Makes aircraft available again. SetDirty isn't called this time, so the button must come
		// back without help from the test.
		EnginesMonthlyLoop();
		robot.Wait(2);
		EXPECT_FALSE(w->IsWidgetDisabled(WTB_AIR));
	});
}
