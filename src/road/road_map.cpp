/**
 * Roads wherever they lie.
 */
#include "road/road_map.h"

#include "map/tunnelbridge_map.h"
#include "station/station_map.h"

// Finds the pieces of one road type on a tile by first sorting it as road, station or tunnel and
// bridge head and then checking that it has the type, so that no pieces are read from bytes that
// mean something else there.
static RoadBits GetRoadTileBits(TileIndex tile, RoadType rt)
{
	switch (GetRoadTileType(tile)) {
		case ROAD_TILE_NORMAL: return GetRoadBits(tile, rt);
		case ROAD_TILE_CROSSING: return GetCrossingRoadBits(tile);
		default: return DiagDirToRoadBits(GetRoadDepotDirection(tile));
	}
}

static RoadBits GetStopRoadBits(TileIndex tile)
{
	if (!IsRoadStop(tile)) return ROAD_NONE;
	const DiagDirection dir = GetRoadStopDir(tile);
	return IsDriveThroughStopTile(tile) ? AxisToRoadBits(DiagDirToAxis(dir)) : DiagDirToRoadBits(dir);
}

RoadBits GetAnyRoadBits(TileIndex tile, RoadType rt, bool straight_tunnel_bridge_entrance)
{
	switch (GetTileType(tile)) {
		case MP_ROAD: return HasTileRoadType(tile, rt) ? GetRoadTileBits(tile, rt) : ROAD_NONE;
		case MP_STATION: return IsRoadStop(tile) && HasTileRoadType(tile, rt) ? GetStopRoadBits(tile) : ROAD_NONE;
		case MP_TUNNELBRIDGE:
			if (GetTunnelBridgeTransportType(tile) != TRANSPORT_ROAD || !HasTileRoadType(tile, rt)) return ROAD_NONE;
			// The direction points into the tunnel or onto the bridge, so the open side is its
			// reverse: direction 0 gives piece 2, or 10 as a straight road.
			return straight_tunnel_bridge_entrance ? AxisToRoadBits(GetTunnelBridgeAxis(tile))
												   : DiagDirToRoadBits(ReverseDiagDir(GetTunnelBridgeDirection(tile)));
		default: return ROAD_NONE;
	}
}
