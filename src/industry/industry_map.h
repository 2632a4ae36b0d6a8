/**
 * Industry tiles.
 *
 * Bytes: m1 bit 7 completed, 5-6 class of the water under it, 2-3 counter and 0-1 stage of the building site; m2 the
 * industry; m3 animation frame; m4 counter of animation loops; m5 the look, and in m6 bit 2 its highest bit, 3-5
 * triggers of add-ons; m7 random bits.
 */
#pragma once

#include "grid/tile_map.h"
#include "industry/industry_type.h"
#include "map/water_map.h"

constexpr unsigned INDUSTRY_COMPLETED = 3; ///< the last building stage

inline IndustryID GetIndustryIndex(TileIndex tile) { return _m[tile].m2; }

inline bool IsIndustryCompleted(TileIndex tile) { return HasBit(_m[tile].m1, 7); }
inline void SetIndustryCompleted(TileIndex tile, bool completed) { SB(_m[tile].m1, 7, 1, completed); }
/** 0 to 3. */
inline unsigned GetIndustryConstructionStage(TileIndex tile)
{
	return IsIndustryCompleted(tile) ? INDUSTRY_COMPLETED : GB(_m[tile].m1, 0, 2);
}
inline void SetIndustryConstructionStage(TileIndex tile, unsigned stage) { SB(_m[tile].m1, 0, 2, stage); }
/** Steps within the stage, 0 to 3. */
inline unsigned GetIndustryConstructionCounter(TileIndex tile) { return GB(_m[tile].m1, 2, 2); }
inline void SetIndustryConstructionCounter(TileIndex tile, unsigned counter) { SB(_m[tile].m1, 2, 2, counter); }
/** Starts building again. */
inline void ResetIndustryConstructionStage(TileIndex tile)
{
	SB(_m[tile].m1, 0, 4, 0);
	SetIndustryCompleted(tile, false);
}

/** The look that was built; `GetIndustryGfx` looks up what an add-on has put in its place. */
inline IndustryGfx GetCleanIndustryGfx(TileIndex tile) { return _m[tile].m5 | GB(_m[tile].m6, 2, 1) << 8; }
inline void SetIndustryGfx(TileIndex tile, IndustryGfx gfx)
{
	_m[tile].m5 = GB(gfx, 0, 8);
	SB(_m[tile].m6, 2, 1, GB(gfx, 8, 1));
}

inline uint8_t GetIndustryAnimationFrame(TileIndex tile) { return _m[tile].m3; }
inline void SetIndustryAnimationFrame(TileIndex tile, uint8_t frame) { _m[tile].m3 = frame; }
/** How often the animation has run through. */
inline uint8_t GetIndustryAnimationLoop(TileIndex tile) { return _m[tile].m4; }
inline void SetIndustryAnimationLoop(TileIndex tile, uint8_t count) { _m[tile].m4 = count; }

/* What add-ons keep in a tile. */
inline uint8_t GetIndustryRandomBits(TileIndex tile) { return _me[tile].m7; }
inline void SetIndustryRandomBits(TileIndex tile, uint8_t bits) { _me[tile].m7 = bits; }
inline unsigned GetIndustryTriggers(TileIndex tile) { return GB(_m[tile].m6, 3, 3); }
inline void SetIndustryTriggers(TileIndex tile, unsigned triggers) { SB(_m[tile].m6, 3, 3, triggers); }

/** A building site. */
inline void MakeIndustry(TileIndex tile, IndustryID industry, IndustryGfx gfx, uint8_t random_bits, WaterClass water)
{
	MakeTile(tile, MP_INDUSTRY, water << 5, {.m2 = industry, .m7 = random_bits});
	SetIndustryGfx(tile, gfx);
}
