/**
 * Rail types by number, and sets of them.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"

/** A row of `_railtypes`; add-ons define the rows behind the named ones. */
enum RailType : uint8_t {
	RAILTYPE_RAIL,
	RAILTYPE_ELECTRIC,
	RAILTYPE_MONORAIL,
	RAILTYPE_MAGLEV,
	RAILTYPE_END = 16,
	INVALID_RAILTYPE = 255,
};
DECLARE_ENUM_INCREMENT(RailType)

/** A set of rail types, one bit each. */
using RailTypes = uint32_t;
