/**
 * Difficulty levels.
 */
#include "settings/difficulty.h"

#include "settings/game_settings.h"
#include "settings/setting_desc.h"
#include "settings/setting_value.h"

namespace {

/* clang-format off */
constexpr DifficultySettings _default_game_diff[] = {
	/*  rivals                  loan        running costs    subsidies         terrain  economy  disasters  level
	    |  towns                |           |  rivals' speed |  construction   |  seas  |  trains turn      |
	    |  |  industries        |  interest |  |  breakdowns |  |              |  |     |  |     |  councils|  */
	{   2, 2, 4,           300000, 2,       0, 2, 1,         2, 0,             1, 0,    0, 0,    0, 0,      0},
	{   4, 2, 3,           150000, 3,       1, 3, 2,         1, 1,             2, 1,    1, 1,    1, 1,      1},
	{   7, 3, 3,           100000, 4,       1, 3, 2,         0, 2,             3, 2,    1, 1,    1, 2,      2},
};
/* clang-format on */

} // namespace

void SetDifficultyLevel(int level, DifficultySettings &settings)
{
	if (level >= DIFFICULTY_LEVEL_CUSTOM || level < 0) {
		settings.diff_level = DIFFICULTY_LEVEL_CUSTOM;
	} else {
		settings = _default_game_diff[level];
	}
}

void ConvertOldDifficulty(GameSettings &settings, int values)
{
	constexpr int MAX_LOAN = 4; // was counted in thousands
	for (int i = 0; i < values; i++) {
		const SettingDesc &row = _settings[i];
		if (!row.IsCurrent()) continue;
		Write_ValidateSetting(row.address(&settings), row, _old_diff_custom[i] * (i == MAX_LOAN ? 1000 : 1));
	}
}
