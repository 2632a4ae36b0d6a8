/** The packets of the search that are more than a row of numbers. */
#include "network/search_packets.h"

#include <algorithm>

#include <netinet/in.h>

// Lays out the larger search packets. Each Describe serves both directions: PacketFields either
// writes the members or fills them, so the order of the calls is the order of the bytes, and
// sender and receiver can't drift apart. HasRoomFor adds up the same bytes beforehand and must
// change along with ServerNewGRFs::Describe.
static constexpr size_t MAX_NEWGRF_NAME_LENGTH = 79;

void ServerDetailInfo::Describe(PacketFields &fields)
{
	uint8_t version = NetworkCompanyInfo::VERSION;
	fields.Numbers(version);
	// When reading, the variable now holds the sender's version; another one means another layout
	// for the companies, so nothing more is read.
	if (version != NetworkCompanyInfo::VERSION) return fields.Refuse();
	const auto describe = [](PacketFields &fields, NetworkCompanyInfo &company) { company.Describe(fields); };
	fields.List<uint8_t>(this->companies, MAX_COMPANIES, describe);
}

void ClientGetNewGRFs::Describe(PacketFields &fields)
{
	fields.List<uint8_t>(this->newgrfs, NetworkGameInfo::MAX_NEWGRFS, DescribeAddOn);
}

/** The bytes that a name takes with the add-on's number. */
static size_t SizeOf(const std::string &name)
{
	// A name of 10 letters takes 4 + 16 + 10 + 1 = 31 bytes; one of 100 counts as 79, because
	// Describe cuts it there.
	return sizeof(uint32_t) + sizeof(Md5Digest) + std::min(name.size(), MAX_NEWGRF_NAME_LENGTH) + 1;
}

bool ServerNewGRFs::HasRoomFor(const std::string &name) const
{
	// The first byte is the length of the list.
	size_t size = sizeof(uint8_t) + SizeOf(name);
	for (const Name &other : this->names) size += SizeOf(other.name);
	return size <= MAX_PACKET_FIELDS_SIZE && this->names.size() < NetworkGameInfo::MAX_NEWGRFS;
}

void ServerNewGRFs::Describe(PacketFields &fields)
{
	fields.List<uint8_t>(this->names, NetworkGameInfo::MAX_NEWGRFS, [](PacketFields &fields, Name &name) {
		DescribeAddOn(fields, name.newgrf);
		fields.Text(name.name, MAX_NEWGRF_NAME_LENGTH);
	});
}

void ServerRegister::Describe(PacketFields &fields)
{
	// GREETING has exactly 15 letters, so a longer one needs a higher limit here.
	fields.Text(this->greeting, 15);
	fields.Numbers(this->version, this->port, this->session_key);
}

/** The number of a host in the order of the network, and its port. */
template <class SockAddr>
static void DescribeAddress(PacketFields &fields, NetworkAddress &server, int family, auto SockAddr::*number)
{
	SockAddr address = {};
	if (!fields.IsReading()) address = *reinterpret_cast<const SockAddr *>(server.GetAddress());
	uint16_t port = server.GetPort();
	const auto bytes = reinterpret_cast<uint8_t *>(&(address.*number));
	fields.Bytes({bytes, sizeof(address.*number)});
	fields.Numbers(port);
	if (!fields.IsReading()) return;

	// The family isn't sent with each address, so it is put in before NetworkAddress is built from
	// the bytes.
	reinterpret_cast<sockaddr &>(address).sa_family = static_cast<sa_family_t>(family);
	server = NetworkAddress(reinterpret_cast<const sockaddr *>(&address), sizeof(address));
	server.SetPort(port);
}

void MasterResponseList::Describe(PacketFields &fields)
{
	uint16_t count = static_cast<uint16_t>(this->servers.size());
	fields.Numbers(this->list_type, count);
	if (this->list_type != IPV4 && this->list_type != IPV6) return fields.Refuse();

	const size_t size = (this->list_type == IPV4 ? sizeof(in_addr) : sizeof(in6_addr)) + sizeof(uint16_t);
	// The count is only a claim: if it says 100 but 60 bytes are left, 60 / 6 = 10 IPv4 servers
	// are read.
	if (fields.IsReading()) this->servers.resize(std::min<size_t>(count, fields.BytesLeft() / size));
	for (NetworkAddress &server : this->servers) {
		if (this->list_type == IPV4) {
			DescribeAddress(fields, server, AF_INET, &sockaddr_in::sin_addr);
		} else {
			DescribeAddress(fields, server, AF_INET6, &sockaddr_in6::sin6_addr);
		}
	}
}
