/** Whether the letters at hand can show the language that was chosen. */
#include "gui/options/language_check.h"

#include <algorithm>
#include <set>

#include "base/string_func.h"
#include "catalogue/texts/common.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/text_layout.h"
#include "settings/misc_settings.h"
#include "text/control_codes.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "window/error.h"

namespace {

void ReloadFonts()
{
	UninitFreeType();
	InitFreeType();
}

/** A letter that nobody has is drawn as a question mark. */
bool AreLettersMissing()
{
	const std::set<WChar> characters = GetLanguageCharacters();
	return std::any_of(characters.begin(), characters.end(),
		[](WChar c) { return c != '?' && !TextItem{c}.IsDirectionMark() && !HasGlyph(FS_NORMAL, c); });
}

/** Looks for another font; the player's own choice stays in the configuration. */
bool FindFallbackFont()
{
	const FreeTypeSettings chosen = _freetype;
	const bool found = SetFallbackFont(&_freetype, GetCurrentLanguageIsoCode(), GetCurrentLanguage().font_lang_id, "");
	if (found) ReloadFonts();
	_freetype = chosen;
	return found && !AreLettersMissing();
}

/** The language's own texts may be what can't be read, so this one is English and its own. */
void Warn(const char *text)
{
	std::string warning;
	Utf8Append(warning, SCC_COLOUR + TC_YELLOW);
	SetDParamComposed(0, warning + text);
	ShowErrorMessage(TXT_COMMON_RAW_TEXT, INVALID_STRING_ID, 0, 0);
}

} // namespace

void CheckForMissingGlyphsInLoadedLanguagePack()
{
	ReloadFonts();
	const bool missing = AreLettersMissing() && !FindFallbackFont();
	if (missing) {
		Warn("The current font is missing some of the characters used in the texts for this language. "
			 "Read the readme to see how to solve this.");
	}
	LoadStringWidthTable();
	if (!missing && IsRightToLeft()) {
		Warn("This version of Quarvex does not support right-to-left languages. Recompile with icu enabled.");
	}
}
