/**
 * Drawing of texts.
 *
 * A text is cut to its line, then drawn in pieces: each code that sets a position begins a new one. The size of letters
 * that a code chose stays in force to the end of the text; a colour does so to the end of its piece, or of a text of
 * several lines.
 */
#include <algorithm>
#include <array>
#include <cctype>
#include <climits>
#include <numeric>
#include <utility>

#include "base/log.h"
#include "gfx/blitter/blitter.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "gfx/text_layout.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "window/window_func.h"

FontSize _cur_fontsize = FS_NORMAL;

namespace {

/** Longer texts are cut. */
constexpr size_t MAX_TEXT_BYTES = 2047;

/* The widths of the usual characters, so that measuring doesn't look at pictures. */

constexpr WChar FIRST_MEASURED = 32;
constexpr size_t NUM_MEASURED = 224;
std::array<std::array<uint8_t, NUM_MEASURED>, FS_END> _stringwidth_table;

/* More than any letter needs. */
int _max_char_width;
int _max_char_height;

/* Colours. */

/** Palette indices of each text colour. The shadow is 1, or what stands for it in the other palette. */
constexpr uint8_t LETTER_COLOURS[TC_END] = {150, 12, 189, 182, 174, 30, 195, 209, 68, 95, 79, 116, 15, 152, 6, 133, 1};
constexpr uint8_t WINDOWS_GREY = 32;
constexpr uint8_t WINDOWS_BLACK = 215;

/** What letters are drawn through: entry 1 is the letter, entry 2 its shadow. */
std::array<uint8_t, 256> _string_colourremap = [] {
	std::array<uint8_t, 256> unchanged;
	std::iota(unchanged.begin(), unchanged.end(), 0);
	return unchanged;
}();

void UseColour(TextColour colour)
{
	if (colour == TC_KEEP) return;
	const bool windows = _use_palette == PAL_WINDOWS;
	const uint8_t black = windows ? WINDOWS_BLACK : 1;
	uint8_t letter, shadow = black;
	if ((colour & TC_PALETTE_FLAG) != 0) {
		letter = static_cast<uint8_t>(colour);
	} else if (colour == TC_BLACK) {
		letter = black;
		shadow = 0;
	} else if (colour < TC_END) {
		if (colour == TC_RED) shadow = 0; // it is as dark as red, and the small screen mixes them
		letter = windows && colour == TC_GREY ? WINDOWS_GREY : LETTER_COLOURS[colour];
	} else {
		return;
	}
	_string_colourremap[1] = letter;
	_string_colourremap[2] = shadow;
}

/** The colours that codes in a text switch between. */
struct TextColours {
	explicit TextColours(TextColour colour) : given(colour) { this->Restart(); }

	void Restart()
	{
		this->current = this->previous = this->given;
		UseColour(this->given);
	}

	void Switch(TextColour colour)
	{
		this->previous = std::exchange(this->current, colour);
		UseColour(colour);
	}

