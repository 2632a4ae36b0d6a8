/** From a tunnel's entrance to the other one, and tunnels under a tile. */
#include "map/tunnel_map.h"

#include "map/bridge_map.h"

static bool IsTunnelFacing(TileIndex tile, DiagDirection dir)
{
	return IsTunnelTile(tile) && GetTunnelBridgeDirection(tile) == dir;
}

TileIndex GetOtherTunnelEnd(TileIndex tile)
{
	const DiagDirection dir = GetTunnelBridgeDirection(tile);
	const TileIndexDiff step = TileOffsByDiagDir(dir);
	const unsigned z = GetTileZ(tile);
	do {
		tile += step;
	} while (!IsTunnelFacing(tile, ReverseDiagDir(dir)) || GetTileZ(tile) != z);
	return tile;
}

TileIndex GetOtherTunnelBridgeEnd(TileIndex tile)
{
	return IsTunnel(tile) ? GetOtherTunnelEnd(tile) : GetOtherBridgeEnd(tile);
}

bool IsTunnelInWayDir(TileIndex tile, unsigned z, DiagDirection dir)
{
	const TileIndexDiff step = TileOffsByDiagDir(dir);
	unsigned height;
	do {
		tile -= step;
		if (!IsValidTile(tile)) return false;
		height = GetTileZ(tile);
	} while (z < height);
	return z == height && IsTunnelFacing(tile, dir);
}

bool IsTunnelInWay(TileIndex tile, unsigned z)
{
	/* Looking towards the farther edge of the map would take longer and find the tunnel's other end. */
	return IsTunnelInWayDir(tile, z, TileX(tile) > MapMaxX() / 2 ? DIAGDIR_NE : DIAGDIR_SW) ||
		   IsTunnelInWayDir(tile, z, TileY(tile) > MapMaxY() / 2 ? DIAGDIR_NW : DIAGDIR_SE);
}
