/**
 * Games go into files and come back as they were.
 */
#include "saveload/saveload_func.h"

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <vector>

#include "base/date_func.h"
#include "base/log.h"
#include "command/gamelog.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "network/tick.h"
#include "play/random_manager.h"
#include "saveload/save_archive.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "settings/setting_desc.h"
#include "settings/switch_mode.h"
#include "support/game_state.h"
#include "support/generated_world.h"
#include "support/scenery.h"
#include "support/temp_directory.h"
#include "town/town.h"
#include "video/frame.h"
#include "worldgen/reset.h"

namespace {

/** A small world in which companies have built what came to their minds. */
class Savegames : public GeneratedWorld {
protected:
	void SetUp() override
	{
		GeneratedWorld::SetUp();
		Generate();
		FoundTown();
		while (Company::GetNumItems() < 3) DoStartupNewCompany(false);
		RandomManager manager(1);
		for (int i = 0; i < 3'000; i++) {
			manager.Decide(static_cast<CompanyID>(i % 3));
			if (i % 8 == 0) StateGameLoop();
		}
		SetLocalCompany(COMPANY_FIRST);
	}

	/** Nobody may play on a map without a town. */
	static void FoundTown()
	{
		if (Town::GetNumItems() == 0) Town::Create(TileXY(20, 20))->custom_name = "Little Saving";
	}

