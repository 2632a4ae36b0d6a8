/**
 * Water tiles: the sea, canals and rivers, coasts, locks and ship depots.
 *
 * Invariant: a lock has three tiles and a ship depot two; whichever of them is cleared, the whole goes, and the water
 * under it comes back.
 */
#include "base/math_func.h"
#include "base/random_func.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/land.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "grid/track_func.h"
#include "map/land.h"
#include "map/tile_draw.h"
#include "map/water.h"
#include "pathfinder/pathfinder.h"
#include "settings/game_rules.h"
#include "station/depot.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

// Gives water tiles their behaviour, which the rest of the game reaches through the table of procs
// at the end. Clearing branches on the kind of tile; each branch makes its checks first and
// changes the map only with DCF_EXECUTE. Locks and depots then turn back through
// MakeWaterKeepingClass, which reads the class before overwriting it: flat tiles become water
// again, slopes become bare land, and sea above height 0 becomes a canal. Terraforming and the end
// of a company go through the same clearing command.
void MakeWaterKeepingClass(TileIndex tile, Owner owner)
{
	const WaterClass water = GetWaterClass(tile);
	unsigned z;
	if (GetTileSlope(tile, &z) != SLOPE_FLAT) {
		DoClearSquare(tile);
		return;
	}

	switch (water) {
		case WATER_CLASS_SEA:
			if (z == 0) {
				MakeSea(tile);
				break;
			}
			[[fallthrough]]; // the sea has no hills
		case WATER_CLASS_CANAL: MakeCanal(tile, owner, static_cast<uint8_t>(Random())); break;
		case WATER_CLASS_RIVER: MakeRiver(tile, static_cast<uint8_t>(Random())); break;
		// No water was under the tile, so bare land is left.
		default: DoClearSquare(tile); break;
	}
	NotifyWaterwayChange(tile);
}

// Banks are drawn from what lies around a tile, corners included, so a change here alters the
// pictures of canals and rivers next to it. The sea draws no banks and is skipped.
void MarkCanalsAndRiversAroundDirty(TileIndex tile)
{
	for (TileIndexDiffC step : _tileoffs_by_dir) {
		const TileIndex neighbour = TileAddWrap(tile, step);
		// The test for INVALID_TILE has to come first, because IsWaterTile reads the map at that
		// index.
		if (neighbour == INVALID_TILE || !IsWaterTile(neighbour)) continue;
		if (GetWaterClass(neighbour) != WATER_CLASS_SEA) MarkTileDirtyByTile(neighbour);
	}
}

static unsigned GetSlopeZ_Water(TileIndex tile, unsigned x, unsigned y) { return GetBareSlopeZ(tile, x, y); }

/* Clearing. */

/** The sea around a map without border stays. */
static bool IsSeaAtEdge(TileIndex tile)
{
	if (HasFreeformEdges()) return false;
	// One coordinate at the edge is enough: x = 0 counts whatever y is.
	return !IsInsideMM(TileX(tile), 1, MapMaxX() - 1) || !IsInsideMM(TileY(tile), 1, MapMaxY() - 1);
}

static CommandCost ClearOpenWater(TileIndex tile, DoCommandFlag flags)
{
	if (flags & DCF_NO_WATER) return CommandCost(TXT_ERROR_CANT_BUILD_ON_WATER);
	if (IsSeaAtEdge(tile)) return CommandCost(TXT_ERROR_TOO_CLOSE_TO_MAP_EDGE);
	const CommandCost free = EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return free;
	// Sea and rivers are made with OWNER_WATER, and canals of a vanished company get OWNER_NONE.
	// Any company may clear those; other water only its owner.
	const bool of_nobody = IsTileOwner(tile, OWNER_WATER) || IsTileOwner(tile, OWNER_NONE);
	const CommandCost owned = of_nobody ? CommandCost() : CheckTileOwnership(tile);
	if (owned.Failed()) return owned;

	if (flags & DCF_EXECUTE) {
		DoClearSquare(tile);
		MarkCanalsAndRiversAroundDirty(tile);
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_WATER_CLEAR]);
}

static CommandCost ClearCoast(TileIndex tile, DoCommandFlag flags)
{
	const CommandCost free = EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return free;

	// With one raised corner, as in SLOPE_W, the tile costs as much as open water; with two it is
	// priced as rough land.
	const bool mostly_water = IsSlopeWithOneCornerRaised(GetTileSlope(tile));
	if (flags & DCF_EXECUTE) {
		DoClearSquare(tile);
		MarkCanalsAndRiversAroundDirty(tile);
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[mostly_water ? BPR_WATER_CLEAR : BPR_ROUGH_CLEAR]);
}

