/**
 * How the tile types of this room are drawn; their procedure tables name these.
 */
#pragma once

struct TileInfo;

void DrawTile_Clear(TileInfo *ti);
void DrawTile_Dummy(TileInfo *ti);
void DrawTile_Trees(TileInfo *ti);
void DrawTile_Unmovable(TileInfo *ti);
void DrawTile_Water(TileInfo *ti);
void DrawTile_TunnelBridge(TileInfo *ti);
