/**
 * Blitters: however they store pictures, they draw the same.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>

#include "base/random_func.h"
#include "gfx/blitter/32bpp_base.h"
#include "gfx/spritecache.h"
#include "support/test_screen.h"

namespace {

constexpr int WIDTH = 90;
constexpr int HEIGHT = 60;

enum class Art {
	INDICES,
	TRUE_COLOURS, ///< some of them half transparent, some with an index
};

/** A picture with stretches of all lengths. */
struct Picture {
	std::vector<SpriteLoader::Pixel> pixels;
	SpriteLoader::Sprite sprite;
};

// Fills the picture with runs of equal pixels that go on over the ends of rows. The same seed and
// kind of art give the same pictures, whichever blitter is in use. The last run may go beyond the
// picture; the surplus is not part of it.
Picture MakePicture(Randomizer &random, uint16_t width, uint16_t height, Art art)
{
	Picture picture;
	while (picture.pixels.size() < static_cast<size_t>(width) * height) {
		// About one run in four may be up to 600 pixels long, enough for whole rows; the others
		// have at most nine.
		const uint32_t stretch = 1 + (random.Next(4) == 0 ? random.Next(600) : random.Next(9));
		const uint8_t index = random.Next(2) == 0 ? 0 : random.Next(256);
		SpriteLoader::Pixel pixel;
		pixel.m = index;
		// Index 0 is the transparent one.
		pixel.a = index == 0 ? 0 : 255;
		if (art == Art::TRUE_COLOURS) {
			const Colour colour(random.Next());
			const uint8_t alpha = random.Next(3) == 0 ? random.Next(256) : random.Next(2) * 255;
			pixel = {colour.r(), colour.g(), colour.b(), alpha, index};
		}
		picture.pixels.insert(picture.pixels.end(), stretch, pixel);
	}
	// The sprite points into the vector beside it. Moving the picture keeps that pointer good, but
	// a copy would still point to the pixels of the first one. Height comes before width here.
	picture.sprite = {height, width, -3, 2, picture.pixels.data()};
	return picture;
}

using Stored = std::unique_ptr<Sprite, decltype(&std::free)>;

// Uses the format of the blitter chosen at that moment, so the result must be drawn before another
// one is chosen. The memory comes from malloc, hence the deleter.
Stored Encode(const SpriteLoader::Sprite &sprite)
{
	return Stored(BlitterFactoryBase::CurrentBlitter()->Encode(&sprite, std::malloc), &std::free);
}

/** Draws pictures of many sizes everywhere, also empty ones, cut on all sides, in all modes. */
std::vector<Colour> DrawScene(const char *blitter, ZoomLevel zoom, Art art = Art::INDICES)
{
	// Choosing the blitter has to come first, since Encode() and the drawing below use the current
	// one.
	TestScreen screen(blitter, WIDTH, HEIGHT);
	GfxFillRect(0, 0, WIDTH, HEIGHT, 10);
	uint8_t map[256];
	Randomizer random;
	// A fixed seed gives every blitter the same scene; a different number or order of random calls
	// would change all that follows.
	random.SetSeed(7);
	// Some colours are mapped to 0, so that remapping also makes holes in pictures.
	for (uint8_t &index : map) index = random.Next(4) == 0 ? 0 : random.Next(256);
	map[0] = 0;
	_colour_remap_ptr = map;

	DrawPixelInfo target = _screen;
	// The screen keeps its size while the area shown on it grows: at four times the distance, 90
	// pixels show a width of 360.
	target.width = ScaleByZoom(WIDTH, zoom);
	target.height = ScaleByZoom(HEIGHT, zoom);
	target.zoom = zoom;
	_cur_dpi = &target;
	for (int i = 0; i < 200; i++) {
		// One picture in twenty is far wider than the screen and can be cut on both sides at once.
		// Widths and heights of 0 occur, too.
		const uint16_t width = random.Next(20) == 0 ? 900 : random.Next(41);
		const Picture picture = MakePicture(random, width, random.Next(31), art);
		// At normal zoom this runs from -40 to 109 on a screen of 90, so pictures also lie partly
		// or wholly outside.
		const int x = static_cast<int>(random.Next(target.width + 60)) - 40;
		const int y = static_cast<int>(random.Next(target.height + 60)) - 40;
		const SubSprite sub = {-2, 3, static_cast<int>(random.Next(30)), static_cast<int>(random.Next(30))};
		const bool whole = random.Next(3) != 0;
		const BlitterMode mode = random.Next(2) == 0 ? BLIT_NORMAL : BLIT_COLOUR_REMAP;
		GfxMainBlitter(Encode(picture.sprite).get(), x, y, mode, whole ? nullptr : &sub);
	}

	std::vector<Colour> picture;
	const bool indices = BlitterFactoryBase::CurrentBlitter()->GetScreenDepth() == 8;
	for (int i = 0; i < WIDTH * HEIGHT; i++) {
		// Indices are turned into colours, so that screens of both depths can be compared.
		picture.push_back(
			indices ? LookupPaletteColour(screen.IndexAt(i % WIDTH, i / WIDTH)) : Colour(screen.pixels[i]));
	}
	return picture;
}

} // namespace

