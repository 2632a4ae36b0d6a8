/**
 * Building and removing roads along a line that was drawn from tile to tile.
 *
 * The line can end in the middle of its first and last tile, which then keep their other half.
 */
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/early_end.h"
#include "grid/map.h"
#include "map/bridge_map.h"
#include "map/tunnelbridge_map.h"
#include "road/road_cmd.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "station/station_map.h"
#include "town/town_func.h"

namespace {

/** Whether the line stays on the map and runs along its axis. */
bool IsLine(TileIndex start, const RoadLine &line)
{
	return line.axis == AXIS_X ? TileY(start) == TileY(line.end) : TileX(start) == TileX(line.end);
}

/** The line as somebody builds it who walks from its first tile to the last. */
struct RoadWalk {
	DiagDirection dir;
	bool starts_halfway; ///< only the second half of the first tile
	bool ends_halfway;   ///< only the first half of the last tile
	OneWayState one_way; ///< ways that the line turns

	RoadWalk(TileIndex start, const RoadLine &line)
	{
		const bool single_tile = start == line.end;
		const bool north = line.end < start || (single_tile && line.starts_in_far_half);
		this->dir = north ? ReverseDiagDir(AxisToDiagDir(line.axis)) : AxisToDiagDir(line.axis);
		this->starts_halfway = line.starts_in_far_half != north;
		this->ends_halfway = line.ends_in_far_half == north;

		this->one_way = north ? ONEWAY_NO_FORWARD : ONEWAY_NO_BACKWARD;
		const bool half_tile = single_tile && line.starts_in_far_half == line.ends_in_far_half;
		if ((line.axis == AXIS_Y) == half_tile) this->one_way ^= ONEWAY_NO_ACCESS;
		if (!line.one_way) this->one_way = ONEWAY_NONE;
	}

	RoadBits GetPieces(bool is_start, bool is_end) const
	{
		RoadBits pieces = AxisToRoadBits(DiagDirToAxis(this->dir));
		if (is_end && this->ends_halfway) pieces &= DiagDirToRoadBits(ReverseDiagDir(this->dir));
		if (is_start && this->starts_halfway) pieces &= DiagDirToRoadBits(this->dir);
		return pieces;
	}
};

/** Whether a line leads into a tunnel or onto a bridge. */
bool IsCarriedOn(TileIndex tile, DiagDirection dir)
{
	return IsTileType(tile, MP_TUNNELBRIDGE) && GetTunnelBridgeDirection(tile) == dir;
}

/**
 * Why a line can't go on behind a tile. Where there is road already it does, but not past a tunnel or bridge that it
 * leads into: nobody asked for another road over the hill or through the valley.
 */
CommandCost GetObstacle(const CommandCost &result, TileIndex tile, DiagDirection dir, bool is_end)
{
	if (result.Failed() && result.GetErrorMessage() != TXT_ERROR_ALREADY_BUILT) return result;
	return is_end || !IsCarriedOn(tile, dir) ? CommandCost() : CommandCost(TXT_ERROR_BRIDGE_OR_TUNNEL_LEADS_ON);
}

/** What it costs to remove pieces from a tile, or why they stay. The town hears only of what is really removed. */
CommandCost TestRemoval(TileIndex tile, DoCommandFlag flags, RoadBits pieces, RoadType rt)
{
	SetTownRatingTestMode(true);
	const CommandCost price = RemoveRoad(tile, flags & ~DCF_EXECUTE, pieces, rt, true);
	SetTownRatingTestMode(false);
	return price;
}

/** The pieces to remove from a tile between the northern and the southern end of a line. */
RoadBits GetPiecesToRemove(const RoadLine &line, bool is_north_end, bool is_south_end)
{
	RoadBits pieces = AxisToRoadBits(line.axis);
	if (is_south_end && !line.ends_in_far_half) pieces &= ROAD_NW | ROAD_NE;
	if (is_north_end && line.starts_in_far_half) pieces &= ROAD_SE | ROAD_SW;
	return pieces;
}

} // namespace

CommandCost CmdBuildLongRoad(TileIndex start, DoCommandFlag flags, const RoadLine &line)
{
	if (!IsLine(start, line) || !ValParamRoadType(line.type)) return CMD_ERROR;

	const RoadWalk walk(start, line);
	CommandCost total(EXPENSES_CONSTRUCTION);
	CommandCost refusal = CMD_ERROR;
	bool built = false;
	for (TileIndex tile = start;; tile = TileAddByDiagDir(tile, walk.dir)) {
		const RoadToBuild road = {
			.pieces = walk.GetPieces(tile == start, tile == line.end), .type = line.type, .turned_ways = walk.one_way};
		const CommandCost cost = DoCommand(tile, road, flags, CMD_BUILD_ROAD);
		if (cost.Succeeded()) {
			built = true;
			total.AddCost(cost);
		} else {
			refusal = cost;
		}
		const bool is_end =
			tile == line.end || (IsCarriedOn(tile, walk.dir) && GetOtherTunnelBridgeEnd(tile) == line.end);
		const CommandCost obstacle = GetObstacle(cost, tile, walk.dir, is_end);
		if (obstacle.Failed()) {
			if (line.whole) return obstacle;
			refusal = obstacle;
			const bool has_arrived = is_end && (IsRoadDepotTile(tile) || IsRoadStopTile(tile));
			if (!has_arrived) _early_end = {tile, obstacle};
			break;
		}
		if (is_end) break;
	}
	return built ? total : refusal;
}

CommandCost CmdRemoveLongRoad(TileIndex start, DoCommandFlag flags, const RoadLine &wish)
{
	if (!IsLine(start, wish)) return CMD_ERROR;

	RoadLine line = wish;
	TileIndex north = start;
	TileIndex south = line.end;
	if (south < north || (south == north && line.starts_in_far_half)) {
		std::swap(north, south);
		std::swap(line.starts_in_far_half, line.ends_in_far_half);
	}

	Money money = GetAvailableMoneyForCommand();
	CommandCost total(EXPENSES_CONSTRUCTION);
	CommandCost refusal = CMD_ERROR;
	for (TileIndex tile = north;; tile = TileAddByDiagDir(tile, AxisToDiagDir(line.axis))) {
		const RoadBits pieces = GetPiecesToRemove(line, tile == north, tile == south);
		const CommandCost cost = TestRemoval(tile, flags, pieces, line.type);
		if (cost.Succeeded()) {
			if (flags & DCF_EXECUTE) {
				money -= cost.GetCost();
				if (money < 0) {
					_additional_cash_required =
						DoCommand(start, wish, flags & ~DCF_EXECUTE, CMD_REMOVE_LONG_ROAD).GetCost();
					return total;
				}
				RemoveRoad(tile, flags, pieces, line.type, true);
			}
			total.AddCost(cost);
		} else if (cost.GetErrorMessage() != INVALID_STRING_ID) {
			refusal = cost;
		}
		if (tile == south) break;
	}
	return total.GetCost() == 0 ? refusal : total;
}
