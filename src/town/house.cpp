/**
 * Houses from the first stone to the last.
 *
 * Invariant: the town's people, its number of houses, and whether it has a church and a stadium change together with
 * its house tiles.
 */
#include "town/house.h"

#include "map/animated_tile.h"
#include "map/land.h"
#include "newgrf/houses.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/town_growth.h"
#include "viewport/viewport_func.h"

// Finishes and removes houses, and keeps the town's numbers in step with its tiles.
// MakeSingleHouseBigger takes one tile a tick further and adds its people once it is complete;
// ClearTownHouse may be given any part, goes to the north tile with GetHouseNorthPart, and takes
// the whole building away.
TileIndexDiff GetHouseNorthPart(HouseID &house)
{
	const auto has_size = [&house](HouseID before, BuildingFlags size) {
		return (HouseSpec::Get(house - before)->building_flags & size) != 0;
	};
	// Looking three types back would go below zero.
	if (house < 3) return 0;
	if (has_size(1, BUILDING_2X1)) {
		house -= 1;
		return TileDiffXY(-1, 0);
	}
	if (has_size(1, BUILDING_2_TILES_Y)) {
		house -= 1;
		return TileDiffXY(0, -1);
	}
	// Type 22 is the third part of the stadium 20: it becomes 20, and the north tile is one step
	// back along x.
	if (has_size(2, BUILDING_2X2)) {
		house -= 2;
		return TileDiffXY(-1, 0);
	}
	if (has_size(3, BUILDING_2X2)) {
		house -= 3;
		return TileDiffXY(-1, -1);
	}
	return 0;
}

TownFlags GetUniqueBuilding(const HouseSpec *spec)
{
	if ((spec->building_flags & BUILDING_CHURCH) != 0) return TOWN_HAS_CHURCH;
	return (spec->building_flags & BUILDING_STADIUM) != 0 ? TOWN_HAS_STADIUM : TOWN_FLAGS_NONE;
}

void MakeSingleHouseBigger(TileIndex tile)
{
	IncHouseConstructionTick(tile);
	if (GetHouseConstructionTick(tile) != 0) return;

	const HouseID house = GetHouseType(tile);
	const HouseSpec *spec = HouseSpec::Get(house);
	Town *t = Town::GetByTile(tile);
	const std::optional<uint16_t> frame = GetHouseCallback(CBID_HOUSE_CONSTRUCTION_STATE_CHANGE, 0, 0, house, t, tile);
	if (frame.has_value()) ChangeHouseAnimationFrame(spec->addon.file, tile, *frame);
	if (IsHouseCompleted(tile)) {
		ChangePopulation(t, spec->population);
		ResetHouseAge(tile);
	}
	MarkTileDirtyByTile(tile);
}

void ClearTownHouse(Town *t, TileIndex tile)
{
	// The type without overrides, since only that one has its place in the building's row of
	// types.
	HouseID built = GetCleanHouseType(tile);
	const TileIndex north = tile + GetHouseNorthPart(built);
	const HouseSpec *spec = HouseSpec::Get(GetHouseType(north));

	if (IsHouseCompleted(north)) ChangePopulation(t, -spec->population);
	t->house_count--;
	t->flags &= ~GetUniqueBuilding(spec);
	ForEachHouseTile(north, HouseSpec::Get(built)->building_flags, [t](TileIndex part) {
		// Must come before the tile is cleared, as the type is read from it.
		DecreaseBuildingCount(t, GetHouseType(part));
		DoClearSquare(part);
		DeleteAnimatedTile(part);
	});
	UpdateTownRadius(t);
}