TEST(Blitters, DrawTheSamePicture)
{
	const std::vector<Colour> expected = DrawScene("8bpp-simple", ZOOM_NORMAL);
	for (const char *blitter : {"8bpp-optimized", "32bpp-simple", "32bpp-optimized", "32bpp-anim"}) {
		EXPECT_TRUE(DrawScene(blitter, ZOOM_NORMAL) == expected) << blitter;
	}
	// An 8bpp screen cannot hold true colours, so here the simple 32bpp blitter is the measure.
	const std::vector<Colour> colourful = DrawScene("32bpp-simple", ZOOM_NORMAL, Art::TRUE_COLOURS);
	EXPECT_TRUE(DrawScene("32bpp-optimized", ZOOM_NORMAL, Art::TRUE_COLOURS) == colourful);
	for (ZoomLevel zoom = ZOOM_NORMAL; zoom < ZOOM_END; ++zoom) {
		for (Art art : {Art::INDICES, Art::TRUE_COLOURS}) {
			EXPECT_TRUE(DrawScene("32bpp-anim", zoom, art) == DrawScene("32bpp-optimized", zoom, art)) << int{zoom};
		}
	}
}

TEST(Blitters, MixAndShadeRoundedDown)
{
	const Colour red(255, 0, 0), blue(0, 0, 255), white(255, 255, 255), black(0, 0, 0);
	EXPECT_EQ(AlphaBlendColour(red, 128, blue), Colour(127, 0, 127));
	EXPECT_EQ(AlphaBlendColour(white, 128, black), Colour(127, 127, 127));
	// The difference is negative here: half of -255 is -127.5, which has to become -128 to give
	// 127. Cutting towards zero would give 128.
	EXPECT_EQ(AlphaBlendColour(black, 128, white), Colour(127, 127, 127));
	// 255 * 3 / 4 = 191.25, and the fraction is dropped. Likewise 255 * 154 / 256 = 153.4 becomes
	// 153 below.
	EXPECT_EQ(ShadeColour(white, 3, 4), Colour(191, 191, 191));
	EXPECT_EQ(ShadeColour(white, 1024 - 128, 1024), Colour(223, 223, 223));
	EXPECT_EQ(ShadeColour(white, 154, 256), Colour(153, 153, 153));
	EXPECT_EQ(GreyscaleColour(red), Colour(76, 76, 76));
	EXPECT_EQ(GreyscaleColour(Colour(0, 255, 0)), Colour(149, 149, 149));
}

TEST(Blitters, FartherAwayWovenColoursMix)
{
	TestScreen screen("32bpp-optimized", 4, 4);
	std::vector<SpriteLoader::Pixel> weave(16, {0, 0, 0, 255, 0});
	for (int i = 0; i < 16; i++) {
		// Adding the row number shifts every other row by one, which makes a chequerboard: 8 of 16
		// pixels have a red of 200, so their mean is 100.
		if ((i + i / 4) % 2 == 0) weave[i].r = 200;
	}
	const SpriteLoader::Sprite sprite = {4, 4, 0, 0, weave.data()};
	// The 16 by 16 area is 4 by 4 on the screen, and the whole sprite falls on one pixel.
	DrawPixelInfo target = {screen.pixels.data(), 0, 0, 16, 16, 4, ZOOM_OUT_4X};
	_cur_dpi = &target;
	GfxMainBlitter(Encode(sprite).get(), 0, 0, BLIT_NORMAL);
	EXPECT_EQ(screen.At(0, 0), Colour(100, 0, 0));
}

/** A game is loaded with its palette, while what was drawn from far away has mixed colours. */
TEST(Blitters, KeepMixedColoursWhenThePaletteIsLoaded)
{
	constexpr uint8_t DARK = 1, LIGHT = 14;
	TestScreen screen("32bpp-anim", 1, 1);
	SpriteLoader::Pixel weave[] = {{0, 0, 0, 255, DARK}, {0, 0, 0, 255, LIGHT}};
	const SpriteLoader::Sprite sprite = {1, 2, 0, 0, weave};
	DrawPixelInfo target = {screen.pixels.data(), 0, 0, 2, 2, 1, ZOOM_OUT_2X};
	_cur_dpi = &target;
	GfxMainBlitter(Encode(sprite).get(), 0, 0, BLIT_NORMAL);
	const Colour mixed = screen.At(0, 0);
	// Without a real mixture, the check at the end would prove nothing.
	ASSERT_NE(mixed, _cur_palette[DARK]);

	GfxInitPalettes();
	// Pixels that still belong to an index are coloured anew here. A mixture belongs to none and
	// has to stay as it is.
	BlitterFactoryBase::CurrentBlitter()->PaletteAnimate(_pal_first_dirty, _pal_count_dirty);
	EXPECT_EQ(screen.At(0, 0), mixed);
}

/* Water drawn as a picture, a rectangle or a single pixel goes on moving, also where the screen has moved or come back.
 */
