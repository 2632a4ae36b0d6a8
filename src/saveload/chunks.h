/**
 * Bell: data of higher rooms in savegames.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "grid/owner_type.h"

/** The computer player that was chosen for a company; without a name there is none. */
struct SavedAI {
	std::string name;
	std::string settings; ///< "name=value", separated by commas
	uint32_t version = 0xFFFFFFFF;
	bool is_random = false; ///< chance chose it
};

/* Answered by `ai/`, also for companies that do not exist. */

SavedAI GetSavedAI(CompanyID company);
/** What the script of a company wants to remember, in a form of its own; nothing for other companies. */
std::vector<uint8_t> GetScriptData(CompanyID company);

/** Before a game is loaded: no company has a computer player. */
void ForgetSavedAIs();
/** Chooses the computer player again, and keeps its data. */
void RestoreSavedAI(CompanyID company, const SavedAI &ai, std::span<const uint8_t> data);
/** When the whole game is there: all companies that need a computer player get it, and it goes on with its data. */
void StartSavedAIs();
