/**
 * How house tiles are drawn; their procedure table names it.
 */
#pragma once

struct TileInfo;

void DrawTile_Town(TileInfo *ti);
