/**
 * How the parts of road vehicles drive: along the paths inside tiles, from tile to tile, round at the end of a road,
 * into stops and out of them.
 *
 * Invariant: drive state, frame and tile change together, and only after the tile that is entered has agreed.
 */
#include "vehicle/road/roadveh_step.h"

#include "base/log.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/news.h"
#include "command/script_event.h"
#include "grid/landscape.h"
#include "road/road_cmd.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "vehicle/road/drive_path.h"
#include "vehicle/road/roadveh_drive.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_position.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

namespace {

bool IsTurning(uint8_t trackdir) { return IsReversingRoadTrackdir(static_cast<Trackdir>(trackdir)); }
bool IsInBay(const RoadVehicle *v)
{
	return v->drive_state >= RVS_IN_ROAD_STOP && v->drive_state < RVS_IN_DT_ROAD_STOP;
}
bool IsInDriveThrough(const RoadVehicle *v)
{
	return v->drive_state >= RVS_IN_DT_ROAD_STOP && v->drive_state <= RVS_IN_DT_ROAD_STOP_END;
}

/** Halts the vehicle; the answer of a step that failed. */
bool Halt(RoadVehicle *v)
{
	v->speed = 0;
	return false;
}

/* Positions. */

/** The direction to a point next to the vehicle. */
Direction RoadVehGetNewDirection(const RoadVehicle *v, int x, int y)
{
	/* Rows: y below, at, above that of the vehicle; columns: the same for x. */
	static constexpr Direction _roadveh_new_dir[3][3] = {
		{DIR_N, DIR_NW, DIR_W},
		{DIR_NE, DIR_N, DIR_SW},
		{DIR_E, DIR_SE, DIR_S},
	};
	const int column = x - v->x_pos + 1;
	const int row = y - v->y_pos + 1;
	const bool is_near = column >= 0 && column < 3 && row >= 0 && row < 3;
	return is_near ? _roadveh_new_dir[row][column] : v->direction;
}

/** The same, but no more than an eighth of a turn away. */
Direction RoadVehGetSlidingDirection(const RoadVehicle *v, int x, int y)
{
	return TurnTowards(v->direction, RoadVehGetNewDirection(v, x, y));
}

/** Curves take a quarter of the speed. */
void TurnTo(RoadVehicle *v, Direction dir)
{
	if (dir == v->direction) return;
	v->direction = dir;
	v->speed -= v->speed / 4;
}

/** Returns the height before. */
uint8_t SetRoadVehPosition(RoadVehicle *v, int x, int y, bool turned)
{
	const uint8_t old_z = v->z_pos;
	v->x_pos = x;
	v->y_pos = y;
	v->z_pos = GetSlopeZ(x, y);
	v->UpdateViewport(true, turned);
	return old_z;
}

void RoadZPosAffectSpeed(RoadVehicle *v, uint8_t old_z)
{
	constexpr unsigned DOWNHILL_GAIN = 2;
	if (old_z < v->z_pos) {
		v->speed = v->speed * 29 / 32;
	} else if (old_z > v->z_pos && v->speed + DOWNHILL_GAIN <= v->max_speed) {
		v->speed += DOWNHILL_GAIN;
	}
}

void DriveTo(RoadVehicle *v, int x, int y, bool turned = true)
{
	RoadZPosAffectSpeed(v, SetRoadVehPosition(v, x, y, turned));
}

void EndOvertaking(RoadVehicle *v)
{
	constexpr uint8_t LONGEST_STAY = 35; ///< steps on the other lane
	if (v->overtaking == 0) return;
	if (IsTileType(v->tile, MP_STATION)) {
		v->overtaking = 0;
	} else if (++v->overtaking_counter >= LONGEST_STAY) {
		/* In a curve both lanes have paths of their own lengths. */
		const bool is_straight =
			v->drive_state < RVS_IN_ROAD_STOP && IsDiagonalTrackdir(static_cast<Trackdir>(v->drive_state));
		if (is_straight) v->overtaking = 0;
	}
}

/* In tunnels and on bridges. */

bool DriveInWormhole(RoadVehicle *v)
{
	const GetNewVehiclePosResult next = GetNewVehiclePos(v);
	if (v->IsRoadVehFront()) {
		const RoadVehicle *other = RoadVehFindCloseTo(v, next.x, next.y, v->direction);
		if (other != nullptr) {
			v->speed = other->First()->speed;
			return false;
		}
	}

	const bool arrives = IsTileType(next.new_tile, MP_TUNNELBRIDGE) &&
						 (VehicleEnterTile(v, next.new_tile, next.x, next.y) & VETS_ENTERED_WORMHOLE) != 0;
	if (arrives) {
		SetRoadVehPosition(v, next.x, next.y, true);
		return true;
	}
	v->x_pos = next.x;
	v->y_pos = next.y;
	VehicleMove(v, !v->IsHidden());
	return true;
}

/* From tile to tile. */

/** Where a vehicle goes on: a piece of road, and the first frame there. */
struct NextRoad {
	TileIndex tile;
	Trackdir td;
	uint8_t frame = RVC_DEFAULT_START_FRAME;
};

/** As a player could, who must first pull down what stands there. */
bool CanBuildTramTrackOnTile(CompanyID company, TileIndex tile, RoadBits pieces)
{
	constexpr DoCommandFlag AS_A_PLAYER = DCF_NO_STRUCTURES | DCF_NO_WATER;
	const ActAs owner(company);
	const RoadToBuild track = {.pieces = pieces, .type = ROADTYPE_TRAM};
	return DoCommand(tile, track, AS_A_PLAYER, CMD_BUILD_ROAD).Succeeded();
}

/** A tram needs track to turn round: on the next tile, or it has to do with its own. False when it waits for more. */
bool FindTurnOfTram(const RoadVehicle *v, const RoadVehicle *prev, DiagDirection edge, NextRoad *next)
{
	const RoadBits needed = DiagDirToRoadBits(ReverseDiagDir(edge));
	if (prev != nullptr && prev->tile == next->tile) return true;
	if (v->IsRoadVehFront() && next->tile < MapSize() && IsNormalRoadTile(next->tile) && !HasRoadWorks(next->tile) &&
		(GetRoadBits(next->tile, ROADTYPE_TRAM) & needed) != ROAD_NONE) {
		return true;
	}

	const bool may_wait = v->IsRoadVehFront() && next->tile < MapSize() &&
						  (GetAnyRoadBits(v->tile, ROADTYPE_TRAM) & ~needed) != ROAD_NONE &&
						  CanBuildTramTrackOnTile(v->owner, next->tile, needed);
	if (may_wait) return false;
	next->tile = v->tile;
	next->frame = RVC_TURN_AROUND_START_FRAME_SHORT_TRAM;
	return true;
}

/** False when the vehicle can't turn here. */
bool FindTurn(const RoadVehicle *v, const RoadVehicle *prev, DiagDirection edge, NextRoad *next)
{
	if (v->road_type == ROADTYPE_TRAM) return FindTurnOfTram(v, prev, edge, next);
	next->tile = v->tile;
	return !IsNormalRoadTile(v->tile) || GetOneWayState(v->tile) == ONEWAY_NONE;
}

/** A vehicle in a stop goes on; false when it would have to turn at the exit of a bay. */
bool LeaveRoadStop(RoadVehicle *v, const NextRoad &next, uint8_t *drive_state)
{
	if (v->drive_state < RVS_IN_ROAD_STOP || v->drive_state > RVS_IN_DT_ROAD_STOP_END) return true;
	if (!IsRoadStopTile(v->tile)) return true;
	if (IsInBay(v) && IsTurning(next.td)) return false;

	if (IsInDriveThrough(v) && next.tile != v->tile &&
		RoadStop::IsDriveThroughRoadStopContinuation(v->tile, next.tile)) {
		*drive_state = v->drive_state; // it stays in the same queue
	} else {
		GetRoadStopOf(v)->Leave(v);
	}
	return true;
}

bool GoOnTo(RoadVehicle *v, const RoadVehicle *prev, DiagDirection edge, NextRoad next)
{
	const TileIndex tile_ahead = next.tile;
	if (IsTurning(next.td) && !FindTurn(v, prev, edge, &next)) return Halt(v);

	const RoadDriveEntry &point = GetRoadDriveEntry(v, next.td, v->overtaking, next.frame);
	const int x = TileX(next.tile) * TILE_SIZE + point.x;
	const int y = TileY(next.tile) * TILE_SIZE + point.y;
	const Direction dir = RoadVehGetSlidingDirection(v, x, y);
	if (v->IsRoadVehFront()) {
		const RoadVehicle *other = RoadVehFindCloseTo(v, x, y, dir);
		if (other != nullptr) {
			v->speed = other->First()->speed;
			return false;
		}
	}

	const uint32_t answer = VehicleEnterTile(v, next.tile, x, y);
	if ((answer & VETS_CANNOT_ENTER) != 0) {
		if (!IsTileType(next.tile, MP_TUNNELBRIDGE) || IsTurning(next.td)) return Halt(v);
		return GoOnTo(v, prev, edge, {tile_ahead, GetTurnRoundTrackdir(edge)});
	}

	uint8_t drive_state = next.td;
	if (!LeaveRoadStop(v, next, &drive_state)) return Halt(v);
	if ((answer & VETS_ENTERED_WORMHOLE) == 0) {
		v->tile = next.tile;
		v->drive_state = drive_state;
		v->frame = next.frame;
	}
	TurnTo(v, dir);
	DriveTo(v, x, y);
	return true;
}

/** A rear part has lost its way, as when the road was changed under it: its owner must see to it. */
bool Disconnect(RoadVehicle *v)
{
	RoadVehicle *front = v->First();
	DEBUG(misc, 0, "Disconnecting road vehicle %i of company %i.", front->unit_number, front->owner + 1);
	front->status |= VS_STOPPED;
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, front->index, VVW_START_STOP);
	return Halt(front);
}

