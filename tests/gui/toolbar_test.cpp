/**
 * The toolbar at every width: which buttons are shown, and that they fill the row.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "gui/every_window.h"
#include "gui/main/toolbar_gui.h"
#include "gui/main/toolbar_layout.h"
#include "gui/main/toolbar_menus.h"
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
		if (widget->current_width != 0) shown.push_back(widget);
	}
	std::sort(shown.begin(), shown.end(), [](const auto *a, const auto *b) { return a->pos_x < b->pos_x; });
	std::vector<int> numbers;
	for (const NWidgetBase *widget : shown) numbers.push_back(static_cast<const NWidgetCore *>(widget)->index);
	return numbers;
}

void ShowLowerHalf() { ToolbarSwitchClick(FindWindowById(WCL_MAIN_TOOLBAR, 0)); }

void OpenEditorToolbar()
{
	HideVitalWindows();
	_game_mode = GM_EDITOR;
	AllocateToolbar();
}

} // namespace

TRY_WINDOWS(Toolbars, {"MainToolbar", [] {}, WCL_MAIN_TOOLBAR},
	{"MainToolbarLowerHalf", ShowLowerHalf, WCL_MAIN_TOOLBAR}, {"EditorToolbar", OpenEditorToolbar, WCL_MAIN_TOOLBAR},
	{"EditorToolbarLowerHalf",
		[] {
			OpenEditorToolbar();
			ShowLowerHalf();
		},
		WCL_MAIN_TOOLBAR});

TEST(Toolbar, ShowsAHalfWhereThereIsNoRoomForAll)
{
	Robot::Play([](Robot &) {
		_toolbar_mode = TB_NORMAL;
		Window *w = FindWindowById(WCL_MAIN_TOOLBAR, 0);
		EXPECT_EQ(GetShown(w).size(), 27u);
		EXPECT_EQ(GetShown(w).back(), WTB_HELP);

		ResizeWindow(w, 320 - w->width, 0); // 15 buttons of 22
		const std::vector<int> upper = {0, 1, 4, 13, 14, 15, 16, 19, 20, 21, 22, 23, 17, 18, 27};
		EXPECT_EQ(GetShown(w), upper);
		const Rect last = w->GetWidget<NWidgetBase>(WTB_SWITCH)->GetCurrentRect();
		EXPECT_EQ(last.right, 319);
		for (const std::string &fault : FindFaults(w)) ADD_FAILURE() << fault;

		ToolbarSwitchClick(w);
		const std::vector<int> lower = {0, 2, 4, 3, 5, 6, 7, 8, 9, 10, 12, 24, 25, 26, 27};
		EXPECT_EQ(GetShown(w), lower);
		EXPECT_TRUE(w->IsWidgetLowered(WTB_SWITCH));
		ToolbarSwitchClick(w);
		EXPECT_EQ(GetShown(w), upper);
		_toolbar_mode = TB_NORMAL;
	});
}

TEST(Toolbar, OffersAirportsWithTheFirstAircraft)
{
	Robot::Play([](Robot &robot) {
		for (Engine *e : Engine::Iterate()) {
			if (e->type != VEH_AIRCRAFT) continue;
			e->flags &= ~ENGINE_AVAILABLE;
			e->available_to = 0;
		}
		const Window *w = FindWindowById(WCL_MAIN_TOOLBAR, 0);
		w->SetDirty();
		robot.Wait(2);
		EXPECT_TRUE(w->IsWidgetDisabled(WTB_AIR));
		EnginesMonthlyLoop();
		robot.Wait(2);
		EXPECT_FALSE(w->IsWidgetDisabled(WTB_AIR));
	});
}
