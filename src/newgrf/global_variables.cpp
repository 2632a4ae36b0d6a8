/** What add-ons can know of the game as a whole. */
#include "newgrf/global_variables.h"

#include <algorithm>

#include "base/date_func.h"
#include "base/math_func.h"
#include "base/version.h"
#include "command/outside.h"
#include "map/snow_line.h"
#include "newgrf/grf_file.h"
#include "rail/rail.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"

// Answers each numbered variable with 32 bits worked out from the game's state at the moment of
// asking; two helpers pack the date and the rail costs. A number without a case gives an empty
// optional, which is not the same as a variable whose value is 0.
static uint32_t GetPackedDate()
{
	const YearMonthDay ymd = ConvertDateToYMD(_date);
	const uint32_t day_of_year = static_cast<uint32_t>(_date - ConvertYMDToDate(ymd.year, 0, 1));
	// Months count from 0. The fifth of March in a leap year is month 2, day 4 and day of the year
	// 64, which gives 0x00408402.
	return ymd.month | (ymd.day - 1) << 8 | static_cast<uint32_t>(IsLeapYear(ymd.year)) << 15 | day_of_year << 16;
}

static uint32_t GetRailCosts()
{
	const RailType second = _settings_game.vehicle.disable_elrails ? RAILTYPE_MONORAIL : RAILTYPE_ELECTRIC;
	const auto cost = [](RailType type) { return GetRailTypeInfo(type)->cost_multiplier; };
	// Masks keep the first two costs out of their neighbours' bits; costs of 8, 12 and 24 give
	// 0x180C08.
	return (cost(RAILTYPE_RAIL) & 0xFF) | (cost(second) & 0xFF) << 8 | cost(RAILTYPE_MAGLEV) << 16;
}

std::optional<uint32_t> GetGlobalVariable(uint8_t variable, const GRFFile *file)
{
	constexpr uint8_t WIDE_TRAINS = 1 << GMB_TRAIN_WIDTH_32_PIXELS;
	constexpr uint32_t KZOPATCH_VERSION = 0x02610566;
	constexpr uint32_t TICK_FRACTION = 885; ///< of a day's 65536 parts

	const bool arctic = GetClimate() == CLIMATE_ARCTIC;
	switch (variable) {
		// Days before the base year would be negative and turn huge as unsigned, so they count as
		// 0.
		case 0x00: return static_cast<uint32_t>(std::max<Date>(_date - ConvertYMDToDate(ORIGINAL_BASE_YEAR, 0, 1), 0));
		case 0x01: return static_cast<uint32_t>(Clamp<Year>(_cur_year - ORIGINAL_BASE_YEAR, 0, 170));
		case 0x02: return GetPackedDate();
		case 0x03: return GetClimate();
		case 0x06: return _settings_game.vehicle.road_side << 4;
		// Fractions up to 74 stay below 65536, as 74 * 885 is 65490.
		case 0x09: return _date_fract * TICK_FRACTION;
		case 0x0A: return _tick_counter;
		case 0x0B: return KZOPATCH_VERSION;
		case 0x0D: return file != nullptr && file->windows_palette ? 1 : 0;
		case 0x0E: return file != nullptr ? static_cast<uint32_t>(file->train_info_y_offset) : 0;
		case 0x0F: return GetRailCosts();
		case 0x11: return 0;
		case 0x12: return _game_mode;
		case 0x1A: return 0xFFFFFFFF;
		case 0x1B: return _networking ? 0 : _display_opt & 0x3F; // all players must get the same answer
		case 0x1D: return 1;
		// The width bit is added for the asking file alone; the shared flags stay as they are.
		case 0x1E: return _misc_grf_features | (file != nullptr && file->train_info_width == 32 ? WIDE_TRAINS : 0);
		case 0x20: return arctic ? GetSnowLine() : 0xFF;
		case 0x21: return _quarvex_newgrf_version;
		case 0x22: return _settings_game.difficulty.diff_level;
		case 0x23: return static_cast<uint32_t>(_date);
		case 0x24: return static_cast<uint32_t>(_cur_year);
		default: return {};
	}
}
