/** Properties of the game as a whole, among them the tables by which a file numbers cargos and rail types. */
#include "base/math_func.h"
#include "base/string_func.h"
#include "map/snow_line.h"
#include "newgrf/file_numbers.h"
#include "newgrf/properties.h"
#include "settings/currency.h"

namespace {

// The two tables have names because the handler also checks where their runs begin.
constexpr uint8_t CARGO_TABLE = 0x09;
constexpr uint8_t RAIL_TYPE_TABLE = 0x12;

void SetPriceMultiplier(uint16_t price, ByteReader &value)
{
	constexpr int UNCHANGED = 8;
	constexpr int HIGHEST = 16;
	// 8 in the file becomes 0, 0 becomes -8, and 255 is cut from 247 to 16, so the result fits
	// into a signed byte.
	const int multiplier = value.ReadByte() - UNCHANGED;
	if (price >= NUM_BASE_PRICES) return grfmsg(1, "GlobalVarChangeInfo: Price %d out of range, ignoring", price);
	_cur_grffile->price_base_multipliers[price] = static_cast<int8_t>(std::min(multiplier, HIGHEST));
}

/** A table begins anew with its first label. */
template <std::vector<uint32_t> GRFFile::*TABLE>
void AddLabel(uint16_t id, ByteReader &value)
{
	std::vector<uint32_t> &table = _cur_grffile->*TABLE;
	// A label's place in the table is its number only if the run begins at 0, which the handler
	// demands. A second table in the same file replaces the first instead of growing it.
	if (id == 0) table.clear();
	table.push_back(value.ReadLabel());
}

void ReadSnowLine(const PropertyRun &run, ByteReader &value)
{
	// The first snow line stays. The run itself is the thing that this row gets, so its length can
	// be checked here.
	if (run.num_ids != 1 || IsSnowLineSet()) {
		return grfmsg(1, "GlobalVarChangeInfo: The snowline can only be set once (%d)", run.num_ids);
	}
	uint8_t table[SNOW_LINE_MONTHS][SNOW_LINE_DAYS];
	for (auto &month : table) {
		for (uint8_t &height : month) height = value.ReadByte();
	}
	SetSnowLine(table);
}

void SetNewGRFOverride(uint16_t, ByteReader &value)
{
	const uint32_t file = value.ReadDWord();
	const uint32_t target = value.ReadDWord();
	// A later entry for the same file replaces the earlier one. The bytes are swapped only for the
	// message.
	_grf_id_overrides[file] = target;
	grfmsg(5, "SetNewGRFOverride: Added override of 0x%X to 0x%X", ByteSwap(file), ByteSwap(target));
}

// This feature is read in both stages, but a row acts only in its own, so labels are not added
// twice.
constexpr Property<const PropertyRun> ROWS[] = {
	{0x08, BYTE, SetPriceMultiplier},
	{CARGO_TABLE, DWORD, AddLabel<&GRFFile::cargo_list>, GRF_STAGE_RESERVE},
	{0x10, BYTES<SNOW_LINE_MONTHS * SNOW_LINE_DAYS>, ReadSnowLine},
	{0x11, BYTES<8>, SetNewGRFOverride, GRF_STAGE_RESERVE},
	{RAIL_TYPE_TABLE, DWORD, AddLabel<&GRFFile::railtype_list>, GRF_STAGE_RESERVE},
};

/* Currencies. */

/** Text of a few bytes. Those that aren't UTF-8 are a character each. */
std::string ReadSymbol(ByteReader value)
{
	std::string bytes;
	while (value.HasData()) bytes += static_cast<char>(value.ReadByte());
	// Without a zero byte, find gives the highest number and the whole text stays; otherwise it
	// ends before the first zero.
	bytes.resize(std::min(bytes.find('\0'), bytes.size()));

	std::string symbol;
	for (size_t place = 0; place < bytes.size();) {
		const uint8_t first = bytes[place];
		WChar c;
		place += Utf8Decode(&c, std::string_view(bytes).substr(place));
		// A '?' that doesn't stand in the bytes marks a decoding failure. The byte then becomes
		// the character of the same number: a lone 0xA3 gives the pound sign.
		const bool malformed = c == '?' && first != '?';
		Utf8Append(symbol, malformed ? first : c);
	}
	return symbol;
}

void SetCurrencyRate(CurrencySpec &currency, ByteReader &value)
{
	constexpr uint32_t PRECISION = 1000;
	// 500 / 1000 would be 0 and is raised to 1, so a rate is never zero; 70000000 is cut to 65535.
	currency.rate = static_cast<uint16_t>(Clamp<uint32_t>(value.ReadDWord() / PRECISION, 1, UINT16_MAX));
}

void SetCurrencyOptions(CurrencySpec &currency, ByteReader &value)
{
	// Cut takes the first byte for the separator, so the next read gets the second one, whose
	// lowest bit tells the symbol's place.
	currency.separator = ReadSymbol(value.Cut(BYTE));
	currency.symbol_pos = (value.ReadByte() & 1) != 0 ? CSP_SUFFIX : CSP_PREFIX;
}

constexpr uint8_t CURRENCY_NAME = 0x0A; ///< the first of its properties

constexpr Property<CurrencySpec> CURRENCY_ROWS[] = {
	{CURRENCY_NAME, WORD, KNOWN_TEXT_OF(name)},
	{0x0B, DWORD, SetCurrencyRate},
	{0x0C, WORD, SetCurrencyOptions},
	{0x0D, DWORD, [](CurrencySpec &currency, ByteReader &value) { currency.prefix = ReadSymbol(value); }},
	{0x0E, DWORD, [](CurrencySpec &currency, ByteReader &value) { currency.suffix = ReadSymbol(value); }},
	{0x0F, WORD, FIELD(to_euro)},
};

CurrencySpec *FindCurrency(uint8_t property, unsigned id)
{
	// Indexed by the distance from CURRENCY_NAME, so a new row in CURRENCY_ROWS needs an entry
	// here. Null means that no message is written.
	static constexpr const char *CALLED[] = {
		nullptr, "Currency multipliers", "Currency option", "Currency symbol", "Currency symbol", "Euro intro date"};
	// The conversion takes a byte; higher numbers go on as they are and must pass the limit below.
	const unsigned currency = id <= UINT8_MAX ? GetNewgrfCurrencyIdConverted(static_cast<uint8_t>(id)) : id;
	if (currency < NUM_CURRENCY) return &_currency_specs[currency];
	const char *called = CALLED[property - CURRENCY_NAME];
	if (called != nullptr) grfmsg(1, "GlobalVarChangeInfo: %s %d out of range, ignoring", called, currency);
	return nullptr;
}

} // namespace

ChangeInfoResult GlobalVarChangeInfo(const PropertyRun &run)
{
	const bool is_table = run.property == CARGO_TABLE || run.property == RAIL_TYPE_TABLE;
	// Asked only in the stage that reads the labels. Later the same rows are just passed over.
	if (is_table && _cur_stage == GRF_STAGE_RESERVE && run.first_id != 0) {
		const char *things = run.property == CARGO_TABLE ? "Cargo" : "Rail type";
		grfmsg(1, "ReserveChangeInfo: %s translation table must start at zero", things);
		return CIR_ID_OUT_OF_RANGE;
	}
	const ChangeInfoResult result = run.Apply(ROWS, [&run](unsigned) { return &run; });
	// An unknown property has read nothing, so the currencies can begin at the same first value.
	if (result != CIR_UNDEFINED_PROPERTY) return result;
	return run.Apply(CURRENCY_ROWS, [&run](unsigned id) { return FindCurrency(run.property, id); });
}
