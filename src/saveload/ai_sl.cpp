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

static void Save_AIPL()
{
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		SavedAI ai = GetSavedAI(company);
		SlSetArrayIndex(company);
		SlObject(&ai, _ai_company);
		int place = 0;
		for (uint8_t byte : GetScriptData(company)) SlNumber("script_data", place++, U8, byte);
	}
}

static constexpr ChunkHandler HANDLERS[] = {{"AIPL", CH_ARRAY, Save_AIPL}};
const ChunkTable _ai_chunk_handlers = HANDLERS;
