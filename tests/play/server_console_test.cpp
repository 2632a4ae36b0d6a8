/** The owner of a server types commands, there or from his own game. */
#include <optional>

#include <gtest/gtest.h>

#include <signal.h>

#include "support/network_game.h"

namespace {

const std::string FULL_GAME = std::string(SOURCE_DIR) + "/tests/play/full_game.sav";

// The server and each player are programs of their own, which the tests steer by typing and by
// waiting for output. The players are optional, since each test lets in only those it needs.
class ServerConsole : public testing::Test {
protected:
	void SetUp() override
	{
		// Skipping in SetUp also keeps the test's body from running, so nobody uses the server
		// that was never started.
		if (!HaveOwnNetwork()) GTEST_SKIP() << "this system gives nobody a network of his own";
		this->server.emplace(std::vector<std::string>{"-v", "player:server", "-g", FULL_GAME});
		// An answer shows that the server reads its console, so no player tries to join too early.
		ASSERT_NE(this->server->Ask("state"), "") << this->server->Output();
	}

	/** Somebody plays a company, or looks on as 255. */
	void Join(std::optional<GameProcess> &player, const std::string &company, const std::string &password = "none")
	{
		// A process that the player still held is given up first, so the same player can join
		// again after his program has died.
		player.emplace(std::vector<std::string>{"-v", "player", "-n", "127.0.0.1#" + company, "-P", password});
		// Both sides must tell of it before the test goes on; then the next command meets a server
		// that knows this player.
		EXPECT_NE(player->Await("joined the game"), "") << player->Output();
		EXPECT_NE(this->server->Await("joined the game"), "") << this->server->Output();
	}

	std::optional<GameProcess> server;
	std::optional<GameProcess> ann;
	std::optional<GameProcess> ben;
};

} // namespace

TEST_F(ServerConsole, AnswersWhereACommandWasTyped)
{
	// The order matters: the server is client 1, Ann becomes 2 and Ben 3, and the commands below
	// use these numbers.
	this->Join(this->ann, "1");
	this->Join(this->ben, "255");
	this->ann->Type("name Ann");
	EXPECT_NE(this->server->Await("is now called Ann"), "");
	// This needs no waiting: the server's answer to the first command in the list comes later than
	// this line, and only then does Ann use the password.
	this->server->Type("rcon_pw secret");

	const struct {
		std::string command;
		std::string answer;
		// Each command runs twice, and the first run may change what the second finds: "pause"
		// stops the game for the server, so Ann hears "already paused".
		std::string from_afar; ///< empty: the same answer
	} cases[] = {
		{"say hello", "Server: hello"},
		{"say_company 1 colleagues", "(company chat): colleagues"},
		{"say_company 99 nobody", "Unknown company."},
		{"say_client 2 psst", "psst"},
		{"clients", "Client #2  name: 'Ann'  company: 1"},
		{"status", "name: 'Ann'  status: 'active'"},
		{"server_info", "Current/maximum clients:     2/16"},
		{"companies", "#:1("},
		{"connect 127.0.0.1", "not available to a network server"},
		{"reconnect", "not available to a network server"},
		{"rcon - getdate", "Date: "},
		{"join 99", "Company does not exist."},
		{"move 3 1", "now plays for company 1", "already is"},
		{"reset_company 1", "a client is connected to that company"},
		{"company_pw x", "You have to own a company"},
		{"client_name 3 Ann", "duplicate name"},
		{"client_name 3 Ben", "is now called Ben", "duplicate name"},
		{"pause", "Game paused: by hand", "already paused"},
		{"unpause", "The game goes on", "already unpaused"},
		{"ban 10.0.0.0/8", "Client not online, address added to banlist"},
		{"ban example.org", "Only numeric addresses"},
		{"banlist", "1) 10.0.0.0/8"},
		{"unban 1", "IP unbanned.", "IP not in ban-list."},
		{"kick 1", "you can not kick yourself"},
		{"kick 3", "Ben left the game (kicked out)", "Invalid client"},
	};
	// The cases build on each other: "unban 1" needs the address banned before it, and Ben must
	// have his name back before he is kicked, which comes last because others need him as client
	// 3.
	for (const auto &[command, answer, from_afar] : cases) {
		this->server->Type(command);
		EXPECT_NE(this->server->Await(answer), "") << command;
		// The quotes keep a command of several words together as one argument of rcon.
		this->ann->Type("rcon secret \"" + command + "\"");
		EXPECT_NE(this->ann->Await(from_afar.empty() ? answer : from_afar), "") << command;
	}
	EXPECT_NE(this->ben->Await("You have been kicked out of the game"), "");
	// Only the server lifted the ban and only Ann came too late for it. So neither answer may turn
	// up on the other side.
	EXPECT_EQ(this->server->Output().find("IP not in ban-list."), std::string::npos);
	EXPECT_EQ(this->ann->Output().find("IP unbanned."), std::string::npos);
}

TEST_F(ServerConsole, ServesTheNextGameAfterItHasLeftOne)
{
	this->server->Type("part");
	this->server->Type("newgame");
	EXPECT_NE(this->server->Await("Map generated, starting game"), "");
	// She looks on, which needs no company in the new game.
	this->Join(this->ann, "255");
}

TEST_F(ServerConsole, LetsPlayersComeBackToTheirLockedCompany)
{
	this->Join(this->ann, "1");
	this->ann->Type("company_pw key");
	EXPECT_NE(this->ann->Await("Company password changed"), "");
	// Killed, the program can't say goodbye: the server has to notice the broken connection by
	// itself, and the company stays locked without a player.
	this->ann->Signal(SIGKILL);
	EXPECT_NE(this->server->Await("left the game (connection broke off)"), "");

	// Not by Join, which would expect him to get in.
	this->ben.emplace(std::vector<std::string>{"-v", "player", "-n", "127.0.0.1#1", "-P", "quay"});
	EXPECT_NE(this->ben->Await("That password is wrong"), "");
	this->Join(this->ann, "1", "key");
}

TEST_F(ServerConsole, TellsWhoHasGotOutOfStep)
{
	this->Join(this->ann, "1");
	this->Join(this->ben, "2");
	// Puts only Ben's game out of step. He, the server and Ann must each be told, and Ann must
	// still be able to talk to the server afterwards.
	this->ben->Type("stray");
	EXPECT_NE(this->ben->Await("Your game got out of step with the server"), "");
	EXPECT_NE(this->server->Await("left the game (game out of step)"), "");
	EXPECT_NE(this->ann->Await("left the game (game out of step)"), "");
	this->ann->Type("say hello");
	EXPECT_NE(this->server->Await(": hello"), "");
}
