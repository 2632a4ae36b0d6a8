/**
 * Windows lie over each other, open where there is room, and close in order.
 */
#include "support/test_window.h"

#include "gfx/fontcache.h"
#include "settings/client_settings.h"
#include "text/language.h"

using namespace widgets;
using Heard = std::vector<std::string>;

namespace {

enum { W_BUTTON, W_STAYING, W_DISABLED, W_TEXT };

// Only W_STAYING can grow in height, in steps of 10, while everything grows in width by single
// pixels. The pulling and rolling up below rely on these steps.
constexpr Widgets _widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{MinSize{40, 14}}, ShadeBox{}, StickyBox{}},
	Panel{
		MinSize{100, 0},
		PushPanel{W_BUTTON, MinSize{100, 20}, Resize{1, 0}, Fill{1, 0}},
		TextButton{W_STAYING, MinSize{100, 20}, Resize{1, 10}, Fill{1, 0}},
		PushPanel{W_DISABLED, MinSize{100, 20}, Resize{1, 0}, Fill{1, 0}},
	},
	Row{PushPanel{Resize{1, 0}, Fill{1, 0}}, ResizeBox{}},
};

constexpr WindowDesc Desc(WindowClass cls, WindowDescFlags flags = WDFL_NONE, WindowPosition pos = WPOS_AUTO)
{
	return {.default_pos = pos, .cls = cls, .flags = flags, .nwid_parts = _widgets};
}

constexpr WindowDesc ORDINARY = Desc(WCL_TOWN_VIEW, WDFL_AUTO_RAISE);

HearingWindow *Open(int number, const WindowDesc &desc = ORDINARY, Window *parent = nullptr)
{
	return OpenWindow<HearingWindow>(desc, number, parent);
}

/** Classes and numbers from the front to the back. */
std::vector<int> Order()
{
	std::vector<int> order;
	// Only the numbers are kept, so windows that a test wants to tell apart need different ones.
	for (const Window *w : WindowsFromFront()) order.push_back(w->window_number);
	return order;
}

Point CornerOf(const Window *w) { return {w->left, w->top}; }

} // namespace

TEST_F(WindowTest, OpenBelowWhatIsAlwaysOnTop)
{
	Open(1);
	OpenWindow<HearingWindow>(Desc(WCL_MAIN_TOOLBAR));
	Open(2);
	OpenWindow<HearingWindow>(Desc(WCL_CHAT), 9);
	Window *w3 = Open(3);
	// The chat and the toolbar stay in front of ordinary windows, even of those opened after them.
	EXPECT_EQ(Order(), (std::vector{9, 0, 3, 2, 1}));
	EXPECT_GT(GetWindowHeight(WCL_CHAT), 0) << "whatever its number";

	BringWindowToFront(w3);
	EXPECT_EQ(Order(), (std::vector{9, 0, 3, 2, 1}));
	EXPECT_NE(BringWindowToFrontById(WCL_TOWN_VIEW, 1), nullptr);
	EXPECT_EQ(Order(), (std::vector{9, 0, 1, 3, 2}));
	// Window 2 is already open, so none is made and nullptr comes back, but the old one is raised.
	EXPECT_EQ(AllocateWindowDescFront<HearingWindow>(ORDINARY, 2), nullptr);
	EXPECT_EQ(Order(), (std::vector{9, 0, 2, 1, 3}));

	DeleteWindowByClass(WCL_CHAT); // in the same frame
	// No frame has passed since the chat was closed, so finding the place for a new window must
	// cope with one that has just gone.
	Open(4);
	EXPECT_EQ(Order(), (std::vector{0, 4, 2, 1, 3}));
	BringWindowToFrontById(WCL_TOWN_VIEW, 1);
	EXPECT_EQ(Order(), (std::vector{0, 1, 4, 2, 3}));
}

