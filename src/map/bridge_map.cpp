/** From a bridge to its ramps. */
#include "map/bridge_map.h"

#include "grid/direction_type.h"

/** The next ramp on the way that faces back. */
static TileIndex GetBridgeEnd(TileIndex tile, DiagDirection dir)
{
	const TileIndexDiff step = TileOffsByDiagDir(dir);
	const DiagDirection back = ReverseDiagDir(dir);
	do {
		tile += step;
	} while (!IsBridgeTile(tile) || GetTunnelBridgeDirection(tile) != back);
	return tile;
}

TileIndex GetNorthernBridgeEnd(TileIndex tile)
{
	return GetBridgeEnd(tile, ReverseDiagDir(AxisToDiagDir(GetBridgeAxis(tile))));
}

TileIndex GetSouthernBridgeEnd(TileIndex tile) { return GetBridgeEnd(tile, AxisToDiagDir(GetBridgeAxis(tile))); }

TileIndex GetOtherBridgeEnd(TileIndex ramp) { return GetBridgeEnd(ramp, GetTunnelBridgeDirection(ramp)); }
