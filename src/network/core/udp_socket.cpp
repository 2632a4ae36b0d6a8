/** Sending and receiving datagrams. */
#include "network/core/udp_socket.h"

#include <array>
#include <cerrno>
#include <utility>

#include "base/log.h"

// Datagrams go out and come in through one list of sockets, which Listen replaces as a whole and
// SendPacket fills by itself when it is empty. ReceivePackets empties one socket after the other
// with ReceiveNext, which keeps what parses as a packet, together with its sender, and drops the
// rest. RareLine decides whether such a drop is logged. A failure to send is logged and not
// reported to the caller.
bool RareLine::IsDue()
{
	const auto now = std::chrono::steady_clock::now();
	if (now < this->next) return false;
	this->next = now + std::chrono::minutes(1);
	return true;
}

bool NetworkUDPSocketHandler::Listen(const std::vector<NetworkAddress> &addresses)
{
	// Otherwise the old sockets would stay in the list, and keep their ports, while the new ones
	// are opened.
	this->Close();
	for (const NetworkAddress &address : addresses) address.Listen(SOCK_DGRAM, this->sockets);
	return this->IsOpen();
}

void NetworkUDPSocketHandler::SendPacket(
	const Packet &packet, const NetworkAddress &recipient, bool all, bool broadcast)
{
	if (recipient.GetAddressLength() == 0) return; // nobody knows where that is
	if (!this->IsOpen()) this->Listen({NetworkAddress()});

	for (const ListeningSocket &from : this->sockets) {
		// A socket can't send to an address of another family, such as from IPv4 to IPv6.
		if (!recipient.IsFamily(from.address.GetAddress()->sa_family)) continue;
		const int on = 1;
		// The system refuses to send to a broadcast address without this option. It stays set on
		// the socket.
		if (broadcast) setsockopt(from.socket.Get(), SOL_SOCKET, SO_BROADCAST, &on, sizeof(on));

		DEBUG(net, 7, "[udp] sendto(%s)", recipient.GetAddressAsString().c_str());
		const std::span<const uint8_t> bytes = packet.Bytes();
		const ssize_t count = sendto(from.socket.Get(), bytes.data(), bytes.size(), MSG_DONTWAIT | MSG_NOSIGNAL,
			recipient.GetAddress(), recipient.GetAddressLength());
		if (count < 0) DEBUG(net, 1, "[udp] sendto(%s) failed with: %i", recipient.GetAddressAsString().c_str(), errno);
		// One try is enough without `all`, even when it has failed.
		if (!all) return;
	}
}

/** Takes the next datagram, and adds it when it is a packet; false when none has come. */
static bool ReceiveNext(const Socket &socket, std::vector<Datagram> &received)
{
	// Static, so all sockets share the one line a minute.
	static RareLine misfit;
	// The system cuts what doesn't fit; the extra byte keeps a cut datagram from passing for one
	// of full size.
	std::array<uint8_t, MAX_PACKET_SIZE + 1> buffer; // a longer datagram is no packet
	sockaddr_storage address = {};
	socklen_t length = sizeof(address);
	auto *const from = reinterpret_cast<sockaddr *>(&address);
	const ssize_t count = recvfrom(socket.Get(), buffer.data(), buffer.size(), MSG_DONTWAIT, from, &length);
	// Any error ends the round for this socket, not only an empty queue. Zero is no end here, but
	// an empty datagram.
	if (count < 0) return false;

	const NetworkAddress sender(from, length);
	std::optional<Packet> packet = Packet::FromBytes({buffer.begin(), buffer.begin() + count});
	if (packet.has_value()) {
		received.push_back({std::move(*packet), sender});
	} else if (misfit.IsDue()) {
		DEBUG(net, 1, "received a packet with mismatching size from %s", sender.GetAddressAsString().c_str());
	}
	// Also true for a dropped one, so that it doesn't hold up those behind it.
	return true;
}

std::vector<Datagram> NetworkUDPSocketHandler::ReceivePackets()
{
	constexpr int MAX_FROM_SOCKET = 300; // about what it keeps; there may be no end of them
	std::vector<Datagram> received;
	for (const ListeningSocket &socket : this->sockets) {
		// Dropped datagrams count too. What is left waits in the system for the next call.
		for (int i = 0; i < MAX_FROM_SOCKET && ReceiveNext(socket.socket, received); i++) {}
	}
	return received;
}
