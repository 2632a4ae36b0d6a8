/**
 * Station tiles as the rest of the game sees them: the ways through them, who owns them, and what they are called.
 *
 * Their ground is always level: on a slope it lies as high as the highest corner.
 */
#include <algorithm>

#include "base/date_func.h"
#include "catalogue/texts/industry.h"
#include "catalogue/texts/land.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/animated_tile.h"
#include "map/autoslope.h"
#include "map/water.h"
#include "newgrf/grf_file.h"
#include "newgrf/station_spec.h"
#include "rail/rail.h"
#include "road/road_func.h"
#include "settings/game_rules.h"
#include "station/airport.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "station/station_build.h"
#include "station/station_draw.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "station/station_vehicle.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"
#include "window/window_type.h"

/* The ground. */

static unsigned GetSlopeZ_Station(TileIndex tile, unsigned, unsigned) { return GetTileMaxZ(tile); }

static Foundation GetFoundation_Station(TileIndex, Slope tileh)
{
	return tileh == SLOPE_FLAT ? FOUNDATION_NONE : FOUNDATION_LEVELED;
}

/** Whether the land reaches up to the floor along an edge. */
static bool IsEdgeHigh(Slope tileh, DiagDirection edge)
{
	// One raised corner in common with the slope inclined to that edge is enough; both corners
	// needn't be up.
	return tileh == SLOPE_FLAT || (InclinedSlope(edge) & tileh) != SLOPE_FLAT;
}

/** Whether a station tile stays where it is while the land under it changes. */
static bool CanStationStay(TileIndex tile, unsigned z_new, Slope tileh_new)
{
	// The height check below counts a single level for a slope, so steep ones must leave before
	// it.
	if (IsSteepSlope(tileh_new)) return false;
	// The floor must keep its height. With a floor at two levels, new flat land has to lie at
	// level two, but sloping land at level one, as its raised corners reach the floor. GetTileMaxZ
	// still reads the old land, so this has to run before the new heights are stored.
	if (z_new + (tileh_new == SLOPE_FLAT ? 0 : TILE_HEIGHT) != GetTileMaxZ(tile)) return false;

	const auto is_way_free = [tileh_new](DiagDirection way) {
		return IsEdgeHigh(tileh_new, way) && IsEdgeHigh(tileh_new, ReverseDiagDir(way));
	};
	switch (GetStationType(tile)) {
		case STATION_RAIL:
		case STATION_WAYPOINT: return is_way_free(AxisToDiagDir(GetRailStationAxis(tile)));
		case STATION_TRUCK:
		case STATION_BUS: {
			const DiagDirection entrance = GetRoadStopDir(tile);
			// A drive-through stop is used from both ends, a standard one from its entrance alone,
			// so the land behind a standard stop may be low.
			return IsDriveThroughStopTile(tile) ? is_way_free(entrance) : IsEdgeHigh(tileh_new, entrance);
		}
		case STATION_AIRPORT: return true;
		// Oil rigs, docks and buoys end here: the land under them can't change while they stand.
		default: return false;
	}
}

static CommandCost TerraformTile_Station(TileIndex tile, DoCommandFlag flags, unsigned z_new, Slope tileh_new)
{
	// If the station stays, the answer is the price of a foundation. Otherwise the command for
	// clearing the land decides, with the same flags, so a test removes nothing.
	if (CanBuildOnSlopes() && AutoslopeEnabled() && CanStationStay(tile, z_new, tileh_new)) {
		return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_FOUNDATION_BUILD]);
	}
	return DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
}

/* Ways. */

static TrackBits GetTracksOfRoadStop(TileIndex tile, unsigned road_types, DiagDirection side)
{
	// The argument is a set of road types, and one type in common with the tile will do.
	if ((GetRoadTypes(tile) & road_types) == 0) return TRACK_BIT_NONE;

	const DiagDirection entrance = GetRoadStopDir(tile);
	const Axis axis = DiagDirToAxis(entrance);
	if (side != INVALID_DIAGDIR) {
		// INVALID_DIAGDIR asks for the ways without regard to the side. With an entrance at NE, a
		// drive-through stop answers to NE and SW, a standard one to NE only, and neither to NW or
		// SE.
		if (DiagDirToAxis(side) != axis || (IsStandardRoadStopTile(tile) && side != entrance)) return TRACK_BIT_NONE;
	}
	return AxisToTrackBits(axis);
}

