/** From a tunnel's entrance to the other one, and tunnels under a tile. */
#include "map/tunnel_map.h"

#include <algorithm>
#include <iterator>

#include "map/bridge_map.h"

/**
 * At which levels tunnels run along each row of tiles, a bit for each level; by their axis and the place across it.
 * Bits of tunnels that are gone stay, and cost no more than time.
 */
static uint16_t _levels_with_tunnels[AXIS_END][MAX_MAP_SIZE];

static uint16_t &LevelsWithTunnels(TileIndex tile, Axis axis)
{
	return _levels_with_tunnels[axis][axis == AXIS_X ? TileY(tile) : TileX(tile)];
}

void NoteTunnel(TileIndex entrance)
{
	SetBit(LevelsWithTunnels(entrance, GetTunnelBridgeAxis(entrance)), GetTileZ(entrance) / TILE_HEIGHT);
}

void ForgetTunnels()
{
	for (auto &levels : _levels_with_tunnels) std::fill(std::begin(levels), std::end(levels), 0);
}

void FindTunnels()
{
	ForgetTunnels();
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (IsTunnelTile(tile)) NoteTunnel(tile);
	}
}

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
	if (!HasBit(LevelsWithTunnels(tile, DiagDirToAxis(dir)), z / TILE_HEIGHT)) return false;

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
