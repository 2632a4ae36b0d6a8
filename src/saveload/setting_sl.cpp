/**
 * The settings of a game in savegames; `_settings` describes them.
 */
#include "saveload/chunk.h"

static void PATS(Archive &archive)
{
	for (const SettingDesc &row : _settings) SlSetting(archive, row);
}

static constexpr ChunkHandler HANDLERS[] = {
	{"OPTS", CH_RIFF},
	{"PATS", CH_RIFF, PATS},
};
const ChunkTable _setting_chunk_handlers = HANDLERS;
