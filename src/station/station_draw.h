/**
 * The look of station tiles; their procedure table names this.
 */
#pragma once

struct TileInfo;

void DrawTile_Station(TileInfo *ti);
