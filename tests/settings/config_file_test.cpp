/**
 * The configuration file, from a player's text to the settings and back.
 */
#include <gtest/gtest.h>

#include "settings/client_settings.h"
#include "settings/config_file.h"
#include "settings/currency.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "support/temp_directory.h"

namespace {

// Gives each test a directory of its own for the file. The settings are globals, which outlive the
// fixture, so a test sets or loads those that it checks.
class ConfigFile : public testing::Test {
protected:
	void SetUp() override { _config_file = this->dir.path + "quarvex.cfg"; }
	// Searches for plain text, so a pattern of several lines also proves that they stand together
	// and in this order.
	bool Holds(const std::string &lines) const
	{
		return this->dir.Read("quarvex.cfg").find(lines) != std::string::npos;
	}

	TempDirectory dir;
};

} // namespace

TEST_F(ConfigFile, ReadsWhatPlayersWriteAndKeepsIt)
{
	this->dir.Write("quarvex.cfg",
		"# Ann's game\n[patches]\n# lonely\nmax_no_competitors = 3\n"
		"# pretty ones\n[newgrf]\n[zodi]\nrail_use_zodi = off\n"
		"# my settings\n"
		"[vehicle]\n# as many as I can build\nmax_trains = 0x100\nmax_ships = 99999\nservint_trains = 0\n"
		"[construction]\nautoslope = yes\nlongbridges = off\n"
		"[locale]\ndigit_group_separator = \"\"\n"
		"[misc]\nresolution = 320\n"
		"[network]\nserver_password = \"=a b\"\"\nclient_name = Ann\n"
		"[servers]\n# Ben's\ngame.example.org:3979\n"
		"[unknown]\nkey = value\n");
	LoadFromConfig();
	EXPECT_EQ(_settings_newgame.difficulty.max_no_competitors, 3);
	EXPECT_EQ(_settings_newgame.vehicle.max_trains, 256);
	// 99999 is beyond the largest number allowed and is cut to 5000.
	EXPECT_EQ(_settings_newgame.vehicle.max_ships, 5000);
	EXPECT_EQ(_settings_client.company.vehicle.servint_trains, 0);
	// "yes" is not among the words for true, so the setting is off. The file still keeps the
	// player's word, as the check after saving shows.
	EXPECT_FALSE(_settings_newgame.construction.autoslope);
	// An empty text in quotes is a value of its own, unlike the decimal separator, which the file
	// doesn't mention and which has no value at all.
	EXPECT_EQ(_settings_newgame.locale.digit_group_separator, "");
	EXPECT_EQ(_settings_newgame.locale.digit_decimal_separator, std::nullopt);
	// A resolution takes two numbers. With only 320 the whole list is refused and the default
	// remains.
	EXPECT_EQ(_cur_resolution, (Dimension{640, 480}));
	// Only the outer pair of quotes is removed; the quote, the space and the equals sign inside
	// belong to the password.
	EXPECT_EQ(_settings_client.network.server_password, "=a b\"");
	EXPECT_EQ(_network_host_list, std::vector<std::string>{"game.example.org:3979"});
	EXPECT_EQ(_currency_specs[CUSTOM_CURRENCY_ID].suffix, " credits");

	_settings_newgame.vehicle.max_ships = 7;
	_settings_newgame.construction.longbridges = true;
	// The second round starts from a file that the game wrote itself, so anything that a save
	// adds, drops or moves once more would show.
	for (int restart = 0; restart < 2; restart++) {
		ASSERT_TRUE(SaveToConfig());
		EXPECT_TRUE(this->Holds("# my settings\n"));
		// An unchanged value keeps its spelling, 0x100 rather than 256, while the changed one
		// beside it is rewritten.
		EXPECT_TRUE(this->Holds("# as many as I can build\nmax_trains = 0x100\nmax_ships = 7\n"));
		EXPECT_TRUE(this->Holds("autoslope = yes\nlongbridges = true\n"));
		EXPECT_TRUE(this->Holds("# Ann's game\n"));
		EXPECT_TRUE(this->Holds("# pretty ones\n[newgrf]\n"));
		// The setting has left [patches], which is gone after the save, and its comment has moved
		// along with it.
		EXPECT_TRUE(this->Holds("# lonely\nmax_no_competitors = 3\n"));
		EXPECT_TRUE(this->Holds("# Ben's\ngame.example.org:3979 = \n"));
		EXPECT_TRUE(this->Holds("suffix = \" credits\"\n"));
		EXPECT_TRUE(this->Holds("[unknown]\nkey = value\n"));
		EXPECT_FALSE(this->Holds("[patches]"));
		EXPECT_FALSE(this->Holds("[zodi]"));
		EXPECT_FALSE(this->Holds("sync_freq"));
		LoadFromConfig();
		EXPECT_EQ(_settings_client.network.server_password, "=a b\"");
		EXPECT_EQ(_settings_newgame.locale.digit_group_separator, "");
		EXPECT_EQ(_settings_newgame.vehicle.max_ships, 7);
	}
}

