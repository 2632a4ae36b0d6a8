/**
 * Texts as add-on files write them.
 *
 * They are bytes, or UTF-8 behind a mark, with codes of their own and with numbers of the texts that the predecessor
 * had. Both become the game's when a text is brought in, so nothing of it is left when texts are shown.
 */
#include <optional>

#include "base/bitmath_func.h"
#include "base/string_func.h"
#include "catalogue/texts/cargo.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/house.h"
#include "catalogue/texts/industry.h"
#include "catalogue/texts/news.h"
#include "catalogue/texts/unit.h"
#include "newgrf/loader.h"
#include "newgrf/texts.h"
#include "text/control_codes.h"

namespace {

constexpr std::string_view UTF8_MARK = "\u00DE";

/** Codes that become others, or small pictures, one by one. */
struct CodeRange {
	uint8_t first;
	uint8_t last;
	WChar becomes; ///< what the first of them is
};

constexpr CodeRange CODES[] = {
	{0x0D, 0x0D, '\n'},
	{0x0E, 0x0F, SCC_SMALLFONT},
	{0x7B, 0x80, SCC_NEWGRF_FIRST},
	{0x82, 0x84, SCC_NEWGRF_PRINT_DATE_LONG},
	{0x85, 0x86, SCC_NEWGRF_DISCARD_WORD},
	{0x87, 0x87, SCC_NEWGRF_PRINT_VOLUME},
	{0x88, 0x98, SCC_COLOUR},
	{0x9E, 0x9E, U'€'},
	{0x9F, 0x9F, U'Ÿ'},
	{0xA0, 0xA0, 0xE2A0},
	{0xAA, 0xAA, 0xE2AA},
	{0xAC, 0xAD, 0xE2AC},
	{0xAF, 0xAF, 0xE2AF},
	{0xB4, 0xB9, 0xE2B4},
	{0xBC, 0xBD, 0xE2BC},
};

/** Reads a file's text and writes the game's. */
class CodeTranslator {
public:
	CodeTranslator(uint32_t grfid, std::string_view text) : grfid(grfid), rest(text)
	{
		this->is_utf8 = text.starts_with(UTF8_MARK);
		if (this->is_utf8) this->rest.remove_prefix(UTF8_MARK.size());
	}

	std::string Translate()
	{
		while (!this->rest.empty() && this->TranslateNext()) {}
		return std::move(this->out);
	}

private:
	/** False at the end of the text, which may come in the middle of a code. */
	bool TranslateNext()
	{
		WChar c = static_cast<uint8_t>(this->rest[0]);
		size_t length = 1;
		if (this->is_utf8) length = Utf8Decode(&c, this->rest);
		this->rest.remove_prefix(length);

		constexpr WChar FIRST_CODE = 0xE000, LAST_CODE = 0xE0FF;
		if (!this->is_utf8 || c < ' ') return this->Obey(static_cast<uint8_t>(c));
		if (c >= FIRST_CODE && c <= LAST_CODE) return this->Obey(static_cast<uint8_t>(c));
		this->Write(c);
		return true;
	}

	bool Obey(uint8_t code)
	{
		switch (code) {
			case 0x00: return false;
			case 0x01: return this->CopyBytes(SCC_SETX, 1);
			case 0x0A: return true;
			case 0x1F: return this->CopyBytes(SCC_SETXY, 2);
			case 0x81: return this->CopyNumber(SCC_STRING_ID, 2);
			case 0x9A: return this->ObeyExtended();
			default: break;
		}
		for (const CodeRange &range : CODES) {
			if (code < range.first || code > range.last) continue;
			Utf8Append(this->out, range.becomes + (code - range.first));
			return true;
		}
		this->Write(code);
		return true;
	}

	bool ObeyExtended()
	{
		const std::optional<uint16_t> code = this->TakeNumber(1);
		if (!code.has_value()) return false;
		switch (*code) {
			case 0x00:
			case 0x01: Utf8Append(this->out, SCC_NEWGRF_PRINT_QWORD_CURRENCY); break;
			case 0x03: return this->CopyNumber(SCC_NEWGRF_PUSH_WORD, 2);
			case 0x04: return this->CopyNumber(SCC_NEWGRF_UNPRINT, 1);
			case 0x06:
			case 0x07:
			case 0x08: Utf8Append(this->out, SCC_NEWGRF_PRINT_HEX_BYTE + (*code - 0x06)); break;
			case 0x0B: Utf8Append(this->out, SCC_NEWGRF_PRINT_HEX_QWORD); break;
			default: DEBUG(grf, 1, "missing handler for extended format code"); break;
		}
		return true;
	}

