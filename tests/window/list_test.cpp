/**
 * Lists draw their rows, hear of clicks on them, are sorted by the buttons above them, and keep what was chosen.
 */
#include "catalogue/texts/common.h"
#include "support/test_pictures.h"
#include "support/test_window.h"
#include "text/language.h"
#include "window/choice_window.h"
#include "window/dropdown.h"
#include "window/sortlist.h"

using namespace widgets;

namespace {

enum { W_DIRECTION, W_CRITERIA, W_BY_COST, W_LIST, W_SCROLLBAR };

constexpr Widgets _widgets{
	COLOUR_GREY,
	Row{SortDirection{W_DIRECTION}, SortCriteria{W_CRITERIA}, SortButton{W_BY_COST, TXT_COMMON_SORT_COST}},
	Row{Panel{W_LIST, Rows{4}, MinSize{100, 0}}, Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}}},
};
constexpr WindowDesc _desc{.cls = WCL_TOWN_DIRECTORY, .nwid_parts = _widgets};

constexpr char LONG_NAME[] = "Llanfairpwllgwyngyllgogerychwyrndrobwllllantysiliogogogoch";

int ByNumber(const int &a, const int &b) { return a - b; }
/** Odd numbers are cheap. */
int ByCost(const int &a, const int &b) { return b % 2 != a % 2 ? b % 2 - a % 2 : a - b; }

// The third value keeps the age criterion for another kind of list. Here it is hidden, which sets
// bit 1 of GetHiddenCriteria(), for its position in this table.
constexpr SortCriterion<int> _criteria[] = {
	{TXT_COMMON_SORT_NUMBER, ByNumber}, {TXT_COMMON_SORT_AGE, ByNumber, 1 << 1}, {TXT_COMMON_SORT_COST, ByCost}};
// Shared by all the windows of this file and outlives them, which is how a newly opened one is
// sorted like the last.
ListSorting _memory;

struct NumberWindow : ChoiceWindow<GUIList<int>> {
	NumberWindow()
	{
		this->list.SetSorterTable(_criteria, _memory);
		this->sorted_list = &this->list;
		this->list.assign({0, 1, 2, 3, 4, 5, 6, 7, 8, 9});
		// Marks the items as new, so that the first Sort() in OnPaint really sorts them.
		this->list.MarkRebuilt();
		this->UpdateList();
		this->InitNested(_desc);
	}

	void OnPaint() override
	{
		// Sorting has to come before drawing, since DrawRow takes its number by position.
		this->list.Sort();
		this->drawn.clear();
		this->DrawWidgets();
	}
	// Checks each row as it is drawn: GetRowAt must lead both from its first and from its last
	// pixel back to the same row.
	void DrawRow(RowRect r, int, int row) const override
	{
		EXPECT_EQ(this->GetRowAt(W_LIST, {r.left, r.top}), row);
		EXPECT_EQ(this->GetRowAt(W_LIST, {r.right, r.bottom}), row);
		this->drawn.push_back(this->list[row]);
	}
	void OnDoubleClick() override { this->opened = this->chosen; }

	// UpdateList has to follow each change of the items; it also drops the choice if the chosen
	// one is gone.
	void Remove(int number)
	{
		std::erase(this->list, number);
		this->UpdateList();
	}
	void Paint()
	{
		this->SetDirty();
		DrawDirtyBlocks();
	}
	// The numbers start at 0, so -1 can stand for nothing chosen.
	int GetChosen() const { return this->chosen.value_or(-1); }

	// Mutable because DrawRow is const. It holds only what the last paint has shown.
	mutable std::vector<int> drawn;
	std::optional<int> opened;
};

class ListWindows : public WindowTest {
protected:
	ListWindows()
	{
		// Must come before the window is opened, whose constructor reads it. Otherwise the order
		// chosen in an earlier test would still hold.
		_memory = {};
		this->w = OpenWindow<NumberWindow>();
	}

