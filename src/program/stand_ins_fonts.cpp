/**
 * Stand-ins for letters and screen: there is nothing to see.
 */
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/screenshot.h"
#include "program/stand_in.h"

// Gives text a size without loading a font, so that layout can be worked out while no letter is
// drawn. Widths follow from 6 per character and heights are mostly 10, whatever font size is asked
// for.
STAND_IN void InitFreeType() {}
STAND_IN void UninitFreeType() {}
STAND_IN const Sprite *GetGlyph(FontSize, char32_t) { return nullptr; }
STAND_IN bool SetFallbackFont(FreeTypeSettings *, const char *, int, const char *) { return false; }
STAND_IN void LoadStringWidthTable() {}

/* Letters of one size, so that windows have sizes, too. */
STAND_IN int _font_height[FS_END] = {10, 6, 18};
STAND_IN uint8_t GetCharacterWidth(FontSize, char32_t) { return 6; }
// Counts bytes, not letters: "Town" gives 24 by 10, and a letter of two bytes in UTF-8 counts as
// 12 wide.
STAND_IN Dimension GetStringBoundingBox(std::string_view str) { return {static_cast<uint32_t>(6 * str.size()), 10}; }
STAND_IN Dimension GetStringBoundingBox(StringID) { return {60, 10}; }
STAND_IN int GetStringHeight(StringID, int) { return 10; }
STAND_IN Dimension GetStringMultiLineBoundingBox(StringID, const Dimension &suggestion) { return suggestion; }
// Returning the left edge means that the text took up no room.
STAND_IN int DrawString(int left, int, int, StringID, TextColour, StringAlignment, bool) { return left; }
STAND_IN int DrawString(int left, int, int, std::string_view, TextColour, StringAlignment, bool) { return left; }
STAND_IN int DrawStringMultiLine(int, int, int top, int, StringID, TextColour, StringAlignment, bool) { return top; }
