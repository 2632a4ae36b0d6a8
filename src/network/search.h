/**
 * How players and servers find each other. All of it goes over UDP, where nobody needs a connection.
 *
 * A player asks everybody in his network, or the master server for all who have registered there, and then each server
 * for its game. Invariant: only answers of those who were asked change anything.
 */
#pragma once

#include "network/core/udp_socket.h"

/* A player. */

extern std::vector<NetworkAddress> _broadcast_list; ///< where everybody in a local network hears him

/** Asks a server for its game; the answer goes into the list of servers. */
void NetworkUDPAskServer(const NetworkAddress &address);
/** Once per frame, unless this is a server: hears who answers. */
void NetworkUDPHearServers();

/* A server. */

/** Answers players from now on, and registers at the master server if that is wanted. */
void NetworkUDPBeginServing();
void NetworkUDPEndServing();
/** Once per frame of its program: hears who asks. */
void NetworkUDPHearPlayers();
/** Once per frame of its game: registers again when it is time. */
void NetworkUDPAdvertise();
/** Tells the master server that the game is over. */
void NetworkUDPRemoveAdvertise();

/* Both. */

/** Looks up where the master server is, while the game goes on. */
void LookForMasterServer();
void ForgetToLookForMasterServer();
/** True once, when the answer is there. */
bool IsMasterServerLookedUp();
/** Sends it a packet, if it has been found. */
void SendToMasterServer(NetworkUDPSocketHandler &from, const Packet &packet);
bool IsMasterServer(const NetworkAddress &sender);

/** Unless the log has told of another one shortly before. */
void TellOfStrangePacket(const Datagram &datagram, bool is_known);
/** Hands on what has come for `receive(packet, sender)`, if it is one of these types. */
template <PacketType... Types, class Receiver>
void HandlePackets(NetworkUDPSocketHandler &socket, Receiver receive)
{
	for (const Datagram &datagram : socket.ReceivePackets()) {
		const auto hand_on = [&](const auto &packet) {
			receive(packet, datagram.sender);
			return true;
		};
		if (PacketTypes<Types...>::Handle(datagram.packet, hand_on).has_value()) continue;
		TellOfStrangePacket(datagram, ((datagram.packet.Type() == Types::TYPE) || ...));
	}
}
