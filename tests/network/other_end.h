/** The other end of a connection that is tested: it says what it likes, and hears what is sent. */
#pragma once

#include <gtest/gtest.h>

#include <array>

#include <sys/socket.h>

#include "network/core/tcp_socket.h"

class OtherEnd {
public:
	OtherEnd() : sockets(MakePair()), line(this->sockets[1]) { this->line.writable = true; }

	/** For the connection that is tested, which closes it. */
	int Socket() const { return this->sockets[0]; }
	void Say(const Packet &packet)
	{
		this->line.Send_Packet(packet);
		this->line.Send_Packets();
	}
	void HangUp() { shutdown(this->sockets[1], SHUT_RDWR); }

	/** The next packet of this type that has come; nothing when there is none. */
	template <PacketType T>
	std::optional<T> Hear()
	{
		while (const std::optional<Packet> packet = this->line.Recv_Packet()) {
			if (const std::optional<T> fields = packet->Read<T>()) return fields;
		}
		return std::nullopt;
	}

private:
	static std::array<int, 2> MakePair()
	{
		std::array<int, 2> sockets = {};
		EXPECT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, sockets.data()), 0);
		return sockets;
	}

	const std::array<int, 2> sockets;
	NetworkTCPSocketHandler line;
};
