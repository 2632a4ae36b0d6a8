/** Letters of font files, drawn when somebody needs them. */
#include "gfx/font/font_file.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <memory>
#include <string>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "base/log.h"
#include "gfx/blitter/factory.h"
#include "gfx/font/character_table.h"
#include "gfx/fontcache.h"
#include "settings/misc_settings.h"

namespace {

/** What the player chose for a size. */
struct FontChoice {
	FontSize size;
	const char *word;
	// Pointers to members let one loop in InitFreeType read the settings of all three sizes.
	std::string FreeTypeSettings::*file;
	uint32_t FreeTypeSettings::*pixels;
	bool FreeTypeSettings::*smooth;
};

constexpr FontChoice FONT_CHOICES[] = {
	{FS_SMALL, "small", &FreeTypeSettings::small_font, &FreeTypeSettings::small_size, &FreeTypeSettings::small_aa},
	{FS_NORMAL, "medium", &FreeTypeSettings::medium_font, &FreeTypeSettings::medium_size, &FreeTypeSettings::medium_aa},
	{FS_LARGE, "large", &FreeTypeSettings::large_font, &FreeTypeSettings::large_size, &FreeTypeSettings::large_aa},
};

constexpr FT_Error ERROR_CANNOT_OPEN = 0x01;
// FT_Select_Charmap answers this when a face has no Unicode map; SelectCharacters then tries the
// others.
constexpr FT_Error ERROR_INVALID_CHARMAP = 0x26;

/** Palette indices of letters; texts give them their colours. */
constexpr uint8_t LETTER = 1;
constexpr uint8_t SHADOW = 2;

struct CloseLibrary {
	void operator()(FT_Library library) const { FT_Done_FreeType(library); }
};
struct CloseFace {
	void operator()(FT_Face face) const { FT_Done_Face(face); }
};
// Fits the malloc in DrawGlyph; the two have to change together.
struct FreeSprite {
	void operator()(Sprite *sprite) const { std::free(sprite); }
};

struct CachedGlyph {
	std::unique_ptr<Sprite, FreeSprite> sprite; ///< null: not drawn yet
	// How far the next letter moves on, in pixels, which can differ from the width of the picture.
	uint8_t width = 0;
};

struct FontFile {
	std::unique_ptr<FT_FaceRec, CloseFace> face; ///< null: this size uses the letters of the base pictures
	int ascender = 0;                            ///< from the top of a line to the line that letters stand on
	bool smooth = false;
	CharacterTable<CachedGlyph> glyphs;
};

std::unique_ptr<FT_LibraryRec_, CloseLibrary> _library; // outlives the faces
std::array<FontFile, FS_END> _font_files;

FT_Error SelectCharacters(FT_Face face)
{
	const FT_Error error = FT_Select_Charmap(face, FT_ENCODING_UNICODE);
	// Any other error is final, and so is a face without maps, as there is no first one to fall
	// back on.
	if (error != ERROR_INVALID_CHARMAP || face->num_charmaps == 0) return error;

	FT_CharMap chosen = face->charmaps[0];
	// The first map serves unless one has platform 0 and encoding 0; of several such maps the last
	// wins.
	for (int i = 0; i < face->num_charmaps; i++) {
		const FT_CharMap map = face->charmaps[i];
		if (map->platform_id == 0 && map->encoding_id == 0) chosen = map;
	}
	return FT_Set_Charmap(face, chosen);
}

/** Finds a font by the name of its family. Nobody keeps such a list here. */
FT_Error GetFontByFaceName(const std::string &, FT_Face *) { return ERROR_CANNOT_OPEN; }

void LoadFreeTypeFont(FontFile &font, const std::string &name, const char *word)
{
	if (name.empty()) return;

	FT_Face face = nullptr;
	FT_Error error = FT_New_Face(_library.get(), name.c_str(), 0, &face);
	if (error != 0) error = GetFontByFaceName(name, &face);
	if (error == 0) {
		// The font owns the face from here on, so the reset below closes it if no character map
		// can be selected.
		font.face.reset(face);
		DEBUG(freetype, 2, "Requested '%s', using '%s %s'", name.c_str(),
			face->family_name != nullptr ? face->family_name : "", face->style_name != nullptr ? face->style_name : "");
		error = SelectCharacters(face);
	}
	if (error == 0) return;

	font.face.reset();
	ShowInfoF("Unable to use '%s' for %s font, FreeType reported error 0x%X, using sprite font instead", name.c_str(),
		word, static_cast<unsigned>(error));
}

void SetFontGeometry(FontFile &font, FontSize size, int pixels)
{
	const FT_Face face = font.face.get();
	FT_Set_Pixel_Sizes(face, 0, pixels);
	if (FT_IS_SCALABLE(face) && face->units_per_EM != 0) {
		// Font units are scaled to pixels: with 1000 units, an ascender of 800 and 10 pixels this
		// gives 8. The descender is usually negative, so subtracting -200 units adds 2 and the
		// line is 10 high.
		font.ascender = pixels * face->ascender / face->units_per_EM;
		_font_height[size] = font.ascender - pixels * face->descender / face->units_per_EM;
	} else {
		// Without a scale to calculate with, the whole line counts as lying above the base line.
		font.ascender = pixels;
		_font_height[size] = pixels;
	}
	_font_height[size] = std::max(1, _font_height[size]); // lists divide by it
}

/** How much of a pixel a letter covers. */
uint8_t GetCover(const FT_Bitmap &bitmap, unsigned x, unsigned y)
{
	const uint8_t *row = bitmap.buffer + static_cast<ptrdiff_t>(y) * bitmap.pitch;
	if (bitmap.pixel_mode == FT_PIXEL_MODE_GRAY) return row[x];
	// One bit per pixel, the leftmost in the highest bit: x = 10 is bit 5 of byte 1.
	return (row[x / 8] >> (7 - x % 8) & 1) != 0 ? 255 : 0;
}

void FillGlyph(SpriteLoader::Sprite &sprite, const FT_Bitmap &bitmap, int offset, uint8_t index)
{
	for (unsigned y = 0; y < bitmap.rows; y++) {
		for (unsigned x = 0; x < bitmap.width; x++) {
			const uint8_t cover = GetCover(bitmap, x, y);
			// Pixels without cover are left alone, so a letter drawn over its shadow doesn't wipe
			// the shadow out. The sprite has to be larger than the bitmap by the offset on both
			// sides.
			if (cover == 0) continue;
			SpriteLoader::Pixel &pixel = sprite.data[(y + offset) * sprite.width + x + offset];
			pixel.m = index;
			pixel.a = cover;
		}
	}
}

bool IsUsableSize(FT_Pos width, FT_Pos height)
{
	constexpr FT_Pos MAX_SIDE = 256;
	// The upper limit bounds the memory for a letter and keeps its sides, with a shadow added,
	// within 16 bits.
	return width > 0 && height > 0 && width <= MAX_SIDE && height <= MAX_SIDE;
}

/** Draws the letter that the face has loaded; null when nothing of it can be shown. */
const FT_Bitmap *RenderGlyph(FT_GlyphSlot slot, FT_Render_Mode mode)
{
	if (slot->format == FT_GLYPH_FORMAT_OUTLINE) { // these take their memory when they are drawn
		FT_BBox box;
		FT_Outline_Get_CBox(&slot->outline, &box);
		// The box is in 64ths of a pixel, and adding 63 rounds up: 65 becomes 2 pixels. Testing
		// here refuses a huge outline before memory is taken for it.
		if (!IsUsableSize((box.xMax - box.xMin + 63) / 64, (box.yMax - box.yMin + 63) / 64)) return nullptr;
	}
	if (FT_Render_Glyph(slot, mode) != 0) return nullptr;

	const FT_Bitmap &bitmap = slot->bitmap;
	const bool known_mode = bitmap.pixel_mode == FT_PIXEL_MODE_GRAY || bitmap.pixel_mode == FT_PIXEL_MODE_MONO;
	// Tested again for letters that come as bitmaps and skipped the test above. A space has no
	// pixels and ends as null too.
	return known_mode && bitmap.buffer != nullptr && IsUsableSize(bitmap.width, bitmap.rows) ? &bitmap : nullptr;
}

CachedGlyph DrawGlyph(FontFile &font, FontSize size, char32_t key)
{
	Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
	// Partial cover needs a 32-bit screen; at any other depth pixels are either set or not.
	const bool smooth = font.smooth && blitter->GetScreenDepth() == 32;
	const FT_Render_Mode mode = smooth ? FT_RENDER_MODE_NORMAL : FT_RENDER_MODE_MONO;

	/* What can't be drawn is an empty letter. */
	static const FT_Bitmap NOTHING = {};
	// The face has one slot, which the next load overwrites, so all that is wanted from it has to
	// be copied before that.
	const FT_GlyphSlot slot = font.face->glyph;
	const bool loaded = FT_Load_Char(font.face.get(), key, FT_LOAD_TARGET_(mode)) == 0;
	const FT_Bitmap *bitmap = loaded ? RenderGlyph(slot, mode) : nullptr;
	const bool drawn = bitmap != nullptr;
	if (!drawn) bitmap = &NOTHING;

	// The shadow lies one pixel to the right and below, so the picture gets one more column and
	// row.
	const int shadow = size == FS_NORMAL ? 1 : 0;
	SpriteLoader::Sprite sprite;
	// At least 1, so that an empty letter still has a valid picture.
	sprite.width = static_cast<uint16_t>(std::max(1u, bitmap->width + shadow));
	sprite.height = static_cast<uint16_t>(std::max(1u, bitmap->rows + shadow));
	sprite.x_offs = static_cast<int16_t>(drawn ? slot->bitmap_left : 0);
	// Turns a height above the base line into a distance from the top of the line: an ascender of
	// 8 and a bitmap top of 6 give 2.
	sprite.y_offs = static_cast<int16_t>(drawn ? font.ascender - slot->bitmap_top : 0);
	sprite.AllocateData();
	// The shadow goes first, so that the letter covers it where they overlap.
	if (shadow != 0) FillGlyph(sprite, *bitmap, shadow, SHADOW);
	FillGlyph(sprite, *bitmap, 0, LETTER);

	const auto allocate = [](size_t bytes) {
		void *memory = std::malloc(bytes);
		if (memory == nullptr) error("Out of memory. Cannot allocate %zu bytes", bytes);
		return memory;
	};
	DEBUG(freetype, 4, "Set glyph for unicode character 0x%04X, size %u", static_cast<unsigned>(key), size);
	CachedGlyph glyph;
	glyph.sprite.reset(blitter->Encode(&sprite, allocate));
	// The advance is in 64ths of a pixel, so 640 gives 10. It counts for a letter that loaded but
	// shows nothing, which is how a space gets its width.
	glyph.width = static_cast<uint8_t>(loaded ? slot->advance.x >> 6 : 0);
	return glyph;
}

} // namespace