/** The lock's tile on the slope, from any of its tiles. */
static TileIndex GetLockMiddle(TileIndex tile)
{
	// The direction points uphill, so the middle is one step up from the lower part and one step
	// down from the upper. This needs all three parts to hold the same direction.
	const TileIndexDiff up = TileOffsByDiagDir(GetLockDirection(tile));
	switch (GetLockPart(tile)) {
		case LOCK_PART_LOWER: return tile + up;
		case LOCK_PART_UPPER: return tile - up;
		default: return tile;
	}
}

static CommandCost RemoveLock(TileIndex tile, DoCommandFlag flags)
{
	if (flags & DCF_NO_STRUCTURES) return CommandCost(TXT_ERROR_REMOVE_BUILDING_FIRST);
	if (_current_company == OWNER_WATER) return CMD_ERROR;

	const TileIndex middle = GetLockMiddle(tile);
	const TileIndexDiff up = TileOffsByDiagDir(GetLockDirection(tile));
	// The middle alone settles whose lock it is. One left to OWNER_NONE may be removed by any
	// company.
	const CommandCost owned = IsTileOwner(middle, OWNER_NONE) ? CommandCost() : CheckTileOwnership(middle);
	if (owned.Failed()) return owned;
	// All three tiles must be free before the first one changes, or half a lock could remain.
	for (TileIndex part : {middle, middle + up, middle - up}) {
		const CommandCost free = EnsureNoVehicleOnGround(part);
		if (free.Failed()) return free;
	}

	if (flags & DCF_EXECUTE) {
		// Taken before the middle is cleared, because ends that become canals need an owner.
		const Owner owner = GetTileOwner(middle);
		DoClearSquare(middle);
		for (TileIndex end : {middle + up, middle - up}) {
			MakeWaterKeepingClass(end, owner);
			MarkTileDirtyByTile(end);
			MarkCanalsAndRiversAroundDirty(end);
		}
	}
	// The price is for the whole lock, whichever of its tiles was chosen.
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_WATER_CLEAR] * 2);
}

static CommandCost RemoveShipDepot(TileIndex tile, DoCommandFlag flags)
{
	if (flags & DCF_NO_STRUCTURES) return CommandCost(TXT_ERROR_REMOVE_BUILDING_FIRST);
	const CommandCost owned = CheckTileOwnership(tile);
	if (owned.Failed()) return owned;

	// Found while the tile still holds its axis and part, from which the direction to the other
	// half follows.
	const TileIndex other = GetOtherShipDepotTile(tile);
	// ChangeTileOwner_Water sets this flag when a company ends. The depot must go then, even with
	// a ship in it.
	const bool company_is_gone = (flags & DCF_NO_PAYMENT) != 0;
	for (TileIndex part : {tile, other}) {
		const CommandCost free = company_is_gone ? CommandCost() : EnsureNoVehicleOnGround(part);
		if (free.Failed()) return free;
	}

	if (flags & DCF_EXECUTE) {
		// The record goes first, since remaking the tiles overwrites m2, which names it.
		Depot::GetByTile(tile)->Destroy();
		for (TileIndex part : {tile, other}) {
			MakeWaterKeepingClass(part, GetTileOwner(part));
			MarkTileDirtyByTile(part);
		}
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_SHIP_DEPOT_CLEAR]);
}

static CommandCost ClearTile_Water(TileIndex tile, DoCommandFlag flags)
{
	switch (GetWaterTileType(tile)) {
		case WATER_TILE_CLEAR: return ClearOpenWater(tile, flags);
		case WATER_TILE_COAST: return ClearCoast(tile, flags);
		case WATER_TILE_LOCK: return RemoveLock(tile, flags);
		default: return RemoveShipDepot(tile, flags);
	}
}

static CommandCost TerraformTile_Water(TileIndex tile, DoCommandFlag flags, unsigned, Slope)
{
	// Only open canals are refused. Everything else is cleared with the caller's flags, so the
	// checks for vehicles and owners apply here, too.
	const bool canal = IsWaterTile(tile) && GetWaterClass(tile) == WATER_CLASS_CANAL;
	return canal ? CommandCost(TXT_ERROR_REMOVE_CANAL_FIRST) : DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
}

/* What others see. */

