/** Where on its tile a ship is. */
#include "grid/track_func.h"
#include "map/water_map.h"
#include "vehicle/ship/ship.h"

Trackdir Ship::GetVehicleTrackdir() const
{
	if (this->IsCrashed()) return INVALID_TRACKDIR;
	if (this->IsInDepot()) return DiagDirToDiagTrackdir(GetShipDepotDirection(this->tile));
	if (this->ship_state == TRACK_BIT_WORMHOLE) return DiagDirToDiagTrackdir(DirToDiagDir(this->direction));
	return TrackDirectionToTrackdir(FindFirstTrack(this->ship_state), this->direction);
}
