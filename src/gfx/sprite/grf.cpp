/** Unpacking pictures of GRF files. */
#include "gfx/sprite/grf.h"

#include <algorithm>
#include <span>
#include <vector>

#include "base/log.h"
#include "catalogue/texts/newgrf.h"
#include "files/slots.h"
#include "gfx/palette.h"
#include "gfx/spritecache.h"
#include "text/strings_func.h"
#include "window/error.h"

namespace {

/** Two packed bytes become at most 16 pixels. */
constexpr size_t MAX_RATIO = 8;

/** What is wrong with a record; shown with the message. */
enum Corruption : uint8_t {
	INTACT = 0,
	RUN_TOO_LONG = 74,
	REFERENCE_BEFORE_START = 82,
	REFERENCE_TOO_LONG = 85,
	SIZE_TOO_SMALL = 93,
	CHUNK_OUTSIDE_DATA = 110,
	CHUNK_TOO_LONG = 126,
	TOO_FEW_PIXELS = 143,
};

// False every time, so that LoadSprite can pass the result straight on. The window opens only for
// the first broken picture; later ones go to the log at level 6 instead of 0.
bool WarnCorruptSprite(uint8_t file_slot, size_t file_pos, Corruption reason)
{
	static bool warned = false;
	const std::string &filename = FioGetFilename(file_slot);
	if (!warned) {
		SetDParamStr(0, filename);
		ShowErrorMessage(TXT_NEWGRF_CORRUPT_SPRITE, INVALID_STRING_ID, 0, 0);
	}
	DEBUG(sprite, warned ? 6 : 0, "[%i] Loading corrupted sprite from %s at position %i", reason, filename.c_str(),
		static_cast<int>(file_pos));
	warned = true;
	return false;
}

/** Fills `data` from packed bytes. */
Corruption Unpack(std::span<const uint8_t> packed, std::span<uint8_t> data)
{
	const uint8_t *next = packed.data(), *const packed_end = next + packed.size();
	uint8_t *to = data.data(), *const end = to + data.size();
	// Only a full `data` ends the loop; packed bytes behind the last one needed are ignored.
	// LoadSprite relies on this, as it may read more than the record holds.
	while (to != end) {
		if (packed_end - next < 2) return TOO_FEW_PIXELS;
		const int8_t code = static_cast<int8_t>(*next++);
		if (code >= 0) {
			const int count = code == 0 ? 128 : code;
			if (count > end - to) return RUN_TOO_LONG;
			if (count > packed_end - next) return TOO_FEW_PIXELS;
			for (int i = 0; i < count; i++) *to++ = *next++;
		} else {
			// The three low bits of the code are the high bits of the distance, the rest is the
			// negated length. 0xE9 0x05 gives code -23: distance 1 << 8 | 5 = 261 and count 3.
			// Counts run from 1 to 16.
			const int distance = (code & 7) << 8 | *next++;
			const int count = -(code >> 3);
			if (distance == 0 || distance > to - data.data()) return REFERENCE_BEFORE_START;
			if (count > end - to) return REFERENCE_TOO_LONG;
			// One byte at a time, as source and target may overlap: distance 1 repeats the last
			// byte `count` times, which a block copy would get wrong.
			for (int i = 0; i < count; i++, to++) *to = to[-distance];
		}
	}
	return INTACT;
}

/** Puts the chunks of each row where they belong among transparent pixels. */
Corruption ReadChunks(const SpriteLoader::Sprite *sprite, std::span<const uint8_t> data, std::span<uint8_t> pixels)
{
	constexpr uint8_t LAST_CHUNK = 0x80;
	for (size_t y = 0; y < sprite->height; y++) {
		// The data opens with two bytes for each row, low byte first: where the row's first chunk
		// lies, counted from the start of the data.
		if (y * 2 + 2 > data.size()) return CHUNK_OUTSIDE_DATA;
		size_t at = data[y * 2] | data[y * 2 + 1] << 8;
		for (bool last = false; !last;) {
			if (at + 2 > data.size()) return CHUNK_OUTSIDE_DATA;
			last = (data[at] & LAST_CHUNK) != 0;
			// A chunk is its length with the flag, its column, then its pixels: 0x83 0x05 fills
			// columns 5 to 7 and ends the row. An empty row still needs one chunk, of length 0.
			const size_t count = data[at] & ~LAST_CHUNK;
			const size_t x = data[at + 1];
			at += 2;
			if (x + count > sprite->width || at + count > data.size()) return CHUNK_TOO_LONG;
			std::copy_n(&data[at], count, &pixels[y * sprite->width + x]);
			at += count;
		}
	}
	return INTACT;
}

// Used when the unpacked size told by the file differs from width x height: surplus bytes are
// dropped, missing ones make the picture broken.
Corruption ReadPixels(std::span<const uint8_t> data, std::span<uint8_t> pixels, uint8_t file_slot, size_t file_pos)
{
	if (data.size() < pixels.size()) return TOO_FEW_PIXELS;
	if (data.size() > pixels.size()) {
		static bool warned = false;
		DEBUG(sprite, warned ? 6 : 0, "Ignoring %i unused extra bytes from the sprite from %s at position %i",
			static_cast<int>(data.size() - pixels.size()), FioGetFilename(file_slot).c_str(),
			static_cast<int>(file_pos));
		warned = true;
	}
	std::copy_n(data.begin(), pixels.size(), pixels.begin());
	return INTACT;
}

/** The first bytes of a buffer that only grows. */
std::span<uint8_t> TakeBytes(std::vector<uint8_t> &buffer, size_t count)
{
	if (buffer.size() < count) buffer.resize(count);
	return {buffer.data(), count};
}

} // namespace

