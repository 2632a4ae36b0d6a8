/** The packets of a game, as they travel. */
#include "network/game_packets.h"

#include <set>
#include <string_view>

#include <gtest/gtest.h>

namespace {

using Bytes = std::vector<uint8_t>;

constexpr CompanyID COMPANY{1};

NetworkCompanyInfo MakeCompany()
{
	// 1950 is 0x079e and 700 is 0x02bc; in the table they are 9e070000 and bc02, low byte first.
	// The -1 fills eight bytes with ff.
	return {COMPANY, "Ada", 1950, 0x1122, -1, 3, 700, true, {{1, 2, 3, 4, 5}, {6, 7, 8, 9, 10}, false}};
}

/** All types, in the order of their numbers, and the fields behind size and type. */
const struct {
	Packet packet;
	// Written for Compose: pairs of hexadecimal digits, and texts in quotes without their closing
	// zero, which stands behind them as 00.
	const char *fields;
} _packets[] = {
	{ServerFull{}, ""},
	{ServerBanned{}, ""},
	{ClientJoin{"1.0", "Ada", COMPANY_NEW_COMPANY, 7}, "'1.0' 00 'Ada' 00 fe 07"},
	{ServerError{NETERR_KICKED}, "0c"},
	{ClientCompanyInfo{}, ""},
	{ServerCompanyInfo{MakeCompany(), "Bo, Cy"},
		"06 01 01 'Ada' 00 9e070000 2211000000000000 ffffffffffffffff 0300000000000000 bc02 01"
		"0100 0200 0300 0400 0500 0600 0700 0800 0900 0a00 00 'Bo, Cy' 00"},
	{ServerClientInfo{3, COMPANY, "Ada"}, "03000000 01 'Ada' 00"},
	{ServerNeedGamePassword{}, ""},
	{ServerNeedCompanyPassword{0x01020304, "id"}, "04030201 'id' 00"},
	{ClientGamePassword{"open"}, "'open' 00"},
	{ClientCompanyPassword{"0f"}, "'0f' 00"},
	{ServerWelcome{2, 0x01020304, "id"}, "02000000 04030201 'id' 00"},
	{ClientGetMap{0x01080000}, "00000801"},
	{ServerWait{4}, "04"},
	{ServerMap{ServerMap::START, 500, 70'000}, "00 f4010000 70110100"},
	{ServerMap{ServerMap::PIECE, 0, 0, {1, 2, 3}}, "01 010203"},
	{ServerMap{ServerMap::END}, "02"},
	{ClientMapOk{}, ""},
	{ServerJoin{2}, "02000000"},
	{ServerFrame{500, 510}, "f4010000 fe010000"},
	{ServerSync{500, 0x01020304}, "f4010000 04030201"},
	{ClientAck{500}, "f4010000"},
	{ClientCommand{{COMPANY, 0x12340005, 6, 7, 8, "Sign", 12}}, "01 05003412 06000000 07000000 08000000 'Sign' 00 0c"},
	{ServerCommand{{COMPANY, 5, 6, 7, 8, "", 0}, 500, true},
		"01 05000000 06000000 07000000 08000000 00 00 f4010000 01"},
	{ClientChat{NACT_CHAT_CLIENT, DEST_CLIENT, 3, "Hi", 0}, "05 02 03000000 'Hi' 00 0000000000000000"},
	{ServerChat{NACT_GIVE_MONEY, 2, true, "", 1000}, "06 02000000 01 00 e803000000000000"},
	{ClientSetPassword{"0f"}, "'0f' 00"},
	{ClientSetName{"Ada"}, "'Ada' 00"},
	{ClientQuit{}, ""},
	{ClientError{NETERR_DESYNC}, "01"},
	{ServerQuit{2}, "02000000"},
	{ServerErrorQuit{2, NETERR_CONNECTION_LOST}, "02000000 03"},
	{ServerShutdown{}, ""},
	{ServerNewGame{}, ""},
	{ServerRcon{6, "done"}, "0600 'done' 00"},
	{ClientRcon{"open", "kick 2"}, "'open' 00 'kick 2' 00"},
	{ServerCheckNewGRFs{{{0x01020304, {1, 2}}, {5}}},
		"02 04030201 01020000000000000000000000000000 05000000 00000000000000000000000000000000"},
	{ClientNewGRFsChecked{}, ""},
	{ServerMove{2, COMPANY_SPECTATOR}, "02000000 ff"},
	{ClientMove{COMPANY, "0f"}, "01 '0f' 00"},
	{ServerCompanyUpdate{0x4001}, "0140"},
	{ServerConfigUpdate{15, 10}, "0f 0a"},
};

/** A packet from hexadecimal digits and texts in quotes. */
Bytes Compose(uint8_t type, std::string_view fields)
{
	// The size is not known yet, so its two bytes are filled in at the end.
	Bytes bytes = {0, 0, type};
	while (!fields.empty()) {
		size_t length = 1;
		if (fields[0] == '\'') {
			// In 'Ada' the closing quote is at 4: the characters 1 to 3 are copied, and length
			// becomes 5, so that both quotes are removed with them.
			length = fields.find('\'', 1);
			bytes.insert(bytes.end(), fields.begin() + 1, fields.begin() + length++);
		} else if (fields[0] != ' ') {
			length = 2;
			bytes.push_back(static_cast<uint8_t>(std::stoul(std::string(fields.substr(0, length)), nullptr, 16)));
		}
		fields.remove_prefix(length);
	}
	// The size counts its own two bytes and the type: a packet without fields has 03 00 in front.
	bytes[0] = static_cast<uint8_t>(bytes.size());
	bytes[1] = static_cast<uint8_t>(bytes.size() >> 8);
	return bytes;
}

Bytes BytesOf(const Packet &packet) { return {packet.Bytes().begin(), packet.Bytes().end()}; }

/** What whoever understands the packet would write himself; nothing when he refuses it. */
std::optional<Bytes> ReadAndWrite(const Bytes &bytes)
{
	const std::optional<Packet> packet = Packet::FromBytes(bytes);
	if (!packet.has_value()) return std::nullopt;
	const auto write = [](const auto &fields) { return BytesOf(fields); };
	// Packets that clients send are tried first, and when that gives nothing, those of servers. So
	// the result is empty only if neither side understands the packet.
	const std::optional<Bytes> by_server = PacketsOfClients::Handle(*packet, write);
	return by_server.has_value() ? by_server : PacketsOfServers::Handle(*packet, write);
}

void SetSize(Bytes &packet, size_t size)
{
	// The size is written before the packet is cut, as with fewer than two bytes left there would
	// be no place for it. When the packet grows, resize adds zeros, on which the test of cut
	// packets relies.
	packet[0] = static_cast<uint8_t>(size);
	packet[1] = static_cast<uint8_t>(size >> 8);
	packet.resize(size);
}

TEST(GamePackets, GoThroughMemoryAndBack)
{
	std::set<int> types;
	for (const auto &[packet, fields] : _packets) {
		SCOPED_TRACE(testing::Message() << "type " << int{packet.Type()});
		EXPECT_EQ(BytesOf(packet), Compose(packet.Type(), fields));
		EXPECT_EQ(ReadAndWrite(BytesOf(packet)), BytesOf(packet));
		// The three rows of ServerMap count as one type in the set.
		types.insert(packet.Type());
	}
	EXPECT_EQ(types.size(), size_t{PACKET_END}) << "a new packet gets a row above";
}

TEST(GamePackets, AreRefusedWhenCutUnlessOnlyTheLastTextIsShorter)
{
	for (const auto &[packet, fields] : _packets) {
		for (size_t size = 0; size < packet.Bytes().size(); size++) {
			SCOPED_TRACE(testing::Message() << "type " << int{packet.Type()} << " cut to " << size);
			Bytes cut = BytesOf(packet);
			SetSize(cut, size);
			const std::optional<Bytes> understood = ReadAndWrite(cut);
			// A cut packet may be refused, or be whole in itself, as a piece of a map with fewer
			// bytes is.
			if (!understood.has_value() || *understood == cut) continue;
			// "Ada" in ClientSetName makes 7 bytes. Cut to 5 it is read as "Ad" and written with
			// its zero as 6, which is what the cut packet becomes here.
			SetSize(cut, size + 1); // the zero behind the text
			EXPECT_EQ(*understood, cut);
		}
	}
}

} // namespace
