/**
 * The files that pictures are written to: PNG, BMP and PCX.
 */
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <limits>
#include <vector>

#include <png.h>

#include "base/log.h"
#include "base/math_func.h"
#include "files/fileio.h"
#include "gfx/screenshot.h"

namespace {

/** A few rows of a picture, with the memory for them. */
class Strip {
public:
	// The strip aims at about 64 KiB but has at least 16 rows and at most 128. A width of 1024 at
	// 1 byte per pixel gives 64 rows, at 4 bytes 16. The inner maximum avoids a division by zero
	// for an empty width.
	Strip(const ScreenshotImage &image, unsigned bytes_per_pixel)
		: image(image),
		  row_size(static_cast<size_t>(image.width) * image.pixel_format / 8),
		  max_rows(Clamp(65536 / std::max(image.width * bytes_per_pixel, 1u), 16u, 128u))
	{
		this->pixels.resize(this->row_size * this->max_rows);
	}

	/** Draws at most this many rows and tells how many. */
	unsigned Draw(unsigned y, unsigned rows)
	{
		// The pitch is in pixels, not bytes, and rows lie without gaps. `rows` must not exceed
		// `MaxRows()`, or the source would draw past the buffer.
		this->image.rows(this->pixels.data(), y, this->image.width, rows);
		return rows;
	}

	// What it points to is overwritten by the next `Draw`.
	uint8_t *Row(unsigned row) { return &this->pixels[row * this->row_size]; }
	unsigned MaxRows() const { return this->max_rows; }

private:
	// Only a reference, so the image must outlive the strip.
	const ScreenshotImage &image;
	size_t row_size;
	unsigned max_rows;
	std::vector<uint8_t> pixels;
};

bool HasColoursOrIndices(const ScreenshotImage &image) { return image.pixel_format == 8 || image.pixel_format == 32; }

/** Closes a file; false when something that was written before didn't reach it. */
bool Close(FileHandle file)
{
	// Has to be asked before closing, since the stream is gone afterwards.
	const bool sound = std::ferror(file.get()) == 0;
	// `release` keeps the handle from closing the stream a second time. `fclose` stands first so
	// that it runs even after an earlier error; it also reports when the last buffered bytes can't
	// be written.
	return std::fclose(file.release()) == 0 && sound;
}

/** Numbers of file headers, the lowest byte first. */
class Header {
public:
	Header &Byte(uint8_t value)
	{
		this->bytes.push_back(value);
		return *this;
	}
	// 0x0140 becomes the bytes 40 01. `Dword` builds on this, the lower word first.
	Header &Word(uint16_t value) { return this->Byte(value & 0xFF).Byte(value >> 8); }
	Header &Dword(uint32_t value) { return this->Word(value & 0xFFFF).Word(value >> 16); }
	// Pads with zeros up to a total size, not by a number of bytes; a header that is already
	// longer would be cut.
	Header &Fill(size_t size)
	{
		this->bytes.resize(size);
		return *this;
	}
	// The result isn't looked at here: a failed write leaves the stream's error flag set, which
	// `Close` finds.
	void Write(FILE *file) const { std::fwrite(this->bytes.data(), 1, this->bytes.size(), file); }

private:
	std::vector<uint8_t> bytes;
};

/** The library leaves its functions with a jump on errors, so everything that must be released is a member. */
class PNGWriter {
public:
	PNGWriter(const std::string &filename, const ScreenshotImage &image)
		: filename(filename), image(image), strip(image, 1), file(std::fopen(filename.c_str(), "wb"))
	{
	}
	// libpng accepts null pointers here, so this also fits a `Write` that gave up before creating
	// them.
	~PNGWriter() { png_destroy_write_struct(&this->png, &this->info); }

