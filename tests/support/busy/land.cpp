/** Companies shape the land, plant trees and keep places for later. */
#include "map/terraform.h"
#include "map/tree.h"
#include "support/busy/business.h"

// Levelling and planting take a random tile and leave the refusal to the command, while buying
// first searches for a tile that would be accepted.
static bool LevelLand(Randomizer &dice)
{
	const TileIndex tile = dice.Next(MapSize());
	// Draws of 0, 1 and 2 become -1, 0 and 1. The cast comes before the subtraction, which would
	// wrap in unsigned numbers.
	const int8_t step = static_cast<int8_t>(dice.Next(3)) - 1;
	return Do(CMD_LEVEL_LAND, tile, LandToLevel{FindTileNearby(dice, tile, 8), step}).Succeeded();
}

static bool PlantWood(Randomizer &dice)
{
	const TileIndex tile = dice.Next(MapSize());
	return Do(CMD_PLANT_TREE, tile, TreesToPlant{FindTileNearby(dice, tile, 6)}).Succeeded();
}

static bool BuyLand(Randomizer &dice)
{
	const TileIndex tile = FindTile(dice, [](TileIndex t) { return MayDo(CMD_PURCHASE_LAND_AREA, t); });
	return Do(CMD_PURCHASE_LAND_AREA, tile).Succeeded();
}

static const Business _levelled_land("land, levelled", 5, LevelLand);
static const Business _owned_land("land, owned", 5, BuyLand);
static const Business _woods("woods", 10, PlantWood);
