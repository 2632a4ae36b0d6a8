/** Friends build one world together, each with a program of his own. */
#include <gtest/gtest.h>

#include <signal.h>

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <memory>

#include "base/date_type.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "saveload/saveload_func.h"
#include "settings/game_mode.h"
#include "support/add_on.h"
#include "support/fresh_game.h"
#include "support/game_difference.h"
#include "support/living_add_on.h"
#include "support/network_game.h"
#include "support/rivals.h"
#include "worldgen/genworld.h"

namespace {

const std::string SMALL_GAME = "/assets/title_game.sav";
const std::string FULL_GAME = "/tests/play/full_game.sav";

using Player = std::unique_ptr<GameProcess>;

/** Each takes part in another way in what happens; the living and the full one come before them. */
constexpr const char *ADD_ONS[] = {
	R"(add_on "NAME" "Names of towns" ""
towns 0: bits 0 3 "North" "South" "East" "West", bits 3 3 "ham" "port" "ford" "ton")",
	R"(add_on "SNOW" "Winters" ""
global 0: snow_line [12 * 62 10 * 62 8 * 124 10 * 62 12])",
	R"(add_on "PAYS" "Cargo pays by distance and time" ""
cargo 0..8: callback_mask 0x03
choose cargo pays: callback_param2 & 0x3F + 50
use cargo 0..8: pays)",
	R"(add_on "LOAD" "Ships and aircraft load as they like" ""
ship 0..10: callback_mask 0x04
aircraft 0..40: callback_mask 0x04
choose ship likes: random_bits & 31 + 5
choose aircraft likes: 0xC0 & 31 + 5
choose ship loads: callback, 0x12 -> likes, else -> none
choose aircraft loads: callback, 0x12 -> likes, else -> none
use ship 0..10: loads
use aircraft 0..40: loads)",
	R"(add_on "FAST" "Each train has a speed of its own" ""
choose train speed: 0xC5 & 31 + 60
choose train property: callback_param1, 0x09 -> speed, else -> none
choose train answers: callback, 0x36 -> property, else -> none
use train 0..26: answers)",
	R"(add_on "MINE" "Industries remember how often they worked" ""
industry_tile 6..30: substitute 6 7 8 9 10 11 12 13 14 15 16 17 18 19 20 21 22 23 24 25 26 27 28 29 30
	override 6 7 8 9 10 11 12 13 14 15 16 17 18 19 20 21 22 23 24 25 26 27 28 29 30
	animation_info 0x0103, animation_triggers 0x1F
choose industry_tile stores parent: 0x7C(5) + 1
	keep value 5
	else -> none
use industry_tile 6..30: stores)",
	R"(add_on "MOOD" "Industries change every month" ""
industry 1..9: substitute 1 2 3 4 5 6 7 8 9, override 1 2 3 4 5 6 7 8 9, callback_mask 0x20
choose industry changes: 0x7C(1) + 1
	keep value 1
	umod value 3
	0 -> 3
	else -> 4
choose industry answers: callback, 0x35 -> changes, else -> none
use industry 1..9: answers)",
	R"(add_on "STOP" "Stations that move" ""
station 0: station_class "STOP", callback_mask 0x04, animation 7 1, animation_speed 1, animation_triggers 0x7F
choose station moves: random_bits & 7
choose station answers: callback, 0x140 -> 0xFE, 0x141 -> moves, else -> none
use station 0: answers)",
};

/** Saves a game with ten add-ons and four computer players. */
void MakeWorldWithAddOnsAndRivals(const TempDirectory &folder)
{
	ASSERT_TRUE(PrepareToMakeWorlds());
	const auto use = [&folder](const std::string &text) {
		const std::string name = std::to_string(_grfconfig.size()) + ".grf";
		folder.Write("data/" + name, MakeAddOn(text).bytes);
		FillGRFDetails(_grfconfig.emplace_back(std::make_unique<GRFConfig>(name)).get(), false);
	};
	std::ifstream everything(std::string(SOURCE_DIR) + "/tests/support/add_on/everything.txt");
	use({std::istreambuf_iterator<char>(everything), {}});
	use(LivingAddOn());
	for (const char *add_on : ADD_ONS) use(add_on);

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
		const int now = std::stoi("0" + this->server->Ask("frame"));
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
		for (const Difference &d : FindDifferences(this->server->home.Read("state.txt"), player.home.Read("state.txt"))) {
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
		unlucky->Signal(SIGKILL);
		const Player short_visit = Join("127.0.0.1#255"); // he goes while he gets the map
		this->server->Await("Game paused");
		short_visit->Signal(SIGKILL);
		unlucky = Join("127.0.0.1#" + std::to_string(week % 4 + 1));
		this->AwaitPlayers(1);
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
		EXPECT_NE(this->server->Await("goes on"), "") << this->server->Output();
	}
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

/** Add-ons and computer players take part, too: for a month, or as many as somebody wishes. */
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

	for (int month = 0; month < months; month++) {
		for (int i = 0; i < 2; i++) players[i]->Type("manage " + std::to_string(month * 2 + i + 1));
		this->Run(MONTH);
		this->Compare(players);
	}
	this->server->Type("companies");
	EXPECT_NE(this->server->Await("#:6("), "") << this->server->Output();
}