TEST_F(WindowTest, OpenBesideEachOther)
{
	const Window *first = Open(1);
	EXPECT_EQ(CornerOf(first), (Point{0, 24}));
	const Window *second = Open(2);
	// The top left corner is taken, so the next place is to the right of the first window with 2
	// pixels between them.
	EXPECT_EQ(CornerOf(second), (Point{first->width + 2, 24}));

	WindowDesc child = Desc(WCL_TOWN_AUTHORITY);
	child.parent_cls = WCL_TOWN_VIEW;
	// A window with parent_cls looks for one of that class with its own number, here 2, and opens
	// 10 pixels right of and below its corner.
	const Window *beside = OpenWindow<HearingWindow>(child, 2);
	EXPECT_EQ(CornerOf(beside), (Point{second->left + 10, second->top + 10}));

	// Ten pixels below 400, a window 100 high would end at 510, beyond the screen's 480.
	MoveWindow(Open(3), 200, 400);
	WindowDesc high = child;
	high.default_height = 100;
	const Window *above_edge = OpenWindow<HearingWindow>(high, 3);
	EXPECT_LE(above_edge->top + above_edge->height, 480) << "there is room above";

	const Window *centred = OpenWindow<HearingWindow>(Desc(WCL_CHEATS, WDFL_NONE, WPOS_CENTER));
	EXPECT_EQ(centred->left, (640 - centred->width) / 2);
	RelocateAllWindows(800, 600);
	EXPECT_EQ(centred->left, (800 - centred->width) / 2);

	ResetWindowSystem();
	// Two windows of this size can't stand side by side on 640 by 480, so each opens a little
	// further right and down. The numbers in the loop serve both as window numbers and as the
	// expected shifts.
	WindowDesc large = ORDINARY;
	large.default_width = 600;
	large.default_height = 420;
	for (const int place : {0, 4, 10}) {
		const Window *w = Open(place, large);
		EXPECT_EQ(CornerOf(w), (Point{place, 24 + place})) << "none hides another";
	}
}

/** That is where a vehicle with new orders is started. */
TEST_F(WindowTest, LeaveTheLastRowBelowThemFree)
{
	WindowDesc vehicle = Desc(WCL_VEHICLE_VIEW);
	vehicle.default_height = 116;
	WindowDesc orders = Desc(WCL_VEHICLE_ORDERS);
	orders.parent_cls = WCL_VEHICLE_VIEW;
	// Near the top, in the middle and near the bottom, where 350 + 116 leaves only 14 pixels
	// below. The height also serves as the number that joins the orders to their vehicle.
	for (const int top : {24, 150, 350}) {
		Window *view = Open(top, vehicle);
		MoveWindow(view, 100, top);
		const Window *w = Open(top, orders);
		// The lowest 12 pixels of the vehicle's window have to stay visible.
		EXPECT_LE(w->top + w->height, view->top + view->height - 12) << top;
		EXPECT_GE(w->top, view->top - 10) << "it hides no more of the map than it must";
	}
}

TEST_F(WindowTest, ChildrenCloseFirstAndAClosedWindowIsNeverFound)
{
	Window *parent = Open(1);
	Window *child = Open(2, Desc(WCL_TOWN_AUTHORITY), parent);
	Open(3, Desc(WCL_CHEATS), child);
	TakeHeard();

	parent->Close();
	// Closing again does nothing: each window is heard once, the innermost child first.
	parent->Close();
	EXPECT_EQ(TakeHeard(), (Heard{"3 close", "2 close", "1 close"}));
	EXPECT_EQ(FindWindowById(WCL_TOWN_VIEW, 1), nullptr);
	// The number can be used again at once, before a frame has passed.
	Open(1);
	EXPECT_NE(FindWindowById(WCL_TOWN_VIEW, 1), nullptr);
	Frame();
	EXPECT_EQ(Order(), std::vector{1});
}