bool HasFontFile(FontSize size) { return _font_files[size].face != nullptr; }

FontFileGlyph GetFontFileGlyph(FontSize size, char32_t key)
{
	FontFile &font = _font_files[size];
	// The key may be at most CharacterTable's LAST, because At doesn't check it, and the size
	// needs a face, which HasFontFile tells.
	CachedGlyph &glyph = font.glyphs.At(key);
	// A letter that can't be drawn is stored as an empty picture, so it isn't tried again each
	// time. The cache keeps ownership of what is returned, until UninitFreeType.
	if (glyph.sprite == nullptr) glyph = DrawGlyph(font, size, key);
	return {glyph.sprite.get(), glyph.width};
}

void InitFreeType()
{
	ResetFontSizes();
	if (_freetype.small_font.empty() && _freetype.medium_font.empty() && _freetype.large_font.empty()) {
		DEBUG(freetype, 1, "No font faces specified, using sprite fonts instead");
		return;
	}

	FT_Library library;
	if (FT_Init_FreeType(&library) != 0) {
		ShowInfoF("Unable to initialize FreeType, using sprite fonts instead");
		return;
	}
	// Must be set before the loop, since LoadFreeTypeFont opens faces through the global library.
	_library.reset(library);
	DEBUG(freetype, 2, "Initialized");

	for (const FontChoice &choice : FONT_CHOICES) {
		FontFile &font = _font_files[choice.size];
		LoadFreeTypeFont(font, _freetype.*choice.file, choice.word);
		font.smooth = _freetype.*choice.smooth;
		// Only a loaded face changes the line height; the other sizes keep what ResetFontSizes
		// set.
		if (font.face != nullptr) SetFontGeometry(font, choice.size, static_cast<int>(_freetype.*choice.pixels));
	}
}

void UninitFreeType()
{
	ResetFontSizes();
	// Faces go before the library: closing it frees the faces it still has, and CloseFace would
	// then be given dead ones.
	_font_files = {};
	_library.reset();
}
