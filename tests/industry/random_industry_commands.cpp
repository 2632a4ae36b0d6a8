/** Commands of industries, for the dice. */
#include "command/command_func.h"
#include "industry/industry_build.h"
#include "industry/industrytype.h"
#include "map/random_commands.h"

const std::vector<RandomCommand> INDUSTRY_COMMANDS = {
	{CMD_BUILD_INDUSTRY,
		[](TileIndex t) {
			IndustryToBuild industry = {.type = static_cast<IndustryType>(Dice(NEW_INDUSTRYOFFSET))};
			while (!GetIndustrySpec(industry.type)->enabled) industry.type = (industry.type + 1) % NEW_INDUSTRYOFFSET;
			const TileIndex tile = NextTile(
				t, [&](TileIndex i) { return DoCommand(i, industry, DCF_NONE, CMD_BUILD_INDUSTRY).Succeeded(); });
			return Parameters{tile, industry};
		},
		2}, // the town accepts one of each type
};
