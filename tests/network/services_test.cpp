/** What a server does for its players besides running the game. */
#include "command/command_procs.h"
#include "company/company_commands.h"
#include "company/sign.h"
#include "files/fileio.h"
#include "gui/console/console_func.h"
#include "network/administration.h"
#include "network/network_func.h"
#include "network/other_end.h"
#include "network/server.h"
#include "saveload/saveload_func.h"
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "settings/config_file.h"
#include "settings/misc_settings.h"
#include "support/company_world.h"
#include "support/temp_directory.h"

namespace {

// The server's own player is client 1, as the strings expected below show, so the others start at
// 2.
constexpr ClientID ANN = 2;
constexpr ClientID BEN = 3;
constexpr ClientID CIA = 4;

/** A server with its own player and three others: Ann plays the first company, Ben and Cia the second. */
class Services : public CompanyAndRival {
protected:
	// The companies must exist before Add can hand out their numbers, and the name must be set
	// before serving begins: GiveNamesOnlyOnce expects "Server" to be taken.
	void SetUp() override
	{
		CompanyAndRival::SetUp();
		_settings_client.network.client_name = "Server";
		NetworkBeginServing();
		this->Add(ANN, "Ann", this->company->index);
		this->Add(BEN, "Ben", this->other->index);
		this->Add(CIA, "Cia", this->other->index);
	}

	// Puts a client straight into the game without the steps of joining: he is active and writable
	// at once, and his name is stored as given, without a look at the names of others. His number
	// is also his place in ends, so it may not exceed CIA.
	void Add(ClientID id, const char *name, CompanyID company)
	{
		NetworkClientSocket *client = NetworkClientSocket::Create(this->ends[id].Socket(), id);
		client->status = CLIENT_STATUS_ACTIVE;
		client->writable = true;
		NetworkClientInfo *info = NetworkClientInfo::Create(id);
		info->client_name = name;
		info->client_playas = company;
	}

	/** Who hears lines of chat, and whom they name: "2<3 3>2" when Ann hears Ben, and he the echo. */
	std::string WhoHears()
	{
		std::string heard;
		for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
			// Lines for a client wait in his queue until this hands them to the socket; before
			// that his other end has nothing to hear.
			client->Send_Packets();
			// Hearing takes the lines away, so the next call tells only what came since.
			// TellWhoFoundsACompany uses that to drop old lines.
			while (const auto line = this->ends[client->client_id].Hear<ServerChat>()) {
				heard += std::to_string(client->client_id) + (line->is_echo ? ">" : "<") +
						 std::to_string(line->client_id) + " ";
			}
		}
		return heard;
	}

	// The ClientID is the index, so places 0 and 1 stay idle. Clients with numbers above CIA, as
	// some tests create, have no place here, and WhoHears must not be called while they exist.
	std::array<OtherEnd, CIA + 1> ends;
};

std::string NameOf(ClientID client) { return NetworkFindClientInfoFromClientID(client)->client_name; }

} // namespace

TEST_F(Services, BringChatToWhomItIsFor)
{
	const int first = this->company->index;
	const int second = this->other->index;
	// A sender gets an echo when others hear him and he is not among them: Ann writing to Ben
	// reads "2>3", but writing to herself she gets one plain line. The echo of a line to a company
	// names one of its players, here Cia and not Ben. Where nobody listens, as among the
	// spectators, there is no echo either. An unknown type like 9 reaches everybody.
	const struct {
		ClientID from;
		DestType type;
		int dest;
		const char *heard;
	} cases[] = {
		{ANN, DEST_ALL, 0, "2<2 3<2 4<2 "},
		{ANN, DEST_CLIENT, BEN, "2>3 3<2 "},
		{ANN, DEST_CLIENT, ANN, "2<2 "},
		{ANN, DEST_COMPANY, second, "2>4 3<2 4<2 "},
		{BEN, DEST_COMPANY, second, "3<3 4<3 "},
		{BEN, DEST_COMPANY, COMPANY_SPECTATOR, ""},
		{CLIENT_ID_SERVER, DEST_COMPANY, first, "2<1 "},
		{BEN, DEST_CLIENT, CLIENT_ID_SERVER, "3>1 "},
		{BEN, DestType{9}, 0, "2<3 3<3 4<3 "},
	};
	for (const auto &[from, type, dest, heard] : cases) {
		// The action stays the same in all cases, so type and dest alone decide who hears the
		// line.
		NetworkServerSendChat(NACT_CHAT_COMPANY, type, dest, "Hello", from);
		EXPECT_EQ(this->WhoHears(), heard) << "from " << from << " to " << dest;
	}
}

