/**
 * Texts on the screen: where they stand, where they are cut and broken, and what codes in them do.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "catalogue/texts/common.h"
#include "settings/misc_settings.h"
#include "support/test_pictures.h"
#include "support/test_screen.h"
#include "support/texts.h"
#include "text/control_codes.h"
#include "text/language.h"
#include "text/strings_func.h"

namespace {

// Gives each test the letters of the base pictures, 6 pixels wide and 10 high at normal size, and
// a screen that stores palette indices, which can be compared directly.
class Texts : public testing::Test {
protected:
	void SetUp() override
	{
		LoadLetters(this->dir);
		// The direction is a global that one of the tests changes, so it is set again before each.
		_dynlang.text_direction = TD_LTR;
	}

	/** The columns of a row that letters cover, first and last; {-1, -1} for none. */
	std::pair<int, int> Covered(int y) const
	{
		std::pair<int, int> columns = {-1, -1};
		for (int x = 0; x < 200; x++) {
			// Index 0 is a pixel nobody has drawn on. Gaps between letters go unnoticed, since
			// only the outermost columns are kept.
			if (this->screen.IndexAt(x, y) == 0) continue;
			if (columns.first < 0) columns.first = x;
			columns.second = x;
		}
		return columns;
	}

	TempDirectory dir;
	TestScreen screen{"8bpp-simple", 200, 100};
};

using Columns = std::pair<int, int>;

} // namespace

TEST_F(Texts, StandWhereTheyShould)
{
	// 0x32 is 50, so B covers the columns 50 to 55, counted from where the text begins.
	const std::string at50 = "A" + Code(SCC_SETX, "\x32") + "B";
	struct Case {
		std::string text;
		int align;
		bool from_right;
		// What DrawString returns: the last column covered, or the first one when the text is
		// pushed to the right edge.
		int end;
		Columns covered;
	};
	// Hello is 5 * 6 = 30 pixels wide. On the right it begins at 100 - 30 = 70. The middle would
	// be (100 - 30) / 2 = 35, but texts begin at even columns, so it is 34. From the right,
	// ALIGN_LEFT is mirrored unless ALIGN_FORCE forbids it, and ALIGN_STRIP ignores the position,
	// which leaves two letters of 12 pixels.
	const Case cases[] = {
		{"Hello", ALIGN_LEFT, false, 29, {0, 29}}, {"Hello", ALIGN_CENTRE, false, 63, {34, 63}},
		{"Hello", ALIGN_RIGHT, false, 70, {70, 99}}, {"Hello", ALIGN_LEFT, true, 70, {70, 99}},
		{"Hello", ALIGN_LEFT | ALIGN_FORCE, true, 29, {0, 29}}, {"Hello", ALIGN_CENTRE, true, 63, {34, 63}},
		{at50, ALIGN_LEFT, false, 55, {0, 55}}, {at50, ALIGN_LEFT | ALIGN_STRIP, false, 11, {0, 11}},
		{at50, ALIGN_RIGHT, false, 77, {22, 77}}, // as if it were centred: 56 pixels of 100
	};
	for (const Case &c : cases) {
		_dynlang.text_direction = c.from_right ? TD_RTL : TD_LTR;
		// Covered can't tell old letters from new ones, so the screen is emptied for each case.
		std::fill(this->screen.pixels.begin(), this->screen.pixels.end(), 0);
		const int end = DrawString(0, 99, 10, c.text, TC_BLACK, static_cast<StringAlignment>(c.align));
		EXPECT_EQ(this->Covered(10), c.covered) << c.text << ' ' << c.align;
		EXPECT_EQ(end, c.end) << c.text << ' ' << c.align;
	}
}

/** The small display makes one pixel of four, and letters have strokes of two. */
TEST_F(Texts, BeginAtEvenColumnsOfTheScreenInAnyWindow)
{
	// The text begins at column 4 of the window. That is column 24 of the screen in the first
	// case, and 25 in the second, which is odd and becomes 26.
	for (const auto &[window, column] : {Columns{20, 24}, Columns{21, 26}}) {
		DrawPixelInfo target;
		ASSERT_TRUE(FillDrawPixelInfo(&target, window, 0, 100, 20));
		// Drawing goes into the window as long as this object lives, while Covered goes on
		// counting in columns of the screen.
		const DrawInto inside(target);
		DrawString(4, 99, 10, "Hello", TC_BLACK);
		EXPECT_EQ(this->Covered(10).first, column);
		std::fill(this->screen.pixels.begin(), this->screen.pixels.end(), 0);
	}
}

TEST_F(Texts, TooLongLinesEndWithDots)
{
	// Ten letters of 6 pixels fill the columns 0 to 59 exactly, so nothing is cut.
	EXPECT_EQ(DrawString(0, 59, 0, "0123456789"), 59);
	EXPECT_EQ(DrawString(0, 58, 0, "0123456789"), 53); // six letters and three dots; the seventh would touch the edge
	EXPECT_EQ(DrawString(0, 11, 0, "012"), 17);        // no room for the dots themselves
}