TEST_F(WindowTest, PinnedWindowsStay)
{
	Window *pinned = Open(1);
	Open(2);
	OpenWindow<HearingWindow>(Desc(WCL_MAIN_TOOLBAR), 0);
	pinned->flags |= WFL_STICKY;
	// The last argument says not to force it, so the pinned window survives this as well as the
	// next call.
	DeleteWindowById(WCL_TOWN_VIEW, 1, false);
	DeleteNonVitalWindows();
	EXPECT_EQ(Order(), (std::vector{0, 1}));
	// This one closes pinned windows too; the toolbar still stays.
	DeleteAllNonVitalWindows();
	EXPECT_EQ(Order(), std::vector{0});
}

TEST_F(WindowTest, TooManyWindowsCloseTheOldest)
{
	_settings_client.gui.window_soft_limit = 3;
	OpenWindow<HearingWindow>(Desc(WCL_SELECT_GAME), 9);
	for (int i = 1; i <= 5; i++) Open(i);
	// Raising window 1 makes it the youngest. Of the five, 2 and 3 are now the oldest and close to
	// meet the limit of 3, which doesn't count the menu.
	BringWindowToFrontById(WCL_TOWN_VIEW, 1);
	Frame();
	EXPECT_EQ(Order(), (std::vector{1, 5, 4, 9})) << "the menu stays";
	// Settings are shared with the tests that follow, so the limit is raised again.
	_settings_client.gui.window_soft_limit = 20;
}

TEST_F(WindowTest, RollUpAndDownAgain)
{
	Window *w = Open(1);
	// 20 is two whole steps of the list, so the full height is added.
	ResizeWindow(w, 7, 20);
	const Dimension size{static_cast<uint32_t>(w->width), static_cast<uint32_t>(w->height)};
	w->SetShaded(true);
	EXPECT_TRUE(w->IsShaded());
	EXPECT_LT(w->height, 20);
	// Only the title row is left, and 30 pixels down there is no widget any more.
	EXPECT_EQ(GetWidgetFromPos(w, 10, 30), -1);
	w->SetShaded(false);
	EXPECT_EQ((Dimension{static_cast<uint32_t>(w->width), static_cast<uint32_t>(w->height)}), size);
	// Measuring the window anew must keep the size it was pulled to and not fall back to the
	// smallest.
	w->ReInit();
	EXPECT_EQ(w->height, static_cast<int>(size.height));
}

TEST_F(WindowTest, GrowWithTheLettersOfALanguage)
{
	constexpr Widgets parts{PushPanel{TextLines{3, 2}, MinSize{50, 0}}};
	const Window *w = OpenWindow<HearingWindow>(WindowDesc{.cls = WCL_TOWN_VIEW, .nwid_parts = parts});
	EXPECT_EQ(w->height, 3 * GetCharacterHeight(FS_NORMAL) + 2);
	// Set directly, as if another font had been loaded: 3 lines of 17 and the extra 2 make 53.
	_font_height[FS_NORMAL] = 17;
	ReInitAllWindows();
	EXPECT_EQ(w->height, 3 * 17 + 2);
}

TEST_F(WindowTest, HearClicksAndRaiseTheirButtons)
{
	Window *w = Open(1);
	Window *other = Open(2);
	TakeHeard();
	Click(w, W_BUTTON);
	// The number behind "click" is ten times the widget plus the count of clicks, so widget 0
	// clicked once gives 1. The focus moves before the click is told.
	EXPECT_EQ(TakeHeard(), (Heard{"2 focus lost", "1 focus", "1 click 1"}));
	EXPECT_TRUE(w->IsWidgetLowered(W_BUTTON));
	// A pushed button stays down for a few frames, then comes up and tells the window with a
	// timeout.
	for (int i = 0; i < 7; i++) Frame();
	EXPECT_EQ(TakeHeard(), Heard{"1 timeout"});
	EXPECT_FALSE(w->IsWidgetLowered(W_BUTTON));

	w->SetWidgetDisabledState(W_DISABLED, true);
	Click(w, W_DISABLED);
	EXPECT_EQ(TakeHeard(), Heard{});

	// Lets the time for a double click run out, so that the next click counts as a first one. The
	// two after it come together and give 11 and 12.
	_realtime_tick += 1000;
	Click(w, W_STAYING);
	Click(w, W_STAYING);
	EXPECT_EQ(TakeHeard(), (Heard{"1 click 11", "1 click 12"}));

	// The close box is at the left end of the title row.
	Click(other->left + 3, other->top + 5);
	EXPECT_EQ(FindWindowById(WCL_TOWN_VIEW, 2), nullptr);
}

