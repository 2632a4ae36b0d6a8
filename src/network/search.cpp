/** Players look for servers. */
#include "network/search.h"

#include <algorithm>
#include <optional>

#include "base/log.h"
#include "catalogue/texts/network.h"
#include "network/connection_string.h"
#include "network/core/lookup.h"
#include "network/network_gamelist.h"
#include "network/search_packets.h"
#include "settings/misc_settings.h"
#include "window/error.h"

// Looks for servers through one UDP socket and feeds the list of games. A search asks the local
// network at once, while the master server is asked when its lookup has ended.
// NetworkUDPHearServers drives all of it frame by frame: it hands out the answers, asks the master
// server if its address has just come, and counts down the time in which strangers may answer. The
// master server's list leads to a query of each server, whose response then enters the list and
// may cause a request for names of add-ons.
std::vector<NetworkAddress> _broadcast_list;

static NetworkUDPSocketHandler _udp_client_socket;
/** Frames until the next search in the local network; up to then, strangers may answer. */
static uint16_t _network_udp_broadcast;

/* The master server. */

/** Where it was when it was last looked up: an address of each family. */
static std::vector<NetworkAddress> _master_addresses;
// Empty unless a lookup runs or its result has not been collected.
static std::optional<NameLookup> _master_lookup; ///< goes on

void LookForMasterServer()
{
	const ConnectionString parts = ParseConnectionString(_master_server);
	// If no port can be parsed, NETWORK_MASTER_SERVER_PORT takes its place.
	const uint16_t port = ParsePort(parts.port.value_or("")).value_or(NETWORK_MASTER_SERVER_PORT);
	_master_lookup.emplace(NetworkAddress(parts.host, port), SOCK_DGRAM);
}

void ForgetToLookForMasterServer() { _master_lookup.reset(); }

// Collects the result and drops the lookup, so the next call gives false. It is true for a lookup
// that found nothing as well; then _master_addresses is empty.
bool IsMasterServerLookedUp()
{
	if (!_master_lookup.has_value() || !_master_lookup->IsFinished()) return false;
	// The old addresses stay in use until here, so a new lookup doesn't stop packets to the master
	// server while it runs.
	_master_addresses.clear();
	for (const NetworkAddress &found : _master_lookup->found) {
		const int family = found.GetAddress()->sa_family;
		const auto is_same = [family](const NetworkAddress &other) { return other.IsFamily(family); };
		// The first of each family wins: two IPv4 addresses and one IPv6 address leave the first
		// IPv4 one and the IPv6 one.
		if (std::ranges::none_of(_master_addresses, is_same)) _master_addresses.push_back(found);
	}
	_master_lookup.reset();
	return true;
}

void SendToMasterServer(NetworkUDPSocketHandler &from, const Packet &packet)
{
	for (const NetworkAddress &address : _master_addresses) from.SendPacket(packet, address, true);
}

bool IsMasterServer(const NetworkAddress &sender)
{
	return std::ranges::find(_master_addresses, sender) != _master_addresses.end();
}

void TellOfStrangePacket(const Datagram &datagram, bool is_known)
{
	// One limit for all callers, since it is static: a line about one socket can hold back a line
	// about another.
	static RareLine line;
	if (!line.IsDue()) return;
	const int type = datagram.packet.Type();
	const std::string sender = datagram.sender.GetAddressAsString();
	if (is_known) {
		DEBUG(net, 0, "[udp] received invalid packet type %d from %s", type, sender.c_str());
	} else if (type < PACKET_UDP_END) {
		DEBUG(net, 0, "[udp] received packet type %d on wrong port from %s", type, sender.c_str());
	} else {
		DEBUG(net, 0, "[udp] received illegal packet from %s", sender.c_str());
	}
}

/* Asking. */

void NetworkUDPSearchGame()
{
	constexpr uint16_t FRAMES_BETWEEN_SEARCHES = 300;
	// A search within 300 frames of the last one does nothing.
	if (_network_udp_broadcast != 0) return;
	_network_udp_broadcast = FRAMES_BETWEEN_SEARCHES;

	DEBUG(net, 0, "[udp] searching server");
	// Addresses are added but not removed, so networks found earlier are asked again too.
	for (const NetworkAddress &address : NetworkFindBroadcastIPs()) { // he may have come into another network
		if (std::ranges::find(_broadcast_list, address) == _broadcast_list.end()) _broadcast_list.push_back(address);
	}
	for (const NetworkAddress &address : _broadcast_list) {
		DEBUG(net, 4, "[udp] broadcasting to %s", address.GetHostname().c_str());
		_udp_client_socket.SendPacket(ClientFindServer{}, address, true, true);
	}
}

