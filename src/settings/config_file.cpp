/**
 * Reading and writing the configuration file.
 */
#include "settings/config_file.h"

#include <algorithm>
#include <cstring>
#include <iterator>
#include <set>

#include "base/log.h"
#include "base/string_func.h"
#include "base/version.h"
#include "settings/client_settings.h"
#include "settings/currency.h"
#include "settings/difficulty.h"
#include "settings/game_settings.h"
#include "settings/groups.h"
#include "settings/misc_settings.h"
#include "settings/setting_value.h"

bool _keeps_config = false;

namespace {

/** As the file was last read or written here. What differs in it now, its owner has changed. */
IniFile _known_file;

struct TableOfFile {
	SettingTable table;
	const char *group;
	void *object;
};

/* The groups of a new file stand in the order in which these tables name them. */
const TableOfFile TABLES[] = {
	{_misc_settings, "misc", nullptr},
	{_music_settings, "music", &msf},
	{_settings, "patches", &_settings_newgame},
	{_currency_settings, "currency", &_currency_specs[CUSTOM_CURRENCY_ID]},
	{_company_settings, "company", &_settings_client.company},
};

struct ListOfFile {
	const char *group;
	std::vector<std::string> &list;
};

const ListOfFile LISTS[] = {
	{"server_bind_addresses", _network_bind_list},
	{"servers", _network_host_list},
	{"bans", _network_ban_list},
};

/** Groups of older files, whose settings have moved. */
constexpr std::string_view OLD_GROUPS[] = {"patches", "zodi", "gameopt"};

/** A key such as "difficulty.max_loan" divided at its first dot; without one the group is empty. */
std::pair<std::string_view, std::string_view> SplitKey(std::string_view key)
{
	const size_t dot = key.find('.');
	if (dot == std::string_view::npos) return {"", key};
	return {key.substr(0, dot), key.substr(dot + 1)};
}

/** Where a setting stands in a file, also one of an older version. */
const IniItem *FindItem(IniFile &ini, std::string_view key, const char *table_group)
{
	const auto find = [&ini](std::string_view group_name, std::string_view name) -> const IniItem * {
		for (IniGroup &group : ini.groups) {
			if (group.name == group_name) return group.GetItem(name);
		}
		return nullptr;
	};

	const auto [group, name] = SplitKey(key);
	if (group.empty()) return find(table_group, name);
	if (const IniItem *item = find(group, name)) return item;
	if (const IniItem *item = find(table_group, name)) return item;
	const auto [old_group, old_name] = SplitKey(name);
	return old_group.empty() ? nullptr : find(old_group, old_name);
}

void LoadSetting(const SettingDesc &row, void *variable, const IniItem *item)
{
	std::optional<std::string> text;
	if (item != nullptr) {
		text = item->value;
	} else if (row.default_text != nullptr) {
		text = row.default_text;
	}

	switch (row.kind) {
		case SK_INT_LIST:
			if (item == nullptr && !text.has_value()) {
				std::memset(variable, 0, row.length * VarTypeSize(row.type));
			} else if (!load_intlist(text.value_or(""), variable, row.length, row.type)) {
				ShowInfoF("ini: error in array '%s'", row.key);
			}
			break;

		case SK_STRING:
			/* What the game found out by itself, such as its name in the network, outlives a file without it. */
			if (item == nullptr && !text.has_value() && row.length > 0) break;
			if (text.has_value()) text = str_validate(*text);
			WriteSettingText(variable, row, text);
			break;

		default: {
			const int32_t value = item != nullptr ? string_to_val(row, text.value_or(""))
												  : static_cast<int32_t>(ReadSetting(row.default_value, row));
			Write_ValidateSetting(variable, row, value);
			break;
		}
	}
}

/** Whether a text means the value that a setting has; such a text stays as the player wrote it. */
bool MeansSameValue(const SettingDesc &row, const void *variable, const std::string &text)
{
	if (!row.IsNumeric()) return false;
	const int32_t value = string_to_val(row, text);
	return (row.type == VarType::U32 ? static_cast<uint32_t>(value) : int64_t{value}) == ReadSetting(variable, row);
}

void SaveSetting(const SettingDesc &row, const void *variable, IniItem &item)
{
	if (item.value.has_value() && MeansSameValue(row, variable, *item.value)) return;

	std::optional<std::string> text = FormatSetting(variable, row);
	const bool unset = row.type == VarType::OPTIONAL_TEXT ? !ReadSettingText(variable, row).has_value() : text->empty();
	if (unset) text.reset();
	item.SetValue(std::move(text), row.quoted && !unset);
}

/** The item of a setting; a new one takes the player's comment along from where the setting stood in older files. */
IniItem &GetItemToSave(IniFile &ini, const SettingDesc &row, const char *table_group)
{
	const auto [group_name, name] = SplitKey(row.key);
	IniGroup &group = ini.GetGroup(group_name.empty() ? table_group : group_name);
	if (IniItem *item = group.GetItem(name)) return *item;

	const IniItem *old = FindItem(ini, row.key, table_group);
	IniItem &item = *group.GetItem(name, true);
	if (old != nullptr) item.comment = old->comment;
	return item;
}

/** What the player wrote above an old group stays, above what follows. */
void RemoveOldGroups(IniFile &ini)
{
	for (auto group = ini.groups.begin(); group != ini.groups.end();) {
		const auto next = std::next(group);
		if (std::ranges::find(OLD_GROUPS, group->name) != std::end(OLD_GROUPS)) {
			(next == ini.groups.end() ? ini.comment : next->comment).insert(0, group->comment);
			ini.groups.erase(group);
		}
		group = next;
	}
}

void LoadList(IniFile &ini, const ListOfFile &list)
{
	list.list.clear();
	for (const IniItem &item : ini.GetGroup(list.group).items) list.list.push_back(str_validate(item.name));
}

void SaveList(IniFile &ini, const ListOfFile &list)
{
	IniGroup &group = ini.GetGroup(list.group);
	IniGroup before = group;
	group.Clear();
	for (const std::string &text : list.list) {
		IniItem &item = *group.GetItem(text, true);
		if (const IniItem *old = before.GetItem(text)) item.comment = old->comment;
	}
}

/* Reads or writes all settings of a table; `group` holds those without a group of their own. */

void ini_load_settings(IniFile &ini, SettingTable table, const char *group, void *object)
{
	for (const SettingDesc &row : table) {
		if (!row.IsCurrent() || row.address == nullptr) continue;
		const IniItem *item = FindItem(ini, row.key, group);
		if (item != nullptr || (row.storage & NOT_IN_CONFIG) == 0) LoadSetting(row, row.address(object), item);
	}
}

void ini_save_settings(IniFile &ini, SettingTable table, const char *group, void *object)
{
	for (const SettingDesc &row : table) {
		if (!row.IsCurrent() || (row.storage & NOT_IN_CONFIG) != 0) continue;
		SaveSetting(row, row.address(object), GetItemToSave(ini, row, group));
	}
}

void ReadSettings(IniFile &ini)
{
	ResetCurrencies(false);
	for (const TableOfFile &t : TABLES) ini_load_settings(ini, t.table, t.group, t.object);
	for (const ListOfFile &list : LISTS) LoadList(ini, list);
	LoadGRFGroups(ini);
	LoadNewsDisplay(ini);
	LoadAIPlayers(ini);

	std::fill(std::begin(_old_diff_custom), std::end(_old_diff_custom), 0);
	ini_load_settings(ini, _gameopt_settings, "gameopt", &_settings_newgame);
	const bool has_old_values = std::any_of(
		std::begin(_old_diff_custom), std::end(_old_diff_custom), [](uint16_t value) { return value != 0; });
	if (has_old_values) ConvertOldDifficulty(_settings_newgame, OLD_DIFFICULTY_VALUES);

	DifficultySettings &difficulty = _settings_newgame.difficulty;
	if (difficulty.diff_level != DIFFICULTY_LEVEL_CUSTOM) SetDifficultyLevel(difficulty.diff_level, difficulty);
}

void WriteSettings(IniFile &ini)
{
	for (const TableOfFile &t : TABLES) ini_save_settings(ini, t.table, t.group, t.object);
	for (const ListOfFile &list : LISTS) SaveList(ini, list);
	SaveGRFGroups(ini);
	SaveNewsDisplay(ini);
	SaveAIPlayers(ini);
	RemoveOldGroups(ini);

	IniGroup &version = ini.GetGroup("version");
	version.GetItem("version_string", true)->SetValue(_quarvex_revision);
	version.GetItem("version_number", true)->SetValue(str_fmt("%08X", _quarvex_newgrf_version));
}

/* What the owner has changed in the file. */

/** Groups whose lines have an order: they change as a whole. */
constexpr std::string_view ORDERED_GROUPS[] = {"newgrf", "newgrf-static", "ai_players"};

bool SaysTheSame(const IniItem *a, const IniItem *b)
{
	return a == nullptr || b == nullptr ? a == b : a->name == b->name && a->value == b->value;
}

bool SaysTheSame(const IniGroup &a, const IniGroup &b)
{
	return std::ranges::equal(a.items, b.items, [](const IniItem &x, const IniItem &y) { return SaysTheSame(&x, &y); });
}

/**
 * Leaves lines with an order that nobody could use out of the known file: that they aren't here is no change, and the
 * add-on may be installed again. `read` is what the settings were read from.
 */
void ForgetUnusedLines(IniFile &read)
{
	IniFile used;
	SaveGRFGroups(used);
	SaveAIPlayers(used);
	for (const std::string_view name : ORDERED_GROUPS) {
		IniGroup &known = _known_file.GetGroup(name);
		if (SaysTheSame(known, read.GetGroup(name))) known.items = used.GetGroup(name).items;
	}
}

/** The known file with the settings as they are now; what still holds stays as it was written. */
IniFile GetSettingsHere()
{
	IniFile here = _known_file;
	WriteSettings(here);
	return here;
}

/** Who is right where a setting has changed both here and in the file. */
enum class Later { HERE, IN_FILE };

/** Puts into a group what the owner has changed in it since it was known. */
void TakeOverEdits(IniGroup &group, IniGroup &file, IniGroup &known, IniGroup &here, Later later)
{
	std::set<std::string> names;
	for (const IniGroup *each : {&file, &known}) {
		for (const IniItem &item : each->items) names.insert(item.name);
	}
	for (const std::string &name : names) {
		const IniItem *now = file.GetItem(name);
		const IniItem *before = known.GetItem(name);
		if (SaysTheSame(now, before)) continue;
		if (later == Later::HERE && !SaysTheSame(here.GetItem(name), before)) continue;
		if (now != nullptr) {
			*group.GetItem(name, true) = *now;
		} else {
			group.items.remove_if([&name](const IniItem &item) { return item.name == name; });
		}
	}
}

/** The file with what has changed here since it was known; `here` is from `GetSettingsHere`. */
IniFile MergeSettings(IniFile file, IniFile here, Later later)
{
	IniFile merged = file;
	WriteSettings(merged);
	if (file.groups.empty()) return merged; // it is gone, which changes nothing
	for (IniGroup &group : merged.groups) {
		IniGroup &now = file.GetGroup(group.name);
		IniGroup &known = _known_file.GetGroup(group.name);
		IniGroup &own = here.GetGroup(group.name);
		if (std::ranges::find(ORDERED_GROUPS, group.name) == std::end(ORDERED_GROUPS)) {
			TakeOverEdits(group, now, known, own, later);
		} else if (SaysTheSame(own, known)) {
			group.items = now.items;
		}
	}
	return merged;
}

/** The values in the file are hidden while a level has its own: with another level, all of them are news. */
void ForgetHiddenDifficulty(IniFile &file)
{
	constexpr std::string_view GROUP = "difficulty";
	IniGroup &known = _known_file.GetGroup(GROUP);
	if (!SaysTheSame(file.GetGroup(GROUP).GetItem("diff_level"), known.GetItem("diff_level"))) known.Clear();
}

} // namespace

