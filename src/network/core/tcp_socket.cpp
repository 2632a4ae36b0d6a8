/** Sending and receiving without waiting. */
#include "network/core/tcp_socket.h"

#include <cerrno>
#include <utility>

#include <linux/sockios.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

// Each direction has its own byte buffer, so what is sent or received in part continues with the
// next call. Send_Packet only appends to to_send; Send_Packets gives the front of it to the system
// while writable is set. Recv_Packet fills received in two steps, first the size and then the rest
// of the packet. CloseConnection sets has_quit, after which packets are neither queued nor
// received, while takes_nothing stops sending alone. The descriptor stays open until the
// destructor.
static constexpr size_t MAX_BYTES_TO_SEND = 1 << 20;

// An interrupted call counts as well: nothing is lost, and the next round tries again.
static bool WouldBlock(int error) { return error == EAGAIN || error == EWOULDBLOCK || error == EINTR; }

NetworkTCPSocketHandler::~NetworkTCPSocketHandler()
{
	if (this->IsConnected()) close(this->sock);
}

void NetworkTCPSocketHandler::CloseConnection()
{
	this->has_quit = true;
	this->writable = false;
	this->to_send.clear();
	this->received.clear();
}

void NetworkTCPSocketHandler::GiveUpSending()
{
	this->takes_nothing = true;
	this->to_send = {};
}

void NetworkTCPSocketHandler::Send_Packet(const Packet &packet)
{
	if (this->has_quit || this->takes_nothing) return;
	// Looked at before the packet is added: exactly 1048576 waiting bytes still let one more in,
	// and the call after that gives up.
	if (this->to_send.size() > MAX_BYTES_TO_SEND) return this->GiveUpSending();
	this->to_send.insert(this->to_send.end(), packet.Bytes().begin(), packet.Bytes().end());
}

bool NetworkTCPSocketHandler::Send_Packets()
{
	if (!this->writable || this->takes_nothing || !this->IsConnected()) return false;
	while (!this->to_send.empty()) {
		// Without MSG_NOSIGNAL, writing to a connection that the other side has closed would raise
		// SIGPIPE and end the program.
		const ssize_t count = send(this->sock, this->to_send.data(), this->to_send.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
		if (count < 0 && WouldBlock(errno)) return true;
		if (count < 0) {
			DEBUG(net, 0, "send failed with error %d", errno);
			this->GiveUpSending();
			return false;
		}
		// Moves count bytes from waiting to sent, so BytesGiven stays the same: of 1000 waiting
		// bytes 600 may go, and 400 stay in front.
		this->sent += count;
		this->to_send.erase(this->to_send.begin(), this->to_send.begin() + count);
	}
	return true;
}

size_t NetworkTCPSocketHandler::BytesTaken() const
{
	int on_their_way = 0;
	// SIOCOUTQ tells how many bytes the other side hasn't acknowledged: 5000 sent with 1200 of
	// them left makes 3800 taken.
	ioctl(this->sock, SIOCOUTQ, &on_their_way);
	return this->sent - on_their_way;
}

bool NetworkTCPSocketHandler::ReceiveUpTo(size_t size)
{
	while (this->received.size() < size) {
		std::array<uint8_t, MAX_PACKET_SIZE> buffer;
		// Asks only for what is missing, so no byte of the following packet gets in. The buffer is
		// big enough because Recv_Packet checks the size first.
		const ssize_t count = recv(this->sock, buffer.data(), size - this->received.size(), MSG_DONTWAIT);
		if (count < 0 && WouldBlock(errno)) return false;
		// Zero means that the other side has closed its end in order.
		if (count <= 0) {
			if (count < 0 && errno != ECONNRESET) DEBUG(net, 0, "recv failed with error %d", errno);
			this->CloseConnection();
			return false;
		}
		this->received.insert(this->received.end(), buffer.begin(), buffer.begin() + count);
	}
	return true;
}

std::optional<Packet> NetworkTCPSocketHandler::Recv_Packet()
{
	if (this->has_quit || !this->IsConnected() || !this->ReceiveUpTo(2)) return std::nullopt;
	const size_t size = Packet::SizeOf({this->received[0], this->received[1]});
	// With a wrong size nobody can tell where the next packet begins, so the connection can't go
	// on.
	if (size < PACKET_HEADER_SIZE || size > MAX_PACKET_SIZE) {
		this->CloseConnection();
		return std::nullopt;
	}
	if (!this->ReceiveUpTo(size)) return std::nullopt;
	// Leaves received empty, so that the next call starts with a size again.
	return Packet::FromBytes(std::exchange(this->received, {}));
}
