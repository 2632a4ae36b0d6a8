/** Where on its tile a train is. */
#include "grid/track_func.h"
#include "rail/rail_map.h"
#include "vehicle/train/train.h"

Trackdir Train::GetVehicleTrackdir() const
{
	if (this->IsCrashed()) return INVALID_TRACKDIR;
	if (this->track_bits == TRACK_BIT_DEPOT) return DiagDirToDiagTrackdir(GetRailDepotDirection(this->tile));
	if (this->track_bits == TRACK_BIT_WORMHOLE) return DiagDirToDiagTrackdir(DirToDiagDir(this->direction));
	return TrackDirectionToTrackdir(FindFirstTrack(this->track_bits), this->direction);
}
