/**
 * Where a point lies: in which tile, and over which piece of track there. Points are in world units.
 */
#pragma once

#include <cstdint>

#include "base/geometry_type.h"
#include "base/math_func.h"
#include "grid/tile_map.h"
#include "grid/track_type.h"
#include "viewport/tilehighlight_type.h"

inline constexpr int TILE_MASK = ~(TILE_SIZE - 1);

constexpr Point CornerOf(Point pt) { return {pt.x & TILE_MASK, pt.y & TILE_MASK}; }
constexpr Point PlaceInTile(Point pt) { return {pt.x & ~TILE_MASK, pt.y & ~TILE_MASK}; }
inline TileIndex TileOf(Point pt) { return TileVirtXY(pt.x, pt.y); }
inline Point CornerOf(TileIndex tile)
{
	return {static_cast<int>(TileX(tile)) * TILE_SIZE, static_cast<int>(TileY(tile)) * TILE_SIZE};
}
/** From a tile's corner to its middle, or from any point into the tile that begins at the nearest corner. */
constexpr Point HalfTileSouth(Point pt) { return {pt.x + TILE_SIZE / 2, pt.y + TILE_SIZE / 2}; }

/** The track of a line, or a single piece. */
constexpr Track TrackOf(HighLightStyle style) { return static_cast<Track>(style & HLS_DIRECTION_MASK); }
constexpr HighLightStyle LineStyle(int direction) { return HLS_LINE | static_cast<HighLightStyle>(direction); }

/* Places in a tile. */

/** Whether it is nearer to the north corner than to the south one. */
constexpr bool IsUpperHalf(Point at) { return at.x + at.y < TILE_SIZE; }
/** Whether it is nearer to the west corner than to the east one. */
constexpr bool IsLeftHalf(Point at) { return at.x > at.y; }

/** The straight pieces lie in the middle, and the others in the four corners around them. */
inline Track GetTrackPieceAt(Point at)
{
	/* By x, then by y. Rows 0 to 5 are all alike, and so are rows 10 to 15. */
	static constexpr uint8_t _autorail_piece[6][TILE_SIZE] = {
		{2, 2, 2, 2, 2, 2, 0, 0, 0, 0, 5, 5, 5, 5, 5, 5},
		{1, 1, 1, 1, 1, 1, 0, 0, 0, 1, 1, 1, 1, 1, 1, 1},
		{1, 1, 1, 1, 1, 1, 1, 0, 1, 1, 1, 1, 1, 1, 1, 1},
		{1, 1, 1, 1, 1, 1, 1, 1, 0, 1, 1, 1, 1, 1, 1, 1},
		{1, 1, 1, 1, 1, 1, 1, 0, 0, 0, 1, 1, 1, 1, 1, 1},
		{4, 4, 4, 4, 4, 4, 0, 0, 0, 0, 3, 3, 3, 3, 3, 3},
	};
	return static_cast<Track>(_autorail_piece[Clamp(at.x, 5, 10) - 5][at.y]);
}
