/**
 * Stand-ins for trains, their paths and level crossings.
 */
#include "program/stand_in.h"
#include "road/road_map.h"
#include "vehicle/train/train.h"
#include "viewport/viewport_func.h"

STAND_IN bool Train::Tick() { return true; }
STAND_IN void Train::OnNewDay() {}
STAND_IN unsigned Train::Crash(bool) { return 0; }
STAND_IN bool Train::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }
STAND_IN void FreeTrainTrackReservation(const Train *, TileIndex, Trackdir) {}
STAND_IN bool TryPathReserve(Train *, bool, bool) { return false; }
STAND_IN void UpdateLevelCrossing(TileIndex tile, bool)
{
	/* No train comes near, so only a path across needs the barriers down. */
	SetCrossingBarred(tile, HasCrossingReservation(tile));
	MarkTileDirtyByTile(tile);
}
STAND_IN int GetTrainStopLocation(StationID, TileIndex, const Train *, int *station_ahead, int *station_length)
{
	*station_ahead = 0;
	*station_length = TILE_SIZE;
	return 0;
}
