/** Who plays a company may name any vehicle, order, group or station in commands, but has power over his own only. */
#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <set>

#include <gtest/gtest.h>

#include "base/random_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "grid/map.h"
#include "station/base_station.h"
#include "support/full_game.h"
#include "support/game_state.h"

using Lines = std::set<std::string>;

/** What the state tells of companies and of all that they own, but for the land. */
static Lines DescribeProperty()
{
	Lines property;
	std::stringstream state(GameState());
	for (std::string line; std::getline(state, line);) {
		const std::string kind = line.substr(0, 4);
		const bool is_station = kind == "STNN" && BaseStation::Get(std::atoi(&line[5]))->owner != OWNER_NONE;
		const bool is_other = kind == "PLYR" || kind == "VEHS" || kind == "ORDL" || kind == "ORDR" || kind == "GRPS";
		if (is_station || is_other) property.insert(line);
	}
	return property;
}

TEST(Strangers, LeaveAloneWhatOthersOwn)
{
	LoadFullGame();
	const Lines before = DescribeProperty();
	Company *stranger = DoStartupNewCompany(false);
	Randomizer random;
	random.SetSeed(1);
	/* Most things have small numbers, and some parameters hold two. */
	const auto parameter = [&random] {
		const uint32_t low = random.Next(1 << random.Next(13));
		const uint32_t high = random.Next(1 << random.Next(13));
		return low | high << 16;
	};

	for (int i = 0; i < 100'000; i++) {
		const uint32_t cmd = i % CMD_END;
		if (GetCommandFlags(cmd) & (CMDF_SERVER | CMDF_SPECTATOR)) continue;
		const TileIndex tile = random.Next(MapSize());
		const uint32_t p1 = parameter();
		const uint32_t p2 = parameter();
		stranger->money = 10'000'000;
		_current_company = stranger->index;
		DoCommandPInternal({tile, p1, p2, cmd, nullptr, std::to_string(i)});
	}

	Lines lost;
	std::ranges::set_difference(before, DescribeProperty(), std::inserter(lost, lost.end()));
	EXPECT_EQ(lost, Lines());
}