static void GetTileDesc_Water(TileIndex tile, TileDesc *td)
{
	// Indexed by WaterClass 0 to 2. WATER_CLASS_INVALID is 3, past the end, hence the test of
	// IsTileOnWater below.
	static constexpr StringID WATER_BY_CLASS[] = {TXT_LAND_TILE_SEA, TXT_LAND_TILE_CANAL, TXT_LAND_TILE_RIVER};
	switch (GetWaterTileType(tile)) {
		case WATER_TILE_CLEAR:
			if (IsTileOnWater(tile)) td->text = WATER_BY_CLASS[GetWaterClass(tile)];
			break;
		case WATER_TILE_COAST: td->text = TXT_LAND_TILE_SHORE; break;
		case WATER_TILE_LOCK: td->text = TXT_LAND_TILE_LOCK; break;
		default: td->text = TXT_LAND_TILE_SHIP_DEPOT; break;
	}
	td->owners[0] = GetTileOwner(tile);
}

/** Ships cut the corner of a coast that lies in the water. */
static TrackBits GetCoastTracks(Slope tileh)
{
	// The track lies opposite the raised corner: with W up, the water is on the right. Other
	// slopes let no ship through.
	switch (tileh) {
		case SLOPE_W: return TRACK_BIT_RIGHT;
		case SLOPE_S: return TRACK_BIT_UPPER;
		case SLOPE_E: return TRACK_BIT_LEFT;
		case SLOPE_N: return TRACK_BIT_LOWER;
		default: return TRACK_BIT_NONE;
	}
}

static TrackBits GetWaterTracks(TileIndex tile)
{
	switch (GetWaterTileType(tile)) {
		// Ships can't use sloping rivers; a lock gives them a way up.
		case WATER_TILE_CLEAR: return GetTileSlope(tile) == SLOPE_FLAT ? TRACK_BIT_ALL : TRACK_BIT_NONE;
		case WATER_TILE_COAST: return GetCoastTracks(GetTileSlope(tile));
		case WATER_TILE_LOCK: return DiagDirToDiagTrackBits(GetLockDirection(tile));
		default: return AxisToTrackBits(GetShipDepotAxis(tile));
	}
}

static TrackStatus GetTileTrackStatus_Water(TileIndex tile, TransportType mode, unsigned, DiagDirection)
{
	if (mode != TRANSPORT_WATER) return 0;

	TrackBits tracks = GetWaterTracks(tile);
	// North-east is x - 1 and north-west is y - 1, so at 0 the tracks touching that edge are taken
	// out.
	if (TileX(tile) == 0) tracks &= ~TRACK_BIT_3WAY_NE; // they would lead off the map
	if (TileY(tile) == 0) tracks &= ~TRACK_BIT_3WAY_NW;
	return CombineTrackStatus(TrackBitsToTrackdirBits(tracks), TRACKDIR_BIT_NONE);
}

static bool ClickTile_Water(TileIndex tile)
{
	if (!IsShipDepotTile(tile)) return false;
	// Both halves lead to the north tile, so a click on either opens the same depot.
	ShowDepotWindow(GetShipDepotNorthTile(tile), VEH_SHIP);
	return true;
}

static void ChangeTileOwner_Water(TileIndex tile, Owner old_owner, Owner new_owner)
{
	if (!IsTileOwner(tile, old_owner)) return;
	if (new_owner != INVALID_OWNER) {
		SetTileOwner(tile, new_owner);
		return;
	}

	/* Ships keep their canals and locks, which are nobody's from now on. */
	if (IsShipDepotTile(tile)) DoCommand(tile, {}, DCF_EXECUTE | DCF_NO_PAYMENT, CMD_LANDSCAPE_CLEAR);
	// A depot on a canal has just become a canal of the old owner, which goes to nobody here. One
	// on the sea now belongs to OWNER_WATER and must stay so, hence the second test.
	if (IsTileOwner(tile, old_owner)) SetTileOwner(tile, OWNER_NONE);
}

static Foundation GetFoundation_Water(TileIndex, Slope) { return FOUNDATION_NONE; }

// Without extern, a const at namespace scope would be visible in this source alone.
extern const TileTypeProcs _tile_type_water_procs = {
	.draw_tile = DrawTile_Water,
	.get_slope_z = GetSlopeZ_Water,
	.clear_tile = ClearTile_Water,
	.add_accepted_cargo = nullptr,
	.get_tile_desc = GetTileDesc_Water,
	.get_tile_track_status = GetTileTrackStatus_Water,
	.click_tile = ClickTile_Water,
	.animate_tile = nullptr,
	.tile_loop = TileLoop_Water,
	.change_tile_owner = ChangeTileOwner_Water,
	.add_produced_cargo = nullptr,
	.vehicle_enter_tile = nullptr,
	.get_foundation = GetFoundation_Water,
	.terraform_tile = TerraformTile_Water,
};
