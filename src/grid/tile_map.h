/**
 * The bits that all tile types share, and the tile writers.
 *
 * Whoever turns a tile into something else does it through a writer here or in the type's own accessor header, so that
 * equal land has equal bytes.
 */
#pragma once

#include "base/bitmath_func.h"
#include "grid/map.h"
#include "grid/owner_type.h"

inline unsigned TileHeight(TileIndex tile) { return GB(_m[tile].type_height, 0, 4); }
inline void SetTileHeight(TileIndex tile, unsigned height) { SB(_m[tile].type_height, 0, 4, height); }

inline TileType GetTileType(TileIndex tile) { return static_cast<TileType>(GB(_m[tile].type_height, 4, 4)); }
inline void SetTileType(TileIndex tile, TileType type) { SB(_m[tile].type_height, 4, 4, type); }
inline bool IsTileType(TileIndex tile, TileType type) { return GetTileType(tile) == type; }

/** Whether a number names a tile that is no border. */
inline bool IsValidTile(TileIndex tile) { return tile < MapSize() && !IsTileType(tile, MP_VOID); }

/** Houses, industries and the border have no owner in their bytes. */
inline Owner GetTileOwner(TileIndex tile) { return static_cast<Owner>(GB(_m[tile].m1, 0, 5)); }
inline void SetTileOwner(TileIndex tile, Owner owner) { SB(_m[tile].m1, 0, 5, owner); }
inline bool IsTileOwner(TileIndex tile, Owner owner) { return GetTileOwner(tile) == owner; }

inline TropicZone GetTropicZone(TileIndex tile) { return static_cast<TropicZone>(GB(_m[tile].m6, 0, 2)); }
inline void SetTropicZone(TileIndex tile, TropicZone zone) { SB(_m[tile].m6, 0, 2, zone); }

/** Whether tiles of this type may lie under a bridge: only then bits 6 and 7 of m6 tell of one. */
constexpr bool MayHaveBridgeAbove(TileType type)
{
	return type == MP_CLEAR || type == MP_RAILWAY || type == MP_ROAD || type == MP_WATER || type == MP_TUNNELBRIDGE ||
		   type == MP_UNMOVABLE;
}

/** The border of the map. */
inline void MakeVoid(TileIndex tile)
{
	_m[tile] = Tile{MP_VOID << 4, 0, 0, 0, 0, 0, 0};
	_me[tile].m7 = 0;
}
