/** The road stops' pool. */
#include "station/roadstop.h"

RoadStopPool _roadstop_pool("RoadStop");

void InitializeRoadStops() { _roadstop_pool.CleanPool(); }
