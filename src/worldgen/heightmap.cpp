/** Reading pictures, and laying them over the map. */
#include "worldgen/heightmap.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <vector>

#include <png.h>

#include "base/log.h"
#include "catalogue/texts/error.h"
#include "files/fileio.h"
#include "gfx/bmp.h"
#include "gfx/gfx_func.h"
#include "grid/map.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "window/error.h"
#include "worldgen/terrain.h"

namespace {

/** A picture in shades of grey, from the top row down. */
struct Heightmap {
	uint32_t width = 0;
	uint32_t height = 0;
	std::vector<uint8_t> greys;
};

/** Whether a picture is small enough to be scaled to a map, and to be held in the memory of a handheld. */
bool IsUsableSize(uint64_t width, uint64_t height, unsigned bytes_per_pixel)
{
	constexpr uint64_t MAX_SIDE = (1 << 18) - 1;
	constexpr uint64_t MAX_BYTES = 1 << 24;
	return width > 0 && height > 0 && width <= MAX_SIDE && height <= MAX_SIDE &&
		   width * height * bytes_per_pixel <= MAX_BYTES;
}

uint8_t GreyOf(unsigned red, unsigned green, unsigned blue)
{
	return (red * 19595 + green * 38470 + blue * 7471) >> 16;
}

/** The grey of each colour of a palette; behind its end is black. */
using GreyPalette = std::array<uint8_t, 256>;

/** A palette of 16 colours stands for 16 levels, in its order. */
void NumberColouredPalette(GreyPalette &greys, unsigned count, bool coloured)
{
	constexpr unsigned LEVELS = 16;
	if (count != LEVELS || !coloured) return;
	for (unsigned i = 0; i < LEVELS; i++) greys[i] = i * LEVELS;
}

/* PNG. */

/** The rows or columns that arrive together: every `step`th one. */
struct Comb {
	uint32_t start;
	uint32_t step;
};

/** The library leaves its functions with a jump on errors, so everything that must be released is a member. */
class PNGReader {
public:
	PNGReader(FILE *file, Heightmap &picture) : file(file), picture(picture) {}
	~PNGReader() { png_destroy_read_struct(&this->png, &this->info, nullptr); }
	PNGReader(const PNGReader &) = delete;
	PNGReader &operator=(const PNGReader &) = delete;

	/** What is wrong with the picture, or INVALID_STRING_ID. */
	StringID Read()
	{
		this->png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, OnError, OnWarning);
		if (this->png == nullptr) return TXT_ERROR_PNG_DAMAGED;
		this->info = png_create_info_struct(this->png);
		if (this->info == nullptr || setjmp(png_jmpbuf(this->png)) != 0) return TXT_ERROR_PNG_DAMAGED;

		png_init_io(this->png, this->file);
		png_read_info(this->png, this->info);
		this->picture.width = png_get_image_width(this->png, this->info);
		this->picture.height = png_get_image_height(this->png, this->info);
		if (!IsUsableSize(this->picture.width, this->picture.height, 1)) return TXT_ERROR_PNG_WRONG_TYPE;
		this->ReadGreys();
		return INVALID_STRING_ID;
	}

private:
	/** Lets the library deliver one byte for each channel, without transparency. */
	void PrepareChannels()
	{
		png_set_strip_16(this->png);
		png_set_strip_alpha(this->png);
		png_set_packing(this->png);
		if (png_get_color_type(this->png, this->info) == PNG_COLOR_TYPE_GRAY) {
			png_set_expand_gray_1_2_4_to_8(this->png);
		}
		png_read_update_info(this->png, this->info);
		this->row.resize(png_get_rowbytes(this->png, this->info));
	}

	void ReadGreys()
	{
		this->PrepareChannels();
		this->picture.greys.resize(static_cast<size_t>(this->picture.width) * this->picture.height);
		if (png_get_interlace_type(this->png, this->info) == PNG_INTERLACE_NONE) {
			this->ReadRows({0, 1}, {0, 1});
		} else {
			for (int pass = 0; pass < PNG_INTERLACE_ADAM7_PASSES; pass++) {
				const uint32_t first_row = PNG_PASS_START_ROW(pass); // signed in the library
				const uint32_t first_column = PNG_PASS_START_COL(pass);
				this->ReadRows(
					{first_row, 1u << PNG_PASS_ROW_SHIFT(pass)}, {first_column, 1u << PNG_PASS_COL_SHIFT(pass)});
			}
		}
		png_read_end(this->png, nullptr);
	}

