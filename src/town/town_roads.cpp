/**
 * Where towns lay roads.
 */
#include "town/town_roads.h"

#include "base/random_func.h"
#include "command/command_func.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "grid/tile_map.h"
#include "map/terraform.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "station/station_map.h"
#include "town/town.h"

// Each call takes one number from the game's shared sequence, so a call more or less changes
// everything drawn after it.
DiagDirection RandomDiagDir() { return static_cast<DiagDirection>(Random() & 3); }

RoadBits GetTownRoadBits(TileIndex tile)
{
	// INVALID_TILE goes first, as the other tests need a real tile. That lets callers pass a
	// neighbour beyond the map. A depot counts as no road, since nothing leads through it.
	if (tile == INVALID_TILE || IsRoadDepotTile(tile)) return ROAD_NONE;
	if (IsTileType(tile, MP_STATION) && !IsDriveThroughStopTile(tile)) return ROAD_NONE;
	return GetAnyRoadBits(tile, ROADTYPE_ROAD, true);
}

/* Land. */

static bool TerraformTownTile(TileIndex tile, Slope corners, bool raise)
{
	constexpr DoCommandFlag KEEP_THINGS = DCF_NO_STRUCTURES | DCF_NO_WATER;
	const CornersToMove p{corners, raise};
	const CommandCost cost = DoCommand(tile, p, KEEP_THINGS, CMD_TERRAFORM_LAND);
	// The first call lacks DCF_EXECUTE, so it only tells the cost. With a base price of 100 the
	// limit is 816, and a cost of exactly 816 is already too much.
	if (cost.Failed() || cost.GetCost() >= (_price[BPR_TERRAFORM] + 2) * 8) return false;
	DoCommand(tile, p, DCF_EXECUTE | KEEP_THINGS, CMD_TERRAFORM_LAND);
	return true;
}

void LevelTownLand(TileIndex tile)
{
	if (tile == INVALID_TILE || IsTileType(tile, MP_HOUSE)) return;
	const Slope tileh = GetTileSlope(tile);
	if (tileh == SLOPE_FLAT) return;
	// Filling up comes first: with one corner raised, the other three are raised to meet it. Only
	// if that fails or is too dear is the one corner lowered. Both can fail, so the tile may still
	// slope afterwards.
	if (!TerraformTownTile(tile, ~tileh & SLOPE_ELEVATED, true)) {
		TerraformTownTile(tile, tileh & SLOPE_ELEVATED, false);
	}
}

/* Roads that go their own way. */

/** Whether a road runs along, close beside the way; the better layout leaves more room. */
static bool IsRoadBeside(const Town *t, TileIndex tile, DiagDirection dir)
{
	const int distance = t->road_layout == TL_ORIGINAL ? 1 : 2;
	const DiagDirection back = ReverseDiagDir(dir);
	for (int d = 1; d <= distance; d++) {
		for (const DiagDirection side :
			{static_cast<DiagDirection>((dir + 1) & 3), static_cast<DiagDirection>((dir + 3) & 3)}) {
			const int x = d * _tileoffs_by_diagdir[side].x;
			const int y = d * _tileoffs_by_diagdir[side].y;
			const TileIndex beside = TileAddWrap(tile, x, y);
			// A road alongside joins the tile beside with the one behind that. A piece at either
			// end is enough, so a road that stops halfway counts too.
			if ((GetTownRoadBits(beside) & DiagDirToRoadBits(back)) != ROAD_NONE) return true;
			const TileIndex behind =
				TileAddWrap(tile, x + _tileoffs_by_diagdir[back].x, y + _tileoffs_by_diagdir[back].y);
			if ((GetTownRoadBits(behind) & DiagDirToRoadBits(dir)) != ROAD_NONE) return true;
		}
	}
	return false;
}

// Only asks: neither command has DCF_EXECUTE. Land that takes no road across the way still passes
// if it could be cleared.
static bool CanRoadBeBuilt(const Town *t, TileIndex tile, DiagDirection dir)
{
	const RoadBits across = AxisToRoadBits(OtherAxis(DiagDirToAxis(dir)));
	const RoadToBuild road{.pieces = across, .town = t->index};
	return DoCommand(tile, road, DCF_NO_STRUCTURES, CMD_BUILD_ROAD).Succeeded() ||
		   DoCommand(tile, {}, DCF_NO_STRUCTURES, CMD_LANDSCAPE_CLEAR).Succeeded();
}

