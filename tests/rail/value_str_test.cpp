/**
 * Dumps of structures.
 */
#include "rail/value_str.h"

#include <gtest/gtest.h>

#include "base/dump_target.h"
#include "grid/map.h"

TEST(Dump, NamesStructuresByTheirPath)
{
	AllocateMap(64, 64);
	// Only the addresses of these two matter.
	const int a = 0, b = 0;
	DumpTarget dump;
	dump.BeginStruct(1, "a", &a);
	dump.WriteValue("side", ValueStr(DIAGDIR_SE));
	dump.WriteValue("signal", ValueStr(SIGTYPE_COMBO));
	dump.BeginStruct(1, "b", &b);
	dump.WriteValue("tile", TileStr(TileXY(5, 2)));
	dump.WriteValue("ways", ValueStr(static_cast<TrackdirBits>(3)));
	dump.EndStruct();
	dump.EndStruct();

	// The tile is 2 * 64 + 5 = 133, or 0x0085, on a map 64 tiles wide. The ways are bits 0 and 1.
	EXPECT_EQ(dump.Text(), "a = {\n"
						   "  side = 1 (SE)\n"
						   "  signal = 3 (COMBO)\n"
						   "  b = {\n"
						   "    tile = 0x0085 (5, 2)\n"
						   "    ways = 3 (NE+SE)\n"
						   "  }\n"
						   "}\n");
	// A name is found by type and address together, so type 2 at the same address is unknown.
	ASSERT_NE(dump.FindKnownName(1, &b), nullptr);
	EXPECT_EQ(*dump.FindKnownName(1, &b), "a.b");
	EXPECT_EQ(dump.FindKnownName(2, &b), nullptr);
	EXPECT_EQ(dump.GetCurrentStructName(), "");
}
