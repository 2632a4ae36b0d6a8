/** Houses of every look, side by side. */
#include "grid/tile_map.h"
#include "settings/climate_type.h"
#include "support/scenery.h"
#include "town/house.h"
#include "town/town.h"

namespace {

constexpr HouseZones ZONES_OF_CLIMATES[CLIMATE_END] = {
	HZ_TEMPERATE, HZ_ARCTIC_BELOW_SNOW | HZ_ARCTIC_ABOVE_SNOW, HZ_TROPIC, HZ_TOYLAND};

void MakeHouse(TileIndex north, HouseID house, unsigned stage, TownID town)
{
	ForEachHouseTile(north, HouseSpec::Get(house)->building_flags,
		[&](TileIndex tile) { MakeHouseTile(tile, town, 0, stage, house++, 0, 0); });
}

} // namespace

void MakeFieldOfHouses(unsigned climate)
{
	constexpr unsigned DISTANCE = 3;
	constexpr unsigned ROWS = 20;
	MakeFlatLand(0);
	const TownID town = Town::Create(TileXY(1, 1))->index;
	unsigned place = 0;
	for (HouseID house = 0; house < NEW_HOUSE_OFFSET; house++) {
		const HouseSpec *spec = HouseSpec::Get(house);
		const bool lives_here = (spec->building_availability & ZONES_OF_CLIMATES[climate]) != 0;
		if (!lives_here || (spec->building_flags & BUILDING_HAS_SIZE) == 0) continue;
		for (unsigned stage = 0; stage <= TOWN_HOUSE_COMPLETED; stage++) {
			const unsigned x = place / ROWS * (TOWN_HOUSE_COMPLETED + 1) + stage;
			MakeHouse(TileXY(2 + x * DISTANCE, 2 + place % ROWS * DISTANCE), house, stage, town);
		}
		place++;
	}
}
