/** The texts of add-ons: all of them in one table, each with its translations. */
#include "newgrf/texts.h"

#include <algorithm>
#include <map>
#include <vector>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/newgrf.h"
#include "newgrf/grf_file.h"
#include "newgrf/loader.h"
#include "text/addon_texts.h"
#include "text/strings_func.h"

namespace {

// Keeps each place within the uint16_t of _places.
constexpr size_t MAX_GRF_TEXTS = 6144;

/* Languages, as add-ons number them. */
constexpr uint8_t LANGUAGE_AMERICAN = 0, LANGUAGE_ENGLISH = 1;

struct Translation {
	uint8_t language;
	std::string text;
};

// Its index in _grf_text plus TXT_NEWGRF_TEXT is its number in the game, so an entry must keep its
// place as long as that number is in use.
struct GRFText {
	uint32_t grfid;
	StringID default_text; ///< when no translation fits
	std::vector<Translation> translations;
};

std::vector<GRFText> _grf_text;       ///< from TXT_NEWGRF_TEXT on
std::map<uint64_t, uint16_t> _places; ///< of the texts there, by MakeKey

uint8_t _currentLangID = LANGUAGE_ENGLISH;
uint32_t _last_grfid; ///< whose text was shown last

uint64_t MakeKey(uint32_t grfid, GRFTextID id)
{
	// File, kind and number have bits of their own, so different texts can't share a key: file
	// 0x01020304, kind ENGINE and number 5 give 0x0102030400010005.
	return uint64_t{grfid} << 32 | static_cast<uint32_t>(id.kind) << 16 | id.number;
}

StringID AddTranslation(uint32_t grfid, GRFTextID id, uint8_t language, std::string_view text, StringID default_text)
{
	// A new key gets the next free index. A known one keeps its place, so further translations
	// return the same number, and their default_text is ignored.
	const auto [place, is_new] = _places.try_emplace(MakeKey(grfid, id), static_cast<uint16_t>(_grf_text.size()));
	if (is_new) {
		if (_grf_text.size() == MAX_GRF_TEXTS) {
			// The key has to go again. If it stayed, the next call would take the text for a known
			// one and reach behind the table.
			_places.erase(place);
			TellOfLackOfRoom(grfid);
			return TXT_COMMON_EMPTY;
		}
		_grf_text.push_back({grfid, default_text, {}});
	}

	std::vector<Translation> &translations = _grf_text[place->second].translations;
	auto translation = std::ranges::find(translations, language, &Translation::language);
	// A second text in the same language replaces the first one.
	if (translation == translations.end()) translation = translations.insert(translations.end(), {language, {}});
	translation->text = TranslateKZOPatchCodes(grfid, text);
	DEBUG(grf, 3, "Added 0x%X: grfid %08X string 0x%X lang 0x%X string '%s'", place->second, grfid, id.number, language,
		translation->text.c_str());
	return static_cast<StringID>(TXT_NEWGRF_TEXT + place->second);
}

} // namespace

StringID AddGRFString(
	uint32_t grfid, GRFTextID id, uint8_t lang, bool new_scheme, std::string_view text, StringID default_text)
{
	if (new_scheme) return AddTranslation(grfid, id, lang, text, default_text);
	// Either of these two bits stores the text once, as English, and the other bits are then
	// ignored: 0x05 adds no text for language 2.
	if ((lang & (1 << LANGUAGE_AMERICAN | 1 << LANGUAGE_ENGLISH)) != 0) {
		return AddTranslation(grfid, id, LANGUAGE_ENGLISH, text, default_text);
	}
	StringID added = TXT_COMMON_EMPTY;
	// The calls share one id, so 0x0C gives one text with two translations, in languages 2 and 3.
	// A set with none of these bits adds nothing and returns TXT_COMMON_EMPTY.
	for (uint8_t language = 2; language <= 4; language++) {
		if (HasBit(lang, language)) added = AddTranslation(grfid, id, language, text, default_text);
	}
	return added;
}

void CleanUpStrings()
{
	// Both must be emptied together, since the places are indexes into the table.
	_grf_text.clear();
	_places.clear();
}

bool CheckGrfLangID(uint8_t lang_id, uint8_t grf_version)
{
	// From version 7 on lang_id is a single language; before that it is a set of bits.
	if (grf_version >= 7) return lang_id == _currentLangID || lang_id == LANGUAGE_ANY;
	// A player with another language than 2 to 4 counts as an English or American one: language 2
	// tests the mask 4, language 7 the mask 3.
	const bool has_own_bit = _currentLangID >= 2 && _currentLangID <= 4;
	return (lang_id & (has_own_bit ? 1 << _currentLangID : 1 << LANGUAGE_AMERICAN | 1 << LANGUAGE_ENGLISH)) != 0;
}

void SetCurrentGrfLangID(uint8_t language_id) { _currentLangID = language_id; }

// The result points into the table, so it mustn't be kept while texts are added or cleaned up.
std::string_view GetGRFStringPtr(uint16_t index)
{
	if (index >= _grf_text.size()) return {};
	const GRFText &text = _grf_text[index];
	// A text within this one may come as a bare number; GetGRFStringID then looks in this file.
	_last_grfid = text.grfid;

	const Translation *fallback = nullptr;
	for (const Translation &translation : text.translations) {
		if (translation.language == _currentLangID) return translation.text;
		const bool is_english = translation.language <= LANGUAGE_ENGLISH;
		// LANGUAGE_ANY replaces an English text, but not the other way round, so the order in
		// which the two were added doesn't matter.
		if (translation.language == LANGUAGE_ANY || (is_english && fallback == nullptr)) fallback = &translation;
	}
	return fallback != nullptr ? fallback->text : GetStringPtr(text.default_text);
}

StringID GetGRFStringID(uint32_t grfid, uint16_t string_id)
{
	// Only the kind TEXT is searched; names of engines and town styles can't be found by number
	// here.
	const auto place = _places.find(MakeKey(grfid != 0 ? grfid : _last_grfid, {.number = string_id}));
	return place != _places.end() ? static_cast<StringID>(TXT_NEWGRF_TEXT + place->second) : TXT_COMMON_UNDEFINED;
}

std::optional<StringID> GetTextOfAnswer(const GRFFile *file, std::optional<uint16_t> answer)
{
	if (file == nullptr || !answer.has_value()) return {};
	const StringID text = GetGRFStringID(file->grfid, static_cast<uint16_t>(TXT_NEWGRF_CALLBACK_TEXT + *answer));
	return text != TXT_COMMON_UNDEFINED ? std::optional(text) : std::nullopt;
}

StringID MapGRFStringID(uint32_t grfid, StringID string_id)
{
	constexpr uint16_t SAME_TEXTS_AGAIN = 0x400; ///< how far behind the first numbers of a file's texts
	const uint8_t block = GB(string_id, 8, 8);
	if ((block >= 0xD0 && block <= 0xD3) || block == 0xDC) return GetGRFStringID(grfid, string_id);
	// The blocks 0xD4 to 0xD7 lead to the texts of 0xD0 to 0xD3: 0xD512 is looked up as 0xD112.
	if (block >= 0xD4 && block <= 0xD7) return GetGRFStringID(grfid, string_id - SAME_TEXTS_AGAIN);
	return KZOPStringIDToQVXDStringIDMapping(string_id);
}
