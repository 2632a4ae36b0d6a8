/** The windows in which a player finds a server, chooses a company and waits for the game. */
#include <gtest/gtest.h>

#include <signal.h>
#include <unistd.h>

#include <optional>

#include "command/acting.h"
#include "command/outside.h"
#include "gui/console/console_func.h"
#include "gui/every_window.h"
#include "gui/network/network_gui.h"
#include "network/client.h"
#include "network/game_packets.h"
#include "network/network_gamelist.h"
#include "network/search.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/switch_mode.h"
#include "support/network_game.h"
#include "support/robot.h"

namespace {

const NetworkAddress BUSY_SERVER("127.0.0.1", 4001);

// Long texts and large numbers, so that the pictures of the windows show whether the columns have
// room for them.
NetworkGameInfo MakeInfo(const std::string &name)
{
	NetworkGameInfo info;
	info.server_name = name;
	info.map_name = "The long way from the northern mountains to the sea";
	info.revision = "1.0";
	info.game_date = 730'000;
	info.start_date = 720'000;
	info.client_count = 12;
	info.client_limit = 25;
	info.company_count = 14;
	info.company_limit = 15;
	info.spectator_limit = 10;
	info.map_width = info.map_height = 2048;
	info.has_password = true;
	info.language = 7;
	info.grf_list.resize(1);
	return info;
}

void OpenServerList()
{
	// The list outlives the window, so what an earlier opening or test has left is thrown away.
	_network_game_list.clear();
	_settings_client.network.last_host = BUSY_SERVER.GetHostname();
	_settings_client.network.last_port = BUSY_SERVER.GetPort();
	NetworkGameListTell(BUSY_SERVER, MakeInfo("The friendliest server of the whole wide world, come in and play"));
	// Another 28 servers, of which nothing but the address is known. They give the list a length
	// to scroll and show how a server without an answer looks.
	for (uint16_t port = 4002; port < 4030; port++) {
		NetworkGameListAddItem(NetworkAddress("127.0.0.1", port));
	}
	ShowNetworkGameWindow();
}

void OpenLobby()
{
	// The lobby takes the place of the list of servers, in a window of the same class, and shows
	// the server that was told to the list.
	OpenServerList();
	ShowNetworkLobby(BUSY_SERVER);
	for (int company = 0; company < 14; company++) {
		NetworkCompanyInfo info;
		info.company = static_cast<CompanyID>(company);
		info.name = "Great Northern Railways " + std::to_string(company);
		info.inaugurated_year = 1950;
		info.company_value = info.money = 1'000'000'000;
		// Profit and loss take turns, and companies 0, 3, 6, 9 and 12 have a password, so the rows
		// differ in both respects.
		info.income = company % 2 == 0 ? 100'000'000 : -100'000'000;
		info.use_password = company % 3 == 0;
		info.stats.num_vehicle.fill(999);
		info.stats.num_station.fill(999);
		AddCompanyToLobby({info, "Somebody with a long name, Somebody else, And a third one with a name"});
	}
	constexpr int LIST = 1;
	// The row is chosen by calling the window directly, since an opener has no robot to click
	// with. The details of a company are then shown as well.
	FindWindowById(WCL_NETWORK_WINDOW, 0)->OnRowClick(LIST, 3, 1, 0);
}

void OpenJoinStatus()
{
	// The state is set before the window opens: half of the map, 1 of 2 million bytes, has
	// arrived.
	_network_join_status = JOIN_DOWNLOADING;
	_network_join_bytes = 1'000'000;
	_network_join_bytes_total = 2'000'000;
	ShowJoinStatusWindow();
}

} // namespace

TRY_WINDOWS(Network, {"ServerList", OpenServerList, WCL_NETWORK_WINDOW}, {"Lobby", OpenLobby, WCL_NETWORK_WINDOW},
	{"JoinStatus", OpenJoinStatus, WCL_NETWORK_STATUS});

namespace {

enum ServerListWidgets { SERVERS = 8, LAST_SERVER = 10, JOIN = 14, FIND = 16 };
enum LobbyWidgets { COMPANIES = 1, JOIN_COMPANY = 4, NEW_COMPANY = 5 };
enum JoinStatusWidgets { DISCONNECT = 1 };

/** Lets the program run until something has happened. */
template <typename Condition>
void Await(Robot &robot, const char *what, Condition has_happened)
{
	for (int i = 0; i < 3000 && !has_happened(); i++) {
		robot.Wait();
		// The pause leaves time to the server, which is a process of its own.
		usleep(5000);
	}
	EXPECT_TRUE(has_happened()) << what;
}

bool IsOpen(WindowClass cls) { return FindWindowById(cls, 0) != nullptr; }

// The window has to be open, as it is not checked here.
bool IsDisabled(ServerListWidgets button) { return FindWindowById(WCL_NETWORK_WINDOW, 0)->IsWidgetDisabled(button); }

} // namespace

