/**
 * Signs in savegames.
 */
#include "company/sign.h"
#include "saveload/chunk.h"

using enum FileType;

/* clang-format off */
static constexpr auto _sign_desc = FieldsOf<Sign>(
	FIELD(name, STRING_ID, 0, 83),
	FIELD(name, TEXT, 84),
	FIELD(x, I16, 0, 4),
	FIELD(y, I16, 0, 4),
	FIELD(x, I32, 5),
	FIELD(y, I32, 5),
	FIELD(owner, U8, 6),
	FIELD(z, U8));
/* clang-format on */

static void SaveLoadSign(Archive &archive, Sign &sign)
{
	SlObject(archive, &sign, _sign_desc);
	// Only a loaded sign needs mending; saving leaves the owner as it is.
	if (!archive.IsLoading()) return;
	const SavegameVersion &version = archive.Version();
	// Version 6.0 has an owner in the file already, yet it is replaced like the missing one of
	// older games; from 6.1 to 82 only an invalid owner is.
	const bool is_nobodys = version.IsOlderThan(6, 1) || (version.IsOlderThan(83) && sign.owner == INVALID_OWNER);
	if (is_nobodys) sign.owner = OWNER_NONE;
}

static void SIGN(Archive &archive) { SlPool<Sign>(archive, SaveLoadSign); }

static constexpr ChunkHandler HANDLERS[] = {{"SIGN", CH_ARRAY, SIGN}};
const ChunkTable _sign_chunk_handlers = HANDLERS;
