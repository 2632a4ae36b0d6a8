/**
 * Rail tiles as the rest of the game sees them: what runs there, what they are called, and how they go.
 */
#include "rail/rail_tile.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/land.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/land.h"
#include "pathfinder/pathfinder.h"
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "settings/game_settings.h"
#include "vehicle/vehicle_position.h"

/* The ground. */

static Foundation GetFoundation_Track(TileIndex tile, Slope tileh)
{
	if (IsPlainRail(tile)) return GetRailFoundation(tileh, GetTrackBits(tile));
	return tileh != SLOPE_FLAT ? FOUNDATION_LEVELED : FOUNDATION_NONE;
}

static unsigned GetSlopeZ_Track(TileIndex tile, unsigned x, unsigned y)
{
	unsigned z;
	Slope tileh = GetTileSlope(tile, &z);
	if (tileh == SLOPE_FLAT) return z;
	z += ApplyFoundationToSlope(GetFoundation_Track(tile, tileh), &tileh);
	return z + GetPartialZ(x % TILE_SIZE, y % TILE_SIZE, tileh);
}

/* Ways. */

/** Where the sea covers half of the tile, ships pass on that side of the track. */
static TrackBits GetTracksOfShips(TileIndex tile)
{
	if (!IsPlainRail(tile) || GetRailGroundType(tile) != RAIL_GROUND_WATER) return TRACK_BIT_NONE;
	const TrackBits rails = GetTrackBits(tile);
	if (rails & TRACK_BIT_UPPER) return TRACK_BIT_LOWER;
	if (rails & TRACK_BIT_LOWER) return TRACK_BIT_UPPER;
	if (rails & TRACK_BIT_LEFT) return TRACK_BIT_RIGHT;
	if (rails & TRACK_BIT_RIGHT) return TRACK_BIT_LEFT;
	return TRACK_BIT_NONE;
}

/**
 * The trackdirs that a signal forbids. A track with a signal for one way only can't be taken the other way, unless that
 * is a path signal that lets trains pass from behind.
 */
static TrackdirBits GetRedSignals(TileIndex tile)
{
	/* By the bit of the place. */
	static constexpr uint16_t GUARDED[] = {0x0820, 0x2008, 0x0710, 0x1007};

	const uint8_t present = GetPresentSignals(tile);
	uint8_t green = GetSignalStates(tile) & present;
	for (Track half : {TRACK_UPPER, TRACK_LOWER}) {
		const uint8_t places = SignalOnTrack(half);
		const bool open = (present & places) == 0 || GetSignalType(tile, half) == SIGTYPE_PBS;
		if (open) green |= places & ~present;
	}

	unsigned red = 0;
	for (unsigned place = 0; place < std::size(GUARDED); place++) {
		if (!HasBit(green, place)) red |= GUARDED[place];
	}
	return static_cast<TrackdirBits>(red);
}

static TrackStatus GetTileTrackStatus_Track(TileIndex tile, TransportType mode, unsigned, DiagDirection side)
{
	if (mode == TRANSPORT_WATER) {
		return CombineTrackStatus(TrackBitsToTrackdirBits(GetTracksOfShips(tile)), TRACKDIR_BIT_NONE);
	}
	if (mode != TRANSPORT_RAIL) return 0;

	if (IsRailDepot(tile)) {
		if (side != INVALID_DIAGDIR && side != GetRailDepotDirection(tile)) return 0;
		return CombineTrackStatus(TrackToTrackdirBits(GetRailDepotTrack(tile)), TRACKDIR_BIT_NONE);
	}
	return CombineTrackStatus(
		TrackBitsToTrackdirBits(GetTrackBits(tile)), HasSignals(tile) ? GetRedSignals(tile) : TRACKDIR_BIT_NONE);
}

/* The player. */

/** The types on both tracks of a tile, in any order. */
static StringID GetNameOfSignals(SignalType a, SignalType b)
{
	/* By the type that comes first: its text together with the next one, from which the others are counted. */
	static constexpr StringID PAIRS[] = {TXT_LAND_TILE_TRACK_BLOCK_AND_ENTRY, TXT_LAND_TILE_TRACK_ENTRY_AND_EXIT,
		TXT_LAND_TILE_TRACK_EXIT_AND_COMBO, TXT_LAND_TILE_TRACK_COMBO_AND_PATH,
		TXT_LAND_TILE_TRACK_PATH_AND_ONE_WAY_PATH};
	if (a == b) return TXT_LAND_TILE_TRACK_BLOCK + a;
	if (a > b) std::swap(a, b);
	return PAIRS[a] + (b - a - 1);
}