	/** The row that is seen at a place. */
	void ClickRow(int place, int count = 1)
	{
		// Places count from the first visible row, not from the start of the list. The 2 pixels
		// lead past the frame into the row.
		const Rect r = this->w->GetWidget<NWidgetBase>(W_LIST)->GetCurrentRect();
		this->w->HandleClick({r.left + 5, r.top + 2 + place * GetCharacterHeight(FS_NORMAL)}, W_LIST, count);
	}

	NumberWindow *w;
};

} // namespace

TEST_F(ListWindows, KeepWhatIsChosenWhileTheListChanges)
{
	const auto press = [this](uint16_t key) {
		EXPECT_EQ(this->w->OnKeyPress(0, key), ES_HANDLED);
		return this->w->GetChosen();
	};
	this->w->Paint();
	EXPECT_EQ(this->w->drawn, (std::vector{0, 1, 2, 3}));
	this->ClickRow(2);
	EXPECT_EQ(this->w->GetChosen(), 2);
	// A page is 4 rows, so 2 becomes 6. The list scrolls only until that is the last row in view:
	// 3 to 6.
	EXPECT_EQ(press(WKC_PAGEDOWN), 6);
	EXPECT_EQ(this->w->vscroll.position, 3);
	EXPECT_EQ(press(WKC_UP), 5);

	Click(this->w, W_DIRECTION);
	// 5 is still chosen although it now stands in another row, and the row after it holds 4.
	EXPECT_EQ(press(WKC_DOWN), 4) << "the list is turned round";
	EXPECT_EQ(press(WKC_END), 0);
	// At the end of the list the key is handled but the choice stays.
	EXPECT_EQ(press(WKC_DOWN), 0);
	this->w->Remove(0);
	EXPECT_EQ(this->w->GetChosen(), -1);
	EXPECT_EQ(press(WKC_DOWN), 9) << "from the beginning";
	EXPECT_EQ(this->w->OnKeyPress('a', 'A'), ES_NOT_HANDLED);

	// Choosing 9 has scrolled back to the top, where 9, 8, 7, 6 are in view; place 1 is 8.
	this->ClickRow(1, 2);
	EXPECT_EQ(this->w->opened, 8);
}

TEST_F(ListWindows, AreSortedByTheirButtons)
{
	Click(this->w, W_BY_COST);
	this->w->Paint();
	EXPECT_EQ(this->w->drawn, (std::vector{1, 3, 5, 7}));
	// A second click on the same button turns the order round: even numbers first, the highest in
	// front.
	Click(this->w, W_BY_COST);
	this->w->Paint();
	EXPECT_EQ(this->w->drawn, (std::vector{8, 6, 4, 2}));

	EXPECT_EQ(this->w->sorted_list->GetHiddenCriteria(), 2u) << "age is for lists of another kind";
	Click(this->w, W_CRITERIA);
	// The return value tells which button the closed list belonged to, and so proves that the
	// click had opened one.
	EXPECT_EQ(HideDropDownMenu(this->w), W_CRITERIA);
	// Position 0 of _criteria is the number. The direction stays turned round, so the list begins
	// with 9.
	this->w->HandleDropdownSelect(W_CRITERIA, 0);
	this->w->Paint();
	EXPECT_EQ(this->w->drawn, (std::vector{9, 8, 7, 6}));
	this->w->Close();
	this->w = OpenWindow<NumberWindow>();
	this->w->Paint();
	EXPECT_EQ(this->w->drawn, (std::vector{9, 8, 7, 6})) << "as the last one";
}

