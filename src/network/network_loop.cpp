/**
 * The frames of a network game.
 *
 * The server runs a frame each time it is called. The others follow as far as it has told them, and compare their world
 * with its own from time to time.
 */
#include <array>
#include <chrono>
#include <cinttypes>
#include <vector>

#include <poll.h>

#include "base/date_func.h"
#include "base/log.h"
#include "base/random_func.h"
#include "catalogue/texts/network.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "network/client.h"
#include "network/command_queue.h"
#include "network/listeners.h"
#include "network/map_transfer.h"
#include "network/network_func.h"
#include "network/search.h"
#include "network/server.h"
#include "network/tick.h"
#include "settings/client_settings.h"
#include "settings/switch_mode.h"

/* The server. */

/** Lets in who waits, and hears what the players have sent. */
static void ReceiveFromPlayers()
{
	static std::vector<pollfd> sockets; // keeps its memory
	sockets.clear();
	for (const ListeningSocket &listener : _listensockets) sockets.push_back({listener.socket.Get(), POLLIN, 0});
	for (const NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		sockets.push_back({client->sock, POLLIN | POLLOUT, 0});
	}
	poll(sockets.data(), sockets.size(), 0);

	const pollfd *found = sockets.data() + _listensockets.size();
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		client->writable = (found->revents & POLLOUT) != 0;
		if ((found->revents & ~POLLOUT) != 0 || client->TakesNothing()) NetworkServer_ReadPackets(client);
		found++;
	}
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (client->HasClientQuit() && client->commands.empty()) client->Destroy(); // what he gave is still done
	}

	found = sockets.data();
	for (const ListeningSocket &listener : _listensockets) {
		if (found++->revents != 0) NetworkAcceptClients(listener.socket);
	}
}

/** Stops the game for a reason, or lets it go on, unless it does already. */
static void PauseWhile(bool wanted, PauseMode reason)
{
	if (((_pause_mode & reason) != 0) == wanted) return;
	const ActAs same_as_before(_current_company); // the command leaves somebody else behind
	DoCommandP(0, PauseChange{reason, wanted}, CMD_PAUSE);
}

/**
 * Lets the game wait for somebody who joins: in ten minutes one for those from a line, and three for all together. Then
 * they have to catch up.
 */
static bool WaitFor(const NetworkClientSocket *client)
{
	if (!client->IsJoining() || (client->status == CLIENT_STATUS_MAP_WAIT && IsNextMapDelayed())) return false;
	Tally &of_line = _network_newcomers[client->address.GetLine()].pauses;
	Tally &of_all = _network_newcomers[""].pauses;
	if (of_line.Count() >= MINUTE || of_all.Count() >= 3 * MINUTE) return false;
	const uint32_t frames = _settings_client.network.frame_freq + 1; // until this is asked again
	for (Tally *pauses : {&of_line, &of_all}) pauses->Add(frames, 10 * MINUTE);
	return true;
}

/** Nobody plays on while there are too few, or while somebody joins. */
static void PauseForPlayers()
{
	if (_pause_mode & PM_PAUSED_ERROR) return;
	const NetworkSettings &settings = _settings_client.network;
	bool is_joining = false;
	unsigned playing = 0;
	for (const NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (client->HasClientQuit()) continue;
		is_joining = is_joining || (settings.pause_on_join && WaitFor(client)); // one line has to answer for this frame
		playing += client->status == CLIENT_STATUS_ACTIVE && Company::IsValidID(client->Info()->client_playas);
	}
	PauseWhile(is_joining, PM_PAUSED_JOIN);
	if (_network_dedicated) PauseWhile(playing < settings.min_active_clients, PM_PAUSED_ACTIVE_CLIENTS);
}

static void SendToPlayers()
{
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (client->Send_Packets() && client->status == CLIENT_STATUS_MAP) NetworkSendMap(client);
	}
}

static void RunServerFrame()
{
	if (_date_fract == 0) {
		static Date logged_date;
		if (logged_date != _date) {
			DEBUG(desync, 1, "sync: %08x; %02x; %08x; %08x", static_cast<unsigned>(_date), _date_fract,
				_random.state[0], _random.state[1]);
		}
		logged_date = _date;
	}
	if (_frame_counter >= _frame_counter_max) PauseForPlayers();

	_frame_counter++;
	if (!NetworkExecuteLocalCommandQueue()) NOT_REACHED(); // the server's own stamps are never late
	const bool send_frame = _frame_counter > _frame_counter_max;
	if (send_frame) {
		NetworkExecuteCommandsOfPlayers();
		_frame_counter_max = _frame_counter + _settings_client.network.frame_freq;
	}
	StateGameLoop();
	_sync_seed_1 = _random.state[0];
	NetworkServer_Tick(send_frame);
	NetworkUDPAdvertise();
}

/* A player. */

