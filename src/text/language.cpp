/**
 * Finds, chooses and reads language packs.
 *
 * A pack is a file that anybody may have made: every length is checked before it is followed, and only a pack that was
 * read to its end replaces the one in use.
 */
#include "text/language.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <optional>

#include "base/log.h"
#include "catalogue/texts/common.h"
#include "files/fileio.h"
#include "text/addon_texts.h"
#include "text/names.h"

// Lists the language packs of some folders, picks one and keeps its texts in memory.
// InitializeLanguagePacks looks at the headers alone, then has ReadLanguagePack load the whole
// file of the chosen entry; that can be called again with another index of the list. The choice in
// _dynlang and the pack in _langpack are replaced together, once the new file has passed its
// checks. Lookups hand out views into the pack in memory, so none may be kept across a change of
// language.
DynamicLanguages _dynlang;

namespace {

/** A pack in memory. */
struct LanguagePack {
	LanguagePackHeader header;
	// The texts are views into this buffer: it must not be altered, and a copied pack would still
	// look into the file of the original.
	std::string file;
	std::vector<std::string_view> texts; ///< into the file, in its order
	// Where the first text of each tab stands in texts: counts of 3 and 5 give starts 0, 3 and 8.
	std::array<size_t, TEXT_TABS> tab_starts = {};
	std::set<char32_t> characters; ///< that its texts may show; empty until somebody asks
};

LanguagePack _langpack;

// The lowest byte comes first: 34 12 in hex reads as 0x1234. The cast to uint8_t keeps bytes from
// 0x80 on from turning negative where char is signed. The caller makes sure that the bytes are
// there.
uint32_t ReadNumber(std::string_view file, size_t at, int bytes)
{
	uint32_t value = 0;
	for (int i = 0; i < bytes; i++) value |= static_cast<uint32_t>(static_cast<uint8_t>(file[at + i])) << 8 * i;
	return value;
}

std::string ReadText(std::string_view file, size_t at, size_t size)
{
	const std::string_view field = file.substr(at, size);
	// Without a zero byte find gives npos, and the text fills its whole field.
	return std::string(field.substr(0, field.find('\0')));
}

std::optional<LanguagePackHeader> ParseHeader(std::string_view file)
{
	// The reads at fixed offsets below have no check of their own and rely on this one.
	if (file.size() < LANGUAGE_PACK_HEADER_SIZE) return std::nullopt;
	if (file.substr(LPO_IDENT, 4) != std::string_view(LANGUAGE_PACK_IDENT, 4)) return std::nullopt;
	if (ReadNumber(file, LPO_VERSION, 4) != LANGUAGE_PACK_VERSION) return std::nullopt;

	LanguagePackHeader header;
	header.english_name = ReadText(file, LPO_ENGLISH_NAME, 32);
	header.native_name = ReadText(file, LPO_NATIVE_NAME, 32);
	header.iso_code = ReadText(file, LPO_ISO_CODE, 16);
	for (int tab = 0; tab < TEXT_TABS; tab++) {
		header.string_counts[tab] = static_cast<uint16_t>(ReadNumber(file, LPO_STRING_COUNTS + 2 * tab, 2));
	}
	header.thousands_separator = ReadText(file, LPO_THOUSANDS_SEPARATOR, 8);
	header.currency_separator = ReadText(file, LPO_CURRENCY_SEPARATOR, 8);
	header.decimal_separator = ReadText(file, LPO_DECIMAL_SEPARATOR, 8);
	header.plural_rule = static_cast<uint8_t>(file[LPO_PLURAL_RULE]);
	header.text_direction = static_cast<uint8_t>(file[LPO_TEXT_DIRECTION]);
	header.font_lang_id = static_cast<uint16_t>(ReadNumber(file, LPO_FONT_LANG_ID, 2));
	header.grf_lang_id = static_cast<uint8_t>(file[LPO_GRF_LANG_ID]);
	return header;
}

/** Cuts the file into its texts; nothing when it ends too early. */
std::optional<std::vector<std::string_view>> SplitTexts(std::string_view file, size_t count)
{
	std::vector<std::string_view> texts;
	std::string_view rest = file.substr(LANGUAGE_PACK_HEADER_SIZE);
	for (; count > 0; count--) {
		if (rest.empty()) return std::nullopt;
		size_t length = static_cast<uint8_t>(rest[0]);
		rest.remove_prefix(1);
		// Lengths up to 191 take one byte. From 0xC0 on, the low six bits are the high part of a
		// longer one: C1 2C in hex is 1 * 256 + 44 = 300.
		if (length >= 0xC0) {
			if (rest.empty()) return std::nullopt;
			length = (length & 0x3F) << 8 | static_cast<uint8_t>(rest[0]);
			rest.remove_prefix(1);
		}
		// substr would quietly cut the text short instead of failing.
		if (length > rest.size()) return std::nullopt;
		texts.push_back(rest.substr(0, length));
		rest.remove_prefix(length);
	}
	return texts;
}

/** Reads what a file tells of itself; false when it is no pack of this version. */
bool GetLanguageFileHeader(const std::string &path, LanguagePackHeader *header)
{
	std::ifstream in(path, std::ios::binary);
	std::string start(LANGUAGE_PACK_HEADER_SIZE, '\0');
	if (!in.read(start.data(), LANGUAGE_PACK_HEADER_SIZE)) return false;
	std::optional<LanguagePackHeader> read = ParseHeader(start);
	if (read.has_value()) *header = std::move(*read);
	return read.has_value();
}

/** The packs of all folders, each file name from the first folder that has it. */
std::vector<std::string> FindLanguagePacks(std::span<const std::string> folders)
{
	std::vector<std::string> paths;
	for (const std::string &folder : folders) {
		std::vector<std::string> names;
		std::error_code gone;
		for (const auto &file : std::filesystem::directory_iterator(folder, gone)) {
			names.push_back(file.path().filename());
		}
		// Folders list their files in no fixed order; sorting settles which packs still fit under
		// the limit and which come first.
		std::sort(names.begin(), names.end());
		for (const std::string &name : names) {
			if (paths.size() == MAX_LANGUAGES) return paths;
			if (!name.ends_with(".lng")) continue;
			const bool known =
				std::any_of(paths.begin(), paths.end(), [&](const std::string &p) { return FileNameOf(p) == name; });
			const std::string path = folder + (folder.ends_with('/') ? "" : "/") + name;
			if (!std::filesystem::is_regular_file(path, gone)) continue; // reading a pipe would never end
			LanguagePackHeader header;
			// A file with a bad header never enters paths, so a good one of the same name in a
			// later folder can still be found.
			if (!known && GetLanguageFileHeader(path, &header)) paths.push_back(path);
		}
	}
	return paths;
}

/** The environment's locale, asked in the usual order; nullptr when none is set. */
const char *GetCurrentLocale(const char *category)
{
	for (const char *name : {"LANGUAGE", "LC_ALL", category, "LANG"}) {
		if (const char *locale = std::getenv(name); locale != nullptr) return locale;
	}
	return nullptr;
}

} // namespace

