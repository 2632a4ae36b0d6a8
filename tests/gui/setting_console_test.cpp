/**
 * Settings on the console.
 */
#include <functional>

#include <gtest/gtest.h>

#include "command/outside.h"
#include "gui/console/setting_console.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"

namespace {

/** What a server without a window says. */
std::string Printed(const std::function<void()> &act)
{
	// Capturing starts before the flag is set, and the flag is cleared before returning, so only
	// what act() prints is caught and later console calls in the test don't write to stdout.
	testing::internal::CaptureStdout();
	_network_dedicated = true;
	act();
	_network_dedicated = false;
	return testing::internal::GetCapturedStdout();
}

} // namespace

TEST(SettingConsole, ShowsAndChangesValues)
{
	// Gives the listing below something to mask: stars must appear, and this text nowhere.
	_settings_client.network.server_password = "secret";
	EXPECT_EQ(Printed([] { IConsoleGetSetting("window_snap_radius"); }),
		"Current value for 'window_snap_radius' is: '10' (min: (0) 1, max: 32)\n");
	EXPECT_EQ(Printed([] { IConsoleGetSetting("money"); }), "'money' is an unknown setting.\n");
	EXPECT_EQ(Printed([] { IConsoleSetSetting("gui.autosave", "often"); }), "'often' is not an integer.\n");

	EXPECT_EQ(Printed([] { IConsoleSetSetting("window_snap_radius", "-5"); }),
		"'-5' is out of range, and the nearest value was taken (min: (0) 1, max: 32)\n");
	// The message names 0 apart from the range, but -5 goes to the range's own lower end, 1.
	EXPECT_EQ(_settings_client.gui.window_snap_radius, 1);
	// This is 2^32 + 4. Cut to 32 bits it would become 4, a value within the range, so getting 32
	// proves that the limit is applied to the whole number.
	IConsoleSetSetting("window_snap_radius", "4294967300");
	EXPECT_EQ(_settings_client.gui.window_snap_radius, 32);

	// A setting is found by its short name here, and by its full name with the section in the next
	// ones.
	IConsoleSetSetting("quick_goto", "on");
	EXPECT_TRUE(_settings_client.gui.quick_goto);
	IConsoleSetSetting("company.engine_renew", "on");
	EXPECT_TRUE(_settings_client.company.engine_renew);
	IConsoleSetSetting("network.server_name", "Hills");
	EXPECT_EQ(_settings_client.network.server_name, "Hills");

	const std::string list = Printed([] { IConsoleListSettings(); });
	// The line breaks on both sides make the search match a whole line, not the end of a longer
	// name or the start of a longer value.
	EXPECT_NE(list.find("\ngui.quick_goto = on\n"), std::string::npos);
	EXPECT_NE(list.find("\nnetwork.server_password = ********\n"), std::string::npos);
	EXPECT_EQ(list.find("secret"), std::string::npos);
}