TEST_F(Services, GiveNamesOnlyOnce)
{
	// A number must fit into the same 24 letters, so a long name is cut for it: 21 letters and the
	// three of " #1".
	const std::string longest(24, 'x');
	// The cases build on each other and their order matters. Cia keeps "Ann #2" when she asks
	// again, since her own name is not in her way. "Ann #1" is free for Ben later because he
	// became "Server #1" in between. An empty wish changes nothing, but one of nothing except
	// invisible letters ends as "Player". Invisible letters and outer blanks go before names are
	// compared, and a special blank inside becomes a plain one.
	const struct {
		ClientID client;
		std::string wish;
		std::string name;
	} cases[] = {
		{BEN, "Ann", "Ann #1"},
		{CIA, "Ann", "Ann #2"},
		{CIA, "Ann", "Ann #2"},
		{BEN, "Server", "Server #1"},
		{BEN, longest, longest},
		{CIA, longest, std::string(21, 'x') + " #1"},
		{CIA, "", std::string(21, 'x') + " #1"},
		/* Nobody could tell these from each other. */
		{BEN, "An\u200Bn", "Ann #1"},
		{BEN, " \u00A0Ann\u3000", "Ann #1"},
		{BEN, "\u2800", "Player"},
		{BEN, "Jean\u00A0Luc", "Jean Luc"},
	};
	for (const auto &[client, wish, name] : cases) {
		EXPECT_EQ(NetworkFindClientStateFromClientID(client)->Receive(ClientSetName{wish}), NRS_OKAY);
		EXPECT_EQ(NameOf(client), name);
	}
	// Unlike a wish sent by a client, a name given by the server is refused when it is taken, and
	// gets no number.
	EXPECT_FALSE(NetworkServerChangeClientName(BEN, "Ann"));
	EXPECT_TRUE(NetworkServerChangeClientName(BEN, "Ben"));
	// Without a name in the settings the server is still called something, as names must not be
	// empty.
	_settings_client.network.client_name = "";
	EXPECT_TRUE(UpdateClientName(0));
	EXPECT_EQ(NameOf(CLIENT_ID_SERVER), "Server");
}

TEST_F(Services, KeepCompaniesLocked)
{
	NetworkClientSocket *ann = NetworkFindClientStateFromClientID(ANN);
	NetworkClientSocket *ben = NetworkFindClientStateFromClientID(BEN);
	const CompanyID first = this->company->index;
	EXPECT_EQ(ann->Receive(ClientSetPassword{"secret"}), NRS_OKAY);
	EXPECT_TRUE(NetworkCompanyIsPassworded(first));

	// A wrong password is no reason to end the connection at first: the answer is NRS_OKAY, and
	// only the company he plays shows that he was not let in.
	EXPECT_EQ(ben->Receive(ClientMove{first, "guess"}), NRS_OKAY);
	EXPECT_EQ(ben->Info()->client_playas, this->other->index);
	EXPECT_EQ(ben->Receive(ClientMove{first, "secret"}), NRS_OKAY);
	EXPECT_EQ(ben->Info()->client_playas, first);

	_settings_client.network.rcon_password = "open";
	// Passwords for the console and for companies are both tried here. Since his last right one
	// Ben gives four wrong ones, "a", "b" and twice "guess", and the fourth ends his connection.
	// Becoming a spectator in between needs no password and doesn't help him.
	for (const char *guess : {"a", "b"}) EXPECT_EQ(ben->Receive(ClientRcon{guess, "say no"}), NRS_OKAY);
	EXPECT_EQ(ben->Receive(ClientMove{COMPANY_SPECTATOR}), NRS_OKAY);
	EXPECT_EQ(ben->Receive(ClientMove{first, "guess"}), NRS_OKAY);
	EXPECT_EQ(ben->Receive(ClientMove{first, "guess"}), NRS_SERVER_ERROR);
	// There is no Send_Packets before this, so the reason must have been sent before the
	// connection was closed.
	EXPECT_EQ(this->ends[BEN].Hear<ServerError>().value().error, NETERR_WRONG_PASSWORD);

	// The command runs within the game loop, not at once. A password is kept by the number of the
	// company, so it has to go with the company, or the next one of that number would be locked.
	DoCommandP(0, CompanyControl{CCM_DELETE, first}, CMD_COMPANY_CTRL);
	NetworkGameLoop();
	EXPECT_FALSE(NetworkCompanyIsPassworded(first));
	EXPECT_EQ(ann->Info()->client_playas, COMPANY_SPECTATOR);
}

