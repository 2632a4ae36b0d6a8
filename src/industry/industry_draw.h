/** How industry tiles are drawn; their procedure table names this. */
#pragma once

struct TileInfo;

void DrawTile_Industry(TileInfo *ti);
