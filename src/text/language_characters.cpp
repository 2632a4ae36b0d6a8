/** Which characters a language needs, so that a font can be chosen that has them all. */
#include <vector>

#include "text/control_codes.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "text/text_reader.h"

/**
 * Collects what a text may show; its lists are read through, form by form. `seen` has a bit for every character, since
 * most come again and again.
 */
static void CollectCharacters(std::string_view text, std::set<char32_t> &characters, std::vector<bool> &seen)
{
	TextReader reader(text);
	while (!reader.rest.empty()) {
		const uint8_t byte = static_cast<uint8_t>(reader.rest[0]);
		if (byte < 0x80 && seen[byte]) { // a usual letter once more
			reader.rest.remove_prefix(1);
			continue;
		}
		const WChar c = reader.Character();
		switch (c) {
			case SCC_SETXY: reader.Skip(2); break;
			case SCC_SETX:
			case SCC_GENDER_INDEX:
			case SCC_ARG_INDEX:
			case SCC_SET_CASE: reader.Skip(1); break;
			case SCC_STRING_ID: reader.Character(); break;
			case SCC_PLURAL_LIST:
			case SCC_GENDER_LIST:
				/* Behind the lengths stand the forms, which are read like the rest. */
				reader.Skip(c == SCC_GENDER_LIST ? 2 : 1);
				reader.Skip(reader.Byte());
				break;
			case SCC_SWITCH_CASE:
				for (size_t count = reader.Byte(); count > 0; count--) {
					reader.Byte();
					const size_t high = reader.Byte();
					const size_t length = high << 8 | reader.Byte();
					CollectCharacters(reader.rest.substr(0, length), characters, seen);
					reader.Skip(length);
				}
				break;
			default:
				if (seen[c]) break;
				seen[c] = true;
				if (c >= ' ' && (c < SCC_SETX || c > SCC_LAST)) characters.insert(c);
				break;
		}
	}
}

std::set<char32_t> GetLanguageCharacters()
{
	std::set<char32_t> characters;
	std::vector<bool> seen(0x110000);
	for (std::string_view text : GetLanguagePackTexts()) CollectCharacters(text, characters, seen);
	return characters;
}