/** From any of his connections, at any door. */
TEST_F(Services, BelieveNobodyWhoGuessesPasswords)
{
	NetworkClientSocket *ann = NetworkFindClientStateFromClientID(ANN);
	NetworkClientSocket *ben = NetworkFindClientStateFromClientID(BEN);
	// Add gave neither Ann nor Ben an address, so they count as one home. 19 wrong guesses are
	// still forgiven; the 20th shuts out both. Ann's right password in between doesn't wipe the
	// count, or the 20th would do nothing.
	for (int i = 0; i < 19; i++) EXPECT_FALSE(ben->Knows("secret", "guess"));
	EXPECT_TRUE(ann->Knows("secret", "secret")) << "friends behind one line mistype, too";
	EXPECT_FALSE(ben->Knows("secret", "guess"));
	EXPECT_FALSE(ann->Knows("secret", "secret"));
	// Where no password is set there is nothing to guess, so this holds even while they are shut
	// out.
	EXPECT_TRUE(ann->Knows("", "whatever"));
	// The time is measured in frames, so moving the counter stands for waiting.
	_frame_counter += 2001; // a minute
	EXPECT_TRUE(ann->Knows("secret", "secret"));
}

/** Whose commands are dear waits by himself. He loses none, not even when he goes. */
TEST_F(Services, LetEverybodyHaveHisTurn)
{
	constexpr TileIndex TILE = 100;
	// All of Ann's commands arrive before Ben's. If the server worked through them in the order of
	// arrival, the first sign would be hers.
	for (int i = 0; i < 100; i++) {
		this->ends[ANN].Say(ClientCommand{{this->company->index, CMD_PLACE_SIGN, 0, 0, TILE}});
	}
	this->ends[BEN].Say(ClientCommand{{this->other->index, CMD_PLACE_SIGN, 0, 0, TILE}});
	NetworkFindClientStateFromClientID(ANN)->rests_until = std::chrono::seconds(1); // the last one was dear
	NetworkGameLoop();
	// Her farewell stands behind commands that still wait, so the server may let her go only after
	// the last of them has run.
	this->ends[ANN].Say(ClientQuit{});
	// It has to be exactly one: Ann rests, so only Ben's command ran in this loop, and the next
	// line needs a sign at 0.
	ASSERT_EQ(Sign::GetNumItems(), 1u);
	EXPECT_EQ(Sign::Get(0)->owner, this->other->index);

	for (int i = 0; i < 100; i++) NetworkGameLoop();
	EXPECT_EQ(Sign::GetNumItems(), 101u);
	EXPECT_EQ(NetworkFindClientStateFromClientID(ANN), nullptr);
}

TEST_F(Services, SpareOthersWhoTalksWithoutEnd)
{
	const auto talk = [this](int lines) {
		for (int i = 0; i < lines; i++) this->ends[ANN].Say(ClientChat{.text = "Hello"});
	};
	const auto count_lines = [this] {
		NetworkGameLoop();
		const std::string heard = this->WhoHears();
		// Only Ann talks here, so each of her lines gives "2<2 3<2 4<2 " and contains one 3, that
		// of Ben hearing it.
		return std::ranges::count(heard, '3');
	};
	talk(15);
	// The answer to a frame stands behind 15 lines of chat, most of which have to wait. It must
	// count at once all the same, or Ann would seem to lag behind.
	this->ends[ANN].Say(ClientAck{0});
	_frame_counter = _frame_counter_max = 50;
	int heard = count_lines();
	EXPECT_LT(heard, 12);
	EXPECT_EQ(NetworkFindClientStateFromClientID(ANN)->last_frame_server, 50u) << "what he says holds nothing up";
	// Lines that were held back come in later loops and none is lost: the rest makes up the 15.
	for (int i = 0; i < 100; i++) heard += count_lines();
	EXPECT_EQ(heard, 15);

	// 270 lines in three loops are more than the server will keep for her, so it ends her
	// connection and nobody else's.
	for (int i = 0; i < 3; i++) {
		talk(90);
		NetworkGameLoop();
	}
	EXPECT_EQ(NetworkFindClientStateFromClientID(ANN), nullptr);
	EXPECT_NE(NetworkFindClientStateFromClientID(BEN), nullptr);
}

