/**
 * Which station a new part belongs to: one beside it, one asked for, one nearby that lost all its parts, or a new one.
 */
#include "station/station_build.h"

#include <algorithm>

#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_type.h"
#include "company/company_base.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/order.h"
#include "vehicle/vehicle.h"
#include "window/window_func.h"
#include "window/window_type.h"

namespace {

/** An area with the tiles around it, as far as there are any. */
TileArea WithNeighbours(const TileArea &area)
{
	const unsigned x = TileX(area.tile);
	const unsigned y = TileY(area.tile);
	// The far corner is inside the area. With x = 5 and w = 3 the part covers 5 to 7, and the
	// result 4 to 8; at the map's edges it is cut off.
	return TileArea(TileXY(x > 0 ? x - 1 : 0, y > 0 ? y - 1 : 0),
		TileXY(std::min(x + area.w, MapMaxX()), std::min(y + area.h, MapMaxY())));
}

/** Finds the only station in and around an area, beginning with one that is known. */
template <class T>
CommandCost FindStationAround(StationID known, const TileArea &area, T **st)
{
	// With a known station, any other one in reach is refused. Without one, the first valid T
	// found takes that place, and a second one is refused.
	StationID closest = known;
	for (TileIndex tile : WithNeighbours(area)) {
		if (!IsTileType(tile, MP_STATION)) continue;
		const StationID here = GetStationIndex(tile);
		if (closest == INVALID_STATION) {
			if (T::IsValidID(here)) closest = here;
		} else if (closest != here) {
			return CommandCost(TXT_ERROR_ADJOINS_STATIONS);
		}
	}
	*st = T::GetIfValid(closest);
	return CommandCost();
}

// Tries the station under the part first, then those around it, and last the one that the command
// names. *st stays null when none of them gives a T; the owner is left to the caller.
template <class T>
CommandCost FindJoiningBaseStation(
	StringID adjoins, StationID existing_station, const StationToJoin &wish, const TileArea &area, T **st)
{
	*st = nullptr;
	// Without the adjacent_stations setting the search always runs, so the wish to stay apart has
	// no effect.
	bool search = true;
	if (_settings_game.station.adjacent_stations) {
		if (existing_station == INVALID_STATION) {
			// The part covers no station yet: neighbours count only if the player did not ask to
			// stay apart from them.
			search = !wish.adjacent;
		} else if (wish.adjacent && existing_station != wish.station) {
			// The part overlaps a station while the player wants it in another one, and a tile
			// cannot belong to both.
			return CommandCost(adjoins);
		} else {
			*st = T::GetIfValid(existing_station);
			search = *st == nullptr;
		}
	}
	if (search) {
		const CommandCost found = FindStationAround(existing_station, area, st);
		if (found.Failed()) return found;
	}
	// The wish comes last: a station found under or beside the part wins over the one named.
	if (*st == nullptr) *st = T::GetIfValid(wish.station);
	return CommandCost();
}

/** A station of the acting company nearby that lost its last part and can be used again, or null. */
Station *GetClosestDeletedStation(TileIndex tile)
{
	Station *closest = nullptr;
	// Shrinks with each find, so the nearest wins, and the first of several equally near. A
	// station 7 tiles away can be used, one 8 tiles away can't. Distances are measured to the
	// sign, as there are no tiles left.
	unsigned threshold = REUSE_DISTANCE;
	for (Station *st : Station::Iterate()) {
		if (st->IsInUse() || st->owner != _current_company) continue;
		const unsigned distance = DistanceManhattan(tile, st->sign_tile);
		if (distance >= threshold) continue;
		threshold = distance;
		closest = st;
	}
	return closest;
}

} // namespace

template <class T>
CommandCost CheckStationToJoin(const StationToJoin &wish)
{
	// "Whichever is near" and "a new one" name no station, so there is nothing to check.
	if (!wish.IsDistant()) return CommandCost();
	return _settings_game.station.distant_join_stations && T::IsValidID(wish.station) ? CommandCost() : CMD_ERROR;
}
// The template's body is only in this file, so each T that other files use must be instantiated
// here.
template CommandCost CheckStationToJoin<Station>(const StationToJoin &wish);
template CommandCost CheckStationToJoin<Waypoint>(const StationToJoin &wish);

