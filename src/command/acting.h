/**
 * Who acts.
 *
 * Commands and the game's tick act for the current company: it pays, owns what is built, and is refused what it may
 * not do.
 */
#pragma once

#include "grid/owner_type.h"

/** The company that acts now. */
extern Owner _current_company;
/** The company that this player plays. */
extern Owner _local_company;

/** Acts as somebody else until the end of the block. */
class ActAs {
public:
	explicit ActAs(Owner owner) : before(_current_company) { _current_company = owner; }
	~ActAs() { _current_company = this->before; }
	ActAs(const ActAs &) = delete;
	ActAs &operator=(const ActAs &) = delete;

private:
	Owner before;
};
