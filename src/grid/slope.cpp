/**
 * Heights on slopes, and what foundations make of slopes.
 */
#include "grid/slope_func.h"
#include "grid/tile_type.h"

/* The steep slopes, whose drawings come last, are 23, 27, 29 and 30. */
const uint8_t _tileh_to_sprite[32] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 0, //
	0, 0, 0, 0, 0, 0, 0, 16, 0, 0, 0, 17, 0, 15, 18, 0};

/** Whether a place lies on the half of a tile that belongs to a corner. */
static bool IsOnHalftile(int x, int y, Corner corner)
{
	switch (corner) {
		case CORNER_W: return x - y >= 0;
		case CORNER_S: return x + y - 15 >= 0;
		case CORNER_E: return y - x >= 0;
		case CORNER_N: return 15 - y - x >= 0;
		default: NOT_REACHED();
	}
}

unsigned GetPartialZ(int x, int y, Slope corners)
{
	// A levelled half is flat at 8, or at 16 on a steep slope; places on the other half go on to
	// the slope without its halftile bits.
	if (IsHalftileSlope(corners) && IsOnHalftile(x, y, GetHalftileSlopeCorner(corners))) {
		return IsSteepSlope(corners) ? 2 * TILE_HEIGHT : TILE_HEIGHT;
	}

	/* The halving rounds towards minus infinity. */
	const int to_south = x + y - 15;
	const int to_north = 15 - x - y;
	switch (RemoveHalftileSlope(corners)) {
		case SLOPE_W: return x - y >= 0 ? (x - y) >> 1 : 0;
		case SLOPE_S: return to_south >= 0 ? to_south >> 1 : 0;
		case SLOPE_SW: return (x >> 1) + 1;
		case SLOPE_E: return y - x >= 0 ? (y - x) >> 1 : 0;
		case SLOPE_EW:
		case SLOPE_NS:
		case SLOPE_ELEVATED: return TILE_HEIGHT / 2;
		case SLOPE_SE: return (y >> 1) + 1;
		// At x = y = 0, -15 >> 1 is -8 and the height is 0; rounding towards zero would leave 1.
		case SLOPE_WSE: return to_south >= 0 ? TILE_HEIGHT : (to_south >> 1) + TILE_HEIGHT;
		case SLOPE_N: return to_north >= 0 ? to_north >> 1 : 0;
		case SLOPE_NW: return (15 - y) >> 1;
		case SLOPE_NWS: return x >= y ? TILE_HEIGHT : ((x - y) >> 1) + TILE_HEIGHT;
		case SLOPE_NE: return (15 - x) >> 1;
		case SLOPE_ENW: return to_north >= 0 ? TILE_HEIGHT : (to_north >> 1) + TILE_HEIGHT;
		case SLOPE_SEN: return y >= x ? TILE_HEIGHT : ((y - x) >> 1) + TILE_HEIGHT;
		// Steep slopes climb two levels from corner to corner: here from 1 at (0, 0) to 16 at (15,
		// 15).
		case SLOPE_STEEP_S: return ((x + y) >> 1) + 1;
		case SLOPE_STEEP_W: return ((15 - y + x) >> 1) + 1;
		case SLOPE_STEEP_N: return ((30 - x - y) >> 1) + 1;
		case SLOPE_STEEP_E: return ((15 - x + y) >> 1) + 1;
		default: return 0;
	}
}

unsigned GetSlopeZInCorner(Slope tileh, Corner corner)
{
	const Slope steep = SLOPE_STEEP | SlopeWithThreeCornersRaised(corner);
	// The comparison is exact, so halftile bits must be removed first, as GetSlopeZOnEdge does. A
	// steep slope with S highest gives 16 for S, 8 for W and E, and 0 for N.
	return ((tileh & SlopeWithOneCornerRaised(corner)) != 0 ? TILE_HEIGHT : 0) + (tileh == steep ? TILE_HEIGHT : 0);
}

void GetSlopeZOnEdge(Slope tileh, DiagDirection edge, int *z1, int *z2)
{
	// The order matters to callers that compare two neighbours: E on the NE edge meets S on the
	// neighbour's SW edge, and N meets W.
	static constexpr struct {
		Corner first;
		Corner second;
	} CORNERS[DIAGDIR_END] = {
		{CORNER_E, CORNER_N}, // NE
		{CORNER_S, CORNER_E}, // SE
		{CORNER_S, CORNER_W}, // SW
		{CORNER_W, CORNER_N}, // NW
	};
	const Corner first = CORNERS[edge].first;
	const Corner second = CORNERS[edge].second;

	/* A levelled half lifts the corner beside its own up to it. */
	if (IsHalftileSlope(tileh)) {
		// For slope W with its W half levelled, the NW edge reads 8 at both ends, although N
		// itself is at 0.
		const Corner levelled = GetHalftileSlopeCorner(tileh);
		if (levelled == first) *z2 += TILE_HEIGHT;
		if (levelled == second) *z1 += TILE_HEIGHT;
	}
	const Slope plain = RemoveHalftileSlope(tileh);
	*z1 += GetSlopeZInCorner(plain, first);
	*z2 += GetSlopeZInCorner(plain, second);
}

unsigned ApplyFoundationToSlope(Foundation f, Slope *s)
{
	if (f == FOUNDATION_NONE) return 0;

	if (f == FOUNDATION_LEVELED) {
		// Must be read before *s becomes flat, or a steep slope would rise by 8 and not 16.
		const unsigned rise = IsSteepSlope(*s) ? 2 * TILE_HEIGHT : TILE_HEIGHT;
		*s = SLOPE_FLAT;
		return rise;
	}
	if (IsNonContinuousFoundation(f)) {
		*s = HalftileSlope(*s, static_cast<Corner>(f - FOUNDATION_HALFTILE_W));
		return 0;
	}
	if (IsRailFoundation(f)) {
		*s = SlopeWithThreeCornersRaised(static_cast<Corner>(f - FOUNDATION_RAIL_W));
		return 0;
	}

	// Both values come from the slope as it was, before the switch replaces it. It needs a single
	// highest corner, or GetHighestSlopeCorner ends in NOT_REACHED. Steep W on
	// FOUNDATION_INCLINED_X becomes SW on a base 8 higher, so W stays at 16.
	const unsigned rise = IsSteepSlope(*s) ? TILE_HEIGHT : 0;
	const Corner highest = GetHighestSlopeCorner(*s);
	switch (f) {
		case FOUNDATION_INCLINED_X: *s = highest == CORNER_W || highest == CORNER_S ? SLOPE_SW : SLOPE_NE; break;
		case FOUNDATION_INCLINED_Y: *s = highest == CORNER_S || highest == CORNER_E ? SLOPE_SE : SLOPE_NW; break;
		case FOUNDATION_STEEP_LOWER: *s = SlopeWithOneCornerRaised(highest); break;
		case FOUNDATION_STEEP_BOTH: *s = HalftileSlope(SlopeWithOneCornerRaised(highest), highest); break;
		default: NOT_REACHED();
	}
	return rise;
}
