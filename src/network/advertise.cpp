/** Servers let themselves be found: they answer those who ask, and tell the master server that they are there. */
#include <set>
#include <utility>
#include <vector>

#include "base/date_func.h"
#include "base/log.h"
#include "base/version.h"
#include "company/company_base.h"
#include "grid/map.h"
#include "network/listeners.h"
#include "network/network_func.h"
#include "network/search.h"
#include "network/search_packets.h"
#include "network/server.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"

// Answers players who ask about this server through one UDP socket, and registers it at the master
// server through another. NetworkUDPBeginServing opens the first socket and starts a cycle of
// tries, which NetworkUDPAdvertise carries on each time it is called. NetworkUDPHearPlayers passes
// packets to the Receive functions; those from the master server set the session key and end the
// cycle through the shared counters. NetworkUDPRemoveAdvertise has to come before
// NetworkUDPEndServing, which closes the socket that it sends through.
static NetworkUDPSocketHandler _udp_server_socket;
static NetworkUDPSocketHandler _udp_master_socket;

/* Answers. */

static NetworkGameInfo GetOwnGameInfo()
{
	const NetworkSettings &settings = _settings_client.network;
	const GameCreationSettings &creation = _settings_game.game_creation;
	return {
		.grf_list = GetNewGRFsForPlayers(),
		.game_date = _date,
		.start_date = ConvertYMDToDate(creation.starting_year, 0, 1),
		.company_limit = settings.max_companies,
		.company_count = static_cast<uint8_t>(Company::GetNumItems()),
		.spectator_limit = settings.max_spectators,
		.server_name = settings.server_name,
		.revision = _quarvex_revision,
		.language = settings.server_lang,
		.has_password = !settings.server_password.empty(),
		.client_limit = settings.max_clients,
		.client_count = _network_game_info.client_count,
		.spectator_count = static_cast<uint8_t>(NetworkSpectatorCount()),
		.map_name = _network_game_info.map_name,
		.map_width = static_cast<uint16_t>(MapSizeX()),
		.map_height = static_cast<uint16_t>(MapSizeY()),
		.landscape = static_cast<Climate>(creation.landscape),
		.is_dedicated = _network_dedicated,
	};
}

static void Receive(const ClientFindServer &, const NetworkAddress &sender)
{
	_udp_server_socket.SendPacket(ServerResponse{GetOwnGameInfo()}, sender);
	DEBUG(net, 2, "[udp] queried from %s", sender.GetHostname().c_str());
}

static void Receive(const ClientDetailInfo &, const NetworkAddress &sender)
{
	ServerDetailInfo answer;
	const auto stats = NetworkPopulateCompanyStats();
	for (const Company *c : Company::Iterate()) {
		// The statistics have a place for each possible company, the answer only for those that
		// exist; the index of the company joins the two.
		answer.companies.push_back(GetNetworkCompanyInfo(c, stats[c->index]));
	}
	_udp_server_socket.SendPacket(answer, sender);
}

static void Receive(const ClientGetNewGRFs &packet, const NetworkAddress &sender)
{
	DEBUG(net, 6, "[udp] newgrf data request from %s", sender.GetAddressAsString().c_str());
	ServerNewGRFs answer;
	for (const GRFIdentifier &addon : packet.newgrfs) {
		// Both the id and the checksum have to match, so another edition of the same add-on isn't
		// named. What isn't found is left out of the answer without a word.
		const GRFConfig *config = FindGRFConfig(addon.grfid, &addon.md5sum);
		if (config == nullptr) continue;
		const std::string &name = config->name.empty() ? config->filename : config->name;
		// The first name that doesn't fit ends the answer: those before it are sent, those behind
		// it are dropped even if they are shorter.
		if (!answer.HasRoomFor(name)) break;
		answer.names.push_back({addon, name});
	}
	if (!answer.names.empty()) _udp_server_socket.SendPacket(answer, sender);
}

/* The master server. */

static uint64_t _session_key; ///< that the master server knows this instance by; 0: it has told none
// Grows only while there is no key. The warning is due when it was 2 before the step, so at the
// third try.
static uint8_t _session_key_retries;
static uint8_t _network_advertise_retries; ///< tries that are left until it is given up for long
static bool _network_need_advertise;
// The value of _frame_counter at the last try, from which both waits are measured.
static uint64_t _network_last_advertise_frame;

static void TellWhyNobodyAnswers()
{
	const char *const master = _master_server.c_str();
	const uint16_t port = _settings_client.network.server_port;
	if (_session_key == 0 && _session_key_retries++ == 2) {
		DEBUG(net, 0, "[udp] advertising to the master server is failing");
		DEBUG(net, 0, "[udp]   we are not receiving the session key from the server");
		DEBUG(net, 0, "[udp]   please allow udp packets from %s to you to be delivered", master);
		DEBUG(net, 0, "[udp]   please allow udp packets from you to %s to be delivered", master);
	}
	// The caller has already taken off the present try, so 0 means that the last one of the cycle
	// is being made and no acknowledgement has ended it.
	if (_session_key != 0 && _network_advertise_retries == 0) {
		DEBUG(net, 0, "[udp] advertising to the master server is failing");
		DEBUG(net, 0, "[udp]   we are not receiving the acknowledgement from the server");
		DEBUG(net, 0, "[udp]   this usually means that the master server cannot reach us");
		DEBUG(net, 0, "[udp]   please allow udp and tcp packets to port %u to be delivered", port);
		DEBUG(net, 0, "[udp]   please allow udp and tcp packets from port %u to be delivered", port);
	}
}

