/**
 * Arithmetic of slopes and foundations.
 */
#pragma once

#include "base/log.h"
#include "grid/direction_type.h"
#include "grid/slope_type.h"

constexpr bool IsSteepSlope(Slope s) { return (s & SLOPE_STEEP) != 0; }
constexpr bool IsHalftileSlope(Slope s) { return (s & SLOPE_HALFTILE) != 0; }
constexpr Slope RemoveHalftileSlope(Slope s) { return s & ~SLOPE_HALFTILE_MASK; }
constexpr Corner GetHalftileSlopeCorner(Slope s) { return static_cast<Corner>(s >> 6); }
constexpr Corner OppositeCorner(Corner corner) { return static_cast<Corner>(corner ^ 2); }

/** The slope with only this corner raised. */
constexpr Slope SlopeWithOneCornerRaised(Corner corner) { return static_cast<Slope>(1 << corner); }
/** The slope with every corner raised but the one opposite to this. */
constexpr Slope SlopeWithThreeCornersRaised(Corner corner)
{
	return SLOPE_ELEVATED ^ SlopeWithOneCornerRaised(OppositeCorner(corner));
}
constexpr Slope HalftileSlope(Slope s, Corner corner) { return s | SLOPE_HALFTILE | static_cast<Slope>(corner << 6); }
constexpr bool IsSlopeWithOneCornerRaised(Slope s)
{
	return s == SLOPE_W || s == SLOPE_S || s == SLOPE_E || s == SLOPE_N;
}
constexpr bool IsSlopeWithThreeCornersRaised(Slope s)
{
	return s == SLOPE_NWS || s == SLOPE_WSE || s == SLOPE_SEN || s == SLOPE_ENW;
}
constexpr bool IsInclinedSlope(Slope s) { return s == SLOPE_NW || s == SLOPE_SW || s == SLOPE_SE || s == SLOPE_NE; }
/** The slope raised where this one is low and low where it is raised. */
constexpr Slope ComplementSlope(Slope s) { return s ^ SLOPE_ELEVATED; }

/** The edge that an inclined slope climbs towards; INVALID_DIAGDIR for any other slope. */
constexpr DiagDirection GetInclinedSlopeDirection(Slope s)
{
	switch (s) {
		case SLOPE_NE: return DIAGDIR_NE;
		case SLOPE_SE: return DIAGDIR_SE;
		case SLOPE_SW: return DIAGDIR_SW;
		case SLOPE_NW: return DIAGDIR_NW;
		default: return INVALID_DIAGDIR;
	}
}

/** The slope that climbs towards an edge. */
constexpr Slope InclinedSlope(DiagDirection towards)
{
	constexpr Slope SLOPES[] = {SLOPE_NE, SLOPE_SE, SLOPE_SW, SLOPE_NW};
	return SLOPES[towards];
}

/** The highest corner of a slope that has a single one. */
inline Corner GetHighestSlopeCorner(Slope s)
{
	switch (RemoveHalftileSlope(s)) {
		case SLOPE_W:
		case SLOPE_STEEP_W: return CORNER_W;
		case SLOPE_S:
		case SLOPE_STEEP_S: return CORNER_S;
		case SLOPE_E:
		case SLOPE_STEEP_E: return CORNER_E;
		case SLOPE_N:
		case SLOPE_STEEP_N: return CORNER_N;
		default: NOT_REACHED();
	}
}

constexpr Foundation InclinedFoundation(Axis axis) { return static_cast<Foundation>(FOUNDATION_INCLINED_X + axis); }
constexpr Foundation HalftileFoundation(Corner corner)
{
	return static_cast<Foundation>(FOUNDATION_HALFTILE_W + corner);
}
constexpr Foundation RailFoundation(Corner corner) { return static_cast<Foundation>(FOUNDATION_RAIL_W + corner); }
constexpr bool IsInclinedFoundation(Foundation f) { return f == FOUNDATION_INCLINED_X || f == FOUNDATION_INCLINED_Y; }
constexpr bool IsNonContinuousFoundation(Foundation f)
{
	return f >= FOUNDATION_HALFTILE_W && f <= FOUNDATION_HALFTILE_N;
}
constexpr bool IsRailFoundation(Foundation f) { return f >= FOUNDATION_RAIL_W && f <= FOUNDATION_RAIL_N; }

/** Offset of a slope's drawing in a run of 19 ground pictures. */
extern const uint8_t _tileh_to_sprite[32];

/** Height above the tile's base at a place (0 to 15 each) on a slope. */
unsigned GetPartialZ(int x, int y, Slope corners);
/** Height of a corner above the tile's base: 0, 8 or 16. */
unsigned GetSlopeZInCorner(Slope tileh, Corner corner);
/** Adds the heights of an edge's two corners to z1 and z2. */
void GetSlopeZOnEdge(Slope tileh, DiagDirection edge, int *z1, int *z2);
/** Turns a slope into the one on top of a foundation; returns by how much the tile's base rises. */
unsigned ApplyFoundationToSlope(Foundation f, Slope *s);
