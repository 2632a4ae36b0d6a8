/**
 * Slopes of tiles and what foundations make of them.
 *
 * Invariant: neighbouring corners of a tile differ by at most one level, so its highest corner is at most two above its
 * lowest, and at most one corner is two above.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"

enum Corner : uint8_t {
	CORNER_W,
	CORNER_S,
	CORNER_E,
	CORNER_N,
	CORNER_END,
	CORNER_INVALID = 255,
};
DECLARE_ENUM_INCREMENT(Corner)

/** Which corners are raised; a steep slope has its highest corner two levels up. */
enum Slope : uint8_t {
	SLOPE_FLAT = 0x00,
	SLOPE_W = 0x01,
	SLOPE_S = 0x02,
	SLOPE_E = 0x04,
	SLOPE_N = 0x08,
	SLOPE_STEEP = 0x10,
	SLOPE_NW = SLOPE_N | SLOPE_W,
	SLOPE_SW = SLOPE_S | SLOPE_W,
	SLOPE_SE = SLOPE_S | SLOPE_E,
	SLOPE_NE = SLOPE_N | SLOPE_E,
	SLOPE_EW = SLOPE_E | SLOPE_W,
	SLOPE_NS = SLOPE_N | SLOPE_S,
	SLOPE_ELEVATED = SLOPE_N | SLOPE_E | SLOPE_S | SLOPE_W,
	SLOPE_NWS = SLOPE_N | SLOPE_W | SLOPE_S,
	SLOPE_WSE = SLOPE_W | SLOPE_S | SLOPE_E,
	SLOPE_SEN = SLOPE_S | SLOPE_E | SLOPE_N,
	SLOPE_ENW = SLOPE_E | SLOPE_N | SLOPE_W,
	SLOPE_STEEP_W = SLOPE_STEEP | SLOPE_NWS,
	SLOPE_STEEP_S = SLOPE_STEEP | SLOPE_WSE,
	SLOPE_STEEP_E = SLOPE_STEEP | SLOPE_SEN,
	SLOPE_STEEP_N = SLOPE_STEEP | SLOPE_ENW,

	SLOPE_HALFTILE = 0x20, ///< one half of the tile is levelled; its corner lies in the two highest bits
	SLOPE_HALFTILE_MASK = 0xE0,
	SLOPE_HALFTILE_W = SLOPE_HALFTILE | CORNER_W << 6,
	SLOPE_HALFTILE_S = SLOPE_HALFTILE | CORNER_S << 6,
	SLOPE_HALFTILE_E = SLOPE_HALFTILE | CORNER_E << 6,
	SLOPE_HALFTILE_N = SLOPE_HALFTILE | CORNER_N << 6,
};
DECLARE_ENUM_AS_BIT_SET(Slope)

/** The walls and ground that level a tile for what stands on it. */
enum Foundation : uint8_t {
	FOUNDATION_NONE,
	FOUNDATION_LEVELED,     ///< flat at the height of the highest corner
	FOUNDATION_INCLINED_X,  ///< a ramp along x
	FOUNDATION_INCLINED_Y,  ///< a ramp along y
	FOUNDATION_STEEP_LOWER, ///< a steep tile raised to a slope with one corner up
	FOUNDATION_STEEP_BOTH,  ///< the same, and the highest corner's half levelled on top
	FOUNDATION_HALFTILE_W,
	FOUNDATION_HALFTILE_S,
	FOUNDATION_HALFTILE_E,
	FOUNDATION_HALFTILE_N,
	FOUNDATION_RAIL_W, ///< all corners up but the one opposite
	FOUNDATION_RAIL_S,
	FOUNDATION_RAIL_E,
	FOUNDATION_RAIL_N,
	FOUNDATION_INVALID = 255,
};
