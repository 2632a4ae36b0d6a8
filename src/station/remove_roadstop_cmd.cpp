/**
 * Removing road stops. Who removes a drive-through stop by command leaves its road behind; who clears the tile takes
 * the road, too, and needs its owner's leave.
 */
#include "command/acting.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "map/land.h"
#include "road/road_func.h"
#include "station/roadstop.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "station/station_map.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

namespace {

/** The stop vanishes under vehicles: they drive on as on a plain road. */
void ForgetStopBelowVehicles(TileIndex tile)
{
	FindVehicleOnPos(tile, [](Vehicle *v) {
		RoadVehicle *rv = RoadVehicle::From(v);
		// Other vehicles and those in other states aren't driving through a stop, and keep their
		// state.
		if (rv == nullptr || rv->drive_state < RVS_IN_DT_ROAD_STOP || rv->drive_state > RVS_IN_DT_ROAD_STOP_END) return;
		rv->drive_state &= RVS_STRAIGHT_MASK;
	});
}

// The stop must be in the list of this type, or the search would run off its end. Working on the
// link rather than the stop makes the first one no special case.
void TakeFromList(Station *st, const RoadStop *stop, RoadStopType type)
{
	RoadStop **first = type == ROADSTOP_TRUCK ? &st->truck_stops : &st->bus_stops;
	RoadStop **link = first;
	while (*link != stop) link = &(*link)->next;
	*link = stop->next;
	if (*first == nullptr) st->facilities &= ~(type == ROADSTOP_TRUCK ? FACILITY_TRUCK_STOP : FACILITY_BUS_STOP);

	TileArea &area = type == ROADSTOP_TRUCK ? st->truck_area : st->bus_area;
	// A rectangle can't tell what one tile added to it, so it is built again from the stops that
	// are left. With stops at x = 1, 2 and 5, taking away the last shrinks the width from 5 to 2.
	area.Clear();
	for (const RoadStop *left = *first; left != nullptr; left = left->next) area.Add(left->tile);
}

/** Vehicles on their way to the tile look for another stop of the station. */
void SendVehiclesElsewhere(const Station *st, TileIndex tile)
{
	for (RoadVehicle *rv : RoadVehicle::Iterate()) {
		// Just the front of a vehicle holds the order, and those heading for another stop of the
		// station keep their way.
		if (!rv->IsRoadVehFront() || !rv->current_order.IsType(OT_GOTO_STATION) || rv->dest_tile != tile) continue;
		rv->dest_tile = rv->GetOrderStationLocation(st->index);
	}
}

} // namespace

CommandCost RemoveRoadStop(TileIndex tile, DoCommandFlag flags)
{
	Station *const st = Station::GetByTile(tile);
	const RoadStopType type = GetRoadStopType(tile);
	RoadStop *const stop = RoadStop::GetByTile(tile, type);
	// This also covers a tile without a station, because GetByTile finds no stop there. From here
	// on the station can be used.
	if (stop == nullptr) return CMD_ERROR;
	const CommandCost owned = _current_company == OWNER_WATER ? CommandCost() : CheckOwnership(st->owner);
	if (owned.Failed()) return owned;

	const bool drive_through = IsDriveThroughStopTile(tile);
	// Vehicles may stay on the tile just when it is a drive-through stop and the caller passes
	// DCF_NO_PAYMENT. Otherwise a vehicle refuses the removal.
	const bool under_vehicles = drive_through && (flags & DCF_NO_PAYMENT) != 0;
	const CommandCost free = under_vehicles ? CommandCost() : EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return free;

	if (flags & DCF_EXECUTE) {
		if (under_vehicles) ForgetStopBelowVehicles(tile);
		TakeFromList(st, stop, type);
		// ClearDriveThrough clears the tile itself, since it must do so between looking at the
		// neighbours and joining them anew.
		if (drive_through) {
			stop->ClearDriveThrough();
		} else {
			DoClearSquare(tile);
		}
		stop->Destroy();
		// The stop has left the station's list by now, so the search for a new destination doesn't
		// meet it there.
		SendVehiclesElsewhere(st, tile);
		st->rect.AfterRemoveTile(st, tile);
		AfterStationPartRemoved(st, SVW_ROADVEHS);
	}
	return CommandCost(
		EXPENSES_CONSTRUCTION, _price[type == ROADSTOP_TRUCK ? BPR_TRUCK_STOP_CLEAR : BPR_BUS_STOP_CLEAR]);
}

CommandCost CmdRemoveRoadStop(TileIndex tile, DoCommandFlag flags, const RoadStopToRemove &wish)
{
	const RoadStopType type = wish.type;
	if (!IsRoadStopTile(tile) || GetRoadStopType(tile) != type) return CMD_ERROR;

	// RemoveRoadStop clears the tile, so whatever the road needs to come back is read before it:
	// its types, its owners and the straight piece along the stop.
	const bool drive_through = IsDriveThroughStopTile(tile);
	const RoadTypes road_types = GetRoadTypes(tile);
	const RoadBits pieces = AxisToRoadBits(DiagDirToAxis(GetRoadStopDir(tile)));
	const Owner road_owner = GetRoadOwner(tile, ROADTYPE_ROAD);
	const Owner tram_owner = GetRoadOwner(tile, ROADTYPE_TRAM);
	const CommandCost cost = RemoveRoadStop(tile, flags);

	// The road returns just after a real removal. A bay stop leaves land.
	if ((flags & DCF_EXECUTE) != 0 && cost.Succeeded() && drive_through) {
		const Town *t = ClosestTownFromTile(tile, NO_DISTANCE_LIMIT);
		MakeRoadNormal(tile, pieces, road_types, t != nullptr ? t->index : INVALID_TOWN, road_owner, tram_owner);
		MarkTileDirtyByTile(tile);
	}
	return cost;
}

CommandCost CanRemoveRoadWithStop(TileIndex tile, DoCommandFlag flags)
{
	if (_current_company == OWNER_WATER) return CommandCost();

	// A road type that the tile lacks counts as the company's own, so the ownership checks below
	// let it pass.
	const auto get_owner = [tile](RoadType type) {
		return HasTileRoadType(tile, type) ? GetRoadOwner(tile, type) : _current_company;
	};
	const Owner road_owner = get_owner(ROADTYPE_ROAD);
	// A town's road passes for now and is left to the town's check at the end. With a town road
	// and the company's own tram track, both ownership checks succeed and the town decides.
	const CommandCost own_road = road_owner == OWNER_TOWN ? CommandCost() : CheckOwnership(road_owner);
	if (own_road.Failed()) return own_road;
	const CommandCost own_tram = CheckOwnership(get_owner(ROADTYPE_TRAM));
	// For a road that isn't the town's, the tram track was the last question, so its answer is the
	// result, good or bad.
	if (own_tram.Failed() || road_owner != OWNER_TOWN) return own_tram;
	return CheckAllowRemoveRoad(tile, GetAnyRoadBits(tile, ROADTYPE_ROAD), OWNER_TOWN, ROADTYPE_ROAD, flags);
}
