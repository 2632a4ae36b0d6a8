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

/** The bytes that each tile type fills in its own way. */
struct TileBytes {
	uint16_t m2 = 0;
	uint8_t m3 = 0;
	uint8_t m4 = 0;
	uint8_t m5 = 0;
	uint8_t m6 = 0; ///< bits 2-5 only
	uint8_t m7 = 0;
};

/** Makes a tile anew; its height, its tropic zone and a bridge above it stay. The tile writers use it. */
inline void MakeTile(TileIndex tile, TileType type, uint8_t m1, const TileBytes &bytes = {})
{
	const uint8_t kept = MayHaveBridgeAbove(GetTileType(tile)) ? 0xC3 : 0x03;
	SetTileType(tile, type);
	_m[tile].m1 = m1;
	_m[tile].m2 = bytes.m2;
	_m[tile].m3 = bytes.m3;
	_m[tile].m4 = bytes.m4;
	_m[tile].m5 = bytes.m5;
	_m[tile].m6 = (_m[tile].m6 & kept) | bytes.m6;
	_me[tile].m7 = bytes.m7;
}

/** The border of the map. */
inline void MakeVoid(TileIndex tile)
{
	_m[tile] = Tile{MP_VOID << 4, 0, 0, 0, 0, 0, 0};
	_me[tile].m7 = 0;
}
