/**
 * Widgets share out the room of their window.
 */
#include "support/test_window.h"

#include <tuple>

#include "catalogue/texts/common.h"

using namespace widgets;

namespace {

// Adds nothing to Window; the tests only need something that owns a widget tree, with no screen
// behind it.
struct PlainWindow : Window {};

/** Where the widgets 0, 1, 2 ... are: positions and sizes along the container, as "position+size". */
template <size_t N>
std::string LayOut(const Widgets<N> &parts, uint32_t extra_width, bool rtl = false, bool column = false)
{
	PlainWindow w;
	w.CreateNestedTree({.nwid_parts = parts});
	NWidgetBase &root = *w.nested_root;
	for (int i = 0; i < 2; i++) root.SetupSmallestSize(&w); // measuring again changes nothing
	// Growing is a second pass over the same tree, which has first been laid out at its smallest
	// size.
	root.AssignSizePosition(SIZING_SMALLEST, 0, 0, root.smallest_width, root.smallest_height, rtl);
	if (extra_width != 0) {
		root.AssignSizePosition(SIZING_RESIZE, 0, 0, root.smallest_width + extra_width, root.smallest_height, rtl);
	}

	std::string text;
	// The array is in the order of the indexes, so the text starts with widget 0 even where that
	// one stands furthest right.
	for (const NWidgetBase *nw : w.nested_array) {
		if (!text.empty()) text += ' ';
		text += std::to_string(column ? nw->pos_y : nw->pos_x) + '+' +
				std::to_string(column ? nw->current_height : nw->current_width);
	}
	return text;
}

} // namespace

TEST(WidgetLayout, SharesOutRoomInSteps)
{
	/* The largest steps are served first; what they leave is for the others. */
	constexpr Widgets steps{Row{PushPanel{Index{0}, MinSize{10, 5}, Resize{4, 0}},
		PushPanel{Index{1}, MinSize{10, 5}, Resize{1, 0}}, PushPanel{Index{2}, MinSize{10, 5}}}};
	EXPECT_EQ(LayOut(steps, 0), "0+10 10+10 20+10");
	// Two widgets can grow, so each may have 5 of the 10 pixels. The first can use only one step
	// of 4 and leaves 6 for the second; the third has no step and stays.
	EXPECT_EQ(LayOut(steps, 10), "0+14 14+16 30+10");
	// The same sizes, placed from the right: widget 2 at 0, widget 1 at 10, widget 0 at 10 + 16 =
	// 26.
	EXPECT_EQ(LayOut(steps, 10, true), "26+14 10+16 0+10");

	// RowLTR keeps its order even when the language is read from the right.
	constexpr Widgets forced{RowLTR{PushPanel{Index{0}, MinSize{10, 5}}, PushPanel{Index{1}, MinSize{20, 5}}}};
	EXPECT_EQ(LayOut(forced, 0, true), "0+10 10+20");

	constexpr Widgets spaced{
		Row{Spacing{3, 2, 1}, PushPanel{Index{0}, MinSize{10, 5}, Padding{1}}, PushPanel{Index{1}, MinSize{10, 5}}}};
	// 3 before the first and 1 of padding make 4. Its 10 pixels, 1 of padding and 2 between them
	// put the second at 17.
	EXPECT_EQ(LayOut(spaced, 0), "4+10 17+10");
	// Mirrored: the 1 from the end is now at the left, and 1 + 10 + 2 between + 1 padding gives
	// 14.
	EXPECT_EQ(LayOut(spaced, 0, true), "14+10 1+10");
}

TEST(WidgetLayout, MakesThoseEqualThatCanGrow)
{
	// Only a fill step of 1 takes part. Widget 1 grows from 10 to 30, while widget 2 stays at 10
	// although ten steps of 2 would get it there.
	constexpr Widgets equal{Row{NCF_EQUAL_SIZE, PushPanel{Index{0}, MinSize{30, 5}, Fill{1, 0}},
		PushPanel{Index{1}, MinSize{10, 5}, Fill{1, 0}}, PushPanel{Index{2}, MinSize{10, 5}, Fill{2, 0}}}};
	EXPECT_EQ(LayOut(equal, 0), "0+30 30+30 60+10");
}

TEST(WidgetLayout, IsAsHighAsStepsWant)
{
	constexpr auto height = [](int16_t a, int16_t step_a, int16_t b, int16_t step_b) {
		const Widgets parts{Row{PushPanel{MinSize{5, a}, Fill{0, step_a}}, PushPanel{MinSize{5, b}, Fill{0, step_b}}}};
		PlainWindow w;
		w.CreateNestedTree({.nwid_parts = parts});
		w.nested_root->SetupSmallestSize(&w);
		return w.nested_root->smallest_height;
	};
	// The row looks for the smallest height that both can reach: 10 + 3 and 12 + 1 are both 13.
	EXPECT_EQ(height(10, 3, 12, 1), 13u);
	// 10, 13, 16, 19, 22 against 12, 17, 22.
	EXPECT_EQ(height(10, 3, 12, 5), 22u);
	// Steps of 3 from 10 and from 12 never meet, so the larger of the smallest heights is taken.
	EXPECT_EQ(height(10, 3, 12, 3), 12u) << "no height is right for both";
}