TEST_F(WindowTest, AQuestionComesFirst)
{
	Window *asker = Open(1);
	Window *question = Open(2, Desc(WCL_CONFIRM_QUERY, WDFL_MODAL), asker);
	TakeHeard();
	// Opening may have set these bits already. Clearing them shows that it is the click on the
	// asker that sets them.
	question->flags &= ~WFL_WHITE_BORDER_MASK;
	Click(asker, W_BUTTON);
	EXPECT_EQ(TakeHeard(), Heard{});
	EXPECT_NE(question->flags & WFL_WHITE_BORDER_MASK, 0);
}

TEST_F(WindowTest, CanBePulledButNotLost)
{
	Window *w = Open(1);
	// A point inside the caption, past the close box; pressing on the box would close the window.
	const int grip = w->nested_root->GetWidgetOfType(WGT_CAPTION)->pos_x + 10;
	Press(w->left + grip, w->top + 5);
	MoveTo(300 + grip, 205);
	EXPECT_EQ(CornerOf(w), (Point{300, 200}));
	// Far beyond the left and lower edges, but a strip of more than 12 pixels must stay within
	// reach.
	MoveTo(-600, 3000);
	EXPECT_GT(w->left + w->width, 12);
	EXPECT_LT(w->top, 480 - 12);
	// Still the same pull. It brings the window back to 0, 200, where there is room to make it
	// larger.
	MoveTo(grip, 205);
	Release();

	const int right = w->left + w->width;
	const int bottom = w->top + w->height;
	Press(right - 3, bottom - 3);
	// From the pressed point that is 15 to the right and 27 down. The width follows exactly, the
	// height by two steps of 10.
	MoveTo(right + 12, bottom + 24);
	EXPECT_EQ(w->left + w->width, right + 15);
	EXPECT_EQ(w->top + w->height, bottom + 20) << "whole rows only";
	Release();
	EXPECT_EQ(w->flags & (WFL_SIZING_LEFT | WFL_SIZING_RIGHT), 0);
}

