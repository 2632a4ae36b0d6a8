/**
 * Stand-ins for road stops.
 */
#include "program/stand_in.h"
#include "station/roadstop.h"

STAND_IN void RoadStop::Entry::CheckIntegrity(const RoadStop *) const {}