static StringID GetNameOfTrack(TileIndex tile)
{
	if (!HasSignals(tile)) return TXT_LAND_TILE_TRACK;
	const bool first = (GetPresentSignals(tile) & SignalOnTrack(TRACK_UPPER)) != 0;
	const bool second = (GetPresentSignals(tile) & SignalOnTrack(TRACK_LOWER)) != 0;
	return GetNameOfSignals(GetSignalType(tile, first ? TRACK_UPPER : TRACK_LOWER),
		GetSignalType(tile, second ? TRACK_LOWER : TRACK_UPPER));
}

static void GetTileDesc_Track(TileIndex tile, TileDesc *td)
{
	td->owners[0] = GetTileOwner(tile);
	td->rail_speed = GetRailTypeInfo(GetRailType(tile))->speed_limit;
	if (IsPlainRail(tile)) {
		td->text = GetNameOfTrack(tile);
		return;
	}
	td->text = TXT_LAND_TILE_TRAIN_DEPOT;
	const bool slow = _settings_game.vehicle.train_acceleration_model != 0;
	if (slow && (td->rail_speed == 0 || td->rail_speed > MAX_SPEED_IN_DEPOT)) td->rail_speed = MAX_SPEED_IN_DEPOT;
}

static bool ClickTile_Track(TileIndex tile)
{
	if (!IsRailDepot(tile)) return false;
	ShowDepotWindow(tile, VEH_TRAIN);
	return true;
}

/* Removing. */

static CommandCost RefuseToClear(TileIndex tile)
{
	if (!IsTileOwner(tile, _current_company)) return CommandCost(TXT_ERROR_OWNED_BY_ANOTHER_COMPANY);
	return CommandCost(IsRailDepot(tile) ? TXT_ERROR_REMOVE_BUILDING_FIRST : TXT_ERROR_REMOVE_TRACK_FIRST);
}

static CommandCost ClearTracks(TileIndex tile, DoCommandFlag flags)
{
	/* With the last track the tile becomes shore, and forgets this. */
	const bool half_in_water =
		GetRailGroundType(tile) == RAIL_GROUND_WATER && IsSlopeWithOneCornerRaised(GetTileSlope(tile));

	CommandCost cost(EXPENSES_CONSTRUCTION);
	for (TrackBits tracks = GetTrackBits(tile); tracks != TRACK_BIT_NONE;) {
		const TrackPiece piece{RemoveFirstTrack(&tracks)};
		cost.AddCost(DoCommand(tile, piece, flags, CMD_REMOVE_SINGLE_RAIL));
		if (cost.Failed()) return cost;
	}

	if (half_in_water && (flags & DCF_NO_PAYMENT) == 0) {
		const CommandCost free = EnsureNoVehicleOnGround(tile);
		if (free.Failed()) return free;
		if (flags & DCF_EXECUTE) DoClearSquare(tile);
		cost.AddCost(_price[BPR_WATER_CLEAR]);
	}
	return cost;
}

static CommandCost ClearTile_Track(TileIndex tile, DoCommandFlag flags)
{
	if (flags & DCF_NO_STRUCTURES) return RefuseToClear(tile);
	return IsRailDepot(tile) ? ClearTrainDepot(tile, flags) : ClearTracks(tile, flags);
}

static void ChangeTileOwner_Track(TileIndex tile, Owner old_owner, Owner new_owner)
{
	if (!IsTileOwner(tile, old_owner)) return;
	if (new_owner != INVALID_OWNER) {
		SetTileOwner(tile, new_owner);
	} else {
		DoCommand(tile, {}, DCF_EXECUTE | DCF_NO_PAYMENT, CMD_LANDSCAPE_CLEAR);
	}
}

extern const TileTypeProcs _tile_type_rail_procs = {
	.draw_tile = DrawTile_Track,
	.get_slope_z = GetSlopeZ_Track,
	.clear_tile = ClearTile_Track,
	.add_accepted_cargo = nullptr,
	.get_tile_desc = GetTileDesc_Track,
	.get_tile_track_status = GetTileTrackStatus_Track,
	.click_tile = ClickTile_Track,
	.animate_tile = nullptr,
	.tile_loop = TileLoop_Track,
	.change_tile_owner = ChangeTileOwner_Track,
	.add_produced_cargo = nullptr,
	.vehicle_enter_tile = VehicleEnter_Track,
	.get_foundation = GetFoundation_Track,
	.terraform_tile = TerraformTile_Track,
};
