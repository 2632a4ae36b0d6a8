/**
 * What the rest of the game asks of towns: whose land this is, what they allow, and their work of each tick and month.
 */
#pragma once

#include "command/command_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "town/town_type.h"

struct Town;

void InitializeTowns();
void OnTick_Town();
void TownsMonthlyLoop();
void TownsYearlyLoop();

/** A town is asked no matter how far away it is. */
constexpr unsigned NO_DISTANCE_LIMIT = 0xFFFF'FFFF;

/** The town that a tile belongs to: that of its house or road, or the nearest one within the limit; null for none. */
Town *ClosestTownFromTile(TileIndex tile, unsigned threshold);
/** The nearest town within the limit, or null. */
Town *CalcClosestTownFromTile(TileIndex tile, unsigned threshold = NO_DISTANCE_LIMIT);
/** Towns have come, gone or moved. */
void ForgetTownPlaces();
/** The number of the nearest town, or INVALID_TOWN. */
TownID FindNearestTown(TileIndex tile);
/** The zone of a tile, 0 at the edge to 4 in the centre. */
unsigned GetTownRadiusGroup(const Town *t, TileIndex tile);

/** What a company wants to remove. */
enum TownRatingCheckType : uint8_t {
	ROAD_REMOVE,
	TUNNELBRIDGE_REMOVE,
	TOWN_RATING_CHECK_TYPE_END,
};

/** Moves the town's opinion of the acting company, but not beyond the bound. */
void ChangeTownRating(Town *t, int add, int bound, DoCommandFlag flags);
/** Whether the town thinks well enough of the acting company, if one acts. */
CommandCost CheckTownRating(DoCommandFlag flags, const Town *t, int needed);
/** Whether the town lets the acting company remove something. */
CommandCost CheckforTownRating(DoCommandFlag flags, Town *t, TownRatingCheckType type);
/** Whether the town at a place lets the acting company build a station there. */
CommandCost CheckIfAuthorityAllowsNewStation(TileIndex tile, DoCommandFlag flags);
/** While it is on, changes of ratings are only remembered: commands are tested. Calls nest. */
void SetTownRatingTestMode(bool mode);

/** What companies can pay a town for. */
enum TownActions : uint8_t {
	TOWN_ACTION_ADVERTISE_SMALL,
	TOWN_ACTION_ADVERTISE_MEDIUM,
	TOWN_ACTION_ADVERTISE_LARGE,
	TOWN_ACTION_ROAD_REBUILD,
	TOWN_ACTION_BUILD_STATUE,
	TOWN_ACTION_FUND_BUILDINGS,
	TOWN_ACTION_BUY_RIGHTS,
	TOWN_ACTION_BRIBE,
	TOWN_ACTION_END,
};

Money GetTownActionCost(unsigned action); ///< by its number in TownActions

/** A bit for each action that the company may take now; *count, if given, receives their number. */
unsigned GetMaskOfTownActions(int *count, CompanyID company, const Town *t);

/** World generation, and the editor; false when no town could be founded. */
bool GenerateTowns(TownLayout layout);
/** The town that was last founded at a place of the game's choice. */
extern TownID _new_town_id;
/** Lets a town grow at once, in the editor. */
void ExpandTown(Town *t);

uint32_t GetWorldPopulation();
void UpdateAllTownVirtCoords();
void UpdateTownRadius(Town *t);
/** Guesses last month's passengers and mail by the population. */
void UpdateTownMaxPass(Town *t);

/** Removes a whole building, whichever of its tiles is given. */
void ClearTownHouse(Town *t, TileIndex tile);
