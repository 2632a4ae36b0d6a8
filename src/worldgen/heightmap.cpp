/** Reading pictures, and laying them over the map. */
#include "worldgen/heightmap.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <vector>

#include <png.h>

#include "base/log.h"
#include "catalogue/texts.h"
#include "files/file_to_saveload.h"
#include "files/fileio.h"
#include "gfx/bmp.h"
#include "gfx/gfx_func.h"
#include "grid/map.h"
#include "settings/settings_type.h"
#include "window/error.h"
#include "worldgen/terrain.h"

namespace {

/** A picture in shades of grey, from the top row down. */
struct Heightmap {
	uint32_t width = 0;
	uint32_t height = 0;
	std::vector<uint8_t> greys; ///< empty when only the size was wanted
};

/** Whether a picture is small enough to be scaled to a map, and to be held in memory. */
bool IsUsableSize(uint64_t width, uint64_t height)
{
	constexpr uint64_t MAX_SIDE = (1 << 18) - 1;
	constexpr uint64_t MAX_PIXELS = 1 << 26;
	return width > 0 && height > 0 && width <= MAX_SIDE && height <= MAX_SIDE && width * height <= MAX_PIXELS;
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

/** The library leaves its functions with a jump on errors, so everything that must be released is a member. */
class PNGReader {
public:
	PNGReader(FILE *file, Heightmap &picture) : file(file), picture(picture) {}
	~PNGReader() { png_destroy_read_struct(&this->png, &this->info, nullptr); }
	PNGReader(const PNGReader &) = delete;
	PNGReader &operator=(const PNGReader &) = delete;

	/** What is wrong with the picture, or INVALID_STRING_ID. */
	StringID Read(bool with_greys)
	{
		this->png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, OnError, OnWarning);
		if (this->png == nullptr) return TXT_ERROR_PNG_DAMAGED;
		this->info = png_create_info_struct(this->png);
		if (this->info == nullptr || setjmp(png_jmpbuf(this->png)) != 0) return TXT_ERROR_PNG_DAMAGED;

		png_init_io(this->png, this->file);
		png_read_info(this->png, this->info);
		this->picture.width = png_get_image_width(this->png, this->info);
		this->picture.height = png_get_image_height(this->png, this->info);
		if (!IsUsableSize(this->picture.width, this->picture.height)) return TXT_ERROR_PNG_WRONG_TYPE;
		if (with_greys) this->ReadGreys();
		return INVALID_STRING_ID;
	}

private:
	/** Lets the library deliver one byte for each channel, without transparency. */
	void ReadChannels()
	{
		png_set_strip_16(this->png);
		png_set_strip_alpha(this->png);
		png_set_packing(this->png);
		if (png_get_color_type(this->png, this->info) == PNG_COLOR_TYPE_GRAY) {
			png_set_expand_gray_1_2_4_to_8(this->png);
		}
		png_set_interlace_handling(this->png);
		png_read_update_info(this->png, this->info);

		const size_t row_size = png_get_rowbytes(this->png, this->info);
		this->picture.greys.resize(row_size * this->picture.height);
		this->rows.resize(this->picture.height);
		for (size_t y = 0; y < this->rows.size(); y++) this->rows[y] = &this->picture.greys[y * row_size];
		png_read_image(this->png, this->rows.data());
	}

	void ReadGreys()
	{
		this->ReadChannels();
		std::vector<uint8_t> &greys = this->picture.greys;
		if (png_get_color_type(this->png, this->info) == PNG_COLOR_TYPE_PALETTE) {
			const GreyPalette palette = this->ReadPalette();
			for (uint8_t &grey : greys) grey = palette[grey];
		} else if (png_get_channels(this->png, this->info) == 3) {
			const size_t pixels = greys.size() / 3;
			for (size_t i = 0; i < pixels; i++) greys[i] = GreyOf(greys[3 * i], greys[3 * i + 1], greys[3 * i + 2]);
			greys.resize(pixels);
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
	std::vector<png_bytep> rows;
};

StringID ReadHeightmapPNG(FILE *file, Heightmap &picture, bool with_greys)
{
	return PNGReader(file, picture).Read(with_greys);
}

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

StringID ReadHeightmapBMP(FILE *file, Heightmap &picture, bool with_greys)
{
	BmpBuffer buffer(file);
	BmpInfo info;
	BmpData data;
	if (!BmpReadHeader(&buffer, &info, &data)) return TXT_ERROR_BMP_UNUSABLE;
	if (!IsUsableSize(info.width, info.height)) return TXT_ERROR_BMP_UNUSABLE;
	picture.width = info.width;
	picture.height = info.height;
	if (!with_greys) return INVALID_STRING_ID;

	if (!BmpReadBitmap(&buffer, &info, &data)) return TXT_ERROR_BMP_UNUSABLE;
	const std::vector<uint8_t> &pixels = data.pixels;
	picture.greys.resize(static_cast<size_t>(info.width) * info.height);
	if (info.bits_per_pixel == 24) {
		for (size_t i = 0; i < picture.greys.size(); i++) {
			picture.greys[i] = GreyOf(pixels[3 * i], pixels[3 * i + 1], pixels[3 * i + 2]);
		}
	} else {
		const GreyPalette greys = ReadBmpPalette(info, data);
		std::ranges::transform(pixels, picture.greys.begin(), [&greys](uint8_t colour) { return greys[colour]; });
	}
	return INVALID_STRING_ID;
}

/** Reads a picture; when that fails, the player hears why. */
bool ReadHeightMap(const std::string &filename, Heightmap &picture, bool with_greys)
{
	const bool png = _file_to_saveload.mode == SL_PNG;
	if (!png && _file_to_saveload.mode != SL_BMP) error("A heightmap of unknown format %d", _file_to_saveload.mode);

	StringID fault = TXT_ERROR_HEIGHTMAP_NOT_FOUND;
	if (const FileHandle file = FioFOpenFile(filename)) {
		fault = (png ? ReadHeightmapPNG : ReadHeightmapBMP)(file.get(), picture, with_greys);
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
	const bool freeform = _settings_game.construction.freeform_edges;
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

void LoadHeightmap(const std::string &filename)
{
	Heightmap picture;
	if (!ReadHeightMap(filename, picture, true)) return;
	PlaceOnMap(picture);
	FixSlopes();
	MarkWholeScreenDirty();
}

bool GetHeightmapDimensions(const std::string &filename, unsigned *width, unsigned *height)
{
	Heightmap picture;
	if (!ReadHeightMap(filename, picture, false)) return false;
	*width = picture.width;
	*height = picture.height;
	return true;
}
