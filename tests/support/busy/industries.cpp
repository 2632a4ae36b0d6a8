/** Industries that companies pay for. */
#include "industry/industry_build.h"
#include "industry/industrytype.h"
#include "support/busy/business.h"

// Draws a type, then looks for a tile where the game would accept it; when no try suits, it gives
// up without a real command.
static bool FundIndustry(Randomizer &dice)
{
	const IndustryToBuild industry{.type = static_cast<IndustryType>(dice.Next(NEW_INDUSTRYOFFSET))};
	const TileIndex tile = FindTile(dice, [=](TileIndex t) { return MayDo(CMD_BUILD_INDUSTRY, t, industry); });
	return tile != INVALID_TILE && Do(CMD_BUILD_INDUSTRY, tile, industry).Succeeded();
}

static const Business _industries("industries", 1, FundIndustry);
