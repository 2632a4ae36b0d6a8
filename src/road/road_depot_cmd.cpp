/** Building depots for road vehicles. */
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "map/bridge_map.h"
#include "road/road_cmd.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "settings/game_rules.h"
#include "station/depot.h"
#include "town/town.h"
#include "town/town_func.h"
#include "viewport/viewport_func.h"

/** The ground in front of the door must be as high as the levelled depot. */
static bool CanBuildDepotOnSlope(Slope tileh, DiagDirection exit)
{
	if (tileh == SLOPE_FLAT) return true;
	// One raised corner on the side of the exit is enough. For an exit to the north-east these are
	// the northern and the eastern corner: a slope with only the northern one raised passes, one
	// with only the southern one raised does not.
	return CanBuildOnSlopes() && !IsSteepSlope(tileh) && (InclinedSlope(exit) & tileh) != SLOPE_FLAT;
}

CommandCost CmdBuildRoadDepot(TileIndex tile, DoCommandFlag flags, const RoadDepotToBuild &depot)
{
	if (!ValParamRoadType(depot.type)) return CMD_ERROR;
	if (!CanBuildDepotOnSlope(GetTileSlope(tile), depot.exit)) return CommandCost(TXT_ERROR_FLAT_LAND_REQUIRED);

	CommandCost cost = DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
	if (cost.Failed()) return cost;
	if (IsBridgeAbove(tile)) return CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST);
	// Checked in the test run as well, so that Create is not reached when there is no room for
	// another depot.
	if (!Depot::CanAllocateItem()) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		const Town *t = ClosestTownFromTile(tile, NO_DISTANCE_LIMIT);
		// The record comes first because the tile stores its index. On a map without towns it gets
		// INVALID_TOWN.
		const Depot *record = Depot::Create(tile, t == nullptr ? INVALID_TOWN : t->index);
		MakeRoadDepot(tile, _current_company, record->index, depot.exit, depot.type);
		MarkTileDirtyByTile(tile);
	}
	cost.AddCost(_price[BPR_ROAD_DEPOT_BUILD]);
	return cost;
}
