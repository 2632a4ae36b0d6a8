/**
 * Waypoints and buoys of old savegames, which became a kind of stations.
 */
#include <algorithm>

#include "newgrf/station_spec.h"
#include "rail/rail_map.h"
#include "saveload/check.h"
#include "saveload/convert.h"
#include "saveload/old_waypoints.h"
#include "station/station.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/order.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

/** Changes all orders of vehicles of type T: those in lists, and those that they follow. */
template <class T>
static void ChangeOrders(auto change)
{
	// Vehicles that share orders share one list, so going by lists changes each order once. That
	// matters where old numbers turn into new ones: with 3 becoming 5 and 5 becoming 7, a second
	// pass would send 3 on to 7.
	for (const OrderList *list : OrderList::Iterate()) {
		// The first vehicle speaks for all that share the list; lists of other vehicle types are
		// left alone.
		if (T::From(list->first_shared) == nullptr) continue;
		for (Order *order = list->first; order != nullptr; order = order->next) change(*order);
	}
	// The current order is an object of its own in the vehicle, which the loop over the lists does
	// not reach.
	for (T *v : T::Iterate()) change(v->current_order);
}

/* Waypoints on rails. */

/** Whether the waypoint's rails are still there. */
static bool HasRails(const OldWaypoint &old, const SavegameVersion &from)
{
	constexpr unsigned RAIL_TILE_WAYPOINT = 2;
	// The tile may have been rebuilt since, so its type is checked before its bits are read as
	// those of a waypoint.
	if (!IsTileType(old.tile, MP_RAILWAY) || GetRailTileType(old.tile) != RAIL_TILE_WAYPOINT) return false;
	// Before version 17 only the record told whether the waypoint was gone; later the tile names
	// its waypoint in m2.
	return from.IsOlderThan(17) ? old.deleted == 0 : _m[old.tile].m2 == old.index;
}

static const StationSpec *FindLook(const OldWaypoint &old, const SavegameVersion &from)
{
	// The first versions kept the look in the tile: bit 4 of m3 marks a custom one and m4 its
	// number less one, so m4 = 2 asks for look 3.
	if (from.IsOlderThan(17)) {
		const bool is_custom = HasBit(_m[old.tile].m3, 4);
		return is_custom ? GetCustomStationSpec(STAT_CLASS_WAYP, _m[old.tile].m4 + 1) : nullptr;
	}
	const StationSpec *spec = GetCustomStationSpecByGrf(old.grfid, old.localidx);
	// A look of another class than waypoints is refused and counts as none.
	return spec != nullptr && spec->sclass == STAT_CLASS_WAYP ? spec : nullptr;
}

static void MoveRails(const OldWaypoint &old, Waypoint *wp, const SavegameVersion &from)
{
	const TileIndex tile = old.tile;
	// Look and reservation sit in the tile's old bits, so both are read before MakeRailWaypoint
	// writes the tile anew.
	const StationSpec *look = FindLook(old, from);
	const bool is_reserved = !from.IsOlderThan(100) && HasBit(_m[tile].m5, 4);
	const Axis axis = static_cast<Axis>(GB(_m[tile].m5, 0, 1));
	wp->facilities |= FACILITY_TRAIN;
	// The owner of the rails replaces the one that MoveWaypoint took from the record.
	wp->owner = GetTileOwner(tile);
	MakeRailWaypoint(tile, wp->owner, wp->index, axis, 0, GetRailType(tile));
	SetRailStationReservation(tile, is_reserved);
	SetCustomStationSpecIndex(tile, static_cast<uint8_t>(AllocateSpecToStation(look, wp, true)));
}

/** What the first versions told by the number of the waypoint's name. */
static uint16_t GetNumberInTown(const OldWaypoint &old, const SavegameVersion &from)
{
	constexpr StringID NUMBERED_NAMES = 0xC000;
	if (!from.IsOlderThan(12)) return old.town_number;
	// Bits 8 to 13 hold the number: 0xC305 gives 3. Names below 0xC000 carry none and give 0.
	return old.name_id >= NUMBERED_NAMES ? GB(old.name_id, 8, 6) : 0;
}

static Town *FindTown(const OldWaypoint &old)
{
	if (old.town != nullptr) return old.town;
	Town *town = Town::GetIfValid(old.town_index);
	// A number that leads to no town is not an error; the nearest town takes the waypoint.
	return town != nullptr ? town : CalcClosestTownFromTile(old.tile);
}

