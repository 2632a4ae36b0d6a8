/** The windows in which the player sets up the game. */
#include <gtest/gtest.h>

#include "catalogue/texts/common.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "company/company_base.h"
#include "files/fileio.h"
#include "files/ini.h"
#include "gfx/gfx_func.h"
#include "gui/console/console_func.h"
#include "gui/every_window.h"
#include "gui/options/settings_gui.h"
#include "gui/options/settings_tree.h"
#include "gui/worldgen/genworld_gui.h"
#include "gui/worldgen/genworld_widgets.h"
#include "settings/client_settings.h"
#include "settings/config_file.h"
#include "settings/currency.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "settings/setting_value.h"
#include "settings/switch_mode.h"
#include "support/robot.h"
#include "support/temp_directory.h"
#include "text/strings_func.h"
#include "worldgen/genworld.h"

namespace {

// Tries the windows with the game's settings, and checks that a choice ends up in the right place:
// the running game, the next game or the configuration file. The advanced settings are one folding
// list without a widget for each row, so FindSetting works out where to click from the row, the
// depth and the part of the row. Row numbers depend on which pages are unfolded at that moment,
// and this fixes the order of the clicks. The other windows are used through their widget numbers.
constexpr int SETTINGS_LIST = 0;
constexpr int FIRST_ARROW = 5; ///< where it is clicked, from where a row begins
constexpr int SECOND_ARROW = 15;
constexpr int ROW_TEXT = 60;

/** A place in a row of the advanced settings, `level` pages deep. */
Point FindSetting(int row, int level, int x)
{
	const Window *w = FindWindowById(WCL_OPTIONS_DIALOG, 0);
	const auto *list = w->GetWidget<NWidgetBase>(SETTINGS_LIST);
	// Each level is indented by 15 pixels, and half a row is added to hit its middle. The first
	// arrow on level 1 lies at 5 + 15 * 2 + 5 = 40 pixels from the window's left edge.
	return {w->left + 5 + 15 * (level + 1) + x,
		w->top + static_cast<int>(list->pos_y + 1 + row * list->resize_y + list->resize_y / 2)};
}

/** Unfolds a page of the advanced settings, from the last one to the first. */
template <int PAGE>
void OpenSettingsPage()
{
	ShowGameSettings();
	Window *w = FindWindowById(WCL_OPTIONS_DIALOG, 0);
	const auto unfold = [w](int row, int level) {
		const Point at = FindSetting(row, level, ROW_TEXT);
		// HandleClick counts from the window's corner, while FindSetting gives a place on the
		// screen.
		w->HandleClick({at.x - w->left, at.y - w->top}, SETTINGS_LIST, 1);
	};
	unfold(PAGE, 0);
	// Unfolding a page pushes down the rows below it, but not those above. For page 2 the rows 6,
	// 5, 4 and 3 are clicked in this order, and each is still where it was.
	for (int page = 4; page > 0; page--) unfold(PAGE + page, 1); // a click on a setting's text may ask for its value
	// Closes the question that such a click may have left open.
	DeleteWindowById(WCL_QUERY_STRING, 0);
}

void OpenCustomCurrency()
{
	constexpr int CURRENCY = 1;
	ShowGameOptions();
	// Choosing this entry is what opens the window for the custom currency.
	FindWindowById(WCL_OPTIONS_DIALOG, 0)->OnDropdownSelect(CURRENCY, CUSTOM_CURRENCY_ID);
}

/* Widgets of the difficulty. */
constexpr int HARD = 2;
constexpr int ACCEPT = 5;
/** The right arrow of a setting. */
constexpr int More(int row) { return 8 + 3 * row; }

void ExpectDifficulty(const DifficultySettings &difficulty, const std::vector<int64_t> &expected)
{
	// The rows find their values from the start of a whole GameSettings, so the difficulty is
	// copied into one.
	GameSettings settings;
	settings.difficulty = difficulty;
	std::vector<int64_t> values;
	// The expected values follow the order of the table, without those rows that are no longer
	// current.
	for (const SettingDesc &row : _settings.first(OLD_DIFFICULTY_VALUES)) {
		if (row.IsCurrent()) values.push_back(ReadSetting(row.address(&settings), row));
	}
	EXPECT_EQ(values, expected);
}

} // namespace

TRY_WINDOWS(Options, {"GameOptions", ShowGameOptions, WCL_OPTIONS_DIALOG},
	{"Difficulty", ShowGameDifficulty, WCL_OPTIONS_DIALOG}, {"CustomCurrency", OpenCustomCurrency, WCL_CUSTOM_CURRENCY},
	{"AdvancedSettings", ShowGameSettings, WCL_OPTIONS_DIALOG},
	{"SettingsInterface", OpenSettingsPage<0>, WCL_OPTIONS_DIALOG},
	{"SettingsConstruction", OpenSettingsPage<1>, WCL_OPTIONS_DIALOG},
	{"SettingsVehicles", OpenSettingsPage<2>, WCL_OPTIONS_DIALOG},
	{"SettingsStations", OpenSettingsPage<3>, WCL_OPTIONS_DIALOG},
	{"SettingsEconomy", OpenSettingsPage<4>, WCL_OPTIONS_DIALOG},
	{"SettingsCompetitors", OpenSettingsPage<5>, WCL_OPTIONS_DIALOG});

