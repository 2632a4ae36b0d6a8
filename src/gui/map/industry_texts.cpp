/** What windows tell of the cargo of industries. */
#include "gui/map/industry_texts.h"

#include <span>

#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/industry.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "newgrf/industries.h"
#include "newgrf/texts.h"
#include "text/strings_func.h"

namespace {

constexpr unsigned FIRST_OUTPUT_SLOT = INDUSTRY_NUM_INPUTS; ///< add-ons count the slots through

std::optional<uint16_t> Ask(IndustryCallback callback, uint32_t param2, const IndustryToDescribe &what)
{
	// When only a type is described, as in the window for funding, there is no industry and so no
	// tile to pass on.
	const TileIndex tile = what.industry != nullptr ? what.industry->location.tile : INVALID_TILE;
	return GetIndustryCallback(callback, 0, param2, what.industry, what.type, tile);
}

/** The text that an answer names, with the values that come with it. */
std::string WriteAnswer(const IndustryToDescribe &what, std::optional<uint16_t> answer)
{
	constexpr uint8_t NUM_REGISTERS = 6;
	const std::optional<StringID> text = GetTextOfAnswer(GetIndustrySpec(what.type)->addon.file, answer);
	if (!text.has_value()) return {};

	// The add-on's values are in use only for this one text. Without the stop below, later texts
	// would take their values from there too.
	PrepareTextRefStackUsage(NUM_REGISTERS);
	std::string result = GetString(*text);
	StopTextRefStackUsage();
	return result;
}

std::string GetCargoSuffix(unsigned slot, const IndustryToDescribe &what)
{
	constexpr uint8_t NO_SUFFIX = 0xFF;
	// The slot fills the low byte and the kind of window the bits above it: slot 3 with a
	// `shown_in` of 1 gives 0x103.
	const std::optional<uint16_t> answer = Ask(CBID_INDUSTRY_CARGO_SUFFIX, slot | what.shown_in << 8, what);
	// Just the low byte decides, so 0x4FF means no suffix as well, and so does a callback that
	// gives no answer.
	return (answer.value_or(NO_SUFFIX) & 0xFF) == NO_SUFFIX ? std::string() : WriteAnswer(what, answer);
}

template <size_t N>
std::array<std::string, N> GetSuffixes(
	const IndustryToDescribe &what, const std::array<CargoID, N> &cargo, unsigned first_slot)
{
	std::array<std::string, N> suffixes;
	for (size_t slot = 0; slot < N; slot++) {
		// Unused slots keep an empty text, so a suffix has the same index as its cargo.
		if (cargo[slot] != INVALID_CARGO) suffixes[slot] = GetCargoSuffix(first_slot + slot, what);
	}
	return suffixes;
}

/** `text_for_one` is followed by the texts for more cargos. */
std::string GetCargoLine(std::span<const CargoID> cargo, std::span<const std::string> suffixes, StringID text_for_one)
{
	// Stands for an empty list; the first cargo found overwrites both parameters.
	SetDParam(0, TXT_COMMON_NOTHING);
	SetDParamStr(1, "");
	unsigned count = 0;
	for (size_t slot = 0; slot < cargo.size(); slot++) {
		if (cargo[slot] == INVALID_CARGO) continue;
		// Parameters go by the cargos found, not by slots: the third one gets 4 and 5, even if a
		// slot before it is unused.
		SetDParam(2 * count, CargoSpec::Get(cargo[slot])->name);
		SetDParamComposed(2 * count + 1, suffixes[slot]);
		count++;
	}
	// No cargo and one cargo share the first text; three cargos take the one two places further
	// on.
	return GetString(text_for_one + (count == 0 ? 0 : count - 1));
}

} // namespace

std::array<std::string, INDUSTRY_NUM_INPUTS> GetAcceptedSuffixes(
	const IndustryToDescribe &what, const AcceptedCargo &cargo)
{
	return GetSuffixes(what, cargo, 0);
}

std::array<std::string, INDUSTRY_NUM_OUTPUTS> GetProducedSuffixes(
	const IndustryToDescribe &what, const ProducedCargo &cargo)
{
	return GetSuffixes(what, cargo, FIRST_OUTPUT_SLOT);
}

std::string GetAcceptedLine(const IndustryToDescribe &what, const AcceptedCargo &cargo)
{
	// The suffixes are finished before GetCargoLine sets its parameters, as making them formats
	// texts too.
	return GetCargoLine(cargo, GetAcceptedSuffixes(what, cargo), TXT_INDUSTRY_ACCEPTS_ONE);
}

std::string GetProducedLine(const IndustryToDescribe &what, const ProducedCargo &cargo)
{
	return GetCargoLine(cargo, GetProducedSuffixes(what, cargo), TXT_INDUSTRY_PRODUCES_ONE);
}

std::string GetAddonText(IndustryCallback callback, const IndustryToDescribe &what)
{
	return WriteAnswer(what, Ask(callback, 0, what));
}