	TextColour given;
	TextColour current;
	TextColour previous;
};

/* Measuring. */

std::string_view CutText(std::string_view text)
{
	const auto is_inside_letter = [text](size_t at) { return (text[at] & 0xC0) == 0x80; };
	size_t end = std::min(text.size(), MAX_TEXT_BYTES);
	while (end > 0 && end < text.size() && is_inside_letter(end)) end--;
	return text.substr(0, end);
}

/** The width of what is drawn, line ends and positions left aside. `size` becomes that at the end. */
int MeasureLine(std::string_view text, FontSize &size)
{
	int width = 0;
	for (TextItems items(text); !items.AtEnd();) {
		const TextItem item = items.Next();
		if (item.IsDrawable()) {
			width += GetCharacterWidth(size, item.c);
		} else {
			item.ChangeSize(size);
		}
	}
	return width;
}

/** Cuts a line that is wider than its place, and puts dots where they fit. */
std::string TruncateLine(std::string_view text, int max_width, bool strip)
{
	FontSize size = _cur_fontsize;
	int dots_width = 3 * GetCharacterWidth(size, '.');
	int width = 0;
	size_t fits = 0; ///< so much leaves room for the dots

	for (TextItems items(text); !items.AtEnd();) {
		const size_t start = items.Position();
		const TextItem item = items.Next();
		if (item.IsDrawable()) {
			width += GetCharacterWidth(size, item.c);
			if (width > max_width) {
				const size_t dots = std::min<size_t>(3, text.size() - fits);
				return std::string(text.substr(0, fits)).append(dots, '.');
			}
		} else if (item.IsPosition()) {
			if (!strip) width = item.x;
		} else if (item.ChangeSize(size)) {
			dots_width = 3 * GetCharacterWidth(size, '.');
		} else if (item.c == '\n') {
			DEBUG(misc, 0,
				"Drawing string using newlines with DrawString instead of DrawStringMultiLine. Please notify the "
				"developers of this: [%s]",
				std::string(text.substr(start)).c_str());
		}
		if (dots_width + width < max_width) fits = items.Position();
	}
	return std::string(text);
}

/* Drawing. */

/** A part of a line between two positions. */
struct Piece {
	std::string_view text;
	int x = 0;          ///< from the left edge
	int y = 0;          ///< from the top
	bool has_y = false; ///< else it goes on where the piece before it was
};

/** Splits a line at its positions, unless they don't count: then they stay inside and move nothing. */
std::vector<Piece> SplitAtPositions(std::string_view line, bool strip)
{
	std::vector<Piece> pieces(1);
	size_t begin = 0;
	for (TextItems items(line); !items.AtEnd();) {
		const size_t start = items.Position();
		const TextItem item = items.Next();
		if (strip || !item.IsPosition()) continue;
		pieces.back().text = line.substr(begin, start - begin);
		begin = items.Position();
		pieces.push_back({{}, item.x, item.y, item.c == SCC_SETXY});
	}
	pieces.back().text = line.substr(begin);
	return pieces;
}

void DrawGlyphAt(const Sprite *glyph, int x, int y)
{
	if (glyph == nullptr) return;
	_colour_remap_ptr = _string_colourremap.data();
	GfxMainBlitter(glyph, x, y, BLIT_COLOUR_REMAP);
}

/** Draws what can be seen of a piece, and obeys its codes to the end. */
void DrawPiece(std::string_view text, const int left, int y, FontSize size, TextColours &colours)
{
	const DrawPixelInfo *dpi = _cur_dpi;
	const auto is_line_visible = [dpi](int top) {
		return dpi->top < top + _max_char_height && top < dpi->top + dpi->height;
	};

	int x = left;
	bool visible = is_line_visible(y);
	for (TextItems items(text); !items.AtEnd();) {
		const TextItem item = items.Next();
		if (item.IsDrawable()) {
			if (!visible || x >= dpi->left + dpi->width) continue;
			if (x + _max_char_width >= dpi->left) DrawGlyphAt(GetGlyph(size, item.c), x, y);
			x += GetCharacterWidth(size, item.c);
		} else if (item.c == '\n') {
			x = left;
			y += GetCharacterHeight(size);
			visible = is_line_visible(y);
		} else if (item.c >= SCC_COLOUR && item.c < SCC_COLOUR + TC_END) {
			colours.Switch(static_cast<TextColour>(item.c - SCC_COLOUR));
		} else if (item.c == SCC_PREVIOUS_COLOUR) {
			colours.Switch(colours.previous);
		} else if (!item.ChangeSize(size) && !item.IsPosition() && !item.IsDirectionMark()) {
			DEBUG(misc, 0, "[utf8] unknown string command character %d", static_cast<int>(item.c));
		}
	}
}

/** A line's place, and how it stands there. */
struct LinePlace {
	int left;
	int right;
	StringAlignment align;
};

/** Positions count from the left, so such texts can't stand anywhere else; languages from the right change sides. */
LinePlace PlaceLine(LinePlace place, std::string_view line, bool has_positions)
{
	if (has_positions && (place.align & ALIGN_MASK) != ALIGN_LEFT) {
		DEBUG(grf, 1, "Using SETX and/or SETXY when not aligned to the left. Fixing alignment...");
		const int width = static_cast<int>(GetStringBoundingBox(line).width);
		place.left = std::max(place.left, (place.left + place.right - width) / 2);
		place.align = ALIGN_LEFT | ALIGN_FORCE;
	}

	const int base = place.align & ALIGN_MASK;
	if ((place.align & ALIGN_FORCE) == 0 && IsRightToLeft() && base != ALIGN_CENTRE) {
		const int flags = place.align & ~ALIGN_MASK;
		place.align = static_cast<StringAlignment>(flags | (base == ALIGN_LEFT ? ALIGN_RIGHT : ALIGN_LEFT));
	}
	return place;
}

/** Normal letters have an empty row on top, and may stand a row higher inside their line. */
int PlaceLetters(int y, FontSize size) { return size == FS_NORMAL ? SharpRow(y + 1) - 1 : y; }

/** Draws one line, and leaves `_cur_fontsize` as it is at the line's end. */
int DrawLine(LinePlace place, int top, std::string_view line, TextColours &colours, bool keep_colour, bool underline)
{
	const std::vector<Piece> pieces = SplitAtPositions(line, (place.align & ALIGN_STRIP) != 0);
	place = PlaceLine(place, line, pieces.size() > 1);

	int min_x = INT_MAX, max_x = INT_MIN;
	int y = top;
	for (const Piece &piece : pieces) {
		if (piece.has_y) y = top + piece.y;
		if (!keep_colour) colours.Restart();

		const FontSize size = _cur_fontsize;
		const int width = MeasureLine(piece.text, _cur_fontsize);
		int x;
		switch (place.align & ALIGN_MASK) {
			case ALIGN_CENTRE: x = SharpColumn((place.left + place.right - width) / 2 + 1); break;
			case ALIGN_RIGHT: x = SharpColumn(place.right + 1 - piece.x - width); break;
			default: x = SharpColumn(place.left + piece.x + 1); break;
		}
		const int end = (place.align & ALIGN_MASK) == ALIGN_RIGHT ? place.right : x + width - 1;

		DrawPiece(piece.text, x, PlaceLetters(y, size), size, colours);
		if (underline) {
			const int below = y + GetCharacterHeight(FS_NORMAL);
			GfxFillRect(x, below, end, below, _string_colourremap[1]);
		}
		min_x = std::min(min_x, x);
		max_x = std::max(max_x, end);
	}
	return place.align == ALIGN_RIGHT ? min_x : max_x;
}

} // namespace

