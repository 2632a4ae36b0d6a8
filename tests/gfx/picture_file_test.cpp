/**
 * Pictures as files: what the game writes, and what players bring as maps.
 */
#include <gtest/gtest.h>

#include <cstring>

#include <png.h>

#include "files/fileio.h"
#include "gfx/bmp.h"
#include "gfx/screenshot.h"
#include "settings/client_settings.h"
#include "support/temp_directory.h"
#include "support/test_screen.h"

namespace {

constexpr unsigned WIDTH = 301; // odd, and high enough for several strips
constexpr unsigned HEIGHT = 333;

// Gives runs of up to 100 equal pixels and another value in the next row. At (250, 10) it is 2 *
// 97 + 70 = 264, which wraps to 8.
uint8_t IndexAt(unsigned x, unsigned y) { return static_cast<uint8_t>(x / 100 * 97 + y * 7); }
// The alpha of 77 must not get into the files; Expected() drops it.
Colour ColourAt(unsigned x, unsigned y) { return Colour(x & 0xFF, y & 0xFF, (x ^ y) & 0xFF, 77); }

ScreenshotImage MakeImage(int pixel_format)
{
	ScreenshotImage image = {nullptr, WIDTH, HEIGHT, pixel_format, {}};
	for (int i = 0; i < 256; i++) image.palette[i] = Colour(i, 255 - i, i / 2);
	// Writes n rows starting at row y. The pitch counts pixels, not bytes, so it fits both
	// formats. The format is captured by value, because the function outlives this call.
	image.rows = [pixel_format](void *buf, unsigned y, unsigned pitch, unsigned n) {
		for (unsigned row = 0; row < n; row++) {
			for (unsigned x = 0; x < WIDTH; x++) {
				if (pixel_format == 8)
					static_cast<uint8_t *>(buf)[row * pitch + x] = IndexAt(x, y + row);
				else
					static_cast<Colour *>(buf)[row * pitch + x] = ColourAt(x, y + row);
			}
		}
	};
	return image;
}

/** What a pixel of such a picture looks like. */
Colour Expected(const ScreenshotImage &image, unsigned x, unsigned y)
{
	const Colour c = image.pixel_format == 8 ? image.palette[IndexAt(x, y)] : ColourAt(x, y);
	return Colour(c.r(), c.g(), c.b());
}

std::vector<Colour> ReadPNG(const std::string &path)
{
	png_image image = {};
	image.version = PNG_IMAGE_VERSION;
	if (png_image_begin_read_from_file(&image, path.c_str()) == 0) return {};
	// libpng converts palette and true colour files alike to this order of bytes, that of Colour
	// in memory, and makes pixels without alpha opaque. A file that cannot be opened gives an
	// empty vector.
	image.format = PNG_FORMAT_BGRA;
	std::vector<Colour> pixels(image.width * image.height);
	png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr);
	return pixels;
}

std::vector<Colour> ReadBMP(const std::string &path)
{
	const FileHandle file(std::fopen(path.c_str(), "rb"));
	BmpBuffer buffer(file.get());
	BmpInfo info;
	BmpData data;
	// The header must be read first, since the size and depth found there govern how the pixels
	// are read.
	if (!BmpReadHeader(&buffer, &info, &data) || !BmpReadBitmap(&buffer, &info, &data)) return {};
	std::vector<Colour> pixels;
	for (size_t i = 0; i < info.width * info.height; i++) {
		if (info.bits_per_pixel == 24) {
			pixels.emplace_back(data.pixels[i * 3], data.pixels[i * 3 + 1], data.pixels[i * 3 + 2]);
		} else {
			// The table has blue first, so the order is turned round.
			const auto &c = data.colours[data.pixels[i]];
			pixels.emplace_back(c[2], c[1], c[0]);
		}
	}
	return pixels;
}