bool LeaveTile(RoadVehicle *v, const RoadVehicle *prev, DiagDirection edge)
{
	const TileIndex tile = TileAddByDiagDir(v->tile, edge);
	const Trackdir td =
		v->IsRoadVehFront() ? RoadFindPathToDest(v, tile, edge) : FollowPreviousRoadVehicle(v, prev, tile, edge, false);
	if (td != INVALID_TRACKDIR) return GoOnTo(v, prev, edge, {tile, td});
	return v->IsRoadVehFront() ? Halt(v) : Disconnect(v);
}

/* Turned round. */

NextRoad FindRoadAfterTurn(RoadVehicle *v, const RoadVehicle *prev, DiagDirection edge)
{
	/* On a tile with a single piece the tram has come to turn, and half of the same path is left. */
	const bool is_long_turn = v->road_type == ROADTYPE_TRAM && !IsRoadDepotTile(v->tile) &&
							  HasExactlyOneBit<uint8_t>(GetAnyRoadBits(v->tile, ROADTYPE_TRAM, true));
	if (is_long_turn) return {v->tile, GetTurnRoundTrackdir(ReverseDiagDir(edge)), RVC_START_FRAME_AFTER_LONG_TRAM};

	const Trackdir td = v->IsRoadVehFront() ? RoadFindPathToDest(v, v->tile, edge)
											: FollowPreviousRoadVehicle(v, prev, v->tile, edge, true);
	return {v->tile, td, RVC_TURN_AROUND_START_FRAME};
}

