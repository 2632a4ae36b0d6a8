/**
 * Replacement rules in savegames.
 */
#include "vehicle/autoreplace.h"

#include "saveload/chunk.h"

using enum FileType;

/* clang-format off */
static constexpr auto _engine_renew_desc = FieldsOf<EngineRenew>(
	FIELD(from_engine, U16),
	FIELD(to_engine, U16),
	FIELD(next, REFERENCE),
	FIELD(group, U16, 60));
/* clang-format on */

static void SaveLoadRenewal(Archive &archive, EngineRenew &rule)
{
	SlObject(archive, &rule, _engine_renew_desc);
	// The group must have been read before this. In a game of version 70, DEFAULT_GROUP turns into
	// ALL_GROUP; in one of version 71 it stays. Saving leaves the rule as it is.
	if (archive.IsLoading() && archive.Version().IsOlderThan(71) && rule.group == DEFAULT_GROUP) rule.group = ALL_GROUP;
}

static void ERNW(Archive &archive) { SlPool<EngineRenew>(archive, SaveLoadRenewal); }

static constexpr ChunkHandler HANDLERS[] = {{"ERNW", CH_ARRAY, ERNW}};
const ChunkTable _autoreplace_chunk_handlers = HANDLERS;
