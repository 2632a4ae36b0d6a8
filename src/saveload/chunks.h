/**
 * Bell: data of higher rooms in savegames.
 */
#pragma once

#include <cstdint>
#include <string>

#include "grid/owner_type.h"

/** The computer player that was chosen for a company; without a name there is none. */
struct SavedAI {
	std::string name;
	std::string settings; ///< "name=value", separated by commas
	uint32_t version = 0xFFFFFFFF;
	bool is_random = false; ///< chance chose it
};

/** Answered by `ai/`, also for companies that do not exist. */
SavedAI GetSavedAI(CompanyID company);
