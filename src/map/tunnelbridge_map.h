/**
 * The heads of tunnels and bridges: the two tiles at which a way leaves the ground.
 *
 * Bytes: m3 bits 0-3 rail type; m5 bit 7 bridge, 4 reserved, 2-3 what it carries, 0-1 the way in; m6 bits 2-5 bridge
 * type. Road types, their owners, and snow or desert are stored as on roads (`road_map.h`).
 */
#pragma once

#include "grid/tile_map.h"
#include "grid/track_func.h"

/** From this head into the tunnel, or onto the bridge. */
inline DiagDirection GetTunnelBridgeDirection(TileIndex tile)
{
	return static_cast<DiagDirection>(GB(_m[tile].m5, 0, 2));
}
inline Axis GetTunnelBridgeAxis(TileIndex tile) { return DiagDirToAxis(GetTunnelBridgeDirection(tile)); }
inline Track GetTunnelBridgeTrack(TileIndex tile) { return AxisToTrack(GetTunnelBridgeAxis(tile)); }

/** Rail, road, or water for an aqueduct. */
inline TransportType GetTunnelBridgeTransportType(TileIndex tile)
{
	return static_cast<TransportType>(GB(_m[tile].m5, 2, 2));
}

inline bool HasTunnelBridgeReservation(TileIndex tile) { return HasBit(_m[tile].m5, 4); }
inline void SetTunnelBridgeReservation(TileIndex tile, bool reserved) { SB(_m[tile].m5, 4, 1, reserved); }

/** The head at the other end. */
TileIndex GetOtherTunnelBridgeEnd(TileIndex tile);
/** Tiles between two heads, which are not counted. */
inline unsigned GetTunnelBridgeLength(TileIndex begin, TileIndex end) { return DistanceManhattan(begin, end) - 1; }
