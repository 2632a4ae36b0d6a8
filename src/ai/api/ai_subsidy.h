#pragma once

#include <cstdint>

#include "ai/ai_object.h"
#include "ai/script_class.h"
#include "base/date_type.h"
#include "cargo/cargo_type.h"
#include "cargo/subsidy_type.h"

/**
 * Subsidies. The first company that carries a cargo from one place to another wins the offer, and is paid more for it
 * for a year.
 */
class AISubsidy : public AIObject {
public:
	static const ApiClass script_class;

	/** What the cargo comes from or goes to. */
	enum SubsidyParticipantType : int32_t {
		SPT_INDUSTRY = ST_INDUSTRY,
		SPT_TOWN = ST_TOWN,
		SPT_INVALID = 255,
	};

	/** Whether there is such a subsidy, on offer or awarded. */
	static bool IsValidSubsidy(SubsidyID subsidy_id);
	/** Whether some company has won it. */
	static bool IsAwarded(SubsidyID subsidy_id);
	/** The company that has won it; -1 when none has. */
	static int32_t GetAwardedTo(SubsidyID subsidy_id);
	/** When the offer or the higher pay ends; -1 when it isn't valid. */
	static Date GetExpireDate(SubsidyID subsidy_id);
	/** The cargo; 255 when it isn't valid. */
	static CargoID GetCargoType(SubsidyID subsidy_id);
	/** Whether the cargo comes from a town or an industry: one of the `SPT_` constants. */
	static SubsidyParticipantType GetSourceType(SubsidyID subsidy_id);
	/** The number of that town or industry; 65535 when it isn't valid. */
	static int32_t GetSourceIndex(SubsidyID subsidy_id);
	/** Whether the cargo goes to a town or an industry: one of the `SPT_` constants. */
	static SubsidyParticipantType GetDestinationType(SubsidyID subsidy_id);
	/** The number of that town or industry; 65535 when it isn't valid. */
	static int32_t GetDestinationIndex(SubsidyID subsidy_id);
};
