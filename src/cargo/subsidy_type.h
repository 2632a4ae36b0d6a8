/**
 * Subsidies by number, and the part that a town or industry plays in them.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"

using SubsidyID = uint16_t;

/** A set: a place can be both. */
enum SubsidyRole : uint8_t {
	SUBSIDY_ROLE_NONE = 0,
	SUBSIDY_ROLE_SOURCE = 1,
	SUBSIDY_ROLE_DESTINATION = 2,
};
DECLARE_ENUM_AS_BIT_SET(SubsidyRole)