bool FinishTurn(RoadVehicle *v, const RoadVehicle *prev, DiagDirection edge)
{
	const NextRoad next = FindRoadAfterTurn(v, prev, edge);
	if (next.td == INVALID_TRACKDIR) return Halt(v);

	const RoadDriveEntry &point = GetRoadDriveEntry(v, next.td, 0, next.frame);
	const int x = TileX(v->tile) * TILE_SIZE + point.x;
	const int y = TileY(v->tile) * TILE_SIZE + point.y;
	const Direction dir = RoadVehGetSlidingDirection(v, x, y);
	if (v->IsRoadVehFront() && RoadVehFindCloseTo(v, x, y, dir) != nullptr) return false;
	if ((VehicleEnterTile(v, v->tile, x, y) & VETS_CANNOT_ENTER) != 0) return Halt(v);

	v->drive_state = next.td;
	v->frame = next.frame;
	TurnTo(v, dir);
	DriveTo(v, x, y);
	return true;
}

/* Stops. */

void RoadVehArrivesAt(const RoadVehicle *v, Station *st)
{
	const bool is_bus = v->IsBus();
	const ArrivedVehicleKinds kind = is_bus ? ARRIVED_BUS : ARRIVED_TRUCK;
	if ((st->arrived_vehicle_kinds & kind) != 0) return;
	st->arrived_vehicle_kinds |= kind;

	const bool is_tram = v->road_type == ROADTYPE_TRAM;
	const StringID text = is_bus ? (is_tram ? TXT_NEWS_FIRST_PASSENGER_TRAM : TXT_NEWS_FIRST_BUS)
								 : (is_tram ? TXT_NEWS_FIRST_FREIGHT_TRAM : TXT_NEWS_FIRST_LORRY);
	SetDParam(0, st->index);
	AddVehicleNewsItem(text, v->owner == _local_company ? NEWS_SUB_ARRIVAL_OWN : NEWS_SUB_ARRIVAL_OTHER, v->index,
		{NEWS_REF_STATION, st->index});
	SendScriptEvent(v->owner, {.type = AI_ET_STATION_FIRST_VEHICLE, .vehicle = v->index, .station = st->index});
}

