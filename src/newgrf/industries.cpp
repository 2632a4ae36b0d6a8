/**
 * What add-ons say about industries: which are available, where they stand, and what they make.
 */
#include "newgrf/industries.h"

#include "base/bitmath_func.h"
#include "base/math_func.h"
#include "base/random_func.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/newgrf.h"
#include "industry/industrytype.h"
#include "newgrf/grf_file.h"
#include "newgrf/houses.h"
#include "newgrf/industry_variables.h"
#include "newgrf/spritegroup.h"
#include "newgrf/storage.h"
#include "newgrf/texts.h"
#include "text/strings_func.h"
#include "window/error.h"
#include "window/window_func.h"

namespace {

class IndustryResolver : public ResolverObject {
public:
	// The base class is built before asked, so this->file is already set when asked takes it. The
	// industry may be null, as for questions about a type alone; random bits and triggers then
	// read as 0.
	IndustryResolver(Industry *industry, IndustryType type, TileIndex tile)
		: ResolverObject(GetIndustrySpec(type)->addon.file), asked(industry, type, tile, this->file)
	{
		if (industry != nullptr) this->psa = &industry->storage;
	}

	uint32_t GetRandomBits() const override
	{
		return this->asked.industry != nullptr ? this->asked.industry->random_bits : 0;
	}
	uint32_t GetTriggers() const override
	{
		return this->asked.industry != nullptr ? this->asked.industry->random_triggers : 0;
	}
	void SetTriggers(int triggers) const override
	{
		if (this->asked.industry != nullptr) this->asked.industry->random_triggers = static_cast<uint8_t>(triggers);
	}

	std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t parameter) const override
	{
		// The parent of an industry is its town; without one, no variable there has a value.
		if (this->scope != VSG_SCOPE_PARENT) return this->GetOwnVariable(variable, parameter);
		const Town *t = this->asked.GetTown();
		return t != nullptr ? TownGetVariable(variable, parameter, t) : std::nullopt;
	}

protected:
	virtual std::optional<uint32_t> GetOwnVariable(uint8_t variable, uint8_t parameter) const
	{
		return IndustryGetVariable(this->asked, variable, parameter);
	}

	const AskedIndustry asked;
};

/** For an industry that may stand somewhere. */
class LocationResolver final : public IndustryResolver {
public:
	// The plan is passed on by address as if it were a built industry, so it must outlive the
	// resolver.
	LocationResolver(PlannedIndustry &industry, uint32_t random_bits)
		: IndustryResolver(&industry, industry.type, industry.location.tile), random_bits(random_bits)
	{
	}

protected:
	std::optional<uint32_t> GetOwnVariable(uint8_t variable, uint8_t parameter) const override
	{
		return IndustryLocationGetVariable(this->asked, this->random_bits, variable, parameter);
	}

private:
	uint32_t random_bits;
};

/** Moves cargo from what waits to what is made; returns with what the add-on wants to be asked again, or 0. */
uint32_t Produce(Industry *i, const IndustryProductionSpriteGroup &production, int multiplier)
{
	// Version 0 stores plain amounts; in later versions each field is a register number, so an
	// amount of 2 there means whatever register 2 holds after the walk.
	const bool in_registers = production.version != 0;
	const auto get = [in_registers](int amount) { return in_registers ? _temp_store.Get(amount) : amount; };
	for (size_t slot = 0; slot < INDUSTRY_NUM_INPUTS; slot++) {
		// Widened first, so that a large register value times the multiplier cannot overflow int.
		const int64_t taken = int64_t{get(production.subtract_input[slot])} * multiplier;
		i->incoming_waiting[slot] = ClampToU16(i->incoming_waiting[slot] - taken);
	}
	for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
		// Negative amounts count as 0, so that making cargo cannot take any away. An amount of 5
		// at multiplier 8 adds 40.
		const int64_t made = int64_t{std::max(get(production.add_output[slot]), 0)} * multiplier;
		i->produced_waiting[slot] = ClampToU16(i->produced_waiting[slot] + made);
	}
	return get(production.again);
}

void TellOfEndlessProduction(const IndustrySpec *spec)
{
	SetDParamStr(0, spec->addon.file->filename);
	SetDParam(1, spec->name_text);
	ShowErrorMessage(TXT_NEWGRF_FAULT, TXT_NEWGRF_FAULT_PRODUCTION_LOOP, 0, 0);
}

} // namespace

