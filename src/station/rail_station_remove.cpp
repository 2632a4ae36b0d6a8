/**
 * Removing platforms and waypoints: the tiles of an area, or all that a station has.
 *
 * Of an area, what can't go stays. Invariant: the rail area is the smallest one around the tiles that are left.
 */
#include <algorithm>

#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "map/land.h"
#include "newgrf/station_spec.h"
#include "pathfinder/pathfinder.h"
#include "rail/signal.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"
#include "window/window_type.h"

namespace {

/** The sea may remove what is anybody's. */
CommandCost MayRemove(const BaseStation *st)
{
	return _current_company == OWNER_WATER ? CommandCost() : CheckOwnership(st->owner);
}

// Fails without a message where there is no rail station tile or it isn't of kind T, and with one
// when a vehicle or the owner is in the way. RemoveFromRailBaseStation tells the two cases apart
// by that.
template <class T>
CommandCost CheckTileToRemove(TileIndex tile)
{
	if (!HasStationTileRail(tile)) return CMD_ERROR;
	const CommandCost free = EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return free;
	const T *st = T::GetByTile(tile);
	return st != nullptr ? MayRemove(st) : CMD_ERROR;
}

/** Turns a tile into land, or into plain rail. */
void ClearPlatform(BaseStation *st, TileIndex tile, bool keep_rail)
{
	// Clearing the tile wipes all this, so it is read before.
	const uint8_t spec_index = GetCustomStationSpecIndex(tile);
	const Track track = GetRailStationTrack(tile);
	const Owner owner = GetTileOwner(tile);
	const RailType rail_type = GetRailType(tile);
	// No train can run over a blocked tile, so it has no track to leave behind and becomes land.
	const bool stays_as_rail = keep_rail && !IsStationTileBlocked(tile);
	// The path is given back while the tile is still a platform, and restored at the end, when the
	// tile has its new form.
	Train *const train = FreePathOverPlatform(tile);

	DoClearSquare(tile);
	if (stays_as_rail) MakeRailNormal(tile, owner, TrackToTrackBits(track), rail_type);
	MarkTileDirtyByTile(tile);
	st->rect.AfterRemoveTile(st, tile);
	AddTrackToSignalBuffer(tile, track, owner);
	ZodiNotifyTrackLayoutChange();
	// The tile has lost its number by now. BuildTile keeps the same order: first the tile changes,
	// then the old look is given back.
	DeallocateSpecFromStation(st, spec_index);
	if (train != nullptr) RestorePathsOverPlatforms({train});
}

// Both callers come here with an empty rail area. The facility goes first, so that the later calls
// see a station without trains.
void AfterLastPlatformRemoved(BaseStation *st)
{
	st->facilities &= ~FACILITY_TRAIN;
	SetWindowWidgetDirty(WCL_STATION_VIEW, st->index, SVW_TRAINS);
	st->UpdateVirtCoord();
	DeleteStationIfEmpty(st);
}

/**
 * Removes the rail tiles of an area that belong to stations, or to waypoints: T tells which. `affected` receives whose
 * they were, each once.
 */
template <class T>
CommandCost RemoveFromRailBaseStation(
	const TileArea &area, std::vector<T *> &affected, DoCommandFlag flags, Money removal_cost, bool keep_rail)
{
	int removed = 0;
	// Holds the latest refusal that has a message, and is returned when nothing could go. For a
	// meadow and a platform with a train on it, the player reads about the train.
	CommandCost refusal = CMD_ERROR;
	for (TileIndex tile : area) {
		const CommandCost allowed = CheckTileToRemove<T>(tile);
		if (allowed.Failed()) {
			if (allowed.GetErrorMessage() != INVALID_STRING_ID) refusal = allowed;
			continue;
		}
		// With uniform stations the first tile that could go ends the command. Nothing has changed
		// by then, as the tiles before it were all refused.
		if (!_settings_game.station.nonuniform_stations) return CommandCost(TXT_ERROR_NONUNIFORM_STATION);

		removed++;
		// A test run just counts. The list of stations stays empty, so the loop below and those of
		// the callers do nothing.
		if ((flags & DCF_EXECUTE) == 0) continue;
		T *const st = T::GetByTile(tile);
		ClearPlatform(st, tile, keep_rail);
		if (std::find(affected.begin(), affected.end(), st) == affected.end()) affected.push_back(st);
	}
	if (removed == 0) return refusal;

	// The rail areas shrink once all tiles are gone; until then they still cover the cleared ones.
	for (T *st : affected) {
		MakeRailStationAreaSmaller(st);
		UpdateStationSignCoord(st);
		if (st->train_area.tile == INVALID_TILE) AfterLastPlatformRemoved(st);
	}
	// Rail that stays needn't be cleared, so its price comes off. At 100 for a platform and 20 for
	// rail, three tiles cost 240.
	if (keep_rail) removal_cost -= _price[BPR_RAIL_CLEAR];
	return CommandCost(EXPENSES_CONSTRUCTION, removal_cost * removed);
}

} // namespace

// All or nothing: a vehicle on one platform refuses the whole. That is why the first loop checks
// every tile before the second clears them.
CommandCost RemoveRailStation(BaseStation *st, DoCommandFlag flags)
{
	const CommandCost allowed = MayRemove(st);
	if (allowed.Failed()) return allowed;

	CommandCost cost(EXPENSES_CONSTRUCTION);
	const TileArea area = st->train_area;
	for (TileIndex tile : area) {
		// The rail area may have gaps with other things in them. An area of 3 by 2 with five
		// platforms costs five.
		if (!st->TileBelongsToRailStation(tile)) continue;
		const CommandCost free = EnsureNoVehicleOnGround(tile);
		if (free.Failed()) return free;
		cost.AddCost(_price[BPR_RAIL_STATION_CLEAR]);
	}

	if (flags & DCF_EXECUTE) {
		for (TileIndex tile : area) {
			if (st->TileBelongsToRailStation(tile)) ClearPlatform(st, tile, false);
		}
		// No platform is left, so the area is emptied without a search for its new borders, and
		// the looks go with it.
		st->train_area.Clear();
		st->spec_list.clear();
		st->spec_count = 0;
		st->anim_triggers = 0;
		AfterLastPlatformRemoved(st);
	}
	return cost;
}

CommandCost CmdRemoveFromRailStation(TileIndex tile, DoCommandFlag flags, const PlatformsToRemove &wish)
{
	std::vector<Station *> stations;
	const CommandCost cost =
		RemoveFromRailBaseStation(wish.GetArea(tile), stations, flags, _price[BPR_RAIL_STATION_CLEAR], wish.keep_rail);
	for (Station *st : stations) {
		st->MarkTilesDirty(false);
		// With fewer tiles, the station may reach fewer industries.
		st->RecomputeIndustriesNear();
	}
	return cost;
}

// The type of the list makes the shared function skip platforms of stations and take waypoints.
CommandCost CmdRemoveFromRailWaypoint(TileIndex tile, DoCommandFlag flags, const PlatformsToRemove &wish)
{
	std::vector<Waypoint *> waypoints;
	return RemoveFromRailBaseStation(wish.GetArea(tile), waypoints, flags, _price[BPR_WAYPOINT_CLEAR], wish.keep_rail);
}