/** Whatever he says besides: a game that pauses for him goes on, and no commands are kept for him. */
TEST_F(Services, WaitForNobodyWhoDoesNotGoOnJoining)
{
	// Each turn moves the counter by 199, and the game loop adds one more. A patience of 4000 is
	// reached after 20 turns but exceeded only after 21, at 4200, hence the 200 on top below.
	const struct {
		ClientStatus status;
		uint32_t patience;
	} cases[] = {
		{CLIENT_STATUS_AUTH_COMPANY, 4000},
		{CLIENT_STATUS_AUTHORIZED, 2000},
		{CLIENT_STATUS_DONE_MAP, 4000},
	};
	ClientID id = CIA;
	for (const auto &[status, patience] : cases) {
		OtherEnd stranger;
		NetworkClientSocket::Create(stranger.Socket(), ++id)->status = status;
		NetworkClientInfo::Create(id);
		const uint32_t begin = _frame_counter;
		// The second condition ends the test with a failure, rather than never, if the stranger is
		// allowed to stay.
		while (NetworkFindClientStateFromClientID(id) != nullptr && _frame_counter < begin + 2 * patience) {
			// He keeps talking, so silence can't be why he is dropped.
			stranger.Say(ClientCompanyInfo{});
			_frame_counter = _frame_counter_max = _frame_counter + 199;
			NetworkGameLoop();
		}
		EXPECT_EQ(_frame_counter - begin, patience + 200) << status;
	}
}

TEST_F(Services, TellWhoFoundsACompany)
{
	// The server's player has to be without a company to found one. What is sent about his leaving
	// is dropped next, so that only the news of the founding is counted.
	NetworkServerDoMove(CLIENT_ID_SERVER, COMPANY_SPECTATOR);
	this->WhoHears();
	DoCommandP(0, CompanyControl{CCM_FOUND_FOR_CLIENT, CLIENT_ID_SERVER}, CMD_COMPANY_CTRL);
	NetworkGameLoop();
	EXPECT_EQ(this->WhoHears(), "2<1 3<1 4<1 ");
	EXPECT_EQ(NetworkFindClientInfoFromClientID(CLIENT_ID_SERVER)->client_playas, _local_company);
}

/** Its end may be cut within a letter. */
TEST_F(Services, SendALongLineInPieces)
{
	_redirect_console_to_client = BEN;
	// These are 601 bytes and a packet takes 499 of them, which leaves 101 letters and the last
	// byte. That one begins a letter of two bytes in UTF-8 whose second byte is missing, so it
	// arrives as a question mark.
	IConsolePrint(CC_DEFAULT, std::string(600, 'x') + "\xC3");
	// The variable is global: left as it is, later output would go to Ben as well.
	_redirect_console_to_client = INVALID_CLIENT_ID;
	NetworkFindClientStateFromClientID(BEN)->Send_Packets();
	EXPECT_EQ(this->ends[BEN].Hear<ServerRcon>().value().line, std::string(499, 'x'));
	EXPECT_EQ(this->ends[BEN].Hear<ServerRcon>().value().line, std::string(101, 'x') + "?");
}

