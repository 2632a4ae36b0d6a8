/**
 * Tunnels: two entrances at one height that face each other; nothing marks the land between them.
 *
 * Bytes are told in `tunnelbridge_map.h`.
 */
#pragma once

#include "map/tunnelbridge_map.h"
#include "rail/rail_type.h"
#include "road/road_map.h"

/** Whether a tunnel or bridge tile is a tunnel's entrance. */
inline bool IsTunnel(TileIndex tile) { return !HasBit(_m[tile].m5, 7); }
inline bool IsTunnelTile(TileIndex tile) { return IsTileType(tile, MP_TUNNELBRIDGE) && IsTunnel(tile); }

/** The entrance at the other end. */
TileIndex GetOtherTunnelEnd(TileIndex tile);
/** Whether a tunnel passes under a tile at height z (in world units). */
bool IsTunnelInWay(TileIndex tile, unsigned z);
/** The same, but only for tunnels whose entrance faces `dir`. */
bool IsTunnelInWayDir(TileIndex tile, unsigned z, DiagDirection dir);

/* The two questions above are answered at once where no tunnel was ever dug. */

/** Belongs to every new entrance. */
void NoteTunnel(TileIndex entrance);
/** For an empty map. */
void ForgetTunnels();
/** After a map has come with its tunnels. */
void FindTunnels();

inline void MakeRailTunnel(TileIndex tile, Owner owner, DiagDirection dir, RailType rail_type)
{
	MakeTile(tile, MP_TUNNELBRIDGE, owner, {.m3 = rail_type, .m5 = static_cast<uint8_t>(TRANSPORT_RAIL << 2 | dir)});
	NoteTunnel(tile);
}

inline void MakeRoadTunnel(TileIndex tile, Owner owner, DiagDirection dir, RoadTypes types)
{
	MakeTile(tile, MP_TUNNELBRIDGE, owner, {.m5 = static_cast<uint8_t>(TRANSPORT_ROAD << 2 | dir)});
	SetRoadOwner(tile, ROADTYPE_ROAD, owner);
	if (owner != OWNER_TOWN) SetRoadOwner(tile, ROADTYPE_TRAM, owner);
	SetRoadTypes(tile, types);
	NoteTunnel(tile);
}
