/**
 * The blitter of the device: true colours, and those that cycle still do.
 *
 * Beside the screen it keeps the palette index that each pixel was drawn with, 0 for a true colour. Invariant: whoever
 * writes a pixel of the screen writes its index, too. Pictures other than the screen have no indices; whoever draws
 * into one sets `_screen_disable_anim` meanwhile.
 */
#pragma once

#include <vector>

#include "gfx/blitter/32bpp_optimized.h"

class Blitter_32bppAnim : public Blitter_32bppOptimized {
public:
	void Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom) override;
	void DrawWhole(const Sprite *sprite, const DrawPixelInfo &target, ptrdiff_t offset, BlitterMode mode) override;
	void DrawColourMappingRect(void *dst, int width, int height, PaletteID pal) override;
	void SetPixel(void *video, int x, int y, uint8_t colour) override;
	void DrawRect(void *video, int width, int height, uint8_t colour) override;
	void CopyFromBuffer(void *video, const void *src, int width, int height) override;
	void CopyToBuffer(const void *video, void *dst, int width, int height) override;
	void ScrollBuffer(void *video, int &left, int &top, int &width, int &height, int scroll_x, int scroll_y) override;
	void PaletteAnimate(unsigned start, unsigned count) override;
	PaletteAnimationKind UsePaletteAnimation() override { return PAL_ANIM_BLITTER; }
	const char *GetName() override { return "32bpp-anim"; }
	int GetBytesPerPixel() override { return sizeof(Colour) + sizeof(uint8_t); }
	void PostResize() override;

private:
	/** Gives `visit` what draws a run in this mode. */
	void DrawRuns(BlitterMode mode, Colour *first, const uint8_t *remap, auto visit);

	/** The index of a pixel of the screen. */
	uint8_t *AnimAt(const void *video)
	{
		return reinterpret_cast<uint8_t *>(this->anim_buffer.data()) +
			   (static_cast<const Colour *>(video) - static_cast<const Colour *>(_screen.dst));
	}

	std::vector<uint32_t> anim_buffer; ///< a byte for each pixel, with the rows of the screen; looked through in words
	int anim_width = 0;                ///< pixels from one row to the next
	int anim_height = 0;
};