uint8_t GetCharacterWidth(FontSize size, char32_t c)
{
	if (c >= FIRST_MEASURED && c < FIRST_MEASURED + NUM_MEASURED) return _stringwidth_table[size][c - FIRST_MEASURED];
	return static_cast<uint8_t>(GetGlyphWidth(size, c));
}

uint8_t GetDigitWidth(FontSize size)
{
	uint8_t width = 0;
	for (char c = '0'; c <= '9'; c++) width = std::max(width, GetCharacterWidth(size, c));
	return width;
}

void LoadStringWidthTable()
{
	_max_char_width = 0;
	_max_char_height = 0;
	for (FontSize size = FS_NORMAL; size < FS_END; ++size) {
		for (size_t i = 0; i < NUM_MEASURED; i++) {
			const uint8_t width = static_cast<uint8_t>(GetGlyphWidth(size, FIRST_MEASURED + i));
			_stringwidth_table[size][i] = width;
			_max_char_width = std::max<int>(_max_char_width, width);
		}
		_max_char_height = std::max(_max_char_height, GetCharacterHeight(size));
	}
	_max_char_width++;
	_max_char_height++;

	ReInitAllWindows();
}

namespace {

/** Somebody wants to know what is cut at a column. */
struct CutTextSearch {
	int x;
	std::string found;
};

} // namespace

static CutTextSearch *_cut_text_search;

static void TellIfCut(std::string_view text, int left, int right, bool is_cut)
{
	if (!is_cut || _cut_text_search == nullptr) return;
	if (_cut_text_search->x >= left && _cut_text_search->x <= right) _cut_text_search->found = text;
}

std::string FindCutText(int x, FunctionRef<void()> draw)
{
	CutTextSearch search{x, {}};
	DrawPixelInfo nothing;
	const DrawInto nowhere(nothing);
	_cut_text_search = &search;
	draw();
	_cut_text_search = nullptr;
	return search.found;
}

int DrawString(
	int left, int right, int top, std::string_view str, TextColour colour, StringAlignment align, bool underline)
{
	const std::string line = TruncateLine(CutText(str), right - left + 1, (align & ALIGN_STRIP) != 0);
	TellIfCut(str, left, right, line != str);
	TextColours colours(colour);
	const int end = DrawLine({left, right, align}, top, line, colours, false, underline);
	_cur_fontsize = FS_NORMAL;
	return end;
}

int DrawString(int left, int right, int top, StringID str, TextColour colour, StringAlignment align, bool underline)
{
	return DrawString(left, right, top, GetString(str), colour, align, underline);
}