TEST_F(Texts, CodesMoveColourAndResize)
{
	// The two bytes are 50 and 12, counted from the start of the text at (10, 20), so B stands at
	// (60, 32).
	const std::string below = "A" + Code(SCC_SETXY, "\x32\x0C") + Code(SCC_COLOUR + TC_RED) + "B" +
							  Code(SCC_PREVIOUS_COLOUR) + "C" + Code(SCC_LARGEFONT) + "D";
	DrawString(10, 199, 20, below, TC_WHITE, ALIGN_LEFT, true);
	EXPECT_EQ(this->Covered(20), Columns(10, 15));
	EXPECT_EQ(this->Covered(32), Columns(60, 80));
	EXPECT_EQ(this->screen.IndexAt(10, 20), 15);
	EXPECT_EQ(this->screen.IndexAt(60, 32), 182);
	// C is white again: the code brings back the colour from before the red.
	EXPECT_EQ(this->screen.IndexAt(66, 32), 15);
	EXPECT_EQ(this->Covered(30), Columns(10, 15)); // underlined
	// The large letters last only to the end of the text and must not leak into the next one.
	EXPECT_EQ(_cur_fontsize, FS_NORMAL);

	/* A position may be the byte that ends texts elsewhere. */
	EXPECT_EQ(GetStringBoundingBox("AB" + Code(SCC_SETX, std::string(1, '\0')) + "CD").width, 24u);
	// An empty text has no width, but it still takes the height of one line.
	EXPECT_EQ(GetStringBoundingBox(std::string_view()), Dimension({0, 10}));
	// The longer line gives the width, 3 * 6 = 18. The height is 10 for the first line and 6 for
	// the second, which ends in small letters.
	EXPECT_EQ(GetStringBoundingBox("ABC\nD" + Code(SCC_SMALLFONT) + "E"), Dimension({18, 16}));
}

TEST_F(Texts, LinesAreBrokenAtSpaces)
{
	struct Case {
		std::string text;
		int letters;
		std::vector<std::string> lines;
	};
	// The space at a break disappears, also the wide one of U+3000. A word without spaces is cut
	// where the room ends, empty lines are kept, and without room for a single letter the text
	// stays whole. An empty text is one empty line.
	const Case cases[] = {
		{"aaa bbb", 5, {"aaa", "bbb"}},
		{"abcdefgh", 3, {"abc", "def", "gh"}},
		{"aaa\u3000bbb", 5, {"aaa", "bbb"}},
		{"a\n\nb c", 9, {"a", "", "b c"}},
		{"ab c", 0, {"ab c"}},
		{"", 5, {""}},
	};
	for (const Case &c : cases) EXPECT_EQ(FormatStringLinebreaks(c.text, c.letters * 6).lines, c.lines) << c.text;
}

TEST_F(Texts, SeveralLinesTakeTheRoomThereIs)
{
	SetDParamComposed(0, "aaa " + Code(SCC_COLOUR + TC_RED) + "bbb ccc");
	// Three letters take 18 of the 20 pixels, so each word gets a line of its own, 10 high.
	EXPECT_EQ(GetStringHeight(TXT_COMMON_RAW_TEXT, 20), 30);
	struct Case {
		int bottom;
		int end;
	};
	// Only whole lines are drawn: rows 0 to 8 are one too few for the first, and rows 0 to 28 hold
	// two, which end at 20.
	for (const Case &c : {Case{-1, 0}, {8, 0}, {28, 20}, {99, 30}}) {
		EXPECT_EQ(DrawStringMultiLine(0, 19, 0, c.bottom, TXT_COMMON_RAW_TEXT, TC_WHITE), c.end);
	}
	EXPECT_EQ(this->screen.IndexAt(0, 0), 15);
	EXPECT_EQ(this->screen.IndexAt(0, 10), 182);
	// The colour set in the second line has to carry over to the third.
	EXPECT_EQ(this->screen.IndexAt(0, 20), 182);
	// 30 of 100 rows are used, so the text begins at (100 - 30) / 2 = 35 and ends at 65.
	EXPECT_EQ(DrawStringMultiLine(0, 19, 0, 99, TXT_COMMON_RAW_TEXT, TC_WHITE, ALIGN_CENTRE), 65);

	/* Where a text is too long for any window, it ends with a whole letter. */
	std::string endless;
	for (int i = 0; i < 2000; i++) endless += "ä";
	SetDParamStr(0, endless);
	// Each letter takes two bytes in UTF-8, so 1023 of them are 2046 bytes, and no half letter
	// follows.
	EXPECT_EQ(GetStringBoundingBox(TXT_COMMON_RAW_TEXT).width, 1023u * 6);
}

