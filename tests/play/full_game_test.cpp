/** The kept game of four companies after thirty years: its vehicles are many, they move, and they earn their living. */
#include "support/full_game.h"

#include <map>
#include <utility>

#include <gtest/gtest.h>

#include "company/company_base.h"
#include "network/tick.h"
#include "support/busy_game.h"
#include "vehicle/vehicle.h"

namespace {

TEST(FullGames, AreFullOfVehiclesThatMoveAndEarn)
{
	constexpr int WANTED = 470;
	constexpr int LONGEST_STOP = 2'000; ///< in ticks: some wait for a platform
	LoadFullGame();
	EXPECT_EQ(Company::GetNumItems(), BusyGame::COMPANIES);
	for (const Company *c : Company::Iterate()) EXPECT_EQ(c->quarters_in_debt, 0);

	std::map<VehicleID, std::pair<int, int>> waiting;
	int earning = 0;
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (!v->IsPrimaryVehicle()) continue;
		waiting[v->index] = {v->x_pos, v->y_pos};
		earning += v->profit_last_year > 0;
	}
	const int all = static_cast<int>(waiting.size());
	EXPECT_GE(all, WANTED);
	EXPECT_GE(earning, all * 8 / 10) << "of " << all;

	for (int i = 0; i < LONGEST_STOP; i++) {
		StateGameLoop();
		std::erase_if(waiting, [](const auto &place) {
			const Vehicle *v = Vehicle::GetIfValid(place.first);
			return v == nullptr || std::pair<int, int>(v->x_pos, v->y_pos) != place.second;
		});
	}
	EXPECT_LE(waiting.size(), all / 50) << "are stuck";
}

} // namespace
