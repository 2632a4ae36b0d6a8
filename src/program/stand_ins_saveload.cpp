/**
 * Stand-ins for saving and loading: files of the predecessor, and what scripts remember.
 */
#include "company/company_base.h"
#include "files/old_savegame.h"
#include "program/stand_in.h"
#include "saveload/chunks.h"

STAND_IN SavedAI GetSavedAI(CompanyID) { return {}; }
/** A computer player whose script has nothing to remember says so with a byte. */
STAND_IN std::vector<uint8_t> GetScriptData(CompanyID company)
{
	const Company *c = Company::GetIfValid(company);
	if (c == nullptr || !c->is_ai) return {};
	return {0};
}
STAND_IN void ForgetSavedAIs() {}
STAND_IN void RestoreSavedAI(CompanyID, const SavedAI &, std::span<const uint8_t>) {}
STAND_IN std::string GetOldSaveGameName(const std::string &) { return ""; }