int DrawStringMultiLine(
	int left, int right, int top, int bottom, StringID str, TextColour colour, StringAlignment align, bool underline)
{
	const std::string whole = GetString(str);
	const BrokenText text = FormatStringLinebreaks(CutText(whole), right - left + 1);
	const int needed = static_cast<int>(text.lines.size());
	const int height = GetCharacterHeight(text.last_size);
	const int lines = std::min(needed, std::max(0, bottom - top + 1) / height);
	TellIfCut(whole, left, right, lines < needed);
	if (lines == 0) return top;

	int y = align == ALIGN_CENTRE ? (top + bottom + 1 - lines * height) / 2 : top;
	TextColours colours(colour);
	for (int i = 0; i < lines; i++, y += height) {
		DrawLine({left, right, align}, y, text.lines[i], colours, true, underline);
	}
	_cur_fontsize = FS_NORMAL;
	return y;
}

void DrawCharCentered(char32_t c, int x, int y, TextColour colour)
{
	const int left = x - GetCharacterWidth(FS_NORMAL, c) / 2;
	const bool has_strokes = c < 0x80 && std::isalnum(static_cast<int>(c));
	UseColour(colour);
	DrawGlyphAt(GetGlyph(FS_NORMAL, c), has_strokes ? SharpColumn(left + 1) : left, y);
}

Dimension GetStringBoundingBox(std::string_view str)
{
	FontSize size = _cur_fontsize;
	int width = 0, widest = 0, height = 0;
	for (TextItems items(str); !items.AtEnd();) {
		const TextItem item = items.Next();
		if (item.IsDrawable()) {
			width += GetCharacterWidth(size, item.c);
		} else if (item.IsPosition()) {
			width = std::max<int>(width, item.x);
			height = std::max<int>(height, item.y);
		} else if (item.c == '\n') {
			height += GetCharacterHeight(size);
			widest = std::max(widest, std::exchange(width, 0));
		} else {
			item.ChangeSize(size);
		}
	}
	return {static_cast<uint32_t>(std::max(widest, width)), static_cast<uint32_t>(height + GetCharacterHeight(size))};
}

Dimension GetStringBoundingBox(StringID str) { return GetStringBoundingBox(CutText(GetString(str))); }

int GetStringHeight(StringID str, int max_width)
{
	const BrokenText text = FormatStringLinebreaks(CutText(GetString(str)), max_width);
	int line_height = GetCharacterHeight(_cur_fontsize);
	int y = 0, height = 0;
	for (const std::string &line : text.lines) {
		for (TextItems items(line); !items.AtEnd();) {
			const TextItem item = items.Next();
			FontSize size;
			if (item.c == '\n') {
				y += line_height;
			} else if (item.IsPosition()) {
				if (item.c == SCC_SETXY) y = item.y;
			} else if (item.ChangeSize(size)) {
				line_height = GetCharacterHeight(size);
			} else {
				height = std::max(height, y + line_height);
			}
		}
		y += line_height;
	}
	return height;
}

Dimension GetStringMultiLineBoundingBox(StringID str, const Dimension &suggestion)
{
	return {suggestion.width, static_cast<uint32_t>(GetStringHeight(str, static_cast<int>(suggestion.width)))};
}

BrokenText FormatStringLinebreaks(std::string_view str, int max_width)
{
	BrokenText result{{}, _cur_fontsize};
	FontSize &size = result.last_size;
	for (;;) {
		/* One line: what ends it, and where the next one begins. */
		int width = 0;
		size_t space = 0, behind_space = 0; ///< the last place where the line may be broken; 0: none
		FontSize size_at_space = size;
		size_t end = str.size(), next = std::string_view::npos;

		for (TextItems items(str); !items.AtEnd() && next == std::string_view::npos;) {
			const size_t start = items.Position();
			const TextItem item = items.Next();
			if (item.IsSpace()) {
				space = start;
				behind_space = items.Position();
				size_at_space = size;
			}
			if (item.c == '\n') {
				end = start;
				next = items.Position();
			} else if (item.IsDrawable()) {
				const int letter = GetCharacterWidth(size, item.c);
				width += letter;
				if (width <= max_width) continue;
				if (width == letter) break; // not even one letter fits: the rest stays as it is
				end = behind_space != 0 ? space : start;
				next = behind_space != 0 ? behind_space : start;
				if (behind_space != 0) size = size_at_space;
			} else {
				item.ChangeSize(size);
			}
		}

		result.lines.emplace_back(str.substr(0, end));
		if (next == std::string_view::npos) return result;
		str.remove_prefix(next);
	}
}
