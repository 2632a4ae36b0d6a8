/** Reading BMP files: plain rows of 1, 4, 8 and 24 bits, and runs of bytes and nibbles. */
#include "gfx/bmp.h"

#include <algorithm>
#include <span>

namespace {

// Turns a BMP file into colour numbers, or into red, green and blue bytes. BmpReadHeader has to
// come first: it fills the BmpInfo that all later steps calculate with, and reads the colours.
// BmpReadBitmap then goes to the pixels, checks the size before it takes memory, and leaves the
// rest to ReadPlainRows or ReadRuns. Both find their place through RowOf, and the count of
// consumed bytes in BmpBuffer tells where a row's padding starts.
constexpr uint32_t OS2_HEADER_SIZE = 12;
/** Packed pictures may claim any size; this one is larger than any map. */
constexpr uint64_t MAX_PIXELS = 1 << 25;

enum Compression : uint8_t {
	PLAIN,
	RUNS_OF_BYTES,
	RUNS_OF_NIBBLES,
};

/** The pixels of a row in the file. */
uint8_t *RowOf(const BmpInfo *info, BmpData *data, uint32_t row_in_file)
{
	const size_t bytes = info->bits_per_pixel == 24 ? 3 : 1;
	// Files begin with the bottom row: with a height of 3, row 0 of the file is row 2 in memory.
	return data->pixels.data() + static_cast<size_t>(info->height - 1 - row_in_file) * info->width * bytes;
}

uint64_t BytesPerRow(const BmpInfo *info)
{
	// Rows are filled up to whole groups of 32 bits: 3 pixels of 24 bits are 72 bits, which take
	// 12 bytes. The cast keeps a huge width from wrapping.
	return (static_cast<uint64_t>(info->width) * info->bits_per_pixel + 31) / 32 * 4;
}

void ReadPlainRow(BmpBuffer *buffer, const BmpInfo *info, uint8_t *row)
{
	if (info->bits_per_pixel == 24) {
		for (uint32_t x = 0; x < info->width; x++) {
			// The file has blue first and memory has red first, so the channels are filled
			// backwards.
			for (int channel = 2; channel >= 0; channel--) row[x * 3 + channel] = buffer->ReadByte();
		}
		return;
	}

	const int bits = info->bits_per_pixel;
	const int mask = (1 << bits) - 1;
	for (uint32_t x = 0; x < info->width;) {
		const uint8_t packed = buffer->ReadByte();
		// The leftmost pixel sits in the highest bits: with 4 bits, 0xAB gives 0xA and then 0xB.
		// The test of x drops the unused bits of a row's last byte.
		for (int shift = 8 - bits; shift >= 0 && x < info->width; shift -= bits) row[x++] = packed >> shift & mask;
	}
}

/** Whether a file that goes on for `remaining` bytes holds all rows; the last one may lack its padding. */
bool HasPlainRows(const BmpInfo *info, uint64_t remaining)
{
	// Needs a width and height above 0, or this would wrap and the division below would fail.
	const uint64_t rows_before_last = info->height - 1;
	// Dividing instead of multiplying avoids an overflow, and makes the subtraction below stay at
	// 0 or more. Two rows of 3 pixels with 24 bits need 12 + 9 = 21 bytes.
	if (rows_before_last > remaining / BytesPerRow(info)) return false;
	const uint64_t last_row = (static_cast<uint64_t>(info->width) * info->bits_per_pixel + 7) / 8;
	return last_row <= remaining - rows_before_last * BytesPerRow(info);
}

void ReadPlainRows(BmpBuffer *buffer, const BmpInfo *info, BmpData *data)
{
	for (uint32_t row = 0; row < info->height; row++) {
		const uint32_t begin = buffer->Consumed();
		ReadPlainRow(buffer, info, RowOf(info, data, row));
		buffer->SkipBytes(static_cast<int64_t>(BytesPerRow(info)) - (buffer->Consumed() - begin));
	}
}

/** The colours of a run: one byte each, or the halves of a byte in turn. */
uint8_t PickNibble(uint8_t packed, uint32_t i) { return i % 2 == 0 ? packed >> 4 : packed & 0xF; }

/** Reads pixels that are no run, up to a whole word. */
bool ReadSingly(BmpBuffer *buffer, bool nibbles, std::span<uint8_t> pixels)
{
	uint8_t packed = 0;
	int bytes = 0;
	for (uint32_t i = 0; i < pixels.size(); i++) {
		if (!nibbles || i % 2 == 0) {
			if (buffer->AtEnd()) return false;
			packed = buffer->ReadByte();
			bytes++;
		}
		pixels[i] = nibbles ? PickNibble(packed, i) : packed;
	}
	// Such a stretch takes an even number of bytes: 5 nibbles lie in 3 bytes, and a fourth is
	// skipped.
	buffer->SkipBytes(bytes % 2);
	return true;
}

bool ReadRuns(BmpBuffer *buffer, const BmpInfo *info, BmpData *data)
{
	enum Command : uint8_t {
		END_OF_LINE,
		END_OF_PICTURE,
		MOVE,
	};
	const bool nibbles = info->compression == RUNS_OF_NIBBLES;
	const uint32_t width = info->width;
	uint32_t x = 0;
	uint32_t row = 0; // counted from the bottom

	// A full last row ends the picture even without an end command. A full row before it doesn't
	// lead to the next one; that takes a command.
	while (row + 1 < info->height || x < width) {
		if (buffer->AtEnd()) return false;
		const uint8_t count = buffer->ReadByte();
		const uint8_t value = buffer->ReadByte();
		uint8_t *pixels = RowOf(info, data, row);

		if (count > 0) {
			// x never exceeds width, so the difference can't wrap. A run that would cross the
			// right edge is refused rather than carried on in the next row.
			if (count > width - x) return false;
			if (nibbles && buffer->AtEnd()) return false; // such pictures can't end with a run
			for (uint32_t i = 0; i < count; i++) pixels[x++] = nibbles ? PickNibble(value, i) : value;
			continue;
		}

		switch (value) {
			case END_OF_LINE:
				// RowOf has no place for a row equal to the height, so this must be tested before
				// the next command.
				if (++row == info->height) return false;
				x = 0;
				break;

			// Pixels not reached by now keep the 0 that BmpReadBitmap gave them, like those that a
			// move jumps over.
			case END_OF_PICTURE: return true;

			case MOVE: {
				const uint8_t dx = buffer->ReadByte();
				const uint8_t dy = buffer->ReadByte();
				// The target has to be a pixel of the picture, so both distances are tested before
				// x and row change.
				if (dx >= width - x || dy >= info->height - row) return false;
				x += dx;
				row += dy;
				break;
			}

			default: // so many pixels follow
				if (value > width - x || !ReadSingly(buffer, nibbles, {pixels + x, value})) return false;
				x += value;
				break;
		}
	}
	return true;
}

void ReadColours(BmpBuffer *buffer, const BmpInfo *info, BmpData *data)
{
	constexpr uint32_t NAMEABLE = 256; // in runs of bytes, whatever the depth says
	// With at least 256 entries, any byte found in the pixels is a valid index; entries that the
	// file doesn't give stay zero.
	data->colours.assign(std::max(info->colour_count, NAMEABLE), {});
	for (uint32_t i = 0; i < info->colour_count; i++) {
		for (int channel = 0; channel < 3; channel++) data->colours[i][channel] = buffer->ReadByte();
		// Colours take four bytes in newer headers and three in the OS/2 one.
		if (!info->os2_header) buffer->SkipBytes(1);
	}
}

} // namespace