std::optional<IniFile> IniLoadConfig()
{
	const bool has_own = _installed_config_file.empty() || FileExists(_config_file);
	IniFile ini;
	if (!ini.LoadFromDisk(has_own ? _config_file : _installed_config_file, NO_DIRECTORY)) return std::nullopt;
	return ini;
}

void LoadFromConfig()
{
	std::optional<IniFile> loaded = IniLoadConfig();
	if (!loaded.has_value()) ShowInfoF("Cannot read '%s'; all settings have their defaults", _config_file.c_str());
	_known_file = std::move(loaded).value_or(IniFile());
	ReadSettings(_known_file);
	ForgetUnusedLines(_known_file);
}

void ReloadConfig()
{
	std::optional<IniFile> file = IniLoadConfig();
	if (!file.has_value()) return ShowInfoF("Cannot read '%s'; all settings stay", _config_file.c_str());
	ForgetHiddenDifficulty(*file);
	IniFile merged = MergeSettings(*file, GetSettingsHere(), Later::IN_FILE);
	ReadSettings(merged);
	_known_file = *file;
	ForgetUnusedLines(merged);
}

void CheckConfig()
{
	OPFSettings &opf = _settings_newgame.pf.opf;
	if (opf.pf_maxlength == 512 && opf.pf_maxdepth == 16) opf = {};
}

bool SaveToConfig()
{
	const std::optional<IniFile> file = IniLoadConfig();
	if (!file.has_value()) {
		ShowInfoF("Cannot read '%s', so the settings are not saved over it", _config_file.c_str());
		return false;
	}
	IniFile here = GetSettingsHere();
	const IniFile merged = MergeSettings(*file, here, Later::HERE);
	const bool is_there = merged == *file && FileExists(_config_file); // flash memory bears only so many writes
	if (!is_there && !merged.SaveToDisk(_config_file)) return false;
	_known_file = std::move(here);
	return true;
}

void KeepConfig()
{
	if (_keeps_config) SaveToConfig();
}