void InitializeLanguagePacks(std::span<const std::string> folders)
{
	const std::vector<std::string> paths = FindLanguagePacks(folders);
	if (paths.empty()) usererror("No available language packs (invalid versions?)");

	const char *locale = GetCurrentLocale("LC_MESSAGES");
	const std::string wanted = locale != nullptr ? locale : "en_GB";

	_dynlang.entries.clear();
	std::optional<size_t> configured, chosen, same_language;
	size_t english = 0;
	for (const std::string &path : paths) {
		LanguagePackHeader header;
		if (!GetLanguageFileHeader(path, &header)) continue;
		const size_t index = _dynlang.entries.size();
		_dynlang.entries.push_back({header.english_name, path});

		if (FileNameOf(path) == _dynlang.current_file) {
			configured = index;
		}
		// The locale is settled, but the loop goes on to fill the list and to find the configured
		// pack.
		if (chosen.has_value()) continue;
		if (header.iso_code == "en_GB") english = index;
		if (header.iso_code.substr(0, 5) == wanted.substr(0, 5)) {
			chosen = index;
		} else if (header.iso_code.substr(0, 2) == wanted.substr(0, 2)) {
			// Overwritten by each further pack of that language, so the last one counts, whereas
			// the first exact match stays.
			same_language = index;
		}
	}
	if (_dynlang.entries.empty()) usererror("Invalid version of language packs");

	// The configured file beats the locale. For de_AT.UTF-8 a de_AT pack comes next, then any
	// other de pack, then en_GB, and entry 0 if that is missing too.
	const size_t index = configured.value_or(chosen.value_or(same_language.value_or(english)));
	if (!ReadLanguagePack(index)) usererror("Can't read language pack '%s'", _dynlang.entries[index].path.c_str());
}

