/** Houses of every look side by side, and a town as it grows by itself. */
#include <algorithm>
#include <cstdlib>

#include "base/date_func.h"
#include "base/random_func.h"
#include "grid/tile_map.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "settings/climate_type.h"
#include "settings/game_mode.h"
#include "support/scenery.h"
#include "town/found_town.h"
#include "town/house.h"
#include "town/town.h"
#include "town/town_func.h"

namespace {

// Indexed by climate. The second entry joins two zones, and a house belongs there if it has either
// of them.
constexpr HouseZones ZONES_OF_CLIMATES[CLIMATE_END] = {
	HZ_TEMPERATE, HZ_ARCTIC_BELOW_SNOW | HZ_ARCTIC_ABOVE_SNOW, HZ_TROPIC, HZ_TOYLAND};

void MakeHouse(TileIndex north, HouseID house, unsigned stage, TownID town)
{
	// Each tile of a larger house has a house number of its own, one after the other: a house of
	// two tiles with number 20 takes 20 and 21. The count relies on the order in which the tiles
	// are visited.
	ForEachHouseTile(north, HouseSpec::Get(house)->building_flags,
		[&](TileIndex tile) { MakeHouseTile(tile, town, 0, stage, house++, 0, 0); });
}

/** Gentle hills on two sides of the town. */
void RaiseHills()
{
	constexpr int STEP = 4;
	constexpr int HEIGHT = 4;
	const auto hill = [](int x, int y, int top_x, int top_y) {
		// Distance is the longer of the two axes, so hills are square: height 4 up to 3 tiles from
		// the top, 3 from the fourth tile on, and 0 from the sixteenth.
		return std::max(HEIGHT - std::max(std::abs(x - top_x), std::abs(y - top_y)) / STEP, 0);
	};
	for (int y = 0; y < static_cast<int>(MapSizeY()); y++) {
		for (int x = 0; x < static_cast<int>(MapSizeX()); x++) {
			// The higher hill wins instead of both being added, which keeps neighbouring corners
			// at most one level apart.
			SetTileHeight(TileXY(x, y), 1 + std::max(hill(x, y, 22, 24), hill(x, y, 46, 38)));
		}
	}
}

} // namespace

void MakeFieldOfHouses(unsigned climate)
{
	// Leaves a free tile even between houses that are two tiles wide.
	constexpr unsigned DISTANCE = 3;
	constexpr unsigned ROWS = 20;
	InitializeTowns();
	MakeFlatLand(0);
	const TownID town = Town::Create(TileXY(1, 1))->index;
	unsigned place = 0;
	for (HouseID house = 0; house < NEW_HOUSE_OFFSET; house++) {
		const HouseSpec *spec = HouseSpec::Get(house);
		const bool lives_here = (spec->building_availability & ZONES_OF_CLIMATES[climate]) != 0;
		// Numbers without a size are the further tiles of a larger house, which MakeHouse lays
		// together with the first.
		if (!lives_here || (spec->building_flags & BUILDING_HAS_SIZE) == 0) continue;
		for (unsigned stage = 0; stage <= TOWN_HOUSE_COMPLETED; stage++) {
			// Places fill a column of 20 before the next begins: place 23 is in row 3 of the
			// second column. Each column is as wide as there are stages.
			const unsigned x = place / ROWS * (TOWN_HOUSE_COMPLETED + 1) + stage;
			MakeHouse(TileXY(2 + x * DISTANCE, 2 + place % ROWS * DISTANCE), house, stage, town);
		}
		place++;
	}
}

void MakeGrownTown(TownLayout layout, uint32_t houses)
{
	constexpr int TICKS_FOR_NEW_STREETS = 8 * 256; // they get their pavements and lamps, and snow or sand
	InitializeTowns();
	MakeFlatLand(1);
	RaiseHills();
	// Set right before the town is made, so that a layout gives the same town each time.
	SetRandomSeed(layout + 1);
	_generating_world = true;
	Town *t = DoCreateTown(TileXY(32, 32), {.size = TS_LARGE, .layout = layout, .manual = true});
	while (t->house_count < houses) ExpandTown(t);
	_generating_world = false;
	for (int i = 0; i < TICKS_FOR_NEW_STREETS; i++) RunTileLoop();
}