/** A server reads it again before each new game. */
TEST_F(ConfigFile, LeavesAloneWhatTheGameFoundOut)
{
	NetworkSettings &network = _settings_client.network;
	// All three start as "old", so the result tells them apart: a key that the file lacks keeps
	// its value, while a key with nothing after the equals sign empties it.
	network.network_id = network.client_name = network.server_password = "old";
	this->dir.Write("quarvex.cfg", "[network]\nclient_name = Ann\nserver_password =\n");
	LoadFromConfig();
	EXPECT_EQ(network.network_id, "old");
	EXPECT_EQ(network.client_name, "Ann");
	EXPECT_EQ(network.server_password, "");
}

/** Both go on: whoever plays or types here, and the owner who edits the file. */
TEST_F(ConfigFile, JoinsWhatHasChangedHereAndThere)
{
	NetworkSettings &network = _settings_client.network;
	const auto write = [this](const std::string &settings, const std::string &bans) {
		this->dir.Write("quarvex.cfg", "[game_creation]\nmap_x = 8\n[network]\n" + settings + "[bans]\n" + bans);
	};
	// This first load is the common starting point. What differs from it later, in memory or in
	// the file, counts as a change on that side.
	write("max_clients = 9\nserver_name = Ann's\nrcon_password = old\n", "10.0.0.1\n10.0.0.2\n");
	LoadFromConfig();
	_settings_newgame.game_creation.map_x = 7;
	network.server_password = "sesame";
	network.server_name = "Ben's";
	network.frame_freq = 5; // never in the file
	_network_ban_list = {"10.0.0.2", "10.0.0.1", "10.0.0.3"};
	write("max_clients = 12\nserver_name = Cia's\nrcon_password =\n", "10.0.0.2\n10.0.0.4\n");

	const auto expect_both = [&network] {
		EXPECT_EQ(_settings_newgame.game_creation.map_x, 7);
		EXPECT_EQ(network.server_password, "sesame");
		EXPECT_EQ(network.max_clients, 12);
		// The name was changed on both sides. On a reload the file wins.
		EXPECT_EQ(network.server_name, "Cia's");
		EXPECT_EQ(network.rcon_password, "");
		EXPECT_EQ(network.frame_freq, 5);
		// From .1 and .2 the game added .3, while the owner removed .1 and added .4. Both sets of
		// changes apply, which leaves .2, .3 and .4; the other order in memory is no change.
		EXPECT_EQ(_network_ban_list, (std::vector<std::string>{"10.0.0.2", "10.0.0.3", "10.0.0.4"}));
	};
	// A second reload finds nothing new on either side and must not undo or repeat the first.
	for (int game = 0; game < 2; game++) {
		ReloadConfig();
		expect_both();
	}
	for (int i = 0; i < 2; i++) ASSERT_TRUE(SaveToConfig());
	LoadFromConfig();
	expect_both();

	write("max_clients = 7\nserver_name = Dan's\n", "10.0.0.5\n");
	// Again both sides have a new name, but now the game saves, and then its own value wins over
	// Dan's in the file.
	network.server_name = "Eve's";
	for (int i = 0; i < 2; i++) ASSERT_TRUE(SaveToConfig());
	// The owner's 7 stays in the file through both saves and reaches the game only with the next
	// load.
	EXPECT_EQ(network.max_clients, 12) << "saving changes nothing here";
	LoadFromConfig();
	EXPECT_EQ(network.max_clients, 7);
	EXPECT_EQ(network.server_name, "Eve's");
	// The list in memory hasn't changed since the last load, so the owner's new list replaces it
	// whole.
	EXPECT_EQ(_network_ban_list, std::vector<std::string>{"10.0.0.5"});
}

