/**
 * Tiles that move: the tile type of each is called every tick.
 *
 * Invariant: a tile is in the list once at most; the list keeps the order in which they were added.
 */
#pragma once

#include <vector>

#include "grid/tile_type.h"

extern std::vector<TileIndex> _animated_tile_list;

void InitializeAnimatedTiles();
void AddAnimatedTile(TileIndex tile);
void DeleteAnimatedTile(TileIndex tile);
void AnimateAnimatedTiles();
