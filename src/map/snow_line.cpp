/**
 * Where the snow begins: at the height that the world was made with, or where an add-on's calendar says.
 */
#include "map/snow_line.h"

#include <algorithm>
#include <cstring>
#include <optional>

#include "base/date_func.h"
#include "grid/tile_type.h"
#include "map/land.h"
#include "settings/game_settings.h"

namespace {

struct SnowLineTable {
	// One block without gaps, which lets SetSnowLine copy and scan it as a single run of bytes.
	uint8_t heights[SNOW_LINE_MONTHS][SNOW_LINE_DAYS];
	uint8_t highest_value;
	uint8_t lowest_value;
};

// While this is empty, the getters below fall back to the setting in the game's options.
std::optional<SnowLineTable> _snow_line;

} // namespace

void InitializeClearLand()
{
	// Turns levels into world units: a height of 7 becomes 7 * TILE_HEIGHT.
	_settings_game.game_creation.snow_line = _settings_game.game_creation.snow_line_height * TILE_HEIGHT;
}

bool IsSnowLineSet() { return _snow_line.has_value(); }

void SetSnowLine(const uint8_t table[SNOW_LINE_MONTHS][SNOW_LINE_DAYS])
{
	// Replaces a table that was set before.
	SnowLineTable &line = _snow_line.emplace();
	std::memcpy(line.heights, table, sizeof(line.heights));
	const uint8_t *const first = line.heights[0];
	// All 12 * 32 = 384 entries are scanned, so the two extremes bound whatever GetSnowLine can
	// read.
	const auto [lowest, highest] = std::minmax_element(first, first + sizeof(line.heights));
	line.lowest_value = *lowest;
	line.highest_value = *highest;
}

void ClearSnowLine() { _snow_line.reset(); }

uint8_t GetSnowLine()
{
	if (!_snow_line) return _settings_game.game_creation.snow_line;
	const YearMonthDay today = ConvertDateToYMD(_date);
	// Months count from 0 and days from 1: 1 March reads heights[2][1].
	return _snow_line->heights[today.month][today.day];
}

uint8_t HighestSnowLine() { return _snow_line ? _snow_line->highest_value : _settings_game.game_creation.snow_line; }

uint8_t LowestSnowLine() { return _snow_line ? _snow_line->lowest_value : _settings_game.game_creation.snow_line; }
