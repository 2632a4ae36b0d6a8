/** What all blitters for palette indices draw alike: single pixels, rectangles, and colour maps over them. */
#include "gfx/blitter/8bpp_base.h"

void Blitter_8bppBase::DrawColourMappingRect(void *dst, int width, int height, PaletteID pal)
{
	const uint8_t *table = GetRecolourTable(pal);
	for (uint8_t *row = static_cast<uint8_t *>(dst); height > 0; height--) {
		for (int x = 0; x < width; x++) row[x] = table[row[x]];
		if (height > 1) row += _screen.pitch;
	}
}

void Blitter_8bppBase::SetPixel(void *video, int x, int y, uint8_t colour)
{
	*static_cast<uint8_t *>(this->MoveTo(video, x, y)) = colour;
}

void Blitter_8bppBase::DrawRect(void *video, int width, int height, uint8_t colour)
{
	for (int y = 0; y < height; y++) std::fill_n(static_cast<uint8_t *>(this->MoveTo(video, 0, y)), width, colour);
}
