/**
 * Stand-ins for towns and industries: their records come and go, and nobody hears of it.
 */
#include "industry/industry.h"
#include "industry/industry_func.h"
#include "program/stand_in.h"
#include "town/town.h"
#include "town/town_func.h"

STAND_IN Town::~Town() {}
STAND_IN void Town::PostDestructor(size_t) {}
STAND_IN Industry::~Industry() {}
STAND_IN void Industry::PostDestructor(size_t) {}

STAND_IN Town *ClosestTownFromTile(TileIndex, unsigned) { return nullptr; }
STAND_IN void ChangeTownRating(Town *, int, int, DoCommandFlag) {}
STAND_IN bool CheckforTownRating(DoCommandFlag, Town *, TownRatingCheckType) { return true; }

STAND_IN void OnTick_Town() {}
STAND_IN void OnTick_Industry() {}