	std::string File(const char *name) const { return this->home.path + name; }
	void Save(const char *name) const { ASSERT_EQ(SaveOrLoad(this->File(name), SL_SAVE, NO_DIRECTORY), SL_OK); }
	void Load(const char *name) const
	{
		ASSERT_EQ(SaveOrLoad(this->File(name), SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
	}
	/** What gets its name from the game. */
	void SaveBelowHome() const
	{
		std::filesystem::create_directories(this->File("save/autosave"));
		_searchpaths[SP_PERSONAL_DIR] = this->home.path;
	}
	void SwitchTo(SwitchMode mode, const char *name, bool is_scenario = false) const
	{
		RequestSwitch({.mode = mode, .file = {.name = this->File(name), .is_scenario = is_scenario}});
		CarryOutSwitch();
	}

	TempDirectory home;
};

TEST_F(Savegames, GoOnAsTheGameThatRan)
{
	this->Save("one.sav");
	const std::string before = GameState();
	for (int i = 0; i < 2'000; i++) StateGameLoop();
	const std::string later = GameState();

	this->Load("one.sav");
	EXPECT_EQ(GameState(), before);
	this->Save("two.sav");
	for (int i = 0; i < 2'000; i++) StateGameLoop();
	EXPECT_EQ(GameState(), later);

	this->Load("two.sav");
	this->Save("three.sav");
	EXPECT_EQ(this->home.Read("two.sav"), this->home.Read("three.sav"));
}

/**
 * Whatever happened to a file: it is refused with a reason and the game goes on, or it is the game that was saved. Very
 * few changes are neither, since the sum that guards packed data stays the same when 0 20 20 0 becomes 20 0 0 20.
 */
TEST_F(Savegames, AreCompleteOrRefused)
{
	GamelogReset(); // it names the program, and each version would try another file
	this->Save("good.sav");
	const std::string good = this->home.Read("good.sav");
	const std::string saved = GameState();
	_date_fract ^= 1; // the running game is another one
	const std::string running = GameState();

	_debug_sl_level = -1; // thousands of reasons
	int accepted = 0;
	int unnoticed = 0;
	const auto expect_sound = [&](const std::string &content) {
		const std::string file = this->home.Write("odd.sav", content);
		const bool is_good = CheckSavegame(file, SL_LOAD, NO_DIRECTORY);
		std::filesystem::remove(file); // a disk is slow when a file is written over
		if (!is_good) {
			ASSERT_FALSE(GetSaveLoadErrorString().empty());
			return;
		}
		accepted++;
		if (SaveOrLoad(file, SL_LOAD, NO_DIRECTORY) != SL_OK || GameState() != saved) {
			unnoticed++;
			this->Load("good.sav");
		}
		_date_fract ^= 1;
	};
	for (size_t length = 0; length < good.size(); length++) expect_sound(good.substr(0, length));
	EXPECT_EQ(accepted, 0);
	EXPECT_EQ(GameState(), running);
	for (size_t i = 0; i < good.size(); i++) {
		std::string changed = good;
		changed[i] ^= static_cast<char>(1 + i % 255);
		expect_sound(changed);
	}
	EXPECT_LT(accepted, 20) << "few bits mean nothing";
	EXPECT_LE(unnoticed, 2);
	EXPECT_EQ(GameState(), running);
}

TEST_F(Savegames, AreLookedAtBeforeTheGameEnds)
{
	const std::string running = GameState();
	this->home.Write("odd.sav", "QVXZ no savegame");
	for (const SwitchMode mode : {SWITCH_LOAD_GAME, SWITCH_EDIT_SCENARIO, SWITCH_PLAY_SCENARIO}) {
		this->SwitchTo(mode, "odd.sav");
		EXPECT_EQ(GameState(), running);
		EXPECT_EQ(_game_mode, GM_NORMAL);
	}
}

/** Some faults show only when the file has become a game. */
TEST_F(Savegames, GiveTheRunningGameBackWhenTheyCantBePlayed)
{
	const std::string running = GameState();
	const unsigned turn = std::exchange(_cur_company_tick_index, MAX_COMPANIES);
	this->Save("odd.sav");
	_cur_company_tick_index = turn;
	for (const SwitchMode mode : {SWITCH_LOAD_GAME, SWITCH_EDIT_SCENARIO, SWITCH_PLAY_SCENARIO}) {
		this->SwitchTo(mode, "odd.sav");
		EXPECT_EQ(GameState(), running);
		EXPECT_EQ(_game_mode, GM_NORMAL);
		EXPECT_EQ(_local_company, COMPANY_FIRST);
	}

	this->SaveBelowHome();
	_settings_client.gui.autosave_on_exit = true;
	HandleEndSignal(); // which came while the file was loaded
	EXPECT_TRUE(FileExists(this->File("save/autosave/exit.sav")));
}

TEST_F(Savegames, KeepTheRunningGameWhenThatCantBePlayedAgainEither)
{
	this->SaveBelowHome();
	_cur_company_tick_index = MAX_COMPANIES;
	this->Save("odd.sav");
	this->SwitchTo(SWITCH_LOAD_GAME, "odd.sav");
	EXPECT_EQ(_game_mode, GM_MENU);

	const std::filesystem::directory_iterator files(this->File("save/autosave"));
	ASSERT_NE(files, std::filesystem::directory_iterator());
	EXPECT_TRUE(CheckSavegame(files->path(), SL_LOAD, NO_DIRECTORY));
}

TEST_F(Savegames, MakeOnlyTheCompaniesOfScenariosYoung)
{
	const Year founded = --Company::Get(COMPANY_FIRST)->founding_year;
	this->Save("game.sav");
	this->Save("land.scn");
	this->SwitchTo(SWITCH_LOAD_GAME, "land.scn", true);
	EXPECT_EQ(Company::Get(COMPANY_FIRST)->founding_year, _cur_year);
	this->SwitchTo(SWITCH_LOAD_GAME, "game.sav");
	EXPECT_EQ(Company::Get(COMPANY_FIRST)->founding_year, founded);
}

TEST_F(Savegames, ShowTheirYearInTheEditor)
{
	_settings_game.game_creation.starting_year = _cur_year - 1;
	this->Save("land.scn");
	this->SwitchTo(SWITCH_EDIT_SCENARIO, "land.scn", true);
	EXPECT_EQ(_settings_game.game_creation.starting_year, _cur_year);
}

/** A server would keep it without anybody who plays it. */
TEST_F(Savegames, GetNoCompanyInTheEditor)
{
	DoCommandP(0, CompanyControl{CCM_DELETE, COMPANY_FIRST}, CMD_COMPANY_CTRL);
	this->Save("land.scn");
	this->SwitchTo(SWITCH_EDIT_SCENARIO, "land.scn", true);
	EXPECT_FALSE(Company::IsValidID(COMPANY_FIRST));
	this->SwitchTo(SWITCH_LOAD_GAME, "land.scn", true);
	EXPECT_TRUE(Company::IsValidID(COMPANY_FIRST));
}

/** A server's game leaves everybody his currency; one that is loaded instead brings its own. */
TEST_F(Savegames, BringAllSettingsAfterANetworkGame)
{
	constexpr uint8_t POUNDS = 0;
	constexpr uint8_t DOLLARS = 1;
	_settings_game.locale.currency = DOLLARS;
	this->Save("game.sav");
	_settings_newgame.locale.currency = POUNDS;
	_networking = true;
	EXPECT_TRUE(CheckSavegame(this->File("game.sav"), SL_LOAD, NO_DIRECTORY));
	_networking = false;
	this->Load("game.sav");
	EXPECT_EQ(_settings_game.locale.currency, DOLLARS);
}

/** On a disk that is full, and whenever the program is killed, there is still a complete game. */
TEST_F(Savegames, NeverReplaceACompleteFileByHalfAFile)
{
	this->Save("game.sav");
	const std::string before = this->home.Read("game.sav");
	StateGameLoop();

	rlimit all;
	ASSERT_EQ(getrlimit(RLIMIT_FSIZE, &all), 0);
	const auto when_full = std::signal(SIGXFSZ, SIG_IGN);
	const rlimit half = {before.size() / 2, all.rlim_max};
	ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &half), 0);
	EXPECT_EQ(SaveOrLoad(this->File("game.sav"), SL_SAVE, NO_DIRECTORY), SL_ERROR);
	setrlimit(RLIMIT_FSIZE, &all);
	std::signal(SIGXFSZ, when_full);
	EXPECT_NE(GetSaveLoadErrorString().find("can't be written"), std::string::npos) << GetSaveLoadErrorString();
	EXPECT_EQ(this->home.Read("game.sav"), before);

	for (int i = 0; i < 20; i++) {
		const pid_t player = fork();
		if (player == 0) {
			while (true) SaveOrLoad(this->File("game.sav"), SL_SAVE, NO_DIRECTORY);
		}
		usleep(1'000 + i * 700);
		kill(player, SIGKILL);
		waitpid(player, nullptr, 0);
		ASSERT_TRUE(CheckSavegame(this->File("game.sav"), SL_LOAD, NO_DIRECTORY)) << GetSaveLoadErrorString();
	}
}

/** They hold the world as it was, and until they are complete there is the file before. */
TEST_F(Savegames, ArePackedWhileTheGameGoesOn)
{
	this->Save("game.sav");
	const std::string before = this->home.Read("game.sav");
	StateGameLoop();
	this->Save("now.sav");

	std::vector<bool> told;
	const auto save = [&](const char *name) {
		BeginToSave(this->File(name), NO_DIRECTORY, [&told](bool is_saved) { told.push_back(is_saved); });
	};
	save("game.sav");
	ContinueSaving();
	StateGameLoop();
	EXPECT_EQ(told, std::vector<bool>());
	EXPECT_EQ(this->home.Read("game.sav"), before);
	EXPECT_TRUE(CheckSavegame(this->File("game.sav"), SL_LOAD, NO_DIRECTORY)) << "loading waits for it";
	EXPECT_EQ(this->home.Read("game.sav"), this->home.Read("now.sav"));

	save("no folder/game.sav");
	save("later.sav");
	WaitTillSaved();
	EXPECT_EQ(told, std::vector({true, false, true}));
}

TEST_F(Savegames, StayWhenTheirPlayerHasProtectedThem)
{
	this->Save("game.sav");
	std::filesystem::permissions(this->File("game.sav"), std::filesystem::perms(0444));
	const auto save = [this] {
		this->home.EnterAsNobody();
		_exit(SaveOrLoad("game.sav", SL_SAVE, NO_DIRECTORY));
	};
	EXPECT_EXIT(save(), testing::ExitedWithCode(SL_ERROR), "can't be written");
}

/** In no other place would a list show them. */
TEST_F(Savegames, GoToTheirFolderOrNowhere)
{
	_personal_dir = this->home.path;
	_searchpaths = {this->home.path};
	EXPECT_EQ(SaveOrLoad("game.sav", SL_SAVE, SAVE_DIR), SL_OK) << "somebody has removed it";
	EXPECT_TRUE(std::filesystem::remove(this->File("save/game.sav")));
	std::filesystem::remove(this->File("save"));
	this->home.Write("save", "no folder");
	EXPECT_EQ(SaveOrLoad("game.sav", SL_SAVE, SAVE_DIR), SL_ERROR);
}

/** How a savegame begins: its format and its version. */
static std::string MakeHead(const std::string &format, int version = SAVEGAME_VERSION)
{
	return format + std::string{'\0', static_cast<char>(version), '\0', '\0'};
}

TEST_F(Savegames, ArePackedAsThePlayerWants)
{
	const auto save_as = [this](const char *format) {
		_savegame_format = format;
		this->Save("game.sav");
		return this->home.Read("game.sav");
	};
	const std::string usual = save_as("");
	const std::string plain = save_as("none");
	EXPECT_EQ(usual.substr(0, 8), MakeHead("QVXZ"));
	EXPECT_EQ(plain.substr(0, 8), MakeHead("QVXN"));
	EXPECT_EQ(plain.substr(plain.size() - 4), std::string(4, '\0'));
	const std::string filled_up = this->home.Write("old.sav", plain + std::string(1'000, '\0'));
	EXPECT_TRUE(CheckSavegame(filled_up, SL_LOAD, NO_DIRECTORY)) << GetSaveLoadErrorString();
	EXPECT_GT(save_as("zlib:0").size(), plain.size());
	for (const char *same : {"zlib", "zlib:6", "zlib:10", "zlib:x", "lzo", "lzma:3"})
		EXPECT_EQ(save_as(same), usual) << same;
}

TEST(SavegameFiles, TellWhyTheyCantBeLoaded)
{
	const TempDirectory home;
	const std::pair<std::string, const char *> CASES[] = {
		{MakeHead("QVXZ").substr(0, 7), "can't be read"},
		{MakeHead("QVXZ", SAVEGAME_VERSION + 1), "newer version"},
		{MakeHead("QVXX", SAVEGAME_VERSION + 1), "newer version"}, // in a format that this version can't read, either
		{MakeHead("QVXX"), "'lzma' is not available"},
		{{"abcd\xFF\xFF\0\0", 8}, "'lzo' is not available"},
	};
	for (const auto &[content, reason] : CASES) {
		EXPECT_FALSE(CheckSavegame(home.Write("odd.sav", content), SL_LOAD, NO_DIRECTORY));
		EXPECT_NE(GetSaveLoadErrorString().find(reason), std::string::npos) << GetSaveLoadErrorString();
	}
}

} // namespace
