/**
 * Digging canals, rivers and the sea, and building locks and ship depots.
 */
#include "base/random_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "grid/tilearea_type.h"
#include "map/bridge_map.h"
#include "map/water.h"
#include "pathfinder/pathfinder.h"
#include "settings/game_mode.h"
#include "station/depot.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

/** Whether a tile already is what shall be dug, or may not become it. */
static bool KeepsItsWater(TileIndex tile, WaterToDig what)
{
	// For the sea any water will do. Canals and rivers replace water that belongs to OWNER_WATER,
	// but leave a company's canal alone.
	return IsTileType(tile, MP_WATER) && (what == DIG_SEA || !IsTileOwner(tile, OWNER_WATER));
}

static void Dig(TileIndex tile, WaterToDig what)
{
	// Sea above height 0 fails this test and falls through to the last branch, which makes a
	// canal.
	if (what == DIG_SEA && TileHeight(tile) == 0) {
		MakeSea(tile);
	} else if (what == DIG_RIVER) {
		MakeRiver(tile, static_cast<uint8_t>(Random()));
	} else {
		MakeCanal(tile, _current_company, static_cast<uint8_t>(Random()));
	}
	NotifyWaterwayChange(tile);
	MarkTileDirtyByTile(tile);
	MarkCanalsAndRiversAroundDirty(tile);
}

CommandCost CmdBuildCanal(TileIndex tile, DoCommandFlag flags, const WaterwayToDig &wish)
{
	// The names bind by position, so they must follow the order of the fields in WaterwayToDig.
	const auto [start, what] = wish;
	const TileArea area(tile, start);
	// Outside the editor the rectangle must be one tile wide or high: 1 by 8 passes, 2 by 8 does
	// not.
	if (_game_mode != GM_EDITOR && (what != DIG_CANAL || (area.w != 1 && area.h != 1))) return CMD_ERROR;

	CommandCost cost(EXPENSES_CONSTRUCTION);
	for (TileIndex t : area) {
		const Slope tileh = GetTileSlope(t);
		// Only rivers may run over a slope, and only one that rises evenly to one side.
		const bool rapids = what == DIG_RIVER && IsInclinedSlope(tileh);
		if (tileh != SLOPE_FLAT && !rapids) return CommandCost(TXT_ERROR_FLAT_LAND_REQUIRED);
		// Skipped tiles add nothing to the cost, which the last line relies on.
		if (KeepsItsWater(t, what)) continue;

		const CommandCost clearing = DoCommand(t, {}, flags, CMD_LANDSCAPE_CLEAR);
		if (clearing.Failed()) return clearing;
		if (flags & DCF_EXECUTE) Dig(t, what);
		cost.AddCost(clearing);
		cost.AddCost(_price[BPR_WATER_CLEAR]);
	}
	// No cost means that every tile was skipped, so there was nothing to dig.
	return cost.GetCost() == 0 ? CommandCost(TXT_ERROR_ALREADY_BUILT) : cost;
}

/** What an end of a lock remembers of the tile that it takes the place of. */
static WaterClass GetWaterForLock(TileIndex tile)
{
	// The neighbour may lie outside the map, so its validity is tested before its type is read.
	// Anything but water counts as canal.
	return IsValidTile(tile) && IsWaterTile(tile) ? GetWaterClass(tile) : WATER_CLASS_CANAL;
}

