/** Players and servers find each other. */
#include <gtest/gtest.h>

#include <functional>
#include <random>

#include "base/version.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "network/network_gamelist.h"
#include "network/search.h"
#include "network/search_packets.h"
#include "settings/client_settings.h"
#include "settings/config_file.h"
#include "support/add_on_game.h"
#include "support/damages.h"
#include "support/fresh_game.h"
#include "support/master_server.h"
#include "support/network_game.h"
#include "window/window.h"

namespace {

// Player and server mostly run in this one process and talk by UDP over the loopback network,
// sharing globals such as _network_game_list and _all_grfs. Nothing moves by itself: a test asks,
// then NetworkUDPHearPlayers lets the server answer, and NetworkUDPHearServers lets the player
// take the answer; Look does both in this order. Stranger and Bytes make senders and packets by
// hand, MasterServer plays the master server, and GameProcess runs a server as a program of its
// own. SetUp and TearDown empty the shared lists between tests.
const std::string SMALL_GAME = SOURCE_DIR + std::string("/assets/title_game.sav");
const NetworkAddress OWN_SERVER("127.0.0.1", 3979);

class Search : public testing::Test {
protected:
	void SetUp() override
	{
		if (!HaveOwnNetwork()) GTEST_SKIP() << "this system gives nobody a network of his own";
		Look(300); // what another test has asked is over
		_network_game_list.clear();
	}
	void TearDown() override
	{
		// A server that went on listening would keep the port and answer the questions of the next
		// test.
		NetworkUDPEndServing();
		_master_server.clear();
		_broadcast_list.clear();
	}

	/** Runs the program of a player until nobody says anything new to him. */
	static void Look(int frames = 3)
	{
		for (int i = 0; i < frames; i++) {
			// The server comes first, so that a question and its answer fit into one round.
			NetworkUDPHearPlayers(); // the server, which is here, too
			NetworkUDPHearServers();
		}
	}
};

/** Somebody who says what the test likes. */
class Stranger {
public:
	explicit Stranger(uint16_t port) : address("127.0.0.1", port) { this->address.Listen(SOCK_DGRAM, this->sockets); }

	/** Who has sent him something; nothing when nobody has. */
	std::optional<NetworkAddress> WhoAsks() const
	{
		std::array<char, MAX_PACKET_SIZE> buffer;
		sockaddr_storage sender = {};
		socklen_t length = sizeof(sender);
		auto *const from = reinterpret_cast<sockaddr *>(&sender);
		const auto &socket = this->sockets.front().socket;
		// Takes one datagram and drops what it says, so several questions need several calls. It
		// doesn't wait, and an empty datagram counts as none.
		const bool has_come = recvfrom(socket.Get(), buffer.data(), buffer.size(), MSG_DONTWAIT, from, &length) > 0;
		return has_come ? std::optional(NetworkAddress(from, length)) : std::nullopt;
	}
	void Say(std::span<const uint8_t> bytes, const NetworkAddress &to) const
	{
		const int socket = this->sockets.front().socket.Get();
		sendto(socket, bytes.data(), bytes.size(), 0, to.GetAddress(), to.GetAddressLength());
	}
	void Say(const Packet &packet, const NetworkAddress &to) const { this->Say(packet.Bytes(), to); }

	const NetworkAddress address;

private:
	SocketList sockets;
};

/** The bytes of a packet, written by hand. */
struct Bytes : std::vector<uint8_t> {
	using std::vector<uint8_t>::vector;
	Bytes &operator<<(const std::string &text)
	{
		// The zero behind the text goes along, since it ends a text in a packet.
		this->insert(this->end(), text.c_str(), text.c_str() + text.size() + 1);
		return *this;
	}
	Bytes &operator<<(const Bytes &more)
	{
		this->insert(this->end(), more.begin(), more.end());
		return *this;
	}
	Packet ToPacket(uint8_t type) const
	{
		// The size counts the header, too, and its low byte comes first: 300 bytes of fields make
		// 303, written as 47, 1.
		const size_t size = this->size() + PACKET_HEADER_SIZE;
		Bytes whole{static_cast<uint8_t>(size), static_cast<uint8_t>(size >> 8), type};
		return *Packet::FromBytes(whole << *this);
	}
};

} // namespace

