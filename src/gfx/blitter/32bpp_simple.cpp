/** The plain blitter for true colours: one record for each pixel, row by row. */
#include "gfx/blitter/32bpp_simple.h"

#include "gfx/blitter/factory.h"

using Pixel = SpriteLoader::Pixel;

// Palette colours are looked up now, so a later change of the palette does not reach what Draw
// paints without a map. m is kept, since a colour map needs it.
Sprite *Blitter_32bppSimple::Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator)
{
	const size_t count = static_cast<size_t>(sprite->width) * sprite->height;
	Sprite *record = AllocateRecord(sprite, allocator, count * sizeof(Pixel));
	Pixel *data = static_cast<Pixel *>(record->Data());
	const Pixel *pixels = sprite->Pixels();
	for (size_t i = 0; i < count; i++) {
		Pixel pixel = pixels[i];
		if (pixel.m != 0) {
			const Colour colour = LookupPaletteColour(pixel.m);
			pixel.r = colour.r();
			pixel.g = colour.g();
			pixel.b = colour.b();
		}
		data[i] = pixel;
	}
	return record;
}

/** Draws a colour over the screen's, as far as the picture's pixel covers it. */
static void Cover(Colour &dst, Colour colour, uint8_t a)
{
	// Handled apart because AlphaBlendColour gives the colour 255 of 256 parts at most: white over
	// black would come out as 255 * 255 / 256 = 254.
	if (a == 255) {
		dst = Colour(0xFF000000 | colour.data);
	} else if (a != 0) {
		dst = AlphaBlendColour(colour, a, dst);
	}
}

void Blitter_32bppSimple::Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom)
{
	// Skips count pixels on the screen, full_width counts stored ones. At a scale of 4, 2 skipped
	// rows of a picture 64 wide move the start by 8 * 64 = 512 pixels.
	const Pixel *src_row = static_cast<const Pixel *>(bp->sprite_data) +
						   ScaleByZoom(bp->skip_rows, zoom) * bp->full_width + ScaleByZoom(bp->skip_columns, zoom);
	Colour *dst_row = static_cast<Colour *>(bp->dst_buffer) + bp->dst_x + bp->dst_y * bp->dst_pitch;

	for (int y = 0; y < bp->draw_height; y++) {
		for (int x = 0; x < bp->draw_width; x++) {
			const Pixel &src = src_row[ScaleByZoom(x, zoom)];
			Colour &dst = dst_row[x];
			if (mode == BLIT_TRANSPARENT) {
				// Any alpha but 0 darkens alike, to three quarters: 200 becomes 150.
				if (src.a != 0) dst = ShadeColour(dst, 192, 256);
			} else if (mode == BLIT_COLOUR_REMAP && src.m != 0) {
				// A map to 0 leaves the screen as it is. True colours have m 0 and take the branch
				// below, even in this mode.
				const uint8_t index = bp->remap_table[src.m];
				if (index != 0) Cover(dst, LookupPaletteColour(index), src.a);
			} else {
				Cover(dst, Colour(src.r, src.g, src.b), src.a);
			}
		}
		src_row += ScaleByZoom(bp->full_width, zoom);
		dst_row += bp->dst_pitch;
	}
}

namespace {

class FBlitter_32bppSimple : public BlitterFactory<FBlitter_32bppSimple> {
public:
	FBlitter_32bppSimple() : BlitterFactory("32bpp-simple") {}
	const char *GetDescription() override { return "32bpp Simple Blitter (no palette animation)"; }
	std::unique_ptr<Blitter> CreateInstance() override { return std::make_unique<Blitter_32bppSimple>(); }
} iFBlitter_32bppSimple;

} // namespace
