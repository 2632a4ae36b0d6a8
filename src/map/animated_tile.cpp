/**
 * The list of tiles that move.
 */
#include "map/animated_tile.h"

#include <algorithm>

#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "viewport/viewport_func.h"

std::vector<TileIndex> _animated_tile_list;

void InitializeAnimatedTiles() { _animated_tile_list.clear(); }

void AddAnimatedTile(TileIndex tile)
{
	MarkTileDirtyByTile(tile);
	if (std::find(_animated_tile_list.begin(), _animated_tile_list.end(), tile) != _animated_tile_list.end()) return;
	_animated_tile_list.push_back(tile);
}

void DeleteAnimatedTile(TileIndex tile)
{
	const auto found = std::find(_animated_tile_list.begin(), _animated_tile_list.end(), tile);
	if (found == _animated_tile_list.end()) return;
	_animated_tile_list.erase(found);
	MarkTileDirtyByTile(tile);
}

void AnimateAnimatedTiles()
{
	/* A tile that is done takes itself off the list, and the next one has moved into its place. */
	for (size_t i = 0; i < _animated_tile_list.size();) {
		const TileIndex tile = _animated_tile_list[i];
		const auto animate = _tile_type_procs[GetTileType(tile)]->animate_tile;
		if (animate != nullptr) animate(tile); // a saved list may name tiles that stand still
		if (i < _animated_tile_list.size() && _animated_tile_list[i] == tile) i++;
	}
}