TEST(WidgetLayout, HidesPlanes)
{
	constexpr Widgets in_row{Row{PushPanel{Index{0}, MinSize{10, 8}, Fill{0, 1}},
		Planes{Index{1}, PushPanel{MinSize{30, 20}, Fill{1, 1}}, PushPanel{MinSize{5, 40}, Fill{1, 1}}},
		PushPanel{Index{2}, MinSize{10, 8}}}};
	PlainWindow w;
	w.CreateNestedTree({.nwid_parts = in_row});
	const auto size = [&w](int plane) {
		w.GetWidget<NWidgetStacked>(1)->SetDisplayedPlane(plane);
		w.nested_root->SetupSmallestSize(&w);
		return Dimension{w.nested_root->smallest_width, w.nested_root->smallest_height};
	};
	// The planes need 30 by 20 and 5 by 40, together 30 by 40 whichever is shown. The two buttons
	// add 20 to the width.
	EXPECT_EQ(size(0), (Dimension{50, 40})) << "all planes count";
	// With no plane shown only the buttons are left: 10 + 10 wide and 8 high.
	EXPECT_EQ(size(PLANE_NONE), (Dimension{20, 8}));
	EXPECT_EQ(w.GetWidget<NWidgetStacked>(1)->fill_x, 0u);
	// A hidden stack takes no width, but accepts any height and so doesn't hold back its row.
	EXPECT_EQ(w.GetWidget<NWidgetStacked>(1)->fill_y, 1u);
}

TEST(WidgetTree, KnowsTextsFromTooltips)
{
	constexpr Widgets parts{
		COLOUR_GREY,
		PushTextButton{Index{0}, TXT_COMMON_OK, TXT_COMMON_TIP_FILTER, COLOUR_RED},
		Panel{Index{1}, TXT_COMMON_TIP_FILTER, COLOUR_GREEN, Matrix{Index{2}, Grid{3, 4}, TXT_COMMON_TIP_FILTER}},
		CloseBox{Index{3}},
	};
	PlainWindow w;
	w.CreateNestedTree({.nwid_parts = parts});
	const auto tell = [&w](int widget) {
		const auto *nw = w.GetWidget<NWidgetCore>(widget);
		return std::tuple(nw->data, nw->tooltip, nw->colour);
	};
	EXPECT_EQ(tell(0), std::tuple(TXT_COMMON_OK, TXT_COMMON_TIP_FILTER, COLOUR_RED));
	// A single text given to a panel is its tooltip and its data stays 0, whereas a button takes
	// the first text as its label.
	EXPECT_EQ(tell(1), std::tuple(0, TXT_COMMON_TIP_FILTER, COLOUR_GREEN));
	// Grid{3, 4} is packed as 4 * 0x100 + 3. The matrix names no colour and gets that of the panel
	// around it.
	EXPECT_EQ(tell(2), std::tuple(0x403, TXT_COMMON_TIP_FILTER, COLOUR_GREEN));
	// The red and green above hold only for their own widgets, so the box is grey again.
	EXPECT_EQ(tell(3), std::tuple(TXT_COMMON_CLOSE_CROSS, TXT_COMMON_TIP_CLOSE_BOX, COLOUR_GREY));
}

TEST(WidgetTree, FoldsAwayBelowTitleRowsWithAShadeBox)
{
	int biggest;
	NWidgetStacked *shade;
	// The highest index is on the outer panel and a lower one follows inside it: the maximum
	// counts, not the last one seen.
	constexpr Widgets with{COLOUR_GREY, Row{Caption{}, ShadeBox{}}, Panel{Index{7}, Panel{Index{2}}}};
	MakeWindowNWidgetTree(with, &biggest, &shade);
	EXPECT_EQ(biggest, 7);
	EXPECT_NE(shade, nullptr);

	// Both results still hold the values of the first tree, so they must be written even when
	// there is no index and no shade box.
	constexpr Widgets without{COLOUR_GREY, Row{Caption{}}, Panel{}};
	MakeWindowNWidgetTree(without, &biggest, &shade);
	EXPECT_EQ(biggest, -1);
	EXPECT_EQ(shade, nullptr);
}

TEST(Scrollbar, NeverShowsMoreThanThereIs)
{
	Scrollbar bar(true);
	bar.SetCount(30);
	bar.SetCapacity(10);
	bar.ScrollBy(15);
	// 15 + 10 would be 25, but with 30 rows and 10 in view the last position is 20.
	bar.ScrollBy(10);
	EXPECT_EQ(bar.position, 20);
	bar.SetCount(25);
	EXPECT_EQ(bar.position, 15);
	bar.ScrollTowards(3);
	EXPECT_EQ(bar.position, 3);
	// Rows 3 to 12 are in view. Scrolling goes no further than needed, so 13 becomes the last row
	// and 4 the first.
	bar.ScrollTowards(13);
	EXPECT_EQ(bar.position, 4);
	bar.SetCapacity(40);
	EXPECT_EQ(bar.position, 0);

	// Everything fits, so the thumb fills the whole bar except 10 pixels at each end for the
	// arrows.
	const ScrollbarThumb all = GetScrollbarThumb(bar, 0, 99);
	EXPECT_EQ(all.start, 10);
	EXPECT_EQ(all.end, 89);
}
