/** The ground above a coal mine sinks, and takes along what stands in a line from there. */
#include "base/bitmath_func.h"
#include "base/random_func.h"
#include "catalogue/texts/news.h"
#include "command/news.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "vehicle/disaster/steps.h"

/** Counts through the mines, several times when there are few. */
static const Industry *ChooseMine()
{
	constexpr int ROUNDS = 15;
	int before_it = GB(Random(), 0, 4);
	for (int round = 0; round < ROUNDS; round++) {
		for (const Industry *i : Industry::Iterate()) {
			if ((GetIndustrySpec(i->type)->behaviour & INDUSTRYBEH_CAN_SUBSIDENCE) == 0) continue;
			before_it--;
			if (before_it < 0) return i;
		}
	}
	return nullptr;
}

void Disaster_CoalMine_Init()
{
	constexpr int LENGTH = 30;
	const Industry *mine = ChooseMine();
	if (mine == nullptr) return;
	TileIndex tile = mine->location.tile;
	SetDParam(0, mine->town->index);
	AddNewsItem(TXT_NEWS_DISASTER_COAL_MINE, NEWS_SUB_ACCIDENT, {NEWS_REF_TILE, tile + TileDiffXY(1, 1)});

	const DiagDirection direction = static_cast<DiagDirection>(GB(Random(), 0, 2));
	for (int i = 0; i < LENGTH && IsValidTile(tile); i++) {
		DisasterClearSquare(tile);
		tile = TileAddByDiagDir(tile, direction);
	}
}
