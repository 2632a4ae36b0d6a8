/*
 * Lets scripts build, remove and examine what ships need. Each action first checks its arguments
 * with `Require` and only then hands a command to `DoCommand`, so a refused argument never leads
 * to a command. The removals rest on the same tile tests that scripts can call, and those include
 * the check that the tile is valid.
 */
#include "ai/api/ai_marine.h"

#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/track_func.h"
#include "map/water.h"
#include "station/port_cmd.h"
#include "station/station_map.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIMarine),
	CONSTANT(AIMarine, ERR_MARINE_BASE),
	CONSTANT(AIMarine, ERR_MARINE_MUST_BE_BUILT_ON_WATER),
	CONSTANT(AIMarine, BT_DOCK),
	CONSTANT(AIMarine, BT_DEPOT),
	CONSTANT(AIMarine, BT_BUOY),
	REFUSAL(TXT_ERROR_MUST_BE_ON_WATER, AIMarine::ERR_MARINE_MUST_BE_BUILT_ON_WATER),
	METHOD(AIMarine, IsWaterDepotTile),
	METHOD(AIMarine, IsDockTile),
	METHOD(AIMarine, IsBuoyTile),
	METHOD(AIMarine, IsLockTile),
	METHOD(AIMarine, IsCanalTile),
	METHOD(AIMarine, AreWaterTilesConnected),
	METHOD(AIMarine, BuildWaterDepot),
	METHOD(AIMarine, BuildDock),
	METHOD(AIMarine, BuildBuoy),
	METHOD(AIMarine, BuildLock),
	METHOD(AIMarine, BuildCanal),
	METHOD(AIMarine, RemoveWaterDepot),
	METHOD(AIMarine, RemoveDock),
	METHOD(AIMarine, RemoveBuoy),
	METHOD(AIMarine, RemoveLock),
	METHOD(AIMarine, RemoveCanal),
	METHOD(AIMarine, GetBuildCost),
};

/** By BuildType. */
constexpr Price PRICES[] = {BPR_DOCK_BUILD, BPR_SHIP_DEPOT_BUILD, BPR_BUOY_BUILD};

/** Whether a ship that comes to a tile in some direction can go on there. */
bool CanEnter(TileIndex tile, DiagDirection direction)
{
	// The track status is asked for the side at which the ship arrives, which is the reverse of
	// its heading. A ship heading north-east enters through the south-west side. What remains
	// after the mask are tracks that can be reached with that heading.
	const TrackStatus status = GetTileTrackStatus(tile, TRANSPORT_WATER, 0, ReverseDiagDir(direction));
	return (TrackStatusToTrackBits(status) & DiagdirReachesTracks(direction)) != 0;
}

bool Build(TileIndex tile, Command<NoFields> cmd)
{
	return Require(IsValidTile(tile)) && AIObject::DoCommand(tile, {}, cmd);
}

bool Remove(TileIndex tile, bool is_there)
{
	// The command clears whatever is on a tile, so `is_there` is what keeps `RemoveDock`, for
	// example, from tearing down something else. Callers have to work it out with the test that
	// fits their method.
	return Require(is_there) && AIObject::DoCommand(tile, {}, CMD_LANDSCAPE_CLEAR);
}

} // namespace

const ApiClass AIMarine::script_class("AIMarine", MEMBERS);

bool AIMarine::IsWaterDepotTile(TileIndex tile) { return IsValidTile(tile) && IsShipDepotTile(tile); }
bool AIMarine::IsDockTile(TileIndex tile) { return IsValidTile(tile) && ::IsDockTile(tile); }
bool AIMarine::IsBuoyTile(TileIndex tile) { return IsValidTile(tile) && ::IsBuoyTile(tile); }
bool AIMarine::IsLockTile(TileIndex tile) { return IsValidTile(tile) && ::IsLockTile(tile); }
bool AIMarine::IsCanalTile(TileIndex tile)
{
	// The order counts: the tile has to be valid before its contents are read, and plain water
	// before its class decides. A lock or depot in a canal therefore doesn't pass.
	return IsValidTile(tile) && IsWaterTile(tile) && GetWaterClass(tile) == WATER_CLASS_CANAL;
}

bool AIMarine::AreWaterTilesConnected(TileIndex tile_from, TileIndex tile_to)
{
	// A distance of 1 leaves just the four direct neighbours, so the direction between the tiles
	// is well defined. The same tile twice gives 0 and fails.
	if (!IsValidTile(tile_from) || !IsValidTile(tile_to) || DistanceManhattan(tile_from, tile_to) != 1) return false;
	const DiagDirection direction = DiagdirBetweenTiles(tile_from, tile_to);
	// Each tile is tested with the heading of a ship that comes from the other one, as a way in
	// doesn't prove a way back.
	return CanEnter(tile_to, direction) && CanEnter(tile_from, ReverseDiagDir(direction));
}

bool AIMarine::BuildWaterDepot(TileIndex tile, TileIndex front)
{
	if (!Require(IsValidTile(tile) && IsValidTile(front))) return false;
	// Exactly one coordinate has to differ. From (5, 5), a front at (2, 5) gives `AXIS_X`; (6, 6)
	// differs in both and (5, 5) in none, so both are refused.
	const bool along_x = TileX(tile) != TileX(front);
	const bool along_y = TileY(tile) != TileY(front);
	return Require(along_x != along_y) &&
		   DoCommand(tile, ShipDepotToBuild{along_x ? AXIS_X : AXIS_Y}, CMD_BUILD_SHIP_DEPOT);
}

bool AIMarine::BuildDock(TileIndex tile, StationID station_id)
{
	return Require(IsValidTile(tile) && CanJoinStation(station_id)) &&
		   DoCommand(tile, DockToBuild{GetStationToJoin(station_id)}, CMD_BUILD_DOCK);
}

bool AIMarine::BuildBuoy(TileIndex tile) { return Build(tile, CMD_BUILD_BUOY); }
bool AIMarine::BuildLock(TileIndex tile) { return Build(tile, CMD_BUILD_LOCK); }
bool AIMarine::BuildCanal(TileIndex tile)
{
	return Require(IsValidTile(tile)) && DoCommand(tile, WaterwayToDig{tile}, CMD_BUILD_CANAL);
}

bool AIMarine::RemoveWaterDepot(TileIndex tile) { return Remove(tile, IsWaterDepotTile(tile)); }
bool AIMarine::RemoveDock(TileIndex tile) { return Remove(tile, IsDockTile(tile)); }
bool AIMarine::RemoveBuoy(TileIndex tile) { return Remove(tile, IsBuoyTile(tile)); }
bool AIMarine::RemoveLock(TileIndex tile) { return Remove(tile, IsLockTile(tile)); }
bool AIMarine::RemoveCanal(TileIndex tile) { return Remove(tile, IsCanalTile(tile)); }

// `PRICES` is indexed by `build_type`, so its order has to follow that of the `BT_` constants.
Money AIMarine::GetBuildCost(int32_t build_type) { return FindPrice(PRICES, build_type); }
