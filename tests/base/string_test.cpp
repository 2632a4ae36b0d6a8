/*
 * Checks how text is decoded, cut and cleaned. Malformed bytes are replaced one at a time, and
 * cuts fall between whole characters.
 */
#include "base/string_func.h"

#include <gtest/gtest.h>

TEST(String, DecodesOnlyWellFormedCharacters)
{
	const struct {
		std::string_view bytes;
		WChar c;
		size_t length;
	} cases[] = {
		{"A", 'A', 1},
		{"\xE2\x82\xAC", 0x20AC, 3},
		{"\xF0\x9F\x9A\x82", 0x1F682, 4},
		{"\xC0\x80", '?', 1},         // longer than needed
		{"\xF4\x90\x80\x80", '?', 1}, // beyond the last character
		{"\xE2\x82", '?', 1},         // cut off
		{"\x80", '?', 1},
	};
	for (const auto &c : cases) {
		WChar decoded;
		EXPECT_EQ(Utf8Decode(&decoded, c.bytes), c.length) << c.bytes;
		EXPECT_EQ(decoded, c.c) << c.bytes;
	}
}

TEST(String, CutsBetweenCharacters)
{
	std::string text = "\u20AC\u20AC";
	// The limit includes a byte beyond the text: both characters take 6 bytes and fit in 7, but a
	// limit of 6 drops one whole.
	Utf8TrimString(text, 7);
	EXPECT_EQ(text, "\u20AC\u20AC");
	Utf8TrimString(text, 6);
	EXPECT_EQ(text, "\u20AC");
}

TEST(String, TakesControlCodesOutOfTextsFromOutside)
{
	EXPECT_EQ(str_validate("a\tb"), "a?b");
	EXPECT_EQ(str_validate("a\tb", SVS_IGNORE), "ab");
	EXPECT_EQ(str_validate("a\r\nb", SVS_ALLOW_NEWLINE), "a\nb");
	EXPECT_EQ(str_validate("a\r\nb"), "a??b");
	// U+E001 takes the two bytes after it along, so the three become a single question mark.
	EXPECT_EQ(str_validate("x\uE001\x01\x02y\uE234z"), "x?y?z");
	EXPECT_EQ(str_validate("b\xFFroken \xE2\x82"), "b?roken ??");
	EXPECT_EQ(str_validate("really?"), "really?");
	// U+E043 is still removed as a colour, while U+E044 stays.
	EXPECT_EQ(str_strip_colours("\uE033red\uE043 and plain\uE044"), "red and plain\uE044");
}