TEST(Blitters, CyclingColoursFollowThePalette)
{
	constexpr uint8_t WATER = 245;
	TestScreen screen("32bpp-anim", 20, 10);
	Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
	SpriteLoader::Pixel water{0, 0, 0, 255, WATER};
	const SpriteLoader::Sprite sprite = {1, 1, 0, 0, &water};

	GfxMainBlitter(Encode(sprite).get(), 2, 2, BLIT_NORMAL);
	GfxFillRect(4, 2, 5, 2, WATER);
	GfxDrawLine(7, 2, 7, 2, WATER);
	// Holds x = 2 to 4, which is water, nothing, water. The blitter tells the size, as it has to
	// keep the indices along with the colours.
	std::vector<uint8_t> kept(blitter->BufferSize(3, 1));
	blitter->CopyToBuffer(blitter->MoveTo(_screen.dst, 2, 2), kept.data(), 3, 1);
	// Moves everything 3 to the right and 1 down: the water at 2, 4, 5 and 7 is then at 5, 7, 8
	// and 10 in row 3.
	GfxScroll(0, 0, 20, 10, 3, 1);
	// Takes away what was reported so far, so that the next call tells only of the palette.
	TestScreen::Shown();

	_palette_animation_counter += 100;
	DoPaletteAnimations();
	ASSERT_EQ(_pal_first_dirty, PALETTE_ANIM_START);
	blitter->PaletteAnimate(_pal_first_dirty, _pal_count_dirty);
	EXPECT_EQ(TestScreen::Shown(), std::vector<Rect>({{0, 0, 12, 8}})); // elsewhere, nothing has changed
	for (int x : {5, 7, 8, 10}) EXPECT_EQ(screen.At(x, 3), _cur_palette[WATER]) << x;
	EXPECT_EQ(screen.At(6, 3), Colour());

	// The buffer was filled before the palette turned, yet its water must come back in the present
	// colour.
	blitter->CopyFromBuffer(blitter->MoveTo(_screen.dst, 2, 8), kept.data(), 3, 1);
	EXPECT_EQ(screen.At(2, 8), _cur_palette[WATER]);
	EXPECT_EQ(screen.At(4, 8), _cur_palette[WATER]);
}

TEST(Blitters, MoveRowsThatOverlapThemselves)
{
	constexpr int WIDTH = 67;
	for (const int way : {-21, -2, 0, 1, 30}) {
		TestScreen screen("32bpp-anim", WIDTH, 1);
		for (int x = 0; x < WIDTH; x++) screen.pixels[x] = x;
		GfxScroll(0, 0, WIDTH, 1, way, 0);
		for (int x = 0; x < WIDTH; x++) {
			// Moved by 1, pixel 5 gets what was at 4, while pixel 0 has no source and keeps its
			// own. The order of copying matters, since source and target share the row.
			const int from = x - way >= 0 && x - way < WIDTH ? x - way : x; // nothing comes to the edge
			EXPECT_EQ(screen.At(x, 0), Colour(from)) << way;
		}
	}
}

TEST(Blitters, LeaveWhatStandsStillInTheSea)
{
	constexpr uint8_t WATER = 245, WHITE = 255;
	TestScreen screen("32bpp-anim", 12, 1);
	SpriteLoader::Pixel foam{0, 0, 0, 128, WHITE};
	const SpriteLoader::Sprite sprite = {1, 1, 0, 0, &foam};
	GfxFillRect(0, 0, 11, 0, WATER);
	// Half transparent white makes a fixed mixture, which must no longer follow the palette.
	GfxMainBlitter(Encode(sprite).get(), 5, 0, BLIT_NORMAL);
	const Colour seen = screen.At(5, 0);
	static constexpr uint8_t LEAVES_ALL_OUT[256] = {}; // like the shadow of black letters
	_colour_remap_ptr = LEAVES_ALL_OUT;
	// The sprite points to this pixel, so encoding it again gives an opaque one. The table then
	// leaves it out, and the water below must go on moving.
	foam.a = 255;
	GfxMainBlitter(Encode(sprite).get(), 7, 0, BLIT_COLOUR_REMAP);

	_palette_animation_counter += 100;
	DoPaletteAnimations();
	BlitterFactoryBase::CurrentBlitter()->PaletteAnimate(_pal_first_dirty, _pal_count_dirty);
	for (int x = 0; x < 12; x++) EXPECT_EQ(screen.At(x, 0), x == 5 ? seen : _cur_palette[WATER]) << x;
}

TEST(Blitters, AreChosenByName)
{
	EXPECT_STREQ(BlitterFactoryBase::ChooseBlitter("32BPP-Simple")->GetName(), "32bpp-simple");
	EXPECT_EQ(BlitterFactoryBase::ChooseBlitter("16bpp"), nullptr);
	// The unknown name has left the earlier choice in place.
	EXPECT_STREQ(BlitterFactoryBase::CurrentBlitter()->GetName(), "32bpp-simple");
	EXPECT_STREQ(BlitterFactoryBase::ChooseBlitter("")->GetName(), "32bpp-anim");

	std::string list;
	BlitterFactoryBase::ListBlitters(list);
	EXPECT_NE(list.find("        32bpp-anim: 32bpp Animation Blitter (palette animation)\n   32bpp-optimized"),
		std::string::npos);
}
