/**
 * One step of one part of a road vehicle.
 */
#pragma once

struct RoadVehicle;

/** Moves a part along its path, and over the tile's edge; false when the whole vehicle must stop for this tick. */
bool MoveRoadVehPart(RoadVehicle *v, const RoadVehicle *prev);
/** Lets a part out of its depot, the front with `first`; false when not all parts are in there. */
bool RoadVehLeaveDepot(RoadVehicle *v, bool first);
