/** What becomes of a player whose server refuses him, leaves him, or lies. */
#include "network/client.h"

#include "base/random_func.h"
#include "catalogue/texts/network.h"
#include "command/command_procs.h"
#include "command/outside.h"
#include "network/company_password.h"
#include "network/core/address.h"
#include "network/network_func.h"
#include "network/other_end.h"
#include "settings/client_settings.h"
#include "settings/switch_mode.h"
#include "support/company_world.h"
#include "support/network_game.h"

namespace {

class Players : public CompanyAndRival {
protected:
	// Puts the player into the state of one who is connected, with the server's end in the hands
	// of the test. The last connection and the last request for a switch are cleared first, so
	// that a test may join several times and see only what the newest server caused. With has_game
	// he counts as one who has the map already.
	void Join(OtherEnd &server, bool has_game = false)
	{
		NetworkClose();
		RequestSwitch({});
		_networking = true;
		_my_server = std::make_unique<NetworkServerSocket>(server.Socket());
		_my_server->has_game = has_game;
	}
};

std::vector<uint8_t> SomeBytes(size_t size) { return std::vector<uint8_t>(size, 'x'); }

} // namespace

/** The server's own record is no spectator. */
TEST_F(Players, LookOnAsLongAsThereIsRoom)
{
	OtherEnd server;
	this->Join(server, true);
	// Room for one spectator. The server's own record comes first and must not take that place;
	// Ann does.
	server.Say(ServerConfigUpdate{8, 1});
	server.Say(ServerClientInfo{CLIENT_ID_SERVER, COMPANY_SPECTATOR, "Server"});
	NetworkGameLoop();
	EXPECT_FALSE(NetworkMaxSpectatorsReached());
	server.Say(ServerClientInfo{2, COMPANY_SPECTATOR, "Ann"});
	NetworkGameLoop();
	EXPECT_TRUE(NetworkMaxSpectatorsReached());
}

TEST_F(Players, ReadWhyTheyAreInTheMenuAgain)
{
	const ServerCommand command{{this->company->index, CMD_PLACE_SIGN}, 1};
	// A hundred times the same letter is no map, which matters only in the last case below.
	const ServerMap piece{.kind = ServerMap::PIECE, .piece = SomeBytes(100)};
	// The words of a server before it hangs up, and what the player shall read. Among the lies, a
	// map announced with 150 bytes is given up when two pieces bring 200. One announced with 100
	// and filled with 100 has the right length, so it is the contents that fail, and the message
	// speaks of the map.
	const struct {
		std::vector<Packet> last_words;
		StringID text;
	} cases[] = {
		{{ServerFull{}}, TXT_NETWORK_ERROR_SERVER_FULL},
		{{ServerBanned{}}, TXT_NETWORK_ERROR_BANNED},
		{{ServerError{NETERR_WRONG_REVISION}}, TXT_NETWORK_ERROR_OTHER_VERSION},
		{{ServerError{NETERR_WRONG_PASSWORD}}, TXT_NETWORK_ERROR_PASSWORD},
		{{ServerError{NETERR_COMPANY_MISMATCH}}, TXT_NETWORK_ERROR_PROTOCOL},
		{{ServerError{NETERR_KICKED}}, TXT_NETWORK_ERROR_KICKED},
		{{ServerError{NETERR_CHEATER}}, TXT_NETWORK_ERROR_CHEATING},
		{{ServerError{NETERR_FULL}}, TXT_NETWORK_ERROR_SERVER_FULL},
		{{ServerError{NETERR_GENERAL}}, TXT_NETWORK_ERROR_CONNECTION_LOST},
		{{ServerShutdown{}}, TXT_NETWORK_ERROR_SERVER_CLOSED},
		{{ServerNewGame{}}, TXT_NETWORK_ERROR_SERVER_RESTARTS},
		{{ServerCheckNewGRFs{{{.grfid = 7}}}}, TXT_NETWORK_ERROR_NEWGRF_MISMATCH},
		{{}, TXT_NETWORK_ERROR_CONNECTION_LOST},
		/* Lies. */
		{{ClientQuit{}}, TXT_NETWORK_ERROR_CONNECTION_LOST},
		{{ServerFrame{UINT32_MAX, UINT32_MAX}}, TXT_NETWORK_ERROR_CONNECTION_LOST},
		{{command}, TXT_NETWORK_ERROR_CONNECTION_LOST},
		{{piece}, TXT_NETWORK_ERROR_CONNECTION_LOST},
		{{ServerMap{ServerMap::START, 0, 0}}, TXT_NETWORK_ERROR_CONNECTION_LOST},
		{{ServerMap{ServerMap::START, 0, UINT32_MAX}}, TXT_NETWORK_ERROR_CONNECTION_LOST},
		{{ServerMap{ServerMap::START, 0, 150}, piece, piece}, TXT_NETWORK_ERROR_CONNECTION_LOST},
		{{ServerMap{ServerMap::START, 0, 100}, piece, ServerMap{}}, TXT_NETWORK_ERROR_MAP},
	};
	for (const auto &[last_words, text] : cases) {
		OtherEnd server;
		this->Join(server);
		for (const Packet &packet : last_words) server.Say(packet);
		// All is sent and the line closed before the player looks for the first time. A single
		// loop then has to read the last words before it notices the end, or each case would just
		// tell of a lost connection.
		server.HangUp();
		NetworkGameLoop();
		EXPECT_EQ(RequestedSwitch().mode, SWITCH_MENU);
		EXPECT_EQ(RequestedSwitch().message, text) << "case " << &text - &cases[0].text;
		EXPECT_FALSE(_networking);
	}
}

