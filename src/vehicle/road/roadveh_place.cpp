/** Where on its tile a road vehicle is. */
#include "grid/track_func.h"
#include "map/tunnelbridge_map.h"
#include "map/tunnelbridge_vehicle.h"
#include "road/road_map.h"
#include "station/station_map.h"
#include "vehicle/road/drive_path.h"
#include "vehicle/road/roadveh.h"

Trackdir RoadVehicle::GetVehicleTrackdir() const
{
	constexpr int FIRST_TURN = TRACKDIR_RVREV_NE;
	if (this->IsCrashed()) return INVALID_TRACKDIR;
	if (this->drive_state == RVS_IN_DEPOT) return DiagDirToDiagTrackdir(GetRoadDepotDirection(this->tile));
	if (IsStandardRoadStopTile(this->tile)) return DiagDirToDiagTrackdir(GetRoadStopDir(this->tile));
	if (this->drive_state >= TRACKDIR_END) return DiagDirToDiagTrackdir(DirToDiagDir(this->direction));

	/* A vehicle that turns round will leave through the edge where it came in. */
	const Trackdir td = static_cast<Trackdir>(this->drive_state);
	return IsReversingRoadTrackdir(td) ? static_cast<Trackdir>(td - FIRST_TURN) : td;
}

/** Between the two heads of a road tunnel or bridge, and on the way to the other one. */
static bool IsInWormhole(const RoadVehicle *v)
{
	if (!IsTileType(v->tile, MP_TUNNELBRIDGE) || GetTunnelBridgeTransportType(v->tile) != TRANSPORT_ROAD) return false;
	if (!IsBetweenHeads(v)) return false;
	return v->IsCrashed() || v->direction == DiagDirToDir(GetTunnelBridgeDirection(v->tile));
}

static bool IsOnPath(const RoadVehicle *v)
{
	if (GetRoadPathLength(v, v->drive_state, v->overtaking) == 0) return false;
	if (v->drive_state < RVS_IN_ROAD_STOP) return true;
	return v->drive_state < RVS_IN_DT_ROAD_STOP ? IsStandardRoadStopTile(v->tile) : IsDriveThroughStopTile(v->tile);
}

bool RoadVehicle::IsSound() const
{
	const bool is_on_map = IsInsideMM(this->x_pos, 0, MapSizeX() * TILE_SIZE) && //
						   IsInsideMM(this->y_pos, 0, MapSizeY() * TILE_SIZE);
	if (!is_on_map || this->direction >= DIR_END || this->dest_tile >= MapSize()) return false;
	if (this->cargo_type >= NUM_CARGO) return false;
	if (this->overtaking != 0 && this->overtaking != RVC_OVERTAKING) return false;
	if (this->drive_state == RVS_WORMHOLE) return IsInWormhole(this);
	if (TileVirtXY(this->x_pos, this->y_pos) != this->tile) return false;
	return this->IsInDepot() ? IsRoadDepotTile(this->tile) : IsOnPath(this);
}
