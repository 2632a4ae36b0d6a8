/**
 * What is said where players look for servers. The numbers are protocol.
 *
 * Client... comes from a player who looks, Server... from a server, Master... from the master server, which knows all
 * servers that want to be known. Each packet is a datagram.
 */
#pragma once

#include "network/core/address.h"
#include "network/game_info.h"
#include "network/game_packets.h"

enum PacketUDPType : uint8_t {
	PACKET_UDP_CLIENT_FIND_SERVER,
	PACKET_UDP_SERVER_RESPONSE,
	PACKET_UDP_CLIENT_DETAIL_INFO,
	PACKET_UDP_SERVER_DETAIL_INFO,
	PACKET_UDP_SERVER_REGISTER,
	PACKET_UDP_MASTER_ACK_REGISTER,
	PACKET_UDP_CLIENT_GET_LIST,
	PACKET_UDP_MASTER_RESPONSE_LIST,
	PACKET_UDP_SERVER_UNREGISTER,
	PACKET_UDP_CLIENT_GET_NEWGRFS,
	PACKET_UDP_SERVER_NEWGRFS,
	PACKET_UDP_MASTER_SESSION_KEY,
	PACKET_UDP_END,
};

constexpr uint8_t MASTER_PROTOCOL_VERSION = 2;
constexpr uint16_t NETWORK_MASTER_SERVER_PORT = 3978;

/* Players and servers. */

using ClientFindServer = Signal<PACKET_UDP_CLIENT_FIND_SERVER>;
struct ServerResponse {
	static constexpr uint8_t TYPE = PACKET_UDP_SERVER_RESPONSE;
	NetworkGameInfo info;

	void Describe(PacketFields &fields) { this->info.Describe(fields); }
};

using ClientDetailInfo = Signal<PACKET_UDP_CLIENT_DETAIL_INFO>;
struct ServerDetailInfo {
	static constexpr uint8_t TYPE = PACKET_UDP_SERVER_DETAIL_INFO;
	std::vector<NetworkCompanyInfo> companies;

	void Describe(PacketFields &fields);
};

/** Asks for the names of add-ons that the player hasn't installed. */
struct ClientGetNewGRFs {
	static constexpr uint8_t TYPE = PACKET_UDP_CLIENT_GET_NEWGRFS;
	std::vector<GRFIdentifier> newgrfs;

	void Describe(PacketFields &fields);
};
struct ServerNewGRFs {
	static constexpr uint8_t TYPE = PACKET_UDP_SERVER_NEWGRFS;
	struct Name {
		GRFIdentifier newgrf;
		std::string name;
	};
	std::vector<Name> names;

	/** Whether there is room for one more with this name. */
	bool HasRoomFor(const std::string &name) const;
	void Describe(PacketFields &fields);
};

/* Servers and the master server. */

struct ServerRegister {
	static constexpr uint8_t TYPE = PACKET_UDP_SERVER_REGISTER;
	static constexpr const char *GREETING = "QuarvexRegister";
	std::string greeting = GREETING;
	uint8_t version = MASTER_PROTOCOL_VERSION;
	uint16_t port = 0;        ///< at which it can be joined and asked
	uint64_t session_key = 0; ///< the last that it was told

	void Describe(PacketFields &fields);
};
using MasterAckRegister = Signal<PACKET_UDP_MASTER_ACK_REGISTER>;
struct MasterSessionKey {
	static constexpr uint8_t TYPE = PACKET_UDP_MASTER_SESSION_KEY;
	uint64_t session_key = 0;

	void Describe(PacketFields &fields) { fields.Numbers(this->session_key); }
};
struct ServerUnregister {
	static constexpr uint8_t TYPE = PACKET_UDP_SERVER_UNREGISTER;
	uint8_t version = MASTER_PROTOCOL_VERSION;
	uint16_t port = 0;

	void Describe(PacketFields &fields) { fields.Numbers(this->version, this->port); }
};

/* Players and the master server. */

struct ClientGetList {
	static constexpr uint8_t TYPE = PACKET_UDP_CLIENT_GET_LIST;
	static constexpr uint8_t BOTH_FAMILIES = 2;
	uint8_t version = MASTER_PROTOCOL_VERSION;
	uint8_t list_type = BOTH_FAMILIES;

	void Describe(PacketFields &fields) { fields.Numbers(this->version, this->list_type); }
};
/** Addresses of one family. If it is cut, those that are there count. */
struct MasterResponseList {
	static constexpr uint8_t TYPE = PACKET_UDP_MASTER_RESPONSE_LIST;
	enum ListType : uint8_t { IPV4 = 1, IPV6 = 2 };
	ListType list_type = IPV4;
	std::vector<NetworkAddress> servers;

	void Describe(PacketFields &fields);
};
