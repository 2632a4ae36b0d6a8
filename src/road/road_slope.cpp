/**
 * Roads on slopes: where they need a foundation, and what may lie there at all.
 *
 * A road either lies level on a foundation, or climbs straight on.
 */
#include "base/bitmath_func.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "road/road_tile.h"
#include "settings/game_rules.h"

namespace {

/* Both by the raised corners: W 1, S 2, E 4, N 8. */

/** Pieces towards an edge without a raised corner: a road that has one is not levelled. */
constexpr uint8_t LOW_PIECES[] = {0, 12, 9, 8, 3, 0, 1, 0, 6, 4, 0, 0, 2, 0, 0};
/** Pieces that cannot climb. */
constexpr uint8_t PIECES_ACROSS[] = {0, 0, 0, 5, 0, 15, 10, 15, 0, 10, 15, 15, 5, 15, 15};

bool LiesLevel(Slope tileh, RoadBits bits) { return (LOW_PIECES[tileh] & bits) == 0; }
bool CanClimb(Slope tileh, RoadBits bits) { return (PIECES_ACROSS[tileh] & bits) == 0; }

CommandCost FoundationCost(bool needed)
{
	return needed ? CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_FOUNDATION_BUILD]) : CommandCost();
}

/** A straight road that climbs, to which `pieces` have grown. */
CommandCost CheckClimbingRoad(Slope tileh, RoadBits pieces, RoadBits existing, RoadBits other)
{
	const RoadBits road = existing | pieces;
	if (!IsStraightRoad(road) || (other != ROAD_NONE && other != road) || !CanClimb(tileh, road)) return CMD_ERROR;

	if (IsSlopeWithOneCornerRaised(tileh)) {
		if (!CanBuildOnSlopes()) return CMD_ERROR;
		return FoundationCost((existing | other) == ROAD_NONE);
	}
	const bool single_piece = CountBits(static_cast<uint8_t>(existing)) == 1;
	return FoundationCost(single_piece && GetRoadFoundation(tileh, existing) == FOUNDATION_NONE);
}

} // namespace

RoadBits GetLowRoadBits(Slope tileh)
{
	return IsSteepSlope(tileh) ? ROAD_NONE : static_cast<RoadBits>(LOW_PIECES[tileh]);
}

Foundation GetRoadFoundation(Slope tileh, RoadBits bits)
{
	if (tileh == SLOPE_FLAT || bits == ROAD_NONE) return FOUNDATION_NONE;
	if (!IsSteepSlope(tileh)) {
		if (LiesLevel(tileh, bits)) return FOUNDATION_LEVELED;
		if (!IsSlopeWithOneCornerRaised(tileh) && CanClimb(tileh, bits)) return FOUNDATION_NONE;
	}
	return InclinedFoundation(bits == ROAD_X ? AXIS_X : AXIS_Y);
}

CommandCost CheckRoadSlope(Slope tileh, RoadBits *pieces, RoadBits existing, RoadBits other)
{
	*pieces &= ~existing;
	if (*pieces == ROAD_NONE) return CMD_ERROR;
	if (tileh == SLOPE_FLAT) return CommandCost();

	const RoadBits present = existing | other;
	if (IsSteepSlope(tileh)) {
		*pieces |= MirrorRoadBits(*pieces);
		if (!IsStraightRoad(*pieces) || (present != ROAD_NONE && present != *pieces)) return CMD_ERROR;
		return FoundationCost(true);
	}
	if (CanBuildOnSlopes() && LiesLevel(tileh, present | *pieces)) {
		return FoundationCost(present == ROAD_NONE);
	}
	*pieces |= MirrorRoadBits(*pieces);
	return CheckClimbingRoad(tileh, *pieces, existing, other);
}
