/**
 * Letters: from the base pictures, or from a font file that the player chose.
 */
#pragma once

#include "gfx/gfx_type.h"
#include "gfx/spritecache.h"

/** Height of a line in each size. */
extern int _font_height[FS_END];

inline int GetCharacterHeight(FontSize size) { return _font_height[size]; }

void InitFreeType();
void UninitFreeType();
void ResetFontSizes();

/** After the base pictures have been loaded. */
void InitializeUnicodeGlyphMap();
/** Add-ons bring letters of their own. */
void SetUnicodeGlyph(FontSize size, char32_t key, SpriteID sprite);
SpriteID GetUnicodeGlyph(FontSize size, char32_t key);

/** Whether there is a picture of a letter, so that it isn't shown as "?". */
bool HasGlyph(FontSize size, char32_t key);
/** The picture of a letter; "?" for one that nobody has; null when there are no letters at all. */
const Sprite *GetGlyph(FontSize size, char32_t key);
unsigned GetGlyphWidth(FontSize size, char32_t key);

struct FreeTypeSettings;
/** Chooses a font that can show a language; false when there is none. */
bool SetFallbackFont(FreeTypeSettings *settings, const char *language_isocode, int winlangid, const char *str);
