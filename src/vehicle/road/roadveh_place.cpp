/** Where on its tile a road vehicle is. */
#include "grid/track_func.h"
#include "road/road_map.h"
#include "station/station_map.h"
#include "vehicle/road/roadveh.h"

Trackdir RoadVehicle::GetVehicleTrackdir() const
{
	constexpr int FIRST_TURN = TRACKDIR_RVREV_NE;
	if (this->IsCrashed()) return INVALID_TRACKDIR;
	if (this->drive_state == RVS_IN_DEPOT) return DiagDirToDiagTrackdir(GetRoadDepotDirection(this->tile));
	if (IsBayStopTile(this->tile)) return DiagDirToDiagTrackdir(GetRoadStopDir(this->tile));
	if (this->drive_state >= TRACKDIR_END) return DiagDirToDiagTrackdir(DirToDiagDir(this->direction));

	/* A vehicle that turns round will leave through the edge where it came in. */
	const Trackdir td = static_cast<Trackdir>(this->drive_state);
	return IsReversingRoadTrackdir(td) ? static_cast<Trackdir>(td - FIRST_TURN) : td;
}
