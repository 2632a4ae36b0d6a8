/**
 * Objects: transmitters, lighthouses, statues, land that a company bought, and headquarters.
 *
 * Bytes: m2 the town of a statue; m3 of headquarters: bits 0-1 part, 2-4 size; m5 the kind.
 */
#pragma once

#include "grid/tile_map.h"
#include "town/town_type.h"

enum UnmovableType : uint8_t {
	UNMOVABLE_TRANSMITTER,
	UNMOVABLE_LIGHTHOUSE,
	UNMOVABLE_STATUE,
	UNMOVABLE_OWNED_LAND,
	UNMOVABLE_HQ,
	UNMOVABLE_END,
};

inline UnmovableType GetUnmovableType(TileIndex tile) { return static_cast<UnmovableType>(_m[tile].m5); }
inline bool IsUnmovableTile(TileIndex tile, UnmovableType type)
{
	return IsTileType(tile, MP_UNMOVABLE) && GetUnmovableType(tile) == type;
}

inline TownID GetStatueTownID(TileIndex tile) { return _m[tile].m2; }

/** 0 to 4. */
inline unsigned GetCompanyHQSize(TileIndex tile) { return GB(_m[tile].m3, 2, 3); }
inline void SetCompanyHQSize(TileIndex tile, unsigned size) { SB(_m[tile].m3, 2, 3, size); }
/** Which of the four tiles: 0 the north one, 1 at y + 1, 2 at x + 1, 3 the south one. */
inline unsigned GetCompanyHQSection(TileIndex tile) { return GB(_m[tile].m3, 0, 2); }

/** A transmitter or a lighthouse of nobody, or a company's land. */
inline void MakeUnmovable(TileIndex tile, UnmovableType type, Owner owner)
{
	MakeTile(tile, MP_UNMOVABLE, owner, {.m5 = type});
}

inline void MakeStatue(TileIndex tile, Owner owner, TownID town)
{
	MakeTile(tile, MP_UNMOVABLE, owner, {.m2 = town, .m5 = UNMOVABLE_STATUE});
}

/** All four tiles, of the smallest size. */
inline void MakeCompanyHQ(TileIndex north, Owner owner)
{
	for (uint8_t section = 0; section < 4; section++) {
		const TileIndex tile = north + TileDiffXY(section >> 1, section & 1);
		MakeTile(tile, MP_UNMOVABLE, owner, {.m3 = section, .m5 = UNMOVABLE_HQ});
	}
}
