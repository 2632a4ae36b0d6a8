/**
 * Reads BMP pictures: of 1, 4, 8 and 24 bits per pixel, packed or not.
 *
 * Files come from players. Whatever is wrong with one, reading ends with false, and no pixel lies outside the picture.
 */
#pragma once

#include <array>
#include <cstdint>
#include <cstdio>
#include <vector>

/** A file that is read byte by byte; behind its end there are zeros. */
class BmpBuffer {
public:
	/** The file stands where the picture begins. */
	explicit BmpBuffer(FILE *file) : source_file(file), start(std::ftell(file)) {}

	uint8_t ReadByte();
	uint16_t ReadWord();
	uint32_t ReadDword();
	void SkipBytes(int64_t count);
	/** Goes to a position counted from the picture's beginning. */
	bool SeekTo(uint32_t position);

	bool AtEnd() const;
	/** Bytes from here to the end of the file. */
	uint64_t Remaining() const;
	uint32_t Consumed() const { return this->consumed; }

private:
	FILE *source_file;
	long start;
	uint32_t consumed = 0;
};

struct BmpInfo {
	uint32_t pixel_offset = 0; ///< from the picture's beginning
	uint32_t width = 0;
	uint32_t height = 0;
	bool os2_header = false;
	uint16_t bits_per_pixel = 0;
	uint32_t compression = 0; ///< 0: none; 1 and 2: runs of bytes and of half bytes
	uint32_t colour_count = 0;
};

struct BmpData {
	std::vector<std::array<uint8_t, 4>> colours; ///< blue, green, red, 0; at least as many as a pixel can name
	/** From the top row down: a colour's number for each pixel, or red, green and blue. */
	std::vector<uint8_t> pixels;
};

bool BmpReadHeader(BmpBuffer *buffer, BmpInfo *info, BmpData *data);
bool BmpReadBitmap(BmpBuffer *buffer, const BmpInfo *info, BmpData *data);
