/**
 * The windows of signs, and the toolbar for what the player looks through.
 */
#include <gtest/gtest.h>

#include "command/clicked.h"
#include "command/command_func.h"
#include "command/rename.h"
#include "company/sign.h"
#include "gfx/cursor.h"
#include "gui/building_site.h"
#include "gui/construction/terraform_gui.h"
#include "gui/every_window.h"
#include "gui/map/signs_gui.h"
#include "gui/map/transparency_gui.h"
#include "support/slow_network.h"
#include "viewport/transparency.h"
#include "window/querystring.h"
#include "window/window.h"

namespace {

// Numbers of the window's widgets: counting on from OK = 2, DELETE is 4 and NEXT is 6.
enum SignButton { OK = 2, CANCEL, DELETE, PREVIOUS, NEXT };

SignID PutUp(const char *name, unsigned x, unsigned y)
{
	EXPECT_TRUE(DoCommandP(TileXY(x, y), NewName{.name = name}, CMD_PLACE_SIGN).Succeeded());
	// The command leaves the id of its sign in this global, so it has to be read before another
	// sign is put up.
	return _new_sign_id;
}

void OpenListOfMany()
{
	// Signs 0, 3, 6 and so on to 18 get the long name, seven of the twenty, so that wide and
	// narrow rows are mixed.
	for (int i = 0; i < 20; i++) PutUp(i % 3 == 0 ? "This is the longest of all: WW" : "Short", 20 + i, 30);
	ShowSignList();
}

void OpenSign() { ShowRenameSignWindow(Sign::Get(PutUp("A place", 30, 30))); }

// The window must be open, as the pointer is dereferenced unchecked, and a window of another type
// makes the cast throw. The reference points into the window and dies with it.
const std::string &GetText()
{
	return dynamic_cast<QueryStringBaseWindow &>(*FindWindowById(WCL_QUERY_STRING, 0)).text_buffer.text;
}

} // namespace

TRY_WINDOWS(Signs, {"SignList", OpenListOfMany, WCL_SIGN_LIST}, {"EmptySignList", ShowSignList, WCL_SIGN_LIST},
	{"Sign", OpenSign, WCL_QUERY_STRING},
	{"Transparency",
		[] {
			// Three states at once: trees are locked but visible, houses are both transparent and
			// invisible, and the other kinds are untouched.
			_transparency_lock = 1 << TO_TREES;
			_transparency_opt = _invisibility_opt = 1 << TO_HOUSES;
			ShowTransparencyToolbar();
		},
		WCL_TRANSPARENCY_TOOLBAR});

TEST(SignList, LeadsToSignsThatAreStillThere)
{
	PlayOnBuildingSite([](Robot &robot) {
		PutUp("far", 50, 50);
		ShowSignList();
		// Finds the window anew for each click, and aims at the first row, 5 pixels below the top
		// of the list.
		const auto click_first = [&robot] {
			constexpr int LIST = 1;
			const Window *w = FindWindowById(WCL_SIGN_LIST, 0);
			const Rect list = w->GetWidget<NWidgetBase>(LIST)->GetCurrentRect();
			robot.Click({w->left + list.left + 30, w->top + list.top + 5});
		};
		const WindowViewPort &view = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
		// The target of the scrolling is compared, not the present position, so the test needn't
		// wait until the view arrives.
		const int before = view.dest_scroll_y;
		click_first();
		EXPECT_GT(view.dest_scroll_y, before);
		// Destroyed directly and not by a command, which leaves the row in the list. The click
		// after it has no expectation of its own: it must merely do no harm with an id that no
		// longer exists.
		Sign::Get(_new_sign_id)->Destroy(); // the list hasn't heard of it
		click_first();
	});
}

