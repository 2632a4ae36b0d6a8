/**
 * Packets without a connection, each in a datagram of its own.
 *
 * Datagrams get lost, and come from anybody who likes: whatever matters is asked again, and no answer is believed that
 * nobody has asked for. Nothing here waits.
 */
#pragma once

#include <chrono>
#include <vector>

#include "network/core/address.h"
#include "network/core/packet.h"

struct Datagram {
	Packet packet;
	NetworkAddress sender;
};

/** A line of the log that strangers can cause. They could fill the disk with it, so it comes once a minute. */
class RareLine {
public:
	bool IsDue();

private:
	std::chrono::steady_clock::time_point next;
};

class NetworkUDPSocketHandler {
public:
	/** Opens a socket for each of these addresses that works; false when none does. */
	bool Listen(const std::vector<NetworkAddress> &addresses);
	void Close() { this->sockets.clear(); }
	bool IsOpen() const { return !this->sockets.empty(); }

	/**
	 * Sends a packet from the first socket of the recipient's family, or from `all` of them. Who has no socket yet gets
	 * some at any port. With `broadcast` the recipient may be the address of a whole network.
	 */
	void SendPacket(const Packet &packet, const NetworkAddress &recipient, bool all = false, bool broadcast = false);
	/** The packets that have come. */
	std::vector<Datagram> ReceivePackets();

private:
	SocketList sockets;
};