bool SpriteLoaderGrf::LoadSprite(Sprite *sprite, uint8_t file_slot, size_t file_pos, SpriteType sprite_type)
{
	FioSeekToFile(file_slot, file_pos);
	const int num = FioReadWord();
	const uint8_t type = FioReadByte();
	if (type == RECORD_NO_PICTURE) return false;

	sprite->height = FioReadByte();
	sprite->width = FioReadWord();
	sprite->x_offs = static_cast<int16_t>(FioReadWord());
	sprite->y_offs = static_cast<int16_t>(FioReadWord());

	if (num < PICTURE_HEADER) return WarnCorruptSprite(file_slot, file_pos, SIZE_TOO_SMALL);
	const size_t pixels = static_cast<size_t>(sprite->width) * sprite->height;
	size_t size = num - PICTURE_HEADER;
	if ((type & RECORD_STORED_SIZE) != 0) {
		// With this flag `num` counts packed bytes: 100 of them can't yield more than 800 pixels,
		// so a larger picture is refused early. From here on `size` means unpacked bytes in both
		// cases.
		if (pixels > size * MAX_RATIO) return WarnCorruptSprite(file_slot, file_pos, TOO_FEW_PIXELS);
		size = pixels;
	}
	if (pixels > MAX_PIXELS) return WarnCorruptSprite(file_slot, file_pos, TOO_FEW_PIXELS);

	static std::vector<uint8_t> packed_buffer, data_buffer;
	// At worst each unpacked byte costs two packed ones, a code and one more, hence twice the
	// size.
	const size_t packed_size = (type & RECORD_STORED_SIZE) != 0 ? num - PICTURE_HEADER : size * 2; // at most
	const std::span<uint8_t> packed = TakeBytes(packed_buffer, packed_size);
	FioReadBlock(packed.data(), packed.size());
	const std::span<uint8_t> indices = sprite->AllocateIndices();
	// A plain picture is unpacked straight into its place; others need a buffer in between.
	const bool is_plain = size == pixels && (type & RECORD_CHUNKED) == 0;
	const std::span<uint8_t> data = is_plain ? indices : TakeBytes(data_buffer, size);
	Corruption corruption = Unpack(packed, data);
	if (corruption == INTACT && !is_plain) {
		corruption = (type & RECORD_CHUNKED) != 0 ? ReadChunks(sprite, data, indices)
												  : ReadPixels(data, indices, file_slot, file_pos);
	}
	if (corruption != INTACT) return WarnCorruptSprite(file_slot, file_pos, corruption);

	// Letters keep only the indices 0 to 2, larger ones become 2, and they skip the remapping.
	if (sprite_type == ST_CHARACTER) {
		for (uint8_t &index : indices) index = std::min<uint8_t>(index, 2);
	} else if (_palette_remap_grf[file_slot]) {
		for (uint8_t &index : indices) index = _palette_remap[index];
	}
	return true;
}
