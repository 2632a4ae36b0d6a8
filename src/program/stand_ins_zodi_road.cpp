/**
 * Stand-ins for the fast pathfinder on roads: vehicles take the first way.
 */
#include "grid/track_func.h"
#include "pathfinder/zodi/zodi.h"
#include "program/stand_in.h"

STAND_IN Trackdir ZodiRoadVehicleChooseTrack(const RoadVehicle *, TileIndex, DiagDirection, TrackdirBits trackdirs)
{
	return FindFirstTrackdir(trackdirs);
}
STAND_IN NearestDepotResult ZodiRoadVehicleFindNearestDepot(const RoadVehicle *, uint32_t) { return {}; }
