/** Towns after loading: their houses are counted, and those that add-ons no longer explain are replaced or removed. */
#include "map/land.h"
#include "newgrf/houses.h"
#include "newgrf/override.h"
#include "saveload/after_load.h"
#include "town/house.h"
#include "town/town.h"
#include "town/town_func.h"

/** A damaged file may have the part of a house at the map's edge, so that its neighbour lies outside. */
static bool IsHouse(TileIndex tile, HouseID house)
{
	return tile < MapSize() && IsTileType(tile, MP_HOUSE) && GetCleanHouseType(tile) == house;
}

/** Whether the other tiles of a building stand beside its north tile. */
static bool IsCompleteBuilding(TileIndex north, HouseID house)
{
	const BuildingFlags size = HouseSpec::Get(house)->building_flags;
	if ((size & BUILDING_2X1) != 0) return IsHouse(north + TileDiffXY(1, 0), house + 1);
	if ((size & BUILDING_1X2) != 0) return IsHouse(north + TileDiffXY(0, 1), house + 1);
	if ((size & BUILDING_2X2) != 0) {
		return IsHouse(north + TileDiffXY(0, 1), house + 1) && IsHouse(north + TileDiffXY(1, 0), house + 2) &&
			   IsHouse(north + TileDiffXY(1, 1), house + 3);
	}
	return true;
}

/** Where an add-on is missing, or has changed, whole buildings may have lost their parts. */
static void RemoveIncompleteHouse(TileIndex tile)
{
	HouseID house = GetCleanHouseType(tile);
	const TileIndex north = tile + GetHouseNorthPart(house);
	const bool is_complete = north == tile ? IsCompleteBuilding(tile, house) : IsHouse(north, house);
	if (!is_complete) DoClearSquare(tile);
}

static void CountHouse(TileIndex tile)
{
	HouseID house = GetCleanHouseType(tile);
	Town *t = Town::Get(GetTownIndex(tile));
	IncreaseBuildingCount(t, GetHouseType(tile));
	if (IsHouseCompleted(tile)) t->population += HouseSpec::Get(GetHouseType(tile))->population;
	if (GetHouseNorthPart(house) == 0) t->house_count++;
}

static void ForEachHouse(void (*work)(TileIndex tile))
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (IsTileType(tile, MP_HOUSE)) work(tile);
	}
}

void UpdateHousesAndTowns()
{
	InitializeBuildingCounts();
	for (Town *t : Town::Iterate()) t->house_count = t->population = 0;

	ForEachHouse([](TileIndex tile) {
		const HouseID house = GetCleanHouseType(tile);
		if (house < NEW_HOUSE_OFFSET || HouseSpec::Get(house)->enabled) return;
		SetHouseType(tile, _house_mngr.GetSubstituteID(house));
	});
	ForEachHouse(RemoveIncompleteHouse);
	ForEachHouse(CountHouse);
	for (Town *t : Town::Iterate()) UpdateTownRadius(t);
}