	void Write(WChar c) { Utf8Append(this->out, IsValidChar(c, CS_ALPHANUMERAL) ? c : '?'); }

	bool CopyBytes(WChar code, size_t count)
	{
		if (this->rest.size() < count) return false;
		Utf8Append(this->out, code);
		this->out += this->rest.substr(0, count);
		this->rest.remove_prefix(count);
		return true;
	}

	/** Writes a code with a number, as one character, behind it. */
	bool CopyNumber(WChar code, size_t bytes)
	{
		const std::optional<uint16_t> number = this->TakeNumber(bytes);
		if (!number.has_value()) return false;
		Utf8Append(this->out, code);
		Utf8Append(this->out, code == SCC_STRING_ID ? MapGRFStringID(this->grfid, *number) : *number);
		return true;
	}

	std::optional<uint16_t> TakeNumber(size_t bytes)
	{
		if (this->rest.size() < bytes) return {};
		uint16_t number = 0;
		for (size_t i = 0; i < bytes; i++) number |= static_cast<uint8_t>(this->rest[i]) << i * 8;
		this->rest.remove_prefix(bytes);
		return number;
	}

	const uint32_t grfid;
	std::string_view rest;
	bool is_utf8;
	std::string out;
};

/** Texts of the predecessor that the game has, too. */
struct TextRange {
	uint16_t first;
	uint16_t last;
	StringID becomes; ///< what the first of them is
};

constexpr TextRange TEXTS[] = {
	{0x0000, 0x0000, TXT_COMMON_EMPTY},
	{0x000E, 0x004D, TXT_CARGO_NONE},
	{0x006E, 0x008D, TXT_CARGO_NONE_AMOUNT},
	{0x008E, 0x00AD, TXT_CARGO_NONE_SHORT},
	{0x200F, 0x201F, TXT_HOUSE_OFFICE_TOWER},
	{0x2036, 0x2041, TXT_HOUSE_COTTAGES},
	{0x2059, 0x205C, TXT_HOUSE_TOY_HUT},
	{0x4802, 0x4826, TXT_INDUSTRY_COAL_MINE},
	{0x482D, 0x482E, TXT_NEWS_INDUSTRY_BUILT},
	{0x4830, 0x4830, TXT_ERROR_CANT_BUILD_INDUSTRY},
	{0x4831, 0x4831, TXT_ERROR_FOREST_ABOVE_SNOW_LINE},
	{0x4832, 0x4834, TXT_NEWS_INDUSTRY_CLOSES},
	{0x4835, 0x4838, TXT_NEWS_PRODUCTION_UP},
	{0x4839, 0x483A, TXT_NEWS_PRODUCTION_DOWN},
	{0x483B, 0x483B, TXT_ERROR_ONLY_NEAR_MAP_EDGE},
};

constexpr uint16_t FIRST_UNIT = 0x004E;
constexpr StringID OTHER = TXT_UNIT_WORD_OTHER, PASSENGERS = TXT_UNIT_WORD_PASSENGERS, BAGS = TXT_UNIT_WORD_BAGS,
				   TONNES = TXT_UNIT_WORD_TONNES, LITRES = TXT_UNIT_WORD_LITRES, ITEMS = TXT_UNIT_WORD_ITEMS,
				   CRATES = TXT_UNIT_WORD_CRATES;

/** What each built-in cargo is counted in. */
constexpr StringID units_volume[] = {OTHER, PASSENGERS, TONNES, BAGS, LITRES, ITEMS, CRATES, TONNES, TONNES, TONNES,
	TONNES, BAGS, TONNES, TONNES, TONNES, BAGS, TONNES, TONNES, BAGS, LITRES, TONNES, LITRES, TONNES, OTHER, BAGS,
	LITRES, TONNES, OTHER, TONNES, OTHER, LITRES, OTHER};

} // namespace

std::string TranslateKZOPatchCodes(uint32_t grfid, std::string_view text)
{
	return CodeTranslator(grfid, text).Translate();
}

StringID KZOPStringIDToQVXDStringIDMapping(StringID string_id)
{
	for (const TextRange &range : TEXTS) {
		if (string_id >= range.first && string_id <= range.last) return range.becomes + (string_id - range.first);
	}
	const size_t unit = string_id - FIRST_UNIT;
	if (string_id >= FIRST_UNIT && unit < std::size(units_volume)) return units_volume[unit];

	DEBUG(grf, 1, "Unknown StringID 0x%04X remapped to STR_EMPTY. Please open a Feature Request if you need it",
		string_id);
	return TXT_COMMON_EMPTY;
}
