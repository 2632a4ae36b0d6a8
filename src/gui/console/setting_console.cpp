/**
 * Settings on the console.
 */
#include "gui/console/setting_console.h"

#include <optional>

#include "base/math_func.h"
#include "base/string_func.h"
#include "command/outside.h"
#include "command/setting_cmd.h"
#include "gui/console/console_func.h"
#include "settings/config_file.h"
#include "settings/find_setting.h"
#include "settings/setting_value.h"

namespace {

/** A setting with the number of its row; an unknown name is told to the player. */
const SettingDesc *FindOrTell(const std::string &name, int *index)
{
	// Callers that only read pass null for the index, as IConsoleGetSetting does; those that write
	// need the row's number.
	const SettingDesc *row = GetSettingFromName(name, index);
	if (row == nullptr) IConsolePrint(CC_WARNING, "'" + name + "' is an unknown setting.");
	return row;
}

/** Changes a setting to a number; false when somebody else decides about it. */
bool SetNumber(const SettingDesc &row, int index, int32_t value, bool new_game)
{
	// Company settings go their own way: new_game has no effect on them, and the answer is true.
	if (!IsCompanySetting(row)) return SetSettingValue(index, value, new_game);
	SetCompanySetting(index, value);
	return true;
}

std::string ShowRange(const SettingDesc &row)
{
	// Zero is shown apart because it can lie below the minimum: with a minimum of 5 and a maximum
	// of 50 the text is " (min: (0) 5, max: 50)".
	const char *off = (row.flags & SF_ZERO_DISABLES) != 0 ? "(0) " : "";
	return str_fmt(" (min: %s%d, max: %u)", off, row.minimum, row.maximum);
}

std::optional<int64_t> ParseArgument(const std::string &arg)
{
	if (arg == "on" || arg == "true") return 1;
	if (arg == "off" || arg == "false") return 0;
	return ParseNumber(arg);
}

/** What comes nearest to a wanted value among those that a setting can have. */
int64_t GetNearest(const SettingDesc &row, int64_t wanted)
{
	// Zero must be tested before clamping. With a minimum of 5, a wanted 0 stays 0 and switches
	// the setting off, while 2 becomes 5.
	if (wanted == 0 && (row.flags & SF_ZERO_DISABLES) != 0) return 0;
	return Clamp<int64_t>(wanted, row.minimum, row.maximum);
}

const char *WhyUnchanged()
{
	// The server is asked about first, so it does not get the answer that is meant for clients.
	if (_network_server) return "This command/variable is not available during network games.";
	if (_networking) return "This command/variable is only available to a network server.";
	return "This can't be changed in a running game. 'setting_newgame' changes it for the next one.";
}

} // namespace

bool GetArgumentInteger(uint32_t *value, const std::string &arg)
{
	const std::optional<int64_t> number = ParseArgument(arg);
	// The limits span both signed and unsigned 32-bit numbers, so -1 is kept and arrives as
	// 4294967295. When the text is no number, *value stays untouched.
	if (number) *value = static_cast<uint32_t>(Clamp<int64_t>(*number, INT32_MIN, UINT32_MAX));
	return number.has_value();
}

void IConsoleGetSetting(const std::string &name, bool new_game)
{
	const SettingDesc *row = FindOrTell(name, nullptr);
	if (row == nullptr) return;

	std::string line =
		"Current value for '" + name + "' is: '" + ShowSetting(*row, GetVisibleValue(*row, new_game)) + "'";
	// A range makes sense only for numbers, so text settings are printed without one.
	if (row->kind != SK_STRING) line += ShowRange(*row);
	IConsolePrint(CC_WARNING, line);
}

void IConsoleSetSetting(const std::string &name, const std::string &value, bool new_game)
{
	int index = 0;
	const SettingDesc *row = FindOrTell(name, &index);
	if (row == nullptr) return;
	if (row->kind == SK_STRING) {
		SetSettingValue(index, value, new_game);
		if (_network_server) KeepConfig();
		return;
	}

	const std::optional<int64_t> number = ParseArgument(value);
	if (!number) {
		IConsolePrint(CC_ERROR, "'" + value + "' is not an integer.");
		return;
	}
	// For an unsigned setting -1 becomes 4294967295 and is then clamped to the maximum. Without
	// this step it would end at the minimum.
	const bool counts_back = row->type == VarType::U32 && *number < 0; // -1 is the highest
	const int64_t wanted = counts_back ? static_cast<uint32_t>(*number) : *number;
	const int64_t nearest = GetNearest(*row, wanted);
	// The cast keeps the bits, so an unsigned value above INT32_MAX travels as a negative number.
	if (!SetNumber(*row, index, static_cast<int32_t>(nearest), new_game)) {
		return IConsoleError(WhyUnchanged());
	}
	if (_network_server) KeepConfig();
	// An adjusted value is mentioned only after the change has succeeded; a refusal has returned
	// above.
	if (nearest != wanted) {
		IConsolePrint(CC_WARNING, "'" + value + "' is out of range, and the nearest value was taken" + ShowRange(*row));
	}
}

void IConsoleSetSetting(const std::string &name, int32_t value)
{
	int index = 0;
	// An unknown name changes nothing and prints nothing here, unlike in the overload for typed
	// text.
	if (const SettingDesc *row = GetSettingFromName(name, &index)) SetNumber(*row, index, value, false);
}

void IConsoleListSettings(const std::string &filter)
{
	IConsolePrint(CC_WARNING, "All settings with their current value:");
	for (const SettingDesc &row : _settings) {
		const std::string_view key = row.key; // empty where savegames have a gap
		// An empty filter is found in every key, even in an empty one, so gaps need a test of
		// their own.
		if (!row.IsCurrent() || key.empty() || key.find(filter) == std::string_view::npos) continue;
		IConsolePrint(CC_DEFAULT, std::string(key) + " = " + ShowSetting(row, GetVisibleValue(row, false)));
	}
	IConsolePrint(CC_WARNING, "Use 'setting' command to change a value");
}
