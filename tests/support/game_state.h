/** The running game as a text, to be compared. */
#pragma once

#include <sstream>
#include <string>

#include "saveload/state_hash.h"

inline std::string GameState()
{
	std::stringstream dump;
	DumpState(dump);
	return dump.str();
}
