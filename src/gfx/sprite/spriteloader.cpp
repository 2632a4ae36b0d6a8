/** The memory of the picture that is being read. */
#include "gfx/sprite/spriteloader.h"

#include <algorithm>
#include <vector>

/** Transparent pixels, each time the same memory, which only grows. */
template <class Pixel>
static std::span<Pixel> TakePixels(const SpriteLoader::Sprite &sprite)
{
	// Each pixel type has its own buffer, so Pixels() can read indices while it fills colours.
	static std::vector<Pixel> buffer;
	const size_t count = static_cast<size_t>(sprite.width) * sprite.height;
	if (buffer.size() < count) buffer.resize(count);
	// The buffer still holds the picture before this one, and chunked pictures write only some of
	// the pixels.
	std::fill_n(buffer.begin(), count, Pixel());
	return {buffer.data(), count};
}

void SpriteLoader::Sprite::AllocateData() { this->data = TakePixels<Pixel>(*this).data(); }

std::span<uint8_t> SpriteLoader::Sprite::AllocateIndices()
{
	const std::span<uint8_t> taken = TakePixels<uint8_t>(*this);
	this->indices = taken.data();
	return taken;
}

const SpriteLoader::Pixel *SpriteLoader::Sprite::Pixels() const
{
	// Pictures with colours are handed on as they are; for the others, index 0 keeps the
	// transparent pixel of the fresh buffer.
	if (this->indices == nullptr) return this->data;
	const std::span<Pixel> pixels = TakePixels<Pixel>(*this);
	for (size_t i = 0; i < pixels.size(); i++) {
		if (this->indices[i] != 0) pixels[i] = {0, 0, 0, 255, this->indices[i]};
	}
	return pixels.data();
}
