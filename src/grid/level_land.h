/**
 * Level land: most of what is built and driven on, so that whoever asks for heights finds out at once.
 */
#pragma once

#include <algorithm>

#include "grid/tile_map.h"

/** Whether the four corners of a tile are equally high. In the last column and row the answer means nothing. */
inline bool HasLevelCorners(TileIndex tile)
{
	if (tile + MapSizeX() + 1 >= MapSize()) return false;
	const Tile *north = &_m[tile];
	const Tile *east = north + MapSizeX();
	const unsigned height = north->type_height;
	const unsigned differences =
		(height ^ north[1].type_height) | (height ^ east[0].type_height) | (height ^ east[1].type_height);
	return GB(differences, 0, 4) == 0;
}

/** Whether an edge of a tile that can be built on lies at a height from end to end. */
inline bool IsEdgeAtHeight(TileIndex tile, DiagDirection edge, unsigned height)
{
	const Tile *const corner = &_m[tile + std::max(TileOffsByDiagDir(edge), 0)];
	const Tile *const other = corner + (DiagDirToAxis(edge) == AXIS_X ? MapSizeX() : 1);
	return GB((corner->type_height ^ height) | (other->type_height ^ height), 0, 4) == 0;
}