/** On land that climbs across the way, towns seldom build, and sometimes reshape it for another time. */
static bool IsWorthBuildingAcross(TileIndex tile, Slope tileh)
{
	if (!Chance16(1, 8)) return false;
	if (!_generating_world && Chance16(1, 10)) {
		// Both choices lower corners: mostly those that are low already (raised corners 3 give 3 ^
		// 15 = 12), seldom the raised ones.
		const Slope corners = Chance16(1, 16) ? tileh : tileh ^ SLOPE_ELEVATED;
		const CommandCost reshaped = DoCommand(
			tile, CornersToMove{corners, false}, DCF_EXECUTE | DCF_NO_STRUCTURES | DCF_NO_WATER, CMD_TERRAFORM_LAND);
		if (reshaped.Succeeded()) return false;
	}
	return Chance16(1, 3);
}

bool IsRoadAllowedHere(Town *t, TileIndex tile, DiagDirection dir)
{
	if (tile == INVALID_TILE || DistanceFromEdge(tile) == 0) return false;
	if (GetTownRoadBits(tile) == ROAD_NONE && !CanRoadBeBuilt(t, tile, dir)) return false;

	const Slope tileh = CanBuildOnSlopes() ? GetFoundationSlope(tile) : GetTileSlope(tile);
	const bool road_beside = IsRoadBeside(t, tile, dir);
	const bool suits =
		tileh == SLOPE_FLAT || tileh == InclinedSlope(dir) || tileh == InclinedSlope(ReverseDiagDir(dir));
	// The order matters: IsWorthBuildingAcross draws random numbers and may reshape the land even
	// where a road beside forbids building. Testing road_beside first would shift later draws.
	return (suits || IsWorthBuildingAcross(tile, tileh)) && !road_beside;
}

/* Streets in a grid. */

/** A crossing on each slope: the pieces that lead to a raised corner. */
static constexpr uint8_t _crossings_on_slopes[] = {
	ROAD_ALL,
	ROAD_NW | ROAD_SW,
	ROAD_SW | ROAD_SE,
	ROAD_NW | ROAD_SW | ROAD_SE,
	ROAD_SE | ROAD_NE,
	ROAD_ALL,
	ROAD_SW | ROAD_SE | ROAD_NE,
	ROAD_ALL,
	ROAD_NW | ROAD_NE,
	ROAD_NW | ROAD_SW | ROAD_NE,
	ROAD_ALL,
	ROAD_ALL,
	ROAD_NW | ROAD_SE | ROAD_NE,
	ROAD_ALL,
	ROAD_ALL,
	ROAD_ALL,
};

RoadBits GetTownRoadGridElement(const Town *t, TileIndex tile, DiagDirection dir)
{
	const int side = GetTownGridSide(t->road_layout);
	const int dx = static_cast<int>(TileX(t->centre_tile)) - static_cast<int>(TileX(tile));
	const int dy = static_cast<int>(TileY(t->centre_tile)) - static_cast<int>(TileY(tile));
	// A street lies where the distance from the centre is a multiple of side, in both directions,
	// as -6 % 3 is 0 too. With side 3, dx = 6 and dy = -4 give ROAD_Y alone; tiles inside a block
	// give ROAD_NONE.
	const RoadBits pieces = (dx % side == 0 ? ROAD_Y : ROAD_NONE) | (dy % side == 0 ? ROAD_X : ROAD_NONE);
	if (pieces != ROAD_ALL) return pieces;

	const Slope tileh = GetTileSlope(tile);
	const RoadBits way_back = DiagDirToRoadBits(ReverseDiagDir(dir));
	const RoadBits crossing =
		IsSteepSlope(tileh) ? ROAD_NONE : static_cast<RoadBits>(_crossings_on_slopes[tileh & SLOPE_ELEVATED]);
	// A crossing without a piece towards the road that leads here would be cut off from it, so a
	// straight road takes its place. Steep slopes end up so too, since their crossing is
	// ROAD_NONE.
	return (crossing & way_back) != ROAD_NONE ? crossing : DiagDirToRoadBits(dir) | way_back;
}
