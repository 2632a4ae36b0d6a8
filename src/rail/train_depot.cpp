/**
 * Train depots: one is built and removed whole, and trains go in and out through its only door.
 *
 * Inside, the parts of a train are hidden on top of each other. Each one that leaves calls the next one, so that they
 * come out as a train again.
 */
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "map/bridge_map.h"
#include "map/land.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/rail_tile.h"
#include "rail/signal.h"
#include "settings/game_rules.h"
#include "station/depot.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"
#include "vehicle/vehicle_stop.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"
#include "window/window_type.h"

/** On a slope, the door must be at the height of the floor. */
static bool CanDepotStandOn(Slope tileh, DiagDirection exit)
{
	if (tileh == SLOPE_FLAT) return true;
	if (!CanBuildOnSlopes() || IsSteepSlope(tileh)) return false;
	return (tileh & InclinedSlope(exit)) != 0;
}

static void PlaceDepot(TileIndex tile, const TrainDepotToBuild &wish)
{
	const Town *town = ClosestTownFromTile(tile, NO_DISTANCE_LIMIT);
	const Depot *depot = Depot::Create(tile, town == nullptr ? INVALID_TOWN : town->index);
	MakeRailDepot(tile, _current_company, depot->index, wish.exit, wish.rail_type);
	MarkTileDirtyByTile(tile);
	AddSideToSignalBuffer(tile, INVALID_DIAGDIR, _current_company);
	ZodiNotifyTrackLayoutChange();
	LengthenPathsTo(tile);
}

CommandCost CmdBuildTrainDepot(TileIndex tile, DoCommandFlag flags, const TrainDepotToBuild &wish)
{
	if (!ValParamRailtype(wish.rail_type)) return CMD_ERROR;
	if (!CanDepotStandOn(GetTileSlope(tile), wish.exit)) return CommandCost(TXT_ERROR_FLAT_LAND_REQUIRED);

	CommandCost cost = DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
	if (cost.Failed()) return cost;
	if (IsBridgeAbove(tile)) return CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST);
	if (!Depot::CanAllocateItem()) return CMD_ERROR;

	if (flags & DCF_EXECUTE) PlaceDepot(tile, wish);
	cost.AddCost(_price[BPR_RAIL_DEPOT_BUILD] + RailBuildCost(wish.rail_type));
	return cost;
}

CommandCost ClearTrainDepot(TileIndex tile, DoCommandFlag flags)
{
	const CommandCost owned = _current_company == OWNER_WATER ? CommandCost() : CheckTileOwnership(tile);
	if (owned.Failed()) return owned;
	const CommandCost free = EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return free;

	if (flags & DCF_EXECUTE) {
		const Owner owner = GetTileOwner(tile);
		const DiagDirection exit = GetRailDepotDirection(tile);
		Train *const train = FreePathOverTrack(tile, GetRailDepotTrack(tile));
		Depot::GetByTile(tile)->Destroy();
		DoClearSquare(tile);
		AddSideToSignalBuffer(tile, exit, owner);
		ZodiNotifyTrackLayoutChange();
		if (train != nullptr) TryPathReserve(train, true);
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_RAIL_DEPOT_CLEAR]);
}

/* Trains at the door. */

/* Places on a depot's tile by the way out: y in the high digit, x in the low one. */
static constexpr uint8_t _fractcoords_behind[DIAGDIR_END] = {0x8F, 0x08, 0x80, 0xF8}; ///< the rear wall
static constexpr uint8_t _fractcoords_enter[DIAGDIR_END] = {0x8A, 0x48, 0x84, 0xA8};  ///< where parts stop
/** Each step towards the door adds as much. */
static constexpr int8_t _deltacoord_leaveoffset[DIAGDIR_END] = {-0x01, 0x10, 0x01, -0x10};

int TicksToLeaveDepot(const Train *v)
{
	const int x = v->x_pos % TILE_SIZE;
	const int y = v->y_pos % TILE_SIZE;
	const int length = v->part_length;
	switch (GetRailDepotDirection(v->tile)) {
		case DIAGDIR_NE: return x + length - 9;
		case DIAGDIR_SE: return length + 5 - y;
		case DIAGDIR_SW: return length + 5 - x;
		default: return y + length - 9;
	}
}

static void EnterDepot(Train *v, TileIndex tile)
{
	v->track_bits = TRACK_BIT_DEPOT;
	v->status |= VS_HIDDEN;
	v->direction = ReverseDir(v->direction);
	if (v->Next() == nullptr) VehicleEnterDepot(v->First());
	v->tile = tile;
	InvalidateWindowData(WCL_VEHICLE_DEPOT, tile);
}

uint32_t VehicleEnter_Track(Vehicle *vehicle, TileIndex tile, int x, int y)
{
	Train *const v = Train::From(vehicle);
	if (v == nullptr || !IsRailDepot(tile)) return VETS_CONTINUE;

	const DiagDirection exit = GetRailDepotDirection(tile);
	const int place = (x % TILE_SIZE) | (y % TILE_SIZE) << 4;
	if (place == _fractcoords_behind[exit]) return VETS_CANNOT_ENTER;

	const Direction outwards = DiagDirToDir(exit);
	if (place == _fractcoords_enter[exit] && v->direction == ReverseDir(outwards)) {
		EnterDepot(v, tile);
		return VETS_ENTERED_WORMHOLE;
	}

	const int call_next = _fractcoords_enter[exit] + (v->part_length + 1) * _deltacoord_leaveoffset[exit];
	if (place == call_next && v->direction == outwards && v->Next() != nullptr) {
		v->Next()->status &= ~VS_HIDDEN;
		v->Next()->track_bits = DiagDirToDiagTrackBits(exit);
	}
	return VETS_CONTINUE;
}
