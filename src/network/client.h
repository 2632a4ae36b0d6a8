/**
 * The player's side of a network game: his connection to the server.
 *
 * Each packet that a server may send has a `Receive`, as in `network/server.h`.
 */
#pragma once

#include <chrono>
#include <memory>
#include <string>

#include "files/fileio.h"
#include "network/core/tcp_socket.h"
#include "network/game_packets.h"
#include "network/network_state.h"

struct NetworkServerSocket : NetworkTCPSocketHandler {
	using NetworkTCPSocketHandler::NetworkTCPSocketHandler;

	/* Joining. */
	NetworkRecvStatus Receive(const ServerFull &packet);
	NetworkRecvStatus Receive(const ServerBanned &packet);
	NetworkRecvStatus Receive(const ServerCompanyInfo &packet);
	NetworkRecvStatus Receive(const ServerCheckNewGRFs &packet);
	NetworkRecvStatus Receive(const ServerNeedGamePassword &packet);
	NetworkRecvStatus Receive(const ServerNeedCompanyPassword &packet);
	NetworkRecvStatus Receive(const ServerWelcome &packet);
	NetworkRecvStatus Receive(const ServerWait &packet);
	NetworkRecvStatus Receive(const ServerMap &packet);
	/* Playing. */
	NetworkRecvStatus Receive(const ServerFrame &packet);
	NetworkRecvStatus Receive(const ServerSync &packet);
	NetworkRecvStatus Receive(const ServerCommand &packet);
	NetworkRecvStatus Receive(const ServerChat &packet);
	NetworkRecvStatus Receive(const ServerRcon &packet);
	/* Who plays, and how. */
	NetworkRecvStatus Receive(const ServerClientInfo &packet);
	NetworkRecvStatus Receive(const ServerJoin &packet);
	NetworkRecvStatus Receive(const ServerMove &packet);
	NetworkRecvStatus Receive(const ServerCompanyUpdate &packet);
	NetworkRecvStatus Receive(const ServerConfigUpdate &packet);
	NetworkRecvStatus Receive(const ServerQuit &packet);
	NetworkRecvStatus Receive(const ServerErrorQuit &packet);
	/* The end. */
	NetworkRecvStatus Receive(const ServerError &packet);
	NetworkRecvStatus Receive(const ServerShutdown &packet);
	NetworkRecvStatus Receive(const ServerNewGame &packet);

	std::chrono::steady_clock::time_point last_sign = std::chrono::steady_clock::now(); ///< of the server
	bool has_game = false;                 ///< his game runs here; before, it has no frames
	StringID farewell = INVALID_STRING_ID; ///< why the connection ends, if that is known

private:
	NetworkRecvStatus BeginMap(const ServerMap &packet);
	NetworkRecvStatus AddToMap(const ServerMap &packet);
	NetworkRecvStatus LoadMap();

	std::unique_ptr<TemporaryFile> map; ///< while it comes
	uint64_t next_ack = 0;              ///< the first frame that the server shall hear of
};

/** Nothing on a server, and for whoever plays alone. */
extern std::unique_ptr<NetworkServerSocket> _my_server;

void NetworkSendToServer(const Packet &packet);

/** The server has taken the connection: asks to join its game. */
void NetworkClient_Connected();
/** The same for somebody who only wants to know which companies there are. */
void NetworkClient_AskForCompanies();

/** What a server asks for before it lets somebody in. */
enum NetworkPasswordType : uint8_t {
	PASSWORD_GAME,
	PASSWORD_COMPANY,
};
/** Answers that with what the player has typed. */
void NetworkClientSendPassword(NetworkPasswordType type, const std::string &password);

/* How this player wants to join. */
extern CompanyID _network_join_as; ///< or COMPANY_NEW_COMPANY
extern std::string _network_join_server_password;
extern std::string _network_join_company_password;

/** What he waits for. */
enum JoinStatus : uint8_t {
	JOIN_CONNECTING,
	JOIN_AUTHORIZING,
	JOIN_WAITING, ///< others get the map first
	JOIN_DOWNLOADING,
	JOIN_PROCESSING,
	JOIN_REGISTERING,  ///< for his new company
	JOIN_COMPANY_INFO, ///< he only asks which companies there are
};
extern JoinStatus _network_join_status;
extern uint8_t _network_join_waiting; ///< players who wait for the map, with this one
extern uint32_t _network_join_bytes;  ///< of the map that have come
extern uint32_t _network_join_bytes_total;

/* What the server allows. */
extern uint8_t _network_server_max_companies;
extern uint8_t _network_server_max_spectators;
