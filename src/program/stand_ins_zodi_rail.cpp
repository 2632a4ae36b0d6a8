/**
 * Stand-ins for the fast pathfinder on rails: trains take the first way.
 */
#include "grid/track_func.h"
#include "pathfinder/zodi/zodi.h"
#include "program/stand_in.h"

STAND_IN TrainPath ZodiTrainChooseTrack(const Train *, TileIndex, DiagDirection, TrackBits tracks, bool)
{
	return {.track = FindFirstTrack(tracks), .found = true};
}
STAND_IN bool ZodiTrainCheckReverse(const Train *) { return false; }
STAND_IN NearestDepotResult ZodiTrainFindNearestDepot(const Train *, uint32_t) { return {}; }
STAND_IN bool ZodiTrainFindNearestSafeTile(const Train *, TileIndex, Trackdir, bool) { return false; }