uint8_t BmpBuffer::ReadByte()
{
	this->consumed++;
	const int byte = std::getc(this->source_file);
	return byte == EOF ? 0 : static_cast<uint8_t>(byte);
}

uint16_t BmpBuffer::ReadWord()
{
	// Read in a statement of its own, since the operands of | have no fixed order. The bytes 0x34,
	// 0x12 give 0x1234.
	const uint8_t low = this->ReadByte();
	return static_cast<uint16_t>(low | this->ReadByte() << 8);
}

uint32_t BmpBuffer::ReadDword()
{
	const uint16_t low = this->ReadWord();
	return low | static_cast<uint32_t>(this->ReadWord()) << 16;
}

void BmpBuffer::SkipBytes(int64_t count)
{
	// Stopping at the end of the file matters because the count can come from the file and be
	// huge. A count of 0 or less skips nothing.
	for (; count > 0 && !this->AtEnd(); count--) this->ReadByte();
}

bool BmpBuffer::SeekTo(uint32_t position)
{
	this->consumed = position;
	return std::fseek(this->source_file, this->start + static_cast<long>(position), SEEK_SET) == 0;
}

bool BmpBuffer::AtEnd() const
{
	// Reads a byte and puts it back, because feof would tell of the end only after a read has
	// failed. The consumed count doesn't change.
	const int byte = std::getc(this->source_file);
	if (byte == EOF) return true;
	std::ungetc(byte, this->source_file);
	return false;
}