/** Who can't pull at windows reads long texts in full while the pointer rests there. */
TEST_F(ListWindows, KnowWhatHadNoRoomInARow)
{
	const TempDirectory folder;
	LoadLetters(folder);
	static constexpr Widgets widgets{COLOUR_GREY, Panel{Index{0}, Rows{2}, MinSize{100, 0}}};
	static constexpr WindowDesc desc{.cls = WCL_SIGN_LIST, .nwid_parts = widgets};
	struct SignWindow : Window {
		SignWindow()
		{
			this->vscroll.SetCount(2);
			this->InitNested(desc);
		}
		void DrawRow(RowRect r, int, int row) const override
		{
			// The first column is 10 pixels wide, enough for "!" but not for the long name. The
			// second column has room for its text in both rows.
			DrawString(r.TakeStart(10), row == 0 ? "!" : LONG_NAME);
			DrawString(r, "!");
		}
	};
	const Window *signs = OpenWindow<SignWindow>();
	const Rect r = signs->GetWidget<NWidgetBase>(0)->GetCurrentRect();
	const int second_row = r.top + 2 + GetCharacterHeight(FS_NORMAL);
	EXPECT_EQ(signs->GetCutTextAt(0, {r.left + 5, r.top + 2}), "");
	EXPECT_EQ(signs->GetCutTextAt(0, {r.left + 5, second_row}), LONG_NAME);
	EXPECT_EQ(signs->GetCutTextAt(0, {r.left + 50, second_row}), "") << "another column";
}

TEST_F(ListWindows, ForgetWhatIsGoneBeforeTheyExplainIt)
{
	static constexpr Widgets widgets{COLOUR_GREY, Panel{Index{0}, Rows{2}, MinSize{100, 0}}};
	static constexpr WindowDesc desc{.cls = WCL_SIGN_LIST, .nwid_parts = widgets};
	struct SignWindow : Window {
		SignWindow() { this->InitNested(desc); }
		void OnPaint() override
		{
			// The count is brought up to date only when painting. Between removing a sign and the
			// next paint it still promises a row that no longer exists.
			this->vscroll.SetCount(this->signs.size());
			this->DrawWidgets();
		}
		// at() throws for a missing row, which is what the test listens for.
		void DrawRow(RowRect r, int, int row) const override { DrawString(r, this->signs.at(row)); }
		std::vector<std::string> signs{"!", "!"};
	};
	auto *list = OpenWindow<SignWindow>();
	DrawDirtyBlocks();
	MoveTo(list->left + 10, list->top + list->height - 4);
	// The pointer rests half the time before the sign under it is removed and half after, so the
	// tooltip falls due when that row is gone.
	for (int frame = 0; frame < 20; frame++) Frame();
	list->signs.pop_back();
	list->SetDirty();
	EXPECT_NO_THROW(for (int frame = 0; frame < 20; frame++) Frame());
}

TEST(RowRects, AreFilledFromBothEnds)
{
	struct {
		TextDirection direction;
		Rect icon, number;
		int left, right;
	} const cases[] = {
		{TD_LTR, {10, 5, 19, 9}, {90, 5, 109, 9}, 20, 89},
		{TD_RTL, {100, 5, 109, 9}, {10, 5, 29, 9}, 30, 99},
	};
	for (const auto &c : cases) {
		_dynlang.text_direction = c.direction;
		RowRect r({10, 5, 109, 9});
		// Both ends of a Rect are included: 10 to 19 are ten pixels. What is taken is cut off r,
		// which the last check sees.
		EXPECT_EQ(r.TakeStart(10), c.icon);
		EXPECT_EQ(r.TakeEnd(20), c.number);
		EXPECT_EQ(r, (Rect{c.left, 5, c.right, 9}));
	}
	// The direction is global and would otherwise mirror the tests that run later.
	_dynlang.text_direction = TD_LTR;
}

TEST_F(ListWindows, FitOnTheScreenHoweverLongTheirRowsAre)
{
	static constexpr Widgets parts{Row{Panel{W_LIST, Rows{4}}, VScrollbar{W_SCROLLBAR}}};
	static constexpr WindowDesc desc{.cls = WCL_TOWN_DIRECTORY, .nwid_parts = parts};
	struct WideWindow : Window {
		WideWindow() { this->InitNested(desc, 1); }
		void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
		{
			// Asks for twice the width of the screen, which the window must not be given.
			if (widget == W_LIST) size->width = 2 * _screen.width;
		}
	};
	EXPECT_LE(OpenWindow<WideWindow>()->width, _screen.width);
}
