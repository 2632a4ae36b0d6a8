/**
 * The settings of a game in savegames; `_settings` describes them.
 */
#include "saveload/chunk.h"
#include "settings/difficulty.h"
#include "settings/game_settings.h"

/** Difficulty, and what was chosen in the window of the game's options; later it went to the other settings. */
static void OPTS(Archive &archive)
{
	for (const SettingDesc &row : _gameopt_settings) SlSetting(archive, row);
	const int values = archive.Version().IsOlderThan(4) ? OLD_DIFFICULTY_VALUES - 1 : OLD_DIFFICULTY_VALUES;
	if (archive.IsLoading()) ConvertOldDifficulty(_settings_game, values);
}

/** The layout of towns had one value more, and the last one must not be cut off. */
static void SaveLoadOldTownLayout(Archive &archive, SettingDesc row)
{
	row.maximum++;
	SlSetting(archive, row);
}

static void PATS(Archive &archive)
{
	const bool is_old = archive.Version().IsOlderThan(113);
	for (const SettingDesc &row : _settings) {
		const bool is_old_layout = is_old && std::string_view(row.key) == "economy.town_layout";
		is_old_layout ? SaveLoadOldTownLayout(archive, row) : SlSetting(archive, row);
	}
}

static constexpr ChunkHandler HANDLERS[] = {
	{"OPTS", CH_RIFF, OPTS, OLD_GAMES},
	{"PATS", CH_RIFF, PATS},
};
const ChunkTable _setting_chunk_handlers = HANDLERS;