/** Also when somebody else commands the server by then. */
TEST_F(Services, TellWhoSavesTheGameWhenThatIsDone)
{
	IConsoleInit();
	const TempDirectory folder;
	folder.Write("save/old.sav", "");
	_searchpaths[SP_PERSONAL_DIR] = folder.path;
	_settings_client.network.rcon_password = "open";
	const auto command = [](ClientID player, const char *line) {
		NetworkFindClientStateFromClientID(player)->Receive(ClientRcon{"open", line});
	};
	const auto hear = [this](ClientID player) {
		NetworkFindClientStateFromClientID(player)->Send_Packets();
		std::string heard;
		while (const auto packet = this->ends[player].Hear<ServerRcon>()) heard += packet->line + "\n";
		return heard;
	};
	command(ANN, "save first");
	EXPECT_EQ(hear(ANN), "Saving map...\n");
	command(BEN, "save second"); // has to wait for the first one
	// Ben's command could start only after the first game was written, so by now Ann's answer is
	// ready. It goes to her although Ben gave the latest command.
	EXPECT_EQ(hear(ANN), "Map successfully saved to first.sav\n");
	// The second game is still being written in the background; without waiting, its last message
	// might be missing.
	WaitTillSaved();
	EXPECT_EQ(hear(BEN), "Saving map...\nMap successfully saved to second.sav\n");
}

/** With IPv6 everybody has more addresses than he can use. */
TEST_F(Services, BanAHomeAndNotOnlyAnAddress)
{
	// A home with IPv6 usually has a whole /64, so that is banned. Local addresses, fe80 and fd12
	// here, are banned singly, like those of IPv4.
	const struct {
		const char *address;
		const char *ban;
	} cases[] = {
		{"10.0.0.7", "10.0.0.7"}, {"2001:db8::7", "2001:db8::7/64"}, {"fe80::7", "fe80::7"}, {"fd12::7", "fd12::7"}};
	ClientID id = CIA;
	for (const auto &[address, ban] : cases) {
		// Only the address matters here, so there is no socket behind the client.
		NetworkClientSocket::Create(-1, ++id, NetworkAddress(address, 1));
		EXPECT_EQ(GetAddressToBan(NetworkClientInfo::Create(id)), ban);
		// The wider range also covers 2001:db8::7, but it was not made for this address alone.
		// Lifting the ban removes the narrow entry and leaves the range, so a second try finds
		// nothing to remove.
		_network_ban_list = {"2001:db8::/32", ban};
		EXPECT_TRUE(NetworkServerUnbanIP(address));
		EXPECT_FALSE(NetworkServerUnbanIP(address)) << "others are meant, too";
	}
}

/** The power may fail before the server ends. */
TEST_F(Services, KeepWhatTheirOwnerTypes)
{
	IConsoleInit();
	const TempDirectory home;
	_config_file = home.path + "quarvex.cfg";
	_keeps_config = true;
	// The file is read anew for each question, so a change must already be on the disk when the
	// call that made it returns.
	const auto is_kept = [&home](const char *line) { return home.Read("quarvex.cfg").find(line) != std::string::npos; };
	NetworkServerKickOrBanIP("10.1.0.3", true);
	EXPECT_TRUE(is_kept("[bans]\n10.1.0.3 = \n"));
	NetworkServerUnbanIP("10.1.0.3");
	EXPECT_FALSE(is_kept("10.1.0.3"));
	IConsoleCmdExec("set server_password sesame");
	IConsoleCmdExec("setting_newgame max_trains 7");
	EXPECT_TRUE(is_kept("server_password = \"sesame\"\n") || is_kept("server_password = sesame\n"));
	EXPECT_TRUE(is_kept("max_trains = 7\n"));
}

TEST_F(Services, TellWhichCompaniesThereAre)
{
	_settings_client.network.client_name = "";
	// Costs count as positive and earnings as negative, so the income is -(100 + 0 - 400) = 300.
	this->company->expenses_by_year[1] = {100, 0, -400};
	this->company->history[0] = {.performance = 7, .company_value = 9};
	_network_company_states[this->other->index].password = "secret";
	_cur_year = this->company->founding_year + 2;
	NetworkClientSocket *ann = NetworkFindClientStateFromClientID(ANN);
	ann->Receive(ClientCompanyInfo{});
	ann->Send_Packets();

	const auto first = this->ends[ANN].Hear<ServerCompanyInfo>().value();
	EXPECT_EQ(first.players, "Server, Ann");
	EXPECT_EQ(first.company->income, 300);
	EXPECT_EQ(first.company->company_value, 9);
	EXPECT_EQ(first.company->performance, 7);
	EXPECT_FALSE(first.company->use_password);
	const auto second = this->ends[ANN].Hear<ServerCompanyInfo>().value();
	EXPECT_EQ(second.players, "Ben, Cia");
	EXPECT_TRUE(second.company->use_password);
	// The list ends with a packet that has no company in it, so a client knows that nothing more
	// follows.
	EXPECT_FALSE(this->ends[ANN].Hear<ServerCompanyInfo>().value().company.has_value());
}

