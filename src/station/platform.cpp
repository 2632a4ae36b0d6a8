/**
 * Platforms: rows of rail tiles of one station that trains can pass in one go.
 */
#include "newgrf/station_spec.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "station/station.h"
#include "station/station_build.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "vehicle/train/train.h"

bool IsSamePlatform(TileIndex tile, TileIndex start)
{
	return tile < MapSize() && IsRailStationTile(tile) && IsCompatibleRail(GetRailType(tile), GetRailType(start)) &&
		   GetRailStationAxis(tile) == GetRailStationAxis(start) && GetStationIndex(tile) == GetStationIndex(start) &&
		   !IsStationTileBlocked(tile);
}

unsigned Station::GetPlatformLength(TileIndex tile, DiagDirection dir) const
{
	const TileIndexDiff step = TileOffsByDiagDir(dir);
	unsigned length = 1;
	while (IsSamePlatform(tile + step * length, tile)) length++;
	return length;
}

unsigned Station::GetPlatformLength(TileIndex tile) const
{
	const DiagDirection forward = AxisToDiagDir(GetRailStationAxis(tile));
	return this->GetPlatformLength(tile, forward) + this->GetPlatformLength(tile, ReverseDiagDir(forward)) - 1;
}

/* Trains and their paths. */

/** The platforms below both ends of a train are reserved whole, from the end outwards. */
static void ReservePlatformAheadOfTrain(Train *v, bool reserve)
{
	if (IsRailStationTile(v->tile)) {
		SetRailStationPlatformReservation(v->tile, TrackdirToExitdir(v->GetVehicleTrackdir()), reserve);
	}
}

static void ReservePlatformBehindTrain(Train *v, bool reserve)
{
	const Vehicle *last = v->Last();
	if (IsRailStationTile(last->tile)) {
		const Trackdir backwards = ReverseTrackdir(last->GetVehicleTrackdir());
		SetRailStationPlatformReservation(last->tile, TrackdirToExitdir(backwards), reserve);
	}
}

Train *FreePathOverPlatform(TileIndex tile)
{
	if (!HasStationReservation(tile)) return nullptr;
	Train *const v = GetTrainForReservation(tile, GetRailStationTrack(tile));
	if (v == nullptr || v->IsCrashed()) return nullptr; // a wreck has no way to go, but keeps where it lies
	FreeTrainTrackReservation(v);
	ReservePlatformAheadOfTrain(v, false);
	ReservePlatformBehindTrain(v, false);
	return v;
}

void RestorePathsOverPlatforms(const std::vector<Train *> &trains)
{
	for (Train *v : trains) { // before any path could lead there
		if (v->IsCrashed()) continue;
		ReservePlatformAheadOfTrain(v, true);
		ReservePlatformBehindTrain(v, true);
	}
	for (Train *v : trains) {
		if (!v->IsCrashed()) TryPathReserve(v, true, !NeedsWayAtOnce(v));
	}
}