TEST_F(Texts, LettersComeFromBasePictures)
{
	// Pictures of letters start at number 2 with the space, so A is 2 + 65 - 32 = 35. The small
	// letters follow 224 numbers later.
	EXPECT_EQ(GetUnicodeGlyph(FS_NORMAL, 'A'), 35u);
	EXPECT_EQ(GetUnicodeGlyph(FS_SMALL, 'A'), 259u);
	EXPECT_EQ(GetUnicodeGlyph(FS_NORMAL, 0xB4), 0u);
	// The place 0xB4 is left empty, as the picture there isn't the character Unicode has. It is
	// reached by the game's own code 0xE2B4.
	EXPECT_EQ(GetUnicodeGlyph(FS_NORMAL, 0xE2B4), 2u + 180 - 32);
	EXPECT_EQ(GetGlyph(FS_NORMAL, 0xB4), GetGlyph(FS_NORMAL, '?'));
	EXPECT_NE(GetUnicodeGlyph(FS_SMALL, 0xA4), 0u);
	EXPECT_EQ(GetUnicodeGlyph(FS_LARGE, 0xA4), 0u);
	EXPECT_EQ(GetGlyphWidth(FS_NORMAL, 'A'), 6u);
	EXPECT_EQ(GetGlyphWidth(FS_SMALL, 'A'), 4u);

	/* Characters of other planes don't share the letters of the first one. */
	SetUnicodeGlyph(FS_NORMAL, 0x10041, 7);
	// The lower 16 bits of 0x10041 are those of A, which must not be overwritten by the line
	// above.
	EXPECT_EQ(GetUnicodeGlyph(FS_NORMAL, 'A'), 35u);
	EXPECT_EQ(GetGlyph(FS_NORMAL, 0x10041), GetGlyph(FS_NORMAL, '?'));
}

TEST_F(Texts, FontFilesThatCannotBeReadLeaveTheBaseLetters)
{
	_freetype.medium_font = this->dir.Write("broken.ttf", "no font at all");
	testing::internal::CaptureStderr();
	InitFreeType();
	EXPECT_NE(testing::internal::GetCapturedStderr().find("broken.ttf' for medium font"), std::string::npos);
	EXPECT_EQ(GetGlyphWidth(FS_NORMAL, 'A'), 6u);
}

TEST_F(Texts, FontFilesBringTheirLetters)
{
	const std::string font = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
	if (!FileExists(font)) GTEST_SKIP() << "this machine has no such font";
	_freetype.medium_font = font;
	_freetype.medium_size = 16;
	InitFreeType();
	// Widths are kept in a table, which still holds those of the base letters until it is filled
	// anew.
	LoadStringWidthTable();
	EXPECT_GT(GetCharacterHeight(FS_NORMAL), 16);
	EXPECT_GT(GetCharacterWidth(FS_NORMAL, 'W'), GetCharacterWidth(FS_NORMAL, 'i'));
	EXPECT_EQ(GetCharacterWidth(FS_NORMAL, 0xE2B4), 6); // small pictures stay those of the game
	DrawString(0, 99, 0, "l", TC_WHITE);
	const int x = this->Covered(8).first;
	EXPECT_EQ(this->screen.IndexAt(x, 8), 15);
	EXPECT_EQ(this->Covered(8), Columns(x, x + 1)); // a stroke and its shadow
}

TEST_F(Texts, LettersThatNobodyCanDrawAreEmpty)
{
	const std::string head = "STARTFONT 2.1\nFONT odd\nSIZE 16 75 75\nFONTBOUNDINGBOX 8 8 0 0\nSTARTPROPERTIES 2\n"
							 "CHARSET_REGISTRY \"ISO10646\"\nCHARSET_ENCODING \"1\"\nENDPROPERTIES\nCHARS 4\n";
	// Describes one letter in the text format BDF. The character is promoted to a number by
	// to_string, so A is written as 65.
	const auto letter = [](char c, int width, int height, const std::string &bitmap) {
		return "STARTCHAR " + std::string(1, c) + "\nENCODING " + std::to_string(c) +
			   "\nSWIDTH 500 0\nDWIDTH 8 0\nBBX " + std::to_string(width) + " " + std::to_string(height) + " 0 0\n" +
			   bitmap + "ENDCHAR\n";
	};
	// One row of 16384 hexadecimal digits, 4 pixels each, which is enough for the 65534 pixels of
	// B.
	const std::string wide = "BITMAP\n" + std::string(65536 / 4, 'F') + "\n";
	// Only A can be drawn. B and D are too wide, and C has no pixels at all.
	_freetype.medium_font =
		this->dir.Write("odd.bdf", head + letter('A', 8, 1, "BITMAP\nFF\n") + letter('B', 65534, 1, wide) +
									   letter('C', 8, 1, "") + letter('D', 257, 1, wide) + "ENDFONT\n");
	for (const int size : {0, 1}) {
		_freetype.medium_size = size;
		InitFreeType();
		LoadStringWidthTable();
		EXPECT_EQ(GetCharacterHeight(FS_NORMAL), 1) << "lines are counted by it";
		const auto width = [](char c) { return GetGlyph(FS_NORMAL, c)->width; };
		EXPECT_EQ(width('A'), 9) << "with its shadow";
		EXPECT_EQ(width('B'), 1);
		EXPECT_EQ(width('C'), 1);
		EXPECT_EQ(width('D'), 1);
		// Lets go of the font before the next round opens it with the other size.
		UninitFreeType();
	}
}
