/**
 * Pictures become land, whatever their kind; broken ones change nothing.
 */
#include "settings/game_settings.h"
#include "worldgen/heightmap.h"

#include <png.h>

#include "support/generated_world.h"
#include "support/temp_directory.h"
#include "window/window.h"

namespace {

constexpr int SIDE = 64;

// Tests write their picture to one file, which the next write replaces, and then make land of it.
// The loader gets its name and kind from `picture`, so whoever writes the bytes also sets `mode`.
class Heightmaps : public GeneratedWorld {
protected:
	void SetUp() override
	{
		GeneratedWorld::SetUp();
		_game_mode = GM_EDITOR; // where land needs no towns
		_settings_newgame.construction.freeform_edges = false;
		this->picture.name = this->dir.path + "picture";
	}

	/** A picture whose rows are all the same. */
	void WritePng(int colour_type, int depth, const std::vector<uint8_t> &row,
		const std::vector<png_color> &colours = {}, int width = SIDE, int height = SIDE)
	{
		FileHandle file(std::fopen(this->picture.name.c_str(), "wb"));
		png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
		png_infop info = png_create_info_struct(png);
		png_init_io(png, file.get());
		png_set_IHDR(png, info, width, height, depth, colour_type, this->interlace, PNG_COMPRESSION_TYPE_DEFAULT,
			PNG_FILTER_TYPE_DEFAULT);
		if (!colours.empty()) png_set_PLTE(png, info, colours.data(), colours.size());
		// Otherwise libpng would object to the case whose pixels have index 9 in a palette of two
		// colours.
		png_set_check_for_invalid_index(png, 0);
		png_write_info(png, info);
		// Adam7 takes seven passes and a plain picture one. Each pass gets all the rows, from
		// which libpng picks the pixels it needs.
		for (int passes = png_set_interlace_handling(png); passes > 0; passes--) {
			for (int y = 0; y < height; y++) png_write_row(png, row.data());
		}
		png_write_end(png, info);
		png_destroy_write_struct(&png, &info);
		this->picture.mode = SL_PNG;
	}

	/** A picture of one colour. */
	void WriteBmp(uint16_t depth, std::string pixel, const std::vector<uint32_t> &colours)
	{
		const auto number = [](uint32_t value, int bytes) {
			std::string text;
			for (; bytes > 0; bytes--, value >>= 8) text += static_cast<char>(value);
			return text;
		};
		// The two headers take 14 + 40 = 54 bytes and each colour 4, so with 16 colours the pixels
		// begin at byte 118.
		std::string text = "BM" + number(0, 8) + number(54 + 4 * colours.size(), 4) + number(40, 4) + number(SIDE, 4) +
						   number(SIDE, 4) + number(1, 2) + number(depth, 2) + number(0, 16) +
						   number(colours.size(), 4) + number(0, 4);
		for (uint32_t colour : colours) text += number(colour, 4);
		// Rows of a BMP file are padded to four bytes, but 64 pixels take 8, 32, 64 or 192 bytes
		// at the depths used here, so they need no padding. `pixel` must not be empty, or the loop
		// below would not end.
		const size_t size = text.size() + SIDE * SIDE * depth / 8;
		while (text.size() < size) text += pixel;
		this->dir.Write("picture", text);
		this->picture.mode = SL_BMP;
	}

	void MakeLand() const { GenerateWorld(GW_HEIGHTMAP, SIDE, SIDE, true, this->picture); }

	unsigned HeightInTheMiddle() const
	{
		this->MakeLand();
		CheckLand();
		return TileHeight(TileXY(SIDE / 2, SIDE / 2));
	}

	bool IsUsable() const
	{
		unsigned width, height;
		return GetHeightmapDimensions(this->picture, &width, &height);
	}

	TempDirectory dir;
	FileToLoad picture;
	int interlace = PNG_INTERLACE_NONE;
};

/** Sixteen colours of which one is no grey. */
const std::vector<png_color> SIXTEEN_COLOURS = [] {
	std::vector<png_color> colours(16);
	// The other colours are black. When pixels of index 7 come out at height 7, they have thus
	// been read by their index, not by their colour.
	colours[3] = {10, 20, 30};
	return colours;
}();

} // namespace

TEST_F(Heightmaps, OfEveryKindAreRead)
{
	// Where brightness counts, the expected height is a sixteenth of it, rounded down: 0x5F is 95
	// and gives 5, and the grey 48 in a palette gives 3. An index outside the palette gives 0.
	const struct {
		int colour_type;
		int depth;
		uint8_t pixels;
		std::vector<png_color> colours;
		unsigned height;
	} pngs[] = {
		{PNG_COLOR_TYPE_GRAY, 1, 0xFF, {}, 15},
		{PNG_COLOR_TYPE_GRAY, 2, 0xAA, {}, 10},
		{PNG_COLOR_TYPE_GRAY, 4, 0x77, {}, 7},
		{PNG_COLOR_TYPE_GRAY, 8, 0x5F, {}, 5},
		{PNG_COLOR_TYPE_GRAY, 16, 0x5F, {}, 5},
		{PNG_COLOR_TYPE_GRAY_ALPHA, 8, 0x5F, {}, 5},
		{PNG_COLOR_TYPE_RGB, 8, 0x80, {}, 8},
		{PNG_COLOR_TYPE_PALETTE, 4, 0x77, SIXTEEN_COLOURS, 7},
		{PNG_COLOR_TYPE_PALETTE, 1, 0xFF, {{0, 0, 0}, {48, 48, 48}}, 3},
		{PNG_COLOR_TYPE_PALETTE, 8, 9, {{0, 0, 0}, {48, 48, 48}}, 0},
	};
	for (const auto &c : pngs) {
		this->WritePng(c.colour_type, c.depth, std::vector<uint8_t>(SIDE * 8, c.pixels), c.colours);
		EXPECT_EQ(HeightInTheMiddle(), c.height) << "colour type " << c.colour_type << ", " << c.depth << " bits";
	}

	// The white picture of 1 bit and the coloured one of 4 bits are expected at their index, 1 and
	// 5. The others follow their brightness: 0x40 / 16 = 4.
	const struct {
		uint16_t depth;
		std::string pixel;
		std::vector<uint32_t> colours;
		unsigned height;
	} bmps[] = {
		{1, "\xFF", {0, 0xFFFFFF}, 1},
		{4, "\x55", std::vector<uint32_t>(16, 0x123456), 5},
		{8, "\x01", {0, 0x404040, 0}, 4},
		{24, "\x60", {}, 6},
	};
	for (const auto &c : bmps) {
		this->WriteBmp(c.depth, c.pixel, c.colours);
		EXPECT_EQ(HeightInTheMiddle(), c.height) << c.depth << " bits";
	}
}

