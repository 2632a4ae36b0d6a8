/**
 * Trees: one to four of a type on a tile, in ages from seedling to dead wood.
 *
 * Bytes: m2 bits 0-3 counter of the tile loop, 4-5 density of the ground, 6-8 ground; m3 type; m5 bits 0-2 age, 6-7
 * number of trees less one.
 */
#pragma once

#include "grid/tile_map.h"

/** Each climate has a range of types. */
enum TreeType : uint8_t {
	TREE_TEMPERATE = 0,
	TREE_SUB_ARCTIC = 12,
	TREE_RAINFOREST = 20,
	TREE_CACTUS = 27,
	TREE_SUB_TROPICAL = 28,
	TREE_TOYLAND = 32,
	TREE_END = 41,
	TREE_INVALID = 255, ///< none; as a command's parameter: any that grows there
};

constexpr bool IsRainforestTree(TreeType type) { return type >= TREE_RAINFOREST && type < TREE_CACTUS; }

constexpr unsigned MAX_TREES = 4; ///< on a tile

enum TreeGround : uint8_t {
	TREE_GROUND_GRASS,
	TREE_GROUND_ROUGH,
	TREE_GROUND_SNOW_DESERT,
	TREE_GROUND_SHORE,
	TREE_GROUND_ROUGH_SNOW,
};

/** Ages of the youngest tree of a tile; the others are full grown. */
enum TreeGrowth : uint8_t {
	TREE_GROWTH_SEEDLING = 0,
	TREE_GROWTH_FULL = 3,
	TREE_GROWTH_DYING = 4,
	TREE_GROWTH_LAST = 6,
};

inline TreeType GetTreeType(TileIndex tile) { return static_cast<TreeType>(_m[tile].m3); }

inline TreeGround GetTreeGround(TileIndex tile) { return static_cast<TreeGround>(GB(_m[tile].m2, 6, 3)); }
inline unsigned GetTreeDensity(TileIndex tile) { return GB(_m[tile].m2, 4, 2); }
inline void SetTreeGroundDensity(TileIndex tile, TreeGround ground, unsigned density)
{
	SB(_m[tile].m2, 4, 5, ground << 2 | density);
}

/** 1 to 4. */
inline unsigned GetTreeCount(TileIndex tile) { return GB(_m[tile].m5, 6, 2) + 1; }
inline void AddTreeCount(TileIndex tile, int n) { _m[tile].m5 += n << 6; }

/** 0 to 6, see TreeGrowth. */
inline unsigned GetTreeGrowth(TileIndex tile) { return GB(_m[tile].m5, 0, 3); }
inline void SetTreeGrowth(TileIndex tile, unsigned growth) { SB(_m[tile].m5, 0, 3, growth); }

/** Visits of the tile loop, 0 to 15; trees age when it wraps round. */
inline unsigned GetTreeCounter(TileIndex tile) { return GB(_m[tile].m2, 0, 4); }
inline void SetTreeCounter(TileIndex tile, unsigned counter) { SB(_m[tile].m2, 0, 4, counter); }

/** `count` is 1 to 4. */
inline void MakeTree(
	TileIndex tile, TreeType type, unsigned count, unsigned growth, TreeGround ground, unsigned density)
{
	MakeTile(tile, MP_TREES, OWNER_NONE,
		{.m2 = static_cast<uint16_t>(ground << 6 | density << 4),
			.m3 = type,
			.m5 = static_cast<uint8_t>((count - 1) << 6 | growth)});
}
