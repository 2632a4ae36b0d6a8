/**
 * The three fonts.
 *
 * The text files hold letters only; the shadow is computed here. Invariant: entry 1 is the letter, entry 2 its shadow,
 * and the game recolours both.
 */
#include <array>
#include <charconv>

#include "catalogue.h"
#include "catalogue/sprites.h"
#include "interface/grids.h"
#include "tools/catalogue/table.h"

namespace art {

namespace {

constexpr int FIRST_CHARACTER = 32, LAST_CHARACTER = 255;

struct Font {
	FontSize size;
	const char *file;
	uint32_t first_sprite;
	int height;
	int top; ///< empty rows above the letters
	bool shadow;
	bool even; ///< the way to the next letter: where a text begins at an even pixel, so does each upright stroke
};

constexpr std::array<Font, 3> FONTS = {{
	{FontSize::NORMAL, "normal.txt", SPR_FONT_NORMAL, 10, 1, true, true},
	{FontSize::SMALL, "small.txt", SPR_FONT_SMALL, 6, 0, false, false},
	{FontSize::LARGE, "large.txt", SPR_FONT_LARGE, 18, 0, true, false},
}};

uint8_t Ink(char c) { return c == '#' ? 1 : 0; }

/** Whether more of the letter follows to the right or below; a shadow there would fill its openings. */
bool IsInside(const Picture &letter, int column, int row)
{
	for (int c = column; c < letter.width; c++) {
		if (letter.At(c, row) != 0) return true;
	}
	for (int r = row; r < letter.height; r++) {
		if (letter.At(column, r) != 0) return true;
	}
	return false;
}

bool IsLonely(const Picture &shadow, int column, int row)
{
	for (int k = 0; k < 9; k++) {
		if (k != 4 && shadow.At(column - 1 + k % 3, row - 1 + k / 3) != 0) return false;
	}
	return true;
}

Picture DrawGlyph(const Font &font, const Picture &grid)
{
	if (!font.shadow) return grid;
	const int way = grid.width + 1;
	const Picture letter = Part(grid, 0, -font.top, font.even ? way + way % 2 : way, font.height);
	Picture shadow(letter.width, letter.height);
	for (int row = 1; row < letter.height; row++) {
		for (int column = 1; column < letter.width; column++) {
			if (letter.At(column - 1, row - 1) != 0 && !IsInside(letter, column, row)) shadow.Set(column, row, 2);
		}
	}
	Picture glyph(letter.width, letter.height);
	for (int row = 0; row < letter.height; row++) {
		for (int column = 0; column < letter.width; column++) {
			if (shadow.At(column, row) != 0 && !IsLonely(shadow, column, row)) glyph.Set(column, row, 2);
		}
	}
	glyph.Put(letter, 0, 0);
	return glyph;
}

/** The character that a block is for: its name begins with "65" or "U+0041". */
char32_t CharacterOf(const std::string &name, const std::string &path)
{
	const bool by_code = name.starts_with("U+");
	uint32_t character = 0;
	const char *first = name.data() + (by_code ? 2 : 0);
	if (std::from_chars(first, name.data() + name.size(), character, by_code ? 16 : 10).ec != std::errc()) {
		throw catalogue::SourceError({path, 0}, "'" + name + "' names no character");
	}
	return character;
}

const Group fonts("fonts", [](Sheet &sheet) {
	for (const Font &font : FONTS) {
		const std::string path = AssetsFolder() + "fonts/" + font.file;
		for (int number = 0; number <= LAST_CHARACTER - FIRST_CHARACTER; number++) {
			sheet.Put(SetFile::BASE, static_cast<int>(font.first_sprite) + number, Picture(1, 1));
		}
		for (const auto &[name, grid] : ReadGrids(path, Ink)) {
			const char32_t character = CharacterOf(name, path);
			Picture glyph = DrawGlyph(font, grid);
			if (name.starts_with("U+")) {
				sheet.PutGlyph(font.size, character, std::move(glyph));
			} else {
				sheet.Put(
					SetFile::BASE, static_cast<int>(font.first_sprite + character - FIRST_CHARACTER), std::move(glyph));
			}
		}
	}
});

} // namespace

} // namespace art
