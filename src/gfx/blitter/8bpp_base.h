/**
 * Blitters for a screen of palette indices: the display does the colours, and their cycling.
 */
#pragma once

#include "gfx/blitter/pixels.h"

class Blitter_8bppBase : public PixelBlitter<uint8_t> {
public:
	void DrawColourMappingRect(void *dst, int width, int height, PaletteID pal) override;
	void SetPixel(void *video, int x, int y, uint8_t colour) override;
	void DrawRect(void *video, int width, int height, uint8_t colour) override;
	PaletteAnimationKind UsePaletteAnimation() override { return PAL_ANIM_VIDEO_DRIVER; }
};
