/**
 * The settings tables: what savegames and commands rely on, and how values pass through text.
 */
#include <gtest/gtest.h>

#include <map>
#include <stdexcept>

#include "settings/find_setting.h"
#include "settings/misc_settings.h"
#include "settings/setting_desc.h"
#include "settings/setting_value.h"

namespace {

// Returns the table's own row, not a copy. An unknown key throws, so a misspelt name in a test
// ends it with that name as the message.
const SettingDesc &Row(SettingTable table, std::string_view key)
{
	for (const SettingDesc &row : table) {
		if (row.key == key) return row;
	}
	throw std::runtime_error(std::string(key));
}

int SavedBytes(SettingTable table, int version)
{
	int bytes = 0;
	for (const SettingDesc &row : table) {
		if (!row.IsInVersion(version) || !row.IsSaved()) continue;
		// The length of a row without a type is already in bytes; elsewhere it counts values, so
		// two values of two bytes add 4.
		bytes += row.type == VarType::NONE ? row.length : row.length * VarTypeSize(row.type);
	}
	return bytes;
}

} // namespace

TEST(SettingsTable, KeepsItsNumbersAndItsSavegameLayout)
{
	// The highest number looked up below is 271, so with fewer than 272 rows the test must stop
	// here.
	ASSERT_GE(_settings.size(), 272u);
	const std::map<int, std::string> numbers = {{0, "difficulty.max_no_competitors"},
		{23, "construction.build_on_slopes"}, {87, "game_creation.starting_year"}, {113, "pf.opf.pf_maxlength"},
		{169, "game_creation.generation_seed"}, {184, "gui.autosave"}, {271, "network.no_http_content_downloads"}};
	for (const auto &[number, key] : numbers) EXPECT_EQ(_settings[number].key, key) << "new settings come at the end";

	EXPECT_EQ(SavedBytes(_settings, SAVEGAME_VERSION), 329)
		<< "games keep other settings: that takes a new SAVEGAME_VERSION, and then the new size here";
	// The layouts of old versions are settled for good. A change here means that a row is read
	// from, or missing in, savegames that were written without that change.
	EXPECT_EQ(SavedBytes(_settings, 30), 194);
	EXPECT_EQ(SavedBytes(_gameopt_settings, 3), 42);
}

TEST(SettingsTable, AllowsAllDefaults)
{
	for (const SettingTable table :
		{_settings, _misc_settings, _music_settings, _currency_settings, _company_settings}) {
		for (const SettingDesc &row : table) {
			if (!row.IsNumeric()) continue;
			const int64_t value = ReadSetting(row.default_value, row);
			alignas(8) char variable[8] = {};
			// Validation cuts a value to the row's own limits, so a default outside them comes
			// back different and fails the comparison.
			Write_ValidateSetting(variable, row, static_cast<int32_t>(value));
			EXPECT_EQ(ReadSetting(variable, row), value) << row.key;
		}
	}
}

