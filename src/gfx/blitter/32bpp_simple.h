/**
 * The plain blitter for true colours: five bytes for each pixel, row by row.
 */
#pragma once

#include "gfx/blitter/32bpp_base.h"

class Blitter_32bppSimple : public Blitter_32bppBase {
public:
	void Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom) override;
	Sprite *Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator) override;
	const char *GetName() override { return "32bpp-simple"; }
};
