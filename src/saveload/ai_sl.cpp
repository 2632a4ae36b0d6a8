/**
 * Computer players in savegames: which one plays each company, and what its script remembers.
 */
#include "saveload/chunk.h"
#include "saveload/chunks.h"

using enum FileType;

/* clang-format off */
static constexpr auto _ai_company = FieldsOf<SavedAI>(
	FIELD(name, TEXT),
	FIELD(settings, TEXT),
	FIELD(version, U32, 108),
	FIELD(is_random, I8, 136));
/* clang-format on */

static void SaveLoadAI(Archive &archive, SavedAI &ai, std::vector<uint8_t> &script_data)
{
	// Loading and saving both come through here, so the fields and the script's numbers keep the
	// same order in both.
	SlObject(archive, &ai, _ai_company);
	SlNumbers(archive, "script_data", U8, script_data);
}

static void AIPL(Archive &archive)
{
	// Companies without a record in the file would otherwise keep what was remembered before.
	if (archive.IsLoading()) ForgetSavedAIs();
	while (const std::optional<unsigned> company = archive.IterateArray()) {
		// The index comes from the file, so it is checked before it is used as a company.
		if (*company >= MAX_COMPANIES) SlErrorCorrupt("Invalid company");
		SavedAI ai;
		std::vector<uint8_t> script_data;
		SaveLoadAI(archive, ai, script_data);
		RestoreSavedAI(static_cast<CompanyID>(*company), ai, script_data);
	}
	if (archive.IsLoading()) return;

	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		SavedAI ai = GetSavedAI(company);
		std::vector<uint8_t> script_data = GetScriptData(company);
		// The company's number is the index of its record, which is how loading knows whose it is.
		archive.SetArrayIndex(company);
		SaveLoadAI(archive, ai, script_data);
	}
}

static constexpr ChunkHandler HANDLERS[] = {{"AIPL", CH_ARRAY, AIPL}};
const ChunkTable _ai_chunk_handlers = HANDLERS;