/** Months until nobody's company goes or is opened. */
TEST_F(Services, CloseCompaniesThatNobodyPlays)
{
	NetworkSettings &settings = _settings_client.network;
	settings.autoclean_companies = true;
	// A limit has to be exceeded: 3 closes the company in month 4. With a password, a limit of 5
	// opens it in month 6, and only then do the 3 months without protection count, up to month 10.
	// A limit for companies without vehicles closes them in spite of a password. Limits of 0 do
	// nothing.
	const struct {
		int unprotected;
		int is_protected;
		int no_vehicles;
		const char *password;
		int opened_after;
		int closed_after;
	} cases[] = {
		{3, 5, 0, "", 0, 4},
		{3, 5, 0, "secret", 6, 10},
		{0, 0, 2, "secret", 0, 3},
		{2, 0, 2, "", 0, 3},
		{0, 0, 0, "", 0, 0},
	};
	for (const auto &[unprotected, is_protected, no_vehicles, password, opened_after, closed_after] : cases) {
		settings.autoclean_unprotected = unprotected;
		settings.autoclean_protected = is_protected;
		settings.autoclean_novehicles = no_vehicles;
		const Company *empty = DoStartupNewCompany(false);
		const auto index = static_cast<CompanyID>(empty->index);
		// Companies of successive cases may get the same number, so this also clears what the last
		// one left there.
		_network_company_states[index] = {password};
		int opened = 0;
		int closed = 0;
		for (int month = 1; month <= 12 && closed == 0; month++) {
			NetworkServerMonthlyLoop();
			NetworkGameLoop();
			if (*password != '\0' && opened == 0 && _network_company_states[index].password.empty()) opened = month;
			if (!Company::IsValidID(index)) closed = month;
		}
		if (closed != 0 && opened == closed) opened = 0; // its password went with it
		EXPECT_EQ(opened, opened_after);
		EXPECT_EQ(closed, closed_after);
		// Two companies belong to the fixture. The case whose company stays is the last one; with
		// another after it, this count would be wrong.
		EXPECT_EQ(Company::GetNumItems(), closed != 0 ? 2u : 3u);
	}
}

TEST_F(Services, FoundNoMoreCompaniesThanAllowed)
{
	// Two companies exist, so there is room for one more, and three players want it.
	_settings_client.network.max_companies = 3;
	const std::array<ClientID, 3> players = {ANN, BEN, CIA};
	for (const ClientID player : players)
		NetworkFindClientInfoFromClientID(player)->client_playas = COMPANY_NEW_COMPANY;
	NetworkFindClientInfoFromClientID(CIA)->client_playas = COMPANY_SPECTATOR; // his has closed while he joined
	for (const ClientID player : players) {
		// A second wish before the first is carried out must not add a second command.
		for (int i = 0; i < 2; i++) { // he is impatient
			const ClientCommand founding{{COMPANY_SPECTATOR, CMD_COMPANY_CTRL, CCM_FOUND_FOR_CLIENT}};
			EXPECT_EQ(NetworkFindClientStateFromClientID(player)->Receive(founding), NRS_OKAY);
		}
	}
	// No game loop has run, so the command still waits. A company that is only ordered already
	// takes up the last place, or Ben would be promised one, too.
	ASSERT_EQ(_local_command_queue.size(), 1u);
	// The client left p2 out; the server fills in who asked.
	EXPECT_EQ(_local_command_queue.front().p2, ANN);
	for (const ClientID player : {BEN, CIA}) {
		EXPECT_EQ(NetworkFindClientInfoFromClientID(player)->client_playas, COMPANY_SPECTATOR);
		NetworkFindClientStateFromClientID(player)->Send_Packets();
		EXPECT_TRUE(this->ends[player].Hear<ServerMove>().has_value()) << "he waits without an end";
	}
}