TEST_F(WindowTest, ScrollbarsMoveTheirLists)
{
	enum { W_LIST, W_BAR, W_LEVEL_BAR };
	constexpr Widgets parts{COLOUR_GREY, Row{Caption{}},
		Row{Panel{W_LIST, Rows{10}, MinSize{100, 0}}, VScrollbar{W_BAR}}, HScrollbar{W_LEVEL_BAR}};
	Window *w = OpenWindow<HearingWindow>(WindowDesc{.cls = WCL_TOWN_VIEW, .nwid_parts = parts}, 1);
	for (Scrollbar *scrollbar : {&w->vscroll, &w->hscroll}) {
		scrollbar->SetCount(100);
		scrollbar->SetCapacity(10);
	}
	const Rect bar = w->GetWidget<NWidgetBase>(W_BAR)->GetCurrentRect();
	const int x = w->left + bar.left + 5;
	const int bottom = w->top + bar.bottom;

	Press(x, bottom - 3);
	EXPECT_EQ(w->vscroll.position, 1);
	for (int i = 0; i < 3; i++) CallWindowTickEvent();
	// Two frames follow the ticks but the list moves by one row only, so the repeat waits for
	// ticks and not for frames.
	Frame();
	Frame();
	EXPECT_EQ(w->vscroll.position, 2) << "it goes on while the arrow is held";
	for (int i = 0; i < 3; i++) CallWindowTickEvent();
	// Just below the end of the vertical bar lies the horizontal one. A held button must not start
	// to work another bar.
	MoveTo(x, bottom + 5);
	Frame();
	EXPECT_EQ(w->hscroll.position, 0) << "the pointer has slipped onto another arrow, which nobody has clicked";
	Release();
	Click(x, bottom - 15);
	// Between the thumb and the arrow a click moves by the capacity: 2 + 10.
	EXPECT_EQ(w->vscroll.position, 12) << "a page";

	MoveTo(w->left + 50, w->top + 50);
	_cursor.wheel = -5;
	// The second frame shows that the wheel is used up by the first: 12 - 5 is 7 and not 2.
	Frame();
	Frame();
	EXPECT_EQ(w->vscroll.position, 7);

	const Rect list = w->GetWidget<NWidgetBase>(W_LIST)->GetCurrentRect();
	// The third row in view, with 7 as the first: 7 + 2. One pixel at the top and one at the
	// bottom belong to the frame.
	EXPECT_EQ(w->GetRowAt(W_LIST, {list.left, list.top + 1 + 2 * GetCharacterHeight(FS_NORMAL)}), 9);
	EXPECT_EQ(w->GetRowAt(W_LIST, {list.left, list.top}), -1) << "above the first row";
	EXPECT_EQ(w->GetRowAt(W_LIST, {list.left, list.bottom}), -1) << "below the last one";

	Press(x, w->top + bar.top + GetScrollbarThumb(w->vscroll, 0, bar.Height()).start + 3);
	// Pulled beyond the end of the bar the list stops at 100 - 10, with its last row in view.
	MoveTo(x, bottom + 50);
	EXPECT_EQ(w->vscroll.position, 90);
	Release();

	_dynlang.text_direction = TD_RTL;
	const Rect level_bar = w->GetWidget<NWidgetBase>(W_LEVEL_BAR)->GetCurrentRect();
	for (int i = 0; i < 3; i++) CallWindowTickEvent();
	// The left arrow is the one that goes forward in this direction, from 0 to 1.
	Click(w->left + level_bar.left + 3, w->top + level_bar.top + 3);
	EXPECT_EQ(w->hscroll.position, 1) << "lists that are read from the right go on to the left";
	_dynlang.text_direction = TD_LTR;
}

TEST_F(WindowTest, KeysGoFromFrontToBackAndToTheToolbarLast)
{
	Open(1);
	OpenWindow<HearingWindow>(Desc(WCL_MAIN_TOOLBAR), 0);
	Open(2);
	TakeHeard();
	HandleKeypress(WKC_F1 << 16);
	HandleKeypress(0xE123);
	// The toolbar lies in front of both windows, yet gets the key last. The second keypress, a
	// private use character without a key code, isn't heard by any of them.
	EXPECT_EQ(TakeHeard(), (Heard{"2 key 33", "1 key 33", "0 key 33"}));
}

TEST_F(WindowTest, DrawOnlyWhatIsSeen)
{
	struct PaintingWindow : Window {
		explicit PaintingWindow(int number) { this->InitNested(Desc(WCL_TOWN_VIEW, WDFL_NONE, WPOS_MANUAL), number); }
		// Each window fills itself with its number as the colour, so a pixel tells which one is in
		// front there.
		void OnPaint() override { GfxFillRect(0, 0, this->width, this->height, this->window_number); }
	};
	OpenWindow<PaintingWindow>(1);
	const Window *above = OpenWindow<PaintingWindow>(2);
	Window *moved = OpenWindow<PaintingWindow>(3);
	// The position is changed directly, which marks nothing as dirty; hence the whole screen is
	// drawn anew.
	moved->left = 50;
	moved->top = 30;
	MarkWholeScreenDirty();
	DrawDirtyBlocks();
	EXPECT_EQ(this->screen.IndexAt(0, 0), 2);
	EXPECT_EQ(this->screen.IndexAt(49, 40), 2);
	EXPECT_EQ(this->screen.IndexAt(50, 40), 3);
	// The first column beyond window 2 and above window 3: nobody has drawn there.
	EXPECT_EQ(this->screen.IndexAt(above->width, 10), 0);
}

