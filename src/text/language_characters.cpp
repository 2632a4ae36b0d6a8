/** Which characters a language needs, so that a font can be chosen that has them all. */
#include <algorithm>
#include <array>
#include <vector>

#include "text/control_codes.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "text/text_reader.h"

namespace {

/** Which characters came already; most come again and again. */
struct SeenCharacters {
	std::array<bool, 0x100> bytes{}; ///< of those that are a single byte
	std::vector<bool> all = std::vector<bool>(0x110000);
};

} // namespace

/** Collects what a text may show; its lists are read through, form by form. */
static void CollectCharacters(std::string_view text, std::set<char32_t> &characters, SeenCharacters &seen)
{
	TextReader reader(text);
	for (;;) {
		const auto is_new = [&bytes = seen.bytes](char c) { return !bytes[static_cast<uint8_t>(c)]; };
		reader.Skip(std::ranges::find_if(reader.rest, is_new) - reader.rest.begin());
		if (reader.rest.empty()) break;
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
				if (seen.all[c]) break;
				seen.all[c] = true;
				if (c < 0x80) seen.bytes[c] = true;
				if (c >= ' ' && (c < SCC_SETX || c > SCC_LAST)) characters.insert(c);
				break;
		}
	}
}

std::set<char32_t> FindCharacters(std::span<const std::string_view> texts)
{
	std::set<char32_t> characters;
	SeenCharacters seen;
	for (std::string_view text : texts) CollectCharacters(text, characters, seen);
	return characters;
}
