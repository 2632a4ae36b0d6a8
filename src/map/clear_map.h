/**
 * Open land: grass, rough land, rocks, fields, desert, and snow on any of them.
 *
 * Bytes: m2 the industry of a field; m3 bits 0-3 look of a field, bit 4 snow; m4 fences, bits 2-4 south-east, 5-7
 * south-west; m5 bits 0-1 density of grass or snow, 2-4 ground, 5-7 counter of growth. Snow hides the ground under it
 * and leaves its bytes as they are.
 */
#pragma once

#include "grid/tile_map.h"
#include "industry/industry_type.h"

enum ClearGround : uint8_t {
	CLEAR_GRASS,
	CLEAR_ROUGH,
	CLEAR_ROCKS,
	CLEAR_FIELDS,
	CLEAR_SNOW, ///< never stored: what a tile with snow on it counts as
	CLEAR_DESERT,
};

constexpr unsigned NUM_FIELD_TYPES = 9;
constexpr unsigned MAX_DENSITY = 3; ///< of grass and snow, also on tree tiles

inline bool IsSnowTile(TileIndex tile) { return HasBit(_m[tile].m3, 4); }
/** The ground under the snow. */
inline ClearGround GetRawClearGround(TileIndex tile) { return static_cast<ClearGround>(GB(_m[tile].m5, 2, 3)); }
/** What one sees. */
inline ClearGround GetClearGround(TileIndex tile) { return IsSnowTile(tile) ? CLEAR_SNOW : GetRawClearGround(tile); }
inline bool IsClearGround(TileIndex tile, ClearGround ground) { return GetClearGround(tile) == ground; }

/** 0 to MAX_DENSITY; grass of density 0 is bare land. */
inline unsigned GetClearDensity(TileIndex tile) { return GB(_m[tile].m5, 0, 2); }
inline void SetClearDensity(TileIndex tile, unsigned density) { SB(_m[tile].m5, 0, 2, density); }

/** 0 to 7; growth and fields advance when it wraps round. */
inline unsigned GetClearCounter(TileIndex tile) { return GB(_m[tile].m5, 5, 3); }
inline void SetClearCounter(TileIndex tile, unsigned counter) { SB(_m[tile].m5, 5, 3, counter); }

/** Changes the ground; the counter starts again. */
inline void SetClearGroundDensity(TileIndex tile, ClearGround ground, unsigned density)
{
	_m[tile].m5 = ground << 2 | density;
}

/** Which of the nine pictures a field shows. */
inline unsigned GetFieldType(TileIndex tile) { return GB(_m[tile].m3, 0, 4); }
inline void SetFieldType(TileIndex tile, unsigned type) { SB(_m[tile].m3, 0, 4, type); }

/** The farm of a field, or INVALID_INDUSTRY when it is gone. */
inline IndustryID GetIndustryIndexOfField(TileIndex tile) { return _m[tile].m2; }
inline void SetIndustryIndexOfField(TileIndex tile, IndustryID industry) { _m[tile].m2 = industry; }

/* Fences, also on tree tiles: 0 for none, else the kind, 1 to 6. */
inline unsigned GetFenceSE(TileIndex tile) { return GB(_m[tile].m4, 2, 3); }
inline void SetFenceSE(TileIndex tile, unsigned fence) { SB(_m[tile].m4, 2, 3, fence); }
inline unsigned GetFenceSW(TileIndex tile) { return GB(_m[tile].m4, 5, 3); }
inline void SetFenceSW(TileIndex tile, unsigned fence) { SB(_m[tile].m4, 5, 3, fence); }
inline bool HasFences(TileIndex tile) { return GB(_m[tile].m4, 2, 6) != 0; }

inline void MakeClear(TileIndex tile, ClearGround ground, unsigned density)
{
	MakeTile(tile, MP_CLEAR, OWNER_NONE, {.m5 = static_cast<uint8_t>(ground << 2 | density)});
}

/** A field; fields that begin with different counters do not age together. */
inline void MakeField(TileIndex tile, unsigned type, IndustryID industry, unsigned counter)
{
	MakeTile(tile, MP_CLEAR, OWNER_NONE,
		{.m2 = industry,
			.m3 = static_cast<uint8_t>(type),
			.m5 = static_cast<uint8_t>(counter << 5 | CLEAR_FIELDS << 2 | MAX_DENSITY)});
}

/** Lets snow fall on a clear tile. */
inline void MakeSnow(TileIndex tile, unsigned density)
{
	SetBit(_m[tile].m3, 4);
	SetClearDensity(tile, density);
}

/** Melts the snow; what lies under it is full grown. */
inline void ClearSnow(TileIndex tile)
{
	ClrBit(_m[tile].m3, 4);
	SetClearDensity(tile, MAX_DENSITY);
}
