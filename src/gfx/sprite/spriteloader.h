/**
 * Pictures on their way from a file to the blitter.
 */
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

#include "gfx/gfx_type.h"
#include "gfx/spritecache.h"

class SpriteLoader {
public:
	/** Larger pictures are refused before any memory is taken. */
	static constexpr size_t MAX_PIXELS = 1 << 21;

	struct Pixel {
		uint8_t r = 0;
		uint8_t g = 0;
		uint8_t b = 0;
		uint8_t a = 0; ///< 0 is transparent, 255 opaque
		uint8_t m = 0; ///< palette index; 0: none, the colour counts
	};

	/** A picture without packing. Its pixels belong to one buffer of all loaders: they last until the next picture. */
	struct Sprite {
		uint16_t height = 0;
		uint16_t width = 0;
		int16_t x_offs = 0;
		int16_t y_offs = 0;
		Pixel *data = nullptr;           ///< row by row; null where there are only indices
		ZoomLevel nearest = ZOOM_NORMAL; ///< it is drawn from these two distances and all between them
		ZoomLevel farthest = ZOOM_OUT_8X;
		const uint8_t *indices = nullptr; ///< of all pixels, in place of `data`: 0 is transparent, all others opaque

		/* Both take a buffer for width x height transparent pixels. */
		void AllocateData();
		std::span<uint8_t> AllocateIndices();
		/** All pixels, also of a picture that has only indices. */
		const Pixel *Pixels() const;
	};

	/** False when there is no such picture, or its data is broken; the player has been told then. */
	virtual bool LoadSprite(Sprite *sprite, uint8_t file_slot, size_t file_pos, SpriteType sprite_type) = 0;
	virtual ~SpriteLoader() = default;
};
