#include <gtest/gtest.h>

#include "pack/grf.h"
#include "pack/samples.h"

namespace {

/** Reads packed pixels the way the game does; empty when a reference leads outside. */
std::vector<uint8_t> Unpack(const std::vector<uint8_t> &packed)
{
	std::vector<uint8_t> data;
	for (size_t i = 0; i < packed.size();) {
		const int8_t code = static_cast<int8_t>(packed[i++]);
		if (code > 0) {
			data.insert(data.end(), packed.begin() + i, packed.begin() + i + code);
			i += code;
			continue;
		}
		const size_t distance = (code & 7) << 8 | packed[i++];
		if (code == 0 || distance == 0 || distance > data.size()) return {};
		for (int k = 0; k < -(code >> 3); k++) data.push_back(data[data.size() - distance]);
	}
	return data;
}

} // namespace

TEST(GrfFile, PackedPixelsComeBack)
{
	std::vector<uint8_t> noise(5000), stripes(5000), blank(3000, 0);
	uint32_t state = 1;
	for (uint8_t &pixel : noise) pixel = static_cast<uint8_t>((state = state * 1664525 + 1013904223) >> 24);
	for (size_t i = 0; i < stripes.size(); i++) stripes[i] = static_cast<uint8_t>(i / 7 % 5);
	for (const auto &data : {noise, stripes, blank, std::vector<uint8_t>{7}, std::vector<uint8_t>{}}) {
		EXPECT_EQ(Unpack(pack::Compress(data)), data);
	}
	EXPECT_LT(pack::Compress(blank).size(), 400u);
}

TEST(GrfFile, AddOnsBeginWithAHeaderAndBaseFilesWithAPicture)
{
	pack::GrfFile base(pack::GrfFile::Kind::BASE);
	base.Picture({2, 1, -1, 3}, std::vector<uint8_t>{5, 6});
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
	EXPECT_EQ(word(0), 0x80000000u | 73 * 8);
	size_t place = 73 * 8;
	for (size_t k = 0; k < pack::SAMPLE_COUNT; k++) {
		ASSERT_EQ(word(8 * k) & 0x7FFFFFFF, place);
		place += word(8 * k + 4);
	}
	EXPECT_EQ(place, file.size());
	EXPECT_EQ(std::vector<uint8_t>(file.end() - 3, file.end()), (std::vector<uint8_t>{128, 255, 0}));
}