/** As soon as it is known where it is. */
static void AskMasterServer()
{
	// Called right after a lookup begins and then in each frame, this returns here until the
	// result is there, and again once it has been used.
	if (!IsMasterServerLookedUp()) return;
	if (_master_addresses.empty()) return ShowErrorMessage(TXT_NETWORK_ERROR_NO_CONNECTION, INVALID_STRING_ID, 0, 0);
	SendToMasterServer(_udp_client_socket, ClientGetList{});
	DEBUG(net, 2, "[udp] master server queried at %s", _master_server.c_str());
}

void NetworkUDPQueryMasterServer()
{
	if (_master_server.empty())
		return ShowErrorMessage(TXT_NETWORK_ERROR_NO_CONNECTION, TXT_NETWORK_ERROR_NO_ADDRESS, 0, 0);
	LookForMasterServer();
	AskMasterServer();
}

void NetworkUDPAskServer(const NetworkAddress &address) { _udp_client_socket.SendPacket(ClientFindServer{}, address); }

/* Answers. */

static bool IsRoomForStrangers()
{
	constexpr size_t MAX_SERVERS = 1000;
	return _network_game_list.size() < MAX_SERVERS;
}

/** Asks for the names of the add-ons that nobody here knows. */
static void AskForNames(const NetworkGameInfo &info, const NetworkAddress &server)
{
	ClientGetNewGRFs unknown;
	// Add-ons that are installed are skipped, and so are those whose name was learnt from an
	// earlier answer. What remains still has the placeholder UNKNOWN_GRF_NAME.
	for (const GRFIdentifier &addon : info.grf_list) {
		if (FindGRFConfig(addon.grfid, &addon.md5sum) != nullptr) continue;
		if (*FindUnknownGRFName(addon.grfid, addon.md5sum, true) == UNKNOWN_GRF_NAME) unknown.newgrfs.push_back(addon);
	}
	if (!unknown.newgrfs.empty()) _udp_client_socket.SendPacket(unknown, server);
}

static void Receive(const ServerResponse &packet, const NetworkAddress &sender)
{
	const bool is_search_on = _network_udp_broadcast != 0 && IsRoomForStrangers();
	// A full list or a countdown at 0 shuts out new servers, but one that is listed already can
	// still update its entry.
	if (!is_search_on && NetworkGameListFind(sender) == nullptr) return;
	DEBUG(net, 4, "[udp] server response from %s", sender.GetAddressAsString().c_str());
	NetworkGameListTell(sender, packet.info);
	AskForNames(packet.info, sender);
}

static void Receive(const ServerNewGRFs &packet, const NetworkAddress &sender)
{
	if (NetworkGameListFind(sender) == nullptr) return;
	DEBUG(net, 6, "[udp] newgrf data reply from %s", sender.GetAddressAsString().c_str());
	for (const auto &[newgrf, name] : packet.names) {
		std::string *known = FindUnknownGRFName(newgrf.grfid, newgrf.md5sum, false);
		// Only the placeholder is replaced, so the first name that isn't empty stays, whatever
		// other servers say later.
		if (known != nullptr && *known == UNKNOWN_GRF_NAME && !name.empty()) *known = name;
	}
}

static void Receive(const MasterResponseList &packet, const NetworkAddress &sender)
{
	if (!IsMasterServer(sender)) return;
	for (const NetworkAddress &server : packet.servers) {
		// Room is tested for each server, so if the list fills up on the way, the rest isn't
		// asked.
		if (IsRoomForStrangers()) NetworkUDPQueryServer(server);
	}
}

void NetworkUDPHearServers()
{
	HandlePackets<ServerResponse, ServerNewGRFs, MasterResponseList>(
		_udp_client_socket, [](const auto &packet, const NetworkAddress &sender) { Receive(packet, sender); });
	AskMasterServer();
	// Counted down after the packets are handled: at 1, strangers who answer in this frame are
	// still let in.
	if (_network_udp_broadcast > 0) _network_udp_broadcast--;
	NetworkGameListRequery();
}
