/** The look of houses. */
#include "catalogue/sprites.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "map/building_draw.h"
#include "map/land.h"
#include "newgrf/houses.h"
#include "town/house.h"
#include "town/house_tile.h"
#include "viewport/viewport_func.h"

#include "catalogue/houses.inc"

static_assert(std::size(_town_draw_tile_data) == NEW_HOUSE_OFFSET << 4);

/** Houses side by side shall differ in their walls. */
static unsigned GetWallColour(TileIndex tile)
{
	const unsigned x = TileX(tile), y = TileY(tile);
	return ((x >> 2 ^ x ^ y) - (y >> 2)) & 3;
}

/** The cabin hangs in the open shaft of the office tower. */
static void TownDrawHouseLift(TileIndex tile)
{
	constexpr int SHAFT = 14, GROUND_FLOOR = 60; // in the picture
	AddChildSpriteScreen(SPR_LIFT, 0, SHAFT, GROUND_FLOOR - static_cast<int>(GetLiftPosition(tile)));
}

void DrawTile_Town(TileInfo *ti)
{
	HouseID house = GetHouseType(ti->tile);
	if (house >= NEW_HOUSE_OFFSET) {
		if (HouseSpec::Get(house)->addon.HasGroup()) {
			DrawNewHouseTile(ti, house);
			return;
		}
		house = HouseSpec::Get(house)->substitute_type;
	}

	const BuildingPicture &picture =
		_town_draw_tile_data[house << 4 | GetWallColour(ti->tile) << 2 | GetHouseBuildingStage(ti->tile)];
	if (ti->tileh != SLOPE_FLAT) DrawFoundation(ti, FOUNDATION_LEVELED);
	DrawGroundSprite(picture.ground, 0);
	if (AddBuilding(ti, picture, picture.palette, TO_HOUSES) && picture.moving != 0) TownDrawHouseLift(ti->tile);
}