CommandCost CmdBuildLock(TileIndex tile, DoCommandFlag flags, const NoFields &)
{
	constexpr int PRICE_EIGHTHS = 22;

	// The direction points uphill, so the upper end lies that way and the lower end opposite.
	const DiagDirection dir = GetInclinedSlopeDirection(GetTileSlope(tile));
	if (dir == INVALID_DIAGDIR) return CommandCost(TXT_ERROR_LOCK_NEEDS_SLOPE);
	if (IsWaterTile(tile)) return CommandCost(TXT_ERROR_LOCK_IN_RAPIDS);

	const TileIndex lower = TileAddByDiagDir(tile, ReverseDiagDir(dir));
	const TileIndex upper = TileAddByDiagDir(tile, dir);
	// Must be read before the clearing below, which may wipe the water from the tiles when
	// executing.
	const WaterClass lower_water = GetWaterForLock(lower);
	const WaterClass upper_water = GetWaterForLock(upper);

	for (TileIndex part : {tile, lower, upper}) {
		// The ends were only computed so far and may lie off the map, so this comes before any
		// command on them.
		if (!IsValidTile(part)) return CMD_ERROR;
		const CommandCost clearing = DoCommand(part, {}, flags, CMD_LANDSCAPE_CLEAR);
		if (clearing.Failed()) return clearing;
		const CommandCost free = EnsureNoVehicleOnGround(part); // a ship may have run aground
		if (free.Failed()) return free;
		// Only the middle lies on the slope; both ends must be flat.
		if (part != tile && GetTileSlope(part) != SLOPE_FLAT) return CommandCost(TXT_ERROR_LOCK_NEEDS_SLOPE);
	}
	for (TileIndex part : {tile, lower, upper}) {
		if (IsBridgeAbove(part)) return CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST);
	}

	if (flags & DCF_EXECUTE) {
		// The middle was no water before, as that was refused above, so it has no class to keep
		// and counts as canal.
		MakeLockTile(tile, _current_company, LOCK_PART_MIDDLE, dir, WATER_CLASS_CANAL);
		MakeLockTile(lower, _current_company, LOCK_PART_LOWER, dir, lower_water);
		MakeLockTile(upper, _current_company, LOCK_PART_UPPER, dir, upper_water);
		for (TileIndex part : {tile, lower, upper}) {
			NotifyWaterwayChange(part);
			MarkTileDirtyByTile(part);
		}
		MarkCanalsAndRiversAroundDirty(lower);
		MarkCanalsAndRiversAroundDirty(upper);
	}
	// The multiplication comes before the shift, so the factor is 22 / 8 = 2.75: a base price of
	// 800 gives 2200.
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_WATER_CLEAR] * PRICE_EIGHTHS >> 3);
}

CommandCost CmdBuildShipDepot(TileIndex tile, DoCommandFlag flags, const ShipDepotToBuild &wish)
{
	const Axis axis = wish.axis;
	// The second half lies one step along the axis; it may fall off the map, so it is checked
	// first below.
	const TileIndex south = TileAddByDiagDir(tile, AxisToDiagDir(axis));
	if (!IsValidTile(south) || !IsWaterTile(tile) || !IsWaterTile(south)) {
		return CommandCost(TXT_ERROR_MUST_BE_ON_WATER);
	}
	if (IsBridgeAbove(tile) || IsBridgeAbove(south)) return CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST);
	if (GetTileSlope(tile) != SLOPE_FLAT || GetTileSlope(south) != SLOPE_FLAT) {
		return CommandCost(TXT_ERROR_SITE_UNSUITABLE);
	}

	// Kept before the clearing wipes it. The halves may differ, for instance when one lies in the
	// sea and the other in a canal.
	const WaterClass water = GetWaterClass(tile);
	const WaterClass water_south = GetWaterClass(south);
	for (TileIndex part : {tile, south}) {
		const CommandCost clearing = DoCommand(part, {}, flags, CMD_LANDSCAPE_CLEAR);
		if (clearing.Failed()) return clearing;
	}
	// Also tested when only the price is asked, so a full pool is reported before anything is
	// built.
	if (!Depot::CanAllocateItem()) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		// Null when the map has no town; the depot then gets INVALID_TOWN.
		const Town *town = ClosestTownFromTile(tile, NO_DISTANCE_LIMIT);
		const Depot *depot = Depot::Create(tile, town == nullptr ? INVALID_TOWN : town->index);
		// Both halves carry the index of the same depot, but each its own water class.
		MakeShipDepot(tile, _current_company, depot->index, DEPOT_PART_NORTH, axis, water);
		MakeShipDepot(south, _current_company, depot->index, DEPOT_PART_SOUTH, axis, water_south);
		for (TileIndex part : {tile, south}) {
			NotifyWaterwayChange(part);
			MarkTileDirtyByTile(part);
		}
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_SHIP_DEPOT_BUILD]);
}
