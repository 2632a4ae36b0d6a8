/**
 * Stand-ins for saving and loading: every file is refused.
 */
#include "company/company_base.h"
#include "files/old_savegame.h"
#include "gfx/screenshot.h"
#include "program/stand_in.h"
#include "saveload/chunks.h"
#include "saveload/saveload_func.h"

STAND_IN SaveOrLoadResult SaveOrLoad(const std::string &, SaveOrLoadMode mode, Subdirectory, bool)
{
	return mode == SL_SAVE ? SL_ERROR : SL_REINIT;
}
STAND_IN std::string GetSaveLoadErrorString() { return "Games can't be saved yet"; }
STAND_IN void ProcessAsyncSaveFinish() {}
STAND_IN void WaitTillSaved() {}
STAND_IN void DoExitSave() {}
STAND_IN std::string GenerateDefaultSaveName() { return "game"; }
STAND_IN bool SaveloadCrashWithMissingNewGRFs() { return false; }
STAND_IN void InitializeOldNames() {}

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
STAND_IN std::string GetGameNameForScreenshot() { return {}; }