TEST_F(Players, OnlyAskWhichCompaniesThereAre)
{
	OtherEnd server;
	this->Join(server);
	NetworkClient_AskForCompanies();
	NetworkGameLoop();
	EXPECT_TRUE(server.Hear<ClientCompanyInfo>().has_value());
	server.Say(ServerCompanyInfo{});
	NetworkGameLoop();
	EXPECT_FALSE(_networking);
	// Who only asked was never on his way into a game, so the connection ends without a switch to
	// the menu. The same holds for the silent server below.
	EXPECT_EQ(RequestedSwitch().mode, SWITCH_NONE);

	OtherEnd silent;
	this->Join(silent);
	NetworkClient_AskForCompanies();
	NetworkGameLoop();
	EXPECT_TRUE(_networking);
	// Moves the last sign of life into the past instead of waiting. Eleven seconds of silence are
	// enough for a question, while the test of a player in a game uses 61.
	_my_server->last_sign -= std::chrono::seconds(11);
	NetworkGameLoop();
	EXPECT_FALSE(_networking);
	EXPECT_EQ(RequestedSwitch().mode, SWITCH_NONE);
}

/** It may have to read much before its next game. */
TEST_F(Players, ComeBackToAServerThatOpensLate)
{
	if (!HaveOwnNetwork()) GTEST_SKIP() << "this system gives nobody a network of his own";
	_network_available = true;
	_settings_client.network.last_host = "127.0.0.1";
	_settings_client.network.last_port = NETWORK_DEFAULT_PORT;
	NetworkFollowServer();
	// Runs frames until the player is connected or the number is used up, so a success ends it
	// early.
	const auto look = [](int frames) {
		for (int frame = 0; frame < frames && !_networking; frame++) NetworkUDPGameLoop();
		return _networking;
	};
	// Nobody listens yet. The attempts that fail in these frames must not make him give up, or the
	// server that opens below would wait in vain.
	EXPECT_FALSE(look(500));
	SocketList server;
	NetworkAddress("127.0.0.1", NETWORK_DEFAULT_PORT).Listen(SOCK_STREAM, server);
	EXPECT_TRUE(look(200));
	EXPECT_EQ(RequestedSwitch().mode, SWITCH_NONE);
	NetworkClose();
	_network_available = false;
}

TEST_F(Players, OutliveServersThatSayAnything)
{
	Randomizer random;
	// A fixed seed makes the same packets in each run, so a failure can be repeated.
	random.SetSeed(38);
	_debug_net_level = _debug_grf_level = _debug_sl_level = -1; // they would tell of each
	OtherEnd server;
	this->Join(server, true);
	for (int i = 0; i < 10'000; i++) {
		// Half of the packets are short, and half of the bytes are below 4. Small numbers pass
		// more easily for counts and kinds, so such packets get further than pure noise would.
		std::vector<uint8_t> bytes(PACKET_HEADER_SIZE + random.Next(random.Next(2) == 0 ? 12 : 300));
		for (uint8_t &byte : bytes) byte = static_cast<uint8_t>(random.Next(random.Next(2) == 0 ? 4 : 256));
		// The header has to be right, or the rest would not reach the code that reads it. The size
		// goes low byte first: 300 is written as 44 and 1, since 1 * 256 + 44 = 300. The third
		// byte is the type.
		bytes[0] = static_cast<uint8_t>(bytes.size());
		bytes[1] = static_cast<uint8_t>(bytes.size() >> 8);
		bytes[2] = static_cast<uint8_t>(random.Next(PACKET_END));
		PacketsOfServers::Handle(*Packet::FromBytes(bytes), [&](const auto &fields) {
			// Thrown anew for each packet, so both states are tried, whatever the packet before
			// has changed.
			_my_server->has_game = random.Next(2) == 0;
			// Called directly and not through NetworkGameLoop, which closes the connection after a
			// packet that is refused. So the same socket can take all of them.
			return _my_server->Receive(fields);
		});
	}
	EXPECT_NE(_my_server, nullptr);
}

TEST_F(Players, LeaveServersThatHaveFallenSilent)
{
	OtherEnd server;
	this->Join(server, true);
	_network_join_status = JOIN_PROCESSING;
	NetworkGameLoop();
	EXPECT_TRUE(_networking);
	_my_server->last_sign -= std::chrono::seconds(61);
	NetworkGameLoop();
	EXPECT_FALSE(_networking);
	EXPECT_EQ(RequestedSwitch().message, TXT_NETWORK_ERROR_CONNECTION_LOST);
}

TEST_F(Players, NeverSendTheirCompanysPassword)
{
	SetGameOfCompanyPasswords(0x12345678, "0123456789abcdef0123456789abcdef");
	// The hash depends on the game's number and text set above as well as on the password. An
	// empty password has an empty hash, which means that there is none.
	EXPECT_EQ(GenerateCompanyPasswordHash("abc"), "8402242e7b1e93f99ceaed2ac5af3889");
	EXPECT_EQ(GenerateCompanyPasswordHash(""), "");

	OtherEnd server;
	this->Join(server, true);
	// Send_Packets is called here without the game loop, so the test says itself that the socket
	// can be written to.
	_my_server->writable = true;
	EXPECT_EQ(NetworkChangeCompanyPassword("abc"), "abc");
	// An asterisk takes the password away, and the server is sent an empty hash for it.
	EXPECT_EQ(NetworkChangeCompanyPassword("*"), "");
	_my_server->Send_Packets();
	EXPECT_EQ(server.Hear<ClientSetPassword>().value().hash, "8402242e7b1e93f99ceaed2ac5af3889");
	EXPECT_EQ(server.Hear<ClientSetPassword>().value().hash, "");
}