/** Whoever clicks an arrow sees what he has chosen. */
TEST(AdvancedSettings, HaveRoomForEachValue)
{
	Robot::Play([](Robot &robot) {
		ShowGameSettings();
		robot.Wait();
		const int list_width =
			FindWindowById(WCL_OPTIONS_DIALOG, 0)->GetWidget<NWidgetBase>(SETTINGS_LIST)->current_width;
		std::vector<SettingEntry> tree = MakeSettingsTree();
		// Only rows that can be seen are listed, so a pass reaches the pages that the pass before
		// has uncovered.
		for (int level = 0; level < 3; level++) { // unfolds one more each time
			for (const SettingsRow &row : ListSettingsRows(tree)) row.entry->folded = false;
		}
		for (const SettingsRow &row : ListSettingsRows(tree)) {
			// A page has no value of its own.
			if (row.entry->setting == nullptr) continue;
			const SettingDesc &setting = *row.entry->setting;
			const bool has_texts = (setting.flags & SF_VALUE_TEXTS) != 0;
			const int64_t most = setting.kind == SK_BOOL ? 1 : setting.maximum;
			// A setting with texts is measured with each of them, as any may be the widest. For a
			// plain number the loop starts at its maximum and runs once.
			for (int64_t value = has_texts ? setting.minimum : most; value <= most; value++) {
				// The texts of the values come right after the setting's own. With a minimum of 0,
				// the value 2 has the text at + 3.
				SetDParam(0, has_texts ? setting.text + 1 + value - setting.minimum : TXT_COMMON_NUMBER_GROUPED);
				SetDParam(1, value);
				const int text_width = GetStringBoundingBox(setting.text).width;
				// 29 pixels and the indentation are taken before the text begins, which makes 44
				// on level 0.
				EXPECT_LE(29 + 15 * (row.level + 1) + text_width, list_width) << GetString(setting.text);
			}
		}
	});
}

/** What belongs to the game changes for it alone. */
TEST(AdvancedSettings, ChangeAtOnceAndOnlyThePlayersOwnStay)
{
	const TempDirectory folder;
	Robot::Play([&folder](Robot &robot) {
		// From here on the configuration is written to the temporary folder.
		_config_file = folder.path + "quarvex.cfg";
		// The checks compare with the opposite of these, so they hold whatever the defaults are.
		const bool show_finances = _settings_client.gui.show_finances;
		const bool autoslope = _settings_game.construction.autoslope;
		ShowGameSettings();
		robot.Wait();
		// The lower page is unfolded first, while it is still in row 1. Autoslope is the third row
		// below it, in row 4. Afterwards the page in row 0 opens, and its third row is number 3.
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
		// The file keeps the old value, although the running game has the new one.
		EXPECT_EQ(is_on("construction", "autoslope"), autoslope);
	});
}

