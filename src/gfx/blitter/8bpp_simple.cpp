/**
 * The plain blitters for palette indices: one byte for each pixel, row by row.
 *
 * The debugging one paints every picture in one colour, so that its outline can be seen.
 */
#include "base/random_func.h"
#include "gfx/blitter/8bpp_base.h"
#include "gfx/blitter/factory.h"

namespace {

/** Draws a stored picture; `pick` tells the colour of a pixel from the picture's byte and what is on the screen. */
template <class PickColour>
void DrawBytes(const Blitter::BlitterParams *bp, ZoomLevel zoom, PickColour pick)
{
	// Skips and sizes count screen pixels, while full_width counts bytes of the stored picture.
	// Only the full size is stored, so a scale of 4 reads columns 0, 4, 8 and then goes on 4 rows
	// below.
	const uint8_t *src_row = static_cast<const uint8_t *>(bp->sprite_data) +
							 ScaleByZoom(bp->skip_rows, zoom) * bp->full_width + ScaleByZoom(bp->skip_columns, zoom);
	uint8_t *dst_row = static_cast<uint8_t *>(bp->dst_buffer) + bp->dst_x + bp->dst_y * bp->dst_pitch;

	for (int y = 0; y < bp->draw_height; y++) {
		for (int x = 0; x < bp->draw_width; x++) {
			const uint8_t colour = pick(src_row[ScaleByZoom(x, zoom)], dst_row[x]);
			// A 0 from `pick` means that the screen keeps its colour, be it for a transparent
			// pixel or for a map to 0.
			if (colour != 0) dst_row[x] = colour;
		}
		src_row += ScaleByZoom(bp->full_width, zoom);
		dst_row += bp->dst_pitch;
	}
}

class Blitter_8bppSimple : public Blitter_8bppBase {
public:
	void Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom) override
	{
		const uint8_t *remap = bp->remap_table;
		switch (mode) {
			// Transparent pixels go through the map too, so it must give 0 for 0, or their places
			// would be painted.
			case BLIT_COLOUR_REMAP: DrawBytes(bp, zoom, [remap](uint8_t src, uint8_t) { return remap[src]; }); break;
			case BLIT_TRANSPARENT:
				// Here the map applies to the screen's colour and the picture only says where, so
				// a src of 0 has to be tested apart.
				DrawBytes(bp, zoom, [remap](uint8_t src, uint8_t dst) { return src != 0 ? remap[dst] : uint8_t{0}; });
				break;
			default: DrawBytes(bp, zoom, [](uint8_t src, uint8_t) { return src; }); break;
		}
	}

	Sprite *Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator) override
	{
		const size_t size = static_cast<size_t>(sprite->width) * sprite->height;
		Sprite *record = AllocateRecord(sprite, allocator, size);
		uint8_t *data = static_cast<uint8_t *>(record->Data());
		const SpriteLoader::Pixel *pixels = sprite->Pixels();
		// Only the index is kept: a pixel that has just a true colour, with m 0, becomes
		// transparent.
		for (size_t i = 0; i < size; i++) data[i] = pixels[i].m;
		return record;
	}

	const char *GetName() override { return "8bpp-simple"; }
};

class Blitter_8bppDebug : public Blitter_8bppBase {
public:
	void Draw(BlitterParams *bp, BlitterMode, ZoomLevel zoom) override
	{
		// The mode and the map are ignored, so a picture looks the same in every mode.
		DrawBytes(bp, zoom, [](uint8_t src, uint8_t) { return src; });
	}

	Sprite *Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator) override
	{
		const size_t size = static_cast<size_t>(sprite->width) * sprite->height;
		Sprite *record = AllocateRecord(sprite, allocator, size);
		uint8_t *data = static_cast<uint8_t *>(record->Data());
		// Remainders from 0 to 149 give 2 to 151, never the 0 that DrawBytes leaves out. It is
		// chosen once for each call, so a picture keeps its colour until it is encoded again.
		const uint8_t colour = InteractiveRandom() % 150 + 2;
		const SpriteLoader::Pixel *pixels = sprite->Pixels();
		for (size_t i = 0; i < size; i++) data[i] = pixels[i].m == 0 ? 0 : colour;
		return record;
	}

	const char *GetName() override { return "8bpp-debug"; }
};

class FBlitter_8bppSimple : public BlitterFactory<FBlitter_8bppSimple> {
public:
	FBlitter_8bppSimple() : BlitterFactory("8bpp-simple") {}
	const char *GetDescription() override { return "8bpp Simple Blitter (relative slow, but never wrong)"; }
	std::unique_ptr<Blitter> CreateInstance() override { return std::make_unique<Blitter_8bppSimple>(); }
} iFBlitter_8bppSimple;

class FBlitter_8bppDebug : public BlitterFactory<FBlitter_8bppDebug> {
public:
	FBlitter_8bppDebug() : BlitterFactory("8bpp-debug") {}
	const char *GetDescription() override { return "8bpp Debug Blitter (testing only)"; }
	std::unique_ptr<Blitter> CreateInstance() override { return std::make_unique<Blitter_8bppDebug>(); }
} iFBlitter_8bppDebug;

} // namespace
