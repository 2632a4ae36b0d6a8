/**
 * The language in which the game speaks: a pack found beside the program, chosen by the player or by the locale.
 *
 * Invariant: a pack is in use from start-up to the end; one that can't be read leaves the old one in place.
 */
#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "settings/misc_settings.h"
#include "text/language_pack.h"

enum TextDirection : uint8_t {
	TD_LTR,
	TD_RTL,
};

/** What a pack's header tells. */
struct LanguagePackHeader {
	std::string english_name;
	std::string native_name;
	std::string iso_code; ///< like "en_GB"
	std::array<uint16_t, TEXT_TABS> string_counts = {};
	std::string thousands_separator;
	std::string currency_separator;
	std::string decimal_separator;
	uint8_t plural_rule = 0;
	uint8_t text_direction = TD_LTR;
	uint16_t font_lang_id = 0;
	uint8_t grf_lang_id = 0;
};

/** The languages that can be chosen, and the one that was. */
struct DynamicLanguages {
	struct Entry {
		std::string english_name;
		std::string path;
	};

	int current = 0;
	std::string &current_file = _language_file; ///< without its folder; the configuration keeps it
	int text_direction = TD_LTR;
	std::vector<Entry> entries; ///< at most MAX_LANGUAGES
};

inline constexpr size_t MAX_LANGUAGES = 64;

extern DynamicLanguages _dynlang;

/** Whether the player reads from the right, which turns most windows round. */
inline bool IsRightToLeft() { return _dynlang.text_direction == TD_RTL; }

/** Finds the packs in these folders and reads the one that fits the player best; without any the program ends. */
void InitializeLanguagePacks(std::span<const std::string> folders);

/** The same with the folders of the search paths. */
void InitializeLanguagePacks();

/** Speaks another of the languages found; false when its file is no good. */
bool ReadLanguagePack(size_t index);

const char *GetCurrentLanguageIsoCode();

/** The header of the language in use. */
const LanguagePackHeader &GetCurrentLanguage();

/** A text of the language in use; a number that the pack lacks is logged and reads as undefined. */
std::string_view GetLanguagePackText(uint16_t string);

/** Every character that texts of a pack may show. */
std::set<char32_t> FindCharacters(std::span<const std::string_view> texts);
