/**
 * Shapes, blocks that are drawn again, the pointer and the palette.
 */
#include <gtest/gtest.h>

#include "gfx/cursor.h"
#include "support/test_screen.h"

TEST(Drawing, CheckeredRectanglesKeepTheirPatternWhenCut)
{
	TestScreen screen("8bpp-simple", 8, 8);
	DrawPixelInfo target = _screen;
	// The left edge of the screen now shows x = 1, so the first column of the rectangle is cut
	// off. Painted are the pixels where x + y is odd, (1, 0), (3, 0) and (2, 1). A pattern that
	// began anew at the cut would be shifted.
	target.left = 1;
	_cur_dpi = &target;
	GfxFillRect(0, 0, 3, 1, 9, FILL_CHECKER);
	std::string row[2];
	for (int y = 0; y < 2; y++) {
		for (int x = 0; x < 4; x++) row[y] += screen.IndexAt(x, y) == 9 ? '#' : '.';
	}
	EXPECT_EQ(row[0], "#.#.");
	EXPECT_EQ(row[1], ".#..");
}

TEST(Drawing, LinesHaveBothEndsAndAreCut)
{
	TestScreen screen("8bpp-simple", 4, 10);
	GfxDrawLine(-5, 3, 5, 3, 9);
	// Goes upwards, from the larger y to the smaller.
	GfxDrawLine(1, 8, 1, 6, 9);
	for (int i = 0; i < 40; i++) {
		const int x = i % 4, y = i / 4;
		EXPECT_EQ(screen.IndexAt(x, y) == 9, y == 3 || (x == 1 && y >= 6 && y <= 8)) << x << ' ' << y;
	}
}

TEST(Drawing, MarkedBlocksBecomeFewRectangles)
{
	struct Case {
		std::vector<Rect> marked;
		std::vector<Rect> shown;
	};
	// Right and bottom are exclusive. Parts side by side with equal top and bottom are joined
	// across the gap between them, but those that make no rectangle stay apart. What lies beyond
	// the screen is cut, and a width of 0 marks nothing.
	const Case cases[] = {
		{{{0, 0, 128, 16}}, {{0, 0, 128, 16}}},
		{{{0, 0, 10, 5}, {64, 0, 70, 5}}, {{0, 0, 70, 5}}},
		{{{0, 0, 64, 16}, {64, 8, 128, 16}}, {{0, 0, 64, 16}, {64, 8, 128, 16}}},
		{{{639, 479, 700, 500}}, {{639, 479, 640, 480}}},
		{{{-10, -10, 5, 5}}, {{0, 0, 5, 5}}},
		{{{20, 20, 20, 30}}, {}},
	};
	TestScreen screen("32bpp-simple", 640, 480);
	for (const Case &c : cases) {
		TestScreen::Shown();
		for (const Rect &r : c.marked) SetDirtyBlocks(r.left, r.top, r.right, r.bottom);
		DrawDirtyBlocks();
		EXPECT_EQ(TestScreen::Shown(), c.shown);
		// The first call has used up the marks, so nothing is shown twice.
		DrawDirtyBlocks();
		EXPECT_EQ(TestScreen::Shown(), std::vector<Rect>());
	}
}

TEST(Drawing, PartsOfTheTargetAreCut)
{
	TestScreen screen("32bpp-simple", 20, 20);
	DrawPixelInfo part;
	ASSERT_TRUE(FillDrawPixelInfo(&part, -5, 15, 10, 10));
	EXPECT_EQ(part.dst, &screen.pixels[15 * 20]);
	// The part begins 5 to the left of the screen, so its first visible column is its own column
	// 5. In height, rows 15 to 19 remain.
	EXPECT_EQ(Rect({part.left, part.top, part.width, part.height}), Rect({5, 0, 5, 5}));
	EXPECT_FALSE(FillDrawPixelInfo(&part, 20, 0, 10, 10));
}

TEST(Palette, TurnsWithTheCounter)
{
	TestScreen screen("32bpp-anim", 1, 1);
	_palette_animation_counter = 0;
	DoPaletteAnimations();
	EXPECT_EQ(_cur_palette[217], Colour(32, 68, 112));
	EXPECT_EQ(_cur_palette[221], Colour(48, 84, 128));
	EXPECT_EQ(_cur_palette[223], Colour(100, 132, 168));
	EXPECT_EQ(_cur_palette[239].r(), 255);
	EXPECT_EQ(_cur_palette[240].r(), 128);
	EXPECT_EQ(_cur_palette[245], _cur_palette[217]);

	// Set to 0 by hand, so that a call with an unchanged counter would be noticed if it marked
	// anything.
	_pal_count_dirty = 0;
	DoPaletteAnimations();
	EXPECT_EQ(_pal_count_dirty, 0);
	_palette_animation_counter = 800;
	DoPaletteAnimations();
	EXPECT_EQ(_pal_count_dirty, 38);

	/* A screen whose colours stand still shows the first ones. */
	BlitterFactoryBase::ChooseBlitter("32bpp-simple");
	DoPaletteAnimations();
	EXPECT_EQ(_cur_palette[217], Colour(32, 68, 112));
	EXPECT_EQ(_palette_animation_counter, 800u);
}
