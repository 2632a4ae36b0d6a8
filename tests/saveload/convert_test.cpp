/**
 * Games of old versions become today's.
 */
#include "saveload/convert.h"

#include <algorithm>

#include <gtest/gtest.h>

#include "saveload/old_names.h"
#include "station/station_map.h"

namespace {

// Checks three small translations from old numbers and bytes to today's: the numbers of texts, the
// table of names, and the look of airport tiles. Each case gives an old value and the expected new
// one. The name table is global, so it must be set up by InitializeOldNames() before it is filled
// and is dropped by ResetOldNames() at the end.
TEST(OldNames, HadOtherNumbers)
{
	// A range moves as a whole: 0x3010 and 0x302F both shift by the same distance, while 0x3030
	// just behind it stays.
	const std::pair<StringID, StringID> CASES[] = {
		{0x0006, 0x6000}, {0x3010, 0x6007}, {0x302F, 0x6026}, {0x3030, 0x3030}, {0x70E9, 0x70EA}, {0x1234, 0x1234}};
	for (const auto &[old, now] : CASES) EXPECT_EQ(RemapOldStringID(old), now);
}

TEST(OldNames, LayInATable)
{
	const SavegameVersion kzq = {.major = 0, .type = SGT_KZQ};
	InitializeOldNames();
	const auto write = [](size_t place, std::string_view name) {
		std::ranges::copy(name, _old_name_array.begin() + static_cast<std::ptrdiff_t>(place));
	};
	// Places are 32 bytes wide, but 24 in games of SGT_KZQ, and the low bits of the number choose
	// one: 0x7805 is place 5, 0x7809 place 9 and 0x79FF place 511. The older names use one byte
	// per letter, where 0xA4 is the euro sign; from version 37 on they are UTF-8.
	write(32 * 5, "10 \xA4");
	// The text is split because the c that follows would be read as another hexadecimal digit of
	// the escape.
	write(24 * 9, "Br\xFC"
				  "cke");
	write(32 * 511, "M\xC3\xBCller");
	EXPECT_EQ(CopyFromOldName(0x7805, {.major = 36}), "10 €");
	EXPECT_EQ(CopyFromOldName(0x7809, kzq), "Brücke");
	EXPECT_EQ(CopyFromOldName(0x79FF, {.major = 37}), "Müller");
	EXPECT_EQ(CopyFromOldName(0x7006, {.major = 36}), "") << "a text, and no name";
	ResetOldNames();
	EXPECT_EQ(CopyFromOldName(0x7805, {.major = 36}), "");
}

/** The look that an airport's tile had before animations were frames. */
TEST(OldAirports, ShowTheirAnimationsAsFrames)
{
	struct Look {
		int old;
		int now;
		int frame;
	};
	// The frames of an animation used to be tiles of their own. Old number 42 is 11 behind 31, so
	// it becomes tile 31 with frame 11, and all later tiles move up: 43 is now 32.
	constexpr Look CASES[] = {{0, 0, 0}, {30, 30, 0}, {31, 31, 0}, {42, 31, 11}, {43, 32, 0}, {50, 39, 0}, {53, 39, 3},
		{54, 40, 0}, {140, 73, 0}, {143, 73, 3}, {144, 144, 0}};
	const TileIndex tile = TileXY(5, 5);
	for (const Look &look : CASES) {
		MakeTile(tile, MP_STATION, COMPANY_FIRST, {.m5 = static_cast<uint8_t>(look.old), .m6 = STATION_AIRPORT << 3});
		ConvertAirportTile(tile);
		EXPECT_EQ(GetStationGfx(tile), look.now) << look.old;
		EXPECT_EQ(GetStationAnimationFrame(tile), look.frame) << look.old;
	}
}

} // namespace