/** Stops for cargo; the answer of a step that ends there. */
bool LoadHere(RoadVehicle *v)
{
	Station *st = Station::GetByTile(v->tile);
	v->last_station = st->index;
	RoadVehArrivesAt(v, st);
	v->BeginLoading();
	return false;
}

/** Whether a vehicle in a drive-through stop wants to stop there. */
bool WantsToStopHere(const RoadVehicle *v)
{
	return IsInDriveThrough(v) && v->current_order.ShouldStopAtStation(v, GetStationIndex(v->tile)) &&
		   IsTileOwner(v->tile, v->owner) && GetRoadStopType(v->tile) == (v->IsBus() ? ROADSTOP_BUS : ROADSTOP_TRUCK);
}

bool IsAtStopPlace(const RoadVehicle *v)
{
	if (!v->IsRoadVehFront()) return false;
	if (IsInBay(v)) return v->frame == GetBayStopFrame(v->drive_state);
	return v->frame == RVC_DRIVE_THROUGH_STOP_FRAME && WantsToStopHere(v);
}

/** Whether there is another stop ahead in the same line, which a vehicle leaves for those behind it. */
bool CanDriveUp(const RoadVehicle *v)
{
	const TileIndex ahead = TileAddByDir(v->tile, v->direction);
	return IsInDriveThrough(v) && RoadStop::IsDriveThroughRoadStopContinuation(v->tile, ahead) &&
		   (GetRoadTypes(ahead) & v->compatible_road_types) != ROADTYPES_NONE;
}

/** Gets a vehicle out of the place where it stopped; false when it must wait for the entrance. */
bool StartFromStop(RoadVehicle *v, RoadStop *stop)
{
	if (v->current_order.IsType(OT_LEAVESTATION)) {
		if (stop->IsEntranceBusy()) return Halt(v);
		v->current_order.Free();
	}
	if (IsInBay(v)) stop->status |= ROADSTOP_ENTRANCE_BUSY;
	StartRoadVehSound(v);
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
	return true;
}

/* Inside a tile. */

/** Somebody is in the way: the vehicle overtakes, slows down, or, in a queue at its station, begins to load. */
bool WaitBehind(RoadVehicle *v, const RoadVehicle *other)
{
	if (v->overtaking == 0) RoadVehCheckOvertake(v, other);
	if (v->overtaking == 0) v->speed = other->speed;
	const bool is_leaving = v->current_order.IsType(OT_LEAVESTATION);
	return v->speed == 0 && !is_leaving && WantsToStopHere(v) ? LoadHere(v) : false;
}

