/** Friends build one world together, each with a program of his own. */
#include <gtest/gtest.h>

#include <signal.h>

#include <cstdlib>
#include <memory>

#include "base/date_type.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "saveload/saveload_func.h"
#include "settings/game_mode.h"
#include "support/crowded_game.h"
#include "support/fresh_game.h"
#include "support/game_difference.h"
#include "support/network_game.h"
#include "support/rivals.h"
#include "worldgen/genworld.h"

namespace {

const std::string SMALL_GAME = "/assets/title_game.sav";
const std::string FULL_GAME = "/tests/play/full_game.sav";

using Player = std::unique_ptr<GameProcess>;

/** Saves a game with ten add-ons and four computer players. */
void MakeWorldWithAddOnsAndRivals(const TempDirectory &folder)
{
	ASSERT_TRUE(PrepareToMakeWorlds());
	UseTenAddOns(folder);

	_settings_newgame.game_creation.generation_seed = 8;
	_settings_newgame.difficulty.quantity_sea_lakes = 2;
	_game_mode = GM_NORMAL;
	GenerateWorld(GW_NEWGAME, 128, 128, true);
	for (const auto &add_on : _grfconfig) EXPECT_EQ(add_on->status, GRF_STATUS_ACTIVATED) << add_on->name;
	InstalledRivals::Found();
	for (int tick = 0; tick < 31 * DAY_TICKS; tick++) StateGameLoop(); // they build something
	ASSERT_EQ(SaveOrLoad(folder.path + "game.sav", SL_SAVE, NO_DIRECTORY), SL_OK);
	_grfconfig.clear();
}

class NetworkGame : public testing::Test {
protected:
	void SetUp() override
	{
		if (!HaveOwnNetwork()) GTEST_SKIP() << "this system gives nobody a network of his own";
	}

	void Serve(const std::string &game) { this->Serve({"-g", SOURCE_DIR + game}); }
	void Serve(std::vector<std::string> options)
	{
		options.insert(options.end(), {"-v", "player:server"});
		this->server = std::make_unique<GameProcess>(options, TESTS, this->home);
		for (const char *line : {"set max_clients 20", "set max_companies 15"}) this->server->Type(line);
		ASSERT_NE(this->server->Ask("frame"), "") << this->server->Output();
	}

	/** Somebody begins to join, as a company that there is or with one of his own. */
	Player Join(const std::string &address = "127.0.0.1", const std::vector<std::string> &options = {})
	{
		std::vector<std::string> words = {"-v", "player", "-n", address};
		words.insert(words.end(), options.begin(), options.end());
		const char *const other_build = std::getenv("QUARVEX_OTHER_TESTS");
		const bool is_other = other_build != nullptr && this->joined++ % 2 == 1;
		return std::make_unique<GameProcess>(words, is_other ? other_build : TESTS, this->home);
	}

	/** Waits until so many more play. */
	void AwaitPlayers(int count)
	{
		for (int i = 0; i < count; i++) {
			ASSERT_NE(this->server->Await("joined the game"), "") << this->server->Output();
		}
	}

	/** The server plays on for so many frames; returns the last one. */
	std::string Run(int frames)
	{
		const auto now = static_cast<uint32_t>(std::stoul("0" + this->server->Ask("frame")));
		const std::string end = this->server->Ask("reach " + std::to_string(now + frames));
		EXPECT_NE(end, "") << this->server->Output();
		return end;
	}

	/** All must have the same game. */
	void Compare(const std::vector<Player> &players)
	{
		this->server->Type("pause");
		/* Once all stand still, what they have done before is on its way; then all get that, too. */
		for (int i = 0; i < 2; i++) {
			const std::string frame = this->Run(10);
			for (const Player &player : players) ASSERT_NE(player->Ask("reach " + frame), "") << player->Output();
		}
		const std::string expected = this->server->Ask("state");
		for (const Player &player : players) {
			if (player->Ask("state") != expected) ADD_FAILURE() << player->Output() << this->TellDifferences(*player);
		}
		this->server->Type("unpause");
	}

	/** Where a player's game isn't the server's. */
	std::string TellDifferences(GameProcess &player) const
	{
		constexpr size_t ENOUGH = 5000;
		for (GameProcess *each : {this->server.get(), &player}) each->Ask("describe");
		std::string told;
		for (const Difference &d :
			FindDifferences(this->server->home.Read("state.txt"), player.home.Read("state.txt"))) {
			if (told.size() < ENOUGH) told += d.field + ": " + d.before + ", his: " + d.after + "\n";
		}
		return told;
	}

	std::string home; ///< what everybody finds there; empty: nothing
	int joined = 0;   ///< every second one plays with QUARVEX_OTHER_TESTS, the test program of another build
	Player server;
};

} // namespace

