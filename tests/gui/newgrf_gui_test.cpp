/** The windows in which the player chooses add-ons. */
#include <gtest/gtest.h>

#include "catalogue/texts/newgrf.h"
#include "command/gamelog.h"
#include "gui/every_window.h"
#include "gui/options/newgrf_gui.h"
#include "newgrf/grf_config.h"
#include "support/add_on.h"
#include "support/robot.h"
#include "support/temp_directory.h"
#include "text/strings_func.h"

namespace {

// Plays through the choice of add-ons: they are picked, ordered, given parameters, saved as a
// preset and applied to a running game. OpenSettings fills the game's list with three add-ons and
// OpenPicker goes one click further; both only serve the window tries. The test makes three runs
// over one folder, and their order matters, because the second reads the configuration that the
// first has left. The values of both enums are widget numbers, so their order has to follow that
// of the windows.
enum SettingsWidgets {
	PRESETS,
	SAVE_PRESET,
	DELETE_PRESET,
	ADD,
	REMOVE,
	MOVE_UP,
	MOVE_DOWN,
	FILES,
	SCROLLBAR,
	INFO,
	PARAMETERS,
	PALETTE,
	APPLY,
};
enum PickerWidgets { FILTER, AVAILABLE, AVAILABLE_SCROLLBAR, ABOUT, PICK };

constexpr int QUERY_YES = 3;
constexpr int NO_PRESET = -1;

/** One that works, one that is missing, and one with a fault. */
void OpenSettings()
{
	_grfconfig.clear();
	for (const char *name : {"Trains", "Houses", "Ships"}) {
		GRFConfig &config = *_grfconfig.emplace_back(std::make_unique<GRFConfig>(std::string(name) + ".grf"));
		config.name = name;
		config.info = "For tests";
		// The size is taken after the insertion, so the ids are 1, 2 and 3 and no two add-ons
		// share one.
		config.grfid = static_cast<uint32_t>(_grfconfig.size());
		config.status = GRF_STATUS_ACTIVATED;
	}
	_grfconfig[1]->status = GRF_STATUS_NOT_FOUND;
	_grfconfig[2]->status = GRF_STATUS_DISABLED;
	_grfconfig[2]->error.emplace(TXT_NEWGRF_FATAL, TXT_NEWGRF_READ_PAST_END);
	ShowNewGRFSettings(true, true, true, _grfconfig);
	// Selects row 2, which is Ships, the one with the fault.
	FindWindowById(WCL_OPTIONS_DIALOG, 0)->OnRowClick(FILES, 2, 1, 0);
}

void OpenPicker()
{
	OpenSettings();
	FindWindowById(WCL_OPTIONS_DIALOG, 0)->OnClick({}, ADD, 1);
}

std::string ListNames(const GRFConfigList &list)
{
	std::string names;
	// The last name is followed by a space too: two add-ons give "Trains Houses ", an empty list
	// gives an empty text.
	for (const auto &config : list) names += config->name + ' ';
	return names;
}

} // namespace

TRY_WINDOWS(AddOns, {"AddOnSettings", OpenSettings, WCL_OPTIONS_DIALOG}, {"AddOnPicker", OpenPicker, WCL_SAVELOAD});