static void MoveWaypoint(OldWaypoint &old, const SavegameVersion &from)
{
	// The place is checked first, since HasRails and MoveRails use it as an index into the map.
	Require(old.tile < MapSize(), "Invalid place of a waypoint");
	Require(Waypoint::CanAllocateItem(), "Too many waypoints");
	Waypoint *wp = Waypoint::Create(old.tile);
	wp->default_name = WAYPOINT_NAME_RAIL;
	wp->custom_name = old.name;
	wp->town = FindTown(old);
	wp->town_number = GetNumberInTown(old, from);
	// Before version 31 days were counted from the original base year, so the days up to it are
	// added.
	wp->build_date = old.build_date + (from.IsOlderThan(31) ? DAYS_TILL_ORIGINAL_BASE_YEAR : 0);
	wp->owner = IsSoundOwner(old.owner) ? old.owner : OWNER_NONE;
	if (HasRails(old, from)) MoveRails(old, wp, from);
	// The orders are changed by this number, so it has to be noted for every waypoint before
	// ChangeOrders runs.
	old.new_index = wp->index;
}

void MoveWaypointsToBaseStations(const SavegameVersion &from)
{
	for (OldWaypoint &old : _old_waypoints) MoveWaypoint(old, from);
	ChangeOrders<Train>([](Order &order) {
		if (!order.IsType(OT_GOTO_WAYPOINT)) return;
		// The search needs _old_waypoints sorted by index. It yields the first index not below the
		// one sought, hence the comparison after it: with 1, 4 and 9, a search for 5 ends at 9 and
		// the order stays as it is.
		const auto old = std::ranges::lower_bound(_old_waypoints, order.dest, {}, &OldWaypoint::index);
		if (old != _old_waypoints.end() && old->index == order.dest) order.dest = old->new_index;
	});
	// Only now, because the orders were looked up in it.
	_old_waypoints.clear();
}

void SetWaypointArea(Waypoint *wp)
{
	// MoveRails sets this facility, so a waypoint whose rails are gone gets an empty area.
	const bool has_rails = (wp->facilities & FACILITY_TRAIN) != 0;
	wp->train_area = has_rails ? TileArea(wp->sign_tile, 1, 1) : TileArea();
}

/* Buoys. */

static bool IsOldBuoy(const Station *st)
{
	constexpr uint8_t ARRIVED_AT_BUOY = 0x40; // no vehicle, but the mark of a buoy
	// A null station is allowed, so orders to stations that no longer exist can be asked about,
	// too.
	return st != nullptr && (st->arrived_vehicle_kinds & ARRIVED_AT_BUOY) != 0;
}

/** It gives up what no buoy has: nobody has looked yet whether others have it, too. */
static void RemoveOldBuoy(Station *st)
{
	st->loading_vehicles.clear();
	for (GoodsEntry &goods : st->goods) goods.cargo.SavedPackets().clear();
	st->Destroy();
}

static void MoveBuoy(Station *st)
{
	constexpr StringID LAST_BUOY_NAME = 0x601F; // each number had a text of its own
	// Everything that the waypoint needs is copied out first, the name as a string of its own,
	// because RemoveOldBuoy destroys the station.
	const StationID index = st->index;
	const TileIndex tile = st->sign_tile;
	const StringID name = st->default_name;
	const std::string custom_name = st->custom_name;
	Town *const town = st->town;
	const Date build_date = st->build_date;
	Require(tile < MapSize(), "Invalid place of a buoy");
	RemoveOldBuoy(st);

	// The buoy keeps its number, so orders and the map tile still lead to it. The number is free
	// only once the station is gone.
	Waypoint *wp = Waypoint::CreateAt(index, tile);
	wp->default_name = WAYPOINT_NAME_BUOY;
	wp->custom_name = custom_name;
	wp->town = town;
	// The distance from the first buoy name is the number: WAYPOINT_NAME_BUOY + 3 gives 3. Other
	// names leave town_number as it was created.
	if (name >= WAYPOINT_NAME_BUOY && name <= LAST_BUOY_NAME) wp->town_number = name - WAYPOINT_NAME_BUOY;
	wp->build_date = build_date;
	// The facility is given only if the buoy on the tile is this one; GiveBuoyToSea relies on
	// that.
	if (IsBuoyTile(tile) && GetStationIndex(tile) == index) wp->facilities |= FACILITY_DOCK;
}

void MoveBuoysToWaypoints()
{
	// Orders come before the buoys, since IsOldBuoy can only recognise a destination while it is
	// still a station.
	ChangeOrders<Ship>([](Order &order) {
		const bool is_way_to_buoy = order.IsType(OT_GOTO_STATION) && IsOldBuoy(Station::GetIfValid(order.dest));
		if (is_way_to_buoy) order.MakeGoToWaypoint(order.dest);
	});
	for (Station *st : Station::Iterate()) {
		if (IsOldBuoy(st)) MoveBuoy(st);
	}
}

void GiveBuoyToSea(Waypoint *wp)
{
	if ((wp->facilities & FACILITY_DOCK) == 0) return;
	// At height 0 a buoy's tile without an owner is sea; higher up it is left without one.
	if (IsTileOwner(wp->sign_tile, OWNER_NONE) && TileHeight(wp->sign_tile) == 0) {
		SetTileOwner(wp->sign_tile, OWNER_WATER);
	}
}