/** Ships pass a buoy in any direction, but not off the map. */
static TrackBits GetTracksOfBuoy(TileIndex tile)
{
	TrackBits tracks = TRACK_BIT_ALL;
	// Beyond x 0 in the north-east and y 0 in the north-west there is no map. A buoy in the corner
	// at 0, 0 would lose both sets of tracks.
	if (TileX(tile) == 0) tracks &= ~TRACK_BIT_3WAY_NE;
	if (TileY(tile) == 0) tracks &= ~TRACK_BIT_3WAY_NW;
	return tracks;
}

// A tile that doesn't serve the asked kind of transport answers with no ways rather than with an
// error; for ships this includes docks. Each track is given in both of its directions, even at a
// standard road stop.
static TrackStatus GetTileTrackStatus_Station(TileIndex tile, TransportType mode, unsigned sub_mode, DiagDirection side)
{
	TrackBits tracks = TRACK_BIT_NONE;
	if (mode == TRANSPORT_RAIL && HasStationRail(tile) && !IsStationTileBlocked(tile)) {
		tracks = GetRailStationTrackBits(tile);
	} else if (mode == TRANSPORT_ROAD && IsRoadStop(tile)) {
		tracks = GetTracksOfRoadStop(tile, sub_mode, side);
	} else if (mode == TRANSPORT_WATER && IsBuoyTile(tile)) {
		tracks = GetTracksOfBuoy(tile);
	}
	return CombineTrackStatus(TrackBitsToTrackdirBits(tracks), TRACKDIR_BIT_NONE);
}

/* Time goes by. */

static const AirportTileSpec *GetAnimatedAirportTile(TileIndex tile)
{
	constexpr uint16_t NOT_ANIMATED = 0xFFFF;
	// This must come first, because the graphics number of a tile is an index of airport tiles
	// only on an airport. The tile loop and the animation both ask here, so they agree on which
	// tiles move.
	if (!IsAirport(tile)) return nullptr;
	const AirportTileSpec *spec = AirportTileSpec::Get(GetStationGfx(tile));
	return spec->animation_info != NOT_ANIMATED ? spec : nullptr;
}

static void TileLoop_Station(TileIndex tile)
{
	switch (GetStationType(tile)) {
		case STATION_AIRPORT:
			if (GetAnimatedAirportTile(tile) != nullptr) AddAnimatedTile(tile);
			break;
		case STATION_DOCK:
			// Only the flat part of a dock behaves as water; the part on the slope does not.
			if (GetTileSlope(tile) == SLOPE_FLAT) TileLoop_Water(tile);
			break;
		case STATION_OILRIG:
		case STATION_BUOY: TileLoop_Water(tile); break;
		default: break;
	}
}

static void AnimateTile_Station(TileIndex tile)
{
	if (HasStationRail(tile)) {
		AnimateStationTile(tile);
		return;
	}
	const AirportTileSpec *spec = GetAnimatedAirportTile(tile);
	// The lowest bits of the tick counter must all be zero, so a higher number means a slower
	// animation: 0 moves at each tick, 2 at every fourth and 3 at every eighth.
	if (spec == nullptr || GB(_tick_counter, 0, spec->animation_speed) != 0) return;

	const uint8_t frames = GB(spec->animation_info, 0, 8);
	const uint8_t next = GetStationAnimationFrame(tile) + 1;
	// The low byte of the animation info is the number of frames. With 4 of them the frames run 0,
	// 1, 2, 3 and then 0 again.
	SetStationAnimationFrame(tile, next < frames ? next : 0);
	MarkTileDirtyByTile(tile);
}

/* Owners. */

static void RemoveStationOfNobody(TileIndex tile, Owner old_owner)
{
	// RemoveBuoy takes DCF_NO_PAYMENT as the sign that a company has ended, and then doesn't look
	// for vehicles on the tile.
	const DoCommandFlag flags = DCF_EXECUTE | DCF_NO_PAYMENT;
	if (IsDriveThroughStopTile(tile)) {
		const CommandCost removed =
			DoCommand(tile, RoadStopToRemove{GetRoadStopType(tile)}, flags, CMD_REMOVE_ROAD_STOP);
		// This is asked only after the stop is gone. If it were still there, the call would lead
		// back to this function with the same owner, again and again.
		if (removed.Succeeded()) ChangeTileOwner(tile, old_owner, INVALID_OWNER); // of the road that is left
		return;
	}
	DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
	// A buoy that others still use refuses to go, and cleared land may turn out to be water. Both
	// can still name the old owner, who must not stay on the map.
	const bool is_water = IsTileType(tile, MP_WATER) || IsBuoyTile(tile);
	if (is_water && IsTileOwner(tile, old_owner)) SetTileOwner(tile, OWNER_NONE);
}

