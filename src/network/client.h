/**
 * The player's side of a network game: his connection to the server.
 *
 * Each packet that a server may send has a `Receive`, as in `network/server.h`.
 */
#pragma once

#include <memory>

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
};

/** Nothing on a server, and for whoever plays alone. */
extern std::unique_ptr<NetworkServerSocket> _my_server;