/** Until then another level has hidden them. */
TEST_F(ConfigFile, TakesTheValuesOfDifficultyWithTheirLevel)
{
	const std::string values = "[difficulty]\nmax_loan = 400000\n";
	this->dir.Write("quarvex.cfg", values + "diff_level = 1\n");
	LoadFromConfig();
	EXPECT_EQ(_settings_newgame.difficulty.max_loan, 150'000u);
	// Only the level differs from the file before; the line with the loan is the same. A reload
	// that looked for changed lines alone would miss that 400000 now counts.
	this->dir.Write("quarvex.cfg", values + "diff_level = 3\n");
	ReloadConfig();
	EXPECT_EQ(_settings_newgame.difficulty.max_loan, 400'000u);
}

TEST_F(ConfigFile, TakesOverOldDifficulty)
{
	// The old form is one list without names: its third number, 1, becomes the number of towns,
	// and its fifth, 500, a loan of 500,000. With level 1 the list is passed over and the loan is
	// that of the level.
	const std::string old = "[gameopt]\ndiff_custom = 0,0,1,2,500,3,0,0,0,0,0,0,0,0,0,0,0,0\ndiff_level = ";
	this->dir.Write("quarvex.cfg", old + "3\n");
	LoadFromConfig();
	EXPECT_EQ(_settings_newgame.difficulty.max_loan, 500'000u);
	EXPECT_EQ(_settings_newgame.difficulty.number_towns, 1);

	this->dir.Write("quarvex.cfg", old + "1\n");
	LoadFromConfig();
	EXPECT_EQ(_settings_newgame.difficulty.max_loan, 150'000u);
}

TEST_F(ConfigFile, RefusesAListWithoutItsLastNumber)
{
	// An empty place spoils the list wherever it stands, even after two good numbers as in
	// "800,600,".
	for (const char *list : {"800,600,", "800,,600", "800,"}) {
		this->dir.Write("quarvex.cfg", std::string("[misc]\nresolution = ") + list + "\n");
		LoadFromConfig();
		EXPECT_EQ(_cur_resolution, (Dimension{640, 480})) << list;
	}
}

/** Or they would take turns: each save removes the first and writes one behind the others. */
TEST_F(ConfigFile, LeavesOneOfTheAddonListsThatStandTwice)
{
	this->dir.Write("quarvex.cfg", "# mine\n[newgrf]\n[misc]\n[newgrf]\nold.grf\n[newgrf]\nolder.grf\n");
	LoadFromConfig();
	ASSERT_TRUE(SaveToConfig());
	const std::string text = this->dir.Read("quarvex.cfg");
	// First and last position agree when there is one section, but also when there is none; the
	// next check rules that out.
	EXPECT_EQ(text.find("[newgrf]"), text.rfind("[newgrf]"));
	EXPECT_TRUE(this->Holds("# mine\n[newgrf]\n"));
	EXPECT_FALSE(this->Holds("old"));
}

/** It may be installed again. */
TEST_F(ConfigFile, ForgetsNoAddOnThatIsMissingForAWhile)
{
	// Neither add-on exists here. Loading, reloading and each save are all occasions on which an
	// entry without its add-on could get lost.
	this->dir.Write("quarvex.cfg", "[newgrf]\nlost.grf = 7\n[ai_players]\nLost = x=1\n");
	LoadFromConfig();
	ReloadConfig();
	for (int i = 0; i < 2; i++) ASSERT_TRUE(SaveToConfig());
	EXPECT_TRUE(this->Holds("lost.grf = 7\n"));
	EXPECT_TRUE(this->Holds("Lost = x=1\n"));
}

/** A player begins with a file that lies where nothing can be written, and has his own from the first change on. */
TEST_F(ConfigFile, BeginsAsACopyOfTheInstalledOne)
{
	// The player's own file doesn't exist yet, so the load falls back on this one.
	_installed_config_file = this->dir.Write("installed.cfg", "[vehicle]\n# house rule\nmax_trains = 3\n");
	LoadFromConfig();
	EXPECT_EQ(_settings_newgame.vehicle.max_trains, 3);
	_settings_newgame.vehicle.max_trains = 4;
	ASSERT_TRUE(SaveToConfig());
	EXPECT_TRUE(this->Holds("# house rule\nmax_trains = 4\n"));
	EXPECT_EQ(this->dir.Read("installed.cfg"), "[vehicle]\n# house rule\nmax_trains = 3\n");

	// Now both files exist, and the player's own must be the one that is read: 4, not 3.
	LoadFromConfig();
	EXPECT_EQ(_settings_newgame.vehicle.max_trains, 4);
	// The path is global and would otherwise offer this file to later tests as well.
	_installed_config_file.clear();
}

TEST_F(ConfigFile, IsNeverReplacedWhenItCannotBeRead)
{
	// A directory under the file's name is there but can't be read as a file. Saving has to fail
	// and leave it in place, not put a new file over it.
	std::filesystem::create_directory(_config_file);
	EXPECT_FALSE(SaveToConfig());
	EXPECT_TRUE(std::filesystem::is_directory(_config_file));
}
