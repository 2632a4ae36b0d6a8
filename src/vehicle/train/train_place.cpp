/** Where a train is on its tile, and where it goes. */
#include "grid/track_func.h"
#include "rail/rail_map.h"
#include "station/station.h"
#include "vehicle/train/train.h"

// Derives the way a part faces from its track and direction, and tells whether a whole train
// stands in one depot. A wreck has no way to go and gets INVALID_TRACKDIR, which callers must
// expect.
Trackdir Train::GetVehicleTrackdir() const
{
	if (this->IsCrashed()) return INVALID_TRACKDIR;
	if (this->track_bits == TRACK_BIT_DEPOT) return DiagDirToDiagTrackdir(GetRailDepotDirection(this->tile));
	// TRACK_BIT_WORMHOLE names no piece of track, so the direction alone decides.
	if (this->track_bits == TRACK_BIT_WORMHOLE) return DiagDirToDiagTrackdir(DirToDiagDir(this->direction));
	return TrackDirectionToTrackdir(FindFirstTrack(this->track_bits), this->direction);
}

bool Train::IsInDepot() const
{
	if (!IsRailDepotTile(this->tile) || this->speed != 0) return false;
	for (const Train *u = this; u != nullptr; u = u->Next()) {
		if (u->track_bits != TRACK_BIT_DEPOT || u->tile != this->tile) return false;
	}
	return true;
}

// Only a front engine must also be stopped.
bool Train::IsStoppedInDepot() const { return (!this->IsFrontEngine() || this->IsStopped()) && this->IsInDepot(); }

TileIndex Train::GetOrderStationLocation(StationID station)
{
	if (station == this->last_station) this->last_station = INVALID_STATION;
	const Station *st = Station::Get(station);
	if ((st->facilities & FACILITY_TRAIN) != 0) return st->sign_tile;
	this->IncrementOrderIndex(); // it can't stop there
	return 0;
}
