/**
 * Bridges: two ramps, and a mark on each tile between them.
 *
 * Bytes of ramps are told in `tunnelbridge_map.h`. The mark lies in bits 6-7 of m6 of the tile under the bridge: 1
 * along x, 2 along y. Invariant: from every mark, both ways along its axis lead to ramps that face it.
 */
#pragma once

#include "map/tunnelbridge_map.h"
#include "rail/rail_type.h"
#include "road/road_map.h"

/** A row of `_bridge`. */
using BridgeType = uint8_t;

/** Whether a tunnel or bridge tile is a ramp. */
inline bool IsBridge(TileIndex tile) { return HasBit(_m[tile].m5, 7); }
inline bool IsBridgeTile(TileIndex tile) { return IsTileType(tile, MP_TUNNELBRIDGE) && IsBridge(tile); }

/** Of a ramp. */
inline BridgeType GetBridgeType(TileIndex tile) { return GB(_m[tile].m6, 2, 4); }

inline bool IsBridgeAbove(TileIndex tile)
{
	return GB(_m[tile].m6, 6, 2) != 0 && MayHaveBridgeAbove(GetTileType(tile));
}
/** Of the bridge above a tile. */
inline Axis GetBridgeAxis(TileIndex tile) { return static_cast<Axis>(GB(_m[tile].m6, 6, 2) - 1); }
inline void SetBridgeMiddle(TileIndex tile, Axis axis) { SB(_m[tile].m6, 6, 2, axis + 1); }
inline void ClearBridgeMiddle(TileIndex tile) { SB(_m[tile].m6, 6, 2, 0); }

/** The ramps of the bridge above a tile. */
TileIndex GetNorthernBridgeEnd(TileIndex tile);
TileIndex GetSouthernBridgeEnd(TileIndex tile);
/** The ramp at the other end. */
TileIndex GetOtherBridgeEnd(TileIndex ramp);
/** Height of the whole bridge's deck in world units. */
unsigned GetBridgeHeight(TileIndex ramp);

/** A ramp for rails or water, whose rail type is 0. */
inline void MakeBridgeRamp(
	TileIndex tile, Owner owner, BridgeType type, DiagDirection dir, TransportType transport, RailType rail_type)
{
	MakeTile(tile, MP_TUNNELBRIDGE, owner,
		{.m3 = rail_type,
			.m5 = static_cast<uint8_t>(0x80 | transport << 2 | dir),
			.m6 = static_cast<uint8_t>(type << 2)});
}

inline void MakeRoadBridgeRamp(TileIndex tile, Owner owner, BridgeType type, DiagDirection dir, RoadTypes types)
{
	MakeBridgeRamp(tile, owner, type, dir, TRANSPORT_ROAD, RAILTYPE_RAIL);
	SetRoadOwner(tile, ROADTYPE_ROAD, owner);
	if (owner != OWNER_TOWN) SetRoadOwner(tile, ROADTYPE_TRAM, owner);
	SetRoadTypes(tile, types);
}
