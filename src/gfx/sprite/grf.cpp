/** Unpacking pictures of GRF files. */
#include "gfx/sprite/grf.h"

#include <algorithm>
#include <span>
#include <vector>

#include "base/log.h"
#include "catalogue/texts.h"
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

/** Unpacks the active file from here on until `data` is full. */
Corruption Unpack(std::span<uint8_t> data)
{
	for (size_t at = 0; at < data.size();) {
		const size_t remaining = data.size() - at;
		const int8_t code = static_cast<int8_t>(FioReadByte());
		if (code >= 0) {
			const size_t count = code == 0 ? 128 : code;
			if (count > remaining) return RUN_TOO_LONG;
			for (size_t i = 0; i < count; i++) data[at++] = FioReadByte();
		} else {
			const size_t distance = (code & 7) << 8 | FioReadByte();
			const size_t count = -(code >> 3);
			if (distance == 0 || distance > at) return REFERENCE_BEFORE_START;
			if (count > remaining) return REFERENCE_TOO_LONG;
			for (size_t i = 0; i < count; i++, at++) data[at] = data[at - distance];
		}
	}
	return INTACT;
}

Corruption ReadChunks(SpriteLoader::Sprite *sprite, std::span<const uint8_t> data)
{
	constexpr uint8_t LAST_CHUNK = 0x80;
	for (size_t y = 0; y < sprite->height; y++) {
		if (y * 2 + 2 > data.size()) return CHUNK_OUTSIDE_DATA;
		size_t at = data[y * 2] | data[y * 2 + 1] << 8;
		for (bool last = false; !last;) {
			if (at + 2 > data.size()) return CHUNK_OUTSIDE_DATA;
			last = (data[at] & LAST_CHUNK) != 0;
			const size_t count = data[at] & ~LAST_CHUNK;
			const size_t x = data[at + 1];
			at += 2;
			if (x + count > sprite->width || at + count > data.size()) return CHUNK_TOO_LONG;
			for (size_t i = 0; i < count; i++) sprite->data[y * sprite->width + x + i].m = data[at++];
		}
	}
	return INTACT;
}

Corruption ReadPixels(SpriteLoader::Sprite *sprite, std::span<const uint8_t> data, uint8_t file_slot, size_t file_pos)
{
	const size_t count = static_cast<size_t>(sprite->width) * sprite->height;
	if (data.size() < count) return TOO_FEW_PIXELS;
	if (data.size() > count) {
		static bool warned = false;
		DEBUG(sprite, warned ? 6 : 0, "Ignoring %i unused extra bytes from the sprite from %s at position %i",
			static_cast<int>(data.size() - count), FioGetFilename(file_slot).c_str(), static_cast<int>(file_pos));
		warned = true;
	}
	for (size_t i = 0; i < count; i++) sprite->data[i].m = data[i];
	return INTACT;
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
		if (pixels > size * MAX_RATIO) return WarnCorruptSprite(file_slot, file_pos, TOO_FEW_PIXELS);
		size = pixels;
	}
	if (pixels > MAX_PIXELS) return WarnCorruptSprite(file_slot, file_pos, TOO_FEW_PIXELS);

	std::vector<uint8_t> data(size);
	Corruption corruption = Unpack(data);
	if (corruption == INTACT) {
		sprite->AllocateData();
		corruption =
			(type & RECORD_CHUNKED) != 0 ? ReadChunks(sprite, data) : ReadPixels(sprite, data, file_slot, file_pos);
	}
	if (corruption != INTACT) return WarnCorruptSprite(file_slot, file_pos, corruption);

	const std::span all(sprite->data, pixels);
	if (sprite_type == ST_CHARACTER) {
		for (Pixel &pixel : all) pixel.m = std::min<uint8_t>(pixel.m, 2);
	} else if (_palette_remap_grf[file_slot]) {
		for (Pixel &pixel : all) pixel.m = _palette_remap[pixel.m];
	}
	for (Pixel &pixel : all) pixel.a = pixel.m != 0 ? 255 : 0;
	return true;
}
