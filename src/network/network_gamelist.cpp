/** The list of servers, and when each is asked again. */
#include "network/network_gamelist.h"

#include <algorithm>

#include "base/log.h"
#include "catalogue/texts/network.h"
#include "command/outside.h"
#include "network/connection_string.h"
#include "network/game_packets.h"
#include "network/network_func.h"
#include "network/search.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "window/error.h"
#include "window/window_func.h"

// Keeps one row for each known server and decides when to ask it for news. Rows begin in
// NetworkGameListAddItem, whether a search, an answer or the player brings the address;
// NetworkGameListTell then fills them with what the server says. NetworkGameListRequery, driven by
// the frames, sends the questions. Rows marked as manual are mirrored in _network_host_list, which
// is rewritten from them, so stored servers need their rows before anything else is added by hand.
std::vector<NetworkGameList> _network_game_list;

static void UpdateNetworkGameWindow() { InvalidateWindowData(WCL_NETWORK_WINDOW, 0); }

/** The configuration file keeps the servers that the player has added. */
static void NetworkRebuildHostList()
{
	_network_host_list.clear();
	for (const NetworkGameList &server : _network_game_list) {
		if (server.manual) _network_host_list.push_back(server.address.GetAddressAsString(false));
	}
}

/* Rows. */

static auto FindServer(const NetworkAddress &address)
{
	const auto has_name = [&address](const NetworkGameList &server) {
		return server.address.GetHostname() == address.GetHostname() && server.address.GetPort() == address.GetPort();
	};
	// The address's own comparison below is tried only when no row has this very host and port.
	const auto named = std::ranges::find_if(_network_game_list, has_name); // needs no resolver
	if (named != _network_game_list.end()) return named;
	return std::ranges::find(_network_game_list, address, &NetworkGameList::address);
}

const NetworkGameList *NetworkGameListFind(const NetworkAddress &address)
{
	const auto server = FindServer(address);
	return server == _network_game_list.end() ? nullptr : &*server;
}

NetworkGameList *NetworkGameListAddItem(const NetworkAddress &address)
{
	const std::string &host = address.GetHostname();
	// These stand for no host or for any, so there is nobody to ask. Callers have to expect null.
	if (host.empty() || host == "0.0.0.0" || host == "::") return nullptr;
	if (const auto server = FindServer(address); server != _network_game_list.end()) return &*server;

	// The pointer returned below leads into the vector, so it holds only until rows are added or
	// removed.
	NetworkGameList &server = _network_game_list.emplace_back(NetworkGameList{address});
	server.info.server_name = server.address.GetAddressAsString();
	DEBUG(net, 4, "[gamelist] added server to list");
	UpdateNetworkGameWindow();
	return &server;
}

void NetworkGameListRemoveItem(const NetworkAddress &address)
{
	const auto server = FindServer(address);
	if (server == _network_game_list.end()) return;
	// Has to be read before the row is erased; the host list is rebuilt afterwards, so that this
	// server is no longer in it.
	const bool is_kept = server->manual;
	_network_game_list.erase(server);
	DEBUG(net, 4, "[gamelist] removed server from list");
	if (is_kept) NetworkRebuildHostList();
	UpdateNetworkGameWindow();
}

/* What servers tell. */

static void CheckWhetherJoinable(NetworkGameList &server)
{
	const auto is_installed = [](const GRFIdentifier &addon) {
		return FindGRFConfig(addon.grfid, &addon.md5sum) != nullptr;
	};
	server.version_ok = IsNetworkCompatibleVersion(server.info.revision);
	// Another version of an add-on doesn't count, as the checksum has to match too. With no
	// add-ons at all, the program's version alone decides.
	server.joinable = server.version_ok && std::ranges::all_of(server.info.grf_list, is_installed);
}

void NetworkGameListTell(const NetworkAddress &address, const NetworkGameInfo &info)
{
	NetworkGameList *server = NetworkGameListAddItem(address);
	if (server == nullptr) return;
	// Each answer replaces the whole name, so the suffix added below doesn't pile up.
	server->info = info;
	server->online = true;
	std::string &name = server->info.server_name;
	if (name.empty()) {
		name = address.GetAddressAsString();
	} else if (address.IsFamily(AF_INET6)) {
		name += " (IPv6)"; // it may be there twice
	}
	CheckWhetherJoinable(*server);
	UpdateNetworkGameWindow();
}

