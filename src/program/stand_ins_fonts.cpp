/**
 * Stand-ins for letters and screen: there is nothing to see.
 */
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/screenshot.h"
#include "program/stand_in.h"

STAND_IN void InitFreeType() {}
STAND_IN void UninitFreeType() {}
STAND_IN const Sprite *GetGlyph(FontSize, char32_t) { return nullptr; }
STAND_IN bool SetFallbackFont(FreeTypeSettings *, const char *, int, const char *) { return false; }
STAND_IN void LoadStringWidthTable() {}