TEST_F(WindowTest, WhatComesToLightFitsTheRest)
{
	// Static because a local struct can't reach the ordinary variables of the test.
	static int shown;
	struct ChangingWindow : Window {
		explicit ChangingWindow(int number) { this->InitNested(Desc(WCL_TOWN_VIEW, WDFL_NONE, WPOS_MANUAL), number); }
		void OnPaint() override { GfxFillRect(0, 0, this->width, this->height, shown); }
	};
	OpenWindow<ChangingWindow>(1);
	Window *above = Open(2);
	MoveWindow(above, 50, 0);
	const auto draw = [this] {
		DrawDirtyBlocks();
		// The first point is free from the start, the second lies below the other window.
		return std::pair(this->screen.IndexAt(10, 10), this->screen.IndexAt(60, 10));
	};
	shown = 1;
	draw();
	shown = 2; // and nobody tells the window
	above->SetShaded(true);
	// Shading uncovers only a part of the window behind, but its free part must be redrawn with
	// it, or old and new content would stand side by side.
	EXPECT_EQ(draw().first, 2);
	shown = 3;
	above->Close();
	EXPECT_EQ(draw(), std::pair(uint8_t{3}, uint8_t{3}));
}

TEST_F(WindowTest, DrawButtonsThatLookDifferent)
{
	Window *w = Open(1);
	const auto is_drawn = [] {
		DrawDirtyBlocks();
		// Shown() also forgets what it tells, so each call answers for the time since the last
		// one.
		return !TestScreen::Shown().empty();
	};
	EXPECT_TRUE(is_drawn());
	w->SetWidgetLoweredState(W_STAYING, true);
	EXPECT_TRUE(is_drawn());
	w->SetWidgetDisabledState(W_STAYING, true);
	EXPECT_TRUE(is_drawn());
	// Setting the states that are already set must not make the button dirty again.
	w->SetWidgetLoweredState(W_STAYING, true);
	w->SetWidgetDisabledState(W_STAYING, true);
	EXPECT_FALSE(is_drawn()) << "they did already";
}

TEST_F(WindowTest, TheLastWordIsCutShort)
{
	struct TalkingWindow : HearingWindow {
		using HearingWindow::HearingWindow;
		// Opens a window while all of them are being closed. It has to be closed as well, so it is
		// the last to be heard.
		void OnClose() override { Open(2); }
	};
	OpenWindow<TalkingWindow>(ORDINARY, 1);
	ResetWindowSystem();
	EXPECT_EQ(TakeHeard().back(), "2 close");
}

TEST_F(WindowTest, ThatCloseWhenTheyAreClickedGetNoKeys)
{
	Window *keyboard = Open(0, Desc(WCL_OSK, WDFL_NO_FOCUS));
	Open(2);
	// A child of the keyboard, so it closes together with it.
	Window *w = Open(3, ORDINARY, keyboard);
	// With no focus at the start, what is left at the end can only come from the press.
	SetFocusedWindow(nullptr);
	Press(w->left + 50, w->top + 20);
	EXPECT_EQ(FindWindowById(WCL_TOWN_VIEW, 3), nullptr) << "it closed with the keyboard";
	// The pressed window closes during the press, so it must not be given the focus afterwards:
	// the pointer would lead to a closed window.
	EXPECT_EQ(_focused_window, nullptr);
}