std::optional<uint16_t> GetIndustryCallback(
	IndustryCallback callback, uint32_t param1, uint32_t param2, Industry *industry, IndustryType type, TileIndex tile)
{
	const FromAddon<> &addon = GetIndustrySpec(type)->addon;
	if (!addon.HasGroup()) return {};
	return IndustryResolver(industry, type, tile).Ask(addon, addon.groups[0], callback, param1, param2);
}

bool CheckIfCallBackAllowsAvailability(IndustryType type, IndustryAvailabilityCallType call_type)
{
	// Asked for a type before any industry or tile exists. Only an answer other than 0 forbids it;
	// no answer leaves it available.
	return GetIndustryCallback(CBID_INDUSTRY_AVAILABLE, 0, call_type, nullptr, type, INVALID_TILE).value_or(0) == 0;
}

CommandCost GetRefusalOfIndustry(const GRFFile *file, uint16_t answer)
{
	switch (answer) {
		case 0x400: return CommandCost();
		case 0x401: return CommandCost(TXT_ERROR_SITE_UNSUITABLE);
		case 0x402: return CommandCost(TXT_ERROR_ONLY_IN_RAINFOREST);
		case 0x403: return CommandCost(TXT_ERROR_ONLY_IN_DESERT);
		default: break;
	}
	return RefuseWithAddonText(GetTextOfAnswer(file, answer).value_or(TXT_ERROR_SITE_UNSUITABLE));
}

CommandCost CheckIfCallBackAllowsCreation(TileIndex tile, IndustryType type, unsigned layout, uint32_t seed)
{
	// Holds type, tile and layout for the add-on to ask about before anything is built; it is gone
	// on return.
	PlannedIndustry industry(tile, type, layout);
	const FromAddon<> &addon = GetIndustrySpec(type)->addon;
	const std::optional<uint16_t> answer =
		LocationResolver(industry, seed).Ask(addon, addon.groups[0], CBID_INDUSTRY_LOCATION, 0, 0);
	return answer.has_value() ? GetRefusalOfIndustry(addon.file, *answer) : CommandCost();
}

void IndustryProductionCallback(Industry *ind, IndustryProductionReason reason)
{
	// The pass number has 16 bits in callback_param2, and 0x10000 passes use up exactly 0 to
	// 0xFFFF.
	constexpr unsigned MAX_PASSES = 0x10000;
	constexpr unsigned MAX_STEPS = 1'000'000; ///< in all passes; more would stop the game for seconds

	const IndustrySpec *spec = GetIndustrySpec(ind->type);
	IndustryResolver object(ind, ind->type, ind->location.tile);
	if ((spec->behaviour & INDUSTRYBEH_PRODCALLBACK_RANDOM) != 0) object.callback_param1 = Random();
	// The lowest byte keeps the reason, bits 8 to 23 the pass and bits 24 to 31 what the previous
	// production wanted passed on. Reason 1, pass 2 and value 5 make 0x05000201.
	object.callback_param2 = reason;
	const int multiplier = (spec->behaviour & INDUSTRYBEH_PROD_MULTI_HANDLING) != 0 ? ind->production_level : 1;

	SetWindowDirty(WCL_INDUSTRY_VIEW, ind->index);
	unsigned steps = 0;
	for (unsigned pass = 0; pass < MAX_PASSES && steps <= MAX_STEPS; pass++) {
		SB(object.callback_param2, 8, 16, pass);
		const SpriteGroup *last = object.Walk(spec->addon.groups[0]);
		// Must be told apart from an ordinary end: a walk cut short goes to the error message
		// below, while a missing or different group simply ends production.
		if (object.HasGoneTooFar()) break;
		if (last == nullptr || last->type != SGT_INDUSTRY_PRODUCTION) return;
		const uint32_t again = Produce(ind, *static_cast<const IndustryProductionSpriteGroup *>(last), multiplier);
		if (again == 0) return;
		SB(object.callback_param2, 24, 8, again);
		// The limit is checked between passes, so the one that exceeds it has already moved its
		// cargo, and nothing is undone before the message appears.
		steps += object.BeginNewWalk();
	}
	TellOfEndlessProduction(spec);
}
