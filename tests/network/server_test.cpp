/** What a server answers to guests who speak its language word by word, and to strangers who don't. */
#include "network/server.h"

#include <gtest/gtest.h>

#include <deque>

#include <poll.h>
#include <unistd.h>

#include "base/random_func.h"
#include "base/version.h"
#include "command/command_procs.h"
#include "command/commands.h"
#include "command/pause.h"
#include "network/core/connecter.h"
#include "network/listeners.h"
#include "network/network_func.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "support/network_game.h"
#include "worldgen/initialize_game.h"

namespace {

const std::string SMALL_GAME = std::string(SOURCE_DIR) + "/assets/title_game.sav";

/** Somebody who plays nothing, but talks to the server. */
class Guest {
public:
	Guest()
	{
		TCPConnecter connecter(NetworkAddress("127.0.0.1", NETWORK_DEFAULT_PORT));
		EXPECT_TRUE(connecter.IsFinished(PATIENCE));
		this->server.emplace(connecter.TakeSocket().Release());
		this->server->writable = true;
	}
	explicit Guest(int sock) : server(std::in_place, sock) { this->server->writable = true; }

	void Say(const Packet &packet) { this->SayAtOnce({packet}); }
	void SayAtOnce(std::initializer_list<Packet> packets)
	{
		for (const Packet &packet : packets) this->server->Send_Packet(packet);
		this->server->Send_Packets();
	}

	/** The next packet that has come; nothing when none has. */
	std::optional<Packet> Take() { return this->server->Recv_Packet(); }
	/** The next packet; nothing when the server has hung up. */
	std::optional<Packet> Hear()
	{
		for (;;) {
			std::optional<Packet> packet = this->Take();
			if (packet.has_value() || this->server->HasClientQuit()) return packet;
			pollfd state = {this->server->sock, POLLIN, 0};
			if (poll(&state, 1, PATIENCE) <= 0) return std::nullopt;
		}
	}

	/** The next packet of this type, whatever comes before; nothing when the server hangs up without it. */
	template <PacketType T>
	std::optional<T> Await()
	{
		while (const std::optional<Packet> packet = this->Hear()) {
			if (const std::optional<T> fields = packet->Read<T>()) return fields;
		}
		return std::nullopt;
	}

	/** Why he is thrown out. */
	int AwaitError()
	{
		const std::optional<ServerError> error = this->Await<ServerError>();
		return error.has_value() ? error->error : -1;
	}

	static ClientJoin Wish(CompanyID company = COMPANY_SPECTATOR)
	{
		return {std::string(_quarvex_revision).substr(0, NETWORK_REVISION_LENGTH), "Guest", company};
	}
	void Join(CompanyID company = COMPANY_SPECTATOR) { this->Say(Wish(company)); }

	/** Goes on until the map is his. */
	void TakeMap()
	{
		this->Say(ClientGetMap{_quarvex_newgrf_version});
		while (const std::optional<ServerMap> map = this->Await<ServerMap>()) {
			if (map->kind == ServerMap::END) return this->Say(ClientMapOk{});
		}
		FAIL() << "the map has no end";
	}

private:
	static constexpr int PATIENCE = 20'000; // milliseconds

	std::optional<NetworkTCPSocketHandler> server;
};

/** A connection for which the system keeps only some kilobytes: the server sees how slowly somebody reads. */
int ConnectWithSmallBuffer()
{
	const int size = 8192;
	const NetworkAddress server(
		NetworkAddress("127.0.0.1", NETWORK_DEFAULT_PORT).Resolve(AF_INET, SOCK_STREAM, 0).at(0));
	const int sock = socket(AF_INET, SOCK_STREAM, 0);
	setsockopt(sock, SOL_SOCKET, SO_RCVBUF, &size, sizeof(size));
	EXPECT_EQ(connect(sock, server.GetAddress(), server.GetAddressLength()), 0);
	return sock;
}

/** A connection from one of this machine's addresses. */
int ConnectFrom(const std::string &address)
{
	const auto find = [](const std::string &host, uint16_t port) {
		return NetworkAddress(host, port).Resolve(AF_INET, SOCK_STREAM, 0).at(0);
	};
	const NetworkAddress own = find(address, 0);
	const NetworkAddress server = find("127.0.0.1", NETWORK_DEFAULT_PORT);
	const int sock = socket(AF_INET, SOCK_STREAM, 0);
	EXPECT_EQ(bind(sock, own.GetAddress(), own.GetAddressLength()), 0);
	EXPECT_EQ(connect(sock, server.GetAddress(), server.GetAddressLength()), 0);
	return sock;
}

class Servers : public testing::Test {
protected:
	void SetUp() override
	{
		if (!HaveOwnNetwork()) GTEST_SKIP() << "this system gives nobody a network of his own";
	}

