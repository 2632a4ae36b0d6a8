/**
 * A socket that closes with its owner. None of the game's sockets waits for anything.
 */
#pragma once

#include <utility>

#include <unistd.h>

class Socket {
public:
	static constexpr int NO_SOCKET = -1;

	explicit Socket(int sock = NO_SOCKET) : sock(sock) {}
	Socket(Socket &&other) noexcept : sock(other.Release()) {}
	Socket &operator=(Socket &&other) noexcept
	{
		std::swap(this->sock, other.sock);
		return *this;
	}
	~Socket()
	{
		if (this->IsOpen()) close(this->sock);
	}

	bool IsOpen() const { return this->sock != NO_SOCKET; }
	int Get() const { return this->sock; }
	/** Hands it over to somebody who will close it. */
	int Release() { return std::exchange(this->sock, NO_SOCKET); }

private:
	int sock;
};
