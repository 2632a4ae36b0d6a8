/** Which picture shows a character: one of the base pictures, of an add-on or of a font file. */
#include "gfx/fontcache.h"

#include <algorithm>
#include <array>

#include "catalogue/sprites.h"
#include "gfx/font/character_table.h"
#include "gfx/font/font_file.h"
#include "text/control_codes.h"

namespace {

constexpr int DEFAULT_HEIGHTS[FS_END] = {10, 6, 18};

/** The letters of the base pictures: one for each character from the space on. */
constexpr SpriteID FIRST_LETTER[FS_END] = {SPR_FONT_NORMAL, SPR_FONT_SMALL, SPR_FONT_LARGE};
constexpr char32_t FIRST_CHARACTER = 32;
constexpr char32_t END_CHARACTERS = 256;

constexpr uint8_t NOWHERE = 0;      ///< the picture at the character's place is something else
constexpr uint8_t NOT_IN_LARGE = 1; ///< the same, only in the large size

/** Characters whose letter isn't at their place. */
struct UnicodeRow {
	char32_t code;
	uint8_t key; ///< NOWHERE, NOT_IN_LARGE, or the character whose letter is shown
};

constexpr UnicodeRow _default_unicode_map[] = {
	/* ª ¬ ¯ ´ µ ¶ · ¸ ¹ ¼ ½ are small pictures */
	{0xAA, NOWHERE},
	{0xAC, NOWHERE},
	{0xAF, NOWHERE},
	{0xB4, NOWHERE},
	{0xB5, NOWHERE},
	{0xB6, NOWHERE},
	{0xB7, NOWHERE},
	{0xB8, NOWHERE},
	{0xB9, NOWHERE},
	{0xBC, NOWHERE},
	{0xBD, NOWHERE},
	/* ¤ ¦ § ¨ © ° ± ² ³ º ¾ Ð × Ø Ù Þ æ ð ÷ ø þ */
	{0xA4, NOT_IN_LARGE},
	{0xA6, NOT_IN_LARGE},
	{0xA7, NOT_IN_LARGE},
	{0xA8, NOT_IN_LARGE},
	{0xA9, NOT_IN_LARGE},
	{0xB0, NOT_IN_LARGE},
	{0xB1, NOT_IN_LARGE},
	{0xB2, NOT_IN_LARGE},
	{0xB3, NOT_IN_LARGE},
	{0xBA, NOT_IN_LARGE},
	{0xBE, NOT_IN_LARGE},
	{0xD0, NOT_IN_LARGE},
	{0xD7, NOT_IN_LARGE},
	{0xD8, NOT_IN_LARGE},
	{0xD9, NOT_IN_LARGE},
	{0xDE, NOT_IN_LARGE},
	{0xE6, NOT_IN_LARGE},
	{0xF0, NOT_IN_LARGE},
	{0xF7, NOT_IN_LARGE},
	{0xF8, NOT_IN_LARGE},
	{0xFE, NOT_IN_LARGE},
	/* spaces and hyphens that don't break; Y with dots; c with a hook */
	{0xA0, ' '},
	{0xAD, ' '},
	{0x178, 159},
	{0x10D, 'c'},
};

std::array<CharacterTable<SpriteID>, FS_END> _unicode_glyph_map;

SpriteID GetLetter(FontSize size, char32_t key) { return FIRST_LETTER[size] + key - FIRST_CHARACTER; }

bool UsesBasePictures(FontSize size, char32_t key)
{
	return !HasFontFile(size) || (key >= SCC_SPRITE_FIRST && key <= SCC_SPRITE_LAST);
}

/** The picture of a letter, or of "?"; 0 when there is neither. */
SpriteID FindLetter(FontSize size, char32_t key)
{
	const SpriteID sprite = GetUnicodeGlyph(size, key);
	return sprite != 0 ? sprite : GetUnicodeGlyph(size, '?');
}

/** Characters beyond the tables are letters that nobody has. */
char32_t KnownCharacter(char32_t key) { return key <= CharacterTable<SpriteID>::LAST ? key : '?'; }

} // namespace

int _font_height[FS_END] = {DEFAULT_HEIGHTS[0], DEFAULT_HEIGHTS[1], DEFAULT_HEIGHTS[2]};

void ResetFontSizes() { std::copy_n(DEFAULT_HEIGHTS, FS_END, _font_height); }

SpriteID GetUnicodeGlyph(FontSize size, char32_t key)
{
	const SpriteID *sprite = _unicode_glyph_map[size].Find(key);
	return sprite != nullptr ? *sprite : 0;
}

void SetUnicodeGlyph(FontSize size, char32_t key, SpriteID sprite)
{
	if (key <= CharacterTable<SpriteID>::LAST) _unicode_glyph_map[size].At(key) = sprite;
}

void InitializeUnicodeGlyphMap()
{
	for (FontSize size = FS_NORMAL; size < FS_END; ++size) {
		_unicode_glyph_map[size] = {};
		for (char32_t key = FIRST_CHARACTER; key < END_CHARACTERS; key++) {
			const SpriteID sprite = GetLetter(size, key);
			if (!SpriteExists(sprite)) continue;
			SetUnicodeGlyph(size, key, sprite);
			SetUnicodeGlyph(size, SCC_SPRITE_FIRST + key, sprite);
		}
		for (const UnicodeRow &row : _default_unicode_map) {
			if (row.key > NOT_IN_LARGE) {
				SetUnicodeGlyph(size, row.code, GetLetter(size, row.key));
			} else if (row.key == NOWHERE || size == FS_LARGE) {
				SetUnicodeGlyph(size, row.code, 0);
			}
		}
	}
}

bool HasGlyph(FontSize size, char32_t key)
{
	if (!UsesBasePictures(size, key)) return GetGlyph(size, key) != GetGlyph(size, '?');
	const SpriteID sprite = GetUnicodeGlyph(size, key);
	return sprite != 0 && SpriteExists(sprite);
}

const Sprite *GetGlyph(FontSize size, char32_t key)
{
	key = KnownCharacter(key);
	if (!UsesBasePictures(size, key)) return GetFontFileGlyph(size, key).sprite;
	const SpriteID sprite = FindLetter(size, key);
	return sprite != 0 ? GetSprite(sprite, ST_CHARACTER) : nullptr;
}

unsigned GetGlyphWidth(FontSize size, char32_t key)
{
	key = KnownCharacter(key);
	if (!UsesBasePictures(size, key)) return GetFontFileGlyph(size, key).width;
	const SpriteID sprite = FindLetter(size, key);
	if (sprite == 0 || !SpriteExists(sprite)) return 0;
	const unsigned gap = size == FS_NORMAL ? 0 : 1; // these letters bring no room of their own
	return GetLetterWidth(sprite) + gap;
}

bool SetFallbackFont(FreeTypeSettings *, const char *, int, const char *) { return false; }