TEST(AdvancedSettings, TakeTypedMoneyInThePlayersCurrency)
{
	Robot::Play([](Robot &robot) {
		constexpr int DEFAULT = 2; // buttons of the question
		constexpr int OK = 4;
		// With this rate the default of 100,000 is shown as 5,000,000,000, which is more than 32
		// bits can hold.
		_currency_specs[CUSTOM_CURRENCY_ID].rate = 50'000;
		_settings_game.locale.currency = CUSTOM_CURRENCY_ID;
		// A reference, so it shows the company's value after each step. It is kept in the game's
		// own money, not in the player's currency.
		const uint32_t &money = Company::Get(_local_company)->settings.engine_renew_money;

		ShowGameSettings();
		robot.Wait();
		robot.Click(FindSetting(2, 0, ROW_TEXT)); // vehicles: routing, autorenewal
		robot.Click(FindSetting(4, 1, ROW_TEXT));
		// Autorenewal was in row 4 and is now unfolded, so its third setting is in row 7.
		robot.Click(FindSetting(7, 2, ROW_TEXT)); // company.engine_renew_money
		// Without its last digit the amount is 500,000,000, and divided by 50,000 this gives
		// 10,000.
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

// The choice is made before there is a game, so it goes to the settings for the next one, and the
// generated world has to take it over.
TEST(Difficulty, OfTheMenuIsThatOfTheNextGame)
{
	Robot::Play(
		[](Robot &robot) {
			_settings_newgame.game_creation.map_x = _settings_newgame.game_creation.map_y = 6;
			ShowGameDifficulty();
			robot.Wait();
			robot.Click(WCL_OPTIONS_DIALOG, 0, HARD);
			robot.Click(WCL_OPTIONS_DIALOG, 0, ACCEPT);
			EXPECT_EQ(FindWindowById(WCL_OPTIONS_DIALOG, 0), nullptr);

			ShowGenerateLandscape();
			robot.Wait();
			robot.Click(WCL_GENERATE_LANDSCAPE, GLWM_GENERATE, GLW_GENERATE);
			robot.Wait(5);
			// The world has to be finished before its settings mean anything.
			ASSERT_EQ(_game_mode, GM_NORMAL);
			ExpectDifficulty(_settings_game.difficulty, {7, 3, 3, 100'000, 4, 1, 3, 2, 0, 2, 3, 2, 1, 1, 1, 2});
			EXPECT_EQ(_settings_game.difficulty.diff_level, 2);
		},
		{});
}

TEST(Difficulty, ChangesInAGameWhereItMay)
{
	Robot::Play([](Robot &robot) {
		constexpr int MAX_LOAN = 4;
		constexpr int BREAKDOWNS = 9;
		DifficultySettings &difficulty = _settings_game.difficulty;
		// Starts at 0, so that one step up gives exactly 1.
		difficulty.vehicle_breakdowns = 0;
		ShowGameDifficulty();
		robot.Wait();
		const Window *w = FindWindowById(WCL_OPTIONS_DIALOG, 0);
		EXPECT_TRUE(w->IsWidgetDisabled(HARD));
		// The arrow's number is 8 + 3 * 4 = 20. Neither the level nor the largest loan can be
		// changed once the game runs.
		EXPECT_TRUE(w->IsWidgetDisabled(More(MAX_LOAN)));
		robot.Click(WCL_OPTIONS_DIALOG, 0, More(BREAKDOWNS));
		// The window changes a copy, which reaches the game only when it is accepted.
		EXPECT_EQ(difficulty.vehicle_breakdowns, 0) << "nobody has accepted it";
		robot.Click(WCL_OPTIONS_DIALOG, 0, ACCEPT);
		EXPECT_EQ(difficulty.vehicle_breakdowns, 1);
		// A single changed value is enough to make the level a custom one.
		EXPECT_EQ(difficulty.diff_level, DIFFICULTY_LEVEL_CUSTOM);
	});
}

TEST(CustomCurrency, KeepsItsLimits)
{
	Robot::Play([](Robot &robot) {
		constexpr int RATE = 2;
		constexpr int YEAR_DOWN = 9;
		constexpr int YEAR_UP = 10;
		constexpr int YEAR = 11;
		constexpr int OK = 4; // of a question
		const CurrencySpec &custom = _currency_specs[CUSTOM_CURRENCY_ID];
		// Ctrl+U clears the old value first, or the new text would be added to it.
		const auto type = [&robot](int widget, const char *text) {
			robot.Click(WCL_CUSTOM_CURRENCY, 0, widget);
			robot.Key(WKC_CTRL | 'U');
			robot.Type(text);
			robot.Click(WCL_QUERY_STRING, 0, OK);
		};
		OpenCustomCurrency();
		robot.Wait();
		type(RATE, "99999");
		// Too much is cut to the largest 16-bit number, and 0 is raised to 1.
		EXPECT_EQ(custom.rate, 65'535);
		type(RATE, "0");
		EXPECT_EQ(custom.rate, 1);
		// Years before 2000 count as no euro at all. So the step up from there leads straight to
		// 2000, and the step down from 2000 leads back.
		type(YEAR, "1999");
		EXPECT_EQ(custom.to_euro, CF_NOEURO);
		robot.Click(WCL_CUSTOM_CURRENCY, 0, YEAR_UP);
		EXPECT_EQ(custom.to_euro, 2000);
		robot.Click(WCL_CUSTOM_CURRENCY, 0, YEAR_DOWN);
		EXPECT_EQ(custom.to_euro, CF_NOEURO);
		type(YEAR, "6000000");
		EXPECT_EQ(custom.to_euro, 5'000'000);

		ShowGameDifficulty(); // in place of the options
		// The window for the currency goes together with the options that opened it.
		EXPECT_EQ(FindWindowById(WCL_CUSTOM_CURRENCY, 0), nullptr);
	});
}

TEST(GameOptions, LoadAnotherBaseSetForTheMenu)
{
	Robot::Play(
		[](Robot &robot) {
			constexpr int UNITS = 2;
			constexpr int GRAPHICS = 10;
			constexpr int MUSIC = 15;
			ShowGameOptions();
			robot.Wait();
			Window *w = FindWindowById(WCL_OPTIONS_DIALOG, 0);
			for (const int widget : {UNITS, GRAPHICS, MUSIC}) {
				robot.Click(WCL_OPTIONS_DIALOG, 0, widget);
				const Window *list = FindWindowById(WCL_DROPDOWN_MENU, 0);
				ASSERT_NE(list, nullptr);
				// A few pixels inside the list's corner, which hits the first entry.
				robot.Click({list->left + 10, list->top + 7});
				robot.Wait(5);
			}
			EXPECT_EQ(_settings_newgame.locale.units, 0);
			EXPECT_EQ(_ini_graphicsset, "Quarvex");
			w->Close();
			// Closing only asks for the change to the menu. This has to be checked before the next
			// wait, during which it is carried out.
			EXPECT_EQ(RequestedSwitch().mode, SWITCH_MENU);
			robot.Wait(3);
			EXPECT_EQ(_game_mode, GM_MENU);
			EXPECT_NE(FindWindowById(WCL_SELECT_GAME, 0), nullptr);
		},
		{});
}
