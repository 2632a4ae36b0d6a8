/**
 * Building waypoints over tracks, and buoys on water, and removing buoys.
 *
 * A waypoint changes nothing for trains on their way: the tracks under it keep their reservations.
 */
#include "base/date_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "map/bridge_map.h"
#include "map/water.h"
#include "map/water_map.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "station/station_cmd.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"

// Turns straight tracks into waypoints and water into buoys, and takes buoys away again. The
// checks come first, and the map and the records change only with DCF_EXECUTE, so a test gives the
// same answer and price without a trace. For rails the path leads from the single tiles to the
// waypoint they join or revive, then to its area and look, and last to the new tiles. A buoy takes
// a shorter path with one tile. A track with signals, or a tile with more than one track, has no
// axis here and is refused.
Axis GetAxisForNewWaypoint(TileIndex tile)
{
	if (IsRailWaypointTile(tile)) return GetRailStationAxis(tile);
	if (!IsPlainRailTile(tile) || HasSignals(tile)) return INVALID_AXIS;
	switch (GetTrackBits(tile)) {
		case TRACK_BIT_X: return AXIS_X;
		case TRACK_BIT_Y: return AXIS_Y;
		default: return INVALID_AXIS;
	}
}

namespace {

/** A waypoint or buoy nearby that lost its tiles and can be used again, or null. */
Waypoint *FindDeletedWaypointCloseTo(TileIndex tile, StringID name, Owner owner)
{
	Waypoint *closest = nullptr;
	unsigned threshold = REUSE_DISTANCE;
	for (Waypoint *wp : Waypoint::Iterate()) {
		if (wp->IsInUse() || wp->default_name != name || wp->owner != owner) continue;
		const unsigned distance = DistanceManhattan(tile, wp->sign_tile);
		// The limit shrinks with each find, so the nearest one wins, and of two at the same
		// distance the first. One at exactly REUSE_DISTANCE is too far.
		if (distance >= threshold) continue;
		threshold = distance;
		closest = wp;
	}
	return closest;
}

/* Waypoints on rails. */

/** On a slope, the platform's foundation must not hang in the air at either end. */
CommandCost CheckSlope(TileIndex tile, Axis axis)
{
	const Slope tileh = GetTileSlope(tile);
	if (tileh == SLOPE_FLAT) return CommandCost();
	const DiagDirection end = AxisToDiagDir(axis);
	// Each end needs at least one raised corner. A slope that rises straight along the track has
	// none at its lower end and is refused, while one that rises across the track has one at both.
	const bool possible = CanBuildOnSlopes() && !IsSteepSlope(tileh) && (tileh & InclinedSlope(end)) != 0 &&
						  (tileh & InclinedSlope(ReverseDiagDir(end))) != 0;
	return possible ? CommandCost() : CommandCost(TXT_ERROR_FLAT_LAND_REQUIRED);
}

/** Whether a waypoint may lie on a tile; *existing receives the one that lies there. */
CommandCost CheckTileForWaypoint(TileIndex tile, Axis axis, StationID *existing)
{
	if (IsTileType(tile, MP_STATION)) {
		if (!IsRailWaypoint(tile)) return ClearTile_Station(tile, DCF_NO_STRUCTURES);
		// The number is carried from tile to tile: the first waypoint found sets it, and a tile of
		// another one ends the check, so a row can't merge two waypoints.
		if (*existing == INVALID_STATION) *existing = GetStationIndex(tile);
		if (*existing != GetStationIndex(tile)) return CommandCost(TXT_ERROR_ADJOINS_WAYPOINTS);
	}
	if (GetAxisForNewWaypoint(tile) != axis) return CommandCost(TXT_ERROR_NO_SUITABLE_TRACK);
	const CommandCost owned = CheckTileOwnership(tile);
	if (owned.Failed()) return owned;
	const CommandCost free = EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return free;
	const CommandCost slope = CheckSlope(tile, axis);
	if (slope.Failed()) return slope;
	return IsBridgeAbove(tile) ? CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST) : CommandCost();
}

