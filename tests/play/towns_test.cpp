/** Towns that live for years, by themselves and with somebody's money. */
#include "base/date_func.h"
#include "company/company_base.h"
#include "network/tick.h"
#include "saveload/after_load.h"
#include "support/generated_world.h"
#include "support/sound_world.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "town/town_func.h"

namespace {

/** What towns know of themselves without counting. */
struct KnownOfTown {
	TownID town;
	uint32_t houses;
	uint32_t population;
	std::array<uint32_t, NUM_HOUSE_ZONES> zones;

	bool operator==(const KnownOfTown &) const = default;
};

std::vector<KnownOfTown> AskTowns()
{
	std::vector<KnownOfTown> known;
	for (const Town *t : Town::Iterate()) known.push_back({t->index, t->house_count, t->population, t->zone_radius_sq});
	return known;
}

void PlayMonth()
{
	for (const int month = _cur_month; _cur_month == month;) StateGameLoop();
}

uint32_t CountHouses()
{
	uint32_t houses = 0;
	for (const Town *t : Town::Iterate()) houses += t->house_count;
	return houses;
}

uint32_t GetHousesOfLargestTown()
{
	uint32_t most = 0;
	for (const Town *t : Town::Iterate()) most = std::max(most, t->house_count);
	return most;
}

/** Houses of the largest town after five years, in which a company may have paid for new ones in all towns. */
uint32_t PlayFiveYears(bool with_funds)
{
	Company *c = DoStartupNewCompany(false);
	for (int month = 0; month < 5 * 12; month++) {
		for (const Town *t : Town::Iterate()) {
			if (!with_funds || t->funding_months != 0) continue;
			c->money = 1'000'000'000;
			const ActAs company(c->index);
			const auto action = TownActionToTake{t->index, TOWN_ACTION_FUND_BUILDINGS};
			EXPECT_TRUE(DoCommandP(0, action, CMD_DO_TOWN_ACTION).Succeeded());
		}
		PlayMonth();
	}
	return GetHousesOfLargestTown();
}

} // namespace

/** Who joins a game counts houses on the map. So nobody may know anything else. */
TEST_F(GeneratedWorld, HasTownsThatKnowThemselves)
{
	Generate(GW_NEWGAME, 256, 256);
	const uint32_t houses_at_first = CountHouses();
	for (int month = 0; month < 5 * 12; month++) {
		PlayMonth();
		const std::vector<KnownOfTown> known = AskTowns();
		const uint64_t state = StateHash();
		UpdateHousesAndTowns();
		ASSERT_EQ(StateHash(), state);
		ASSERT_TRUE(AskTowns() == known) << "month " << month;
	}
	EXPECT_EQ(FindFault(), "");
	EXPECT_GT(Town::GetNumItems(), 20u);
	EXPECT_GT(CountHouses(), houses_at_first);
}

TEST_F(GeneratedWorld, HasTownsThatGrowByMoney)
{
	Generate(GW_NEWGAME, 64, 64);
	const uint32_t without = PlayFiveYears(false);
	Generate(GW_NEWGAME, 64, 64);
	EXPECT_GE(PlayFiveYears(true), without + 5);
}
