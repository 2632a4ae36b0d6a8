/**
 * Land from hills of given shapes, which lie in the base set of pictures.
 *
 * They are stamped at random places. Where hills meet, the higher one wins; what no hill covers becomes sea.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "gfx/spritecache.h"
#include "grid/tile_map.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "worldgen/terrain.h"

namespace {

/** Which hills are drawn from: the first four are the types of terrain that players choose. */
enum HillType : uint8_t {
	HILLS_VERY_FLAT,
	HILLS_FLAT,
	HILLS_HILLY,
	HILLS_MOUNTAINOUS,
	HILLS_ONLY_MOUNTAINS,
};
/* By type: how many shapes there are, and the first one. */
constexpr uint8_t _genterrain_tbl_1[] = {10, 22, 33, 37, 4};
constexpr uint8_t _genterrain_tbl_2[] = {0, 0, 0, 0, 33};

/** The part of the map that gets a hill: all of it, or the half around a corner. */
enum Region : uint8_t {
	REGION_NORTH,
	REGION_EAST,
	REGION_SOUTH,
	REGION_WEST,
	REGION_ALL,
};
constexpr Region Opposite(Region half) { return static_cast<Region>(half ^ 2); }

/** Whether a place lies in a region; between two halves there is a strip that belongs to none. */
bool IsInRegion(Region region, unsigned x, unsigned y)
{
	const unsigned margin = 16 * (MapSizeX() + MapSizeY());
	const unsigned south_west = x * MapSizeY();
	const unsigned south_east = y * MapSizeX();
	switch (region) {
		case REGION_NORTH: return south_west + south_east <= MapSize() - margin;
		case REGION_EAST: return south_east >= south_west + margin;
		case REGION_SOUTH: return south_west + south_east >= MapSize() + margin;
		case REGION_WEST: return south_west >= south_east + margin;
		default: return true;
	}
}

/** Stamps a hill of a type somewhere, turned in one of four ways; does nothing when it doesn't fit there. */
void GenerateTerrain(HillType type, Region region)
{
	constexpr unsigned BORDER = 2;
	const uint32_t r = Random();
	const SpriteID shape = SPR_LAND_SHAPES + _genterrain_tbl_2[type] + (GB(r, 24, 8) * _genterrain_tbl_1[type] >> 8);
	const Sprite *hill = GetSprite(shape, ST_MAP_GENERATOR);
	const bool turned = HasBit(r, 22);
	const bool mirrored = HasBit(r, 23);

	const unsigned left = GB(r, 0, MapLogX());
	const unsigned top = GB(r, MapLogX(), MapLogY());
	if (left < BORDER || top < BORDER || !IsInRegion(region, left, top)) return;
	const unsigned size_x = turned ? hill->height : hill->width;
	const unsigned size_y = turned ? hill->width : hill->height;
	if (left + size_x >= MapSizeX() - BORDER || top + size_y >= MapSizeY() - BORDER) return;

	const uint8_t *heights = static_cast<const uint8_t *>(hill->Data());
	for (unsigned row = 0; row < hill->height; row++) {
		for (unsigned i = 0; i < hill->width; i++) {
			const unsigned column = mirrored ? hill->width - 1 - i : i;
			const TileIndex tile = turned ? TileXY(left + row, top + column) : TileXY(left + column, top + row);
			SetTileHeight(tile, std::max<unsigned>(TileHeight(tile), GB(*heights++, 0, 4)));
		}
	}
}

/** Stamps `amount` hills for 256 x 256 tiles. */
void GenerateHillsOfType(unsigned amount, HillType type, Region region)
{
	for (unsigned i = ScaleByMapSize(amount); i > 0; i--) GenerateTerrain(type, region);
}

} // namespace

void GenerateHills()
{
	const uint32_t r = Random();
	const Region half = static_cast<Region>(GB(r, 7, 2));
	switch (GetClimate()) {
		case CLIMATE_ARCTIC:
			GenerateHillsOfType(950 + GB(r, 0, 7), HILLS_HILLY, REGION_ALL);
			GenerateHillsOfType(450 + GB(r, 9, 7), HILLS_ONLY_MOUNTAINS, half);
			break;

		case CLIMATE_TROPIC: // one half for deserts, the other for rain forests
			GenerateHillsOfType(170 + GB(r, 0, 7), HILLS_VERY_FLAT, REGION_ALL);
			GenerateHillsOfType(1700 + GB(r, 9, 8), HILLS_VERY_FLAT, half);
			GenerateHillsOfType(410 + GB(r, 17, 7), HILLS_MOUNTAINOUS, Opposite(half));
			break;

		default: {
			const DifficultySettings &difficulty = _settings_game.difficulty;
			const unsigned amount = 256 * (3 - difficulty.quantity_sea_lakes) + 100 + GB(r, 0, 7);
			GenerateHillsOfType(amount, static_cast<HillType>(difficulty.terrain_type), REGION_ALL);
			break;
		}
	}
}