TEST_F(Search, ListsServersOfAllVersions)
{
	// One add-on: its id and sixteen sevens. The last part needs round brackets, as braces would
	// make two bytes of it, 16 and 7.
	const Bytes addons = Bytes{1} << Bytes{'T', 'E', 'S', 'T'} << Bytes(16, 7);
	const Bytes new_dates{0xDE, 0xB3, 0x0A, 0, 0xFF, 0xFF, 0xFF, 0xFF}; // 701406; before all time
	// The one in the middle is how many companies there are.
	const Bytes companies{8, 2, 5};
	// The fields of version 1, which the later ones keep at their end. From version 3 on the dates
	// stand further in front, so those cases pass no old ones. Landscape 4 is out of range and is
	// read as temperate.
	const auto rest = [](const Bytes &old_dates) {
		return Bytes{} << "Ann's" << _quarvex_revision << Bytes{36, 1, 16, 3, 1} << old_dates << "Hills"
					   << Bytes{0, 1, 0, 2, 4, 1};
	};
	// Two numbers of 16 bits, counted from day 701265: 100 gives 701365, and 0 gives 701265
	// itself.
	const Bytes old_dates{100, 0, 0, 0};

	// Each version puts its new fields in front of those of the one before. Version 1 tells
	// nothing of companies, so their count stays 0. Version 4 names an add-on that the player
	// lacks, so he can't join.
	const struct {
		uint8_t version;
		Bytes fields;
		Date game_date;
		Date start_date;
		uint8_t companies;
		size_t addons;
		bool joinable;
	} cases[] = {
		{1, rest(old_dates), 701365, 701265, 0, 0, true},
		{2, Bytes{} << companies << rest(old_dates), 701365, 701265, 2, 0, true},
		{3, Bytes{} << new_dates << companies << rest({}), 701406, 0, 2, 0, true},
		{4, Bytes{} << addons << new_dates << companies << rest({}), 701406, 0, 2, 1, false},
	};
	for (const auto &wanted : cases) {
		SCOPED_TRACE(static_cast<int>(wanted.version));
		const Stranger server(4000 + wanted.version);
		NetworkUDPQueryServer(server.address);
		// Asking puts the server into the list at once; it is online when it has answered.
		EXPECT_FALSE(NetworkGameListFind(server.address)->online);
		const std::optional<NetworkAddress> player = server.WhoAsks();
		ASSERT_TRUE(player.has_value());
		const Bytes record = Bytes{wanted.version} << wanted.fields;
		server.Say(record.ToPacket(PACKET_UDP_SERVER_RESPONSE), *player);
		NetworkUDPHearServers();

		const NetworkGameList *found = NetworkGameListFind(server.address);
		ASSERT_TRUE(found->online && found->version_ok);
		EXPECT_EQ(found->joinable, wanted.joinable);
		const NetworkGameInfo &info = found->info;
		EXPECT_EQ(info.server_name, "Ann's");
		EXPECT_EQ(info.game_date, wanted.game_date);
		EXPECT_EQ(info.start_date, wanted.start_date);
		EXPECT_EQ(info.company_count, wanted.companies);
		EXPECT_EQ(info.grf_list.size(), wanted.addons);
		EXPECT_TRUE(info.has_password && info.is_dedicated);
		EXPECT_EQ(info.client_limit, 16);
		EXPECT_EQ(info.spectator_count, 1);
		EXPECT_EQ(info.map_name, "Hills");
		EXPECT_EQ(info.map_width, 256);
		EXPECT_EQ(info.map_height, 512);
		EXPECT_EQ(info.language, 0); // there are 36
		EXPECT_EQ(info.landscape, CLIMATE_TEMPERATE);
	}

	/* Of a version that comes later, only that it is there. */
	const Stranger newer(4005);
	NetworkUDPQueryServer(newer.address);
	// These fields are too few for a record, but they count as an answer. The name stays what it
	// was before, the address.
	newer.Say((Bytes{5} << companies).ToPacket(PACKET_UDP_SERVER_RESPONSE), *newer.WhoAsks());
	NetworkUDPHearServers();
	const NetworkGameList *found = NetworkGameListFind(newer.address);
	EXPECT_TRUE(found->online && !found->version_ok && !found->joinable);
	EXPECT_EQ(found->info.server_name, "127.0.0.1:4005 (IPv4)");
}