	bool Write()
	{
		if (this->file == nullptr) return false;
		// `this` is handed over as the error pointer, from which `NameOf` gets the file name for
		// the messages.
		this->png = png_create_write_struct(PNG_LIBPNG_VER_STRING, this, OnError, OnWarning);
		if (this->png == nullptr) return false;
		this->info = png_create_info_struct(this->png);
		// `setjmp` gives 0 at first. When libpng fails later, `OnError` jumps back here with 1,
		// and the members are released by their destructors as usual. It must stay in this
		// function, which is still active while `WriteAll` runs.
		if (this->info == nullptr || setjmp(png_jmpbuf(this->png)) != 0) return false;
		this->WriteAll();
		return Close(std::move(this->file));
	}

private:
	// Runs under the `setjmp` of `Write`. A jump skips destructors, so locals here must not own
	// anything.
	void WriteAll()
	{
		constexpr int FAST_LEVEL = 3; // packing is most of the work, and the usual level takes twice as long
		const bool indices = this->image.pixel_format == 8;
		png_init_io(this->png, this->file.get());
		png_set_filter(this->png, 0, PNG_FILTER_NONE);
		png_set_compression_level(this->png, FAST_LEVEL);
		png_set_IHDR(this->png, this->info, this->image.width, this->image.height, 8,
			indices ? PNG_COLOR_TYPE_PALETTE : PNG_COLOR_TYPE_RGB, PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT,
			PNG_FILTER_TYPE_DEFAULT);
		if (indices) {
			png_color colours[256];
			std::transform(this->image.palette.begin(), this->image.palette.end(), colours, [](Colour c) {
				return png_color{c.r(), c.g(), c.b()};
			});
			png_set_PLTE(this->png, this->info, colours, 256);
		}
		png_write_info(this->png, this->info);
		png_set_flush(this->png, 512);
		// In memory a pixel is blue, green, red and a spare byte. libpng swaps the order and drops
		// the spare, so 4 bytes become 3 in the file.
		if (!indices) {
			png_set_bgr(this->png);
			png_set_filler(this->png, 0, PNG_FILLER_AFTER);
		}

		// The last strip may be shorter: with 64 rows at most, a height of 100 is drawn as 64 and
		// 36.
		for (unsigned y = 0; y < this->image.height;) {
			const unsigned rows = this->strip.Draw(y, std::min(this->strip.MaxRows(), this->image.height - y));
			for (unsigned row = 0; row < rows; row++) png_write_row(this->png, this->strip.Row(row));
			y += rows;
		}
		png_write_end(this->png, this->info);
	}

	static const char *NameOf(png_structp png)
	{
		return static_cast<const PNGWriter *>(png_get_error_ptr(png))->filename.c_str();
	}
	static void OnWarning(png_structp png, png_const_charp message)
	{
		DEBUG(misc, 1, "[libpng] warning: %s - %s", message, NameOf(png));
	}
	// libpng doesn't expect its error handler to return, so this leaves by the jump.
	[[noreturn]] static void OnError(png_structp png, png_const_charp message)
	{
		DEBUG(misc, 0, "[libpng] error: %s - %s", message, NameOf(png));
		png_longjmp(png, 1);
	}

	const std::string &filename;
	const ScreenshotImage &image;
	Strip strip;
	FileHandle file;
	// Null until `Write` creates them, as the destructor passes both on in any case.
	png_structp png = nullptr;
	png_infop info = nullptr;
};

} // namespace

bool MakePNGImage(const std::string &filename, const ScreenshotImage &image)
{
	// The format is checked first, so a picture that can't be stored doesn't create a file.
	return HasColoursOrIndices(image) && PNGWriter(filename, image).Write();
}

