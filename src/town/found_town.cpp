/**
 * Founding towns.
 *
 * A town begins with an empty record and grows at once, by the same rules as later.
 */
#include "town/found_town.h"

#include "base/random_func.h"
#include "catalogue/texts/error.h"
#include "grid/tile_map.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/station_func.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/town_growth.h"
#include "town/town_roads.h"
#include "town/townname_type.h"
#include "window/window_func.h"

// Founds towns in two ways. DoCreateTown makes a town on the tile it is given and lets it grow at
// once; CreateRandomTown draws places, has TownCanBePlacedHere judge them, and hands the first
// that passes to DoCreateTown. DoCreateTown itself checks neither the place nor whether there is
// room for one more town, so its caller must do both before. A town that has no people after its
// first growth is destroyed, and the next try begins with a new place.
CommandCost TownCanBePlacedHere(TileIndex tile)
{
	constexpr unsigned MIN_DISTANCE_FROM_EDGE = 12;
	constexpr unsigned MIN_DISTANCE_FROM_TOWN = 20;

	if (DistanceFromEdge(tile) < MIN_DISTANCE_FROM_EDGE) return CommandCost(TXT_ERROR_TOWN_TOO_CLOSE_TO_MAP_EDGE);
	if (CalcClosestTownFromTile(tile, MIN_DISTANCE_FROM_TOWN) != nullptr) {
		return CommandCost(TXT_ERROR_TOO_CLOSE_TO_TOWN);
	}
	const bool free = IsTileType(tile, MP_CLEAR) || IsTileType(tile, MP_TREES);
	if (!free || GetTileSlope(tile) != SLOPE_FLAT) return CommandCost(TXT_ERROR_SITE_UNSUITABLE);
	return CommandCost(EXPENSES_OTHER);
}

/** Houses that a new town plans for. */
static uint32_t DrawPlannedHouses(const NewTown &plan)
{
	// A random size gives 8 to 23 houses; the sizes 0, 1 and 2 give 3, 19 and 35.
	const uint32_t houses = plan.size == TS_RANDOM ? (Random() & 0xF) + 8 : plan.size * 16 + 3;
	const bool starts_as_city = plan.is_city && (!plan.manual || _game_mode == GM_EDITOR);
	return starts_as_city ? houses * _settings_game.economy.initial_city_size : houses;
}

Town *DoCreateTown(TileIndex tile, const NewTown &plan)
{
	constexpr uint16_t HOUSES_UNTIL_FIRST_REPLACEMENT = 10;
	constexpr int16_t FIRST_GROWTH_INTERVAL = 250;
	constexpr uint32_t STEPS_FOR_HOUSE = 4;

	Town *t = Town::Create(tile);
	t->rebuild_countdown = HOUSES_UNTIL_FIRST_REPLACEMENT;
	t->growth_interval = FIRST_GROWTH_INTERVAL;
	const TownNameParams name = TownNameParams::FromSetting(_settings_game.game_creation.town_name);
	t->name_grfid = name.grfid;
	t->name_style = name.type;
	t->name_seed = plan.name_seed;
	InvalidateWindowData(WCL_TOWN_DIRECTORY, 0, TDM_TOWNS);
	// Comes before the growth below, since the houses ask for the layout to keep off the planned
	// streets.
	t->InitializeLayout(plan.layout);
	t->is_city = plan.is_city;

	const uint32_t houses = DrawPlannedHouses(plan);
	{
		const GrowthBurst burst(t, houses);
		// The number of houses is a plan, not a promise: 19 houses give 76 steps, and a step need
		// not build one.
		for (uint32_t i = 0; i < houses * STEPS_FOR_HOUSE; i++) GrowTown(t);
	}
	UpdateTownMaxPass(t);
	UpdateAirportsNoise();
	return t;
}

/* Places for the towns of a new world. */

/** Where a town can stand so that its streets lie on lines that all towns of its layout share. */
static bool IsOnGrid(TileIndex tile, unsigned side) { return TileX(tile) % side == 0 && TileY(tile) % side == 0; }

/** The place on the nearest coast that is farthest from water; INVALID_TILE for none. */
static TileIndex FindNearestGoodCoastalTownSpot(TileIndex tile, unsigned grid_side)
{
	constexpr unsigned RADIUS_FOR_LAND = 40;
	constexpr unsigned RADIUS_FOR_PLACE = 10;

	const auto is_land = [](TileIndex t) { return IsTileType(t, MP_CLEAR); };
	// The search moves tile to the land it finds within 40 tiles, and the second search starts
	// from there.
	if (!CircularTileSearch(&tile, 2 * RADIUS_FOR_LAND + 1, is_land)) return INVALID_TILE;

	TileIndex best = INVALID_TILE;
	unsigned best_distance = 0;
	// The visitor returns false even for a good place, so that the whole square of 21 by 21 tiles
	// is compared; the result is in best.
	CircularTileSearch(&tile, 2 * RADIUS_FOR_PLACE + 1, [&](TileIndex t) {
		if (!is_land(t) || GetTileSlope(t) != SLOPE_FLAT || !IsOnGrid(t, grid_side)) return false;
		const unsigned distance = GetClosestWaterDistance(t, true);
		if (distance > best_distance) {
			best = t;
			best_distance = distance;
		}
		return false;
	});
	return best;
}

static TileIndex DrawPlaceForTown(TownLayout layout)
{
	const unsigned side = GetTownGridSide(layout);
	const TileIndex drawn = RandomTile();
	// Rounds down to the shared lines: with a side of 4, x = 37 becomes 36.
	const TileIndex tile = TileXY(TileX(drawn) - TileX(drawn) % side, TileY(drawn) - TileY(drawn) % side);
	return IsTileType(tile, MP_WATER) ? FindNearestGoodCoastalTownSpot(tile, side) : tile;
}

Town *CreateRandomTown(unsigned tries, const NewTown &plan)
{
	// Asking once is enough for all tries, since a failed town is destroyed before the next is
	// made.
	if (!Town::CanAllocateItem()) return nullptr;
	for (; tries > 0; tries--) {
		const TileIndex tile = DrawPlaceForTown(plan.layout);
		if (tile == INVALID_TILE || TownCanBePlacedHere(tile).Failed()) continue;
		Town *t = DoCreateTown(tile, plan);
		if (t->population != 0) return t;
		t->Destroy();
	}
	return nullptr;
}
