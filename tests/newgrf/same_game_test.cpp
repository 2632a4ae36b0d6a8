/** Add-ons make the same game whatever was played before, and in every language. */
#include <fstream>
#include <iterator>
#include <regex>

#include "base/date_func.h"
#include "base/random_func.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "newgrf/storage.h"
#include "program/mode_switch.h"
#include "support/add_on.h"
#include "support/generated_world.h"
#include "support/run_program.h"
#include "support/temp_directory.h"
#include "support/test_language.h"

namespace {

/** One of everything, by an add-on with this number. */
AddOn MakeEverything(const std::string &grfid)
{
	std::ifstream file(std::string(SOURCE_DIR) + "/tests/support/add_on/everything.txt");
	const std::string text(std::istreambuf_iterator<char>(file), {});
	return MakeAddOn(std::regex_replace(text, std::regex("EVRY"), grfid));
}

class GameWithAddOns : public GeneratedWorld {
protected:
	void SetUp() override
	{
		GeneratedWorld::SetUp();
		_searchpaths[SP_AUTODOWNLOAD_DIR] = this->dir.path;
		for (const char *grfid : {"EVRY", "OTHR"}) {
			this->dir.Write("data/" + std::string(grfid) + ".grf", MakeEverything(grfid).bytes);
		}
	}
	void TearDown() override { _grfconfig.clear(); }

	/** The state of a new game with a file of the folder at the end of its first year. */
	static uint64_t PlayForAYear(const std::string &filename)
	{
		_grfconfig.clear();
		GRFConfig &config = *_grfconfig.emplace_back(std::make_unique<GRFConfig>(filename));
		FillGRFDetails(&config, false);
		InitializeDynamicVariables();
		SetRandomSeed(1); // computer players choose when they begin
		Generate(GW_NEWGAME, 128, 128);
		for (int tick = 0; tick < 365 * DAY_TICKS; tick++) StateGameLoop();

		EXPECT_EQ(config.status, GRF_STATUS_ACTIVATED);
		int own_industries = 0;
		for (const Industry *i : Industry::Iterate()) {
			if (GetIndustrySpec(i->type)->addon.file != nullptr) own_industries++;
		}
		EXPECT_GT(own_industries, 0);
		return StateHash();
	}

	const TempDirectory dir;
};

} // namespace

TEST_F(GameWithAddOns, IsTheSameAfterAnotherOneAndInAnotherLanguage)
{
	const uint64_t first = PlayForAYear("EVRY.grf");
	EXPECT_NE(PlayForAYear("OTHR.grf"), first);
	EXPECT_EQ(PlayForAYear("EVRY.grf"), first);
	LanguageFolder().Speak("plural_form : 0\n");
	EXPECT_EQ(PlayForAYear("EVRY.grf"), first);
}

TEST_F(GameWithAddOns, IsTheSameOnEveryMachine)
{
	if (std::string(PROGRAM) == RELEASE_PROGRAM) GTEST_SKIP() << "this is the release build";
	const std::string config = this->dir.path + "world.cfg";
	std::ofstream(config) << "[newgrf]\nEVRY.grf =\n";
	const std::string options = HEADLESS + ("-c " + config) + " -v null:ticks=27010 -g -G 5";
	const std::string here = RunProgram(options, PROGRAM).output;
	EXPECT_TRUE(here.starts_with("Game state: ")) << here;
	EXPECT_EQ(here, RunProgram(options, RELEASE_PROGRAM).output);
}

/** A game that is saved before its first tick must hold what the one that goes on does. */
TEST_F(GameWithAddOns, KeepsWhatIsStoredWhileTheLandGrows)
{
	this->dir.Write("data/mines.grf", MakeAddOn(R"(
add_on "MINE" "Mines" "For tests"
industry_tile 0..6: substitute 0 1 2 3 4 5 6, override 0 1 2 3 4 5 6, animation_info 0x0103, animation_triggers 0x1F
choose industry_tile stores parent: 0x7C(5) + 1
	keep value 5
	else -> none
use industry_tile 0..6: stores
)")
										  .bytes);
	FillGRFDetails(_grfconfig.emplace_back(std::make_unique<GRFConfig>("mines.grf")).get(), false);
	Generate(GW_NEWGAME, 128, 128);
	const auto count_storing = [] {
		int storing = 0;
		for (const Industry *i : Industry::Iterate()) storing += i->storage.Get(5) > 0;
		return storing;
	};
	const int before = count_storing();
	EXPECT_GT(before, 0);
	ClearStorageChanges(false); // as the first tick begins
	EXPECT_EQ(count_storing(), before);

	/* What the questions of a window or script store between two ticks isn't saved. */
	Industry *const industry = *Industry::Iterate().begin();
	industry->storage.Store(5, 1000);
	StateHash();
	EXPECT_NE(industry->storage.Get(5), 1000);
}