CommandCost CheckWish(const WaypointToBuild &wish)
{
	// A waypoint is one tile long and as wide as it has tracks side by side. On AXIS_X a width of
	// 1 and a height of 3 mean three tracks; a width of 3 would be refused.
	const unsigned along = wish.axis == AXIS_X ? wish.width : wish.height;
	const unsigned count = wish.axis == AXIS_X ? wish.height : wish.width;
	const bool possible = wish.look.sclass == STAT_CLASS_WAYP &&
						  wish.look.index < GetNumCustomStations(STAT_CLASS_WAYP) && along == 1 && count >= 1 &&
						  count <= _settings_game.station.station_spread;
	return possible ? CheckStationToJoin<Waypoint>(wish.join) : CMD_ERROR;
}

/** Whether the waypoint can have the new tiles, or there is room for a new one; `area` becomes its whole area. */
CommandCost CheckWaypointToUse(const Waypoint *wp, Axis axis, TileArea *area)
{
	if (wp == nullptr) {
		return Waypoint::CanAllocateItem() ? CommandCost() : CommandCost(TXT_ERROR_TOO_MANY_STATIONS);
	}
	if (wp->owner != _current_company) return CommandCost(TXT_ERROR_TOO_CLOSE_TO_WAYPOINT);
	// A waypoint that lost its tiles has no area to expand, and the new row then becomes the whole
	// area.
	if (wp->train_area.tile != INVALID_TILE) {
		const CommandCost fits = CanExpandRailStation(wp, *area, axis);
		if (fits.Failed()) return fits;
	}
	StationRect rect = wp->rect;
	return rect.BeforeAddRect(area->tile, area->w, area->h, StationRect::ADD_TEST);
}

void BuildTile(Waypoint *wp, TileIndex tile, Axis axis, uint8_t look, uint8_t spec_index)
{
	const uint8_t old_spec_index = HasStationTileRail(tile) ? GetCustomStationSpecIndex(tile) : 0;
	// The reservation and the old look must be read before MakeRailWaypoint writes over the tile.
	// Without putting the reservation back, a train that has already reserved this track would
	// lose its claim to it.
	const bool reserved = (GetReservedTrackbits(tile) & AxisToTrackBits(axis)) != 0;

	MakeRailWaypoint(tile, wp->owner, wp->index, axis, look, GetRailType(tile));
	SetCustomStationSpecIndex(tile, spec_index);
	SetRailStationReservation(tile, reserved);
	MarkTileDirtyByTile(tile);
	// The old look is given up only after the tile names the new one.
	DeallocateSpecFromStation(wp, old_spec_index);
	ZodiNotifyTrackLayoutChange();
}

/** What waypoints and buoys have in common when they begin, or begin again. */
void PutInUse(Waypoint *wp, StationFacility facility, StringID name, Owner owner)
{
	wp->owner = owner;
	wp->delete_counter = 0;
	wp->facilities |= facility;
	wp->build_date = _date;
	wp->default_name = name;
	// The default name must be set by now, because numbers are compared among waypoints of the
	// same kind. A revived waypoint still has its town and keeps its old name.
	if (wp->town == nullptr) MakeDefaultWaypointName(wp);
}

} // namespace

