/**
 * The program's diagnostics.
 */
#include "base/log.h"

#include <gtest/gtest.h>

#include "base/os.h"

TEST(Terminals, GetNothingThatTheyWouldObey)
{
	EXPECT_EQ(ForTerminal("a\nb\tc\33[2J\x7F"), "a\nb?c?[2J?");
	// The literal is split because the digit 2 would otherwise be read as part of the hex number
	// before it.
	EXPECT_EQ(ForTerminal("\xC2\x9B"
						  "2J \x9B"
						  "2J"),
		"?2J ?2J")
		<< "as one byte or two";
	EXPECT_EQ(ForTerminal("Köln, 東京"), "Köln, 東京");

	testing::internal::CaptureStderr();
	ShowInfoF("The set '%s' lacks files", "\33]0;mine\7");
	EXPECT_EQ(testing::internal::GetCapturedStderr(), "The set '?]0;mine?' lacks files\n");
}

TEST(DebugLevels, AreReadFromATextUntilAnUnknownName)
{
	// A bare number sets all levels at first, and later names override it, with or without an
	// equals sign.
	SetDebugString("3, sl=0 , desync=2 map7");
	EXPECT_EQ(GetDebugString(), "ai=3, driver=3, grf=3, map=7, misc=3, net=3, sprite=3, oldloader=3, npf=3, zodi=3, "
								"freetype=3, sl=0, gamelog=3, "
								"desync=2, console=3");

	// Hexadecimal, so 16. Reading stops at "foo", which leaves sl at 16 instead of 3.
	SetDebugString("0x10,net=2,foo=1,sl=3");
	EXPECT_EQ(_debug_net_level, 2);
	EXPECT_EQ(_debug_sl_level, 16);
}
