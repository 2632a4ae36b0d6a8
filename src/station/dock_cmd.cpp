/**
 * Docks: a tile on the slope of a coast, and the water tile before it, which ships must be able to reach.
 */
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "map/bridge_map.h"
#include "map/land.h"
#include "map/water.h"
#include "station/port_cmd.h"
#include "station/station.h"
#include "station/station_map.h"
#include "town/town_func.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

namespace {

/** The way from the coast into the water; INVALID_DIAGDIR where no dock can stand. */
DiagDirection GetWayToWater(TileIndex tile)
{
	// Only a slope with one whole edge raised has a direction; flat land, single corners and other
	// shapes give INVALID_DIAGDIR. The water lies opposite the raised edge.
	const DiagDirection up = GetInclinedSlopeDirection(GetTileSlope(tile));
	return up == INVALID_DIAGDIR || IsWaterTile(tile) ? INVALID_DIAGDIR : ReverseDiagDir(up);
}

bool IsLevelWater(TileIndex tile)
{
	// Accepts INVALID_TILE, so callers can pass on the result of TileAddWrap at the map's edge
	// unchecked.
	return tile != INVALID_TILE && IsTileType(tile, MP_WATER) && GetTileSlope(tile) == SLOPE_FLAT;
}

CommandCost ClearForDock(TileIndex tile, DoCommandFlag flags)
{
	// Asked before clearing, which would not remove a bridge overhead.
	if (IsBridgeAbove(tile)) return CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST);
	const CommandCost clearing = DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
	return clearing.Failed() ? clearing : EnsureNoVehicleOnGround(tile); // a ship may have run aground
}

CommandCost CheckStationForDock(const Station *st, const TileArea &area)
{
	if (st == nullptr) return CommandCost();
	// Tested on a copy; the real rectangle grows only when the dock is built.
	StationRect rect = st->rect;
	const CommandCost fits = rect.BeforeAddRect(area.tile, area.w, area.h, StationRect::ADD_TEST);
	if (fits.Failed()) return fits;
	// A station has room for one dock_tile, so a second dock is refused.
	return st->dock_tile == INVALID_TILE ? CommandCost() : CommandCost(TXT_ERROR_TOO_CLOSE_TO_DOCK);
}

} // namespace

CommandCost CmdBuildDock(TileIndex tile, DoCommandFlag flags, const DockToBuild &wish)
{
	const StationToJoin join = wish.join;
	const CommandCost joinable = CheckStationToJoin<Station>(join);
	if (joinable.Failed()) return joinable;
	const DiagDirection dir = GetWayToWater(tile);
	if (dir == INVALID_DIAGDIR) return CommandCost(TXT_ERROR_DOCK_NEEDS_SHORE);
	const CommandCost authority = CheckIfAuthorityAllowsNewStation(tile, flags);
	if (authority.Failed()) return authority;

	const CommandCost coast = ClearForDock(tile, flags);
	if (coast.Failed()) return coast;
	const TileIndexDiffC step = _tileoffs_by_diagdir[dir];
	const TileIndex water_tile = TileAddWrap(tile, step);
	// On a coast that rises to the north-east, dir is south-west and step is (1, 0): the dock
	// takes (x, y) and (x + 1, y), and ships come in over (x + 2, y).
	const TileIndex approach = TileAddWrap(tile, 2 * step.x, 2 * step.y);
	if (!IsLevelWater(water_tile)) return CommandCost(TXT_ERROR_DOCK_NEEDS_SHORE);
	// Must be read before the tile is cleared and rebuilt; MakeDock stores it so that the dock
	// knows whether it stands in sea, canal or river.
	const WaterClass water = GetWaterClass(water_tile);
	const CommandCost wet = ClearForDock(water_tile, flags);
	if (wet.Failed()) return wet;
	// This tile is only looked at, neither cleared nor made part of the station.
	if (!IsLevelWater(approach)) return CommandCost(TXT_ERROR_DOCK_NEEDS_SHORE);

	const TileArea area(tile, water_tile);
	Station *st = nullptr;
	const CommandCost found = FindStationForPart(INVALID_STATION, join, tile, area, &st);
	if (found.Failed()) return found;
	const CommandCost fits = CheckStationForDock(st, area);
	if (fits.Failed()) return fits;

	if (flags & DCF_EXECUTE) {
		if (st == nullptr) st = FoundStation(tile, STATIONNAMING_DOCK);
		// The land tile stands for the whole dock; RemoveDock finds the water tile from it and its
		// direction.
		st->dock_tile = tile;
		st->AddFacility(FACILITY_DOCK, tile);
		st->rect.BeforeAddRect(area.tile, area.w, area.h, StationRect::ADD_TRY);
		MakeDock(tile, st->owner, st->index, dir, water);
		for (TileIndex t : area) MarkTileDirtyByTile(t);
		AfterStationPartBuilt(st, SVW_SHIPS);
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_DOCK_BUILD]);
}

CommandCost RemoveDock(TileIndex tile, DoCommandFlag flags)
{
	Station *const st = Station::GetByTile(tile);
	const CommandCost owned = CheckOwnership(st->owner);
	if (owned.Failed()) return owned;
	// The given tile may be either half of the dock, so the work starts from the station's record.
	const TileIndex land_tile = st->dock_tile;
	if (land_tile == INVALID_TILE) return CMD_ERROR;
	// Worked out now, since the direction is lost once the land tile is cleared.
	const TileIndex water_tile = TileAddByDiagDir(land_tile, GetDockDirection(land_tile));
	// Both halves must be empty before either is touched, or a dock could be left half removed.
	for (TileIndex t : {land_tile, water_tile}) {
		const CommandCost free = EnsureNoVehicleOnGround(t);
		if (free.Failed()) return free;
	}

	if (flags & DCF_EXECUTE) {
		DoClearSquare(land_tile);
		// The land half becomes bare ground, while the other turns back into the kind of water it
		// was.
		MakeWaterKeepingClass(water_tile, st->owner);
		MarkTileDirtyByTile(water_tile);
		// Both tiles have stopped being station tiles on the map by the time the rectangle is
		// told.
		st->rect.AfterRemoveTile(st, land_tile);
		st->rect.AfterRemoveTile(st, water_tile);
		st->dock_tile = INVALID_TILE;
		st->facilities &= ~FACILITY_DOCK;
		AfterStationPartRemoved(st, SVW_SHIPS);
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_DOCK_CLEAR]);
}