void NetworkAfterNewGRFScan()
{
	for (NetworkGameList &server : _network_game_list) CheckWhetherJoinable(server);
	UpdateNetworkGameWindow();
}

GRFConfigList GetNewGRFsOfServer(const NetworkGameInfo &info)
{
	GRFConfigList list;
	for (const GRFIdentifier &addon : info.grf_list) {
		const GRFConfig *installed = FindGRFConfig(addon.grfid, &addon.md5sum);
		// A copy, so that the flag set below doesn't touch the installed one.
		auto config = installed != nullptr ? std::make_unique<GRFConfig>(*installed) : std::make_unique<GRFConfig>();
		if (installed == nullptr) {
			// Copies only the identifying part; all else keeps its defaults.
			static_cast<GRFIdentifier &>(*config) = addon;
			config->name = *FindUnknownGRFName(addon.grfid, addon.md5sum, true);
			config->status = GRF_STATUS_NOT_FOUND;
		}
		config->flags |= GRF_FLAG_COPY;
		list.push_back(std::move(config));
	}
	RemoveDuplicatesFromGRFConfigList(list);
	return list;
}

/* Asking. */

void NetworkUDPQueryServer(const NetworkAddress &address)
{
	NetworkGameList *server = NetworkGameListAddItem(address);
	if (server == nullptr) return;
	if (!server->address.IsResolved()) { // there may be somebody by now who knows the name
		server->address = NetworkAddress(address.GetHostname(), address.GetPort());
	}
	NetworkUDPAskServer(server->address);
}

void NetworkGameListRequery()
{
	constexpr int FRAMES_BETWEEN = 60;
	constexpr int TIMES_FOR_SILENT = 10; // before that, a server that has never answered is asked each time
	constexpr int TIMES_FOR_ALL = 50;
	static int _frames;
	if (++_frames < FRAMES_BETWEEN) return;
	_frames = 0;

	for (NetworkGameList &server : _network_game_list) {
		server.query_count++;
		const bool is_refreshed = server.query_count >= TIMES_FOR_ALL;
		// A silent server is asked at counts 1 to 9, then not until 50, where the count starts
		// anew; one that has answered is asked only at 50, which is every 3000 calls.
		if (!is_refreshed && (server.online || server.query_count >= TIMES_FOR_SILENT)) continue;
		NetworkUDPAskServer(server.address);
		if (is_refreshed) server.query_count = 0;
	}
}

/* Servers that the player has added. */

/** False when that is no address. */
static bool AddByHand(const std::string &typed)
{
	const ConnectionString parts = ParseConnectionString(typed);
	// Only a missing port becomes the default; one that can't be read makes the whole address
	// fail.
	const std::optional<uint16_t> port = parts.port ? ParsePort(*parts.port) : NETWORK_DEFAULT_PORT;
	if (!port.has_value()) return false;
	const NetworkAddress address(parts.host, *port);
	NetworkGameList *server = NetworkGameListAddItem(address);
	if (server == nullptr) return false;

	// Comes before the rebuild, which takes only manual rows.
	server->manual = true;
	NetworkRebuildHostList();
	NetworkUDPQueryServer(address);
	return true;
}

void NetworkAddServer(const std::string &typed)
{
	if (typed.empty()) return;
	// Without their rows, the rebuild in AddByHand would drop the stored servers from the host
	// list.
	NetworkAddStoredServers();
	// Remembered even if the address is refused.
	_settings_client.network.connect_to_ip = typed;
	if (!AddByHand(typed)) ShowErrorMessage(TXT_NETWORK_ERROR_NO_CONNECTION, INVALID_STRING_ID, 0, 0);
}

void NetworkAddStoredServers()
{
	const std::vector<std::string> stored = _network_host_list; // which changes with each that is added
	for (const std::string &host : stored) {
		const auto is_it = [&host](const NetworkGameList &server) {
			return server.address.GetAddressAsString(false) == host;
		};
		// Compares the same form of text that NetworkRebuildHostList writes, so servers already
		// listed aren't asked again at each call.
		if (std::ranges::none_of(_network_game_list, is_it)) AddByHand(host);
	}
}
