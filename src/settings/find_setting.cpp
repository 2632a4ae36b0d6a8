/**
 * Settings by the names that players and scripts use.
 */
#include "settings/find_setting.h"

#include <algorithm>
#include <functional>

#include "settings/setting_value.h"

namespace {

// The first current row that matches wins, so table order decides between several. The result
// points into the table itself, from which GetSettingFromName() works out the row's number.
const SettingDesc *Find(SettingTable table, const std::function<bool(std::string_view)> &matches)
{
	const auto row =
		std::find_if(table.begin(), table.end(), [&](const SettingDesc &r) { return r.IsCurrent() && matches(r.key); });
	return row == table.end() ? nullptr : &*row;
}

} // namespace

bool IsPassword(const SettingDesc &row)
{
	const std::string_view key = row.key;
	// Whole keys are compared, so a new or renamed password setting must be entered here, or
	// ShowSetting() prints its text.
	return key == "network.server_password" || key == "network.rcon_password" || key == "network.default_company_pass";
}

bool IsCompanySetting(const SettingDesc &row) { return (row.flags & SF_PER_COMPANY) != 0; }

const SettingDesc *GetSettingFromName(std::string_view name, int *index)
{
	const SettingDesc *row =
		name.empty() ? nullptr : Find(_settings, [=](std::string_view key) { return key == name; });
	if (row == nullptr) {
		// Only the part up to the first dot is dropped: "max_loan" finds "difficulty.max_loan",
		// but a key with two dots still needs all that follows the first.
		row = Find(_settings, [=](std::string_view key) {
			const size_t dot = key.find('.');
			return dot != std::string_view::npos && key.substr(dot + 1) == name;
		});
	}
	if (row == nullptr) {
		// Keys in the company table are compared without this prefix, so "company.engine_renew"
		// and "engine_renew" find the same row.
		if (name.starts_with("company.")) name.remove_prefix(std::string_view("company.").size());
		row = Find(_company_settings, [=](std::string_view key) { return key == name; });
	}

	// The number counts within the row's own table. For an unknown name *index keeps its old
	// value.
	if (row != nullptr && index != nullptr) {
		*index = static_cast<int>(row - (IsCompanySetting(*row) ? _company_settings : _settings).data());
	}
	return row;
}

int GetCompanySettingIndex(std::string_view name)
{
	int index = 0;
	GetSettingFromName(name, &index);
	return index;
}

std::string ShowSetting(const SettingDesc &row, const void *variable)
{
	if (row.type == VarType::NONE) return "0";
	// This must precede the string case, which would return the text. The stars are eight whatever
	// the length, and an empty password shows as empty.
	if (IsPassword(row)) return ReadSettingText(variable, row)->empty() ? "" : "********";
	if (row.kind == SK_STRING) return std::string(ReadSettingText(variable, row).value_or("(null)"));
	const int64_t value = ReadSetting(variable, row);
	if (row.kind == SK_BOOL) return value != 0 ? "on" : "off";
	return std::to_string(value);
}