CommandCost FindJoiningWaypoint(
	StationID existing_waypoint, const StationToJoin &wish, const TileArea &area, Waypoint **wp)
{
	return FindJoiningBaseStation(TXT_ERROR_ADJOINS_WAYPOINT, existing_waypoint, wish, area, wp);
}

CommandCost FindStationForPart(
	StationID existing_station, const StationToJoin &wish, TileIndex tile, const TileArea &area, Station **st)
{
	const CommandCost joined = FindJoiningBaseStation(TXT_ERROR_ADJOINS_STATION, existing_station, wish, area, st);
	if (joined.Failed()) return joined;
	// NEW_STATION is how a player declines the reuse of a forgotten station.
	if (*st == nullptr && wish.station != NEW_STATION) *st = GetClosestDeletedStation(tile);

	if (*st != nullptr) {
		// Stations from GetClosestDeletedStation() pass anyway; this is for those that were
		// joined.
		return (*st)->owner == _current_company ? CommandCost() : CommandCost(TXT_ERROR_TOO_CLOSE_TO_STATION);
	}
	if (Town::GetNumItems() == 0) return CommandCost(TXT_ERROR_NO_TOWN_YET); // it gives the station its name
	return Station::CanAllocateItem() ? CommandCost() : CommandCost(TXT_ERROR_TOO_MANY_STATIONS);
}

// There must be a town: it is used without a check, and FindStationForPart() has made sure that
// one exists. The station has no facilities until AddFacility() is called.
Station *FoundStation(TileIndex tile, Town *town, StationNaming naming)
{
	Station *st = Station::Create(tile);
	st->town = town;
	st->default_name = GenerateStationName(st, tile, naming);
	// The bit is set only for a real company; other owners have no place among the rated ones.
	if (Company::IsValidID(_current_company)) SetBit(st->town->rated_companies, _current_company);
	return st;
}

Station *FoundStation(TileIndex tile, StationNaming naming)
{
	return FoundStation(tile, ClosestTownFromTile(tile, NO_DISTANCE_LIMIT), naming);
}

// To be called after AddFacility() and after the areas are set, since acceptance and industries
// are worked out from the station as it is now.
void AfterStationPartBuilt(Station *st, StationViewWidget widget)
{
	st->UpdateVirtCoord();
	UpdateStationAcceptance(st, false);
	st->RecomputeIndustriesNear();
	InvalidateWindowData(WCL_SELECT_STATION, 0);
	InvalidateWindowData(WCL_STATION_LIST, st->owner, LIST_REBUILD);
	SetWindowWidgetDirty(WCL_STATION_VIEW, st->index, widget);
}

void AfterStationPartRemoved(Station *st, StationViewWidget widget)
{
	SetWindowWidgetDirty(WCL_STATION_VIEW, st->index, widget);
	st->UpdateVirtCoord();
	DeleteStationIfEmpty(st);
	st->RecomputeIndustriesNear(); // the list begins at the label, which has moved now
}

// Deletes nothing itself: an empty station only has its counter set to 0, and until it is
// forgotten GetClosestDeletedStation() may find it. The label is moved in either case, as a
// station still in use may have lost the tiles beneath it.
void DeleteStationIfEmpty(BaseStation *st)
{
	if (!st->IsInUse()) {
		st->delete_counter = 0;
		InvalidateWindowData(WCL_STATION_LIST, st->owner, LIST_REBUILD);
	}
	UpdateStationSignCoord(st);
}

// INVALID_COMPANY asks for the vehicles of all companies. Order lists without a vehicle don't
// count.
bool HasStationInUse(StationID station, CompanyID company)
{
	for (const OrderList *list : OrderList::Iterate()) {
		const Vehicle *v = list->first_shared; // all that share a list have one owner
		if (v == nullptr || (company != INVALID_COMPANY && v->owner != company)) continue;
		for (const Order *order = list->first; order != nullptr; order = order->next) {
			// The destination is compared only for these two types; in other orders the same
			// number may mean something else, such as a depot.
			const bool leads_there = order->IsType(OT_GOTO_STATION) || order->IsType(OT_GOTO_WAYPOINT);
			if (leads_there && order->dest == station) return true;
		}
	}
	return false;
}
