/** Where a server waits for players, and who is let in. */
#include "network/listeners.h"

#include <algorithm>
#include <cinttypes>
#include <map>

#include "base/date_func.h"
#include "base/log.h"
#include "network/chat.h"
#include "network/network_func.h"
#include "network/server.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "window/window_func.h"

SocketList _listensockets;

static ClientID _network_client_id = CLIENT_ID_SERVER + 1; ///< the next one, unless somebody still has it

/** A number that nobody has, so that he isn't taken for another. After four billion they begin anew. */
static ClientID TakeClientID()
{
	const auto is_taken = [](ClientID id) {
		return id <= CLIENT_ID_SERVER || NetworkFindClientInfoFromClientID(id) != nullptr;
	};
	while (is_taken(_network_client_id)) _network_client_id++;
	return _network_client_id++;
}

std::vector<NetworkAddress> GetBindAddresses(uint16_t port)
{
	if (_network_bind_list.empty()) return {NetworkAddress("", port)};
	std::vector<NetworkAddress> addresses;
	for (const std::string &host : _network_bind_list) addresses.emplace_back(host, port);
	return addresses;
}

bool NetworkListen()
{
	for (const NetworkAddress &address : GetBindAddresses(_settings_client.network.server_port)) {
		address.Listen(SOCK_STREAM, _listensockets);
	}
	return !_listensockets.empty();
}

void NetworkStopListening()
{
	if (_listensockets.empty()) return;
	_listensockets.clear();
	DEBUG(net, 1, "[tcp] closed listeners");
}

/** Somebody who isn't let in yet, or has left commands behind. */
static bool IsStranger(const NetworkClientSocket *client)
{
	return client->status < CLIENT_STATUS_AUTHORIZED || client->HasClientQuit();
}

/** Somebody who is let in, and wants no map: a player's program asks for it at once. */
static bool IsIdle(const NetworkClientSocket *client)
{
	constexpr uint32_t PATIENCE = 120; // frames: fewer come from a line meanwhile than may look on
	return client->status == CLIENT_STATUS_AUTHORIZED && !client->HasClientQuit() &&
		   _frame_counter - client->last_sign > PATIENCE;
}

/**
 * One of those who have no right to their place goes: from the line that holds most such places, whoever came first. So
 * nobody can take them all, and friends behind one line lose none as long as there are others.
 */
static bool MakeRoom(bool (*has_no_right)(const NetworkClientSocket *))
{
	std::map<std::string, std::vector<NetworkClientSocket *>> strangers;
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (has_no_right(client)) strangers[client->address.GetLine()].push_back(client);
	}
	if (strangers.empty()) return false;
	const auto has_fewer = [](const auto &a, const auto &b) { return a.second.size() < b.second.size(); };
	const auto &most = std::ranges::max_element(strangers, has_fewer)->second;
	NetworkClientSocket *first = *std::ranges::min_element(most, {}, &NetworkClientSocket::client_id);
	first->SendError(NETERR_FULL);
	first->Destroy();
	return true;
}

static bool IsRoomForClient()
{
	constexpr size_t MAX_CONNECTIONS = 255; // the server's own player needs a record, too
	const auto is_full = [] { return _network_game_info.client_count >= _settings_client.network.max_clients; };
	if (is_full() || NetworkMaxSpectatorsReached()) MakeRoom(IsIdle);
	return !is_full() && (NetworkClientSocket::GetNumItems() < MAX_CONNECTIONS || MakeRoom(IsStranger));
}

/** Says one thing to somebody who has to go at once. */
static void TurnAway(const Socket &socket, const Packet &reason)
{
	send(socket.Get(), reason.Bytes().data(), reason.Bytes().size(), MSG_NOSIGNAL);
}

static void LetIn(Socket socket, const NetworkAddress &address)
{
	/* The log tells of each: a single line could fill the disk. */
	constexpr uint32_t MAX_VISITS = 300; // in a minute
	Tally &visits = _network_newcomers[address.GetLine()].visits;
	visits.Add(1, MINUTE);
	if (visits.Count() > MAX_VISITS) return TurnAway(socket, ServerFull{});

	const std::string &host = address.GetHostname();
	DEBUG(net, 1, "Client connected from %s on frame %" PRIu64, host.c_str(), _frame_counter);

	const auto is_banned = [&address](const std::string &ban) { return address.IsInNetmask(ban); };
	if (const auto ban = std::ranges::find_if(_network_ban_list, is_banned); ban != _network_ban_list.end()) {
		DEBUG(net, 1, "Banned ip tried to join (%s), refused", ban->c_str());
		return TurnAway(socket, ServerBanned{});
	}
	if (!IsRoomForClient()) return TurnAway(socket, ServerFull{});

	const ClientID id = TakeClientID();
	NetworkClientSocket::Create(socket.Release(), id, address);
	NetworkClientInfo::Create(id)->join_date = _date;
	SetWindowDirty(WCL_CLIENT_LIST, 0);
}

void NetworkAcceptClients(const Socket &listener)
{
	constexpr int MAX_PER_FRAME = 100; // there may be no end of them
	for (int i = 0; i < MAX_PER_FRAME; i++) {
		sockaddr_storage address = {};
		socklen_t length = sizeof(address);
		auto *const from = reinterpret_cast<sockaddr *>(&address);
		Socket socket(accept4(listener.Get(), from, &length, SOCK_NONBLOCK | SOCK_CLOEXEC));
		if (!socket.IsOpen()) return;
		LetIn(std::move(socket), NetworkAddress(from, length));
	}
}