/** With nothing but the device's keys. */
TEST(NetworkWindows, LeadIntoAGameAndBack)
{
	if (!HaveOwnNetwork()) GTEST_SKIP() << "this system gives nobody a network of his own";
	// Kept in a variable because a second server is started with the same arguments after the
	// first one has been killed.
	const std::vector<std::string> serve = {
		"-v", "player:server", "-g", SOURCE_DIR + std::string("/assets/title_game.sav")};
	// Optional, so that the process can be replaced by a new one later in the test.
	std::optional<GameProcess> server(serve);
	server->Type("set server_password sesame");
	// An answer shows that the server is up and has taken the command before, so the password
	// holds when the player arrives.
	ASSERT_NE(server->Ask("frame"), "") << server->Output();

	Robot::Play(
		[&](Robot &robot) {
			constexpr int MULTIPLAYER = 5;
			_network_game_list.clear();
			// A broadcast address of the loopback network, so that the search stays on this
			// machine.
			_broadcast_list = {NetworkAddress("127.255.255.255", 3979)};
			robot.DeviceClick(WCL_SELECT_GAME, 0, MULTIPLAYER);
			robot.DeviceType(WCL_NETWORK_WINDOW, 0, "ann");
			EXPECT_EQ(_settings_client.network.client_name, "ann");

			robot.DeviceClick(WCL_NETWORK_WINDOW, 0, FIND);
			// Being listed is not enough: the player can go on once the server has told enough to
			// count as joinable.
			Await(robot, "a server is found",
				[] { return !_network_game_list.empty() && _network_game_list.front().joinable; });
			robot.DeviceClick(Robot::FindRow(WCL_NETWORK_WINDOW, 0, SERVERS, 0));
			Robot::KeepPicture("A server is found");
			robot.DeviceClick(WCL_NETWORK_WINDOW, 0, JOIN);
			robot.DeviceClick(WCL_NETWORK_WINDOW, 0, NEW_COMPANY);
			Await(robot, "the server wants a password", [] { return IsOpen(WCL_QUERY_STRING); });
			robot.DeviceType(WCL_QUERY_STRING, 0, "sesame");
			// The player counts as arrived when the game runs and he is no longer a spectator,
			// which is when his company exists.
			Await(robot, "there is a new company",
				[] { return _game_mode == GM_NORMAL && _local_company != COMPANY_SPECTATOR; });
			EXPECT_FALSE(IsOpen(WCL_NETWORK_STATUS));
			Robot::KeepPicture("In the game");

			IConsoleCmdExec("company_pw open");
			// Leaving has to wait until the password is known to be set, because the way back
			// below expects to be asked for it.
			Await(robot, "his company has a password", [] { return _network_company_passworded != 0; });
			RequestSwitch({SWITCH_MENU});
			Await(robot, "he has left", [] { return _game_mode == GM_MENU && IsOpen(WCL_SELECT_GAME); });
			robot.DeviceClick(WCL_SELECT_GAME, 0, MULTIPLAYER);
			robot.DeviceClick(WCL_NETWORK_WINDOW, 0, LAST_SERVER);
			Await(robot, "his last server is there", [] { return !IsDisabled(JOIN); });
			robot.DeviceClick(WCL_NETWORK_WINDOW, 0, JOIN);
			const auto count_companies = [] { return FindWindowById(WCL_NETWORK_WINDOW, 0)->vscroll.count; };
			Await(robot, "its companies are told", [&] { return count_companies() != 0; });
			// The rows are counted anew, and the last one is the company founded on the first
			// visit.
			robot.DeviceClick(Robot::FindRow(WCL_NETWORK_WINDOW, 0, COMPANIES, count_companies() - 1));
			robot.DeviceClick(WCL_NETWORK_WINDOW, 0, JOIN_COMPANY);
			// The server's own password is asked for first and that of the company second, each in
			// a new query window.
			for (const char *password : {"sesame", "open"}) {
				Await(robot, password, [] { return IsOpen(WCL_QUERY_STRING); });
				robot.DeviceType(WCL_QUERY_STRING, 0, password);
			}
			Await(robot, "he has his company again",
				[] { return _game_mode == GM_NORMAL && _local_company != COMPANY_SPECTATOR; });

			// The process ends without a farewell, so the client has to notice the lost connection
			// by itself, go back to the menu and show a message.
			server->Signal(SIGKILL);
			Await(robot, "the menu tells why", [] { return _game_mode == GM_MENU && IsOpen(WCL_ERRMSG); });
			Robot::KeepPicture("The server is gone");

			// This replaces the dead process. The new one knows nothing of the commands given to
			// the old one, so the password is set again.
			server.emplace(serve);
			server->Type("set server_password sesame");
			ASSERT_NE(server->Ask("frame"), "") << server->Output();
			robot.DeviceClick(WCL_SELECT_GAME, 0, MULTIPLAYER);
			robot.DeviceClick(WCL_NETWORK_WINDOW, 0, LAST_SERVER);
			Await(robot, "his last server is there again", [] { return !IsDisabled(JOIN); });
			robot.DeviceClick(WCL_NETWORK_WINDOW, 0, JOIN);
			robot.DeviceClick(WCL_NETWORK_WINDOW, 0, NEW_COMPANY);
			Await(robot, "it asks again", [] { return IsOpen(WCL_QUERY_STRING); });
			Robot::KeepPicture("On the way into the game");
			// The query for the password is still open: joining is broken off halfway, and this
			// must lead back to the servers and end networking.
			robot.DeviceClick(WCL_NETWORK_STATUS, 0, DISCONNECT);
			Await(robot, "the list of servers is back",
				[] { return IsOpen(WCL_NETWORK_WINDOW) && !IsOpen(WCL_NETWORK_STATUS); });
			EXPECT_FALSE(_networking);

			robot.DeviceClick(WCL_NETWORK_WINDOW, 0, LAST_SERVER);
			// The key removes the chosen server. It was the only one in the list, which is empty
			// afterwards.
			robot.Key(WKC_DELETE);
			EXPECT_TRUE(_network_game_list.empty());
			// The window needs a turn to bring its buttons up to date before the state of JOIN can
			// be read.
			robot.Wait();
			EXPECT_TRUE(IsDisabled(JOIN)) << "nothing is chosen any more";
		},
		{});
}
