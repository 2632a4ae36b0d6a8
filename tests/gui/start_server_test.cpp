/** The window in which a player makes a server of his own. */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "files/fileio.h"
#include "gui/every_window.h"
#include "gui/network/network_gui.h"
#include "network/network_func.h"
#include "settings/client_settings.h"
#include "settings/switch_mode.h"
#include "support/robot.h"

namespace {

// Each limit is named by the widget that shows its number. The widget after it, such as 7 for
// CLIENTS, raises the limit by one.
enum StartServerWidgets { CLIENTS = 6, COMPANIES = 9, SPECTATORS = 12, START = 15 };

} // namespace

TRY_WINDOWS(Server, {"StartServer", ShowNetworkStartServerWindow, WCL_NETWORK_WINDOW});

TEST(StartServer, KeepsLimitsWithinTheirBounds)
{
	Robot::Play([](Robot &robot) {
		ShowNetworkStartServerWindow();
		const NetworkSettings &settings = _settings_client.network;
		const struct {
			int widget;
			// A reference, so the checks read the setting as it is after the typing. A copy would
			// keep the value from when the table was made.
			const uint8_t &setting;
			const char *typed;
			int kept;
			// Equal to kept where the limit is already at its top: 255 must stay 255 and not wrap
			// to 0 in its uint8_t, and 15 companies stay 15.
			int one_more;
		} cases[] = {
			{CLIENTS, settings.max_clients, "1", 2, 3},
			{CLIENTS, settings.max_clients, "300", 255, 255},
			{COMPANIES, settings.max_companies, "0", 1, 2},
			{COMPANIES, settings.max_companies, "20", 15, 15},
			{SPECTATORS, settings.max_spectators, "12", 12, 13},
		};
		for (const auto &[widget, setting, typed, kept, one_more] : cases) {
			robot.Click(WCL_NETWORK_WINDOW, 0, widget);
			// Empties the field first, or the digits typed would be added to the number already
			// there.
			robot.Key(WKC_CTRL | 'U');
			robot.Type(typed);
			robot.Key(WKC_RETURN);
			EXPECT_EQ(setting, kept) << typed;
			robot.Click(WCL_NETWORK_WINDOW, 0, widget + 1);
			EXPECT_EQ(setting, one_more) << typed;
		}
	});
}

TEST(StartServer, BeginsWithTheChosenScenario)
{
	Robot::Play([](Robot &robot) {
		const std::string folder = FioGetDirectory(SCENARIO_DIR);
		std::filesystem::create_directories(folder);
		// The file has to exist while the window opens, as that is when the list is filled. Its
		// content is no scenario, and it is removed before the start, so starting can only pass on
		// the name and not read the file.
		std::ofstream(folder + "/robot.scn") << "no scenario";
		ShowNetworkStartServerWindow();
		std::filesystem::remove(folder + "/robot.scn");
		Window *w = FindWindowById(WCL_NETWORK_WINDOW, 0);
		// Moves the choice down to the scenario, whose title is expected in the request below.
		robot.Key(WKC_DOWN);
		w->OnClick({}, START, 1);
		EXPECT_TRUE(_is_network_server);
		EXPECT_EQ(RequestedSwitch().mode, SWITCH_PLAY_SCENARIO);
		EXPECT_EQ(RequestedSwitch().file.title, "robot.scn");
		// Withdraws the request, so that the game doesn't go on to load a file that is gone, and
		// then clears the flag that the start has set.
		RequestSwitch({});
		_is_network_server = false;
	});
}
