/** Addresses, ranges of them, and connections that are made while the game goes on. */
#include "network/core/address.h"

#include <gtest/gtest.h>

#include <netinet/in.h>

#include "network/core/connecter.h"

namespace {

// The words are appended in the order of the calls, so comparing the whole text shows the order
// and the number of answers as well.
std::string _news;

// Writes down how its connection went. "nothing" would mean that success was reported with a
// socket that isn't open.
struct Caller : TCPConnecter {
	using TCPConnecter::TCPConnecter;
	void OnConnect(Socket socket) override { _news += socket.IsOpen() ? "connected " : "nothing "; }
	void OnFailure() override { _news += "failed "; }
};

/** Listens on a port of the loopback that nobody uses. */
NetworkAddress ListenSomewhere(SocketList &sockets)
{
	// With port 0 the system picks a free one, and getsockname tells which it was. The port is
	// listened on as long as the socket stays in the caller's list.
	NetworkAddress("127.0.0.1", 0).Listen(SOCK_STREAM, sockets);
	if (sockets.empty()) return NetworkAddress();
	sockaddr_storage address = {};
	socklen_t length = sizeof(address);
	getsockname(sockets.front().socket.Get(), reinterpret_cast<sockaddr *>(&address), &length);
	return NetworkAddress(reinterpret_cast<const sockaddr *>(&address), length);
}

} // namespace

TEST(Addresses, AreReadAndWritten)
{
	// An IPv6 host may come with brackets or without, but is written with them, since a port
	// follows. A text that is no address keeps its name and has no family.
	const struct {
		const char *host;
		int family;
		const char *text;
	} cases[] = {
		{"127.0.0.1", AF_INET, "127.0.0.1:3979 (IPv4)"},
		{"[::1]", AF_INET6, "[::1]:3979 (IPv6)"},
		{"::1", AF_INET6, "[::1]:3979 (IPv6)"},
		{"no such host", AF_UNSPEC, "no such host:3979 (IPv?)"},
	};
	for (const auto &[host, family, text] : cases) {
		const NetworkAddress address(host, 3979);
		EXPECT_EQ(address.GetAddressAsString(), text);
		EXPECT_TRUE(address.IsFamily(family)) << host;
		EXPECT_EQ(address, NetworkAddress(host, 3979));
		EXPECT_FALSE(address == NetworkAddress(host, 3980));
		EXPECT_FALSE(address == NetworkAddress("another one", 3979));
	}
}

TEST(Addresses, ShareALine)
{
	const auto line = [](const char *host) {
		const NetworkAddress address(host, 1);
		address.GetAddress();
		return address.GetLine();
	};
	// Both begin with 2001:db8:1 and differ only from the fourth group on. In the next pair the
	// third group differs, so the lines do too. With IPv4 each address has its own line.
	EXPECT_EQ(line("2001:db8:1:2::7"), line("2001:db8:1:ff::9")); // a home has many networks
	EXPECT_NE(line("2001:db8:1::7"), line("2001:db8:2::7"));
	EXPECT_NE(line("10.0.0.1"), line("10.0.0.2"));
}

TEST(Addresses, AreFoundInRanges)
{
	const struct {
		const char *address;
		const char *range;
		bool is_in;
	} cases[] = {
		{"10.1.2.3", "10.0.0.0/8", true},
		{"11.0.0.1", "10.0.0.0/8", false},
		{"10.1.2.3", "10.1.2.3", true},
		{"10.1.2.4", "10.1.2.3", false},
		{"10.1.2.4", "10.1.2.7/29", true},
		{"10.1.2.8", "10.1.2.7/29", false},
		{"10.1.2.3", "0.0.0.0/0", true},
		{"::1", "0.0.0.0/0", false},
		{"2001:db8::7", "[2001:db8::]/64", true},
		{"2001:db8:1::7", "2001:db8::/47", true},
		{"2001:db8:2::7", "2001:db8::/47", false},
	};
	for (const auto &[address, range, is_in] : cases) {
		EXPECT_TRUE(NetworkAddress::IsNetmask(range));
		EXPECT_EQ(NetworkAddress(address).IsInNetmask(range), is_in) << address << " in " << range;
	}
	for (const char *no_range : {"", "localhost", "10.0.0.0/", "10.0.0.0/33", "10.0.0.0/-1", "10.0.0.0/8x", "/8"}) {
		EXPECT_FALSE(NetworkAddress::IsNetmask(no_range)) << no_range;
		// A range that can't be read must hold nobody, even where the address before the slash is
		// the same.
		EXPECT_FALSE(NetworkAddress("10.0.0.0").IsInNetmask(no_range));
	}
}

/** The resolver may let somebody wait: only those who want to. */
TEST(Addresses, AreLookedUpByNameWhileTheGameGoesOn)
{
	constexpr int PATIENCE = 20'000; // milliseconds
	const struct {
		const char *name;
		bool is_known;
	} cases[] = {{"127.0.0.1", true}, {"localhost", true}, {"nobody.invalid", false}};
	for (const auto &[name, is_known] : cases) {
		NameLookup lookup(NetworkAddress(name, 4000), SOCK_STREAM);
		// With a time the call may wait that long; without one, as below, it only asks. Names
		// under .invalid are reserved and never exist.
		ASSERT_TRUE(lookup.IsFinished(PATIENCE)) << name;
		EXPECT_EQ(!lookup.found.empty() && lookup.found.front().GetPort() == 4000, is_known) << name;
		EXPECT_TRUE(lookup.IsFinished());
	}
	// Goes out of scope at once, without anybody asking for its result. Dropping a lookup that may
	// still be under way has to work.
	const NameLookup unwanted(NetworkAddress("localhost", 4000), SOCK_STREAM);
}

TEST(Connecters, TellWhatBecameOfThem)
{
	SocketList sockets;
	const NetworkAddress server = ListenSomewhere(sockets);
	ASSERT_EQ(sockets.size(), 1u);

	_news.clear();
	TCPConnecter::Start(std::make_unique<Caller>(server));
	while (_news.empty()) TCPConnecter::CheckCallbacks();

	// Closes the listening socket, so the next caller finds nobody at the same port.
	sockets.clear();
	TCPConnecter::Start(std::make_unique<Caller>(server));
	while (_news == "connected ") TCPConnecter::CheckCallbacks();
	EXPECT_EQ(_news, "connected failed ");

	TCPConnecter::Start(std::make_unique<Caller>(server));
	// A caller that is dropped before the callbacks are checked must not report anything, neither
	// success nor failure.
	TCPConnecter::KillAll();
	TCPConnecter::CheckCallbacks();
	EXPECT_EQ(_news, "connected failed ");
}