	/** Turns each row into greys before the next one is read: colours would take several times the memory. */
	void ReadRows(Comb rows, Comb columns)
	{
		const uint32_t width = this->picture.width;
		if (columns.start >= width) return;

		const bool has_palette = png_get_color_type(this->png, this->info) == PNG_COLOR_TYPE_PALETTE;
		const GreyPalette palette = has_palette ? this->ReadPalette() : GreyPalette{};
		const int channels = png_get_channels(this->png, this->info);
		for (uint32_t y = rows.start; y < this->picture.height; y += rows.step) {
			png_read_row(this->png, this->row.data(), nullptr);
			uint8_t *line = &this->picture.greys[static_cast<size_t>(y) * width];
			const uint8_t *pixel = this->row.data();
			for (uint32_t x = columns.start; x < width; x += columns.step, pixel += channels) {
				line[x] = has_palette ? palette[*pixel] : channels == 3 ? GreyOf(pixel[0], pixel[1], pixel[2]) : *pixel;
			}
		}
	}

	GreyPalette ReadPalette() const
	{
		GreyPalette greys{};
		png_colorp colours = nullptr;
		int count = 0;
		png_get_PLTE(this->png, this->info, &colours, &count);
		bool coloured = false;
		for (int i = 0; i < count; i++) {
			const png_color &c = colours[i];
			greys[i] = GreyOf(c.red, c.green, c.blue);
			coloured |= c.red != c.green || c.green != c.blue;
		}
		NumberColouredPalette(greys, count, coloured);
		return greys;
	}

	static void OnWarning(png_structp, png_const_charp message) { DEBUG(misc, 1, "[libpng] warning: %s", message); }
	[[noreturn]] static void OnError(png_structp png, png_const_charp message)
	{
		DEBUG(misc, 0, "[libpng] error: %s", message);
		png_longjmp(png, 1);
	}

	FILE *file;
	Heightmap &picture;
	png_structp png = nullptr;
	png_infop info = nullptr;
	std::vector<png_byte> row; ///< as the library delivers it
};

StringID ReadHeightmapPNG(FILE *file, Heightmap &picture) { return PNGReader(file, picture).Read(); }

/* BMP. */

GreyPalette ReadBmpPalette(const BmpInfo &info, const BmpData &data)
{
	GreyPalette greys{};
	if (info.colour_count == 2) { // black and white are the sea and the land
		greys[1] = 16;
		return greys;
	}
	bool coloured = false;
	const unsigned count = std::min<unsigned>(info.colour_count, greys.size());
	for (unsigned i = 0; i < count; i++) {
		const auto &[blue, green, red, unused] = data.colours[i];
		greys[i] = GreyOf(red, green, blue);
		coloured |= red != green || green != blue;
	}
	NumberColouredPalette(greys, info.colour_count, coloured);
	return greys;
}

StringID ReadHeightmapBMP(FILE *file, Heightmap &picture)
{
	BmpBuffer buffer(file);
	BmpInfo info;
	BmpData data;
	if (!BmpReadHeader(&buffer, &info, &data)) return TXT_ERROR_BMP_UNUSABLE;
	const unsigned channels = info.bits_per_pixel == 24 ? 3 : 1;
	if (!IsUsableSize(info.width, info.height, channels)) return TXT_ERROR_BMP_UNUSABLE;
	if (!BmpReadBitmap(&buffer, &info, &data)) return TXT_ERROR_BMP_UNUSABLE;

	picture = {info.width, info.height, std::move(data.pixels)};
	std::vector<uint8_t> &greys = picture.greys;
	if (channels == 3) {
		const size_t pixels = greys.size() / channels;
		for (size_t i = 0; i < pixels; i++) greys[i] = GreyOf(greys[3 * i], greys[3 * i + 1], greys[3 * i + 2]);
		greys.resize(pixels);
	} else {
		const GreyPalette palette = ReadBmpPalette(info, data);
		for (uint8_t &grey : greys) grey = palette[grey];
	}
	return INVALID_STRING_ID;
}

