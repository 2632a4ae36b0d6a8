#pragma once

#include <cstdint>

#include "ai/ai_object.h"
#include "ai/script_class.h"
#include "grid/tile_type.h"

/**
 * The map: rows of tiles, which have numbers. x grows to the south-west and y to the south-east, so the neighbours of a
 * tile are 1 and `GetMapSizeX()` away. The tiles at the border are void, and not valid.
 */
class AIMap : public AIObject {
public:
	static const ApiClass script_class;

	static constexpr TileIndex TILE_INVALID = INVALID_TILE; ///< no tile

	/** Whether a number stands for a tile on the map, inside its border. */
	static bool IsValidTile(TileIndex tile);
	/** How many tiles the map has, with its border. */
	static uint32_t GetMapSize();
	/** How many of them lie side by side along x. */
	static uint32_t GetMapSizeX();
	/** How many of them lie side by side along y. */
	static uint32_t GetMapSizeY();
	/** The x of a tile; -1 when it isn't valid. */
	static int32_t GetTileX(TileIndex tile);
	/** The y of a tile; -1 when it isn't valid. */
	static int32_t GetTileY(TileIndex tile);
	/** The tile at a place. Nothing is checked: ask `IsValidTile`, and keep x below `GetMapSizeX()`. */
	static TileIndex GetTileIndex(uint32_t x, uint32_t y);
	/** The tiles from one to another along both axes; -1 when one of them isn't valid. */
	static int32_t DistanceManhattan(TileIndex tile_from, TileIndex tile_to);
	/** The same along the longer axis alone. */
	static int32_t DistanceMax(TileIndex tile_from, TileIndex tile_to);
	/** The square of the straight distance; -1 when one of the tiles isn't valid. */
	static int32_t DistanceSquare(TileIndex tile_from, TileIndex tile_to);
	/** The tiles to the nearest edge of the map; -1 when the tile isn't valid. */
	static int32_t DistanceFromEdge(TileIndex tile);
};
