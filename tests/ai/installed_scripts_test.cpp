/**
 * Scripts and libraries that players install, and how one is chosen and set up.
 */
#include "support/installed_scripts.h"

#include <gtest/gtest.h>

#include "ai/ai_config.h"
#include "ai/ai_instance.h"
#include "base/random_func.h"
#include "files/ini.h"
#include "network/content_type.h"
#include "script/scrmem.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/groups.h"
#include "support/company_world.h"
#include "support/tar_archive.h"

namespace {

// The endless loop keeps the script alive, and Sleep gives control back to the game on each pass.
const std::string SLEEPS = "function Start() { while (true) Sleep(10) }";

// Every key is followed by a space, the last one too, so the expected texts end with one.
std::string NamesOf(const AI::InfoList &list)
{
	std::string names;
	for (const auto &[key, info] : list) names += key + " ";
	return names;
}

// Tests write scripts to disk, call AI::Rescan to have them noticed, and start one through
// FirstWords to see which code really runs. Without the rescan, a changed file wouldn't show in
// the list.
class InstalledAIs : public CompanyAndRival {
protected:
	void SetUp() override
	{
		CompanyAndRival::SetUp();
		// A fixed seed gives random settings the same values in each run.
		SetRandomSeed(1);
		AI::Initialize();
	}

	/** The newest line of the log of a script that has just been started. */
	std::string FirstWords()
	{
		// Starts whatever the company's configuration names at this moment, so ChangeAI or Rescan
		// must come before. One turn of the game loop is enough, as the scripts here log their
		// line before they first sleep. With no usable script the dummy starts, and the line is
		// its message.
		AI::StartNew(this->company->index, false);
		AI::GetInstance(this->company->index)->GameLoop();
		return AIStorage::Find(this->company->index)->log.back().text;
	}

