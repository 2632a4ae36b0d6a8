/**
 * Addresses: where other instances of the game are, and where this one listens.
 *
 * An address is a name or a number with a port. What the system's resolver makes of it is found out when somebody needs
 * it, and kept. Invariant: an address asks the resolver once, also when it gets no answer; who wants to try again makes
 * a new one.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <sys/socket.h>

#include "network/core/socket.h"

struct ListeningSocket;
using SocketList = std::vector<ListeningSocket>;

class NetworkAddress {
public:
	/** A name, or a number, which may stand in brackets. AF_UNSPEC takes whatever family there is. */
	explicit NetworkAddress(const std::string &hostname = {}, uint16_t port = 0, int family = AF_UNSPEC);
	/** Somebody who is there. */
	NetworkAddress(const sockaddr *address, socklen_t length);

	/** The name, or the number when there is none. */
	const std::string &GetHostname() const;
	uint16_t GetPort() const;
	void SetPort(uint16_t port);
	/** Not resolved: length 0. */
	const sockaddr *GetAddress() const;
	socklen_t GetAddressLength() const;
	bool IsFamily(int family) const;
	bool IsResolved() const { return this->address_len != 0; }
	/** "host:port", and with the family " (IPv4)" or " (IPv6)". */
	std::string GetAddressAsString(bool with_family = true) const;

	/** What all behind one line have in common: the number, of IPv6 its first 48 bits, since one home may have them. */
	std::string GetLine() const;
	/** Whether it is `netmask`, or in a range such as 10.0.0.0/8. Names are no ranges. */
	bool IsInNetmask(const std::string &netmask) const;
	/** Whether that is a number or a range of them. */
	static bool IsNetmask(const std::string &text);

	/** What the resolver finds, in its order; each is resolved. */
	std::vector<NetworkAddress> Resolve(int family, int socktype, int flags, bool tell_failure = true) const;
	/** Adds the sockets that listen there, unless they are in the list already. */
	void Listen(int socktype, SocketList &sockets) const;
	/** Begins to connect, and doesn't wait for it. */
	Socket Connect() const;

	/** Unresolved ones are equal when their names and ports are. */
	bool operator==(const NetworkAddress &other) const;

private:
	void ResolveOnce(int family) const;

	mutable std::string hostname;
	mutable sockaddr_storage address = {}; ///< before it is resolved, only family and port
	mutable socklen_t address_len = 0;
	mutable uint8_t failed_families = 0; ///< bits of those for which the resolver had no answer
};

struct ListeningSocket {
	NetworkAddress address;
	Socket socket;
};

/** The addresses that reach everybody in a local network, each with the port on which servers listen. */
std::vector<NetworkAddress> NetworkFindBroadcastIPs();
