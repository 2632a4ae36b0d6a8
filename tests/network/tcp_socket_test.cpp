/** Connections on which packets come in pieces, or don't go through. */
#include "network/core/tcp_socket.h"

#include <gtest/gtest.h>

#include <sys/socket.h>

namespace {

// The content has no length of its own: it is whatever follows the number, so it has to come last.
struct Page {
	static constexpr uint8_t TYPE = 1;
	uint32_t number = 0;
	std::vector<uint8_t> content;

	void Describe(PacketFields &fields)
	{
		fields.Numbers(this->number);
		fields.Rest(this->content);
	}
};

class Connection : public testing::Test {
protected:
	void SetUp() override
	{
		int sockets[2];
		// Two connected sockets within one process, so no network or port is needed.
		ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, sockets), 0);
		this->here.emplace(sockets[0]);
		this->there.emplace(sockets[1]);
		this->here->writable = this->there->writable = true;
	}

	// They are optional so that a test can end one side early with reset().
	std::optional<NetworkTCPSocketHandler> here;
	std::optional<NetworkTCPSocketHandler> there;
};

} // namespace

TEST_F(Connection, PutsPacketsTogether)
{
	const Packet page = Page{7, {1, 2, 3}};
	// Before each byte the packet is still incomplete, so the receiver must report nothing and yet
	// keep the pieces it has.
	for (const uint8_t byte : page.Bytes()) {
		EXPECT_FALSE(this->there->Recv_Packet().has_value());
		ASSERT_EQ(send(this->here->sock, &byte, 1, 0), 1);
	}
	const std::optional<Packet> arrived = this->there->Recv_Packet();
	ASSERT_TRUE(arrived.has_value());
	EXPECT_EQ(arrived->Read<Page>()->content, (std::vector<uint8_t>{1, 2, 3}));
}

TEST_F(Connection, KeepsWhatTheSocketDoesNotTake)
{
	constexpr uint32_t PAGES = 1000;
	for (uint32_t i = 0; i < PAGES; i++) this->here->Send_Packet(Page{i, std::vector<uint8_t>(1000)});
	EXPECT_TRUE(this->here->Send_Packets());
	EXPECT_FALSE(this->here->IsPacketQueueEmpty()) << "it takes all at once";
	// Each page read makes room in the socket for more of the queue, so sending and receiving have
	// to take turns.
	for (uint32_t i = 0; i < PAGES; i++) {
		EXPECT_TRUE(this->here->Send_Packets());
		const std::optional<Packet> page = this->there->Recv_Packet();
		ASSERT_TRUE(page.has_value());
		EXPECT_EQ(page->Read<Page>()->number, i);
	}
	EXPECT_TRUE(this->here->IsPacketQueueEmpty());
}

TEST_F(Connection, EndsWhenAllIsRead)
{
	this->there->Send_Packet(Page{7});
	EXPECT_TRUE(this->there->Send_Packets());
	this->there.reset();

	// Writing fails as the other end is closed, but its page 7 still lies unread. Only when that
	// was taken and reading finds the end has the client quit.
	this->here->Send_Packet(Page{8});
	EXPECT_FALSE(this->here->Send_Packets());
	EXPECT_FALSE(this->here->HasClientQuit());
	EXPECT_TRUE(this->here->Recv_Packet().has_value()) << "why the other one has gone";
	EXPECT_FALSE(this->here->Recv_Packet().has_value());
	EXPECT_TRUE(this->here->HasClientQuit());
}

TEST_F(Connection, EndsWithPacketsOfImpossibleSize)
{
	// The lower byte comes first: 0x05B5 is 1461. The size alone ends the connection, without
	// waiting for the rest.
	const uint8_t size[] = {0xB5, 0x05}; // 1461
	ASSERT_EQ(send(this->here->sock, size, 2, 0), 2);
	EXPECT_FALSE(this->there->Recv_Packet().has_value());
	EXPECT_TRUE(this->there->HasClientQuit());
}
