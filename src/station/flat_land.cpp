/**
 * Level ground for buildings that cover several tiles.
 */
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "map/bridge_map.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "settings/game_rules.h"
#include "station/station_build.h"
#include "station/station_map.h"
#include "vehicle/vehicle_position.h"

/** Prices a tile's foundation, whose top *z receives; at each invalid edge the land must reach that height. */
static CommandCost CheckFoundation(TileIndex tile, unsigned invalid_dirs, unsigned *z)
{
	const CommandCost flat_land_required(TXT_ERROR_FLAT_LAND_REQUIRED);
	// Also sets *z to the height of the lowest corner, which is already the building height on
	// flat land.
	const Slope tileh = GetTileSlope(tile, z);
	if (tileh == SLOPE_FLAT) return CommandCost(EXPENSES_CONSTRUCTION);
	if (IsSteepSlope(tileh) || !CanBuildOnSlopes()) return flat_land_required;
	for (uint8_t edge : SetBits(invalid_dirs)) {
		// An edge passes if at least one of its two corners is raised. Ground raised along its
		// north-east edge fails for a south-west entry, where both corners are low, but passes for
		// entries to the north-west or south-east.
		if ((tileh & InclinedSlope(static_cast<DiagDirection>(edge))) == 0) return flat_land_required;
	}
	*z += TILE_HEIGHT;
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_FOUNDATION_BUILD]);
}

/** A station tile that the new part may cover; its station must be the only one. */
static CommandCost CheckStationTile(TileIndex tile, StationID *station)
{
	// Other station parts cannot be built over; this call returns the text that names them.
	if (!IsRailStation(tile)) return ClearTile_Station(tile, DCF_NO_STRUCTURES);
	// The first station met is the one to extend, and the caller learns it through this pointer. A
	// tile of another one later in the area is a failure.
	if (*station == INVALID_STATION) *station = GetStationIndex(tile);
	if (*station != GetStationIndex(tile)) return CommandCost(TXT_ERROR_ADJOINS_STATIONS);
	return CommandCost();
}

/** The only track of a tile, if trains of the new rail type could keep it as part of a platform. */
static bool IsTrackForPlatform(TileIndex tile, Track track, RailType rt)
{
	return rt != INVALID_RAILTYPE && IsPlainRailTile(tile) && !HasSignals(tile) &&
		   HasPowerOnRail(GetRailType(tile), rt) && GetTrackBits(tile) == TrackToTrackBits(track);
}

static CommandCost ClearForBuilding(
	TileIndex tile, DoCommandFlag flags, Track platform_track, RailType rt, std::vector<Train *> *affected_trains)
{
	if (!IsTrackForPlatform(tile, platform_track, rt)) return DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);

	// The train must be looked up while its reservation still exists, that is, before the track
	// goes. One that holds several of the tiles is listed several times.
	if (affected_trains != nullptr && (GetRailReservationTrackBits(tile) & TrackToTrackBits(platform_track)) != 0) {
		Train *const v = GetTrainForReservation(tile, platform_track);
		if (v != nullptr) affected_trains->push_back(v);
	}
	return DoCommand(tile, TrackPiece{platform_track}, flags, CMD_REMOVE_SINGLE_RAIL);
}

CommandCost CheckFlatLandBelow(TileIndex tile, unsigned w, unsigned h, DoCommandFlag flags, unsigned invalid_dirs,
	StationID *station, bool check_clear, RailType rt, std::vector<Train *> *affected_trains)
{
	// Matters only where existing rail may be kept as a platform.
	const Track platform_track = HasBit(invalid_dirs, DIAGDIR_NE) ? TRACK_X : TRACK_Y;
	CommandCost cost(EXPENSES_CONSTRUCTION);
	unsigned level = 0;
	for (TileIndex t : TileArea(tile, w, h)) {
		if (IsBridgeAbove(t)) return CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST);
		const CommandCost free = EnsureNoVehicleOnGround(t);
		if (free.Failed()) return free;

		unsigned z;
		const CommandCost foundation = CheckFoundation(t, invalid_dirs, &z);
		if (foundation.Failed()) return foundation;
		// The first tile sets the height for all others. A sloped tile fits beside a flat one if
		// its lowest corner is one TILE_HEIGHT below, as its foundation makes up the difference.
		if (t != tile && z != level) return CommandCost(TXT_ERROR_FLAT_LAND_REQUIRED);
		level = z;
		cost.AddCost(foundation);

		// Without a station pointer, station tiles are cleared like others. If check_clear is
		// false too, the tile stays as it is, which is how a road survives under a new stop.
		if (station != nullptr && IsTileType(t, MP_STATION)) {
			const CommandCost allowed = CheckStationTile(t, station);
			if (allowed.Failed()) return allowed;
		} else if (check_clear) {
			const CommandCost clearing = ClearForBuilding(t, flags, platform_track, rt, affected_trains);
			if (clearing.Failed()) return clearing;
			cost.AddCost(clearing);
		}
	}
	return cost;
}