/** Decodes a small BMP and shows its pixels as digits, row by row; empty when it is refused. */
std::string Decode(const std::string &bytes)
{
	// fmemopen() needs memory that may be written, and the copy has to live as long as the file;
	// declared first, it is destroyed last.
	std::string copy = bytes;
	const FileHandle file(fmemopen(copy.data(), copy.size(), "rb"));
	BmpBuffer buffer(file.get());
	BmpInfo info;
	BmpData data;
	if (!BmpReadHeader(&buffer, &info, &data) || !BmpReadBitmap(&buffer, &info, &data)) return "";
	std::string text;
	for (size_t i = 0; i < data.pixels.size(); i++) {
		if (i > 0 && i % info.width == 0) text += '/';
		text += std::to_string(data.pixels[i]);
	}
	return text;
}

std::string SmallBMP(uint32_t width, uint32_t height, int bits, int compression, const std::string &pixels)
{
	const uint32_t colours = 1 << bits;
	// The letters BM and 13 numbers of 4 bytes make 54 bytes. The table of colours follows, so
	// with 8 bits the pixels start at 54 + 1024 = 1078. The table is all black, as Decode() shows
	// indices and not colours. The depth shares a number with the count of planes, 1, in its upper
	// half.
	const uint32_t header[] = {0, 0, 54 + colours * 4, 40, width, height, static_cast<uint32_t>(1 | bits << 16),
		static_cast<uint32_t>(compression), 0, 0, 0, 0, 0};
	return "BM" + std::string(reinterpret_cast<const char *>(header), sizeof(header)) + std::string(colours * 4, 0) +
		   pixels;
}

} // namespace

TEST(PictureFiles, HoldThePicture)
{
	TempDirectory dir;
	for (int format : {8, 32}) {
		const ScreenshotImage image = MakeImage(format);
		ASSERT_TRUE(MakePNGImage(dir.path + "a.png", image));
		ASSERT_TRUE(MakeBMPImage(dir.path + "a.bmp", image));
		const std::vector<Colour> png = ReadPNG(dir.path + "a.png"), bmp = ReadBMP(dir.path + "a.bmp");
		ASSERT_EQ(png.size(), WIDTH * HEIGHT);
		ASSERT_EQ(bmp.size(), WIDTH * HEIGHT);
		// A row of 301 pixels needs padding in a BMP at 1 or 3 bytes a pixel, so a mistake there
		// would shift the rows.
		for (unsigned i = 0; i < WIDTH * HEIGHT; i++) {
			const Colour expected = Expected(image, i % WIDTH, i / WIDTH);
			ASSERT_EQ(png[i], expected) << i;
			ASSERT_EQ(bmp[i], expected) << i;
		}
	}
}

TEST(PictureFiles, PCXHasRuns)
{
	TempDirectory dir;
	ScreenshotImage image = MakeImage(8);
	image.width = 101;
	image.height = 1;
	image.rows = [](void *buf, unsigned, unsigned, unsigned) {
		std::memset(buf, 5, 100);
		static_cast<uint8_t *>(buf)[100] = 200;
	};
	ASSERT_TRUE(MakePCXImage(dir.path + "a.pcx", image));
	const std::string file = dir.Read("a.pcx");
	// A count has the two upper bits set and reaches at most 63: FF and E5 stand for 63 + 37 = 100
	// times the 5. The 200 looks like a count itself, so it needs a C1, "once", in front. 0C
	// announces the 768 bytes of the palette.
	EXPECT_EQ(file.substr(128, 7), "\xFF\x05\xE5\x05\xC1\xC8\x0C");
	EXPECT_EQ(file.size(), 128u + 7 + 768);

	// The size fields of a PCX have 16 bits, which ends at 65,535.
	image.width = 70'000;
	EXPECT_FALSE(MakePCXImage(dir.path + "b.pcx", image));
	EXPECT_FALSE(MakePCXImage(dir.path + "b.pcx", MakeImage(32)));
	// The width is still 70,000, so this picture would need 4.9 billion bytes, more than the
	// 32-bit sizes of a BMP can tell.
	image.height = 70'000;
	EXPECT_FALSE(MakeBMPImage(dir.path + "b.bmp", image));
	EXPECT_FALSE(FileExists(dir.path + "b.pcx"));
}

