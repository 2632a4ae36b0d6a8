/**
 * The settings of a game in savegames; `_settings` describes them.
 */
#include "saveload/chunk.h"

static void Save_PATS()
{
	for (const SettingDesc &row : _settings) SlSetting(row);
}

static constexpr ChunkHandler HANDLERS[] = {
	{"OPTS", CH_RIFF},
	{"PATS", CH_RIFF, Save_PATS},
};
const ChunkTable _setting_chunk_handlers = HANDLERS;