/** Leaves the game after a failure, and tells the server when it doesn't know. */
static void NetworkClientError(NetworkRecvStatus status)
{
	const auto tell = [](NetworkErrorCode error) {
		_my_server->Send_Packet(ClientError{error});
		_my_server->Send_Packets();
	};
	switch (status) {
		case NRS_CLOSE_QUERY: return NetworkClose();
		case NRS_SERVER_ERROR:
		case NRS_SERVER_FULL:
		case NRS_SERVER_BANNED: break;
		case NRS_DESYNC: tell(NETERR_DESYNC); break;
		case NRS_SAVEGAME: tell(NETERR_SAVEGAME_FAILED); break;
		case NRS_NEWGRF_MISMATCH: tell(NETERR_NEWGRF_MISMATCH); break;
		default: tell(NETERR_GENERAL); break;
	}
	const StringID farewell = _my_server->farewell;
	RequestSwitch({
		.mode = SWITCH_MENU,
		.message = farewell != INVALID_STRING_ID ? farewell : TXT_NETWORK_ERROR_CONNECTION_LOST,
		.shows_servers = RequestedSwitch().shows_servers, // where he was asked for a password
	});
	NetworkClose();
}

static NetworkRecvStatus NetworkClient_ReadPackets()
{
	constexpr std::chrono::milliseconds LONGEST(500); // a server that never stops talking doesn't stop the game
	const auto end = std::chrono::steady_clock::now() + LONGEST;
	while (const std::optional<Packet> packet = _my_server->Recv_Packet()) {
		const std::optional<NetworkRecvStatus> status =
			PacketsOfServers::Handle(*packet, [](const auto &fields) { return _my_server->Receive(fields); });
		if (!status.has_value()) {
			DEBUG(net, 0, "[client] received invalid packet type %d", packet->Type());
			return NRS_MALFORMED_PACKET;
		}
		if (status != NRS_OKAY) return *status;
		_my_server->last_sign = std::chrono::steady_clock::now();
		if (_my_server->last_sign > end) return NRS_OKAY;
	}
	return _my_server->HasClientQuit() ? NRS_CONN_LOST : NRS_OKAY;
}

/** Whether the server has fallen silent; while somebody joins, it may have nothing to say. */
static bool IsServerSilent()
{
	constexpr std::chrono::seconds PATIENCE(60);
	constexpr std::chrono::seconds PATIENCE_WITH_ANSWER(10); // the menu stands still meanwhile
	const auto silence = std::chrono::steady_clock::now() - _my_server->last_sign;
	const bool is_playing = _network_join_status == JOIN_PROCESSING || _network_join_status == JOIN_REGISTERING;
	return (is_playing && silence > PATIENCE) ||
		   (_network_join_status == JOIN_COMPANY_INFO && silence > PATIENCE_WITH_ANSWER);
}

/** Whether this world is the server's, as far as it can be told now. */
static bool IsInStep()
{
	/* Whoever runs ahead of the server learns later what he had to have. */
	static std::array<uint32_t, 128> past_seeds; // of the last frames; at most 100 are run ahead
	past_seeds[_frame_counter % past_seeds.size()] = _random.state[0];

	if (_sync_frame == 0 || _sync_frame > _frame_counter) return true;
	if (_frame_counter - _sync_frame >= past_seeds.size()) {
		DEBUG(net, 1, "Missed frame for sync-test (%" PRIu64 " / %" PRIu64 ")", _sync_frame, _frame_counter);
	} else if (_sync_seed_1 != past_seeds[_sync_frame % past_seeds.size()]) {
		return false;
	} else if (_network_first_time) {
		_network_first_time = false;
		_my_server->Send_Packet(ClientAck{_frame_counter});
	}
	_sync_frame = 0;
	return true;
}

/** False when this world is no longer the server's. */
static bool NetworkDoClientLoop()
{
	_frame_counter++;
	const bool is_in_time = NetworkExecuteLocalCommandQueue();
	if (is_in_time) StateGameLoop();
	if (is_in_time && IsInStep()) return true;

	DEBUG(desync, 1, "sync_err: %08x; %02x", static_cast<unsigned>(_date), _date_fract);
	DEBUG(net, 0, "Sync error detected!");
	_my_server->farewell = TXT_NETWORK_ERROR_DESYNC;
	return false;
}

/** Runs the frames that the server has run; when there are none, one that it allows. */
static bool FollowServer()
{
	constexpr std::chrono::seconds LONGEST(1); // who is far behind sees something between, and can leave
	if (_frame_counter_server <= _frame_counter) return _frame_counter_max <= _frame_counter || NetworkDoClientLoop();
	const auto end = std::chrono::steady_clock::now() + LONGEST;
	while (_frame_counter_server > _frame_counter && std::chrono::steady_clock::now() < end) {
		if (!NetworkDoClientLoop()) return false;
	}
	return true;
}

static void PlayAsClient()
{
	_my_server->writable = true; // who has nothing to wait for needn't ask
	NetworkRecvStatus status = NetworkClient_ReadPackets();
	if (status == NRS_OKAY && IsServerSilent()) {
		status = _network_join_status == JOIN_COMPANY_INFO ? NRS_CLOSE_QUERY : NRS_CONN_LOST;
	}
	if (status == NRS_OKAY && !FollowServer()) status = NRS_DESYNC;
	if (status != NRS_OKAY) return NetworkClientError(status);
	_my_server->Send_Packets();
}

void NetworkGameLoop()
{
	if (_network_server) {
		ReceiveFromPlayers();
		RunServerFrame();
		SendToPlayers();
	} else if (_my_server != nullptr) {
		PlayAsClient();
	}
}
