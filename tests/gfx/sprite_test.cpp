/**
 * Pictures from files: found, unpacked, thrown out, loaded again; and broken ones.
 */
#include <gtest/gtest.h>

#include <numeric>

#include <png.h>

#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "files/fileio.h"
#include "files/slots.h"
#include "gfx/cursor.h"
#include "gfx/spritecache.h"
#include "pack/grf.h"
#include "settings/misc_settings.h"
#include "support/test_pictures.h"
#include "support/test_screen.h"

namespace {

// The file a test is about goes into this slot, while the substitute of SetUp takes the one before
// it, so that both stay open side by side.
constexpr int SLOT = 5;

/** A picture whose pixels all have one colour. */
std::vector<uint8_t> Plain(int width, int height, uint8_t index) { return std::vector<uint8_t>(width * height, index); }

// Each test starts with an empty picture memory and one picture of 7 by 9 pixels as SPR_QUERY. The
// tests use other widths for their own pictures, so a width of 7 tells that the substitute was
// handed out.
class Sprites : public testing::Test {
protected:
	void SetUp() override
	{
		// The size is set before the memory is laid out, and it is kept small so that pictures
		// have to give way to each other.
		_sprite_cache_size = 1;
		GfxInitSpriteMem();
		pack::GrfFile query(pack::GrfFile::Kind::BASE);
		query.Picture({7, 9, 0, 0}, Plain(7, 9, 3));
		this->Load("query.grf", SPR_QUERY, query.Bytes(), SLOT - 1);
	}

	// Writes the bytes as a file, gives its pictures the numbers from `first` on and returns how
	// many there were. The pixels are read only when GetSprite asks for a picture.
	int Load(const std::string &name, SpriteID first, const std::vector<uint8_t> &bytes, int slot = SLOT)
	{
		return LoadPictures(this->dir, name, first, bytes, slot);
	}

	// Belongs to the fixture and not to Load, because pictures are read from these files again
	// long after Load has returned.
	TempDirectory dir;
};

} // namespace

TEST_F(Sprites, AreLoadedWhenAskedForAndMakeRoomForOthers)
{
	TestScreen screen("32bpp-anim", 4, 4);
	// Together they have 100 * (100 + 101 + ... + 159) = 777,000 pixels. With one byte for each
	// they would still fit, so the test depends on a display that stores more than that.
	constexpr int COUNT = 60; // more than fit into one megabyte
	pack::GrfFile file(pack::GrfFile::Kind::BASE);
	for (int i = 0; i < COUNT; i++) file.Picture({100 + i, 100, -i, i}, Plain(100 + i, 100, 10 + i));
	ASSERT_EQ(this->Load("many.grf", 1000, file.Bytes()), COUNT);

	// From the second round on, pictures that were thrown out for later ones have to be read from
	// the file again, with the same size, place and colour.
	for (int round = 0; round < 3; round++) {
		for (int i = 0; i < COUNT; i++) {
			const Sprite *sprite = GetSprite(1000 + i);
			ASSERT_EQ(sprite->width, 100 + i);
			ASSERT_EQ(sprite->x_offs, -i);
			// The position undoes the offsets of -i and i, so the upper left pixel lands at (0, 0)
			// for each picture. Their colours run from 10 to 69 without repeats, so a mix-up would
			// show.
			DrawSprite(1000 + i, 0, i, -i);
			ASSERT_EQ(screen.At(0, 0), _cur_palette[10 + i]);
		}
		for (int tick = 0; tick < 800; tick++) IncreaseSpriteLRU(); // puts the memory in order
	}
	// The offsets count as part of the size: 105 - 5 = 100 across and 100 + 5 = 105 down.
	EXPECT_EQ(GetSpriteSize(1000 + 5), Dimension({100, 105}));
}

