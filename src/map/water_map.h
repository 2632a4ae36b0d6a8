/**
 * Water: sea, canals and rivers, coasts, locks and ship depots.
 *
 * Bytes: m2 the depot; m3 bits 0-1 water class; m4 random bits of canals and rivers; m5 the kind: 0 open water, 1
 * coast, 0x10 + part * 4 + direction a lock, 0x80 + axis * 2 + part a depot. Whatever is built on water remembers its
 * class, to become water again.
 */
#pragma once

#include "grid/tile_map.h"
#include "station/station_type.h"

enum WaterClass : uint8_t {
	WATER_CLASS_SEA, ///< floods low land
	WATER_CLASS_CANAL,
	WATER_CLASS_RIVER,
	WATER_CLASS_INVALID, ///< no water under the tile
};

enum WaterTileType : uint8_t {
	WATER_TILE_CLEAR, ///< open water
	WATER_TILE_COAST,
	WATER_TILE_LOCK,
	WATER_TILE_DEPOT,
};

enum LockPart : uint8_t {
	LOCK_PART_MIDDLE, ///< on the slope
	LOCK_PART_LOWER,
	LOCK_PART_UPPER,
};

enum DepotPart : uint8_t {
	DEPOT_PART_NORTH, ///< the depot's record names this one
	DEPOT_PART_SOUTH,
};

inline WaterTileType GetWaterTileType(TileIndex tile)
{
	switch (GB(_m[tile].m5, 4, 4)) {
		case 0: return _m[tile].m5 == 0 ? WATER_TILE_CLEAR : WATER_TILE_COAST;
		case 1: return WATER_TILE_LOCK;
		default: return WATER_TILE_DEPOT;
	}
}

/** Open water: no coast, lock or depot. */
inline bool IsWaterTile(TileIndex tile) { return IsTileType(tile, MP_WATER) && _m[tile].m5 == 0; }
inline bool IsCoastTile(TileIndex tile) { return IsTileType(tile, MP_WATER) && _m[tile].m5 == 1; }
inline bool IsLockTile(TileIndex tile) { return IsTileType(tile, MP_WATER) && GB(_m[tile].m5, 4, 4) == 1; }
inline bool IsShipDepotTile(TileIndex tile) { return IsTileType(tile, MP_WATER) && HasBit(_m[tile].m5, 7); }

/** The water under a water, station or industry tile. */
inline WaterClass GetWaterClass(TileIndex tile)
{
	return static_cast<WaterClass>(IsTileType(tile, MP_INDUSTRY) ? GB(_m[tile].m1, 5, 2) : GB(_m[tile].m3, 0, 2));
}
inline void SetWaterClass(TileIndex tile, WaterClass water)
{
	if (IsTileType(tile, MP_INDUSTRY)) {
		SB(_m[tile].m1, 5, 2, water);
	} else {
		SB(_m[tile].m3, 0, 2, water);
	}
}
inline bool IsTileOnWater(TileIndex tile) { return GetWaterClass(tile) != WATER_CLASS_INVALID; }

/** What makes canals and rivers of add-ons look less regular. */
inline uint8_t GetWaterTileRandomBits(TileIndex tile) { return _m[tile].m4; }

inline LockPart GetLockPart(TileIndex tile) { return static_cast<LockPart>(GB(_m[tile].m5, 2, 2)); }
/** The way up. */
inline DiagDirection GetLockDirection(TileIndex tile) { return static_cast<DiagDirection>(GB(_m[tile].m5, 0, 2)); }

inline DepotPart GetShipDepotPart(TileIndex tile) { return static_cast<DepotPart>(GB(_m[tile].m5, 0, 1)); }
inline Axis GetShipDepotAxis(TileIndex tile) { return static_cast<Axis>(GB(_m[tile].m5, 1, 1)); }
/** The edge through which ships leave this half. */
inline DiagDirection GetShipDepotDirection(TileIndex tile)
{
	return XYNSToDiagDir(GetShipDepotAxis(tile), GetShipDepotPart(tile) == DEPOT_PART_SOUTH);
}
inline TileIndex GetOtherShipDepotTile(TileIndex tile)
{
	return TileAddByDiagDir(tile, ReverseDiagDir(GetShipDepotDirection(tile)));
}
inline TileIndex GetShipDepotNorthTile(TileIndex tile)
{
	return GetShipDepotPart(tile) == DEPOT_PART_NORTH ? tile : GetOtherShipDepotTile(tile);
}

inline void MakeSea(TileIndex tile) { MakeTile(tile, MP_WATER, OWNER_WATER, {.m3 = WATER_CLASS_SEA}); }

/** A slope with the sea at its foot. */
inline void MakeShore(TileIndex tile) { MakeTile(tile, MP_WATER, OWNER_WATER, {.m3 = WATER_CLASS_SEA, .m5 = 1}); }

inline void MakeRiver(TileIndex tile, uint8_t random_bits)
{
	MakeTile(tile, MP_WATER, OWNER_WATER, {.m3 = WATER_CLASS_RIVER, .m4 = random_bits});
}

inline void MakeCanal(TileIndex tile, Owner owner, uint8_t random_bits)
{
	MakeTile(tile, MP_WATER, owner, {.m3 = WATER_CLASS_CANAL, .m4 = random_bits});
}

inline void MakeLockTile(TileIndex tile, Owner owner, LockPart part, DiagDirection dir, WaterClass water)
{
	MakeTile(tile, MP_WATER, owner, {.m3 = water, .m5 = static_cast<uint8_t>(0x10 | part << 2 | dir)});
}

inline void MakeShipDepot(TileIndex tile, Owner owner, DepotID depot, DepotPart part, Axis axis, WaterClass water)
{
	MakeTile(tile, MP_WATER, owner, {.m2 = depot, .m3 = water, .m5 = static_cast<uint8_t>(0x80 | axis << 1 | part)});
}