	void Serve(const std::vector<std::string> &settings = {})
	{
		this->server.emplace(std::vector<std::string>{"-v", "player:server", "-g", SMALL_GAME});
		for (const std::string &line : settings) this->server->Type(line);
		ASSERT_NE(this->server->Ask("state"), "") << this->server->Output();
	}

	std::optional<GameProcess> server;
};

/** A server in this process: time passes only while somebody waits. */
class PatientServers : public testing::Test {
protected:
	void SetUp() override
	{
		if (!HaveOwnNetwork()) GTEST_SKIP() << "this system gives nobody a network of his own";
		NetworkBeginServing();
		ASSERT_TRUE(NetworkListen());
	}
	void TearDown() override { NetworkClose(); }
};

/** Runs frames of a server in this process until somebody hears such a packet, and returns how many. */
template <PacketType T>
int FramesUntil(Guest &guest, int most = 10'000)
{
	for (int frame = 0; frame < most; frame++) {
		NetworkGameLoop();
		while (const std::optional<Packet> packet = guest.Take()) {
			if (packet->Type() == T::TYPE) return frame;
		}
	}
	return most;
}

} // namespace

TEST_F(Servers, TellWhyTheyRefuseSomebody)
{
	this->Serve({"set max_spectators 1", "set server_password sesame"});
	const std::string revision = std::string(_quarvex_revision).substr(0, NETWORK_REVISION_LENGTH);
	const struct {
		ClientJoin wish;
		const char *password;
		int error;
	} cases[] = {
		{{"0.9", "A"}, "", NETERR_WRONG_REVISION},
		{{revision, "A", CompanyID{9}}, "", NETERR_COMPANY_MISMATCH},
		{{revision, "A"}, "open", NETERR_WRONG_PASSWORD},
	};
	for (const auto &[wish, password, error] : cases) {
		Guest guest;
		guest.Say(wish);
		guest.Say(ClientGamePassword{password});
		EXPECT_EQ(guest.AwaitError(), error);
	}

	Guest first;
	first.Join();
	first.Say(ClientGamePassword{"sesame"});
	EXPECT_TRUE(first.Await<ServerWelcome>().has_value());
	Guest second;
	second.Join();
	EXPECT_EQ(second.AwaitError(), NETERR_FULL);
}

TEST_F(Servers, HavePlacesForAllWhoFollowToTheNextGame)
{
	this->Serve({"set max_spectators 1"});
	std::array<std::optional<Guest>, 3> guests;
	for (std::optional<Guest> &guest : guests) {
		guest.emplace().Join(COMPANY_FIRST);
		EXPECT_TRUE(guest->Await<ServerWelcome>().has_value());
	}
	this->server->Type("newgame");
	for (std::optional<Guest> &guest : guests) EXPECT_TRUE(guest->Await<ServerNewGame>().has_value());
	EXPECT_NE(this->server->Await("Map generated, starting game"), "") << this->server->Output();
	this->server->Type("newgame"); // before they have come
	EXPECT_NE(this->server->Await("Map generated, starting game"), "") << this->server->Output();
	for (std::optional<Guest> &guest : guests) {
		guest.emplace().Join();
		EXPECT_TRUE(guest->Await<ServerWelcome>().has_value());
	}
	Guest stranger;
	stranger.Join();
	EXPECT_EQ(stranger.AwaitError(), NETERR_FULL);
}

/** Also when they read the configuration again before it, which doesn't know that. */
TEST_F(Servers, AskForTheSamePasswordInTheNextGame)
{
	const TempDirectory home;
	home.Write("quarvex.cfg", "[network]\nreload_cfg = true\n");
	this->server.emplace(std::vector<std::string>{"-v", "player:server", "-g", SMALL_GAME}, TESTS, home.path);
	this->server->Type("set server_password sesame\nnewgame");
	EXPECT_NE(this->server->Await("Map generated, starting game"), "") << this->server->Output();
	Guest guest;
	guest.Join();
	EXPECT_TRUE(guest.Await<ServerNeedGamePassword>().has_value());
}

TEST_F(Servers, SendTheMapToOneAfterTheOther)
{
	this->Serve();
	std::array<std::optional<Guest>, 3> guests;
	for (std::optional<Guest> &guest : guests) {
		guest.emplace().Join();
		EXPECT_TRUE(guest->Await<ServerWelcome>().has_value());
	}
	for (std::optional<Guest> &guest : guests) guest->Say(ClientGetMap{_quarvex_newgrf_version});
	EXPECT_EQ(guests[0]->Await<ServerMap>().value_or(ServerMap{}).kind, ServerMap::START);
	EXPECT_EQ(guests[2]->Await<ServerWait>().value_or(ServerWait{}).waiting, 2);
	guests[0].reset();
	EXPECT_EQ(guests[1]->Await<ServerMap>().value_or(ServerMap{}).kind, ServerMap::START);
	EXPECT_EQ(guests[2]->Await<ServerWait>().value_or(ServerWait{}).waiting, 1);
}

/** As long as he is half as fast as a modem; all others wait for him only a little. */
TEST(SlowLines, GetTheMapUnlessTheyHardlyTakeIt)
{
	if (!HaveOwnNetwork()) GTEST_SKIP() << "this system gives nobody a network of his own";
	constexpr int MINUTE = 2000; // frames
	const struct {
		size_t bytes_in_frame;
		bool gets_map;
	} cases[] = {{96, true}, {32, false}};
	for (const auto &[bytes_in_frame, gets_map] : cases) {
		InitializeGame(1024, 1024, true, false); // too large to be on its way all at once
		_savegame_format = "none";
		_settings_client.gui.threaded_saves = false;
		NetworkBeginServing();
		ASSERT_TRUE(NetworkListen());
		Guest guest(ConnectWithSmallBuffer());
		guest.SayAtOnce({Guest::Wish(), ClientGetMap{_quarvex_newgrf_version}});
		const auto find = [] { return NetworkClientSocket::GetIfValid(0); };
		for (int i = 0; i < 20'000 && (find() == nullptr || find()->status < CLIENT_STATUS_MAP); i++) {
			NetworkGameLoop();
			usleep(1000); // what he says is on its way
		}
		ASSERT_NE(find(), nullptr);
		for (int frame = 1; frame < 5 * MINUTE && find() != nullptr; frame++) {
			/* The system tells the server in its own time what he has read, so the frames wait for that. */
			while (!find()->HasClientQuit() && find()->BytesTaken() < frame * bytes_in_frame) guest.Take();
			NetworkGameLoop();
		}
		EXPECT_EQ(find() != nullptr, gets_map);
		EXPECT_EQ(_pause_mode, PM_UNPAUSED); // the others play on
		if (gets_map) {
			Guest next;
			next.SayAtOnce({Guest::Wish(), ClientGetMap{_quarvex_newgrf_version}});
			EXPECT_LT(FramesUntil<ServerMap>(next), 100);
		}
		NetworkClose();
	}
}

/** Saving is much work for the server. */
TEST_F(Servers, SaveNothingForWhoHasLeft)
{
	this->Serve();
	Guest guest;
	guest.SayAtOnce({Guest::Wish(), ClientGetMap{_quarvex_newgrf_version}, ClientQuit{}});
	EXPECT_FALSE(guest.Await<ServerMap>().has_value());
}

/** Nobody can take all places by saying nothing. */
TEST_F(Servers, HaveRoomForWhoComes)
{
	this->Serve({"set server_password sesame"});
	std::deque<Guest> strangers;
	for (int i = 0; i < 255; i++) strangers.emplace_back().Join();
	Guest guest;
	guest.Join();
	EXPECT_TRUE(guest.Await<ServerNeedGamePassword>().has_value());
	EXPECT_EQ(strangers.front().AwaitError(), NETERR_FULL);
	EXPECT_TRUE(strangers.back().Await<ServerNeedGamePassword>().has_value());
}

TEST_F(PatientServers, GiveNobodyAPlaceForLongWhoWantsNoMap)
{
	const auto joins = [](Guest &guest) {
		guest.Join();
		return FramesUntil<ServerWelcome>(guest, 10) < 10;
	};
	for (const uint8_t max_spectators : {8, 255}) {
		_settings_client.network.max_spectators = max_spectators;
		std::deque<Guest> idlers;
		while (joins(idlers.emplace_back())) {} // the last one is refused; the host has a place, too
		EXPECT_EQ(idlers.size(), std::min(max_spectators, _settings_client.network.max_clients));
		for (int frame = 0; frame < 150; frame++) NetworkGameLoop();
		Guest guest;
		EXPECT_TRUE(joins(guest));
	}
}

/** Joins slowly, plays for a moment and goes; returns in how many frames nobody could play. */
static int CountPauses(Guest guest)
{
	int paused = 0;
	const auto run = [&paused](int frames) {
		for (int frame = 0; frame < frames; frame++) {
			NetworkGameLoop();
			paused += _pause_mode != PM_UNPAUSED;
		}
	};
	guest.SayAtOnce({Guest::Wish(), ClientGetMap{_quarvex_newgrf_version}});
	run(900);
	guest.SayAtOnce({ClientMapOk{}, ClientAck{_frame_counter}});
	run(10);
	EXPECT_EQ(_pause_mode, PM_UNPAUSED);
	return paused;
}

/** Also when he comes again and again. What he took while nobody waited doesn't count. */
TEST_F(PatientServers, LetNobodyHoldUpTheGameForLong)
{
	int paused = 0;
	for (int visit = 0; visit < 6; visit++) {
		_settings_client.network.pause_on_join = visit > 0;
		paused += CountPauses(Guest());
	}
	EXPECT_NEAR(paused, 2000, 100);
}

TEST_F(PatientServers, LetTheGameGoOnWhoeverComes)
{
	int paused = 0;
	for (int visit = 0; visit < 15; visit++)
		paused += CountPauses(Guest(ConnectFrom("127.0.0." + std::to_string(visit + 1))));
	EXPECT_NEAR(paused, 6000, 100);
}

/** The log tells of everybody who comes. */
TEST_F(PatientServers, HearALineOnlySoOften)
{
	const auto is_heard = [](const char *address) {
		Guest guest(ConnectFrom(address));
		guest.Join();
		return FramesUntil<ServerWelcome>(guest, 10) < 10;
	};
	for (int visit = 0; visit < 300; visit++) {
		const Guest guest;
		NetworkGameLoop();
	}
	EXPECT_FALSE(is_heard("127.0.0.1"));
	EXPECT_TRUE(is_heard("127.0.0.2"));
	for (int frame = 0; frame < 2000; frame++) NetworkGameLoop();
	EXPECT_TRUE(is_heard("127.0.0.1"));
}

/** Whoever knows the right one isn't told that it is wrong. */
TEST_F(PatientServers, HearNoPasswordForAMinuteAfterTooManyWrongOnes)
{
	_settings_client.network.server_password = _settings_client.network.rcon_password = "sesame";
	const ClientGamePassword right_one{"sesame"};
	Guest owner;
	owner.SayAtOnce({Guest::Wish(), right_one, ClientGetMap{_quarvex_newgrf_version}});
	EXPECT_LT(FramesUntil<ServerMap>(owner), 10);
	for (int i = 0; i < 20; i++) {
		Guest guest;
		guest.SayAtOnce({Guest::Wish(), ClientGamePassword{"open"}});
		EXPECT_LT(FramesUntil<ServerError>(guest), 10);
	}
	Guest guest;
	guest.SayAtOnce({Guest::Wish(), right_one});
	for (int i = 0; i < 5; i++) owner.Say(ClientRcon{"sesame", "clients"});
	EXPECT_NEAR(FramesUntil<ServerWelcome>(guest), 2000, 200);
	EXPECT_LT(FramesUntil<ServerRcon>(owner), 10);
}

/** Hundreds of them could fill a small device. */
TEST_F(PatientServers, KeepLittleOfWhatStrangersSay)
{
	_settings_client.network.server_password = "sesame";
	const NetworkAddress loopback = NetworkAddress("127.0.0.1").Resolve(AF_INET, SOCK_STREAM, 0).at(0);
	_network_newcomers[loopback.GetLine()].guesses.Add(20, 2000); // so that they have to wait
	for (const int lines : {10, 30}) {
		Guest guest;
		guest.SayAtOnce({Guest::Wish(), ClientGamePassword{"sesame"}});
		for (int i = 0; i < lines; i++) guest.Say(ClientChat{.text = std::string(800, 'x')});
		EXPECT_EQ(FramesUntil<ServerError>(guest, 100) == 100, lines == 10);
	}
}

/** It helps nobody to go and come again. */
TEST_F(Servers, LetNobodyShoutInPassing)
{
	this->Serve({"set max_clients 255", "set max_spectators 255"});
	const Packet shout = ClientChat{.text = "shout"};
	for (int i = 0; i < 100; i++) {
		Guest guest;
		guest.SayAtOnce({Guest::Wish(), shout, shout, shout, shout, shout, shout, shout, shout, shout, ClientQuit{}});
		while (guest.Hear().has_value()) {}
	}
	ASSERT_NE(this->server->Ask("state"), "") << this->server->Output();
	int shouts = 0;
	const std::string &told = this->server->Output();
	for (size_t at = 0; (at = told.find("shout", at)) != std::string::npos; at++) shouts++;
	EXPECT_LT(shouts, 450);
}

TEST_F(Servers, ThrowOutWhoDoesWhatNobodyMay)
{
	this->Serve();
	const CompanyID nobody = COMPANY_SPECTATOR;
	const struct {
		Packet packet;
		int error;
	} cases[] = {
		{ClientAck{UINT32_MAX}, NETERR_NOT_EXPECTED},
		{ClientGetMap{_quarvex_newgrf_version}, NETERR_NOT_EXPECTED},
		{ClientJoin{}, NETERR_NOT_EXPECTED},
		{ClientCommand{{nobody, CMD_PAUSE}}, NETERR_KICKED},
		{ClientCommand{{nobody, CMD_PLACE_SIGN}}, NETERR_KICKED},
		{ClientCommand{{CompanyID{0}, CMD_PLACE_SIGN}}, NETERR_COMPANY_MISMATCH},
		{ClientCommand{{nobody, CMD_COMPANY_CTRL, 2}}, NETERR_CHEATER},
		{ClientCommand{{nobody, CMD_MONEY_CHEAT}}, NETERR_NOT_EXPECTED},
	};
	for (const auto &[packet, error] : cases) {
		Guest guest;
		guest.Join();
		guest.TakeMap();
		guest.Say(packet);
		EXPECT_EQ(guest.AwaitError(), error)
			<< "packet " << static_cast<int>(packet.Type()) << "; the server says: " << this->server->Output();
	}
}

/** Whatever they say, in whatever state: they go, and the server stays. */
TEST_F(Servers, OutliveStrangers)
{
	this->Serve({"set max_clients 255", "set max_spectators 255"});
	constexpr int GUESTS = 100;
	constexpr int PACKETS = 100;
	Randomizer random;
	random.SetSeed(33);
	for (int i = 0; i < GUESTS; i++) {
		Guest guest;
		const int state = i % 4;
		if (state > 0) guest.Join();
		if (state == 2) guest.Say(ClientGetMap{_quarvex_newgrf_version});
		if (state == 3) guest.TakeMap();
		for (int j = 0; j < PACKETS; j++) {
			std::vector<uint8_t> bytes(PACKET_HEADER_SIZE + random.Next(random.Next(2) == 0 ? 8 : 900));
			for (uint8_t &byte : bytes) byte = static_cast<uint8_t>(random.Next());
			bytes[0] = static_cast<uint8_t>(bytes.size());
			bytes[1] = static_cast<uint8_t>(bytes.size() >> 8);
			bytes[2] = static_cast<uint8_t>(random.Next(PACKET_END));
			guest.Say(*Packet::FromBytes(bytes));
		}
		while (guest.Hear().has_value()) {}
	}
	EXPECT_NE(this->server->Ask("state"), "") << this->server->Output();
}
