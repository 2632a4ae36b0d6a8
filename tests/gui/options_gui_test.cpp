/** The windows in which the player sets up the game. */
#include <gtest/gtest.h>

#include "command/command_func.h"
#include "company/company_base.h"
#include "files/fileio.h"
#include "files/ini.h"
#include "gui/console/console_func.h"
#include "gui/every_window.h"
#include "gui/options/settings_gui.h"
#include "settings/config_file.h"
#include "settings/currency.h"
#include "settings/settings_type.h"
#include "support/robot.h"
#include "support/temp_directory.h"

namespace {

constexpr int SETTINGS_LIST = 0;
constexpr int FIRST_ARROW = 5; ///< where it is clicked, from where a row begins
constexpr int SECOND_ARROW = 15;
constexpr int ROW_TEXT = 60;

/** A place in a row of the advanced settings, `level` pages deep. */
Point FindSetting(int row, int level, int x)
{
	const Window *w = FindWindowById(WCL_OPTIONS_DIALOG, 0);
	const auto *list = w->GetWidget<NWidgetBase>(SETTINGS_LIST);
	return {w->left + 5 + 15 * (level + 1) + x,
		w->top + static_cast<int>(list->pos_y + 5 + row * list->resize_y + list->resize_y / 2)};
}

/** Unfolds a page of the advanced settings, from the last one to the first. */
template <int PAGE>
void OpenSettingsPage()
{
	ShowGameSettings();
	Window *w = FindWindowById(WCL_OPTIONS_DIALOG, 0);
	const auto unfold = [w](int row, int level) {
		const Point at = FindSetting(row, level, ROW_TEXT);
		w->OnClick({at.x - w->left, at.y - w->top}, SETTINGS_LIST, 1);
	};
	unfold(PAGE, 0);
	for (int page = 4; page > 0; page--) unfold(PAGE + page, 1); // a click on a setting's text may ask for its value
	DeleteWindowById(WCL_QUERY_STRING, 0);
}

} // namespace

TRY_WINDOWS(Options, {"AdvancedSettings", ShowGameSettings, WCL_OPTIONS_DIALOG},
	{"SettingsInterface", OpenSettingsPage<0>, WCL_OPTIONS_DIALOG},
	{"SettingsConstruction", OpenSettingsPage<1>, WCL_OPTIONS_DIALOG},
	{"SettingsVehicles", OpenSettingsPage<2>, WCL_OPTIONS_DIALOG},
	{"SettingsStations", OpenSettingsPage<3>, WCL_OPTIONS_DIALOG},
	{"SettingsEconomy", OpenSettingsPage<4>, WCL_OPTIONS_DIALOG},
	{"SettingsCompetitors", OpenSettingsPage<5>, WCL_OPTIONS_DIALOG});

/** What belongs to the game changes for it alone. */
TEST(AdvancedSettings, ChangeAtOnceAndOnlyThePlayersOwnStay)
{
	const TempDirectory folder;
	Robot::Play([&folder](Robot &robot) {
		_config_file = folder.path + "quarvex.cfg";
		const bool show_finances = _settings_client.gui.show_finances;
		const bool autoslope = _settings_game.construction.autoslope;
		ShowGameSettings();
		robot.Wait();
		robot.Click(FindSetting(1, 0, ROW_TEXT));     // construction: signals, slopes, autoslope
		robot.Click(FindSetting(4, 1, FIRST_ARROW));  // construction.autoslope
		robot.Click(FindSetting(0, 0, ROW_TEXT));     // interface: display, interaction, then the finances
		robot.Click(FindSetting(3, 1, SECOND_ARROW)); // gui.show_finances
		EXPECT_EQ(_settings_client.gui.show_finances, !show_finances);
		EXPECT_EQ(_settings_game.construction.autoslope, !autoslope);

		IConsoleCmdExec("saveconfig");
		std::optional<IniFile> config = IniLoadConfig();
		ASSERT_TRUE(config.has_value());
		const auto is_on = [&config](const char *group, const char *name) {
			return config->GetGroup(group).GetItem(name, true)->value == "true";
		};
		EXPECT_EQ(is_on("gui", "show_finances"), !show_finances);
		EXPECT_EQ(is_on("construction", "autoslope"), autoslope);
	});
}

TEST(AdvancedSettings, TakeTypedMoneyInThePlayersCurrency)
{
	Robot::Play([](Robot &robot) {
		constexpr int DEFAULT = 2; // buttons of the question
		constexpr int OK = 4;
		_currency_specs[CUSTOM_CURRENCY_ID].rate = 50'000;
		_settings_game.locale.currency = CUSTOM_CURRENCY_ID;
		const uint32_t &money = Company::Get(_local_company)->settings.engine_renew_money;

		ShowGameSettings();
		robot.Wait();
		robot.Click(FindSetting(2, 0, ROW_TEXT)); // vehicles: routing, autorenewal
		robot.Click(FindSetting(4, 1, ROW_TEXT));
		robot.Click(FindSetting(7, 2, ROW_TEXT)); // company.engine_renew_money
		robot.Key(WKC_BACKSPACE);                 // of 5,000,000,000
		robot.Click(WCL_QUERY_STRING, 0, OK);
		robot.Wait();
		EXPECT_EQ(money, 10'000);
		robot.Click(FindSetting(7, 2, FIRST_ARROW));
		robot.Wait();
		EXPECT_EQ(money, 0) << "there is a step below the least value";
		robot.Click(FindSetting(7, 2, ROW_TEXT));
		robot.Click(WCL_QUERY_STRING, 0, DEFAULT);
		robot.Wait();
		EXPECT_EQ(money, 100'000);
	});
}