TEST(PictureFiles, GetNamesThatAreFree)
{
	TempDirectory dir;
	_personal_dir = dir.path;
	TestScreen screen("32bpp-anim", 40, 30);
	_settings_client.gui.errmsg_duration = 0; // the message about one picture would be on the next
	GfxFillRect(3, 4, 3, 4, 9);
	for (int i = 0; i < 3; i++) ASSERT_TRUE(MakeScreenshot(SCREENSHOT_SCREEN));
	// A name that was asked for is used again, so the second picture replaces the first; only the
	// default name gets numbers.
	for (int i = 0; i < 2; i++) ASSERT_TRUE(MakeScreenshot(SCREENSHOT_RAW, "mine"));
	for (const char *name : {"screenshot.png", "screenshot#1.png", "screenshot#2.png", "mine.png"}) {
		// This is the single pixel drawn at (3, 4), in rows of 40.
		EXPECT_EQ(ReadPNG(dir.path + name)[4 * 40 + 3], _cur_palette[9]) << name;
	}
	EXPECT_FALSE(FileExists(dir.path + "mine#1.png"));
	_personal_dir = dir.path + "nowhere/";
	EXPECT_FALSE(MakeScreenshot(SCREENSHOT_SCREEN));
}

TEST(BMP, IsUnpacked)
{
	struct Case {
		const char *what;
		std::string file;
		const char *pixels;
	};
	using namespace std::string_literals;
	// Rows are stored from the bottom up, so the file's first row comes last in the text. The
	// suffix s keeps the zero bytes, at which a plain literal would end. In "move and end", a 7 is
	// followed by a step of one right and one up, so the 5 lands in the third column of the middle
	// row. Pixels passed over are 0.
	const Case cases[] = {
		{"bits", SmallBMP(10, 2, 1, 0, "\xA0\x40\0\0\x01\x80\0\0"s), "0000000110/1010000001"},
		{"half bytes", SmallBMP(3, 1, 4, 0, "\x12\x30\0\0"s), "123"},
		{"last row without padding", SmallBMP(1, 2, 8, 0, "\7\0\0\0\5"s), "5/7"},
		{"rows are missing", SmallBMP(1, 3, 8, 0, "\7\0\0\0\5"s), ""},
		{"runs", SmallBMP(4, 2, 8, 1, "\4\7\0\0\0\3\1\2\3\0\1\x09"s), "1239/7777"},
		{"move and end", SmallBMP(3, 3, 8, 1, "\1\7\0\2\1\1\1\5\0\1"s), "000/005/700"},
		{"runs of halves", SmallBMP(5, 1, 4, 2, "\3\x12\0\1"s), "12100"},
		{"ends with a run", SmallBMP(4, 1, 8, 1, "\4\7"s), "7777"},
		{"ends with a run of halves", SmallBMP(5, 1, 4, 2, "\5\x12"s), ""},
		{"run too long", SmallBMP(4, 2, 8, 1, "\5\7\0\1"s), ""},
		{"moves out of the picture", SmallBMP(4, 2, 8, 1, "\0\2\0\2\0\1"s), ""},
		{"ends too early", SmallBMP(4, 2, 8, 1, "\4\7"s), ""},
		{"claims to be huge", SmallBMP(0xFFFF'FFFF, 0xFFFF'FFFF, 8, 1, "\0\1"s), ""},
		{"claims to be huge without runs", SmallBMP(0xFFFF'FFFF, 0xFFFF'FFFF, 8, 0, "\0\1"s), ""},
		{"claims to have a huge row", SmallBMP(0xFFFF'FFFF, 1, 8, 0, "\0\1"s), ""},
		{"unknown packing", SmallBMP(4, 2, 8, 3, "\0\1"s), ""},
	};
	// An empty text means refused, so pictures that claim a huge size must fail here without their
	// memory being needed.
	for (const Case &c : cases) EXPECT_EQ(Decode(c.file), c.pixels) << c.what;
}
