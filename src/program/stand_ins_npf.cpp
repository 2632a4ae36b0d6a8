/**
 * Stand-ins for the general pathfinder: trains and road vehicles take the first way, ships ask their own.
 */
#include "grid/track_func.h"
#include "pathfinder/npf/npf.h"
#include "pathfinder/ship/opf_ship.h"
#include "program/stand_in.h"

// Answers pathfinding questions without searching: trains and road vehicles get the first of the
// tracks offered, and ships are passed on to OPFShipChooseTrack. Depots and safe tiles are never
// found, and no train is told to turn round.
STAND_IN void InitializeNPF() {}
STAND_IN TrainPath NPFTrainChooseTrack(const Train *, TileIndex, DiagDirection, TrackBits tracks, bool)
{
	// The path counts as found although the destination was not looked at, so the train does not
	// take itself for lost.
	return {.track = FindFirstTrack(tracks), .found = true};
}
STAND_IN bool NPFTrainCheckReverse(const Train *) { return false; }
STAND_IN NearestDepotResult NPFTrainFindNearestDepot(const Train *, uint32_t) { return {}; }
STAND_IN bool NPFTrainFindNearestSafeTile(const Train *, TileIndex, Trackdir, bool) { return false; }
STAND_IN Trackdir NPFRoadVehicleChooseTrack(const RoadVehicle *, TileIndex, DiagDirection, TrackdirBits trackdirs)
{
	return FindFirstTrackdir(trackdirs);
}
STAND_IN NearestDepotResult NPFRoadVehicleFindNearestDepot(const RoadVehicle *, uint32_t) { return {}; }
STAND_IN Track NPFShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks)
{
	return OPFShipChooseTrack(v, tile, enterdir, tracks);
}