TEST_F(NetworkGame, IsTheSameForAll)
{
	const char *const wanted_players = std::getenv("QUARVEX_PLAYERS");
	const char *const wanted_weeks = std::getenv("QUARVEX_WEEKS");
	const int number = wanted_players != nullptr ? std::atoi(wanted_players) : 4;
	const int weeks = wanted_weeks != nullptr ? std::atoi(wanted_weeks) : 2;
	constexpr int WEEK = 7 * DAY_TICKS;
	this->Serve(FULL_GAME);
	std::vector<Player> players;
	for (int i = 0; i < number; i++) players.push_back(i < 4 ? Join("127.0.0.1#" + std::to_string(i + 1)) : Join());
	this->AwaitPlayers(number);

	for (int week = 0; week < weeks; week++) {
		for (int i = 0; i < number; i++) players[i]->Type("manage " + std::to_string(week * number + i + 1));
		this->Run(WEEK);
		this->Compare(players);

		Player &unlucky = players[week % number];
		const std::string company = unlucky->Ask("company");
		unlucky->Signal(SIGKILL);
		const Player short_visit = Join("127.0.0.1#255"); // he goes while he gets the map
		this->server->Await("Game paused");
		short_visit->Signal(SIGKILL);
		unlucky = Join("127.0.0.1#" + (company == "256" ? "255" : company)); // his own may have ended before
		this->AwaitPlayers(1);
		if (HasFatalFailure()) {
			unlucky->Await("menu: ", std::chrono::seconds(1)); // reads what he has printed
			FAIL() << unlucky->Output();
		}
	}
}

TEST_F(NetworkGame, GoesOnWithoutWhomOthersWaitFor)
{
	this->Serve(SMALL_GAME);
	for (const int signal : {SIGKILL, SIGSTOP}) {
		const Player first = Join();
		this->server->Await("Game paused");
		first->Signal(signal);
		const Player second = Join();
		const Player third = Join();
		this->AwaitPlayers(2);
		const std::string &told = this->server->Output();
		const bool goes_on = told.find("goes on", told.rfind("Game paused")) != std::string::npos; // before they play
		EXPECT_TRUE(goes_on || !this->server->Await("goes on").empty()) << told;
	}
}

TEST_F(NetworkGame, FetchesNobodyWhoHasBegunAnother)
{
	this->Serve(SMALL_GAME);
	GameProcess player({"-v", "player"});
	player.Type("connect 127.0.0.1\nnewgame"); // before anybody can answer
	for (int frame = 0; frame < 20; frame++) ASSERT_NE(player.Ask("frame"), "") << player.Output();
	this->Run(2);
	this->server->Type("status");
	this->Run(1);
	EXPECT_EQ(this->server->Output().find("Client #"), std::string::npos) << this->server->Output();
}

/** After four years; the test begins shortly before. */
TEST_F(NetworkGame, GoesOnWhenItsFramesBeginAgain)
{
	this->Serve(SMALL_GAME);
	this->server->Type("skip_to " + std::to_string(UINT32_MAX - 300));
	std::vector<Player> players;
	players.push_back(this->Join());
	this->AwaitPlayers(1);
	players[0]->Type("manage 1");
	this->Run(1000);
	players.push_back(this->Join());
	this->AwaitPlayers(1);
	this->Run(500); // longer than anybody may be silent
	this->Compare(players);
	EXPECT_EQ(this->server->Output().find("left the game"), std::string::npos) << this->server->Output();
}

TEST_F(NetworkGame, LosesOnlyWhoHasLeftItsWay)
{
	this->Serve(SMALL_GAME);
	std::vector<Player> players;
	for (int i = 0; i < 3; i++) players.push_back(Join());
	this->AwaitPlayers(3);
	players[0]->Type("stray");
	EXPECT_NE(players[0]->Await("menu: "), "");
	players.erase(players.begin());
	this->Run(200);
	this->Compare(players);
}

TEST_F(NetworkGame, KeepsACompanyForWhomTheLineHasLost)
{
	this->Serve(SMALL_GAME);
	Relay line(4000, 3979, std::chrono::milliseconds(100), 7);
	const Player player = Join("127.0.0.1:4000");
	this->AwaitPlayers(1);
	std::string company;
	while ((company = player->Ask("company")) == "256") usleep(1000);
	player->Type("company_pw sesame");
	EXPECT_NE(player->Await("password"), "") << player->Output();
	this->Run(100);
	line.FallSilent();
	EXPECT_NE(this->server->Await("left the game"), "") << this->server->Output();

	const Player stranger = Join("127.0.0.1#" + company, {"-P", "open"});
	EXPECT_NE(stranger->Await("menu: "), "");
	const Player back = Join("127.0.0.1#" + company, {"-P", "sesame"});
	this->AwaitPlayers(1);
	EXPECT_EQ(back->Ask("company"), company);
}

/** Add-ons and computer players take part, too: for a month, or as many as one wishes. After each one more joins. */
TEST_F(NetworkGame, HoldsAddOnsAndRivals)
{
	const char *const wish = std::getenv("QUARVEX_MONTHS");
	const int months = wish != nullptr ? std::atoi(wish) : 1;
	constexpr int MONTH = 31 * DAY_TICKS;
	const InstalledRivals rivals;
	this->home = rivals.path;
	MakeWorldWithAddOnsAndRivals(rivals);
	this->Serve({"-g", rivals.path + "game.sav"});
	std::vector<Player> players;
	for (int i = 0; i < 2; i++) players.push_back(this->Join());
	this->AwaitPlayers(2);
	this->Run(100); // in which they found their companies
	this->server->Type("companies");
	EXPECT_NE(this->server->Await("#:6("), "") << this->server->Output();

	for (int month = 0; month < months; month++) {
		for (int i = 0; i < 2; i++) players[i]->Type("manage " + std::to_string(month * 2 + i + 1));
		this->Run(MONTH);
		this->Compare(players);
		players.resize(2); // the one who came a month ago goes
		players.push_back(this->Join("127.0.0.1#255"));
		this->AwaitPlayers(1);
		this->Compare(players);
	}
}
