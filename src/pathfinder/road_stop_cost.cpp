/** How full road stops are. */
#include "pathfinder/road_stop_cost.h"

#include "grid/map.h"
#include "station/roadstop.h"
#include "station/station_map.h"

int64_t GetRoadStopCost(TileIndex tile, DiagDirection dir, const RoadStopPenalties &penalties)
{
	const RoadStop *const stop = RoadStop::GetByTile(tile, GetRoadStopType(tile));
	if (!IsDriveThroughStopTile(tile)) {
		const int occupied_bays = !stop->IsFreeBay(0) + !stop->IsFreeBay(1);
		return int64_t{penalties.bay_occupied} * occupied_bays / 2;
	}
	/* Stops in line are one queue, which counts where it is entered. */
	const TileIndex behind = TileAddByDiagDir(tile, ReverseDiagDir(dir));
	if (RoadStop::IsDriveThroughRoadStopContinuation(tile, behind)) return penalties.drive_through;
	const RoadStop::Entry *const queue = stop->GetEntry(dir);
	return penalties.drive_through + int64_t{penalties.drive_through_occupied} * queue->occupied / queue->length;
}
