/**
 * Letters from a font file, one file for each size.
 *
 * A letter is drawn when somebody asks for it, and kept in the blitter's form until the fonts are closed.
 */
#pragma once

#include <cstdint>

#include "gfx/gfx_type.h"
#include "gfx/spritecache.h"

/** Whether a size takes its letters from a file. */
bool HasFontFile(FontSize size);

struct FontFileGlyph {
	const Sprite *sprite;
	uint8_t width; ///< from this letter to the next
};
/** A letter of a size that has a file. */
FontFileGlyph GetFontFileGlyph(FontSize size, char32_t key);