CommandCost CmdBuildRailWaypoint(TileIndex tile, DoCommandFlag flags, const WaypointToBuild &wish)
{
	const CommandCost possible = CheckWish(wish);
	if (possible.Failed()) return possible;

	const TileArea row(tile, wish.width, wish.height);
	const unsigned count = wish.width * wish.height;
	StationID existing = INVALID_STATION;
	for (TileIndex t : row) {
		const CommandCost allowed = CheckTileForWaypoint(t, wish.axis, &existing);
		if (allowed.Failed()) return allowed;
	}

	Waypoint *wp = nullptr;
	const CommandCost found = FindJoiningWaypoint(existing, wish.join, row, &wp);
	if (found.Failed()) return found;
	// NEW_STATION asks for a fresh record, so a deleted one nearby isn't revived either.
	if (wp == nullptr && wish.join.station != NEW_STATION) {
		const TileIndex middle = tile + TileDiffXY(wish.width / 2, wish.height / 2);
		wp = FindDeletedWaypointCloseTo(middle, WAYPOINT_NAME_RAIL, _current_company);
	}
	TileArea rail_area = row;
	const CommandCost fits = CheckWaypointToUse(wp, wish.axis, &rail_area);
	if (fits.Failed()) return fits;
	const StationSpec *spec = wish.look.GetSpec();
	// This is only a trial, to refuse before anything changes; the same call with true takes the
	// place for the look further down.
	if (AllocateSpecToStation(spec, wp, false) == -1) return CommandCost(TXT_ERROR_TOO_MANY_STATION_TYPES);

	if (flags & DCF_EXECUTE) {
		if (wp == nullptr) wp = Waypoint::Create(tile);
		// This must be asked before PutInUse sets the facility. A waypoint that is being extended
		// keeps its sign where it is, and a new or revived one gets it at the first tile.
		if (!wp->IsInUse()) wp->sign_tile = tile;
		wp->rect.BeforeAddRect(row.tile, row.w, row.h, StationRect::ADD_TRY);
		wp->train_area = rail_area;
		PutInUse(wp, FACILITY_TRAIN, WAYPOINT_NAME_RAIL, GetTileOwner(tile));
		wp->UpdateVirtCoord();

		// The vector starts with zeros, so without a custom look each tile gets look 0. With one,
		// the layout has an entry for each tile, in the order in which the row is walked.
		std::vector<uint8_t> layout(count);
		if (spec != nullptr) layout = GetStationLayout(count, 1, spec);
		const uint8_t spec_index = AllocateSpecToStation(spec, wp, true);
		auto look = layout.begin();
		for (TileIndex t : row) BuildTile(wp, t, wish.axis, *look++, spec_index);
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_WAYPOINT_BUILD] * count);
}

/* Buoys. */

CommandCost CmdBuildBuoy(TileIndex tile, DoCommandFlag flags, const NoFields &)
{
	if (tile == 0 || !IsWaterTile(tile)) return CommandCost(TXT_ERROR_SITE_UNSUITABLE);
	if (IsBridgeAbove(tile)) return CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST);
	if (GetTileSlope(tile) != SLOPE_FLAT) return CommandCost(TXT_ERROR_SITE_UNSUITABLE);
	Waypoint *wp = FindDeletedWaypointCloseTo(tile, WAYPOINT_NAME_BUOY, OWNER_NONE);
	if (wp == nullptr && !Waypoint::CanAllocateItem()) return CommandCost(TXT_ERROR_TOO_MANY_STATIONS);

	if (flags & DCF_EXECUTE) {
		if (wp == nullptr) wp = Waypoint::Create(tile);
		// A revived buoy has no tile left, so its sign always moves to the new place.
		wp->sign_tile = tile;
		wp->rect.BeforeAddTile(tile, StationRect::ADD_TRY);
		PutInUse(wp, FACILITY_DOCK, WAYPOINT_NAME_BUOY, OWNER_NONE);
		// The record belongs to nobody, but the tile keeps the owner and the class of the water,
		// which RemoveBuoy needs to put the same water back. Both are read before the tile is
		// changed.
		MakeBuoy(tile, GetTileOwner(tile), wp->index, GetWaterClass(tile));
		MarkTileDirtyByTile(tile);
		wp->UpdateVirtCoord();
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_BUOY_BUILD]);
}

CommandCost RemoveBuoy(TileIndex tile, DoCommandFlag flags)
{
	const bool end_of_company = (flags & DCF_NO_PAYMENT) != 0;
	if (!Company::IsValidID(_current_company) && !end_of_company) return CMD_ERROR;
	Waypoint *wp = Waypoint::GetByTile(tile);
	// This holds at the end of a company, too; RemoveStationOfNobody then finds the buoy still
	// there and takes the owner off its tile.
	if (HasStationInUse(wp->index, INVALID_COMPANY)) return CommandCost(TXT_ERROR_BUOY_IN_USE);
	const CommandCost free = end_of_company ? CommandCost() : EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return free;

	if (flags & DCF_EXECUTE) {
		// The record stays without a facility, so that a new buoy nearby can take it over with its
		// name.
		wp->facilities &= ~FACILITY_DOCK;
		// The water must be back before the rectangle shrinks, since AfterRemoveTile looks for the
		// buoy on the map and would still find it.
		MakeWaterKeepingClass(tile, GetTileOwner(tile));
		MarkTileDirtyByTile(tile);
		wp->rect.AfterRemoveTile(wp, tile);
		wp->UpdateVirtCoord();
		wp->delete_counter = 0;
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_BUOY_CLEAR]);
}