uint64_t BmpBuffer::Remaining() const
{
	const long here = std::ftell(this->source_file);
	std::fseek(this->source_file, 0, SEEK_END);
	const long end = std::ftell(this->source_file);
	std::fseek(this->source_file, here, SEEK_SET);
	// Seeking beyond the end of a file can succeed, and then nothing remains.
	return end > here ? end - here : 0;
}

bool BmpReadHeader(BmpBuffer *buffer, BmpInfo *info, BmpData *data)
{
	*info = {};
	if (buffer->ReadByte() != 'B' || buffer->ReadByte() != 'M') return false;
	buffer->SkipBytes(8);
	info->pixel_offset = buffer->ReadDword();

	const uint32_t header_size = buffer->ReadDword();
	if (header_size < OS2_HEADER_SIZE) return false;
	info->os2_header = header_size == OS2_HEADER_SIZE;
	info->width = info->os2_header ? buffer->ReadWord() : buffer->ReadDword();
	info->height = info->os2_header ? buffer->ReadWord() : buffer->ReadDword();
	// What is left of the header after its own size field and the two sides: 4 + 2 + 2 bytes in
	// the OS/2 form, 4 + 4 + 4 otherwise.
	int64_t rest = static_cast<int64_t>(header_size) - (info->os2_header ? 8 : 12);

	if (buffer->ReadWord() != 1) return false; // planes
	info->bits_per_pixel = buffer->ReadWord();
	rest -= 4;
	const uint16_t depth = info->bits_per_pixel;
	if (depth != 1 && depth != 4 && depth != 8 && depth != 24) return false;

	if (rest >= 4) {
		info->compression = buffer->ReadDword();
		rest -= 4;
	}
	if (info->compression > RUNS_OF_NIBBLES) return false;
	if (info->compression != PLAIN && depth != 4 && depth != 8) return false;
	// These pictures have no colours to read, and BmpReadBitmap seeks to the pixels, so the rest
	// of the header can stay unread.
	if (depth > 8) return info->pixel_offset >= buffer->Consumed();

	if (rest >= 16) {
		buffer->SkipBytes(12);
		info->colour_count = buffer->ReadDword();
		buffer->SkipBytes(rest - 16);
	}
	// Zero stands for all that the depth allows, such as 16 colours for 4 bits.
	if (info->colour_count == 0) info->colour_count = 1 << depth;

	const uint32_t bytes_per_colour = info->os2_header ? 3 : 4;
	// Calculated in 64 bits: 0x40000000 colours of 4 bytes would otherwise wrap to 0 and pass.
	if (buffer->Consumed() + static_cast<uint64_t>(info->colour_count) * bytes_per_colour > info->pixel_offset)
		return false;
	// Limits the memory for colours by what the file really holds.
	if (info->colour_count > buffer->Remaining() / bytes_per_colour) return false;
	ReadColours(buffer, info, data);
	return true;
}

bool BmpReadBitmap(BmpBuffer *buffer, const BmpInfo *info, BmpData *data)
{
	if (!buffer->SeekTo(info->pixel_offset)) return false;
	if (info->width == 0 || info->height == 0) return false;
	const uint64_t count = static_cast<uint64_t>(info->width) * info->height;
	const bool plain = info->compression == PLAIN;
	// Plain pictures are limited by the length of the file. A few packed bytes can claim any size,
	// so those have a fixed limit.
	if (plain ? !HasPlainRows(info, buffer->Remaining()) : count > MAX_PIXELS) return false;

	data->pixels.assign(count * (info->bits_per_pixel == 24 ? 3 : 1), 0);
	if (!plain) return ReadRuns(buffer, info, data);
	ReadPlainRows(buffer, info, data);
	return true;
}