/** As soon as it is known where the master server is. */
static void RegisterAtMasterServer()
{
	if (!IsMasterServerLookedUp()) return;
	// Port 0 lets the system choose a free one. The port on which players reach the server
	// therefore has to be written in the packet.
	if (!_udp_master_socket.IsOpen()) _udp_master_socket.Listen(GetBindAddresses(0));
	const uint16_t port = _settings_client.network.server_port;
	SendToMasterServer(_udp_master_socket, ServerRegister{.port = port, .session_key = _session_key});
}

void NetworkUDPAdvertise()
{
	constexpr uint8_t TRIES = 3;
	constexpr uint32_t FRAMES_BETWEEN_TRIES = 300;
	constexpr uint32_t FRAMES_BETWEEN_CYCLES = 30000;
	if (!_udp_server_socket.IsOpen() || !_settings_client.network.server_advertise || _master_server.empty()) return;
	// Comes before the waits are tested, so a master server that has been found meanwhile is told
	// at once and not at the next try.
	RegisterAtMasterServer();

	const uint64_t since_last = _frame_counter - _network_last_advertise_frame;
	// A cycle has three tries, 300 frames apart. If it begins at frame 1000, the others follow at
	// 1300 and 1600; then nothing is tried until 31600, unless _network_need_advertise asks for
	// it.
	const bool is_new_cycle = _network_advertise_retries == 0 && since_last >= FRAMES_BETWEEN_CYCLES;
	if (_network_need_advertise || is_new_cycle) {
		_network_need_advertise = false;
		_network_advertise_retries = TRIES;
	} else if (_network_advertise_retries == 0 || since_last < FRAMES_BETWEEN_TRIES) {
		return;
	}
	// Can't fall below 0: the counter has either just been set to 3, or the branch above has
	// returned when it was 0.
	_network_advertise_retries--;
	_network_last_advertise_frame = _frame_counter;

	DEBUG(net, 1, "[udp] advertising to master server");
	TellWhyNobodyAnswers();
	LookForMasterServer();
	RegisterAtMasterServer();
}

void NetworkUDPRemoveAdvertise()
{
	if (!_udp_master_socket.IsOpen()) return; // it has never heard of this server
	DEBUG(net, 1, "[udp] removing advertise from master server");
	SendToMasterServer(_udp_master_socket, ServerUnregister{.port = _settings_client.network.server_port});
}

static void Receive(const MasterSessionKey &packet, const NetworkAddress &sender)
{
	// Any sender can reach a UDP socket, so a packet from elsewhere must not change the key.
	if (!IsMasterServer(sender)) return;
	_session_key = packet.session_key;
	DEBUG(net, 2, "[udp] received new session key from master server (%s)", sender.IsFamily(AF_INET) ? "IPv4" : "IPv6");
}

static void Receive(const MasterAckRegister &, const NetworkAddress &sender)
{
	if (!IsMasterServer(sender)) return;
	// Ends the cycle early. The next one begins 30000 frames after the last try, which renews the
	// registration.
	_network_advertise_retries = 0;
	DEBUG(net, 2, "[udp] advertising on master server successful (%s)", sender.IsFamily(AF_INET) ? "IPv4" : "IPv6");
	// Advertising may have been switched off while the registration was on its way; then it is
	// taken back at once.
	if (!_settings_client.network.server_advertise) NetworkUDPRemoveAdvertise();
}

/* From the beginning to the end. */

void NetworkUDPBeginServing()
{
	_udp_server_socket.Listen(GetBindAddresses(_settings_client.network.server_port));
	// Makes the first try at once, however few frames have been counted.
	_network_need_advertise = true;
	_network_last_advertise_frame = 0;
	NetworkUDPAdvertise();
}

void NetworkUDPEndServing()
{
	ForgetToLookForMasterServer();
	_udp_server_socket.Close();
	_udp_master_socket.Close();
}

void NetworkUDPHearPlayers()
{
	/* Answers are longer than questions, and somebody may ask in another's name. */
	constexpr size_t MAX_ANSWERS = 4; // in a frame, and to each line only one of a kind
	std::set<std::pair<std::string, uint8_t>> answered;
	const auto answer = [&answered](const auto &packet, const NetworkAddress &sender) {
		// The size is tested first, so a full set takes in no more. Somebody who sends
		// ClientFindServer twice and ClientDetailInfo once uses up two of the four answers, and
		// his second ClientFindServer gets none. A question counts even if Receive then finds
		// nothing to send.
		if (answered.size() == MAX_ANSWERS || !answered.insert({sender.GetLine(), packet.TYPE}).second) return;
		Receive(packet, sender);
	};
	HandlePackets<ClientFindServer, ClientDetailInfo, ClientGetNewGRFs>(_udp_server_socket, answer);

	// Packets of the master server don't count towards the four. The lambda is needed because
	// Receive has several overloads, and such a name can't be passed as an argument by itself.
	const auto receive = [](const auto &packet, const NetworkAddress &sender) { Receive(packet, sender); };
	HandlePackets<MasterSessionKey, MasterAckRegister>(_udp_master_socket, receive);
}
