/** What all blitters for true colours draw alike: single pixels, rectangles, and shades over them. */
#include "gfx/blitter/32bpp_base.h"

#include "base/log.h"
#include "catalogue/sprites.h"

// Writes colours straight into the pixels, reaching each place through MoveTo. Pixels and
// rectangles take their colour from the palette, while shades are worked out from what is already
// drawn.
void Blitter_32bppBase::SetPixel(void *video, int x, int y, uint8_t colour)
{
	*static_cast<Colour *>(this->MoveTo(video, x, y)) = LookupPaletteColour(colour);
}

void Blitter_32bppBase::DrawRect(void *video, int width, int height, uint8_t colour)
{
	const Colour fill = LookupPaletteColour(colour);
	for (int y = 0; y < height; y++) {
		Colour *const row = static_cast<Colour *>(this->MoveTo(video, 0, y));
#pragma GCC unroll 8
		for (int x = 0; x < width; x++) row[x] = fill;
	}
}

void Blitter_32bppBase::DrawColourMappingRect(void *dst, int width, int height, PaletteID pal)
{
	// Each pixel is read and rewritten in place, so the area must have been drawn before, and a
	// second call changes it again.
	const auto change = [&](auto recolour) {
		for (int y = 0; y < height; y++) {
			Colour *row = static_cast<Colour *>(this->MoveTo(dst, 0, y));
			for (int x = 0; x < width; x++) row[x] = recolour(row[x]);
		}
	};

	switch (pal) {
		case SPR_MAP_TRANSPARENT: change([](Colour c) { return ShadeColour(c, 154, 256); }); break;
		case SPR_MAP_GREY: change(GreyscaleColour); break;
		default:
			// An unknown table leaves the pixels untouched.
			DEBUG(misc, 0, "32bpp blitter doesn't know how to draw this colour table ('%d')", static_cast<int>(pal));
			break;
	}
}