TEST_F(Sprites, WhatIsMissingOrOfAnotherKindHasASubstitute)
{
	TestScreen screen("8bpp-simple", 1, 1);
	pack::GrfFile file(pack::GrfFile::Kind::BASE);
	file.Picture({2, 1, 0, 0}, std::vector<uint8_t>{1, 200});
	std::array<uint8_t, 256> map;
	// Filled from the back, so that entry 255 is 0 and entry 0 is 255.
	std::iota(map.rbegin(), map.rend(), 0);
	file.ColourMap(map);
	ASSERT_EQ(this->Load("kinds.grf", 1000, file.Bytes()), 2);

	EXPECT_EQ(GetSprite(1002, ST_CHARACTER)->width, 7);
	// One number just behind the file, one far beyond all of them, and one that belongs to a
	// colour map instead of a picture.
	for (SpriteID missing : {1002u, 999'999u, 1001u}) EXPECT_EQ(GetSprite(missing)->width, 7) << missing;
	EXPECT_EQ(GetRecolourTable(1001)[0], 255);
	// Handing out a substitute for 1002 must not make it look as if the number were taken.
	EXPECT_FALSE(SpriteExists(1002));
	// The statement runs in a process of its own, so the test goes on after the exit. SetUp loads
	// a substitute for pictures only, none for colour maps.
	EXPECT_EXIT(GetRecolourTable(1002), testing::ExitedWithCode(1), "couldn't load the fallback")
		<< "there is none yet";

	// The same pixels, 1 and 200, asked for as a letter: 1 stays as it is and 200 becomes 2.
	const uint8_t *letter = static_cast<const uint8_t *>(GetSprite(1000, ST_CHARACTER)->Data());
	EXPECT_EQ(letter[0], 1);
	EXPECT_EQ(letter[1], 2);
}

TEST_F(Sprites, AreInvisibleWhenTheSubstituteIsBrokenToo)
{
	constexpr size_t HEIGHT = 3; ///< where it stands in the file
	TestScreen screen("8bpp-simple", 1, 1);
	pack::GrfFile query(pack::GrfFile::Kind::BASE);
	query.Picture({7, 9, 0, 0}, Plain(7, 9, 3));
	std::vector<uint8_t> bytes = query.Bytes();
	// Makes sure that the offset still points at the height. The width is 7, so the two can't be
	// confused.
	ASSERT_EQ(bytes[HEIGHT], 9);
	// The picture now claims 200 rows of 7 pixels, but the file holds only 63 pixels.
	bytes[HEIGHT] = 200;
	this->Load("broken.grf", SPR_QUERY, bytes);
	DrawSprite(1002, 0, 0, 0);
	// The intact substitute would have left colour 3 here. The broken one is replaced by a single
	// pixel that can't be seen.
	EXPECT_EQ(screen.At(0, 0), _cur_palette[0]);
	EXPECT_EQ(GetSprite(1002)->width, 1);
}

TEST_F(Sprites, OfTheOtherPaletteAreTranslated)
{
	TestScreen screen("8bpp-simple", 1, 1);
	SetPaletteRemap();
	pack::GrfFile file(pack::GrfFile::Kind::BASE);
	file.Picture({1, 1, 0, 0}, std::vector<uint8_t>{215});
	std::array<uint8_t, 256> map;
	std::iota(map.begin(), map.end(), 0);
	map[215] = 217;
	file.ColourMap(map);
	this->Load("windows.grf", 1000, file.Bytes());
	// This may follow Load, because colours are translated when a picture is first asked for, but
	// it has to come before GetSprite.
	_palette_remap_grf[SLOT] = true;
	EXPECT_EQ(*static_cast<const uint8_t *>(GetSprite(1000)->Data()), 1);
	// Both sides of a colour map are translated: entry 215 moves to 1, and its value 217 becomes
	// 245. Entry 100 means the same in both palettes and stays.
	EXPECT_EQ(GetRecolourTable(1001)[1], 245);
	EXPECT_EQ(GetRecolourTable(1001)[100], 100);
}

/* Whatever happens to a file, the game goes on with what is left of it. */
TEST_F(Sprites, BrokenFilesDoNoHarm)
{
	TestScreen screen("32bpp-optimized", 40, 40);
	pack::GrfFile file(pack::GrfFile::Kind::BASE);
	Randomizer random;
	// A fixed seed gives the same flaws in each run, so a crash can be repeated.
	random.SetSeed(3);
	for (int i = 0; i < 20; i++) {
		std::vector<uint8_t> pixels = Plain(30, 20, 0);
		// About one pixel in three gets a random colour and the others are 0, which breaks the
		// rows into many short runs.
		for (uint8_t &pixel : pixels) pixel = random.Next(3) == 0 ? random.Next(256) : 0;
		file.Picture({30, 20, 0, 0}, pixels);
	}
	const std::vector<uint8_t> sound = file.Bytes();
	for (int i = 0; i < 300; i++) {
		std::vector<uint8_t> broken = sound;
		// Each attempt starts from the sound bytes, so flaws don't pile up. Up to four bytes
		// change, fewer if a position or a value happens to repeat.
		for (int flaws = 0; flaws < 4; flaws++) broken[random.Next(broken.size())] = random.Next(256);
		if (i % 3 == 0) broken.resize(random.Next(broken.size()));
		const int count = this->Load("broken.grf", 1000, broken);
		for (int sprite = 0; sprite < count; sprite++) {
			// Nothing is compared here: the test passes if loading and drawing come to an end.
			// Positions up to 39 let the pictures, 30 by 20, reach over the right and lower edges.
			if (broken[0] != 0xFF) DrawSprite(1000 + sprite, 0, random.Next(40), random.Next(40));
		}
	}
}

TEST_F(Sprites, ShapesOfLandSkipEmptyRuns)
{
	constexpr uint8_t STORED_SIZE = 2;
	const std::vector<uint8_t> shape = {12, 0, STORED_SIZE, 1, 2, 0, 0, 0, 0, 0, 0, 2, 5, 6, 0, 0};
	ASSERT_EQ(this->Load("shape.grf", SPR_LAND_SHAPES, shape), 1);
	const Sprite *land = GetSprite(SPR_LAND_SHAPES, ST_MAP_GENERATOR);
	ASSERT_EQ(land->width, 2);
	const uint8_t *heights = static_cast<const uint8_t *>(land->Data());
	// The first height is 5, so the 0 and the 2 that stand before it in the file are not taken for
	// heights.
	EXPECT_EQ(heights[0], 5);
	EXPECT_EQ(heights[1], 6);
}

/** Writes an image with 8 bits per channel and the texts that tell where it is drawn. */
static void WritePNG(const std::string &path, int width, int height, int colour_type,
	const std::vector<uint8_t> &pixels, bool texts_last = false)
{
	FILE *file = std::fopen(path.c_str(), "wb");
	png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
	png_infop info = png_create_info_struct(png);
	png_init_io(png, file);
	png_set_IHDR(png, info, width, height, 8, colour_type, PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT,
		PNG_FILTER_TYPE_DEFAULT);
	png_color colours[256] = {};
	// PNG demands a palette for images of this type. All its colours may be black, as only the
	// indices of a mask matter.
	if (colour_type == PNG_COLOR_TYPE_PALETTE) png_set_PLTE(png, info, colours, 256);
	// libpng takes texts as pointers to writable characters, hence the arrays. One offset is
	// decimal and the other hexadecimal, 16, so that both spellings are read.
	char x[] = "x_offs", y[] = "y_offs", at_x[] = "-8", at_y[] = "0x10";
	png_text texts[2] = {};
	texts[0].compression = texts[1].compression = PNG_TEXT_COMPRESSION_NONE;
	texts[0].key = x;
	texts[0].text = at_x;
	texts[1].key = y;
	texts[1].text = at_y;
	// Texts set before png_write_info stand in front of the pixels. Those set after it are written
	// by png_write_end, behind the pixels.
	if (!texts_last) png_set_text(png, info, texts, 2);
	png_write_info(png, info);
	if (texts_last) png_set_text(png, info, texts, 2);
	// The length of a row follows from the data, 2400 / 300 = 8 bytes in true colours and 600 /
	// 300 = 2 in a mask, so the size must be a multiple of the height.
	for (int row = 0; row < height; row++) png_write_row(png, &pixels[row * pixels.size() / height]);
	png_write_end(png, info);
	png_destroy_write_struct(&png, &info);
	std::fclose(file);
}

TEST_F(Sprites, InTrueColoursReplaceOthers)
{
	TestScreen screen("32bpp-simple", 4, 300);
	pack::GrfFile file(pack::GrfFile::Kind::BASE);
	for (int i = 0; i < 4; i++) file.Picture({1, 1, 0, 0}, std::vector<uint8_t>{9});
	this->Load("base.grf", 1000, file.Bytes());

	// More rows than a single byte can count.
	constexpr int TALL = 300;
	std::vector<uint8_t> pixels(2 * TALL * 4, 255);
	pixels[0] = 30;
	const std::string folder = this->dir.path + "data/sprites/base/";
	// An image is found by the name of the file and the place of the picture in it: 2.png would
	// replace 1002. As it can't be read, the picture of the file has to stay.
	this->dir.Write("data/sprites/base/2.png", "no picture");
	WritePNG(folder + "1.png", 2, TALL, PNG_COLOR_TYPE_RGB_ALPHA, pixels);
	std::vector<uint8_t> mask(2 * TALL);
	// Only the second pixel of the first row has a colour in the mask. Where the mask is 0, the
	// true colours stay.
	mask[1] = 200;
	WritePNG(folder + "1m.png", 2, TALL, PNG_COLOR_TYPE_PALETTE, mask);

	WritePNG(folder + "3.png", 2, TALL, PNG_COLOR_TYPE_RGB_ALPHA, pixels, true);
	EXPECT_EQ(GetSprite(1003)->x_offs, -8);

	const Sprite *sprite = GetSprite(1001);
	EXPECT_EQ(sprite->height, TALL);
	EXPECT_EQ(sprite->x_offs, -8);
	EXPECT_EQ(sprite->y_offs, 16);
	DrawSprite(1001, 0, 8, -16);
	EXPECT_EQ(screen.At(0, 0), Colour(30, 255, 255));
	EXPECT_EQ(screen.At(1, 0), _cur_palette[200]);
	EXPECT_EQ(screen.At(1, TALL - 1), Colour(255, 255, 255));
	EXPECT_EQ(GetSprite(1000)->height, 1);
	EXPECT_EQ(GetSprite(1002)->height, 1);
}

TEST_F(Sprites, PointerCoversAndUncoversTheScreen)
{
	TestScreen screen("32bpp-anim", 20, 20);
	pack::GrfFile file(pack::GrfFile::Kind::BASE);
	// With the pointer at (0, 0) this covers the columns and rows from -5 to 10. What remains on
	// the screen is 0 to 10, hence the 11 by 11 below.
	file.Picture({16, 16, -5, -5}, Plain(16, 16, 9));
	file.Picture({3, 3, 0, 0}, Plain(3, 3, 12));
	this->Load("cursors.grf", 1000, file.Bytes());
	static constexpr AnimCursor FRAMES[] = {{1000, 20}, {1001, 2}, {AnimCursor::END_SPRITE, 0}};

	GfxFillRect(0, 0, 19, 19, 70);
	const std::vector<uint32_t> before = screen.pixels;
	_cursor.in_window = true;
	SetAnimatedMouseCursor(FRAMES);
	DrawMouseCursor();
	EXPECT_EQ(_cursor.draw_pos, Point({0, 0}));
	EXPECT_EQ(_cursor.draw_size, Point({11, 11}));
	EXPECT_EQ(screen.At(10, 10), _cur_palette[9]);

	for (int i = 0; i < 20; i++) CursorTick();
	EXPECT_EQ(_cursor.sprite, 1001u);
	// Drawing the smaller picture first has to give back what the larger one covered: (10, 10)
	// shows the background again, while (2, 2) is the last corner of the new one.
	DrawMouseCursor();
	EXPECT_EQ(screen.At(10, 10), _cur_palette[70]);
	EXPECT_EQ(screen.At(2, 2), _cur_palette[12]);
	for (int i = 0; i < 2; i++) CursorTick();
	EXPECT_EQ(_cursor.sprite, 1000u);
	// By now the pointer has changed to 1000, but 1001 is what was drawn, so its area is the one
	// to be restored.
	UndrawMouseCursor();
	EXPECT_EQ(screen.pixels, before);
}