TEST(SignWindow, GoesThroughTheSignsByName)
{
	PlayOnBuildingSite([](Robot &robot) {
		// The signs are put up in the order omega, Alpha, beta, so going through them by id would
		// give another order than by name.
		const SignID last = PutUp("omega", 10, 10);
		const SignID first = PutUp("Alpha", 20, 20);
		PutUp("beta", 30, 30);
		const auto click = [&](int button) { robot.Click(WCL_QUERY_STRING, 0, button); };

		HandleClickOnSign(Sign::Get(first));
		EXPECT_EQ(GetText(), "Alpha");
		// Starting from Alpha, the third step wraps from the last name to the first, and PREVIOUS
		// then wraps back to omega.
		for (const char *name : {"beta", "omega", "Alpha"}) {
			click(NEXT);
			EXPECT_EQ(GetText(), name);
		}
		click(PREVIOUS);
		EXPECT_EQ(GetText(), "omega");
		// The letter is added to the text of the sign that was reached by the buttons. OK must
		// therefore rename omega, not Alpha, for which the window was opened.
		robot.Type("!");
		click(OK);
		EXPECT_EQ(Sign::Get(last)->name, "omega!");
		EXPECT_EQ(FindWindowById(WCL_QUERY_STRING, 0), nullptr);

		HandleClickOnSign(Sign::Get(first));
		click(DELETE);
		EXPECT_FALSE(Sign::IsValidID(first));
		EXPECT_EQ(FindWindowById(WCL_QUERY_STRING, 0), nullptr) << "the window outlives its sign";
		// With Ctrl held, the click on a sign deletes it at once instead of opening the window.
		_ctrl_pressed = true;
		HandleClickOnSign(Sign::Get(last));
		EXPECT_FALSE(Sign::IsValidID(last));
	});
}

TEST(SignTool, LeavesToolsThatWereTakenSince)
{
	constexpr int DEMOLISH = 3;
	constexpr int PLACE_SIGN = 6;
	PlayOnBuildingSite([](Robot &robot) {
		const Window *toolbar = ShowTerraformToolbar();
		const auto click = [&](int button) { robot.Click(WCL_SCEN_LAND_GEN, 0, button); };
		// Lives until the end of the lambda. Each wait of 20 below is longer than the 10 given
		// here, so the sign's command has been carried out by then.
		const SlowNetwork network(10);
		click(PLACE_SIGN);
		robot.Click(Spot{30, 30}.OnScreen());
		// Another tool is taken while the sign is still on its way. The sign's window must open
		// all the same, but the finished command must not put down the new tool.
		click(DEMOLISH);
		robot.Wait(20);
		EXPECT_NE(FindWindowById(WCL_QUERY_STRING, 0), nullptr) << "there is no sign";
		EXPECT_TRUE(toolbar->IsWidgetLowered(DEMOLISH));

		// The opposite case: nothing else was taken meanwhile, so the sign tool itself is put
		// down.
		click(PLACE_SIGN);
		robot.Click(Spot{30, 30}.OnScreen());
		robot.Wait(20);
		EXPECT_FALSE(toolbar->IsWidgetLowered(PLACE_SIGN));
	});
}

TEST(Transparency, IsChosenPerKindAndLocked)
{
	PlayOnBuildingSite([](Robot &robot) {
		// The masks are compared as a whole at the end, so bits left from before would spoil them.
		_transparency_opt = _transparency_lock = _invisibility_opt = 0;
		ShowTransparencyToolbar();
		const auto click = [&](int kind) { robot.Click(WCL_TRANSPARENCY_TOOLBAR, 0, kind); };
		// Clicks in the column of a kind's button, but 6 pixels above the window's lower edge,
		// where invisibility is switched.
		const auto click_below = [&](int kind) {
			const Window *w = FindWindowById(WCL_TRANSPARENCY_TOOLBAR, 0);
			Point pt = Robot::MiddleOf(w, w->GetWidget<NWidgetBase>(kind));
			pt.y = w->top + w->height - 6;
			robot.Click(pt);
		};
		click(TO_BRIDGES);
		click_below(TO_BRIDGES);
		// Trees get only the lower click, so they end up in _invisibility_opt without appearing in
		// _transparency_opt.
		click_below(TO_TREES);
		click_below(TO_LOADING); // is never hidden
		_ctrl_pressed = true;
		// With Ctrl the click sets the lock alone, which is why loading is missing from
		// _transparency_opt below.
		click(TO_LOADING);
		EXPECT_EQ(_transparency_opt, 1u << TO_BRIDGES);
		EXPECT_EQ(_invisibility_opt, 1u << TO_BRIDGES | 1u << TO_TREES);
		EXPECT_EQ(_transparency_lock, 1u << TO_LOADING);
	});
}
