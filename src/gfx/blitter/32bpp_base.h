/**
 * Blitters for a screen of true colours.
 *
 * Palette indices become colours when a picture is loaded or something is drawn. All divisions round down.
 */
#pragma once

#include "gfx/blitter/pixels.h"
#include "gfx/palette.h"

inline Colour LookupPaletteColour(uint8_t index) { return _cur_palette[index]; }

/**
 * The weighted mean of two colours, `weight` of 256 parts being the first one's; all four channels at once, in pairs.
 */
constexpr uint32_t MixColours(uint32_t a, uint32_t b, uint32_t weight)
{
	const uint32_t rb = ((a & 0xFF00FF) * weight + (b & 0xFF00FF) * (256 - weight)) >> 8 & 0xFF00FF;
	const uint32_t g = ((a & 0x00FF00) * weight + (b & 0x00FF00) * (256 - weight)) >> 8 & 0x00FF00;
	return rb | g;
}

/** A colour drawn over another with this alpha. */
constexpr Colour AlphaBlendColour(Colour colour, uint8_t a, Colour current)
{
	return Colour(0xFF000000 | MixColours(colour.data, current.data, a));
}

/** Darkens a colour to a fraction of itself. */
constexpr Colour ShadeColour(Colour colour, unsigned num, unsigned den)
{
	return Colour(static_cast<uint8_t>(colour.r() * num / den), static_cast<uint8_t>(colour.g() * num / den),
		static_cast<uint8_t>(colour.b() * num / den));
}

constexpr Colour GreyscaleColour(Colour colour)
{
	const uint8_t grey = static_cast<uint8_t>((colour.r() * 19595 + colour.g() * 38470 + colour.b() * 7471) / 65536);
	return Colour(grey, grey, grey);
}

class Blitter_32bppBase : public PixelBlitter<Colour> {
public:
	void DrawColourMappingRect(void *dst, int width, int height, PaletteID pal) override;
	void SetPixel(void *video, int x, int y, uint8_t colour) override;
	void DrawRect(void *video, int width, int height, uint8_t colour) override;
	PaletteAnimationKind UsePaletteAnimation() override { return PAL_ANIM_NONE; }
};