TEST_F(Search, FindsWhoPlaysInTheLocalNetwork)
{
	GameProcess server({"-v", "player:server", "-g", SMALL_GAME});
	// Waits until the program answers, because the player asks just once below, and a question to
	// a port where nobody listens is lost.
	ASSERT_NE(server.Ask("frame"), "") << server.Output();
	_broadcast_list = {NetworkAddress("127.255.255.255", 3979)};
	NetworkUDPSearchGame();
	// Five seconds at most: 250 times 20 milliseconds.
	for (int i = 0; i < 250 && _network_game_list.empty(); i++) {
		NetworkUDPHearServers();
		usleep(20'000);
	}
	ASSERT_EQ(_network_game_list.size(), 1u) << server.Output();
	const NetworkGameList &found = _network_game_list.front();
	// The entry has the address from which the answer came, not the broadcast address that was
	// asked.
	EXPECT_EQ(found.address, OWN_SERVER);
	EXPECT_TRUE(found.online && found.joinable);
	EXPECT_EQ(found.info.server_name, "Unnamed Server");
	EXPECT_EQ(found.info.revision, std::string(_quarvex_revision).substr(0, 14));
}

TEST_F(Search, TellsWhichAddOnsAreMissing)
{
	AddOnGame game;
	game.Use(R"(add_on "ONE1" "Fast trains" "For tests")");
	game.Use(R"(add_on "TWO2" "Slow trains" "For tests")");
	ScanNewGRFFiles();
	NetworkUDPBeginServing();
	NetworkUDPQueryServer(OWN_SERVER);
	Look();
	const NetworkGameList *server = NetworkGameListFind(OWN_SERVER);
	ASSERT_TRUE(server->online);
	EXPECT_TRUE(server->joinable);

	/* A player who lacks one of them; the server has it again when it is asked for the name. */
	std::unique_ptr<GRFConfig> missing = std::move(_all_grfs.front());
	_all_grfs.erase(_all_grfs.begin());
	// Compares the servers in the list with the player's add-ons again, without asking them anew.
	NetworkAfterNewGRFScan();
	EXPECT_FALSE(server->joinable);
	NetworkUDPQueryServer(OWN_SERVER);
	// Both sides share _all_grfs, so the add-on has to go in and out. In this round the player
	// hears of it while he lacks it, and asks for its name. It is back before the server hears
	// that question, and out again before the player's view is taken.
	Look(1);
	_all_grfs.push_back(std::move(missing));
	Look();
	missing = std::move(_all_grfs.back());
	_all_grfs.pop_back();
	const GRFConfigList shown = GetNewGRFsOfServer(server->info);
	ASSERT_EQ(shown.size(), 2u);
	EXPECT_EQ(shown[0]->name, "Fast trains");
	EXPECT_EQ(shown[0]->status, GRF_STATUS_NOT_FOUND);
	EXPECT_EQ(shown[1]->name, "Slow trains");

	_all_grfs.push_back(std::move(missing));
	NetworkAfterNewGRFScan();
	EXPECT_TRUE(server->joinable);
}

/** Also when there is more to tell than a packet holds. */
TEST_F(Search, AnswersWithCompaniesAndNames)
{
	// Each name has 40 letters, of which the answer carries 30; so all 15 companies fit.
	for (int i = 0; i < MAX_COMPANIES; i++) DoStartupNewCompany(false)->custom_name = std::string(40, 'c');
	ClientGetNewGRFs question;
	for (uint32_t i = 1; i <= NetworkGameInfo::MAX_NEWGRFS; i++) {
		GRFConfig &config = *_all_grfs.emplace_back(std::make_unique<GRFConfig>());
		config.grfid = i;
		config.name = std::string(90, 'a');
		question.newgrfs.push_back(config);
	}

	NetworkUDPBeginServing();
	NetworkUDPSocketHandler player;
	const auto ask = [&player](const Packet &packet) {
		player.SendPacket(packet, OWN_SERVER);
		NetworkUDPHearPlayers();
		// Without an answer, at() throws, and the test fails here instead of reading a packet that
		// isn't there.
		return player.ReceivePackets().at(0).packet;
	};
	const std::optional<ServerDetailInfo> companies = ask(ClientDetailInfo{}).Read<ServerDetailInfo>();
	ASSERT_TRUE(companies.has_value());
	ASSERT_EQ(companies->companies.size(), 15u);
	EXPECT_EQ(companies->companies[14].name, std::string(30, 'c'));
	const std::optional<ServerNewGRFs> names = ask(question).Read<ServerNewGRFs>();
	ASSERT_TRUE(names.has_value());
	// The answer holds as many names as fit and leaves out the rest: 14 names of 79 letters, each
	// with its zero, are 1120 bytes already.
	ASSERT_EQ(names->names.size(), 14u);
	EXPECT_EQ(names->names[13].name, std::string(79, 'a'));
	_all_grfs.clear();

	// A game can have more add-ons than an answer lists: of these 100, it tells 62.
	for (int i = 0; i < 100; i++) _grfconfig.push_back(std::make_unique<GRFConfig>());
	const std::optional<ServerResponse> game = ask(ClientFindServer{}).Read<ServerResponse>();
	ASSERT_TRUE(game.has_value());
	EXPECT_EQ(game->info.grf_list.size(), 62u);
	_grfconfig.clear();
}

/** Whoever asks without end, from however many ports, hides it from nobody, and gets no more answers than others. */
TEST_F(Search, AnswersEachQuestionOnceInAFrame)
{
	NetworkUDPBeginServing();
	std::array<NetworkUDPSocketHandler, 5> flood;
	NetworkUDPSocketHandler player;
	player.Listen({NetworkAddress("127.0.0.2", 0)});
	for (int i = 0; i < 50; i++) flood[i % flood.size()].SendPacket(ClientFindServer{}, OWN_SERVER);
	player.SendPacket(ClientFindServer{}, OWN_SERVER);
	player.SendPacket(ClientDetailInfo{}, OWN_SERVER);
	// One call is one frame. The flood's 50 questions are of one type and from one address,
	// whatever the port, so they get one answer together. The player's two are of different types,
	// and both are answered.
	NetworkUDPHearPlayers();
	size_t answers = 0;
	for (NetworkUDPSocketHandler &socket : flood) answers += socket.ReceivePackets().size();
	EXPECT_EQ(answers, 1u);
	EXPECT_EQ(player.ReceivePackets().size(), 2u);
}

/** They could fill the disk. */
TEST_F(Search, HardlyTellsOfStrangePackets)
{
	NetworkUDPBeginServing();
	const Stranger stranger(4000);
	_debug_net_level = 1;
	testing::internal::CaptureStderr();
	for (int frame = 0; frame < 100; frame++) {
		// Two kinds, 200 packets in all: an acknowledgement from somebody who is no master server,
		// and four bytes that claim to be 2313 (9 + 9 * 256).
		stranger.Say(MasterAckRegister{}, OWN_SERVER);
		stranger.Say(Bytes{9, 9, 9, 9}, OWN_SERVER);
		NetworkUDPHearPlayers();
	}
	const std::string told = testing::internal::GetCapturedStderr();
	EXPECT_LE(std::ranges::count(told, '\n'), 2) << told;
}

TEST_F(Search, KeepsServersThatWereAddedByHand)
{
	const TempDirectory home;
	_config_file = home.path + "quarvex.cfg";
	for (const char *host : {"game.example.org", "127.0.0.1:4000", "[::1]"}) NetworkAddServer(host);
	// No port is as high as this, so nothing is added.
	NetworkAddServer("127.0.0.1:400000");
	// This one gets into the list by a question, not by hand, so it isn't stored and is gone after
	// the first start.
	NetworkUDPQueryServer(NetworkAddress("127.0.0.2", 4000));
	// The second start stores what the first has loaded, after one server was added once more;
	// there must still be three.
	for (int start = 0; start < 2; start++) {
		ASSERT_TRUE(SaveToConfig());
		_network_game_list.clear();
		_network_host_list.clear();
		LoadFromConfig();
		NetworkAddStoredServers();
		ASSERT_EQ(_network_game_list.size(), 3u);
		NetworkAddServer("127.0.0.1:4000"); // again
	}
	EXPECT_NE(NetworkGameListFind(NetworkAddress("game.example.org", 3979)), nullptr);
	NetworkGameListRemoveItem(NetworkAddress("game.example.org", 3979));
	// Removing a server from the game list takes it out of the stored ones, too. The default port
	// is written out, and the server that was added again is there once.
	EXPECT_EQ(_network_host_list, (std::vector<std::string>{"127.0.0.1:4000", "[::1]:3979"}));
}

TEST_F(Search, AsksSilentServersLessAndLess)
{
	constexpr int FRAMES_BETWEEN = 60;
	const Stranger server(4000);
	NetworkUDPQueryServer(server.address);
	// This also takes the first question out of the socket; otherwise pass 1 would count it.
	ASSERT_TRUE(server.WhoAsks());
	std::vector<int> asked_in;
	for (int pass = 1; pass <= 60; pass++) {
		for (int frame = 0; frame < FRAMES_BETWEEN; frame++) NetworkUDPHearServers();
		// Takes one question for each pass, so a second one in the same pass would show up in the
		// next.
		if (server.WhoAsks()) asked_in.push_back(pass);
	}
	// Ten questions, the first of them before pass 1, then none in the forty passes from 10 to 49,
	// then ten more.
	EXPECT_EQ(asked_in, (std::vector<int>{1, 2, 3, 4, 5, 6, 7, 8, 9, 50, 51, 52, 53, 54, 55, 56, 57, 58, 59}));
}

TEST_F(Search, GetsServersFromTheMasterServerUntilTheySignOff)
{
	MasterServer master;
	const TempDirectory home;
	const std::string settings =
		home.Write("quarvex.cfg", "[misc]\nmaster_server = 127.0.0.1\n[network]\nserver_advertise = true\n");
	GameProcess server({"-v", "player:server", "-g", SMALL_GAME, "-c", settings});
	// The master server lives in this process and answers only when it is told to, so waiting has
	// to keep it going. It gives up after 3000 rounds of 20 milliseconds, a minute.
	const auto wait_until = [&master](const auto &is_done) {
		for (int i = 0; i < 3000 && !is_done(); i++) {
			while (master.Answer()) {}
			NetworkUDPHearServers();
			usleep(20'000);
		}
	};
	wait_until([&master] { return !master.servers.empty(); });
	ASSERT_EQ(master.servers, std::vector<NetworkAddress>{OWN_SERVER}) << server.Output();
	// The master server's list names the server, which the player then asks itself; that it is
	// online shows that both have answered.
	NetworkUDPQueryMasterServer();
	wait_until([] { return !_network_game_list.empty() && _network_game_list.front().online; });
	EXPECT_NE(NetworkGameListFind(OWN_SERVER), nullptr);

	server.Type("quit");
	EXPECT_EQ(server.Wait(), 0);
	// The program has ended, so its farewell is already waiting in the socket.
	while (master.Answer()) {}
	EXPECT_TRUE(master.servers.empty());
}

TEST_F(Search, TellsWhenThereIsNoMasterServer)
{
	// No MasterServer is made in this test, so there is nobody to ask, and the player gets an
	// error window.
	NetworkUDPQueryMasterServer();
	EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
}

TEST_F(Search, TriesTheMasterServerThreeTimesAndThenMuchLater)
{
	MasterServer master;
	master.is_silent = true;
	const Stranger stranger(4000);
	_settings_client.network.server_advertise = true;
	_frame_counter = 1;
	NetworkUDPBeginServing();
	// Three questions come 300 frames apart, and the next three begin 30'000 frames after the
	// last, at 30'601. The loop runs long enough to show a fourth one at 31'501, which must not
	// come.
	for (; _frame_counter < 32'000; _frame_counter++) {
		NetworkUDPAdvertise();
		// An acknowledgement from the wrong sender must not count, or the questions would end
		// after the first.
		if (master.Answer()) stranger.Say(MasterAckRegister{}, master.last_sender);
		NetworkUDPHearPlayers();
	}
	EXPECT_EQ(master.asked_in, (std::vector<uint32_t>{1, 301, 601, 30'601, 30'901, 31'201}));
}

TEST_F(Search, BelievesOnlyWhoWasAsked)
{
	const MasterServer master;
	const Stranger stranger(4000);
	NetworkUDPQueryMasterServer();
	NetworkUDPAskServer(stranger.address); // so that he knows where to send it, but he is in no list
	const NetworkAddress player = *stranger.WhoAsks();
	// He is neither in the list nor the master server, so neither his answer nor his list of
	// servers may add anything.
	stranger.Say(ServerResponse{}, player);
	stranger.Say(MasterResponseList{MasterResponseList::IPV4, {OWN_SERVER}}, player);
	Look();
	EXPECT_TRUE(_network_game_list.empty());

	// From now on anybody in the local network may answer, so the same packet puts him into the
	// list.
	NetworkUDPSearchGame();
	stranger.Say(ServerResponse{}, player);
	Look();
	EXPECT_EQ(_network_game_list.size(), 1u);
}

/** Cut packets, packets with wrong bytes, and noise, from somebody whose word counts. */
TEST_F(Search, GoesOnWhateverComes)
{
	// On this port he is the master server for both sides, and the player asks him as a server,
	// too. So his packets aren't dropped just because of who sent them.
	const Stranger stranger(NETWORK_MASTER_SERVER_PORT);
	_master_server = "127.0.0.1";
	_settings_client.network.server_advertise = true;
	NetworkUDPQueryServer(stranger.address);
	// This has to be read before the server starts, since WhoAsks tells of the oldest question
	// first. Here that is the player's, below it is the one with which the server registers.
	const NetworkAddress player = *stranger.WhoAsks();
	NetworkUDPBeginServing();
	const NetworkAddress server = *stranger.WhoAsks();

	NetworkGameInfo info;
	info.grf_list.resize(NetworkGameInfo::MAX_NEWGRFS);
	const ServerNewGRFs names{std::vector<ServerNewGRFs::Name>(14, {{}, std::string(79, 'x')})};
	const Packet packets[] = {ClientFindServer{}, ClientDetailInfo{}, ClientGetNewGRFs{info.grf_list},
		ServerResponse{info}, MasterResponseList{MasterResponseList::IPV4, {200, OWN_SERVER}},
		MasterResponseList{MasterResponseList::IPV6, {50, NetworkAddress("::1", 3979)}}, names, MasterAckRegister{},
		MasterSessionKey{}};

	testing::internal::CaptureStderr(); // it tells of each
	const DamagesToTry damages(300);
	for (int number = damages.first; number < damages.End(); number++) {
		// The number is the seed, so each damage can be repeated without those before it.
		std::mt19937 random(number);
		const std::span<const uint8_t> whole = packets[random() % std::size(packets)].Bytes();
		std::vector<uint8_t> bytes(whole.begin(), whole.end());
		const unsigned kind = random() % 3;
		// Cuts off at least one byte, and sometimes all of them.
		if (kind == 0) bytes.resize(random() % bytes.size());
		for (size_t i = kind == 1 ? 1 + random() % 20 : 0; i > 0; i--) {
			bytes[random() % bytes.size()] = static_cast<uint8_t>(random());
		}
		// By reference, because a copy would leave random where it was, and the choice below would
		// use the number that made the first byte once more.
		if (kind == 2) std::ranges::generate(bytes, std::ref(random));
		// A packet with a wrong size is refused before its fields are read, so three in four of
		// those that have a header get the right one.
		if (bytes.size() >= PACKET_HEADER_SIZE && random() % 4 != 0) { // else the size is wrong, too
			bytes[0] = static_cast<uint8_t>(bytes.size());
			bytes[1] = static_cast<uint8_t>(bytes.size() >> 8);
		}
		// To the socket with which the player asks, to the one with which the server registers,
		// and to the one where it hears players.
		for (const NetworkAddress &to : {player, server, OWN_SERVER}) stranger.Say(bytes, to);
		// A round after each damage empties the sockets before they can fill up and drop packets.
		Look(1);
	}
	testing::internal::GetCapturedStderr();
	// He can name new servers without end, but the list must stay within a bound.
	EXPECT_LE(_network_game_list.size(), 1000u);

	// After all this, the server must still answer and the player must still understand it.
	NetworkUDPQueryServer(OWN_SERVER);
	Look();
	EXPECT_TRUE(NetworkGameListFind(OWN_SERVER)->online);
}