TEST(SettingsTable, ReadsValuesFromText)
{
	// `value` is what the variable holds after validation, `written` the text made from it. The
	// two texts may differ: "desert" is accepted as 2 but written as "tropic". In display_opt a
	// bare number names a bit, so SHOW_SIGNS (bit 2), 4 and WAYPOINTS (bit 6) give 0x04 + 0x10 +
	// 0x40 = 0x54. An unknown name or bit 32 makes the whole value 0.
	const struct {
		SettingTable table;
		const char *key;
		const char *text;
		int64_t value;
		const char *written;
	} cases[] = {
		{_settings, "vehicle.max_trains", "0x10", 16, "16"},
		{_settings, "vehicle.max_trains", "40 trains", 40, "40"},
		{_settings, "vehicle.max_trains", "99999999999999999999999", 5000, "5000"},
		{_settings, "difficulty.max_loan", "1", 100'000, "100000"},
		{_settings, "game_creation.generation_seed", "4294967295", 4'294'967'295, "4294967295"},
		{_settings, "pf.zodi.rail_look_ahead_signal_p1", "-7", -7, "-7"},
		{_settings, "construction.autoslope", "on", 1, "true"},
		{_settings, "construction.autoslope", "yes", 0, "false"},
		{_settings, "vehicle.road_side", "right", 1, "right"},
		{_settings, "game_creation.landscape", "desert", 2, "tropic"},
		{_settings, "game_creation.landscape", "7", 3, "toyland"},
		{_settings, "game_creation.town_name", "200", 200, "200"},
		{_misc_settings, "display_opt", "SHOW_SIGNS WAYPOINTS|4", 0x54, "SHOW_SIGNS|4|WAYPOINTS"},
		{_misc_settings, "display_opt", "SHOW_SIGNS|TREES", 0, ""},
		{_misc_settings, "display_opt", "SHOW_SIGNS|32", 0, ""},
		{_company_settings, "vehicle.servint_trains", "0", 0, "0"},
		{_company_settings, "vehicle.servint_trains", "3", 5, "5"},
		{_company_settings, "engine_renew_months", "-20", -12, "-12"},
	};
	for (const auto &c : cases) {
		const SettingDesc &row = Row(c.table, c.key);
		alignas(8) char variable[8] = {};
		// Parsing and limits work one after the other: "3" is read as 3 and then raised to 5, the
		// smallest interval, while 0 is let through as it is.
		Write_ValidateSetting(variable, row, string_to_val(row, c.text));
		EXPECT_EQ(ReadSetting(variable, row), c.value) << c.key << " = " << c.text;
		EXPECT_EQ(FormatSetting(variable, row), c.written) << c.key << " = " << c.text;
	}
}

TEST(SettingsTable, ReadsListsWholeOrNotAtAll)
{
	const SettingDesc &row = Row(_misc_settings, "resolution");
	// Too few numbers, too many, a wrong separator, an empty place and no number at all.
	for (const char *text : {"320", "320,240,3", "320;240", "320,,240", "x"}) {
		EXPECT_FALSE(load_intlist(text, row.address(nullptr), row.length, row.type)) << text;
	}
	// The list must be checked before anything is stored, or the 320 at the start of most of these
	// texts would already have replaced the 640.
	EXPECT_EQ(_cur_resolution, (Dimension{640, 480}));
	// Spaces and hexadecimal numbers are fine: 0xF0 is 240.
	EXPECT_TRUE(load_intlist("320, 0xF0", row.address(nullptr), row.length, row.type));
	EXPECT_EQ(FormatSetting(row.address(nullptr), row), "320,240");
}

TEST(SettingsTable, FindsSettingsByShortAndLongNames)
{
	// A name may lack its group, or the first part of it, and "company." may stand before a
	// company setting.
	const std::pair<const char *, const char *> cases[] = {{"difficulty.max_loan", "difficulty.max_loan"},
		{"max_loan", "difficulty.max_loan"}, {"zodi.max_search_nodes", "pf.zodi.max_search_nodes"},
		{"company.engine_renew", "engine_renew"}, {"vehicle.servint_trains", "vehicle.servint_trains"}};
	for (const auto &[name, key] : cases) {
		int index = -1;
		const SettingDesc *row = GetSettingFromName(name, &index);
		ASSERT_NE(row, nullptr) << name;
		EXPECT_STREQ(row->key, key);
		// The index counts within the table that the row belongs to. Comparing addresses shows
		// that index and row mean the same entry.
		EXPECT_EQ(row, &(IsCompanySetting(*row) ? _company_settings : _settings)[index]);
	}
	// The end of a name is not enough: "money" doesn't find engine_renew_money.
	for (const char *name : {"", "new_pathfinding_all", "money"}) EXPECT_EQ(GetSettingFromName(name), nullptr) << name;
	EXPECT_EQ(GetCompanySettingIndex("company.engine_renew_money"), 2);
}

TEST(SettingsTable, NeverShowsPasswords)
{
	const SettingDesc &row = Row(_settings, "network.rcon_password");
	std::string password = "secret";
	// Eight stars for a password of six letters, so its length isn't shown either.
	EXPECT_EQ(ShowSetting(row, &password), "********");
}
