/**
 * How towns grow: what their clock, their houses and their roads ask of each other.
 */
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "grid/tile_type.h"

struct Station;
struct Town;

/** Whether towns lay roads: when the setting allows it, and always while a world is made. */
bool AreTownRoadsAllowed();
/** One attempt to grow; false when the next tick of the town shall try again. */
bool GrowTown(Town *t);

/** All stations from the north down, so that each town finds those near it without a look at the others. */
class StationsInRows {
public:
	StationsInRows();
	/** Those whose names stand at most so many rows from a tile. */
	std::span<const Station *const> FindNear(TileIndex tile, unsigned rows) const;

private:
	std::vector<const Station *> stations;
};
/** The month's change of opinions, and then of how often the town grows. */
void UpdateTownGrowRate(Town *t, const StationsInRows &stations);
/** The first half of it; returns how many stations near the town were served lately. */
unsigned UpdateTownRatings(Town *t, const StationsInRows &stations);

/** People move in, or away: the town's label and windows tell it. */
void ChangePopulation(Town *t, int change);
/** Builds some house on a tile, which may also cover tiles beside it; false when none fits. */
bool BuildTownHouse(Town *t, TileIndex tile);
/** Builds on at one tile of a house. */
void MakeSingleHouseBigger(TileIndex tile);

/**
 * A town that grows many times in a row, as new ones do. Until the end of the block it plans as if it had some more
 * houses: its zones are wider and hold still, and its label waits.
 */
class GrowthBurst {
public:
	GrowthBurst(Town *t, uint32_t planned_houses);
	~GrowthBurst();
	GrowthBurst(const GrowthBurst &) = delete;
	GrowthBurst &operator=(const GrowthBurst &) = delete;

	static bool IsGoingOn(const Town *t) { return t == growing; }

private:
	static const Town *growing;

	Town *t;
	uint32_t planned_houses;
};
