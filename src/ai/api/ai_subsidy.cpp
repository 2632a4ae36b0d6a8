/*
 * Lets scripts read the subsidies without changing them. Each query looks the subsidy up by its
 * number and reads one fact from it, or gives the value for "not valid" when there is none. The
 * end date is the only answer that has to be calculated.
 */
#include "ai/api/ai_subsidy.h"

#include "ai/script_convert.h"
#include "base/date_func.h"
#include "cargo/subsidy.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AISubsidy),
	CONSTANT(AISubsidy, SPT_INDUSTRY),
	CONSTANT(AISubsidy, SPT_TOWN),
	CONSTANT(AISubsidy, SPT_INVALID),
	METHOD(AISubsidy, IsValidSubsidy),
	METHOD(AISubsidy, IsAwarded),
	METHOD(AISubsidy, GetAwardedTo),
	METHOD(AISubsidy, GetExpireDate),
	METHOD(AISubsidy, GetCargoType),
	METHOD(AISubsidy, GetSourceType),
	METHOD(AISubsidy, GetSourceIndex),
	METHOD(AISubsidy, GetDestinationType),
	METHOD(AISubsidy, GetDestinationIndex),
};

} // namespace

const ApiClass AISubsidy::script_class("AISubsidy", MEMBERS);

bool AISubsidy::IsValidSubsidy(SubsidyID subsidy_id) { return Subsidy::IsValidID(subsidy_id); }
// Company 0 can be a winner too, hence the comparison with 0 and not a test for non-zero.
bool AISubsidy::IsAwarded(SubsidyID subsidy_id) { return GetAwardedTo(subsidy_id) >= 0; }

int32_t AISubsidy::GetAwardedTo(SubsidyID subsidy_id)
{
	const Subsidy *s = Subsidy::GetIfValid(subsidy_id);
	return s != nullptr && s->IsAwarded() ? s->awarded : -1;
}

Date AISubsidy::GetExpireDate(SubsidyID subsidy_id)
{
	const Subsidy *s = Subsidy::GetIfValid(subsidy_id);
	if (s == nullptr) return -1;
	const YearMonthDay today = ConvertDateToYMD(_date);
	const int month = today.month + s->remaining;
	// `remaining` counts months, and months run from 0 to 11. In November (10) with 3 remaining,
	// `month` is 13: one year on, month 1, so the answer is 1 February of next year.
	return ConvertYMDToDate(today.year + month / 12, month % 12, 1);
}

CargoID AISubsidy::GetCargoType(SubsidyID subsidy_id)
{
	const Subsidy *s = Subsidy::GetIfValid(subsidy_id);
	return s != nullptr ? s->cargo_type : INVALID_CARGO;
}

AISubsidy::SubsidyParticipantType AISubsidy::GetSourceType(SubsidyID subsidy_id)
{
	const Subsidy *s = Subsidy::GetIfValid(subsidy_id);
	// The cast works because `SPT_INDUSTRY` and `SPT_TOWN` are defined by the game's own `ST_`
	// values.
	return s != nullptr ? static_cast<SubsidyParticipantType>(s->src_type) : SPT_INVALID;
}

int32_t AISubsidy::GetSourceIndex(SubsidyID subsidy_id)
{
	const Subsidy *s = Subsidy::GetIfValid(subsidy_id);
	return s != nullptr ? s->src : INVALID_SOURCE;
}

AISubsidy::SubsidyParticipantType AISubsidy::GetDestinationType(SubsidyID subsidy_id)
{
	const Subsidy *s = Subsidy::GetIfValid(subsidy_id);
	return s != nullptr ? static_cast<SubsidyParticipantType>(s->dst_type) : SPT_INVALID;
}

int32_t AISubsidy::GetDestinationIndex(SubsidyID subsidy_id)
{
	const Subsidy *s = Subsidy::GetIfValid(subsidy_id);
	return s != nullptr ? s->dst : INVALID_SOURCE;
}
