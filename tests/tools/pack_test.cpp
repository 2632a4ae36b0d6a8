/*
 * Writes GRF and sample files with the pack code and checks them in two ways. Pictures go through
 * the game's own loader and must come back pixel by pixel, whatever the packing did to them. Small
 * files are compared with bytes written out by hand, which fixes the layout itself.
 */
#include <gtest/gtest.h>

#include "base/random_func.h"
#include "pack/grf.h"
#include "pack/samples.h"
#include "support/test_pictures.h"
#include "support/test_screen.h"

/** Read by the game itself. */
TEST(GrfFile, PackedPixelsComeBack)
{
	const TempDirectory dir;
	const TestScreen screen("null", 1, 1);
	constexpr int WIDTH = 100, HEIGHT = 50, SIZE = WIDTH * HEIGHT;
	std::vector<uint8_t> noise(SIZE), stripes(SIZE);
	const std::vector<uint8_t> blank(SIZE, 0);
	Randomizer random;
	// Noise hardly repeats, stripes repeat with a period of 35 pixels, and blank pixels are one
	// long run, so the packing meets very different input.
	for (uint8_t &pixel : noise) pixel = static_cast<uint8_t>(random.Next(256));
	for (int i = 0; i < SIZE; i++) stripes[i] = static_cast<uint8_t>(i / 7 % 5);
	for (const auto &pixels : {noise, stripes, blank}) {
		pack::GrfFile file(pack::GrfFile::Kind::BASE);
		file.Picture({WIDTH, HEIGHT, 0, 0}, pixels);
		GfxInitSpriteMem();
		ASSERT_EQ(LoadPictures(dir, "picture.grf", SPR_LAND_SHAPES, file.Bytes()), 1);
		const uint8_t *read = static_cast<const uint8_t *>(GetSprite(SPR_LAND_SHAPES, ST_MAP_GENERATOR)->Data());
		EXPECT_EQ(std::vector<uint8_t>(read, read + SIZE), pixels);
	}
	EXPECT_LT(pack::Compress(blank).size(), blank.size() / 7);
}

TEST(GrfFile, AddOnsBeginWithAHeaderAndBaseFilesWithAPicture)
{
	pack::GrfFile base(pack::GrfFile::Kind::BASE);
	base.Picture({2, 1, -1, 3}, std::vector<uint8_t>{5, 6});
	// Size 11 counts from the 0x03 on. Then come height 1, width 2, the offsets -1 and 3, and a
	// run of 2 plain pixels.
	const std::vector<uint8_t> picture = {11, 0, 0x03, 1, 2, 0, 0xFF, 0xFF, 3, 0, 2, 5, 6};
	std::vector<uint8_t> expected = picture;
	expected.insert(expected.end(), {0, 0});
	EXPECT_EQ(base.Bytes(), expected);

	pack::GrfFile add_on(pack::GrfFile::Kind::ADD_ON);
	add_on.Action({0x0C, 'a', 0});
	EXPECT_EQ(add_on.Bytes(), (std::vector<uint8_t>{4, 0, 0xFF, 0, 0, 0, 0, 3, 0, 0xFF, 0x0C, 'a', 0, 0, 0}));
}

TEST(SampleFile, TableLeadsToEverySound)
{
	std::vector<pack::Sample> samples(pack::SAMPLE_COUNT, {"beep", 11025, {0, 32767, -32768}});
	const std::vector<uint8_t> file = pack::SampleFile(samples);
	const auto word = [&](size_t at) {
		return file[at] | file[at + 1] << 8 | file[at + 2] << 16 | static_cast<uint32_t>(file[at + 3]) << 24;
	};
	// The table has 8 bytes for each sound, place and length. The top bit of the first word is a
	// mark, so it is masked off before places are compared.
	EXPECT_EQ(word(0), 0x80000000u | 73 * 8);
	size_t place = 73 * 8;
	for (size_t k = 0; k < pack::SAMPLE_COUNT; k++) {
		ASSERT_EQ(word(8 * k) & 0x7FFFFFFF, place);
		place += word(8 * k + 4);
	}
	EXPECT_EQ(place, file.size());
	// Samples shrink to unsigned bytes: 0 becomes 128, 32767 becomes 255 and -32768 becomes 0.
	EXPECT_EQ(std::vector<uint8_t>(file.end() - 3, file.end()), (std::vector<uint8_t>{128, 255, 0}));
}
