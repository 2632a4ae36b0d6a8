/**
 * The tile record.
 *
 * Nine bytes for each tile, a stored format: savegames hold each byte in a chunk of its own. What a tile type keeps in
 * m1 to m7 is told and written in its own accessor header (`rail_map.h`, `town_map.h`, ...), nowhere else.
 */
#pragma once

#include <cstdint>

/** A tile by its number: y shifted left by the logarithm of the map's width, and x. */
using TileIndex = uint32_t;

constexpr TileIndex INVALID_TILE = 0xFFFFFFFF;

constexpr int TILE_SIZE = 16;       ///< world units along a tile's side
constexpr int TILE_HEIGHT = 8;      ///< world units of a height level, and pixels on the screen
constexpr int TILE_PIXELS = 32;     ///< half a tile's width on the screen
constexpr int MAX_TILE_HEIGHT = 15; ///< levels

enum TileType : uint8_t {
	MP_CLEAR,
	MP_RAILWAY,
	MP_ROAD,
	MP_HOUSE,
	MP_TREES,
	MP_STATION,
	MP_WATER,
	MP_VOID, ///< the border of the map
	MP_INDUSTRY,
	MP_TUNNELBRIDGE,
	MP_UNMOVABLE, ///< objects: transmitters, lighthouses, headquarters, owned land
	MP_END,
};

enum TropicZone : uint8_t {
	TROPICZONE_NORMAL,
	TROPICZONE_DESERT,
	TROPICZONE_RAINFOREST,
};

struct Tile {
	uint8_t type_height; ///< bits 0-3 height of the north corner, bits 4-7 type
	uint8_t m1;          ///< bits 0-4 owner, on most types
	uint16_t m2;
	uint8_t m3;
	uint8_t m4;
	uint8_t m5;
	uint8_t m6; ///< bits 0-1 tropic zone; bits 6-7 bridge above, on types that may lie under one
};
static_assert(sizeof(Tile) == 8);

struct TileExtended {
	uint8_t m7;
};