bool DriveOn(RoadVehicle *v, const RoadDriveEntry &point)
{
	if (v->Next() != nullptr && IsRoadDepotTile(v->tile) && v->frame == v->part_length + RVC_DEPOT_START_FRAME) {
		RoadVehLeaveDepot(v->Next(), false);
	}

	constexpr int ON_TILE = TILE_SIZE - 1;
	const int x = (v->x_pos & ~ON_TILE) | point.x;
	const int y = (v->y_pos & ~ON_TILE) | point.y;
	const Direction dir = RoadVehGetSlidingDirection(v, x, y);
	if (v->IsRoadVehFront() && !IsInBay(v)) {
		const RoadVehicle *other = RoadVehFindCloseTo(v, x, y, dir);
		if (other != nullptr) return WaitBehind(v, other->First());
	}

	const Direction old_dir = v->direction;
	TurnTo(v, dir);
	if (dir != old_dir && old_dir != v->drive_state) {
		SetRoadVehPosition(v, v->x_pos, v->y_pos, true);
		return true;
	}

	if (IsAtStopPlace(v)) {
		RoadStop *stop = GetRoadStopOf(v);
		if (!v->current_order.IsType(OT_LEAVESTATION)) {
			if (CanDriveUp(v)) {
				v->frame++;
				DriveTo(v, x, y, false);
				return true;
			}
			stop->status &= ~ROADSTOP_ENTRANCE_BUSY;
			v->last_station = GetStationIndex(v->tile);
			const bool is_destination =
				v->current_order.IsType(OT_GOTO_STATION) && v->current_order.dest == v->last_station;
			if (IsInDriveThrough(v) || is_destination) return LoadHere(v);
		}
		if (!StartFromStop(v, stop)) return false;
	}

	const uint32_t answer = VehicleEnterTile(v, v->tile, x, y);
	if ((answer & VETS_CANNOT_ENTER) != 0) return Halt(v);
	if (v->current_order.IsType(OT_LEAVESTATION) && IsDriveThroughStopTile(v->tile)) v->current_order.Free();
	if ((answer & VETS_ENTERED_WORMHOLE) == 0) v->frame++;
	DriveTo(v, x, y);
	return true;
}

} // namespace

bool MoveRoadVehPart(RoadVehicle *v, const RoadVehicle *prev)
{
	EndOvertaking(v);
	if (v->IsInDepot()) return true;
	if (v->drive_state == RVS_WORMHOLE) return DriveInWormhole(v);

	const RoadDriveEntry &ahead = GetRoadDriveEntry(v, v->drive_state, v->overtaking, v->frame + 1);
	switch (ahead.kind) {
		case RoadDriveEntry::NEXT_TILE: return LeaveTile(v, prev, ahead.edge);
		case RoadDriveEntry::TURNED: return FinishTurn(v, prev, ahead.edge);
		default: return DriveOn(v, ahead);
	}
}

bool RoadVehLeaveDepot(RoadVehicle *v, bool first)
{
	for (const RoadVehicle *part = v; part != nullptr; part = part->Next()) {
		if (!part->IsInDepot() || part->tile != v->tile) return false;
	}

	const DiagDirection exit = GetRoadDepotDirection(v->tile);
	const Trackdir td = DiagDirToDiagTrackdir(exit);
	const RoadDriveEntry &point = GetRoadDriveEntry(v, td, 0, RVC_DEPOT_START_FRAME);
	const int x = TileX(v->tile) * TILE_SIZE + point.x;
	const int y = TileY(v->tile) * TILE_SIZE + point.y;
	v->direction = DiagDirToDir(exit);
	if (first) {
		if (RoadVehFindCloseTo(v, x, y, v->direction, false) != nullptr) return true;
		VehicleServiceInDepot(v);
		StartRoadVehSound(v);
		v->speed = 0;
	}

	v->status &= ~VS_HIDDEN;
	v->drive_state = td;
	v->frame = RVC_DEPOT_START_FRAME;
	ListUnderTile(v, INVALID_TILE); // so that it is listed before all who wait inside, and they find it at once
	SetRoadVehPosition(v, x, y, true);
	InvalidateWindowData(WCL_VEHICLE_DEPOT, v->tile);
	return true;
}
