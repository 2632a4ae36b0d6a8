/**
 * What a vehicle can be refitted to.
 */
#pragma once

#include <vector>

#include "base/strings_type.h"
#include "cargo/cargo_type.h"

struct Vehicle;

/** A cargo and, where an add-on tells several kinds of it apart, one of them. */
struct RefitOption {
	CargoID cargo = INVALID_CARGO;
	uint8_t cargo_subtype = 0;
	StringID suffix = 0; ///< what the add-on calls this kind; the empty text when it has no name

	/** Parts that call a kind the same become the same. */
	bool operator==(const RefitOption &other) const
	{
		return this->cargo == other.cargo && this->suffix == other.suffix;
	}
};

/** For trains and road vehicles also what only some part can carry. No option is there twice. */
std::vector<RefitOption> BuildRefitList(Vehicle *v);