	// As a member it is built before SetUp runs and destroyed after TearDown.
	InstalledScripts scripts;
};

/** Authors pack a folder that is called like others, or the files alone; some tools put files of their own beside it.
 */
TEST_F(InstalledAIs, PlayHoweverTheyArePacked)
{
	// Puts the extra entries first, then the three script files under the given folder. The
	// greeting sits in a part that main.nut requires by a relative path, so it is heard only if
	// that path is resolved within the right archive.
	const auto pack = [this](const std::string &name, std::vector<TarMember> others, const std::string &folder) {
		others.insert(others.end(),
			{{folder + "info.nut", InstalledScripts::MakeInfo(name, 1)},
				{folder + "main.nut", "require(\"parts/a.nut\")"},
				{folder + "parts/a.nut", "class " + name + " extends AIController { function Start() { AILog.Info(\"" +
											 name + "\"); while (true) Sleep(10) } }"}});
		this->scripts.Write("ai/" + name + ".tar", Tar(others));
	};
	// Each way of packing is used twice, so two archives hold entries of the same name, such as
	// script/info.nut, and mustn't be mixed up.
	for (const std::string which : {"1", "2"}) {
		// In a tar header the type '5' marks a directory.
		pack("Folder" + which, {{"script/", "", '5'}}, "script/");
		pack("Dot" + which, {{"./", "", '5'}, {"./parts/", "", '5'}}, "./");
		pack("Bare" + which, {}, "");
		// The second info.nut, whose name begins with "._", isn't a script and must be passed over
		// without a fault.
		pack("Strange" + which, {{"._ai", "?"}, {"__MACOSX/", "", '5'}, {"__MACOSX/ai/._info.nut", "?"}}, "ai/");
	}
	// An archive without any info.nut is neither listed nor reported.
	this->scripts.Write("ai/manual.tar", Tar({{"manual/", "", '5'}, {"manual/readme.txt", "How they play"}}));
	AI::Rescan();
	EXPECT_EQ(NamesOf(AI::GetInfoList()), "bare1.1 bare2.1 dot1.1 dot2.1 folder1.1 folder2.1 strange1.1 strange2.1 ");
	for (const auto &[key, info] : AI::GetInfoList()) {
		AIConfig::GetConfig(this->company->index).ChangeAI(info->name);
		EXPECT_EQ(FirstWords(), info->name);
	}
	EXPECT_EQ(AI::GetFaults(), std::vector<std::string>{}) << "what is no script has no faults";
}

TEST_F(InstalledAIs, AreFoundAsFolderAndArchiveAndImportLibraries)
{
	// W exists only if the import at the top of the script has bound the library to that name.
	const auto saying = [](const std::string &word) {
		return "function Start() { AILog.Info(\"" + word + " \" + W.Get()); while (true) Sleep(10) }";
	};
	// The import both returns the class and binds it to W; the script throws if the two differ.
	const std::string import = "local words = import(\"WORDS.Words\", \"W\", 2); if (words.Get() != W.Get()) throw 0\n";
	this->scripts.Add("Twice", saying("folder"));
	// The old text is read before the file is written anew, so the import ends up in front of it.
	this->scripts.Write("ai/Twice-1/main.nut", import + this->scripts.Read("ai/Twice-1/main.nut"));
	// Version 2 declares that it can take over from version 1, which the lookup of "Twice.1" below
	// relies on.
	const std::string info = InstalledScripts::MakeInfo("Twice", 2, "function MinVersionToLoad() { return 1 }");
	const auto archive_saying = [&](const std::string &word) {
		// The notes grow with the word and shift what follows: 7 letters make 700 bytes or two tar
		// blocks, 13 make 1300 bytes or three. Offsets remembered from the earlier archive would
		// then lead to the wrong place.
		return Tar({{"twice2/", "", '5'}, {"twice2/notes.txt", std::string(100 * word.size(), '-')},
			{"twice2/info.nut", info}, {"twice2/main.nut", "require(\"parts/all.nut\")"},
			{"twice2/parts/all.nut", import + "class Twice extends AIController { " + saying(word) + " }"}});
	};
	const std::string archive = this->scripts.Write("ai/twice.tar", archive_saying("archive"));
	this->scripts.Write("ai/library/words/main.nut", "class Words { static function Get() { return \"word\" } }");
	this->scripts.Write("ai/library/words/library.nut",
		"class Library extends AILibrary { " + InstalledScripts::Describe("Words", 2) +
			"function GetCategory() { return \"words\" } }\nRegisterLibrary(Library())");
	AI::Rescan();

	EXPECT_EQ(NamesOf(AI::GetInfoList()), "twice.1 twice.2 ");
	EXPECT_EQ(AI::GetUniqueInfoList().at("twice")->version, 2);
	EXPECT_EQ(AI::FindInfo("TWICE", -1, false)->version, 2);
	EXPECT_EQ(AI::FindInfo("Twice.1", -1, false)->version, 2) << "it takes over from version 1";
	// With the last argument true only this very version will do, so version 3 isn't found at all.
	EXPECT_EQ(AI::FindInfo("Twice", 1, true)->version, 1);
	EXPECT_EQ(AI::FindInfo("Twice", 3, true), nullptr);

	AIConfig &config = AIConfig::GetConfig(this->company->index);
	config.ChangeAI("Twice", 2, true);
	EXPECT_EQ(FirstWords(), "archive word");
	ContentInfo content;
	content.type = CONTENT_AI;
	// The four letters of the short name, the first in the lowest byte.
	content.unique_id = 'T' | 'E' << 8 | 'S' << 16 | 'T' << 24;
	EXPECT_TRUE(AI::HasAI(content, false));
	EXPECT_FALSE(AI::HasAI(content, true));

	this->scripts.Write("ai/twice.tar", archive_saying("newer archive"));
	AI::Rescan();
	EXPECT_EQ(FirstWords(), "newer archive word");

	std::filesystem::remove(archive);
	AI::Rescan();
	EXPECT_EQ(NamesOf(AI::GetInfoList()), "twice.1 ");
	// Must be asked before FirstWords starts the company's script anew. Until then the instance
	// goes on with version 2, although its archive is gone.
	EXPECT_EQ(AI::GetInstance(this->company->index)->GetInfo().version, 2) << "who plays goes on";
	EXPECT_EQ(FirstWords(), "folder word");
	EXPECT_EQ(config.GetInfo()->version, 1);

	std::filesystem::remove_all(this->scripts.path + "ai/Twice-1");
	// Set before the last version vanishes, to show that only the script is dropped from the
	// configuration and not its settings.
	config.SetSetting("start_date", 5);
	AI::Rescan();
	EXPECT_EQ(config.GetSetting("start_date"), 5) << "he keeps his settings";
	EXPECT_NE(FirstWords().find("Find more online"), std::string::npos) << "the dummy plays";
	EXPECT_FALSE(config.HasAI());
}

TEST_F(InstalledAIs, TellWhatIsWrongWithTheirDescription)
{
	// Each member spoils the description in one way. The position 1/324 in the first fault counts
	// the generated text in front of the member, so it shifts if MakeInfo or Describe changes.
	const std::pair<std::string, std::string> cases[] = {
		{"while (true) {}", "Error Bad-1/info.nut:1/324: expected 'IDENTIFIER'"},
		{"function GetVersion() { return \"1\" }", "the method 'GetVersion' gives back something else than it should"},
		{"function GetName() { while (true) {} }", "too many instructions without a chance to suspend"},
		{"function GetShortName() { return \"LONGER\" }",
			"The AI 'Bad' returned a string from GetShortName() which is not four characters. Unable to load the AI."},
		{"function GetAPIVersion() { return \"0.8\" }",
			"Loading info.nut from (Bad.1): GetAPIVersion returned invalid version"},
		{"function GetSettings() { AddSetting({name = \"a\"}) }",
			"please define all properties of a setting (min/max not allowed for booleans)"},
		{"function GetSettings() { AddLabels(\"a\", {_1 = \"b\"}) }",
			"Trying to add labels for non-defined setting 'a'"},
	};
	// Each pass overwrites the same folder, so the fault of the case before must be gone after the
	// rescan.
	for (const auto &[member, fault] : cases) {
		this->scripts.Add("Bad", SLEEPS, 1, member);
		AI::Rescan();
		EXPECT_EQ(NamesOf(AI::GetInfoList()), "") << member;
		EXPECT_EQ(FirstWords(), "Bad-1: " + fault) << "the dummy tells it";
	}

	this->scripts.Write("ai/Bad-1/info.nut", "");
	AI::Rescan();
	EXPECT_EQ(FirstWords(), "Bad-1: info.nut doesn't call RegisterAI");
	std::filesystem::remove(this->scripts.path + "ai/Bad-1/main.nut");
	// Two rescans must print the fault once, and the comparison is with the whole output.
	testing::internal::CaptureStderr();
	AI::Rescan();
	AI::Rescan(); // each game begins with one
	EXPECT_EQ(testing::internal::GetCapturedStderr(), "dbg: [ai] Bad-1: main.nut is missing\n");
	EXPECT_EQ(FirstWords(), "Bad-1: main.nut is missing");

	this->scripts.Add("Bad", SLEEPS, 1, "function GetURL() { return \"somewhere\" }");
	AI::Rescan();
	EXPECT_EQ(NamesOf(AI::GetInfoList()), "bad.1 ");
}

TEST_F(InstalledAIs, HaveSettingsWithinTheirLimits)
{
	// The name "a,b" holds the character that separates settings when they are saved, so it is
	// stored as a_b. The setting "odd" has its limits the wrong way round and the largest
	// deviation, which mustn't upset the arithmetic when a value is drawn.
	const std::string settings =
		"function GetSettings() {"
		"AddSetting({name = \"a,b\", description = \"\", min_value = -5, max_value = 5, easy_value = 1, medium_value = "
		"2, "
		"hard_value = 3, custom_value = 4, flags = 0}); AddLabels(\"a,b\", {_1 = \"few\", _2 = \"many\"});"
		"AddSetting({name = \"coin\", description = \"\", easy_value = 0, medium_value = 0, hard_value = 0, "
		"custom_value = 0, flags = AICONFIG_BOOLEAN | AICONFIG_RANDOM});"
		"AddSetting({name = \"odd\", description = \"\", min_value = 2147483647, max_value = -2147483647 - 1, "
		"easy_value "
		"= 0, medium_value = 0, hard_value = 0, custom_value = 0, random_deviation = 2147483647, flags = 0}) }";
	this->scripts.Add("Choosy", SLEEPS, 1, settings);
	AI::Rescan();
	AIConfig &config = AIConfig::GetConfig(this->company->index);
	int heads = 0;
	_settings_game.difficulty.diff_level = DIFFICULTY_LEVEL_CUSTOM;
	for (int i = 0; i < 100; i++) {
		// Choosing the script again draws the random settings anew. Around 50 of 100 heads are to
		// be expected, and the bounds lie four standard deviations away.
		config.ChangeAI("Choosy");
		heads += config.GetSetting("coin");
	}
	EXPECT_GT(heads, 30);
	EXPECT_LT(heads, 70);
	EXPECT_EQ(config.GetInfo()->config_items[1].labels.at(2), "many");

	config.ResetSettings();
	// The first value is beyond the range of an int and ends at the maximum of 5, the unknown name
	// is dropped, and -3 becomes 0 for a boolean.
	config.StringToSettings("a_b=99999999999,missing=1,coin=-3");
	EXPECT_EQ(config.SettingsToString(), "a_b=5,coin=0");
	// A part without "=" is skipped and doesn't spoil the part before it.
	config.StringToSettings("a_b=-4,broken");
	EXPECT_EQ(config.GetSetting("a_b"), -4);
	EXPECT_EQ(config.GetSetting("missing"), -1);
	// The first three levels use the script's own values; only the custom level uses the stored
	// -4.
	const int by_level[] = {1, 2, 3, -4};
	for (int level = 0; level < 4; level++) {
		_settings_game.difficulty.diff_level = level;
		EXPECT_EQ(config.GetSetting("a_b"), by_level[level]);
	}

	config.ChangeAI("");
	_settings_game.difficulty.diff_level = DIFFICULTY_LEVEL_CUSTOM;
	config.SetSetting("start_date", 5000);
	// Without a script, start_date still has its limit: 5000 is cut to 3600.
	EXPECT_EQ(config.GetSetting("start_date"), 3600);
}

/** Whatever one is called, the configuration file has a line for each company. */
TEST_F(InstalledAIs, KeepTheirCompaniesForTheNextStart)
{
	// The script calls itself The "only" one, in double quotes, but is listed with single ones.
	this->scripts.Add("Proud", SLEEPS, 1, "function GetName() { return \"The \\\"only\\\" one\" }");
	this->scripts.Add("Plain", SLEEPS);
	AI::Rescan();
	const std::string names[] = {"", "The 'only' one", "Plain"};
	const auto get_config = [](int company) -> AIConfig & {
		return AIConfig::GetConfig(static_cast<CompanyID>(company), SETTING_SOURCE_NEWGAME);
	};
	// Company 0 has no script, yet needs its line in the file, or the next two would move up by
	// one.
	for (int company = 0; company < 3; company++) get_config(company).ChangeAI(names[company]);

	const std::string file = this->scripts.path + "players.cfg";
	// Two objects, so that what is loaded has really been through the file.
	IniFile written, read;
	SaveAIPlayers(written);
	ASSERT_TRUE(written.SaveToDisk(file));
	ASSERT_TRUE(read.LoadFromDisk(file, NO_DIRECTORY));
	LoadAIPlayers(read);
	EXPECT_FALSE(get_config(0).HasAI());
	for (int company = 1; company < 3; company++) EXPECT_TRUE(get_config(company).HasAI()) << names[company];
	EXPECT_EQ(get_config(2).GetName(), "Plain");
}

TEST_F(InstalledAIs, EndWhenAllHoldTooMuchAndTheyMost)
{
	this->scripts.Add("Modest", SLEEPS);
	this->scripts.Add("Greedy", "function Start() { local held = array(100000); while (true) Sleep(10) }");
	AI::Rescan();
	const auto start = [](const Company *c, const char *name) {
		AIConfig::GetConfig(c->index).ChangeAI(name);
		AIInstance *script = AI::StartNew(c->index, false);
		// A script may already die while it is being started, and then gets no turn.
		if (!script->HasDied()) script->GameLoop();
		return script;
	};
	const AIInstance *greedy = start(this->company, "Greedy");
	// The limit becomes what is in use right now, so starting the next script must exceed it. The
	// greedy one holds the most and has to go, not the one that happens to ask for more.
	const size_t usual_limit = std::exchange(AI::max_memory, ScrMemoryInUse());
	const AIInstance *modest = start(this->other, "Modest");
	EXPECT_TRUE(greedy->HasDied());
	EXPECT_FALSE(modest->HasDied());
	EXPECT_EQ(AIStorage::Find(this->company->index)->log.at(1).text,
		std::string("Your script made an error: ") + SCR_ERROR_MEMORY);
	// The limit is shared by the whole program and would otherwise stop scripts in later tests.
	AI::max_memory = usual_limit;
}

} // namespace