/** They are swapped, get parameters and are kept; the next start brings them back, and a game changes when told to. */
TEST(AddOnWindows, ChooseForTheNextGameAndForThisOne)
{
	const TempDirectory folder;
	folder.Write("data/trains.grf", MakeAddOn(R"(add_on "TRNS" "Trains" "For tests")").bytes);
	folder.Write("data/houses.grf", MakeAddOn(R"(add_on "HOUS" "Houses" "For tests")").bytes);
	const std::vector<std::string> own_settings = {"-c", folder.path + "quarvex.cfg"};

	Robot::Play(
		[](Robot &robot) {
			ShowNewGRFSettings(true, true, false, _grfconfig_newgame);
			robot.Wait();
			// Each word leaves the wanted add-on in row 0 of the picker, whatever the case of its
			// letters.
			for (const char *word : {"HOU", "trains"}) {
				robot.Click(WCL_OPTIONS_DIALOG, 0, ADD);
				robot.Type(word);
				robot.ClickRow(WCL_SAVELOAD, 0, AVAILABLE, 0);
				robot.Click(WCL_SAVELOAD, 0, PICK);
			}
			EXPECT_EQ(ListNames(_grfconfig_newgame), "Houses Trains ");
			// Row 1 is Trains. It stays selected after the move, so the parameters below go to
			// entry 0.
			robot.ClickRow(WCL_OPTIONS_DIALOG, 0, FILES, 1);
			robot.Click(WCL_OPTIONS_DIALOG, 0, MOVE_UP);
			EXPECT_EQ(ListNames(_grfconfig_newgame), "Trains Houses ");

			robot.Click(WCL_OPTIONS_DIALOG, 0, PARAMETERS);
			// Types 1000 to 1099 with two spaces after each. Exactly 100 parameters are expected,
			// so a double space must not count as an empty one.
			for (int i = 0; i < 100; i++) robot.Type((std::to_string(1000 + i) + "  ").c_str());
			robot.Key(WKC_RETURN);
			EXPECT_EQ(_grfconfig_newgame[0]->num_params, 100);
			Robot::KeepPicture("AddOns");
			robot.Click(WCL_OPTIONS_DIALOG, 0, SAVE_PRESET);
			robot.Type("mine");
			robot.Key(WKC_RETURN);
			DeleteWindowById(WCL_OPTIONS_DIALOG, 0);
			EXPECT_EQ(ListNames(_grfconfig), "Trains Houses ") << "the title screen shows them";
		},
		own_settings);

	Robot::Play(
		[](Robot &robot) {
			ShowNewGRFSettings(true, true, false, _grfconfig_newgame);
			robot.Wait();
			Window *w = FindWindowById(WCL_OPTIONS_DIALOG, 0);
			// Empties the list first, so that what is found afterwards can only have come from the
			// preset.
			w->OnDropdownSelect(PRESETS, NO_PRESET);
			EXPECT_TRUE(_grfconfig_newgame.empty());
			w->OnDropdownSelect(PRESETS, 0);
			ASSERT_EQ(ListNames(_grfconfig_newgame), "Trains Houses ");
			EXPECT_EQ(_grfconfig_newgame[0]->num_params, 100);
			EXPECT_EQ(_grfconfig_newgame[0]->param[99], 1099u);

			const int width = w->width;
			SetDParamStr(0, std::string(100, 'W')); // left over from another text
			w->OnClick({}, DELETE_PRESET, 1);
			EXPECT_EQ(w->width, width);
		},
		own_settings);

	Robot::Play(
		[](Robot &robot) {
			// The first round picks an add-on but closes the window without applying, and the
			// game's list stays empty. The second one applies and confirms, and finds Houses just
			// once, so nothing is left over from the first.
			for (const bool is_applied : {false, true}) {
				ShowNewGRFSettings(true, true, true, _grfconfig);
				robot.Wait();
				robot.Click(WCL_OPTIONS_DIALOG, 0, ADD);
				robot.ClickRow(WCL_SAVELOAD, 0, AVAILABLE, 0);
				robot.Click(WCL_SAVELOAD, 0, PICK);
				if (is_applied) {
					robot.Click(WCL_OPTIONS_DIALOG, 0, APPLY);
					robot.Click(WCL_CONFIRM_QUERY, 0, QUERY_YES);
				}
				DeleteWindowById(WCL_OPTIONS_DIALOG, 0);
				EXPECT_EQ(ListNames(_grfconfig), is_applied ? "Houses " : "");
			}
			// Stops here if nothing was logged, because back() of an empty container is undefined.
			ASSERT_FALSE(_gamelog_action.empty());
			EXPECT_EQ(_gamelog_action.back().type, GLAT_GRF);
		},
		{"-c", folder.path + "quarvex.cfg", "-G", "1", "-g"});
}
