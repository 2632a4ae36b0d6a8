/**
 * How ships move.
 *
 * On each tile a ship follows one track, and at the tile's edge it asks for the next one. Where it can't go on it turns
 * round on the spot. Invariant: `ship_state` is a track of the water on the ship's tile, or tells that it is in a depot
 * or on an aqueduct.
 */
#include <algorithm>

#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/news.h"
#include "command/script_event.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "grid/track_func.h"
#include "map/water_map.h"
#include "newgrf/vehicles.h"
#include "pathfinder/pathfinder.h"
#include "settings/client_settings.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehicle_tick.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

namespace {

void RedrawStatus(const Ship *v) { SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP); }

/** The tracks on which a ship can enter a tile. */
TrackBits GetTracksAhead(TileIndex tile, DiagDirection dir)
{
	if (tile >= MapSize()) return TRACK_BIT_NONE;
	return TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_WATER, 0)) & DiagdirReachesTracks(dir);
}

/* Leaving a depot. */

/** The way out of a depot: northwards if there is water, else southwards; INVALID_DIAGDIR when both are closed. */
DiagDirection FindWayOut(TileIndex depot)
{
	const Axis axis = GetShipDepotAxis(depot);
	const DiagDirection north = XYNSToDiagDir(axis, false);
	if (GetTracksAhead(TileAddByDiagDir(depot, north), north) != TRACK_BIT_NONE) return north;

	/* The depot's other half lies between. */
	const DiagDirection south = XYNSToDiagDir(axis, true);
	const TileIndex beyond = depot + 2 * TileOffsByDiagDir(south);
	return GetTracksAhead(beyond, south) != TRACK_BIT_NONE ? south : INVALID_DIAGDIR;
}

void LeaveDepot(Ship *v)
{
	const DiagDirection dir = FindWayOut(v->tile);
	if (dir == INVALID_DIAGDIR) return;

	v->direction = DiagDirToDir(dir);
	v->ship_state = DiagDirToDiagTrackBits(dir);
	v->status &= ~VS_HIDDEN;
	v->speed = 0;
	RecalcShipStuff(v);
	PlayShipSound(v);
	VehicleServiceInDepot(v);
	InvalidateWindowData(WCL_VEHICLE_DEPOT, v->tile);
	SetWindowClassesDirty(WCL_SHIPS_LIST);
}

/* Speed. */

/** Whether the ship moves in this tick. */
bool Accelerate(Ship *v)
{
	const unsigned speed = std::min<unsigned>(v->speed + 1, GetVehicleProperty(v, PROP_SHIP_SPEED, v->max_speed));
	if (speed != v->speed) {
		v->speed = speed;
		if (_settings_client.gui.vehicle_speed) RedrawStatus(v);
	}

	/* A step across a corner is longer than one along an axis. */
	const unsigned steps = IsDiagonalDirection(v->direction) ? speed : speed * 3 / 4;
	if (steps == 0) return false;
	const uint8_t needed = steps + 1;
	if (needed == 0) return true;
	const uint8_t before = v->progress;
	v->progress -= needed;
	return before < v->progress;
}

/* Steps. */

void MoveTo(Ship *v, int x, int y)
{
	v->x_pos = x;
	v->y_pos = y;
	v->z_pos = GetSlopeZ(x, y);
	v->UpdateViewport(true, true);
}

void TurnRound(Ship *v)
{
	v->direction = ReverseDir(v->direction);
	v->UpdateViewport(true, true);
}

void ReportFirstArrival(const Ship *v, Station *st)
{
	if ((st->arrived_vehicle_kinds & ARRIVED_SHIP) != 0) return;
	st->arrived_vehicle_kinds |= ARRIVED_SHIP;
	SetDParam(0, st->index);
	AddVehicleNewsItem(TXT_NEWS_FIRST_SHIP, v->owner == _local_company ? NEWS_SUB_ARRIVAL_OWN : NEWS_SUB_ARRIVAL_OTHER,
		v->index, {NEWS_REF_STATION, st->index});
	SendScriptEvent(v->owner, {.type = AI_ET_STATION_FIRST_VEHICLE, .vehicle = v->index, .station = st->index});
}

void ArriveAtStation(Ship *v)
{
	Station *st = Station::Get(v->current_order.dest);
	v->last_station = st->index;
	if ((st->facilities & FACILITY_DOCK) != 0) {
		ReportFirstArrival(v, st);
		v->BeginLoading();
	} else {
		v->current_order.MakeLeaveStation();
		v->IncrementOrderIndex();
	}
}

