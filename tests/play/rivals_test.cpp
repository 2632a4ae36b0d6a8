/**
 * Computer players build companies that earn, and go on alike after each load.
 *
 * QUARVEX_YEARS tells for how many years they play; 2 if it is missing.
 */
#include "support/rivals.h"

#include <cinttypes>
#include <cstdio>
#include <cstdlib>

#include "ai/ai_instance.h"
#include "base/date_func.h"
#include "network/tick.h"
#include "saveload/saveload_func.h"
#include "support/generated_world.h"

namespace {

/** What a company has earned in the last four quarters, without what it has built and bought. */
Money GetProfit(const Company *c)
{
	Money profit = 0;
	for (int i = 0; i < 4; i++) profit += c->history[i].income + c->history[i].expenses;
	return profit;
}

class Rivals : public GeneratedWorld {
protected:
	void SetUp() override
	{
		GeneratedWorld::SetUp();
		_settings_newgame.game_creation.generation_seed = 8;
		_settings_newgame.difficulty.terrain_type = 1;
		_settings_newgame.difficulty.quantity_sea_lakes = 2;
		Generate(GW_NEWGAME, 128, 128);
		InstalledRivals::Found();
	}

	/** Goes on until New Year. All must be alive then, and have met nothing that has no name. */
	static void PlayYear()
	{
		for (const Year year = _cur_year; _cur_year == year;) StateGameLoop();
		ASSERT_EQ(Company::GetNumItems(), std::size(InstalledRivals::PLAYERS));
		for (const Company *c : Company::Iterate()) {
			EXPECT_FALSE(AI::GetInstance(c->index)->HasDied()) << InstalledRivals::PLAYERS[c->index];
			for (const AILogLine &line : AIStorage::Find(c->index)->log) {
				EXPECT_EQ(line.text.find("ERR_UNKNOWN"), std::string::npos) << line.text;
			}
		}
	}

	uint64_t LoadAndPlayYear() const
	{
		EXPECT_EQ(SaveOrLoad(this->file, SL_LOAD, NO_DIRECTORY), SL_OK);
		PlayYear();
		return StateHash();
	}

	const InstalledRivals rivals;
	const std::string file = rivals.path + "game.sav";
};

TEST_F(Rivals, EarnEveryYearAndGoOnAlikeAfterALoad)
{
	const char *wish = std::getenv("QUARVEX_YEARS");
	const int years = wish != nullptr ? std::atoi(wish) : 2;
	for (int year = 1; year <= years; year++) {
		if (year == years / 2 + 1) {
			ASSERT_EQ(SaveOrLoad(this->file, SL_SAVE, NO_DIRECTORY), SL_OK);
		}
		PlayYear();
		if (wish != nullptr)
			std::printf("%016" PRIx64 " after year %d\n", StateHash(), year); // the same for all builds
		for (const Company *c : Company::Iterate()) {
			const Money profit = GetProfit(c);
			const std::string told = std::string(InstalledRivals::PLAYERS[c->index]) + " earned " +
									 std::to_string(static_cast<int64_t>(profit)) + " in year " + std::to_string(year);
			if (wish != nullptr) std::puts(told.c_str());
			EXPECT_TRUE(year == 1 || profit > 0) << told;
		}
	}
	EXPECT_EQ(this->LoadAndPlayYear(), this->LoadAndPlayYear());
}

} // namespace
