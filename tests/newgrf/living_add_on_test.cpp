/** A world full of what an add-on brings lives on alike, whoever looks at it and however often it is loaded. */
#include "support/living_add_on.h"

#include <gtest/gtest.h>

#include "base/function_ref.h"
#include "catalogue/texts/newgrf.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "industry/industry.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "saveload/saveload_func.h"
#include "saveload/state_hash.h"
#include "station/station.h"
#include "support/busy_game.h"
#include "support/curious_player.h"
#include "support/paths.h"
#include "support/run_program.h"
#include "support/scenery.h"
#include "support/sound_world.h"
#include "support/temp_directory.h"
#include "support/test_screen.h"
#include "vehicle/road/roadveh.h"

namespace {

// Plays a busy game full of add-on content and compares hashes of its state. One test plays the
// same two years plainly, with a player looking around, and with saving and loading in between.
// Another compares this build with the release program, and the last takes the add-on away,
// changes it and brings it back. The fixture gives each test a directory of its own for the add-on
// and the saved game.
constexpr int YEAR = 365 * DAY_TICKS;

class LivingAddOns : public testing::Test {
protected:
	void SetUp() override { InstallLivingAddOn(this->dir); }
	void TearDown() override { _grfconfig.clear(); }

	void SaveAndLoad() const
	{
		this->Save();
		this->Load();
	}
	void Save() const { ASSERT_EQ(SaveOrLoad(this->dir.path + "game.sav", SL_SAVE, NO_DIRECTORY), SL_OK); }
	void Load() const
	{
		ASSERT_EQ(SaveOrLoad(this->dir.path + "game.sav", SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
	}

	const TempDirectory dir;
};

/** Whether it all took part. */
void ExpectLife()
{
	// Equal hashes say little if the add-on's things stood idle, so this asks for articulated
	// lorries, animated stations in use and industries that have stored something.
	int parts = 0;
	for (const RoadVehicle *v : RoadVehicle::Iterate()) parts += v->IsArticulatedPart();
	EXPECT_GT(parts, 0);
	int moving_stations = 0;
	for (const Station *st : Station::Iterate()) moving_stations += st->anim_triggers != 0 && st->time_since_load < 255;
	EXPECT_GT(moving_stations, 0);
	int64_t stored = 0;
	for (const Industry *i : Industry::Iterate()) stored += i->storage.Get(0);
	EXPECT_GT(stored, 200);
}

} // namespace

TEST_F(LivingAddOns, PlayTheSameGameWhoeverLooksOrLoads)
{
	constexpr int PARTS = 10;
	// Begins the game afresh and calls `between` after each of ten parts. The screen is there in
	// the plain run too, so the runs differ in nothing but `between`.
	const auto play = [this](FunctionRef<void()> between) {
		const std::unique_ptr<BusyGame> game = BeginLivingGame(this->dir);
		const TestScreen screen("8bpp-optimized", 640, 480);
		// Needed for each run, since the looking player switches to another company.
		SetLocalCompany(COMPANY_FIRST);
		for (int part = 0; part < PARTS; part++) {
			game->Run(2 * YEAR / PARTS);
			between();
		}
		ExpectLife();
		EXPECT_EQ(FindFault(), "");
		return StateHash();
	};
	const uint64_t plain = play([] {});
	const auto look = [] {
		SetLocalCompany(static_cast<CompanyID>(COMPANY_FIRST + 1)); // news tell him other things
		const ViewPort map = WholeMap(ZOOM_OUT_8X);
		DrawView(map, map.width, map.height);
		LookAtEverything();
	};
	EXPECT_EQ(play(look), plain);
	EXPECT_EQ(play([this] { this->SaveAndLoad(); }), plain);
}

TEST_F(LivingAddOns, AreTheSameOnEveryMachine)
{
	constexpr int TICKS = YEAR / 4;
	// The release build would only be compared with itself.
	if (std::string(PROGRAM) == RELEASE_PROGRAM) GTEST_SKIP() << "the other builds compare themselves with this one";
	// The BusyGame is gone at the end of this line, but the world it played in stays and is hashed
	// below.
	BeginLivingGame(this->dir)->Run(TICKS);
	const ProgramRun release = RunShell(Quoted(RELEASE_TESTS) + (" living_game " + std::to_string(TICKS)));
	EXPECT_EQ(std::strtoull(release.output.c_str(), nullptr, 16), StateHash());
}

/** A game that has lost its add-on waits for its player, who may let it go on. */
TEST_F(LivingAddOns, AreDoneWithoutAndComeBack)
{
	constexpr int QUARTER = YEAR / 4;
	const auto play = [](int ticks) {
		while (ticks-- > 0) StateGameLoop();
	};
	BeginLivingGame(this->dir)->Run(QUARTER);
	this->Save();
	// Plays on after saving, to have a hash that the game must reach again once the right add-on
	// is back.
	play(QUARTER);
	const uint64_t later = StateHash();

	const auto play_for_a_year = [&](StringID warning) {
		// The add-on's file has just been changed on disk, and loading goes by the list of files
		// found here.
		ScanNewGRFFiles();
		this->Load();
		EXPECT_EQ(_load_warning, warning);
		for (Company *c : Company::Iterate()) c->money = 1'000'000'000;
		// A load with a warning leaves the game paused, and the loop would then not move it on.
		_pause_mode = PM_UNPAUSED;
		const TestScreen screen("8bpp-optimized", 640, 480);
		for (int quarter = 0; quarter < 4; quarter++) {
			LookAtEverything();
			play(QUARTER);
		}
		EXPECT_EQ(FindFault(), "");
	};
	std::filesystem::remove(this->dir.path + "data/living.grf");
	play_for_a_year(TXT_NEWGRF_LOADED_MISSING);
	// The saved game takes this one as compatible but not as its own, so a warning is still due.
	InstallLivingAddOn(this->dir, 2);
	play_for_a_year(TXT_NEWGRF_LOADED_COMPATIBLE);

	InstallLivingAddOn(this->dir, 1);
	ScanNewGRFFiles();
	// The years played in between were not saved, so this starts again from the first quarter.
	// With the add-on it was saved with, the game is not paused and must arrive at the same hash.
	this->Load();
	EXPECT_EQ(_pause_mode, PM_UNPAUSED);
	play(QUARTER);
	EXPECT_EQ(StateHash(), later);
}
