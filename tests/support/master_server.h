/**
 * A master server for tests: it lists who registers with the key that it has told him, until he signs off.
 *
 *     MasterServer master;
 *     ... // somebody sends
 *     master.Answer();
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "network/network_state.h"
#include "network/search.h"
#include "network/search_packets.h"
#include "settings/misc_settings.h"

class MasterServer {
public:
	MasterServer()
	{
		_master_server = "127.0.0.1"; // at the port that all know
		EXPECT_TRUE(this->socket.Listen({NetworkAddress("127.0.0.1", NETWORK_MASTER_SERVER_PORT)}));
	}

	/** Answers what has come; false when that is nothing. */
	bool Answer()
	{
		const std::vector<Datagram> received = this->socket.ReceivePackets();
		for (const auto &[packet, sender] : received) {
			this->last_sender = sender;
			PacketTypes<ServerRegister, ServerUnregister, ClientGetList>::Handle(
				packet, [this, from = sender](const auto &fields) { return this->Receive(fields, from); });
		}
		return !received.empty();
	}

	std::vector<NetworkAddress> servers;
	std::vector<uint32_t> asked_in; ///< the frames in which somebody wanted to register
	NetworkAddress last_sender;
	bool is_silent = false;

private:
	static constexpr uint64_t KEY = 0x0123'4567'89AB'CDEF;

	static NetworkAddress AddressOf(NetworkAddress sender, uint16_t port)
	{
		sender.SetPort(port);
		return sender;
	}

	bool Receive(const ServerRegister &packet, const NetworkAddress &sender)
	{
		EXPECT_EQ(packet.greeting, "QuarvexRegister");
		this->asked_in.push_back(_frame_counter);
		if (this->is_silent) return true;
		if (packet.session_key == KEY) {
			this->servers.push_back(AddressOf(sender, packet.port));
			this->socket.SendPacket(MasterAckRegister{}, sender);
		} else {
			this->socket.SendPacket(MasterSessionKey{KEY}, sender);
		}
		return true;
	}

	bool Receive(const ServerUnregister &packet, const NetworkAddress &sender)
	{
		std::erase(this->servers, AddressOf(sender, packet.port));
		return true;
	}

	bool Receive(const ClientGetList &, const NetworkAddress &sender)
	{
		this->socket.SendPacket(MasterResponseList{MasterResponseList::IPV4, this->servers}, sender);
		return true;
	}

	NetworkUDPSocketHandler socket;
};