/** Reads a picture; when that fails, the player hears why. */
bool ReadHeightMap(const FileToLoad &file, Heightmap &picture)
{
	const bool png = file.mode == SL_PNG;
	if (!png && file.mode != SL_BMP) error("A heightmap of unknown format %d", file.mode);

	StringID fault = TXT_ERROR_HEIGHTMAP_NOT_FOUND;
	if (const FileHandle opened = FioFOpenFile(file.name)) {
		fault = (png ? ReadHeightmapPNG : ReadHeightmapBMP)(opened.get(), picture);
	}
	if (fault == INVALID_STRING_ID) return true;
	ShowErrorMessage(png ? TXT_ERROR_CANT_LOAD_PNG : TXT_ERROR_CANT_LOAD_BMP, fault, 0, 0);
	return false;
}

/* From the picture to the map. */

/** Tiles along a side of the map, and where the picture lies on them. */
struct Span {
	unsigned tiles;
	unsigned pad; ///< sea on both sides of the picture
	uint32_t pixels;

	/**
	 * The pixel for a tile at a distance from the picture's beginning; the scale has FRACTION bits behind the point.
	 */
	uint32_t PixelAt(unsigned distance, uint32_t scale) const
	{
		return std::min((distance << FRACTION) / scale, this->pixels - 1);
	}
	static constexpr int FRACTION = 14;
};

/** Lays the picture on the map: it fills the map in one direction, and lies in its middle in the other one. */
void PlaceOnMap(const Heightmap &picture)
{
	constexpr int FRACTION = Span::FRACTION;
	const bool clockwise = _settings_game.game_creation.heightmap_rotation != 0;
	const bool freeform = HasFreeformEdges();
	Span row{clockwise ? MapSizeY() : MapSizeX(), 0, picture.width};
	Span column{clockwise ? MapSizeX() : MapSizeY(), 0, picture.height};

	uint32_t scale;
	if ((row.tiles << FRACTION) / column.tiles < (row.pixels << FRACTION) / column.pixels) {
		scale = (row.tiles << FRACTION) / row.pixels;
		column.pad = (1 + column.tiles - (scale * column.pixels >> FRACTION)) / 2;
	} else {
		scale = (column.tiles << FRACTION) / column.pixels;
		row.pad = (1 + row.tiles - (scale * row.pixels >> FRACTION)) / 2;
	}

	const auto is_outside = [freeform](const Span &span, unsigned at) {
		return at < span.pad || at >= span.tiles - span.pad - (freeform ? 0 : 1);
	};
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const unsigned in_row = clockwise ? TileY(tile) : TileX(tile);
		const unsigned in_column = clockwise ? TileX(tile) : TileY(tile);
		const bool low_border = !freeform && DistanceFromEdge(tile) < 2;
		if (low_border || is_outside(row, in_row) || is_outside(column, in_column)) {
			MakeLand(tile, 0);
			continue;
		}
		const unsigned from_left = clockwise ? in_row - row.pad : row.tiles - row.pad - 1 - in_row;
		const size_t y = column.PixelAt(in_column - column.pad, scale);
		MakeLand(tile, picture.greys[y * picture.width + row.PixelAt(from_left, scale)] / 16);
	}
}

} // namespace

void LoadHeightmap(const FileToLoad &file)
{
	Heightmap picture;
	if (!ReadHeightMap(file, picture)) return;
	PlaceOnMap(picture);
	FixSlopes();
	MarkWholeScreenDirty();
}

bool GetHeightmapDimensions(const FileToLoad &file, unsigned *width, unsigned *height)
{
	Heightmap picture;
	if (!ReadHeightMap(file, picture)) return false;
	*width = picture.width;
	*height = picture.height;
	return true;
}
