/** Asking the resolver, listening, and ranges of addresses. */
#include "network/core/address.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <charconv>
#include <cstring>
#include <memory>
#include <optional>

#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "network/network_func.h"

namespace {

const char *AddressFamilyAsString(int family)
{
	switch (family) {
		case AF_UNSPEC: return "either IPv4 or IPv6";
		case AF_INET: return "IPv4";
		case AF_INET6: return "IPv6";
		default: return "unsupported";
	}
}

const char *SocketTypeAsString(int socktype)
{
	switch (socktype) {
		case SOCK_STREAM: return "tcp";
		case SOCK_DGRAM: return "udp";
		default: return "unsupported";
	}
}

/** Where a family keeps the port; null for one that has none. */
uint16_t *PortOf(sockaddr_storage &address)
{
	// An address without a family yet keeps its port where IPv4 has it, so that a port can be set
	// and read before anything is resolved.
	switch (address.ss_family) {
		case AF_UNSPEC:
		case AF_INET: return &reinterpret_cast<sockaddr_in &>(address).sin_port;
		case AF_INET6: return &reinterpret_cast<sockaddr_in6 &>(address).sin6_port;
		default: NOT_REACHED();
	}
}

/** The number of a host, from its first byte on. */
std::vector<uint8_t> NumberOf(const sockaddr *address)
{
	// The bytes are in network order, so the first holds the highest bits: 4 bytes for IPv4, 16
	// for IPv6.
	const auto copy = [](const auto &number) {
		const uint8_t *bytes = reinterpret_cast<const uint8_t *>(&number);
		return std::vector<uint8_t>(bytes, bytes + sizeof(number));
	};
	if (address->sa_family == AF_INET) return copy(reinterpret_cast<const sockaddr_in *>(address)->sin_addr);
	if (address->sa_family == AF_INET6) return copy(reinterpret_cast<const sockaddr_in6 *>(address)->sin6_addr);
	NOT_REACHED();
}

struct Netmask {
	std::vector<uint8_t> number;
	size_t prefix_length; ///< bits that count
};

std::optional<Netmask> ReadNetmask(const std::string &text)
{
	const size_t slash = text.find('/');
	std::string host = text.substr(0, slash);
	// For "[::1]" the bracket is found at 4, and the 3 characters from 1 on are "::1".
	if (host.starts_with('[')) host = host.substr(1, host.rfind(']') - 1);

	// Only numbers are taken. A host name fails at once and the resolver isn't asked over the
	// network.
	const addrinfo hints = {.ai_flags = AI_NUMERICHOST, .ai_socktype = SOCK_STREAM};
	addrinfo *found = nullptr;
	if (host.empty() || getaddrinfo(host.c_str(), nullptr, &hints, &found) != 0) return std::nullopt;
	// Frees the answer on each way out from here on.
	const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> end(found, freeaddrinfo);

	Netmask netmask{NumberOf(found->ai_addr)};
	netmask.prefix_length = netmask.number.size() * 8;
	if (slash == std::string::npos) return netmask;

	size_t length = 0;
	const char *const last = text.data() + text.size();
	const auto [end_of_number, fault] = std::from_chars(text.data() + slash + 1, last, length);
	// The number has to reach to the end of the text, so "/24x" and a bare "/" fail. "/33" fails
	// for IPv4; with it `IsInNetmask` would read behind the 4 bytes. "/0" is fine and fits any
	// address of the family.
	if (fault != std::errc() || end_of_number != last || length > netmask.prefix_length) return std::nullopt;
	netmask.prefix_length = length;
	return netmask;
}

/** Switches something on that a socket can do without. */
void SetOption(const Socket &socket, int level, int option, const char *complaint, const std::string &address)
{
	const int on = 1;
	// A failure is only logged, and the socket is used without the option.
	if (setsockopt(socket.Get(), level, option, &on, sizeof(on)) == 0) return;
	DEBUG(net, 3, "%s %s: %s", complaint, address.c_str(), std::strerror(errno));
}

/** A socket that listens there; a closed one when that fails. */
Socket ListenAt(const NetworkAddress &where, int socktype)
{
	const char *type = SocketTypeAsString(socktype);
	const sockaddr *address = where.GetAddress();
	const char *family = AddressFamilyAsString(address->sa_family);
	const std::string name = where.GetAddressAsString();

	Socket socket(::socket(address->sa_family, socktype | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
	if (!socket.IsOpen()) {
		DEBUG(net, 0, "[%s] could not create %s socket on port %s: %s", type, family, name.c_str(), strerror(errno));
		return socket;
	}
	if (socktype == SOCK_STREAM)
		SetOption(socket, IPPROTO_TCP, TCP_NODELAY, "[tcp] setting TCP_NODELAY failed for", name);
	// Has to come before `bind`. It lets a restarted server take its port again while old
	// connections on it are still running out.
	SetOption(socket, SOL_SOCKET, SO_REUSEADDR, "could not set reusable sockets for", name);
	if (address->sa_family == AF_INET6) { // IPv4 has a socket of its own
		SetOption(socket, IPPROTO_IPV6, IPV6_V6ONLY, "could not disable IPv4 over IPv6 on", name);
	}

	if (bind(socket.Get(), address, where.GetAddressLength()) != 0) {
		DEBUG(net, 1, "[%s] could not bind on %s port %s: %s", type, family, name.c_str(), strerror(errno));
		return Socket();
	}
	// Only stream sockets listen; a datagram socket can receive once it is bound.
	if (socktype == SOCK_STREAM && listen(socket.Get(), SOMAXCONN) != 0) {
		DEBUG(net, 1, "[%s] could not listen at %s port %s: %s", type, family, name.c_str(), strerror(errno));
		return Socket();
	}
	DEBUG(net, 1, "[%s] listening on %s port %s", type, family, name.c_str());
	return socket;
}

} // namespace

NetworkAddress::NetworkAddress(const std::string &hostname, uint16_t port, int family) : hostname(hostname)
{
	// "[::1]" first becomes "::1]", then is cut at 3 to "::1". Without a closing bracket `rfind`
	// gives the largest number, and the minimum keeps the whole name.
	if (this->hostname.starts_with('[')) this->hostname.erase(0, 1);
	this->hostname.resize(std::min(this->hostname.rfind(']'), this->hostname.size()));
	// The family comes before the port, as it decides where `SetPort` writes.
	this->address.ss_family = static_cast<sa_family_t>(family);
	this->SetPort(port);
}

NetworkAddress::NetworkAddress(const sockaddr *address, socklen_t length) : address_len(length)
{
	// The copy never goes beyond the storage, whatever length is given.
	std::memcpy(&this->address, address, std::min<size_t>(length, sizeof(this->address)));
}

const std::string &NetworkAddress::GetHostname() const
{
	// An address that came without a name gets its number as text on first use, and keeps it. No
	// name is looked up for it. One that isn't resolved gives the name as it was set.
	if (this->hostname.empty() && this->IsResolved()) {
		std::array<char, NI_MAXHOST> name = {};
		const auto *address = reinterpret_cast<const sockaddr *>(&this->address);
		getnameinfo(address, this->address_len, name.data(), name.size(), nullptr, 0, NI_NUMERICHOST);
		this->hostname = name.data();
	}
	return this->hostname;
}

uint16_t NetworkAddress::GetPort() const { return ntohs(*PortOf(this->address)); }
void NetworkAddress::SetPort(uint16_t port) { *PortOf(this->address) = htons(port); }

void NetworkAddress::ResolveOnce(int family) const
{
	if (this->IsResolved() || HasBit(this->failed_families, family % 8)) return;
	const std::vector<NetworkAddress> found = this->Resolve(family, SOCK_STREAM, 0, false);
	if (found.empty()) {
		SetBit(this->failed_families, family % 8);
		return;
	}
	// Only the first answer is kept. It brings its family and the port, too, as `Resolve` passes
	// the port on. When nothing was found, the address stays as it was.
	this->address = found.front().address;
	this->address_len = found.front().address_len;
}

const sockaddr *NetworkAddress::GetAddress() const
{
	// The pointer leads into this object and is good only as long as that is. Resolving may
	// replace an open family by the one that was found.
	this->ResolveOnce(this->address.ss_family);
	return reinterpret_cast<const sockaddr *>(&this->address);
}

socklen_t NetworkAddress::GetAddressLength() const
{
	this->ResolveOnce(this->address.ss_family);
	return this->address_len;
}

bool NetworkAddress::IsFamily(int family) const
{
	// While the address isn't resolved, the family asked about is the one that is looked up. For a
	// host with both, the first question therefore settles which address is kept.
	this->ResolveOnce(family);
	return this->address.ss_family == family;
}

std::string NetworkAddress::GetAddressAsString(bool with_family) const
{
	// This comes first because it resolves, which the host and the port below rely on.
	const int family = this->GetAddress()->sa_family;
	const std::string &host = this->GetHostname();
	// The brackets keep the colons of the number apart from the one before the port, as in
	// "[::1]:80".
	std::string text = family == AF_INET6 ? "[" + host + "]" : host;
	text += ":" + std::to_string(this->GetPort());
	if (with_family) text += family == AF_INET ? " (IPv4)" : family == AF_INET6 ? " (IPv6)" : " (IPv?)";
	return text;
}

std::string NetworkAddress::GetLine() const
{
	constexpr size_t LARGEST_SITE = 6; // bytes of IPv6: nobody is given a shorter prefix for himself
	if (!this->IsResolved()) return {};
	const std::vector<uint8_t> number = NumberOf(this->GetAddress());
	// These are raw bytes, not readable text. IPv4 gives all 4; of IPv6 the first 48 bits count,
	// so 2001:db8:1::5 and 2001:db8:1:2::9 give the same. The lengths keep the families apart.
	return std::string(number.begin(), number.begin() + std::min(number.size(), LARGEST_SITE));
}

bool NetworkAddress::IsNetmask(const std::string &text) { return ReadNetmask(text).has_value(); }

bool NetworkAddress::IsInNetmask(const std::string &text) const
{
	const std::optional<Netmask> netmask = ReadNetmask(text);
	// Asking for the length resolves the address; 0 means that this failed. It has to be ruled out
	// here, as `NumberOf` can't deal with an address without a family.
	if (!netmask.has_value() || this->GetAddressLength() == 0) return false;
	const std::vector<uint8_t> number = NumberOf(this->GetAddress());
	if (number.size() != netmask->number.size()) return false; // of the other family

	// Goes from the highest bit down. Bit 17 is in byte 2, where 7 - 1 = 6 picks 0x40; the
	// exclusive or leaves it set when the two differ.
	for (size_t bit = 0; bit < netmask->prefix_length; bit++) {
		if (HasBit(number[bit / 8] ^ netmask->number[bit / 8], 7 - bit % 8)) return false;
	}
	return true;
}

std::vector<NetworkAddress> NetworkAddress::Resolve(int family, int socktype, int flags, bool tell_failure) const
{
	if (this->IsResolved()) return {*this};

	std::string host = this->hostname;
	// With neither a name nor a port, the address that stands for all interfaces is written out.
	// The address's own family goes before the one asked for; when both are open, it is the IPv6
	// one.
	if (host.empty() && this->GetPort() == 0) {
		const int wanted = this->address.ss_family == AF_UNSPEC ? family : this->address.ss_family;
		host = wanted == AF_INET ? "0.0.0.0" : "::";
	}
	const std::string port = std::to_string(this->GetPort());
	const addrinfo hints = {.ai_flags = flags, .ai_family = family, .ai_socktype = socktype};
	addrinfo *found = nullptr;
	// Without a name the flags decide: with AI_PASSIVE the answer is fit for listening on all
	// interfaces, otherwise it is the loopback address.
	const int fault = getaddrinfo(host.empty() ? nullptr : host.c_str(), port.c_str(), &hints, &found);
	if (fault != 0 && tell_failure) {
		DEBUG(net, 0, "getaddrinfo for hostname \"%s\", port %s, address family %s and socket type %s failed: %s",
			this->hostname.c_str(), port.c_str(), AddressFamilyAsString(family), SocketTypeAsString(socktype),
			gai_strerror(fault));
	}
	if (fault != 0) return {};

	std::vector<NetworkAddress> result;
	// The constructor copies the bytes, so the list can be freed right after.
	for (const addrinfo *i = found; i != nullptr; i = i->ai_next) result.emplace_back(i->ai_addr, i->ai_addrlen);
	freeaddrinfo(found);
	return result;
}

void NetworkAddress::Listen(int socktype, SocketList &sockets) const
{
	const bool is_empty =
		!this->IsResolved() && this->address.ss_family == AF_UNSPEC && this->hostname.empty() && this->GetPort() == 0;
	// An entirely open address is looked up once for each family, which gives a socket for each.
	// Any other is looked up once, and listens at everything that is found.
	for (const int family : is_empty ? std::vector<int>{AF_INET, AF_INET6} : std::vector<int>{AF_UNSPEC}) {
		for (const NetworkAddress &found : this->Resolve(family, socktype, AI_PASSIVE)) {
			const auto is_it = [&found](const ListeningSocket &listener) { return listener.address == found; };
			// A place that is in the list already, from an earlier call or an earlier answer,
			// isn't bound a second time.
			if (std::ranges::any_of(sockets, is_it)) continue;
			Socket socket = ListenAt(found, socktype);
			// A place that fails is left out and the others still get their turn; the caller can
			// tell from the list what came of it.
			if (socket.IsOpen()) sockets.push_back({found, std::move(socket)});
		}
	}
}

Socket NetworkAddress::Connect() const
{
	const sockaddr *address = this->GetAddress();
	const std::string name = this->GetAddressAsString();
	Socket socket(::socket(address->sa_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
	if (!socket.IsOpen()) {
		DEBUG(net, 1, "[tcp] could not create %s socket: %s", name.c_str(), strerror(errno));
		return socket;
	}
	SetOption(socket, IPPROTO_TCP, TCP_NODELAY, "[tcp] setting TCP_NODELAY failed for", name);
	// The socket doesn't block, so EINPROGRESS is the usual answer. An open socket therefore only
	// means that connecting has begun; whether it succeeds shows later.
	if (connect(socket.Get(), address, this->GetAddressLength()) == 0 || errno == EINPROGRESS) return socket;
	DEBUG(net, 1, "[tcp] could not connect %s socket: %s", name.c_str(), strerror(errno));
	return Socket();
}

bool NetworkAddress::operator==(const NetworkAddress &other) const
{
	const socklen_t length = this->GetAddressLength();
	if (length != other.GetAddressLength()) return false;
	// Neither could be resolved, so the names and ports are all there is to compare.
	if (length == 0) return this->hostname == other.hostname && this->GetPort() == other.GetPort();
	// Family and port are among these bytes, but the names don't count: two names for one address
	// and port are equal.
	return std::memcmp(&this->address, &other.address, length) == 0;
}

std::vector<NetworkAddress> NetworkFindBroadcastIPs()
{
	std::vector<NetworkAddress> result;
	ifaddrs *interfaces = nullptr;
	if (getifaddrs(&interfaces) != 0) return result;
	for (const ifaddrs *i = interfaces; i != nullptr; i = i->ifa_next) {
		if (i->ifa_addr == nullptr || i->ifa_addr->sa_family != AF_INET) continue;
		// The flag has to be looked at first: for a point-to-point link the same field holds the
		// address of the other end.
		if ((i->ifa_flags & IFF_BROADCAST) == 0 || i->ifa_broadaddr == nullptr) continue;
		NetworkAddress address(i->ifa_broadaddr, sizeof(sockaddr_in));
		// Interfaces know no port. It is set before the search below, so that two interfaces in
		// one network give equal addresses and only one is kept.
		address.SetPort(NETWORK_DEFAULT_PORT);
		if (std::ranges::find(result, address) == result.end()) result.push_back(address);
	}
	freeifaddrs(interfaces);

	DEBUG(net, 3, "Detected broadcast addresses:");
	int number = 0;
	for (const NetworkAddress &address : result) DEBUG(net, 3, "%d) %s", number++, address.GetHostname().c_str());
	return result;
}