/** Does what the order wants at a place on the ship's tile; true when the ship is in a depot now. */
bool FulfilOrder(Ship *v, int x, int y)
{
	constexpr unsigned REACH_OF_BUOY = 3;
	constexpr int MIDDLE = TILE_SIZE / 2;
	Order &order = v->current_order;
	if (order.IsType(OT_LEAVESTATION)) {
		order.Free();
		RedrawStatus(v);
		return false;
	}
	if (v->dest_tile == 0) return false;
	if (order.IsType(OT_GOTO_WAYPOINT) && DistanceManhattan(v->dest_tile, v->tile) <= REACH_OF_BUOY) {
		UpdateVehicleTimetable(v, true);
		v->IncrementOrderIndex();
		order.MakeDummy();
		return false;
	}

	if (v->dest_tile != v->tile) return false;
	if (order.IsType(OT_GOTO_STATION)) ArriveAtStation(v);
	if (!order.IsType(OT_GOTO_DEPOT) || x % TILE_SIZE != MIDDLE || y % TILE_SIZE != MIDDLE) return false;
	/* Orders that are all skipped leave the destination of an earlier one, which can be anything. */
	if (!IsShipDepotTile(v->tile) || !IsTileOwner(v->tile, v->owner)) return false;
	VehicleEnterDepot(v);
	return true;
}

void MoveOnTile(Ship *v, int x, int y)
{
	if (v->IsInDepot()) {
		MoveTo(v, v->x_pos, v->y_pos);
	} else if ((VehicleEnterTile(v, v->tile, x, y) & VETS_CANNOT_ENTER) != 0) {
		TurnRound(v);
	} else if (!FulfilOrder(v, x, y)) {
		MoveTo(v, x, y);
	}
}

/** Moves the ship over the edge of its tile; false when it can't go there. */
bool EnterNextTile(Ship *v, const GetNewVehiclePosResult &next)
{
	if (TileX(next.new_tile) >= MapMaxX() || TileY(next.new_tile) >= MapMaxY()) return false;
	const DiagDirection dir = DiagdirBetweenTiles(next.old_tile, next.new_tile);
	if (dir == INVALID_DIAGDIR) return false;
	const TrackBits tracks = GetTracksAhead(next.new_tile, dir);
	if (tracks == TRACK_BIT_NONE) return false;
	const Track track = ShipChooseTrack(v, next.new_tile, dir, tracks);
	if (track == INVALID_TRACK) return false;

	const TrackStart &start = _initial_tile_subcoord[dir][track];
	const int x = TileX(next.new_tile) * TILE_SIZE + start.x;
	const int y = TileY(next.new_tile) * TILE_SIZE + start.y;
	const uint32_t answer = VehicleEnterTile(v, next.new_tile, x, y);
	if ((answer & VETS_CANNOT_ENTER) != 0) return false;
	if ((answer & VETS_ENTERED_WORMHOLE) == 0) {
		v->tile = next.new_tile;
		v->ship_state = TrackToTrackBits(track);
	}
	v->direction = start.direction;
	MoveTo(v, x, y);
	return true;
}

void MoveOnAqueduct(Ship *v, const GetNewVehiclePosResult &next)
{
	const bool arrives = IsTileType(next.new_tile, MP_TUNNELBRIDGE) &&
						 (VehicleEnterTile(v, next.new_tile, next.x, next.y) & VETS_ENTERED_WORMHOLE) != 0;
	if (arrives) {
		MoveTo(v, next.x, next.y);
		return;
	}
	v->x_pos = next.x;
	v->y_pos = next.y;
	VehicleMove(v, !v->IsHidden());
}

void Move(Ship *v)
{
	const GetNewVehiclePosResult next = GetNewVehiclePos(v);
	if (v->ship_state == TRACK_BIT_WORMHOLE) {
		MoveOnAqueduct(v, next);
	} else if (next.old_tile == next.new_tile) {
		MoveOnTile(v, next.x, next.y);
	} else if (!EnterNextTile(v, next)) {
		TurnRound(v);
	}
}

} // namespace

bool Ship::Tick()
{
	if (!this->IsStopped()) this->running_ticks++;
	this->tick_counter++;
	this->current_order_time++;
	if (HandleBreakdown(this) || this->IsStopped()) return true;

	ProcessOrders(this);
	this->HandleLoading();
	if (this->current_order.IsType(OT_LOADING)) return true;

	if (this->IsInDepot()) LeaveDepot(this);
	if (Accelerate(this)) Move(this);
	return true;
}
