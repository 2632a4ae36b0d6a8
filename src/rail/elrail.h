/**
 * Catenary: wires above electrified track, and the pylons that hold them.
 */
#pragma once

struct TileInfo;

/** On a tile with rails. Whether wires are shown at all is the callers' business, as for all three. */
void DrawCatenary(const TileInfo *ti);
void DrawCatenaryOnTunnel(const TileInfo *ti);
/** On the bridge above a tile. */
void DrawCatenaryOnBridge(const TileInfo *ti);
