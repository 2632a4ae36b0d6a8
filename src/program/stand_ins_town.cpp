/**
 * Stand-ins for towns: there are none, and they agree to everything.
 */
#include "program/stand_in.h"
#include "town/house.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/town_growth.h"

STAND_IN Town::~Town() {}
STAND_IN void Town::PostDestructor(size_t) {}
STAND_IN Town *ClosestTownFromTile(TileIndex, unsigned) { return nullptr; }
STAND_IN void ChangeTownRating(Town *, int, int, DoCommandFlag) {}
STAND_IN CommandCost CheckforTownRating(DoCommandFlag, Town *, TownRatingCheckType) { return CommandCost(); }
STAND_IN void OnTick_Town() {}
STAND_IN void SetTownRatingTestMode(bool) {}
STAND_IN void TownsMonthlyLoop() {}
STAND_IN void TownsYearlyLoop() {}
STAND_IN bool GenerateTowns(TownLayout) { return true; }

STAND_IN void UpdateAllTownVirtCoords() {}
STAND_IN void UpdateTownRadius(Town *) {}
STAND_IN CommandCost CheckTownRating(DoCommandFlag, const Town *, int) { return CommandCost(); }
STAND_IN bool AreTownRoadsAllowed() { return true; }
STAND_IN void ChangePopulation(Town *t, int change) { t->population += change; }
