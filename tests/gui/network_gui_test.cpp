/** The windows in which a player finds a server, chooses a company and waits for the game. */
#include <gtest/gtest.h>

#include "gui/every_window.h"
#include "gui/network/network_gui.h"
#include "network/client.h"
#include "network/game_packets.h"
#include "network/network_gamelist.h"
#include "settings/settings_type.h"
#include "support/robot.h"

namespace {

const NetworkAddress BUSY_SERVER("127.0.0.1", 4001);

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
	_network_game_list.clear();
	_settings_client.network.last_host = BUSY_SERVER.GetHostname();
	_settings_client.network.last_port = BUSY_SERVER.GetPort();
	NetworkGameListTell(BUSY_SERVER, MakeInfo("The friendliest server of the whole wide world, come in and play"));
	for (uint16_t port = 4002; port < 4030; port++) {
		NetworkGameListAddItem(NetworkAddress("127.0.0.1", port));
	}
	ShowNetworkGameWindow();
}

void OpenLobby()
{
	OpenServerList();
	ShowNetworkLobby(BUSY_SERVER);
	for (int company = 0; company < 14; company++) {
		NetworkCompanyInfo info;
		info.company = static_cast<CompanyID>(company);
		info.name = "Great Northern Railways " + std::to_string(company);
		info.inaugurated_year = 1950;
		info.company_value = info.money = 1'000'000'000;
		info.income = company % 2 == 0 ? 100'000'000 : -100'000'000;
		info.use_password = company % 3 == 0;
		info.stats.num_vehicle.fill(999);
		info.stats.num_station.fill(999);
		AddCompanyToLobby({info, "Somebody with a long name, Somebody else, And a third one with a name"});
	}
	constexpr int COMPANIES = 1;
	FindWindowById(WCL_NETWORK_WINDOW, 0)->OnRowClick(COMPANIES, 3, 1, 0);
}

void OpenJoinStatus()
{
	_network_join_status = JOIN_DOWNLOADING;
	_network_join_bytes = 1'000'000;
	_network_join_bytes_total = 2'000'000;
	ShowJoinStatusWindow();
}

} // namespace

TRY_WINDOWS(Network, {"ServerList", OpenServerList, WCL_NETWORK_WINDOW}, {"Lobby", OpenLobby, WCL_NETWORK_WINDOW},
	{"JoinStatus", OpenJoinStatus, WCL_NETWORK_STATUS});
