/**
 * Connections that carry packets, in both directions and in order.
 *
 * Nothing here waits: what the socket doesn't take now is sent later, and a packet that has come in part is completed
 * later. Invariant: a connection that ends only says so. Its owner frees it after the loop that reads from it, since
 * what is read can end it.
 */
#pragma once

#include <optional>
#include <vector>

#include "network/core/packet.h"

class NetworkTCPSocketHandler {
public:
	static constexpr int NO_SOCKET = -1;

	/** Takes over an open socket, or gets one later. */
	explicit NetworkTCPSocketHandler(int sock = NO_SOCKET) : sock(sock) {}
	~NetworkTCPSocketHandler();
	NetworkTCPSocketHandler(const NetworkTCPSocketHandler &) = delete;
	NetworkTCPSocketHandler &operator=(const NetworkTCPSocketHandler &) = delete;

	bool IsConnected() const { return this->sock != NO_SOCKET; }
	/** It has ended: by the other side, by a failure, or here. */
	bool HasClientQuit() const { return this->has_quit; }
	/** Ends it. What waits to be sent is lost. */
	void CloseConnection();

	/** Puts a packet behind those that wait to be sent. Whoever lets a megabyte wait gets nothing any more. */
	void Send_Packet(const Packet &packet);
	/**
	 * Sends what the socket takes; false when it takes nothing any more. The other side may have said why, so the
	 * connection goes on until all that has arrived is read.
	 */
	bool Send_Packets();
	bool TakesNothing() const { return this->takes_nothing; }
	bool IsPacketQueueEmpty() const { return this->to_send.empty(); }
	/** How many bytes were given to be sent so far, and how many of them have reached the other side. */
	size_t BytesGiven() const { return this->sent + this->to_send.size(); }
	size_t BytesTaken() const;

	/** The next packet; nothing as long as it isn't complete, and after the end. */
	std::optional<Packet> Recv_Packet();

	int sock;
	bool writable = false; ///< the last poll found that it takes something

private:
	void GiveUpSending();
	/** Receives the next packet up to this size; false when not all of it is here. */
	bool ReceiveUpTo(size_t size);

	std::vector<uint8_t> to_send;
	size_t sent = 0;               ///< bytes that the system has got; they may still be on their way
	std::vector<uint8_t> received; ///< of the next packet
	bool has_quit = false;
	bool takes_nothing = false; ///< sending has failed, or never ends
};