void InitializeLanguagePacks()
{
	std::vector<std::string> folders;
	for (int sp = 0; sp < NUM_SEARCHPATHS; sp++) {
		if (!_searchpaths[sp].empty()) folders.push_back(FioAppendDirectory(static_cast<Searchpath>(sp), LANG_DIR));
	}
	InitializeLanguagePacks(folders);
}

bool ReadLanguagePack(size_t index)
{
	if (index >= _dynlang.entries.size()) return false;
	const std::string path = _dynlang.entries[index].path;
	const std::optional<std::vector<uint8_t>> bytes = ReadFileToMem(path, LANGUAGE_PACK_MAX_SIZE);
	if (!bytes.has_value()) return false;

	LanguagePack pack{.file = std::string(bytes->begin(), bytes->end())};
	std::optional<LanguagePackHeader> header = ParseHeader(pack.file);
	if (!header.has_value()) return false;
	pack.header = std::move(*header);

	size_t count = 0;
	for (int tab = 0; tab < TEXT_TABS; tab++) {
		pack.tab_starts[tab] = count;
		count += pack.header.string_counts[tab];
	}
	std::optional<std::vector<std::string_view>> texts = SplitTexts(pack.file, count);
	if (!texts.has_value()) return false;
	pack.texts = std::move(*texts);

	// A failure before this line leaves the old language untouched. The pack is moved from here,
	// so the lines below must read _langpack.
	_langpack = std::move(pack);
	_dynlang.current = static_cast<int>(index);
	// This writes through to the setting, even when the locale made the choice, and
	// InitializeLanguagePacks compares file names with it.
	_dynlang.current_file = FileNameOf(path);
	_dynlang.text_direction = _langpack.header.text_direction;
	SetCurrentGrfLangID(_langpack.header.grf_lang_id);
	SortNetworkLanguages();
	return true;
}

const char *GetCurrentLanguageIsoCode() { return _langpack.header.iso_code.c_str(); }

const LanguagePackHeader &GetCurrentLanguage() { return _langpack.header; }

std::set<char32_t> GetLanguageCharacters()
{
	// Collected at the first call and kept with the pack, so a new language starts with an empty
	// set.
	if (_langpack.characters.empty()) _langpack.characters = FindCharacters(_langpack.texts);
	return _langpack.characters;
}

std::string_view GetLanguagePackText(uint16_t string)
{
	const int tab = string / TEXTS_IN_TAB;
	const int place = string % TEXTS_IN_TAB;
	if (place < _langpack.header.string_counts[tab]) return _langpack.texts[_langpack.tab_starts[tab] + place];

	DEBUG(misc, 0, "String 0x%X is invalid. You are probably using an old version of the .lng file.", string);
	// Asks once more for the undefined text; if the pack lacks even that, the empty view ends the
	// recursion.
	return string == TXT_COMMON_UNDEFINED ? std::string_view() : GetLanguagePackText(TXT_COMMON_UNDEFINED);
}
