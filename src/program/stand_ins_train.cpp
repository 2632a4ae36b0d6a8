/**
 * Stand-ins for trains, their paths and level crossings.
 */
#include "program/stand_in.h"
#include "road/road_map.h"
#include "vehicle/train/train.h"
#include "viewport/viewport_func.h"

STAND_IN void Train::MarkDirty() {}
STAND_IN void Train::UpdateDeltaXY(Direction) {}
STAND_IN void Train::PlayLeaveStationSound() const {}
STAND_IN SpriteID Train::GetImage(Direction) const { return 0; }
STAND_IN Money Train::GetRunningCost() const { return 0; }
STAND_IN bool Train::IsInDepot() const { return false; }
STAND_IN bool Train::IsStoppedInDepot() const { return false; }
STAND_IN bool Train::Tick() { return true; }
STAND_IN void Train::OnNewDay() {}
STAND_IN unsigned Train::Crash(bool) { return 0; }
STAND_IN TileIndex Train::GetOrderStationLocation(StationID) { return INVALID_TILE; }
STAND_IN bool Train::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }
STAND_IN void Train::ConsistChanged(bool) {}
STAND_IN void Train::CargoChanged() {}
STAND_IN void Train::RailtypeChanged() {}
STAND_IN void Train::UpdateAcceleration() {}
STAND_IN int Train::GetCurveSpeedLimit() const { return 0; }
STAND_IN void FreeTrainTrackReservation(const Train *, TileIndex, Trackdir) {}
STAND_IN bool TryPathReserve(Train *, bool, bool) { return false; }
STAND_IN void UpdateLevelCrossing(TileIndex tile, bool)
{
	/* No train comes near, so only a path across needs the barriers down. */
	SetCrossingBarred(tile, HasCrossingReservation(tile));
	MarkTileDirtyByTile(tile);
}
STAND_IN void CheckTrainsLengths() {}
STAND_IN int GetTrainStopLocation(StationID, TileIndex, const Train *, int *station_ahead, int *station_length)
{
	*station_ahead = 0;
	*station_length = TILE_SIZE;
	return 0;
}