bool MakeBMPImage(const std::string &filename, const ScreenshotImage &image)
{
	if (!HasColoursOrIndices(image)) return false;

	const bool indices = image.pixel_format == 8;
	const unsigned bytes_per_pixel = indices ? 1 : 3;
	// Rows are padded to a multiple of 4 bytes: 101 pixels of 3 bytes are 303, which becomes 304.
	// The 64 bits keep large pictures from wrapping before the size is checked.
	const uint64_t pitch = (static_cast<uint64_t>(image.width) * bytes_per_pixel + 3) & ~uint64_t{3};
	// Pixels start at 54, or at 1078 when 256 colours of 4 bytes come before them.
	const uint32_t pixel_offset = 14 + 40 + (indices ? 1024 : 0);
	const uint64_t file_size = pixel_offset + pitch * image.height;
	// The header has only 32 bits for the size. This is checked before the file is opened, so
	// nothing is left behind.
	if (file_size > std::numeric_limits<uint32_t>::max()) return false;

	FileHandle file(std::fopen(filename.c_str(), "wb"));
	if (file == nullptr) return false;
	Header header;
	header.Byte('B').Byte('M').Dword(static_cast<uint32_t>(file_size)).Dword(0).Dword(pixel_offset);
	header.Dword(40).Dword(image.width).Dword(image.height).Word(1).Word(bytes_per_pixel * 8);
	header.Dword(0).Dword(0).Dword(0).Dword(0).Dword(0).Dword(0); // not packed; sizes that nobody needs
	if (indices) {
		for (Colour c : image.palette) header.Byte(c.b()).Byte(c.g()).Byte(c.r()).Byte(0);
	}
	header.Write(file.get());

	/* The last row comes first. */
	Strip strip(image, image.pixel_format / 8);
	// Starts as zeros, and the copying below stops before the padding, so that stays zero in every
	// row.
	std::vector<uint8_t> line(pitch);
	// `bottom` counts the rows still to be written. With strips of 64, a height of 100 draws rows
	// 36 to 99 first, then 0 to 35. A write error ends the loop early, and `Close` reports it.
	for (unsigned bottom = image.height; bottom > 0 && std::ferror(file.get()) == 0;) {
		const unsigned rows = std::min(strip.MaxRows(), bottom);
		bottom -= strip.Draw(bottom - rows, rows);
		// The test comes before the decrement takes effect, so the unsigned counter reaches row 0
		// and stops there.
		for (unsigned row = rows; row-- > 0;) {
			const uint8_t *src = strip.Row(row);
			if (indices) {
				std::copy_n(src, image.width, line.data());
			} else {
				// The fourth byte of each pixel is dropped; the rest is already in the file's
				// order of blue, green, red.
				for (unsigned x = 0; x < image.width; x++) std::copy_n(src + x * 4, 3, &line[x * 3]);
			}
			std::fwrite(line.data(), 1, line.size(), file.get());
		}
	}
	return Close(std::move(file));
}

/** Writes a row as runs of equal bytes. */
static void WritePCXRow(FILE *file, const uint8_t *row, unsigned width)
{
	// A byte with both top bits set is a count, and the lower six bits hold it, hence at most 63.
	constexpr uint8_t RUN = 0xC0;
	constexpr unsigned MAX_RUN = 0x3F;
	for (unsigned x = 0; x < width;) {
		const uint8_t value = row[x];
		unsigned count = 1;
		while (count < MAX_RUN && x + count < width && row[x + count] == value) count++;
		// Three bytes of 5 become C3 05, and a single 20 stays 20. A single C8 needs a count as
		// well, C1 C8, or it would be read as one itself. A run of 100 is split into 63 and 37.
		if (count > 1 || value >= RUN) std::fputc(RUN | count, file);
		std::fputc(value, file);
		x += count;
	}
}

bool MakePCXImage(const std::string &filename, const ScreenshotImage &image)
{
	if (image.pixel_format == 32) {
		DEBUG(misc, 0, "Can't convert a 32bpp screenshot to PCX format. Please pick another format.");
		return false;
	}
	constexpr unsigned MAX_SIDE = std::numeric_limits<uint16_t>::max();
	// The header keeps sizes in 16 bits and the last column as width - 1, which would wrap for a
	// width of 0.
	if (image.pixel_format != 8 || image.width == 0 || image.width > MAX_SIDE || image.height > MAX_SIDE) return false;

	FileHandle file(std::fopen(filename.c_str(), "wb"));
	if (file == nullptr) return false;
	constexpr uint8_t MANUFACTURER = 10, VERSION = 5, PACKED = 1, BITS = 8;
	Header header;
	header.Byte(MANUFACTURER).Byte(VERSION).Byte(PACKED).Byte(BITS).Word(0).Word(0);
	header.Word(image.width - 1).Word(image.height - 1).Word(320).Word(320);
	// `Fill` takes the end position: zeros up to byte 65, then the fields that belong there, then
	// zeros up to the full 128 bytes.
	header.Fill(65).Byte(1).Word(image.width).Word(1).Word(image.width).Word(image.height).Fill(128);
	header.Write(file.get());

	Strip strip(image, 1);
	for (unsigned y = 0; y < image.height && std::ferror(file.get()) == 0;) {
		const unsigned rows = strip.Draw(y, std::min(strip.MaxRows(), image.height - y));
		// Rows are packed one by one, so a run never crosses into the next row.
		for (unsigned row = 0; row < rows; row++) WritePCXRow(file.get(), strip.Row(row), image.width);
		y += rows;
	}

	// The colours follow the pixels here, unlike in the other two formats: one leading byte and
	// 256 times 3 bytes, 769 in all.
	Header palette;
	palette.Byte(12);
	for (Colour c : image.palette) palette.Byte(c.r()).Byte(c.g()).Byte(c.b());
	palette.Write(file.get());
	return Close(std::move(file));
}