TEST_F(Heightmaps, LieOnTheMapAsThePlayerTurnsThem)
{
	std::vector<uint8_t> row(SIDE);
	std::fill_n(row.begin(), SIDE / 4, 255); // high land at the left side of the picture
	for (const int kind : {PNG_INTERLACE_ADAM7, PNG_INTERLACE_NONE}) {
		this->interlace = kind;
		this->WritePng(PNG_COLOR_TYPE_GRAY, 8, row);
		this->MakeLand();
		EXPECT_GT(TileHeight(TileXY(SIDE - 8, 32)), 4u);
		EXPECT_EQ(TileHeight(TileXY(8, 32)), 0u);
	}

	_settings_newgame.game_creation.heightmap_rotation = 1;
	this->MakeLand();
	EXPECT_GT(TileHeight(TileXY(32, 8)), 4u);
	EXPECT_EQ(TileHeight(TileXY(32, SIDE - 8)), 0u);
}

TEST_F(Heightmaps, LieInTheMiddleWhenTheirSidesDiffer)
{
	// The picture is twice as wide as the map, so it shrinks to 64 by 32, and (64 - 32) / 2 = 16
	// leaves sea up to y = 15. White stands for height 15, but beside the sea the land has risen
	// only to 1.
	this->WritePng(PNG_COLOR_TYPE_GRAY, 8, std::vector<uint8_t>(2 * SIDE, 255), {}, 2 * SIDE, SIDE);
	this->MakeLand();
	EXPECT_EQ(TileHeight(TileXY(32, 15)), 0u);
	EXPECT_EQ(TileHeight(TileXY(32, 16)), 1u);
	EXPECT_EQ(TileHeight(TileXY(32, 46)), 1u);
	EXPECT_EQ(TileHeight(TileXY(32, 47)), 0u);

	unsigned width = 0;
	unsigned height = 0;
	EXPECT_TRUE(GetHeightmapDimensions(this->picture, &width, &height));
	EXPECT_EQ(width, 2u * SIDE);
	EXPECT_EQ(height, 1u * SIDE);
}

TEST_F(Heightmaps, ThatAreBrokenLeaveTheSea)
{
	this->WritePng(PNG_COLOR_TYPE_GRAY, 8, std::vector<uint8_t>(SIDE, 255));
	const std::string png = this->dir.Read("picture");
	std::string huge = png;
	// In a PNG file the width starts at byte 16 and the height at byte 20, highest byte first, so
	// each 64 becomes 0x10000040, over 268 million.
	huge[16] = huge[20] = 0x10; // the sides' highest bytes; the checksum is wrong, too
	this->WriteBmp(8, "\x01", {0, 0x404040});
	const std::string bmp = this->dir.Read("picture");
	std::string flat = bmp;
	// This is the lowest byte of the width and the only one that isn't 0 for 64, so the width
	// becomes 0.
	flat[18] = 0;

	const struct {
		SaveOrLoadMode mode;
		std::string bytes;
	} cases[] = {
		{SL_PNG, ""},
		{SL_PNG, "picture"},
		{SL_PNG, png.substr(0, png.size() / 2)},
		{SL_PNG, huge},
		{SL_PNG, bmp},
		{SL_BMP, ""},
		{SL_BMP, png},
		{SL_BMP, bmp.substr(0, 100)},
		{SL_BMP, flat},
	};
	for (const auto &c : cases) {
		this->dir.Write("picture", c.bytes);
		this->picture.mode = c.mode;
		EXPECT_FALSE(IsUsable()) << "choosing it must not cost the game that runs";
		EXPECT_EQ(HeightInTheMiddle(), 0u);
		EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr) << "the player hears of it";
	}
	this->picture.name += " that is missing";
	EXPECT_EQ(HeightInTheMiddle(), 0u);
}

TEST_F(Heightmaps, ThatWouldFillTheMemoryAreRefused)
{
	// 4096 * 4096 = 16777216 pixels are still accepted, but one more column is not. At 1 bit, a
	// row of 4096 pixels fills 512 bytes, and 4097 need a 513th.
	this->WritePng(PNG_COLOR_TYPE_GRAY, 1, std::vector<uint8_t>(512), {}, 4096, 4096);
	EXPECT_TRUE(IsUsable());
	this->WritePng(PNG_COLOR_TYPE_GRAY, 1, std::vector<uint8_t>(513), {}, 4097, 4096);
	EXPECT_FALSE(IsUsable());
}
