/**
 * The program's diagnostics.
 */
#include "base/log.h"

#include <gtest/gtest.h>

TEST(DebugLevels, AreReadFromATextUntilAnUnknownName)
{
	SetDebugString("3, sl=0 , desync=2 map7");
	EXPECT_EQ(GetDebugString(), "ai=3, driver=3, grf=3, map=7, misc=3, net=3, sprite=3, oldloader=3, npf=3, zodi=3, "
								"freetype=3, sl=0, gamelog=3, "
								"desync=2, console=3");

	SetDebugString("0x10,net=2,foo=1,sl=3");
	EXPECT_EQ(_debug_net_level, 2);
	EXPECT_EQ(_debug_sl_level, 16);
}
