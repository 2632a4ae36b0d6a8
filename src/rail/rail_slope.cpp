/**
 * Which tracks lie on which slope, and on what foundation.
 *
 * A track needs its own corners level, or to climb straight up. Where the land doesn't give that, a foundation does:
 * under the whole tile, or only under the half with the track.
 */
#include "catalogue/texts/error.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "grid/track_func.h"
#include "map/water.h"
#include "rail/rail_func.h"
#include "rail/rail_tile.h"
#include "settings/game_rules.h"

/* By slopes that are not steep. */
static constexpr uint8_t _valid_tracks_without_foundation[15] = {63, 32, 4, 1, 16, 0, 2, 8, 8, 2, 0, 16, 1, 4, 32};
static constexpr uint8_t _valid_tracks_on_leveled_foundation[15] = {
	0, 16, 8, 26, 32, 63, 41, 63, 4, 21, 63, 63, 38, 63, 63};

static bool AreAllIn(TrackBits bits, uint8_t valid) { return (bits & ~valid) == 0; }

Corner GetCornerOfTrack(TrackBits bits)
{
	for (Corner corner = CORNER_W; corner < CORNER_END; ++corner) {
		if (_corner_to_trackbits[corner] == bits) return corner;
	}
	return CORNER_INVALID;
}

static Foundation GetRailFoundationOnSteepSlope(Slope tileh, TrackBits bits)
{
	if (bits == TRACK_BIT_X) return FOUNDATION_INCLINED_X;
	if (bits == TRACK_BIT_Y) return FOUNDATION_INCLINED_Y;

	const Corner highest = GetHighestSlopeCorner(tileh);
	const TrackBits higher = _corner_to_trackbits[highest];
	if (bits == higher) return HalftileFoundation(highest);
	if (TracksOverlap(bits | higher)) return FOUNDATION_INVALID;
	return (bits & higher) != 0 ? FOUNDATION_STEEP_BOTH : FOUNDATION_STEEP_LOWER;
}

/** For a single track around a corner that the slope doesn't carry as it is. */
static Foundation GetFoundationForCorner(Slope tileh, Corner corner)
{
	if (IsSlopeWithThreeCornersRaised(tileh)) return FOUNDATION_LEVELED;
	const bool alone_up = (tileh & SlopeWithThreeCornersRaised(corner)) == SlopeWithOneCornerRaised(corner);
	return alone_up ? HalftileFoundation(corner) : RailFoundation(corner);
}

Foundation GetRailFoundation(Slope tileh, TrackBits bits)
{
	if (bits == TRACK_BIT_NONE) return FOUNDATION_NONE;
	if (IsSteepSlope(tileh)) return GetRailFoundationOnSteepSlope(tileh, bits);
	if (AreAllIn(bits, _valid_tracks_without_foundation[tileh])) return FOUNDATION_NONE;

	const bool level = AreAllIn(bits, _valid_tracks_on_leveled_foundation[tileh]);
	const Foundation leveled = level ? FOUNDATION_LEVELED : FOUNDATION_INVALID;
	const Corner corner = GetCornerOfTrack(bits);
	if (corner != CORNER_INVALID) return level ? GetFoundationForCorner(tileh, corner) : FOUNDATION_INVALID;
	if (!IsSlopeWithOneCornerRaised(tileh)) return leveled;

	/* The raised half is levelled for one of two parallel tracks, and the other one lies on the ground. */
	const Corner raised = GetHighestSlopeCorner(tileh);
	switch (bits) {
		case TRACK_BIT_X: return FOUNDATION_INCLINED_X;
		case TRACK_BIT_Y: return FOUNDATION_INCLINED_Y;
		case TRACK_BIT_HORZ:
		case TRACK_BIT_VERT: return (bits & _corner_to_trackbits[raised]) != 0 ? HalftileFoundation(raised) : leveled;
		default: return leveled;
	}
}

CommandCost CheckRailSlope(Slope tileh, TrackBits rail_bits, TrackBits existing, TileIndex tile)
{
	const TrackBits all = rail_bits | existing;
	if (GetFloodingBehaviour(tile) != FLOOD_NONE && !IsSteepSlope(tileh) &&
		!AreAllIn(all, _valid_tracks_on_leveled_foundation[tileh])) {
		return CommandCost(TXT_ERROR_CANT_BUILD_ON_WATER);
	}

	const Foundation foundation = GetRailFoundation(tileh, all);
	if (foundation == FOUNDATION_INVALID || (foundation != FOUNDATION_NONE && !CanBuildOnSlopes())) {
		return CommandCost(TXT_ERROR_LAND_SLOPED_WRONG);
	}
	const bool new_foundation = foundation != GetRailFoundation(tileh, existing);
	return CommandCost(EXPENSES_CONSTRUCTION, new_foundation ? _price[BPR_FOUNDATION_BUILD] : Money(0));
}