static void ChangeTileOwner_Station(TileIndex tile, Owner old_owner, Owner new_owner)
{
	// Each road type has an owner of its own beside that of the stop. They are handled before the
	// test of the tile's owner, since the road may change hands while the stop belongs to somebody
	// else.
	if (IsRoadStopTile(tile)) {
		for (RoadType rt = ROADTYPE_ROAD; rt < ROADTYPE_END; ++rt) {
			if (GetRoadOwner(tile, rt) != old_owner) continue;
			SetRoadOwner(tile, rt, new_owner == INVALID_OWNER ? OWNER_NONE : new_owner);
		}
	}
	if (!IsTileOwner(tile, old_owner)) return;

	if (new_owner == INVALID_OWNER) {
		RemoveStationOfNobody(tile, old_owner);
	} else {
		SetTileOwner(tile, new_owner);
		InvalidateWindowClassesData(WCL_STATION_LIST);
	}
}

/* The player. */

bool IsHangar(TileIndex tile)
{
	// Callers ask about station tiles of any kind, so waypoints and buoys must be turned away
	// before the record is read as a Station.
	if (!IsAirportTile(tile)) return false;
	const Station *st = Station::GetByTile(tile);
	const AirportSpec *airport = AirportSpec::Get(st->airport_type);
	// The table holds offsets from the airport's first tile, so an airport with an empty table has
	// no hangar.
	return std::ranges::any_of(
		airport->depot_table, [&](TileIndexDiffC hangar) { return tile == TileAddWrap(st->airport_tile, hangar); });
}

static StringID GetNameOfStationTile(TileIndex tile)
{
	// The index is the StationType, so the order must follow that enum: STATION_TRUCK is 2 and
	// finds the lorry stop. A new type needs a name at the same place.
	static constexpr StringID NAMES[] = {TXT_LAND_TILE_RAIL_STATION, TXT_LAND_TILE_AIRPORT, TXT_LAND_TILE_LORRY_STOP,
		TXT_LAND_TILE_BUS_STOP, TXT_INDUSTRY_OIL_RIG, TXT_LAND_TILE_DOCK, TXT_LAND_TILE_BUOY, TXT_LAND_TILE_WAYPOINT};
	return IsHangar(tile) ? TXT_LAND_TILE_HANGAR : NAMES[GetStationType(tile)];
}

static void DescribeCustomLook(const StationSpec *spec, TileDesc *td)
{
	td->station_class = GetStationClassName(spec->sclass);
	td->station_name = spec->name;
	td->grf_name = GetAddonName(spec->addon.file);
}

static void GetTileDesc_Station(TileIndex tile, TileDesc *td)
{
	td->text = GetNameOfStationTile(tile);
	td->owners[0] = GetTileOwner(tile);
	td->build_date = BaseStation::GetByTile(tile)->build_date;
	if (IsDriveThroughStopTile(tile)) DescribeRoadOwners(tile, td);
	// What follows reads the rail type and the custom look, which have a meaning only on tiles
	// with rails.
	if (!HasStationRail(tile)) return;

	td->rail_speed = GetRailTypeInfo(GetRailType(tile))->speed_limit;
	const StationSpec *spec = GetStationSpec(tile);
	if (spec != nullptr) DescribeCustomLook(spec, td);
}

static bool ClickTile_Station(TileIndex tile)
{
	if (BaseStation::GetByTile(tile)->IsWaypoint()) { // or a buoy
		ShowWaypointWindow(GetStationIndex(tile));
	} else if (IsHangar(tile)) {
		ShowDepotWindow(tile, VEH_AIRCRAFT);
	} else {
		ShowStationViewWindow(GetStationIndex(tile));
	}
	return true;
}

// A constant is local to its source file unless it is declared extern, and other files need this
// table. The designated fields must stay in the order in which the struct declares them.
extern const TileTypeProcs _tile_type_station_procs = {
	.draw_tile = DrawTile_Station,
	.get_slope_z = GetSlopeZ_Station,
	.clear_tile = ClearTile_Station,
	.add_accepted_cargo = nullptr,
	.get_tile_desc = GetTileDesc_Station,
	.get_tile_track_status = GetTileTrackStatus_Station,
	.click_tile = ClickTile_Station,
	.animate_tile = AnimateTile_Station,
	.tile_loop = TileLoop_Station,
	.change_tile_owner = ChangeTileOwner_Station,
	.add_produced_cargo = nullptr,
	.vehicle_enter_tile = VehicleEnter_Station,
	.get_foundation = GetFoundation_Station,
	.terraform_tile = TerraformTile_Station,
};
